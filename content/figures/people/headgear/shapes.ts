// Brims, bands, ears and crowns: the parts that headgear is made of.

import { type Material, material } from "../../../drawing/materials";
import type { Sculpture } from "../../../drawing/solids";
import type { Frame, Vec } from "../../../drawing/space";

/**
 * The materials are kept beside the drawing function so that callers can read a piece's colours
 * without drawing it.
 */
export interface Headgear {
	/** Every piece has four colours of its own at most. */
	materials: readonly Material[];
	shape(s: Sculpture, head: Frame): void;
}

/** A piece, and the items that show it. */
export type Worn = readonly [items: readonly number[], piece: Headgear];

/**
 * The order matters: it decides which argument each material becomes. Names may repeat, as the
 * petals of the flower wreath do.
 */
export type Colours = readonly [name: string, colour: string, gloss?: number][];

/**
 * Builds the materials once, when the piece is defined, and closes over them, so repeated drawings
 * use the same objects. The first colour arrives as the third argument of `shape`. The rest
 * parameter means the compiler does not check that the number of colours fits the function.
 */
export function piece(colours: Colours, shape: (s: Sculpture, head: Frame, ...m: Material[]) => void): Headgear {
	const materials = colours.map(([name, colour, gloss]) => material(name, colour, gloss));
	return { materials, shape: (s, head) => shape(s, head, ...materials) };
}

/** Rings around the crown of the head, which leans back a little. */
export function dome(
	s: Sculpture,
	head: Frame,
	m: Material,
	rings: readonly (readonly [up: number, r: number])[],
): void {
	// The same lean of 9 degrees and the same 0.9 backward shift appear in `on`. If they differed,
	// trims placed with `on` would drift off the domes.
	const h = head.turned(-9);
	s.loft(
		m,
		rings.map(([up, r]) => ({ at: h.at(0, up, -0.9), wide: r, deep: r, frame: h })),
		undefined,
		28,
	);
}

/**
 * A short dome of four rings whose outermost two are 1 narrower, which bevels the edges. With up
 * 9, r 15.8 and high 4 it runs from height 7 to 11 and has full width from 7.4 to 10.6.
 */
export const band = (s: Sculpture, head: Frame, m: Material, up: number, r = 16, high = 2): void =>
	dome(s, head, m, [
		[up - high * 0.5, r - 1],
		[up - high * 0.4, r],
		[up + high * 0.4, r],
		[up + high * 0.5, r - 1],
	]);

/**
 * Calls `draw` for the right side first and then the left; multiplying x by `side` mirrors a
 * shape.
 */
export const mirrored = (draw: (side: -1 | 1) => void): void => {
	draw(-1);
	draw(1);
};

/** A place on the head, `round` degrees from the brow to the left ear and `up` pixels above its middle. */
export function on(head: Frame, round: number, up: number, r = 15.6): Vec {
	// At 0 degrees the point lies in front, at 90 on positive x and at 180 behind. Negative angles
	// go round the right side.
	const a = (round * Math.PI) / 180;
	return head.turned(-9).at(Math.sin(a) * r, up, Math.cos(a) * r - 0.9);
}

export const strawHat = (s: Sculpture, h: Frame, straw: Material, ribbon: Material): void => {
	// The brim runs out along its underside to 23, up its edge and back in over the top, so it has
	// thickness. The crown starts at height 7, below the brim's last ring, and the ribbon from 7.2
	// to 10 covers the join.
	dome(s, h, straw, [
		[5.4, 15],
		[5.2, 23],
		[6.4, 23],
		[7.6, 16],
	]);
	dome(s, h, straw, [
		[7, 16.2],
		[13, 14.4],
		[17, 8.4],
		[18, 0.01],
	]);
	band(s, h, ribbon, 8.6, 16.6, 2.8);
};

export const cap = (s: Sculpture, h: Frame, felt: Material, trim: Material): void => {
	dome(s, h, felt, [
		[4.6, 15.6],
		[8, 17],
		[13, 14.6],
		[17, 8],
		[18.4, 0.01],
	]);
	// Covers heights 3.8 to 7.4 and thereby hides the felt's lower edge at 4.6.
	band(s, h, trim, 5.6, 17, 3.6);
};

export const pointed = (s: Sculpture, h: Frame, felt: Material, trim: Material, brim: number, lean: number): void => {
	dome(s, h, felt, [
		[6, 15],
		[4.6, brim],
		[6, brim],
		[8, 16],
	]);
	// Repeats the lean of `dome`, because a limb takes bare points and would otherwise rise
	// upright from a tilted brim.
	const top = h.turned(-9);
	// `lean` moves just the upper two points, so the cone bends near its tip. With 5 they shift by
	// 2 and 5; a negative value such as -11 bends it to the other side.
	s.limb(felt, [
		{ at: top.at(0, 9, -1), r: 15.4 },
		{ at: top.at(0, 18, -2), r: 10.6 },
		{ at: top.at(lean * 0.4, 27, -4), r: 5.6 },
		{ at: top.at(lean, 33, -9), r: 1.6 },
	]);
	band(s, h, trim, 9.4, 16.6, 3);
};

export const helm = (s: Sculpture, h: Frame, steel: Material, trim: Material, plume?: Material): void => {
	dome(s, h, steel, [
		[1, 15.8],
		[5, 17],
		[12, 15],
		[17, 9],
		[19, 0.01],
	]);
	band(s, h, trim, 4, 17.4, 3);
	mirrored((side) =>
		s.limb(steel, [
			{ at: h.at(side * 14.4, 3, 2), r: 3 },
			{ at: h.at(side * 13.4, -7, 5), r: 2.2 },
		]),
	);
	s.limb(trim, [
		{ at: on(h, 0, 6, 17), r: 1.2 },
		{ at: on(h, 0, 15, 11), r: 1.4 },
		{ at: on(h, 180, 16, 8), r: 1.4 },
	]);
	// The plume is optional, so a helm defined with two colours is drawn without one.
	if (plume)
		s.limb(plume, [
			{ at: on(h, 0, 19, 2), r: 1.8 },
			{ at: on(h, 180, 25, 4), r: 3.6 },
			{ at: on(h, 180, 20, 14), r: 3.4 },
			{ at: on(h, 180, 10, 19), r: 1 },
		]);
};

