// Stores that buy, the player's own and those of others: one window for all that can be done with them.

import { itemName } from "../../data/item-words";
import type { Rectangle } from "../../engine/gui";
import { isOpen } from "../../game/features";
import type { Gameplay } from "../../game/gameplay";
import { OneCommand } from "../../game/pending";
import type { ServerEvents } from "../../net/events";
import { eligible, storeSignature } from "../../net/features/buying-stores/buying-stores";
import { type BuyingStores, keepsStore, noStores } from "../../net/features/buying-stores/state";
import { isTrading } from "../../net/features/dealings";
import { FELL, PLAYER } from "../../net/unit-kinds";
import { beside, button, type Parts, words } from "../../panels/parts";
import { socialWindow } from "../../panels/window";
import { PALE_GREEN } from "../../shell/colors";
import type { Desk, Draft, View } from "./desk";
import { ownStore } from "./own-store";
import { NAMELESS, theirStores } from "./their-stores";

declare module "../../game/gameplay" {
	interface Gameplay {
		buyingStoreWindow: Rectangle | null;
		/** As the server has told them last. */
		buyingStore: BuyingStores;
		buyingLocalDraft: Draft | null;
		showBuyingStoreWindow(view?: View): void;
		openPlayerBuyingStore(keeper: number): void;
	}
}

const LAYER = 498;
const SIZE = { width: 1340, height: 1020 };
const SIGN = { fill: "#49402fee", border: "#e0c36a" };
const ANSWER_MS = 11_000;
const ALL_BOUGHT = 4;
const BUSY = "Tutup transaksi atau dialog sedia ada dahulu.";
const REFUSALS: Readonly<Record<number, string>> = {
	1: "Kedai gagal dibuka. Semak item, bajet dan slot.",
	2: "Permintaan melebihi had berat.",
	5: "Jualan gagal. Semak kedai semula.",
	6: "Jumlah melebihi permintaan kedai.",
	7: "Bajet pembeli tidak cukup.",
	8: "Kedai tidak tersedia.",
};

