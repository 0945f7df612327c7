// Lays out a town from its streets, its squares and its taste in houses and gardens.
import type { Band } from "../paint/paving-sheet";
import { between, type Chance, pick } from "../random";
import { type Builder, distanceToWay, type Way } from "./builder";

export interface Settlement {
	streets: readonly Way[];
	lanes: readonly Way[];
	/**
	 * Each number is a ring's own width, not its distance from the middle.
	 */
	squares: readonly { x: number; y: number; rings: readonly (readonly [Band, number])[] }[];
	houses: readonly string[];
	low: readonly string[];
	garden: readonly string[];
	/**
	 * A name listed more than once is drawn more often.
	 */
	wild: readonly string[];
	/** Where houses and gardens may stand; beyond lies the wild. */
	inTown(x: number, y: number): boolean;
	/** Cells to the nearest water. */
	toWater(x: number, y: number): number;
}

/**
 * The widths add up to the outer radius: 3 + 0.7 + 4 + 0.8 = 8.5. Without rings it is 0.
 */
const radiusOf = (rings: readonly (readonly [Band, number])[]): number =>
	rings.reduce((sum, [, wide]) => sum + wide, 0);

export function paveTown({ plan }: Builder, town: Settlement): void {
	for (const way of town.lanes) plan.paving.strip({ ...way, halfWidth: way.halfWidth + 0.7 }, "dirt");
	for (const way of town.streets) plan.paving.strip({ ...way, halfWidth: way.halfWidth + 0.4 }, "cobble", false);
	for (const { x, y, rings } of town.squares) plan.paving.round(x, y, rings);
}

/**
 * Call this before settleTown, so that ways, squares and banks are taken before anything is
 * scattered. The margin of 0.8 is wider than the 0.7 and 0.4 that paveTown adds to its strips.
 */
export function reserveTown(builder: Builder, town: Settlement): void {
	for (const way of [...town.streets, ...town.lanes]) builder.reserveWay(way, 0.8);
	for (const { x, y, rings } of town.squares) builder.reserveSquare(x, y, radiusOf(rings));
	const { width, height } = builder.plan;
	for (let y = 0; y < height; y++)
		for (let x = 0; x < width; x++) if (town.toWater(x, y) < 3) builder.reserve(x, y, x + 1, y + 1);
}

/**
 * Houses come first, then lamps, and plants get what room is left.
 */
export function settleTown(builder: Builder, random: Chance, town: Settlement): void {
	for (const way of [...town.streets, ...town.lanes]) builder.lineWay(way, random, town.houses, town.low, town.inTown);
	const ways = [...town.streets, ...town.lanes];
	for (const way of town.streets)
		for (let k = 2; k + 1 < way.points.length; k += 5) {
			const [x, y] = way.points[k] as readonly [number, number];
			const [nx, ny] = way.points[k + 1] as readonly [number, number];
			// Two equal points would divide by zero. With 1 instead, the lamp falls on the way
			// itself and the distance test below drops it.
			const long = Math.hypot(nx - x, ny - y) || 1;
			// k goes 2, 7, 12, so lamps change sides: right of the way's direction for even k,
			// left for odd. A half width of 3 puts them 4.1 from the middle.
			const side = (k % 2 ? 1 : -1) * (way.halfWidth + 1.1);
			const [lx, ly] = [x - ((ny - y) / long) * side, y + ((nx - x) / long) * side];
			// The lamp's own way is tested too, since a bend can bring it back under the lamp.
			if (
				ways.every((other) => distanceToWay(other, lx, ly) > other.halfWidth + 0.5) &&
				town.squares.every((square) => Math.hypot(lx - square.x, ly - square.y) > radiusOf(square.rings)) &&
				builder.plan.isOpen(lx, ly) &&
				town.toWater(lx, ly) > 3
			)
				builder.place("lamp", lx, ly);
		}
	const { width, height } = builder.plan;
	// These are attempts, not plants: a spot that is refused is not tried again.
	for (let k = 0; k < 6500; k++) {
		const [x, y] = [between(random, 4, width - 4), between(random, 4, height - 4)];
		const turn = between(random, -16, 16);
		if (town.inTown(x, y)) builder.tryPlace(pick(random, town.garden), x, y, turn, 1.7, between(random, 0.85, 1.1));
		else builder.tryPlace(pick(random, town.wild), x, y, turn, 0.6);
	}
}
