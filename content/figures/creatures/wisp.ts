/*
 * Builds a floating figure in a hooded shroud that carries a lantern. The actions supply poses;
 * `shape` turns one pose into solids added to `s` and returns the face as dabs. Its parts hang
 * from one frame that takes up lift, ahead and rear, so they move together. Stretch scales heights
 * but not widths, so the dying figure sinks into a flat heap.
 */
import { material } from "../../drawing/materials";
import { Frame } from "../../drawing/space";
import { actions, type Creature, cycle, eyes, FACE_GROUP, ink, type Mood, mood, painter, wave } from "./creature";

export function wisp(): Creature {
	const mist = material("shroud", "#cfe3ea", 0.3, 0.9, 0.9);
	const deep = material("hem", "#8fb3d0", 0, 0.9, 0.5);
	const flame = material("flame", "#ffd76a", 0.6, 0.6, 1);
	const iron = material("lantern", "#5a5068", 0.6);
	const face = ink("face", "#7fe0d0", "#3a3f66", "#f2a7b5");
	const drift = (t: number): Partial<Mood> => ({ lift: 9 + 2.4 * wave(t), phase: t });
	return {
		key: "actor_wisp",
		materials: [mist, deep, flame, iron, face],
		actions: actions({
			voice: "wisp",
			stand: cycle(6, drift),
			walk: cycle(6, (t) => ({ ...drift(t), rear: -12 })),
			attack: [
				mood({ lift: 12, phase: 0.2, ahead: -4, rear: 14 }),
				mood({ lift: 16, phase: 0.4, ahead: -6, rear: 24, bite: 0.6, stretch: 0.1 }),
				mood({ lift: 12, phase: 0.6, ahead: 5, rear: -12, bite: 1, stretch: 0.16 }),
				mood({ lift: 9, phase: 0.8, ahead: 12, rear: -22, bite: 1 }),
				mood({ lift: 10, phase: 0, ahead: 4 }),
			],
			die: [
				mood({ lift: 9, phase: 0.2, rear: 16, eyes: "pain" }),
				mood({ lift: 5, phase: 0.4, stretch: -0.3, eyes: "pain" }),
				mood({ lift: 1, phase: 0.6, stretch: -0.6, eyes: "shut" }),
				mood({ lift: 0, phase: 0.7, stretch: -0.82, eyes: "shut" }),
			],
			pace: 95,
		}),
		shape(s, m, direction) {
			const f = new Frame([0, m.lift, m.ahead]).turned(-m.rear * 0.7);
			const k = 1 + m.stretch;
			const lag = m.rear * 0.12;
			// Sway and lag shift the lower rings most, so the cloth trails while the face stays
			// put. With rear -12, lag is -1.44: a ring at y 0 goes 4.32 back, one at y 34 would
			// stay.
			const ring = (y: number, r: number, sway: number, fold = 0) => ({
				at: f.at(sway * wave(m.phase - 0.2), y * k, lag * (1 - y / 34) * 3 - sway * 0.6),
				wide: r,
				deep: r * 0.94,
				frame: f,
				folds: 6,
				fold,
			});
			// Narrower than the shroud around it, so it shows mainly where it hangs out below.
			s.loft(deep, [ring(-3, 5, 4, 0.5), ring(4, 9, 2.4, 0.24), ring(9, 10, 1.4, 0.1)], { group: 20, lift: -0.05 }, 30);
			s.loft(
				mist,
				[
					ring(1, 8.4, 3, 0.34),
					ring(7, 10.4, 2, 0.16),
					ring(14, 11, 1, 0.04),
					ring(21, 11.4, 0),
					ring(27, 10, 0),
					ring(31.4, 6.4, 0),
					ring(33.6, 0.01, 0),
				],
				{ group: FACE_GROUP },
				30,
			);
			// The tip of the hood trails after it.
			s.limb(
				mist,
				[
					{ at: f.at(0, 30 * k, -2), r: 4.4 },
					{ at: f.at(1.4 * wave(m.phase), 35 * k, -8), r: 2.6 },
					{ at: f.at(3 * wave(m.phase), 33 * k, -14), r: 0.4 },
				],
				{ group: FACE_GROUP },
			);
			for (const side of [-1, 1])
				s.limb(mist, [
					{ at: f.at(side * 9.4, 16 * k, 2), r: 3.2 },
					{ at: f.at(side * 13, (14 + 8 * m.bite) * k, 7 + 4 * m.bite), r: 2.6 },
					{ at: f.at(side * 12.4, (11 + 10 * m.bite) * k, 10 + 5 * m.bite), r: 1.6 },
				]);
			// Rises and advances with bite just as the hand at side -1 does. With stretch 0 it
			// hangs 8 below that hand, where the handle's end meets it.
			const lantern = f.moved(-12.6, (3 + 10 * m.bite) * k, 11 + 5 * m.bite);
			s.ball(flame, lantern, [3.1, 3.8, 3.1]);
			for (const y of [-3.8, 3.8]) s.ball(iron, lantern.moved(0, y, 0), [2.8, 1.2, 2.8]);
			s.limb(iron, [
				{ at: lantern.at(0, 4, 0), r: 0.6 },
				{ at: lantern.at(0.4, 8, -0.6), r: 0.6 },
			]);
			const p = painter(direction, face);
			eyes(p, f, [4.6, 21 * k, 10], m.eyes, ["ppp", "pip", "pip", "ppp"], 0.55);
			p.stampOn(f.at(0, 15.6 * k, 11), f.z, m.bite > 0.5 ? [".mm.", "mmmm", "mmmm", ".mm."] : ["mm"], 0.45);
			// A dab has a group but no depth, so a cheek turned away must be dropped or it would
			// show on the back of the hood. From direction 1 an upright figure's cheeks score
			// about 0.99 and -0.14.
			for (const side of [-1, 1]) p.stampOn(f.at(side * 7.4, 17 * k, 8.4), f.way(side * 0.8, 0, 0.6), ["bb"], 0.4);
			return p.dabs;
		},
	};
}
