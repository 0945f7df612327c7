// Contact sheets, put together from the finished files the way the game does it: `npx tsx content/figures/sheets.ts
// FOLDER [SHEET…]`. Look at them after every change.

import { mkdirSync } from "node:fs";
import { join } from "node:path";
import sharp from "sharp";
import { ASSETS } from "../output";
import { CREATURES } from "./creatures/index";
import { Canvas, drawActor, drawPlayer, type Player, Shelf } from "./files/lookup";
import { playerActions } from "./people/actions";
import { OUTFITS } from "./people/outfits/index";
import { TOWNSFOLK } from "./people/townsfolk/index";

const shelf = new Shelf(ASSETS);
/**
 * The folder comes first on the command line, so to ask for single sheets it has to be given as
 * well.
 */
const folder = process.argv[2] ?? "out";
mkdirSync(folder, { recursive: true });

/**
 * Left empty, it means draw everything.
 */
const wanted = process.argv.slice(3);

const GRASS = [132, 168, 98] as const;

type Draw = (c: Canvas, x: number, y: number) => void;

async function save(name: string, c: Canvas, zoom = 1): Promise<void> {
	// The canvas holds plain RGBA bytes, so the size has to be told. Nearest keeps pixels as sharp
	// squares when zoomed.
	await sharp(c.data, { raw: { width: c.width, height: c.height, channels: 4 } })
		.resize(c.width * zoom, c.height * zoom, { kernel: "nearest" })
		.png({ palette: true, compressionLevel: 9 })
		.toFile(join(folder, `${name}.png`));
}

/** Rows of figures, each in a box of its own with the feet near its foot. */
async function sheet(
	name: string,
	rows: readonly (readonly Draw[])[],
	wide: number,
	high: number,
	below: number,
	zoom = 1,
): Promise<void> {
	// Leaves before any drawing, so asking for one sheet does not cost the time of the others.
	if (wanted.length && !wanted.includes(name)) return;
	// The longest row sets the width; shorter rows leave bare grass at their end.
	const c = new Canvas(wide * Math.max(...rows.map((r) => r.length)), high * rows.length);
	for (let i = 0; i < c.data.length; i += 4) c.data.set([...GRASS, 255], i);
	rows.forEach((row, y) => {
		row.forEach((draw, x) => {
			// The point passed is where the feet stand. With boxes of 72 by 100 and 12 below, the
			// first figure stands at 36, 88.
			draw(c, x * wide + wide / 2, (y + 1) * high - below);
		});
	});
	await save(name, c, zoom);
}

/**
 * Also used below wherever a plain count from 0 to 7 is needed: hair styles, colours and walking
 * frames.
 */
const DIRECTIONS = [0, 1, 2, 3, 4, 5, 6, 7];
/**
 * An action number is its group times 8 plus the direction, so 0 to 7 are group 0 and 8 to 15
 * group 1.
 */
const player =
	(p: Player, action: number, frame = 0): Draw =>
	(c, x, y) =>
		drawPlayer(c, shelf, p, action, frame, x, y);
const actor =
	(name: string, action: number, frame = 0): Draw =>
	(c, x, y) =>
		drawActor(c, shelf, name, action, frame, x, y);

/**
 * Spreads looks over the jobs: hair runs from 1 to 8, colour from 0 to 7. For i = 5 the man gets
 * hair 6 and colour 7, the woman hair 1 and colour 0. The offsets keep the two of one job from
 * looking alike.
 */
const someone = (i: number, sex: "m" | "f"): Player => ({
	job: OUTFITS[i].key,
	sex,
	hair: ((i + (sex === "f" ? 3 : 0)) % 8) + 1,
	colour: (i * 3 + (sex === "f" ? 1 : 0)) % 8,
});

await sheet(
	"jobs",
	OUTFITS.map((_, i) => (["m", "f"] as const).flatMap((sex) => DIRECTIONS.map((d) => player(someone(i, sex), d)))),
	72,
	100,
	12,
);

// Sixteen rows, eight styles for each sex, turned through the eight directions. The shift of 3
// gives the same style another colour on the woman.
await sheet(
	"hair",
	(["m", "f"] as const).flatMap((sex) =>
		DIRECTIONS.map((style) =>
			DIRECTIONS.map((d) =>
				player(
					{ job: sex === "m" ? "novice" : "thief", sex, hair: style + 1, colour: (style + (sex === "f" ? 3 : 0)) % 8 },
					d,
				),
			),
		),
	),
	76,
	100,
	12,
);
await sheet(
	"hair-colours",
	[
		DIRECTIONS.map((c) => player({ job: "acolyte", sex: "f", hair: 6, colour: c }, 0)),
		DIRECTIONS.map((c) => player({ job: "swordman", sex: "m", hair: 2, colour: c }, 7)),
	],
	76,
	100,
	12,
	2,
);

