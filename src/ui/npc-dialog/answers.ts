// What the player answers in a talk, and the waiting for what the script says to it.

import type { Gameplay } from "../../game/gameplay";
import { OneCommand } from "../../game/pending";
import { send } from "../../net/network";
import type { DialogPages } from "./pages";
import { type DialogState, NO_CHOICE } from "./talk";

declare module "../../game/gameplay" {
	interface Gameplay {
		/** False when the answer didn't go out; then nothing has changed. */
		sendServerNpcResponse(state: DialogState, reply: Reply): boolean;
		chooseServerNpcMenu(npc: number, choice: number, state: DialogState | null, revision?: number): boolean;
		/** The player's CLOSE. */
		cancelServerNpcDialog(): void;
	}
}

type Reply =
	| { type: "npcNext" | "npcClose" }
	| { type: "npcMenu"; choice: number }
	| { type: "npcNumber"; value: number }
	| { type: "npcString"; value: string };

const PATIENCE = 10_000;
const NOT_SENT = "Arahan NPC belum dapat dihantar. Cuba sekali lagi.";

/** Gives what is to be called when the script has said something, or has opened a window. */
export function installDialogAnswers(game: Gameplay, pages: DialogPages): () => void {
	const waiting = new OneCommand<{ state: DialogState }>(game, {
		patience: PATIENCE,
		over({ state }) {
			if (game.currentServerNpcDialog(state) && state.mode === "pending")
				game.showServerNpcControlPage(state, "Respons NPC belum diterima. Klik CLOSE untuk keluar dan cuba semula.");
		},
	});
	const stopWaiting = (): void => waiting.forget();

	/** Whoever was visited to have cards taken out is left, too. */
	const endVisit = (npc: number): void => {
		if (game._cardRemoveNpc === npc) game._cardRemoveNpc = null;
	};

	game.sendServerNpcResponse = (state, reply) => {
		if (!game.currentServerNpcDialog(state)) return false;
		const isLast = reply.type === "npcClose" || (reply.type === "npcMenu" && reply.choice === NO_CHOICE);
		const answer = { ...reply, target: state.npc };
		stopWaiting();
		if (!(isLast ? send(answer) : waiting.send(answer, { state }))) {
			game.warn(NOT_SENT);
			return false;
		}
		if (isLast) {
			endVisit(state.npc);
			game.resetServerNpcDialog();
			return true;
		}
		Object.assign(state, { mode: "pending", awaiting: reply.type, revision: state.revision + 1 });
		pages.empty();
		return true;
	};

	game.chooseServerNpcMenu = (npc, choice, state, revision) =>
		game.currentServerNpcDialog(state, revision) &&
		state.npc === npc &&
		state.mode === "menu" &&
		game.sendServerNpcResponse(state, { type: "npcMenu", choice });

	game.cancelServerNpcDialog = () => {
		const state = game.serverDialogState;
		if (!game.currentServerNpcDialog(state)) return;
		switch (state.mode) {
			case "menu":
				game.sendServerNpcResponse(state, { type: "npcMenu", choice: NO_CHOICE });
				break;
			case "next":
				// The script rests until it is told to go on; what it says then is the end.
				state.cancelling = true;
				state.cancelling = game.sendServerNpcResponse(state, { type: "npcNext" });
				break;
			case "close":
			case "input":
				game.sendServerNpcResponse(state, { type: "npcClose" });
				break;
			default:
				// An answer may be on its way to the script. A second word now could lead it on by two steps.
				state.cancelling = true;
				state.revision += 1;
				stopWaiting();
				endVisit(state.npc);
				pages.empty();
		}
	};

	return stopWaiting;
}
