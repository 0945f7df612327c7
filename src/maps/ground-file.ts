// The ground file, "<map>.gnd": which piece of the texture atlas lies on each ground cell, and how high its corners are.

import { HVBinaryReader } from "./binary-reader";

/** World units in the files are five times as small. */
export const FILE_UNITS = 5;

interface GroundTile {
	/** Corners 1 to 4 within the texture. */
	u: number[];
	v: number[];
	texture: number;
}

/** A ground cell, two world units wide. Corner order: (x, y), (x + 1, y), (x, y + 1), (x + 1, y + 1). */
export interface GroundSurface {
	/** The corners' heights in world units, upwards. */
	height: number[];
	/** Indices into the tiles, -1 for none: the top, the wall towards the next row, the wall towards the next column. */
	tileUp: number;
	tileFront: number;
	tileRight: number;
}

export interface GroundData {
	width: number;
	height: number;
	zoom: number;
	textures: string[];
	tiles: GroundTile[];
	/** Row by row. */
	surfaces: GroundSurface[];
	/** Columns of the map's texture atlas, where its content table tells them. */
	atlasColumns?: number;
}

const TILE_BYTES = 40;
const SURFACE_BYTES = 28;

export function parseGround(buffer: ArrayBufferLike | ArrayBufferView): GroundData {
	console.log(`[HV_GND] Parsing binary GND data (${buffer.byteLength} bytes)...`);
	const file = new HVBinaryReader(buffer);
	const magic = file.readString(4);
	if (magic !== "ZQGN") throw new Error(`[HV_GND] Invalid header: ${magic} (expected ZQGN)`);
	const version = file.readUByte() + file.readUByte() / 10;
	const width = file.readULong();
	const height = file.readULong();
	const zoom = file.readFloat();
	console.log(`[HV_GND] Version: ${version}, Dimensions: ${width}x${height}, Zoom: ${zoom}`);

	const textureCount = file.readULong();
	const nameLength = file.readULong();
	// Names without length take no bytes, yet a damaged count of them must not fill the memory.
	file.expect(textureCount, Math.max(nameLength, 1));
	const textures = Array.from({ length: textureCount }, () => file.readString(nameLength));
	console.log(`[HV_GND] Found ${textures.length} textures in GND`);

	file.seek(file.readULong() * file.readULong() * file.readULong() * file.readULong() * 4);

	const tileCount = file.readULong();
	file.expect(tileCount, TILE_BYTES);
	const tiles = Array.from({ length: tileCount }, () => {
		const tile = { u: fourFloats(file), v: fourFloats(file), texture: file.readUShort() };
		file.seek(6);
		return tile;
	});
	console.log(`[HV_GND] Loaded ${tiles.length} tiles`);

	file.expect(width * height, SURFACE_BYTES);
	const surfaces = Array.from({ length: width * height }, () => ({
		height: [worldHeight(file), worldHeight(file), worldHeight(file), worldHeight(file)],
		tileUp: file.readLong(),
		tileFront: file.readLong(),
		tileRight: file.readLong(),
	}));
	return { width, height, zoom, textures, tiles, surfaces };
}

const fourFloats = (file: HVBinaryReader): number[] => [
	file.readFloat(),
	file.readFloat(),
	file.readFloat(),
	file.readFloat(),
];

const worldHeight = (file: HVBinaryReader): number => -file.readFloat() / FILE_UNITS;
