/*
 * Checks the ground grid on small maps drawn as text: heights and rays, walkable and targetable
 * cells, routes, and patches laid over a file's cell types. Drawn rows go straight into a
 * CellGrid, while the patch tests send file bytes through parseCollision. Route cases are written
 * in cells, turned into world points for findPath and back into cells to compare. On a 20 by 20
 * map, world point 0.5, 0.5 is the centre of cell 10,10.
 */
import { beforeAll, describe, expect, it, vi } from "vitest";
import type { CollisionPatches } from "../data/map-art";
import { parseCollision } from "./collision-file";
import { CellGrid, type CollisionGrid } from "./collision-grid";
import { collisionFile } from "./map-files.fixture";

beforeAll(() => {
	vi.spyOn(console, "log").mockImplementation(() => {});
});

/**
 * Shallow water can be walked on; a gap can't, but unlike a wall it lets shots pass.
 */
const TYPES: Record<string, number> = { ".": 0, "#": 1, "~": 3, _: 5 };

/** A flat grid drawn row by row from y 0: ground, walls (#), shallow water (~) and gaps (_). */
function drawn(rows: string[], height: (x: number, y: number) => number = () => 0): CollisionGrid {
	// The first row sets the width, so all rows must be equally long.
	const width = rows[0]!.length;
	const cells = rows.flatMap((row, y) =>
		[...row].flatMap((sign, x) => [
			height(x, y),
			height(x + 1, y),
			height(x, y + 1),
			height(x + 1, y + 1),
			TYPES[sign]!,
		]),
	);
	return new CellGrid(width, rows.length, Float32Array.from(cells));
}

const open = (size: number): string[] => Array.from({ length: size }, () => ".".repeat(size));

/**
 * Copies the rows before changing them, so a map shared by several tests, like `field`, stays
 * open.
 */
function withCells(rows: string[], sign: string, ...cells: [number, number][]): string[] {
	const changed = rows.map((row) => [...row]);
	for (const [x, y] of cells) changed[y]![x] = sign;
	return changed.map((row) => row.join(""));
}

/** Walks between the centres of two cells, moved by the offsets, and gives the cells of the route. */
function route(grid: CollisionGrid, from: [number, number], to: [number, number], range?: number): string | null {
	const way = grid.findPath(
		from[0] + 0.5 - grid.halfW,
		from[1] + 0.5 - grid.halfH,
		to[0] + 0.5 - grid.halfW,
		to[1] + 0.5 - grid.halfH,
		range,
	);
	// An empty string means already there; null means no route.
	return way?.map(({ x, z }) => `${Math.floor(x + grid.halfW)},${Math.floor(z + grid.halfH)}`).join(" ") ?? null;
}

describe("the ground's height", () => {
	const slope = drawn(open(4), (x) => x * x);

	it("is blended within a cell, continues the last cells' slope and is 0 outside", () => {
		// Corner heights are 0, 1, 4, 9 and 16. At 0.5 the point is halfway between 4 and 9, so
		// 6.5. At 1.5 it lies in the last column, which continues the slope before it: 4 + 5 * 1.5
		// = 11.5, not 12.5.
		const heights = [-2, -1.5, 0.5, 1.5, 2, -2.1].map((x) => slope.getAltitude(x, 0));
		expect(heights).toEqual([0, 0.5, 6.5, 11.5, 0, 0]);
	});

	it("stops a ray where it first meets the ground", () => {
		// Falling 0.8 per length from 10 to 2 takes 10 lengths, and 0.6 * 10 puts the hit at x 6.
		// The height is exact because it is read from the ground, not from the ray.
		const hit = drawn(open(20), () => 2).raycast(0, 10, 0, 0.6, -0.8, 0)!;
		expect(hit.t).toBeCloseTo(10, 2);
		expect([hit.x, hit.y]).toEqual([expect.closeTo(6, 2), 2]);
		expect(slope.raycast(0, 10, 0, 0, 1, 0)).toBeNull();
	});
});

describe("the cells", () => {
	it("are walked, blocked or shot over by their type", () => {
		const grid = drawn([".#~_", "...."]);
		expect([0, 1, 2, 3, 4].map((x) => grid.isCellWalkable(x, 0))).toEqual([true, false, true, false, false]);
		const range = (...line: [number, number, number, number]) => grid.canTargetCell(...line, 9);
		// The last line starts on the wall itself: only cells after the start are tested. The
		// third joins neighbours, which needs no line at all.
		expect([range(0, 0, 2, 0), range(2, 0, 0, 0), range(2, 0, 2, 1), range(1, 0, 3, 0)]).toEqual([
			false,
			false,
			true,
			true,
		]);
	});

	it("are in range by the map server's measure", () => {
		const grid = drawn(open(9));
		// 2 - 0.1 rounds down to 1, in range; the root of 5 less 0.1 rounds down to 2, out of
		// range.
		expect([grid.isCellInTargetRange(4, 4, 6, 4, 1), grid.isCellInTargetRange(4, 4, 6, 5, 1)]).toEqual([true, false]);
	});

	it("are shot through on the same cells from both ends", () => {
		const wall = (x: number, y: number) => drawn(withCells(open(9), "#", [x, y]));
		// The cells between 0,4 and 4,2. Walked from the other end without swapping, a slanted
		// line could round to different ones.
		for (const [x, y] of [
			[1, 3],
			[2, 3],
			[3, 2],
		] as const) {
			expect(wall(x, y).canTargetCell(0, 4, 4, 2, 9)).toBe(false);
			expect(wall(x, y).canTargetCell(4, 2, 0, 4, 9)).toBe(false);
		}
		expect(wall(2, 4).canTargetCell(0, 4, 4, 2, 9)).toBe(true);
	});

	it("are searched ring by ring, lower rows first", () => {
		const rows = withCells(
			Array.from({ length: 30 }, () => "#".repeat(30)),
			".",
			[9, 11],
			[11, 9],
			[25, 10],
		);
		const grid = drawn(rows);
		expect(grid.findNearestWalkableCell(10, 10)).toEqual({ gx: 11, gy: 9 });
		// A radius of 0 counts as the default 10. From 14,22 even the nearest free cell is 11
		// rings away.
		expect([grid.findNearestWalkableCell(14, 10, 0), grid.findNearestWalkableCell(14, 22)]).toEqual([
			{ gx: 11, gy: 9 },
			null,
		]);
	});
});

