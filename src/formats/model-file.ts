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

export interface ModelPart {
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
	/** FACE_NUMBERS each: three vertices, three spots, an index into the node's textures. */
	faces: Uint16Array;
}

const NAME_BYTES = 40;
const FACE_NUMBERS = 7;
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

function readPoints(file: HVBinaryReader, size: number, skipped: number): Float32Array {
	const count = file.readULong();
	file.expect(count, size * 4 + skipped);
	const points = new Float32Array(count * size);
	for (let at = 0; at < points.length; ) {
		file.seek(skipped);
		for (let k = 0; k < size; k++) points[at++] = file.readFloat();
	}
	return points;
}

function readFaces(file: HVBinaryReader, version: number): Uint16Array {
	const count = file.readULong();
	const rest = version >= 1.2 ? 10 : 6;
	file.expect(count, FACE_NUMBERS * 2 + rest);
	const faces = new Uint16Array(count * FACE_NUMBERS);
	for (let at = 0; at < faces.length; ) {
		for (let k = 0; k < FACE_NUMBERS; k++) faces[at++] = file.readUShort();
		file.seek(rest);
	}
	return faces;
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
		const vertices = readPoints(file, 3, 0);
		const spots = readPoints(file, 2, version >= 1.2 ? 4 : 0);
		const faces = readFaces(file, version);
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
		return { textures, vertices, spots, faces };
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
	const faceCounts = new Uint32Array(textures.length);
	const eachFace = (use: (node: ModelNode, face: number, texture: number) => void): void => {
		for (const node of nodes)
			for (let face = 0; face < node.faces.length; face += FACE_NUMBERS) {
				const texture = node.textures[node.faces[face + 6]!];
				if (texture !== undefined && texture < textures.length && isWhole(node, face)) use(node, face, texture);
			}
	};
	eachFace((_node, _face, texture) => faceCounts[texture]!++);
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
	eachFace((node, face, texture) => {
		const { positions, uvs, indices } = parts[texture]!;
		const first = filled[texture]!;
		filled[texture] = first + 3;
		for (let corner = 0; corner < 3; corner++) {
			const vertex = node.faces[face + corner]! * 3;
			const spot = node.faces[face + 3 + corner]! * 2;
			const to = first + corner;
			for (let axis = 0; axis < 3; axis++) positions[to * 3 + axis] = node.vertices[vertex + axis]!;
			for (let axis = 0; axis < 2; axis++) uvs[to * 2 + axis] = node.spots[spot + axis]!;
		}
		// Standing the model upright has mirrored it, so its faces turn the other way round.
		indices[first] = first;
		indices[first + 1] = first + 2;
		indices[first + 2] = first + 1;
	});
	return parts.filter((part) => part.indices.length);
}

/** A face of a damaged file may name corners that its node has not. */
function isWhole({ faces, vertices, spots }: ModelNode, face: number): boolean {
	for (let corner = 0; corner < 3; corner++)
		if (faces[face + corner]! * 3 >= vertices.length || faces[face + 3 + corner]! * 2 >= spots.length) return false;
	return true;
}
