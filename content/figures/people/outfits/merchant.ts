/*
 * Builds the merchant's outfit: linen shirt, open waistcoat, apron and a large pack. The dress
 * function draws the clothes first and builds waistcoat and pack from plain limbs and balls in the
 * chest frame, so they lean with the upper body. The purse is placed from the pelvis instead and
 * stays with the hips.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { darkLeather, gold, leather, linen } from "../stuffs";
import { bareArms, girth, type Outfit } from "./outfit";

export function merchant(): Outfit {
	const cloth = material("waistcoat", "#d98b32");
	const trousers = material("trousers", "#6b5a86");
	const canvas = material("canvas", "#b79a68");
	return {
		key: "merchant",
		cloth,
		materials: [SKIN, FACE, cloth, trousers, canvas, linen, leather, darkLeather, gold],
		dress(s, b, woman) {
			bareArms(s, b);
			for (const leg of wear.legs(b)) {
				if (woman) wear.trouser(s, leg, SKIN, 0.9, [3.2, 2.6]);
				else wear.trouser(s, leg, trousers, 0.74, [4.2, 4.6]);
				wear.boot(s, leg, leather, 0.66, 3.6);
			}
			wear.trunk(s, b, linen, girth(woman, 0.2));
			// The trousers' material serves as the woman's skirt, since her legs are drawn in
			// SKIN.
			if (woman) wear.skirt(s, b, trousers, { top: 5, hem: 11, waist: 5.8, wide: 10.6, folds: 8, fold: 0.06 });
			wear.panel(s, b, linen, { top: 5, hem: woman ? 13 : 11, half: 4.4, flare: 1, out: woman ? 8.4 : 7.2 });
			for (const arm of wear.arms(b)) wear.sleeve(s, arm, linen, 0.5, [3.1, 4.1]);
			const c = b.chest;
			// Waistcoat sizes are shares of this half-width, so one number fits both builds.
			const r = woman ? 6.6 : 7.8;
			// One strip per side, drifting outwards as it goes down: for a man x goes from 4.84 to
			// 5.15. At height -6 the inner edge is near 2.3, which leaves the linen open in front.
			for (const side of [-1, 1]) {
				s.limb(cloth, [
					{ at: c.at(side * r * 0.62, 1, 1.5), r: 2.4 },
					{ at: c.at(side * r * 0.64, -6, 3.6), r: 2.7 },
					{ at: c.at(side * r * 0.66, -13, 3), r: 2.6 },
				]);
			}
			// Closes the waistcoat behind. It is centred at z -2.4 and ends at 2.4, short of the
			// chest's front.
			s.ball(cloth, c.moved(0, -6.5, -2.4), [r * 0.98, 7.6, 4.8]);
			wear.belt(s, b, leather, 4, woman ? 6.5 : 7.6, 1.4);
			s.ball(gold, b.pelvis.moved(5.6, 1.2, 5.2), [2.3, 2.6, 2]);
			s.ball(canvas, c.moved(0, -6, -11.5), [12.6, 11, 7]);
			// A smaller pouch, 4 lower than the pack's centre, that reaches z -19.4 where the pack
			// ends at -18.5, so it bulges out.
			s.ball(canvas, c.moved(0, -10, -16), [6, 4.4, 3.4], { lift: -0.06 });
			s.limb(cloth, [
				{ at: c.at(-14, 5.6, -11), r: 3.6 },
				{ at: c.at(14, 5.6, -11), r: 3.6 },
			]);
			for (const side of [-1, 1])
				s.limb(darkLeather, [
					{ at: c.at(side * 5.4, 4, -17), r: 0.9 },
					{ at: c.at(side * 5.6, -12, -17.2), r: 0.9 },
				]);
		},
	};
}
