// Where the workshop's programs put what they make, and how they write it.

import { mkdirSync, renameSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";

export const ROOT = fileURLToPath(new URL("..", import.meta.url));
/** What the host serves under "app:///assets/". */
export const ASSETS = join(ROOT, "assets");
/** Locked while anything is being made. */
export const BEING_MADE = join(ASSETS, ".being-made");
/** Data tables that go into the client's bundle. */
export const TABLES = join(ROOT, "src/data/made");

/**
 * Writes one shipped file; the path is the client's, without "app:///assets/". The file appears as a whole: somebody may
 * be playing already.
 */
export function writeAsset(path: string, data: string | Uint8Array): void {
	const file = join(ASSETS, path);
	const beside = join(ASSETS, `.new-${process.pid}`);
	mkdirSync(dirname(file), { recursive: true });
	writeFileSync(beside, data);
	renameSync(beside, file);
}

/** Says that the game can be started: every table is written, and of the pictures and sounds those of the first screens. */
export const canBePlayed = (): unknown => process.send?.("playable");

/**
 * Writes a table as src/data/made/NAME.ts, whose default export is the value. It is stored as JSON text, which script
 * engines read several times faster than the same object written as code; the importer gives it its type.
 */
export function writeTable(name: string, value: unknown): void {
	const text = JSON.stringify(JSON.stringify(value)).replace(/[\u007f-\uffff]/g, escaped);
	mkdirSync(TABLES, { recursive: true });
	writeFileSync(join(TABLES, `${name}.ts`), `export default JSON.parse(${text});\n`);
}

const escaped = (sign: string): string => `\\u${sign.charCodeAt(0).toString(16).padStart(4, "0")}`;
