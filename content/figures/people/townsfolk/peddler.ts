/*
 * Builds a stout trader as a single sprite, with a coat, wide trousers, a moustache and a
 * feathered turban. The palette and pose are fixed when the object is made; the dressing routine
 * then reads the bones it is given and adds solids from the body outwards, ending with the
 * headgear. The face is returned as dabs, apart from the solids.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { HAIR, HAIR_MATERIALS } from "../hair";
import { FACE, face, head, SKIN } from "../person";
import { MAN } from "../pose";
import { gold, leather, white } from "../stuffs";
import { hairOf, standing, type Townsman } from "./townsman";

export function peddler(): Townsman {
	const coat = material("coat", "#5d7f3f");
	const shirt = material("shirt", "#f0dcae");
	const turban = material("turban", "#c9603c");
	const own = [SKIN, FACE, coat, shirt, turban, gold, leather, white];
	return {
		key: "actor_merchant",
		build: { ...MAN, stance: 5.2 },
		materials: [...own, ...HAIR_MATERIALS],
		colours: [...own, ...hairOf("#6a4632", "#c9603c")],
		actions: standing({ right: [6, -7, 7], left: [2, -11, 6], trunk: [-2, 0, 0] }, "man"),
		dress(s, b, direction) {
			head(s, b);
			for (const leg of wear.legs(b)) {
				wear.trouser(s, leg, turban, 0.76, [4.6, 4.6]);
				wear.boot(s, leg, leather, 0.74, 3.5);
			}
			for (const arm of wear.arms(b)) {
				wear.hand(s, arm, SKIN);
				wear.sleeve(s, arm, coat, 0.8, [3.4, 3.9]);
				wear.cuff(s, arm, shirt, 0.76, 0.88, [4.2, 4.2]);
			}
			wear.trunk(s, b, shirt, [7.6, 7.8, 8, 7]);
			s.ball(shirt, b.pelvis.moved(0, 7.5, 2.6), [9.2, 8, 8.2]);
			// This skirt part of the coat and the ball below it carry the same group, 82, so
			// renumber them together.
			wear.skirt(s, b, coat, { top: 12, hem: 12, waist: 8, wide: 11, folds: 4, fold: 0.1 }, { group: 82 });
			s.ball(coat, b.chest.moved(0, -6, -1.8), [9.2, 7.4, 6.6], { group: 82 });
			wear.panel(s, b, shirt, { top: 15, hem: 15, half: 2.8, flare: 1.4, out: 10.6 });
			wear.belt(s, b, gold, 6.4, 10.2, 1.5);
			s.ball(leather, b.pelvis.moved(8.6, 1, 4.6), [3, 3.8, 3]);
			const h = b.head;
			s.ball(HAIR, h.moved(0, 0.6, -2.2), [13.9, 12.4, 12.6]);
			// Half a moustache for each side, in the hair's own material so that it takes the hair
			// colour, thinning from 1.6 to 0.3 at the tip.
			for (const side of [-1, 1])
				s.limb(HAIR, [
					{ at: h.at(side * 0.8, -6.6, 13.2), r: 1.6 },
					{ at: h.at(side * 4.6, -7.4, 12.2), r: 1.5 },
					{ at: h.at(side * 7, -5.4, 11), r: 0.3 },
				]);
			// One roll of cloth from five rings, narrower at its edges. With `up` 7 and `r` 15.4
			// the rings run from height 4.4 to 9.6, 15.4 wide in the middle and about 13.2 at both
			// ends. Only the rings' frame takes the tilt; their centres stay on the head's own
			// axis.
			const wrap = (up: number, r: number, tilt: number) =>
				s.loft(
					turban,
					[-2.6, -1.8, 0, 1.8, 2.6].map((y, i) => ({
						at: h.at(0, up + y, -0.8),
						wide: r * [0.86, 0.97, 1, 0.97, 0.86][i],
						deep: r * [0.86, 0.97, 1, 0.97, 0.86][i],
						frame: h.turned(-10, 0, tilt),
					})),
					undefined,
					22,
				);
			// The two rolls lean opposite ways, 7 and -8, so they cross like wound cloth; the ball
			// after them fills the top.
			wrap(7, 15.4, 7);
			wrap(11, 14.6, -8);
			s.ball(turban, h.moved(0, 13, -1.4), [12, 7.6, 11.6]);
			s.ball(gold, h.moved(0, 10, 14.4), [2, 2.3, 1.4]);
			s.limb(white, [
				{ at: h.at(0, 12, 14), r: 0.8 },
				{ at: h.at(1, 19, 12), r: 1.9 },
				{ at: h.at(3.4, 23, 8), r: 0.4 },
			]);
			return face(b, direction);
		},
	};
}
