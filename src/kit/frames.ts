// What windows of the game have in common: the frame with its title and its way out, and the question that waits for an
// answer.

import { type AdvancedDynamicTexture, Rectangle, type TextBlock } from "../engine/gui";
import { type Bind, button, type Dress, type Sized, type TextButton } from "./buttons";
import { FAINT, LAMP, PAPER, WINDOW } from "./hud-style";
import { isSlim, SLIM, THUMB } from "./slim";
import { fitText, SMALLEST_TEXT, textWidth } from "./text-layout";
import {
	type Arrangement,
	arrange,
	centredLine,
	line,
	onScreenSize,
	type Place,
	panel,
	place,
	type Standing,
	stand,
	standByShape,
} from "./window-kit";

/** Above the HUD, the fast slots and the panel of a running cast. */
export const WINDOW_LAYER = 400;
export const RED: Dress = { fill: "#dc2626", border: "#f87171", line: 1, round: 8, ink: "#ffffff" };
const BAR = 52;
export const GROWN = 40;
const EXIT = { right: 8, width: 46, height: 46 };
const GREY: Dress = { fill: "#5d5a6b", border: "#a9a3b5" };

export class TitleBar extends Rectangle {
	readonly title: TextBlock;
	private readonly room: number;
	private readonly exit: TextButton;

	constructor(
		bind: Bind,
		name: string,
		title: string,
		private readonly at: Place & { width: number },
		close: () => void,
		private readonly size = 28,
	) {
		super(`${name}Header`);
		place(this, { height: BAR, top: 0, ...at });
		this.background = "#46345e";
		this.thickness = 0;
		this.cornerRadius = 13;
		this.room = at.width - 94;
		this.title = line(`${name}Title`, "", { left: 20, width: this.room }, size, LAMP);
		this.addControl(this.title);
		this.exit = button(bind, `${name}Close`, "X", EXIT, close, RED);
		this.addControl(this.exit);
		this.say(title);
	}

	/** How it stands at the top of a window, and on a phone with a cross for thumbs, which makes it `GROWN` higher. */
	parts(): [bar: Standing, cross: Standing] {
		const at = { top: 0, ...this.at };
		return [
			[this, { ...at, height: BAR }, { ...at, height: BAR + GROWN }],
			[this.exit, EXIT, { right: 6, width: THUMB - 4, height: THUMB - 4 }],
		];
	}

	say(title: string): void {
		this.title.text = fitText(title, this.room, this.size);
	}
}

interface Framed {
	window: Rectangle;
	bar: TitleBar;
}

/** A hidden window with its title; everything else stands below `top: 62`. */
export function framed(
	bind: Bind,
	name: string,
	title: string,
	at: Sized,
	close: () => void,
	titleSize?: number,
): Framed {
	const window = panel(name, at, WINDOW);
	window.zIndex = WINDOW_LAYER;
	window.isVisible = false;
	const bar = new TitleBar(bind, name, title, { width: at.width - 2 * WINDOW.line! }, close, titleSize);
	window.addControl(bar);
	return { window, bar };
}

/** One way to lay a window out: its size, and how much larger it is upright. A window adds where its parts stand. */
export type WindowShape = Pick<Arrangement, "width" | "height" | "upright">;

/** A hidden window that takes one of its shapes, as `arrange` does; `taken` puts its parts in their places then. */
export function shapedWindow<Shape extends WindowShape>(
	screen: AdvancedDynamicTexture,
	name: string,
	layer: number,
	shapes: readonly Shape[],
	taken: (shape: Shape, window: Rectangle) => void,
): Rectangle {
	const window = panel(name, {}, WINDOW);
	window.zIndex = layer;
	window.isVisible = false;
	const ways = shapes.map((shape) => {
		const { width, height, upright } = shape;
		const take = (): void => {
			standOnMenu(screen, window, height);
			taken(shape, window);
		};
		return { width, height, upright, taken: take };
	});
	arrange(screen, window, ...ways);
	screen.addControl(window);
	return window;
}

/** Below a window that stands at the lower edge. */
const SILL = 36;

