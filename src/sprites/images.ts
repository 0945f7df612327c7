// SPR files: the frame images of a sprite. Frames stay as the file packs them and are drawn from there, since a look has
// hundreds and a moment shows a handful.

import { HVBinaryReader } from "../maps/binary-reader";
import { type Bytes, tightBytes } from "./bytes";

export interface SprFrame {
	readonly width: number;
	readonly height: number;
	/** Red, green, blue, alpha; rows from the top. Made when first asked for. */
	readonly data: Uint8Array;
}

export interface SprFile {
	/** The palette frames, then the true-colour ones. */
	frames: SprFrame[];
	/** 256 times red, green, blue and a byte without meaning. */
	palette: Uint8Array;
	indexedCount: number;
}

/** A window of a picture held as one number a pixel. A negative `step` fills it from the bottom row up. */
export interface Window {
	pixels: Uint32Array;
	/** Where the window's top left pixel lies. */
	start: number;
	/** From one row to the next. */
	step: number;
	width: number;
	height: number;
}

const PALETTE_BYTES = 1024;
const RUN_LENGTHS = 0x0201;
const TRUE_COLOURS = 0x0200;

/** A frame of palette indexes, where index 0 is transparent. */
class IndexedFrame implements SprFrame {
	private decoded: Uint8Array | undefined;

	constructor(
		readonly width: number,
		readonly height: number,
		private readonly file: Uint8Array,
		/** Where its pixels begin and end in the file. */
		private readonly start: number,
		private readonly end: number,
		private readonly runs: boolean,
		private readonly colours: Uint32Array,
	) {}

	get data(): Uint8Array {
		if (!this.decoded) {
			const { width, height } = this;
			const pixels = new Uint32Array(width * height);
			this.draw({ pixels, start: 0, step: width, width, height }, 0, 0, false);
			this.decoded = new Uint8Array(pixels.buffer);
		}
		return this.decoded;
	}

	draw(into: Window, left: number, top: number, mirror: boolean): void {
		const { width, height, file, end, runs, colours } = this;
		if (!width) return;
		const { pixels, start, step } = into;
		const lastRow = Math.min(height, into.height - top);
		// The columns of the frame that fall into the window.
		const from = Math.max(0, mirror ? left + width - into.width : -left);
		const to = Math.min(width, mirror ? left + width : into.width - left);
		const direction = mirror ? -1 : 1;
		const first = start + (mirror ? left + width - 1 : left);
		if (!from && to === width && top >= 0 && lastRow === height) {
			this.drawWhole(pixels, first + top * step, step, direction);
			return;
		}
		let x = 0;
		let y = 0;
		let row = first + top * step;
		let seen = top >= 0;
		for (let at = this.start; at < end && y < lastRow; at++) {
			const index = file[at]!;
			if (index || !runs) {
				if (index && seen && x >= from && x < to) pixels[row + x * direction] = colours[index]!;
				x++;
			} else if (++at < end) x += file[at]!;
			while (x >= width) {
				x -= width;
				y++;
				row += step;
				seen = top + y >= 0;
			}
		}
	}

	/** Nearly all are seen whole, and crowds bring millions of pixels: none is asked whether it's in sight. */
	private drawWhole(pixels: Uint32Array, first: number, step: number, direction: number): void {
		const { width, height, file, end, runs, colours } = this;
		let row = first;
		let x = 0;
		for (let at = this.start, y = 0; at < end && y < height; ) {
			while (x < width && at < end) {
				const index = file[at++]!;
				if (index) pixels[row + x * direction] = colours[index]!;
				if (index || !runs) x++;
				else if (at < end) x += file[at++]!;
			}
			for (; x >= width; x -= width, y++) row += step;
		}
	}
}

const ALPHA = 0xff000000;

/** Draws over what the target holds; half-transparent pixels darken over emptiness, as the game's sprites expect. */
function blend(
	data: Uint8Array,
	width: number,
	height: number,
	into: Window,
	left: number,
	top: number,
	mirror: boolean,
) {
	const { pixels, start, step } = into;
	for (let y = Math.max(0, -top); y < height && top + y < into.height; y++) {
		for (let x = Math.max(0, -left); x < width && left + x < into.width; x++) {
			const from = (y * width + (mirror ? width - 1 - x : x)) * 4;
			const a = data[from + 3]!;
			if (!a) continue;
			const at = start + (top + y) * step + left + x;
			if (a === 255) {
				pixels[at] = (ALPHA | (data[from + 2]! << 16) | (data[from + 1]! << 8) | data[from]!) >>> 0;
				continue;
			}
			const under = pixels[at]!;
			const cover = a / 255;
			const mix = (channel: number, shift: number): number =>
				Math.floor(data[from + channel]! * cover + ((under >>> shift) & 255) * (1 - cover) + 0.5) << shift;
			pixels[at] = ((Math.min(255, (under >>> 24) + a) << 24) | mix(2, 16) | mix(1, 8) | mix(0, 0)) >>> 0;
		}
	}
}

