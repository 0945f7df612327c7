// The long shelves: whole families of things, each a list of makers, creatures or fillings crossed with what is made of
// them. What has a story of its own is written out in the other files; these fill the numbers in between. Since numbers
// count up along a list, new things go to its end.

import { Weapon, weaponItems } from "../figures/tables/weapon-types";
import type { Blade, Garment, Place } from "./gear";
import type { Thing } from "./things";

const words = (text: string): string[] => text.split(", ");

/** From the first fields to the far ones, in the order in which a traveller can afford them. */
const MAKERS = words(
	"Farmer's, Millhouse, Copper, Weathered, Meadow, Izlude, Ferryman's, Bronze, Salted, Netmaker's, Payon, Ashwood, Ranger's, " +
		"Thornwood, Archer's, Alberta, Quartermaster's, Brass, Corsair's, Spice Trader's, Geffen, Clockwork, Steel, Bellringer's, " +
		"Scholar's, Mossback, Granite, Badger's, Ridge, Stonecutter's, Moorland, Raven, Mistbound, Heather, Hollow, Lantern, Gilded, " +
		"Amberlit, Sunstone, Warden's, Moonsilver, Rimebound, Stormcalled, Emberwrought, Tidesworn, Twilight, Starlit, Evenfall, " +
		"Duskforged, Nightless",
);

interface Craft {
	kind: string;
	forms: string[];
	/** Attack beside a sword's of the same level, and weight beside a sword's. */
	power: number;
	heavy: number;
}

const craft = (kind: string, forms: string, power = 1, heavy = 1): Craft => ({
	kind,
	forms: words(forms),
	power,
	heavy,
});

const CRAFTS: Record<number, Craft> = {
	[Weapon.dagger]: craft("dagger", "Knife, Dirk, Dagger, Stiletto, Poniard, Carver, Needle, Main Gauche", 0.85, 0.7),
	[Weapon.sword]: craft("sword", "Sword, Sabre, Blade, Rapier, Cutlass, Scimitar, Falchion, Backsword"),
	[Weapon.greatsword]: craft("twohand_sword", "Greatsword, Claymore, Broad Sword, Longblade, Zweihander", 1.3, 2),
	[Weapon.spear]: craft("spear", "Spear, Javelin, Pike, Trident, Partisan", 1.05, 1.4),
	[Weapon.lance]: craft("twohand_spear", "Lance, Glaive, Halberd, Billhook, Poleaxe", 1.45, 2.2),
	[Weapon.axe]: craft("axe", "Axe, Hatchet, Cleaver, Tomahawk", 1.1, 1.5),
	[Weapon.greataxe]: craft("twohand_axe", "Great Axe, Splitting Axe, Twin Axe, War Axe", 1.5, 2.5),
	[Weapon.mace]: craft("mace", "Mace, Club, Hammer, Flail, Morning Star, Cudgel", 0.95, 1.3),
	[Weapon.staff]: craft("staff", "Rod, Wand, Staff, Crook, Sceptre, Cane", 0.45, 0.7),
	[Weapon.greatstaff]: craft("twohand_staff", "Tall Staff, High Staff", 0.6, 1.1),
	[Weapon.bow]: craft("bow", "Bow, Longbow, Hunting Bow, Crossbow, Horn Bow, Short Bow", 0.8, 0.9),
	[Weapon.knuckle]: craft("knuckle", "Knuckles, Wraps, Claws, Gauntlets", 0.8, 0.7),
	[Weapon.instrument]: craft("instrument", "Fiddle, Mandolin, Harp, Flute, Lute", 0.9, 0.9),
	[Weapon.whip]: craft("whip", "Whip, Rope, Lash, Ribbon Whip", 0.85, 0.6),
	[Weapon.book]: craft("book", "Bible, Almanac, Atlas, Herbal, Bestiary", 0.9, 0.8),
	[Weapon.katar]: craft("katar", "Katar, Jur, Twin Claw, Punch Dagger", 1.2, 1.2),
	[Weapon.pistol]: craft("revolver", "Signal Pistol, Flare Pistol", 0.6, 0.7),
	[Weapon.rifle]: craft("rifle", "Fowling Rifle", 0.9, 1),
	[Weapon.shotgun]: craft("shotgun", "Blunderbuss", 1, 1.4),
	[Weapon.gatling]: craft("gatling", "Pepperbox", 0.7, 1.8),
	[Weapon.launcher]: craft("grenade", "Firework Mortar", 1.3, 2.4),
	[Weapon.shuriken]: craft("huuma", "Throwing Star", 1.2, 1.2),
};

