/*
 * Dresses a sage in shirt, long open coat and gold trimmings, with a book at the hip. The body's
 * layers come first, the coat and belt over them, then sleeves, panels, mantle and collar. The
 * book is built last in a frame of its own, taken from the pelvis, so it follows the hips and not
 * the arms.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { darkLeather, gold } from "../stuffs";
import { girth, type Outfit } from "./outfit";

export function sage(): Outfit {
	const cloth = material("coat", "#3c8a86");
	const shirt = material("shirt", "#f3e6cf");
	const trousers = material("trousers", "#5a4a68");
	const cover = material("book cover", "#a8434f");
	return {
		key: "sage",
		cloth,
		materials: [SKIN, FACE, cloth, shirt, trousers, cover, gold, darkLeather],
		dress(s, b, woman) {
			for (const leg of wear.legs(b)) {
				// The woman's legs take the shirt's colour because her skirt below uses the
				// trousers' one.
				wear.trouser(s, leg, woman ? shirt : trousers, 0.9, [3.2, 2.7]);
				wear.boot(s, leg, darkLeather, woman ? 0.44 : 0.6, 3.4);
			}
			for (const arm of wear.arms(b)) wear.hand(s, arm, SKIN, 2.7);
			wear.trunk(s, b, shirt, girth(woman));
			if (woman) wear.skirt(s, b, trousers, { top: 4, hem: 16, waist: 5.4, wide: 8.8, folds: 8, fold: 0.05 });
			wear.coat(s, b, cloth, {
				top: 7,
				hem: 7,
				waist: woman ? 5.8 : 7.2,
				wide: woman ? 12.2 : 11.6,
				folds: 4,
				fold: 0.1,
				open: 46,
			});
			s.ball(cloth, b.chest.moved(0, -5, -1.6), woman ? [7.2, 6.4, 5.4] : [8.4, 7, 6.2]);
			wear.belt(s, b, darkLeather, 5, woman ? 6.2 : 7.5, 1.3);
			for (const arm of wear.arms(b)) {
				wear.sleeve(s, arm, cloth, 0.84, [3.1, 3.5]);
				// The gold band runs from 0.8 to 0.9, across the sleeve's end at 0.84, and is
				// wider than the sleeve.
				wear.cuff(s, arm, gold, 0.8, 0.9, [3.8, 3.8]);
			}
			for (const x of [-1, 1])
				wear.panel(s, b, gold, { top: 15, hem: 25, half: 0.8, x: x * 4.4, out: woman ? 6.6 : 7.6 });
			wear.mantle(s, b, cloth, woman ? 8 : 9.2, 3.4, { folds: 0, fold: 0 });
			wear.collar(s, b, cloth, 9.4, 8.6);
			// A heavy book on a chain at the hip.
			const book = b.pelvis.moved(woman ? 9.4 : 10.4, -1, 3.4).turned(0, 20, 8);
			s.ball(cover, book, [2.6, 5.4, 4.6], { group: 64 });
			// The shirt's material doubles as paper. Moved 1 ahead, the pages reach 5.6 against
			// the cover's 4.6, so they show at that edge; sideways they reach 2.1 and stay inside
			// the cover's 2.6.
			s.ball(shirt, book.moved(0.2, 0, 1), [1.9, 4.6, 4.6], { group: 65 });
			s.ball(gold, book.moved(2.4, 0, 0), [0.9, 1.6, 1.6]);
		},
	};
}
