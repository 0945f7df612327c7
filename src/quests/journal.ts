// The quest journal: what the player has taken on, as the map server tells it, and which quest is followed on the screen.

import type { Rectangle } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { OneCommand, type PendingCommand } from "../game/pending";
import type { Quest } from "../net/features/quests";
import { beside, button, list, prose, type Row, tabs, words } from "../panels/parts";
import { type Room, type Sheet, socialWindow } from "../panels/window";
import { type QuestPage, questPage, questRemaining, questSummary, questTitle } from "./texts";
import { installTracker } from "./tracker";

declare module "../game/gameplay" {
	interface Gameplay {
		/** As the server last told it; null until then. */
		questJournal: { ready: boolean; entries: readonly Quest[] } | null;
		/** The quest that is followed; 0 for none. */
		questPinnedId: number;
		questPending: PendingCommand | null;
		questWindow: Rectangle | null;
		/** Opens the journal where it was left, or at one quest. */
		showQuestWindow(quest?: number): void;
		/** Follows an active quest; 0 ends it. */
		setQuestPin(quest: number): void;
	}
}

type Tab = "active" | "inactive" | "all";

interface View {
	tab: Tab;
	page: number;
	/** The quest that is read; 0 for the list. */
	id: number;
	detail: QuestPage;
	detailPage: number;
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

const NOT_READY = "Tunggu sambungan gameplay sedia.";
const BUSY = "Selesaikan panel atau pilihan semasa dahulu.";
const TICK_MS = 1000;
/** As high as a quest with a full page of text. */
const HEIGHT = 930;
/** Where it is changed, however long the text above is. */
const BELOW = {
	left: { left: -230, top: 400, width: 420, height: 66 },
	right: { left: 230, top: 400, width: 420, height: 66 },
};

const firstView = (): View => ({ tab: "active", page: 0, id: 0, detail: "english", detailPage: 0 });

const isListed = ({ state }: Quest, tab: Tab): boolean => tab === "all" || (state === 1) === (tab === "active");

export function installQuestJournal(game: Gameplay): void {
	let view = firstView();
	/** Whose pin has been read from the storage. */
	let pinOwner = 0;
	let nextTick = 0;

	const entryFor = (id: number): Quest | undefined => game.questJournal?.entries.find((quest) => quest.id === id);

	const orders = new OneCommand<{ questId: number }>(game, {
		shown: "questPending",
		unanswered: "Status quest belum mendapat jawapan. Semak jurnal sebelum cuba lagi.",
		over: () => window.redraw(),
	});

	function toggle({ id: questId, token: questToken, state }: Quest): void {
		if (!game.socialReady() || entryFor(questId)?.token !== questToken) return;
		const { charId: ownerCharId } = game;
		orders.send({ type: "questToggle", ownerCharId, questId, questToken, active: !state }, { questId });
	}

	const pinKey = (): string => `hv_quest_pin_${game.charId}`;

	function readPin(): void {
		if (pinOwner === game.charId) return;
		pinOwner = game.charId;
		game.questPinnedId = Number(globalThis.HV_Storage?.getItem(pinKey())) || 0;
	}

	game.setQuestPin = (id) => {
		if (id && !entryFor(id)?.state) return;
		game.questPinnedId = id;
		pinOwner = game.charId;
		if (id) globalThis.HV_Storage?.setItem(pinKey(), id);
		else globalThis.HV_Storage?.removeItem(pinKey());
		tracker.show();
	};

	function shelf(entries: readonly Quest[]): Sheet["parts"] {
		const shown = entries.filter((quest) => isListed(quest, view.tab));
		const row = (quest: Quest): Row => ({
			key: quest.id,
			name: (quest.id === game.questPinnedId ? "[Jejak] " : "") + questTitle(quest),
			note: questSummary(quest),
			act: () => (view = { ...view, id: quest.id, detail: "english", detailPage: 0 }),
		});
		return [
			tabs("questTab", TABS, view.tab, (tab) => (view = { ...firstView(), tab })),
			list("quest", shown.map(row), {
				...{ heading: `${shown.length} quest`, steps: STEPS, page: view.page },
				turned: (page) => (view.page = page),
				nothing: "Tiada quest dalam senarai ini. Quest diterima melalui NPC.",
			}),
		];
	}

	function reading(quest: Quest, shape: Room["shape"]): Sheet["parts"] {
		const { id, state } = quest;
		const isPinned = id === game.questPinnedId;
		const asked = orders.current;
		const change = asked?.questId === id ? "Tunggu..." : state ? "Tidak aktif" : "Aktifkan";
		const turn = button("questToggle", change, () => toggle(quest), !asked && game.socialReady(), { at: BELOW.left });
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
			tabs("questDetail", DETAILS, view.detail, (detail) => (view = { ...view, detail, detailPage: 0 })),
			prose("questText", questPage(quest, view.detail), {
				...{ perPage: 11, steps: STEPS, page: view.detailPage },
				turned: (page) => (view.detailPage = page),
			}),
			...(shape === "desk" ? [turn, pin] : [beside(turn, pin)]),
		];
	}

