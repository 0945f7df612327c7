// A skill that an item gives for once: the server offers it, the player aims it or turns to something else.

import { packet } from "../client-packet";
import type { ClientCommand, ClientCommands } from "../commands";
import type { NewEvent } from "../events";
import type { MapSession } from "../map-session";
import { type ProtocolFeature, reading } from "../protocol";
import type { Fields } from "../tables";
import { FELL } from "../unit-kinds";
import { cellNumber, numberAt, textAt, unitNumber } from "../wire";

/**
 * The session holds at most one such offer; `target` is worked out from `inf` once, when the offer
 * arrives.
 */
interface ItemSkillOffer {
	offerId: number;
	skill: number;
	level: number;
	inf: number;
	sp: number;
	range: number;
	name: string;
	target: "Ground" | "Trap" | "Attack" | "Support" | "Self";
}

/**
 * `begins` sets the count back to 0, so an `offerId` can come up again for another character; the
 * owner's number tells them apart.
 */
interface ItemSkillAnswer {
	offerId: number;
	ownerCharId: number;
}

declare module "../events" {
	interface ServerEvents {
		itemSkillOffer: { ownerCharId: number } & ItemSkillOffer;
		/**
		 * `replaced` comes from a newer offer, `sent` from its use, `cancelled` from the player,
		 * `other-action` from `endsItemSkill`, and `native` from a server event that ends it.
		 */
		itemSkillClosed: {
			ownerCharId: number;
			offerId: number;
			reason: "native" | "replaced" | "cancelled" | "sent" | "other-action";
		};
	}
}
declare module "../commands" {
	interface ClientCommands {
		itemSkill: ItemSkillAnswer & { skill: number; level: number; target?: number };
		itemSkillGround: ItemSkillAnswer & { skill: number; level: number; x: number; y: number };
		itemSkillCancel: ItemSkillAnswer;
	}
}

declare module "../map-session" {
	interface MapSession {
		itemSkill: ItemSkillOffer | null;
		itemSkillSerial: number;
		closeItemSkill(reason: NewEvent<"itemSkillClosed">["reason"]): void;
	}
}

const TELEPORT = 26;
/**
 * The first matching bit wins, so the order counts: an `inf` of 17 holds 1 and 16 and becomes
 * "Attack". An `inf` of 4 matches no entry and falls back to "Self".
 */
const AIMS: [bit: number, target: ItemSkillOffer["target"]][] = [
	[2, "Ground"],
	[32, "Trap"],
	[1, "Attack"],
	[16, "Support"],
];

/** A Fly Wing's skill needs no aim: it is answered at once. */
function offer(session: MapSession, b: Uint8Array, offered: Fields): NewEvent | undefined {
	const skill = numberAt(b, offered.skill_id);
	const level = numberAt(b, offered.skill_lv);
	const inf = numberAt(b, offered.skill_type);
	// Checked before anything changes, so an invalid offer leaves the open one alone.
	if (!skill || !level) throw new Error("Skill item daripada server tidak sah.");
	// The former offer's closing is told before the new one appears; without an open offer this
	// does nothing.
	session.closeItemSkill("replaced");
	// Other levels, or a session not ready yet, go on to an ordinary offer.
	if (skill === TELEPORT && (level === 1 || level === 3) && session.ready) {
		session.write(packet("UseSkillToId", "HHI", [level, skill, session.account]));
		return undefined;
	}
	session.itemSkillSerial += 1;
	session.itemSkill = {
		offerId: session.itemSkillSerial,
		skill,
		level,
		inf,
		sp: numberAt(b, offered.skill_sp),
		range: numberAt(b, offered.skill_range),
		name: textAt(b, offered.skill_name),
		target: AIMS.find(([bit]) => inf & bit)?.[1] ?? "Self",
	};
	return { type: "itemSkillOffer", ownerCharId: session.charId, ...session.itemSkill };
}

