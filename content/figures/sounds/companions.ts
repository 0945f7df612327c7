// How homunculi sound. They look like wild creatures in other colours, but one knows one's own by its voice.

import type { Effect } from "../../sound/effects/effect";
import { both, leaves, type Moment, voice } from "./bodies";
import { cryOf, type Voice } from "./creatures";

/** In the order of their classes; each is `deep` times as high as when it was young. */
const FAMILIES: readonly (readonly [name: string, voice: (deep: number) => Voice])[] = [
	[
		"lif",
		(deep) => ({
			body: both(leaves, voice({ pitch: 880 * deep, mouth: 1.7, rough: 0.03, calls: 2, swoop: 0.7, bleat: 6 })),
			level: -5,
		}),
	],
	[
		"amistr",
		(deep) => ({
			body: voice({ pitch: 300 * deep, mouth: 1.25, rough: 0.4, calls: 2, swoop: 0.5, bleat: 11 }),
			level: -4,
		}),
	],
	[
		"filir",
		(deep) => ({ body: voice({ pitch: 1500 * deep, mouth: 2.3, rough: 0.04, calls: 3, swoop: 1.4 }), level: -6 }),
	],
	[
		"vanilmirth",
		(deep) => ({
			body: voice({ pitch: 420 * deep, mouth: 2, rough: 0.02, breath: 0.04, calls: 2, swoop: 2.2, drawl: 0.8 }),
			level: -4,
		}),
	],
];
const FIRST_CLASS = 6001;
/** How each group of classes adds to the family's name, and how deep its voice is. */
const AGES = [
	["", 1],
	["", 1],
	["_h", 0.86],
	["_h2", 0.74],
] as const;

/** The family's name in that of its sounds. Those of the later kinds have none, and cry as their wild kin do. */
function familyOf(homunculus: number): string | undefined {
	const place = homunculus - FIRST_CLASS;
	const age = AGES[Math.floor(place / FAMILIES.length)];
	return age && FAMILIES[place % FAMILIES.length]![0] + age[0];
}

/** What its action file names where that of its wild kin names another sound. Whoever looks elsewhere cries otherwise. */
export const cryFor =
	(homunculus: number) =>
	(sound: string, direction: number): string => {
		const family = familyOf(homunculus);
		const [, moment] = /_(attack|damage|die)\.wav$/.exec(sound) ?? [];
		if (!family || !moment) return sound;
		return `${family}_${moment === "attack" ? `attack${1 + (direction % 2)}` : "damage"}.wav`;
	};

const cry = (name: string, moment: Moment, who: Voice): Effect => cryOf(name, who, moment);

/** By the names in the companions' table. */
export const companionCries: readonly Effect[] = [...new Map(AGES)].flatMap(([age, deep]) =>
	FAMILIES.flatMap(([name, who]) => [
		cry(`${name}${age}_attack1`, "attack", who(deep)),
		cry(`${name}${age}_attack2`, "attack", who(deep * 1.12)),
		cry(`${name}${age}_damage`, "damage", who(deep)),
	]),
);
