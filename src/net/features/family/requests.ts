// Asking a player to be one's child, and answering whoever asks.

import { clock } from "../../../shell/clock";
import { packet } from "../../client-packet";
import type { ClientCommand, ClientCommands } from "../../commands";
import type { MapSession } from "../../map-session";
import type { ProtocolFeature } from "../../protocol";
import { unitNumber } from "../../wire";
import { dealings } from "../dealings";
import { CHILDREN, canAccept, familyEvent, isInParty, reply, retireFamilyInvite } from "./state";

interface FromCharacter {
	/**
	 * Must be the session's own character, or the command is refused before anything else happens.
	 */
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

declare module "../../commands" {
	interface ClientCommands extends FamilyCommands {}
}

/**
 * How long an answer is awaited, both after asking and after accepting.
 */
const ANSWER_MS = 10_000;
const PARENT_LEVEL = 70;
const WEDDING_RING = [334, 335, 336];

/** An adoption changes who one is: nothing else may be under way. */
const isBusy = (session: MapSession): boolean =>
	session.mail.pending !== null || Object.values(dealings(session)).some(Boolean);

/**
 * No timer runs here: this is called before each family command, so a question asked at 0 ends
 * with the first command from 10,000 on. An expired invitation is also refused to the server,
 * while an expired question is only dropped and told.
 */
function expire(session: MapSession): void {
	const { family } = session;
	const now = clock();
	if (family.invite && now >= family.invite.expires) retireFamilyInvite(session, "expired");
	if (family.pending && now >= family.pending.expires) {
		family.pending = null;
		familyEvent(session, "unconfirmed");
	}
}

/**
 * Wraps a writer so that the owner is checked first and expired things are ended next; the writer
 * then works on what is left.
 */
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
	// An answer to an invitation that has ended or been replaced does nothing, without an error.
	if (invite?.inviteId !== inviteId) return null;
	if (typeof accept !== "boolean") throw new Error("Pilih terima atau tolak adoption.");
	// Only accepting has conditions; declining works even with a trade open or a parent gone.
	if (accept && (!canAccept(session) || isBusy(session)))
		throw new Error("Tutup transaksi; kedua-dua ibu bapa mesti berada dalam party dan kelihatan berdekatan.");
	// Cleared before the event, so that the snapshot no longer shows it. The local `invite` still
	// holds the parents for the packet.
	family.invite = null;
	// This is what lets a later change of the own class count as the adoption.
	if (accept) family.pending = { kind: "reply", expires: clock() + ANSWER_MS };
	familyEvent(session, accept ? "reply-sent" : "declined");
	return reply(invite, accept);
}

function adopt(command: ClientCommand<"familyAdopt">, session: MapSession): Uint8Array {
	const { family, account, skills } = session;
	if (family.dead || family.pending || family.invite || isBusy(session))
		throw new Error("Tutup transaksi atau tunggu permintaan keluarga sedia ada.");
	// A level not yet known counts as 0 and is refused.
	if ((family.level ?? 0) < PARENT_LEVEL)
		throw new Error("Ibu bapa mesti mencapai level70; tunggu status native selesai dimuatkan.");
	const target = unitNumber(command.target);
	const child = family.peers.get(target);
	// A player who left and came back has another token, so a choice made from an old window fails
	// here.
	const isShown = child?.charId === command.charId && child.token === command.candidateToken;
	// The token alone isn't enough: dying or an appearance change alters the player but keeps the
	// token.
	if (!isShown || child.dead || !CHILDREN.includes(child.class))
		throw new Error("Calon anak sudah berubah atau tidak sesuai.");
	if (family.relatives.has(child.charId)) throw new Error("Pemain ini sudah berada dalam keluarga kau.");
	if (!isInParty(session, target) || !isInParty(session, account))
		throw new Error("Calon anak mesti berada dalam party yang sama.");
	// All three skills are needed, each with a level above 0.
	if (!WEDDING_RING.every((skill) => skills.get(skill)?.level))
		throw new Error("Pakai wedding ring; kedua-dua ibu bapa mesti berkahwin, level70+ dan dalam party yang sama.");
	const expires = clock() + ANSWER_MS;
	// Set before the event so that the snapshot shows it. `sight.ts` compares `target` when a unit
	// vanishes or changes class.
	family.pending = { kind: "request", target, charId: child.charId, name: child.name, expires };
	familyEvent(session, "request-sent");
	return packet("Adopt_request", "I", [target]);
}

export const familyWriters: ProtocolFeature["writes"] = {
	familyTick: asOneself((_command, session) => {
		// Expired things have been told by now, so this event comes last and shows the state after
		// them.
		familyEvent(session, "snapshot");
		return null;
	}),
	familyReply: asOneself(answer),
	familyAdopt: asOneself(adopt),
};