export function drawFrame(frame: SprFrame, into: Window, left: number, top: number, mirror: boolean): void {
	if (frame instanceof IndexedFrame) frame.draw(into, left, top, mirror);
	else blend(frame.data, frame.width, frame.height, into, left, top, mirror);
}

/** Puts a frame as it is into a window of its size, where a texture will show it alone. */
export function copyFrame(frame: SprFrame, into: Window): void {
	if (frame instanceof IndexedFrame) {
		frame.draw(into, 0, 0, false);
		return;
	}
	const { width, height, data } = frame;
	for (let y = 0, from = 0; y < height; y++)
		for (let x = 0, to = into.start + y * into.step; x < width; x++, from += 4)
			into.pixels[to++] =
				((data[from + 3]! << 24) | (data[from + 2]! << 16) | (data[from + 1]! << 8) | data[from]!) >>> 0;
}

/** Draws a frame into red, green, blue, alpha bytes with its top left corner at (dx, dy). */
export function blitFrame(
	target: Uint8Array | Uint8ClampedArray,
	targetW: number,
	targetH: number,
	frame: SprFrame,
	dx: number,
	dy: number,
	mirror = false,
): void {
	const whole = target.byteOffset % 4 === 0;
	const bytes = whole ? target : target.slice();
	const pixels = new Uint32Array(bytes.buffer, bytes.byteOffset, targetW * targetH);
	drawFrame(frame, { pixels, start: 0, step: targetW, width: targetW, height: targetH }, dx, dy, mirror);
	if (!whole) target.set(bytes);
}

function colourTable(palette: Uint8Array): Uint32Array {
	const colours = new Uint32Array(256);
	for (let i = 1; i < 256; i++)
		colours[i] = (ALPHA | (palette[i * 4 + 2]! << 16) | (palette[i * 4 + 1]! << 8) | palette[i * 4]!) >>> 0;
	return colours;
}

/** Stored from the bottom row up, each pixel from alpha to red. */
function trueColours(stored: Uint8Array, width: number, height: number): Uint8Array {
	const data = new Uint8Array(stored.length);
	for (let y = 0, to = 0; y < height; y++)
		for (let x = 0, from = (height - 1 - y) * width * 4; x < width; x++, from += 4)
			for (let channel = 3; channel >= 0; channel--) data[to++] = stored[from + channel]!;
	return data;
}

export function parseSPR(buffer: Bytes, paletteOverride?: Bytes | null): SprFile {
	const file = tightBytes(buffer);
	const magic = String.fromCharCode(...file.subarray(0, 2));
	if (magic !== "SP") throw new Error(`Invalid SPR magic: ${magic}`);
	const reader = new HVBinaryReader(file);
	reader.seek(2);
	const version = reader.readUShort();
	const indexedCount = reader.readUShort();
	const colouredCount = version >= TRUE_COLOURS ? reader.readUShort() : 0;
	/** Steps over the pixels of a frame and tells where they begin. */
	const pixels = (bytes: number): number => {
		reader.expect(1, bytes);
		reader.seek(bytes);
		return reader.offset - bytes;
	};
	const own = file.subarray(Math.max(0, file.length - PALETTE_BYTES));
	const override = paletteOverride && tightBytes(paletteOverride);
	const palette = (override && override.length >= PALETTE_BYTES ? override.subarray(-PALETTE_BYTES) : own).slice();
	if (palette.length < PALETTE_BYTES) throw new Error("The SPR file ends too early");
	const colours = colourTable(palette);
	const frames: SprFrame[] = [];
	const runs = version >= RUN_LENGTHS;
	for (let i = 0; i < indexedCount; i++) {
		const width = reader.readUShort();
		const height = reader.readUShort();
		const start = pixels(runs ? reader.readUShort() : width * height);
		frames.push(new IndexedFrame(width, height, file, start, reader.offset, runs, colours));
	}
	for (let i = 0; i < colouredCount; i++) {
		const width = reader.readUShort();
		const height = reader.readUShort();
		const start = pixels(width * height * 4);
		frames.push({ width, height, data: trueColours(file.subarray(start, reader.offset), width, height) });
	}
	return { frames, palette, indexedCount };
}
