/*
 * Runs described parts through the layout and compares the positions, heights and row counts that
 * come out with plain numbers, for a desktop and for an upright phone. Font widths are put in
 * place before the first test, since the layout measures words to decide what fits. Small helpers
 * build lists and button lines, so that a case differs only in its counts and room. The last tests
 * go past the layout to a window's title and a list's way on.
 */
import { beforeAll, expect, test, vi } from "vitest";
import { fontAdvances } from "../data/font-advances";
import { frame } from "./frame";
import type { Item } from "./furniture";
import { layOut, type Shape } from "./layout";
import { type Button, beside, button, type List, list, type Part, prose, words } from "./parts";
import { listItems } from "./shelf";

beforeAll(() => {
	globalThis.HV_FONT_ADVANCES = fontAdvances;
});

const press = (...texts: string[]): Part => beside(...texts.map((text) => button(text, text, () => {})));
const mates = (count: number, perPage = 6): Part =>
	list(
		"mate",
		Array.from({ length: count }, (_, key) => ({ key, name: "Mate" })),
		{ perPage },
	);
/**
 * Buttons and words are placed with 0 rows, so they are left out here.
 */
const rowsIn = (parts: Part[], shape: Shape, width: number, height: number): number[] =>
	layOut(parts, shape, width, height)
		.placed.filter(({ part }) => part.kind === "list" || part.kind === "prose")
		.map(({ rows }) => rows);

// On a desktop six rows at step 96 need 576, plus 66 for the pager, 14 between and 66 for the
// button: 722. In 640 only step 80 fits all six, with 626. In 420 four rows fail even at 80 (466),
// and three fit at 88 (410). The upright case passes the 6 of a page because a list without `more`
// may show up to 12 there.
test.each<[string, Shape, number, number, number, number]>([
	["all that a page of a desktop has", "desk", 12, 1040, 860, 6],
	["closer together before one is left out", "desk", 12, 1040, 640, 6],
	["fewer where there is no room", "desk", 12, 1040, 420, 3],
	["as many as there is room for on a phone held upright", "upright", 12, 700, 1000, 8],
	["no more than there are", "upright", 2, 700, 1000, 2],
	["one at least", "desk", 12, 1040, 50, 1],
])("a list shows %s", (_, shape, count, width, height, rows) => {
	expect(rowsIn([mates(count), press("Invite")], shape, width, height)).toEqual([rows]);
});

test.each<[Shape, number, number]>([
	["desk", 70, 1120],
	["upright", 0, 700],
])("a list that has its own width keeps it in the middle of a desktop (%s)", (shape, left, width) => {
	// On the desktop (1260 - 1120) / 2 leaves 70 at the left; upright, `widest` is ignored.
	const own = { ...(mates(3) as List), widest: 1120 };
	const { placed } = layOut([own], shape, shape === "desk" ? 1260 : 700, 900);
	expect(placed[0]!.at).toMatchObject({ left, width });
});

test("nothing above a text moves when buttons come in its place", () => {
	const hint = words("hint", "Choose somebody.", { forButtons: true });
	const height = (last: Part): number => layOut([mates(12), last], "upright", 700, 1000).height;
	expect(height(hint)).toBe(height(press("Kick", "Hand over")));
});

test("on an upright phone a button has the line to itself until another one comes, and stays where it is", () => {
	const refresh = button("refresh", "Refresh", () => {});
	// The last thing placed is the refresh button, as it ends the last line.
	const placeOf = (other: Part) =>
		layOut([beside(words("points", "Points"), other), beside(other, refresh)], "upright", 700, 1000).placed.at(-1)!.at;
	// Upright, an empty text gives up its width, but `forButtons` still keeps its line as high as
	// a button, so the top stays equal.
	const alone = placeOf(words("none", "", { forButtons: true }));
	const shared = placeOf(button("use", "Use", () => {}));
	expect([alone.width, alone.top]).toEqual([700, shared.top]);
	// Two share 700 less the 12 between them, 344 each.
	expect(shared.width).toBeLessThan(350);
});

test.each([
	["GUILD: Mmmmm Wwwww Mmmmm Wwwww", 220],
	["FRIENDS", 65],
])("the title %s stands where the way back leaves room for it", (title, left) => {
	const sheet = { title, parts: [], back: { text: "Back", act() {} } };
	const { edge } = frame("crew", sheet, "desk", { width: 1120, height: 990 }, 0, () => {});
	expect(edge.find(({ name }) => name === "crewTitle")!.at.left).toBe(left);
});

test("a long text takes turns with what stands below it", () => {
	const text = prose("text", "line\n".repeat(40));
	const { placed, height } = layOut([text, press("Pin")], "upright", 700, 600);
	expect(height).toBeLessThanOrEqual(600);
	// These are lines of text, two for each row tried, and at most 12 on a page.
	expect(placed[0]!.rows).toBeGreaterThan(6);
	expect(placed[1]!.at.top).toBeGreaterThanOrEqual(placed[0]!.at.top + placed[0]!.at.height);
});

test("things stand beside each other as long as their words can be read", () => {
	// Counts different middles, not tops, because a text is lower than the button beside it.
	const lines = (part: Part, shape: Shape, width: number): number =>
		new Set(layOut([part], shape, width, 1000).placed.map(({ at }) => at.top + at.height / 2)).size;
	const tabs = press("Info", "Ahli", "Rank", "Skill", "Hubungan");
	expect([lines(tabs, "desk", 1040), lines(tabs, "upright", 700)]).toEqual([1, 2]);
	// Each list gets 514 on the desktop, but 344 upright, below the 440 it needs.
	const lists = beside(mates(3), mates(3));
	expect([lines(lists, "desk", 1040), lines(lists, "upright", 700)]).toEqual([1, 2]);
	expect(
		lines(
			beside(
				words("a", "Zeny"),
				button("b", "LOCK", () => {}),
			),
			"upright",
			700,
		),
	).toBe(1);
});

test("a list that is fetched page by page has a way on, and fills its last page first", () => {
	const turned = vi.fn();
	const more = vi.fn();
	const way = (count: number, page: number): Item["part"] => {
		const part = { ...mates(count, 5), page, turned, more } as List;
		const at = { left: 0, top: 0, width: 1000, height: 600 };
		const items = listItems(part, { at, rows: 5, step: 96 }, new Map(), { button: 66, between: 8 });
		return items.find(({ name }) => name === "matePagerNext")!.part;
	};
	// Five rows fill page 0, so the way on leads to page 1 and fetches. Seven leave page 1 short,
	// so it stays there and fetches. Fifteen already hold page 1, so it only turns.
	for (const [count, page] of [
		[5, 0],
		[7, 1],
		[15, 0],
	] as const)
		(way(count, page) as Button).act();
	expect([turned.mock.calls, more.mock.calls.length]).toEqual([[[1], [1], [1]], 2]);
});
