// Stalls that sell: the own one, from the first ware to the last coin, and those of others.

import { itemName, itemSheet } from "../data/item-words";
import type { Gameplay } from "../game/gameplay";
import type { ServerEvents } from "../net/events";
import type { ServerItem } from "../net/features/bag";
import { isTrading } from "../net/features/dealings";
import type { Ware } from "../net/features/goods";
import type { Stall } from "../net/features/stalls";
import { PLAYER } from "../net/unit-kinds";
import { utf8 } from "../net/wire";
import { beside, button, list, type Parts, prose, words } from "../panels/parts";
import { YELLOW } from "../shell/colors";
import type { Counter } from "./counter";
import { addSales, type Sales } from "./sales";

/** A stall that is being prepared. */
interface Draft {
	/** How many wares it may have. */
	slots: number;
	title: string;
	/** As they lie in the cart, with what is to be sold of them. */
	items: (ServerItem & { price: number })[];
	/** It has been sent to the server, which allows one opening for each use of the skill. */
	spent: boolean;
}

declare module "../game/gameplay" {
	interface Gameplay {
		vendingDraft: Draft | null;
		vendingOwn: Stall | null;
		/** Opens the own stall or its draft, or begins one with the skill. */
		startPlayerVending(): void;
		/** Asks for the wares of whoever has this account. */
		openPlayerShop(owner: number): void;
	}
}

const VENDING = { id: "mc_vending", number: 41 };
const DEAREST = 1_000_000_000;
const TITLE_BYTES = 79;
const WHITE = "#ffffff";
const SIGN = { fill: "#364344ee", border: "#d5b65a" };
/** What hangs over a stall without a title that can be read. */
const NAMELESS = "Vending";

const ANSWERS: Readonly<Record<number, string>> = {
	0: "Belian selesai.",
	1: "Zeny tidak cukup.",
	2: "Bag terlalu berat.",
	4: "Stok tidak cukup.",
	5: "Tutup trade dahulu.",
	6: "Kedai berubah. Buka semula.",
	7: "Kedai sudah tutup.",
};
const CLOSED = 7;

const mayBeSold = ({ identified, damaged }: ServerItem): boolean => identified && !damaged;

