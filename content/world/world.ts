// The world in one place: its maps, the roads between them, who lives there and what roams there.
// Files, tables and the practice server are all made from this, so they always agree.

export type Cell = readonly [x: number, y: number];

/**
 * One kind of creature on one map. A map with several kinds has a herd for each.
 */
export interface Herd {
	/** The creature's name in the list of creatures. */
	creature: string;
	count: number;
	/** Middle of its range, and how far it strays; without them it roams the whole map. */
	at?: Cell;
	/**
	 * In PLACES this is given together with `at` or not at all, though the type would allow one
	 * without the other.
	 */
	stray?: number;
}

/**
 * Somebody who stands on a map and has one line to say.
 */
export interface Resident {
	name: string;
	role: "storage" | "shop" | "guard" | "guide" | "healer" | "talk";
	/**
	 * Counted in cells of the map whose `people` list holds the resident, so it has to lie within
	 * that map's width and height.
	 */
	at: Cell;
	says: string;
}

/**
 * One map. The places below are either written out in full or made by `country` and `indoors`,
 * which fill in what their kind has in common.
 */
export interface Place {
	name: string;
	width: number;
	height: number;
	/**
	 * Doesn't settle whether creatures live there: Gullhaven is a town and still has a herd of
	 * crabs.
	 */
	kind: "town" | "field" | "indoor";
	mood: "capital" | "meadow" | "harbour" | "forest" | "market" | "bells" | "shore" | "hills" | "hearth";
	/**
	 * On the fields and indoors this is the same cell as the `out` of one of the map's doors in
	 * ROADS. The two are written separately, so whoever moves one should look at the other. The
	 * towns have theirs further in, away from the roads.
	 */
	arrival: Cell;
	herds: readonly Herd[];
	people: readonly Resident[];
}

/**
 * Makes a square field without residents. The order of the creatures sets their numbers: the first
 * gets 16, the second 12, the third 8, so Samphire Strand has 16 crabs and 8 snails. A fifth name
 * would get 0 and a sixth less than nothing. No herd gets a range, so all of them roam the whole
 * map.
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
	herds: creatures.map((creature, k) => ({ creature, count: 16 - k * 4 })),
	people: [],
});

/**
 * Makes a room with a single host and no creatures. The arrival is fixed, and the doors in ROADS
 * that lead out of these rooms rely on it: they lie at [80, 69], 4 cells away.
 */
const indoors = (name: string, host: Resident): Place => ({
	name,
	width: 160,
	height: 160,
	kind: "indoor",
	mood: "hearth",
	arrival: [80, 73],
	herds: [],
	people: [host],
});

/**
 * The keys are what ROADS and OLD_KEYS refer to, while `name` is a separate text: the key
 * prt_fild08 belongs to Lanternmead. The keys are plain strings to the compiler, so renaming one
 * means searching for its other uses by hand.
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
			{
				name: "Keeper Wren",
				role: "storage",
				at: [148, 186],
				says: "Your chest is dry, locked and exactly as you left it.",
			},
			{ name: "Tamsin Pell", role: "shop", at: [203, 211], says: "Bread, bandages, and a lamp for the way home." },
			{
				name: "Sergeant Orrin",
				role: "guard",
				at: [149, 54],
				says: "The meadows are kind by day. Be back before the lamps.",
			},
			{ name: "Sister Linnet", role: "healer", at: [163, 228], says: "Sit a moment. Scrapes first, stories after." },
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
			{ creature: "Pipkin", count: 24 },
			{ creature: "Honeybuzz", count: 14 },
			{ creature: "Reedhopper", count: 10, at: [286, 124], stray: 26 },
			{ creature: "Thornroll", count: 12, at: [110, 250], stray: 70 },
		],
		people: [
			{
				name: "Old Hob",
				role: "guide",
				at: [176, 362],
				says: "Pond to the east, old stones to the west. Mind the geese.",
			},
		],
	},
	gullhaven: {
		name: "Gullhaven",
		width: 268,
		height: 300,
		kind: "town",
		mood: "harbour",
		arrival: [128, 114],
		herds: [{ creature: "Tide Crab", count: 8, at: [120, 84], stray: 14 }],
		people: [
			{
				name: "Keeper Marram",
				role: "storage",
				at: [114, 122],
				says: "Sea takes what it likes. Not from this cupboard.",
			},
			{ name: "Bess Tollow", role: "shop", at: [126, 127], says: "Rope, hooks and honest biscuit." },
		],
	},
	fernhold: {
		name: "Fernhold",
		width: 300,
		height: 360,
		kind: "town",
		mood: "forest",
		arrival: [160, 100],
		herds: [],
		people: [
			{ name: "Keeper Alder", role: "storage", at: [154, 104], says: "Hollow logs keep better than iron boxes." },
		],
	},
	saffron_quay: {
		name: "Saffron Quay",
		width: 280,
		height: 280,
		kind: "town",
		mood: "market",
		arrival: [115, 60],
		herds: [],
		people: [{ name: "Keeper Dune", role: "storage", at: [109, 62], says: "Weighed, sealed and written down twice." }],
	},
	chimering: {
		name: "Chimering",
		width: 240,
		height: 240,
		kind: "town",
		mood: "bells",
		arrival: [120, 100],
		herds: [],
		people: [{ name: "Keeper Pendle", role: "storage", at: [113, 106], says: "Open from the first bell to the last." }],
	},
	samphire_strand: country("Samphire Strand", 240, "shore", [12, 152], ["Tide Crab", "Reedhopper", "Mossback Snail"]),
	mossback_ridge: country("Mossback Ridge", 260, "hills", [129, 248], ["Thornroll", "Ember Fox", "Grey Wolf"]),
	cider_downs: country("Cider Downs", 240, "meadow", [228, 126], ["Honeybuzz", "Bramble Boar", "Pipkin"]),
	heather_moor: country("Heather Moor", 240, "hills", [228, 122], ["Capling", "Stumpling", "Marsh Wisp"]),
	copper_kettle: indoors("The Copper Kettle", {
		name: "Marigold Finch",
		role: "healer",
		at: [71, 80],
		says: "Soup first. Then bed. Then questions.",
	}),
	clockworks: indoors("The Clockworks", {
		name: "Master Tock",
		role: "talk",
		at: [80, 81],
		says: "Hear it? A third of a beat late. It keeps me awake.",
	}),
};

/** Names that older servers use for a town, and the map that stands there. */
export const OLD_KEYS: Record<string, string> = {
	izlude: "gullhaven",
	payon: "fernhold",
	alberta: "saffron_quay",
	geffen: "chimering",
};

