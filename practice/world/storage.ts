// The storage that the Kafra ladies keep for an account.

import type { Places } from "../rules/places";
import { bagOf, FIRST_INDEX, itemRow, listings, purseOf, tellTooMuch } from "./bag";
import { exchange, type Holder } from "./exchange";
import type { Feature } from "./features";
import type { World } from "./living-world";
import { note } from "./speech";
import type { Player } from "./units";

declare module "./units" {
	interface Player {
		/** The storage is open. */
		storage?: boolean;
	}
}

/**
 * The most places that one account's storage can fill; it is both told to the client and given to
 * exchange as the limit.
 */
const SHELVES = 300;
/** The first place of the storage has this number on the wire. */
const FIRST_SHELF = 1;

/**
 * A place can be empty, so the length of the array may be more than what is really stored.
 */
const used = (places: Places): number => places.filter(Boolean).length;

const tellShelves = (player: Player): void =>
	player.tell("storageCount", { count: used(player.account.storage), maximum: SHELVES });

/**
 * The flag is what store and fetch look at: until it is set, they drop requests without an answer.
 */
export function openStorage(player: Player): undefined {
	player.storage = true;
	const { gear, others } = listings(player.account.storage, FIRST_SHELF, player.character);
	player.tell("storageListNormalType", { list: others });
	player.tell("storageListEquipType", { list: gear });
	tellShelves(player);
}

function closeStorage(world: World, player: Player): void {
	player.storage = false;
	player.tell("storageClosed");
	world.setting.keep();
}

/**
 * Gives the storage the same shape as a bag, so that exchange can move things either way. The
 * purse stays the player's own, while the places belong to the account.
 */
function storageOf(player: Player): Holder {
	const { account, tell } = player;
	return {
		...purseOf(player),
		places: account.storage,
		most: SHELVES,
		// Places count from 0 and the wire from 1, so place 0 goes out as 1. The requests below
		// undo the same shift.
		lost: (at, amount) => tell("storageTaken", { index: at + FIRST_SHELF, amount }),
		got: (at, item) => tell("ZC_ADD_ITEM_TO_STORE", { index: at + FIRST_SHELF, amount: item.amount, ...itemRow(item) }),
	};
}

function store(world: World, player: Player, index: number, amount: number): void {
	if (!player.storage) return;
	// This number points into the bag, which starts at FIRST_INDEX; fetch gets numbers of the
	// storage, which start at FIRST_SHELF. Mixing them up would move the wrong thing.
	const things = [{ at: index - FIRST_INDEX, amount }];
	const trouble = exchange(world, { from: bagOf(player), to: storageOf(player), things });
	if (trouble?.why === "full") note(player, "Simpanan Kafra sudah penuh.");
	// The client waits for an answer, whatever it is.
	tellShelves(player);
}

function fetch(world: World, player: Player, index: number, amount: number): void {
	if (!player.storage) return;
	const things = [{ at: index - FIRST_SHELF, amount }];
	const trouble = exchange(world, { from: storageOf(player), to: bagOf(player), things });
	// Asking for what isn't there passes without a word; other trouble is told as too much to
	// carry.
	if (trouble && trouble.why !== "missing") tellTooMuch(player);
	tellShelves(player);
}

export const storage: Feature = {
	answers: {
		MoveToKafra: (world, player, { index, amount }) => store(world, player, index, amount),
		MoveFromKafra: (world, player, { index, amount }) => fetch(world, player, index, amount),
		CloseKafra: closeStorage,
	},
	// Whoever comes back has to open the storage anew before anything moves.
	leaves(_, player) {
		player.storage = false;
	},
};
