// Letters between characters: what the server asks and tells about them, and what the player wants with them.

import { clock } from "../../../shell/clock";
import type { ClientCommand, ClientCommands } from "../../commands";
import type { NewEvent } from "../../events";
import type { MapSession } from "../../map-session";
import type { ProtocolFeature } from "../../protocol";
import { HV_TCP_DATA } from "../../tables";
import { FELL } from "../../unit-kinds";
import { ZENY } from "../character";
import { cancelDraft, draftReaders, draftWriters } from "./draft";
import { letterReaders, letterWriters, type MailCommand, mailCreators } from "./letters";
import { emptyMailbox, isWaiting, type MailReason, mailEvent, overdue, retireMailDraft } from "./state";

declare module "../../commands" {
	interface ClientCommands {
		/** The player has waited long enough: what became of the job? The answer is a "mailState". */
		mailTimeout: MailCommand;
	}
}

type MailKind = Extract<keyof ClientCommands, `mail${string}`>;

/** For this character only, and one at a time: whoever asks again before the answer might do a thing twice. */
const inTurn =
	<Kind extends MailKind>(write: (command: ClientCommand<Kind>, session: MapSession) => Uint8Array | null) =>
	(command: ClientCommand<Kind>, session: MapSession): Uint8Array | null => {
		if (command.ownerCharId !== session.charId) return null;
		if (isWaiting(session.mail)) throw new Error("Tunggu pengesahan surat sebelumnya.");
		return write(command, session);
	};

function waited({ ownerCharId }: ClientCommand<"mailTimeout">, session: MapSession): null {
	const { pending } = session.mail;
	if (ownerCharId !== session.charId) return null;
	if (!pending) mailEvent(session, "timeout");
	else if (pending.until <= clock()) overdue(session, pending);
	return null;
}

/** Neither the dead nor those who travel go on writing, and the server's window doesn't wait for them. */
function interrupts({ account, mail }: MapSession, event: NewEvent): boolean {
	const gone = event.type === "warp" || (event.type === "vanish" && event.id === account && event.reason === FELL);
	return gone && (mail.draft !== null || mail.pending !== null);
}

/** What happens elsewhere and shows in the mailbox. */
function noticed(session: MapSession, event: NewEvent): MailReason | undefined {
	switch (event.type) {
		case "stat":
			return event.stat === ZENY ? "wallet" : undefined;
		case "statusEffect": {
			if (event.id !== session.account || event.status !== HV_TCP_DATA.limits.mailDailyStatus) return undefined;
			session.mail.dailyCount = event.active && event.values ? Math.max(0, event.values[1] ?? 0) : null;
			return "daily";
		}
		case "inventory":
		case "creatorName":
			return mailCreators(session) ? "creator" : undefined;
		default:
			return undefined;
	}
}

export const mail: ProtocolFeature = {
	begins(session) {
		session.mail = emptyMailbox();
		session.mailSentAt = Number.NEGATIVE_INFINITY;
		session.mailMissedNames = new Set();
	},
	watches: (next) => (session, event) => {
		const closes = interrupts(session, event);
		if (closes) retireMailDraft(session);
		next(session, event);
		const reason = closes ? "closed" : noticed(session, event);
		if (reason) mailEvent(session, reason);
	},
	reads: { ...letterReaders, ...draftReaders },
	writes: {
		mailTimeout: waited,
		mailCancel: (command, session) => (command.ownerCharId === session.charId ? cancelDraft(command, session) : null),
		mailList: inTurn(letterWriters.mailList),
		mailRead: inTurn(letterWriters.mailRead),
		mailClaimZeny: inTurn(letterWriters.mailClaimZeny),
		mailClaimItems: inTurn(letterWriters.mailClaimItems),
		mailDelete: inTurn(letterWriters.mailDelete),
		mailReturn: inTurn(letterWriters.mailReturn),
		mailBegin: inTurn(draftWriters.mailBegin),
		mailRecipient: inTurn(draftWriters.mailRecipient),
		mailAdd: inTurn(draftWriters.mailAdd),
		mailRemove: inTurn(draftWriters.mailRemove),
		mailSend: inTurn(draftWriters.mailSend),
	},
};