/**
 * One end of a road. Both ends have the same form, so either can be the start or the goal.
 */
interface Door {
	/**
	 * Has to be a key of PLACES, or warpsByMap finds no list to add to and throws.
	 */
	map: string;
	/** Where one steps through, and where one comes out on the way back. */
	at: Cell;
	/**
	 * Lies at least 4 cells from `at` along one axis on every road, which is more than the span of
	 * 3 that a warp gets. Nearer, whoever arrives could stand on the way back at once.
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
		{ map: "samphire_strand", at: [4, 150], out: [12, 152] },
	],
	[
		"bay-road",
		{ map: "samphire_strand", at: [235, 150], out: [227, 151] },
		{ map: "gullhaven", at: [4, 150], out: [12, 150] },
	],
	[
		"ridge-road",
		{ map: "prt_fild08", at: [204, 4], out: [205, 12] },
		{ map: "mossback_ridge", at: [130, 255], out: [129, 248] },
	],
	[
		"forest-road",
		{ map: "mossback_ridge", at: [128, 4], out: [129, 12] },
		{ map: "fernhold", at: [156, 4], out: [154, 12] },
	],
	[
		"moor-road",
		{ map: "prt_fild08", at: [4, 204], out: [12, 205] },
		{ map: "heather_moor", at: [235, 120], out: [228, 122] },
	],
	[
		"bell-road",
		{ map: "heather_moor", at: [4, 112], out: [12, 112] },
		{ map: "chimering", at: [235, 112], out: [227, 112] },
	],
	[
		"orchard-road",
		{ map: "fernhold", at: [4, 160], out: [12, 161] },
		{ map: "cider_downs", at: [235, 127], out: [228, 126] },
	],
	[
		"spice-road",
		{ map: "cider_downs", at: [4, 120], out: [12, 122] },
		{ map: "saffron_quay", at: [4, 128], out: [12, 128] },
	],
	[
		"inn-door",
		{ map: "dovezave", at: [207, 224], out: [207, 220] },
		{ map: "copper_kettle", at: [80, 69], out: [80, 73] },
	],
	[
		"tower-door",
		{ map: "chimering", at: [120, 116], out: [120, 112] },
		{ map: "clockworks", at: [80, 69], out: [80, 73] },
	],
];

/**
 * One direction of a road, as seen from the map it leaves. That map isn't named in here, as it is
 * the key under which warpsByMap files the warp.
 */
export interface Warp {
	name: string;
	x: number;
	y: number;
	spanX: number;
	spanY: number;
	/**
	 * A key of PLACES. The target cell beside it is counted on that map, not on the one where the
	 * warp lies.
	 */
	targetMap: string;
	targetX: number;
	targetY: number;
}

/**
 * Turns each road into two warps, one on either map. From strand-road, prt_fild08 gets
 * "strand-road-out" at 396, 220, which leads to 12, 152 on samphire_strand; that map gets
 * "strand-road-back" at 4, 150, which leads to 388, 219. A warp thus takes its place from the `at`
 * of one door and its target from the `out` of the other.
 */
export function warpsByMap(): Record<string, Warp[]> {
	// Every map gets a list before any road is read, so a map without roads has an empty one
	// instead of none.
	const warps: Record<string, Warp[]> = Object.fromEntries(Object.keys(PLACES).map((map) => [map, []]));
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
	// Built anew on each call, so a caller may change the lists without touching the next
	// caller's. Within a list the warps keep the order of ROADS.
	return warps;
}
