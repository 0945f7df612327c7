// The world in one place: its maps, the roads between them, who lives there and what roams there.
// Files, tables and the practice server are all made from this, so they always agree.

import type { Warp } from "../../src/data/warps";

/**
 * The second number grows northward: indoors reads a corner as west and south, and adds to both to
 * get further into the room.
 */
export type Cell = readonly [x: number, y: number];

/** Cells from a map's edge to the end of the country about it: as far as the camera looks from the last cell. */
export const BEYOND = 50;

/**
 * In PLACES a herd has either both `at` and `stray` or neither. Pipkin and Honeybuzz on
 * Lanternmead have neither, and so have all the herds that country makes.
 */
export interface Herd {
	/** The creature's name in the list of creatures. */
	creature: string;
	/**
	 * Counted for this map alone: Tide Crab is 8 in Izlude and 56 on Samphire Strand, and neither
	 * number affects the other.
	 */
	count: number;
	/** Middle of its range, and how far it strays; without them it roams the whole map. */
	at?: Cell;
	/**
	 * In cells, like `at`. Lanternmead's Porings have their middle at y 338 and stray 24, which
	 * takes them to y 362 and so just short of the arrival at y 366.
	 */
	stray?: number;
}

/**
 * In PLACES only storage people and guards go without a `look`; everyone with another role is
 * given one.
 */
interface Resident {
	/**
	 * Not unique across the world: a Gate Keeper stands in both prt_in and geffen_in. Whoever
	 * looks a person up needs the map as well as the name.
	 */
	name: string;
	/**
	 * A role may occur more than once on a map; Dovezave has three shops and two guards.
	 */
	role: "storage" | "shop" | "guard" | "guide" | "healer" | "talk";
	/**
	 * Counted from the map's own origin, indoors too, and not from the corner of the floor.
	 * Marigold Finch at [43, 142] stands 5 cells east and 12 north of the corner [38, 130], so
	 * moving a corner means moving its people as well.
	 */
	at: Cell;
	/** The class by which the client draws the person, where the role's own look won't do. */
	look?: number;
}

/**
 * The map's id is not held here; it is the key in PLACES. Code that needs both has to carry the
 * key along with the place.
 */
export interface Place {
	name: string;
	/**
	 * Both sizes are in cells and are repeated by the town's plan: planAlberta builds its ground
	 * at 280 by 280 and planAldebaran at 280 by 240, as their entries say. Change them together,
	 * and move the road ends in ROADS that lie near the far edges.
	 */
	width: number;
	height: number;
	/**
	 * country sets "field" and indoors sets "indoor"; the entries written out in full give their
	 * own.
	 */
	kind: "town" | "field" | "indoor";
	/**
	 * Shared between places, so it cannot tell one map from another: Geffen and Yuno both have
	 * "bells", and the indoor prt_in has the "capital" of the town outside its door.
	 */
	mood: "capital" | "meadow" | "harbour" | "forest" | "market" | "bells" | "shore" | "hills" | "hearth";
	/**
	 * On the maps made by country this is the same cell as the `out` of one of their roads, as
	 * [12, 152] on Samphire Strand is for strand-road. Nothing checks that, so move both together.
	 * arrivalsOn lists such a cell twice, first from here and then from the road.
	 */
	arrival: Cell;
	/**
	 * Empty means that nothing roams there, as in most towns and in the rooms; Izlude is a town
	 * that does have a herd.
	 */
	herds: readonly Herd[];
	people: readonly Resident[];
}

/** How many of each of a field's creatures there are: some in every view, but few of the last, whom one has to look for. */
const COMMON_TO_RARE = [56, 32, 14];

/**
 * Makes a square field without people. Creatures are matched to COMMON_TO_RARE by position, so
 * name the commonest first: Samphire Strand gets 56 Tide Crabs, 32 Reedhoppers and 14 Mossback
 * Snails. Name three at most, since a fourth would find no count and the `!` keeps the type
 * checker from saying so.
 */
const country = (
	name: string,
	size: number,
	mood: Place["mood"],
	arrival: Cell,
	creatures: readonly string[],
): Place => ({
	name,
	width: size,
	height: size,
	kind: "field",
	mood,
	arrival,
	herds: creatures.map((creature, k) => ({ creature, count: COMMON_TO_RARE[k]! })),
	people: [],
});

/** Hardly more than the floor, or the room would be a speck on the small map. */
const MARGIN: Cell = [2, 4];

