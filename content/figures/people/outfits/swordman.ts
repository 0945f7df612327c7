/*
 * Builds a swordman with bare arms and legs or trousers underneath, a surcoat and skirt of one
 * cloth over them, and steel and leather on top. The closure draws with the same material objects
 * that the list holds.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { darkLeather, leather, linen, steel } from "../stuffs";
import { bareArms, girth, type Outfit } from "./outfit";

export function swordman(): Outfit {
	const cloth = material("surcoat", "#3f6fb0");
	const trousers = material("trousers", "#57505f");
	return {
		key: "swordman",
		cloth,
		materials: [SKIN, FACE, cloth, trousers, steel, leather, darkLeather, linen],
		dress(s, b, woman) {
			bareArms(s, b);
			for (const leg of wear.legs(b)) {
				wear.trouser(s, leg, woman ? SKIN : trousers, 0.9, woman ? [3.2, 2.7] : [3.8, 3]);
				wear.boot(s, leg, darkLeather, 0.5, 3.7);
				// The knee plate borrows the foot's frame, placed at the knee, so it faces the way
				// the foot does.
				s.ball(steel, leg.end.placed(leg.joint).moved(0, -1.5, 2), [2.7, 3.1, 2.2]);
			}
			wear.trunk(s, b, cloth, girth(woman));
			wear.skirt(s, b, cloth, {
				top: 4,
				hem: woman ? 14.5 : 15.5,
				waist: woman ? 5.8 : 7,
				wide: woman ? 9.8 : 9,
				folds: 6,
				fold: 0.07,
			});
			const c = b.chest;
			s.ball(steel, c.moved(0, -5.6, 0.8), woman ? [6.9, 5.9, 6] : [8, 6.3, 6.7]);
			wear.belt(s, b, leather, 4.6, woman ? 6.2 : 7.4, 1.5);
			for (const arm of wear.arms(b)) {
				wear.sleeve(s, arm, cloth, 0.42, [3, 3.1]);
				// The bracer begins at 0.58 while the sleeve ends at 0.42; the skin from
				// `bareArms` shows between them.
				wear.cuff(s, arm, leather, 0.58, 0.88, [3, 3.5]);
			}
			// Side 1 is the left, as in the skeleton, so the larger plate sits on the left
			// shoulder.
			wear.pauldron(s, b, 1, steel, 5.4);
			wear.pauldron(s, b, -1, steel, 4);
			wear.mantle(s, b, linen, 4.8, 1.6, { fold: 0 });
		},
	};
}
