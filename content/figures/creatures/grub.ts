/*
 * Builds the grub, five overlapping segments laid from head to tail with a hump that travels along
 * them. One loop places the segments, carrying the running z from each to the next, and the face
 * and feelers are then set on a separate head frame. That frame repeats the first segment's
 * position in numbers of its own, so the two must be changed together.
 */
import { material } from "../../drawing/materials";
import { actions, type Creature, cycle, eyes, FACE_GROUP, ink, painter, placed, wave } from "./creature";

export function grub(): Creature {
	const skin = material("skin", "#f3dc8c", 0.25, 0.8);
	const band = material("band", "#e08a6a", 0.25);
	const feet = material("feet", "#7a4a52");
	const face = ink("face", "#5b7a3e", "#8a4038");
	return {
		key: "fabre",
		materials: [skin, band, feet, face],
		actions: actions({
			voice: "grub",
			stand: cycle(4, (t) => ({ stretch: 0.04 * wave(t), phase: 0 })),
			walk: cycle(6, (t) => ({ stretch: 0.05 * wave(t) })),
			pace: 110,
		}),
		shape(s, m, direction) {
			const f = placed(m, 0).turned(0);
			const k = 1 + m.stretch;
			const radii = [8.6, 10.4, 9.8, 8.6, 6.6];
			let z = 10;
			radii.forEach((r, i) => {
				// Each segment lags the one before by a fifth of a cycle. At phase 0.25 the head
				// is at the full 3.4, the next at about 1.05 and the third is flat. The phase test
				// keeps a resting grub level, since the lag alone would raise some segments.
				const hump = Math.max(0, Math.sin((m.phase - i / 5) * 2 * Math.PI)) * (m.phase ? 3.4 : 0);
				const here = f.moved(0, r * 0.86 * k + hump + (i === 0 ? 3 + m.rear * 0.2 : 0), z);
				s.ball(i % 2 ? band : skin, here, [r * 1.06, r * k, r * 0.78], i ? undefined : { group: FACE_GROUP });
				if (i) for (const side of [-1, 1]) s.ball(feet, here.moved(side * r * 0.66, -r * 0.86, 1), [2, 2, 2]);
				if (i === 4)
					s.limb(feet, [
						{ at: here.at(0, 4, -3), r: 1.6 },
						{ at: here.at(0, 9, -7), r: 0.5 },
					]);
				// Stepping by less than the radius makes the segments overlap: z runs 10, 2.6,
				// -6.3, -14.8, -22.2.
				z -= r * 0.86;
			});
			// The 10.4 matches the head segment at rest, 8.6 * 0.86 + 3.
			const h = f.moved(0, 10.4 * k + m.rear * 0.2, 10);
			for (const side of [-1, 1]) {
				s.limb(feet, [
					{ at: h.at(side * 3.4, 7.6, 1), r: 0.8 },
					{ at: h.at(side * 5.4, 14, 3), r: 0.8 },
				]);
				s.ball(band, h.moved(side * 5.8, 15, 3.4), [1.9, 1.9, 1.9]);
			}
			const p = painter(direction, face);
			eyes(p, h, [4.4, 1.4, 6.4], m.eyes, ["ppp", "pwp", "ppp", "iii"]);
			p.stampOn(h.at(0, -3, 7), h.z, m.bite > 0.5 ? ["mmmm", "mbbm", ".mm."] : ["m..m", ".mm."], 0.5);
			for (const side of [-1, 1]) p.stampOn(h.at(side * 6.6, -2.4, 5), h.way(side * 0.8, 0, 0.6), ["bb"], 0.4);
			return p.dabs;
		},
	};
}
