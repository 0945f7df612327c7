// What pets wear. Each thing is made for one kind of creature, and drawn on it from all sides.

import { type Material, material } from "../../drawing/materials";
import { Sculpture } from "../../drawing/solids";
import { add, Frame, mix, type Vec } from "../../drawing/space";
import { type Creature, FACE_GROUP, type Mood } from "./creature";

/** The part of a body that carries the face. Places on it are told in its own half widths: 1 is where it ends. */
export class Head {
	/**
	 * Private so that a head can only come from measuring a real shape; both values are in the
	 * sculpture's own units.
	 */
	private constructor(
		readonly middle: Vec,
		readonly half: Vec,
	) {}

	/**
	 * Builds the whole creature into a throwaway sculpture just to measure it, and drops the dabs.
	 * The shape is taken off its object before the call, so a creature's shape must not rely on
	 * `this`.
	 */
	static of({ shape }: Creature, mood: Mood): Head {
		const body = new Sculpture();
		shape(body, mood, 0);
		const face = body.solids.filter(({ group }) => group === FACE_GROUP);
		// Rolled up it shows none.
		const points = (face.length ? face : body.solids).flatMap((solid) => solid.points.flat());
		// Takes the smallest or largest value on each axis by itself, so the two results are
		// corners of a box and need not be points of the shape. It starts from the first point, so
		// there has to be at least one.
		const ends = (pick: (...values: number[]) => number): Vec =>
			points.reduce<Vec>((end, at) => [pick(end[0], at[0]), pick(end[1], at[1]), pick(end[2], at[2])], points[0]!);
		const [low, high] = [ends(Math.min), ends(Math.max)];
		return new Head(mix(low, high, 0.5), [(high[0] - low[0]) / 2, (high[1] - low[1]) / 2, (high[2] - low[2]) / 2]);
	}

	/**
	 * Shares of a box, not of a ball: with a middle height of 14 and a half height of 10, y = 0.6
	 * lands at 20. Going out on two axes at once soon leaves a round head, which is why places on
	 * the skin use pairs such as 0.42 and 0.92.
	 */
	at(x: number, y: number, z: number): Vec {
		return add(this.middle, [x * this.half[0], y * this.half[1], z * this.half[2]]);
	}
}

/** Where the thing goes when the body moves: up and down with the crown, or along with the middle. */
export const headAt = (creature: Creature, mood: Mood): Vec => Head.of(creature, mood).at(0, 0.6, 0);

/**
 * Materials arrive in the order of the colours they were made from.
 */
type Build = (s: Sculpture, h: Head, ...materials: Material[]) => void;

export interface Finery {
	materials: readonly Material[];
	build(s: Sculpture, h: Head): void;
}

type Look = readonly [hex: string, gloss?: number];

/**
 * Makes the materials once, then both lists them and hands the same ones to the build. Adding a
 * colour in the middle of a list shifts the ones after it, so the build's parameters must change
 * with it.
 */
const finery = (colours: readonly Look[], build: Build): Finery => {
	const materials = colours.map(([hex, gloss]) => material("finery", hex, gloss));
	return { materials, build: (s, h) => build(s, h, ...materials) };
};

const GOLD: Look = ["#e8b53c", 1];
const IRON: Look = ["#a9b7c6", 1];
const WOOD: Look = ["#9a6a3c"];

/** A band around the head at some height, as far out as a ball of its size reaches there. */
function band(s: Sculpture, h: Head, m: Material, up: number, thick: number, out = 1.04): void {
	// The half width of a unit ball at that height: at the neck, -0.72, the root gives 0.69, and
	// 1.04 lifts the band just off the skin. The floor of 0.1 keeps the root real and the band
	// from shrinking to nothing near the crown or beyond it.
	const reach = Math.sqrt(Math.max(0.1, 1 - up * up)) * out;
	// Here y and more are plain distances, unlike `up`, so a band is equally thick on a small and
	// a large head.
	const ring = (y: number, more: number) => ({
		at: add(h.at(0, up, 0), [0, y, 0]),
		wide: h.half[0] * reach + more,
		deep: h.half[2] * reach + more,
	});
	// The outer rings are 0.6 narrower than the head's reach and the inner ones 0.6 wider, which
	// rounds the edges and tucks them into the body.
	s.loft(
		m,
		[ring(-thick, -0.6), ring(-thick * 0.7, 0.6), ring(thick * 0.7, 0.6), ring(thick, -0.6)],
		{ group: 7000 },
		24,
	);
}

