/*
 * Builds the high wizard's outfit, a dark inner robe under a cape, an open coat and a wide
 * fur-trimmed collar, with three orbs around it. The dress function draws from the inside out and
 * ends with the orbs. Those are placed from the pelvis, not from the arms or chest, so they keep
 * their ring whatever the arms do.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { darkLeather, gold } from "../stuffs";
import { girth, type Outfit } from "./outfit";

export function highWizard(): Outfit {
	const cloth = material("great coat", "#6a3f8f");
	const inner = material("inner robe", "#2f2c52");
	const fur = material("ermine", "#f6efe4");
	const orb = material("orbs", "#ffb84a", 1, 0.7, 0.6);
	return {
		key: "high_wizard",
		cloth,
		materials: [SKIN, FACE, cloth, inner, fur, orb, gold, darkLeather],
		dress(s, b, woman) {
			for (const leg of wear.legs(b)) wear.boot(s, leg, darkLeather, 0.5, 3.3);
			for (const arm of wear.arms(b)) wear.hand(s, arm, SKIN, 2.7);
			wear.trunk(s, b, inner, girth(woman));
			// The hem figure differs widely between the builds, 13 for a woman and 5 for a man,
			// while waist and width are shared.
			wear.skirt(s, b, inner, { top: 4, hem: woman ? 13 : 5, waist: 5, wide: 9, folds: 8, fold: 0.05 });
			wear.cape(s, b, cloth, { top: 11, bottom: 21, long: 42, folds: 5 }, { group: 77 });
			wear.coat(s, b, cloth, {
				top: 7,
				hem: 4.6,
				waist: woman ? 5.8 : 7,
				wide: woman ? 13 : 12.6,
				folds: 6,
				fold: 0.07,
				open: 40,
			});
			wear.belt(s, b, gold, 6, woman ? 6.1 : 7.4, 1.6);
			wear.panel(s, b, gold, { top: 6, hem: 9, half: 1.8, flare: 0.8, out: 9 });
			for (const arm of wear.arms(b)) {
				wear.sleeve(s, arm, cloth, 0.6, [3.2, 3.8]);
				wear.cuff(s, arm, cloth, 0.36, 0.88, [3.4, 6.6]);
				// The fur starts at 0.84, before the cloth cuff ends at 0.88, and is wider, 6.9
				// against 6.6, so it wraps the edge.
				wear.cuff(s, arm, fur, 0.84, 0.95, [6.9, 6.9]);
			}
			wear.mantle(s, b, cloth, woman ? 11 : 12.4, 5, { folds: 0, fold: 0 });
			wear.ruff(s, b, fur, woman ? 7.4 : 8.4, 3.2, 12, 1.6);
			wear.collar(s, b, cloth, 13.6, 14);
			// Three small suns keep him company.
			for (let i = 0; i < 3; i++) {
				// A third of a turn separates the orbs, and the 0.5 keeps the first off the centre
				// line. It lands at x 9.1, z 12.0; the others at about (9.9, -15.7) and (-19.0,
				// -2.4).
				const a = (i / 3) * 2 * Math.PI + 0.5;
				// The ring is an oval, 19 by 16, set 2 towards the back. Vertical wind lifts all
				// three equally, at 0.4 of its strength.
				const ball = b.pelvis.moved(Math.sin(a) * 19, 10 + b.pose.wind[1] * 0.4, Math.cos(a) * 16 - 2);
				s.ball(orb, ball, [2.5, 2.5, 2.5]);
			}
		},
	};
}
