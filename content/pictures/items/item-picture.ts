// The picture of any item: its name and class say what kind of thing it is, its number varies the rest.

import { Bench } from "../drawing/bench";
import type { Picture } from "../drawing/picture";
import { fitted, pixelArt } from "../drawing/pixel-art";
import { monsterCard } from "./cards";
import { CLOTHES } from "./clothes";
import { FOOD } from "./food";
import { GOODS } from "./goods";
import { HATS } from "./hats";
import { JEWELLERY } from "./jewels";
import { MINERALS } from "./minerals";
import { REMAINS } from "./remains";
import { REMEDIES } from "./remedies";
import { NAMED, SHOWS } from "./tuned";
import { WEAPONS } from "./weapons";
import { type Design, Whim } from "./whim";

interface ItemLooks {
	id: number;
	name: string;
	/** "usable", "etc", "card", "weapon", or a slot of armour. */
	type: string;
	slot?: string;
	/** Bits of where it is worn. */
	location?: number;
	weaponType?: string;
}

/**
 * Kept apart from the full table because kindOf asks whether a named kind is something to wear.
 */
const WORN = { ...HATS, ...CLOTHES, ...JEWELLERY };
/**
 * When two tables share a key, the later spread wins, so a new design needs a name that none of
 * the others use.
 */
const DESIGNS = { ...WEAPONS, ...WORN, ...REMEDIES, ...FOOD, ...REMAINS, ...MINERALS, ...GOODS, monsterCard };
type Kind = keyof typeof DESIGNS;

/** Nouns that name a kind of thing. */
const NOUNS: Partial<Record<Kind, string>> = {
	potion:
		"milk potion elixir syrup tonic juice wine ale tea drink water bottle poison perfume antidote ointment oil acid dye",
	jar: "jar honey jam jelly spice sauce butter",
	herb: "herb weed grass plant stem sprout mint",
	mushroom: "mushroom spore fungus",
	fruit: "fruit apple grape grapes pear cherry orange banana berry lemon melon peach plum",
	root: "sunroot root carrot potato radish pumpkin ginseng turnip",
	bread: "dumpling bread cake bun pie cookie biscuit toast donut pancake",
	meat: "meat steak ham sausage bacon skewer",
	fish: "trout fish sushi salmon tuna",
	bowl: "soup stew bowl salad rice noodle curry porridge dish",
	sweet: "candy chocolate sweet sweets lollipop cream cone",
	cheese: "cheese",
	egg: "egg",
	scroll: "scroll parchment map recipe contract blueprint",
	letter: "letter envelope note mail invitation",
	ticket: "ticket coupon pass license permit",
	box: "parcel box chest gift present package case crate coffin",
	pouch: "bag pouch purse sack pack",
	candle: "candle torch",
	lantern: "lantern lamp light",
	book: "book diary bible tome album manual dictionary page",
	jelly: "jellopy mucus slime gel ooze",
	fluff: "fluff wool cotton fur",
	feather: "feather plume quill",
	clover: "clover shamrock",
	horn: "horn antler tusk spike sting stinger thorn trunk",
	fang: "jaw fang tooth teeth canine",
	claw: "claw talon paw nail",
	bones: "bone rib spine",
	skull: "skull",
	shell: "shell conch snail carapace clam",
	eye: "eye eyeball",
	tail: "tail tentacle tongue",
	hide: "hide skin pelt leather",
	birdWing: "wing wings",
	butterflyWing: "butterfly moth",
	batWing: "batwing",
	leg: "leg antenna antennae feeler foot hand arm",
	scale: "scale scales fin",
	heart: "heart",
	ore: "nugget ore rock coal mineral",
	ingot: "moonsilver iron steel copper bar ingot metal plate",
	gem: "jade sunstone moonstone emperium amber gemstone gem ruby sapphire emerald topaz opal diamond amethyst garnet pearl jewel aquamarine zircon",
	crystal: "oridecon loam nature crystal shard fragment piece",
	powder: "starlight powder dust sand ash starsand salt",
	pebble: "glass stone pebble rune seal",
	coin: "coin zeny money token",
	key: "key",
	gear: "gear cog part screw spring wheel",
	thread: "wire silk thread yarn spool",
	fabric: "cloth fabric textile",
	string: "hair whisker strap net string rope web cobweb vine",
	log: "driftwood log wood branch trunk stick lumber bark",
	leafOne: "leaf leaves",
	blossom: "thistle bluebell flower blossom rose lily tulip petal bouquet",
	seed: "chestnut seed acorn nut bean",
	doll: "doll puppet teddy toy",
	bell: "bell",
	medal: "medal badge emblem trophy",
	hammer: "hammer tool",
	anvil: "anvil",
	trap: "trap snare",
	lens: "lens magnifier",
	rocket: "firework rocket",
	starPiece: "crumb star",
	incubator: "incubator",
	chain: "chain shackles manacles",
	monsterCard: "card",
	pointedHat: "wizard witch",
	brimHat: "hat",
	cap: "cap beret beanie",
	helmet: "helm helmet",
	crown: "crown",
	tiara: "tiara coronet circlet",
	ribbon: "ribbon bow",
	headband: "headband bandana band",
	wreath: "wreath garland",
	ears: "ears",
	glasses: "glasses goggles spectacles monocle",
	mask: "mask face beard moustache",
	hood: "hood",
	robe: "robe coat gown dress kimono",
	mail: "mail armor armour plate",
	vest: "vest jacket tunic",
	shirt: "shirt clothes suit",
	cloak: "cloak manteau cape mantle",
	scarf: "muffler scarf",
	sandals: "sandals slippers",
	boots: "boots shoes greaves",
	gloves: "glove gloves gauntlet",
	ring: "ring",
	necklace: "necklace pendant rosary amulet locket",
	earrings: "earring earrings",
	brooch: "brooch pin",
	belt: "belt",
	arrows: "arrow bolt",
	bullets: "bullet",
	quiver: "quiver cartridge",
	grenade: "bomb grenade cannonball",
	lute: "guitar lute violin mandolin",
	harp: "harp lyre",
	flute: "flute oboe",
};
const KIND_OF = new Map<string, Kind>();
// A word listed under two kinds ends up with the later one, since set overwrites: "trunk" stands
// under horn and log and gives log, "plate" stands under ingot and mail and gives mail. The order
// of NOUNS therefore matters.
for (const [kind, nouns] of Object.entries(NOUNS)) for (const noun of nouns.split(" ")) KIND_OF.set(noun, kind as Kind);

