// The people who hold weddings, large enough to stand beside what they say.

import { type Material, material, ramp } from "../../drawing/materials";
import { Sculpture } from "../../drawing/solids";
import { mix } from "../../drawing/space";
import * as wear from "../../figures/people/garments";
import { HAIR, Hairdresser, RIBBON } from "../../figures/people/hair";
import { wavy } from "../../figures/people/hairstyles";
import { head, SKIN } from "../../figures/people/person";
import { type Bones, bones, MAN, type Pose, pose, WOMAN } from "../../figures/people/pose";
import { gold, leather, white } from "../../figures/people/stuffs";
import { Bench } from "../drawing/bench";
import { painted } from "../drawing/painted";
import type { Picture } from "../drawing/picture";
import { p } from "../drawing/point";
import { cloth, parchment, satin } from "../drawing/stuffs";
import { flower } from "../items/shapes";
import { largeFace, type Mien } from "./face";

/**
 * Builds the large wedding portraits as solid figures and paints them. A table gives each portrait
 * name its size, pose, face and dress function; portrait() looks up the entry, sets up the bones,
 * lets the dress function fill one Sculpture, adds the face and passes the solids to the painter.
 * The dress functions share that Sculpture and change it in place, so order counts: recolouring
 * reaches just the solids present at that moment.
 */
interface Sitter {
	width: number;
	height: number;
	pose: Partial<Pose>;
	mien: Mien;
	dress(s: Sculpture, b: Bones): void;
}

/**
 * Materials are matched as objects, not by name or colour, so the map's key must be the very
 * constant the solids were made with. A solid whose material isn't in the map keeps its own.
 */
const recolour = (s: Sculpture, colours: ReadonlyMap<Material, Material>): void => {
	for (const solid of s.solids) solid.material = colours.get(solid.material) ?? solid.material;
};

const teal = material("robe", "#2f6f78");
const plum = material("stole", "#8a3f58");
const ivory = material("ivory", "#f7efe0");

