/*
 * Builds one townswoman as a single sprite: a palette, a standing pose with both hands held in
 * front, and a routine that models her. The routine puts solids into the sculpture from the body
 * outwards, head and limbs first, then clothes, hair and headband. The face is not a solid: it
 * comes back as dabs.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { HAIR_MATERIALS, Hairdresser } from "../hair";
import { bob } from "../hairstyles";
import { FACE, face, head, SKIN } from "../person";
import { WOMAN } from "../pose";
import { gold, leather } from "../stuffs";
import { hairOf, standing, type Townsman } from "./townsman";

export function hostess(): Townsman {
	const dress = material("dress", "#2f7f86");
	const blouse = material("apron", "#fbf4e6");
	// Spread at the start of both `materials` and `colours`, so a cloth has the same index in the
	// two lists; the hair entries follow.
	const own = [SKIN, FACE, dress, blouse, gold, leather];
	return {
		key: "actor_hostess",
		build: WOMAN,
		materials: [...own, ...HAIR_MATERIALS],
		colours: [...own, ...hairOf("#a8553c", "#f0c45a")],
		actions: standing({ right: [-3.5, -9.5, 7.5], left: [-3.5, -9.5, 7.5], trunk: [4, 0, 0] }, "lady"),
		dress(s, b, direction) {
			head(s, b);
			for (const leg of wear.legs(b)) {
				wear.trouser(s, leg, blouse, 0.9, [2.9, 2.4]);
				wear.boot(s, leg, leather, 0.72, 3);
			}
			for (const arm of wear.arms(b)) {
				wear.hand(s, arm, SKIN, 2.6);
				wear.sleeve(s, arm, dress, 0.9, [2.7, 2.4]);
				wear.sleeve(s, arm, dress, 0.34, [3.6, 4]);
				wear.cuff(s, arm, blouse, 0.76, 0.92, [2.9, 3.1]);
			}
			wear.trunk(s, b, dress, [6.8, 5, 6.4, 5.8]);
			wear.skirt(s, b, blouse, { top: 3, hem: 8.6, waist: 4.4, wide: 10.4, folds: 11, fold: 0.06 });
			wear.skirt(s, b, dress, { top: 5, hem: 10.4, waist: 5.6, wide: 11.8, folds: 8, fold: 0.06 });
			wear.panel(s, b, blouse, { top: 5, hem: 13.5, half: 5, flare: 2.2, out: 10 });
			wear.panel(s, b, blouse, { top: 15, hem: 27, half: 3.6, out: 6.8 });
			wear.belt(s, b, blouse, 5, 6.1, 1.4);
			// The apron's bow behind the waist: `side` mirrors one loop and one tail, each tail
			// thickening from 1.3 to 1.9 as it falls.
			for (const side of [-1, 1]) {
				s.ball(blouse, b.pelvis.moved(side * 4.4, 6.6, -7.4).turned(0, 0, side * 24), [4.2, 3, 2]);
				s.limb(blouse, [
					{ at: b.pelvis.at(side * 1.6, 5, -7.6), r: 1.3 },
					{ at: b.pelvis.at(side * 4.4, -6, -12), r: 1.9 },
				]);
			}
			wear.mantle(s, b, blouse, 5.6, 1.8, { fold: 0 });
			s.ball(gold, b.chest.moved(0, -0.6, 5.4), [1.7, 1.7, 1.2]);
			bob(new Hairdresser(s, b));
			const h = b.head;
			// Seven balls form a frill arching over the hair. The middle one, angle 0, sits at
			// height 16.4; the outermost, at 1.08 radians, are about 13.2 to the side at height
			// 9.3.
			for (let i = -3; i <= 3; i++) {
				const a = i * 0.36;
				s.ball(blouse, h.moved(Math.sin(a) * 15, 3 + Math.cos(a) * 13.4, 2.4), [2.9, 3, 2.1], {
					group: 80,
					lift: 0.06,
				});
			}
			return face(b, direction);
		},
	};
}
