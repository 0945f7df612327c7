// The collision file, "<map>.gat". Several of the server's maps share one map's art but not its collision: for them a
// patch of the server's own cell types is laid over the file's.

import { type CollisionPatches, serverCollision } from "../data/map-art";
import { entryOf } from "../shell/entry-of";
import { HVBinaryReader } from "./binary-reader";
import { CELL_NUMBERS, CellGrid } from "./collision-grid";

const CELL_BYTES = 20;
const FILE_TO_WORLD = -0.2;
const LAST_TYPE = 6;

export function parseCollision(
	buffer: ArrayBufferLike | ArrayBufferView,
	logicalMap?: string,
	patches: CollisionPatches = serverCollision,
): CellGrid {
	console.log(`[HV_GAT] Parsing binary GAT data (${buffer.byteLength} bytes)...`);
	const file = new HVBinaryReader(buffer);
	const magic = file.readString(4);
	if (magic !== "ZQAT") throw new Error(`[HV_GAT] Invalid header: ${magic} (expected ZQAT)`);
	const major = file.readUByte();
	const minor = file.readUByte();
	const width = file.readULong();
	const height = file.readULong();
	const count = width * height;
	console.log(`[HV_GAT] GAT v${major}.${minor}, Dimensions: ${width}x${height} (${count} cells)`);
	if (!count) throw new RangeError("[HV_GAT] The map has no cells.");
	// A record is four heights and a type: as many numbers as the grid keeps, so they are converted where they stand.
	const records = file.readRecords(count, CELL_BYTES);
	const cells = new Float32Array(records);
	const types = new Uint32Array(records);
	for (let at = 0; at < cells.length; at += CELL_NUMBERS) {
		for (let corner = at; corner < at + 4; corner++) cells[corner]! *= FILE_TO_WORLD;
		cells[at + 4] = types[at + 4]!;
	}
	if (logicalMap !== undefined) applyPatch(cells, width, height, logicalMap, patches);
	return new CellGrid(width, height, cells);
}

function applyPatch(cells: Float32Array, width: number, height: number, map: string, table: CollisionPatches): void {
	const patch = entryOf(table.patches, entryOf(table.maps, map) ?? "");
	if (!patch) return;
	if (patch.width !== width || patch.height !== height)
		throw new Error(`Server collision dimensions do not match ${map}`);
	const isValid = ([start, count, type]: readonly number[]): boolean =>
		[start, count, type].every(Number.isInteger) &&
		start! >= 0 &&
		count! >= 1 &&
		start! + count! <= width * height &&
		type! >= 0 &&
		type! <= LAST_TYPE;
	if (!patch.runs.every(isValid)) throw new Error(`Invalid server collision run for ${map}`);
	for (const [start, count, type] of patch.runs)
		for (let cell = start!; cell < start! + count!; cell++) cells[cell * CELL_NUMBERS + 4] = type!;
}
