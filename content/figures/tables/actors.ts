// Which sprite each server unit that is not a player is drawn with, by its class. The three creatures that the client
// knows by itself are missing.

const span = (from: number, to: number): number[] => Array.from({ length: to - from + 1 }, (_, i) => from + i);

/** Monsters: sprite, and the classes that look like it. */
const MONSTERS: Record<string, readonly number[]> = {
	actor_poring_amber: [1113],
	actor_poring_moss: [1031],
	actor_chick: [1049, 1050],
	actor_bee: [1004],
	actor_frog: [1012, 1034],
	actor_snake: [1025, 1030, 1037],
	actor_stump: [1010, 1033],
	actor_crab: [1073, 1066],
	actor_snail: [1094],
	actor_hedgehog: [1103],
	actor_fox: [1180],
	actor_boar: [1166, 1167],
	actor_ram: [1060],
	actor_bloom: [1020, 1118],
	actor_spore: [1014, 1077, 1084, 1085, 1182],
	actor_wolf: [1013, 1106],
	actor_bat: [1005, 1111],
	actor_wisp: [1179],
	actor_skeleton: [1076, 1016, 1028, 1152],
	actor_golem: [1040],
};

const TOWNSFOLK: Record<string, readonly number[]> = {
	actor_hostess: span(112, 117),
	actor_guard: [56, 65, 89, 105, 106, 107],
	actor_merchant: [58, 59, 72, 73, 82, 83, 84],
	actor_smith: [63, 86],
	actor_priestess: [60, 78],
	actor_scholar: [57, 64, 88, 91],
	actor_apothecary: [71, 87],
	actor_minstrel: [51],
	actor_dancer: [70],
	actor_elder: [54, 55, 61, 85, 110],
	actor_king: [52],
	actor_granny: [707],
	actor_grocer: [708],
	actor_brother: [709],
};

/** Everybody else in town is one of these, so that nobody stands about as a box. */
const PASSERS_BY = [
	"actor_townsman",
	"actor_maiden",
	"actor_farmer",
	"actor_matron",
	"actor_elder",
	"actor_florist",
	"actor_merchant",
] as const;
const HIDDEN = 111;

export const actorAssets = (): Record<string, string> => ({
	...Object.fromEntries(
		[...span(46, 125), ...span(700, 999)]
			.filter((one) => one !== HIDDEN)
			.map((one) => [one, PASSERS_BY[one % PASSERS_BY.length]]),
	),
	...Object.fromEntries(
		Object.entries({ ...MONSTERS, ...TOWNSFOLK }).flatMap(([sprite, classes]) => classes.map((one) => [one, sprite])),
	),
});
