// Blows, sitting down and standing up, and coming back after a defeat.

import { packet } from "../client-packet";
import { type ProtocolFeature, reading } from "../protocol";
import { numberAt, signedAt, u16, u32, unitNumber } from "../wire";
import { endsItemSkill } from "./item-skills";

declare module "../events" {
	interface ServerEvents {
		/** `action` 2 and 3 are sitting down and standing up; the others are hits. */
		action: {
			source: number;
			target: number;
			damage: number;
			damage2: number;
			count: number;
			action: number;
			delay: number;
			hurtDelay: number;
		};
		attackFail: { reason: number };
		/** A gateway may leave out how far the weapon reaches, and where the server saw the target. */
		attackRange: { target: number; targetX?: number; targetY?: number; x: number; y: number; range?: number };
		weaponRange: { range?: number };
	}
}
declare module "../commands" {
	interface ClientCommands {
		/** Goes on hitting unless `continuous` is false. */
		attack: { target: number; continuous?: boolean };
		stopAttack: object;
		sit: { sit: boolean };
		respawn: object;
	}
}

const HIT_ONCE = 0;
/** Asked for, and told of others, by the same numbers. */
export const SIT_DOWN = 2;
export const STAND_UP = 3;
const KEEP_HITTING = 7;

export const fighting: ProtocolFeature = {
	reads: {
		ZC_NOTIFY_ACT: reading(["PACKET_ZC_NOTIFY_ACT"], ({ fields: act }) => (_session, b) => ({
			type: "action",
			source: numberAt(b, act.srcID),
			target: numberAt(b, act.targetID),
			damage: signedAt(b, act.damage),
			damage2: signedAt(b, act.damage2),
			count: numberAt(b, act.div),
			action: numberAt(b, act.type),
			delay: numberAt(b, act.srcSpeed),
			hurtDelay: numberAt(b, act.dmgSpeed),
		})),
		"0x13b": (_session, b) => ({ type: "attackFail", reason: u16(b, 2) }),
		"0x139": (_session, b) => ({
			type: "attackRange",
			target: u32(b, 2),
			targetX: u16(b, 6),
			targetY: u16(b, 8),
			x: u16(b, 10),
			y: u16(b, 12),
			range: u16(b, 14),
		}),
		"0x13a": (_session, b) => ({ type: "weaponRange", range: u16(b, 2) }),
	},
	writes: {
		attack: ({ target, continuous }) =>
			packet("ActionRequest", "IB", [unitNumber(target), continuous === false ? HIT_ONCE : KEEP_HITTING]),
		stopAttack: () => packet("StopAttack"),
		sit: ({ sit }) => packet("ActionRequest", "IB", [0, sit ? SIT_DOWN : STAND_UP]),
		respawn: endsItemSkill(() => packet("Restart", "B", [0])),
	},
};
