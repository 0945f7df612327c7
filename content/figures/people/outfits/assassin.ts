/*
 * Builds the assassin's outfit: a dark suit with wraps, uneven steel shoulders and a scarf with
 * two loose ends. Its dress function draws limbs and trunk first, then the sash, and last the
 * shoulder pieces and scarf, which are placed from the chest frame. The cloth material is shared
 * by sash, belt, scarf and streamers, so one colour change reaches them all.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { darkLeather, steel } from "../stuffs";
import { bareArms, girth, type Outfit } from "./outfit";

export function assassin(): Outfit {
	const cloth = material("sash", "#7b2f6d");
	const suit = material("suit", "#3e3a58");
	const wraps = material("wraps", "#d8cbb8");
	return {
		key: "assassin",
		cloth,
		materials: [SKIN, FACE, cloth, suit, wraps, darkLeather, steel],
		dress(s, b, woman) {
			bareArms(s, b);
			for (const leg of wear.legs(b)) {
				wear.trouser(s, leg, suit, 0.9, woman ? [3.3, 2.7] : [3.8, 3]);
				wear.cuff(s, leg, wraps, 0.56, 0.84, [3.2, 3]);
				// The boot begins at 0.84, exactly where the leg wrap ends; change one figure and
				// the other has to follow.
				wear.boot(s, leg, darkLeather, 0.84, 3.2);
			}
			wear.trunk(s, b, suit, girth(woman));
			// A skin-coloured ball over the suit gives the woman a bare midriff.
			if (woman) s.ball(SKIN, b.chest.moved(0, -10.4, 1), [5, 3.2, 4.4]);
			wear.panel(s, b, cloth, { top: 5, hem: 6, half: 3, flare: 0.6, out: 6.6 });
			wear.panel(s, b, cloth, { side: -1, top: 5, hem: 5, half: 3.6, flare: 1, out: 6.6 });
			wear.belt(s, b, cloth, 4.4, woman ? 6.2 : 7.3, 2);
			for (const arm of wear.arms(b)) wear.cuff(s, arm, wraps, 0.46, 0.86, [2.8, 2.9]);
			// Side -1 is the right arm and 1 the left. The right pauldron is the larger, 5.2
			// against 4.2, and side also mirrors the horn: its tip is at x -8 on the right and 8
			// on the left.
			for (const side of [-1, 1] as const) {
				wear.pauldron(s, b, side, steel, side < 0 ? 5.2 : 4.2);
				const arm = side < 0 ? b.right : b.left;
				const horn = b.chest.placed(arm.root);
				s.limb(steel, [
					{ at: horn.at(side * 3.4, 2.4, 0), r: 1.8 },
					{ at: horn.at(side * 8, 7.6, -0.6), r: 0.2 },
				]);
			}
			// The scarf reaches back to z -6.4, so the streamers' start at z -6 is hidden inside
			// it.
			s.ball(cloth, b.chest.moved(0, 2.4, 0.8), [7.8, 4, 7.2]);
			wear.streamers(
				s,
				b,
				cloth,
				b.chest.at(0, 1.5, -6),
				[
					[-4.5, 30],
					[4.5, 34],
				],
				2.8,
			);
		},
	};
}
