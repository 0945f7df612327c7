/*
 * Builds the novice's outfit, a simple tunic with a kerchief, belt, strap and small pack. The
 * dress function draws legs, tunic and sleeves, then the things worn over them. Trunk and skirt
 * share a material and group 50, so they belong together as one garment, and the pack is placed in
 * the chest frame.
 */
import { material } from "../../../drawing/materials";
import { add } from "../../../drawing/space";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { darkLeather, leather } from "../stuffs";
import { bareArms, girth, type Outfit } from "./outfit";

export function novice(): Outfit {
	const cloth = material("tunic", "#e6d3a4");
	const kerchief = material("kerchief", "#d4594a");
	const trousers = material("trousers", "#6d7f92");
	return {
		key: "novice",
		cloth,
		materials: [SKIN, FACE, cloth, kerchief, trousers, leather, darkLeather],
		dress(s, b, woman) {
			bareArms(s, b);
			for (const leg of wear.legs(b)) {
				if (woman) wear.trouser(s, leg, SKIN, 0.9, [3.2, 2.6]);
				// A woman's trousers stop at 0.36 and her boots start at 0.55, so the skin drawn
				// before shows between. A man's meet with a slight overlap, 0.72 against 0.7.
				wear.trouser(s, leg, trousers, woman ? 0.36 : 0.72, [3.9, 3.7]);
				wear.boot(s, leg, leather, woman ? 0.55 : 0.7, 3.4);
			}
			wear.trunk(s, b, cloth, girth(woman), { group: 50 });
			wear.skirt(
				s,
				b,
				cloth,
				{ top: 3, hem: woman ? 15.5 : 18, waist: woman ? 6 : 7.4, wide: woman ? 10 : 9.2, fold: 0.04 },
				{ group: 50 },
			);
			for (const arm of wear.arms(b)) wear.sleeve(s, arm, cloth, 0.42, [3, 3.5]);
			wear.belt(s, b, leather, 4, woman ? 6.4 : 7.2, 1.3);
			wear.strap(s, b, darkLeather, 1, woman ? 6.2 : 7.2, 0.9);
			wear.mantle(s, b, kerchief, woman ? 7.2 : 8, 3, { fold: 0 });
			// The kerchief's knot narrows from 2.2 to 0.6 and ends slightly off centre.
			s.limb(kerchief, [
				{ at: b.chest.at(0, -2.5, 6), r: 2.2 },
				{ at: b.chest.at(0.6, -8, 8), r: 0.6 },
			]);
			const roll = b.chest.at(0, -5, -8);
			s.ball(leather, b.chest.moved(0, -9, -8), [5.4, 5, 3.6]);
			// The roll's ends are (-6, -4, -8) and (6, -4, -8), level with the top of the pack,
			// centred at -9 with radius 5. The offsets use way, not at, because roll is already a
			// position.
			s.limb(trousers, [
				{ at: add(roll, b.chest.way(-6, 1, 0)), r: 2.5 },
				{ at: add(roll, b.chest.way(6, 1, 0)), r: 2.5 },
			]);
		},
	};
}
