/*
 * Builds the golem, a stack of separate boulders whose arms, legs and head are set from one pose.
 * The body frame carries torso, arms and head, while the feet stand in a ground frame of their own
 * and the knees are worked out between the two. A positive bite raises the fists and a negative
 * one slams them, which is how the attack poses drive the arms. Solids go to s, and the glowing
 * face is returned as the painter's dabs.
 */
import { material } from "../../drawing/materials";
import { Frame, type Vec } from "../../drawing/space";
import { actions, type Creature, cycle, eyes, FACE_GROUP, ink, mood, painter, placed, wave } from "./creature";

export function golem(): Creature {
	const rock = material("rock", "#a39a93", 0.1);
	const dark = material("dark rock", "#776c78", 0.1);
	const moss = material("moss", "#88a94c");
	const rune = material("runes", "#6fe0c8", 0.6, 0.6, 1);
	const face = ink("face", "#8ff2dc", "#3a3348");
	return {
		key: "actor_golem",
		materials: [rock, dark, moss, rune, face],
		actions: actions({
			voice: "boulder",
			steps: [2, 6],
			stand: cycle(4, (t) => ({ stretch: 0.025 * wave(t) })),
			walk: cycle(8, (t) => ({ lift: 1.6 * Math.abs(wave(t)) })),
			attack: [
				mood({ ahead: -2, rear: 6, bite: 0.4 }),
				mood({ ahead: -4, rear: 14, bite: 1 }),
				mood({ ahead: 2, rear: 2, bite: 0.7 }),
				mood({ ahead: 7, rear: -20, bite: -0.5 }),
				mood({ ahead: 4, rear: -10, bite: -0.3 }),
			],
			pace: 110,
		}),
		shape(s, m, direction) {
			// The body sinks from 26 to 19 as it falls. A phase of 0 stands for not walking, and
			// the last factor then removes the twist; without it cos(0) = 1 would hold a standing
			// golem turned by 6.
			const f = placed(m, 26 - 7 * m.fallen).turned(0, 6 * Math.cos(m.phase * 2 * Math.PI) * (m.phase ? 1 : 0));
			const k = 1 + m.stretch;
			// Takes a point already worked out through f, keeps f's orientation there, then tilts
			// the rock on three axes from one number, so that neighbouring boulders don't line up.
			const stone = (at: Vec, size: Vec, turn: number, m2 = rock, group?: number): void =>
				s.ball(m2, f.placed(at).turned(turn * 0.6, turn, turn * 0.7), size, group ? { group } : undefined);
			stone(f.at(0, -3, 0), [10.4, 7, 9.6], 12, dark);
			stone(f.at(0, 6 * k, 0.6), [15.4, 10.8, 13], -8);
			stone(f.at(-8, 12 * k, -3), [8, 6.4, 7.4], 20);
			stone(f.at(8.4, 12 * k, -2.4), [8.4, 6, 7.4], -24);
			// At most one of raise and slam is above zero. Bite 1 gives raise 24 and puts a still
			// hand at x 13.8, y 15.8, z 9.8 from the body; bite -0.5 gives slam 8 and puts it at
			// 17, -11.4, 13.
			const raise = Math.max(0, m.bite) * 24;
			const slam = Math.max(0, -m.bite) * 16;
			for (const side of [-1, 1]) {
				// The half-cycle offset makes the two feet lift in turn.
				const t = m.phase ? wave(m.phase + (side > 0 ? 0.5 : 0)) : 0;
				const swing = m.phase ? side * Math.cos(m.phase * 2 * Math.PI) : 0;
				const hand = f.at(
					side * (21 - raise * 0.3 - slam * 0.5),
					-13 + raise * 1.2 + slam * 0.2,
					5 + swing * 6 + raise * 0.2 + slam,
				);
				const elbow = f.at(side * 21.6, 1 + raise * 0.6, 1 + swing * 3 + slam * 0.4);
				stone(f.at(side * 16.4, 8.4 + raise * 0.2, 0), [6, 5.6, 6], side * 30, dark);
				stone(elbow, [5.4, 6.4, 5.4], side * -14);
				stone(hand, [7.6, 7, 7.6], side * 24);
				s.ball(rune, f.placed(hand).moved(side * 1, 1, 6.6), [1.9, 1.9, 1.6]);
				// Standing feet ignore the body's twist and take just part of its lift and
				// advance, so they stay planted beneath it. A fallen golem's feet hang from the
				// body instead.
				const ground = new Frame([0, m.lift * 0.3, m.ahead * 0.6]);
				const foot = m.fallen ? f.at(side * 8, -16, 4) : ground.at(side * 8, 4 + Math.max(0, t) * 5, 1 + swing * -6);
				// Halfway between foot and hip, pushed 1 up and 1 forward so that the leg looks
				// bent.
				const knee: Vec = [
					(foot[0] + f.at(side * 7, -6, 0)[0]) / 2,
					(foot[1] + f.at(0, -6, 0)[1]) / 2 + 1,
					(foot[2] + f.at(0, -6, 0)[2]) / 2 + 1,
				];
				stone(knee, [5.6, 6, 5.6], side * 16, dark);
				stone(foot, [7, 4.6, 8], side * -6);
			}
			const h = f.moved(0, 19 * k, 5).turned(-4);
			s.ball(rock, h, [9.4, 7.6, 8.4], { group: FACE_GROUP });
			s.ball(dark, h.moved(0, 4, 4.4), [9.2, 2.4, 5.4]);
			for (const [x, y, z, r] of [
				[-6, 18, -2, 5],
				[6.4, 17.4, -3, 4.6],
				[0, 27, 3, 5.4],
				[-15, 12.4, 0, 4],
			] as const)
				s.ball(moss, f.moved(x, y * k, z), [r, r * 0.5, r], { group: 40 });
			// A seedling has taken root on its head.
			s.limb(moss, [
				{ at: f.at(1, 28 * k, 3), r: 0.9 },
				{ at: f.at(1.6, 34 * k, 3), r: 0.9 },
			]);
			for (const side of [-1, 1])
				s.limb(moss, [
					{ at: f.at(1.6, 34 * k, 3), r: 0.8 },
					{ at: f.at(1.6 + side * 3.4, 37 * k, 3), r: 1.9, flat: 0.5 },
					{ at: f.at(1.6 + side * 6.4, 36 * k, 3), r: 0.3 },
				]);
			s.ball(rune, f.moved(0, 6 * k, 11.6), [2.6, 3.4, 1.4]);
			const p = painter(direction, face);
			eyes(p, h, [4, -0.6, 7.4], m.eyes, ["pppp", "piip", "pppp"], 0.5);
			p.stampOn(h.at(0, -4.6, 7.6), h.z, ["mmmm"], 0.5);
			return p.dabs;
		},
	};
}
