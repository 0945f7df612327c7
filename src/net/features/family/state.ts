// The family, as far as it is known: its members, who is in sight and could be adopted, the one invitation, and the one
// question under way.

import { clock } from "../../../shell/clock";
import { copyOf } from "../../../shell/copy-of";
import { packet } from "../../client-packet";
import type { MapSession } from "../../map-session";
import { oneLine } from "../../wire";

/** A player in sight. */
export interface Candidate {
	/** The account's number, and the unit's on the map. */
	id: number;
	charId: number;
	name: string;
	class: number;
	dead: boolean;
	/** Another one whenever the player comes into sight anew, or is somebody else by then. */
	token: number;
}

interface Relative {
	charId: number;
	name: string;
}

export interface Relations {
	partner?: Relative;
	child?: Relative;
}

interface Invitation {
	inviteId: number;
	/** On the steady clock, `clock()`. */
	expires: number;
	/** A token of 0 says that this parent wasn't in sight; the second one's name is empty then. */
	parents: { id: number; token: number; name: string }[];
}

/** The own acceptance, or the player who was asked; `expires` is on the steady clock. */
type Pending =
	| { kind: "reply"; expires: number }
	| { kind: "request"; expires: number; target: number; charId: number; name: string };

export interface Family {
	invite: (Invitation & { canAccept: boolean }) | null;
	pending: Pending | null;
	relations: Relations;
	/** Whoever of the own party is in sight and could be adopted. */
	candidates: Candidate[];
}

type Reason =
	| "invite"
	| "reply-sent"
	| "declined"
	| "request-sent"
	| "denied"
	| "adopted"
	| "candidates"
	| "candidate-unavailable"
	| "actor-unavailable"
	| "party-changed"
	| "death"
	| "warp"
	| "expired"
	| "unconfirmed"
	| "snapshot"
	| "relations";

declare module "../../events" {
	interface ServerEvents {
		familyState: { ownerCharId: number; reason: Reason; family: Family };
	}
}
declare module "../../map-session" {
	interface MapSession {
		family: {
			peers: Map<number, Candidate>;
			invite: Invitation | null;
			/** As the last snapshot said. */
			canAccept: boolean;
			pending: Pending | null;
			dead: boolean;
			/** Not known before the server or the gateway has told it. */
			level: number | undefined;
			relations: Relations;
			/** Every character that the gateway calls one of the family. */
			relatives: Set<number>;
		};
		/** The gateway has told new relations. */
		learnFamily(relations: unknown): void;
	}
}

export const INVITATION_MS = 60_000;
/** Novice to Thief, and Super Novice. */
export const CHILDREN = [0, 1, 2, 3, 4, 5, 6, 23];

/** The gateway may write numbers as text. */
function relativeOf(row: unknown): Relative | undefined {
	const { charId, name } = (row ?? {}) as { charId?: unknown; name?: unknown };
	if (!charId || typeof charId === "object") return undefined;
	return { charId: Number(charId), name: typeof name === "object" ? "" : oneLine(String(name ?? "")) };
}

export function relate({ family }: MapSession, given: unknown): void {
	const { partner, child } = (given ?? {}) as Record<keyof Relations, unknown>;
	family.relations = { partner: relativeOf(partner), child: relativeOf(child) };
	family.relatives = new Set(Object.values(given ?? {}).flatMap((row) => relativeOf(row)?.charId ?? []));
}

export const isCandidate = (session: MapSession, peer: Candidate | undefined): boolean =>
	peer !== undefined && !peer.dead && CHILDREN.includes(peer.class) && !session.family.relatives.has(peer.charId);

export const isInParty = ({ party }: MapSession, id: number): boolean =>
	party.members.some((member) => member.id === id && !member.offline);

/** Strangers come and go all the time; only somebody of the own party can be chosen. */
export const canBeChosen = (session: MapSession, peer: Candidate | undefined): boolean =>
	isCandidate(session, peer) && isInParty(session, peer!.id);

function areParentsThere(session: MapSession, { parents }: Invitation): boolean {
	const { peers } = session.family;
	const isThere = ({ id, token }: Invitation["parents"][number]): boolean => {
		const peer = peers.get(id);
		return peer?.token === token && !peer.dead && isInParty(session, id);
	};
	return isInParty(session, session.account) && parents.every(isThere);
}

export function canAccept(session: MapSession): boolean {
	const { dead, invite } = session.family;
	const mayBeChild = !dead && CHILDREN.includes(session.ownClass);
	return mayBeChild && invite !== null && clock() < invite.expires && areParentsThere(session, invite);
}

export function familyEvent(session: MapSession, reason: Reason): undefined {
	const { family, charId: ownerCharId } = session;
	const { invite, pending, relations, peers } = family;
	family.canAccept = canAccept(session);
	const told = copyOf({ invite: invite && { ...invite, canAccept: family.canAccept }, pending, relations });
	const candidates: Candidate[] = [];
	for (const peer of peers.values()) if (canBeChosen(session, peer)) candidates.push({ ...peer });
	session.emit({ type: "familyState", ownerCharId, reason, family: { ...told, candidates } });
}

export const reply = ({ parents: [first, second] }: Invitation, accept: boolean): Uint8Array =>
	packet("Adopt_reply", "3I", [first!.id, second!.id, accept ? 1 : 0]);

/** The server keeps an invitation open until it is answered, and nobody else could ask before. */
export function retireFamilyInvite(session: MapSession, reason: Reason): void {
	const { invite } = session.family;
	if (!invite) return;
	session.family.invite = null;
	if (session.accepted) session.write(reply(invite, false));
	familyEvent(session, reason);
}

/** Most who die or travel have no adoption under way, and hear nothing of one. */
export function endAll(session: MapSession, reason: "death" | "warp"): void {
	const { family } = session;
	const { pending, invite } = family;
	family.pending = null;
	if (invite) retireFamilyInvite(session, reason);
	else if (pending) familyEvent(session, reason);
}
