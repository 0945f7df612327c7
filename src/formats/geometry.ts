// Plain triangles on their way into the scene.

import { Mesh, type Scene, VertexData } from "../engine/core";

export interface Geometry {
	positions: Float32Array;
	uvs: Float32Array;
	indices: Uint32Array;
}

/** Where the corners of a cell's top are found, and how its two triangles use them: seen from above, face up. */
export const CELL_TRIANGLES = [0, 1, 3, 0, 3, 2] as const;

export function meshOf(name: string, { positions, uvs, indices }: Geometry, scene: Scene): Mesh {
	const normals = new Float32Array(positions.length);
	VertexData.ComputeNormals(positions, indices, normals);
	const data = new VertexData();
	data.positions = positions;
	data.uvs = uvs;
	data.indices = indices;
	data.normals = normals;
	const mesh = new Mesh(name, scene);
	data.applyToMesh(mesh, false);
	return mesh;
}
