// The frame of a window: its title, the ways out and back, how large it is, and where it stands on each screen.

import { FRAME } from "../kit/hud-style";
import { isSlim, SLIM, SLIM_WIDTH } from "../kit/slim";
import { LINE, SMALLEST_TEXT, textWidth } from "../kit/text-layout";
import { box } from "../kit/window-kit";
import type { Item } from "./furniture";
import { everyLeaf, layOut, type Placed, type Shape, SIZES, type Spot } from "./layout";
import { type Fixed, own, type Parts, there } from "./parts";

/** What a window shows now. */
export interface Sheet {
	title: string;
	/** Where it stands on a desktop, if not in the first line. */
	titleAt?: Fixed;
	parts: Parts;
	/** The way out, where it isn't "Tutup", does more than close the window, or has a place of its own on a desktop. */
	out?: { text?: string; act?(): void; at?: Fixed };
	/** The way back to what was shown before. */
	back?: { text: string; act(): void; enabled?: boolean };
}

interface Size {
	width: number;
	height: number;
}

/** The most that there can be for the parts, on this screen. */
export interface Room extends Size {
	shape: Shape;
}

const MARGIN = 40;
/** Below the title. */
const HEAD = 102;
const BELOW = 24;
const UPRIGHT = { width: SLIM_WIDTH - 40, height: 1230, side: 20 };
const CLOSE = "Tutup";

/** Parts the title from what stands below it. */
const RULE = own("rule", 0, 0, () => box("rule", {}, { fill: FRAME.border }));

export const shapeOf = ({ width }: Size): Shape => (isSlim(width) ? "upright" : "desk");

export function roomOn(screen: Size, window: Size): Room {
	const shape = shapeOf(screen);
	if (shape === "desk") return { shape, width: window.width - 2 * MARGIN, height: window.height - HEAD - BELOW };
	const height = screen.height - HEAD - SIZES.upright.button;
	return { shape, width: UPRIGHT.width - 2 * UPRIGHT.side, height };
}

/** On a phone it stands on the menu, where the thumb is, unless it needs the whole height. */
export function standing(screen: Size, { width, height }: Size): { top: number; scale: number } {
	const scale = Math.min(1, (screen.width - 20) / width, (screen.height - 20) / height);
	const spare = (screen.height - height * scale) / 2;
	return { scale, top: shapeOf(screen) === "upright" ? Math.max(spare - SLIM.slots, 10 - spare) : 0 };
}

interface Framed extends Size {
	placed: Placed[];
	/** Title, rule, and the ways out and back. */
	edge: Item[];
	hasTabs: boolean;
}

/** Puts a sheet into its frame. `tallest` is how high the window was for its other tabs. */
export function frame(
	key: string,
	sheet: Sheet,
	shape: Shape,
	window: Size,
	tallest: number,
	close: () => void,
): Framed {
	const { title, titleAt, parts, out = {}, back } = sheet;
	const isUpright = shape === "upright";
	const width = isUpright ? UPRIGHT.width : window.width;
	const most = isUpright ? UPRIGHT.height : window.height;
	const side = isUpright ? UPRIGHT.side : MARGIN;
	const inner = width - 2 * side;
	const { button } = SIZES[shape];
	const edge = isUpright ? side : BELOW;
	const below = isUpright ? button + 2 * edge : edge;

	const shown = there(parts);
	const { placed, height: needed } = layOut(shown, shape, inner, most - HEAD - below);
	// Tabs stay where they are, whatever each of them shows.
	const hasTabs = shown[0]?.kind === "beside";
	const height = Math.max(HEAD + needed + below, isUpright ? (hasTabs ? tallest : 0) : most);
	// What has no list to fill the window stands in its middle.
	const isShort = !hasTabs && !placed.some(({ part }) => part.kind === "list" || part.kind === "prose");
	const spare = isShort ? (height - HEAD - below - needed) / 2 : 0;
	for (const { at } of placed) {
		at.left += side;
		at.top += HEAD + spare;
	}
	const fixed = ({ left = 0, top, ...size }: Fixed): Spot => ({
		...size,
		left: (width - size.width) / 2 + left,
		top: (height - size.height) / 2 + top,
	});
	if (!isUpright) {
		for (const part of everyLeaf(shown)) {
			if (!part.at) continue;
			const rows = part.kind === "list" || part.kind === "prose" ? part.perPage : 0;
			placed.push({ part, at: fixed(part.at), rows, step: SIZES.desk.steps[0]! });
		}
	}

	const text = out.text ?? CLOSE;
	const foot = { top: height - edge - button, height: button };
	const half = (inner - 10) / 2;
	const outWidth = text === CLOSE ? 130 : 200;
	const outAt = isUpright
		? { ...foot, left: back ? side + half + 10 : side, width: back ? half : inner }
		: out.at
			? fixed(out.at)
			: { left: width - 35 - outWidth, top: 16, width: outWidth, height: 66 };
	const backAt = isUpright ? { ...foot, left: side, width: half } : { left: 30, top: 16, width: 180, height: 66 };
	// In the middle of what the way out leaves of the line; a long one makes room for the way back, too.
	const right = isUpright ? width - side : outAt.left - 10;
	const afterBack = backAt.left + backAt.width + 10;
	const isInTheWay = back && !isUpright && (65 + right - textWidth(title, SMALLEST_TEXT)) / 2 < afterBack;
	const left = isUpright ? side : isInTheWay ? afterBack : 65;
	const line = titleAt && !isUpright ? fixed(titleAt) : { left, top: 31, width: right - left, height: LINE };
	const edges: Item[] = [
		{ kind: "words", name: `${key}Title`, at: line, part: { text: title } },
		{ kind: "own", name: `${key}Rule`, at: { left: side, top: HEAD - 12, width: inner, height: 2 }, part: RULE },
		{ kind: "button", name: `${key}Close`, at: outAt, part: { text, act: out.act ?? close, enabled: true } },
	];
	if (back) edges.push({ kind: "button", name: `${key}Back`, at: backAt, part: { enabled: true, ...back } });
	return { width, height, placed, edge: edges, hasTabs };
}
