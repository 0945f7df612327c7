// The quest journal: what the player has taken on, as the map server tells it, and which quest is followed on the screen.

import type { Rectangle } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { OneCommand, type PendingCommand } from "../game/pending";
import type { Quest } from "../net/features/quests";
import { FELL } from "../net/unit-kinds";
import { socialWindow } from "../panels/window";
import { installTracker } from "./tracker";
import { type Desk, entryFor, firstView, questSheet } from "./window";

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

const NOT_READY = "Tunggu sambungan gameplay sedia.";
const BUSY = "Selesaikan panel atau pilihan semasa dahulu.";
const TICK_MS = 1000;

export function installQuestJournal(game: Gameplay): void {
	/** Whose pin has been read from the storage. */
	let pinOwner = 0;
	let nextTick = 0;

	const orders = new OneCommand<{ questId: number }>(game, {
		shown: "questPending",
		unanswered: "Status quest belum mendapat jawapan. Semak jurnal sebelum cuba lagi.",
		over: () => window.redraw(),
	});

	const desk: Desk = {
		game,
		view: firstView(),
		get asked() {
			return orders.current?.questId;
		},
		toggleQuestState({ id: questId, token: questToken, state }) {
			if (!game.socialReady() || entryFor(game, questId)?.token !== questToken) return;
			const stamps = { ownerCharId: game.charId, clientSession: game._characterSession };
			orders.send({ type: "questToggle", questId, questToken, active: !state, ...stamps }, { questId });
		},
	};
	const window = socialWindow(game, "questWindow", (room) => questSheet(desk, room), { closeFirst: BUSY });

	const pinKey = (): string => `hv_quest_pin_${game.charId}`;

	function readPin(): void {
		if (pinOwner === game.charId) return;
		pinOwner = game.charId;
		game.questPinnedId = Number(globalThis.HV_Storage?.getItem(pinKey())) || 0;
	}

	game.setQuestPin = (id) => {
		if (id && !entryFor(game, id)?.state) return;
		game.questPinnedId = id;
		pinOwner = game.charId;
		if (id) globalThis.HV_Storage?.setItem(pinKey(), id);
		else globalThis.HV_Storage?.removeItem(pinKey());
		renderQuestTracker();
	};

	const isBusy = (): boolean =>
		Boolean(
			game.skillCast || game._serverCastRequest || game.pendingSkillTarget || game.serverSkillMenu || game.companionAim,
		);

	game.showQuestWindow = (id) => {
		const refusal = !game.socialReady() ? NOT_READY : !window.isOpen && isBusy() ? BUSY : "";
		if (refusal) return game.warn(refusal);
		if (id) desk.view = { ...firstView(), id };
		window.open();
	};

	const renderQuestTracker = installTracker(game, {
		quest: () => {
			const quest = entryFor(game, game.questPinnedId);
			return quest?.state && game.serverOnline ? quest : undefined;
		},
		open: game.showQuestWindow,
	});

	function forget(): void {
		game.questJournal = null;
		game.questPinnedId = 0;
		pinOwner = 0;
		desk.view = firstView();
		renderQuestTracker();
	}
	game.questJournal = null;
	game.questPinnedId = 0;

	const open = (more: string): unknown => !more && game.showQuestWindow();
	game.addFeature({
		actions: [
			{
				id: "quests",
				name: "Quest Log",
				icon: "act_quest.png",
				category: "Interaction",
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
			renderQuestTracker();
			if (entryFor(game, desk.view.id)?.expireTime) window.redraw();
		},
		hears: {
			// A scroll is about to ask for its target.
			itemSkillOffer: window.close,
			vanish({ id, reason }) {
				if (id === game.charAccountId && reason === FELL) orders.forget();
			},
			questsState({ ready, entries, reason, questId }) {
				game.questJournal = { ready, entries };
				readPin();
				if (ready && game.questPinnedId && !entryFor(game, game.questPinnedId)) game.setQuestPin(0);
				const isAnswer = reason === "list" || (questId === orders.current?.questId && reason !== "progress");
				if (isAnswer) orders.answered();
				renderQuestTracker();
				window.redraw();
			},
		},
	});
}
