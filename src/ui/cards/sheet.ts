// The window for cards: a hint, a few rows to tap, and the way out.

import type { Rectangle } from "../../engine/gui";
import { type Bind, type Sized, wordyButton } from "../../kit/buttons";
import type { WindowShape } from "../../kit/frames";
import { COUNTER, LAMP, PAPER } from "../../kit/hud-style";
import { Pager, pageOf } from "../../kit/pager";
import { textLabel } from "../../kit/text-layout";
import { centredLine, place } from "../../kit/window-kit";

export const ROWS = 4;
const GAP = 20;

/** What the window shows at some moment of the flow. */
export interface Sheet {
	hint: string;
	/** In the place of the rows. */
	words?: string;
	rows?: readonly { text: string; fill?: string; act?: () => void }[];
	/** The rows are a page of a longer list. */
	turn?: (page: number) => void;
	page?: number;
	/** The large button below the words, and the one at the bottom. */
	agree?: () => void;
	removal?: () => void;
}

interface Shape extends WindowShape {
	hint: number;
	rows: { top: number; height: number; step: number };
	/** The way out, and what else stands at the bottom. */
	close: Sized;
	more: Sized;
}
export const WIDE: Shape = {
	width: 1040,
	height: 700,
	hint: 105,
	rows: { top: 180, height: 88, step: 102 },
	close: { bottom: 24, right: 40, width: 250, height: 70 },
	more: { bottom: 24, left: 40, width: 600, height: 70 },
};
export const UPRIGHT: Shape = {
	width: 660,
	height: 1060,
	upright: 1.6,
	hint: 140,
	rows: { top: 230, height: 120, step: 136 },
	close: { bottom: 24, width: 580, height: 86 },
	more: { bottom: 130, width: 580, height: 86 },
};

/** On a phone held upright it is only as high as what it shows, so that one sees where one stands. */
export function heightFor(shape: Shape, { rows = [], words, agree, turn, removal }: Sheet): number {
	const { height, more } = shape;
	if (shape !== UPRIGHT) return height;
	const needed = agree ? ROWS : Math.min(ROWS, Math.max(rows.length, words ? 2 : 0));
	const spare = turn || removal ? 0 : more.height! + GAP;
	return height - (ROWS - needed) * shape.rows.step - spare;
}

export function paint(
	window: Rectangle,
	shape: Shape,
	title: string,
	sheet: Sheet,
	bind: Bind,
	close: () => void,
): void {
	const width = shape.width - 80;
	const { top, height, step } = shape.rows;
	window.clearControls();
	window.addControl(centredLine("cardTitle", title, width, 27, LAMP, { top: 14, width }));
	window.addControl(wordyButton(bind, "cardClose", "TUTUP", shape.close, close, COUNTER));
	const tell = (name: string, text: string, from: number, room: number): void => {
		const label = textLabel(name, width, room, 27, PAPER, true);
		label.text = text;
		window.addControl(place(label, { top: from, width, height: room }));
	};
	tell("cardHint", sheet.hint, 66, shape.hint);
	if (sheet.words) tell("cardWords", sheet.words, top, 2 * step);

	const shown = pageOf(sheet.rows ?? [], sheet.page ?? 0, ROWS);
	for (const [row, { text, fill = COUNTER.fill, act = () => {} }] of shown.things.entries()) {
		const at = { top: top + row * step, width, height };
		window.addControl(wordyButton(bind, `cardRow${row}`, text, at, act, { ...COUNTER, fill }));
	}
	if (sheet.turn) {
		const pager = new Pager(bind, "cardPager", { ...shape.more, width: 400 }, (by) => sheet.turn!(shown.page + by), {
			width: 110,
			look: COUNTER,
		});
		pager.show(shown.page, shown.pages);
		window.addControl(pager);
	}
	if (sheet.agree) {
		const at = { top: top + 3 * step, width: Math.min(width, 600), height };
		window.addControl(wordyButton(bind, "cardConfirm", "YA, PASANG KAD", at, sheet.agree, COUNTER));
	}
	if (sheet.removal)
		window.addControl(
			wordyButton(bind, "cardRemoval", "REMOVE SEMUA: BETA HELPER", shape.more, sheet.removal, COUNTER),
		);
}
