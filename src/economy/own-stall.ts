// The own stall: what is laid out, for how much, and what it has brought.

import { itemName } from "../data/item-words";
import type { Gameplay } from "../game/gameplay";
import type { ServerEvents } from "../net/events";
import type { ServerItem } from "../net/features/bag";
import { isTrading } from "../net/features/dealings";
import type { Ware } from "../net/features/goods";
import type { Stall } from "../net/features/stalls";
import { utf8 } from "../net/wire";
import { beside, button, list, type Parts, words } from "../panels/parts";
import { extend } from "../shell/extend";
import type { Desk } from "./desk";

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

/**
 * Both fields start as null. When the server sends the own stall, hearOwn fills vendingOwn and
 * drops the draft.
 */
declare module "../game/gameplay" {
	interface Gameplay {
		vendingDraft: Draft | null;
		vendingOwn: Stall | null;
		/** Opens the own stall or its draft, or begins one with the skill. */
		startPlayerVending(): void;
	}
}

/** The skill, by the server's number. */
const VENDING = 41;
/**
 * The highest price for a single unit, used both as the limit of the prompt and in its text.
 */
const DEAREST = 1_000_000_000;
/**
 * Counted in UTF-8 bytes, not characters.
 */
const TITLE_BYTES = 79;

/**
 * Applied when the cart is listed and again when a ware is laid out, since the row may have
 * changed in between.
 */
const mayBeSold = ({ identified, damaged }: ServerItem): boolean => identified && !damaged;

/** What has gone, by its place in the cart. */
type Sales = Map<number, Ware>;

/** The server tells only what is left of each ware. Takes down what has gone since, and tells what it has brought. */
function addSales(sales: Sales, before: Stall, now: Stall): number {
	// Counts only this call, for the message about new income. The running total lies in sales.
	let earned = 0;
	for (const ware of before.items) {
		// A ware missing from the new list counts as 0 left, so all of it has gone.
		const left = now.items.find(({ index }) => index === ware.index)?.amount ?? 0;
		const gone = ware.amount - left;
		// An unchanged or grown amount is no sale and must not lower what was already taken down.
		if (gone <= 0) continue;
		// Adds to earlier sales of the same place. From 10 to 7 takes down 3, then from 7 to 0
		// makes it 10; at 50 Zeny each the two calls return 150 and 350.
		sales.set(ware.index, { ...ware, amount: (sales.get(ware.index)?.amount ?? 0) + gone });
		earned += gone * ware.price;
	}
	return earned;
}