/** The weapon each job is shown with. */
const FAVOURITES: Record<string, string> = {
	swordman: "sword",
	mage: "staff",
	archer: "bow",
	hunter: "bow",
	acolyte: "mace",
	merchant: "axe",
	knight: "greatsword",
	knight_riding: "spear",
	wizard: "greatstaff",
	assassin: "katars",
	dancer: "whip",
	sage: "book",
};

/**
 * Jobs without a favourite, such as novice and thief, carry a dagger.
 */
const armed = (job: string, sex: "m" | "f", hair: number, colour: number): Player => ({
	job,
	sex,
	hair,
	colour,
	weapon: FAVOURITES[job] ?? "dagger",
});
for (const [who, name] of [
	[armed("swordman", "m", 1, 1), "actions-swordman"],
	[armed("archer", "f", 4, 0), "actions-archer"],
	[armed("wizard", "f", 6, 7), "actions-wizard"],
	[{ ...armed("knight_riding", "m", 2, 3), shield: "towerShield", hat: 5019 }, "actions-rider"],
	[{ ...armed("acolyte", "f", 2, 4), shield: "buckler", hat: 5029 }, "actions-hat"],
	[armed("assassin", "f", 3, 2), "actions-assassin"],
	[armed("hunter", "m", 1, 6), "actions-hunter"],
] as const) {
	// Nine rows for each figure: three directions, with the action groups split over three rows so
	// that none gets too long. A row holds the frames of its groups one after another; direction 6
	// of group 10 is action 86.
	await sheet(
		name,
		[0, 1, 6].flatMap((d) =>
			[
				[0, 1, 2, 3],
				[4, 5, 6, 8],
				[10, 11, 12],
			].map((groups) =>
				playerActions().flatMap((a) =>
					groups.includes(a.group) ? a.frames.map((_, f) => player(who, a.group * 8 + d, f)) : [],
				),
			),
		),
		92,
		108,
		22,
	);
}

const walkers: Player[] = [
	armed("novice", "m", 1, 0),
	armed("thief", "m", 2, 3),
	armed("mage", "f", 3, 6),
	armed("knight", "f", 4, 1),
	armed("merchant", "m", 8, 4),
	armed("acolyte", "f", 2, 5),
];
// One walker to a row, each in a direction of its own, with the eight frames side by side. The
// list of directions needs an entry for each walker, since a missing one would make the action
// number NaN.
await sheet(
	"walk",
	walkers.map((w, i) => DIRECTIONS.map((f) => player({ ...w, weapon: undefined }, 8 + [1, 2, 0, 7, 6, 4][i], f))),
	80,
	100,
	12,
	2,
);

/**
 * Keys starting with `actor_` are filed apart from the monsters.
 */
const folk = (key: string): string => `hv/raw/${key.startsWith("actor_") ? "actors" : "monsters"}/${key}`;

await sheet(
	"creatures",
	CREATURES.flatMap((k) => {
		// Frames come in the order of the creature's own actions, not of the numbers passed, and
		// are seen from direction 1.
		const strip = (...groups: number[]): Draw[] =>
			k.actions.flatMap((a) =>
				groups.includes(a.group) ? a.frames.map((_, f) => actor(folk(k.key), a.group * 8 + 1, f)) : [],
			);
		return [[...DIRECTIONS.map((d) => actor(folk(k.key), d)), ...strip(3)], strip(1, 2, 4)];
	}),
	84,
	84,
	14,
);

await sheet(
	"townsfolk",
	TOWNSFOLK.flatMap((t) => {
		const strip = (...groups: number[]): Draw[] =>
			t.actions.flatMap((a) =>
				groups.includes(a.group) ? a.frames.map((_, f) => actor(folk(t.key), a.group * 8 + 1, f)) : [],
			);
		// Two rows for each person: the eight standing directions with groups 3 and 4 behind them,
		// then groups 1 and 2.
		return [[...DIRECTIONS.map((d) => actor(folk(t.key), d)), ...strip(3, 4)], strip(1, 2)];
	}),
	104,
	116,
	20,
);

