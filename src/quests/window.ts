// What the quest log shows: the quests by their state, or one of them with its texts, its objectives and what can be done
// with it.

import type { Gameplay } from "../game/gameplay";
import type { Quest } from "../net/features/quests";
import { beside, button, list, prose, type Row, tabs, words } from "../panels/parts";
import type { Room, Sheet } from "../panels/window";
import { type QuestPage, questPage, questRemaining, questSummary, questTitle } from "./texts";

type Tab = "active" | "inactive" | "all";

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
	view: View;
	/** The quest that the server has been asked to turn on or off. */
	readonly asked: number | undefined;
	toggle(quest: Quest): void;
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
const STEPS = ["Sebelum", "Seterusnya"] as const;
/** Where it is changed, however long the text above is. */
const BELOW = {
	left: { left: -230, top: 400, width: 420, height: 66 },
	right: { left: 230, top: 400, width: 420, height: 66 },
};

export const firstView = (): View => ({ tab: "active", page: 0, id: 0, detail: "english", detailPage: 0 });

export const entryFor = ({ questJournal }: Gameplay, id: number): Quest | undefined =>
	questJournal?.entries.find((quest) => quest.id === id);

const isListed = ({ state }: Quest, tab: Tab): boolean => tab === "all" || (state === 1) === (tab === "active");

export function questSheet(desk: Desk, { shape }: Room): Sheet {
	const { game, view } = desk;
	const title = "QUEST LOG";
	const { ready = false, entries = [] } = game.questJournal ?? {};
	if (!ready) return { title, parts: [words("questHint", "Memuatkan jurnal quest daripada server...")] };
	const quest = entryFor(game, view.id);
	const toList = (): void => {
		desk.view = { ...desk.view, id: 0, detailPage: 0 };
	};
	if (quest) return { title, parts: reading(desk, quest, shape), back: { text: "Senarai", act: toList } };
	toList();
	return { title, parts: shelf(desk, entries) };
}

function shelf(desk: Desk, entries: readonly Quest[]): Sheet["parts"] {
	const { game, view } = desk;
	const shown = entries.filter((quest) => isListed(quest, view.tab));
	const row = (quest: Quest): Row => ({
		key: quest.id,
		name: (quest.id === game.questPinnedId ? "[Jejak] " : "") + questTitle(quest),
		note: questSummary(quest),
		act: () => (desk.view = { ...desk.view, id: quest.id, detail: "english", detailPage: 0 }),
	});
	return [
		tabs("questTab", TABS, view.tab, (tab) => (desk.view = { ...firstView(), tab })),
		list("quest", shown.map(row), {
			heading: `${shown.length} quest`,
			steps: STEPS,
			page: view.page,
			turned: (page) => (desk.view.page = page),
			nothing: "Tiada quest dalam senarai ini. Quest diterima melalui NPC.",
		}),
	];
}

function reading(desk: Desk, quest: Quest, shape: Room["shape"]): Sheet["parts"] {
	const { game, view, asked } = desk;
	const { id, state } = quest;
	const isPinned = id === game.questPinnedId;
	const mayTurn = asked === undefined && game.socialReady();
	const change = asked === id ? "Tunggu..." : state ? "Tidak aktif" : "Aktifkan";
	const turn = button("questToggle", change, () => desk.toggle(quest), mayTurn, { at: BELOW.left });
	const pin = button(
		"questPin",
		isPinned ? "Henti jejak" : "Jejak",
		() => game.setQuestPin(isPinned ? 0 : id),
		Boolean(state) || isPinned,
		{ at: BELOW.right },
	);
	return [
		words("questTitle", questTitle(quest), { most: 2 }),
		words("questState", `ID ${id} · ${state ? "Aktif" : "Tidak aktif"}\n${questRemaining(quest)}`),
		tabs("questDetail", DETAILS, view.detail, (detail) => (desk.view = { ...desk.view, detail, detailPage: 0 })),
		prose("questText", questPage(quest, view.detail), {
			perPage: 11,
			steps: STEPS,
			page: view.detailPage,
			turned: (page) => (desk.view.detailPage = page),
		}),
		...(shape === "desk" ? [turn, pin] : [beside(turn, pin)]),
	];
}
