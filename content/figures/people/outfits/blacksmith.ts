/*
 * Builds the blacksmith's outfit, a shirt and leather apron with heavy gloves and a hammer on the
 * back. The dress function draws the clothes from limbs to trunk to apron and belt, then lays the
 * hammer between two points of the chest frame. Both the shaft and the head hang on the upper
 * point.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { darkLeather, leather, steel } from "../stuffs";
import { bareArms, girth, type Outfit } from "./outfit";

export function blacksmith(): Outfit {
	const cloth = material("shirt", "#c9533f");
	const trousers = material("trousers", "#4f5a6e");
	const wood = material("shaft", "#b98a52", 0.1);
	return {
		key: "blacksmith",
		cloth,
		materials: [SKIN, FACE, cloth, trousers, leather, darkLeather, steel, wood],
		dress(s, b, woman) {
			// The arms are given a thickness here, 2.4 or 2.9, where most outfits leave the
			// default.
			bareArms(s, b, woman ? 2.4 : 2.9);
			for (const leg of wear.legs(b)) {
				wear.trouser(s, leg, trousers, 0.8, woman ? [4, 3.6] : [4.4, 4.6]);
				wear.boot(s, leg, darkLeather, 0.62, 4.2);
			}
			wear.trunk(s, b, cloth, girth(woman, 0.4));
			for (const arm of wear.arms(b)) {
				wear.sleeve(s, arm, cloth, 0.26, [3.6, 3.9]);
				wear.cuff(s, arm, leather, 0.56, 0.96, [3.2, 4.6]);
				wear.hand(s, arm, leather, 3.5);
			}
			wear.panel(s, b, leather, { top: 17, hem: 8, half: 4.6, flare: 2, out: woman ? 6.8 : 7.8 });
			wear.belt(s, b, darkLeather, 4, woman ? 6.8 : 7.9, 1.6);
			// The buckle must stay ahead of the belt: 8.4 against 6.8 for a woman, 9.2 against 7.9
			// for a man.
			s.ball(steel, b.pelvis.moved(0, 2.8, woman ? 8.4 : 9.2), [1.9, 1.8, 1]);
			wear.strap(s, b, darkLeather, 1, woman ? 6.6 : 7.8, 1);
			// A sledgehammer across the back is what one knows a smith by.
			const c = b.chest;
			const [low, high] = [c.at(9, -19, -9), c.at(-9, 4, -9)];
			s.limb(wood, [
				{ at: low, r: 1.4 },
				{ at: high, r: 1.4 },
			]);
			// The shaft rises 23 while crossing 18, a lean of about 38 degrees, and this turn has
			// the same size. If either end point moves, work the angle out again.
			const head = c.placed(high).turned(0, 0, -38);
			s.limb(steel, [
				{ at: head.at(-6, 1, 0), r: 3.6 },
				{ at: head.at(6, 1, 0), r: 3.6 },
			]);
		},
	};
}
