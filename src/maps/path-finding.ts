// Routes over the collision grid: A* over eight neighbours that never cuts a wall's corner. A search runs on every tap
// and on every piece of a walk, so it keeps its numbers in arrays that stay with the grid and allocates only its result.

import type { CellGrid, Waypoint } from "./collision-grid";

/** A search gives up after this many cells: a far place behind a long detour counts as out of reach. */
const MAX_POPS = 6000;
/** Estimates are whole numbers of this part of a cost, since a range need not be whole. */
const FINENESS = 1024;
const START_RINGS = 6;
const GOAL_RINGS = 15;

// The open cells, as a binary heap shared by all grids. Among equal estimates the order of the heap decides, so these
// steps are behaviour: the same tap always gives the same route.
const heapEstimates = new Int32Array(MAX_POPS * 8 + 1);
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
		// The right one if it is less, without a branch that no processor could foresee. Past the end lies the moved
		// estimate itself, which ends the loop.
		child += (heapEstimates[child + 1]! - heapEstimates[child]!) >>> 31;
		if (!(heapEstimates[child]! < estimate)) break;
		heapEstimates[at] = heapEstimates[child]!;
		heapCells[at] = heapCells[child]!;
		at = child;
	}
	heapEstimates[at] = estimate;
	heapCells[at] = heapCells[size]!;
	return top;
}

/** The eight ways out of a cell: up, down, right, left, then the diagonals. Their order decides between equal routes. */
const STEP_X = Int32Array.of(0, 0, 1, -1, 1, -1, 1, -1);
const STEP_Y = Int32Array.of(1, -1, 0, 0, 1, 1, -1, -1);
const STEP_COST = Int32Array.of(10, 10, 10, 10, 14, 14, 14, 14);

/** The ways open from every cell, one bit each. A diagonal needs both cells beside it, so that it cuts no corner. */
function exitsOf({ width, height, walkable }: CellGrid): Uint8Array {
	const exits = new Uint8Array(width * height);
	for (let cell = 0, y = 0; y < height; y++)
		for (let x = 0; x < width; x++, cell++) {
			const up = y + 1 < height ? walkable[cell + width]! : 0;
			const down = y > 0 ? walkable[cell - width]! : 0;
			const right = x + 1 < width ? walkable[cell + 1]! : 0;
			const left = x > 0 ? walkable[cell - 1]! : 0;
			const upRight = up & right && walkable[cell + width + 1]!;
			const upLeft = up & left && walkable[cell + width - 1]!;
			const downRight = down & right && walkable[cell - width + 1]!;
			const downLeft = down & left && walkable[cell - width - 1]!;
			const straight = up | (down << 1) | (right << 2) | (left << 3);
			exits[cell] = straight | (upRight << 4) | (upLeft << 5) | (downRight << 6) | (downLeft << 7);
		}
	return exits;
}

/**
 * The ways worth trying from a cell, by the way that led there and by the ways open from it. What the cell before
 * reaches as cheaply without the detour was settled when the search stood there.
 */
const WAYS_ON = Uint8Array.from({ length: 8 * 256 }, (_, index) => waysOn(index >> 8, index & 255));

function waysOn(came: number, open: number): number {
	const isOpen = (x: number, y: number): boolean =>
		STEP_X.some((stepX, way) => stepX === x && STEP_Y[way] === y && Boolean(open & (1 << way)));
	let ways = open;
	for (let way = 0; way < 8; way++) {
		// Seen from the cell before.
		const x = STEP_X[came]! + STEP_X[way]!;
		const y = STEP_Y[came]! + STEP_Y[way]!;
		const isBeside = Math.abs(x) + Math.abs(y) <= 1;
		const isAcross = Math.abs(x) === 1 && Math.abs(y) === 1 && isOpen(x - 2 * STEP_X[came]!, y - 2 * STEP_Y[came]!);
		if (isBeside || isAcross) ways &= ~(1 << way);
	}
	return ways;
}

// What a search notes of a cell is one number: the search's own mark, the cost from the start, and in the lowest three
// bits the way by which it came. Marks fall from search to search, so a note of an earlier one always reads as dearer,
// and nothing is cleared until the marks run out. MAX_POPS steps cost less than one mark.
const WAY_BITS = 3;
const MARK = 1 << 20;
const UNSEEN = 0x7fffffff;
const FIRST_MARK = 2047 * MARK;
const LAST_MARK = -2048 * MARK;

/** The searches of one grid, one at a time. */
export class RouteSearch {
	private readonly exits: Uint8Array;
	private readonly notes: Int32Array;
	private mark = LAST_MARK;
	private goalX = 0;
	private goalY = 0;
	private range = 0;
	private found = 0;

