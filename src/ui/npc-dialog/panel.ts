// The panel in which people speak: their words, what one can answer, and the way on and out.

import type { Rectangle } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { type Sized, wordyButton } from "../../kit/buttons";
import { shapedWindow, standOnMenu, WINDOW_LAYER, type WindowShape } from "../../kit/frames";
import { LAMP, PAPER } from "../../kit/hud-style";
import { LINE, type TextLayoutLabel, textLabel } from "../../kit/text-layout";
import { box, place } from "../../kit/window-kit";
import { type Catalogue, type Choice, pagesOf } from "./talk";

/** Where the parts of the panel stand. */
interface Shape extends WindowShape {
	/** The first line's left and top edge, alone and above a menu, and how many lines a page has there. */
	left: number;
	top: number;
	topAboveMenu: number;
	rows: number;
	rowsAboveMenu: number;
	choices: { top: number; width: number; height: number; step: number };
	/** Where it is only as high as what is said in it: so much stays below the words, and the fewest lines it has room for. */
	fits?: { below: number; rows: number };
	next: Sized;
	/** Where the menu has pages, too. */
	nextAboveMenu: Sized;
	close: Sized;
	more: Sized;
	/** Menus that show all choices at once. */
	catalogue: {
		context: number;
		close: Sized;
		shelves: readonly [columns: number, width: number];
		things: Shape["catalogue"]["shelves"];
		other: number;
	};
}

const WIDE: Shape = {
	width: 1040,
	height: 650,
	left: 40,
	top: 50,
	topAboveMenu: 20,
	rows: 11,
	rowsAboveMenu: 6,
	choices: { top: 260, width: 900, height: 78, step: 90 },
	next: { bottom: 25, width: 300, height: 70 },
	nextAboveMenu: { bottom: 25, width: 300, height: 70 },
	close: { bottom: 25, x: -300, width: 250, height: 70 },
	more: { bottom: 25, right: 45, width: 250, height: 70 },
	catalogue: {
		context: 710,
		close: { right: 40, top: 24, width: 170, height: 48 },
		shelves: [4, 228],
		things: [2, 450],
		other: 286,
	},
};
/** On a phone held upright. */
const UPRIGHT: Shape = {
	width: 660,
	height: 1040,
	upright: 1.6,
	left: 40,
	top: 40,
	topAboveMenu: 40,
	rows: 24,
	rowsAboveMenu: 11,
	choices: { top: 500, width: 580, height: 120, step: 132 },
	fits: { below: 136, rows: 6 },
	next: { bottom: 25, right: 40, width: 270, height: 86 },
	nextAboveMenu: { top: 428, right: 40, width: 170, height: 64 },
	close: { bottom: 25, left: 40, width: 270, height: 86 },
	more: { bottom: 25, right: 40, width: 270, height: 86 },
	catalogue: {
		context: 400,
		close: { right: 40, top: 30, width: 170, height: 80 },
		shelves: [2, 284],
		things: [1, 580],
		other: 186,
	},
};
/** Where the choices of a catalogue begin, and the row below them. */
const CATALOGUE_TOP = 130;
const OTHERS = 76;
const EDGE = 16;
const CATALOGUE_LINES = 3;
/** Scripts put a speaker's name on a line of its own. */
const SPEAKER = /^\[.+\](\n|$)/;
const GAP = 8;
const SPACE = 25;

export interface DialogPanel {
	readonly window: Rectangle;
	/** The words alone, and the words above a menu. */
	readonly text: TextLayoutLabel;
	readonly context: TextLayoutLabel;
	readonly choices: Rectangle;
	readonly next: Rectangle;
	readonly close: Rectangle;
	/** The room for a page of words, alone or above a menu. */
	room(aboveMenu: boolean): { width: number; rows: number };
	/** Writes a page; the speaker's name stands out. */
	write(page: string, aboveMenu: boolean): void;
	/** Puts everything in its usual place, without choices. */
	settle(): void;
	/** One button below the other; `more` turns the menu's page. */
	list(shown: readonly Choice[], choose: (choice: number) => void, more?: { text: string; turn: () => void }): void;
	catalogue(catalogue: Catalogue, words: string, choose: (choice: number) => void): void;
}