/** Uses the open offer, and only the one that was meant. */
const aimed =
	<Kind extends "itemSkill" | "itemSkillGround">(
		kind: Kind,
		write: (command: ClientCommand<Kind>, session: MapSession, offer: ItemSkillOffer) => Uint8Array,
	) =>
	(command: ClientCommand<Kind>, session: MapSession): Uint8Array | null => {
		const open = openOffer(command, session);
		if (!open) return null;
		// The right offer with another skill or level is an error, while an offer no longer open
		// is silently dropped above.
		if (command.skill !== open.skill || command.level !== open.level)
			throw new Error("Pilihan skill item sudah berubah.");
		// Both sides must agree: a ground command needs a ground skill, and a ground skill needs a
		// ground command. A cell for an "Attack" skill gives true against false and throws.
		if ((kind === "itemSkillGround") !== (open.target === "Ground"))
			throw new Error("Jenis sasaran skill item tidak sah.");
		// Built before the offer is closed: if the target or cell is refused with an error, the
		// offer stays open for another try.
		const bytes = write(command, session, open);
		session.closeItemSkill("sent");
		return bytes;
	};

const openOffer = (answer: ItemSkillAnswer, { itemSkill, charId }: MapSession): ItemSkillOffer | undefined =>
	itemSkill?.offerId === answer.offerId && charId === answer.ownerCharId ? itemSkill : undefined;

/** For what gives the player something else to do than aiming an item's skill. */
export const endsItemSkill =
	<Kind extends keyof ClientCommands>(
		write: (command: ClientCommand<Kind>, session: MapSession) => Uint8Array | null,
	) =>
	(command: ClientCommand<Kind>, session: MapSession): Uint8Array | null => {
		const bytes = write(command, session);
		// Only a command that yields bytes ends the offer; one that was dropped or threw leaves it
		// open.
		if (bytes) session.closeItemSkill("other-action");
		return bytes;
	};

/**
 * Decides which server events end the offer: a warp, the player's own fall, or the offered skill
 * being used by the player or failing. Other units using the same skill don't count.
 */
function isOver({ account, itemSkill }: MapSession, event: NewEvent): boolean {
	switch (event.type) {
		case "warp":
			return true;
		case "vanish":
			return event.id === account && event.reason === FELL;
		case "cast":
		case "skillHit":
		case "skillSuccess":
		case "skillGround":
			return event.source === account && event.skill === itemSkill?.skill;
		case "skillFail":
			return event.skill === itemSkill?.skill;
		default:
			return false;
	}
}

export const itemSkills: ProtocolFeature = {
	begins(session) {
		session.itemSkill = null;
		session.itemSkillSerial = 0;
		session.closeItemSkill = (reason) => {
			if (!session.itemSkill) return;
			const { offerId } = session.itemSkill;
			// Cleared before the event goes out, so that whoever hears it finds no open offer, and
			// closing again from there does nothing.
			session.itemSkill = null;
			session.emit({ type: "itemSkillClosed", ownerCharId: session.charId, offerId, reason });
		};
	},
	watches: (next) => (session, event) => {
		// Runs before `next`, so the closing is emitted ahead of the event that caused it.
		if (session.itemSkill && isOver(session, event)) session.closeItemSkill("native");
		next(session, event);
	},
	reads: {
		ZC_AUTORUN_SKILL: reading(
			["PACKET_ZC_AUTORUN_SKILL"],
			({ fields }) =>
				(session, b) =>
					offer(session, b, fields),
		),
	},
	writes: {
		itemSkill: aimed("itemSkill", ({ target: chosen }, { account }, { level, skill, target }) =>
			packet("UseSkillToId", "HHI", [level, skill, target === "Self" ? account : unitNumber(chosen)]),
		),
		itemSkillGround: aimed("itemSkillGround", ({ x, y }, _session, { level, skill }) =>
			packet("UseSkillToPos", "4H", [level, skill, cellNumber(x), cellNumber(y)]),
		),
		itemSkillCancel: (command, session) => {
			// Cancelling an offer that is no longer open has no effect, and the server isn't told
			// in either case.
			if (openOffer(command, session)) session.closeItemSkill("cancelled");
			return null;
		},
	},
};