/** The registrar: silver beard, round spectacles, and the book in which every couple stands. */
function registrar(s: Sculpture, b: Bones): void {
	head(s, b);
	for (const arm of wear.arms(b)) {
		wear.hand(s, arm, SKIN, 2.7);
		wear.sleeve(s, arm, teal, 0.84, [3.6, 4.4]);
		// The gold band reuses sleeve() on a copy of the arm whose root and joint sit close
		// together, at 0.62 and 0.7 between joint and end, so it covers a short stretch over the
		// teal.
		wear.sleeve(
			s,
			{ ...arm, root: mix(arm.joint, arm.end.origin, 0.62), joint: mix(arm.joint, arm.end.origin, 0.7) },
			gold,
			0.55,
			[4.3, 4.4],
		);
	}
	wear.trunk(s, b, teal, [8.4, 8, 8.4, 7.6]);
	wear.skirt(s, b, teal, { top: 6, hem: 3, waist: 8, wide: 12.4, folds: 9, fold: 0.07 });
	// The gold panel is set 0.6 farther out than the plum one (9.4 against 8.8), which keeps the
	// two surfaces from falling together.
	for (const x of [-3.4, 3.4]) {
		wear.panel(s, b, plum, { top: 23, hem: 8, half: 1.7, flare: 0.5, out: 8.8, x });
		wear.panel(s, b, gold, { top: -8, hem: 13, half: 1.8, flare: 0.1, out: 9.4, x });
	}
	wear.belt(s, b, gold, 5, 8.6, 1);
	wear.mantle(s, b, ivory, 9.4, 5, { folds: 0, fold: 0 });
	const h = b.head;
	const hair = new Hairdresser(s, b);
	hair.cap(1.05, 1.7);
	hair.curtain(7, 4.2, { wide: 0.92 });
	hair.pair({ from: [84, 40], bend: [15.4, 3, 4], tip: [13.8, -7, 5], r: 3 });
	hair.lock({ from: [-20, 62], bend: [-9, 15, 12], tip: [-13.4, 5, 8], r: 3 });
	hair.lock({ from: [16, 64], bend: [8, 16, 12], tip: [13.6, 5, 8], r: 3.2 });
	// Five beard strands, each given by its side offset, lowest point and thickness. They start
	// wide and draw together: at x 7.4 the root is at 8.51 and the tip at 4.07. Adding x to 800
	// gives each strand a group of its own.
	for (const [x, long, r] of [p(-7.4, -15, 2.6), p(7.4, -15, 2.6), p(-4, -19.4, 2.8), p(4, -19.4, 2.8), p(0, -22, 3)])
		s.limb(
			HAIR,
			[
				{ at: h.at(x * 1.15, -8.6, 9.6), r: r * 0.8 },
				{ at: h.at(x, (long - 8) / 2, 12.2), r },
				{ at: h.at(x * 0.55, long, 11), r: 0.2 },
			],
			{ group: 800 + x },
		);
	// One pass for each side of the face, k turning the sign of x: half the moustache, then one
	// lens. Groups 819 and 821 stay clear of the beard's, which run from 792.6 to 807.4.
	for (const k of [-1, 1]) {
		s.limb(
			HAIR,
			[
				{ at: h.at(k * 0.6, -6.9, 13.6), r: 1 },
				{ at: h.at(k * 3.6, -7.7, 13), r: 1.15 },
				{ at: h.at(k * 7, -6.4, 11.4), r: 0.2 },
			],
			{ group: 820 + k },
		);
		const glasses = new Bench(s, h.moved(k * 5.9, -2.8, 14.2));
		// 24 steps of 15 degrees need 25 points, since the last must fall on the first to close
		// the ring.
		glasses.line(
			gold,
			Array.from(
				{ length: 25 },
				(_, i) => [Math.sin((i / 24) * 2 * Math.PI) * 4.1, Math.cos((i / 24) * 2 * Math.PI) * 4.1, 0.32] as const,
			),
		);
	}
	// The lenses' inner edges lie at 5.9 - 4.1 = 1.8 from the middle, so a bridge reaching 1.9
	// just overlaps both rings.
	new Bench(s, h).line(gold, [p(-1.9, -2.4, 0.3, 14.2), p(0, -1.8, 0.3, 14.5), p(1.9, -2.4, 0.3, 14.2)]);
	// Comes last because cap, locks, beard and moustache are all made in HAIR and must turn silver
	// together. The spread makes a new material, so the shared HAIR keeps its tones for other
	// figures.
	recolour(s, new Map([[HAIR, { ...HAIR, tones: ramp("#dcd8dc") }]]));
}

function openBook(s: Sculpture, b: Bones): void {
	const book = new Bench(s, b.chest.moved(0, -10.4, 13.6).turned(-34));
	for (const k of [-1, 1]) {
		book.plate(leather, [p(0, 5.4), p(k * 9, 6.4), p(k * 9, -5.4), p(0, -6.4)], {
			bevel: 0.08,
			high: 0.3,
			middle: [k * 4.5, 0],
			group: 900,
		});
		// The paper is narrower than the cover (8.2 against 9) and raised by 0.5, so a leather
		// border shows around it.
		book.plate(parchment, [p(0, 5.4), p(k * 8.2, 6.2), p(k * 8.2, -4.6), p(0, -5.6)], {
			bevel: 0.3,
			high: 0.9,
			z: 0.5,
			middle: [k * 4, 0.4],
		});
		// Each row of writing rises 0.5 towards the outside, following the slope of the page's
		// upper and lower edges.
		for (const y of [3.4, 1.8, 0.2, -1.4])
			book.line(cloth("#b08a5c"), [p(k * 1.8, y, 0.16, 1.6), p(k * 6.8, y + 0.5, 0.16, 1.6)], { group: 901 });
	}
	// The ribbon ends at -8, past the cover's inner corner at -6.4, so that it hangs out of the
	// book.
	book.line(satin("#b8473f"), [p(0, -3, 0.5, 1.6), p(0.6, -8, 0.6, 1.6)]);
}

