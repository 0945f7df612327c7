// What the quest log shows: the quests by their state, or one of them with its texts, its objectives and what can be done
// with it.

import type { Gameplay } from "../game/gameplay";
import { type Page, pageOf } from "../kit/pager";
import { fitText, SMALLEST_TEXT, wrapText } from "../kit/text-layout";
import type { Quest } from "../net/features/quests";
import { type Button, beside, button, type Part, words } from "../panels/parts";
import type { Room, Sheet } from "../panels/window";
import { type QuestPage, questPage, questRemaining, questSummary, questTitle } from "./texts";

type Tab = "active" | "inactive" | "all";

/**
 * Handlers mostly put a new view in place of the old one, but page and detailPage are also written
 * into it while drawing.
 */
interface View {
	tab: Tab;
	page: number;
	/** The quest that is read; 0 for the list. */
	id: number;
	detail: QuestPage;
	detailPage: number;
}

export interface Desk {
	readonly game: Gameplay;
	/**
	 * It lives outside the window, so closing the window doesn't lose the place where the player
	 * was.
	 */
	view: View;
	/** The quest that the server has been asked to turn on or off. */
	readonly asked: number | undefined;
	/**
	 * Takes the quest as it was drawn. The journal compares its token with the current entry and
	 * does nothing if they differ.
	 */
	toggleQuestState(quest: Quest): void;
}

const TABS = [
	["active", "Aktif"],
	["inactive", "Tidak aktif"],
	["all", "Semua"],
] as const;
const DETAILS = [
	["english", "English"],
	["objectives", "Objektif"],
	["original", "Teks asal"],
] as const;
/** Where things stand on a desktop. */
const TITLE = { left: -55, top: -446, width: 880, height: 35 };
const CLOSE = { left: 445, top: -446, width: 160, height: 66 };
const TABS_TOP = -345;
/**
 * Rows are 105 high and 115 apart, which leaves 10 between them. The fifth stands at -225 + 4 *
 * 115 = 235, above the page count at 355.
 */
const ROW = { top: -225, width: 1020, height: 105 };
const ROW_STEP = 115;
const ROWS = 5;
const WIDEST = 980;
/**
 * Goes with the height of questText: 385 for 11 lines is 35 a line. Change one and the other must
 * follow.
 */
const LINES = 11;

/**
 * Gives a new object at each call, because shelf and reading write into the view; a shared one
 * would carry old pages along.
 */
export const firstView = (): View => ({ tab: "active", page: 0, id: 0, detail: "english", detailPage: 0 });

/**
 * Gives undefined for id 0, for a quest that is gone, and before the journal has come, so callers
 * need no check of their own.
 */
export const entryFor = ({ questJournal }: Gameplay, id: number): Quest | undefined =>
	questJournal?.entries.find((quest) => quest.id === id);

/**
 * Only state 1 counts as active; any other state falls under the inactive tab.
 */
const isListed = ({ state }: Quest, tab: Tab): boolean => tab === "all" || (state === 1) === (tab === "active");

/** Buttons of which one is what is shown, and can't be pressed. */
const choice = <Key extends string>(
	name: string,
	labels: readonly (readonly [Key, string])[],
	shown: Key,
	top: number,
	choose: (key: Key) => void,
): Part =>
	beside(
		...labels.map(([key, label], index) => {
			// Taking 1 from the index centres exactly three buttons, at -330, 0 and 330. A fourth
			// label would need another sum.
			const at = { left: (index - 1) * 330, top, width: 300, height: 66 };
			return button(`${name}-${key}`, label, () => choose(key), key !== shown, { at });
		}),
	);

/** The way through pages: on a desktop both buttons are so far from the middle, and so wide. */
function steps(
	name: string,
	{ page, pages }: Page<unknown>,
	at: { top: number; left: number; width: number },
	turn: (page: number) => void,
): Part {
	// Pages count from 0, so on the first one Back leads to -1 and is disabled, as Next is on the
	// last.
	const step = (way: string, text: string, to: number, left: number): Part =>
		button(`${name}${way}`, text, () => turn(to), to >= 0 && to < pages, { at: { ...at, left, height: 66 } });
	return beside(step("Back", "Sebelum", page - 1, -at.left), step("Next", "Seterusnya", page + 1, at.left));
}

