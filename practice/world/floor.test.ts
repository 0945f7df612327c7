/*
 * Puts a sword down in one trial world, then starts others from a JSON copy of its people, so that
 * only what was written down can bring it back.
 */
import { expect, test, vi } from "vitest";
import type { People } from "../people";
import { FIRST_INDEX } from "./bag";
import { type Trial, TrialWorld } from "./trial-world.fixture";

const SWORD = { id: 1101, amount: 1, worn: 0, refine: 7 };

test("what was put down lies there once, also after the server was killed, and no longer than usual", () => {
	const trial = new TrialWorld();
	const one = trial.join(0, undefined, { bag: [{ ...SWORD }] });
	const keep = vi.spyOn(trial.world.setting, "keep");
	one.asks("DropItem", { index: FIRST_INDEX, amount: 1 });
	expect(keep).toHaveBeenCalled();

	const killed = (): People => JSON.parse(JSON.stringify(trial.people));
	const lies = ({ player }: Trial): object[] => [...player.place.items.values()].map(({ item }) => item);
	const next = new TrialWorld(killed());
	// Of the 60 seconds in `STAYS` 50 are gone, so the sword lies for 10 more and a pass of 11
	// outlasts them.
	next.now = trial.now + 50_000;
	const other = next.join(0);
	expect(lies(other)).toEqual([SWORD]);
	next.pass(11_000);
	expect([lies(other), next.people.shared?.floor]).toEqual([[], []]);

	// Taking it must strike out the note as well, or the next start would lay out a second sword.
	one.asks("TakeItem", { target: [...one.player.place.items.keys()][0] });
	expect(one.player.character.bag).toEqual([SWORD]);
	expect(lies(new TrialWorld(killed()).join(0))).toEqual([]);
});