/** A turned shape on the crown, from its heights and widths. */
function onTop(
	s: Sculpture,
	h: Head,
	m: Material,
	rings: readonly (readonly [up: number, r: number])[],
	sunk = 0.2,
): void {
	// `sunk` is a share of the half height, while the rings' heights are distances from there. A
	// negative one raises the base: -0.34 starts at 1.34, above the measured crown.
	const top = h.at(0, 1 - sunk, -0.1);
	s.loft(
		m,
		rings.map(([up, r]) => ({ at: add(top, [0, up, 0]), wide: r, deep: r })),
		undefined,
		20,
	);
}

/**
 * A group of 0 counts as none here.
 */
const ball = (s: Sculpture, m: Material, at: Vec, r: number, ry = r, rz = r, group?: number): void =>
	s.ball(m, new Frame(at), [r, ry, rz], group ? { group } : undefined);

/**
 * In half heights below the middle. The throat lies a little lower and well to the front, where
 * pendants meet the band.
 */
const NECK = -0.72;
const throat = (h: Head): Vec => h.at(0, NECK - 0.1, 0.86);

const hung = (colour: Look, ribbon: string, r = 2.3): Finery =>
	finery([colour, [ribbon]], (s, h, metal, cloth) => {
		band(s, h, cloth, NECK, 1.3);
		ball(s, metal, throat(h), r, r, 1.6);
	});

const scarf = (wool: string, stripe: string): Finery =>
	finery([[wool], [stripe]], (s, h, m, trim) => {
		band(s, h, m, NECK, 2.2, 1.1);
		// Off to one side, so that the hanging end and its tassel miss the middle of the chest.
		// They fall by fixed distances from this knot.
		const knot = h.at(0.45, NECK, 0.86);
		s.limb(m, [
			{ at: knot, r: 2 },
			{ at: add(knot, [1.6, -4.4, 1]), r: 2, flat: 0.5 },
		]);
		ball(s, trim, add(knot, [1.9, -6, 1]), 1.8, 1.2, 1);
	});

const bow = (s: Sculpture, at: Vec, m: Material, size: number): void => {
	// Loops are as wide as their distance from the middle, so they just meet there. They share a
	// group; the knot is left out of it and is thicker, 1.8 against 1.3, so it stands out in
	// front.
	for (const side of [-1, 1]) ball(s, m, add(at, [side * size, 0, 0]), size, size * 0.8, 1.3, 7001);
	ball(s, m, at, size * 0.5, size * 0.5, 1.8);
};

/** Over a snail's house. */
const cloak = (cloth: string, clasp: Look): Finery =>
	finery([[cloth], clasp], (s, h, m, pin) => {
		// Fixed distances from the middle of the face, since the head's half widths say nothing
		// about the size of the house. The clasp sits at the front end, 12.4 ahead, the same as
		// the cloth's half depth.
		const house = add(h.middle, [0, 10, -8]);
		ball(s, m, house, 9.4, 10.6, 12.4);
		ball(s, pin, add(house, [0, 0.4, 12.4]), 1.8);
	});

const glasses = (rim: Look, pane: Look, r: number): Finery =>
	finery([rim, pane], (s, h, m, glass) => {
		// The strap runs at 0.98, just under the surface of a round head, at the height of the
		// lenses.
		band(s, h, m, 0.12, 0.6, 0.98);
		for (const side of [-1, 1]) {
			ball(s, m, h.at(side * 0.42, 0.12, 0.92), r, r * 0.9, 1.4, 7002);
			// Smaller than the rim but further out, 1.04 against 0.92, or the rim would swallow
			// the pane.
			ball(s, glass, h.at(side * 0.42, 0.12, 1.04), r * 0.68, r * 0.6, 1.4);
		}
	});

