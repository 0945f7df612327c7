// Talks with the people of the map server. Their scripts lead the talk; the player reads, chooses, writes and leaves.

import type { Gameplay } from "../../game/gameplay";
import { askHost, stopAsking } from "../../kit/text-input";
import { withoutColours } from "../../kit/text-layout";
import type { ServerEvents } from "../../net/events";
import { send } from "../../net/network";
import { checkMessage } from "../../shell/chat-line";
import { installDialogAnswers } from "./answers";
import { installDialogPages } from "./pages";
import { type Answer, answersItself, choicesOf, type DialogState, NO_CHOICE, numberIn } from "./talk";

declare module "../../game/gameplay" {
	interface Gameplay {
		/**
		 * One object for a whole talk, changed in place and replaced by the next talk, so
		 * callbacks can tell by identity whether theirs is still open.
		 */
		serverDialogState: DialogState | null;
		/**
		 * Null between talks, and after talkToServerNpc until the script's first word.
		 */
		serverNpc: number | null;
		/** Talks to a person. Whatever talk went before is given up. */
		talkToServerNpc(npc: number): boolean;
		currentServerNpcDialog(state: DialogState | null, revision?: number): state is DialogState;
		startServerNpcDialog(npc: number): DialogState;
		/** Ends the talk here, without a word to the server. */
		resetServerNpcDialog(): void;
		showServerDialog(event: ServerEvents["dialog"]): void;
		controlServerNpcDialog(event: ServerEvents["dialogControl"], autoNext?: boolean): void;
		requestServerNpcInput(event: ServerEvents["dialogInput"]): void;
		clearServerNpcPage(event: ServerEvents["dialogClear"]): void;
	}
}

