/*
 * Assembles a wide, low crab whose face sits on stalked eyeballs instead of its body. One frame,
 * rocked a little by the stride, carries shell, legs, claws and eyes, and the stretch flattens the
 * parts that lie on or stand above the shell. None of its moods sets fallen, so it dies by
 * flattening and never takes the roll that the shared placing offers.
 */
import { material } from "../../drawing/materials";
import { actions, type Creature, cycle, eyes, ink, painter, placed, sinking, wave } from "./creature";

export function crab(): Creature {
	const shell = material("shell", "#e0704f", 0.7);
	const pale = material("underside", "#f8dcb8", 0.2);
	const dark = material("legs", "#b3483f", 0.4);
	const pearl = material("eyeballs", "#f6f0ff", 1);
	const sand = material("starfish", "#f3c257", 0.2);
	const face = ink("face", "#3f4a7a", "#7a2f3a");
	// Has to equal FACE_GROUP: the painter sticks eyes to that group, and finery takes these two
	// balls for the head.
	const eyeballs = 1;
	return {
		key: "actor_crab",
		materials: [shell, pale, dark, pearl, sand, face],
		actions: actions({
			voice: "crab",
			steps: [0, 3],
			walk: cycle(6, (t) => ({ lift: 0.8 * Math.abs(wave(t)) })),
			die: sinking(),
			pace: 75,
		}),
		shape(s, m, direction) {
			const f = placed(m, 9).turned(0, 0, 3 * wave(m.phase));
			// In the last dying mood this is 0.5, so the shell's half height goes from 7.6 to 3.8.
			// Spots, starfish and eyes use it too, or they would be left floating.
			const k = 1 + m.stretch;
			s.ball(pale, f.moved(0, -1.4, 1.6), [13.4, 6 * k, 9.4]);
			s.ball(shell, f.moved(0, 1.6, -0.4), [15.4, 7.6 * k, 10.8]);
			for (const [x, z] of [
				[-7, -2],
				[6, -4],
				[0.6, 2.4],
			] as const)
				s.ball(pale, f.moved(x, 8 * k, z), [2, 1.2, 2], { group: 30 });
			const star = f.moved(-4, 8.4 * k, -4.4).turned(-24);
			for (let i = 0; i < 5; i++) {
				const a = (i / 5) * 2 * Math.PI;
				s.limb(
					sand,
					[
						{ at: star.origin, r: 1.9, flat: 0.7 },
						{ at: star.at(Math.sin(a) * 5, 0, Math.cos(a) * 5), r: 1, flat: 0.7 },
					],
					{ group: 31 },
				);
			}
			for (const side of [-1, 1]) {
				for (const [i, z] of [5, 0, -5].entries()) {
					// Legs on one side are a third of a stride apart and the two sides half a
					// stride. Below zero the wave moves a foot only sideways, since the height is
					// cut off at 0.
					const t = m.phase ? wave(m.phase + i / 3 + (side > 0 ? 0.5 : 0)) : 0;
					s.limb(dark, [
						{ at: f.at(side * 11, -1, z), r: 2 },
						{ at: f.at(side * 18, 2.4 + Math.max(0, t) * 3, z * 1.3), r: 1.8 },
						{ at: f.at(side * (21 + t), -8 + Math.max(0, t) * 3, z * 1.5), r: 0.8 },
					]);
				}
				// The right claw is the bigger one, and it knows.
				const big = side < 0 ? 1.35 : 1;
				const up = m.bite * 7;
				// A full bite brings the claw from 15 to 12 across, 7 up and 5 forward, so both
				// close in before the face.
				const claw = f.moved(side * (15 - 3 * m.bite), 3 + up, 11 + 5 * m.bite);
				s.limb(shell, [
					{ at: f.at(side * 11, 0.6, 6), r: 2.4 },
					{ at: f.at(side * 16, 1 + up * 0.5, 8), r: 2.3 },
					{ at: claw.origin, r: 2.4 },
				]);
				// Half the gap between the jaw tips, from 0.9 shut to 3.3 wide open, before the
				// bigger claw's 1.35.
				const open = 0.9 + 2.4 * m.bite;
				s.ball(shell, claw.moved(0, 1.4, 2), [3.6 * big, 4 * big, 4 * big], { group: 40 + side });
				for (const jaw of [-1, 1])
					s.limb(jaw > 0 ? shell : pale, [
						{ at: claw.at(0, 1.4 + jaw * 1.8 * big, 4), r: 2.1 * big },
						{ at: claw.at(-side * 1.4, 1.4 + jaw * open * big, 9 * big), r: 0.5 },
					]);
				s.limb(dark, [
					{ at: f.at(side * 4.4, 6 * k, 7), r: 1.3 },
					{ at: f.at(side * 4.8, 12.4 * k, 9), r: 1.3 },
				]);
				s.ball(pearl, f.moved(side * 4.8, 14 * k, 9.4), [3.1, 3.3, 3.1], { group: eyeballs });
			}
			const p = painter(direction, face);
			eyes(p, f, [4.8, 13.8 * k, 12], m.eyes, ["pp", "pp", "pp"], 0.35);
			return p.dabs;
		},
	};
}