/** On a stick that leans over the shoulder. */
const umbrella = (cloth: string, spot: string, r: number, high: number): Finery =>
	finery([[cloth], [spot], WOOD], (s, h, m, dots, stick) => {
		// Sideways and height of the stick's end. The canopy begins 2 below it and closes 3.8
		// above it, so the end is hidden inside.
		const top = add(h.at(0.3, 1, -0.3), [0, high, 0]);
		s.limb(stick, [
			{ at: h.at(0.9, -0.3, 0), r: 0.7 },
			{ at: top, r: 0.7 },
		]);
		s.loft(
			m,
			(
				[
					[0, r],
					[2.2, r * 0.9],
					[4.6, r * 0.55],
					[5.8, 0.01],
				] as const
			).map(([up, wide]) => ({
				at: add(top, [0, up - 2, 0]),
				wide,
				deep: wide,
			})),
			undefined,
			20,
		);
		for (let i = 0; i < 5; i++) {
			const a = (i / 5) * 2 * Math.PI + 0.4;
			// A height of 1.4 is 3.4 above the canopy's edge, where its width is about 0.72 of r,
			// so the spots sit right on the cloth. Changing the canopy's rings means changing both
			// numbers.
			ball(s, dots, add(top, [Math.sin(a) * r * 0.72, 1.4, Math.cos(a) * r * 0.72]), 1.7, 1.2);
		}
	});

/** On the back, with a strap across. */
const bag = (leather: string, flap: string, more?: (s: Sculpture, at: Vec, m: Material) => void): Finery =>
	finery([[leather], [flap]], (s, h, m, trim) => {
		// Just behind the back of the measured head, so the bag sinks partly into the body.
		const at = h.at(0, -0.1, -1.06);
		ball(s, m, at, 5.6, 5, 3.6);
		ball(s, trim, add(at, [0, 2.6, -0.8]), 5, 2.8, 3.4);
		band(s, h, trim, -0.3, 0.9, 1);
		more?.(s, at, trim);
	});

/** Across the front of a crab, whose face is borne by its eyes, high above. */
const chest = (h: Head, r = 1): { at: Vec; r: number }[] =>
	(
		[
			[-8, -12, -0.6],
			[0, -14, 3],
			[8, -12, -0.6],
		] as const
	).map((away) => ({ at: add(h.middle, away), r }));

