// The own store: from the permit to the last thing bought.

import { isPermit } from "../../data/buying-stores";
import { itemName } from "../../data/item-words";
import type { Gameplay } from "../../game/gameplay";
import type { ServerItem } from "../../net/features/bag";
import { eligible, type StoreRow, storeSignature } from "../../net/features/buying-stores/buying-stores";
import type { BuyingStore } from "../../net/features/buying-stores/state";
import { HV_TCP_DATA } from "../../net/tables";
import { utf8 } from "../../net/wire";
import { beside, button, list, type Parts, prose, words } from "../../panels/parts";
import { CHANGED, type Desk, type Draft, NOTHING, sum, wish } from "./desk";

const TITLE_BYTES = 79;
const {
	buyingStoreMaxAmount: MOST,
	buyingStoreMaxPrice: DEAREST,
	buyingStoreSkill: SKILL,
	mailMaxZeny: MOST_ZENY,
} = HV_TCP_DATA.limits;

export function ownStore(game: Gameplay, desk: Desk) {
	function start() {
		const { own, slots } = game.buyingStore;
		if (own || slots || desk.busy) return;
		if (game.serverSkillLevels.get(SKILL)?.level) return void desk.requests.send({ type: "buyingStart" });
		const permit = game.serverInventoryItems.find(({ itemId, amount }) => isPermit(itemId) && amount > 0);
		if (!permit) return game.warn("Perlu lesen Shabby Purchase Street Stall atau skill Open Buying Store.");
		desk.requests.send({ type: "buyingStart", index: permit.index, itemSignature: storeSignature(permit) });
	}

	function askTitle(draft: Draft): void {
		const name = (title: string): void => {
			if (title && !title.includes("\0") && utf8(title).length <= TITLE_BYTES) draft.title = title;
			else game.warn("Tajuk tidak sah.");
		};
		desk.window.ask("Tajuk Buying Store (maks.79 bait UTF-8):", name, { given: draft.title, empty: true });
	}

	function askBudget(draft: Draft): void {
		const most = Math.min(MOST_ZENY, game.buyingStore.wallet ?? 0);
		desk.window.askAmount("Bajet maksimum kedai (Zeny):", most, (budget) => (draft.budget = budget));
	}

	function want(draft: Draft, row: ServerItem): void {
		const { index, itemId, amount: held } = row;
		const itemSignature = storeSignature(row);
		const counts = (): boolean => game.buyingLocalDraft === draft && Boolean(desk.isSame(index, itemSignature));
		if (MOST - held < 1) return;
		desk.window.askAmount("Jumlah yang mahu dibeli:", MOST - held, (amount) => {
			if (!counts()) return game.warn(CHANGED);
			desk.window.askAmount("Harga beli seunit (Zeny):", DEAREST, (price) => {
				const isFull = draft.items.length >= game.buyingStore.slots;
				if (!counts() || isFull || draft.items.some((one) => one.itemId === itemId)) return;
				draft.items.push({ index, itemId, itemSignature, amount, price });
				desk.show({ mode: "draft" });
			});
		});
	}

	function draftParts(draft: Draft): Parts {
		const { slots } = game.buyingStore;
		const { title, budget, items } = draft;
		const remove = (row: StoreRow) => (): void => void (draft.items = draft.items.filter((one) => one !== row));
		return [
			beside(
				desk.can("buyingTitle", title || "Masukkan tajuk kedai", () => askTitle(draft)),
				desk.can("buyingBudget", `Bajet: ${budget} Zeny`, () => askBudget(draft)),
			),
			list(
				"buyingWanted",
				items.map((row) => desk.thing(row.itemId, `${row.amount} × ${row.price} · Tekan untuk buang`, remove(row))),
				NOTHING,
			),
			beside(
				desk.can(
					"buyingAdd",
					`Tambah item ${items.length} / ${slots}`,
					() => desk.show({ mode: "pick" }),
					items.length < slots,
				),
				desk.can(
					"buyingReview",
					"Semak dan buka",
					() => desk.show({ mode: "review" }),
					Boolean(title) && budget > 0 && items.length > 0,
				),
			),
		];
	}

	function pickParts(draft: Draft): Parts {
		const known = new Set(draft.items.map(({ itemId }) => itemId));
		const samples = game.serverInventoryItems.filter((row) => eligible(row) && !known.has(row.itemId));
		return [
			words("buyingHint", "Pilih item contoh daripada bag; satu unit mesti kekal dimiliki."),
			list(
				"buyingSample",
				samples.map((row) => ({ ...desk.thing(row.itemId, "Dalam bag", () => want(draft, row)), key: row.index })),
				NOTHING,
			),
			button("buyingBack", "Kembali kepada draf", () => desk.show({ mode: "draft" })),
		];
	}

	function reviewParts(draft: Draft): Parts {
		const { draftId, title, budget, items } = draft;
		const text = [title, `Bajet maksimum: ${budget} Zeny`, ...items.map(sum)].join("\n");
		const open = (): void =>
			void desk.requests.send({ type: "buyingOpen", draftId, title, budget, items: items.map((row) => ({ ...row })) });
		return [
			prose("buyingText", text, { plain: false }),
			beside(
				desk.can("buyingBack", "Kembali", () => desk.show({ mode: "draft" })),
				desk.can("buyingOpen", "Sahkan buka kedai beli", open),
			),
		];
	}

	function ownParts({ title, budget, items }: BuyingStore): Parts {
		const left = (itemId: number, amount: number) => (): void =>
			game.tell(`${itemName({ itemId })} · Baki permintaan ${amount}`);
		return [
			words("buyingStoreTitle", `${title} · Baki bajet: ${budget} Zeny`, { most: 2 }),
			list(
				"buyingOwn",
				items.map((row) => desk.thing(row.itemId, wish(row), left(row.itemId, row.amount))),
				NOTHING,
			),
			desk.can("buyingStop", "Tutup kedai beli", () => desk.show({ mode: "stop" })),
		];
	}

	function stopParts({ token: ownToken }: BuyingStore): Parts {
		return [
			words("buyingHint", "Tutup Buying Store sekarang?"),
			beside(
				button("buyingKeep", "Kekalkan kedai", () => desk.show({ mode: "own" })),
				desk.can("buyingClose", "Ya, tutup kedai", () => void desk.requests.send({ type: "buyingClose", ownToken })),
			),
		];
	}

	return { start, draftParts, pickParts, reviewParts, ownParts, stopParts };
}
