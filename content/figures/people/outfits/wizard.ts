/*
 * Dresses a wizard in two robes, a pale inner one and a shorter outer one, with a ragged cape
 * between them in drawing order. Trim edges come from pairs of shapes, a larger one in trim and a
 * smaller one in cloth. The sleeves, collar and gem finish the figure.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { darkLeather } from "../stuffs";
import { girth, type Outfit } from "./outfit";

export function wizard(): Outfit {
	const cloth = material("robe", "#3d4b8f");
	const trim = material("trim", "#e4c26a", 0.3);
	const inner = material("inner robe", "#d9dcec");
	const gem = material("gem", "#4fd0c3", 1);
	return {
		key: "wizard",
		cloth,
		materials: [SKIN, FACE, cloth, trim, inner, gem, darkLeather],
		dress(s, b, woman) {
			// No trousers are drawn: the inner robe comes down to 4 and covers the legs.
			for (const leg of wear.legs(b)) wear.boot(s, leg, darkLeather, 0.5, 3.2);
			for (const arm of wear.arms(b)) wear.hand(s, arm, SKIN, 2.7);
			wear.trunk(s, b, inner, girth(woman));
			wear.skirt(s, b, inner, { top: 3, hem: 4, waist: 4.4, wide: woman ? 9.2 : 8.8, folds: 9, fold: 0.06 });
			wear.cape(s, b, cloth, { top: 10, bottom: 19, long: 39, folds: 5, ragged: 4 }, { group: 71 });
			wear.skirt(s, b, cloth, {
				top: 7,
				hem: woman ? 11 : 8,
				waist: woman ? 5.6 : 6.8,
				wide: woman ? 11.6 : 11,
				folds: 5,
				fold: 0.14,
			});
			wear.panel(s, b, trim, { top: 7, hem: 7, half: 2.8, flare: 1.6, out: 9.4 });
			// Narrower by 1.3 a side, 1.4 shorter and 0.6 further out than the trim panel, so a
			// gold border is left around it.
			wear.panel(s, b, cloth, { top: 7, hem: 8.4, half: 1.5, flare: 1.4, out: 10 });
			wear.belt(s, b, trim, 6.4, woman ? 5.9 : 7.2, 1.5);
			for (const arm of wear.arms(b)) {
				wear.sleeve(s, arm, cloth, 0.6, [3.2, 3.6]);
				wear.cuff(s, arm, cloth, 0.4, 0.9, [3.2, 6]);
				// At 6.2 the trim is wider than the cuff's 6, and it runs past the cuff's end at
				// 0.9.
				wear.cuff(s, arm, trim, 0.86, 0.95, [6.2, 6.2]);
			}
			wear.mantle(s, b, trim, woman ? 10.6 : 11.8, 5.4, { folds: 4, fold: 0.12 });
			// Both measures are smaller than the trim mantle's, and the folds are equal, so the
			// trim follows the cloth's edge evenly.
			wear.mantle(s, b, cloth, woman ? 10.4 : 11.6, 3.6, { folds: 4, fold: 0.12 });
			wear.collar(s, b, cloth, 12, 13);
			s.ball(gem, b.chest.moved(0, -2, 7.2), [2.2, 2.5, 1.6]);
		},
	};
}
