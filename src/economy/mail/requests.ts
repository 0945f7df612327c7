// What the mailbox asks the server for: one thing at a time. Whatever moves a letter, its money or its things is never
// asked for twice, and a letter whose fate nobody has told leaves a mark that outlives the game.

import type { Gameplay } from "../../game/gameplay";
import { OneCommand, type PendingCommand } from "../../game/pending";
import type { ClientCommand, ClientCommands } from "../../net/commands";
import { emptyMailbox, isWaiting, type Mailbox, type MailReason } from "../../net/features/mail/state";
import { send } from "../../net/network";
import { FELL } from "../../net/unit-kinds";

type Kind = Exclude<Extract<keyof ClientCommands, `mail${string}`>, "mailCancel" | "mailTimeout">;
export type MailOrder = { [K in Kind]: { type: K } & Omit<ClientCommands[K], "ownerCharId"> }[Kind];

declare module "../../game/gameplay" {
	interface Gameplay {
		/** As the session told it last. */
		mailbox: Mailbox;
		/** On its way to the session; from then on the mailbox has it as `pending`. */
		mailRequest: PendingCommand | null;
	}
}

interface Requests {
	/** The next thing can't be asked for yet. */
	readonly mailBusy: boolean;
	mailCommand(order: MailOrder): boolean;
	/** Takes the draft back from the server, at any time. */
	cancelDraft(): void;
	readonly isClosing: boolean;
}

/** A little longer than the session waits for an answer. */
const PATIENCE = 11_000;

const markOf = ({ charId }: Gameplay): string => `hv_mail_unconfirmed_${charId}`;

/** A letter has gone out, and nobody has told what became of it. */
export const isUnconfirmed = (game: Gameplay): boolean =>
	Boolean(game.charId) && globalThis.HV_Storage?.getItem(markOf(game)) != null;

export function markUnconfirmed(game: Gameplay, is: boolean): void {
	if (!game.charId) return;
	if (is) globalThis.HV_Storage?.setItem(markOf(game), Date.now());
	else globalThis.HV_Storage?.removeItem(markOf(game));
}

/** What has changed about the mailbox; or something will not even be asked, such as for the words of a letter. */
export type MailNews = MailReason | "refused" | "refusedRead";

export function installRequests(game: Gameplay, told: (what: MailNews) => void): Requests {
	/** The draft whose end has been asked for. */
	let closing: number | null = null;
	game.mailbox = emptyMailbox();

	const orders = new OneCommand(game, {
		shown: "mailRequest",
		stamp: "mailRequestId",
		patience: PATIENCE,
		over({ type }, refused) {
			if (refused) told(type === "mailRead" ? "refusedRead" : "refused");
			// The session tells how things stand, unless there is none.
			else if (!send({ type: "mailTimeout", ownerCharId: game.charId })) told("timeout");
		},
	});

	/** Who travels or falls writes no further: the session has closed the draft. */
	function interrupted(): void {
		closing = null;
		game.mailbox = { ...game.mailbox, draft: null, nativeWriting: false };
	}

	game.addFeature({
		enter() {
			closing = null;
			game.mailbox = emptyMailbox();
		},
		refused(command: ClientCommand) {
			if (command.type === "mailCancel" && command.draftId === closing) closing = null;
		},
		hears: {
			warp: interrupted,
			disconnect: interrupted,
			vanish: ({ id, reason }) => id === game.charAccountId && reason === FELL && interrupted(),
			mailState({ reason, state }) {
				game.mailbox = state;
				if (state.draft?.id !== closing) closing = null;
				if (reason === "pending") {
					orders.answered();
					if (state.pending?.kind === "send") markUnconfirmed(game, true);
				}
				if (reason === "send") markUnconfirmed(game, false);
				told(reason);
			},
		},
	});

	return {
		get mailBusy() {
			return orders.current !== null || isWaiting(game.mailbox) || closing !== null;
		},
		get isClosing() {
			return closing !== null;
		},
		mailCommand(order) {
			return game.socialReady() && !this.mailBusy && orders.send(order);
		},
		cancelDraft() {
			const { draft } = game.mailbox;
			if (!draft || closing !== null) return;
			closing = draft.id;
			if (!send({ type: "mailCancel", ownerCharId: game.charId, draftId: draft.id })) closing = null;
		},
	};
}
