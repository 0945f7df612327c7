// How each creature sounds. Its action file names "<voice>_attack.wav" and so on; a move sound exists only where feet,
// wings or a wet belly can be heard.

import type { Effect } from "../../sound/effects/effect";
import { type Body, both, knocks, leaves, type Moment, spirit, voice, wings } from "./bodies";

/**
 * What cryOf turns into an effect. Only body is required; the rest fall back to the defaults in
 * cryOf.
 */
export interface Voice {
	/**
	 * Makes the layers for attack, damage and die, and for move as well when moves is absent.
	 */
	body: Body;
	/** It is heard when it walks. */
	moves?: Body;
	/**
	 * Left out, it becomes 0.07 in cryOf.
	 */
	room?: number;
	/**
	 * Left out, it becomes -4. cryOf then takes 1 off for damage and 9 off for move, so the
	 * skeleton at -4 walks at -13.
	 */
	level?: number;
	/** Squeezes short hard knocks, which would else be over before they are loud. */
	drive?: number;
}

/**
 * Modes are hertz, seconds and level. With a count of 1 there is no gap to share out, and knocks
 * divides by at least 1, so the blow starts near zero.
 */
const soft = knocks(
	[
		[150, 0.05, 1],
		[320, 0.03, 0.4],
	],
	{ attack: 1, damage: 1, die: 1, move: 1 },
);
/**
 * A step is two knocks 0.08 seconds apart, give or take the random shift, the second at 0.7 of the
 * first one's level.
 */
const hooves = knocks(
	[
		[118, 0.05, 1],
		[460, 0.025, 0.45],
	],
	{ attack: 2, damage: 1, die: 2, move: 2 },
);
const wetFeet = knocks(
	[
		[270, 0.045, 1],
		[790, 0.03, 0.6],
	],
	{ attack: 1, damage: 1, die: 1, move: 1 },
);
/**
 * Dying spreads 11 knocks over half a second, so they start about 0.05 seconds apart, and the last
 * has sunk to about 0.45 of its level.
 */
const bones = knocks(
	[
		[940, 0.07, 0.9],
		[2150, 0.05, 0.6],
		[3600, 0.03, 0.35],
	],
	{ attack: 4, damage: 3, die: 11, move: 2 },
);
const wood = knocks(
	[
		[260, 0.09, 1],
		[690, 0.06, 0.5],
		[1500, 0.03, 0.25],
	],
	{ attack: 2, damage: 1, die: 5, move: 1 },
);
/**
 * The low mode rings for 0.2 seconds while the dying blows come about 0.07 apart, so they run into
 * one another.
 */
const stone = knocks(
	[
		[78, 0.2, 1],
		[190, 0.12, 0.7],
		[640, 0.07, 0.35],
		[1700, 0.04, 0.2],
	],
	{ attack: 2, damage: 2, die: 8, move: 1 },
);
const shell = knocks(
	[
		[1350, 0.035, 0.9],
		[3100, 0.02, 0.5],
	],
	{ attack: 4, damage: 2, die: 5, move: 2 },
);

/**
 * The keys are the first part of the sound names, so renaming one renames its files. In index.ts
 * the entries of OWN come after these and replace those with the same path, such as wolf_attack.
 */
export const VOICES: Record<string, Voice> = {
	wolf: { body: voice({ pitch: 180, mouth: 0.95, rough: 0.6, breath: 0.15 }), level: -2 },
	rabbit: { body: voice({ pitch: 1350, mouth: 2.3, rough: 0.05 }), level: -6 },
	grub: { body: voice({ pitch: 140, mouth: 1.15, rough: 0.8, breath: 0.2, swoop: 0.4, drawl: 1.3 }), level: -5 },
	bat: { body: voice({ pitch: 2300, mouth: 3.4, calls: 3, breath: 0.2 }), level: -8 },
	mushroom: { body: both(voice({ pitch: 420, mouth: 1.5, rough: 0.1 }), soft), level: -5 },
	skeleton: { body: bones, moves: bones, level: -4 },
	chick: { body: voice({ pitch: 1900, mouth: 2.8, calls: 2, rough: 0.05 }), level: -6 },
	bee: { body: wings(215), moves: wings(190), level: -8 },
	frog: {
		body: voice({ pitch: 125, mouth: 1.25, calls: 3, rough: 0.7, swoop: -0.5, drawl: 0.9 }),
		moves: wetFeet,
		level: -4,
	},
	snake: { body: voice({ pitch: 260, mouth: 2.9, breath: 0.97, swoop: 0.3, drawl: 1.5 }), level: -6 },
	stump: { body: both(wood, voice({ pitch: 62, mouth: 0.8, rough: 1 })), moves: wood, level: -3, drive: 0.4 },
	crab: { body: shell, moves: shell, level: -5 },
	snail: { body: voice({ pitch: 230, mouth: 0.9, breath: 0.35, rough: 0.2, swoop: -0.7, drawl: 1.6 }), level: -7 },
	hedgehog: { body: voice({ pitch: 760, mouth: 1.9, calls: 4, breath: 0.3, swoop: 0.5 }), level: -6 },
	fox: { body: voice({ pitch: 520, mouth: 1.45, calls: 2, rough: 0.4 }), level: -4 },
	boar: {
		body: voice({ pitch: 92, mouth: 0.85, calls: 2, rough: 0.9, breath: 0.25, swoop: 1.6, drawl: 0.8 }),
		moves: hooves,
		level: -2,
	},
	ram: { body: voice({ pitch: 210, mouth: 1.05, rough: 0.6, swoop: 0.3, drawl: 1.5, bleat: 9 }), level: -3 },
	bloom: { body: both(leaves, voice({ pitch: 640, mouth: 1.3, rough: 0.1 })), level: -5 },
	wisp: { body: spirit, level: -6, room: 0.3 },
	boulder: { body: stone, moves: stone, room: 0.16, level: -2, drive: 0.5 },
	lady: { body: voice({ pitch: 340, mouth: 1.18, rough: 0.15, swoop: 0.6 }), level: -5 },
	man: { body: voice({ pitch: 150, mouth: 1, rough: 0.3, swoop: 0.5 }), level: -4 },
};

const MOMENTS: readonly Moment[] = ["attack", "damage", "die", "move"];

/** What a voice is heard with at one moment, under any name. */
export const cryOf = (
	name: string,
	{ body, moves, room = 0.07, level = -4, drive }: Voice,
	moment: Moment,
): Effect => ({
	name,
	room,
	decay: 0.25,
	drive,
	level: level + { attack: 0, damage: -1, die: 0, move: -9 }[moment],
	// The moment is handed on even to the separate walking body, because knocks looks up its
	// number of blows by it: bones gives 2 here, not 11.
	layers: (chance) => (moment === "move" && moves ? moves : body)(chance, moment),
});

/**
 * A voice without moves gets no move sound: the wolf yields three effects, the skeleton four.
 * Inside, voice is the entry of the table and hides the imported function of that name.
 */
export const cries: Effect[] = Object.entries(VOICES).flatMap(([name, voice]) =>
	MOMENTS.filter((moment) => moment !== "move" || voice.moves).map((moment) =>
		cryOf(`${name}_${moment}`, voice, moment),
	),
);