/** The celebrant: a veil, a wreath of roses and a bunch for the bride. */
function celebrant(s: Sculpture, b: Bones): void {
	head(s, b);
	const dress = material("gown", "#f6e9dc");
	const rose = satin("#f0a0ac");
	for (const arm of wear.arms(b)) {
		wear.hand(s, arm, SKIN, 2.4);
		wear.sleeve(s, arm, dress, 0.9, [2.6, 2.3]);
		wear.sleeve(s, arm, dress, 0.34, [3.9, 4.2]);
		wear.cuff(s, arm, gold, 0.84, 0.9, [2.9, 2.9]);
	}
	wear.trunk(s, b, dress, [6.6, 4.9, 6.4, 5.8]);
	wear.skirt(s, b, dress, { top: 5, hem: 2, waist: 5.4, wide: 14.4, folds: 10, fold: 0.08 });
	wear.skirt(s, b, material("over", "#d98a98"), { top: 5.4, hem: 14, waist: 5.8, wide: 12.6, folds: 8, fold: 0.07 });
	wear.belt(s, b, gold, 5.6, 6.2, 1.1);
	wear.mantle(s, b, white, 7.2, 3, { folds: 11, fold: 0.05 });
	s.ball(gold, b.chest.moved(0, -1, 6.4), [1.4, 1.4, 1]);
	// Has to come before the filter below, which takes out whatever is made of RIBBON at that
	// point.
	wavy(new Hairdresser(s, b));
	// The style's own flower gives way to the wreath.
	s.solids.splice(0, s.solids.length, ...s.solids.filter((solid) => solid.material !== RIBBON));
	const h = b.head;
	const veil = material("veil", "#f3eef4", 0.1);
	s.sheet(
		veil,
		Array.from({ length: 10 }, (_, i) =>
			Array.from({ length: 25 }, (_, j) => {
				const u = (j / 24) * 2 - 1;
				// The veil widens from 13 at the top row to 22 at row 7 along a quarter sine, then
				// hangs straight; without the min it would draw in again.
				const half = 13 + 9 * Math.sin((Math.min(1, i / 7) * Math.PI) / 2);
				// The cosine makes the folds, which deepen from 0.3 in the top row to 1.74 in the
				// last. The u * u term lets the sides hang 5 lower than the middle.
				return h.at(u * half, 15.6 - u * u * 5 - i * 7.2, -9 + Math.cos(u * 17) * (0.3 + i * 0.16) - i * 0.3);
			}),
		),
	);
	for (let i = -4; i <= 4; i++) {
		const a = i * 0.35;
		// Nine places on an arc over the brow, from -1.4 to 1.4 radians. The middle one is highest
		// and foremost at (0, 10.8, 16.4); the outer ones drop to about y 8 and z 2.3.
		const at = h.moved(Math.sin(a) * 16.4, 7.4 + Math.cos(a) * 3.4, Math.cos(a) * 17 - 0.6).turned(-14, a * 40);
		// Odd places get leaves and even ones flowers; for negative odd numbers the remainder is
		// -1, which still counts as true. Just i = 0 takes the cream flower, the other four are
		// rose.
		if (i % 2)
			s.limb(cloth("#7fae5a"), [
				{ at: at.at(-1.6, 0, 0.6), r: 0.5 },
				{ at: at.at(0, 1.4, 1), r: 1.7, flat: 0.5 },
				{ at: at.at(2.2, 2.2, 0.6), r: 0.2 },
			]);
		else flower(new Bench(s, at, 0.62), i ? rose : satin("#fbe9c8"), gold, 6);
	}
	recolour(s, new Map([[HAIR, { ...HAIR, tones: ramp("#c98a4a") }]]));
}

function bouquet(s: Sculpture, b: Bones): void {
	const bunch = new Bench(s, b.chest.moved(0, -9.4, 11));
	for (const [x, y] of [p(-6, 1), p(6, 1), p(-3.4, 5), p(3.6, 5), p(0, -3.4)])
		bunch.line(cloth("#7fae5a"), [p(0, -1, 0.6, -1), p(x * 0.8, y * 0.8, 1.9, -1), p(x * 1.25, y * 1.3, 0.2, -1)], {
			flat: 0.5,
		});
	// Three colours taken in turn over six flowers, so each appears twice. The last flower stands
	// farthest forward, at z 3.
	for (const [i, [x, y, z]] of [
		p(-3.6, 2.4, 0),
		p(3.6, 2.4, 0),
		p(0, 4.4, 0.6),
		p(-2, -0.8, 1.6),
		p(2.2, -0.8, 1.6),
		p(0, 1.8, 3),
	].entries())
		flower(bunch.place({ x, y, z, size: 0.46 }), satin(["#f0a0ac", "#fbe9c8", "#e8707e"][i % 3]), gold, 6);
	for (const k of [-1, 1])
		bunch.line(satin("#f4ead8"), [p(0, -4, 0.7, 2), p(k * 2, -8, 0.9, 2), p(k * 2.6, -12.4, 0.7, 2)], { flat: 0.3 });
}