export function questSheet(desk: Desk, { width }: Room): Sheet {
	const { game, view } = desk;
	const frame = { title: "QUEST LOG", titleAt: TITLE, out: { at: CLOSE } };
	const { ready = false, entries = [] } = game.questJournal ?? {};
	// This covers a journal that hasn't come as well as one that the server calls not ready,
	// whatever entries it holds.
	if (!ready) return { ...frame, parts: [words("questHint", "Memuatkan jurnal quest daripada server...")] };
	const quest = entryFor(game, view.id);
	const toList = (): void => {
		desk.view = { ...desk.view, id: 0, detailPage: 0 };
	};
	// Texts are fitted to this width: a room of 500 gives 476, and one of 1100 is held at 980.
	const room = Math.min(WIDEST, width - 24);
	if (quest) return { ...frame, parts: reading(desk, quest, room), back: { text: "Senarai", act: toList } };
	// The id may name a quest that has ended. Clearing it keeps the window from jumping back to
	// that quest later; tab and page stay as they were. It must come before shelf, which reads
	// desk.view afresh.
	toList();
	return { ...frame, parts: shelf(desk, entries, room) };
}

function shelf(desk: Desk, entries: readonly Quest[], room: number): Sheet["parts"] {
	const { game, view } = desk;
	const shown = entries.filter((quest) => isListed(quest, view.tab));
	const open = pageOf(shown, view.page, ROWS);
	// The view takes over the page that is really drawn, so the two agree when the list has become
	// shorter.
	view.page = open.page;
	const row = (quest: Quest, index: number): Part => {
		const title = (quest.id === game.questPinnedId ? "[Jejak] " : "") + questTitle(quest);
		// Title and summary are cut separately, so each keeps to its own line of the button.
		const lines = [title, questSummary(quest)].map((line) => fitText(line, room, SMALLEST_TEXT));
		const read = (): void => {
			// A quest opens at its English text and first page, while tab and page stay for the
			// way back.
			desk.view = { ...desk.view, id: quest.id, detail: "english", detailPage: 0 };
		};
		const at = { ...ROW, top: ROW.top + index * ROW_STEP };
		return button(`quest${index}`, lines.join("\n"), read, true, { at, wide: true });
	};
	// Another tab starts from a fresh view, for a page number from the old tab means nothing in
	// the new one.
	return [
		choice("questTab", TABS, view.tab, TABS_TOP, (tab) => (desk.view = { ...firstView(), tab })),
		...open.things.map(row),
		!shown.length &&
			words("questNothing", "Tiada quest dalam senarai ini. Quest diterima melalui NPC.", {
				at: { top: 0, width: WIDEST, height: 70 },
			}),
		words("questPage", `${open.page + 1} / ${open.pages} · ${shown.length} quest`, {
			at: { top: 355, width: WIDEST, height: 35 },
		}),
		steps("questPage", open, { top: 420, left: 330, width: 280 }, (page) => (desk.view.page = page)),
	];
}

function reading(desk: Desk, quest: Quest, room: number): Sheet["parts"] {
	const { game, view, asked } = desk;
	const { id, state } = quest;
	const isPinned = id === game.questPinnedId;
	// The label tells what a press will do, not how things are. While one quest is being asked
	// about, the button is disabled for all of them, but only that quest reads as waiting.
	const change = asked === id ? "Tunggu..." : state ? "Tidak aktif" : "Aktifkan";
	// The text is wrapped to the room first and then cut into pages, so the number of pages
	// depends on the width: 25 lines make 3 pages.
	const open = pageOf(wrapText(questPage(quest, view.detail), room, SMALLEST_TEXT), view.detailPage, LINES);
	view.detailPage = open.page;
	// The two buttons are 420 wide with their middles at -230 and 230, which leaves 40 between
	// them.
	const below = (left: number): Partial<Button> => ({ at: { left, top: 420, width: 420, height: 66 } });
	return [
		words("questTitle", questTitle(quest), { most: 2, at: { top: -345, width: WIDEST, height: 70 } }),
		words("questState", `ID ${id} · ${state ? "Aktif" : "Tidak aktif"}\n${questRemaining(quest)}`, {
			at: { top: -255, width: WIDEST, height: 70 },
		}),
		choice(
			"questDetail",
			DETAILS,
			view.detail,
			-165,
			(detail) => (desk.view = { ...desk.view, detail, detailPage: 0 }),
		),
		words("questText", open.things.join("\n"), { at: { top: 80, width: 1000, height: 385 } }),
		words("questTextPage", `${open.page + 1} / ${open.pages}`, { at: { top: 330, width: 400, height: 35 } }),
		steps("questTextPage", open, { top: 330, left: 350, width: 240 }, (page) => (desk.view.detailPage = page)),
		beside(
			button("questToggle", change, () => desk.toggleQuestState(quest), asked === undefined, below(-230)),
			button(
				"questPin",
				isPinned ? "Henti jejak" : "Jejak",
				() => game.setQuestPin(isPinned ? 0 : id),
				Boolean(state) || isPinned,
				below(230),
			),
		),
	];
}