describe("a route", () => {
	const field = open(20);

	it.each([
		["over open ground", field, [13, 11], "11,10 12,10 13,11"],
		["around a wall's corner", withCells(field, "#", [11, 10]), [12, 11], "10,11 11,11 12,11"],
		["to the free cell next to a tapped wall", withCells(field, "#", [12, 10]), [12, 10], "11,9"],
	] as const)("leads %s", (_where, rows, to, cells) => {
		expect(route(drawn([...rows]), [10, 10], [...to])).toBe(cells);
	});

	it("ends exactly where the player tapped", () => {
		expect(drawn(field).findPath(0.5, 0.5, 3.9, 0.1)!.at(-1)).toEqual({ x: 3.9, y: 0, z: 0.1 });
		// Both points lie in cell 10,10, yet the route still holds the tapped point.
		expect(drawn(field).findPath(0.5, 0.5, 0.9, 0.1)).toEqual([{ x: 0.9, y: 0, z: 0.1 }]);
	});

	it("stays out of a wall when the free cell next to the tapped point is the player's own", () => {
		const room = withCells(
			Array.from({ length: 20 }, () => "#".repeat(20)),
			".",
			[10, 10],
		);
		// The only free cell is five rings from the tapped one; the route must end there, not at
		// 5.5.
		expect(drawn(room).findPath(0.5, 0.5, 5.5, 0.5)).toEqual([{ x: 0.5, y: 0, z: 0.5 }]);
	});

	it("is refused to who is walled in, and to a place too far around", () => {
		expect(
			route(
				drawn(
					withCells(
						Array.from({ length: 20 }, () => "#".repeat(20)),
						".",
						[1, 1],
					),
				),
				[10, 10],
				[1, 1],
			),
		).toBeNull();
		// Row 80 is open only at its last column. From column 5 the way around exists but is too
		// long; from column 150 the gap is 9 cells off.
		const moat = open(160).map((row, y) => (y === 80 ? `${"#".repeat(159)}.` : row));
		expect(route(drawn(moat), [5, 70], [5, 90])).toBeNull();
		expect(route(drawn(moat), [150, 78], [150, 82])).not.toBeNull();
	});

	it("to a target ends at the first cell that reaches it", () => {
		const grid = drawn(withCells(field, "#", [15, 10]));
		expect(route(grid, [13, 10], [15, 10], 2)).toBe("");
		// From 12,10 the distance 3 less 0.1 rounds down to 2; from 11,10 it would be 3. The
		// target may be a wall, since a line ends there before testing its type.
		expect(route(grid, [5, 10], [15, 10], 2)!.split(" ").at(-1)).toBe("12,10");
		expect(route(grid, [14, 10], [16, 10], 0)).not.toBe("");
	});
});

describe("an arena's own cell types", () => {
	const file = collisionFile(2, [1, 1, 1, 1]);
	// Each run is a first cell, a count and a type, with cells numbered row by row.
	const patches = (runs: number[][], width = 2): CollisionPatches => ({
		maps: { arena: "p" },
		patches: { p: { width, height: 2, runs } },
	});
	const walkable = (grid: CollisionGrid) => [0, 1, 2, 3].map((cell) => grid.isCellWalkable(cell % 2, cell >> 1));

	it("lie over the file's, later ones over earlier ones, and only on that map", () => {
		const runs = [
			[1, 3, 0],
			[3, 1, 5],
		];
		expect(walkable(parseCollision(file, "arena", patches(runs)))).toEqual([false, true, true, false]);
		// Plain objects inherit a "constructor", so a lookup that took inherited names would find
		// something for this map.
		expect(walkable(parseCollision(file, "constructor", patches(runs)))).toEqual([false, false, false, false]);
	});

	// In turn: no cells, a start below 0, a type above 6, an end past the fourth cell, and a
	// fraction.
	it.each([[[0, 0, 0]], [[-1, 1, 0]], [[0, 1, 7]], [[3, 2, 0]], [[0.5, 1, 0]]])(
		"are refused when a run is %j",
		(run) => {
			// The valid run in front shows that later runs are checked too.
			expect(() => parseCollision(file, "arena", patches([[0, 1, 0], run]))).toThrow(
				"Invalid server collision run for arena",
			);
		},
	);

	it("are refused on a map of another size", () => {
		expect(() => parseCollision(file, "arena", patches([], 3))).toThrow(
			"Server collision dimensions do not match arena",
		);
	});
});
