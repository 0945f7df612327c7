// Talks with the people of the map server. Their scripts lead the talk; the player reads, chooses, writes and leaves.

import type { Rectangle } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { askHost } from "../../kit/text-input";
import { checkMessage } from "../../kit/text-layout";
import type { ServerEvents } from "../../net/events";
import { send } from "../../net/network";
import { clock } from "../../shell/clock";
import { YELLOW } from "../../shell/colors";
import { type DialogPanel, dialogPanel } from "./panel";
import {
	type Answer,
	answersItself,
	type Choice,
	catalogueIn,
	choicesOf,
	type DialogState,
	NO_CHOICE,
	numberIn,
	pagesOf,
	withoutColours,
} from "./talk";

declare module "../../game/gameplay" {
	interface Gameplay {
		serverDialog: Rectangle | null;
		serverDialogState: DialogState | null;
		serverNpc: number | null;
		/** The texts since the last answer, and how they are cut into pages. */
		serverDialogLines: string[];
		serverDialogPages: string[];
		serverDialogPage: number;
		/** NEXT goes on with the talk, not only to the next page. */
		serverDialogCanNext: boolean;
		/** The pages stand above a menu. */
		serverDialogMenu: boolean;
		_serverNpcResponseTimer: ReturnType<typeof setTimeout> | null;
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
		/** False when the answer didn't go out; then nothing has changed. */
		sendServerNpcResponse(state: DialogState, reply: Reply): boolean;
		/** Shows what was said with the way on or out; the fallback where nothing was said. */
		showServerNpcControlPage(state: DialogState, fallback?: string): void;
		ensureServerNpcDialog(): DialogPanel;
		/** Lays a menu of the Beta Helper out; false for all others. */
		showBetaCatalogChoices(state: DialogState, choices: readonly string[]): boolean;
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
const CHOICES = 3;
/** A second tap that was meant for the page before must not send the character off. */
const STILL_READING = 400;

export function installNpcDialog(game: Gameplay): void {
	let view: DialogPanel | undefined;
	let answeredAt = Number.NEGATIVE_INFINITY;
	game.serverDialog = null;
	game._serverNpcResponseTimer = null;

	function stopWaiting(): void {
		clearTimeout(game._serverNpcResponseTimer ?? undefined);
		game._serverNpcResponseTimer = null;
	}

	/** What the page says, without what one can do about it. */
	function emptyPage(): void {
		game.serverDialogLines = [];
		game.serverDialogPages = [];
		game.serverDialogPage = 0;
		game.serverDialogCanNext = false;
		game.serverDialogMenu = false;
		if (!view) return;
		view.window.isVisible = false;
		view.choices.isVisible = false;
		view.next.isVisible = false;
	}
	emptyPage();

	game.currentServerNpcDialog = (state, revision): state is DialogState =>
		Boolean(state) &&
		game.serverOnline &&
		state === game.serverDialogState &&
		state!.npc === game.serverNpc &&
		state!.session === game._characterSession &&
		state!.generation === game.serverGeneration &&
		(revision === undefined || revision === state!.revision);

	game.resetServerNpcDialog = () => {
		stopWaiting();
		game.serverDialogState = null;
		game.serverNpc = null;
		emptyPage();
	};
	game.resetServerNpcDialog();

	game.startServerNpcDialog = (npc) => {
		const open = game.serverDialogState;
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

	/** Whoever was visited to have cards taken out is left, too. */
	const endVisit = (npc: number): void => {
		if (game._cardRemoveNpc === npc) game._cardRemoveNpc = null;
	};

	game.talkToServerNpc = (npc) => {
		game.resetServerNpcDialog();
		game._cardRemoveNpc = null;
		return send({ type: "npc", target: npc });
	};

	/** The script has said something: the answer before it is dealt with. */
	function hear(npc: number, mode: DialogState["mode"]): { state: DialogState; after: Answer | null } {
		const state = game.startServerNpcDialog(npc);
		const after = state.awaiting;
		stopWaiting();
		Object.assign(state, { mode, awaiting: null, revision: state.revision + 1 });
		return { state, after };
	}

	game.sendServerNpcResponse = (state, reply) => {
		if (!game.currentServerNpcDialog(state)) return false;
		if (!send({ ...reply, target: state.npc })) {
			game.spawnNotificationPopup("Arahan NPC belum dapat dihantar. Cuba sekali lagi.", YELLOW);
			return false;
		}
		answeredAt = clock();
		if (reply.type === "npcClose" || (reply.type === "npcMenu" && reply.choice === NO_CHOICE)) {
			endVisit(state.npc);
			game.resetServerNpcDialog();
			return true;
		}
		stopWaiting();
		Object.assign(state, { mode: "pending", awaiting: reply.type, revision: state.revision + 1 });
		emptyPage();
		game._serverNpcResponseTimer = setTimeout(() => {
			if (game.currentServerNpcDialog(state) && state.mode === "pending")
				game.showServerNpcControlPage(state, "Respons NPC belum diterima. Klik CLOSE untuk keluar dan cuba semula.");
		}, PATIENCE);
		return true;
	};

	// --- What is seen ---

	game.ensureServerNpcDialog = () => {
		view ??= dialogPanel(game, { next: turnPage, close: game.cancelServerNpcDialog, reshaped: () => reshape() });
		game.serverDialog = view.window;
		return view;
	};

	/** Cuts what was said into pages and shows the first one. */
	function showPages(lines: readonly string[], aboveMenu: boolean): void {
		const { window, text, context, choices, next, room, write } = game.ensureServerNpcDialog();
		game.serverDialogMenu = aboveMenu;
		game.serverDialogPages = pagesOf(lines, room(aboveMenu));
		game.serverDialogPage = 0;
		text.isVisible = !aboveMenu;
		context.isVisible = choices.isVisible = aboveMenu;
		write(game.serverDialogPages[0]!, aboveMenu);
		next.isVisible = game.serverDialogCanNext || game.serverDialogPages.length > 1;
		window.isVisible = true;
	}

	/** Draws again what is open, after the panel has taken another shape. */
	let reshape = (): void => {};

	game.showServerNpcControlPage = (state, fallback = "Dialog NPC") => {
		if (!game.currentServerNpcDialog(state)) return;
		const draw = (): void => {
			game.ensureServerNpcDialog().settle();
			game.serverDialogCanNext = state.mode === "next";
			showPages(game.serverDialogLines.length ? game.serverDialogLines : [fallback], false);
		};
		draw();
		reshape = () => {
			if (game.currentServerNpcDialog(state) && game.serverDialog?.isVisible) draw();
		};
	};

	function turnPage(): void {
		const state = game.serverDialogState;
		if (!view?.window.isVisible || !game.currentServerNpcDialog(state)) return;
		const last = game.serverDialogPages.length - 1;
		if (game.serverDialogPage < last) {
			game.serverDialogPage += 1;
			view.write(game.serverDialogPages[game.serverDialogPage]!, game.serverDialogMenu);
			view.next.isVisible = game.serverDialogCanNext || game.serverDialogPage < last;
		} else if (game.serverDialogCanNext && state.mode === "next")
			game.sendServerNpcResponse(state, { type: "npcNext" });
	}

	game.showBetaCatalogChoices = (state, choices) => {
		const context = game.serverDialogLines.join("\n");
		const catalogue = catalogueIn(context, choices);
		if (!catalogue) return false;
		const { npc, revision } = state;
		const choose = (choice: number): void => void game.chooseServerNpcMenu(npc, choice, state, revision);
		game.ensureServerNpcDialog().catalogue(catalogue, context, choose);
		return true;
	};

	function showMenu(state: DialogState, choices: readonly string[]): void {
		if (game.showBetaCatalogChoices(state, choices)) return;
		const panel = game.ensureServerNpcDialog();
		const { npc } = state;
		const all = choices.map((text, index): Choice => ({ text, choice: index + 1 }));
		const pages = Math.ceil(all.length / CHOICES);
		const draw = (page: number): void => {
			if (!game.currentServerNpcDialog(state) || state.mode !== "menu") return;
			// Buttons of an earlier page don't answer any more.
			state.revision += 1;
			const { revision } = state;
			const turn = (): void => {
				if (!game.currentServerNpcDialog(state, revision) || state.mode !== "menu") return;
				state.revision += 1;
				const turned = state.revision;
				// The button that was pressed is still at work.
				setTimeout(() => game.currentServerNpcDialog(state, turned) && draw((page + 1) % pages), 0);
			};
			panel.list(
				all.slice(page * CHOICES, (page + 1) * CHOICES),
				(choice) => game.chooseServerNpcMenu(npc, choice, state, revision),
				pages > 1 ? { text: `MORE ${page + 1}/${pages}`, turn } : undefined,
			);
		};
		draw(0);
	}

	// --- What the script tells ---

	game.showServerDialog = ({ npc, text, menu }) => {
		const { state } = hear(npc, menu ? "menu" : "text");
		if (state.cancelling) {
			if (menu) game.sendServerNpcResponse(state, { type: "npcMenu", choice: NO_CHOICE });
			return;
		}
		game.serverDialogCanNext = false;
		if (!menu) game.serverDialogLines.push(withoutColours(text));
		const draw = (): void => {
			game.ensureServerNpcDialog().settle();
			showPages(game.serverDialogLines, menu);
			if (menu) showMenu(state, choicesOf(text));
		};
		draw();
		reshape = () => {
			if (game.currentServerNpcDialog(state) && state.mode !== "pending" && game.serverDialog?.isVisible) draw();
		};
	};

	game.controlServerNpcDialog = ({ npc, next }, autoNext = false) => {
		if (game.serverNpc !== null && game.serverNpc !== npc) return;
		const { state, after } = hear(npc, next ? "next" : "close");
		const textless = !game.serverDialogLines.length;
		const { cancelling } = state;
		const done = answersItself({ next, textless, after, cancelling, automatic: autoNext });
		if (done && game.sendServerNpcResponse(state, { type: next ? "npcNext" : "npcClose" })) return;
		game.showServerNpcControlPage(state, next ? "Klik NEXT untuk teruskan." : "Urusan selesai. Klik CLOSE.");
	};

	game.requestServerNpcInput = ({ npc, number }) => {
		const { state } = hear(npc, "input");
		const { revision } = state;
		if (state.cancelling) return game.cancelServerNpcDialog();
		const again = (why: string): void => {
			game.spawnNotificationPopup(why, YELLOW);
			game.requestServerNpcInput({ npc, number });
		};
		const asked = askHost(number ? "Masukkan nombor:" : "Input NPC:", (written) => {
			if (!game.currentServerNpcDialog(state, revision) || state.mode !== "input") return;
			if (!written) return game.cancelServerNpcDialog();
			const value = numberIn(written);
			const text = checkMessage(written);
			if (number && value === undefined) return again("Masukkan nombor yang sah.");
			if (!number && !text.valid) return again("Input NPC terlalu panjang.");
			const sent = number
				? game.sendServerNpcResponse(state, { type: "npcNumber", value: value! })
				: game.sendServerNpcResponse(state, { type: "npcString", value: text.value });
			if (!sent) game.showServerNpcControlPage(state, "Input belum dapat dihantar. Klik CLOSE untuk keluar.");
		});
		if (!asked) game.showServerNpcControlPage(state, "Input NPC tidak tersedia. Klik CLOSE untuk keluar.");
		else if (game.serverDialog) game.serverDialog.isVisible = false;
	};

	game.clearServerNpcPage = ({ npc }) => {
		if (game.serverNpc !== null && game.serverNpc !== npc) return;
		if (game.serverDialogState) game.serverDialogState.revision += 1;
		emptyPage();
	};

	// --- What the player answers ---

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
				emptyPage();
		}
	};

	game.addFeature({
		windows: ["serverDialog"],
		isBusy: () => clock() - answeredAt < STILL_READING,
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