export function installBuyingStores(game: Gameplay): void {
	let view: View = { mode: "home" };
	/** Whose list was asked for last. */
	let lastTarget = 0;
	/** What the server wouldn't open, for the next try. */
	let refused: Draft | null = null;
	/** What the player wants to do once the preparation is given up. */
	let afterDiscard: (() => void) | undefined;

	game.buyingStore = noStores();
	game.buyingLocalDraft = null;

	const forget = (): void => {
		for (const keeper of Object.keys(game.buyingStore.boards)) game.takeSign(Number(keeper), "buyingStore");
		game.buyingStore = noStores();
		game.buyingLocalDraft = refused = null;
		afterDiscard = undefined;
		view = { mode: "home" };
	};

	const requests = new OneCommand(game, {
		stamp: "buyingRequestId",
		patience: ANSWER_MS,
		unanswered: () => void requests.send({ type: "buyingTimeout" }),
		harmless: ["buyingTimeout"],
		over: () => window.redraw(),
	});

	const isBusy = (): boolean =>
		requests.current !== null || Boolean(game.buyingStore.pending && !game.buyingStore.pending.uncertain);

	function show(next: View): void {
		view = next;
		window.redraw();
	}

	/** A preparation that would be lost by closing the window. */
	const isPreparing = (): boolean =>
		Boolean(game.buyingLocalDraft && game.buyingStore.slots && !game.buyingStore.pending);

	const look = (target: number): void => {
		lastTarget = target;
		requests.send({ type: "buyingList", target });
	};

	game.openPlayerBuyingStore = (target) => {
		game.showBuyingStoreWindow({ mode: "shop", target });
		if (window.isOpen) look(target);
	};

	// What one sees

	const desk: Desk = {
		get window() {
			return window;
		},
		requests,
		get busy() {
			return isBusy();
		},
		...{ show, look },
		isSame(index, signature) {
			const row = game.serverInventoryItems.find((item) => item.index === index);
			return eligible(row) && storeSignature(row) === signature ? row : undefined;
		},
		can: (name, text, act, enabled = true) => button(name, text, act, enabled && !isBusy()),
		thing: (itemId, note, act) => ({
			...{ key: itemId, name: itemName({ itemId }), note, act, enabled: !isBusy() },
			picture: game.getIconSource({ type: "item", itemId }),
		}),
	};
	const { can } = desk;
	const mine = ownStore(game, desk);
	const theirs = theirStores(game, desk);

	function uncertainParts({ kind, target = lastTarget }: NonNullable<BuyingStores["pending"]>): Parts {
		const { draftId } = game.buyingStore;
		const isFree = !requests.current;
		const close = (): void => void requests.send({ type: "buyingClose", ...(draftId === null ? {} : { draftId }) });
		return [
			words("buyingHint", "Jawapan belum diterima. Jangan hantar transaksi yang sama sekali lagi."),
			kind === "sell" || kind === "list"
				? button("buyingAgain", "Semak kedai semula", () => look(target), isFree)
				: button("buyingGiveUp", "Tutup persediaan / kedai", close, isFree),
		];
	}

	function discardParts(): Parts {
		const { draftId } = game.buyingStore;
		const discard = (): void => {
			const then = afterDiscard;
			if (draftId === null || !requests.send({ type: "buyingClose", draftId })) return;
			game.buyingLocalDraft = null;
			window.close();
			then?.();
		};
		return [
			words("buyingHint", "Batalkan persediaan kedai?\nLesen yang sudah digunakan tidak dipulangkan oleh server."),
			beside(
				button("buyingBack", "Kembali kepada draf", () => show({ mode: "draft" })),
				can("buyingDiscard", "Ya, batalkan persediaan", discard),
			),
		];
	}

	function partsNow(): Parts {
		const { buyingStore: stores, buyingLocalDraft: draft } = game;
		const { pending, own } = stores;
		if (pending?.uncertain) return uncertainParts(pending);
		if (view.mode === "stop" && own) return mine.stopParts(own);
		if (view.mode === "discard") return discardParts();
		if (view.mode === "sellReview") return theirs.saleParts(view);
		if (draft && view.mode === "review") return mine.reviewParts(draft);
		if (draft && view.mode === "draft") return mine.draftParts(draft);
		if (draft && view.mode === "pick") return mine.pickParts(draft);
		if (own) return mine.ownParts(own);
		if (view.mode === "shop" || pending?.kind === "sell")
			return theirs.shopParts(view.mode === "shop" ? view.target : lastTarget);
		return theirs.homeParts(mine.start);
	}

	function status({ wallet, pending }: BuyingStores): string {
		const now = pending?.uncertain
			? "Status belum diketahui; semak sebelum cuba lagi."
			: pending
				? "Menunggu jawapan server…"
				: "Harga dan stok ikut server.";
		return `Zeny: ${wallet ?? "…"} · ${now}`;
	}

	/** False when the player is asked first whether the preparation shall be given up. */
	function mayClose(then?: () => void): boolean {
		if (!isPreparing()) return true;
		if (then) {
			afterDiscard = then;
			show({ mode: "discard" });
		}
		return false;
	}

	const window = socialWindow(
		game,
		"buyingStoreWindow",
		() => ({
			title: "BUYING STORE",
			parts: [words("buyingStatus", status(game.buyingStore), { most: 1 }), ...partsNow()],
			out: { act: () => mayClose(() => {}) && window.close() },
		}),
		{ ...SIZE, layer: LAYER, mayClose },
	);

	game.showBuyingStoreWindow = (next) => {
		if (!game.socialReady()) return;
		const { tradeState, vendingDraft, vendingOwn, serverSkillMenu } = game;
		const isTalking = (["serverDialog", "serverCommerce"] as const).some((other) => isOpen(game, other));
		if (isTrading(tradeState) || vendingDraft || vendingOwn || serverSkillMenu || isTalking) return game.warn(BUSY);
		game.cancelAutoAttack();
		game.cancelServerWalkRoute();
		const { own } = game.buyingStore;
		view = next ?? { mode: own ? "own" : game.buyingLocalDraft ? "draft" : "home" };
		window.open();
		window.redraw();
	};

	// What one hears

	function hang(keeper: number) {
		const title = game.buyingStore.boards[keeper];
		if (title === undefined) return game.takeSign(keeper, "buyingStore");
		const board = { text: `BELI: ${title || NAMELESS}`, ...SIGN, tapped: () => game.openPlayerBuyingStore(keeper) };
		game.hangSign(keeper, "buyingStore", { board, at: "head", up: 90 });
	}

	function hear(event: ServerEvents["buyingStore"]): void {
		const { state, reason } = event;
		game.buyingStore = state;
		const answered = (): void => void requests.answered();
		switch (reason) {
			case "prepare": {
				answered();
				const wallet = Math.max(1, state.wallet ?? 0);
				const { title = `Beli ${game.charName}`, budget = wallet, items = [] } = refused ?? {};
				const still = items.filter(({ index, itemSignature }) => desk.isSame(index, itemSignature));
				game.buyingLocalDraft = {
					...{ draftId: state.draftId!, title, budget: Math.min(budget, wallet) },
					items: still.slice(0, state.slots),
				};
				refused = null;
				game.showBuyingStoreWindow({ mode: "draft" });
				break;
			}
			case "own":
				answered();
				game.buyingLocalDraft = null;
				view = { mode: "own" };
				break;
			case "shop":
				answered();
				view = { mode: "shop", target: state.shop!.ownerId };
				break;
			case "closed":
			case "completed":
				answered();
				game.buyingLocalDraft = null;
				view = { mode: "home" };
				if (reason === "completed")
					game.tell(event.result === ALL_BOUGHT ? "Semua item telah dibeli." : "Bajet kedai sudah habis.");
				break;
			case "sold":
				if (!state.pending) answered();
				view = { mode: "shop", target: lastTarget };
				game.spawnNotificationPopup(`Terjual ${event.amount} × ${event.price} Zeny.`, PALE_GREEN);
				break;
			case "error":
				answered();
				if (!state.slots) {
					refused = game.buyingLocalDraft ?? refused;
					game.buyingLocalDraft = null;
				}
				game.warn(REFUSALS[event.result] ?? "Buying Store ditolak server.");
				view = state.shop ? { mode: "shop", target: lastTarget } : { mode: "home" };
				break;
			case "board":
			case "boardGone":
				hang(event.id);
		}
		window.redraw();
	}

	game.addFeature({
		actions: [
			{
				...{ id: "buying_store", name: "Buying Store", icon: "act_loot.png", category: "Interaction" },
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
			buyingStore: (event) => event.ownerCharId === game.charId && hear(event),
			inventory: window.redraw,
			warp: forget,
			disconnect: forget,
			vanish: ({ id, reason }) => id === game.charAccountId && reason === FELL && forget(),
		},
		unitShown({ serverId }) {
			if (serverId! in game.buyingStore.boards) hang(serverId!);
		},
		unitTapped({ serverKind, serverId }) {
			const keeps = serverKind === PLAYER && serverId! in game.buyingStore.boards && !game.isServerPvpMap?.();
			if (keeps) game.openPlayerBuyingStore(serverId!);
			return keeps;
		},
	});
}
