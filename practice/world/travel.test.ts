/*
 * Lets two players change maps in the same moment, once through a gate and once by restarting
 * after a fall, and checks that both reach the other map at distance 1, so the second is never put
 * on the first one's cell.
 */
import { expect, test } from "vitest";
import { hurtPlayer } from "./fighting";
import { distance } from "./place";
import { TrialWorld } from "./trial-world.fixture";

test("those who go through a gate together come out side by side, though neither has arrived yet", () => {
	const trial = new TrialWorld();
	const pair = [trial.join(0, { x: 30, y: 30 }), trial.join(0, { x: 30, y: 31 })];
	// With spanY 1 the gate at y 30 also takes whoever comes along row 31.
	const gate = { x: 33, y: 30, spanX: 0, spanY: 1, targetMap: "dovezave", targetX: 10, targetY: 10 };
	trial.world.place("prt_fild08")!.about.warps = [gate];
	for (const { asks, player } of pair) asks("WalkToXY", { to: { x: 33, y: player.y } });
	trial.pass(2000);
	const [one, other] = pair.map(({ player }) => player);
	expect([one!.place.map, other!.place.map, distance(one!, other!)]).toEqual(["dovezave", "dovezave", 1]);
});

test("those who fall together wake side by side", () => {
	const trial = new TrialWorld();
	const pair = [trial.join(0), trial.join(0, { x: 35, y: 30 })];
	// Both have fallen before either restarts.
	for (const { player } of pair) {
		player.character.home = { map: "dovezave", x: 10, y: 10 };
		hurtPlayer(trial.world, player, 9999);
	}
	for (const { asks } of pair) asks("Restart", { type: 0 });
	const [one, other] = pair.map(({ player }) => player);
	expect([one!.place.map, distance(one!, other!)]).toEqual(["dovezave", 1]);
});