/** A meadow as a player sees it. */
async function meadow(): Promise<void> {
	const c = new Canvas(640, 400);
	// A fixed seed makes the same meadow on each run, so two pictures can be compared.
	let seed = 7;
	const chance = (): number => {
		// `Math.imul` and `>>> 0` keep the seed a whole number of 32 bits, which plain
		// multiplication would lose. The lowest 8 bits are dropped, and dividing the other 24
		// gives a number from 0 up to but not including 1.
		seed = (Math.imul(seed, 1103515245) + 12345) >>> 0;
		return (seed >>> 8) / 2 ** 24;
	};
	const dot = (x: number, y: number, colour: readonly number[]): void => {
		// Without the test on x, a pixel past the right edge would land at the start of the next
		// row.
		if (x >= 0 && y >= 0 && x < c.width && y < c.height) c.data.set([...colour, 255], (y * c.width + x) * 4);
	};
	for (let y = 0; y < c.height; y++)
		for (let x = 0; x < c.width; x++)
			dot(x, y, Math.sin(x * 0.021 + Math.sin(y * 0.03) * 2) + Math.sin(y * 0.047) > 0.9 ? [142, 178, 102] : GRASS);
	for (let i = 0; i < 900; i++) {
		// Each tuft takes three numbers in turn: x, y and colour. One more call in between would
		// move the tufts that follow.
		const [x, y] = [Math.floor(chance() * c.width), Math.floor(chance() * c.height)];
		const tuft = chance() < 0.5 ? [111, 150, 84] : [158, 190, 112];
		for (const [dx, dy] of [
			[0, 0],
			[0, -1],
			[-1, -2],
			[2, 0],
			[2, -1],
			[3, -2],
		])
			dot(x + dx, y + dy, tuft);
	}
	// A flat ellipse half as high as it is wide: r = 10 reaches nearly 10 to the side and 5 up and
	// down.
	const shadow = (x: number, y: number, r: number): void => {
		for (let dy = -r; dy <= r; dy++) {
			for (let dx = -r; dx <= r; dx++)
				if ((dx / r) ** 2 + (dy / (r * 0.5)) ** 2 < 1) dot(x + dx, y + dy, [98, 131, 84]);
		}
	};
	// Player, action, frame, x and y of the feet; `80 + 6` is group 10 in direction 6.
	const people: [Player, number, number, number, number][] = [
		[armed("swordman", "m", 2, 1), 80 + 6, 3, 236, 214],
		[armed("acolyte", "f", 2, 5), 96 + 7, 3, 150, 196],
		[armed("archer", "f", 4, 0), 88 + 6, 2, 176, 286],
		[{ ...armed("merchant", "m", 8, 3), weapon: undefined }, 7, 0, 470, 150],
		[{ ...armed("novice", "f", 3, 2), weapon: undefined }, 8 + 1, 1, 420, 226],
		[{ ...armed("thief", "m", 7, 6), weapon: undefined }, 8 + 7, 3, 70, 130],
		[{ ...armed("mage", "f", 8, 7), weapon: undefined }, 16 + 1, 0, 548, 300],
		[{ ...armed("novice", "m", 1, 0), weapon: undefined }, 16 + 7, 0, 500, 318],
		[armed("knight", "m", 3, 2), 0, 0, 350, 330],
		[armed("wizard", "f", 6, 4), 1, 0, 410, 352],
	];
	// As above, with the radius of the shadow as a last number; players have 11.
	const actors: [string, number, number, number, number, number][] = [
		["hv/raw/actors/actor_wolf", 16 + 2, 2, 330, 208, 20],
		["hv/raw/monsters/poring", 8 + 1, 4, 90, 236, 14],
		["hv/raw/monsters/poring", 7, 0, 46, 320, 16],
		["hv/raw/monsters/lunatic", 7, 0, 110, 352, 10],
		["hv/raw/monsters/fabre", 6, 0, 250, 366, 18],
		["hv/raw/actors/actor_spore", 1, 0, 262, 110, 13],
		["hv/raw/actors/actor_bat", 8 + 7, 1, 190, 96, 9],
		["hv/raw/actors/actor_skeleton", 1, 0, 372, 110, 11],
		["hv/raw/actors/actor_hostess", 0, 0, 540, 140, 11],
		["hv/raw/actors/actor_guard", 1, 0, 600, 190, 11],
		["hv/raw/actors/actor_merchant", 0, 0, 606, 372, 12],
	];
	const all = [
		...people.map(([p, a, f, x, y]) => ({ x, y, r: 11, draw: player(p, a, f) })),
		...actors.map(([n, a, f, x, y, r]) => ({ x, y, r, draw: actor(n, a, f) })),
	].sort((a, b) => a.y - b.y);
	// Shadows get a pass of their own, or a later one would darken a figure already drawn. Each
	// sits slightly above the feet, by 3 for a radius of 11.
	for (const one of all) shadow(one.x, one.y - Math.round(one.r * 0.3), one.r);
	for (const one of all) one.draw(c, one.x, one.y);
	await save("meadow", c, 2);
}
// The meadow does not go through `sheet`, so it has to check the wanted names itself.
if (!wanted.length || wanted.includes("meadow")) await meadow();
