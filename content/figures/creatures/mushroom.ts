/*
 * Builds the mushroom, a swaying stem with a tilted cap, two small arms and separate shoes. Stem,
 * arms and face share the swaying frame and the cap has its own frame on top of it, while the
 * shoes are placed straight from the pose so that they don't rock with the body. Heights are
 * scaled by stretch but radii are not, which keeps cap, spots and face joined when it bobs.
 */
import { material } from "../../drawing/materials";
import { Frame } from "../../drawing/space";
import { actions, type Creature, cycle, eyes, FACE_GROUP, ink, painter, placed, wave } from "./creature";

export function mushroom(): Creature {
	const cap = material("cap", "#b0568c", 0.35);
	const spots = material("spots", "#f7e6c8");
	const stem = material("stem", "#f3dfbd", 0, 0.8);
	const shoes = material("shoes", "#8a6240");
	const face = ink("face", "#6a4a9a", "#8a4450");
	return {
		key: "actor_spore",
		materials: [cap, spots, stem, shoes, face],
		actions: actions({
			voice: "mushroom",
			steps: [1, 4],
			stepSound: "paw_step.wav",
			walk: cycle(6, (t) => ({ lift: 1.6 * Math.abs(wave(t)), stretch: 0.05 * Math.cos(t * 4 * Math.PI) })),
			pace: 100,
		}),
		shape(s, m, direction) {
			const sway = 9 * wave(m.phase);
			const f = placed(m, 4).turned(0, 0, sway);
			const k = 1 + m.stretch;
			for (const side of [-1, 1]) {
				// Multiplying by side lets just one shoe rise at a time, by the positive part of
				// the wave.
				const up = Math.max(0, side * wave(m.phase)) * 3;
				// The phase test brings the shoes level when it stands still; otherwise cos(0) = 1
				// would leave them 4 forward and 4 back.
				s.ball(
					shoes,
					new Frame([
						side * 4.4,
						2.4 + up + m.lift,
						m.ahead + 1.5 + (m.phase ? side * 4 * Math.cos(m.phase * 2 * Math.PI) : 0),
					]),
					[3.4, 2.6, 4.4],
				);
			}
			const ring = (y: number, r: number) => ({ at: f.at(0, y * k, 0), wide: r, deep: r, frame: f });
			s.loft(
				stem,
				[ring(-2, 0.1), ring(-1.6, 6), ring(3, 9), ring(9, 9), ring(15, 7.6), ring(21, 6)],
				{ group: FACE_GROUP },
				20,
			);
			for (const side of [-1, 1])
				s.limb(stem, [
					{ at: f.at(side * 7.4, 9 * k, 1), r: 2 },
					{ at: f.at(side * 11.4, (6 + 5 * m.bite) * k, 3 + 4 * m.bite), r: 2.2 },
				]);
			const top = f.moved(0, 19 * k, -1).turned(-15);
			const dome = (y: number, r: number) => ({ at: top.at(0, y * k, 0), wide: r, deep: r, frame: top });
			// The pale underside ends at radius 14.5, at the height where the cap starts with
			// 14.6, so no gap shows at the rim.
			s.loft(spots, [dome(-0.4, 5), dome(-1.6, 14.5)], { group: 31, lift: -0.1 }, 24);
			s.loft(
				cap,
				[
					dome(-1.6, 14.6),
					dome(-0.4, 16.4),
					dome(2.6, 16.6),
					dome(7.4, 14.4),
					dome(12, 10),
					dome(15, 5),
					dome(16, 0.01),
				],
				{ group: 30 },
				28,
			);
			// Each row is an angle around the cap, an angle up from the rim and a size.
			for (const [a, e, r] of [
				[0.1, 0.55, 3.3],
				[1.35, 0.42, 2.8],
				[2.6, 0.6, 3.2],
				[3.9, 0.4, 2.9],
				[5.2, 0.5, 3],
				[0.8, 1.15, 2.5],
				[3.6, 1.2, 2.6],
			] as const) {
				// Turns the two angles into a point on the dome. The first row, 0.1 and 0.55,
				// lands at about x 1.3, y 8.6, z 13.2 when k is 1.
				const spot = top.moved(
					Math.sin(a) * Math.cos(e) * 15.6,
					(1 + Math.sin(e) * 14.6) * k,
					Math.cos(a) * Math.cos(e) * 15.6,
				);
				s.ball(spots, spot, [r, r * 0.8, r]);
			}
			const p = painter(direction, face);
			eyes(p, f, [4, 10 * k, 7.8], m.eyes, ["pwp", "ppp", "ppp", "iii"]);
			p.stampOn(f.at(0, 6 * k, 8.6), f.z, m.bite > 0.5 ? [".mm.", "mbbm", ".mm."] : ["mm"], 0.5);
			for (const side of [-1, 1]) p.stampOn(f.at(side * 6.2, 6.6 * k, 6.4), f.way(side * 0.8, 0, 0.6), ["bb"], 0.4);
			return p.dabs;
		},
	};
}
