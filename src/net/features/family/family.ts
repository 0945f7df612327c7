// Adoption: a married couple asks a player of their party, who becomes their child. The server decides.

import { clock } from "../../../shell/clock";
import type { MapSession } from "../../map-session";
import type { ProtocolFeature } from "../../protocol";
import { textBetween, u32 } from "../../wire";
import { familyWriters } from "./requests";
import { follow } from "./sight";
import { canAccept, endAll, familyEvent, INVITATION_MS, relate } from "./state";

declare module "../../events" {
	interface ServerEvents {
		/** 0 they have a child, 1 a parent is below level 70, 2 the candidate is married. */
		familyDenied: { ownerCharId: number; result: number };
		/** `id` is the unit that is a child now: the one who was asked, or the own one. */
		familyAdopted: { ownerCharId: number; id: number; class: number };
	}
}

function invited(session: MapSession, b: Uint8Array): undefined {
	const { family, account } = session;
	const ids = [u32(b, 2), u32(b, 6)];
	if (ids.includes(0) || ids.includes(account) || ids[0] === ids[1])
		throw new Error("Identiti jemputan adoption tidak sah.");
	if (family.invite?.parents.every(({ id }, at) => id === ids[at])) return;
	const names = [textBetween(b, 10, 34)];
	const parents = ids.map((id, at) => {
		const peer = family.peers.get(id);
		return { id, token: peer?.token ?? 0, name: names[at] ?? peer?.name ?? "" };
	});
	family.invite = { inviteId: session.newNumber(), expires: clock() + INVITATION_MS, parents };
	familyEvent(session, "invite");
}

export const family: ProtocolFeature = {
	begins(session, character) {
		session.family = {
			peers: new Map(),
			invite: null,
			canAccept: false,
			pending: null,
			dead: false,
			level: session.initialBaseLevel,
			relations: {},
			relatives: new Set(),
		};
		relate(session, character.family);
		session.learnFamily = (given) => {
			relate(session, given);
			familyEvent(session, "relations");
		};
	},
	leaves(session) {
		session.family.peers.clear();
		endAll(session, "warp");
	},
	watches: (next) => (session, event) => {
		const others = follow(session, event);
		next(session, event);
		const { family } = session;
		if (others || (family.invite && family.canAccept !== canAccept(session))) familyEvent(session, "candidates");
	},
	reads: {
		"0x216": (session, b) => {
			session.family.pending = null;
			session.emit({ type: "familyDenied", ownerCharId: session.charId, result: u32(b, 2) });
			return familyEvent(session, "denied");
		},
		"0x1f6": invited,
	},
	writes: familyWriters,
};
