// The carts that merchants pull. They roll by themselves behind their owner, so a cart is a sprite with a rolling wheel and
// nobody in front.

import { type Material, material } from "../drawing/materials";
import type { Sculpture } from "../drawing/solids";
import { Frame, type Vec } from "../drawing/space";

const wood = material("planks", "#b9824c", 0.1);
const dark = material("frame", "#7a5138", 0.1);
const iron = material("iron", "#8d97aa", 0.7);
const sack = material("sacks", "#d9c08c");

export interface Cart {
	/** The types that the client asks for. */
	types: readonly string[];
	materials: readonly Material[];
	/** `turn` is the share of a spoke's way that the wheels have rolled. */
	shape(s: Sculpture, turn: number): void;
}

export const ROLLING_FRAMES = 4;
/**
 * Equal spokes look the same again after a sixth of a round, so `turn` going from 0 to 1 closes
 * the loop. Spread over four frames, that is 15 degrees for each.
 */
const SPOKES = 6;

/**
 * Works in the sculpture's own space, not in the cart's frame, so the hub repeats that frame's z
 * of -2. Its height follows from the radius, which keeps the rim's lowest point near the ground.
 */
function wheel(s: Sculpture, side: number, turn: number, r: number, metal: Material): void {
	const hub: Vec = [side * 11.4, r + 0.8, -2];
	// 17 points for 16 steps: the last falls on the first, which closes the rim.
	const rim = Array.from({ length: 17 }, (_, i): { at: Vec; r: number } => {
		const a = (i / 16) * 2 * Math.PI;
		return { at: [hub[0], hub[1] + Math.cos(a) * r, hub[2] + Math.sin(a) * r], r: 1.3 };
	});
	s.limb(metal, rim, { group: 40 + side });
	for (let i = 0; i < SPOKES; i++) {
		// With `turn` at 0.5 the first spoke stands at 30 degrees, halfway to the place of the
		// next.
		const a = ((i + turn) / SPOKES) * 2 * Math.PI;
		s.limb(dark, [
			{ at: hub, r: 0.8 },
			{ at: [hub[0], hub[1] + Math.cos(a) * r, hub[2] + Math.sin(a) * r], r: 0.7 },
		]);
	}
	s.ball(metal, new Frame(hub), [1.8, 2, 2]);
}

interface Load {
	types: readonly string[];
	paint: string;
	trim: string;
	/** A covered wagon, or goods in the open. */
	cover?: string;
	/**
	 * How many of the five heaps in shape() are laid in; ignored under a cover.
	 */
	goods: number;
}

