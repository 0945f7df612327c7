// People of the game as large paintings, turned as one likes: for the foreground of pictures.

import type { Colour } from "../../drawing/materials";
import { Sculpture } from "../../drawing/solids";
import { Frame } from "../../drawing/space";
import { playerActions } from "../../figures/people/actions";
import { HAIR, HAIR_COLOURS, Hairdresser, RIBBON } from "../../figures/people/hair";
import type { Style } from "../../figures/people/hairstyles";
import { OUTFITS } from "../../figures/people/outfits/index";
import { head } from "../../figures/people/person";
import { bones, MAN, type Pose, pose, WOMAN } from "../../figures/people/pose";
import { WEAPONS } from "../../figures/people/weapons";
import { Bench, round } from "../drawing/bench";
import { painted } from "../drawing/painted";
import { Picture } from "../drawing/picture";
import { p } from "../drawing/point";
import { cloth, glass, ink } from "../drawing/stuffs";
import { flower } from "../items/shapes";
import { largeFace, type Mien } from "./face";

/**
 * Makes figures for the foreground of larger pictures. A traveller is dressed from this
 * description on one Sculpture, the jelly is shaped on a Bench, and both are painted by board() on
 * an enlarged sprite cell, so FEET holds for either. inLight() comes afterwards and works on the
 * finished pixels alone, returning a new picture and leaving the first as it was.
 */
export interface Traveller {
	job: string;
	woman?: boolean;
	hair: Style;
	/**
	 * Index into HAIR_COLOURS, which gives a hair and a ribbon material; it must have an entry
	 * there.
	 */
	colour: number;
	/**
	 * A key of WEAPONS; without it the hands stay empty.
	 */
	weapon?: string;
	sits?: boolean;
	pose?: Partial<Pose>;
	/** Degrees turned from us; 180 shows the back. */
	yaw: number;
	mien?: Mien;
}

/** Sprites stand on a cell of this many pixels; the feet are this far above its lower edge. */
const BOARD = { width: 110, height: 104, feet: 10 };
/** Where the feet stand, as a share of a figure's picture from its top. */
export const FEET = 1 - BOARD.feet / BOARD.height;

/**
 * Everything grows with the scale, the outline more slowly: at scale 3 the cell is 330 by 312, the
 * origin falls at 165, 282 and the line is 1.6.
 */
const board = (solids: Sculpture["solids"], scale: number, yaw: number, pitch: number): Picture =>
	painted(solids, {
		width: BOARD.width * scale,
		height: BOARD.height * scale,
		scale,
		x: (BOARD.width / 2) * scale,
		y: (BOARD.height - BOARD.feet) * scale,
		yaw,
		pitch,
		line: 1 + scale * 0.2,
	});

export function traveller(who: Traveller, scale: number): Picture {
	const outfit = OUTFITS.find(({ key }) => key === who.job);
	if (!outfit) throw new Error(`No outfit is called "${who.job}"`);
	// The first frame of the game's own sitting action serves as the base, and who.pose is passed
	// along with it.
	const sitting = playerActions().find(({ name }) => name === "sit")?.frames[0];
	const b = bones(who.woman ? WOMAN : MAN, pose(who.pose ?? {}, who.sits ? sitting : undefined), 0);
	const s = new Sculpture();
	head(s, b);
	outfit.dress(s, b, who.woman ?? false);
	who.hair(new Hairdresser(s, b));
	if (who.weapon) WEAPONS[who.weapon](s, b);
	if (who.mien) largeFace(s, b, who.mien);
	const [hair, ribbon] = HAIR_COLOURS[who.colour];
	// Runs after outfit, hair, weapon and face, so that any part made in HAIR or RIBBON takes the
	// chosen colours, whichever step added it.
	for (const solid of s.solids) {
		if (solid.material === HAIR) solid.material = hair;
		if (solid.material === RIBBON) solid.material = ribbon;
	}
	return board(s.solids, scale, who.yaw, 8);
}

