// A window that is described, not built. Its author says what stands in it now; it finds the places for every screen, and
// at a redraw it touches only what has changed, once for a burst of news and never under a finger.

import type { Rectangle } from "../engine/gui";
import type { WindowManners, WindowName } from "../game/features";
import type { Gameplay } from "../game/gameplay";
import { stopAsking } from "../kit/text-input";
import { onScreenSize, place } from "../kit/window-kit";
import { clock } from "../shell/clock";
import { amountIn, rangeWords } from "./amount";
import { frame, type Room, roomOn, type Sheet, shapeOf, standing } from "./frame";
import { Furniture, type Item } from "./furniture";
import { askPlayer, PANEL_LAYER, PANEL_SIZE, stampPanel } from "./kit";
import { type Placed, SIZES } from "./layout";
import { Hand, type Looks } from "./panel-button";
import { listItems, type Pages, proseItems } from "./shelf";

export type { Room, Sheet } from "./frame";

export interface WindowWays extends Omit<WindowManners, "close" | "redraw"> {
	width?: number;
	height?: number;
	layer?: number;
	border?: string;
	/** How its buttons and rows look, where they aren't the usual ones. */
	looks?: Looks;
	/** Whether the player may type for it and act in it; `socialReady` where nothing else is said. */
	ready?(): boolean;
	/** What the player reads where the host has no keyboard. */
	noKeyboard?: string;
	/** While a text is being typed for it nothing else is asked; elsewhere a new question takes the place of the last. */
	asksOnce?: boolean;
	/** It has just been closed, whoever did it. */
	closed?(): void;
}

/** Nobody has read anything sooner. */
const UNSEEN_MS = 400;

interface Asking {
	/** An empty text is an answer, too. */
	empty?: true;
	/** With the blanks around it. */
	whole?: true;
}

export interface SocialWindow {
	readonly isOpen: boolean;
	/** Opens it as soon as it has the place to itself; one that is open is only drawn anew. */
	open(): void;
	/**
	 * Opens it for what has come unasked: the player gives up nothing for it, and a finger that was on its way to something
	 * else presses nothing here.
	 */
	openUnasked(): void;
	/** The same for what others wait for: a window for which somebody types stays open below it. */
	openAtOnce(): void;
	close(): void;
	/** A text is being typed for it. */
	readonly isAsking: boolean;
	/** Shows what is true now, a moment later, however often it is asked for until then. */
	redraw(): void;
	/** Asks the player for a text. An answer counts only for this window, stay and map, and for the newest question. */
	ask(prompt: string, answer: (text: string) => void, more?: Asking): void;
	/** Asks for a whole number, from 1 unless something else is the least. */
	askAmount(
		prompt: string,
		most: number,
		answer: (amount: number) => void,
		more?: { least?: number; refusal?: string },
	): void;
}

