/*
 * Makes the materials of a priest's robe and returns the record that lists them, with a `dress`
 * closure that draws with those same objects. Legs and hands come first, then trunk, coat and
 * belt, then sleeves, mantles and the chest ornament. The `woman` flag changes measures and also
 * which garments are drawn.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { darkLeather, gold } from "../stuffs";
import { girth, type Outfit } from "./outfit";

export function priest(): Outfit {
	// `dyed` finds this object in `materials` by identity, so list and `cloth` must share it; a
	// copy would keep its colour.
	const cloth = material("robe", "#8e2f45");
	const surplice = material("surplice", "#f6f1e6");
	const under = material("under robe", "#4a3348");
	return {
		key: "priest",
		cloth,
		materials: [SKIN, FACE, cloth, surplice, under, gold, darkLeather],
		dress(s, b, woman) {
			for (const leg of wear.legs(b)) {
				if (woman) wear.trouser(s, leg, under, 0.9, [2.9, 2.4]);
				wear.boot(s, leg, darkLeather, woman ? 0.55 : 0.7, 3.1);
			}
			for (const arm of wear.arms(b)) wear.hand(s, arm, SKIN, 2.7);
			wear.trunk(s, b, cloth, girth(woman));
			if (!woman) wear.skirt(s, b, under, { top: 2, hem: 3.4, waist: 4.6, wide: 9, folds: 8, fold: 0.05 });
			wear.coat(s, b, cloth, {
				top: 6,
				hem: woman ? 5 : 6,
				waist: woman ? 5.5 : 6.8,
				wide: woman ? 12.6 : 11.6,
				folds: 8,
				fold: 0.05,
				open: woman ? 38 : 24,
			});
			if (woman) wear.skirt(s, b, surplice, { top: 4, hem: 15, waist: 4.8, wide: 9, folds: 9, fold: 0.05 });
			wear.belt(s, b, gold, 6, woman ? 6 : 7.2, 1.1);
			for (const x of [-1, 1])
				wear.panel(s, b, surplice, { top: 15, hem: 9, half: 1.6, x: x * 3.8, flare: 0.5, out: woman ? 7 : 7.8 });
			for (const arm of wear.arms(b)) {
				wear.sleeve(s, arm, cloth, 0.6, [3, 3.4]);
				wear.cuff(s, arm, cloth, 0.38, 0.88, [3.2, 5.8]);
				// The white band, 6 wide, clears the cuff's 5.8 and so shows as an edge.
				wear.cuff(s, arm, surplice, 0.84, 0.94, [6, 6]);
			}
			wear.mantle(s, b, gold, woman ? 9.4 : 10.6, 8.2, { folds: 0, fold: 0 });
			wear.mantle(s, b, surplice, woman ? 9.6 : 10.8, 7, { folds: 0, fold: 0 });
			wear.collar(s, b, cloth, 7, 4.4);
			s.ball(gold, b.chest.moved(0, -4.6, woman ? 8.2 : 9), [2.5, 2.5, 1.2]);
		},
	};
}
