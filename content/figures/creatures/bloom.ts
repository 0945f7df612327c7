/*
 * Grows a potted flower out of a few mood numbers. The root frame takes the lift and a little of
 * the forward move, the head's place is worked out from it, and the stalk is then bent to end just
 * under that head. Petals, heart and face all hang from a second frame set at the head, so they
 * tip and sway as one. The solids go into the sculpture, and the painted dabs are handed back at
 * the end.
 */
import { material } from "../../drawing/materials";
import { Frame, type Vec } from "../../drawing/space";
import { actions, type Creature, cycle, eyes, FACE_GROUP, ink, painter, wave } from "./creature";

export function bloom(): Creature {
	const petal = material("petals", "#e8708f", 0, 0.9);
	const heart = material("heart", "#f6d98a", 0.2, 0.8);
	const green = material("stalk", "#6fa84c");
	const leaf = material("leaves", "#4f8a54", 0.2);
	const earth = material("earth", "#8f6a4c");
	const face = ink("face", "#7a3f5a", "#7a2f4a", "#f0a08a");
	return {
		key: "actor_bloom",
		materials: [petal, heart, green, leaf, earth, face],
		actions: actions({
			voice: "bloom",
			stand: cycle(6, (t) => ({ phase: t })),
			walk: cycle(6, (t) => ({ phase: t, lift: 1.4 * Math.abs(wave(t)) })),
			pace: 120,
		}),
		shape(s, m, direction) {
			const sway = 3 * wave(m.phase);
			// Dying folds the stalk instead of rolling the body over: at fallen 1 this is 0.28, so
			// the head sinks from 29 to about 8 while it moves 14 forward.
			const up = 1 - 0.72 * m.fallen;
			const f = new Frame([0, m.lift, m.ahead * 0.4]);
			s.ball(earth, f.moved(0, 1.6, 0), [9.6, 3.6, 8.6]);
			const head: Vec = f.at(sway, 29 * up * (1 + m.stretch), 2 - m.rear * 0.34 + m.ahead * 1.1 + m.fallen * 14);
			s.limb(green, [
				{ at: f.at(0, 3, 0), r: 3 },
				{ at: f.at(-sway * 0.6, 12 * up, -3 - m.ahead * 0.3), r: 2.5 },
				{ at: [head[0], head[1] - 4, head[2] - 3], r: 2.3 },
			]);
			for (const side of [-1, 1]) {
				// The quarter turns to either side put the two leaves half a cycle apart, so one
				// rises as the other drops.
				const raise = 8 * m.bite + 2 * wave(m.phase + side * 0.25);
				s.limb(leaf, [
					{ at: f.at(side * 2, 5, 0), r: 1.3 },
					{ at: f.at(side * 10, (10 + raise) * up, 3 + 3 * m.bite), r: 4.2, flat: 0.4 },
					{ at: f.at(side * (18 - 3 * m.bite), (7 + raise * 1.4) * up + 1, 5 + 8 * m.bite), r: 0.3 },
				]);
				s.limb(leaf, [
					{ at: f.at(side * 1.4, 4, -2), r: 1.1 },
					{ at: f.at(side * 7, 7, -8), r: 3.4, flat: 0.4 },
					{ at: f.at(side * 10, 4, -14), r: 0.3 },
				]);
			}
			const h = new Frame(head).turned(-8 - m.rear * 0.5 + 60 * m.fallen, 0, sway * 2);
			// A bite closes the flower: at 1 the outer petal tips draw in from 15 to 9.75 and
			// reach 7 further forward.
			const spread = 1 - 0.35 * m.bite;
			// The second ring is turned by 0.45, about half of the 0.9 between petals, so it fills
			// the gaps of the first.
			for (const [count, long, z, turn] of [
				[7, 15, -3, 0],
				[7, 12.4, -1, 0.45],
			] as const)
				for (let i = 0; i < count; i++) {
					const a = (i / count) * 2 * Math.PI + turn;
					const [x, y] = [Math.sin(a), Math.cos(a)];
					s.limb(
						petal,
						[
							{ at: h.at(x * 5, y * 5, z), r: 3, flat: 0.6 },
							{ at: h.at(x * long * 0.7 * spread, y * long * 0.7 * spread, z + 2.4 * m.bite), r: 4.4, flat: 0.45 },
							{ at: h.at(x * long * spread, y * long * spread, z - 1 + 7 * m.bite), r: 2.2, flat: 0.45 },
						],
						{ group: 30 + (i % 3) + (turn ? 3 : 0) },
						h.z,
					);
				}
			// Must stay in the face group, because the painted face sticks to it and pets' finery
			// is measured by it.
			s.ball(heart, h, [8.6, 8.4, 5], { group: FACE_GROUP });
			const p = painter(direction, face);
			eyes(p, h, [3.6, 1.4, 4.6], m.eyes, ["pp", "pw", "pp", "pp"], 0.3);
			p.stampOn(h.at(0, -3, 5), h.z, m.bite > 0.5 ? [".mmmm.", "tmmmmt", "mmbbmm", ".tmmt."] : ["m..m", ".mm."], 0.4);
			for (const side of [-1, 1]) p.stampOn(h.at(side * 5.8, -1.6, 4), h.way(side * 0.5, 0, 0.8), ["bb"], 0.4);
			return p.dabs;
		},
	};
}