export function installNpcDialog(game: Gameplay): void {
	const pages = installDialogPages(game);
	const stopWaiting = installDialogAnswers(game, pages);
	/** The host's dialog is open, and outlives the talk unless it is taken back. */
	let isAsking = false;

	// Callbacks that may come late ask this first. Without a revision it asks whether the talk is
	// still open; with one, also whether nothing has been said, answered or cleared since the
	// callback was made.
	game.currentServerNpcDialog = (state, revision): state is DialogState =>
		Boolean(state) &&
		game.serverOnline &&
		state === game.serverDialogState &&
		state!.npc === game.serverNpc &&
		game.isCurrent(state!) &&
		(revision === undefined || revision === state!.revision);

	game.resetServerNpcDialog = () => {
		if (isAsking) stopAsking();
		isAsking = false;
		stopWaiting();
		game.serverDialogState = null;
		game.serverNpc = null;
		pages.empty();
	};
	// Gives the fields their first values; it needs both pages and stopWaiting, so it comes after
	// the two installers.
	game.resetServerNpcDialog();

	game.startServerNpcDialog = (npc) => {
		const open = game.serverDialogState;
		// Words, menus and controls of one person go on with the same state, so the lines gathered
		// so far stay. Another person, or a state that is no longer current, starts afresh.
		if (open?.npc === npc && game.currentServerNpcDialog(open)) return open;
		game.resetServerNpcDialog();
		game.serverNpc = npc;
		game.serverDialogState = {
			npc,
			session: game._characterSession,
			generation: game.serverGeneration ?? 0,
			revision: 0,
			mode: "text",
			awaiting: null,
			cancelling: false,
		};
		return game.serverDialogState;
	};

	game.talkToServerNpc = (npc) => {
		game.resetServerNpcDialog();
		game._cardRemoveNpc = null;
		return send({ type: "npc", target: npc });
	};

	/** The script has said something: the answer before it is dealt with. */
	function hear(npc: number, mode: DialogState["mode"]): { state: DialogState; after: Answer | null } {
		// The awaited answer must be read before Object.assign clears it on this same object.
		// Text, NEXT control, the player's answer and the next text take the revision from 0 to 1,
		// 2, 3 and 4.
		const state = game.startServerNpcDialog(npc);
		const after = state.awaiting;
		stopWaiting();
		Object.assign(state, { mode, awaiting: null, revision: state.revision + 1 });
		return { state, after };
	}

	game.showServerDialog = ({ npc, text, menu }) => {
		const { state } = hear(npc, menu ? "menu" : "text");
		// The player has already closed: a menu is declined, which ends the talk, and plain text
		// is dropped until a control or a menu follows.
		if (state.cancelling) {
			if (menu) game.sendServerNpcResponse(state, { type: "npcMenu", choice: NO_CHOICE });
			return;
		}
		game.serverDialogCanNext = false;
		// A menu's text holds its choices, not speech; the lines from before it stay and are shown
		// above it.
		if (!menu) game.serverDialogLines.push(withoutColours(text));
		pages.show(state, menu ? choicesOf(text) : undefined);
	};

	game.controlServerNpcDialog = ({ npc, next }, autoNext = false) => {
		if (game.serverNpc !== null && game.serverNpc !== npc) return;
		const { state, after } = hear(npc, next ? "next" : "close");
		const textless = !game.serverDialogLines.length;
		const { cancelling } = state;
		// If the automatic answer can't be sent, the page below still gives the player a button to
		// press.
		const done = answersItself({ next, textless, after, cancelling, automatic: autoNext });
		if (done && game.sendServerNpcResponse(state, { type: next ? "npcNext" : "npcClose" })) return;
		game.showServerNpcControlPage(state, next ? "Klik NEXT untuk teruskan." : "Urusan selesai. Klik CLOSE.");
	};

	game.requestServerNpcInput = ({ npc, number }) => {
		const { state } = hear(npc, "input");
		// Taken after hear has raised it, so an answer written after the script has moved on is
		// ignored.
		const { revision } = state;
		if (state.cancelling) return game.cancelServerNpcDialog();
		const again = (why: string): void => {
			game.warn(why);
			game.requestServerNpcInput({ npc, number });
		};
		// Set before the call, or a callback that ran at once would have its false overwritten.
		isAsking = true;
		const asked = askHost(number ? "Masukkan nombor:" : "Input NPC:", (written) => {
			isAsking = false;
			if (!game.currentServerNpcDialog(state, revision) || state.mode !== "input") return;
			if (!written) return game.cancelServerNpcDialog();
			const value = numberIn(written);
			// Compared with undefined, so that a value of 0 passes as a number.
			if (number && value === undefined) return again("Masukkan nombor yang sah.");
			if (!number && !checkMessage(written).valid) return again("Input NPC terlalu panjang.");
			const sent = number
				? game.sendServerNpcResponse(state, { type: "npcNumber", value: value! })
				: game.sendServerNpcResponse(state, { type: "npcString", value: written });
			// An unsent answer leaves the mode at "input", so CLOSE can still send npcClose.
			if (!sent) game.showServerNpcControlPage(state, "Input belum dapat dihantar. Klik CLOSE untuk keluar.");
		});
		if (!asked) game.showServerNpcControlPage(state, "Input NPC tidak tersedia. Klik CLOSE untuk keluar.");
		else if (game.serverDialog) game.serverDialog.isVisible = false;
	};

	game.clearServerNpcPage = ({ npc }) => {
		if (game.serverNpc !== null && game.serverNpc !== npc) return;
		// Menu buttons and questions made for the cleared page hold the old revision and no longer
		// answer.
		if (game.serverDialogState) game.serverDialogState.revision += 1;
		pages.empty();
	};

	// Closing the window goes through the cancel and answers the script; entering, leaving and
	// warping only forget the talk here.
	game.addFeature({
		windows: { serverDialog: { place: "stays", close: game.cancelServerNpcDialog } },
		enter: game.resetServerNpcDialog,
		leave: game.resetServerNpcDialog,
		hears: {
			dialog: game.showServerDialog,
			dialogControl: (event) => game.controlServerNpcDialog(event),
			dialogInput: game.requestServerNpcInput,
			dialogClear: game.clearServerNpcPage,
			warp: game.resetServerNpcDialog,
			// A window that opens is an answer, too.
			shopChoice: stopWaiting,
			shop: stopWaiting,
			storage: stopWaiting,
			skillMenu: stopWaiting,
		},
	});
}
