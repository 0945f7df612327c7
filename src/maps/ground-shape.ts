// The triangles of a map's ground and water: a top for each cell, and walls where the file puts one between two cells.

import type { GroundData, GroundSurface } from "./ground-file";

export interface Geometry {
	positions: Float32Array;
	uvs: Float32Array;
	indices: Uint32Array;
}

/** Where the corners of a cell's top are found, and how its two triangles use them: seen from above, face up. */
const CELL_TRIANGLES = [0, 1, 3, 0, 3, 2] as const;

/** Ground cells that one picture of water covers. */
const CELLS_PER_PICTURE = 5;
/** Above this many textures an atlas has more columns, unless the map tells their number. */
const SMALL_ATLAS_TEXTURES = 16;

export function terrainGeometry(ground: GroundData): Geometry {
	const { width, height, surfaces, tiles } = ground;
	const columns = ground.atlasColumns || (ground.textures.length > SMALL_ATLAS_TEXTURES ? 6 : 4);
	const hasFront = (surface: GroundSurface, y: number): boolean => surface.tileFront > -1 && y + 1 < height;
	const hasRight = (surface: GroundSurface, x: number): boolean => surface.tileRight > -1 && x + 1 < width;
	let tops = 0;
	let walls = 0;
	for (let cell = 0; cell < surfaces.length; cell++) {
		const surface = surfaces[cell]!;
		const x = cell % width;
		if (surface.tileUp > -1) tops++;
		if (hasFront(surface, (cell - x) / width)) walls++;
		if (hasRight(surface, x)) walls++;
	}
	const positions = new Float32Array((tops * 4 + walls * 6) * 3);
	const uvs = new Float32Array((tops * 4 + walls * 6) * 2);
	const indices = new Uint32Array((tops + walls) * 6);
	let vertices = 0;
	let corners = 0;

	/** A vertex at a point, with the texture coordinates of one corner (1 to 4) of a tile. */
	const vertex = (x: number, y: number, z: number, tile: number, corner: number): void => {
		const found = tiles[tile];
		if (!found) throw new RangeError(`[HV_GND] The ground wants tile ${tile} of ${tiles.length}.`);
		const { u, v, texture } = found;
		const column = texture % columns;
		positions[vertices * 3] = x;
		positions[vertices * 3 + 1] = y;
		positions[vertices * 3 + 2] = z;
		uvs[vertices * 2] = (column + u[corner - 1]!) / columns;
		uvs[vertices * 2 + 1] = ((texture - column) / columns + v[corner - 1]!) / columns;
		vertices++;
	};
	const topFaces = (): void => {
		for (const corner of CELL_TRIANGLES) indices[corners++] = vertices + corner;
	};
	const wallFaces = (): void => {
		for (let corner = 0; corner < 6; corner++) indices[corners++] = vertices + corner;
	};

	for (let cell = 0; cell < surfaces.length; cell++) {
		const here = surfaces[cell]!;
		const x = cell % width;
		const y = (cell - x) / width;
		const x0 = 2 * x - width;
		const z0 = 2 * y - height;
		const x1 = x0 + 2;
		const z1 = z0 + 2;
		const h = here.height;
		if (here.tileUp > -1) {
			topFaces();
			vertex(x0, h[0]!, z0, here.tileUp, 1);
			vertex(x1, h[1]!, z0, here.tileUp, 2);
			vertex(x0, h[2]!, z1, here.tileUp, 3);
			vertex(x1, h[3]!, z1, here.tileUp, 4);
		}
		if (hasFront(here, y)) {
			const next = surfaces[cell + width]!.height;
			wallFaces();
			vertex(x0, next[0]!, z1, here.tileFront, 3);
			vertex(x1, h[3]!, z1, here.tileFront, 2);
			vertex(x1, next[1]!, z1, here.tileFront, 4);
			vertex(x0, next[0]!, z1, here.tileFront, 3);
			vertex(x1, h[3]!, z1, here.tileFront, 2);
			vertex(x0, h[2]!, z1, here.tileFront, 1);
		}
		if (hasRight(here, x)) {
			const next = surfaces[cell + 1]!.height;
			wallFaces();
			vertex(x1, h[1]!, z0, here.tileRight, 2);
			vertex(x1, h[3]!, z1, here.tileRight, 1);
			vertex(x1, next[0]!, z0, here.tileRight, 4);
			vertex(x1, next[0]!, z0, here.tileRight, 4);
			vertex(x1, next[2]!, z1, here.tileRight, 3);
			vertex(x1, h[3]!, z1, here.tileRight, 1);
		}
	}
	return { positions, uvs, indices };
}

/** A sheet of water over every ground cell that dips below a level. */
export function waterGeometry({ width, height, surfaces }: GroundData, level: number): Geometry {
	const wet: number[] = [];
	surfaces.forEach((surface, cell) => {
		if (surface.tileUp > -1 && surface.height.some((corner) => corner < level)) wet.push(cell);
	});
	const positions = new Float32Array(wet.length * 12);
	const uvs = new Float32Array(wet.length * 8);
	const indices = new Uint32Array(wet.length * 6);
	wet.forEach((cell, quad) => {
		const x = cell % width;
		const y = (cell - x) / width;
		for (let corner = 0; corner < 4; corner++) {
			const cornerX = x + (corner & 1);
			const cornerY = y + (corner >> 1);
			const vertex = quad * 4 + corner;
			positions[vertex * 3] = 2 * cornerX - width;
			positions[vertex * 3 + 1] = level;
			positions[vertex * 3 + 2] = 2 * cornerY - height;
			uvs[vertex * 2] = cornerX / CELLS_PER_PICTURE;
			uvs[vertex * 2 + 1] = cornerY / CELLS_PER_PICTURE;
		}
		CELL_TRIANGLES.forEach((corner, at) => {
			indices[quad * 6 + at] = quad * 4 + corner;
		});
	});
	return { positions, uvs, indices };
}