/**
 * On a phone held upright a window of this height stands on the menu, where the thumb is, unless it needs the whole screen;
 * on a tablet held upright what is `low` stands at the lower edge. Everywhere else it is in the middle.
 */
export function standOnMenu(screen: AdvancedDynamicTexture, window: Rectangle, height: number, low = false): void {
	const size = screen.getSize();
	const spare = (size.height / screen.idealRatio - height * window.scaleY) / 2;
	const onSill = low && size.height > size.width ? Math.max(0, spare - SILL) : 0;
	const down = isSlim(size.width / screen.idealRatio) ? Math.max(spare - SLIM.slots, 10 - spare) : onSill;
	window.height = `${height}px`;
	window.top = `${down}px`;
}

const BESIDE = 40;
const UPRIGHT = 1.35;

/**
 * A window that leaves the character in view: at the left; on a screen held upright larger, and in the middle. On a phone
 * it takes the place of the chat, so that the thumb still has the fast slots and the menu below it.
 */
export function standBeside(
	screen: AdvancedDynamicTexture,
	window: Rectangle,
	{ width, height }: { width: number; height: number },
	onPhone: { height: number; parts: readonly Standing[] } = { height, parts: [] },
): void {
	onScreenSize(screen, (across, down) => {
		stand(onPhone.parts, isSlim(across));
		if (isSlim(across)) {
			const scale = Math.min((across - 20) / width, (down - SLIM.chat - 20) / onPhone.height);
			place(window, { width, height: onPhone.height, scale, bottom: SLIM.chat });
			return;
		}
		const upright = down > across;
		const scale = Math.min(upright ? UPRIGHT : 1, (across - 20) / width, (down - 20) / height);
		place(window, { width, height, scale, ...(upright ? {} : { left: BESIDE }) });
	});
}

interface Answer {
	label: string;
	look?: Dress;
	/** What it brings about; the question is gone by then, unless it waits. */
	action?: () => void;
	/** Somebody else has to agree, and takes the question away when that has come about. */
	waits?: true;
}

const LONGEST_LINE = 720;

/** A question over everything else. A tap beside it puts it away, as the first answer should. */
export function question(
	screen: AdvancedDynamicTexture,
	bind: Bind,
	name: string,
	title: string,
	lines: readonly string[],
	answers: readonly [Answer, Answer],
): Rectangle {
	const modal = panel(name, {});
	modal.zIndex = 500;
	modal.isVisible = false;
	const give = (answer: Answer) => (): void => {
		modal.isVisible = Boolean(answer.waits);
		answer.action?.();
	};
	const backdrop = panel(`${name}Backdrop`, {}, { fill: "#0c0914b8" });
	bind(backdrop, () => {
		modal.isVisible = false;
	});
	const size = { width: 760, height: 265 + lines.length * 45 };
	const card = panel(`${name}Box`, size, WINDOW);
	card.addControl(centredLine(`${name}Title`, fitText(title, 740, 28), 740, 28, PAPER, { top: 14, width: 740 }));
	const breadth = Math.max(...lines.map((words) => textWidth(words, SMALLEST_TEXT)));
	lines.forEach((words, index) => {
		const shown = breadth > LONGEST_LINE ? fitText(words, LONGEST_LINE, SMALLEST_TEXT) : words;
		const at = { top: 100 + index * 45, width: LONGEST_LINE };
		card.addControl(centredLine(`${name}Line${index}`, shown, LONGEST_LINE, SMALLEST_TEXT, FAINT, at));
	});
	const buttons = answers.map((answer, index): Standing => {
		const at = { [index ? "right" : "left"]: 40, bottom: 20, width: 240, height: 58 };
		const look = answer.look ?? (index ? RED : GREY);
		const made = button(bind, `${name}${answer.label}`, answer.label, at, give(answer), look);
		card.addControl(made);
		return [made, at, { ...at, height: THUMB }];
	});
	modal.addControl(backdrop);
	modal.addControl(card);
	standByShape(screen, buttons);
	arrange(screen, card, { ...size, upright: 1.4 });
	screen.addControl(modal);
	return modal;
}
