/*
 * Wraps the novice's outfit: its `dress` runs first, then a cape, a mantle and a gold star on the
 * chest are added over it.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { gold } from "../stuffs";
import { novice } from "./novice";
import type { Outfit } from "./outfit";

/** A novice who stayed one, and proud of it: the same clothes under a hero's cape. */
export function superNovice(): Outfit {
	const base = novice();
	// As `cloth` this is what a dye replaces; the novice's clothes keep their colours.
	const cape = material("hero's cape", "#3f6fb0");
	return {
		key: "super_novice",
		cloth: cape,
		materials: [...base.materials, cape, gold],
		dress(s, b, woman) {
			base.dress(s, b, woman);
			wear.cape(s, b, cape, { top: 9, bottom: 15, long: 33, folds: 3 }, { group: 75 });
			wear.mantle(s, b, cape, woman ? 8.4 : 9.4, 3.4, { fold: 0 });
			const star = b.chest.moved(0, -3.4, woman ? 7.4 : 8);
			for (let i = 0; i < 5; i++) {
				// Steps of 72 degrees, with sine across and cosine up, so the first point stands
				// upright at (0, 4) and the next lies near (3.8, 1.2).
				const a = (i / 5) * 2 * Math.PI;
				s.limb(
					gold,
					[
						{ at: star.at(0, 0, 0.4), r: 1.6 },
						{ at: star.at(Math.sin(a) * 4, Math.cos(a) * 4, 0), r: 0.3 },
					],
					{ group: 76 },
				);
			}
		},
	};
}
