// A window that is described, not built. Its author says what stands in it now; it finds the places for every screen, and
// at a redraw it touches only what has changed, once for a burst of news and never under a finger.

import type { Rectangle } from "../engine/gui";
import type { WindowManners, WindowName } from "../game/features";
import type { Gameplay } from "../game/gameplay";
import { FRAME } from "../kit/hud-style";
import { isSlim, SLIM, SLIM_WIDTH } from "../kit/slim";
import { box, onScreenSize } from "../kit/window-kit";
import { YELLOW } from "../shell/colors";
import { amountIn, rangeWords } from "./amount";
import { Furniture, type Item } from "./furniture";
import { askPlayer, PANEL_LAYER, PANEL_SIZE, stampPanel } from "./kit";
import { LINE, layOut, type Placed, type Shape, SIZES } from "./layout";
import { Hand } from "./panel-button";
import { type Button, type Own, own, type Parts, there } from "./parts";
import { listItems, type Pages, proseItems } from "./shelf";

/** What a window shows now. */
export interface Sheet {
	title: string;
	parts: Parts;
	/** The way out, where it isn't "Tutup", does more than close the window, or stands below everything on every screen. */
	out?: { text?: string; act?(): void; below?: boolean };
	/** The way back to what was shown before. */
	back?: { text: string; act(): void; enabled?: boolean };
	/** Where this needs another width than the window usually has. On an upright phone all are as wide as it is. */
	width?: number;
}

/** The most that there can be for the parts, on this screen. */
export interface Room {
	shape: Shape;
	width: number;
	height: number;
}

export interface WindowWays extends Omit<WindowManners, "close" | "redraw"> {
	width?: number;
	height?: number;
	layer?: number;
	/** Whether the player may type for it and act in it; `socialReady` where nothing else is said. */
	ready?(): boolean;
	/** It has just been closed, whoever did it. */
	closed?(): void;
}

interface Asking {
	/** What the input begins with. */
	given?: string;
	/** An empty text is an answer, too. */
	empty?: true;
	/** With the blanks around it. */
	whole?: true;
	/** The player has given up; nobody need be told of an answer that came too late. */
	gaveUp?(): void;
}

export interface SocialWindow {
	readonly isOpen: boolean;
	/** Opens it as soon as it has the place to itself; one that is open is only drawn anew. */
	open(): void;
	close(): void;
	/** Shows what is true now, a moment later, however often it is asked for until then. */
	redraw(): void;
	/** Asks the player for a text. An answer counts only for this window, stay and map, and for the newest question. */
	ask(prompt: string, answer: (text: string) => void, more?: Asking): void;
	/** Asks for a whole number, from 1 unless something else is the least. */
	askAmount(
		prompt: string,
		most: number,
		answer: (amount: number) => void,
		more?: { least?: number; given?: string; refusal?: string },
	): void;
	/** A text is being typed for it. */
	readonly isAsking: boolean;
}

/** Parts the title from what stands below it. */
const RULE: Own = own("rule", 0, 0, () => box("rule", {}, { fill: FRAME.border }));

const MARGIN = 40;
/** Below the title. */
const HEAD = 102;
const BELOW = 24;
/** No desktop window is that wide for its height, but a phone held across is. */
const ACROSS = 1.9;
const FLAT = { height: 815, scale: 1.3 };
const UPRIGHT = { width: SLIM_WIDTH - 40, height: 1230, side: 20 };

