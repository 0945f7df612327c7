/*
 * Builds the rabbit with a hopping walk, paws that spread in the air and one drooping ear. The
 * body frame carries trunk and paws; a head frame derived from it carries ears and face, so the
 * head follows the body's tilt and stretch without being squashed itself. The ears' inner lining
 * is computed from the same points as the fur, which keeps the two together as they flap.
 */
import { inks, material } from "../../drawing/materials";
import { add, mix } from "../../drawing/space";
import { actions, type Creature, eyes, FACE_GROUP, mood, painter, placed, wave } from "./creature";

export function moonRabbit(): Creature {
	const fur = material("fur", "#d6d0ee", 0, 0.8);
	const belly = material("belly", "#f6f1fb", 0, 0.7);
	const rose = material("rose", "#ee9fae");
	const face = inks("face", "#fffaf2", "#8a4f9c", "#2a1b2e", "#a85270", "#f08a9a", "#e3a92e");
	return {
		key: "lunatic",
		materials: [fur, belly, rose, face],
		actions: actions({
			voice: "rabbit",
			steps: [5],
			stepSound: "paw_step.wav",
			walk: [
				mood({ stretch: -0.14, phase: 0 }),
				mood({ stretch: 0.08, lift: 4, rear: 12, phase: 0.25 }),
				mood({ stretch: 0.06, lift: 10, rear: 8, phase: 0.5 }),
				mood({ lift: 11, rear: -4, phase: 0.6 }),
				mood({ lift: 5, rear: -12, phase: 0.75 }),
				mood({ stretch: -0.16, rear: -4, phase: 0 }),
			],
			pace: 90,
		}),
		shape(s, m, direction) {
			const f = placed(m, 9).turned(0);
			const k = 1 + m.stretch;
			// Half a sine wave over the phase: 0 when crouched, about 2.8 at phase 0.25 and the
			// full 4 at 0.5. Hind paws move back by this much and front paws forward, then close
			// up for the landing.
			const out = Math.sin(m.phase * Math.PI) * 4;
			s.ball(fur, f.moved(0, -0.5, -3), [9.6, 8.6 * k, 10]);
			s.ball(belly, f.moved(0, -1.5, 1.5), [7.4, 7 * k, 7.4]);
			for (const side of [-1, 1]) {
				s.ball(fur, f.moved(side * 7, -6.4 * k, -2 - out), [3.2, 2.6, 6]);
				s.ball(belly, f.moved(side * 3.6, -6.6 * k, 7.2 + out), [2.4, 2.4, 3]);
			}
			s.ball(belly, f.moved(0, 0.5, -13.6), [4.2, 4.2, 4.2]);
			const h = f.moved(0, 11 * k, 4).turned(-10);
			s.ball(fur, h, [10.2, 9.2, 9.2], { group: FACE_GROUP });
			s.ball(belly, h.moved(0, -3.6, 4.6), [6.6, 4.8, 5.2], { group: FACE_GROUP });
			// Rising pulls the ears down: a lift of 11 takes off 5.5.
			const flap = 5 * wave(m.phase) - m.lift * 0.5;
			for (const side of [-1, 1]) {
				// The tip takes 0.7 of the flap and the middle 0.3, so the ear bends instead of
				// swinging stiffly. On the positive side the tip hangs 9 lower and 3 further
				// forward.
				const tip = h.at(side * 13, 22 + flap * 0.7 - (side > 0 ? 9 : 0), -4 + (side > 0 ? 3 : 0));
				const middle = h.at(side * 8.4, 17 + flap * 0.3, -2);
				s.limb(fur, [
					{ at: h.at(side * 4, 7, -1), r: 2.4 },
					{ at: middle, r: 3.4, flat: 0.6 },
					{ at: tip, r: 2, flat: 0.6 },
				]);
				// The lining is pushed forward out of the fur, or it would be buried, and it stops
				// short of the tip so that fur frames it.
				s.limb(rose, [
					{ at: h.at(side * 4.6, 9, 1), r: 1 },
					{ at: add(middle, h.way(0, 0, 2)), r: 1.7, flat: 0.5 },
					{ at: add(mix(middle, tip, 0.7), h.way(0, 0, 1.6)), r: 0.9, flat: 0.5 },
				]);
			}
			const p = painter(direction, face);
			eyes(p, h, [5, 0.2, 8.4], m.eyes, ["ppp", "pwp", "ppp", "iii"]);
			p.stampOn(h.at(0, -2.6, 9.6), h.z, m.bite > 0.5 ? ["bb", "mm", "ww"] : ["bb", "mm"], 0.4);
			p.stampOn(h.at(0, 6, 7.4), h.z, [".tt", "tt.", "tt.", ".tt"], 0.4);
			for (const side of [-1, 1]) p.stampOn(h.at(side * 7.2, -3.2, 6.8), h.way(side * 0.8, 0, 0.6), ["bb"], 0.4);
			return p.dabs;
		},
	};
}