/** `reshaped` hears when the words must be laid out anew. */
export function dialogPanel(game: Gameplay, acts: Record<"next" | "close" | "reshaped", () => void>): DialogPanel {
	let shape = WIDE;

	const text = textLabel("serverDialogText", 960, UPRIGHT.rows * LINE, 27, PAPER);
	const context = textLabel("serverDialogContext", 960, UPRIGHT.rowsAboveMenu * LINE, 27, PAPER);
	const choices = box("serverDialogChoices", {});
	const next = wordyButton(game.bindTouchButton, "serverDialogNext", "NEXT", WIDE.next, acts.next);
	const close = wordyButton(game.bindTouchButton, "serverDialogClose", "CLOSE", WIDE.close, acts.close);

	/** Held upright, whom one talks to stays in view. */
	function reach(height: number): void {
		const needed = shape.fits ? Math.min(height, shape.height) : shape.height;
		standOnMenu(game.hudAdt!, window, needed, true);
	}
	/** Down to where the words end. */
	const endOf = (label: TextLayoutLabel, fewest = 0): number =>
		shape.top + Math.max(fewest, label.text.split("\n").length) * LINE;

	function settle(): void {
		const at = { left: shape.left, width: shape.width - 2 * shape.left };
		place(text, { ...at, top: shape.top, height: UPRIGHT.rows * LINE });
		place(context, { ...at, top: shape.topAboveMenu, height: UPRIGHT.rowsAboveMenu * LINE });
		place(next, shape.next);
		place(close, shape.close);
		choices.clearControls();
	}

	const offer = ({ text: label, choice }: Choice, at: Sized, choose: (choice: number) => void): void => {
		choices.addControl(
			wordyButton(game.bindTouchButton, `serverDialogChoice${choice}`, label, at, () => choose(choice)),
		);
	};

	/** Rows of equal buttons between two heights of the panel. */
	function grid(
		all: readonly Choice[],
		columns: number,
		at: Record<"width" | "top" | "bottom" | "tallest", number>,
		choose: (choice: number) => void,
	): void {
		const { left } = shape;
		const across = columns > 1 ? (shape.width - 2 * left - at.width) / (columns - 1) : 0;
		const height = Math.min(at.tallest, (at.bottom - at.top) / Math.ceil(all.length / columns) - GAP);
		for (const [index, choice] of all.entries()) {
			const top = at.top + Math.floor(index / columns) * (height + GAP);
			offer(choice, { left: left + (index % columns) * across, top, width: at.width, height }, choose);
		}
	}

	const window = shapedWindow(game.hudAdt!, "serverNpcDialog", WINDOW_LAYER, [WIDE, UPRIGHT], (taken) => {
		shape = taken;
		settle();
		acts.reshaped();
	});
	for (const part of [text, context, choices, next, close]) window.addControl(part);

	return {
		window,
		text,
		context,
		choices,
		next,
		close,
		settle,
		room: (aboveMenu) => ({
			width: shape.width - 2 * shape.left - 4,
			rows: aboveMenu ? shape.rowsAboveMenu : shape.rows,
		}),
		write(page, aboveMenu) {
			const label = aboveMenu ? context : text;
			label.text = page;
			label.children[0]!.color = SPEAKER.test(page) ? LAMP : PAPER;
			const { rows = 0, below = 0 } = shape.fits ?? {};
			if (!aboveMenu) reach(endOf(text, rows) + below);
		},
		list(shown, choose, more) {
			choices.clearControls();
			if (more) place(next, shape.nextAboveMenu);
			const { width, height, step } = shape.choices;
			// While more pages are to be read, the next may be longer.
			const fits = next.isVisible ? undefined : shape.fits;
			const top = fits ? endOf(context) + SPACE : shape.choices.top;
			reach(fits ? top + shown.length * step + fits.below : shape.height);
			for (const [row, choice] of shown.entries()) offer(choice, { top: top + row * step, width, height }, choose);
			if (more)
				choices.addControl(wordyButton(game.bindTouchButton, "serverDialogMore", more.text, shape.more, more.turn));
		},
		catalogue({ shelves, things, others }, words, choose) {
			const { catalogue, left, height, width } = shape;
			place(context, { left, top: 16, width: catalogue.context, height: CATALOGUE_LINES * LINE });
			const lines = pagesOf([words], { width: catalogue.context - 10, rows: 1 });
			context.text = lines.slice(-CATALOGUE_LINES).join("\n");
			place(close, catalogue.close);
			const [columns, cell] = shelves ? catalogue.shelves : catalogue.things;
			const tallest = shelves ? 74 : 84;
			const below = EDGE + (others.length ? OTHERS : 0);
			const needed = CATALOGUE_TOP + Math.ceil(things.length / columns) * (tallest + GAP) + below;
			reach(needed);
			next.isVisible = false;
			choices.clearControls();
			grid(things, columns, { width: cell, top: CATALOGUE_TOP, bottom: height - below, tallest }, choose);
			const each = Math.min(catalogue.other, (width - 2 * left) / Math.max(1, others.length) - GAP);
			for (const [index, choice] of others.entries())
				offer(choice, { left: left + index * (each + GAP), bottom: EDGE, width: each, height: 60 }, choose);
		},
	};
}
