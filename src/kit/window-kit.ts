// What windows are built from: boxes and texts put in their places, buttons that give under the finger, and a size that
// always fits the screen. A window reads like a description of itself.

import { type AdvancedDynamicTexture, type Container, Control, Image, Rectangle, TextBlock } from "../engine/gui";
import { keepTouchSize } from "../engine/gui-press";
import { clock } from "../shell/clock";
import { isSlim } from "./slim";
import {
	FACE,
	fitText,
	INK,
	LINE,
	SMALLEST_TEXT,
	type TextLayoutLabel,
	textLabel,
	textWidth,
	wrapText,
} from "./text-layout";

/**
 * Where a control stands in its parent, in pixels of a screen 1080 high. `right` and `bottom` count from those edges;
 * `x` and `y` shift it from the middle, where it stands when no edge is given.
 */
export interface Place {
	width?: number;
	height?: number;
	left?: number;
	right?: number;
	top?: number;
	bottom?: number;
	x?: number;
	y?: number;
	/** Drawn this much larger, text and all; the edges above count for what is seen. */
	scale?: number;
}

export interface Look {
	fill?: string;
	border?: string;
	/** Thickness of the border. */
	line?: number;
	/** Radius of the corners. */
	round?: number;
}

/** What lays its text out for the width it is given. */
type Fitting = Control & { fitTo?(width: number): void };

/** Puts a control in its place; a side left out of the place fills the parent. */
export function place<T extends Control>(control: T, at: Place): T {
	control.width = at.width === undefined ? 1 : `${at.width}px`;
	control.height = at.height === undefined ? 1 : `${at.height}px`;
	control.horizontalAlignment =
		at.left !== undefined
			? Control.HORIZONTAL_ALIGNMENT_LEFT
			: at.right !== undefined
				? Control.HORIZONTAL_ALIGNMENT_RIGHT
				: Control.HORIZONTAL_ALIGNMENT_CENTER;
	control.verticalAlignment =
		at.top !== undefined
			? Control.VERTICAL_ALIGNMENT_TOP
			: at.bottom !== undefined
				? Control.VERTICAL_ALIGNMENT_BOTTOM
				: Control.VERTICAL_ALIGNMENT_CENTER;
	const scale = at.scale ?? 1;
	const grown = (size = 0): number => ((scale - 1) * size) / 2;
	const across = grown(at.width);
	const down = grown(at.height);
	const left = at.left !== undefined ? at.left + across : at.right !== undefined ? -at.right - across : (at.x ?? 0);
	const top = at.top !== undefined ? at.top + down : at.bottom !== undefined ? -at.bottom - down : (at.y ?? 0);
	if (at.width !== undefined) (control as Fitting).fitTo?.(at.width);
	control.left = `${left}px`;
	control.top = `${top}px`;
	control.scaleX = control.scaleY = scale;
	return control;
}

/** What a look leaves out stays as it is. */
export function dress<T extends Rectangle>(box: T, { fill, border, line, round }: Look): T {
	if (fill !== undefined) box.background = fill;
	if (border !== undefined) box.color = border;
	if (line !== undefined) box.thickness = line;
	if (round !== undefined) box.cornerRadius = round;
	return box;
}

export function box(name: string, at: Place, look: Look = {}): Rectangle {
	return dress(place(new Rectangle(name), at), { line: 0, ...look });
}

/** A box that lets nothing through to what lies below it. */
export function panel(name: string, at: Place, look: Look = {}): Rectangle {
	const made = box(name, at, look);
	made.isPointerBlocker = true;
	return made;
}

export function picture(name: string, address: string | null, at: Place): Image {
	const made = place(new Image(name, address), at);
	made.isHitTestVisible = false;
	return made;
}

/** One line of text that begins at the left edge of its place. */
export function line(name: string, text: string, at: Place, size: number, color: string = INK): TextBlock {
	const made = place(new TextBlock(name, text), at);
	made.fontFamily = FACE;
	made.fontSize = Math.max(SMALLEST_TEXT, size);
	made.color = color;
	made.textHorizontalAlignment = Control.HORIZONTAL_ALIGNMENT_LEFT;
	made.textVerticalAlignment = Control.VERTICAL_ALIGNMENT_CENTER;
	made.isHitTestVisible = false;
	return made;
}

/** Sets a text and centres it in a given width. The phone's canvas can't measure, so the inset comes from our table. */
export function centre(block: TextBlock, text: string, width: number, size: number): void {
	block.text = text;
	block.paddingLeft = `${Math.max(0, Math.round((width - textWidth(text, Math.max(SMALLEST_TEXT, size))) / 2))}px`;
}

export function centredLine(
	name: string,
	text: string,
	width: number,
	size: number,
	color?: string,
	at: Place = {},
): TextBlock {
	const made = line(name, "", { height: Math.max(SMALLEST_TEXT, size) + 12, ...at }, size, color);
	centre(made, text, width, size);
	return made;
}

/**
 * Writes one line in the size that is wished, or as much smaller as it takes to show it whole; only what can't be read
 * any smaller is shortened. Gives the size.
 */
export function writeWhole(block: TextBlock, text: string, room: number, wished: number): number {
	let size = wished;
	while (size > SMALLEST_TEXT && textWidth(text, size) > room) size -= 1;
	block.fontSize = size;
	block.text = fitText(text, room, size);
	return size;
}

