// What creatures' noises are made of: throats for those that breathe, and wood, stone, bone or wings for the others.

import { fall, glide, path, steady, swell, times, wobble } from "../../sound/effects/curves";
import { type Layer, type Mode, noise, scatter, struck, throat, tone } from "../../sound/effects/synth";
import type { Chance } from "../../sound/mix/chance";

/** When it is heard: striking, struck, dying, or moving along. */
export type Moment = "attack" | "damage" | "die" | "move";
export type Body = (chance: Chance, moment: Moment) => Layer[];

interface Throat {
	/** Middle pitch in hertz. */
	pitch: number;
	/** Above 1 a small mouth, below 1 a big one. */
	mouth: number;
	breath?: number;
	rough?: number;
	/** Repeats the call, for chirps and yaps. */
	calls?: number;
	/** How far the call swoops: 0 stays on one pitch, below 0 it falls where others rise. */
	swoop?: number;
	/** Above 1 it is drawn out. */
	drawl?: number;
	/** Trembles so many times a second. */
	bleat?: number;
}

/** Length in seconds and the pitch on its way, as shares of the middle pitch. */
const TUNES: Record<Moment, [seconds: number, ...line: [share: number, pitch: number][]]> = {
	attack: [0.3, [0, 0.85], [0.3, 1.5], [1, 0.8]],
	damage: [0.2, [0, 1.4], [0.25, 1.9], [1, 1.1]],
	die: [0.62, [0, 1.5], [0.25, 1.3], [1, 0.5]],
	move: [0.12, [0, 0.9], [0.4, 1.2], [1, 1]],
};

export const voice =
	({ pitch, mouth, breath = 0.1, rough = 0.3, calls = 1, swoop = 1, drawl = 1, bleat }: Throat): Body =>
	(chance, moment) => {
		const [whole, ...line] = TUNES[moment];
		const count = moment === "attack" ? calls : 1;
		const seconds = (whole * drawl) / (1 + 0.4 * (count - 1));
		return Array.from({ length: count }, (_, i) =>
			throat(chance, {
				at: i * seconds * 1.15,
				seconds,
				pitch: times(
					glide(...line.map(([share, k]): [number, number] => [share * seconds, pitch * k ** swoop * (1 + 0.08 * i)])),
					bleat ? wobble(bleat, 0.16) : steady(1),
				),
				formants: [
					[steady(720 * mouth), 4, 1],
					[glide([0, 1250 * mouth], [seconds * 0.4, 1700 * mouth], [seconds, 1150 * mouth]), 6, 0.6],
					[steady(2900 * mouth), 7, 0.3],
				],
				breath,
				rough,
				level: times(swell(seconds * 0.12, seconds * 0.3, seconds * 0.58), steady(1)),
			}),
		);
	};

/** Something hard that knocks: each blow rings with the same modes, a little higher or lower. */
export const knocks =
	(modes: readonly Mode[], counts: Record<Moment, number>): Body =>
	(chance, moment) => {
		const count = counts[moment];
		const spread = moment === "die" ? 0.5 : moment === "attack" ? 0.14 : 0.08;
		return Array.from({ length: count }, (_, i) => {
			const k = 1 + chance.spread(0.16);
			return struck(
				modes.map(([hertz, seconds, level]): Mode => [hertz * k, seconds, level * (1 - (0.6 * i) / count)]),
				{ at: (spread * i) / Math.max(1, count - 1) + chance.next() * 0.02, pan: chance.spread(0.3) },
			);
		});
	};

export const wings =
	(hertz: number): Body =>
	(_, moment) => {
		const seconds = { attack: 0.34, damage: 0.2, die: 0.6, move: 0.16 }[moment];
		const end = moment === "die" ? 0.4 : moment === "damage" ? 1.5 : 1.1;
		return [
			tone({
				seconds,
				hertz: times(glide([0, hertz], [seconds * 0.4, hertz * 1.25], [seconds, hertz * end]), wobble(23, 0.05)),
				level: times(swell(seconds * 0.2, seconds * 0.3, seconds * 0.5), wobble(hertz / 7, 0.4), steady(0.7)),
				overtones: [1, 0.8, 0.65, 0.5, 0.4, 0.3, 0.2],
			}),
		];
	};

export const leaves: Body = (chance, moment) => {
	const seconds = { attack: 0.3, damage: 0.2, die: 0.5, move: 0.14 }[moment];
	return [
		noise(chance, {
			seconds,
			hertz: glide([0, 2200], [seconds * 0.4, 4200], [seconds, 1600]),
			sharpness: 1.1,
			level: times(swell(seconds * 0.3, 0.02, seconds * 0.6), steady(0.9)),
		}),
		...scatter(chance, moment === "move" ? 6 : 14, seconds, (_, pan) =>
			noise(chance, {
				pan: pan * 0.4,
				seconds: 0.03,
				hertz: steady(2600 + 3400 * chance.next()),
				sharpness: 3,
				level: times(fall(0.028, 0.002), steady(0.7)),
			}),
		),
	];
};

/** Air that sings, for what has no body. */
export const spirit: Body = (chance, moment) => {
	const seconds = { attack: 0.5, damage: 0.34, die: 0.9, move: 0.4 }[moment];
	const to = { attack: 1.6, damage: 1.9, die: 0.4, move: 1.1 }[moment];
	return [1, 1.498]
		.map((k) =>
			tone({
				seconds,
				hertz: times(
					glide([0, 310 * k], [seconds * 0.5, 360 * k * Math.sqrt(to)], [seconds, 310 * k * to]),
					wobble(6, 0.03),
				),
				level: times(path([0, 0], [seconds * 0.3, 1], [seconds, 0]), steady(k === 1 ? 0.6 : 0.35)),
				overtones: [1, 0.1, 0.25],
			}),
		)
		.concat(
			noise(chance, {
				seconds,
				hertz: glide([0, 900], [seconds, 900 * to]),
				sharpness: 6,
				level: times(path([0, 0], [seconds * 0.4, 0.5], [seconds, 0])),
			}),
		);
};

export const both =
	(...bodies: readonly Body[]): Body =>
	(chance, moment) =>
		bodies.flatMap((body) => body(chance, moment));