export function socialWindow(
	game: Gameplay,
	key: WindowName,
	describe: (room: Room) => Sheet,
	ways: WindowWays = {},
): SocialWindow {
	const { width = PANEL_SIZE.width, height = PANEL_SIZE.height, layer = PANEL_LAYER, border, looks, ...more } = ways;
	const size = { width, height };
	const { ready = () => game.socialReady(), noKeyboard, asksOnce, closed, ...manners } = more;
	const pages: Pages = new Map();
	let panel: Rectangle | null = null;
	let screen = { width: 0, height: 0 };
	let hand = new Hand();
	let furniture: Furniture | undefined;
	let counts = (): boolean => false;
	let redrawing = false;
	/** What the next redraw shows has come unasked, and when that can have been read. */
	let isNews = false;
	let readAt = 0;
	let tallest = 0;
	let ticket = 0;
	let asking = false;

	const itemsOf = (placed: readonly Placed[]): Item[] =>
		placed.flatMap((one): Item[] => {
			const { part, at } = one;
			const measures = SIZES[shapeOf(screen)];
			if (part.kind === "list") return listItems(part, one, pages, measures);
			if (part.kind === "prose") return proseItems(part, one, pages, measures);
			return [{ kind: part.kind, name: part.name, at, part } as Item];
		});

	function draw(): void {
		if (!panel) return;
		const sheet = describe(roomOn(screen, size));
		const { placed, edge, hasTabs, ...framed } = frame(key, sheet, shapeOf(screen), size, tallest, close);
		tallest = hasTabs ? framed.height : 0;
		const { top, scale } = standing(screen, framed);
		place(panel, { ...framed, y: top });
		panel.scaleX = panel.scaleY = scale;
		furniture!.become([...edge, ...itemsOf(placed)]);
	}

	function redraw(): void {
		if (!panel || redrawing) return;
		redrawing = true;
		const still = counts;
		const later = (delay: number): void => {
			game.scheduleGameplayTask(
				() => {
					if (still !== counts) return;
					if (still() && hand.busy) return later(50);
					redrawing = false;
					if (!still()) return;
					draw();
					if (isNews) readAt = clock() + UNSEEN_MS;
					isNews = false;
				},
				delay,
				true,
			);
		};
		later(0);
	}

	function close(): void {
		const gone = panel;
		if (!gone) return;
		panel = null;
		counts = () => false;
		redrawing = isNews = false;
		readAt = 0;
		ticket += 1;
		// The host's dialog outlives the window, and what is typed there would go nowhere.
		if (asking) stopAsking();
		asking = false;
		gone.dispose();
		if (game[key] === gone) Object.assign(game, { [key]: null });
		closed?.();
	}

	function build(): void {
		close();
		panel = game.socialPanel(key, "");
		if (!panel) return;
		panel.clearControls();
		panel.zIndex = layer;
		if (border) panel.color = border;
		hand = new Hand();
		counts = stampPanel(game, key);
		const still = counts;
		const acts = (meant: () => void) => (): void => {
			meant();
			redraw();
		};
		furniture = new Furniture(panel, {
			buttons: looks,
			rows: looks,
			bind: (box, meant) => box.actsFor(game, still, () => (clock() < readAt ? undefined : acts(meant())), hand),
		});
		const stop = onScreenSize(game.hudAdt!, (wide, high) => {
			screen = { width: wide, height: high };
			tallest = 0;
			draw();
		});
		panel.onDisposeObservable.addOnce(stop);
	}

	const kept: WindowManners = {
		...manners,
		/** Nothing that others do takes away what is being typed. */
		get place() {
			return asking ? "stays" : manners.place;
		},
		close,
		redraw,
	};
	Object.assign(game, { [key]: null });
	game.addFeature({
		windows: { [key]: kept },
		enter() {
			close();
			pages.clear();
		},
		leave: close,
		hears: { warp: close, disconnect: close },
	});

	const ask: SocialWindow["ask"] = (prompt, answer, { empty, whole } = {}) => {
		if (!panel || (asksOnce && asking)) return;
		const still = counts;
		const mine = ++ticket;
		asking = true;
		const heard = (text: string | undefined): void => {
			if (ticket !== mine || !asking) return;
			asking = false;
			if (!still() || !ready()) return;
			const said = whole ? text : text?.trim();
			if (said !== undefined && (said || empty)) answer(said);
			redraw();
		};
		if (!askPlayer(game, prompt, heard, noKeyboard)) asking = false;
	};

	function comeUp(show: () => void): void {
		const before = panel;
		if (before) redraw();
		else show();
		const shown = panel;
		if (!shown || before) return;
		shown.isEnabled = false;
		const letBeRead = (): void => {
			// It lies behind the picture of the journey, and would be under the finger as soon as the map stands.
			const isHidden = game.isGameplayLoading;
			const wake = (): void => {
				if (isHidden && panel === shown) letBeRead();
				else shown.isEnabled = true;
			};
			game.scheduleGameplayTask(wake, UNSEEN_MS, true);
		};
		letBeRead();
	}

	return {
		get isOpen() {
			return panel !== null;
		},
		get isAsking() {
			return asking;
		},
		open() {
			if (panel) redraw();
			else game.openInPlace(key, build);
		},
		openUnasked() {
			isNews = panel !== null;
			comeUp(() => game.openInPlace(key, build, true));
		},
		openAtOnce: () => comeUp(() => game.openAtOnce(key, build)),
		close,
		redraw,
		ask,
		askAmount(prompt, most, answer, { least = 1, refusal = rangeWords(most, least) } = {}) {
			const heard = (text: string): void => {
				const amount = amountIn(text, most, least);
				if (amount === undefined) game.warn(refusal);
				else answer(amount);
			};
			ask(prompt, heard, { empty: true });
		},
	};
}
