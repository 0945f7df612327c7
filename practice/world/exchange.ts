// Things and money that change hands. Whether everything is there and finds its place is looked at first; then all of it
// is done at once and kept in one piece, or nothing is.

import type { Item } from "../people";
import { MOST_ZENY } from "../rules/character";
import { type Places, piecesOf, put, roomFor, take, weightOf } from "../rules/places";
import type { World } from "./living-world";

/** A bag, a cart, a storage, a letter: whatever things lie in. `bagOf` and its like give them. */
export interface Holder {
	readonly places: Places;
	/** How many places there are, and how much they hold where weight matters. */
	readonly most: number;
	readonly strength?: number;
	/** Whoever owns it pays from here. */
	readonly purse: { zeny: number };
	/** How its owner hears that something has left a place or come to one, and that there is more or less money. */
	lost?(at: number, amount: number): void;
	got?(at: number, item: Item): void;
	paid?(): void;
}

export interface Move {
	/** What comes from nobody is made for it, and what goes to nobody is used up. */
	from?: Holder;
	to?: Holder;
	/** Where they lie at the giver's. */
	things?: readonly { at: number; amount: number }[];
	/** Things that are made for it. */
	made?: readonly Item[];
	zeny?: number;
}

/** The giver hasn't got it or can't pay; the receiver can't carry it, has no place for it or no room for more money. */
export interface Trouble {
	why: "missing" | "poor" | "heavy" | "full" | "rich";
	whose: Holder;
}

/** Everything is let go before anything is taken, so that full bags can swap. */
function carry(moves: readonly Move[], placesOf: (holder: Holder) => Places, tells: boolean): Trouble | undefined {
	const carried: [to: Holder | undefined, item: Item][] = [];
	for (const { from, to, things = [], made = [] } of moves) {
		for (const { at, amount } of from ? things : []) {
			const places = placesOf(from!);
			const item = places[at]?.worn ? undefined : take(places, at, amount);
			if (!item) return { why: "missing", whose: from! };
			carried.push([to, item]);
			if (tells) from!.lost?.(at, amount);
		}
		for (const item of made) carried.push([to, item]);
	}
	let trouble: Trouble | undefined;
	const full = new Set<Holder>();
	for (const [to, item] of carried) {
		if (!to) continue;
		const places = placesOf(to);
		// Whoever asks for a million swords is told at the hundredth.
		for (const piece of full.has(to) ? [item] : piecesOf(item, to.most + 1)) {
			const at = full.has(to) ? -1 : roomFor(places, piece, to.most);
			if (at >= 0) put(places, at, piece);
			else {
				// What has no place is weighed all the same.
				places.push({ ...piece });
				full.add(to);
				trouble ??= { why: "full", whose: to };
			}
			if (tells) to.got?.(at, piece);
		}
	}
	return trouble;
}

const asked = (zeny = 0): number => (Number.isInteger(zeny) && zeny >= 0 ? zeny : Number.POSITIVE_INFINITY);

/** What each purse gives and gets. */
function paymentsOf(moves: readonly Move[]) {
	const holders = moves.flatMap(({ from, to }) => [from, to]).filter((holder) => holder !== undefined);
	const whose = new Map(holders.map((holder) => [holder.purse, holder]));
	const sum = (side: "from" | "to", purse: object): number =>
		moves.reduce((total, { [side]: holder, zeny }) => total + (holder?.purse === purse ? asked(zeny) : 0), 0);
	return [...whose].map(([purse, holder]) => ({
		purse,
		whose: holder,
		gives: sum("from", purse),
		gets: sum("to", purse),
	}));
}

/** What lies in the way of it, if anything. */
export function troubleWith(...moves: readonly Move[]): Trouble | undefined {
	const payments = paymentsOf(moves);
	const poor = payments.find(({ purse, gives }) => gives > purse.zeny);
	if (poor) return { why: "poor", whose: poor.whose };
	const rich = payments.find(({ purse, gives, gets }) => gets > gives && purse.zeny - gives + gets > MOST_ZENY);
	if (rich) return { why: "rich", whose: rich.whose };
	const copies = new Map<Places, Places>();
	const copyOf = ({ places }: Holder): Places => {
		if (!copies.has(places)) copies.set(places, structuredClone(places));
		return copies.get(places)!;
	};
	const trouble = carry(moves, copyOf, false);
	if (trouble?.why === "missing") return trouble;
	for (const { to } of moves) {
		const weight = to ? weightOf(copyOf(to)) : 0;
		// Who carries too much already may still give more than they get.
		if (to?.strength !== undefined && weight > to.strength && weight > weightOf(to.places))
			return { why: "heavy", whose: to };
	}
	return trouble;
}

/** Does all of it, or nothing and says why. */
export function exchange(world: World, ...moves: readonly Move[]): Trouble | undefined {
	const trouble = troubleWith(...moves);
	if (trouble) return trouble;
	carry(moves, ({ places }) => places, true);
	for (const { purse, whose, gives, gets } of paymentsOf(moves)) {
		purse.zeny += gets - gives;
		if (gives || gets) whose.paid?.();
	}
	world.setting.keep();
	return undefined;
}
