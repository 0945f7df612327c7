/*
 * Builds the hunter's outfit: buckskin, a ragged cloak with a fur ruff, and a quiver at the hip.
 * The dress function draws the clothes first and the quiver last. The quiver is placed in the
 * pelvis frame, so it follows the hips and not the shoulders, and its feathers are offsets from
 * its mouth.
 */
import { material } from "../../../drawing/materials";
import { add } from "../../../drawing/space";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { darkLeather, leather } from "../stuffs";
import { bareArms, girth, type Outfit } from "./outfit";

export function hunter(): Outfit {
	const cloth = material("cloak", "#2f7a6b");
	const fur = material("fur", "#d9c3a0");
	const hide = material("buckskin", "#b5783f");
	const feather = material("feather", "#f2efe4");
	return {
		key: "hunter",
		cloth,
		shoots: true,
		materials: [SKIN, FACE, cloth, fur, hide, feather, leather, darkLeather],
		dress(s, b, woman) {
			bareArms(s, b);
			for (const leg of wear.legs(b)) {
				// With SKIN the trouser call draws a woman's bare legs, a little slimmer than the
				// man's leather ones.
				wear.trouser(s, leg, woman ? SKIN : darkLeather, 0.9, woman ? [3.2, 2.6] : [3.5, 2.9]);
				wear.boot(s, leg, leather, 0.42, 3.5);
				// Fur from 0.36 to 0.48 straddles the boot's 0.42 and hides its edge, being 4.4
				// wide against 3.5.
				wear.cuff(s, leg, fur, 0.36, 0.48, [4.4, 4.2]);
			}
			wear.trunk(s, b, hide, girth(woman));
			wear.skirt(s, b, hide, {
				top: 4,
				hem: woman ? 17 : 15,
				waist: woman ? 5.7 : 6.8,
				wide: woman ? 9.4 : 8.8,
				folds: 9,
				fold: 0.12,
			});
			wear.cape(s, b, cloth, { top: 8.4, bottom: 13, long: 25, folds: 3, ragged: 5 }, { group: 72 });
			wear.belt(s, b, darkLeather, 4.2, woman ? 6.1 : 7.2, 1.4);
			for (const arm of wear.arms(b)) wear.cuff(s, arm, darkLeather, 0.5, 0.88, [3, 3.5]);
			wear.mantle(s, b, cloth, woman ? 8.8 : 10, 5.4, { folds: 5, fold: 0.14 });
			wear.ruff(s, b, fur, woman ? 5.2 : 6, 3, 9, 2);
			// The quiver hangs at the hip, feathers back.
			const p = b.pelvis;
			// Higher and further back than the quiver's other end, which is at height -6 and z 5,
			// so it tilts with the opening behind.
			const mouth = p.at(-11, 4, -7);
			s.limb(darkLeather, [
				{ at: p.at(-7.4, -6, 5), r: 2.4 },
				{ at: mouth, r: 3 },
			]);
			// Each pair spreads one feather. The start uses reduced shares of x and y and stays
			// within the mouth's radius of 3, while the tip uses them in full: (-1.4, 0) runs from
			// (-0.84, 0, -1) to (-3, 4, -5.4).
			for (const [x, y] of [
				[-1.4, 0],
				[0.8, 1.4],
				[0.6, -1.2],
			] as const)
				s.limb(feather, [
					{ at: add(mouth, p.way(x * 0.6, y * 0.5, -1)), r: 1.1 },
					{ at: add(mouth, p.way(-1.6 + x, 4 + y, -5.4)), r: 1.5 },
				]);
		},
	};
}
