// The own store: from the permit to the last thing bought.

import { isPermit } from "../../data/buying-stores";
import { itemName } from "../../data/item-words";
import type { ServerItem } from "../../net/features/bag";
import { eligible, type StoreRow, storeSignature } from "../../net/features/buying-stores/buying-stores";
import type { BuyingStore } from "../../net/features/buying-stores/state";
import { isTitle } from "../../net/features/goods";
import { HV_TCP_DATA } from "../../net/tables";
import { button, inRow, type Parts, prose, words } from "../../panels/parts";
import { titled } from "../desk";
import { BELOW, CHANGED, type Desk, type Draft, inTurn, shelf, show, stillThere, sum, thing, WIDE, wish } from "./desk";

const {
	buyingStoreMaxAmount: MOST,
	buyingStoreMaxPrice: DEAREST,
	buyingStoreSkill: SKILL,
	mailMaxZeny: MOST_ZENY,
} = HV_TCP_DATA.limits;

const ROW = { ...WIDE, height: 68 };

/** Prepares a store with the skill, or with a permit from the bag. */
export function startBuyingStore({ game, buyingBusy, requests }: Desk): void {
	const { own, slots } = game.buyingStore;
	// Slots mean that a preparation has already been granted, so a second start is dropped without
	// a word, as it is with a store standing or an answer still to come.
	if (own || slots || buyingBusy) return;
	const permit = game.serverInventoryItems.find(({ itemId, amount }) => isPermit(itemId) && amount > 0);
	// The skill goes before the permit. A skill listed at level 0 counts as not learnt, and then
	// the permit's place in the bag and its signature are sent along.
	if (game.serverSkillLevels.get(SKILL)?.level) requests.send({ type: "buyingStart" });
	else if (permit) requests.send({ type: "buyingStart", index: permit.index, itemSignature: storeSignature(permit) });
	else game.warn("Perlu lesen Shabby Purchase Street Stall atau skill Open Buying Store.");
}

/**
 * The view of a store being prepared. The changes made here stay in the draft; the server hears of
 * them only when `reviewParts` sends it.
 */
export function draftParts(desk: Desk, draft: Draft): Parts {
	const { slots } = desk.game.buyingStore;
	const { title, budget, items } = draft;
	// Takes out this very row, compared as an object, and puts a new array in place of the old.
	const remove = (row: StoreRow) => (): void => void (draft.items = draft.items.filter((one) => one !== row));
	// The review needs a title, a budget and at least one thing wanted.
	const isWhole = Boolean(title) && budget > 0 && items.length > 0;
	const pick = (): void => show(desk, { mode: "pick" });
	return [
		inTurn(desk, "buyingTitle", title || "Masukkan tajuk kedai", () => askTitle(desk, draft)),
		inTurn(desk, "buyingBudget", `Bajet: ${budget} Zeny`, () => askBudget(desk, draft)),
		...items.map((row, at) =>
			inTurn(desk, `buyingWanted${at}`, `${sum(row)} · Tekan untuk buang`, remove(row), true, ROW),
		),
		inRow(
			530,
			inTurn(desk, "buyingAdd", `Tambah item ${items.length} / ${slots}`, pick, items.length < slots),
			inTurn(desk, "buyingReview", "Semak dan buka", () => show(desk, { mode: "review" }), isWhole),
		),
	];
}

function askTitle({ game, window }: Desk, draft: Draft): void {
	// The answer is checked before it is taken, so a bad title leaves the old one standing.
	const name = (title: string): void => {
		if (isTitle(title)) draft.title = title;
		else game.warn("Tajuk tidak sah.");
	};
	window.ask("Tajuk Buying Store (maks.79 bait UTF-8):", name, { empty: true });
}

function askBudget({ game, window }: Desk, draft: Draft): void {
	// Never more than the player has: with 1000 Zeny the limit is 1000, or `MOST_ZENY` if that is
	// lower. An unknown wallet counts as 0.
	const most = Math.min(MOST_ZENY, game.buyingStore.wallet ?? 0);
	window.askAmount("Bajet maksimum kedai (Zeny):", most, (budget) => (draft.budget = budget));
}

