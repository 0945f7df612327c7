/*
 * Builds the bard's outfit, whose dress function draws two-coloured clothes and then a lute slung
 * on the back. Hose and doublet colours are swapped between garments, so legs, sleeves and cape
 * play off each other. The lute has its own frame taken from the chest, and its body, neck and
 * sound hole are given in that frame.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { darkLeather, gold, leather, linen } from "../stuffs";
import { bareArms, girth, type Outfit } from "./outfit";

export function bard(): Outfit {
	const cloth = material("doublet", "#b5465f");
	const hose = material("hose", "#e3b34f");
	const wood = material("lute", "#b97a43", 0.6);
	return {
		key: "bard",
		cloth,
		shoots: true,
		materials: [SKIN, FACE, cloth, hose, linen, wood, leather, darkLeather, gold],
		dress(s, b, woman) {
			bareArms(s, b);
			// The order matters here: the first leg is taken as the right one and gets the hose
			// colour, the second gets the doublet's.
			const [right, left] = wear.legs(b);
			wear.trouser(s, right, hose, 0.9, [3.4, 2.8]);
			wear.trouser(s, left, cloth, 0.9, [3.4, 2.8]);
			for (const leg of [right, left]) {
				wear.boot(s, leg, leather, 0.72, 3.3);
				wear.cuff(s, leg, leather, 0.64, 0.76, [4.6, 3.6]);
			}
			wear.trunk(s, b, cloth, girth(woman, 0.2));
			wear.skirt(s, b, cloth, { top: 4, hem: 18, waist: woman ? 5.8 : 7, wide: 9.8, folds: 8, fold: 0.1 });
			wear.belt(s, b, gold, 4.4, woman ? 6.2 : 7.4, 1.2);
			for (const arm of wear.arms(b)) {
				wear.sleeve(s, arm, hose, 0.44, [4.2, 4.8]);
				// Linen runs on to 0.86 at a width of 2.7, so it shows below the puffed sleeve,
				// which stops at 0.44.
				wear.sleeve(s, arm, linen, 0.86, [2.7, 2.7]);
				wear.cuff(s, arm, linen, 0.8, 0.92, [3.8, 4.4]);
			}
			wear.cape(s, b, hose, { top: 7.4, bottom: 10, long: 20, folds: 2 }, { group: 73 });
			wear.ruff(s, b, linen, woman ? 4.8 : 5.6, 2.8, 10, 2.6);
			const c = b.chest;
			// Move or tilt the whole instrument here; the points below are relative to it. The
			// neck starts at 7, inside the body's 8.4, and its last point bends back to z -3.
			const lute = c.moved(3, -11, -11).turned(0, 0, 34);
			s.ball(wood, lute, [7, 8.4, 3.6]);
			s.limb(darkLeather, [
				{ at: lute.at(0, 7, 0), r: 1.5 },
				{ at: lute.at(0, 20, 0), r: 1.3 },
				{ at: lute.at(0, 23, -3), r: 1.6 },
			]);
			// Centred at z -3.2 with a depth of 0.9, the disc reaches -4.1 and so stands out of
			// the body, which ends at -3.6, on the side away from the wearer.
			s.ball(darkLeather, lute.moved(0, 1.4, -3.2), [2, 2, 0.9]);
			wear.strap(s, b, darkLeather, -1, woman ? 6.5 : 7.7, 0.9);
		},
	};
}
