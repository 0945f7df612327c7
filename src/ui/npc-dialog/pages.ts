// What is seen of a talk: the words, cut into pages, and the menus below them.

import type { Rectangle } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { type DialogPanel, dialogPanel } from "./panel";
import { type Choice, catalogueIn, type DialogState, lettersOn, pageAfter, pageCutter } from "./talk";

declare module "../../game/gameplay" {
	interface Gameplay {
		serverDialog: Rectangle | null;
		/** The texts since the last answer, and how they are cut into pages. */
		serverDialogLines: string[];
		serverDialogPages: string[];
		serverDialogPage: number;
		/** NEXT goes on with the talk, not only to the next page. */
		serverDialogCanNext: boolean;
		/** The pages stand above a menu. */
		serverDialogMenu: boolean;
		/** Shows what was said with the way on or out; the fallback where nothing was said. */
		showServerNpcControlPage(state: DialogState, fallback?: string): void;
		ensureServerNpcDialog(): DialogPanel;
		/** Lays a menu of the Beta Helper out; false for all others. */
		showBetaCatalogChoices(state: DialogState, choices: readonly string[]): boolean;
	}
}

const CHOICES = 3;

export interface DialogPages {
	empty(): void;
	/** Shows what has been said since the last answer, above a menu where there is one. */
	show(state: DialogState, choices?: readonly string[]): void;
}

export function installDialogPages(game: Gameplay): DialogPages {
	let view: DialogPanel | undefined;
	/** How far the player has turned the pages, in letters, and the menu's. A panel that takes another shape keeps to it. */
	let read = 0;
	let menuPage = 0;
	const pagesOf = pageCutter();
	game.serverDialog = null;

	/** What the page says, without what one can do about it. */
	function empty(): void {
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
	empty();

	game.ensureServerNpcDialog = () => {
		view ??= dialogPanel(game, { next: turnPage, close: game.cancelServerNpcDialog, reshaped: () => reshape() });
		game.serverDialog = view.window;
		return view;
	};

	/** Cuts what was said into pages and shows the one where the player is. */
	function showPages(lines: readonly string[], aboveMenu: boolean): void {
		const { window, text, context, choices, next, room, write } = game.ensureServerNpcDialog();
		game.serverDialogMenu = aboveMenu;
		const pages = pagesOf(lines, room(aboveMenu));
		const page = pageAfter(pages, read);
		game.serverDialogPages = pages;
		game.serverDialogPage = page;
		text.isVisible = !aboveMenu;
		context.isVisible = choices.isVisible = aboveMenu;
		write(pages[page]!, aboveMenu);
		next.isVisible = game.serverDialogCanNext || page < pages.length - 1;
		game.openAtOnce("serverDialog", () => {
			window.isVisible = true;
		});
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
		read = 0;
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
			read = lettersOn(game.serverDialogPages.slice(0, game.serverDialogPage));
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
			menuPage = page;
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
		draw(menuPage);
	}

	return {
		empty,
		show(state, choices) {
			const draw = (): void => {
				game.ensureServerNpcDialog().settle();
				showPages(game.serverDialogLines, Boolean(choices));
				if (choices) showMenu(state, choices);
			};
			read = menuPage = 0;
			draw();
			reshape = () => {
				if (game.currentServerNpcDialog(state) && state.mode !== "pending" && game.serverDialog?.isVisible) draw();
			};
		},
	};
}
