// Routes over the collision grid: A* over eight neighbours that never cuts a wall's corner. A search runs on every tap
// and on every piece of a walk, so it keeps its numbers in arrays that stay with the grid and allocates only its result.

import type { CellGrid, GridCell, Waypoint } from "./collision-grid";

const STRAIGHT = 10;
const DIAGONAL = 14;
/** A search gives up after this many cells: a far place behind a long detour counts as out of reach. */
const MAX_POPS = 6000;
const START_RINGS = 6;
const GOAL_RINGS = 15;
const LAST_SEARCH = 4_000_000_000;

/** What the searches of one grid keep for each cell. Numbers of a cell count only if its stamp is the search's own. */
export interface RouteSearch {
	number: number;
	readonly stamps: Uint32Array;
	readonly costs: Uint32Array;
	readonly cameFrom: Int32Array;
}

// The open cells, as a binary heap shared by all grids. Among equal estimates the order of the heap decides, so these
// steps are behaviour: the same tap always gives the same route.
const heapEstimates = new Float64Array(MAX_POPS * 8 + 1);
const heapCells = new Int32Array(MAX_POPS * 8 + 1);
let heapSize = 0;

function push(estimate: number, cell: number): void {
	let at = heapSize++;
	while (at > 0) {
		const parent = (at - 1) >> 1;
		if (!(estimate < heapEstimates[parent]!)) break;
		heapEstimates[at] = heapEstimates[parent]!;
		heapCells[at] = heapCells[parent]!;
		at = parent;
	}
	heapEstimates[at] = estimate;
	heapCells[at] = cell;
}

function pop(): number {
	const top = heapCells[0]!;
	const size = --heapSize;
	const estimate = heapEstimates[size]!;
	let at = 0;
	for (;;) {
		let child = 2 * at + 1;
		if (child >= size) break;
		const right = child + 1;
		if (right < size && heapEstimates[right]! < heapEstimates[child]!) child = right;
		if (!(heapEstimates[child]! < estimate)) break;
		heapEstimates[at] = heapEstimates[child]!;
		heapCells[at] = heapCells[child]!;
		at = child;
	}
	heapEstimates[at] = estimate;
	heapCells[at] = heapCells[size]!;
	return top;
}

export function searchRoute(
	grid: CellGrid,
	startX: number,
	startZ: number,
	destX: number,
	destZ: number,
	goalRange?: number,
): Waypoint[] | null {
	const range = Number.isFinite(goalRange) && goalRange! > 0 ? goalRange! : 0;
	const start = grid.findNearestWalkableCell(
		Math.floor(startX + grid.halfW),
		Math.floor(startZ + grid.halfH),
		START_RINGS,
	);
	if (!start) return null;
	const tapped = { gx: Math.floor(destX + grid.halfW), gy: Math.floor(destZ + grid.halfH) };
	if (range) {
		if (grid.canTargetCell(start.gx, start.gy, tapped.gx, tapped.gy, range)) return [];
		const goal = searchCells(grid, start, tapped, range);
		return goal < 0 ? null : waypoints(grid, start, goal);
	}

	const end = grid.findNearestWalkableCell(tapped.gx, tapped.gy, GOAL_RINGS) ?? lastCellTowards(grid, start, tapped);
	const isHere = start.gx === end.gx && start.gy === end.gy;
	const goal = isHere ? end.gx + end.gy * grid.width : searchCells(grid, start, end, 0);
	if (goal < 0) return null;
	const route = isHere ? [waypoint(grid, goal)] : waypoints(grid, start, goal);
	const last = route[route.length - 1]!;
	if ((destX - last.x) ** 2 + (destZ - last.z) ** 2 <= 1) {
		last.x = destX;
		last.y = grid.getAltitude(destX, destZ);
		last.z = destZ;
	}
	return route;
}

/** The last walkable cell on the straight line to a place that has none near it. */
function lastCellTowards(grid: CellGrid, start: GridCell, goal: GridCell): GridCell {
	const steps = Math.max(Math.abs(goal.gx - start.gx), Math.abs(goal.gy - start.gy));
	let last = start;
	for (let step = 1; step <= steps; step++) {
		const gx = Math.round(start.gx + ((goal.gx - start.gx) * step) / steps);
		const gy = Math.round(start.gy + ((goal.gy - start.gy) * step) / steps);
		if (!grid.isCellWalkable(gx, gy)) break;
		last = { gx, gy };
	}
	return last;
}