export function installStalls(game: Gameplay, counter: Counter): void {
	const { window } = counter;
	const toast = (text: string, color = YELLOW): void => game.spawnNotificationPopup(text, color);
	/** Titles by keeper. */
	const signs = new Map<number, string>();
	/** Whose wares the player looks at, and what is about to be bought of them. */
	let shown: Stall | null = null;
	let purchase: { ware: Ware; amount: number } | null = null;
	let sales: Sales = new Map();
	game.vendingDraft = null;
	game.vendingOwn = null;

	function hang(keeper: number): void {
		const title = signs.get(keeper);
		if (title === undefined) return;
		const board = { text: title || NAMELESS, ...SIGN, tapped: () => game.openPlayerShop(keeper) };
		game.hangSign(keeper, "stall", { board, at: "head", up: 90 });
	}

	function takeDown(keeper: number): void {
		signs.delete(keeper);
		game.takeSign(keeper, "stall");
		if (counter.shows("vending")) window.redraw();
	}

	// The own stall

	function laidOut(index: number): ServerItem | undefined {
		const row = game.cartState?.items.find((item) => item.index === index);
		return row && mayBeSold(row) ? row : undefined;
	}

	function layOut(draft: Draft, { index, itemId }: ServerItem, amount: number, price: number): void {
		const row = laidOut(index);
		if (game.vendingDraft !== draft || !row || row.itemId !== itemId || row.amount < amount) return;
		const ware = { ...row, amount, price };
		const place = draft.items.findIndex((one) => one.index === index);
		if (place >= 0) draft.items[place] = ware;
		else if (draft.items.length < draft.slots) draft.items.push(ware);
		else toast("Slot vending penuh.");
	}

	function askPrice(draft: Draft, item: ServerItem): void {
		counter.askAmount(`Jumlah jual ${itemName(item)}:`, item.amount, (amount) =>
			window.askAmount(`Harga seunit (0–${DEAREST} Zeny):`, DEAREST, (price) => layOut(draft, item, amount, price), {
				least: 0,
			}),
		);
	}

	function askTitle(draft: Draft): void {
		const name = (title: string): void => {
			if (title && !title.includes("\0") && utf8(title).length <= TITLE_BYTES) draft.title = title;
			else toast("Tajuk terlalu panjang atau kosong.");
		};
		window.ask(`Tajuk kedai (maksimum ${TITLE_BYTES} bait):`, name, { given: draft.title, empty: true });
	}

	function open(draft: Draft): void {
		const items = draft.items.map(({ index, amount, price }) => ({ index, amount, price }));
		if (draft.spent) useSkill();
		else draft.spent = game.economySend({ type: "vendingOpen", title: draft.title, items });
	}

	function draftParts(): Parts {
		const { vendingDraft: draft } = game;
		if (!draft) return [words("stallHint", "Gunakan skill Vending dahulu.")];
		const { busy } = counter;
		const cart = (game.cartState?.items ?? []).filter(mayBeSold);
		const remove = (ware: Ware | ServerItem): void => {
			draft.items = draft.items.filter(({ index }) => index !== ware.index);
		};
		return [
			words("stallTitle", `${draft.title} | ${draft.items.length}/${draft.slots} slot`, { most: 1 }),
			beside(
				list(
					"stallCart",
					cart.map((item) => ({ ...counter.row(item, () => askPrice(draft, item)), enabled: !busy })),
					{ heading: "PILIH ITEM CART", nothing: "Tiada item" },
				),
				list(
					"stallWare",
					draft.items.map((ware) => ({ ...counter.row(ware, () => remove(ware)), enabled: !busy })),
					{ heading: "SENARAI JUAL — TAP UNTUK BUANG", nothing: "Tiada item" },
				),
			),
			beside(
				button("stallName", "Tajuk kedai", () => askTitle(draft), !busy),
				button("stallOpen", busy ? "Menunggu..." : "BUKA KEDAI", () => open(draft), !busy && draft.items.length > 0),
			),
		];
	}

	function useSkill(): void {
		const level = game.skillInfo(VENDING.id)?.level ?? 0;
		if (level && game.cartState?.active)
			game.economySend({ type: "skill", skill: VENDING.number, level, target: game.charAccountId });
		else toast("Vending memerlukan skill Vending dan cart melalui Kafra.");
	}

	game.startPlayerVending = () => {
		if (counter.waitsFor("skill")) return;
		if (game.vendingOwn) game.showEconomyWindow("vendingOwn");
		else if (game.vendingDraft) game.showEconomyWindow("vendingDraft");
		else if (isTrading(game.tradeState)) toast("Tutup trade dahulu.");
		else useSkill();
	};

	const income = (): number => [...sales.values()].reduce((sum, { amount, price }) => sum + amount * price, 0);

	function ownParts(): Parts {
		const { vendingOwn: own } = game;
		if (!own && !sales.size) return [words("stallHint", "Menunggu senarai kedai daripada server...")];
		const left = own?.items.filter(({ amount }) => amount > 0) ?? [];
		const close = (): void => {
			if (!game.economySend({ type: "vendingClose" })) return;
			game.vendingOwn = null;
			window.close();
			toast("Arahan tutup kedai dihantar.", WHITE);
		};
		return [
			words("stallTitle", own ? `${own.title} | Zeny: ${game.charZeny}` : "Semua barang sudah terjual.", { most: 1 }),
			beside(
				own &&
					list(
						"stallWare",
						left.map((ware) => counter.row(ware)),
						{ heading: "ITEM DIJUAL", nothing: "Tiada item" },
					),
				list(
					"stallSold",
					[...sales.values()].map((ware) => counter.row(ware)),
					{ heading: `TERJUAL | ${income()} Zeny`, nothing: "Belum ada" },
				),
			),
			own && button("stallClose", "TUTUP KEDAI", close),
		];
	}

	// Stalls of others

	game.openPlayerShop = (owner) => {
		if (isTrading(game.tradeState) || game.vendingDraft || game.vendingOwn)
			return toast("Tutup transaksi sedia ada dahulu.");
		if (!game.economySend({ type: "vendingList", target: owner })) return;
		shown = null;
		purchase = null;
		game.showEconomyWindow("vendingBuy");
	};

	/** What is still there as it was when the player chose it. */
	const stillThere = ({ ware, amount }: NonNullable<typeof purchase>): boolean =>
		Boolean(shown?.items.some((one) => one.index === ware.index && one.amount >= amount && one.price === ware.price));

	function choose(stall: Stall, ware: Ware): void {
		counter.askAmount(`Jumlah beli ${itemName(ware)}:`, ware.amount, (amount) => {
			if (shown !== stall) return;
			if (ware.price * amount > game.charZeny) toast("Zeny tidak cukup.");
			else purchase = { ware, amount };
		});
	}

	function buy({ ownerId, uid }: Stall, chosen: NonNullable<typeof purchase>): void {
		const { index } = chosen.ware;
		if (!stillThere(chosen)) return;
		if (!game.economySend({ type: "vendingBuy", target: ownerId, uid, index, amount: chosen.amount })) return;
		window.close();
		toast("Permintaan beli dihantar. Item/zeny dikemaskini oleh server.", WHITE);
	}

	function buyParts(): Parts {
		const stall = shown;
		if (!stall) return [words("stallHint", "Menunggu senarai kedai daripada server...")];
		if (purchase) {
			const { ware, amount } = purchase;
			const chosen = purchase;
			const price = `BELI ${amount} unit × ${ware.price} Zeny\nJUMLAH: ${amount * ware.price} Zeny`;
			return [
				prose("stallThing", itemSheet(ware), { perPage: 14 }),
				words("stallPrice", price),
				beside(
					button("stallNo", "Batal", () => (purchase = null)),
					button("stallYes", "SAHKAN BELI", () => buy(stall, chosen), !counter.busy),
				),
			];
		}
		const left = stall.items.filter(({ amount }) => amount > 0);
		return [
			words("stallTitle", `${stall.title} | Zeny: ${game.charZeny}`, { most: 1 }),
			list(
				"stallWare",
				left.map((ware) => ({ ...counter.row(ware, () => choose(stall, ware)), enabled: !counter.busy })),
				{ heading: "PILIH ITEM UNTUK BELI", nothing: "Tiada item" },
			),
		];
	}

	const nearby = (): Parts => [
		list(
			"stallNear",
			[...signs]
				.sort(([one], [other]) => one - other)
				.map(([keeper, title]) => ({ key: keeper, name: title || NAMELESS, act: () => game.openPlayerShop(keeper) })),
			{ heading: "KEDAI BERDEKATAN", nothing: "Tiada kedai berdekatan." },
		),
		button("stallOwn", game.vendingOwn ? "Kedai saya" : "Buka kedai saya", () => game.startPlayerVending()),
	];

	counter.add({
		vending: {
			title: "KEDAI PEMAIN",
			parts: nearby,
			unanswered: { skill: "Jawapan Vending belum diterima. Semak menu sebelum cuba semula." },
		},
		vendingDraft: {
			title: "SEDIAKAN VENDING",
			parts: draftParts,
			out: {
				act() {
					const { vendingDraft: draft } = game;
					if (draft && !counter.busy && (draft.spent || game.economySend({ type: "vendingCancel" })))
						game.vendingDraft = null;
					window.close();
				},
			},
			unanswered: { vendingOpen: "Kedai belum dibuka. Semak draf dan cuba semula." },
		},
		vendingBuy: { title: "BELI VENDING", parts: buyParts },
		vendingOwn: { title: "KEDAI SAYA", parts: ownParts },
	});

	function leave(): void {
		game.vendingDraft = null;
		game.vendingOwn = null;
		shown = null;
		purchase = null;
		signs.clear();
		sales = new Map();
	}

	function hearOwn({ shop }: ServerEvents["vendingOwn"]): void {
		const before = game.vendingOwn;
		game.vendingOwn = shop;
		game.vendingDraft = null;
		counter.answered("vendingOpen");
		if (before) {
			const earned = addSales(sales, before, shop);
			if (earned && !counter.shows("vendingOwn")) toast(`Kedai: +${earned} Zeny`, WHITE);
			if (counter.shows("vendingOwn")) window.redraw();
			return;
		}
		sales = new Map();
		if (game.economyMode === "vendingDraft" || game.economyMode === "vendingOwn") game.showEconomyWindow("vendingOwn");
	}

	game.addFeature({
		actions: [
			{
				...{ id: "vending", name: "Vending", icon: "act_loot.png", category: "Interaction" },
				desc: "Buka kedai daripada cart dengan skill Vending, atau beli daripada kedai pemain.",
				does: () => game.showEconomyWindow("vending"),
			},
		],
		commands: { "/vending": (rest) => !rest && game.showEconomyWindow("vending") },
		enter: leave,
		refused({ type }) {
			if (type === "vendingOpen" && game.vendingDraft) game.vendingDraft.spent = false;
		},
		unitShown: ({ serverId }) => hang(serverId),
		unitTapped(player) {
			if (player.serverKind !== PLAYER || game.isServerPvpMap?.()) return false;
			if (signs.has(player.serverId)) game.openPlayerShop(player.serverId);
			else {
				game.targetMonster = player;
				toast(`${player.name} — gunakan Action Trade untuk bertukar item.`, WHITE);
			}
			return true;
		},
		hears: {
			vendingPrepare({ slots }) {
				counter.answered("skill");
				// What was laid out for an opening that came to nothing is still there.
				const { title = `Kedai ${game.charName}`, items = [] } = game.vendingDraft ?? {};
				game.vendingDraft = { slots, title, items: items.slice(0, slots), spent: false };
				game.showEconomyWindow("vendingDraft");
			},
			skillFail({ skill }) {
				if (skill !== VENDING.number) return;
				counter.answered("skill");
				window.redraw();
			},
			vendingOwn: hearOwn,
			vendingOpenResult({ result }) {
				if (!result) return;
				counter.answered("vendingOpen");
				game.vendingDraft = null;
				if (counter.shows("vendingDraft")) window.close();
				toast("Server menolak vending. Semak cart, skill, slot dan had zeny.");
			},
			vendingCloseSent() {
				if (game.vendingOwn) toast("Semua barang sudah terjual.", WHITE);
				game.vendingOwn = null;
				window.redraw();
			},
			vendingBoard({ id, title }) {
				signs.set(id, title);
				hang(id);
				if (counter.shows("vending")) window.redraw();
			},
			vendingBoardGone({ id }) {
				takeDown(id);
				if (shown?.ownerId !== id) return;
				shown = null;
				purchase = null;
				if (!counter.shows("vendingBuy")) return;
				window.close();
				toast(ANSWERS[CLOSED]!);
			},
			vanish: ({ id }) => takeDown(id),
			vendingShop({ shop }) {
				shown = shop;
				purchase = null;
				counter.lookAway();
				if (counter.shows("vendingBuy")) window.redraw();
			},
			vendingResult({ result }) {
				counter.answered("vendingBuy");
				shown = null;
				purchase = null;
				if (counter.shows("vendingBuy")) window.close();
				toast(ANSWERS[result] ?? "Belian ditolak server.");
			},
			warp: leave,
			disconnect: leave,
		},
	});
}