	function sheet({ shape }: Room): Sheet {
		const title = "QUEST LOG";
		const { ready = false, entries = [] } = game.questJournal ?? {};
		if (!ready) return { title, parts: [words("questHint", "Memuatkan jurnal quest daripada server...")] };
		const quest = entryFor(view.id);
		if (!quest) {
			view = { ...view, id: 0, detailPage: 0 };
			return { title, parts: shelf(entries) };
		}
		const toList = (): void => {
			view = { ...view, id: 0, detailPage: 0 };
		};
		return { title, parts: reading(quest, shape), back: { text: "Senarai", act: toList } };
	}

	const window = socialWindow(game, "questWindow", sheet, { closeFirst: BUSY, height: HEIGHT });

	const isBusy = (): boolean =>
		Boolean(game.skillCast || game._serverCastRequest || game.pendingSkillTarget || game.serverSkillMenu);

	game.showQuestWindow = (id) => {
		const refusal = !game.socialReady() ? NOT_READY : !window.isOpen && isBusy() ? BUSY : "";
		if (refusal) return game.warn(refusal);
		if (id) view = { ...firstView(), id };
		window.open();
	};

	const tracker = installTracker(game, {
		quest: () => {
			const quest = entryFor(game.questPinnedId);
			return quest?.state && game.serverOnline ? quest : undefined;
		},
		open: game.showQuestWindow,
	});

	function forget(): void {
		game.questJournal = null;
		game.questPinnedId = 0;
		pinOwner = 0;
		view = firstView();
		tracker.show();
	}
	game.questJournal = null;
	game.questPinnedId = 0;

	const open = (more: string): unknown => !more && game.showQuestWindow();
	game.addFeature({
		actions: [
			{
				...{ id: "quests", name: "Quest Log", icon: "act_quest.png", category: "Interaction" },
				desc: "Buka jurnal quest, objektif dan progress daripada server.",
				does: () => game.showQuestWindow(),
			},
		],
		commands: { "/quest": open, "/quests": open, "/questlog": open },
		enter: forget,
		leave: forget,
		everyFrame(_, now) {
			if (now < nextTick) return;
			nextTick = now + TICK_MS;
			// Only what is left of the time changes without a word from the server.
			tracker.show();
			if (entryFor(view.id)?.expireTime) window.redraw();
		},
		hears: {
			questsState({ ownerCharId, ready, entries, reason, questId }) {
				if (ownerCharId !== game.charId) return;
				game.questJournal = { ready, entries };
				readPin();
				if (ready && game.questPinnedId && !entryFor(game.questPinnedId)) game.setQuestPin(0);
				const isAnswer = reason === "list" || (questId === orders.current?.questId && reason !== "progress");
				if (isAnswer) orders.answered();
				tracker.show();
				window.redraw();
			},
		},
	});
}