export const ears = (s: Sculpture, h: Frame, fur: Material, inner: Material, high: number, wide: number): void => {
	band(s, h, inner, 10, 14.6, 1.6);
	mirrored((side) => {
		const root = on(h, side * 90, 12, 8.6);
		// The sideways part follows the head's direction, while the height gained is exactly
		// `high`. Ears taller than 14 spread less and, below, keep a blunt tip: for wide 3.4 its
		// radius is 1.7, against 0.3 on short ears.
		const tip: Vec = [root[0] + h.way(side * (high > 14 ? 3 : 4), high, -1)[0], root[1] + high, root[2] - 1];
		s.limb(fur, [
			{ at: root, r: wide },
			{ at: [(root[0] + tip[0]) / 2, (root[1] + tip[1]) / 2, root[2]], r: wide * 0.95, flat: 0.7 },
			{ at: tip, r: high > 14 ? wide * 0.5 : 0.3 },
		]);
		// Pushes the lining 2.2 towards the face so that it shows on the front of the fur. It
		// starts 2 above the root and ends two thirds of the way to the tip.
		const front = h.way(0, 0, 2.2);
		s.limb(inner, [
			{ at: [root[0] + front[0], root[1] + 2 + front[1], root[2] + front[2]], r: wide * 0.5 },
			{
				at: [(root[0] + 2 * tip[0]) / 3 + front[0], (root[1] + 2 * tip[1]) / 3, (root[2] + 2 * tip[2]) / 3 + front[2]],
				r: wide * 0.4,
			},
		]);
	});
};

export const crown = (s: Sculpture, h: Frame, metal: Material, gem: Material, points: number, high: number): void => {
	band(s, h, metal, 9, 15.8, 3.6);
	for (let i = 0; i < points; i++) {
		const a = (i / points) * 360;
		s.limb(metal, [
			{ at: on(h, a, 10.4, 15), r: 2 },
			{ at: on(h, a, 11 + high, 15.8), r: 0.5 },
		]);
		// Stones go under alternate points, beginning at the brow; 8 points give four, a quarter
		// turn apart. An odd count would put two stones side by side where the ring closes.
		if (i % 2 === 0) s.ball(gem, h.placed(on(h, a, 9, 15.8)), [1.5, 1.5, 1.5]);
	}
};

export const flowers = (s: Sculpture, h: Frame, leaf: Material, ...petals: Material[]): void => {
	band(s, h, leaf, 9.6, 15.4, 2.6);
	// Nine flowers at 40 degrees close the ring. The materials are used in turn, so at least one
	// petal colour is required. Adding `i` to the angle turns each flower differently, and each
	// has its own group.
	for (let i = 0; i < 9; i++) {
		const petal = petals[i % petals.length];
		const middle = h.placed(on(h, i * 40, 10, 16.2));
		for (let k = 0; k < 4; k++) {
			const a = (k / 4) * 2 * Math.PI + i;
			s.ball(petal, middle.moved(Math.sin(a) * 1.7, Math.cos(a) * 1.7, 0), [1.7, 1.7, 1.5], { group: 6000 + i });
		}
	}
};

export const bow = (s: Sculpture, at: Frame, silk: Material, size: number): void => {
	mirrored((side) => {
		// The turn comes before the move, so the loop slides out along the tilted axis and its
		// inner end stays at the knot. Everything scales with `size` except the tails' small
		// starting offsets.
		s.ball(silk, at.turned(0, 0, side * 26).moved(side * size, 0, 0), [size, size * 0.74, size * 0.5]);
		s.limb(silk, [
			{ at: at.at(side, -1, 0), r: size * 0.3 },
			{ at: at.at(side * size * 0.8, -size * 1.7, -1), r: size * 0.36, flat: 0.4 },
		]);
	});
	s.ball(silk, at, [size * 0.4, size * 0.42, size * 0.6]);
};

export const spectacles = (
	s: Sculpture,
	h: Frame,
	frame: Material,
	pane: Material,
	eyes: readonly (-1 | 1)[],
	r: number,
): void => {
	// `eyes` chooses the sides, so one entry makes a single eyeglass with its arm. Ten small balls
	// form the rim, and the group differs by side.
	for (const side of eyes) {
		const at = h.moved(side * 5.4, -2.2, 13.6).turned(0, side * 16);
		for (let i = 0; i < 10; i++) {
			const a = (i / 10) * 2 * Math.PI;
			s.ball(frame, at.moved(Math.sin(a) * r, Math.cos(a) * r, 0), [0.95, 0.95, 0.8], { group: 6100 + side });
		}
		if (r > 3.6) s.ball(pane, at.moved(0, 0, -0.3), [r * 0.8, r * 0.8, 0.5]);
		s.limb(frame, [
			{ at: h.at(side * 9.4, -1.6, 11), r: 0.6 },
			{ at: h.at(side * 13.8, -0.6, 2), r: 0.6 },
		]);
	}
	// The bridge joins two rims and is left out for a single one.
	if (eyes.length > 1)
		s.limb(frame, [
			{ at: h.at(-1.6, -1.8, 14.4), r: 0.6 },
			{ at: h.at(1.6, -1.8, 14.4), r: 0.6 },
		]);
};
