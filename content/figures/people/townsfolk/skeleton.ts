/*
 * Builds a walking skeleton with a sword as a single sprite. It does without the people's shared
 * head and face: the skull is modelled here from two balls, and a helper stamps the eye sockets,
 * nose and teeth on it as dabs. The bones are set out first, then a ragged skirt and mantle and
 * the weapon. The sword goes into the same sculpture as the body, so its materials have to be in
 * this palette too.
 */
import { inks, type Material, material } from "../../../drawing/materials";
import { Painter } from "../../drawing/painter";
import type { Dab } from "../../drawing/raster";
import * as wear from "../garments";
import { HEAD_GROUP } from "../person";
import { type Bones, MAN } from "../pose";
import { leather } from "../stuffs";
import { WEAPON_MATERIALS, WEAPONS } from "../weapons";
import { standing, type Townsman } from "./townsman";

export function skeleton(): Townsman {
	const bone = material("bone", "#efe6cf", 0.15);
	const rag = material("rag", "#6d5478");
	const dark = inks("dark", "#ffdf7a", "#e0763c", "#2a1b2e", "#3b2838", "#5a4350", "#1c1220");
	// One list serves as both `materials` and `colours`, because there is no hair to recolour.
	const materials = [bone, rag, dark, leather, ...WEAPON_MATERIALS];
	return {
		key: "actor_skeleton",
		build: { ...MAN, arm: 9 },
		materials,
		colours: materials,
		actions: standing(
			{
				right: [6, -9, 6],
				left: [6, -11, 5],
				trunk: [12, 6, 0],
				head: [-4, -6, 0],
				weapon: [0, 0.7, 0.8],
			},
			"skeleton",
		),
		dress(s, b, direction) {
			const h = b.head;
			s.ball(bone, h.moved(0, 1.4, 0), [11.8, 11, 11.6], { group: HEAD_GROUP });
			s.ball(bone, h.moved(0, -6.6, 4), [7.6, 5.4, 7], { group: HEAD_GROUP });
			s.limb(bone, [
				{ at: b.pelvis.at(0, 2, -1), r: 1.7 },
				{ at: b.chest.at(0, 0, -2), r: 1.7 },
				{ at: h.at(0, -8, -1), r: 1.7 },
			]);
			const c = b.chest;
			// Three ribs, given as height and radius. Each is 2.6 tall and they are 3.6 apart,
			// which leaves gaps of 1 where the spine shows.
			for (const [y, r] of [
				[-1.6, 6.4],
				[-5.2, 6.8],
				[-8.8, 5.8],
			] as const) {
				// `k` rounds the rib's edges, and the depth is 0.8 of the width. For the middle
				// rib, radius 6.8, the inner rings are 6.8 by 5.44 and the outer ones about 5.85
				// wide.
				const ring = (up: number, k: number) => ({ at: c.at(0, y + up, 0), wide: r * k, deep: r * 0.8 * k, frame: c });
				s.loft(bone, [ring(-1.3, 0.86), ring(-0.7, 1), ring(0.7, 1), ring(1.3, 0.86)], undefined, 16);
			}
			s.ball(bone, b.pelvis.moved(0, 0, 0), [6, 3, 4.4]);
			// Arms and legs share the same shape of root, joint and end, so one loop serves the
			// four; the ball thickens the elbow or knee.
			for (const limb of [b.right, b.left, b.rightLeg, b.leftLeg]) {
				s.limb(bone, [
					{ at: limb.root, r: 2.1 },
					{ at: limb.joint, r: 1.5 },
					{ at: limb.end.origin, r: 1.7 },
				]);
				s.ball(bone, limb.end.placed(limb.joint), [2.4, 2.4, 2.4]);
			}
			for (const arm of wear.arms(b)) wear.hand(s, arm, bone, 2.7);
			for (const leg of wear.legs(b)) s.ball(bone, leg.end.moved(0, -0.6, 2.4), [2.8, 2.2, 5]);
			wear.skirt(s, b, rag, { top: 2.5, hem: 14, waist: 6, wide: 7.4, folds: 5, fold: 0.2 });
			wear.mantle(s, b, rag, 8, 4, { folds: 5, fold: 0.16 });
			WEAPONS.sword(s, b);
			return skullFace(b, dark, direction);
		},
	};
}

function skullFace(b: Bones, ink: Material, direction: number): Dab[] {
	// The letters here are the ones the stamps below may use; a dot leaves a gap.
	const p = new Painter(direction, ink, "yodnt", HEAD_GROUP);
	const h = b.head;
	for (const side of [-1, 1])
		p.stampOn(h.at(side * 4.9, -1.4, 10.4), h.way(side * 0.6, 0, 0.8), [".ddd.", "ddddd", "ddydd", "ddodd", ".ddd."]);
	p.stampOn(h.at(0, -5.4, 11.4), h.z, ["nn", "nn"]);
	p.stampOn(h.at(0, -9.6, 10.6), h.z, ["t.t.t.t", "t.t.t.t"]);
	return p.dabs;
}
