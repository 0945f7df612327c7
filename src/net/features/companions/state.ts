// The own pet and homunculus, as far as the server has told of them.

import { copyOf } from "../../../shell/copy-of";
import type { MapSession } from "../../map-session";

export type Kind = "pet" | "homunculus";

/** What hasn't been told yet is absent. */
export interface Companion {
	/** Its unit's number on this map; 0 until the server has named it. */
	id: number;
	/** Out on the map, and able to take orders. */
	present: boolean;
	/** In sight. */
	visible?: boolean;
	class?: number;
	name?: string;
	/** The server lets nobody name it a second time. */
	renamed?: boolean;
	level?: number;
	hunger?: number;
	intimacy?: number;
}

export interface Pet extends Companion {
	/** What it wears, and how that looks; 0 for nothing. */
	accessoryItem?: number;
	accessoryView?: number;
}

export const STATS = [
	...(["flags", "level", "hunger", "intimacy", "atk2", "matk", "hit", "crit", "def", "mdef", "flee"] as const),
	...(["amotion", "hp", "maxHp", "sp", "maxSp", "exp", "expNext", "skillPoints", "range"] as const),
];

export interface HomunculusSkill {
	id: number;
	/** Bits of what it is aimed at: 2 a place, 4 oneself, 16 a friend. 0 works by itself. */
	inf: number;
	level: number;
	sp: number;
	range: number;
	upgradable: number;
	name: string;
}

export interface Homunculus extends Companion, Partial<Record<(typeof STATS)[number], number>> {
	resting?: boolean;
	alive?: boolean;
	skills?: HomunculusSkill[];
}

export interface Companions {
	pet: Pet | null;
	homunculus: Homunculus | null;
	/** The server asks which egg is to hatch: places in the bag. */
	eggs: { menuId: number; indices: number[] } | null;
	/** The server asks which creature is to be tamed. */
	capture: { captureId: number } | null;
	serial: number;
}

export type Reason =
	| `${"pet" | "hom"}Info`
	| `${Kind}${"Init" | "Update"}`
	| "homStat"
	| "homSkills"
	| "homSkillUp"
	| "capture"
	| "captureSent"
	| "eggs"
	| "eggSelected"
	| "warp"
	| "entity"
	| "actorName"
	| "appearance"
	| "vanish";

declare module "../../events" {
	interface ServerEvents {
		companionsState: { ownerCharId: number; reason: Reason; companions: Companions };
	}
}
declare module "../../map-session" {
	interface MapSession {
		companions: Companions;
		/** What every pet and homunculus in sight is, by unit. */
		companionClasses: Map<number, number>;
		/** What a pet is being dressed in. */
		petDressing: { index: number; id: number } | null;
	}
}

export const nobody = (): Companions => ({ pet: null, homunculus: null, eggs: null, capture: null, serial: 0 });

export function companionEvent(session: MapSession, reason: Reason): undefined {
	const { charId: ownerCharId, companions } = session;
	session.emit({ type: "companionsState", ownerCharId, reason, companions: copyOf(companions) });
}
