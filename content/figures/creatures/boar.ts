/*
 * Shapes a boar around one body frame that lifts, tips and rolls with the mood. The head frame is
 * chained to it, so snout, tusks, ears and eyes follow both the body and the head's own toss. The
 * feet are the exception: they hang on an untipped ground frame until the boar falls, and only
 * then join the body. Solids are collected in the sculpture, while the face comes back as dabs.
 */
import { material } from "../../drawing/materials";
import { Frame, type Vec } from "../../drawing/space";
import { actions, type Creature, cycle, eyes, FACE_GROUP, ink, painter, placed, wave } from "./creature";

export function boar(): Creature {
	const hide = material("hide", "#8a5a45");
	const mane = material("mane", "#4f3a48");
	const snout = material("snout", "#e0a08a", 0.2);
	const tusk = material("tusks", "#f6ecd2", 0.5);
	const bramble = material("brambles", "#6f9a4a");
	const berry = material("berries", "#7a3f8a", 0.7);
	const face = ink("face", "#e89a3c", "#4a2430");
	// The walk's lift is zero at frames 0 and 4 of its eight, which are the frames that sound a
	// step.
	return {
		key: "actor_boar",
		materials: [hide, mane, snout, tusk, bramble, berry, face],
		actions: actions({
			voice: "boar",
			steps: [0, 4],
			walk: cycle(8, (t) => ({ lift: 1.3 * Math.abs(wave(t)), rear: 2.4 * wave(t * 2) })),
			pace: 80,
		}),
		shape(s, m, direction) {
			const f = placed(m, 15);
			const k = 1 + m.stretch * 0.5;
			s.limb(
				hide,
				[
					{ at: f.at(0, -0.6, -11), r: 8.4 },
					{ at: f.at(0, 0.4, -2), r: 10 },
					{ at: f.at(0, 1.6, 7), r: 10.6 * k },
				],
				{ group: 20 },
			);
			const ground = new Frame([0, m.lift * 0.5, m.ahead]);
			// Across, along and share of the stride. Legs on a diagonal are only 0.05 apart, 0
			// with 0.05 and 0.5 with 0.55, which makes a trot.
			for (const [x, z, o] of [
				[-6, 8, 0],
				[6, 8, 0.5],
				[-5.6, -11, 0.55],
				[5.6, -11, 0.05],
			] as const) {
				const t = (m.phase + o) % 1;
				const swing: Vec = m.phase ? [0, Math.max(0, wave(t)) * 3.4, Math.cos(t * 2 * Math.PI) * 5.4] : [0, 0, 0];
				// Standing feet ignore the body's tipping, so it can rear over planted legs. As
				// soon as fallen is above 0 they are placed in the body's frame, or they would
				// stay on the ground while the body rolls away.
				const foot = m.fallen ? f.at(x * 1.1, -14, z) : ground.at(x, 2.2 + swing[1], z + swing[2]);
				s.limb(
					hide,
					[
						{ at: f.at(x, -3, z), r: 4.2 },
						{ at: foot, r: 2.7 },
					],
					{ group: x < 0 ? 21 : 22 },
				);
				s.ball(mane, f.placed(foot).moved(0, -0.4, 0.6), [2.9, 2, 3]);
			}
			// The head hangs 8 degrees down at rest; a full bite brings it to -16, which sweeps
			// the tusks upward.
			const h = f.moved(0, 2.6, 17).turned(8 - m.bite * 24);
			s.ball(hide, h, [8.8, 8.4, 8.2], { group: FACE_GROUP });
			s.limb(snout, [
				{ at: h.at(0, -2.6, 6), r: 4.6 },
				{ at: h.at(0, -3, 10.6), r: 4.1 },
			]);
			for (const side of [-1, 1]) {
				s.ball(mane, h.moved(side * 1.6, -2.6, 14.2), [0.9, 1.2, 0.7]);
				s.limb(tusk, [
					{ at: h.at(side * 4.4, -5, 8), r: 1.7 },
					{ at: h.at(side * 7.4, -3, 10.6), r: 1.4 },
					{ at: h.at(side * 7.8, 1.8, 11.6), r: 0.3 },
				]);
				s.limb(hide, [
					{ at: h.at(side * 6, 5.4, -1), r: 2.6 },
					{ at: h.at(side * 10, 10.4, -2), r: 0.4 },
				]);
			}
			// Bristles from brow to tail, with a bramble caught in them.
			for (let i = 0; i < 9; i++) {
				const t = i / 8;
				// Runs from 13 in front to 16 behind. The arch is highest near the middle, where t
				// = 0.5 adds 3 * 0.8 = 2.4, and the 0.4 keeps it lower toward the tail.
				const base: Vec = f.at(0, 9.4 + 3 * Math.sin(t * Math.PI) * (1 - t * 0.4), 13 - t * 29);
				s.limb(
					mane,
					[
						{ at: base, r: 3.2 - t },
						{ at: [base[0], base[1] + 5.4 - 2 * t, base[2] - 4], r: 0.3 },
					],
					{ group: 25 },
				);
			}
			// The swing grows from nothing at the root to 3 at the tuft, so the tail stays
			// attached.
			s.limb(mane, [
				{ at: f.at(0, 3, -18.4), r: 1.1 },
				{ at: f.at(2 * wave(m.phase), 6, -22), r: 1 },
				{ at: f.at(3 * wave(m.phase), 2.4, -23.6), r: 1.7 },
			]);
			s.limb(bramble, [
				{ at: f.at(9, 3, 6), r: 1 },
				{ at: f.at(6.4, 11.4, 2), r: 1.1 },
				{ at: f.at(-3, 13, -2), r: 1.1 },
				{ at: f.at(-9.4, 5, -5), r: 0.9 },
			]);
			for (const [x, y, z] of [
				[7.6, 9.4, 4],
				[1.6, 14, 0],
				[-7.6, 9.4, -4],
			] as const)
				s.ball(berry, f.moved(x, y, z), [2.1, 2.1, 2.1]);
			const p = painter(direction, face);
			eyes(p, h, [5, 2.4, 6.4], m.eyes, ["ppp", "ipp", ".pp"], 0.7);
			return p.dabs;
		},
	};
}
