/*
 * Plays weddings through the registrar's menus as two clients would, with a new world, a registrar
 * and two players for each test. One names the other, the other accepts from their own menu, and
 * two pages later they are married. The tests also follow the ways this can fail or end: a partner
 * who leaves, one who is unfit, a divorce and a closed talk.
 */
import { beforeEach, expect, it } from "vitest";
import { marriageOf, WEDDING_RING } from "./marriages";
import { type Trial, TrialWorld } from "./trial-world.fixture";
import { Person } from "./units";

const NPC = 110_000_000;
const WEDDING_DRESS = 4096;

let trial: TrialWorld;
let seri: Trial;
let budi: Trial;

const nameOf = ({ player }: Trial): string => player.character.name;

/** Goes to the registrar and chooses a line of the menu. */
function choose({ asks, heard }: Trial, label: string): void {
	asks("NpcClicked", { npc: NPC });
	const lines = String(heard("dialogMenu").at(-1)!.text).split(":");
	expect(lines).toContain(label);
	// The menu arrives as one string split by colons, and choices count from 1, so the first line
	// is choice 1.
	asks("NpcSelectMenu", { npc: NPC, choice: lines.indexOf(label) + 1 });
}
function names(one: Trial, name: string): string {
	choose(one, "Mahu berkahwin");
	one.asks("NpcNextClicked", { npc: NPC });
	one.asks("NpcStringInput", { npc: NPC, value: name });
	return String(one.heard("dialog").at(-1)!.text);
}
const read = ({ asks }: Trial, pages: number): void => {
	for (let page = 0; page < pages; page++) asks("NpcNextClicked", { npc: NPC });
};
const rings = ({ player }: Trial): number => player.character.bag.filter((item) => item?.id === WEDDING_RING).length;

beforeEach(() => {
	trial = new TrialWorld();
	seri = trial.join(1);
	// The registrar needs a place to stand on, so one player has to join before he can be added.
	const { place } = seri.player;
	trial.world.add(new Person(NPC, place, { name: "Barnaby Troth", role: "talk", at: [31, 31] }));
	budi = trial.join(2);
	trial.pass(50);
});

it("marries two who name each other, once, and gives each a ring", () => {
	names(seri, nameOf(budi));
	expect(budi.heard("ownChat").at(-1)!.text).toContain(nameOf(seri));
	choose(budi, `Ya, dengan ${nameOf(seri)}`);
	// The ceremony pauses twice before anything is settled.
	read(budi, 2);
	expect([marriageOf(trial.world, seri.player.character), rings(seri), rings(budi)]).toMatchObject([{}, 1, 1]);
	expect(seri.player.options & WEDDING_DRESS).toBe(WEDDING_DRESS);
	// Runs just past the 120,000 ms for which the dress is worn.
	trial.pass(120_050);
	expect(seri.player.options & WEDDING_DRESS).toBe(0);
	const third = trial.join(1);
	trial.pass(50);
	expect(names(third, nameOf(seri))).toContain("sudah ada dalam buku");
	choose(seri, "Berpisah");
	// The second line of the question is the one that confirms.
	seri.asks("NpcSelectMenu", { npc: NPC, choice: 2 });
	// Seri asked for the divorce, so looking at Budi shows that it ends for both.
	expect(marriageOf(trial.world, budi.player.character)).toBeUndefined();
});

it("marries nobody to somebody who has left or changed their mind meanwhile", () => {
	names(seri, nameOf(budi));
	choose(budi, `Ya, dengan ${nameOf(seri)}`);
	// Seri goes after Budi has accepted but before the pages are read, which only the check at the
	// end of the ceremony can notice.
	trial.world.leave(seri.player);
	read(budi, 2);
	expect([marriageOf(trial.world, budi.player.character), rings(budi)]).toEqual([undefined, 0]);
});

it.each([
	["a novice who has just begun", () => (budi.player.character.baseLv = 5)],
	["a child", () => (budi.player.character.baby = true)],
])("doesn't marry %s", (_, change) => {
	// The flaw is in the one who is named, so the registrar refuses only after hearing the name.
	change();
	names(seri, nameOf(budi));
	expect(seri.player.promised).toBeUndefined();
});

it("shows who speaks, and nobody once the talk is over", () => {
	names(seri, "Nobody");
	// The second picture belongs to the refusal, since no player has that name.
	expect(seri.heard("cutin").map(({ name }) => name)).toEqual(["wedding_bomars01", "wedding_bomars02"]);
	seri.asks("NpcCloseClicked", { npc: NPC });
	trial.pass(50);
	expect(seri.heard("cutin").at(-1)).toMatchObject({ position: 255 });
});
