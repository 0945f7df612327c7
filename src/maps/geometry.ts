// Plain triangles on their way into the scene.

import { Mesh, type Scene, VertexData } from "../engine/core";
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

export function meshOf(name: string, { positions, uvs, indices }: Geometry, scene: Scene): Mesh {
	const data = new VertexData();
	data.positions = positions;
	data.uvs = uvs;
	data.indices = indices;
	data.normals = normalsOf(positions, indices);
	const mesh = new Mesh(name, scene);
	data.applyToMesh(mesh, false);
	return mesh;
}
