/*
 * Builds the hedgehog in two forms: a walking animal with a face and feet, and a closed ball of
 * spikes for the attack. The bite value picks the form at the top of shape, which changes both the
 * frame and how far round the spikes reach. Body and spikes are drawn for both forms; the curled
 * one then returns early with no face marks, so whatever comes after that return belongs to the
 * walking form.
 */
import { material } from "../../drawing/materials";
import { Frame } from "../../drawing/space";
import { actions, type Creature, cycle, eyes, FACE_GROUP, ink, mood, painter, placed, wave } from "./creature";

export function hedgehog(): Creature {
	const spines = material("spines", "#7a5f78");
	const tips = material("tips", "#d9c3b0");
	const fur = material("fur", "#f0d9b5", 0, 0.8);
	const apple = material("apple", "#d9503f", 0.7);
	const leaf = material("leaf", "#6fa84c");
	const face = ink("face", "#6a4a3a", "#8a4450");
	return {
		key: "actor_hedgehog",
		materials: [spines, tips, fur, apple, leaf, face],
		actions: actions({
			voice: "hedgehog",
			steps: [1, 4],
			stepSound: "paw_step.wav",
			walk: cycle(6, (t) => ({ lift: Math.abs(wave(t)) * 1.4 })),
			// It curls up and rolls into its enemy.
			attack: [
				mood({ ahead: -4, stretch: -0.1, bite: 0.5 }),
				mood({ ahead: -6, rear: 40, bite: 1, lift: 2 }),
				mood({ ahead: 2, rear: -110, bite: 1, lift: 6 }),
				mood({ ahead: 12, rear: -230, bite: 1, lift: 3 }),
				mood({ ahead: 5, rear: 0, stretch: -0.1 }),
			],
			pace: 85,
		}),
		shape(s, m, direction) {
			// The wind-up pose has bite 0.5 and stays uncurled; the three poses with bite 1 roll.
			// Their rear of 40, -110 and -230 becomes the ball's turning angle.
			const ball = m.bite > 0.6;
			const f = ball ? new Frame([0, 11 + m.lift, m.ahead]).turned(-m.rear) : placed(m, 10);
			const k = 1 + m.stretch;
			s.ball(spines, f.moved(0, 1, -2), [12, 11 * k, 13], { group: 20 });
			for (let ring = 0; ring < 5; ring++) {
				// Rings climb from just below the middle to near the top, with fewer spikes as the
				// circle narrows.
				const up = -0.15 + ring * 0.36;
				const count = [11, 11, 9, 6, 1][ring];
				for (let i = 0; i < count; i++) {
					const spread = ball ? Math.PI : 2.25;
					// Angles are centred on pi, the back. A spread of 2.25 leaves a gap of about
					// 100 degrees in front for the face, and a spread of pi closes it. Odd rings
					// shift by half a step to fill the gaps of the ring below. The lone top spike
					// needs its own case, as the formula would give -1 and swing it forward.
					const a = Math.PI + (count === 1 ? 0 : (((i + (ring % 2) * 0.5) / (count - 0.5)) * 2 - 1) * spread);
					const [x, y, z] = [Math.sin(a) * Math.cos(up), Math.sin(up), Math.cos(a) * Math.cos(up)];
					const long = 1.34;
					s.limb(
						(i + ring) % 3 ? spines : tips,
						[
							{ at: f.at(x * 11, 1 + y * 10 * k, -2 + z * 12), r: 2.5 },
							{ at: f.at(x * 11 * long, 2.4 + y * 10 * k * long, -3.4 + z * 12 * long), r: 0.2 },
						],
						{ group: 21 + ((i * 7 + ring) % 5) },
					);
				}
			}
			if (ball) return [];
			const h = f.moved(0, -1.4, 9.6);
			s.ball(fur, h, [8.6, 7.4 * k, 6.6], { group: FACE_GROUP });
			s.limb(
				fur,
				[
					{ at: h.at(0, -1.4, 4), r: 4 },
					{ at: h.at(0, -0.6, 9.4), r: 1.7 },
				],
				{ group: FACE_GROUP },
			);
			s.ball(spines, h.moved(0, -0.2, 11), [1.6, 1.5, 1.4]);
			for (const side of [-1, 1]) {
				s.ball(fur, h.moved(side * 7.4, 5, -1), [2.6, 2.8, 1.7]);
				for (const z of [6, -8]) {
					// The sign of side * z pairs each front foot with the opposite hind foot,
					// giving a trot.
					const t = m.phase ? wave(m.phase + (side * z > 0 ? 0.5 : 0)) : 0;
					const foot = m.fallen
						? f.moved(side * 6, -10, z)
						: new Frame([side * 6, 1.7 + Math.max(0, t) * 2 + m.lift * 0.5, z + t * 2 + m.ahead]);
					s.ball(fur, foot, [2.5, 1.8, 3.2]);
				}
			}
			// Autumn's harvest travels on the spikes.
			s.ball(apple, f.moved(2, 14.4 * k, -4), [4.2, 3.9, 4.2]);
			s.limb(leaf, [
				{ at: f.at(2, 18 * k, -4), r: 0.6 },
				{ at: f.at(5.4, 20.4 * k, -4), r: 1.5, flat: 0.5 },
				{ at: f.at(8.4, 19.4 * k, -4), r: 0.2 },
			]);
			const p = painter(direction, face);
			eyes(p, h, [4.6, 2, 5.4], m.eyes, ["pp", "pw", "pp"], 0.7);
			for (const side of [-1, 1]) p.stampOn(h.at(side * 6.2, -1.6, 4.4), h.way(side * 0.85, 0, 0.5), ["bb"], 0.4);
			return p.dabs;
		},
	};
}