/**
 * Eyes and mouth are left out of the type so that each sitter has to choose them. Entries spread
 * these first and may then override, as the second registrar does with worry 0.
 */
const OLD: Omit<Mien, "eyes" | "mouth"> = { iris: ["#9fd0d0", "#4f8f98", "#2c525e"], brow: "#c4bec6", worry: 6 };
const YOUNG: Omit<Mien, "eyes" | "mouth"> = { iris: ["#b8e09a", "#5f9f5a", "#2f5a40"], brow: "#9a6233", lashes: true };
const READING: Partial<Pose> = { right: [0.4, -11, 9.4], left: [0.4, -11, 9.4], trunk: [2, 0, 0] };
const HOLDING: Partial<Pose> = { right: [-4.4, -9, 8], left: [-4.4, -9, 8], trunk: [2, 0, 0] };

/**
 * The prop is a separate step so that the same person can also appear without it, with arms posed
 * freely.
 */
const withBook = (s: Sculpture, b: Bones): void => {
	registrar(s, b);
	openBook(s, b);
};
const withFlowers = (s: Sculpture, b: Bones): void => {
	celebrant(s, b);
	bouquet(s, b);
};

const SITTERS: Record<string, Sitter> = {
	wedding_bomars01: {
		width: 320,
		height: 480,
		pose: { ...READING, head: [0, 6, -3] },
		mien: { ...OLD, eyes: "open", mouth: "smile" },
		dress: withBook,
	},
	wedding_bomars02: {
		width: 320,
		height: 480,
		pose: { right: [5, 4.4, 6], left: [-2, -9.5, 8], trunk: [0, -6, 0], head: [-2, -4, 4] },
		mien: { ...OLD, eyes: "open", mouth: "speak", worry: 0 },
		dress: registrar,
	},
	wedding_bomars03: {
		width: 320,
		height: 480,
		pose: { right: [-3.4, -6, 8], left: [-3.4, -6, 8], trunk: [4, 4, 0], head: [5, 0, -5] },
		mien: { ...OLD, eyes: "smiling", mouth: "laugh" },
		dress: registrar,
	},
	wedding_marry01: {
		width: 323,
		height: 482,
		pose: { ...HOLDING, head: [0, 6, 4] },
		mien: { ...YOUNG, eyes: "open", mouth: "smile" },
		dress: withFlowers,
	},
	wedding_marry02: {
		width: 323,
		height: 482,
		pose: { right: [-3.6, -5, 7.4], left: [-3.6, -5, 7.4], trunk: [3, 0, 0], head: [8, 0, 0] },
		mien: { ...YOUNG, eyes: "shut", mouth: "calm" },
		dress: celebrant,
	},
};
export const PORTRAITS = Object.keys(SITTERS);
/**
 * Gives the size without painting anything. The name must be one of PORTRAITS.
 */
export const sizeOfPortrait = (name: string): Pick<Sitter, "width" | "height"> => SITTERS[name];

const SCALE = 7.1;

export function portrait(name: string): Picture {
	const { width, height, pose: stance, mien, dress } = SITTERS[name];
	// The build is chosen by comparing functions, so a new dress function for the registrar must
	// be added here or he gets the woman's bones.
	const man = dress === registrar || dress === withBook;
	const build = man ? { ...MAN, trunk: 21.5, arm: 9.4 } : { ...WOMAN, trunk: 21, arm: 9 };
	const b = bones(build, pose(stance), 0);
	const s = new Sculpture();
	dress(s, b);
	largeFace(s, b, mien);
	// The figure's origin lies 13.4 units, about 95 pixels, below the lower edge: at height 480 it
	// is at y 575. That is why the portrait is cut off there instead of showing the feet.
	return painted(s.solids, { width, height, scale: SCALE, x: width / 2, y: height + 13.4 * SCALE, pitch: 12 });
}
