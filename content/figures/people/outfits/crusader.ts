/*
 * Builds the crusader's outfit in layers: mail, then plate on the limbs, then a cloth tabard
 * bearing an emblem, and a round shield behind. The tabard is a ball and two panels that share
 * group 61, while the shield's two discs have groups of their own. The shield is drawn from one
 * frame behind the chest, so moving that frame moves rim, face and emblem together.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { FACE, SKIN } from "../person";
import { darkLeather, gold } from "../stuffs";
import { girth, type Outfit } from "./outfit";

export function crusader(): Outfit {
	const cloth = material("tabard", "#f3ead6");
	const plate = material("plate", "#d3b679", 0.9);
	const mail = material("mail", "#6c6478", 0.3);
	const cross = material("sun", "#c2543f");
	return {
		key: "crusader",
		cloth,
		materials: [SKIN, FACE, cloth, plate, mail, cross, gold, darkLeather],
		dress(s, b, woman) {
			for (const leg of wear.legs(b)) {
				wear.trouser(s, leg, mail, 0.9, [3.7, 3]);
				wear.boot(s, leg, plate, 0.46, 3.9);
			}
			for (const arm of wear.arms(b)) {
				wear.sleeve(s, arm, mail, 0.9, [2.8, 2.7]);
				wear.cuff(s, arm, plate, 0.5, 0.9, [3.1, 4]);
				wear.hand(s, arm, darkLeather, 3);
			}
			wear.trunk(s, b, mail, girth(woman, 0.2));
			wear.skirt(s, b, mail, { top: 4, hem: 14, waist: woman ? 5.8 : 7, wide: woman ? 9.4 : 9, folds: 8, fold: 0.05 });
			const c = b.chest;
			s.ball(cloth, c.moved(0, -5.2, 0.6), woman ? [7.2, 6.6, 6.4] : [8.4, 7.2, 7.2], { group: 61 });
			wear.panel(s, b, cloth, { top: 8, hem: 5.5, half: 4.6, flare: 1.6, out: woman ? 7.4 : 8.2 }, { group: 61 });
			// Side -1 puts this panel on the back, with a smaller reach than the front one, 5.6
			// against 7.4 or 8.2.
			wear.panel(s, b, cloth, { side: -1, top: 8, hem: 9, half: 4.6, flare: 2.4, out: 5.6 }, { group: 61 });
			// Reaches 0.6 beyond the front panel for both builds, so the stripe lies on top of the
			// cloth.
			wear.panel(s, b, cross, { top: 6, hem: 9, half: 1, out: woman ? 8 : 8.8 });
			wear.belt(s, b, darkLeather, 4.4, woman ? 6.8 : 8, 1.3);
			s.ball(cross, c.moved(0, -4.6, woman ? 6.8 : 7.6), [2.3, 2.3, 0.9]);
			for (const side of [-1, 1] as const) wear.pauldron(s, b, side, plate, 5.6);
			wear.collar(s, b, plate, 6, 2.4);
			// The round shield rides on the back.
			const back = c.moved(0, -9, woman ? -8.6 : -9.4).turned(6);
			s.ball(gold, back, [12, 12, 2.4], { group: 62 });
			// The face is 2 smaller than the gold disc and sits 1 further back, so it covers the
			// middle and leaves a gold rim.
			s.ball(cloth, back.moved(0, 0, -1), [10, 10, 2.4], { group: 63 });
			s.ball(cross, back.moved(0, 0, -2.4), [3.6, 3.6, 1.8]);
			// Quarter turns put four dots round the centre: (0, 6.4), (6.4, 0), (0, -6.4) and
			// (-6.4, 0). Sine drives x, so the first one is at the top.
			for (let i = 0; i < 4; i++) {
				const a = (i * Math.PI) / 2;
				s.ball(cross, back.moved(Math.sin(a) * 6.4, Math.cos(a) * 6.4, -2), [1.5, 1.5, 1.2]);
			}
		},
	};
}
