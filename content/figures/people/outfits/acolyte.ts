/*
 * Builds the acolyte's outfit record: its materials and a dress function that draws the clothes
 * with them. The materials are made once per call and dress closes over them, so the list and the
 * drawing share the same objects. Boots, hands and trunk come first, then layers that nest or
 * overlap by small margins.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { gold, leather } from "../stuffs";
import { girth, type Outfit } from "./outfit";

export function acolyte(): Outfit {
	const cloth = material("habit", "#4d6a8c");
	const white = material("stole", "#f4efe2");
	const plum = material("sash", "#a7485c");
	return {
		key: "acolyte",
		cloth,
		materials: [SKIN, FACE, cloth, white, plum, gold, leather],
		dress(s, b, woman) {
			for (const leg of wear.legs(b)) wear.boot(s, leg, leather, 0.6, 3.1);
			for (const arm of wear.arms(b)) wear.hand(s, arm, SKIN, 2.7);
			wear.trunk(s, b, cloth, girth(woman));
			// This skirt nests inside the cloth one: for a man, waist 4.6 against 6.8 and wide 9.2
			// against 10.4. Resize them together.
			wear.skirt(s, b, white, { top: 3, hem: 3.6, waist: 4.6, wide: woman ? 10.2 : 9.2, folds: 9, fold: 0.05 });
			wear.skirt(s, b, cloth, {
				top: 6,
				hem: 6.2,
				waist: woman ? 5.5 : 6.8,
				wide: woman ? 11.6 : 10.4,
				folds: 7,
				fold: 0.05,
			});
			wear.belt(s, b, plum, 6, woman ? 5.9 : 7.2, 1.5);
			wear.panel(s, b, white, { top: 13, hem: 8, half: 2.3, flare: 0.9, out: woman ? 6.6 : 7.2 });
			// Sits 0.6 further out than the white panel but is narrower, half 0.7 against 2.3, so
			// white shows on both sides.
			wear.panel(s, b, gold, { top: 13, hem: 8, half: 0.7, flare: 0, out: woman ? 7.2 : 7.8 });
			for (const arm of wear.arms(b)) {
				wear.sleeve(s, arm, cloth, 0.7, [3, 3.5]);
				wear.cuff(s, arm, cloth, 0.42, 0.86, [3.1, 5]);
				wear.cuff(s, arm, white, 0.84, 0.92, [5.2, 5.2]);
			}
			wear.mantle(s, b, white, woman ? 7.8 : 9, 4.4, { folds: 0, fold: 0 });
			s.ball(gold, b.chest.moved(0, -3.4, 6.8), [2.1, 2.1, 1.2]);
		},
	};
}