const TOP_LEVEL = 90;
/** What a sword of this level does. */
const attackAt = (level: number): number => 20 + 3.2 * level - 0.018 * level ** 2;
const toTens = (value: number): number => Math.max(10, Math.round(value / 10) * 10);

interface Made {
	id: number;
	name: string;
	level: number;
	slots: number;
	/** How good it is, from 0 to 1. */
	worth: number;
}

/**
 * Names the numbers in pairs: the second of two has one place more for cards. The plainest first ones have `places`, the
 * best have none.
 */
function makeAll(ids: readonly number[], forms: readonly string[], used: Set<string>, places: number): Made[] {
	const pairs = Math.ceil(ids.length / 2);
	return Array.from({ length: pairs }, (_, pair) => {
		const worth = pair / Math.max(1, pairs - 1);
		const first = Math.round(worth * (MAKERS.length - 1));
		const names = MAKERS.flatMap((_, more) =>
			forms.map((_, other) => `${MAKERS[(first + more) % MAKERS.length]} ${forms[(pair + other) % forms.length]}`),
		);
		const name = names.find((free) => !used.has(free))!;
		used.add(name);
		const level = Math.round(1 + (TOP_LEVEL - 1) * worth ** 1.3);
		const slots = Math.max(0, places - Math.floor(worth * 3));
		return ids.slice(pair * 2, pair * 2 + 2).map((id, more) => ({ id, name, level, slots: slots + more, worth }));
	}).flat();
}

const span = (from: number, to: number): number[] => Array.from({ length: to - from + 1 }, (_, i) => from + i);

export type Listed<T> = readonly [id: number, row: T];

interface MadeWeapons {
	type: number;
	kind: string;
	weapons: Listed<Blade>[];
}

/** A weapon for every number that the weapon classes know and nobody wrote a story for. */
export function madeWeapons(isTaken: (id: number) => boolean, used: Set<string>): MadeWeapons[] {
	const racks = weaponItems.map(([from, to, type]) => {
		const { kind, forms, power, heavy } = CRAFTS[type];
		const free = span(from, to).filter((id) => !isTaken(id));
		const weapons = makeAll(free, forms, used, 2).map(({ id, name, level, slots, worth }): Listed<Blade> => {
			const attack = Math.round(attackAt(level) * power);
			const price = toTens(38 * level ** 2 + 60);
			return [id, [name, attack, slots, level, price, toTens((50 + 60 * worth) * heavy)]];
		});
		return { type, kind, weapons };
	});
	return racks.filter(({ weapons }) => weapons.length);
}

/** First and last number, place, forms, and the defence of the first and the best. */
const WARDROBE: readonly (readonly [number, number, Place, string, number, number])[] = [
	[2108, 2149, "shield", "Guard, Buckler, Shield, Targe, Round Shield", 2, 7],
	[2322, 2389, "armor", "Shirt, Tunic, Jacket, Vest, Coat, Mail, Robe, Plate", 2, 11],
	[2410, 2449, "shoes", "Sandals, Shoes, Boots, Greaves", 1, 6],
	[2509, 2548, "garment", "Hood, Muffler, Cape, Cloak, Mantle", 1, 5],
	[2611, 2770, "accessory", "Ring, Earring, Necklace, Glove, Brooch, Rosary, Belt", 0, 0],
];

export const madeClothes = (used: Set<string>): { place: Place; pieces: Listed<Garment>[] }[] =>
	WARDROBE.map(([from, to, place, forms, least, most]) => ({
		place,
		pieces: makeAll(span(from, to), words(forms), used, 0).map(({ id, name, level, slots, worth }) => [
			id,
			[
				name,
				Math.round(least + (most - least) * worth),
				slots,
				level,
				toTens((place === "accessory" ? 30_000 : 0) + 22 * level ** 2 + 40 * (1 + most)),
				place === "accessory" ? 10 : toTens(10 + 12 * (least + (most - least) * worth)),
			],
		]),
	}));

/** Occasions for which hats are sewn: the hat stays the same, the ribbon says where one has been. */
const OCCASIONS = words(
	"Festival, Harvest, Sunday, Wedding, Market Day, Midsummer, Sailor's, Academy, Champion's, Grandmother's",
);

export const madeHats = (from: number, hats: readonly string[]): Listed<Garment>[] =>
	OCCASIONS.flatMap((occasion, round) =>
		hats.map((hat, place) => {
			// Of two hats with one name, one takes a card.
			const slots = (round + Number(hats.indexOf(hat) < place)) % 2;
			return [
				from + round * hats.length + place,
				[`${occasion} ${hat}`, 1 + Math.floor(round / 3), slots, 5 + 6 * round, 1500 + 2500 * round, 20],
			];
		}),
	);

