/*
 * Plays new characters through their first steps in a trial world. One test takes each job from 1
 * to 6 by way of the guide's menu and looks at what lands in an empty bag; the other lets time
 * pass and compares what two idle players are told.
 */
import { expect, it } from "vitest";
import { characterData } from "../../src/data/jobs";
import { goodsNumbered, HAND, mayWear } from "../rules/items";
import { TrialWorld } from "./trial-world.fixture";
import { Person } from "./units";

const NPC = 110_000_000;

it.each([1, 2, 3, 4, 5, 6])("whoever takes up job %i is given a weapon for it, and can hold it at once", (job) => {
	const trial = new TrialWorld();
	const { player, asks, heard } = trial.join(0, undefined, { baseLv: 10, jobLv: 10, bag: [] });
	trial.world.add(new Person(NPC, player.place, { name: "Quill", role: "guide", at: [31, 31] }));
	trial.pass(50);
	const choose = (label: string): void => {
		// The whole option has to match here. A label that is not in the menu would be sent as 0.
		const lines = String(heard("dialogMenu").at(-1)!.text).split(":");
		asks("NpcSelectMenu", { npc: NPC, choice: lines.indexOf(label) + 1 });
	};
	asks("NpcClicked", { npc: NPC });
	choose("Pilih job");
	choose(characterData.jobName(job));
	const { character } = player;
	const given = character.bag.map((item) => goodsNumbered.get(item!.id)!);
	expect(character.job).toBe(job);
	expect(given.every((goods) => mayWear(character, goods))).toBe(true);
	// An empty bag would pass the check above, so this one also demands something that goes in a
	// hand.
	expect(given.some(({ location = 0 }) => location & HAND)).toBe(true);
});

it("who stands about at the very beginning is told how to begin", () => {
	const trial = new TrialWorld();
	const [lost, other] = [1, 2].map((baseLv) => trial.join(0, undefined, { baseLv }));
	trial.pass(15_000);
	const hints = [lost!, other!].map(({ heard }) => heard("ownChat").map(({ text }) => text));
	// Fifteen seconds bring the hint exactly once at level 1, and not at all at level 2.
	expect(hints).toEqual([["Tekan orang yang bertanda ! untuk bercakap, dan tekan tanah untuk berjalan."], []]);
});