function scratchOf(grid: CellGrid): RouteSearch {
	const count = grid.width * grid.height;
	const search = (grid.search ??= {
		number: 1,
		stamps: new Uint32Array(count),
		costs: new Uint32Array(count),
		cameFrom: new Int32Array(count),
	});
	if (++search.number >= LAST_SEARCH) {
		search.stamps.fill(0);
		search.number = 1;
	}
	return search;
}

/** The cell that ends the search, or -1. With a range that is the first from which the goal can be targeted. */
function searchCells(grid: CellGrid, start: GridCell, goal: GridCell, range: number): number {
	const { width, height, walkable } = grid;
	const { number, stamps, costs, cameFrom } = scratchOf(grid);
	const goalX = goal.gx;
	const goalY = goal.gy;
	const startCell = start.gx + start.gy * width;
	const goalCell = goalX + goalY * width;

	const costLeft = (x: number, y: number): number => {
		const dx = x < goalX ? goalX - x : x - goalX;
		const dy = y < goalY ? goalY - y : y - goalY;
		if (range) return STRAIGHT * Math.max(0, (dx > dy ? dx : dy) - range - 1);
		return dx > dy ? STRAIGHT * dx + 4 * dy : STRAIGHT * dy + 4 * dx;
	};
	let from = 0;
	let fromCost = 0;
	const reach = (cell: number, x: number, y: number, step: number): void => {
		const cost = fromCost + step;
		if (stamps[cell] === number && cost >= costs[cell]!) return;
		stamps[cell] = number;
		costs[cell] = cost;
		cameFrom[cell] = from;
		push(cost + costLeft(x, y), cell);
	};

	heapSize = 0;
	stamps[startCell] = number;
	costs[startCell] = 0;
	push(costLeft(start.gx, start.gy), startCell);
	for (let pops = 0; heapSize && pops < MAX_POPS; pops++) {
		from = pop();
		const x = from % width;
		const y = (from - x) / width;
		if (range ? grid.canTargetCell(x, y, goalX, goalY, range) : from === goalCell) return from;
		fromCost = costs[from]!;
		const up = y + 1 < height && walkable[from + width] === 1;
		const down = y > 0 && walkable[from - width] === 1;
		const right = x + 1 < width && walkable[from + 1] === 1;
		const left = x > 0 && walkable[from - 1] === 1;
		// This order, too, decides between routes of equal cost.
		if (up) reach(from + width, x, y + 1, STRAIGHT);
		if (down) reach(from - width, x, y - 1, STRAIGHT);
		if (right) reach(from + 1, x + 1, y, STRAIGHT);
		if (left) reach(from - 1, x - 1, y, STRAIGHT);
		if (up && right && walkable[from + width + 1]) reach(from + width + 1, x + 1, y + 1, DIAGONAL);
		if (up && left && walkable[from + width - 1]) reach(from + width - 1, x - 1, y + 1, DIAGONAL);
		if (down && right && walkable[from - width + 1]) reach(from - width + 1, x + 1, y - 1, DIAGONAL);
		if (down && left && walkable[from - width - 1]) reach(from - width - 1, x - 1, y - 1, DIAGONAL);
	}
	return -1;
}

function waypoints(grid: CellGrid, start: GridCell, goal: number): Waypoint[] {
	const { cameFrom } = grid.search!;
	const startCell = start.gx + start.gy * grid.width;
	const route: Waypoint[] = [];
	for (let cell = goal; cell !== startCell; cell = cameFrom[cell]!) route.push(waypoint(grid, cell));
	return route.reverse();
}

function waypoint(grid: CellGrid, cell: number): Waypoint {
	const gx = cell % grid.width;
	const x = gx + 0.5 - grid.halfW;
	const z = (cell - gx) / grid.width + 0.5 - grid.halfH;
	return { x, y: grid.getAltitude(x, z), z };
}
