// The ground as the game's rules see it: how high it is, where one can walk, and what a shot or a spell can reach.

import { RouteSearch } from "./path-finding";

/** A point of a route, in world units; `y` is the ground's height there. */
export interface Waypoint {
	x: number;
	y: number;
	z: number;
}

export interface GridCell {
	gx: number;
	gy: number;
}

interface GroundHit extends Waypoint {
	/** How many lengths of the ray's direction the hit lies from its origin. */
	t: number;
}

/**
 * One cell is one world unit, and the map is centred on the world's origin, so a point (x, z) lies in cell
 * (floor(x + halfW), floor(z + halfH)). These are the map server's cells, too.
 */
export interface CollisionGrid {
	readonly width: number;
	readonly height: number;
	readonly halfW: number;
	readonly halfH: number;
	/** The ground's height at a world point; 0 outside the map. */
	getAltitude(x: number, z: number): number;
	/** Where a ray first meets the ground, within 150 lengths of its direction. */
	raycast(ox: number, oy: number, oz: number, dx: number, dy: number, dz: number): GroundHit | null;
	isCellWalkable(gx: number, gy: number): boolean;
	isWalkable(x: number, z: number): boolean;
	/** Nobody walks there until the function that it gives is called. */
	closeCells(cells: readonly GridCell[]): () => void;
	/** The cell itself, or the first walkable one on the square rings around it, up to `maxRadius` (10 by default). */
	findNearestWalkableCell(gx: number, gy: number, maxRadius?: number): GridCell | null;
	/** Distance as the map server measures it. */
	isCellInTargetRange(x: number, y: number, tx: number, ty: number, range: number): boolean;
	/** In range, and no wall between. */
	canTargetCell(x: number, y: number, tx: number, ty: number, range: number): boolean;
	/**
	 * A route between two world points. With a `goalRange` above 0 it ends at the first cell from which the destination
	 * can be targeted, and is empty when that is so already. Null: there is no route.
	 */
	findPath(startX: number, startZ: number, destX: number, destZ: number, goalRange?: number): Waypoint[] | null;
}

/** Numbers a cell takes: the heights of its corners (x, y), (x + 1, y), (x, y + 1), (x + 1, y + 1), then its type. */
export const CELL_NUMBERS = 5;

const WALL = 1;
const WALKABLE_TYPES = new Set([0, 2, 3, 4, 6]);

const RAY_STEP = 0.5;
const RAY_STEPS = 300;
const RAY_HALVINGS = 8;

export class CellGrid implements CollisionGrid {
	readonly halfW: number;
	readonly halfH: number;
	/** 1 for every cell that can be walked on, row by row. */
	readonly walkable: Uint8Array;
	/** Open ground that is closed for now, and how many times over. */
	private readonly closed = new Map<number, number>();
	private search: RouteSearch | undefined;

	constructor(
		readonly width: number,
		readonly height: number,
		readonly cells: Float32Array,
	) {
		this.halfW = width / 2;
		this.halfH = height / 2;
		this.walkable = new Uint8Array(width * height);
		for (let cell = 0; cell < this.walkable.length; cell++)
			if (WALKABLE_TYPES.has(cells[cell * CELL_NUMBERS + 4]!)) this.walkable[cell] = 1;
	}

	getAltitude(worldX: number, worldZ: number): number {
		const gx = worldX + this.halfW;
		const gy = worldZ + this.halfH;
		if (!(gx >= 0 && gx < this.width && gy >= 0 && gy < this.height)) return 0;
		// The last column and row continue the slope of the cell before them.
		const cx = Math.max(0, Math.min(Math.floor(gx), this.width - 2));
		const cy = Math.max(0, Math.min(Math.floor(gy), this.height - 2));
		const at = (cx + cy * this.width) * CELL_NUMBERS;
		const fx = gx - cx;
		const top = this.cells[at]! + (this.cells[at + 1]! - this.cells[at]!) * fx;
		const bottom = this.cells[at + 2]! + (this.cells[at + 3]! - this.cells[at + 2]!) * fx;
		return top + (bottom - top) * (gy - cy);
	}