/** By the sprite of whoever wears it, and by the number of its view. */
export const WARDROBE: Readonly<Record<string, Readonly<Record<number, Finery>>>> = {
	poring: {
		10001: bag("#a8703f", "#c8503f"),
		10025: finery([GOLD, ["#d8453f", 0.5]], (s, h, gold, gem) => {
			onTop(
				s,
				h,
				gold,
				[
					[0, 7],
					[0.6, 7.8],
					[3, 8],
					[3.4, 7],
				],
				0.3,
			);
			// Points 0 and 4 are gems, straight ahead and straight behind, and the other six are
			// gold. Their base of 0.7 repeats the crown's sunk of 0.3, and the two have to move
			// together.
			for (let i = 0; i < 8; i++) {
				const a = (i / 8) * 2 * Math.PI;
				ball(s, i % 4 ? gold : gem, add(h.at(0, 0.7, -0.1), [Math.sin(a) * 7.8, 4.4, Math.cos(a) * 7.8]), 1.4, 2.2);
			}
		}),
	},
	fabre: {
		10003: finery([["#c8503f"]], (s, h, silk) => bow(s, throat(h), silk, 2.8)),
		10028: finery([["#fbf4e6"], ["#8fb8e0"]], (s, h, paper, edge) => {
			for (const side of [-1, 1]) {
				// The wings start behind the head and spread outward from there by fixed
				// distances, with a coloured bead near the tip.
				const root = h.at(side * 0.3, 0.5, -1);
				s.limb(paper, [
					{ at: root, r: 1 },
					{ at: add(root, [side * 6, 5, -1]), r: 4.4, flat: 0.3 },
					{ at: add(root, [side * 10, 8, -1]), r: 1 },
				]);
				ball(s, edge, add(root, [side * 9.4, 7.4, -1]), 1.4);
			}
		}),
	},
	lunatic: {
		10002: finery([["#d0506a"]], (s, h, silk) => {
			band(s, h, silk, NECK, 1.6, 1.1);
			bow(s, h.at(0, NECK - 0.16, 1.06), silk, 3.4);
		}),
		10005: hung(GOLD, "#c8503f"),
	},
	actor_chick: {
		10004: finery([["#a8703f"], ["#6a4a30"]], (s, h, cup, stalk) => {
			// The eggshell on the chick's head is not in the face group, so the measured crown is
			// that of the down beneath it. The negative sunk lifts the cup to sit over the shell.
			onTop(
				s,
				h,
				cup,
				[
					[0, 7.6],
					[1, 8.2],
					[4, 6.4],
					[6, 2.6],
					[6.4, 0.01],
				],
				-0.34,
			);
			// 1.34 is the cup's own base, and 5.6 lies below its top of 6.4, so the stalk grows
			// out of the cup without a gap.
			s.limb(stalk, [
				{ at: add(h.at(0, 1.34, -0.1), [0, 5.6, 0]), r: 0.9 },
				{ at: add(h.at(0, 1.34, -0.1), [1, 8.6, 0]), r: 0.8 },
			]);
		}),
		10026: finery([["#7a5a9a"], GOLD], (s, h, cloth, clasp) => {
			// A strap from one shoulder across the front to the pouch on the other side; the
			// middle point is pushed to 1.05 so it passes over the chest.
			s.limb(cloth, [
				{ at: h.at(-0.7, 0.5, 0.5), r: 0.9 },
				{ at: h.at(0, -0.1, 1.05), r: 0.9 },
				{ at: h.at(0.8, -0.6, 0.7), r: 0.9 },
			]);
			ball(s, cloth, h.at(1, -0.66, 0.5), 3.4, 3, 2.6);
			ball(s, clasp, h.at(1.16, -0.6, 0.8), 1);
		}),
	},
	actor_bee: {
		10007: finery(
			[
				["#b8603c", 0.4],
				["#ffd35c", 0.8],
			],
			(s, h, clay, honey) => {
				onTop(
					s,
					h,
					clay,
					[
						[0, 3.6],
						[1, 5.2],
						[4.6, 5.2],
						[6, 3.8],
					],
					0.12,
				);
				// Same sunk as the pot, so the heights are counted from one base. The honey starts
				// inside at 5.4 and is wider than the rim at 6, so it wells over.
				onTop(
					s,
					h,
					honey,
					[
						[5.4, 4.2],
						[6.8, 4],
						[7.2, 0.01],
					],
					0.12,
				);
			},
		),
		10037: finery([["#3f6fae"], ["#fbf4e6"]], (s, h, felt, plume) => {
			onTop(
				s,
				h,
				felt,
				[
					[0, 7.4],
					[0.8, 7.4],
					[1, 4.8],
					[4, 4],
					[4.6, 0.01],
				],
				0.14,
			);
			s.limb(plume, [
				{ at: add(h.at(0.4, 1, 0), [0, 1, 0]), r: 1 },
				{ at: add(h.at(0.6, 1, -0.6), [2, 7, -1]), r: 2 },
				{ at: add(h.at(0.6, 1, -1), [3, 8, -6]), r: 0.6 },
			]);
		}),
	},
	actor_frog: {
		10008: finery([["#c9a85c"], ["#6a8a3c"]], (s, h, reed, bind) => {
			const mouth = h.at(0, -0.4, 0.96);
			s.limb(reed, [
				{ at: mouth, r: 1.2 },
				{ at: add(mouth, [3, -2.4, 9]), r: 1.5 },
			]);
			// Half of the way to the reed's far end; move that end and this needs to follow.
			ball(s, bind, add(mouth, [1.5, -1.2, 4.5]), 1.9);
		}),
		10033: umbrella("#6aa84a", "#a8d870", 11, 9),
	},
	actor_snake: {
		10009: scarf("#c8503f", "#f2c860"),
		10036: glasses(["#3a3048", 0.8], ["#8a5ac0", 1], 2.5),
	},
	actor_stump: {
		10010: finery([["#8a5a34"], ["#6aa84a"]], (s, h, twig, leaf) => {
			band(s, h, twig, 0.7, 1.4, 1.3);
			for (let i = 0; i < 7; i++) {
				const a = (i / 7) * 2 * Math.PI;
				const foot = h.at(Math.sin(a) * 0.9, 0.76, Math.cos(a) * 0.9);
				// Odd sprigs are thin twigs and even ones broad leaves. With seven of them, the
				// first and last are neighbours and both leaves.
				s.limb(i % 2 ? twig : leaf, [
					{ at: foot, r: 1 },
					{ at: add(foot, [Math.sin(a) * 2, 4.6, Math.cos(a) * 2]), r: i % 2 ? 0.5 : 1.8, flat: 0.5 },
				]);
			}
		}),
		10031: finery([["#d0453a", 0.4], ["#fbf4e6"]], (s, h, leather, cuff) => {
			const low = h.middle[1] - h.half[1];
			for (const side of [-1, 1]) {
				// The height is kept at 2.4 or more, so shoes with a half height of 2.6 stay about
				// on the ground even if the body's lowest point is below that.
				const at: Vec = [side * h.half[0] * 0.5, Math.max(2.4, low), h.half[2] * 0.7];
				ball(s, leather, at, 3.4, 2.6, 4.6);
				ball(s, cuff, add(at, [0, 2.6, -1.4]), 3, 1.2, 3);
			}
		}),
	},
	actor_crab: {
		10011: finery([["#f6d8c4", 0.6], ["#4a78b4"]], (s, h, shell, cord) => {
			s.limb(cord, chest(h, 0.9));
			// The middle of the three chest points is the one furthest forward and lowest, so the
			// shell hangs there.
			ball(s, shell, chest(h)[1]!.at, 3.2, 3, 1.8);
		}),
		10032: finery([["#fbf4e6"], ["#3f6fae"]], (s, h, linen, blue) => {
			s.limb(linen, chest(h, 2.2));
			bow(s, add(chest(h)[1]!.at, [0, -1.4, 2]), blue, 3);
		}),
	},
	actor_snail: {
		10012: cloak("#7a9a4a", WOOD),
		10024: cloak("#e8b53c", IRON),
	},
	actor_hedgehog: {
		10013: finery([IRON], (s, h, tin) =>
			onTop(
				s,
				h,
				tin,
				[
					[0, 5.6],
					[0.6, 6.2],
					[1.2, 5.2],
					[5.6, 4.2],
					[6.6, 2.6],
					[6.8, 0.01],
				],
				0.1,
			),
		),
		10023: finery([["#c8503f"], ["#fbf4e6"]], (s, h, wool, cuff) => {
			band(s, h, cuff, NECK, 0.8);
			for (const side of [-1, 1]) {
				// Mittens hang a little under the cord, with the cuffs 2.6 above their middles to
				// close the gap.
				const at = h.at(side * 0.66, NECK - 0.24, 0.8);
				ball(s, wool, at, 2.5, 3, 1.8);
				ball(s, cuff, add(at, [0, 2.6, 0]), 2.1, 0.9, 1.8);
			}
		}),
	},
	actor_fox: {
		10014: scarf("#8c2f3a", "#ffc24a"),
		10038: hung(GOLD, "#7a4a9a", 2.8),
	},
	actor_boar: {
		10006: finery([["#ecc964"], ["#c8503f"]], (s, h, straw, ribbon) => {
			// The second ring is lower than the first, -0.4 against 0, which makes the brim droop
			// at its edge.
			onTop(
				s,
				h,
				straw,
				[
					[0, 6],
					[-0.4, 10.4],
					[0.6, 10.4],
					[1.2, 6.6],
					[5, 5.4],
					[6.6, 0.01],
				],
				0.1,
			);
			// Counted from the hat's base, with widths of about 7 where the straw is near 6.4, so
			// the ribbon shows all around.
			onTop(
				s,
				h,
				ribbon,
				[
					[0.9, 6.6],
					[1.2, 7.2],
					[2.4, 7],
					[2.8, 6],
				],
				0.1,
			);
		}),
		10015: finery([["#c9a05c"], ["#d8453f", 0.5]], (s, h, wicker, apple) => {
			// Far behind the head: the boar's is about 8.2 deep either way, so -1.9 puts the
			// basket some 15.6 back, over the body.
			const at = h.at(0, 1, -1.9);
			s.loft(
				wicker,
				(
					[
						[-2, 4.4],
						[1, 5.8],
						[3, 6.2],
					] as const
				).map(([up, r]) => ({ at: add(at, [0, up, 0]), wide: r, deep: r })),
				undefined,
				16,
			);
			for (const [x, z] of [
				[-2.4, 0],
				[2.4, 0.6],
				[0, -2.4],
				[0.2, 2.6],
			] as const)
				ball(s, apple, add(at, [x, 3.4, z]), 2.5);
		}),
		10029: finery([["#d88a50", 1], ["#5a7a3c"]], (s, h, copper, ribbon) => {
			for (const side of [-1, 1]) {
				bow(s, h.at(side * 0.94, 0.1, 0.3), ribbon, 2);
				ball(s, copper, h.at(side * 1.16, -0.34, 0.4), 2.6, 2.8);
			}
		}),
	},
	actor_bloom: {
		10016: finery([["#f3b6cc"], ["#fff1dc"]], (s, h, petal, inner) => {
			for (let i = 0; i < 10; i++) {
				const a = (i / 10) * 2 * Math.PI;
				// Ten petals alternate between two colours and two groups; ten being even, the
				// ring closes without two alike side by side.
				ball(s, i % 2 ? petal : inner, h.at(Math.sin(a) * 0.86, NECK, Math.cos(a) * 0.86), 3, 1.5, 3, 7003 + (i % 2));
			}
		}),
		10027: finery([GOLD, ["#6fc0f0", 0.8]], (s, h, gold, gem) => {
			// Below the flower's head and well in front of it. The gold petals stand upright
			// around this point, facing forward, and the gem is set 0.8 ahead of them.
			const at = h.at(0, -1, 1.3);
			for (let i = 0; i < 5; i++) {
				const a = (i / 5) * 2 * Math.PI;
				ball(s, gold, add(at, [Math.sin(a) * 2.2, Math.cos(a) * 2.2, 0]), 1.3, 1.3, 1, 7004);
			}
			ball(s, gem, add(at, [0, 0, 0.8]), 1.4);
		}),
	},
	actor_spore: {
		10017: umbrella("#5f9fd0", "#fff1dc", 12, 21),
		10034: finery([["#fbf8f0"]], (s, h, linen) => {
			// Raised to 1.9 half heights above the middle. The band stays narrow up to 4, then the
			// cloth puffs out to 8 before it closes.
			onTop(
				s,
				h,
				linen,
				[
					[0, 5.6],
					[4, 5.4],
					[4.6, 7.6],
					[8, 8],
					[10, 5],
					[10.6, 0.01],
				],
				-0.9,
			);
		}),
	},
	actor_wolf: {
		10018: finery([["#c8503f"], ["#fbf4e6"]], (s, h, cloth, dots) => {
			band(s, h, cloth, NECK, 1.8, 1.1);
			const at = throat(h);
			s.limb(cloth, [
				{ at, r: 4.4, flat: 0.4 },
				{ at: add(at, [0, -5, 0.4]), r: 0.8, flat: 0.6 },
			]);
			// Pushed 1.8 forward to show on the flat cloth, and arranged to fit its narrowing
			// point.
			for (const [x, y] of [
				[-2, 0],
				[2, 0],
				[0, -2.6],
			] as const)
				ball(s, dots, add(at, [x, y, 1.8]), 0.8);
		}),
		10035: scarf("#4a78b4", "#fbf4e6"),
	},
	actor_bat: {
		10019: glasses(["#9a6a3c"], ["#8fe0b0", 1], 3.2),
	},
	actor_wisp: {
		10020: finery([IRON, ["#ffd870", 1]], (s, h, iron, glow) => {
			// The glow's middle, beside the body; lid, foot and the end of the arm are stacked
			// from it by fixed distances.
			const at = h.at(1.2, -0.5, 0.3);
			ball(s, glow, at, 2.6, 3);
			ball(s, iron, add(at, [0, 3.2, 0]), 2.2, 1);
			ball(s, iron, add(at, [0, -3, 0]), 2.2, 0.9);
			s.limb(iron, [
				{ at: h.at(0.4, 0.1, 0.4), r: 0.6 },
				{ at: add(at, [0, 4.4, 0]), r: 0.6 },
			]);
		}),
	},
	actor_golem: {
		10022: finery(
			[
				["#7f8fa0", 0.4],
				["#58cfc0", 0.8],
			],
			(s, h, pebble, gem) => {
				for (let i = -4; i <= 4; i++) {
					// Nine stones from -80 to 80 degrees, not quite a half circle. The middle one
					// is the gem, lowest and furthest forward at -14 and 9; the last ones rise to
					// about -10 and go back to 1.6.
					const a = (i / 9) * Math.PI;
					const at = add(h.middle, [Math.sin(a) * 14, -9 - 5 * Math.cos(a), 9 * Math.cos(a)]);
					ball(s, i ? pebble : gem, at, i ? 2.2 : 3.2);
				}
			},
		),
		10030: finery([GOLD, ["#c8503f"]], (s, h, coin, ribbon) => {
			// The ribbon's two ends lie 9 to either side, 8 higher and 5 back, and meet at the
			// coin, which covers the joint.
			const at = add(h.middle, [0, -14, 9.6]);
			for (const side of [-1, 1])
				s.limb(ribbon, [
					{ at: add(at, [side * 9, 8, -5]), r: 1.3 },
					{ at, r: 1.3 },
				]);
			ball(s, coin, at, 4.2, 4.2, 2);
		}),
	},
};
