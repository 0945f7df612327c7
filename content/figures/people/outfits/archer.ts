/*
 * Builds the archer's outfit, with a dress function that draws the clothes and then a quiver of
 * arrows on the back. The quiver is two points in the chest frame, and the arrows are offsets from
 * its upper point, so moving that point carries them along. The shoots flag is plain data on the
 * record; dress does not read it.
 */
import { material } from "../../../drawing/materials";
import { add } from "../../../drawing/space";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { darkLeather, leather } from "../stuffs";
import { bareArms, girth, type Outfit } from "./outfit";

export function archer(): Outfit {
	const cloth = material("jerkin", "#5f9448");
	const shirt = material("shirt", "#f0dcae");
	const feather = material("feather", "#e8704d");
	return {
		key: "archer",
		cloth,
		shoots: true,
		materials: [SKIN, FACE, cloth, shirt, leather, darkLeather, feather],
		dress(s, b, woman) {
			bareArms(s, b);
			for (const leg of wear.legs(b)) {
				wear.trouser(s, leg, woman ? SKIN : shirt, 0.9, woman ? [3.2, 2.6] : [3.5, 2.9]);
				wear.boot(s, leg, leather, 0.36, 3.4);
				// This band runs from 0.34 to 0.44, across the boot's 0.36, and is wider than the
				// boot, 3.9 against 3.4, so it covers the edge.
				wear.cuff(s, leg, darkLeather, 0.34, 0.44, [3.9, 3.8]);
			}
			wear.trunk(s, b, cloth, girth(woman));
			wear.skirt(s, b, cloth, {
				top: 4,
				hem: 15,
				waist: woman ? 5.7 : 6.6,
				wide: woman ? 9.8 : 8.8,
				folds: 4,
				fold: 0.14,
			});
			wear.belt(s, b, darkLeather, 4.2, woman ? 6 : 7.1, 1.4);
			for (const arm of wear.arms(b)) wear.sleeve(s, arm, shirt, 0.5, [3, 3.8]);
			// The left guard starts at 0.52 and the right at 0.7, though both end at 0.86, so the
			// left one is longer.
			wear.cuff(s, b.left, leather, 0.52, 0.86, [3.1, 3.2]);
			wear.cuff(s, b.right, leather, 0.7, 0.86, [2.9, 3]);
			wear.mantle(s, b, cloth, 7.8, 3.8, { folds: 5, fold: 0.1 });
			s.ball(cloth, b.chest.moved(0, 0.5, -6).turned(-20), [6, 3, 4.2]);
			const c = b.chest;
			const quiver = { low: c.at(4, -16, -8), high: c.at(-10, -3, -8) };
			wear.strap(s, b, darkLeather, -1, woman ? 6.4 : 7.6, 1);
			s.limb(leather, [
				{ at: quiver.low, r: 2.5 },
				{ at: quiver.high, r: 3 },
			]);
			for (const [x, z] of [
				[-1.6, 0],
				[1, 0.8],
				[0, -1.4],
			] as const) {
				const foot = add(quiver.high, c.way(x, 1, z));
				// The same x shifts both foot and tip, so the arrows fan out: x of -1.6 leans the
				// tip by -7.1, x of 1 by only -4.5.
				const tip = add(foot, c.way(-5.5 + x, 8, 0));
				s.limb(shirt, [
					{ at: foot, r: 0.6 },
					{ at: tip, r: 0.6 },
				]);
				// The lower feather point falls almost on the shaft. For x of 1 it is -2.5 across
				// at height 4.4, where the shaft is at about -2.48.
				s.limb(feather, [
					{ at: add(foot, c.way(-3 + x * 0.5, 4.4, 0)), r: 1.3 },
					{ at: tip, r: 1.6 },
				]);
			}
		},
	};
}
