// Where the workshop's programs put what they make, and how they write it.

import { appendFileSync, mkdirSync, renameSync, writeFileSync } from "node:fs";
import { dirname, join, relative, sep } from "node:path";
import { fileURLToPath } from "node:url";

export const ROOT = fileURLToPath(new URL("..", import.meta.url));
/** What the host serves under "app:///assets/". */
export const ASSETS = join(ROOT, "assets");
/** Locked while anything is being made. */
export const BEING_MADE = join(ASSETS, ".being-made");
/** What the workshop notes down about its own work. */
export const NOTES = join(ASSETS, ".made");
/** Data tables that go into the client's bundle. */
const TABLES = join(ROOT, "src/data/made");

/** The file appears in assets or tables as a whole: somebody may be playing already. */
export function writeWhole(file: string, data: string | Uint8Array): void {
	// In the same folder, for nothing can be moved from one disk to another at once.
	const beside = `${file}.new`;
	mkdirSync(dirname(file), { recursive: true });
	writeFileSync(beside, data);
	renameSync(beside, file);
	// Whoever started this program wants to know what belongs to its work.
	if (process.env.LIST_OF_FILES)
		appendFileSync(process.env.LIST_OF_FILES, `${relative(ROOT, file).replaceAll(sep, "/")}\n`);
}

/** Writes one shipped file; the path is the client's, without "app:///assets/". */
export const writeAsset = (path: string, data: string | Uint8Array): void => writeWhole(join(ASSETS, path), data);

/**
 * Writes a table as src/data/made/NAME.ts, whose default export is the value. It is stored as JSON text, which script
 * engines read several times faster than the same object written as code; the importer gives it its type.
 */
export function writeTable(name: string, value: unknown): void {
	const text = JSON.stringify(JSON.stringify(value)).replace(/[\u007f-\uffff]/g, escaped);
	writeWhole(join(TABLES, `${name}.ts`), `export default JSON.parse(${text});\n`);
}

const escaped = (sign: string): string => `\\u${sign.charCodeAt(0).toString(16).padStart(4, "0")}`;
