// Gives every map its music: our own by their mood, and those that only other servers have by their names.

import { writeTable } from "../output";
import { type Mood, TRACKS } from "../sound/shipped";
import { PLACES } from "../world/places";

const series = (name: string, from: number, to: number): string[] =>
	Array.from({ length: to - from + 1 }, (_, index) => `${name}${String(from + index).padStart(2, "0")}`);

const ELSEWHERE: Partial<Record<Mood, readonly string[]>> = {
	capital: ["prt_in"],
	meadow: series("prt_fild", 0, 11),
	forest: series("pay_fild", 1, 11),
	hills: series("mjolnir_", 1, 12),
	hearth: ["izlude_in", "geffen_in", "alberta_in", "payon_in01", "payon_in02", "payon_in03"],
	cave: [...series("pay_dun", 0, 4), ...series("prt_maze", 1, 3)],
	arena: [
		"pvp_2vs2",
		...["y", "n"].flatMap((ring) =>
			[1, 2, 3, 4, 5, 6, 7, 8].flatMap((row) => [1, 2, 3, 4, 5].map((place) => `pvp_${ring}_${row}-${place}`)),
		),
	],
};

/** Their music comes from the server that has these maps. */
const FOREIGN: Record<string, string> = {
	prt_church: "10.mp3",
	"1@xm_d": "997.mp3",
};

/** Towns with a piece that nobody else plays, whatever their mood. */
const OWN: Partial<Record<string, Mood>> = { morocc: "desert", aldebaran: "canals", yuno: "heights" };

const music: Record<string, string> = { ...FOREIGN };
for (const [mood, maps] of Object.entries(ELSEWHERE)) for (const map of maps) music[map] = TRACKS[mood as Mood].track;
for (const [map, { mood }] of Object.entries(PLACES)) music[map] = TRACKS[OWN[map] ?? mood].track;
writeTable("map-music", music);
