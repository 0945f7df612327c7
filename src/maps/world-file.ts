// The world file, "<map>.rsw": where a map's models stand, and how its water lies and moves.

import { HVBinaryReader } from "./binary-reader";
import { FILE_UNITS } from "./ground-file";

export interface PlacedModel {
	name: string;
	/** The model file as the world names it, one character per byte. */
	file: string;
	/** World units; y points down. */
	pos: number[];
	/** Degrees. */
	rot: number[];
	scale: number[];
}

export interface WorldData {
	version: number;
	/** World units; y points down. */
	waterLevel: number;
	waterType: number;
	waveHeight: number;
	waveSpeed: number;
	wavePitch: number;
	animSpeed: number;
	light: { diffuse: number[]; ambient: number[]; opacity: number };
	models: PlacedModel[];
}

export function parseWorld(buffer: ArrayBufferLike | ArrayBufferView): WorldData {
	console.log(`[HV_RSW] Parsing binary RSW data (${buffer.byteLength} bytes)...`);
	const file = new HVBinaryReader(buffer);
	const magic = file.readString(4);
	if (magic !== "ZQSW") throw new Error(`[HV_RSW] Invalid header: ${magic} (expected ZQSW)`);
	const version = file.readByte() + file.readByte() / 10;
	const world: WorldData = {
		version,
		waterLevel: 0,
		waterType: 0,
		waveHeight: 0.2,
		waveSpeed: 2,
		wavePitch: 50,
		animSpeed: 3,
		light: { diffuse: [1, 1, 1], ambient: [0.5, 0.5, 0.5], opacity: 1 },
		models: [],
	};
	// The names of the ini, ground and collision files, and later of the source file: all follow from the map's name.
	file.seek(version >= 1.4 ? 160 : 120);

	if (version >= 1.3 && version < 2.6) {
		world.waterLevel = file.readFloat() / FILE_UNITS;
		if (version >= 1.4) {
			world.waterType = file.readLong();
			world.waveHeight = file.readFloat() / FILE_UNITS;
			world.waveSpeed = file.readFloat();
			world.wavePitch = file.readFloat();
		}
		if (version >= 1.8) world.animSpeed = file.readLong();
	}
	if (version >= 1.5) {
		file.seek(8);
		world.light.diffuse = threeFloats(file);
		world.light.ambient = threeFloats(file);
		if (version >= 1.7) world.light.opacity = file.readFloat();
	}
	if (version >= 1.6) file.seek(16);

	const count = file.readLong();
	console.log(`[HV_RSW] Found ${count} total world objects in RSW`);
	file.expect(count, 4);
	for (let index = 0; index < count; index++) {
		const type = file.readLong();
		if (type === MODEL) world.models.push(placedModel(file, version));
		else file.seek(skippedBytes(type, version));
	}
	return world;
}

const MODEL = 1;

/** Lamps, sounds and effects are read by nobody; an object of unknown type is its type alone. */
function skippedBytes(type: number, version: number): number {
	if (type === 2) return 108;
	if (type === 3) return version >= 2 ? 192 : 188;
	if (type === 4) return 116;
	return 0;
}

function placedModel(file: HVBinaryReader, version: number): PlacedModel {
	let name = "";
	if (version >= 1.3) {
		name = file.readString(40);
		file.seek(12);
	}
	const model = file.readString(80);
	file.seek(80);
	const inWorld = (value: number): number => value / FILE_UNITS;
	const pos = threeFloats(file).map(inWorld);
	const rot = threeFloats(file);
	return { name, file: model, pos, rot, scale: threeFloats(file).map(inWorld) };
}

const threeFloats = (file: HVBinaryReader): number[] => [file.readFloat(), file.readFloat(), file.readFloat()];
