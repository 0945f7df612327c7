// Sprite and action files: images stored once, and the actions that point at them.

import { FEET } from "../drawing/camera";
import type { Cut } from "../drawing/raster";

interface Image {
	width: number;
	height: number;
	pixels: Uint8Array;
}

export interface Laid {
	/** Image number, or -1 when nothing is drawn. */
	image: number;
	/** Middle of the image, seen from the feet. */
	x: number;
	y: number;
}

export interface ActFrame extends Laid {
	/** Where hair is joined on, seen from the feet. */
	joint?: { x: number; y: number };
	/** Name of what is heard or done at this frame. */
	event?: string;
}

export interface ActAction {
	frames: ActFrame[];
	/** Milliseconds a frame. */
	delay: number;
}

/** Little-endian bytes that grow as they are written. */
class Bytes {
	private data = Buffer.alloc(1 << 16);
	private size = 0;

	/** Makes room first, since growing replaces the buffer that is written to. */
	private write(length: number, put: (data: Buffer, at: number) => void): this {
		const at = this.size;
		this.size += length;
		if (this.size > this.data.length) this.data = Buffer.concat([this.data], Math.max(this.size, this.data.length * 2));
		put(this.data, at);
		return this;
	}

	u16(v: number): this {
		return this.write(2, (data, at) => data.writeUInt16LE(v, at));
	}
	i32(...values: number[]): this {
		return this.write(4 * values.length, (data, at) => {
			values.forEach((v, i) => {
				data.writeInt32LE(v, at + 4 * i);
			});
		});
	}
	f32(...values: number[]): this {
		return this.write(4 * values.length, (data, at) => {
			values.forEach((v, i) => {
				data.writeFloatLE(v, at + 4 * i);
			});
		});
	}
	bytes(v: ArrayLike<number>): this {
		return this.write(v.length, (data, at) => data.set(v, at));
	}
	/** Text in a field of fixed length, filled up with zeros. */
	text(v: string, length: number): this {
		return this.write(length, (data, at) => data.write(v, at, length, "latin1"));
	}
	done(): Uint8Array {
		return this.data.subarray(0, this.size);
	}
}

export class Sprite {
	private readonly known = new Map<string, number>();
	readonly actions: ActAction[] = [];

	constructor(private readonly images: Image[] = []) {}

	/** Keeps a picture unless an equal one is there already. */
	place({ left, top, width, height, pixels }: Cut): Laid {
		if (!width) return { image: -1, x: 0, y: 0 };
		const key = `${width} ${Buffer.from(pixels.buffer).toString("latin1")}`;
		let image = this.known.get(key);
		if (image === undefined) {
			image = this.images.push({ width, height, pixels }) - 1;
			this.known.set(key, image);
		}
		return { image, x: left - FEET.x + width / 2, y: top - FEET.y + height / 2 };
	}

	/**
	 * Actors are drawn standing on their lowest pixel, frame by frame, which would make them bob when a near foot
	 * comes forward. So each direction is raised once, until none of its standing or walking frames reaches lower. Gives
	 * back by how much.
	 */
	standFirmly(): number[] {
		const below = (f: ActFrame): number => (f.image < 0 ? 0 : f.y + this.images[f.image].height / 2);
		return Array.from({ length: 8 }, (_, d) => {
			const deepest = Math.max(0, ...[d, 8 + d].flatMap((a) => this.actions[a].frames.map(below)));
			for (let a = d; a < this.actions.length; a += 8) for (const frame of this.actions[a].frames) frame.y -= deepest;
			return deepest;
		});
	}

	/** The same pictures in the same actions, under which other sounds are heard. */
	speaking(word: (event: string, direction: number) => string): Sprite {
		const other = new Sprite(this.images);
		for (const [a, { frames, delay }] of this.actions.entries())
			other.actions.push({
				frames: frames.map((frame) => ({ ...frame, event: frame.event && word(frame.event, a % 8) })),
				delay,
			});
		return other;
	}

	spr(palette: Uint8Array): Uint8Array {
		const out = new Bytes().text("SP", 2).u16(0x0201).u16(this.images.length).u16(0);
		for (const { width, height, pixels } of this.images) {
			const runs: number[] = [];
			for (let i = 0; i < pixels.length; ) {
				if (pixels[i]) {
					runs.push(pixels[i++]);
					continue;
				}
				let n = 0;
				while (i < pixels.length && !pixels[i] && n < 255) {
					i++;
					n++;
				}
				runs.push(0, n);
			}
			out.u16(width).u16(height).u16(runs.length).bytes(runs);
		}
		return out.bytes(palette).done();
	}

	/** `over` gives what is laid over a frame besides. */
	act(over?: (action: number, frame: number) => Laid): Uint8Array {
		const events = [...new Set(this.actions.flatMap((a) => a.frames.flatMap((f) => f.event ?? [])))];
		const out = new Bytes().text("AC", 2).bytes([5, 2]).u16(this.actions.length).text("", 10);
		for (const [a, action] of this.actions.entries()) {
			out.i32(action.frames.length);
			for (const [i, f] of action.frames.entries()) {
				out.text("", 32);
				const worn = over?.(a, i);
				const layers = worn && worn.image >= 0 ? [f, worn] : [f];
				out.i32(layers.length);
				for (const { x, y, image: number } of layers) {
					out.i32(x, y, number, 0).bytes([255, 255, 255, 255]).f32(1, 1).i32(0, 0);
					const image = this.images[number];
					out.i32(image?.width ?? 0, image?.height ?? 0);
				}
				out.i32(f.event === undefined ? -1 : events.indexOf(f.event));
				out.i32(f.joint ? 1 : 0);
				if (f.joint) out.i32(0, f.joint.x, f.joint.y, 0);
			}
		}
		out.i32(events.length);
		for (const name of events) out.text(name, 40);
		for (const action of this.actions) out.f32(action.delay / 25);
		return out.done();
	}
}
