// What pets and homunculi need, and how they take to their owners. Both pass by the clock on the wall, also while nobody
// plays.

import { WEARERS } from "../../content/items/companions";
import { companionItems } from "../../src/data/items";
import type { Chance } from "./battle";
import { type Breed, breedNamed } from "./creatures";
import { type Goods, goodsNamed, goodsNumbered } from "./items";

export interface Needs {
	/** From 0, starving, to 100. */
	hunger: number;
	/** From 1 to 1000. */
	intimacy: number;
	/** When both were last reckoned, in ms by the clock on the wall. */
	since: number;
}

const FULL = 100;
const DEAREST = 1000;
const MINUTE = 60_000;
/** Minutes until it has gone hungry by one. */
const DIGESTS = 2;
const STARVING = 10;
/** So many steps without anything to eat cost it one bit of what it feels for its owner. */
const FORGIVES = 30;
const PECKISH = 75;

const within = (value: number, most: number, least = 0): number => Math.min(most, Math.max(least, value));
/** Nobody goes for good while the owner is away, so a little is always left. */
export const liked = (intimacy: number): number => within(intimacy, DEAREST, 1);

export const newNeeds = (now: number, intimacy = 250): Needs => ({ hunger: 60, intimacy, since: now });

/** True when it has become hungrier. A clock that was set back only begins anew. */
export function pass(needs: Needs, now: number): boolean {
	const steps = Math.floor((now - needs.since) / (DIGESTS * MINUTE));
	if (steps < 0) needs.since = now;
	if (steps <= 0) return false;
	const starved = Math.max(0, steps - Math.max(0, needs.hunger - STARVING));
	needs.since += steps * DIGESTS * MINUTE;
	needs.hunger = within(needs.hunger - steps, FULL);
	needs.intimacy = liked(needs.intimacy - starved / FORGIVES);
	return true;
}

/** Who is hungry is grateful; who is full is not. */
export function feed(needs: Needs): void {
	needs.intimacy = liked(needs.intimacy + (needs.hunger > 90 ? -5 : needs.hunger > PECKISH ? 5 : 20));
	needs.hunger = within(needs.hunger + 25, FULL);
}

const FAVOURITES: Readonly<Record<string, string>> = {
	Lunatic: "Carrot",
	Pipkin: "Chestnut",
	Honeybuzz: "Wild Honey",
	"Ember Fox": "Boiled Egg",
	"Bramble Boar": "White Radish",
	"Grey Wolf": "Roast Meat",
	"Tide Crab": "River Trout",
	"Marsh Wisp": "Frost Berry",
};
export const foodOf = ({ name }: Breed): Goods => goodsNamed(FAVOURITES[name] ?? "Red Apple");

const petThings = Object.keys(companionItems).map((id) => goodsNumbered.get(Number(id))!);
const EGG = " Egg";
const eggs = new Map(
	petThings.flatMap((goods): [number, Breed][] => {
		const breed = goods.name.endsWith(EGG) && breedNamed.get(goods.name.slice(0, -EGG.length));
		return breed ? [[goods.id, breed]] : [];
	}),
);
const eggsByBreed = new Map([...eggs].map(([id, breed]) => [breed, id]));

/** The creature that sleeps in an egg. */
export const breedIn = (egg: number | undefined): Breed | undefined => eggs.get(egg ?? 0);
/** The egg of a creature; nobody has ever seen those of the others. */
export const eggOf = (breed: Breed): number | undefined => eggsByBreed.get(breed);

/** Who an accessory is made for; on everybody else it can't be drawn. */
export const wearerOf = (accessory: number): Breed | undefined => breedNamed.get(WEARERS.get(accessory) ?? "");

/** Whether it comes along: the small and the tired do so sooner. */
export const isTamed = ({ level, hp: whole, chief }: Breed, hp: number, chance: Chance): boolean =>
	chance() < (chief ? 0.02 : within(0.6 - level / 60 + 0.35 * (1 - hp / whole), 0.9, 0.05));
