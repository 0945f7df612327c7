/*
 * Builds a jelly in the colours it is given, so several kinds can share one body and one set of
 * poses. Shape reduces the pose to two measures, a height and a width that change in opposite
 * directions, and sizes the body from them. The face is placed by the same two measures and so
 * stays on the skin as the jelly squashes, while the sprig on top follows the height but keeps its
 * own size.
 */
import { material } from "../../drawing/materials";
import { Frame } from "../../drawing/space";
import { actions, type Creature, cycle, eyes, FACE_GROUP, ink, mood, painter, wave } from "./creature";

interface Flavour {
	key: string;
	body: string;
	berry: string;
	petal: string;
}

/**
 * The key is split off, and the remaining fields are the three colours.
 */
export function jelly({ key, ...colours }: Flavour): Creature {
	const body = material("jelly", colours.body, 0.9, 0.9, 1);
	const core = material("berry", colours.berry, 0.5);
	const petal = material("petal", colours.petal);
	const leaf = material("leaf", "#5fae5a");
	const face = ink("face", "#2f5f7a", "#2a4a66", "#f08fa0");
	return {
		key,
		materials: [body, core, petal, leaf, face],
		actions: actions({
			voice: "jelly",
			steps: [2],
			stand: cycle(4, (t) => ({ stretch: -0.06 - 0.07 * wave(t) })),
			walk: [
				mood({ stretch: -0.2 }),
				mood({ stretch: -0.3 }),
				mood({ stretch: 0.16, lift: 5 }),
				mood({ stretch: 0.12, lift: 12 }),
				mood({ stretch: 0.02, lift: 14 }),
				mood({ stretch: 0.08, lift: 9 }),
				mood({ stretch: 0.05, lift: 2 }),
				mood({ stretch: -0.26 }),
			],
			die: [
				mood({ stretch: 0.14, lift: 4, eyes: "pain" }),
				mood({ stretch: -0.35, eyes: "pain" }),
				mood({ stretch: -0.62, eyes: "shut" }),
				mood({ stretch: -0.74, eyes: "shut" }),
			],
			pace: 80,
		}),
		shape(s, m, direction) {
			// Squashing widens the body, as if its volume were kept. A stretch of -0.3 gives
			// height 10.5 and width about 19.9; the last death pose, -0.74, gives 3.9 and 23.3, a
			// puddle. Dying works through stretch because this shape doesn't read fallen.
			const high = 15 * (1 + m.stretch);
			const wide = 17.5 * (1 - m.stretch * 0.45);
			const f = new Frame([0, m.lift, m.ahead]).turned(-m.rear * 0.6);
			// Rings are given as fractions, y of the height and r of the width, so the outline
			// keeps its proportions in each pose. The first and last have a radius of 0.01 to draw
			// the ends almost to a point.
			const ring = (y: number, r: number) => ({
				at: f.at(0, y * high, 0),
				wide: r * wide,
				deep: r * wide * 0.96,
				frame: f,
			});
			s.loft(
				body,
				[
					ring(0, 0.01),
					ring(0.02, 0.7),
					ring(0.16, 0.93),
					ring(0.42, 1),
					ring(0.8, 0.95),
					ring(1.18, 0.8),
					ring(1.5, 0.56),
					ring(1.72, 0.28),
					ring(1.8, 0.01),
				],
				{ group: FACE_GROUP },
				28,
			);
			// Set just under the body's tip at 1.8, so the sprig stays rooted. It tips by 60 times
			// stretch, or -18 in the deepest crouch of the walk.
			const top = f.moved(0, 1.78 * high, 0).turned(0, 0, 6 * m.stretch * 10);
			for (const side of [-1, 1])
				s.limb(leaf, [
					{ at: top.at(0, 0, 0), r: 0.9 },
					{ at: top.at(side * 4, 2, 0), r: 1.8, flat: 0.5 },
					{ at: top.at(side * 7.6, 0.6, 0), r: 0.4 },
				]);
			for (let i = 0; i < 5; i++) {
				const a = (i / 5) * 2 * Math.PI;
				s.ball(petal, top.moved(Math.sin(a) * 2.5, 3.4, Math.cos(a) * 2.5), [2.2, 1.3, 2.2], { group: 3 });
			}
			s.ball(core, top.moved(0, 4.4, 0), [1.6, 1.4, 1.6]);
			const p = painter(direction, face);
			const z = wide * 0.88;
			eyes(p, f, [wide * 0.36, high * 0.92, z], m.eyes, ["pwp", "ppp", "ppp", "iii"], 0.55);
			for (const side of [-1, 1])
				p.stampOn(f.at(side * wide * 0.58, high * 0.55, z * 0.84), f.way(side * 0.9, 0, 0.6), ["bbb", "bbb"], 0.35);
			p.stampOn(f.at(0, high * 0.55, z * 1.04), f.z, m.bite > 0.5 ? ["mmmm", "mbbm", ".mm."] : ["m..m", ".mm."], 0.5);
			return p.dabs;
		},
	};
}
