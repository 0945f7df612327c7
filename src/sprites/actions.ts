// ACT files: what a sprite does. Actions hold frames, frames hold the images that make them up.

import { HVBinaryReader } from "../maps/binary-reader";
import { type Bytes, tightBytes } from "./bytes";

export interface ActLayer {
	/** Middle of the image, in pixels from the sprite's anchor; y downward. */
	x: number;
	y: number;
	/** Frame number; negative for no image. */
	spr: number;
	mirror: boolean;
	/** Red, green, blue and alpha, 0 to 1. */
	color: readonly [number, number, number, number];
	sx: number;
	sy: number;
	/** Degrees. */
	angle: number;
	/** 1 when `spr` counts the true-colour frames. */
	sprType: number;
}

export interface ActPoint {
	x: number;
	y: number;
}

export interface ActFrame {
	layers: ActLayer[];
	/** Attach points; parts of the head are joined at the first. */
	pos: ActPoint[];
	/** Which of the file's sounds is heard when the frame is shown; -1 for none. */
	sound: number;
}

/** Frames in order. */
export interface ActAction extends Array<ActFrame> {
	/** Milliseconds a frame. */
	delay: number;
	/** As stored, in ticks. */
	rawDelay: number;
}

/** Actions by number: eight directions, from south clockwise, for each thing done. */
export interface ActFile extends Array<ActAction> {
	sounds: string[];
}

const TICK = 25;
const USUAL_DELAY = 150;
export const USUAL_TICKS = 4;
const SOUND_NAME = 40;
/** Nearly every layer shows its image in its own colours: they share one record. */
const OWN_COLOURS = 0xffffffff;
const PLAIN: ActLayer["color"] = [1, 1, 1, 1];

export function parseACT(buffer: Bytes): ActFile {
	const reading = readActions(buffer);
	for (;;) {
		const { done, value } = reading.next();
		if (done) return value;
	}
}

/** Reads one action after the other, with a pause after each for whoever shares the time out. */
export function* readActions(buffer: Bytes): Generator<void, ActFile> {
	const file = tightBytes(buffer);
	const magic = String.fromCharCode(...file.subarray(0, 2));
	if (magic !== "AC") throw new Error(`Invalid ACT magic: ${magic}`);
	const reader = new HVBinaryReader(file);
	reader.seek(2);
	const minor = reader.readUByte();
	const version = reader.readUByte() + minor / 10;
	const actionCount = reader.readUShort();
	reader.seek(10);

	const layer = (): ActLayer => {
		const x = reader.readLong();
		const y = reader.readLong();
		const spr = reader.readLong();
		const mirror = reader.readLong() !== 0;
		if (version < 2) return { x, y, spr, mirror, color: PLAIN, sx: 1, sy: 1, angle: 0, sprType: 0 };
		const shade = reader.readULong();
		const channel = (shift: number): number => ((shade >>> shift) & 255) / 255;
		const color = shade === OWN_COLOURS ? PLAIN : ([channel(0), channel(8), channel(16), channel(24)] as const);
		const sx = reader.readFloat();
		const sy = version > 2.3 ? reader.readFloat() : sx;
		const angle = reader.readLong();
		const sprType = reader.readLong();
		if (version >= 2.5) reader.seek(8);
		return { x, y, spr, mirror, color, sx, sy, angle, sprType };
	};
	const point = (): ActPoint => {
		reader.seek(4);
		const x = reader.readLong();
		const y = reader.readLong();
		reader.seek(4);
		return { x, y };
	};
	const frame = (): ActFrame => {
		reader.seek(32);
		const layers = times(reader.readULong(), layer);
		const sound = version >= 2 ? reader.readLong() : -1;
		return { layers, sound, pos: version >= 2.3 ? times(reader.readLong(), point) : [] };
	};
	const actions: ActAction[] = [];
	while (actions.length < actionCount) {
		actions.push(Object.assign(times(reader.readULong(), frame), { delay: USUAL_DELAY, rawDelay: USUAL_TICKS }));
		yield;
	}
	const sounds = version >= 2.1 ? times(reader.readLong(), () => reader.readString(SOUND_NAME)) : [];
	if (version >= 2.2) {
		for (const action of actions) {
			action.rawDelay = reader.readFloat();
			const delay = action.rawDelay * TICK;
			action.delay = Number.isFinite(delay) && delay > 0 ? delay : USUAL_DELAY;
		}
	}
	reader.expect(0, 0);
	return Object.assign(actions, { sounds });
}

/** Grows item by item: a damaged count runs into the end of the file, not out of memory. */
function times<T>(count: number, read: () => T): T[] {
	const items: T[] = [];
	for (let i = 0; i < count; i++) items.push(read());
	return items;
}
