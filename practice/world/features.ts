// Everything that players can do in the world: one record each says what it answers, and what it does when somebody comes,
// is seen, falls and goes. A new feature is a file and its line in the list below.
//
// What it notes about a player while they play, it declares on `Player` in units.ts; what it keeps of a character, on
// `Character`, and what belongs to nobody alone, on `Shared`, both in people.ts:
//
//	declare module "../people" { interface Shared { parties: Party[] } }
//
// A feature is called by others through the world, so it imports neither this file nor living-world.ts but for types.

import type { ClientPacket } from "../packets";
import type { Character, Item, Shared } from "../people";
import type { Goods } from "../rules/items";
import { arena } from "./arena";
import { arrival } from "./arrival";
import { bags } from "./bag";
import { buyingStores } from "./buying-store";
import { cards } from "./cards";
import { carts } from "./cart";
import { choices } from "./choices";
import type { Deed } from "./deeds";
import { emotes } from "./emotes";
import { families } from "./family";
import { fields } from "./fields";
import { fighting } from "./fighting";
import { friends } from "./friends";
import { growth } from "./growth";
import { guilds } from "./guild/guild";
import { homunculi } from "./homunculi";
import { hunters } from "./hunters";
import type { World } from "./living-world";
import { letters } from "./mail";
import { monks } from "./monks";
import { parties } from "./party";
import { pets } from "./pets";
import { portraits } from "./portraits";
import { quests } from "./quests";
import { sages } from "./sages";
import { shops } from "./shops";
import { skills } from "./skills";
import { speech } from "./speech";
import { stalls } from "./stall";
import { storage } from "./storage";
import type { Meeting, Service } from "./talk";
import { townsfolk } from "./townsfolk";
import { trades } from "./trade";
import type { Creature, Player, Unit } from "./units";
import { walking } from "./walking";
import { weddings } from "./weddings";

/**
 * `false` means that it was meant for another feature. Who stands last in the list is asked first. `id` is the packet's
 * number, for those few that mean something else under each.
 */
export type Answer = (world: World, player: Player, values: ClientPacket["values"], id?: number) => unknown;

/** `at` is the place in the bag. */
export type Tool = (world: World, player: Player, at: number) => void;

export interface Experience {
	base: number;
	job: number;
}

export interface Feature {
	/** By the names of the client's packets. */
	answers?: Readonly<Record<string, Answer>>;
	/** What its skills do that no table in `rules/` can say, by their keys. */
	skills?: Readonly<Record<string, Deed>>;
	/** Things that do something of their own when they are used, by their names. They use themselves up, or don't. */
	tools?: Readonly<Record<string, Tool>>;
	/** What somebody in town does for the player, as lines of their menu. */
	serves?(meeting: Meeting): readonly Service[];
	/** What it keeps for everybody, made from what the file has of it: nothing at first, or what an older version left. */
	keeps?: { readonly [Name in keyof Shared]?: (kept: Shared[Name] | undefined) => Shared[Name] };

	/** A character enters the game, and leaves it. On the way from map to map neither happens. */
	begins?(world: World, player: Player): void;
	ends?(world: World, player: Player): void;
	/** A player stands on the map, and is to know what it has. */
	arrives?(world: World, player: Player): void;
	/** A player leaves the map, or the world. */
	leaves?(world: World, player: Player): void;
	/** A character is deleted. */
	forgets?(world: World, character: Character): void;

	/** Somebody comes into a player's sight, and is lost from it. */
	seen?(watcher: Player, unit: Unit): void;
	lost?(watcher: Player, unit: Unit): void;

	/** Once a beat for every player on a map. */
	beat?(world: World, player: Player, now: number): void;
	/** The player is busy with it, and neither walks nor fights. */
	holds?(player: Player): boolean;

	/** A thing has been used up. */
	used?(world: World, player: Player, goods: Goods): void;
	/** A player has struck a creature, which still stands. */
	strikes?(world: World, player: Player, creature: Creature): void;
	/** Somebody has fallen, by a player's hand or not. */
	falls?(world: World, unit: Creature | Player, by?: Player): void;
	/** A creature has brought experience. Who gets how much of it can be changed in the map. */
	gained?(world: World, shares: Map<Player, Experience>, creature: Creature): void;
	/** A player picks something up. Somebody else may get it instead. */
	found?(world: World, player: Player, item: Item): Player | undefined;
	/** Whether somebody may take at once what another player's creature has left. */
	mayTake?(world: World, player: Player, owner: Player): boolean;
}

/** Told of everything in this order: first of all a client learns who it is and where. */
export const features: readonly Feature[] = [
	arrival,
	bags,
	cards,
	growth,
	walking,
	fighting,
	skills,
	fields,
	choices,
	hunters,
	monks,
	sages,

	townsfolk,
	quests,
	portraits,
	shops,
	storage,

	carts,
	stalls,
	buyingStores,
	trades,
	letters,

	pets,
	homunculi,

	speech,
	emotes,
	arena,
	// What they share with each other comes before what they give to the guild.
	parties,
	guilds,
	friends,
	families,
	weddings,
];
