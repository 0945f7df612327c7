// Many quads in one mesh, for whatever is laid out anew in every frame: their corners lie in one list of numbers, from which
// only as many are handed over as there are this time.

import { Buffer, VertexBuffer } from "@babylonjs/core/Buffers/buffer";
import { Mesh } from "@babylonjs/core/Meshes/mesh";
import type { Scene } from "@babylonjs/core/scene";

export const CORNERS = 4;

/** What a corner tells besides its place. A colour takes a single number, with a byte for each of its parts. */
interface CornerPart {
	readonly kind: string;
	readonly size: number;
	readonly colour: boolean;
}

/** Numbers a corner: its place, then its parts. */
export const strideOf = (parts: readonly CornerPart[]): number =>
	parts.reduce((sum, { size, colour }) => sum + (colour ? 1 : size), 3);

export function createQuads(
	name: string,
	scene: Scene,
	numbers: Float32Array,
	parts: readonly CornerPart[],
): { mesh: Mesh; buffer: Buffer } {
	const engine = scene.getEngine();
	const mesh = new Mesh(name, scene);
	const stride = strideOf(parts);
	const buffer = new Buffer(engine, numbers, true, stride);
	let offset = 0;
	for (const { kind, size, colour } of [{ kind: "position", size: 3, colour: false }, ...parts]) {
		const type = colour ? VertexBuffer.UNSIGNED_BYTE : VertexBuffer.FLOAT;
		const place = { offset: offset * 4, stride: stride * 4, size, type, normalized: colour, useBytes: true };
		const corners = new VertexBuffer(engine, buffer, kind, { updatable: true, ...place });
		// Nothing asks how far they reach, so one is enough to look at.
		mesh.setVerticesBuffer(corners, true, 1);
		offset += colour ? 1 : size;
	}
	const quads = numbers.length / (CORNERS * stride);
	const triangles = new Uint16Array(quads * 6);
	for (let quad = 0, at = 0; quad < quads; quad++)
		for (const corner of [0, 1, 2, 0, 2, 3]) triangles[at++] = quad * CORNERS + corner;
	mesh.setIndices(triangles);
	mesh.isPickable = false;
	return { mesh, buffer };
}

/** A part of a colour, which goes from 0 to 1. */
export const byte = (share: number): number => (share >= 1 ? 255 : share > 0 ? (share * 255 + 0.5) | 0 : 0);
