/*
 * Builds the alchemist's outfit: a record whose dress function closes over the materials made just
 * before it. Dressing goes from legs and gloves to a lining layer, the coat over it, then belt,
 * flasks and strap. The load on the back comes last and hangs from one frame derived from the
 * chest, so its parts move together.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { darkLeather, gold, leather } from "../stuffs";
import { girth, type Outfit } from "./outfit";

export function alchemist(): Outfit {
	const cloth = material("coat", "#f0e4cf");
	const lining = material("lining", "#b4566e");
	const trousers = material("trousers", "#5b4a5e");
	const potion = material("potion", "#6fcf7a", 1, 0.8, 0.6);
	const brew = material("brew", "#e88a3c", 1, 0.8, 0.6);
	return {
		key: "alchemist",
		cloth,
		materials: [SKIN, FACE, cloth, lining, trousers, potion, brew, leather, darkLeather, gold],
		dress(s, b, woman) {
			for (const leg of wear.legs(b)) {
				// The same call gives bare legs or trousers, since a woman's are drawn in SKIN.
				wear.trouser(s, leg, woman ? SKIN : trousers, 0.9, [3.3, 2.7]);
				wear.boot(s, leg, darkLeather, woman ? 0.4 : 0.56, 3.5);
			}
			for (const arm of wear.arms(b)) wear.hand(s, arm, leather, 3);
			wear.trunk(s, b, lining, girth(woman));
			wear.skirt(s, b, lining, {
				top: 4,
				hem: woman ? 16 : 19,
				waist: woman ? 5.5 : 6.8,
				wide: 8.4,
				folds: 6,
				fold: 0.05,
			});
			wear.coat(s, b, cloth, {
				top: 7,
				hem: 10,
				waist: woman ? 6 : 7.4,
				wide: woman ? 11.4 : 11,
				folds: 3,
				fold: 0.08,
				open: 34,
			});
			s.ball(cloth, b.chest.moved(0, -5, -1), woman ? [7.4, 6.8, 6] : [8.6, 7.4, 6.8]);
			wear.belt(s, b, leather, 4.6, woman ? 6.6 : 7.9, 1.5);
			// Spreads three flasks along the front of the belt. The index gives angles of -0.55,
			// 0.2 and 0.95, so with r at 7.2 they land at x of about -3.8, 1.4 and 5.9. The 0.9 on
			// z flattens the circle to follow the body.
			for (const [i, m] of [potion, brew, potion].entries()) {
				const a = (i - 1) * 0.75 + 0.2;
				const r = woman ? 7.2 : 8.4;
				s.ball(m, b.pelvis.moved(Math.sin(a) * r, 2.2, Math.cos(a) * r * 0.9), [1.7, 2.5, 1.7]);
			}
			for (const arm of wear.arms(b)) {
				wear.sleeve(s, arm, cloth, 0.7, [3.3, 3.8]);
				wear.cuff(s, arm, lining, 0.62, 0.76, [4.3, 4.4]);
			}
			wear.strap(s, b, darkLeather, -1, woman ? 6.8 : 7.9, 1.1);
			wear.collar(s, b, cloth, 7.4, 3.6);
			// The travelling still: a flask in a brass frame.
			const still = b.chest.moved(0, -8, -12);
			s.ball(brew, still, [7.4, 7.2, 6.4]);
			// The neck starts at height 5, inside the flask's radius of 7.2, so no gap opens
			// between them.
			s.limb(potion, [
				{ at: still.at(0, 5, 0), r: 2.8 },
				{ at: still.at(0, 10.4, 0), r: 2.4 },
			]);
			// The band bends round the far side: its middle lies at z -7.4, outside the flask's
			// depth of 6.4.
			s.limb(gold, [
				{ at: still.at(-7.4, 0, -1), r: 1.2 },
				{ at: still.at(0, 1, -7.4), r: 1.2 },
				{ at: still.at(7.4, 0, -1), r: 1.2 },
			]);
			s.limb(leather, [
				{ at: still.at(-6, -7, 0), r: 2 },
				{ at: still.at(6, -7, 0), r: 2 },
			]);
		},
	};
}
