/*
 * Builds the bee from its materials, a table of moods for each action, and a shape() that turns
 * one mood into solids. The mood sets the body's frame; tail and head get frames derived from it,
 * and what belongs to them is placed there, so everything tilts and falls together. The face is
 * stamped last and returned as dabs.
 */
import { material } from "../../drawing/materials";
import { Frame } from "../../drawing/space";
import { actions, type Creature, cycle, eyes, FACE_GROUP, ink, type Mood, mood, painter, wave } from "./creature";

export function bee(): Creature {
	const honey = material("honey", "#f0b53c", 0.2, 0.9);
	const band = material("bands", "#5a3b46", 0.2);
	const wing = material("wings", "#dcebf2", 0.7, 0.7, 0.6);
	const ruff = material("ruff", "#fbeccb");
	const face = ink("face", "#8a5a2a", "#7a3a3a");
	const hover = (t: number): Partial<Mood> => ({ lift: 17 + 2 * wave(t), phase: t });
	return {
		key: "actor_bee",
		materials: [honey, band, wing, ruff, face],
		actions: actions({
			voice: "bee",
			steps: [0],
			stand: cycle(4, hover),
			walk: cycle(4, (t) => ({ ...hover(t), rear: -12 })),
			attack: [
				mood({ lift: 22, phase: 0.25, ahead: -4, rear: 10 }),
				mood({ lift: 26, phase: 0.75, ahead: -6, rear: 30 }),
				mood({ lift: 20, phase: 0.25, ahead: 5, rear: 58, bite: 1 }),
				mood({ lift: 15, phase: 0.75, ahead: 12, rear: 70, bite: 1 }),
				mood({ lift: 18, phase: 0.25, ahead: 4, rear: 20 }),
			],
			die: [
				mood({ lift: 15, phase: 0.25, rear: 26, eyes: "pain" }),
				mood({ lift: 7, phase: 0.6, fallen: 0.5, eyes: "pain" }),
				mood({ lift: -2, phase: 0.7, fallen: 1, eyes: "shut" }),
				mood({ lift: -2, phase: 0.7, fallen: 1, eyes: "shut" }),
			],
			pace: 55,
		}),
		shape(s, m, direction) {
			// Pain without a fall keeps the bee at 16 or higher, which lifts the first dying mood
			// from 15; once `fallen` is set, the mood's own lift counts.
			const high = m.eyes === "pain" && !m.fallen ? Math.max(m.lift, 16) : m.lift;
			// `fallen` turns about another axis than `rear`, up to 84 degrees.
			const f = new Frame([0, 9 + high, m.ahead]).turned(-m.rear, 0, 84 * m.fallen);
			// The tail hangs below and behind, which shows its bands from every side.
			const tail = f.turned(-34).moved(0, -0.6, -7.4);
			// Even places are honey, odd ones bands. Each ball reaches 3.6 both ways and the
			// centres are at most 4.4 apart, so they overlap without gaps.
			for (const [i, [z, r]] of (
				[
					[1, 7],
					[-3.4, 7.8],
					[-7.8, 7],
					[-11.6, 5],
				] as const
			).entries())
				s.ball(i % 2 ? band : honey, tail.moved(0, 0, z), [r, r, 3.6]);
			// Starts inside the last ball, which reaches back to -15.2, and tapers to a point.
			s.limb(band, [
				{ at: tail.at(0, 0, -14), r: 1.5 },
				{ at: tail.at(0, 0, -19), r: 0.2 },
			]);
			s.ball(ruff, f.moved(0, -1.4, 0), [6.8, 5, 5.4]);
			const h = f.moved(0, 2.4, 5.4);
			s.ball(honey, h, [8.2, 7.6, 7.4], { group: FACE_GROUP });
			for (const side of [-1, 1]) {
				s.limb(band, [
					{ at: h.at(side * 2.6, 6.4, 2), r: 0.8 },
					{ at: h.at(side * 4.6, 11.4, 4), r: 0.8 },
				]);
				s.ball(band, h.moved(side * 5, 12, 4.4), [1.6, 1.6, 1.6]);
				const beat = m.phase * 4 * Math.PI;
				// A fallen bee's wings hang still, whatever its phase.
				const up = m.fallen ? -0.3 : 0.55 + 0.5 * Math.sin(beat);
				for (const [long, z, r] of [
					[13, -1, 5],
					[9, -5, 3.8],
				] as const) {
					// The centre moves out with the wing's length, so that the inner end stays
					// near the body: the long wing lies 3 + 13 * 0.55 = 10.15 to the side.
					const w = f.moved(side * (3 + long * 0.55), 5 + up * long * 0.62, z).turned(0, 0, -side * (50 - up * 46));
					s.ball(wing, w, [r * 0.8, long * 0.62, 1.1]);
				}
				s.ball(band, f.moved(side * 3.6, -6.4, 2.4), [1.3, 2, 1.3]);
			}
			const p = painter(direction, face);
			eyes(p, h, [4, 0.6, 6.4], m.eyes, ["ppp", "pwp", "ppp"], 0.65);
			p.stampOn(h.at(0, -3, 7.6), h.z, m.bite > 0.5 ? ["mmm", ".m."] : ["m.m", ".m."], 0.5);
			// These marks face outwards, 0.8 to the side and 0.6 ahead, which makes a direction of
			// length 1.
			for (const side of [-1, 1]) p.stampOn(h.at(side * 5.8, -2.4, 5), h.way(side * 0.8, 0, 0.6), ["bb"], 0.4);
			return p.dabs;
		},
	};
}