/** `corner`: the floor's first cell, both numbers even, where servers know the room's people further in. */
const indoors = (
	name: string,
	mood: Place["mood"],
	people: readonly Resident[],
	[west, south]: Cell = MARGIN,
): Place => ({
	name,
	width: west + 30,
	height: south + 24,
	kind: "indoor",
	mood,
	arrival: [west + 14, south + 5],
	herds: [],
	people,
});

/**
 * The keys are the map ids by which ROADS refers to places. For a room the size and arrival follow
 * from its corner: prt_in with [38, 130] becomes 68 by 154 with arrival [52, 135], and gef_in01
 * with the default margin becomes 32 by 28 with arrival [16, 9].
 */
export const PLACES: Record<string, Place> = {
	dovezave: {
		name: "Dovezave",
		width: 312,
		height: 392,
		kind: "town",
		mood: "capital",
		arrival: [156, 191],
		herds: [],
		people: [
			{ name: "Kafra Wren", role: "storage", at: [148, 191] },
			{ name: "Jory Pell", role: "shop", at: [164, 191], look: 73 },
			{ name: "Sergeant Orrin", role: "guard", at: [152, 183] },
			{ name: "Master Alaric", role: "guide", at: [161, 187], look: 85 },
			{ name: "Sister Linnet", role: "healer", at: [166, 186], look: 78 },
			{ name: "Pip Marlow", role: "talk", at: [142, 197], look: 701 },
			{ name: "Tamsin Pell", role: "shop", at: [203, 211], look: 708 },
			{ name: "Bruno Sparks", role: "shop", at: [194, 205], look: 86 },
			{ name: "Beta Helper", role: "talk", at: [155, 186], look: 71 },
			{ name: "Barnaby Troth", role: "talk", at: [169, 198], look: 54 },
			{ name: "Corporal Brand", role: "guard", at: [152, 37] },
		],
	},
	prt_fild08: {
		name: "Lanternmead",
		width: 400,
		height: 400,
		kind: "field",
		mood: "meadow",
		arrival: [170, 366],
		herds: [
			{ creature: "Poring", count: 16, at: [172, 338], stray: 24 },
			{ creature: "Lunatic", count: 9, at: [160, 334], stray: 26 },
			{ creature: "Fabre", count: 9, at: [184, 333], stray: 26 },
			{ creature: "Pipkin", count: 64 },
			{ creature: "Honeybuzz", count: 36 },
			{ creature: "Reedhopper", count: 10, at: [286, 124], stray: 26 },
			{ creature: "Thornroll", count: 12, at: [110, 250], stray: 70 },
		],
		people: [{ name: "Old Hob", role: "guide", at: [176, 362], look: 702 }],
	},
	izlude: {
		name: "Izlude",
		width: 268,
		height: 300,
		kind: "town",
		mood: "harbour",
		arrival: [128, 114],
		herds: [{ creature: "Tide Crab", count: 8, at: [120, 84], stray: 14 }],
		people: [
			{ name: "Kafra Marram", role: "storage", at: [114, 122] },
			{ name: "Bess Tollow", role: "shop", at: [126, 127], look: 703 },
			{ name: "Captain Hale", role: "talk", at: [134, 112], look: 706 },
			{ name: "Brother Shore", role: "healer", at: [110, 112], look: 709 },
		],
	},
	payon: {
		name: "Payon",
		width: 300,
		height: 360,
		kind: "town",
		mood: "forest",
		arrival: [160, 100],
		herds: [],
		people: [
			{ name: "Kafra Alder", role: "storage", at: [154, 104] },
			{ name: "Rowan Thatch", role: "shop", at: [167, 105], look: 63 },
			{ name: "Warden Ilse", role: "guard", at: [155, 94] },
			{ name: "Granny Moss", role: "healer", at: [163, 111], look: 707 },
		],
	},
	alberta: {
		name: "Alberta",
		width: 280,
		height: 280,
		kind: "town",
		mood: "market",
		arrival: [115, 60],
		herds: [],
		people: [
			{ name: "Kafra Dune", role: "storage", at: [109, 62] },
			{ name: "Zarina Clove", role: "shop", at: [118, 68], look: 708 },
			{ name: "Oswin Fold", role: "shop", at: [105, 68], look: 64 },
			{ name: "Dockmaster Finn", role: "guard", at: [122, 106] },
			{ name: "Lute Tamarin", role: "talk", at: [122, 60], look: 51 },
		],
	},
	geffen: {
		name: "Geffen",
		width: 240,
		height: 240,
		kind: "town",
		mood: "bells",
		arrival: [120, 100],
		herds: [],
		people: [
			{ name: "Kafra Pendle", role: "storage", at: [110, 106] },
			{ name: "Hester Comb", role: "shop", at: [128, 105], look: 705 },
			{ name: "Scholar Quill", role: "guide", at: [113, 113], look: 57 },
			{ name: "Nan Thistle", role: "healer", at: [129, 112], look: 87 },
		],
	},
	yuno: {
		name: "Yuno",
		width: 300,
		height: 300,
		kind: "town",
		mood: "bells",
		arrival: [157, 180],
		herds: [],
		people: [
			{ name: "Kafra Sable", role: "storage", at: [149, 184] },
			{ name: "Corin Vellum", role: "shop", at: [166, 183], look: 700 },
			{ name: "Archivist Maren", role: "guide", at: [163, 170], look: 707 },
			{ name: "Doctor Elm", role: "healer", at: [150, 170], look: 87 },
			{ name: "Stargazer Ivo", role: "talk", at: [142, 238], look: 64 },
		],
	},
	morocc: {
		name: "Morocc",
		width: 300,
		height: 260,
		kind: "town",
		mood: "market",
		arrival: [156, 100],
		herds: [],
		people: [
			{ name: "Kafra Saffra", role: "storage", at: [149, 101] },
			{ name: "Idris Caraway", role: "shop", at: [163, 101], look: 73 },
			{ name: "Captain Zahra", role: "guard", at: [186, 130] },
			{ name: "Mother Senna", role: "healer", at: [151, 93], look: 78 },
			{ name: "Samir the Quick", role: "talk", at: [162, 92], look: 51 },
		],
	},
	aldebaran: {
		name: "Aldebaran",
		width: 280,
		height: 240,
		kind: "town",
		mood: "harbour",
		arrival: [140, 120],
		herds: [],
		people: [
			{ name: "Kafra Lock", role: "storage", at: [132, 121] },
			{ name: "Wilma Sluice", role: "shop", at: [148, 121], look: 705 },
			{ name: "Bridgeward Tom", role: "guard", at: [146, 70] },
			{ name: "Sister Reed", role: "healer", at: [128, 128], look: 78 },
			{ name: "Clockwright Ansel", role: "talk", at: [152, 128], look: 63 },
		],
	},
	prt_fild09: country("Samphire Strand", 240, "shore", [12, 152], ["Tide Crab", "Reedhopper", "Mossback Snail"]),
	pay_fild01: country("Mossback Ridge", 260, "hills", [129, 248], ["Thornroll", "Ember Fox", "Grey Wolf"]),
	pay_fild08: country("Cider Downs", 240, "meadow", [228, 126], ["Honeybuzz", "Pipkin", "Bramble Boar"]),
	gef_fild00: country("Heather Moor", 240, "hills", [228, 122], ["Capling", "Stumpling", "Marsh Wisp"]),
	prt_fild01: country("Larkwood", 240, "forest", [12, 119], ["Poporing", "Snapbloom", "Duskwing"]),
	moc_fild01: country("Amberwaste", 240, "shore", [228, 122], ["Drops", "Grass Snake", "Bone Squire"]),
	yuno_fild01: country("Slatewind Pass", 240, "hills", [228, 122], ["Duskwing", "Ember Fox", "Cairn Golem"]),
	prt_in: indoors(
		"The Copper Kettle",
		"capital",
		[
			{ name: "Marigold Finch", role: "healer", at: [43, 142], look: 703 },
			{ name: "Gate Keeper", role: "talk", at: [52, 140], look: 105 },
		],
		[38, 130],
	),
	geffen_in: indoors(
		"The Ninth Bell",
		"hearth",
		[{ name: "Gate Keeper", role: "talk", at: [63, 63], look: 105 }],
		[48, 52],
	),
	gef_in01: indoors("The Clockworks", "hearth", [{ name: "Master Tock", role: "talk", at: [16, 17], look: 63 }]),
};

