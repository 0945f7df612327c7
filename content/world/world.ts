// The world in one place: its maps, the roads between them, who lives there and what roams there.
// Files, tables and the practice server are all made from this, so they always agree.

export type Cell = readonly [x: number, y: number];

export interface Herd {
	/** The creature's name in the list of creatures. */
	creature: string;
	count: number;
	/** Middle of its range, and how far it strays; without them it roams the whole map. */
	at?: Cell;
	stray?: number;
}

export interface Resident {
	name: string;
	role: "storage" | "shop" | "guard" | "guide" | "healer" | "talk";
	at: Cell;
	says: string;
}

export interface Place {
	name: string;
	width: number;
	height: number;
	kind: "town" | "field" | "indoor";
	mood: "capital" | "meadow" | "harbour" | "forest" | "market" | "bells" | "shore" | "hills" | "hearth";
	arrival: Cell;
	herds: readonly Herd[];
	people: readonly Resident[];
}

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
};

interface Door {
	map: string;
	/** Where one steps through, and where one comes out on the way back. */
	at: Cell;
	out: Cell;
}

/** Each road is written once and leads both ways. */
const ROADS: readonly (readonly [name: string, Door, Door])[] = [
	[
		"south-gate",
		{ map: "dovezave", at: [156, 14], out: [156, 26] },
		{ map: "prt_fild08", at: [200, 376], out: [170, 366] },
	],
];

export interface Warp {
	name: string;
	x: number;
	y: number;
	spanX: number;
	spanY: number;
	targetMap: string;
	targetX: number;
	targetY: number;
}

export function warpsByMap(): Record<string, Warp[]> {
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
	return warps;
}
