// Plain triangles on their way into the scene.

import { DrawWrapper, Mesh, type Scene, SubMesh, VertexData } from "../engine/core";
import type { Geometry } from "./ground-shape";

/** Each vertex takes the sum of its triangles' directions. A triangle without area has none, so it may stay at zero. */
function normalsOf(positions: Float32Array, indices: Uint32Array): Float32Array {
	const normals = new Float32Array(positions.length);
	// Models share no corner among their triangles.
	const ownCorners = indices.length * 3 === positions.length;
	for (let at = 0; at < indices.length; at += 3) {
		const a = indices[at]! * 3;
		const b = indices[at + 1]! * 3;
		const c = indices[at + 2]! * 3;
		const x1 = positions[a]! - positions[b]!;
		const y1 = positions[a + 1]! - positions[b + 1]!;
		const z1 = positions[a + 2]! - positions[b + 2]!;
		const x2 = positions[c]! - positions[b]!;
		const y2 = positions[c + 1]! - positions[b + 1]!;
		const z2 = positions[c + 2]! - positions[b + 2]!;
		const x = y1 * z2 - z1 * y2;
		const y = z1 * x2 - x1 * z2;
		const z = x1 * y2 - y1 * x2;
		const length = Math.sqrt(x * x + y * y + z * z) || 1;
		if (ownCorners) {
			normals[a] = normals[b] = normals[c] = x / length;
			normals[a + 1] = normals[b + 1] = normals[c + 1] = y / length;
			normals[a + 2] = normals[b + 2] = normals[c + 2] = z / length;
			continue;
		}
		for (let corner = at; corner < at + 3; corner++) {
			const to = indices[corner]! * 3;
			normals[to]! += x / length;
			normals[to + 1]! += y / length;
			normals[to + 2]! += z / length;
		}
	}
	if (ownCorners) return normals;
	for (let at = 0; at < normals.length; at += 3) {
		const length = Math.sqrt(normals[at]! ** 2 + normals[at + 1]! ** 2 + normals[at + 2]! ** 2) || 1;
		normals[at]! /= length;
		normals[at + 1]! /= length;
		normals[at + 2]! /= length;
	}
	return normals;
}

/** `unit` is how many of its own units make one of the world. */
export function meshOf(name: string, { positions, uvs, indices }: Geometry, scene: Scene, unit = 1): Mesh {
	const data = new VertexData();
	data.positions = positions;
	data.uvs = uvs;
	data.normals = normalsOf(positions, indices);
	const blocks = indices.length > 3 * MANY ? byPlace(positions, indices, BLOCK * unit) : undefined;
	data.indices = blocks?.indices ?? indices;
	const mesh = new Mesh(name, scene);
	data.applyToMesh(mesh, false);
	if (blocks) ends.set(mesh.geometry!, blocks.ends);
	drawInBlocks(mesh);
	return mesh;
}

/** A mesh of more triangles reaches farther than the camera sees. */
const MANY = 1500;
/** World units along the side of what is drawn or left out as a whole. */
const BLOCK = 40;
/** Blocks in a row at most; only tells the numbers of two blocks apart. */
const A_ROW = 4096;
const ends = new WeakMap<object, Uint32Array>();

/** Brings triangles that lie side by side together, and tells where each block of them ends. */
function byPlace(
	positions: Float32Array,
	indices: Uint32Array,
	side: number,
): { indices: Uint32Array; ends: Uint32Array } {
	const triangles = indices.length / 3;
	const blockOf = new Uint16Array(triangles);
	const numbers = new Map<number, number>();
	const sizes: number[] = [];
	for (let triangle = 0; triangle < triangles; triangle++) {
		const corner = indices[triangle * 3]! * 3;
		const place = Math.floor(positions[corner]! / side) * A_ROW + Math.floor(positions[corner + 2]! / side);
		let block = numbers.get(place);
		if (block === undefined) {
			block = sizes.push(0) - 1;
			numbers.set(place, block);
		}
		blockOf[triangle] = block;
		sizes[block]! += 3;
	}
	/** Where the next triangle of each block goes; at last, where the block ends. */
	const next = new Uint32Array(sizes.length);
	for (let block = 1; block < sizes.length; block++) next[block] = next[block - 1]! + sizes[block - 1]!;
	const sorted = new Uint32Array(indices.length);
	for (let triangle = 0; triangle < triangles; triangle++) {
		const block = blockOf[triangle]!;
		const to = next[block]!;
		next[block] = to + 3;
		for (let corner = 0; corner < 3; corner++) sorted[to + corner] = indices[triangle * 3 + corner]!;
	}
	return { indices: sorted, ends: next };
}

/** Copies share their shape, but each has blocks of its own. */
export function drawInBlocks(mesh: Mesh): void {
	const ended = mesh.geometry && ends.get(mesh.geometry);
	if (!ended || ended.length < 2) return;
	mesh.subMeshes = [];
	// One shader paints them all, and is looked for once.
	const shader = new DrawWrapper(mesh.getScene().getEngine());
	let start = 0;
	for (const end of ended) {
		SubMesh.CreateFromIndices(0, start, end - start, mesh)._setMainDrawWrapperOverride(shader);
		start = end;
	}
}
