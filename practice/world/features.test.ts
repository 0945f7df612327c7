// A feature made up for these tests: a bench on which people share what they have.

import { expect, it } from "vitest";
import type { Item } from "../people";
import type { Feature } from "./features";
import { hurtCreature } from "./fighting";
import { TrialWorld } from "./trial-world.fixture";
import type { Player } from "./units";

declare module "../people" {
	interface Shared {
		bench?: { carved: string[] };
	}
}
declare module "./units" {
	interface Player {
		sitsWith?: Player | undefined;
	}
}

/**
 * `carved` lies in the shared state and is kept with it, while `sitsWith` hangs on the player and
 * lasts only as long as the sitting. Only whoever makes the gesture gets a `sitsWith`; the other's
 * stays unset.
 */
const bench: Feature = {
	keeps: { bench: (kept) => kept ?? { carved: [] } },
	answers: {
		Emotion: (world, player, { emotion }) => {
			// False passes the question on, so other gestures are still shown as usual.
			if (emotion !== 7) return false;
			player.sitsWith = [...world.players.values()].find((other) => other !== player);
			// `push` gives the new length, at least 1 and so never false: the question ends here.
			return world.shared.bench!.carved.push(player.character.name);
		},
	},
	holds: ({ sitsWith }) => Boolean(sitsWith),
	gained(_, shares) {
		// Goes through a copy, because a partner added to the map during the loop would be visited
		// as well. `set` replaces what the partner had: 10 for one becomes 5 for each.
		for (const [player, { base, job }] of [...shares])
			if (player.sitsWith) {
				const half = { base: base / 2, job: job / 2 };
				shares.set(player, half).set(player.sitsWith, half);
			}
	},
	// Names who gets the find instead; undefined when nobody shares the bench.
	found: (_, { sitsWith }) => sitsWith,
	lost(watcher, unit) {
		if (watcher.sitsWith === unit) watcher.sitsWith = undefined;
	},
	forgets(world, { name }) {
		const { carved } = world.shared.bench!;
		carved.splice(carved.indexOf(name), 1);
	},
};

it("is asked first, shares what is gained and found, and notices who goes", () => {
	const trial = new TrialWorld(undefined, bench);
	const [one, other] = [trial.join(0), trial.join(0)];
	trial.pass(50);
	one.asks("Emotion", { emotion: 3 });
	expect(other.heard("ZC_EMOTION")).toHaveLength(1);
	// Still one: the bench took this gesture, so it was never shown.
	one.asks("Emotion", { emotion: 7 });
	expect(other.heard("ZC_EMOTION")).toHaveLength(1);
	one.asks("WalkToXY", { to: { x: 33, y: 33 } });
	// `holds` keeps whoever sits from walking off.
	expect(one.player.walk).toBeUndefined();

	const creature = trial.creature("Poring", { x: 31, y: 30 });
	hurtCreature(trial.world, creature, creature.hp, one.player);
	const expOf = ({ character }: Player): number => character.baseExp;
	expect(expOf(one.player)).toBeGreaterThan(0);
	expect(expOf(other.player)).toBe(expOf(one.player));

	const leaf: Item = { id: 909, amount: 3, worn: 0 };
	trial.world.drop(one.player.place, one.player, leaf);
	// The creature may have dropped things too; a map keeps the order of adding, so the last is
	// the leaf.
	const [thing] = [...one.player.place.items.values()].slice(-1);
	one.asks("TakeItem", { target: thing!.id });
	expect(other.player.character.bag).toContainEqual(leaf);

	// Leaving reaches `lost`, which clears `sitsWith`, and so nothing holds the one who stays.
	trial.world.leave(other.player);
	expect(trial.world.isHeldUp(one.player)).toBe(false);
});

it("keeps what belongs to nobody alone, beside what no feature knows, until whose it was is deleted", () => {
	// This first world only lends its people; the next is built on them, with a `well` that no
	// feature has declared.
	const { people } = new TrialWorld();
	people.shared = { well: "deep" } as object;
	const trial = new TrialWorld(people, bench);
	const { player, asks } = trial.join(0);
	const { name } = player.character;
	trial.join(0);
	asks("Emotion", { emotion: 7 });
	// Through JSON and back, so that only what can be written down reaches the later world.
	const later = new TrialWorld(JSON.parse(JSON.stringify(people)), bench).world;
	expect(later.shared).toMatchObject({ well: "deep", bench: { carved: [name] } });
	// The name is found in capitals too.
	later.forget(later.someone(name.toUpperCase())!.character);
	expect(later.shared.bench!.carved).toEqual([]);
});

it("may fail for one player, and everybody else's game goes on", () => {
	// Throws for job 5 alone, so the other player runs through the same hooks unharmed.
	const fails = (_: unknown, { character }: Player): void => {
		if (character.job === 5) throw new Error("no such thing");
	};
	const trial = new TrialWorld(undefined, { beat: fails, leaves: fails, ends: fails });
	const { world } = trial;
	const faults: unknown[] = [];
	world.setting.stumbles = (error) => faults.push(error);
	const [unlucky, other] = [trial.join(5), trial.join(0)];
	// Both fall due together and the failing one was set first; the walk must start all the same.
	world.later(50, () => fails(world, unlucky.player));
	world.later(50, () => other.asks("WalkToXY", { to: { x: 33, y: 33 } }));
	trial.pass(3000);
	expect(other.player).toMatchObject({ x: 33, y: 33 });
	// `leaves` throws here, yet the player has to vanish for the other and be gone from the world.
	world.leave(unlucky.player);
	expect(other.heard("vanish")).toContainEqual({ id: unlucky.player.id, reason: 0 });
	expect([...world.players.values()]).toEqual([other.player]);
	// The beat fails again and again while time passes, and each fault is handed to `stumbles`
	// instead of stopping the game.
	expect(faults.length).toBeGreaterThan(3);
});
