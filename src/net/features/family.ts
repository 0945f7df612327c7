// Adoption: a married couple asks a player of their party, who becomes their child. The server decides; this keeps who
// is in sight and could be adopted, the one invitation, and the one question under way.

import { characterData } from "../../data/jobs";
import { clock } from "../../shell/clock";
import { copyOf } from "../../shell/copy-of";
import { packet } from "../client-packet";
import type { ClientCommand, ClientCommands } from "../commands";
import type { NewEvent } from "../events";
import type { MapSession } from "../map-session";
import type { ProtocolFeature } from "../protocol";
import { FELL } from "../unit-kinds";
import { oneLine, textBetween, u32, unitNumber } from "../wire";
import { dealings } from "./dealings";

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

export interface Relative {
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

interface FromCharacter {
	ownerCharId: number;
	clientSession?: number;
}

interface FamilyCommands {
	/** Ends what has expired and tells everything anew; the server hears nothing of it. */
	familyTick: FromCharacter;
	familyReply: FromCharacter & { inviteId: number; accept: boolean };
	/** The candidate as the window showed it. */
	familyAdopt: FromCharacter & { target: number; charId: number; candidateToken: number };
}

declare module "../events" {
	interface ServerEvents {
		familyState: { ownerCharId: number; reason: Reason; family: Family };
		/** 0 they have a child, 1 a parent is below level 70, 2 the candidate is married. */
		familyDenied: { ownerCharId: number; result: number };
		/** `id` is the unit that is a child now: the one who was asked, or the own one. */
		familyAdopted: { ownerCharId: number; id: number; class: number };
	}
}
declare module "../commands" {
	interface ClientCommands extends FamilyCommands {}
}
declare module "../map-session" {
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

const INVITATION_MS = 60_000;
const ANSWER_MS = 10_000;
const HP = 5;
const BASE_LEVEL = 11;
const CLASS = 0;
const PLAYER = 0;
const DIED = 1;
const PARENT_LEVEL = 70;
const WEDDING_RING = [334, 335, 336];
/** Novice to Thief, and Super Novice. */
const CHILDREN = [0, 1, 2, 3, 4, 5, 6, 23];

/** The gateway may write numbers as text. */
function relativeOf(row: unknown): Relative | undefined {
	const { charId, name } = (row ?? {}) as { charId?: unknown; name?: unknown };
	if (!charId || typeof charId === "object") return undefined;
	return { charId: Number(charId), name: typeof name === "object" ? "" : oneLine(String(name ?? "")) };
}

function relate({ family }: MapSession, given: unknown): void {
	const { partner, child } = (given ?? {}) as Record<keyof Relations, unknown>;
	family.relations = { partner: relativeOf(partner), child: relativeOf(child) };
	family.relatives = new Set(Object.values(given ?? {}).flatMap((row) => relativeOf(row)?.charId ?? []));
}

const isCandidate = (session: MapSession, peer: Candidate | undefined): boolean =>
	peer !== undefined && !peer.dead && CHILDREN.includes(peer.class) && !session.family.relatives.has(peer.charId);

const isInParty = ({ party }: MapSession, id: number): boolean =>
	party.members.some((member) => member.id === id && !member.offline);

/** Strangers come and go all the time; only somebody of the own party can be chosen. */
const canBeChosen = (session: MapSession, peer: Candidate | undefined): boolean =>
	isCandidate(session, peer) && isInParty(session, peer!.id);

function areParentsThere(session: MapSession, { parents }: Invitation): boolean {
	const { peers } = session.family;
	const isThere = ({ id, token }: Invitation["parents"][number]): boolean => {
		const peer = peers.get(id);
		return peer?.token === token && !peer.dead && isInParty(session, id);
	};
	return isInParty(session, session.account) && parents.every(isThere);
}

function canAccept(session: MapSession): boolean {
	const { dead, invite } = session.family;
	const mayBeChild = !dead && CHILDREN.includes(session.ownClass);
	return mayBeChild && invite !== null && clock() < invite.expires && areParentsThere(session, invite);
}

function tellFamily(session: MapSession, reason: Reason): undefined {
	const { family, charId: ownerCharId } = session;
	const { invite, pending, relations, peers } = family;
	family.canAccept = canAccept(session);
	const told = copyOf({ invite: invite && { ...invite, canAccept: family.canAccept }, pending, relations });
	const candidates: Candidate[] = [];
	for (const peer of peers.values()) if (canBeChosen(session, peer)) candidates.push({ ...peer });
	session.emit({ type: "familyState", ownerCharId, reason, family: { ...told, candidates } });
}

const reply = ({ parents: [first, second] }: Invitation, accept: boolean): Uint8Array =>
	packet("Adopt_reply", "3I", [first!.id, second!.id, accept ? 1 : 0]);

/** The server keeps an invitation open until it is answered, and nobody else could ask before. */
function retire(session: MapSession, reason: Reason): void {
	const { invite } = session.family;
	if (!invite) return;
	session.family.invite = null;
	if (session.accepted) session.write(reply(invite, false));
	tellFamily(session, reason);
}

/** Most who die or travel have no adoption under way, and hear nothing of one. */
function endAll(session: MapSession, reason: "death" | "warp"): void {
	const { family } = session;
	const { pending, invite } = family;
	family.pending = null;
	if (invite) retire(session, reason);
	else if (pending) tellFamily(session, reason);
}

function die(session: MapSession): void {
	session.family.dead = true;
	endAll(session, "death");
}

/** True when the window may show something else. */
function see(session: MapSession, { id, charId, name, class: job, state }: NewEvent<"entity">): boolean {
	const { peers } = session.family;
	const dead = state === DIED;
	const known = peers.get(id);
	const isSame = known?.charId === charId && known.class === job;
	if (isSame && known.name === name && known.dead === dead) return false;
	const seen: Candidate = { id, charId, name, class: job, dead, token: isSame ? known.token : session.newNumber() };
	peers.set(id, seen);
	return canBeChosen(session, known) || canBeChosen(session, seen);
}

function lose(session: MapSession, id: number, died: boolean): boolean {
	const { family, account } = session;
	const { peers, invite, pending } = family;
	if (id === account && died) die(session);
	const peer = peers.get(id);
	const couldBeChosen = canBeChosen(session, peer);
	// Who lies there may rise again, and nobody would announce it.
	if (peer && died) peer.dead = true;
	else peers.delete(id);
	if (id === account || invite?.parents.some((parent) => parent.id === id)) retire(session, "actor-unavailable");
	if (pending?.kind === "request" && pending.target === id) {
		family.pending = null;
		tellFamily(session, "candidate-unavailable");
		return false;
	}
	return couldBeChosen;
}

function rise(session: MapSession, id: number): boolean {
	const { family, account } = session;
	if (id === account) family.dead = false;
	const peer = family.peers.get(id);
	if (peer) peer.dead = false;
	return canBeChosen(session, peer);
}

function changeClass(session: MapSession, id: number, job: number): boolean {
	const { family, account, charId: ownerCharId } = session;
	const { pending, peers } = family;
	const peer = peers.get(id);
	const couldBeChosen = canBeChosen(session, peer);
	if (peer) peer.class = job;
	const awaited = pending?.kind === "request" ? pending.target : pending ? account : undefined;
	if (id === awaited && characterData.isBaby(job)) {
		family.pending = null;
		session.emit({ type: "familyAdopted", ownerCharId, id, class: job });
		tellFamily(session, "adopted");
		return false;
	}
	return couldBeChosen || canBeChosen(session, peer);
}

/** True when others can be chosen now. */
function follow(session: MapSession, event: NewEvent): boolean {
	const { family, account } = session;
	switch (event.type) {
		case "entity":
			return event.kind === PLAYER && event.id !== account && see(session, event);
		case "vanish":
			return lose(session, event.id, event.reason === FELL);
		case "revive":
			return rise(session, event.id);
		case "stat":
			if (event.stat === BASE_LEVEL) family.level = event.value;
			if (event.stat === HP) {
				if (event.value > 0) family.dead = false;
				else die(session);
			}
			return false;
		case "partyLeave":
			if (event.id === account || family.invite?.parents.some(({ id }) => id === event.id))
				retire(session, "party-changed");
			return isCandidate(session, family.peers.get(event.id));
		case "partyMember":
			return isCandidate(session, family.peers.get(event.member.id));
		case "partyList":
			return event.members.some(({ id }) => isCandidate(session, family.peers.get(id)));
		case "appearance":
			return event.look === CLASS && changeClass(session, event.id, event.value);
		default:
			return false;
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
	tellFamily(session, "invite");
}

/** An adoption changes who one is: nothing else may be under way. */
const isBusy = (session: MapSession): boolean =>
	session.mail.pending !== null || Object.values(dealings(session)).some(Boolean);

function expire(session: MapSession): void {
	const { family } = session;
	const now = clock();
	if (family.invite && now >= family.invite.expires) retire(session, "expired");
	if (family.pending && now >= family.pending.expires) {
		family.pending = null;
		tellFamily(session, "unconfirmed");
	}
}

const asOneself =
	<Kind extends keyof FamilyCommands & keyof ClientCommands>(
		write: (command: ClientCommand<Kind>, session: MapSession) => Uint8Array | null,
	) =>
	(command: ClientCommand<Kind>, session: MapSession): Uint8Array | null => {
		if ((command as FromCharacter).ownerCharId !== session.charId) throw new Error("Watak keluarga sudah berubah.");
		expire(session);
		return write(command, session);
	};

function answer({ inviteId, accept }: ClientCommand<"familyReply">, session: MapSession): Uint8Array | null {
	const { family } = session;
	const { invite } = family;
	if (invite?.inviteId !== inviteId) return null;
	if (typeof accept !== "boolean") throw new Error("Pilih terima atau tolak adoption.");
	if (accept && (!canAccept(session) || isBusy(session)))
		throw new Error("Tutup transaksi; kedua-dua ibu bapa mesti berada dalam party dan kelihatan berdekatan.");
	family.invite = null;
	if (accept) family.pending = { kind: "reply", expires: clock() + ANSWER_MS };
	tellFamily(session, accept ? "reply-sent" : "declined");
	return reply(invite, accept);
}

function adopt(command: ClientCommand<"familyAdopt">, session: MapSession): Uint8Array {
	const { family, account, skills } = session;
	if (family.dead || family.pending || family.invite || isBusy(session))
		throw new Error("Tutup transaksi atau tunggu permintaan keluarga sedia ada.");
	if ((family.level ?? 0) < PARENT_LEVEL)
		throw new Error("Ibu bapa mesti mencapai level70; tunggu status native selesai dimuatkan.");
	const target = unitNumber(command.target);
	const child = family.peers.get(target);
	const isShown = child?.charId === command.charId && child.token === command.candidateToken;
	if (!isShown || child.dead || !CHILDREN.includes(child.class))
		throw new Error("Calon anak sudah berubah atau tidak sesuai.");
	if (family.relatives.has(child.charId)) throw new Error("Pemain ini sudah berada dalam keluarga kau.");
	if (!isInParty(session, target) || !isInParty(session, account))
		throw new Error("Calon anak mesti berada dalam party yang sama.");
	if (!WEDDING_RING.every((skill) => skills.get(skill)?.level))
		throw new Error("Pakai wedding ring; kedua-dua ibu bapa mesti berkahwin, level70+ dan dalam party yang sama.");
	// A person answers, and may take as long as the invitation stands.
	const expires = clock() + INVITATION_MS + ANSWER_MS;
	family.pending = { kind: "request", target, charId: child.charId, name: child.name, expires };
	tellFamily(session, "request-sent");
	return packet("Adopt_request", "I", [target]);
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
			tellFamily(session, "relations");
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
		if (others || (family.invite && family.canAccept !== canAccept(session))) tellFamily(session, "candidates");
	},
	reads: {
		"0x216": (session, b) => {
			session.family.pending = null;
			session.emit({ type: "familyDenied", ownerCharId: session.charId, result: u32(b, 2) });
			return tellFamily(session, "denied");
		},
		"0x1f6": invited,
	},
	writes: {
		familyTick: asOneself((_command, session) => {
			tellFamily(session, "snapshot");
			return null;
		}),
		familyReply: asOneself(answer),
		familyAdopt: asOneself(adopt),
	},
};