export function pickParts(desk: Desk, draft: Draft): Parts {
	// Each kind of thing can be wanted only once, so whatever the draft already has is no longer
	// offered.
	const known = new Set(draft.items.map(({ itemId }) => itemId));
	const samples = desk.game.serverInventoryItems.filter((row) => eligible(row) && !known.has(row.itemId));
	// The rows get the place in the bag as their key instead of the item id, as two stacks of one
	// kind would otherwise share it.
	return [
		words("buyingHint", "Pilih item contoh daripada bag; satu unit mesti kekal dimiliki."),
		shelf(
			desk,
			"buyingSample",
			samples.map((row) => ({
				...thing(desk, row.itemId, "Dalam bag", () => want(desk, draft, row)),
				key: row.index,
			})),
		),
		button("buyingBack", "Kembali kepada draf", () => show(desk, { mode: "draft" }), true, BELOW),
	];
}

/**
 * Asks for amount, then price, and only then adds the row, so breaking off at either question
 * leaves the draft as it was.
 */
function want(desk: Desk, draft: Draft, row: ServerItem): void {
	const { game, window } = desk;
	const { index, itemId, amount: held } = row;
	const itemSignature = storeSignature(row);
	// Bag and draft can change while a question is open. Both answers therefore check that this is
	// still the current draft and that the sample is still in its place with the same signature.
	const counts = (): boolean => game.buyingLocalDraft === draft && stillThere(game, index, itemSignature) !== undefined;
	// What is held and what is wanted may not exceed `MOST` together; with no room left, nothing
	// is asked.
	if (MOST - held < 1) return;
	window.askAmount("Jumlah yang mahu dibeli:", MOST - held, (amount) => {
		if (!counts()) return game.warn(CHANGED);
		window.askAmount("Harga beli seunit (Zeny):", DEAREST, (price) => {
			// Counted again here, since the slots or the rows may have changed since the sample
			// was pressed. In that case the row is dropped without a warning.
			const isFull = draft.items.length >= game.buyingStore.slots;
			if (!counts() || isFull || draft.items.some((one) => one.itemId === itemId)) return;
			draft.items.push({ index, itemId, itemSignature, amount, price });
			show(desk, { mode: "draft" });
		});
	});
}

export function reviewParts(desk: Desk, draft: Draft): Parts {
	const { draftId, title, budget, items } = draft;
	const text = [title, `Bajet maksimum: ${budget} Zeny`, ...items.map(sum)].join("\n");
	// Sends copies of the rows, so that later changes to the draft can't reach into the command.
	// The view stays until the server answers: "own" leads to the store, "error" to a warning.
	const open = (): void =>
		void desk.requests.send({ type: "buyingOpen", draftId, title, budget, items: items.map((row) => ({ ...row })) });
	return [
		prose("buyingText", text, { plain: false }),
		inTurn(desk, "buyingOpen", "Sahkan buka kedai beli", open),
		inTurn(desk, "buyingBack", "Kembali", () => show(desk, { mode: "draft" })),
	];
}

export function ownParts(desk: Desk, { title, budget, items }: BuyingStore): Parts {
	// Pressing a row changes nothing; it only tells how many are still wanted.
	const left = (itemId: number, amount: number) => (): void =>
		desk.game.tell(`${itemName({ itemId })} · Baki permintaan ${amount}`);
	return [
		titled("buyingStoreTitle", title, ` · Baki bajet: ${budget} Zeny`),
		shelf(
			desk,
			"buyingOwn",
			items.map((row) => thing(desk, row.itemId, wish(row), left(row.itemId, row.amount))),
		),
		inTurn(desk, "buyingStop", "Tutup kedai beli", () => show(desk, { mode: "stop" }), true, BELOW),
	];
}

export function stopParts(desk: Desk, { token: ownToken }: BuyingStore): Parts {
	// The store's token goes along to say which store is meant. The window moves on when the
	// server reports it closed.
	const close = (): void => void desk.requests.send({ type: "buyingClose", ownToken });
	// Closing waits for its turn, but keeping the store is a plain button that works even while an
	// answer is due, as it sends nothing.
	return [
		words("buyingHint", "Tutup Buying Store sekarang?"),
		inTurn(desk, "buyingClose", "Ya, tutup kedai", close),
		button("buyingKeep", "Kekalkan kedai", () => show(desk, { mode: "own" }), true, WIDE),
	];
}
