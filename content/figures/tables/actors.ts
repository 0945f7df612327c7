// Which sprite each server unit that is not a player is drawn with, by its class.

/** Monsters: sprite, and the classes that look like it. */
const MONSTERS: Record<string, readonly number[]> = {
	actor_wolf: [1013],
	actor_spore: [1014],
	actor_bat: [1005],
	actor_skeleton: [1076],
};

const TOWNSFOLK: Record<string, readonly number[]> = {
	actor_hostess: [112, 113, 114, 115, 116, 117],
	actor_guard: [105],
	actor_merchant: [83],
};

export const actorAssets = (): Record<string, string> =>
	Object.fromEntries(
		Object.entries({ ...MONSTERS, ...TOWNSFOLK }).flatMap(([sprite, classes]) =>
			classes.map((one) => [one, sprite] as const),
		),
	);