	constructor(private readonly grid: CellGrid) {
		this.exits = exitsOf(grid);
		this.notes = new Int32Array(grid.width * grid.height);
	}

	find(startX: number, startZ: number, destX: number, destZ: number, goalRange?: number): Waypoint[] | null {
		const { grid } = this;
		const { width, halfW, halfH } = grid;
		const start = grid.nearestWalkable(Math.floor(startX + halfW), Math.floor(startZ + halfH), START_RINGS);
		if (start < 0) return null;
		this.goalX = Math.floor(destX + halfW);
		this.goalY = Math.floor(destZ + halfH);
		this.range = Number.isFinite(goalRange) && goalRange! > 0 ? goalRange! : 0;
		if (this.range) {
			if (this.isInRange(start)) return [];
			return this.search(start, -1) ? this.waypoints(start) : null;
		}

		let end = grid.nearestWalkable(this.goalX, this.goalY, GOAL_RINGS);
		if (end < 0) end = this.lastCellTowardsGoal(start);
		this.goalX = end % width;
		this.goalY = (end - this.goalX) / width;
		if (start !== end && !this.search(start, end)) return null;
		const route = start === end ? [this.waypoint(end)] : this.waypoints(start);
		const last = route[route.length - 1]!;
		if ((destX - last.x) ** 2 + (destZ - last.z) ** 2 <= 1) {
			last.x = destX;
			last.y = grid.getAltitude(destX, destZ);
			last.z = destZ;
		}
		return route;
	}

	/** The last walkable cell on the straight line to a place that has none near it. */
	private lastCellTowardsGoal(start: number): number {
		const { grid, goalX, goalY } = this;
		const x = start % grid.width;
		const y = (start - x) / grid.width;
		const steps = Math.max(Math.abs(goalX - x), Math.abs(goalY - y));
		let last = start;
		for (let step = 1; step <= steps; step++) {
			const gx = Math.round(x + ((goalX - x) * step) / steps);
			const gy = Math.round(y + ((goalY - y) * step) / steps);
			if (!grid.isCellWalkable(gx, gy)) break;
			last = gx + gy * grid.width;
		}
		return last;
	}

	private isInRange(cell: number): boolean {
		const x = cell % this.grid.width;
		return this.grid.canTargetCell(x, (cell - x) / this.grid.width, this.goalX, this.goalY, this.range);
	}

	/** Searches for the end cell, or with a range for any cell in reach of the goal, and notes the way there. */
	private search(start: number, end: number): boolean {
		const { exits, notes, goalX, goalY, range } = this;
		const { width } = this.grid;
		if (this.mark === LAST_MARK) {
			notes.fill(UNSEEN);
			this.mark = FIRST_MARK;
		}
		this.mark -= MARK;
		const { mark } = this;
		notes[start] = mark;
		heapSize = 0;
		// Alone in the heap, it is taken out first whatever its estimate.
		push(0, start);
		for (let pops = 0; heapSize && pops < MAX_POPS; pops++) {
			const from = pop();
			if (range ? this.isInRange(from) : from === end) {
				this.found = from;
				return true;
			}
			const x = from % width;
			const y = (from - x) / width;
			const note = notes[from]! - mark;
			const costHere = note >> WAY_BITS;
			let ways = from === start ? exits[from]! : WAYS_ON[((note & 7) << 8) | exits[from]!]!;
			for (; ways; ways &= ways - 1) {
				const way = 31 - Math.clz32(ways & -ways);
				const toX = x + STEP_X[way]!;
				const toY = y + STEP_Y[way]!;
				const cell = toX + toY * width;
				const cost = costHere + STEP_COST[way]!;
				const newNote = mark + (cost << WAY_BITS);
				if (newNote >= (notes[cell]! & -8)) continue;
				notes[cell] = newNote + way;
				const dx = Math.abs(toX - goalX);
				const dy = Math.abs(toY - goalY);
				const left = range ? 10 * Math.max(0, Math.max(dx, dy) - range - 1) : 10 * (dx + dy) - 6 * Math.min(dx, dy);
				push(((cost + left) * FINENESS) | 0, cell);
			}
		}
		return false;
	}

	private waypoints(start: number): Waypoint[] {
		const route: Waypoint[] = [];
		for (let cell = this.found; cell !== start; ) {
			route.push(this.waypoint(cell));
			const way = this.notes[cell]! & 7;
			cell -= STEP_X[way]! + STEP_Y[way]! * this.grid.width;
		}
		return route.reverse();
	}

	private waypoint(cell: number): Waypoint {
		const gx = cell % this.grid.width;
		const x = gx + 0.5 - this.grid.halfW;
		const z = (cell - gx) / this.grid.width + 0.5 - this.grid.halfH;
		return { x, y: this.grid.getAltitude(x, z), z };
	}
}
