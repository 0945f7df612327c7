// A layer of a drawn animation, read from its file: what it shows at any moment between its keys.

/** Places are pixels, x to the right and y down; the effect stands at (320, 320). */
export interface StrKey {
	readonly frame: number;
	/** 0 tells the layer's state at that frame, 1 how it changes with every frame from there on. */
	readonly type: number;
	readonly pos: readonly number[];
	/** The corners about `pos`, from the upper left one clockwise: first each x, then each y. */
	readonly xy: readonly number[];
	readonly image: number;
	/** How a change moves on through the layer's pictures, and how many of them a frame. */
	readonly imageType: number;
	readonly delay: number;
	/** Degrees clockwise. */
	readonly angle: number;
	/** Red, green, blue and opacity, 0 to 1. */
	readonly color: readonly number[];
	/** Codes of how it blends with what is behind it. */
	readonly src: number;
	readonly dst: number;
}

export interface StrLayer {
	readonly textures: readonly string[];
	readonly keys: readonly StrKey[];
}

export interface StrAnimation {
	/** Frames a second, and how many one run has. */
	readonly fps: number;
	readonly maximum: number;
	readonly layers: readonly StrLayer[];
}

interface SampledKey {
	pos: number[];
	xy: number[];
	color: number[];
	angle: number;
	image: number;
	src: number;
	dst: number;
}

/** What holds from one key's frame to the next: a state, perhaps one that changes, or nothing. */
interface Stretch {
	frame: number;
	source?: StrKey;
	change?: StrKey;
}

interface Track {
	stretches: Stretch[];
	lastFrame: number;
}

const tracks = new WeakMap<StrLayer, Track>();

function trackOf(layer: StrLayer): Track {
	const known = tracks.get(layer);
	if (known) return known;
	const { keys } = layer;
	const lastFrame = Math.max(...keys.map(({ frame }) => frame));
	const lastState = Math.max(...keys.filter(({ type }) => type === 0).map(({ frame }) => frame));
	const stretches: Stretch[] = [];
	let source: StrKey | undefined;
	let change: StrKey | undefined;
	for (const key of keys) {
		if (key.type === 0) {
			source = key;
			change = undefined;
		} else if (key.type === 1) change = key;
		else continue;
		const stretch: Stretch = { frame: key.frame };
		// A change that doesn't begin with its state leaves the layer as it is, and after the last state hides it.
		if (source && change?.frame === source.frame) Object.assign(stretch, { source, change });
		else if (source && !(change && source.frame >= lastState)) stretch.source = source;
		if (stretches.at(-1)?.frame === key.frame) stretches.pop();
		stretches.push(stretch);
	}
	const track = { stretches, lastFrame };
	tracks.set(layer, track);
	return track;
}

export const emptyKey = (): SampledKey => ({
	pos: [0, 0],
	xy: [0, 0, 0, 0, 0, 0, 0, 0],
	color: [0, 0, 0, 0],
	angle: 0,
	image: 0,
	src: 0,
	dst: 0,
});

function imageAfter(frames: number, count: number, { image }: StrKey, change: StrKey): number {
	const step = change.delay * frames;
	switch (change.imageType) {
		case 1:
			return image + change.image * frames;
		case 2:
			return Math.min(image + step, count - 1);
		case 3:
			return (image + step) % count;
		case 4:
			return (((image - step) % count) + count) % count;
		default:
			return 0;
	}
}

/** Writes what the layer shows at a frame, also between two; false when it shows nothing. */
export function sampleInto(shown: SampledKey, layer: StrLayer, frame: number): boolean {
	const { stretches, lastFrame } = trackOf(layer);
	let low = 0;
	let high = stretches.length;
	while (low < high) {
		const middle = (low + high) >> 1;
		if (stretches[middle]!.frame <= frame) low = middle + 1;
		else high = middle;
	}
	if (!low) return false;
	const { source, change } = stretches[low - 1]!;
	if (!source || (!change && frame > lastFrame)) return false;
	const frames = change ? frame - source.frame : 0;
	const { pos, xy, color } = shown;
	for (let i = 0; i < 2; i++) pos[i] = source.pos[i]! + (change ? change.pos[i]! * frames : 0);
	for (let i = 0; i < 8; i++) xy[i] = source.xy[i]! + (change ? change.xy[i]! * frames : 0);
	for (let i = 0; i < 4; i++) color[i] = source.color[i]! + (change ? change.color[i]! * frames : 0);
	shown.angle = source.angle + (change ? change.angle * frames : 0);
	shown.image = change ? imageAfter(frames, layer.textures.length, source, change) : source.image;
	shown.src = source.src;
	shown.dst = source.dst;
	return true;
}

export function sample(layer: StrLayer, frame: number): SampledKey | null {
	const shown = emptyKey();
	return sampleInto(shown, layer, frame) ? shown : null;
}