/**
 * One end of a road. Both of its cells lie on this end's own map, never on the one the road leads
 * to.
 */
interface Door {
	/**
	 * Must be a key of PLACES. The type is a plain string, so a misspelt id compiles, and then
	 * warpsByMap throws because it has no list to push to.
	 */
	map: string;
	/** Where one steps through, and where one comes out on the way back. */
	at: Cell;
	/**
	 * Keep this clear of the warp at `at`, or whoever comes out could be taken straight back.
	 * Every end in ROADS leaves at least four cells between the two along one axis, as the inn's
	 * 131 and 135 do.
	 */
	out: Cell;
}

/** Each road is written once and leads both ways. */
const ROADS: readonly (readonly [name: string, Door, Door])[] = [
	[
		"south-gate",
		{ map: "dovezave", at: [156, 14], out: [156, 26] },
		{ map: "prt_fild08", at: [200, 376], out: [170, 366] },
	],
	[
		"strand-road",
		{ map: "prt_fild08", at: [396, 220], out: [388, 219] },
		{ map: "prt_fild09", at: [4, 150], out: [12, 152] },
	],
	["bay-road", { map: "prt_fild09", at: [235, 150], out: [227, 151] }, { map: "izlude", at: [4, 150], out: [12, 150] }],
	[
		"ridge-road",
		{ map: "prt_fild08", at: [204, 4], out: [205, 12] },
		{ map: "pay_fild01", at: [130, 255], out: [129, 248] },
	],
	["forest-road", { map: "pay_fild01", at: [128, 4], out: [129, 12] }, { map: "payon", at: [156, 4], out: [154, 12] }],
	[
		"moor-road",
		{ map: "prt_fild08", at: [4, 204], out: [12, 205] },
		{ map: "gef_fild00", at: [235, 120], out: [228, 122] },
	],
	[
		"bell-road",
		{ map: "gef_fild00", at: [4, 112], out: [12, 112] },
		{ map: "geffen", at: [235, 112], out: [227, 112] },
	],
	[
		"orchard-road",
		{ map: "payon", at: [4, 160], out: [12, 161] },
		{ map: "pay_fild08", at: [235, 127], out: [228, 126] },
	],
	["spice-road", { map: "pay_fild08", at: [4, 120], out: [12, 122] }, { map: "alberta", at: [4, 128], out: [12, 128] }],
	[
		"wood-road",
		{ map: "dovezave", at: [307, 206], out: [299, 206] },
		{ map: "prt_fild01", at: [4, 120], out: [12, 119] },
	],
	[
		"canal-road",
		{ map: "prt_fild01", at: [120, 235], out: [119, 228] },
		{ map: "aldebaran", at: [140, 4], out: [140, 12] },
	],
	[
		"pass-road",
		{ map: "aldebaran", at: [4, 150], out: [12, 150] },
		{ map: "yuno_fild01", at: [235, 120], out: [228, 122] },
	],
	[
		"summit-road",
		{ map: "yuno_fild01", at: [124, 235], out: [125, 228] },
		{ map: "yuno", at: [150, 4], out: [150, 12] },
	],
	[
		"dune-road",
		{ map: "dovezave", at: [4, 206], out: [12, 206] },
		{ map: "moc_fild01", at: [235, 120], out: [228, 122] },
	],
	[
		"oasis-road",
		{ map: "moc_fild01", at: [4, 120], out: [12, 119] },
		{ map: "morocc", at: [295, 128], out: [288, 128] },
	],
	["inn-door", { map: "dovezave", at: [207, 224], out: [207, 220] }, { map: "prt_in", at: [52, 131], out: [52, 135] }],
	["bell-door", { map: "geffen", at: [216, 118], out: [216, 114] }, { map: "geffen_in", at: [63, 53], out: [63, 57] }],
	["tower-door", { map: "geffen", at: [120, 116], out: [120, 112] }, { map: "gef_in01", at: [16, 5], out: [16, 9] }],
];

