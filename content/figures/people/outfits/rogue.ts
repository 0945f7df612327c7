/*
 * Assembles a rogue from bare limbs outward: skin arms, legs and trunk, then an open jacket,
 * shorts, belt and fur. The materials made on each call are shared by the list and the `dress`
 * closure. Last comes a tail in two pieces whose points follow the pose's wind.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { darkLeather, gold, leather } from "../stuffs";
import { bareArms, girth, type Outfit } from "./outfit";

export function rogue(): Outfit {
	const cloth = material("jacket", "#2f6b4f");
	const fur = material("fur", "#c98a4a");
	const tip = material("tail tip", "#f5e9d2");
	const trousers = material("trousers", "#4c4152");
	return {
		key: "rogue",
		cloth,
		shoots: true,
		materials: [SKIN, FACE, cloth, fur, tip, trousers, leather, darkLeather, gold],
		dress(s, b, woman) {
			bareArms(s, b);
			for (const leg of wear.legs(b)) {
				wear.trouser(s, leg, woman ? SKIN : trousers, 0.9, woman ? [3.2, 2.6] : [3.9, 3.2]);
				wear.boot(s, leg, leather, 0.44, 3.7);
				// The cuff spans 0.4 to 0.52 and so covers the boot's edge at 0.44.
				wear.cuff(s, leg, leather, 0.4, 0.52, [4.6, 4.2]);
			}
			wear.trunk(s, b, woman ? SKIN : tip, girth(woman));
			const c = b.chest;
			if (woman) s.ball(darkLeather, c.moved(0, -4.4, 1), [6.8, 4.4, 6]);
			// Two strips form the jacket's open front. At the middle point the inner edge is 5.4 -
			// 3.4 = 2 from the centre line, which leaves a gap of about 4 where the trunk shows.
			for (const side of [-1, 1]) {
				s.limb(cloth, [
					{ at: c.at(side * 4.8, 1, 1), r: 3 },
					{ at: c.at(side * 5.4, -6, 2.4), r: 3.4 },
					{ at: c.at(side * 5.4, -11, 2), r: 3 },
				]);
			}
			s.ball(cloth, c.moved(0, -5.6, -2.2), woman ? [7, 7.4, 4.8] : [8.2, 7.8, 5.4]);
			wear.skirt(s, b, trousers, { top: 3.5, hem: 19, waist: woman ? 6 : 6.9, wide: woman ? 7.8 : 8, fold: 0 });
			wear.belt(s, b, leather, 3.6, woman ? 6.6 : 7.5, 1.6);
			s.ball(gold, b.pelvis.moved(0, 2.4, woman ? 6 : 6.8), [1.9, 1.7, 1]);
			for (const arm of wear.arms(b)) {
				wear.sleeve(s, arm, cloth, 0.5, [3.4, 3.8]);
				wear.cuff(s, arm, fur, 0.44, 0.58, [4.4, 4.4]);
			}
			wear.ruff(s, b, fur, woman ? 5.8 : 6.8, 3.4, 10, 1.8);
			// A fox's brush hangs from the belt and swings with every step.
			const w = b.pose.wind;
			const p = b.pelvis;
			// The root takes no wind, so it stays at the belt, and the sway grows along the tail.
			// With a sideways wind of 3 the points lie at x 4, 8.4, 10.2 and, at the tip's end,
			// 11.
			s.limb(fur, [
				{ at: p.at(4, 2, -6), r: 1.8 },
				{ at: p.at(5.4 + w[0], -4, -10 + w[2] * 0.5), r: 3.6 },
				{ at: p.at(5.4 + w[0] * 1.6, -10 + w[1], -12 + w[2]), r: 3.8 },
			]);
			// This starts 1 below the fur's last point with the same sway, so the two pieces
			// overlap in any wind.
			s.limb(tip, [
				{ at: p.at(5.4 + w[0] * 1.6, -11 + w[1], -12 + w[2]), r: 3.5 },
				{ at: p.at(5 + w[0] * 2, -17 + w[1] * 1.4, -11.6 + w[2] * 1.3), r: 0.4 },
			]);
		},
	};
}
