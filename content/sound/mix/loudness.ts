// Measures loudness as the ear weighs it, in the way broadcasters do, and how a sound is spread over low and high.
import { type Stereo, sampleRate } from "./stereo";

interface Filter {
	b: [number, number, number];
	a: [number, number];
}

function lowShelfCut(): Filter {
	const k = Math.tan((Math.PI * 38.13547) / sampleRate);
	const q = 0.5003270373;
	const norm = 1 + k / q + k * k;
	return { b: [1, -2, 1], a: [(2 * (k * k - 1)) / norm, (1 - k / q + k * k) / norm] };
}

function highShelfLift(): Filter {
	const k = Math.tan((Math.PI * 1681.974450955533) / sampleRate);
	const q = 0.7071752369554196;
	const high = 10 ** (3.999843853973347 / 20);
	const band = high ** 0.4996667741545416;
	const norm = 1 + k / q + k * k;
	return {
		b: [(high + (band * k) / q + k * k) / norm, (2 * (k * k - high)) / norm, (high - (band * k) / q + k * k) / norm],
		a: [(2 * (k * k - 1)) / norm, (1 - k / q + k * k) / norm],
	};
}

function run({ b, a }: Filter): (sample: number) => number {
	let [x1, x2, y1, y2] = [0, 0, 0, 0];
	return (x) => {
		const y = b[0] * x + b[1] * x1 + b[2] * x2 - a[0] * y1 - a[1] * y2;
		x2 = x1;
		x1 = x;
		y2 = y1;
		y1 = y;
		return y;
	};
}

function bandPass(hertz: number, width: number): (sample: number) => number {
	const angle = (2 * Math.PI * hertz) / sampleRate;
	const alpha = Math.sin(angle) / (2 * width);
	const norm = 1 + alpha;
	return run({ b: [alpha / norm, 0, -alpha / norm], a: [(-2 * Math.cos(angle)) / norm, (1 - alpha) / norm] });
}

const blockSeconds = 0.4;

/** Loudness in LUFS of each 0.4 s block, a quarter of a block apart. */
export function loudnessCurve(sound: Stereo): number[] {
	const step = Math.round((blockSeconds * sampleRate) / 4);
	const quarters = new Array<number>(Math.floor(sound.left.length / step)).fill(0);
	const { b: shelf, a: shelfBack } = highShelfLift();
	const { b: cut, a: cutBack } = lowShelfCut();
	for (const channel of [sound.left, sound.right]) {
		// Both filters in one loop, and each value declared for itself, which is twice as fast as taking them from a list:
		// every voice of every piece goes through here, sample by sample.
		let x1 = 0;
		let x2 = 0;
		let y1 = 0;
		let y2 = 0;
		let z1 = 0;
		let z2 = 0;
		for (let quarter = 0; quarter < quarters.length; quarter++) {
			let power = 0;
			for (let index = quarter * step; index < (quarter + 1) * step; index++) {
				const x = channel[index];
				const y = shelf[0] * x + shelf[1] * x1 + shelf[2] * x2 - shelfBack[0] * y1 - shelfBack[1] * y2;
				const z = cut[0] * y + cut[1] * y1 + cut[2] * y2 - cutBack[0] * z1 - cutBack[1] * z2;
				x2 = x1;
				x1 = x;
				y2 = y1;
				y1 = y;
				z2 = z1;
				z1 = z;
				power += z * z;
			}
			quarters[quarter] += power / step;
		}
	}
	return quarters.slice(3).map((_, index) => {
		const power = quarters.slice(index, index + 4).reduce((sum, value) => sum + value, 0) / 4;
		return -0.691 + 10 * Math.log10(Math.max(power, 1e-12));
	});
}

function meanLoudness(blocks: number[]): number {
	if (!blocks.length) return Number.NEGATIVE_INFINITY;
	return 10 * Math.log10(blocks.reduce((sum, value) => sum + 10 ** (value / 10), 0) / blocks.length);
}

/** Rests don't count: only blocks near the sound's own level do. */
export function loudnessOf(curve: number[]): number {
	const heard = curve.filter((value) => value > -70);
	const gate = meanLoudness(heard) - 10;
	return meanLoudness(heard.filter((value) => value > gate));
}

const bands = [
	["low", 80],
	["warm", 250],
	["middle", 800],
	["clear", 2500],
	["bright", 7000],
] as const;

/** Level of each band in dB beside the loudest. */
export function spectrumOf(sound: Stereo): Record<(typeof bands)[number][0], number> {
	const levels = bands.map(([, hertz]) => {
		const band = bandPass(hertz, 0.9);
		let power = 0;
		for (const sample of sound.left) power += band(sample) ** 2;
		return 10 * Math.log10(power / sound.left.length + 1e-12);
	});
	const top = Math.max(...levels);
	return Object.fromEntries(bands.map(([name], index) => [name, Math.round((levels[index] as number) - top)])) as never;
}