/**
 * Where a class lists one kind, the name has no say. Where it lists several, as for instruments,
 * the name may choose among them and the whim chooses otherwise.
 */
const CLASSES: Record<string, readonly Kind[]> = {
	dagger: ["dagger"],
	sword: ["sword"],
	twohand_sword: ["greatSword"],
	spear: ["spear"],
	twohand_spear: ["spear"],
	axe: ["axe"],
	twohand_axe: ["greatAxe"],
	mace: ["mace"],
	twohand_mace: ["mace"],
	staff: ["staff"],
	twohand_staff: ["staff"],
	bow: ["bow"],
	katar: ["katar"],
	knuckle: ["claws"],
	instrument: ["lute", "harp", "flute"],
	musical: ["lute", "harp", "flute"],
	whip: ["whip"],
	book: ["book"],
	revolver: ["pistol"],
	rifle: ["rifle"],
	gatling: ["rifle"],
	shotgun: ["rifle"],
	grenade: ["grenade"],
	huuma: ["throwingStar"],
};

/**
 * Keys are slots of the body as well as plain item types. Each list serves twice: as the kinds a
 * name may claim in that slot, and as the pool to draw from when the name tells nothing. Ammo has
 * no list because kindOf answers for it before looking here.
 */
const SLOTS: Record<string, readonly Kind[]> = {
	weapon: ["sword", "dagger", "mace"],
	shield: ["shield"],
	armor: ["shirt", "robe", "mail", "vest"],
	garment: ["cloak", "scarf", "hood"],
	shoes: ["boots", "sandals"],
	headTop: ["brimHat", "cap", "helmet", "crown", "ribbon", "headband", "wreath", "ears", "pointedHat", "tiara"],
	headMid: ["glasses", "mask", "ears"],
	headLow: ["mask", "ribbon", "scarf"],
	accessory: ["ring", "necklace", "earrings", "brooch", "gloves", "belt"],
	usable: ["potion", "herb", "fruit", "bread", "box", "scroll", "pouch", "jar", "bowl"],
	card: ["monsterCard"],
	etc: [
		"gem",
		"hide",
		"fang",
		"claw",
		"horn",
		"powder",
		"pebble",
		"shell",
		"scale",
		"leafOne",
		"string",
		"fabric",
		"ore",
		"seed",
		"bones",
		"medal",
		"crystal",
		"thread",
	],
};
/** Slots that only the place on the body tells, by its bit. */
const PLACES: readonly (readonly [bits: number, slot: string])[] = [
	[32768, "ammo"],
	[256, "headTop"],
	[512, "headMid"],
	[1, "headLow"],
	[8 | 128, "accessory"],
	[32, "shield"],
	[16, "armor"],
	[4, "garment"],
	[64, "shoes"],
];