/**
 * A text that must be read whole stands narrower where it has too little room. `fixed` is where it stays in its
 * place, from 0 at its left end to 1 at its right one.
 */
export function squeeze(block: TextBlock, room: number, fixed = 0, size = SMALLEST_TEXT): void {
	block.transformCenterX = fixed;
	block.scaleX = Math.min(1, room / textWidth(block.text, size));
}

/** A hint in the middle of its place, always whole. */
export function hintLine(name: string, text: string, width: number, color: string): TextBlock {
	const size = { width: textWidth(text, SMALLEST_TEXT), height: SMALLEST_TEXT + 12 };
	const made = line(name, text, size, SMALLEST_TEXT, color);
	squeeze(made, width, 0.5);
	return made;
}

/** A text in the middle of a box, on as many lines as it needs and the box has room for. */
export function centredText(
	name: string,
	text: string,
	width: number,
	height: number,
	color?: string,
): TextLayoutLabel {
	const needed = wrapText(text, width - 4, SMALLEST_TEXT).length;
	const lines = Math.min(Math.max(1, Math.floor(height / LINE)), needed);
	const made = textLabel(name, width, lines * LINE, SMALLEST_TEXT, color, true);
	if (needed > lines) made.tell(text);
	else made.text = text;
	return made;
}

const PRESSED_SCALE = 0.96;
const LONGEST_PRESS_MS = 2000;

/** Makes a control act when it is let go, unless the finger has slid off or rested too long. */
export function pressable(control: Control, action: () => void): void {
	let press: { since: number; scale: number } | undefined;
	const release = (): typeof press => {
		const ended = press;
		press = undefined;
		if (ended) control.scaleX = control.scaleY = ended.scale;
		return ended;
	};
	control.isPointerBlocker = true;
	control.hoverCursor = "pointer";
	keepTouchSize(control, () => (press ? PRESSED_SCALE : 1));
	control.onPointerDownObservable.add(() => {
		release();
		press = { since: clock(), scale: control.scaleX };
		control.scaleX = control.scaleY = press.scale * PRESSED_SCALE;
	});
	control.onPointerUpObservable.add(() => {
		const ended = release();
		if (ended && clock() - ended.since < LONGEST_PRESS_MS) action();
	});
	control.onPointerOutObservable.add(release);
}

/**
 * Tells the screen's size, in the pixels that windows are laid out in, now and whenever it changes. Gives the way to hear
 * no more of it.
 */
export function onScreenSize(
	screen: AdvancedDynamicTexture,
	told: (width: number, height: number) => void,
): () => void {
	const tell = (): void => {
		const { width, height } = screen.getSize();
		told(width / screen.idealRatio, height / screen.idealRatio);
	};
	const resized = screen.getScene()!.getEngine().onResizeObservable.add(tell);
	const gone = screen.onDisposeObservable.addOnce(() => resized?.remove());
	const stop = (): void => {
		// The screen outlives its windows, and would hold each that was ever open. Others may be hearing of its size just now.
		for (const observer of [resized, gone]) observer?.remove(true);
	};
	tell();
	return stop;
}

/** In the pixels that windows are laid out in; nothing before there is a screen. */
export const widthOf = (screen: AdvancedDynamicTexture | null): number =>
	screen ? Math.round(screen.getSize().width / screen.idealRatio) : 0;

/** Where a part usually stands, and where on a phone held upright. */
export type Standing = readonly [part: Control, usual: Place, slim: Place];

export function stand(parts: readonly Standing[], slim: boolean): void {
	for (const [part, usual, upright] of parts) place(part, slim ? upright : usual);
}

/** Keeps parts that go together in their places, whichever way the phone is turned. */
export function standByShape(screen: AdvancedDynamicTexture, parts: readonly Standing[]): void {
	const stop = onScreenSize(screen, (width) => stand(parts, isSlim(width)));
	parts[0]?.[0].onDisposeObservable.addOnce(stop);
}

/** One way to lay a window out: its size, and where its parts stand then. */
export interface Arrangement {
	width: number;
	height: number;
	parts?: [part: Control, at: Place][];
	/** How much larger it may be drawn on a phone held upright, where there is room to spare. */
	upright?: number;
	/** Only for a phone held upright. */
	slim?: true;
	/** The window is laid out this way now. */
	taken?(): void;
}

const SCREEN_MARGIN = 20;

/**
 * Keeps a window whole on every screen, and shrinks it where it must. A screen that is wider than high has the first of its
 * arrangements; one held upright has whichever can be shown largest.
 */
export function arrange(screen: AdvancedDynamicTexture, window: Container, ...ways: Arrangement[]): void {
	const stop = onScreenSize(screen, (width, height) => {
		const scaleOf = ({ width: wide, height: high, upright = 1 }: Arrangement): number =>
			Math.min(height > width ? upright : 1, (width - SCREEN_MARGIN) / wide, (height - SCREEN_MARGIN) / high);
		const fitting = ways.filter(({ slim }) => !slim || isSlim(width));
		const largest = fitting.reduce((best, other) => (scaleOf(other) > scaleOf(best) ? other : best));
		const way = height > width ? largest : fitting[0]!;
		window.width = `${way.width}px`;
		window.height = `${way.height}px`;
		window.scaleX = window.scaleY = scaleOf(way);
		for (const [part, at] of way.parts ?? []) place(part, at);
		way.taken?.();
	});
	window.onDisposeObservable.addOnce(stop);
}