export function installOwnStall(game: Gameplay, desk: Desk): void {
	const { window } = desk;
	// Replaced by a new map for a new stall, so the functions below read the variable each time
	// instead of keeping the map.
	let sales: Sales = new Map();
	game.vendingDraft = null;
	game.vendingOwn = null;

	// Finds the row in the cart as it is now, or nothing if it has gone or may no longer be sold.
	function laidOut(index: number): ServerItem | undefined {
		const row = game.cartState?.items.find((item) => item.index === index);
		return row && mayBeSold(row) ? row : undefined;
	}

	// Two prompts lie between the tap and this call, so everything is checked again: the draft
	// must be the same object, and the place must still hold the same item in sufficient number.
	// Otherwise nothing happens.
	function layOut(draft: Draft, { index, itemId }: ServerItem, amount: number, price: number): void {
		const row = laidOut(index);
		if (game.vendingDraft !== draft || !row || row.itemId !== itemId || row.amount < amount) return;
		// A copy of the cart row, in which amount becomes what is to be sold instead of what the
		// cart holds.
		const ware = { ...row, amount, price };
		// A ware already laid out is replaced at its place, so its amount or price can be changed
		// even when all slots are taken. Only a new ware needs a free slot.
		const place = draft.items.findIndex((one) => one.index === index);
		if (place >= 0) draft.items[place] = ware;
		else if (draft.items.length < draft.slots) draft.items.push(ware);
		else game.warn("Slot vending penuh.");
	}

	function askPrice(draft: Draft, item: ServerItem): void {
		// Asks for the amount first, at most what the row held at the tap, and then for the price
		// of one unit, where 0 is allowed.
		desk.askAmount(
			() => `Jumlah jual ${itemName(item)}:`,
			item.amount,
			(amount) =>
				window.askAmount(`Harga seunit (0–${DEAREST} Zeny):`, DEAREST, (price) => layOut(draft, item, amount, price), {
					least: 0,
				}),
		);
	}

	function askTitle(draft: Draft): void {
		const name = (title: string): void => {
			// Refuses an empty title, a NUL character and more than 79 bytes. 79 ASCII letters
			// fit, but 40 letters of two bytes each make 80 and don't.
			if (title && !title.includes("\0") && utf8(title).length <= TITLE_BYTES) draft.title = title;
			else game.warn("Tajuk terlalu panjang atau kosong.");
		};
		window.ask(`Tajuk kedai (maksimum ${TITLE_BYTES} bait):`, name, { given: draft.title, empty: true });
	}

	function open(draft: Draft): void {
		const items = draft.items.map(({ index, amount, price }) => ({ index, amount, price }));
		// Once spent, the button uses the skill again, and the player opens the stall from the
		// draft that vendingPrepare then brings. If the opening couldn't be sent, spent stays
		// false and the next press simply tries again.
		if (draft.spent) useSkill();
		else draft.spent = game.economySend({ type: "vendingOpen", title: draft.title, items });
	}

	function draftParts(): Parts {
		const { vendingDraft: draft } = game;
		if (!draft) return [words("stallHint", "Gunakan skill Vending dahulu.")];
		const { busy } = desk;
		// Without a cart the list is empty, and wares that may not be sold aren't offered at all.
		const cart = (game.cartState?.items ?? []).filter(mayBeSold);
		const remove = (ware: Ware | ServerItem): void => {
			// Matched by the place in the cart, so one tap takes the ware out with its whole
			// amount.
			draft.items = draft.items.filter(({ index }) => index !== ware.index);
		};
		return [
			desk.titled(draft.title, ` | ${draft.items.length}/${draft.slots} slot`),
			beside(
				list(
					"stallCart",
					cart.map((item) => ({ ...desk.row(item, () => askPrice(draft, item)), enabled: !busy })),
					{ heading: "PILIH ITEM CART", nothing: "Tiada item" },
				),
				list(
					"stallWare",
					draft.items.map((ware) => ({ ...desk.row(ware, () => remove(ware)), enabled: !busy })),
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
		// An unknown skill counts as level 0, which leads to the warning just as a missing cart
		// does.
		const level = game.serverSkillLevels.get(VENDING)?.level ?? 0;
		if (level && game.cartState?.active)
			game.economySend({ type: "skill", skill: VENDING, level, target: game.charAccountId });
		else game.warn("Vending memerlukan skill Vending dan cart melalui Kafra.");
	}

	game.startPlayerVending = () => {
		// While an answer to the skill is awaited, another tap does nothing, so the skill isn't
		// sent twice.
		if (desk.waitsFor("skill")) return;
		// An open stall comes before a draft, and both before the skill, so the skill is used only
		// when there is nothing to return to.
		if (game.vendingOwn) game.showEconomyWindow("vendingOwn");
		else if (game.vendingDraft) game.showEconomyWindow("vendingDraft");
		else if (isTrading(game.tradeState)) game.warn("Tutup trade dahulu.");
		else useSkill();
	};

	// Worked out from sales at each drawing. Each place counts its whole amount at the price last
	// taken down for it.
	const income = (): number => [...sales.values()].reduce((sum, { amount, price }) => sum + amount * price, 0);

	function ownParts(): Parts {
		const { vendingOwn: own } = game;
		// Waits only when there is neither a stall nor a sale. After everything has gone, own is
		// null but the sales are still shown.
		if (!own && !sales.size) return [words("stallHint", "Menunggu senarai kedai daripada server...")];
		const left = own?.items.filter(({ amount }) => amount > 0) ?? [];
		const close = (): void => {
			// If the request can't be sent, the stall stays as it is, and the player can try
			// again.
			if (!game.economySend({ type: "vendingClose" })) return;
			// The sales are kept, so the income can still be looked at until another stall opens
			// or the player leaves.
			game.vendingOwn = null;
			window.close();
			game.tell("Arahan tutup kedai dihantar.");
		};
		return [
			desk.titled(own?.title ?? "Semua barang sudah terjual.", ` | Zeny: ${game.charZeny}`),
			beside(
				own &&
					list(
						"stallWare",
						left.map((ware) => desk.row(ware)),
						{ heading: "ITEM DIJUAL", nothing: "Tiada item" },
					),
				list(
					"stallSold",
					[...sales.values()].map((ware) => desk.row(ware)),
					{ heading: `TERJUAL | ${income()} Zeny`, nothing: "Belum ada" },
				),
			),
			own && button("stallClose", "TUTUP KEDAI", close),
		];
	}

	desk.add({
		vendingDraft: {
			title: "SEDIAKAN VENDING",
			parts: draftParts,
			out: {
				act() {
					// An unspent draft is dropped only if the cancelling could be sent; a spent
					// one goes without a message. While the desk is busy the draft is kept for the
					// answer that may come, though the window closes all the same.
					const { vendingDraft: draft } = game;
					if (draft && !desk.busy && (draft.spent || game.economySend({ type: "vendingCancel" })))
						game.vendingDraft = null;
					window.close();
				},
			},
			unanswered: {
				skill: "Jawapan Vending belum diterima. Semak menu sebelum cuba semula.",
				vendingOpen: "Kedai belum dibuka. Semak draf dan cuba semula.",
			},
		},
		vendingOwn: { title: "KEDAI SAYA", parts: ownParts },
	});

	// Runs on entering, on a warp and on a disconnect, so neither a stall nor its income is
	// carried over.
	function leave(): void {
		game.vendingDraft = null;
		game.vendingOwn = null;
		sales = new Map();
	}

	function hearOwn({ shop }: ServerEvents["vendingOwn"]): void {
		// The former stall must be read before it is replaced: it tells an update from a new
		// opening, and addSales compares against it.
		const before = game.vendingOwn;
		game.vendingOwn = shop;
		game.vendingDraft = null;
		desk.answered("vendingOpen");
		if (before) {
			const earned = addSales(sales, before, shop);
			// With the stall's window open the redraw shows the income, so the message is only for
			// a player looking elsewhere.
			if (earned && !desk.shows("vendingOwn")) game.tell(`Kedai: +${earned} Zeny`);
			if (desk.shows("vendingOwn")) window.redraw();
			return;
		}
		// First list of a new stall: the income starts at zero.
		sales = new Map();
		// Comes up only if the player was at the draft or the own stall, so it doesn't push
		// another window aside.
		if (game.economyMode === "vendingDraft" || game.economyMode === "vendingOwn") game.showEconomyWindow("vendingOwn");
	}

	/** The server lets nobody walk away from an open stall, and doesn't say so. */
	extend(game, "requestServerWalk", (next) => (x, z, forPickup) => {
		// Only explains why the character stands still. The request still goes on to next, and the
		// server decides.
		if (game.vendingOwn) game.warn("Kedai masih dibuka. Tutup dahulu melalui Action Vending.");
		next(x, z, forPickup);
	});

	game.addFeature({
		enter: leave,
		// Clears spent, so the next press sends the opening again instead of using the skill.
		refused({ type }) {
			if (type === "vendingOpen" && game.vendingDraft) game.vendingDraft.spent = false;
		},
		hears: {
			vendingPrepare({ slots }) {
				// Ends the waiting for the skill before the window is drawn, as busy controls
				// would come out disabled.
				desk.answered("skill");
				// What was laid out for an opening that came to nothing is still there.
				const { title = `Kedai ${game.charName}`, items = [] } = game.vendingDraft ?? {};
				// A new object, so prompts still open for the former draft fail the identity check
				// in layOut. With 5 wares and only 3 slots now, the first 3 are kept.
				game.vendingDraft = { slots, title, items: items.slice(0, slots), spent: false };
				game.showEconomyWindow("vendingDraft");
			},
			skillFail({ skill }) {
				// Failures of other skills are reported here too and must not end the waiting for
				// this one.
				if (skill !== VENDING) return;
				desk.answered("skill");
				window.redraw();
			},
			vendingOwn: hearOwn,
			vendingOpenResult({ result }) {
				// 0 means nothing was refused, and hearOwn does the rest once the stall arrives.
				// After a refusal the draft stays with spent set, so the next press uses the skill
				// first.
				if (!result) return;
				desk.answered("vendingOpen");
				window.redraw();
				game.warn("Server menolak vending. Semak cart, skill, slot dan had zeny.");
			},
			vendingCloseSent() {
				// Closing by hand has already set vendingOwn to null, so the message appears only
				// when the stall ended without that.
				if (game.vendingOwn) game.tell("Semua barang sudah terjual.");
				game.vendingOwn = null;
				window.redraw();
			},
			warp: leave,
			disconnect: leave,
		},
	});
}