/**
 * Settles the kind by rules in falling order of strength: card, weapon class, ammunition, a noun
 * that suits the slot, and last a pick by whim from the usual kinds. Moving a rule changes which
 * one wins for items that meet several.
 */
function kindOf(item: ItemLooks, w: Whim): Kind {
	const { type, weaponType, slot, location = 0 } = item;
	// An explicit slot wins, then the first entry of PLACES that shares a bit, then the type. A
	// location of 768 has the bits 256 and 512 and so counts as headTop, because that entry comes
	// first. A location of 0 means nothing is known and falls through to the type.
	const worn = slot ?? (location ? PLACES.find(([bits]) => location & bits)?.[1] : undefined) ?? type;
	if (type === "card") return "monsterCard";
	// The thing itself is the last word before "of": Horn of a Bull, but Bull Horn.
	const said = item.name
		.toLowerCase()
		.split(/ of | for | \[/)[0]
		.split(/[^a-z]+/)
		.reverse();
	// The words are reversed, so the last one known wins: "Feather Beret" gives cap, not feather.
	// Unknown words and the empty strings left by punctuation find nothing and are passed over.
	// The match is exact, so a plural counts just when NOUNS lists it, as it does "grapes".
	const named = said.map((word) => KIND_OF.get(word)).find((kind) => kind !== undefined);
	// A weapon type that CLASSES does not know falls through to the rules for slots.
	if (weaponType && CLASSES[weaponType]) {
		const kinds = CLASSES[weaponType];
		// A noun counts only inside the class: a dagger called "Fang" stays a dagger, while an
		// instrument called "Harp" becomes a harp.
		return named && kinds.includes(named) ? named : w.pick(kinds);
	}
	if (worn === "ammo") return named === "quiver" || named === "grenade" || named === "bullets" ? named : "arrows";
	const usual = SLOTS[worn] ?? SLOTS.etc;
	const wearable = !["usable", "etc"].includes(worn);
	// A "Dragon Wing" worn on the head is no feather from the ground.
	if (named && (!wearable || usual.includes(named) || named in WORN)) return named;
	return w.pick(usual);
}

/**
 * The draw callback fills a fresh bench, so it has to run before the sculpture is read. Every icon
 * goes through the same fitting to 24 by 24, whichever design made it.
 */
export function drawIcon(draw: (b: Bench) => void): Picture {
	const bench = new Bench();
	draw(bench);
	const { solids } = bench.sculpture;
	return pixelArt(solids, fitted(solids, 24, 24));
}

/**
 * A number listed in SHOWS gets its own fixed drawing, and neither name nor type is looked at. For
 * the rest, one whim made from number and name serves both the choice of kind and the design, so
 * the design receives the very whim that kindOf used.
 */
export function itemPicture(item: ItemLooks): Picture {
	const own = SHOWS[item.id];
	if (own) return drawIcon(NAMED[own]);
	const whim = new Whim(item.id, item.name);
	const design: Design = DESIGNS[kindOf(item, whim)];
	return drawIcon((b) => design(b, whim));
}