/** Shops pay half of it back. */
const even = (price: number): number => 2 * Math.round(price / 2);

/** Crosses two lists; the price rises along both. */
const crossed = (weight: number, from: number, step: number, firsts: string, seconds: string): Thing[] =>
	words(firsts).flatMap((first, row) =>
		words(seconds).map((second, column): Thing => [`${first} ${second}`, weight, even(from + step * (row + column))]),
	);

const FILLINGS = "Apple, Plum, Berry, Chestnut, Pumpkin, Honey, Barley, Cheese, Trout, Crab, Leek, Lentil, Hazelnut";
const BREWED = "Clover, Thyme, Moonpetal, Silverleaf, Rosehip, Ginger, Elderflower, Nettle";
const POWERS = "Ember, Rime, Storm, Stone, Tide, Dusk, Dawn";

export const MADE_USABLES: readonly Thing[] = [
	...crossed(5, 60, 30, FILLINGS, "Pie, Cake, Soup, Stew, Bun, Salad, Toast, Dumpling"),
	...crossed(5, 80, 45, BREWED, "Tea, Syrup, Juice, Wine, Tonic"),
	...crossed(1, 20, 15, "Lemon, Cherry, Mint, Anise, Caramel, Violet, Toffee", "Candy, Lollipop, Chocolate"),
	...crossed(2, 200, 60, POWERS, "Scroll, Oil, Incense Jar"),
	...crossed(20, 300, 150, "Small, Large, Heavy, Rattling, Ribboned", "Parcel, Chest, Gift, Crate"),
];

const BEASTS =
	"Badger, Otter, Weasel, Lynx, Stag, Bear, Hare, Mole, Goat, Elk, Marten, Dormouse, Hedgehog, Squirrel, Marmot";
const BIRDS = "Heron, Goose, Raven, Kestrel, Magpie, Wren, Swan, Jay, Stork, Robin";
const INSECTS = "Hornet, Moth, Dragonfly, Cricket, Stag Beetle, Ant, Firefly, Mantis";
const FISH = "Perch, Carp, Eel, Salmon, Minnow, Sturgeon, Herring, Roach";
const PLANTS =
	"Nettle, Foxglove, Heather, Yarrow, Samphire, Fern, Lavender, Primrose, Thistle, Poppy, Sorrel, Bramble, Iris, Cowslip";
const GEMS = "Amber, Jade, Ruby, Topaz, Opal, Sapphire, Emerald, Pearl";
const PLACES = "Dovezave, Izlude, Payon, Alberta, Geffen, Lanternmead, Samphire, Mossback, Heather Moor";
const CRAFTSMEN = "Baker's, Smith's, Sailor's, Herbalist's, Clockmaker's, Beekeeper's, Astronomer's, Knight's";

export const MADE_FINDS: readonly Thing[] = [
	...crossed(1, 20, 14, BEASTS, "Fang, Claw, Pelt, Tail, Bone"),
	...crossed(1, 16, 12, BIRDS, "Feather, Talon, Egg, Down Feather"),
	...crossed(1, 14, 10, INSECTS, "Wing, Leg, Shell, Feeler"),
	...crossed(1, 12, 9, FISH, "Scale, Fin, Tail"),
	...crossed(1, 10, 8, PLANTS, "Leaf, Root, Seed, Blossom"),
	...crossed(5, 24, 12, "Oak, Ash, Pine, Birch, Willow, Elder", "Wood, Log, Branch"),
	...crossed(10, 60, 90, "Copper, Tin, Iron, Silver, Gold, Moonsilver", "Nugget, Plate, Wire, Gear"),
	...crossed(2, 40, 30, "Linen, Wool, Silk, Hemp, Felt, Velvet", "Thread, Fabric, Ribbon"),
	...crossed(1, 200, 130, GEMS, "Crystal, Dust, Pebble"),
	...crossed(1, 30, 20, PLACES, "Letter, Coin, Map, Medal, Key"),
	...crossed(2, 50, 25, CRAFTSMEN, "Diary, Recipe, Page"),
	...crossed(3, 40, 35, "Brass, Pewter, Bone, Clay, Wooden, Tin, Glass", "Bell, Chain, Token, Badge, Doll, Hammer"),
];

export const MADE_ARROWS: readonly Thing[] = crossed(
	0.2,
	2,
	1,
	"Copper, Ash, Thorn, Moonsilver, Ember, Rime",
	"Arrow, Bolt",
);
export const BULLETS: readonly Thing[] = crossed(0.2, 2, 2, "Lead, Silver, Salt, Ember, Rime", "Bullet");

/** Kin of the creatures that leave cards. */
export const KINDS = words("Young, Elder, Misty, Ember");
