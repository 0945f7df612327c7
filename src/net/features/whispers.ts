// Private messages, and whose the server keeps away.

import { copyOf } from "../../shell/copy-of";
import { packet } from "../client-packet";
import type { MapSession } from "../map-session";
import { friendName, spokenLine } from "../player-words";
import { type ProtocolFeature, reading } from "../protocol";
import { HV_TCP_DATA, type Layout } from "../tables";
import { numberAt, rowsFrom, textAt, textFrom, utf8 } from "../wire";
import type { Sender } from "./friends";

/** One name, or everybody; blocked, or let in again. */
interface PrivacyChange {
	all: boolean;
	/** 0 blocks, 1 allows. */
	type: number;
}

export interface PmPrivacy {
	/** Names whose messages the server keeps away, in its order. */
	ignored: string[];
	denyAll: boolean;
	/** Sent and not answered yet. One at a time. */
	pending: PrivacyChange | null;
}

type Reason = "list" | "result" | "pending" | "unconfirmed";

declare module "../events" {
	interface ServerEvents {
		whisper: { ownerCharId: number; from: string; senderId: number; admin: boolean; text: string };
		/** 0 delivered, 1 not there, 2 blocked, 3 they let nobody in. It names neither the message nor whom it was for. */
		whisperResult: { ownerCharId: number; result: number };
		/** "unconfirmed": the server never answered the last change. */
		pmPrivacyState: { ownerCharId: number; reason: Reason; privacy: PmPrivacy };
		/** 0 changed, 2 the list is full; otherwise nothing has changed. */
		pmPrivacyResult: { ownerCharId: number; all: boolean; result: number };
	}
}
declare module "../commands" {
	interface ClientCommands {
		/** The token finds the message again, should it not go out. */
		whisper: Sender & { name: string; text: string; whisperToken?: number };
		pmIgnore: Sender & { name: string; block: boolean };
		pmIgnoreAll: Sender & { block: boolean };
		pmIgnoreList: object;
	}
}
declare module "../map-session" {
	interface MapSession {
		pmPrivacy: PmPrivacy;
	}
}

const BLOCK = 0;
const ALLOW = 1;
const ANSWER_MS = 10_000;

function privacyEvent(session: MapSession, reason: Reason): undefined {
	session.emit({ type: "pmPrivacyState", ownerCharId: session.charId, reason, privacy: copyOf(session.pmPrivacy) });
}

/** Only the server ends the waiting; without an end of its own nothing could be changed any more. */
function awaitAnswer(session: MapSession, pending: PrivacyChange): void {
	const { pmPrivacy } = session;
	pmPrivacy.pending = pending;
	setTimeout(() => {
		if (pmPrivacy.pending !== pending) return;
		pmPrivacy.pending = null;
		privacyEvent(session, "unconfirmed");
	}, ANSWER_MS);
	privacyEvent(session, "pending");
}

function onlyOneChange({ pmPrivacy }: MapSession): void {
	if (pmPrivacy.pending) throw new Error("Tunggu pengesahan sekatan PM.");
}

const answered =
	(all: boolean) =>
	({ fields }: Layout) =>
	(session: MapSession, b: Uint8Array): undefined => {
		const type = numberAt(b, fields.type);
		const result = numberAt(b, fields.result);
		const { pmPrivacy } = session;
		if (all && !result) {
			// The server forgets the names only when nobody was kept out but them.
			if (type === ALLOW && !pmPrivacy.denyAll) pmPrivacy.ignored = [];
			if (type === BLOCK || type === ALLOW) pmPrivacy.denyAll = type === BLOCK;
		}
		if (pmPrivacy.pending?.all === all && pmPrivacy.pending.type === type) pmPrivacy.pending = null;
		session.emit({ type: "pmPrivacyResult", ownerCharId: session.charId, all, result });
		privacyEvent(session, "result");
		if (session.ready) session.write(packet("PMIgnoreList"));
	};

export const whispers: ProtocolFeature = {
	begins(session) {
		session.pmPrivacy = { ignored: [], denyAll: false, pending: null };
	},
	reads: {
		ZC_WHISPER: reading(["PACKET_ZC_WHISPER"], ({ size, fields }) => ({ charId }, b) => {
			if (b.length < size) throw new Error("Panjang PM server tidak sah.");
			return {
				type: "whisper",
				ownerCharId: charId,
				from: textAt(b, fields.sender),
				senderId: numberAt(b, fields.senderGID),
				admin: numberAt(b, fields.isAdmin) !== 0,
				text: textFrom(b, size),
			};
		}),
		ZC_ACK_WHISPER: reading(["PACKET_ZC_ACK_WHISPER"], ({ fields }) => ({ charId }, b) => {
			if (numberAt(b, fields.CID) !== charId) return undefined;
			return { type: "whisperResult", ownerCharId: charId, result: numberAt(b, fields.result) };
		}),
		ZC_WHISPER_LIST: reading(["PACKET_ZC_WHISPER_LIST", "PACKET_ZC_WHISPER_LIST_sub"], ({ size }, row) => {
			const most = HV_TCP_DATA.limits.ignored;
			return (session, b) => {
				const refusal = "Senarai sekatan PM tidak sah.";
				const nameAt = (_b: Uint8Array, { name }: Layout["fields"], from: number) => textAt(b, name, from);
				session.pmPrivacy.ignored = rowsFrom(b, size, row, refusal, nameAt, most);
				return privacyEvent(session, "list");
			};
		}),
		ZC_SETTING_WHISPER_PC: reading(["PACKET_ZC_SETTING_WHISPER_PC"], answered(false)),
		ZC_SETTING_WHISPER_STATE: reading(["PACKET_ZC_SETTING_WHISPER_STATE"], answered(true)),
	},
	writes: {
		whisper: ({ name, text }) => {
			const to = friendName(name);
			const line = utf8(spokenLine(text, "PM maksimum200aksara dan254bait."));
			return packet("WisMessage", "H24s", [28 + line.length, to], line);
		},
		pmIgnore: ({ name, block }, session) => {
			onlyOneChange(session);
			const type = block ? BLOCK : ALLOW;
			const bytes = packet("PMIgnore", "24sB", [friendName(name), type]);
			awaitAnswer(session, { all: false, type });
			return bytes;
		},
		pmIgnoreAll: ({ block }, session) => {
			onlyOneChange(session);
			const type = block ? BLOCK : ALLOW;
			const bytes = packet("PMIgnoreAll", "B", [type]);
			awaitAnswer(session, { all: true, type });
			return bytes;
		},
		pmIgnoreList: () => packet("PMIgnoreList"),
	},
};