function cart({ types, paint, trim, cover, goods }: Load): Cart {
	const body = material("paint", paint, 0.1);
	const rail = material("trim", trim, 0.5);
	// Open carts need this colour too, as some of their heaps are made of it.
	const canvas = material("canvas", cover ?? "#efe3c8");
	return {
		types,
		materials: [wood, dark, iron, sack, body, rail, canvas],
		shape(s, turn) {
			const f = new Frame([0, 11, -2]);
			// A wall leans outwards as it rises by 9: a corner at 9, -12 ends at 10.08, -13.2,
			// which is where the rails run. All four walls widen by the same factors, so their
			// corners meet.
			const wall = (from: Vec, to: Vec, m: Material): void => {
				const up = 9;
				s.sheet(m, [
					[f.at(...from), f.at(...to)],
					[f.at(from[0] * 1.12, from[1] + up, from[2] * 1.1), f.at(to[0] * 1.12, to[1] + up, to[2] * 1.1)],
				]);
			};
			s.sheet(wood, [
				[f.at(-9, 0, -12), f.at(9, 0, -12)],
				[f.at(-9, 0, 12), f.at(9, 0, 12)],
			]);
			wall([-9, 0, -12], [9, 0, -12], body);
			wall([-9, 0, 12], [9, 0, 12], body);
			for (const side of [-1, 1]) {
				wall([side * 9, 0, -12], [side * 9, 0, 12], body);
				s.limb(rail, [
					{ at: f.at(side * 10.2, 9, -13.2), r: 1.1 },
					{ at: f.at(side * 10.2, 9, 13.2), r: 1.1 },
				]);
				wheel(s, side, turn, 8, iron);
				// The two shafts rise from the floor to 4 at z 25, where the crossbar after this
				// loop joins their ends.
				s.limb(dark, [
					{ at: f.at(side * 6, 0, 10), r: 1.2 },
					{ at: f.at(side * 5, 4, 25), r: 1.1 },
				]);
			}
			for (const z of [-13.2, 13.2])
				s.limb(rail, [
					{ at: f.at(-10.2, 9, z), r: 1.1 },
					{ at: f.at(10.2, 9, z), r: 1.1 },
				]);
			s.limb(dark, [
				{ at: f.at(-5, 4, 25), r: 1.1 },
				{ at: f.at(5, 4, 25), r: 1.1 },
			]);
			if (cover) {
				// Half a round from -90 to 90 degrees: the ends stand at height 8, just inside the
				// rails, and the top reaches 23 when `k` is 1. The changing `k` below keeps the
				// cloth from being a plain tunnel.
				const arch = (z: number, k: number): Vec[] =>
					Array.from({ length: 13 }, (_, i) => {
						const a = ((i / 12) * 2 - 1) * (Math.PI / 2);
						return f.at(Math.sin(a) * 10.6 * k, 8 + Math.cos(a) * 15 * k, z);
					});
				s.sheet(canvas, [arch(-14, 0.97), arch(-7, 1), arch(0, 0.98), arch(7, 1), arch(14, 0.97)], { group: 50 });
				for (const z of [-14, 14])
					s.limb(
						rail,
						arch(z, 0.98).map((at) => ({ at, r: 0.9 })),
					);
			} else {
				// Ordered from the bottom up, so a smaller number of goods leaves out the upper
				// heaps first. The remainder merely mixes the two materials: -3 + 6.4 leaves 1.4
				// and gives a sack, 4 + 6 leaves 0 and gives canvas.
				for (const [x, y, z, r] of (
					[
						[-3, 8, 3, 6.4],
						[4, 7, -5, 6],
						[3.4, 12, 4, 5],
						[-4, 11, -6, 5.4],
						[0, 15.4, -1, 4.8],
					] as const
				).slice(0, goods))
					s.ball((x + r) % 2 > 1 ? sack : canvas, f.moved(x, y, z), [r, r * 0.86, r]);
			}
		},
	};
}

export const CARTS: readonly Cart[] = [
	cart({ types: ["1"], paint: "#b9824c", trim: "#7a5138", goods: 2 }),
	cart({ types: ["2"], paint: "#6f8f5c", trim: "#d9b45a", goods: 4 }),
	cart({ types: ["3"], paint: "#a8434f", trim: "#e4c26a", goods: 5 }),
	cart({ types: ["4", "super"], paint: "#4f6fa8", trim: "#e4c26a", cover: "#f3e6cf", goods: 0 }),
	cart({ types: ["5"], paint: "#7a5a94", trim: "#f0c45a", cover: "#f6c9a4", goods: 0 }),
	cart({ types: ["6", "6/baby"], paint: "#e09a4a", trim: "#fff1dc", cover: "#f4f0e4", goods: 0 }),
	cart({ types: ["7", "7/baby"], paint: "#3f8a86", trim: "#e8d27a", cover: "#e0f0e4", goods: 0 }),
	cart({ types: ["8", "8/baby"], paint: "#d9708f", trim: "#fff1dc", cover: "#fbe3e6", goods: 0 }),
	cart({ types: ["9", "9/baby"], paint: "#5a4a68", trim: "#e4b23f", cover: "#b83f4a", goods: 0 }),
];
