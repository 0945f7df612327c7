/*
 * Builds the monk's outfit: baggy trousers, wrapped limbs, a cloth slung over one shoulder and a
 * string of beads. The dress function draws limbs and trunk, then the sling, then skirt and belt
 * across its lower end. The sling runs from chest to pelvis, so it bridges the waist when the two
 * move apart.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { darkLeather } from "../stuffs";
import { bareArms, girth, type Outfit } from "./outfit";

export function monk(): Outfit {
	const cloth = material("wrap", "#e0913a");
	const trousers = material("trousers", "#7b4d3a");
	const wraps = material("bandages", "#efe3c8");
	const bead = material("beads", "#6b2f3c", 0.7);
	return {
		key: "monk",
		cloth,
		materials: [SKIN, FACE, cloth, trousers, wraps, bead, darkLeather],
		dress(s, b, woman) {
			bareArms(s, b, woman ? 2.4 : 2.8);
			for (const leg of wear.legs(b)) {
				wear.trouser(s, leg, trousers, 0.72, [4.6, 5.2]);
				// Starts at 0.7, just before the trousers end at 0.72, and stops at 0.9 where the
				// boot begins, so no gap is left.
				wear.cuff(s, leg, wraps, 0.7, 0.9, [3.4, 2.9]);
				wear.boot(s, leg, darkLeather, 0.9, 3.1);
			}
			// A man's trunk is bare skin; a woman's is covered with the bandage material.
			wear.trunk(s, b, woman ? wraps : SKIN, girth(woman, 0.2));
			// Cloth over one shoulder only.
			const c = b.chest;
			const r = woman ? 6.6 : 7.8;
			// Here side means front and back, not left and right: it flips z while x stays the
			// same. For a man both bands go from x 4.84 at the shoulder to -5.15 at the hip, and
			// their small z at the ends, 1.4 and 2, lets them merge there.
			for (const side of [1, -1])
				s.limb(cloth, [
					{ at: c.at(r * 0.62, 1, side * 1.4), r: 3 },
					{ at: c.at(r * 0.28, -5, side * r * 0.72), r: 3.6 },
					{ at: c.at(-r * 0.3, -11, side * r * 0.76), r: 3.8 },
					{ at: b.pelvis.at(-r * 0.66, 4, side * 2), r: 3.4 },
				]);
			wear.skirt(s, b, cloth, { top: 5, hem: 17, waist: woman ? 6 : 7, wide: woman ? 9 : 8.8, folds: 5, fold: 0.1 });
			wear.panel(s, b, cloth, { top: 5, hem: 8, half: 3, flare: 0.8, out: 8.4 });
			wear.belt(s, b, wraps, 4.8, woman ? 6.5 : 7.6, 1.8);
			for (const arm of wear.arms(b)) wear.cuff(s, arm, wraps, 0.52, 0.92, [2.9, 3]);
			wear.beads(s, b, bead, woman ? 6.4 : 7.2, 12, 2.1);
		},
	};
}
