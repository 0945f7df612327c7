// Small sprite and action files for tests, written field by field.

type Field = readonly [size: "u8" | "u16" | "i32" | "f32", ...values: number[]];

/**
 * Joins the fields in the order given. Text gives one byte per character, byte arrays go in as
 * they are, and numbers are written little-endian in the size named first, so ["u16", 0x0201]
 * becomes the bytes 1, 2.
 */
export function bytesOf(...fields: (Field | string | Uint8Array)[]): Uint8Array<ArrayBuffer> {
	const sizes = { u8: 1, u16: 2, i32: 4, f32: 4 } as const;
	const parts = fields.map((field) => {
		if (typeof field === "string") return Uint8Array.from(field, (sign) => sign.charCodeAt(0));
		if (field instanceof Uint8Array) return field;
		const [size, ...values] = field;
		const view = new DataView(new ArrayBuffer(values.length * sizes[size]));
		values.forEach((value, i) => {
			if (size === "u8") view.setUint8(i, value);
			else if (size === "u16") view.setUint16(i * 2, value, true);
			else if (size === "i32") view.setInt32(i * 4, value, true);
			else view.setFloat32(i * 4, value, true);
		});
		return new Uint8Array(view.buffer);
	});
	const whole = new Uint8Array(parts.reduce((sum, part) => sum + part.length, 0));
	let at = 0;
	for (const part of parts) {
		whole.set(part, at);
		at += part.length;
	}
	return whole;
}

/** Entry i is the colour (i, 2i, 255 - i), with a fourth byte that means nothing. */
export const PALETTE = Uint8Array.from({ length: 1024 }, (_, i) => {
	// Four bytes make an entry: byte 6 belongs to entry 1 and is its third, 255 - 1 = 254.
	const entry = i >> 2;
	return [entry, (entry * 2) & 255, 255 - entry, 7][i & 3]!;
});

/**
 * The pixels are palette indexes, one number each.
 */
export interface Drawn {
	width: number;
	height: number;
	pixels: number[];
}

/** Run-length frames, as current files have them. */
export function sprFile(frames: readonly Drawn[], palette = PALETTE): Uint8Array<ArrayBuffer> {
	const fields = frames.flatMap(({ width, height, pixels }) => {
		// Each 0 is written as a run of one, so pixels 5, 0, 0 become 5, 0, 1, 0, 1. The length
		// stored is that of the runs, here 5, and must fit in 16 bits.
		const runs = pixels.flatMap((index) => (index ? [index] : [0, 1]));
		return [
			["u16", width, height, runs.length],
			["u8", ...runs],
		] as const;
	});
	return bytesOf("SP", ["u16", 0x0201, frames.length, 0], ...fields, palette);
}

/**
 * Only spr is required. Without a joint the frame records a count of zero, and without a sound it
 * records -1.
 */
export interface Shown {
	spr: number;
	x?: number;
	y?: number;
	mirror?: boolean;
	joint?: readonly [number, number];
	sound?: number;
	sprType?: number;
}

/** One image a frame. */
export function actFile(
	actions: readonly (readonly Shown[])[],
	sounds: readonly string[] = [],
	ticks = 4,
): Uint8Array<ArrayBuffer> {
	const frame = ({ spr, x = 0, y = 0, mirror, joint, sound = -1, sprType = 0 }: Shown) =>
		bytesOf(
			new Uint8Array(32),
			["i32", 1, x, y, spr, mirror ? 1 : 0],
			["u8", 255, 255, 255, 255],
			["f32", 1, 1],
			["i32", 0, sprType, 0, 0, sound],
			joint ? ["i32", 1, 0, joint[0], joint[1], 0] : ["i32", 0],
		);
	// Sound names may have at most 40 characters. Shorter ones are filled up with zeros, but
	// longer ones aren't cut and would shift the timings behind them. Each action gets the same
	// ticks.
	return bytesOf(
		"AC",
		["u8", 5, 2],
		["u16", actions.length],
		new Uint8Array(10),
		...actions.flatMap((frames) => [["i32", frames.length] as const, ...frames.map(frame)]),
		["i32", sounds.length],
		...sounds.map((name) => name.padEnd(40, "\0")),
		["f32", ...actions.map(() => ticks)],
	);
}