/** The meadow's jelly, with its flower. */
export function jelly(scale: number, yaw: number): Picture {
	const b = new Bench(new Sculpture(), new Frame());
	// The outline runs from the ground to the top as height and radius: widest at 17.6 on height
	// 8, and 0 at both ends so that the body closes.
	b.turned(glass("#5fc3cf"), [
		p(0, 0),
		p(0.4, 12),
		p(3, 16.4),
		p(8, 17.6),
		p(14, 16.4),
		p(20, 13),
		p(25, 7.6),
		p(27.4, 3),
		p(28, 0),
	]);
	for (const k of [-1, 1]) {
		b.line(cloth("#5fae5a"), [p(0, 27.6, 0.9), p(k * 4, 29.6, 1.9), p(k * 7.8, 28.2, 0.3)], { flat: 0.5 });
		// Swinging about the upright axis, rather than shifting sideways, keeps the features on
		// the round front of the body.
		const eye = b.place({ swing: k * 21 });
		eye.plate(ink("#2a4a66"), round(1.7, 2.9, 0, 13, 24), { z: 17.4, high: 0.1, middle: [0, 13] });
		// The glint is moved by -0.5 in both eyes, not mirrored, as if one light fell on them. Its
		// z of 17.8 puts it in front of the pupil at 17.4.
		eye.plate(ink("#ffffff"), round(0.7, 0.9, -0.5, 14.2, 16), { z: 17.8, high: 0.1, middle: [-0.5, 14.2] });
		b.place({ swing: k * 38 }).plate(ink("#f0a0aa"), round(1.9, 1.1, 0, 9, 20), { z: 17.6, high: 0.1, middle: [0, 9] });
	}
	b.line(ink("#2a4a66"), [p(-1.8, 9.2, 0.3, 18), p(0, 8.2, 0.45, 18.2), p(1.8, 9.2, 0.3, 18)]);
	flower(b.place({ y: 31, nod: 40, size: 0.62 }), cloth("#fff1dc"), cloth("#d9574e"));
	return board(b.sculpture.solids, scale, yaw, 10);
}

/** Puts a painted figure into the light of the hour; the side towards the sun gets a bright edge. */
export function inLight(figure: Picture, shade: Colour, edge: Colour, fromLeft: boolean, reach: number): Picture {
	const { width, height, data } = figure;
	const result = new Picture(width, height);
	// Beyond the sides and the top counts as clear, so a figure touching the border still gets its
	// edge, and x never runs into the next row. No test for the bottom is needed, as the search
	// goes only upwards.
	const alphaAt = (x: number, y: number): number => (x < 0 || y < 0 || x >= width ? 0 : data[(y * width + x) * 4 + 3]);
	for (let y = 0; y < height; y++)
		for (let x = 0; x < width; x++) {
			const i = (y * width + x) * 4;
			if (!data[i + 3]) continue;
			let open = 0;
			// Looks towards the sun, one pixel up for every two aside, for a spot less than half
			// opaque. The nearest one decides: with reach 4 a gap at step 1 gives 1, at step 2
			// 0.75, at step 4 0.25.
			for (let k = 1; k <= reach; k++)
				if (alphaAt(x + (fromLeft ? -k : k), y - (k >> 1)) < 128) open = Math.max(open, 1 - (k - 1) / reach);
			// At most three quarters, so some of the shaded paint remains. Even black paint takes
			// 0.45 of the edge colour: at full glow an edge of 255 gives it about 86.
			const glow = open * 0.75;
			result.dot(
				x,
				y,
				[0, 1, 2].map(
					(c) => data[i + c] * (shade[c] / 255) * (1 - glow) + edge[c] * glow * (0.45 + (0.55 * data[i + c]) / 255),
				) as unknown as Colour,
				data[i + 3],
			);
		}
	return result;
}
