/*
 * Makes a round chick out of one ball of down, with wings, beak, feet and half an eggshell set
 * around it. Nearly everything is placed from the body frame, and heights that must stay on the
 * surface are scaled by the same stretch as the ball. The walk is four hand-set moods that squash,
 * hop and land, rather than an even cycle.
 */
import { material } from "../../drawing/materials";
import { Frame } from "../../drawing/space";
import { actions, type Creature, eyes, FACE_GROUP, ink, mood, painter, placed, wave } from "./creature";

export function chick(): Creature {
	const down = material("down", "#f6cf57", 0, 0.8);
	const beak = material("beak", "#e8863c", 0.3);
	const shell = material("eggshell", "#fbf4e6", 0.3);
	const speck = material("speckles", "#b58a6a");
	const face = ink("face", "#7a5a3a", "#a8503c");
	return {
		key: "actor_chick",
		materials: [down, beak, shell, speck, face],
		actions: actions({
			voice: "chick",
			steps: [3],
			stepSound: "paw_step.wav",
			walk: [
				mood({ stretch: -0.12, phase: 0 }),
				mood({ stretch: 0.1, lift: 4, phase: 0.3 }),
				mood({ stretch: 0.04, lift: 6, phase: 0.6 }),
				mood({ stretch: -0.06, lift: 1, phase: 0.9 }),
			],
			pace: 100,
		}),
		shape(s, m, direction) {
			const f = placed(m, 11);
			const k = 1 + m.stretch;
			s.ball(down, f, [11.4, 10.6 * k, 11], { group: FACE_GROUP });
			// The tail shares the face group with the body, so it also counts when finery measures
			// the head and draws the measured middle backward.
			s.ball(down, f.moved(0, 1.5 * k, -10.6).turned(-30), [4, 3, 4.4], { group: FACE_GROUP });
			// Being off the ground at all spreads the wings fully; otherwise they open with the
			// beak, so a bite of 0.4 turns them 18 + 62 * 0.4, about 43 degrees.
			const flap = m.lift ? 1 : m.bite;
			for (const side of [-1, 1]) {
				const wing = f.moved(side * 11.4, -0.6 + flap * 3, -1.6).turned(0, 0, side * (18 + 62 * flap));
				s.ball(down, wing, [2.8, 5.6, 6]);
				const step = m.phase ? side * wave(m.phase) * 2.4 : 0;
				// Feet take only 0.8 of the lift: at lift 6 they rise 4.8, so the legs seem to
				// stretch in the hop. Once it falls they belong to the body.
				const foot = m.fallen
					? f.moved(side * 4, -11.5, 2)
					: new Frame([side * 4.2, 1.4 + m.lift * 0.8, 1.4 + step + m.ahead]);
				s.ball(beak, foot, [2.3, 1.4, 3.6]);
			}
			s.limb(beak, [
				{ at: f.at(0, -0.6, 10.4), r: 2.5 },
				{ at: f.at(0, -1.6 - m.bite, 14.2), r: 1 },
			]);
			// Half the egg it came from still sits on its head.
			const cap = f.moved(0.8, 7.6 * k, -1.4).turned(-10, 0, -10);
			// Rings share the tilted cap frame. The folds fade from 0.1 at the rim to none higher
			// up, which leaves only the broken edge wavy.
			const ring = (y: number, r: number, fold = 0) => ({
				at: cap.at(0, y, 0),
				wide: r,
				deep: r,
				frame: cap,
				folds: 7,
				fold,
			});
			s.loft(
				shell,
				[ring(-1, 8.6, 0.1), ring(1.4, 8.6, 0.04), ring(4, 7), ring(6.2, 4.2), ring(7.2, 0.01)],
				{ group: 21 },
				28,
			);
			for (const [x, y, z] of [
				[4, 3.6, 5.4],
				[-4.8, 3.4, 4.4],
				[-3, 4.6, -5],
				[5, 3.4, -4],
			] as const)
				s.ball(speck, cap.moved(x, y, z), [1.3, 1.1, 1.3], { group: 21 });
			const p = painter(direction, face);
			eyes(p, f, [4.8, 1.6, 9.4], m.eyes, ["ppp", "pwp", "ppp", "ppp"], 0.65);
			for (const side of [-1, 1]) p.stampOn(f.at(side * 7.8, -1.6, 7.4), f.way(side * 0.8, 0, 0.6), ["bb"], 0.35);
			return p.dabs;
		},
	};
}
