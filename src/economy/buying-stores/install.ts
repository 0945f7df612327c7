// Stores that buy, the player's own and those of others: how one comes to them, their signs, and what closing the window
// means while a store is being prepared.

import type { Rectangle } from "../../engine/gui";
import { isOpen } from "../../game/features";
import type { Gameplay } from "../../game/gameplay";
import { OneCommand } from "../../game/pending";
import { type BuyingStores, keepsStore, noStores } from "../../net/features/buying-stores/state";
import { FELL, PLAYER } from "../../net/unit-kinds";
import { PANEL_LOOKS } from "../../panels/panel-button";
import { socialWindow } from "../../panels/window";
import { extend } from "../../shell/extend";
import { LARGEST } from "../desk";
import { type Desk, type Draft, look, show, type View } from "./desk";
import { takeNews } from "./news";
import { NAMELESS } from "./their-stores";
import { storeParts } from "./window";

declare module "../../game/gameplay" {
	interface Gameplay {
		buyingStoreWindow: Rectangle | null;
		/** As the server has told them last. */
		buyingStore: BuyingStores;
		/**
		 * Known to this client alone until the store is opened; null when nothing is being
		 * prepared.
		 */
		buyingLocalDraft: Draft | null;
		showBuyingStoreWindow(view?: View): void;
		openPlayerBuyingStore(keeper: number): void;
	}
}

const ACTION = "buying_store";
const LAYER = 498;
const SIGN = { fill: "#49402fee", border: "#e0c36a" };
const ANSWER_MS = 11_000;
const { on, off } = PANEL_LOOKS;
const LOOKS = {
	...PANEL_LOOKS,
	on: { ...on, fill: "#535b60dd" },
	off: { ...off, fill: "#3b3b3bdd", inks: on.inks },
};
const BUSY = "Tutup transaksi atau dialog sedia ada dahulu.";

/**
 * Sets up state, window, actions and listeners for one game. The state comes first because the
 * window's parts and the getters below read it.
 */
