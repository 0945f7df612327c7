/*
 * Holds bride and groom in one outfit, with two largely separate branches in `dress`. Boots come
 * before the branches and the bouquet after them, so both figures have these. Silk is the dyeable
 * cloth in either case, while lace, roses and white are shared out differently.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { gold, white } from "../stuffs";
import { bareArms, girth, type Outfit } from "./outfit";

export function wedding(): Outfit {
	const cloth = material("silk", "#fbf6ee", 0.2, 0.8);
	const lace = material("lace", "#f3d9d4", 0, 0.8);
	const rose = material("roses", "#e06a7c");
	const leaf = material("leaves", "#6aa35c");
	return {
		key: "wedding",
		cloth,
		materials: [SKIN, FACE, cloth, lace, rose, leaf, gold, white],
		dress(s, b, woman) {
			const c = b.chest;
			for (const leg of wear.legs(b)) {
				if (!woman) wear.trouser(s, leg, cloth, 0.9, [3.7, 3.3]);
				wear.boot(s, leg, white, 0.86, 3.1);
			}
			if (woman) {
				bareArms(s, b);
				wear.trunk(s, b, cloth, girth(true));
				wear.cape(s, b, lace, { top: 6, bottom: 17, long: 40, folds: 5, up: -6 }, { group: 74 });
				wear.skirt(s, b, lace, { top: 3, hem: 2.6, waist: 5, wide: 15, folds: 11, fold: 0.05 });
				// Silk ends at 6.5 and the lace under it at 2.6, both equally wide, so a border of
				// lace shows below.
				wear.skirt(s, b, cloth, { top: 5, hem: 6.5, waist: 5.6, wide: 15, folds: 7, fold: 0.07 });
				wear.belt(s, b, lace, 5, 6, 1.2);
				for (const arm of wear.arms(b)) {
					// Long gloves from 0.5 to 0.9 and a short puffed sleeve to 0.2 leave the upper
					// arm's skin bare between them.
					wear.cuff(s, arm, cloth, 0.5, 0.9, [2.7, 2.9]);
					wear.sleeve(s, arm, cloth, 0.2, [4, 4]);
				}
				s.ball(rose, c.moved(0, -2.6, 5.8), [1.9, 1.7, 1.2]);
			} else {
				for (const arm of wear.arms(b)) {
					wear.hand(s, arm, white, 2.8);
					wear.sleeve(s, arm, cloth, 0.86, [3, 3.1]);
					wear.cuff(s, arm, gold, 0.82, 0.9, [3.4, 3.4]);
				}
				// The extra 0.2 goes on all four measures: [7, 6.2, 7.6, 7].
				wear.trunk(s, b, cloth, girth(false, 0.2));
				wear.coat(s, b, cloth, { top: 4, hem: 9, waist: 7, wide: 9.8, folds: 2, fold: 0.06, open: 70 });
				wear.panel(s, b, lace, { top: 16, hem: 26, half: 2.2, out: 7.2 });
				wear.belt(s, b, gold, 4.6, 7.4, 1);
				wear.collar(s, b, white, 6.4, 3);
				s.ball(rose, c.moved(4.6, -3, 6.8), [1.9, 1.9, 1.3]);
				s.ball(leaf, c.moved(5.6, -5, 6.4), [1.3, 1.5, 1]);
			}
			// Flowers in the left hand.
			const bunch = b.left.end.moved(0, 3, 3);
			// The leaves form the core, and the flowers poke out of it: the highest reaches 3 +
			// 1.7 = 4.7 against the leaves' 2.6.
			s.ball(leaf, bunch, [3.4, 2.6, 3.4]);
			for (const [x, y, z] of [
				[-2, 2, 1.4],
				[2, 2, 1],
				[0, 3, -1.4],
				[0, 1.4, 3],
			] as const)
				s.ball(y > 2 ? white : rose, bunch.moved(x, y, z), [1.8, 1.7, 1.8]);
		},
	};
}