	raycast(ox: number, oy: number, oz: number, dx: number, dy: number, dz: number): GroundHit | null {
		const isUnderground = (t: number): boolean => oy + t * dy <= this.getAltitude(ox + t * dx, oz + t * dz);
		for (let step = 1; step <= RAY_STEPS; step++) {
			let below = step * RAY_STEP;
			if (!isUnderground(below)) continue;
			let above = below - RAY_STEP;
			for (let halving = 0; halving < RAY_HALVINGS; halving++) {
				const middle = (above + below) / 2;
				if (isUnderground(middle)) below = middle;
				else above = middle;
			}
			const t = (above + below) / 2;
			const x = ox + t * dx;
			const z = oz + t * dz;
			return { x, y: this.getAltitude(x, z), z, t };
		}
		return null;
	}

	isCellWalkable(gx: number, gy: number): boolean {
		return gx >= 0 && gx < this.width && gy >= 0 && gy < this.height && this.walkable[gx + gy * this.width] === 1;
	}

	isWalkable(worldX: number, worldZ: number): boolean {
		return this.isCellWalkable(Math.floor(worldX + this.halfW), Math.floor(worldZ + this.halfH));
	}

	closeCells(cells: readonly GridCell[]): () => void {
		const places = cells.filter(({ gx, gy }) => this.isCellWalkable(gx, gy) || this.closed.has(gx + gy * this.width));
		const close = (once: 1 | -1): void => {
			for (const { gx, gy } of places) {
				const cell = gx + gy * this.width;
				const times = (this.closed.get(cell) ?? 0) + once;
				this.walkable[cell] = times ? 0 : 1;
				if (times) this.closed.set(cell, times);
				else this.closed.delete(cell);
			}
			// Its map of ways is an old one now.
			this.search = undefined;
		};
		close(1);
		return () => close(-1);
	}

	findNearestWalkableCell(gx: number, gy: number, maxRadius?: number): GridCell | null {
		const cell = this.nearestWalkable(gx, gy, maxRadius || 10);
		return cell < 0 ? null : { gx: cell % this.width, gy: Math.floor(cell / this.width) };
	}

	/** The same as a place in `walkable`, or -1. */
	nearestWalkable(gx: number, gy: number, maxRadius: number): number {
		if (this.isCellWalkable(gx, gy)) return gx + gy * this.width;
		for (let radius = 1; radius <= maxRadius; radius++)
			for (let dy = -radius; dy <= radius; dy++) {
				const onEdge = dy === -radius || dy === radius;
				for (let dx = -radius; dx <= radius; dx += onEdge ? 1 : 2 * radius)
					if (this.isCellWalkable(gx + dx, gy + dy)) return gx + dx + (gy + dy) * this.width;
			}
		return -1;
	}

	isCellInTargetRange(x: number, y: number, tx: number, ty: number, range: number): boolean {
		return Math.floor(Math.max(0, Math.hypot(tx - x, ty - y) - 0.1)) <= range;
	}

	canTargetCell(x: number, y: number, tx: number, ty: number, range: number): boolean {
		if (!this.isCellInTargetRange(x, y, tx, ty, range)) return false;
		if (Math.max(Math.abs(tx - x), Math.abs(ty - y)) < 2) return true;
		// Always walked towards rising x, so that both ends see each other or neither does.
		return tx < x ? this.isLineOpen(tx, ty, x, y) : this.isLineOpen(x, y, tx, ty);
	}

	private isLineOpen(startX: number, startY: number, endX: number, endY: number): boolean {
		const dx = endX - startX;
		const dy = endY - startY;
		const weight = Math.max(dx, Math.abs(dy));
		let [x, y, wx, wy] = [startX, startY, 0, 0];
		for (let step = 0; step < weight; step++) {
			wx += dx;
			wy += dy;
			if (wx >= weight) {
				wx -= weight;
				x++;
			}
			if (wy >= weight) {
				wy -= weight;
				y++;
			} else if (wy < 0) {
				wy += weight;
				y--;
			}
			if (x === endX && y === endY) return true;
			if (!(x >= 0 && x < this.width && y >= 0 && y < this.height)) return false;
			if (this.cells[(x + y * this.width) * CELL_NUMBERS + 4] === WALL) return false;
		}
		return true;
	}

	findPath(startX: number, startZ: number, destX: number, destZ: number, goalRange?: number): Waypoint[] | null {
		this.search ??= new RouteSearch(this);
		return this.search.find(startX, startZ, destX, destZ, goalRange);
	}
}
