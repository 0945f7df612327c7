// What has pages: rows below their heading, five or as many as there is room for, and texts that are longer than a window.

import { type Page, pageOf } from "../kit/pager";
import { LINE, SMALLEST_TEXT, textWidth } from "../kit/text-layout";
import type { Item } from "./furniture";
import { HEADING, linesOf, type Placed, type Spot } from "./layout";
import type { List, Prose, Row } from "./parts";

/** The pages that are open, by the names of what has them. */
export type Pages = Map<string, number>;

/** How large the buttons are that turn a page, and how far rows are apart. */
interface Measures {
	button: number;
	between: number;
}

/** How wide the buttons are that turn a page, unless their words need more. */
const USUAL_STEP = 180;
const AROUND_WORDS = 44;
/** A button at the end of a row is at least so wide. */
const NARROWEST = 110;

/** The way through the pages, at the lower edge of their place. */
function pager(
	part: List | Prose,
	at: Spot,
	{ page, pages: last, things }: Page<unknown>,
	rows: number,
	open: Pages,
	high: number,
	counted: boolean | undefined,
): Item[] {
	const { name, round = false, lit = false, steps = ["<", ">"], more, numbered, waits = false } = part;
	open.set(name, page);
	if (last === 1 && !more && !counted) return [];
	const top = at.top + at.height - high;
	const needed = Math.max(...steps.map((text) => textWidth(text, SMALLEST_TEXT))) + AROUND_WORDS;
	const side = Math.min(Math.max(USUAL_STEP, needed), at.width / 3);
	const isFull = things.length === rows;
	const step = (way: string, text: string, left: number, by: number): Item => {
		// What is still to come fills the page that isn't full first.
		const wanted = page + (by > 0 && more && !isFull ? 0 : by);
		const to = round ? (wanted + last) % last : lit ? Math.min(last - 1, Math.max(0, wanted)) : wanted;
		const act = (): void => {
			open.set(name, to);
			part.turned?.(to);
			if (to >= last - 1) more?.();
		};
		const enabled = !waits && to >= 0 && (to < last || more !== undefined);
		return {
			kind: "button",
			name: `${name}Pager${way}`,
			at: { left, top, width: side, height: high },
			part: { text, act, enabled },
		};
	};
	const middle = { left: at.left + side, top: top + (high - LINE) / 2, width: at.width - 2 * side, height: LINE };
	return [
		step("Back", steps[0], at.left, -1),
		{
			kind: "words",
			name: `${name}PagerText`,
			at: middle,
			part: { text: numbered ? `Halaman ${page + 1}` : `${page + 1} / ${last}` },
		},
		step("Next", steps[1], at.left + at.width - side, 1),
	];
}

const wantedPage = ({ name, page }: List | Prose, open: Pages): number => page ?? open.get(name) ?? 0;

export function proseItems(part: Prose, { at, rows }: Placed, open: Pages, { button }: Measures): Item[] {
	const shown = pageOf(linesOf(part, at.width), wantedPage(part, open), rows);
	const text = { text: shown.things.join("\n"), plain: part.plain };
	return [
		{ kind: "words", name: part.name, at: { ...at, height: rows * LINE }, part: text },
		...pager(part, at, shown, rows, open, button, part.counted && at.height > rows * LINE),
	];
}

/** A row, and at its end the buttons for what can be done with it. */
function rowItems(name: string, row: Row, at: Spot, between: number): Item[] {
	const buttons: Item[] = [];
	let { width } = at;
	for (const { name: more, text, act, enabled = true } of [...(row.deeds ?? [])].reverse()) {
		const wide = Math.max(NARROWEST, textWidth(text, SMALLEST_TEXT) + AROUND_WORDS);
		const spot = { ...at, left: at.left + width - wide, width: wide };
		const part = { text, act, enabled, key: `${row.key} ${more}` };
		buttons.push({ kind: "button", name: `${name}${more}`, at: spot, part });
		width -= wide + between;
	}
	return [{ kind: "row", name, at: { ...at, width }, part: row }, ...buttons];
}

export function listItems(
	list: List,
	{ at, rows, step }: Omit<Placed, "part">,
	open: Pages,
	{ button, between }: Measures,
): Item[] {
	const { name, heading, nothing } = list;
	const items: Item[] = [];
	const tell = (more: string, text: string, top: number, height: number): void => {
		items.push({ kind: "words", name: `${name}${more}`, at: { ...at, top, height }, part: { text } });
	};
	if (heading) tell("Heading", heading, at.top, LINE);
	const top = at.top + (heading ? HEADING : 0);
	const wanted = wantedPage(list, open);
	const held = pageOf(list.rows, wanted, rows);
	const isComing = list.waits && list.more && wanted === held.pages;
	const shown = isComing ? { page: wanted, pages: wanted + 1, things: [] } : held;
	for (const [index, row] of shown.things.entries()) {
		const spot = { ...at, top: top + index * step, height: step - between };
		items.push(...rowItems(`${name}${index}`, row, spot, between));
	}
	if (!shown.things.length && nothing) tell("Nothing", nothing, top, 2 * LINE);
	const hasPlace = at.top + at.height > top + rows * step;
	return [...items, ...pager(list, at, shown, rows, open, button, list.counted && hasPlace)];
}