export function socialWindow(
	game: Gameplay,
	key: WindowName,
	describe: (room: Room) => Sheet,
	ways: WindowWays = {},
): SocialWindow {
	const { width = PANEL_SIZE.width, height = PANEL_SIZE.height, layer = PANEL_LAYER, ...more } = ways;
	const { ready = () => game.socialReady(), closed, ...manners } = more;
	const pages: Pages = new Map();
	let panel: Rectangle | null = null;
	let shape: Shape = "desk";
	let screen = { width: 0, height: 0 };
	let hand = new Hand();
	let furniture: Furniture | undefined;
	let counts = (): boolean => false;
	let redrawing = false;
	let tallest = 0;
	let ticket = 0;
	let asking = false;

	const itemsOf = (placed: readonly Placed[]): Item[] =>
		placed.flatMap((one): Item[] => {
			const { part, at } = one;
			if (part.kind === "list") return listItems(part, one, pages, SIZES[shape]);
			if (part.kind === "prose") return proseItems(part, one, pages, SIZES[shape]);
			return [{ kind: part.kind, name: part.name, at, part } as Item];
		});

	function roomFor(): Room {
		const flat = { shape, height: height - HEAD - BELOW, width: width - 2 * MARGIN };
		if (shape === "desk") return flat;
		if (shape === "upright")
			return { shape, width: UPRIGHT.width - 2 * UPRIGHT.side, height: screen.height - HEAD - SIZES.upright.button };
		const across = (screen.width - 20) / FLAT.scale - 2 * MARGIN;
		return { ...flat, width: across, height: Math.min(height, FLAT.height) - HEAD - BELOW };
	}

	function draw(): void {
		if (!panel) return;
		const { title, parts, out = {}, back, width: wide = width } = describe(roomFor());
		const leave: Omit<Button, "kind" | "name"> = { text: out.text ?? "Tutup", act: out.act ?? close, enabled: true };
		const upright = shape === "upright";
		const across = upright ? UPRIGHT.width : wide;
		const most = upright ? UPRIGHT.height : shape === "across" ? Math.min(height, FLAT.height) : height;
		const side = upright ? UPRIGHT.side : MARGIN;
		const { button } = SIZES[shape];
		const outBelow = upright || out.below;
		const edge = upright ? side : BELOW;
		const below = outBelow ? button + 2 * edge : edge;
		const shown = there(parts);
		const { placed, height: needed } = layOut(shown, shape, across - 2 * side, most - HEAD - below);
		// Tabs stay where they are, whatever each of them shows.
		const hasTabs = shown[0]?.kind === "beside";
		const high = Math.max(HEAD + needed + below, upright ? (hasTabs ? tallest : 0) : most);
		tallest = hasTabs ? high : 0;
		// What has no list to fill the window stands in its middle.
		const isShort = !hasTabs && !placed.some(({ part }) => part.kind === "list" || part.kind === "prose");
		const spare = isShort ? (high - HEAD - below - needed) / 2 : 0;
		for (const { at } of placed) {
			at.left += side;
			at.top += HEAD + spare;
		}
		if (shape === "desk") {
			for (const part of shown) {
				if (part.kind === "beside" || part.kind === "column" || !part.at) continue;
				const { left = 0, top, width: broad, height: tall } = part.at;
				const at = { left: across / 2 + left - broad / 2, top: high / 2 + top - tall / 2, width: broad, height: tall };
				const rows = part.kind === "list" || part.kind === "prose" ? part.perPage : 0;
				placed.push({ part, at, rows, step: SIZES.desk.steps[0]! });
			}
		}
		const foot = { top: high - edge - button, height: button };
		const half = (across - 2 * side - 10) / 2;
		const outWide = leave.text === "Tutup" ? 130 : 200;
		const outAt = outBelow
			? { ...foot, left: back ? side + half + 10 : side, width: back ? half : across - 2 * side }
			: { left: across - 35 - outWide, top: 16, width: outWide, height: 66 };
		const backAt = outBelow ? { ...foot, left: side, width: half } : { left: 35, top: 16, width: 170, height: 66 };
		// In the middle of what the way out leaves of the line.
		const beside = outBelow ? side : 65;
		const titleAt = {
			left: beside,
			top: 31,
			width: (outBelow ? across - side : outAt.left - 10) - beside,
			height: LINE,
		};
		const items: Item[] = [
			{
				...{ kind: "words", name: `${key}Title`, part: { text: title } },
				at: titleAt,
			},
			{
				kind: "own",
				name: `${key}Rule`,
				at: { left: side, top: HEAD - 12, width: across - 2 * side, height: 2 },
				part: RULE,
			},
			...itemsOf(placed),
			{ kind: "button", name: `${key}Close`, at: outAt, part: leave },
		];
		if (back) items.push({ kind: "button", name: `${key}Back`, at: backAt, part: { enabled: true, ...back } });
		stand(across, high);
		furniture!.become(items);
	}

	function stand(across: number, high: number): void {
		const largest = shape === "across" ? FLAT.scale : 1;
		const scale = Math.min(largest, (screen.width - 20) / across, (screen.height - 20) / high);
		const spare = (screen.height - high * scale) / 2;
		// On a phone it stands on the menu, where the thumb is, unless it needs the whole height.
		const y = shape === "upright" ? Math.max(spare - SLIM.slots, 10 - spare) : 0;
		Object.assign(panel!, { width: `${across}px`, height: `${high}px`, top: `${y}px`, scaleX: scale, scaleY: scale });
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
					if (still()) draw();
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
		redrawing = false;
		ticket += 1;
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
		hand = new Hand();
		counts = stampPanel(game, key);
		const still = counts;
		const acts = (meant: () => void) => (): void => {
			meant();
			redraw();
		};
		furniture = new Furniture(panel, {
			bind: (box, meant) => box.actsFor(game, still, () => acts(meant()), hand),
		});
		const stop = onScreenSize(game.hudAdt!, (wide, high) => {
			screen = { width: wide, height: high };
			tallest = 0;
			shape = isSlim(wide) ? "upright" : wide > high * ACROSS ? "across" : "desk";
			draw();
		});
		panel.onDisposeObservable.addOnce(stop);
	}

	Object.assign(game, { [key]: null });
	game.addFeature({
		windows: { [key]: { ...manners, close, redraw } },
		enter: close,
		leave: close,
		hears: { warp: close, disconnect: close },
	});

	const ask: SocialWindow["ask"] = (prompt, answer, { given, empty, whole, gaveUp } = {}) => {
		if (!panel) return;
		const still = counts;
		const mine = ++ticket;
		asking = true;
		const heard = (text: string | undefined): void => {
			if (ticket !== mine || !asking) return;
			asking = false;
			if (!still() || !ready()) return;
			const said = whole ? text : text?.trim();
			if (said === undefined) gaveUp?.();
			else if (said || empty) answer(said);
			redraw();
		};
		if (!askPlayer(game, prompt, heard, given)) asking = false;
	};

	return {
		get isOpen() {
			return panel !== null;
		},
		open() {
			if (panel) redraw();
			else game.openInPlace(key, build);
		},
		close,
		redraw,
		get isAsking() {
			return asking;
		},
		ask,
		askAmount(prompt, most, answer, { least = 1, given, refusal = rangeWords(most, least) } = {}) {
			const heard = (text: string): void => {
				const amount = amountIn(text, most, least);
				if (amount === undefined) game.spawnNotificationPopup(refusal, YELLOW);
				else answer(amount);
			};
			ask(prompt, heard, { given, empty: true });
		},
	};
}
