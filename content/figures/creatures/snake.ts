/*
 * Builds the snake from a curve that is sampled into a body, with a raised neck and head joined to
 * its front end. The phase shifts the wave along the curve, so the walk cycle needs no changes of
 * its own. The neck point is the link: the head and throat take their sideways position from it in
 * shrinking shares. Falling lowers the head to the ground and bends the body further.
 */
import { material } from "../../drawing/materials";
import { Frame, type Vec } from "../../drawing/space";
import { actions, type Creature, cycle, eyes, FACE_GROUP, ink, painter, wave } from "./creature";

export function snake(): Creature {
	const scales = material("scales", "#5f9f6a", 0.5);
	const band = material("bands", "#e8d27a", 0.3);
	const belly = material("belly", "#f3ecc8");
	const face = ink("face", "#d9503c", "#6a2a3a", "#d9405a");
	return {
		key: "actor_snake",
		materials: [scales, band, belly, face],
		actions: actions({
			voice: "snake",
			stand: cycle(4, (t) => ({ stretch: 0.05 * wave(t) })),
			walk: cycle(6, () => ({})),
			pace: 95,
		}),
		shape(s, m, direction) {
			const ground = new Frame([0, m.lift * 0.4, m.ahead]);
			// At rest the head is raised by 13, and a stretch of 0.05 adds 1.5. Negative stretch
			// counts as zero, and fallen at 1 cancels the rise entirely.
			const rise = (1 - m.fallen) * (13 + 30 * Math.max(0, m.stretch) + m.rear * 0.25);
			// A wave runs down the body from the neck; the coil widens towards the middle.
			const spine = (t: number): Vec => {
				// The swing grows from 3 at the neck to 12 at the tail. Phases 0 and 1 give the
				// same curve, so the walk repeats without a jump.
				const sway = Math.sin((t * 1.6 - m.phase) * 2 * Math.PI) * (3 + 9 * t);
				const flat = m.fallen * 3 * Math.sin(t * 9);
				return ground.at(sway + flat, 3.6, 9 - 34 * t);
			};
			// The cube keeps the body thick for most of its length: the radius is 4.6 at the neck,
			// still about 4.1 halfway and 0.46 at the tail.
			const body = Array.from({ length: 15 }, (_, i) => ({ at: spine(i / 14), r: 4.6 * (1 - (i / 14) ** 3 * 0.9) }));
			s.limb(scales, body, { group: 20 });
			// The loop ends before 13, so i + 1 stays inside the 15 points. Each band covers a
			// third of the way to the next point and is 1.07 times as thick, so it shows over the
			// scales.
			for (let i = 1; i < 13; i += 2) {
				const [a, b] = [body[i], body[i + 1]];
				s.limb(
					band,
					[
						{ at: a.at, r: a.r * 1.07 },
						{ at: [(a.at[0] * 2 + b.at[0]) / 3, a.at[1], (a.at[2] * 2 + b.at[2]) / 3], r: a.r * 1.07 },
					],
					{ group: 20, lift: 0.02 },
				);
			}
			const neck = spine(0);
			// The head takes 0.4 of the neck's swing, so it stays steadier than the body, and it
			// darts 6 forward once bite passes 0.5.
			const h = new Frame([neck[0] * 0.4, 6 + rise, 14 + m.ahead * 0.6 + (m.bite > 0.5 ? 6 : 0)]).turned(-m.rear * 0.3);
			s.limb(
				scales,
				[
					{ at: neck, r: 4.6 },
					{ at: [neck[0] * 0.8, 4 + rise * 0.45, 13 + m.ahead * 0.4], r: 4.3 },
					{ at: h.at(0, -2, -3), r: 4 },
				],
				{ group: 20 },
			);
			s.limb(belly, [
				{ at: [neck[0] * 0.8, 3 + rise * 0.35, 15.6 + m.ahead * 0.4], r: 3 },
				{ at: h.at(0, -4, 0), r: 2.8 },
			]);
			s.ball(scales, h, [8.4, 6.2, 8.6], { group: FACE_GROUP });
			s.ball(scales, h.moved(0, -1.4, 5), [6.2, 4.2, 6], { group: FACE_GROUP });
			s.ball(band, h.moved(0, 4.8, -1.4), [3, 2, 4]);
			if (m.bite > 0.3) s.ball(belly, h.moved(0, -4.4 - 1.6 * m.bite, 5), [5, 2.2, 5]);
			const p = painter(direction, face);
			eyes(p, h, [5, 1.6, 6.4], m.eyes, ["ppp", "pwp", "ipi"], 0.7);
			p.stampOn(h.at(0, -3, 10.4), h.z, m.bite > 0.5 ? ["tmmmt", "tmbmt", ".mbm."] : ["mmmm", ".bb.", ".b.b"], 0.4);
			return p.dabs;
		},
	};
}
