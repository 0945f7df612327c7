/*
 * Draws a thief in layers: bare arms, wrapped or bare legs, trunk and jacket, then belt, pouch,
 * bandaged forearms and a scarf with loose ends. Man and woman share the materials but use them
 * differently, most of all on the legs and trunk.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { darkLeather, steel } from "../stuffs";
import { bareArms, girth, type Outfit } from "./outfit";

export function thief(): Outfit {
	const cloth = material("jacket", "#5d5474");
	const scarf = material("scarf", "#c8434f");
	const trousers = material("trousers", "#8d7c66");
	const bandage = material("bandage", "#e7d9bd");
	return {
		key: "thief",
		cloth,
		shoots: true,
		materials: [SKIN, FACE, cloth, scarf, trousers, bandage, darkLeather, steel],
		dress(s, b, woman) {
			bareArms(s, b);
			for (const leg of wear.legs(b)) {
				// The woman has skin down to the boots with trousers ending at 0.34. The man's
				// trousers end at 0.66, and a bandage from 0.62 to 0.8 bridges them to the boot.
				if (woman) wear.trouser(s, leg, SKIN, 0.9, [3.2, 2.6]);
				wear.trouser(s, leg, trousers, woman ? 0.34 : 0.66, woman ? [3.9, 3.9] : [4, 4.4]);
				if (!woman) wear.cuff(s, leg, bandage, 0.62, 0.8, [3.4, 3.1]);
				wear.boot(s, leg, darkLeather, woman ? 0.5 : 0.8, 3.3);
			}
			wear.trunk(s, b, woman ? bandage : cloth, girth(woman));
			s.ball(cloth, b.chest.moved(0, -4.4, 0), woman ? [7, 6, 5.8] : [8, 7, 6.4]);
			wear.skirt(s, b, trousers, { top: 3.5, hem: 19.5, waist: woman ? 6 : 6.9, wide: woman ? 7.6 : 7.9, fold: 0 });
			wear.belt(s, b, darkLeather, 3.6, woman ? 6.3 : 7.3, 1.5);
			s.ball(steel, b.pelvis.moved(0, 2.4, woman ? 5.6 : 6.4), [1.7, 1.6, 1]);
			// Negative x is the figure's right, so the pouch hangs on the right hip.
			s.ball(darkLeather, b.pelvis.moved(-6.4, 0, 2), [2.4, 3, 2.8]);
			for (const arm of wear.arms(b)) {
				wear.sleeve(s, arm, cloth, 0.3, [3.1, 3.2]);
				wear.cuff(s, arm, bandage, 0.56, 0.86, [2.8, 2.8]);
			}
			s.ball(scarf, b.chest.moved(0, 2.2, 0.6), [7.4, 3.5, 6.8]);
			// Both ends start from one point behind the neck; their differing numbers keep them
			// from hanging as a mirrored pair.
			wear.streamers(s, b, scarf, b.chest.at(0, 1.5, -6), [
				[-2.5, 17],
				[3, 21],
			]);
		},
	};
}
