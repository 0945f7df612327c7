/*
 * Builds a walking tree stump with a hollow face, root feet, branch arms and a budding twig. The
 * trunk rocks from side to side in a body frame that also carries arms, greenery and face; the
 * feet stand in upright frames of their own, so the rocking doesn't lift them. The folded rings
 * give the bark its ridges, and the pale cut face is a second loft set inside the rim.
 */
import { material } from "../../drawing/materials";
import { Frame } from "../../drawing/space";
import { actions, type Creature, cycle, eyes, FACE_GROUP, ink, painter, placed, wave } from "./creature";

export function stump(): Creature {
	const bark = material("bark", "#8f6a4c");
	const wood = material("heartwood", "#e6c592");
	const leaf = material("leaves", "#74a84c");
	const moss = material("moss", "#9db552");
	const face = ink("face", "#f3b84a", "#3f2430");
	return {
		key: "actor_stump",
		materials: [bark, wood, leaf, moss, face],
		actions: actions({
			voice: "stump",
			steps: [1, 4],
			walk: cycle(6, (t) => ({ lift: 1.6 * Math.abs(wave(t)) })),
			pace: 115,
		}),
		shape(s, m, direction) {
			const f = placed(m, 5).turned(0, 0, 7 * wave(m.phase));
			const k = 1 + m.stretch;
			// Each ring has nine folds, and their depth can be set ring by ring: deeper at the
			// roots and the broken rim, shallower on the cut wood.
			const ring = (y: number, r: number, fold = 0.05) => ({
				at: f.at(0, y * k, 0),
				wide: r,
				deep: r * 0.96,
				frame: f,
				folds: 9,
				fold,
			});
			s.loft(
				bark,
				[
					ring(-3, 0.1),
					ring(-2.6, 9.4, 0.1),
					ring(2, 10),
					ring(12, 9.4),
					ring(22, 9.8),
					ring(27, 11, 0.08),
					ring(28, 9.4),
				],
				{ group: FACE_GROUP },
				36,
			);
			// Runs inwards from 27.6 to 27.4, a slightly hollow top that stays below the bark's
			// rim at 28.
			s.loft(wood, [ring(27.6, 9.4, 0.02), ring(27.4, 0.01)], { group: 31 }, 24);
			for (const side of [-1, 1]) {
				// With phase 0 both step and swing are 0, so a standing stump keeps its feet
				// level. While walking, the sign of side lets one foot rise at a time.
				const step = m.phase ? Math.max(0, side * wave(m.phase)) * 4 : 0;
				const swing = m.phase ? side * 5 * Math.cos(m.phase * 2 * Math.PI) : 0;
				const foot = new Frame([side * 6.4, 2.4 + step + m.lift, 2 + swing + m.ahead]);
				// Three roots fan out from each foot, the middle one reaching forward to 3.4 and
				// the outer two to 1.3. Once it has fallen, they hang from the trunk instead of
				// the ground.
				for (const turn of [-0.7, 0, 0.7])
					s.limb(
						bark,
						[
							{ at: m.fallen ? f.at(side * 5, -2, 0) : foot.at(0, 1.4, -1), r: 3 },
							{
								at: m.fallen
									? f.at(side * 7 + turn * 3, -6, turn * 5)
									: foot.at(side * 3 + turn * 3, -1.4, 3.4 - Math.abs(turn) * 3),
								r: 1.1,
							},
						],
						{ group: 40 + side },
					);
				const raise = 9 * m.bite;
				// Bite moves the hand inwards, up and forward together: from 17, 11, 4 at bite 0
				// to 13, 20, 12 at bite 1, with k at 1.
				const hand = f.at(side * (17 - m.bite * 4), (11 + raise) * k, 4 + 8 * m.bite);
				s.limb(bark, [
					{ at: f.at(side * 9, 14 * k, 0), r: 2.8 },
					{ at: f.at(side * 14, (12 + raise * 0.6) * k, 1), r: 2.2 },
					{ at: hand, r: 1.8 },
				]);
				// The twigs are offset from the finished hand point rather than through f, so they
				// follow the hand but don't tilt with the trunk.
				for (const up of [-3, 1.6])
					s.limb(bark, [
						{ at: hand, r: 1.3 },
						{ at: [hand[0] + side * 4, hand[1] + up, hand[2] + 2], r: 0.4 },
					]);
			}
			// One branch still buds.
			s.limb(bark, [
				{ at: f.at(5, 24 * k, -4), r: 1.9 },
				{ at: f.at(9, 33 * k, -5), r: 1.2 },
			]);
			// The leaves cluster around the branch's end at 9, 33, -5 and scale y by k as it does,
			// so they stay on it.
			for (const [x, y, z] of [
				[9, 36, -5],
				[13.4, 33.4, -4.4],
				[6.6, 33.4, -8],
			] as const)
				s.ball(leaf, f.moved(x, y * k, z), [3.6, 2.6, 3], { group: 50 });
			for (const [x, y, z] of [
				[-8, 25, 5],
				[-10, 22, 1],
				[-5, 27, 7],
				[4, 6, 9.4],
			] as const)
				s.ball(moss, f.moved(x, y * k, z), [3, 2.4, 2.6], { group: 51 });
			const p = painter(direction, face);
			eyes(p, f, [4.2, 15.4 * k, 8.6], m.eyes, [".pp", "ppp", "pip", "ppp", ".p."], 0.55);
			p.stampOn(
				f.at(0, 9 * k, 10),
				f.z,
				m.bite > 0.5 ? [".mmmm.", "mmmmmm", "mmmmmm", ".mmmm."] : ["mm.mm", ".mmm."],
				0.5,
			);
			return p.dabs;
		},
	};
}
