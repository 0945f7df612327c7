// Routes over the capital's ground, beside the same searches done by a well-known path finder for browser games.

import { readFileSync } from "node:fs";
import { fileURLToPath } from "node:url";
import EasyStar from "easystarjs";
import type { Measured } from "../../commands/measured";
import { parseCollision } from "./collision-file";
import type { CellGrid } from "./collision-grid";

const TOWN = fileURLToPath(new URL("../../assets/hv/maps/dovezave/dovezave.gat", import.meta.url));
const ROUTES = 200;
const LONGEST = 30;
/**
 * Odd, so that one time stands exactly in the middle of the sorted list: index 101 >> 1 = 50, with
 * fifty on either side.
 */
const ROUNDS = 101;

interface Trip {
	from: [number, number];
	to: [number, number];
}

/** Trips between free cells, the same in every run. */
function trips(grid: CellGrid): Trip[] {
	let seed = 7;
	const chance = (limit: number): number => {
		// The seed stays below 2^31, so its product with 48271 stays far below 2^53 and is exact.
		// The first call gives 7 * 48271 = 337897.
		seed = (seed * 48271) % 0x7fffffff;
		return seed % limit;
	};
	const found: Trip[] = [];
	while (found.length < ROUTES) {
		const from: [number, number] = [chance(grid.width), chance(grid.height)];
		// Each offset runs from -30 to 29, since chance(60) gives 0 to 59.
		const to: [number, number] = [from[0] + chance(2 * LONGEST) - LONGEST, from[1] + chance(2 * LONGEST) - LONGEST];
		if (!grid.isCellWalkable(...from) || !grid.isCellWalkable(...to)) continue;
		const route = routeOf(grid, { from, to });
		// The offset alone does not bound a route, as a detour may be much longer, so the length
		// of the route found decides. The loop ends only when all 200 trips are together.
		if (route && route.length > 1 && route.length <= LONGEST) found.push({ from, to });
	}
	return found;
}

/**
 * Turns cell numbers into world places at the cells' middles. With a halfW of 100, cell 10 becomes
 * -89.5, and adding 100 and rounding down gives 10 again.
 */
const routeOf = (grid: CellGrid, { from, to }: Trip) =>
	grid.findPath(
		from[0] + 0.5 - grid.halfW,
		from[1] + 0.5 - grid.halfH,
		to[0] + 0.5 - grid.halfW,
		to[1] + 0.5 - grid.halfH,
	);

function millisecondsPerRound(round: () => void): number {
	// These rounds go untimed, so that the engine has compiled the busy code before the clock
	// counts.
	for (let warming = 0; warming < 60; warming++) round();
	const times = Array.from({ length: ROUNDS }, () => {
		const start = performance.now();
		round();
		return performance.now() - start;
	});
	return times.sort((a, b) => a - b)[ROUNDS >> 1]!;
}

export default async function routes(): Promise<Measured[]> {
	const { log } = console;
	console.log = () => {};
	const grid = parseCollision(readFileSync(TOWN).buffer);
	console.log = log;
	const town = trips(grid);
	const ours = millisecondsPerRound(() => {
		for (const trip of town) routeOf(grid, trip);
	});

	const other = new EasyStar.js();
	other.setGrid(
		Array.from({ length: grid.height }, (_, y) =>
			Array.from({ length: grid.width }, (_, x) => (grid.isCellWalkable(x, y) ? 0 : 1)),
		),
	);
	// The grid above is built row by row, y before x, with 0 for a free cell and 1 for a blocked
	// one.
	other.setAcceptableTiles([0]);
	other.enableDiagonals();
	// Keeps to the same rule as our own search, where a diagonal needs both cells beside it;
	// otherwise the two would solve different tasks.
	other.disableCornerCutting();
	other.enableSync();
	const theirs = millisecondsPerRound(() => {
		for (const { from, to } of town) {
			other.findPath(...from, ...to, () => {});
			// findPath only queues a request; the search itself runs here, inside the measured
			// round.
			other.calculate();
		}
	});
	return [
		{ name: `${ROUTES} routes of up to ${LONGEST} cells in the capital`, value: ours, unit: "ms", reference: theirs },
	];
}
