// Draws every person, creature and weapon, and writes their sprite, action and palette files with the tables that
// name them. The drawing is shared out over all processors; child processes, not threads, because those inherit the
// TypeScript loader.

import { fork } from "node:child_process";
import { availableParallelism } from "node:os";
import { fileURLToPath } from "node:url";
import { writeAsset } from "../output";
import { catalogue } from "./files/catalogue";
import { writeTables } from "./tables/write";

const PAINTER = "painter";
const entries = catalogue();

function paint(number: number): void {
	for (const [name, data] of entries[number].files()) writeAsset(`hv/${name}`, data);
}

/** Big sprites first, so that no painter is left alone with one at the end. */
const order = entries.map((_, i) => i).sort((a, b) => entries[b].pictures - entries[a].pictures);

async function shareOut(): Promise<void> {
	let next = 0;
	const painter = (): Promise<void> =>
		new Promise((done, failed) => {
			const child = fork(fileURLToPath(import.meta.url), [PAINTER]);
			const give = (): void => {
				if (next < order.length) child.send(order[next++]);
				else child.disconnect();
			};
			child.on("message", give);
			child.on("exit", (code) => (code ? failed(new Error(`A painter ended with code ${code}`)) : done()));
			give();
		});
	await Promise.all(Array.from({ length: Math.min(availableParallelism(), entries.length) }, painter));
}

if (process.argv[2] === PAINTER) {
	process.on("message", (number: number) => {
		paint(number);
		process.send?.(true);
	});
} else {
	writeTables();
	await shareOut();
}
