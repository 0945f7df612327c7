/*
 * Builds the frog as a key, a set of materials, timed poses and a shape method that turns one pose
 * into a solid figure. Shape hangs body, legs and flower on a single frame taken from the pose, so
 * they move as one, and hands those solids to s. The face goes another way: a painter collects
 * flat marks, and its dabs are the return value. The materials made at the top are shared by the
 * materials list and the shape closure.
 */
import { material } from "../../drawing/materials";
import { actions, type Creature, eyes, FACE_GROUP, ink, mood, painter, placed, sinking } from "./creature";

export function frog(): Creature {
	const skin = material("skin", "#76a94c", 0.5);
	const belly = material("belly", "#f0e7b6", 0.2, 0.8);
	const spot = material("spots", "#4a7a4a", 0.3);
	const petal = material("petals", "#f7b9c9");
	const heart = material("heart", "#f3c24a");
	const face = ink("face", "#e3a93a", "#7a3f3a");
	return {
		key: "actor_frog",
		materials: [skin, belly, spot, petal, heart, face],
		actions: actions({
			voice: "frog",
			steps: [5],
			walk: [
				mood({ stretch: -0.2 }),
				mood({ stretch: 0.12, lift: 6, rear: 16, phase: 1 }),
				mood({ stretch: 0.08, lift: 14, rear: 8, phase: 1 }),
				mood({ stretch: 0.04, lift: 15, rear: -4, phase: 0.8 }),
				mood({ lift: 7, rear: -12, phase: 0.4 }),
				mood({ stretch: -0.22 }),
			],
			die: sinking(),
			pace: 85,
		}),
		shape(s, m, direction) {
			const f = placed(m, 9.5);
			// Stretch changes heights but not widths: the crouch at -0.2 gives k = 0.8, so the
			// body's 9 becomes 7.2 while 12.6 stays. Parts resting on the back multiply y by k
			// too, or they would float or sink.
			const k = 1 + m.stretch;
			// Phase 1 gives a reach of 8, which takes the end of the hind leg from z -7.6 back to
			// -15.6; phase 0 leaves it folded.
			const reach = m.phase * 8;
			s.ball(skin, f.moved(0, 0.5, -1), [12.6, 9 * k, 12], { group: FACE_GROUP });
			s.ball(belly, f.moved(0, -3.4 * k, 2.6), [10.6, 6.4 * k, 9.8], { group: 3 });
			for (const side of [-1, 1]) {
				// Thighs fold like a jack-knife and open in the leap.
				s.limb(skin, [
					{ at: f.at(side * 9, -3, -5), r: 4 },
					{ at: f.at(side * 14.4, 0.6 - reach * 0.6, -6 - reach * 0.5), r: 3.3 },
					{ at: f.at(side * 12.6, -7.6, -7.6 - reach), r: 2.4 },
				]);
				s.ball(spot, f.moved(side * 13, -8.6, -4 - reach * 1.3), [3, 1.4, 4.6]);
				s.limb(skin, [
					{ at: f.at(side * 8.4, -3.6, 6.4), r: 2.5 },
					{ at: f.at(side * 9.6, -8, 9 + reach * 0.5), r: 1.9 },
				]);
				s.ball(spot, f.moved(side * 9.8, -9, 10.4 + reach * 0.5), [2.9, 1.3, 2.9]);
				const eye = f.moved(side * 6.4, 8.6 * k, 5);
				s.ball(skin, eye, [4.4, 4.6, 4.4], { group: FACE_GROUP });
			}
			for (const [x, y, z] of [
				[4, 8.4, -4],
				[-5, 7.6, -6],
				[0, 6, -10.6],
				[9, 5, -4],
				[-10, 4.4, -3],
			] as const)
				s.ball(spot, f.moved(x, y * k, z), [2.2, 1.5, 2.2], { group: 4 });
			// A water lily has settled between its eyes.
			const lily = f.moved(-1, 9.4 * k, -1.6).turned(-10);
			// Six petals stand 60 degrees apart. The group alternates between 30 and 31, and
			// because six is even, the last petal also differs from the first.
			for (let i = 0; i < 6; i++) {
				const a = (i / 6) * 2 * Math.PI;
				s.limb(
					petal,
					[
						{ at: lily.at(0, 0, 0), r: 1.4 },
						{ at: lily.at(Math.sin(a) * 3.4, 1.6, Math.cos(a) * 3.4), r: 1.8 },
						{ at: lily.at(Math.sin(a) * 5.4, 4, Math.cos(a) * 5.4), r: 0.3 },
					],
					{ group: 30 + (i % 2) },
				);
			}
			s.ball(heart, lily.moved(0, 2.4, 0), [1.7, 1.5, 1.7]);
			const p = painter(direction, face);
			eyes(p, f, [6.4, 8.8 * k, 9], m.eyes, ["ppp", "pwp", "ppp", "ipi"], 0.5);
			p.stampOn(
				f.at(0, -0.4, 11.6),
				f.z,
				m.bite > 0.5 ? ["mmmmmmm", "mbbbbbm", ".mbbbm."] : ["m.....m", ".mmmmm."],
				0.45,
			);
			for (const side of [-1, 1]) p.stampOn(f.at(side * 9.4, 0.6, 7.4), f.way(side * 0.85, 0, 0.5), ["bb"], 0.35);
			return p.dabs;
		},
	};
}
