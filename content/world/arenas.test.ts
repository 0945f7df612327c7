/*
 * Holds the arena patches to the counts and types of runs listed here, and to the sizes of the
 * towns in PLACES. A changed ring, gate or town map therefore shows up here.
 */
import { expect, test } from "vitest";
import { arenaCollision } from "./arenas";
import { PLACES } from "./places";

// The servers' own tables fix how many runs each patch has and which types they use.
test.each([
	["p0", 20, [3]],
	["p1", 2, [3]],
	["p2", 423, [0, 1]],
	["p3", 340, [1, 2, 3]],
	["p4", 2, [3]],
	["p5", 99, [0, 1]],
] as const)("arena patch %s has its runs, in order and inside its map", (id, count, types) => {
	const { width, height, runs } = arenaCollision().patches[id];
	expect(runs.length).toBe(count);
	expect([...new Set(runs.map((run) => run[2]))].sort()).toEqual(types);
	runs.forEach(([start, long], k) => {
		expect(long).toBeGreaterThan(0);
		// This proves order and lack of overlap together; the last run is held to the map's cell
		// count, 6400 for p0.
		expect(start + long).toBeLessThanOrEqual(runs[k + 1]?.[0] ?? width * height);
	});
});

test("an arena is as large as the town whose map it borrows", () => {
	const { patches } = arenaCollision();
	for (const [id, town] of [
		["p2", "dovezave"],
		["p3", "izlude"],
		["p4", "payon"],
		["p5", "alberta"],
	] as const)
		expect([patches[id].width, patches[id].height]).toEqual([PLACES[town].width, PLACES[town].height]);
});
