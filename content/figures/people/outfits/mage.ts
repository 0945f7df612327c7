/*
 * Builds the mage's outfit, a robe with a double mantle and a high collar. The dress function
 * splits on woman in the middle: one build gets two nested skirts, the other a single long robe
 * with two front panels. Legs, arms, belt, mantles and collar are common to both, with a few sizes
 * changed.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { gold, leather } from "../stuffs";
import { bareArms, girth, type Outfit } from "./outfit";

export function mage(): Outfit {
	const cloth = material("robe", "#7a4fa3");
	const lining = material("lining", "#e9c9d8");
	const stockings = material("stockings", "#3f3554");
	return {
		key: "mage",
		cloth,
		materials: [SKIN, FACE, cloth, lining, stockings, gold, leather],
		dress(s, b, woman) {
			for (const leg of wear.legs(b)) {
				wear.trouser(s, leg, stockings, 0.9, [2.9, 2.5]);
				wear.boot(s, leg, leather, woman ? 0.5 : 0.66, 3.3);
			}
			bareArms(s, b);
			wear.trunk(s, b, lining, girth(woman));
			if (woman) {
				wear.skirt(s, b, lining, { top: 3, hem: 11, waist: 4.4, wide: 9.8, folds: 10, fold: 0.06 });
				// The outer skirt exceeds the lining at waist and width, 5.7 against 4.4 and 11.4
				// against 9.8, so the lining stays inside.
				wear.skirt(s, b, cloth, { top: 5, hem: 14, waist: 5.7, wide: 11.4, folds: 8, fold: 0.07 });
			} else {
				wear.skirt(s, b, cloth, { top: 5, hem: 7, waist: 7, wide: 10.4, folds: 6, fold: 0.05 });
				wear.panel(s, b, gold, { top: 5, hem: 7.6, half: 2.5, flare: 1.2, out: 9.2 });
				// Being 0.6 further out and 1 narrower on either side, it leaves the gold panel
				// showing as a border.
				wear.panel(s, b, lining, { top: 5, hem: 8.4, half: 1.5, flare: 1.1, out: 9.8 });
			}
			wear.belt(s, b, gold, 4.8, woman ? 5.9 : 6.9, 1.2);
			for (const arm of wear.arms(b)) {
				wear.sleeve(s, arm, cloth, 0.6, [2.9, 3.2]);
				wear.cuff(s, arm, cloth, 0.5, 0.92, [3, 4.9]);
			}
			wear.mantle(s, b, gold, woman ? 9.4 : 10.6, 7.8, { folds: 5, fold: 0.1 });
			// Slightly wider than the gold mantle but less deep, 6.4 against 7.8, so the gold
			// shows as an edge. The folds match on purpose of fit: differing folds could let gold
			// break through.
			wear.mantle(s, b, cloth, woman ? 9.6 : 10.8, 6.4, { folds: 5, fold: 0.1 });
			wear.collar(s, b, lining, 8.6, 5);
			s.ball(gold, b.chest.moved(0, -1.8, 6.4), [2, 2, 1.4]);
		},
	};
}
