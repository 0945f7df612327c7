// The model file, ".rsm": a tree of nodes, each with its own shape. It is read into one still pose that stands upright on
// its base, split by texture.

import { type ListedFiles, shippedAssets, textureNamed } from "../data/asset-names";
import { HVBinaryReader } from "./binary-reader";
import {
	identity,
	type Matrix4,
	moving,
	ofColumns,
	product,
	scaling,
	transformPoints,
	turningAbout,
	turningBy,
} from "./model-matrix";

interface ModelPart {
	textureIndex: number;
	textureName: string;
	/** Every triangle has three vertices of its own. */
	positions: Float32Array;
	uvs: Float32Array;
	indices: Uint32Array;
}

export interface ModelData {
	version: number;
	/** 0 to 1. */
	alpha: number;
	textures: string[];
	/** One for each texture that a face uses. */
	submeshes: ModelPart[];
}

interface ModelNode {
	textures: number[];
	/** In the model's space. */
	vertices: Float32Array;
	/** Texture coordinates, two numbers each. */
	spots: Float32Array;
	/** `faceNumbers` each, of which the first seven count: three vertices, three spots, an index into `textures`. */
	faces: Uint16Array;
	faceNumbers: number;
}

const NAME_BYTES = 40;
/** A node without a texture, a vertex or a face. */
const LEAST_NODE_BYTES = 188;

export function parseModel(buffer: ArrayBufferLike | ArrayBufferView, content?: ListedFiles): ModelData {
	const file = new HVBinaryReader(buffer);
	const magic = file.readString(4);
	if (magic !== "ZQSM") throw new Error(`[HV_RSM] Invalid header: ${magic} (expected ZQSM)`);
	const version = file.readByte() + file.readByte() / 10;
	file.seek(8);
	const alpha = version >= 1.4 ? file.readUByte() / 255 : 1;
	file.seek(16);
	const textures = readList(file, NAME_BYTES, () => textureNamed(file.readString(NAME_BYTES), shippedAssets, content));
	file.seek(NAME_BYTES);
	const nodes = readNodes(file, version);
	standUpright(nodes);
	return { version, alpha, textures, submeshes: partsByTexture(nodes, textures) };
}

function readList<T>(file: HVBinaryReader, bytesEach: number, read: () => T): T[] {
	const count = file.readULong();
	file.expect(count, bytesEach);
	return Array.from({ length: count }, read);
}

const readFloats = (file: HVBinaryReader, count: number): number[] =>
	Array.from({ length: count }, () => file.readFloat());

/** From version 1.2 on a colour stands before each. */
function readSpots(file: HVBinaryReader, version: number): Float32Array {
	const count = file.readULong();
	if (version < 1.2) return new Float32Array(file.readRecords(count, 8));
	const stored = new Float32Array(file.readRecords(count, 12));
	const spots = new Float32Array(count * 2);
	for (let spot = 0; spot < count; spot++) {
		spots[spot * 2] = stored[spot * 3 + 1]!;
		spots[spot * 2 + 1] = stored[spot * 3 + 2]!;
	}
	return spots;
}

function readNodes(file: HVBinaryReader, version: number): ModelNode[] {
	// Only a parent that stands earlier in the file moves its children, and of several with one name the first.
	const places = new Map<string, Matrix4>();
	const count = file.readULong();
	file.expect(count, LEAST_NODE_BYTES);
	return Array.from({ length: count }, () => {
		const name = file.readString(NAME_BYTES);
		const parent = file.readString(NAME_BYTES);
		const textures = readList(file, 4, () => file.readULong());
		const shape = ofColumns(readFloats(file, 9));
		const offset = moving(readFloats(file, 3));
		const position = moving(readFloats(file, 3));
		const angle = file.readFloat();
		const turn = turningAbout(readFloats(file, 3), angle);
		const size = scaling(readFloats(file, 3));
		const vertices = new Float32Array(file.readRecords(file.readULong(), 12));
		const spots = readSpots(file, version);
		const faceNumbers = version >= 1.2 ? 12 : 10;
		const faces = new Uint16Array(file.readRecords(file.readULong(), faceNumbers * 2));
		if (version >= 1.5) file.seek(file.readULong() * 16);
		const keyTurns = readList(file, 20, () => {
			file.seek(4);
			return readFloats(file, 4);
		});

		const above = (parent && parent !== name && places.get(parent)) || identity();
		const place = product(above, position, keyTurns[0] ? turningBy(keyTurns[0]) : turn, size);
		if (!places.has(name)) places.set(name, place);
		// The offset counts only in a model of several nodes.
		transformPoints(vertices, count === 1 ? product(place, shape) : product(place, offset, shape));
		return { textures, vertices, spots, faces, faceNumbers };
	});
}

