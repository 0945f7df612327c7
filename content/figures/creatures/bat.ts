/*
 * Builds the bat from its materials, a table of moods for each action, and a shape() that turns
 * one mood into solids. Lift, ahead, rear and fallen set a single frame for the body, and all
 * other parts are placed in it, so they follow each tilt. The face is not a solid: it is stamped
 * last, and its dabs are returned.
 */
import { material } from "../../drawing/materials";
import { add, Frame, type Vec } from "../../drawing/space";
import { actions, type Creature, cycle, eyes, FACE_GROUP, ink, type Mood, mood, painter, wave } from "./creature";

export function bat(): Creature {
	const fur = material("fur", "#7a5a94");
	const wing = material("wing", "#b2567a", 0, 0.9);
	const pale = material("ruff", "#e8d3dc");
	const face = ink("face", "#f0c04a", "#4a2040");
	const hover = (t: number): Partial<Mood> => ({ lift: 22 + 2.5 * wave(t + 0.25), phase: t });
	return {
		key: "actor_bat",
		materials: [fur, wing, pale, face],
		actions: actions({
			voice: "bat",
			stand: cycle(6, hover),
			walk: cycle(6, (t) => ({ ...hover(t), rear: -10 })),
			attack: [
				mood({ lift: 27, phase: 0.1, ahead: -4, rear: 12 }),
				mood({ lift: 30, phase: 0.3, ahead: -6, rear: 22, bite: 0.6 }),
				mood({ lift: 18, phase: 0.6, ahead: 6, rear: -18, bite: 1 }),
				mood({ lift: 12, phase: 0.8, ahead: 12, rear: -26, bite: 1 }),
				mood({ lift: 18, phase: 0.1, ahead: 4 }),
			],
			die: [
				mood({ lift: 18, phase: 0.4, rear: 20, eyes: "pain" }),
				mood({ lift: 9, phase: 0.5, fallen: 0.4, eyes: "pain" }),
				mood({ lift: 0, phase: 0.62, fallen: 0.8, eyes: "shut" }),
				mood({ lift: 0, phase: 0.7, fallen: 1, eyes: "shut" }),
			],
			pace: 70,
		}),
		shape(s, m, direction) {
			// A bat in pain that has not begun to fall stays at 20 or higher, so the first dying
			// mood is raised from 18; the later ones have `fallen` set and sink.
			const hurt = m.eyes === "pain" && !m.fallen;
			const f = new Frame([0, 9 + (hurt ? Math.max(m.lift, 20) : m.lift), m.ahead]).turned(-m.rear - 80 * m.fallen);
			s.ball(fur, f, [9, 8.6, 8.2], { group: FACE_GROUP });
			s.ball(pale, f.moved(0, -4.4, 2.6), [6.2, 4.4, 5.6], { group: 3 });
			for (const side of [-1, 1]) {
				s.limb(fur, [
					{ at: f.at(side * 4.4, 6, 0), r: 3 },
					{ at: f.at(side * 7.4, 15, -1), r: 0.3 },
				]);
				s.limb(wing, [
					{ at: f.at(side * 4.8, 7, 1.8), r: 1.5 },
					{ at: f.at(side * 6.6, 12, 0.8), r: 0.3 },
				]);
				s.ball(fur, f.moved(side * 3, -8.6, 1), [1.6, 2, 2]);
				const up = Math.cos(m.phase * 2 * Math.PI);
				// The wing's upper edge, from the body at `u` 0 to the tip at 1. With `phase` 0
				// the tip is at 29, 17 beside the body, with 0.5 at 29, -13; the sine only arches
				// the middle.
				const bone = (u: number): Vec =>
					f.at(side * (6 + u * 23), 2 + up * 15 * u ** 1.2 + Math.sin(u * Math.PI) * 5, -2 - u * 3);
				const grid: Vec[][] = [0, 0.35, 0.7, 1].map((t) =>
					Array.from({ length: 13 }, (_, i) => {
						const u = i / 12;
						// Full length at each third of the wing and 0.7 of it halfway between,
						// which cuts three bows into the lower edge.
						const scallop = 1 - 0.3 * Math.abs(Math.sin(u * 3 * Math.PI));
						return add(bone(u), f.way(0, -t * 14 * (1 - u * 0.75) * scallop, -t * 3));
					}),
				);
				s.sheet(wing, grid);
				// Follows the same curve as the first row of the sheet and so covers its edge.
				s.limb(
					fur,
					[0, 0.33, 0.66, 1].map((u) => ({ at: bone(u), r: 1.5 - u * 0.7 })),
				);
			}
			const p = painter(direction, face);
			eyes(p, f, [3.9, 1.6, 7.2], m.eyes, ["ppp", "wpi", "ppi", "iii"], 0.6);
			p.stampOn(f.at(0, -2, 8.4), f.z, m.bite > 0.5 ? ["mmmm", "tmmt", ".mm."] : ["mmmm", "t..t"], 0.5);
			return p.dabs;
		},
	};
}
