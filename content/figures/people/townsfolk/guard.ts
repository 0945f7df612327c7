/*
 * Builds a town guard complete with head, helmet and spear. Unlike the outfits, its `dress` takes
 * a direction, draws the head itself and hands back the painted face. Clothes go on first, from
 * legs to mantle; the helmet then follows the head's frame and the spear the weapon's, so both
 * move with the pose.
 */
import { material } from "../../../drawing/materials";
import * as wear from "../garments";
import { HAIR_MATERIALS } from "../hair";
import { FACE, face, head, SKIN } from "../person";
import { MAN } from "../pose";
import { gold, leather, steel } from "../stuffs";
import { WEAPON_MATERIALS } from "../weapons";
import { hairOf, standing, type Townsman } from "./townsman";

export function guard(): Townsman {
	const coat = material("coat", "#8c3f4a");
	const mail = material("mail", "#5f6678", 0.3);
	const plume = material("plume", "#f0c45a");
	// Used at the start of both `materials` and `colours`, so that these entries stay in the same
	// places in the two lists.
	const own = [SKIN, FACE, coat, mail, steel, gold, plume, leather];
	return {
		key: "actor_guard",
		build: MAN,
		materials: [...own, ...HAIR_MATERIALS, ...WEAPON_MATERIALS],
		colours: [...own, ...hairOf("#5a4a44", "#d8524f"), ...WEAPON_MATERIALS],
		actions: standing({ right: [7, -6, 6], left: [3.4, -14, 2], weapon: [0, 1, 0.02] }, "man"),
		dress(s, b, direction) {
			head(s, b);
			for (const leg of wear.legs(b)) {
				wear.trouser(s, leg, mail, 0.9, [3.8, 3.1]);
				wear.boot(s, leg, leather, 0.48, 3.7);
			}
			for (const arm of wear.arms(b)) {
				wear.hand(s, arm, leather, 3);
				wear.sleeve(s, arm, mail, 0.9, [2.9, 2.7]);
				wear.cuff(s, arm, steel, 0.56, 0.88, [3.1, 3.5]);
			}
			wear.trunk(s, b, coat, [7, 6.4, 7.6, 7]);
			wear.skirt(s, b, coat, { top: 5, hem: 12.5, waist: 7.4, wide: 10, folds: 4, fold: 0.07 });
			wear.panel(s, b, gold, { top: 14, hem: 12.8, half: 2.2, out: 8.6 });
			// 1 narrower on each side, 1 shorter and 0.6 further out than the gold panel, which
			// leaves a gold edge.
			wear.panel(s, b, coat, { top: 14, hem: 13.8, half: 1.2, out: 9.2 });
			wear.belt(s, b, leather, 4.6, 7.6, 1.5);
			for (const side of [-1, 1] as const) wear.pauldron(s, b, side, steel, 5);
			wear.mantle(s, b, mail, 7.4, 2.6, { fold: 0 });
			const h = b.head;
			// One ring of the helmet at height `up`. Its plane tips back by 8 degrees, while its
			// centre is measured in the head's untilted frame.
			const rim = (up: number, r: number) => ({ at: h.at(0, up, -0.6), wide: r, deep: r, frame: h.turned(-8) });
			// From bottom to top, the rings widen to a brim of 17, well past the skull's 13.2,
			// then narrow until 0.01 closes the crown at height 18.
			s.loft(
				steel,
				[rim(4.4, 15.4), rim(5.4, 17), rim(7, 15), rim(12, 13), rim(16, 8), rim(18, 0.01)],
				{ group: 81 },
				24,
			);
			s.limb(gold, [
				{ at: h.at(0, 6.6, 14.6), r: 1 },
				{ at: h.at(0, 14.6, 9.4), r: 1.2 },
				{ at: h.at(0, 18.4, -1), r: 1.4 },
			]);
			// The plume rises from the crown to 24.5, then falls behind the head and thins out.
			s.limb(plume, [
				{ at: h.at(0, 18.5, 0), r: 1.6 },
				{ at: h.at(0, 24.5, -5), r: 3.4 },
				{ at: h.at(0, 21.5, -13), r: 3.4 },
				{ at: h.at(0, 12, -18), r: 1.2 },
			]);
			for (const side of [-1, 1])
				s.limb(steel, [
					{ at: h.at(side * 13, 4, 0), r: 2.4 },
					{ at: h.at(side * 12.4, -6, 3.4), r: 1.8 },
				]);
			const f = b.weapon;
			// Picked by position, first and third, so the order of WEAPON_MATERIALS matters here.
			const [blade, , wood] = WEAPON_MATERIALS;
			// The weapon's frame starts at the right hand with y along the shaft: 22 below the
			// grip and 36 above it.
			s.limb(wood, [
				{ at: f.at(0, -22, 0), r: 1.1 },
				{ at: f.at(0, 36, 0), r: 1.1 },
			]);
			s.limb(blade, [
				{ at: f.at(0, 36, 0), r: 2.4, flat: 0.5 },
				{ at: f.at(0, 46, 0), r: 0.2 },
			]);
			// The tassel spans 32.6 to 36.4 and hides the joint of shaft and blade at 36.
			s.ball(plume, f.moved(0, 34.5, 0), [1.9, 1.9, 1.9]);
			return face(b, direction);
		},
	};
}
