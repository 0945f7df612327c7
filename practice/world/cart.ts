// The cart that merchants pull: a second bag, which the Kafra ladies hire out.

import { weightOf } from "../rules/places";
import { bagOf, FIRST_INDEX, listings, pieceRow, purseOf, tellTooMuch } from "./bag";
import { exchange, type Holder } from "./exchange";
import type { Feature } from "./features";
import type { World } from "./living-world";
import { tellCondition } from "./states";
import type { Player } from "./units";

const PLACES = 100;
/**
 * In whole units, as weightOf counts; tellCounts sends it as 80000.
 */
const MAX_WEIGHT = 8000;
/** Why a skill is refused that takes a cart, by the client's number. */
export const NO_CART = 57;
/** Why something doesn't go into the cart. */
const [TOO_HEAVY, FULL] = [0, 1];

function tellCounts(player: Player): void {
	const { cart } = player.character;
	// Emptied places may stay in the list as gaps, so only real things are counted. Without a cart
	// the count is 0.
	const count = cart?.holds.filter(Boolean).length ?? 0;
	// Weights travel in tenths.
	const [weight, maxWeight] = [Math.round(weightOf(cart?.holds ?? []) * 10), MAX_WEIGHT * 10];
	player.tell("cartCount", { count, maximum: PLACES, weight, maxWeight });
}

function tellCart(player: Player): void {
	const { cart } = player.character;
	if (!cart) return;
	const { gear, others } = listings(cart.holds, FIRST_INDEX, player.character);
	player.tell("cartlistnormalType", { items: others });
	player.tell("cartlistequipType", { items: gear });
	tellCounts(player);
}

/** Its looks are from 1 to 5. */
export function pullCart(world: World, player: Player, type: number): void {
	const { character } = player;
	// Only the look changes for those who have a cart already: the same list of goods moves over
	// into the new one. A first cart starts empty.
	character.cart = { type, holds: character.cart?.holds ?? [] };
	tellCondition(world, player);
	tellCart(player);
	world.setting.keep();
}

/** False while there is still something in it, or on sale from it. */
export function giveCartBack(world: World, player: Player): boolean {
	const { character } = player;
	// Gaps don't count as goods, so a cart that was filled and emptied again can go back. An open
	// stall holds it back even when it is empty.
	if (character.cart?.holds.some(Boolean) || player.stall) return false;
	delete character.cart;
	player.tell("cartOff");
	tellCondition(world, player);
	world.setting.keep();
	return true;
}

/** Nobody has a cart without having hired one. */
export function cartOf(player: Player): Holder | undefined {
	// The holder works on the character's own list, not on a copy, so what an exchange changes
	// there is changed in the cart itself. Its two callbacks turn a place back into the client's
	// number and send the new counts after each change.
	const { cart } = player.character;
	return (
		cart && {
			places: cart.holds,
			most: PLACES,
			strength: MAX_WEIGHT,
			...purseOf(player),
			lost(at, amount) {
				player.tell("cartTaken", { index: at + FIRST_INDEX, amount });
				tellCounts(player);
			},
			got(at, item) {
				player.tell("ZC_ADD_ITEM_TO_CART", { index: at + FIRST_INDEX, amount: item.amount, ...pieceRow(item) });
				tellCounts(player);
			},
		}
	);
}

function load(world: World, player: Player, index: number, amount: number): void {
	const cart = cartOf(player);
	// With a stall open nothing moves in or out, so that goods on sale stay where they are.
	if (!cart || player.stall) return;
	const things = [{ at: index - FIRST_INDEX, amount }];
	// The exchange gives back nothing when it worked, otherwise what stood in the way. Only
	// "heavy" gets its own number; any other trouble is told as a full cart.
	const trouble = exchange(world, { from: bagOf(player), to: cart, things });
	if (trouble) player.tell("cartRefused", { result: trouble.why === "heavy" ? TOO_HEAVY : FULL });
}

function unload(world: World, player: Player, index: number, amount: number): void {
	const cart = cartOf(player);
	if (!cart || player.stall) return;
	const things = [{ at: index - FIRST_INDEX, amount }];
	// Here it is the bag that has to take the goods, so the refusal is the bag's and not
	// cartRefused.
	if (exchange(world, { from: cart, to: bagOf(player), things })) tellTooMuch(player);
}

export const carts: Feature = {
	answers: {
		GetItemFromCart: (world, player, { index, amount }) => unload(world, player, index, amount),
		PutItemToCart: (world, player, { index, amount }) => load(world, player, index, amount),
	},
	skills: { mc_cartrevolution: { whyNot: (_, { character }) => (character.cart ? undefined : NO_CART) } },
	// Those without a cart hear nothing, as tellCart stops at once.
	arrives: (_, player) => tellCart(player),
};
