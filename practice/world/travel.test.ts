import { expect, test } from "vitest";
import { distance } from "./place";
import { TrialWorld } from "./trial-world.fixture";

test("those who go through a gate together come out side by side, though neither has arrived yet", () => {
	const trial = new TrialWorld();
	const pair = [trial.join(0, { x: 30, y: 30 }), trial.join(0, { x: 30, y: 31 })];
	const gate = { x: 33, y: 30, spanX: 0, spanY: 1, targetMap: "dovezave", targetX: 10, targetY: 10 };
	trial.world.place("prt_fild08")!.about.warps = [gate];
	for (const { asks, player } of pair) asks("WalkToXY", { to: { x: 33, y: player.y } });
	trial.pass(2000);
	const [one, other] = pair.map(({ player }) => player);
	expect([one!.place.map, other!.place.map, distance(one!, other!)]).toEqual(["dovezave", "dovezave", 1]);
});
