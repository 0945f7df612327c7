/*
 * Builds the knight's outfit: mail underneath, plate over it, gold trim and a long cape. The dress
 * function draws the mail and plate of the limbs first, then the body, and the cape, shoulders and
 * collar at the end. Trim is made by pairing two pieces of slightly different size, so sizes
 * within a pair depend on each other.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { gold, linen } from "../stuffs";
import { girth, type Outfit } from "./outfit";

export function knight(): Outfit {
	const cloth = material("cape", "#b23a48");
	const plate = material("plate", "#b4c0d2", 1);
	const dark = material("mail", "#5a6176", 0.3);
	return {
		key: "knight",
		cloth,
		materials: [SKIN, FACE, cloth, plate, dark, gold, linen],
		dress(s, b, woman) {
			for (const leg of wear.legs(b)) {
				wear.trouser(s, leg, dark, 0.9, [3.7, 3]);
				wear.boot(s, leg, plate, 0.46, 3.9);
				// The knee piece takes its frame from leg.end but its place from leg.joint, then
				// moves 2 forward to sit on the front of the knee.
				s.ball(gold, leg.end.placed(leg.joint).moved(0, -0.5, 2), [2.7, 2.7, 2.3]);
			}
			for (const arm of wear.arms(b)) {
				wear.sleeve(s, arm, dark, 0.9, [2.8, 2.7]);
				wear.cuff(s, arm, plate, 0.5, 0.9, [3.1, 4.1]);
				wear.hand(s, arm, plate, 3.1);
			}
			wear.trunk(s, b, dark, girth(woman, 0.2));
			wear.skirt(s, b, plate, {
				top: 4.5,
				hem: 14.5,
				waist: woman ? 6 : 7.2,
				wide: woman ? 10 : 9.6,
				folds: 6,
				fold: 0.08,
			});
			wear.panel(s, b, gold, { top: 4, hem: 7, half: 3.2, flare: 1, out: 10.2 });
			// Narrower than the gold panel by 0.9 on either side and 0.6 further out, so gold
			// frames the cloth.
			wear.panel(s, b, cloth, { top: 4, hem: 8, half: 2.3, flare: 0.9, out: 10.8 });
			const c = b.chest;
			s.ball(plate, c.moved(0, -5.4, 0.8), woman ? [7.2, 6.5, 6.5] : [8.4, 7, 7.2]);
			wear.belt(s, b, gold, 4.4, woman ? 6.4 : 7.7, 1.2);
			s.ball(gold, c.moved(0, -5, woman ? 7 : 7.6), [1.6, 2.3, 1]);
			wear.cape(s, b, cloth, { top: 8.5, bottom: 14, long: 37, folds: 3 });
			for (const side of [-1, 1] as const) {
				// Gold and plate on one shoulder share a group, 59 for side -1 and 61 for side 1,
				// so the two shoulders stay distinct. The plate is 6.5 against the gold's 6.2.
				wear.pauldron(s, b, side, gold, 6.2, { group: 60 + side });
				wear.pauldron(s, b, side, plate, 5.9 + 0.6, { group: 60 + side });
			}
			wear.collar(s, b, plate, 6.2, 3.2);
		},
	};
}
