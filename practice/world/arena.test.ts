/*
 * Plays the arena out in a small trial world. One case strikes another player with a weapon and
 * with a spell, on two maps; one follows a guest through the keeper's menu, a defeat and the
 * restart. Both build on the same setup of two armed players standing side by side. The last case
 * needs no world and reads the borrowed ground directly.
 */
import { expect, it } from "vitest";
import { goodsNamed } from "../rules/items";
import { skillKeyed } from "../rules/skills";
import { ARENA, withArena } from "./arena";
import { hurtPlayer } from "./fighting";
import { groundOf } from "./place";
import { type Trial, TrialWorld } from "./trial-world.fixture";
import { Person } from "./units";

const SWORD = { id: goodsNamed("Captain's Sabre").id, amount: 1, worn: 2 };
const BOLT = skillKeyed.get("mg_firebolt")!.number;

function meet(map: string): [TrialWorld, Trial, Trial] {
	const trial = new TrialWorld();
	const { maps } = trial.world.setting;
	// Without a map named izlude, withArena would hand the maps back unchanged, so the one trial
	// map stands in for it.
	Object.assign(maps, withArena({ izlude: maps.dovezave! }), { prt_in: maps.dovezave });
	// Each player gets a copy of the sabre, because worn is written on the item itself.
	const [one, other] = [30, 31].map((x) => trial.join(2, { x, y: 30 }, { map, bag: [{ ...SWORD }] })) as [Trial, Trial];
	trial.pass(100);
	return [trial, one, other];
}
const lost = ({ player }: Trial): number => player.maxHp - player.character.hp;

it.each([
	["in the arena", ARENA.map, true],
	["anywhere else", "dovezave", false],
])("%s blows and spells reach another player: %s", (_, map, reach) => {
	// A new world for each strike, or the damage of the blow would count for the spell as well.
	for (const strike of ["ActionRequest", "UseSkillToId"]) {
		const [trial, one, other] = meet(map);
		other.player.character.hp = other.player.maxHp;
		one.asks(strike, { target: other.player.id, action: 7, skill: BOLT, level: 1 });
		trial.pass(5000);
		expect(lost(other) > 0).toBe(reach);
	}
});

it("whoever falls in the arena wakes where they were let in", () => {
	const [trial, one] = meet(ARENA.map);
	const guest = trial.join(2, { x: 12, y: 20 }, { map: "dovezave" });
	trial.world.add(new Person(110_000_000, guest.player.place, { name: "Gate Keeper", role: "talk", at: [12, 22] }));
	trial.pass(50);
	guest.asks("NpcClicked", { npc: 110_000_000 });
	// The answers count from 1: the second one is "Masuk", which letIn compares with 0.
	for (const choice of [1, 1]) guest.asks("NpcSelectMenu", { npc: 110_000_000, choice });
	expect(guest.player.place.map).toBe(ARENA.map);
	// The striker has to be named, since the arena announces no fall without one.
	hurtPlayer(trial.world, guest.player, 1e6, one.player);
	expect(String(one.heard("ownChat").at(-1)?.text)).toContain("menewaskan");
	guest.asks("Restart", { type: 0 });
	const { place, x, y, fallen } = guest.player;
	expect({ map: place.map, x, y, fallen }).toEqual({ map: "dovezave", x: 12, y: 20, fallen: false });
});

it("the ring of the arena is open ground, with its barriers about it", () => {
	const { walkable, width } = groundOf(ARENA.map, { width: 268, height: 300 } as never);
	const isOpen = (x: number, y: number): boolean => Boolean(walkable[x + y * width]);
	expect([isOpen(ARENA.x, ARENA.y), isOpen(ARENA.x + 8, ARENA.y + 4)]).toEqual([true, false]);
});
