/*
 * Builds the dancer's outfit: silk over bare skin, gold bands, and a veil that answers to the
 * wind. The dress function draws body and clothes first, then hangs the veil from the two arm
 * joints and a shared point behind the chest. The pose's wind is added to that point and to the
 * loose ends, so the veil changes with each pose.
 */
import { material } from "../../../drawing/materials";
import { add, scale } from "../../../drawing/space";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { gold } from "../stuffs";
import { bareArms, girth, type Outfit } from "./outfit";

export function dancer(): Outfit {
	const cloth = material("silk", "#e0615f");
	const veil = material("veil", "#58b5ad", 0, 0.8);
	const trousers = material("gauze", "#f4a98a", 0, 0.8);
	return {
		key: "dancer",
		cloth,
		shoots: true,
		materials: [SKIN, FACE, cloth, veil, trousers, gold],
		dress(s, b, woman) {
			bareArms(s, b, woman ? 2.3 : 2.6);
			for (const leg of wear.legs(b)) {
				wear.trouser(s, leg, SKIN, 0.9, [3.1, 2.4]);
				// Gauze goes over the skin legs for a man only; a woman's legs stay bare down to
				// the gold bands.
				if (!woman) wear.trouser(s, leg, trousers, 0.78, [4.2, 5]);
				wear.cuff(s, leg, gold, 0.78, 0.86, [3.3, 3.3]);
				wear.boot(s, leg, cloth, 0.94, 2.9);
			}
			wear.trunk(s, b, SKIN, girth(woman));
			const c = b.chest;
			s.ball(cloth, c.moved(0, -4.2, 0.8), woman ? [6.9, 4, 6.2] : [8, 4.4, 7]);
			wear.coat(s, b, veil, { top: 2.4, hem: 8, waist: 6, wide: 13, folds: 7, fold: 0.14, open: 52 });
			wear.skirt(s, b, cloth, { top: 3, hem: 18.5, waist: 6.2, wide: 8.8, folds: 6, fold: 0.1 });
			wear.belt(s, b, gold, 2.4, woman ? 6.9 : 7.2, 1.3);
			for (const arm of wear.arms(b)) {
				wear.cuff(s, arm, gold, 0.3, 0.4, [3, 3]);
				wear.cuff(s, arm, gold, 0.78, 0.88, [2.9, 2.9]);
			}
			wear.beads(s, b, gold, woman ? 4.8 : 5.6, 9, 1.3);
			// A long veil floats from arm to arm behind the back.
			const [r, l] = [b.right.joint, b.left.joint];
			const w = b.pose.wind;
			// Both halves of the veil end at this one point, which is what joins them behind the
			// back.
			const middle = add(c.at(w[0], -13 + w[1], -15 + w[2]), [0, 0, 0]);
			for (const [arm, side] of [
				[r, -1],
				[l, 1],
			] as const) {
				// The middle point is halfway between arm and centre, then pushed out by 5, down
				// by 2 and back by 4, so the veil sags in a curve.
				s.limb(veil, [
					{ at: arm, r: 1.8, flat: 0.6 },
					{ at: add(scale(add(arm, middle), 0.5), c.way(side * 5, -2, -4)), r: 2.5, flat: 0.5 },
					{ at: middle, r: 2.7, flat: 0.5 },
				]);
				// The loose end takes wind once halfway down and twice at the tip in x and y, so
				// the tip swings further. On the left, a sideways wind of 1 gives offsets of 5 and
				// then 7.
				s.limb(veil, [
					{ at: arm, r: 1.8, flat: 0.6 },
					{ at: add(arm, c.way(side * 4 + w[0], -8 + w[1], -3 + w[2])), r: 2.4, flat: 0.5 },
					{ at: add(arm, c.way(side * 5 + w[0] * 2, -16 + w[1] * 2, -5 + w[2] * 1.6)), r: 2.7, flat: 0.4 },
				]);
			}
		},
	};
}