/** Files measure downwards: the largest y is the base. It comes to height 0, the middle of the footprint to the origin. */
function standUpright(nodes: readonly ModelNode[]): void {
	const low = [Infinity, Infinity, Infinity];
	const high = [-Infinity, -Infinity, -Infinity];
	for (const { vertices } of nodes)
		for (let at = 0; at < vertices.length; at++) {
			low[at % 3] = Math.min(low[at % 3]!, vertices[at]!);
			high[at % 3] = Math.max(high[at % 3]!, vertices[at]!);
		}
	const toOrigin = moving([-(low[0]! + high[0]!) / 2, high[1]!, -(low[2]! + high[2]!) / 2]);
	toOrigin[5] = -1;
	for (const { vertices } of nodes) transformPoints(vertices, toOrigin);
}

function partsByTexture(nodes: readonly ModelNode[], textures: readonly string[]): ModelPart[] {
	const drawn = nodes.map((node) => texturesOfFaces(node, textures.length));
	const faceCounts = new Uint32Array(textures.length);
	for (const list of drawn) for (const texture of list) if (texture >= 0) faceCounts[texture]!++;
	const parts = textures.map((textureName, textureIndex): ModelPart => {
		const corners = faceCounts[textureIndex]! * 3;
		return {
			textureIndex,
			textureName,
			positions: new Float32Array(corners * 3),
			uvs: new Float32Array(corners * 2),
			indices: new Uint32Array(corners),
		};
	});
	const filled = new Uint32Array(textures.length);
	nodes.forEach(({ vertices, spots, faces, faceNumbers }, node) => {
		const textureOf = drawn[node]!;
		for (let face = 0; face < textureOf.length; face++) {
			const texture = textureOf[face]!;
			if (texture < 0) continue;
			const { positions, uvs, indices } = parts[texture]!;
			const first = filled[texture]!;
			filled[texture] = first + 3;
			for (let corner = 0; corner < 3; corner++) {
				const vertex = faces[face * faceNumbers + corner]! * 3;
				const spot = faces[face * faceNumbers + 3 + corner]! * 2;
				const to = first + corner;
				positions[to * 3] = vertices[vertex]!;
				positions[to * 3 + 1] = vertices[vertex + 1]!;
				positions[to * 3 + 2] = vertices[vertex + 2]!;
				uvs[to * 2] = spots[spot]!;
				uvs[to * 2 + 1] = spots[spot + 1]!;
			}
			// Standing the model upright has mirrored it, so its faces turn the other way round.
			indices[first] = first;
			indices[first + 1] = first + 2;
			indices[first + 2] = first + 1;
		}
	});
	return parts.filter((part) => part.indices.length);
}

/** The model's texture of every face; -1 where the file is damaged and names a texture or corners that it has not. */
function texturesOfFaces(node: ModelNode, textureCount: number): Int32Array {
	const { faces, faceNumbers, vertices, spots } = node;
	const found = new Int32Array(faces.length / faceNumbers).fill(-1);
	const corners = vertices.length / 3;
	const spotCount = spots.length / 2;
	for (let face = 0, at = 0; face < found.length; face++, at += faceNumbers) {
		const isWhole =
			Math.max(faces[at]!, faces[at + 1]!, faces[at + 2]!) < corners &&
			Math.max(faces[at + 3]!, faces[at + 4]!, faces[at + 5]!) < spotCount;
		const texture = node.textures[faces[at + 6]!];
		if (isWhole && texture !== undefined && texture < textureCount) found[face] = texture;
	}
	return found;
}
