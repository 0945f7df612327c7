/*
 * Builds four-legged hunters on one shared body plan; a breed sets only names, colours and the
 * size of tail and ears. `shape` hangs trunk, tail and head on the pose's frame, sets the paws of
 * a standing animal on an untilted frame, and bends each leg between the two. Solids go to `s`,
 * while the eyes come back as dabs.
 */
import { material } from "../../drawing/materials";
import { add, Frame, mix, scale, type Vec } from "../../drawing/space";
import { actions, type Creature, cycle, eyes, FACE_GROUP, ink, painter, placed, wave } from "./creature";

interface Breed {
	key: string;
	voice: string;
	coat: string;
	pale: string;
	paws: string;
	eyes: string;
	/** Size of tail and ears beside a wolf's. */
	brush: number;
	ears: number;
}

export const wolf = (): Creature =>
	hunter({
		key: "actor_wolf",
		voice: "wolf",
		coat: "#7b859b",
		pale: "#e3dccd",
		paws: "#4d5068",
		eyes: "#f0b63c",
		brush: 1,
		ears: 1,
	});

export const fox = (): Creature =>
	hunter({
		key: "actor_fox",
		voice: "fox",
		coat: "#d9743a",
		pale: "#fbeeda",
		paws: "#5a3a42",
		eyes: "#7fc46a",
		brush: 1.7,
		ears: 1.35,
	});

function hunter(breed: Breed): Creature {
	const coat = material("coat", breed.coat);
	const pale = material("pale fur", breed.pale);
	const dark = material("paws", breed.paws);
	const face = ink("face", breed.eyes, "#4a2430");
	const { brush, ears } = breed;
	return {
		key: breed.key,
		materials: [coat, pale, dark, face],
		actions: actions({
			voice: breed.voice,
			steps: [1, 5],
			stepSound: "paw_step.wav",
			walk: cycle(8, (t) => ({ lift: 1.4 * Math.abs(wave(t)), rear: 3 * wave(t * 2) })),
			pace: 75,
		}),
		shape(s, m, direction) {
			const f = placed(m, 17.5);
			const group = 20;
			const k = 1 + m.stretch * 0.4;
			s.limb(
				coat,
				[
					{ at: f.at(0, 0, -13), r: 6 },
					{ at: f.at(0, 0.6, -4), r: 6.4 },
					{ at: f.at(0, 1.6, 7), r: 8 * k },
				],
				{ group },
			);
			s.ball(pale, f.moved(0, -0.6, 11.4), [6.2, 7.4 * k, 5.6]);
			s.ball(coat, f.moved(0, 5, 7), [8.2, 5.6, 7], { group });
			// Wraps phase plus offset into 0 to 1, even from below 0: 0.75 and 0.5 give 0.25, a
			// paw lifted by 4 with no reach. Cutting the sine off at 0 keeps the paw down for the
			// other half.
			const swing = (offset: number): Vec => {
				const t = (((m.phase + offset) % 1) + 1) % 1;
				// Without this, a pose at rest would still put the paw with offset 0 a full 7
				// ahead.
				if (!m.phase && !m.rear) return [0, 0, 0];
				return [0, Math.max(0, Math.sin(t * 2 * Math.PI)) * 4, Math.cos(t * 2 * Math.PI) * 7];
			};
			const ground = new Frame([0, m.lift * 0.6, m.ahead]);
			// The offsets keep diagonal legs almost in step: 0 with 0.1, and 0.5 with 0.6.
			for (const [x, z, o] of [
				[-5, 9, 0],
				[5, 9, 0.5],
				[-4.6, -13, 0.6],
				[4.6, -13, 0.1],
			] as const) {
				const v = swing(o);
				const hip = f.at(x * 0.9, -2, z);
				// Once fallen, the paws follow the trunk's frame instead of the ground.
				const paw = m.fallen ? f.at(x, -15 + 3 * m.fallen, z + 3) : ground.at(x, 2.4 + v[1], z + 2 + v[2]);
				const knee = add(mix(hip, paw, 0.5), scale(f.z, z < 0 ? -3.4 : 2));
				// Its group differs from the trunk's, so a leg more than 2.4 nearer gets a
				// deep-toned edge instead of melting into the same coat.
				s.limb(
					coat,
					[
						{ at: hip, r: 3.9 },
						{ at: knee, r: 2.8 },
						{ at: paw, r: 2.3 },
					],
					{ group: group + (x < 0 ? 1 : 2) },
				);
				s.ball(dark, f.placed(add(paw, f.way(0, -0.6, 1.2))), [2.6, 2.1, 3.6]);
			}
			// Sideways bend grows towards the tip. Brush lengthens the tail as well as thickening
			// it: the last point lies at z -29 for the wolf, -32.5 for the fox.
			const wag = 3 * wave(m.phase);
			s.limb(coat, [
				{ at: f.at(0, 3, -17), r: 2.2 },
				{ at: f.at(wag * 0.5, 5, -20 - 4 * brush), r: 4 * brush },
				{ at: f.at(wag, 8 + 2 * brush, -24 - 5 * brush), r: 2.8 * brush },
			]);
			s.ball(pale, f.moved(wag * 1.1, 9 + 3 * brush, -24.6 - 6 * brush), [2.4 * brush, 2.8 * brush, 2.4 * brush]);
			const h = f.moved(0, 12, 14.5).turned(-12 + m.bite * -14);
			s.ball(coat, h, [9.4, 8.4, 8.4], { group: FACE_GROUP });
			for (const side of [-1, 1]) {
				s.limb(
					coat,
					[
						{ at: h.at(side * 5, -2.4, 1), r: 4 },
						{ at: h.at(side * 11, -6, -2), r: 0.3 },
					],
					{ group: FACE_GROUP },
				);
				s.limb(coat, [
					{ at: h.at(side * 5, 5, -1), r: 3 * ears },
					{ at: h.at(side * 7, 14 + 6 * (ears - 1), -2.4), r: 0.2 },
				]);
			}
			s.limb(
				pale,
				[
					{ at: h.at(0, -1.6, 5), r: 4.2 },
					{ at: h.at(0, -2.6, 11.4), r: 2.6 },
				],
				{ group: 2 },
			);
			// The lower jaw exists only while the mouth is open; at bite 1 its tip lies 6.4 below
			// the muzzle's.
			if (m.bite > 0.3)
				s.limb(pale, [
					{ at: h.at(0, -5, 5), r: 2.6 },
					{ at: h.at(0, -6 - 3 * m.bite, 10), r: 1.8 },
				]);
			s.ball(dark, h.moved(0, -1, 13.4), [1.8, 1.5, 1.4]);
			const p = painter(direction, face);
			eyes(p, h, [5.2, 1.6, 7.2], m.eyes, ["ppp", "ipi", "ipi", ".i."]);
			return p.dabs;
		},
	};
}