/**
 * Turns each road into two warps, one on either map, which stand at the near end's `at` and lead
 * to the far end's `out`. South-gate gives Dovezave a warp at [156, 14] to [170, 366] on
 * prt_fild08, and gives prt_fild08 one at [200, 376] back to [156, 26].
 */
export function warpsByMap(): Record<string, Warp[]> {
	// Every place gets a list before the roads are read, so a map without roads still has an empty
	// one. The lists are made anew on each call.
	const warps: Record<string, Warp[]> = Object.fromEntries(Object.keys(PLACES).map((map) => [map, []]));
	// The end written first in ROADS gets the "-out" warp and the second the "-back" one. Swapping
	// the two ends leaves the travel as it was but changes the warps' names, and two roads of one
	// name would give warps that cannot be told apart.
	for (const [name, one, other] of ROADS)
		for (const [from, to] of [
			[one, other],
			[other, one],
		] as const)
			warps[from.map].push({
				name: `${name}-${from === one ? "out" : "back"}`,
				x: from.at[0],
				y: from.at[1],
				spanX: 3,
				spanY: 3,
				targetMap: to.map,
				targetX: to.out[0],
				targetY: to.out[1],
			});
	// Within a map the warps keep the order of ROADS: Dovezave has south-gate, wood-road,
	// dune-road and inn-door.
	return warps;
}

/** Every cell on which players come to a map. */
export const arrivalsOn = (map: string): Cell[] => [
	...(PLACES[map] ? [PLACES[map].arrival] : []),
	...ROADS.flatMap(([, one, other]) => [one, other].filter((door) => door.map === map).map((door) => door.out)),
];
