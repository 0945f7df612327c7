// Draws every person, creature and weapon, and writes their sprite, action and palette files with the tables that
// name them. The drawing is shared out over all processors.

import { readdirSync, rmSync } from "node:fs";
import { availableParallelism } from "node:os";
import { join } from "node:path";
import { ASSETS, writeAsset } from "../output";
import { canBePlayed, startWorker } from "../workers";
import { catalogue } from "./files/catalogue";

/** Folders that nobody else writes to. */
const FOLDERS = [
	"hv/raw",
	"hv/raw/monsters",
	"hv/raw/actors",
	"hv/equipment",
	"hv/walk",
	"hv/companions",
	"audio/monsters",
];

const PAINTER = "painter";
const entries = catalogue();

async function paint(number: number): Promise<string[]> {
	const files = await entries[number].files();
	for (const [name, data] of files) writeAsset(name, data);
	return files.map(([name]) => name);
}

/** What is met soon begins with what is soon done. The rest begins with the big ones: none shall be left for the end. */
const urgency = ({ met, pictures }: (typeof entries)[number]): number =>
	met === "first" ? 2e6 : met ? 1e6 - pictures : pictures;
const order = entries.map((_, i) => i).sort((a, b) => urgency(entries[b]) - urgency(entries[a]));

/** Gives back the names of all files written. */
async function shareOut(): Promise<string[]> {
	let next = 0;
	const written: string[] = [];
	const painter = (): Promise<void> => {
		const { program, ended } = startWorker("figures/make", [PAINTER]);
		const give = (): void => {
			if (next < order.length) program.send(order[next++]);
			else program.disconnect();
		};
		program.on("message", (names: string[]) => {
			written.push(...names);
			give();
		});
		give();
		return ended;
	};
	await Promise.all(Array.from({ length: Math.min(availableParallelism(), entries.length) }, painter));
	return written;
}

/** Files of figures that are no longer drawn would otherwise stay for ever. */
function sweep(written: readonly string[]): void {
	const fresh = new Set(written);
	for (const folder of FOLDERS)
		for (const name of readdirSync(join(ASSETS, folder)))
			if (name.includes(".") && !fresh.has(`${folder}/${name}`)) rmSync(join(ASSETS, folder, name));
}

if (process.argv[2] === PAINTER) {
	process.on("message", async (number: number) => process.send?.(await paint(number)));
} else {
	// Painters do without what only tables are made of.
	const { writeTables } = await import("./tables/write");
	const tables = writeTables();
	await canBePlayed();
	sweep([...tables, ...(await shareOut())]);
}
