/*
 * Builds the snail: a soft body that slides to and fro, a head with two stalks, and a coiled shell
 * with a small garden on it. The pose is reduced to a crawl offset and a tuck, which move tail,
 * neck and head while the shell stays put on the body frame. The shell has a tilted frame of its
 * own, and rim, moss and flower are placed in it. Face marks are painted last, on the head frame.
 */
import { material } from "../../drawing/materials";
import type { Vec } from "../../drawing/space";
import { actions, type Creature, cycle, eyes, FACE_GROUP, ink, painter, placed, sinking, wave } from "./creature";

export function snail(): Creature {
	const skin = material("skin", "#e2c59c", 0.5, 0.8);
	const shell = material("shell", "#a8646f", 0.5);
	const lip = material("shell's rim", "#f0d0a0", 0.4);
	const moss = material("moss", "#7fae52");
	const bloom = material("flower", "#fff4e2");
	const face = ink("face", "#6a7a4a", "#8a4a3a");
	return {
		key: "actor_snail",
		materials: [skin, shell, lip, moss, bloom, face],
		actions: actions({
			voice: "snail",
			stand: cycle(4, (t) => ({ stretch: 0.05 * wave(t) })),
			walk: cycle(6, (t) => ({ stretch: 0.07 * wave(t) })),
			die: sinking(),
			pace: 150,
		}),
		shape(s, m, direction) {
			const f = placed(m, 0);
			const crawl = m.phase ? 2 * wave(m.phase) : 0;
			// Pain draws the head back by 5 and down by 2 and shortens the stalks by 5. The neck's
			// last point uses the same value, so it doesn't come away from the head.
			const tuck = m.eyes === "pain" ? 5 : 0;
			s.limb(
				skin,
				[
					{ at: f.at(0, 2.4, -17 + crawl), r: 1.6 },
					{ at: f.at(0, 3.4, -8), r: 4.6, flat: 0.7 },
					{ at: f.at(0, 4, 4), r: 5.8, flat: 0.72 },
					{ at: f.at(0, 6, 12 + crawl - tuck), r: 5.6 },
				],
				{ group: FACE_GROUP },
			);
			const h = f.moved(0, 9.6 - tuck * 0.4, 14 + crawl - tuck);
			s.ball(skin, h, [6.8, 6.6, 6.6], { group: FACE_GROUP });
			for (const side of [-1, 1]) {
				// The stalks run 0.4 of a cycle apart, so they don't sway in step. The ball on
				// each tip adds the same sway and tuck to stay attached.
				const sway = 1.4 * wave(m.phase + side * 0.2);
				s.limb(skin, [
					{ at: h.at(side * 3, 5, 1), r: 1.5 },
					{ at: h.at(side * 5 + sway, 13 - tuck, 3), r: 1.3 },
				]);
				s.ball(lip, h.moved(side * 5.2 + sway, 14 - tuck, 3.4), [2.2, 2.2, 2.2]);
			}
			// The shell is one tube rolled up, thinner with every turn.
			const c = f.moved(0, 14.4, -4.6).turned(-8);
			// Follows the tube from its mouth at t 0 to the centre at t 1, through nearly two
			// turns. The distance from the centre shrinks from 8.2 to 0 and the radius from 8.6 to
			// 1.2, the added 1.2 keeping the end from vanishing.
			const coil = (t: number): { at: Vec; r: number } => {
				const a = -1.1 - t * 3.9 * Math.PI;
				const out = 8.2 * (1 - t) ** 0.9;
				return { at: c.at(t * 2.4, Math.sin(a) * out, Math.cos(a) * out), r: 7.4 * (1 - t) ** 0.8 + 1.2 };
			};
			s.ball(shell, c, [6.4, 11.4, 11.6], { group: 30 });
			for (const side of [-1, 1])
				s.limb(
					shell,
					Array.from({ length: 15 }, (_, i) => {
						const { at, r } = coil(i / 14);
						// Each side gets its own copy of the spiral, pushed outwards from 2 at the
						// mouth to about 7 at the centre, so the coil stands out on both flanks.
						const [x, y, z] = c.way(side * (2 + i * 0.36), 0, 0);
						return { at: [at[0] + x, at[1] + y, at[2] + z] as Vec, r: r * 0.78 };
					}),
					{ group: 31 + side },
				);
			s.limb(lip, [
				{ at: c.at(-6, -8, 5.4), r: 1.8 },
				{ at: c.at(0, -9.4, 7.6), r: 1.9 },
				{ at: c.at(6, -8, 5.4), r: 1.8 },
			]);
			for (const [x, y, z, r] of [
				[0, 12, 0, 4],
				[3.4, 11, 3.4, 3],
				[-3.4, 11.4, -3, 3.2],
				[0, 10, -6, 3],
			] as const)
				s.ball(moss, c.moved(x, y, z), [r, r * 0.6, r], { group: 36 });
			s.ball(bloom, c.moved(1, 14.4, 1), [1.9, 1.5, 1.9]);
			const p = painter(direction, face);
			eyes(p, h, [3.6, 1, 5.6], m.eyes, ["pp", "pw", "pp"], 0.6);
			p.stampOn(h.at(0, -2, 6.8), h.z, m.bite > 0.5 ? ["mmm", "mbm"] : ["m.m", ".m."], 0.5);
			for (const side of [-1, 1]) p.stampOn(h.at(side * 5, -1.4, 4.4), h.way(side * 0.8, 0, 0.6), ["bb"], 0.4);
			return p.dabs;
		},
	};
}