export function installBuyingStore(game: Gameplay): void {
	game.buyingStore = noStores();
	game.buyingLocalDraft = null;

	const requests = new OneCommand(game, {
		stamp: "buyingRequestId",
		patience: ANSWER_MS,
		// Silence isn't taken for a refusal. The request may have arrived, so it is marked as
		// uncertain and the player is told to check before trying again.
		unanswered: () => void requests.send({ type: "buyingTimeout" }),
		harmless: ["buyingTimeout"],
		over: () => window.redraw(),
	});

	const desk: Desk = {
		game,
		// A getter, because `window` is a constant declared further down: reading it while this
		// object is built would throw.
		get window() {
			return window;
		},
		requests,
		// Busy for two reasons: a command of this window is under way, or the server's state has a
		// pending request. One that has become uncertain doesn't count, or the buttons would stay
		// locked after a lost answer.
		get buyingBusy() {
			const { pending } = game.buyingStore;
			return requests.current !== null || Boolean(pending && !pending.uncertain);
		},
		view: { mode: "home" },
		lastTarget: 0,
		afterDiscard: undefined,
	};

	/** False when the player is asked first whether the preparation shall be given up. */
	function mayClose(then?: () => void): boolean {
		const { slots, pending } = game.buyingStore;
		// All three are needed: a draft, slots granted by the server, and no request under way.
		// While one is pending the window may close without a question.
		const isPreparing = game.buyingLocalDraft && slots && !pending;
		if (!isPreparing) return true;
		// Without `then` this only answers and leaves the view alone. With it, the wish is kept in
		// `afterDiscard` and the question is shown.
		if (then) {
			desk.afterDiscard = then;
			show(desk, { mode: "discard" });
		}
		return false;
	}

	/** Closes the window and then goes on, after a yes where a store is being prepared. */
	function requestBuyingClose(then = () => {}): void {
		if (!mayClose(then)) return;
		window.close();
		then();
	}

	const window = socialWindow(
		game,
		"buyingStoreWindow",
		() => ({
			title: "BUYING STORE",
			parts: storeParts(desk),
			out: { act: () => requestBuyingClose() },
		}),
		{ ...LARGEST, layer: LAYER, looks: LOOKS, asksOnce: true, mayClose },
	);

	// Opens the window or brings it to another view. Without a view given, an own store goes
	// before a draft, and a draft before the home view.
	game.showBuyingStoreWindow = (next) => {
		if (!game.socialReady()) return;
		const { tradeState, vendingDraft, vendingOwn, serverSkillMenu } = game;
		const isTalking = (["serverDialog", "serverCommerce"] as const).some((other) => isOpen(game, other));
		// The store shares the screen with no other deal or dialog; any of them under way ends in
		// a warning, and nothing is opened.
		if (tradeState || vendingDraft || vendingOwn || serverSkillMenu || isTalking) return game.warn(BUSY);
		game.cancelAutoAttack();
		game.cancelServerWalkRoute();
		const { own } = game.buyingStore;
		desk.view = next ?? { mode: own ? "own" : game.buyingLocalDraft ? "draft" : "home" };
		window.open();
		window.redraw();
	};

	game.openPlayerBuyingStore = (target) => {
		game.showBuyingStoreWindow({ mode: "shop", target });
		// The call above may have refused, and then no list is asked for.
		if (window.isOpen) look(desk, target);
	};

	function renderBuyingBoard(keeper: number): void {
		const title = game.buyingStore.boards[keeper];
		const tapped = (): void => game.openPlayerBuyingStore(keeper);
		const board = { text: `BELI: ${title || NAMELESS}`, ...SIGN, tapped };
		// Only a missing title means that the store is gone. An empty one is still a store, and
		// its sign says `NAMELESS`.
		if (title === undefined) game.takeSign(keeper, "buyingStore");
		else game.hangSign(keeper, "buyingStore", { board, at: "head", up: 90 });
	}

	// Back to the beginning, on entering, leaving, a change of map or a lost connection. The signs
	// go first, since the boards that name their keepers are replaced on the next line.
	function forget(): void {
		for (const keeper of Object.keys(game.buyingStore.boards)) game.takeSign(Number(keeper), "buyingStore");
		game.buyingStore = noStores();
		game.buyingLocalDraft = null;
		Object.assign(desk, { view: { mode: "home" }, afterDiscard: undefined });
	}

	// With the window open, any action but its own closes it first. If a store is being prepared,
	// the action waits for the player's yes.
	extend(game, "executeAction", (next) => (id) => {
		if (window.isOpen && id !== ACTION) requestBuyingClose(() => next(id));
		else next(id);
	});

	game.addFeature({
		actions: [
			{
				id: ACTION,
				name: "Buying Store",
				icon: "act_loot.png",
				category: "Interaction",
				desc: "Buka kedai beli dengan lesen/skill, atau jual item kepada kedai beli pemain.",
				does: () => game.showBuyingStoreWindow(),
			},
		],
		commands: Object.fromEntries(
			["/buyingstore", "/buying_store"].map((word) => [
				word,
				(rest: string) => (rest ? "Gunakan /buyingstore tanpa parameter." : game.showBuyingStoreWindow()),
			]),
		),
		enter: forget,
		leave: forget,
		/** Ways and blows are asked for again until the server answers. Here each time would bring the same refusal. */
		refused({ type }) {
			if (!["move", "attack"].includes(type) || !keepsStore(game.buyingStore)) return;
			game.cancelAutoAttack();
			game.cancelServerWalkRoute();
			game.cancelServerApproach();
		},
		hears: {
			buyingStore(event) {
				// The new state has to be in place before the rest, as both the signs and
				// `takeNews` read it from the game.
				game.buyingStore = event.state;
				if (event.reason === "board" || event.reason === "boardGone") renderBuyingBoard(event.id);
				takeNews(desk, event);
				window.redraw();
			},
			inventory: window.redraw,
			warp: forget,
			disconnect: forget,
			// Only the player's own fall ends everything; others vanishing, or the player for
			// another reason, changes nothing here.
			vanish: ({ id, reason }) => id === game.charAccountId && reason === FELL && forget(),
		},
		unitShown({ serverId }) {
			// A board can be known before its keeper is in sight, so the sign is hung again when
			// the unit appears. A unit without an id finds no board.
			if (serverId! in game.buyingStore.boards) renderBuyingBoard(serverId!);
		},
		unitTapped({ serverKind, serverId }) {
			// The result tells the caller whether the tap was used up. On a PvP map it never is,
			// so a keeper there is tapped like anyone else.
			const keeps = serverKind === PLAYER && serverId! in game.buyingStore.boards && !game.isServerPvpMap?.();
			if (keeps) game.openPlayerBuyingStore(serverId!);
			return keeps;
		},
	});
}
