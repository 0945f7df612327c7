// Draws every picture of the interface. Each sheet of work is a process of its own, because each keeps a processor busy
// for several seconds.

import { fork } from "node:child_process";
import { fileURLToPath } from "node:url";
import { canBePlayed } from "../output";
import { patient, tied } from "../workers";
import { drawEmotes, drawItems, drawQuestMarkers, drawSigns } from "./icons";
import { paintLoading, paintPortraits, paintSpellLights, paintTitle, paintWorldMap } from "./paintings";

type Work = Record<string, () => Promise<void>>;

/** The first screen, and whatever writes a table. */
const FIRST: Work = { paintTitle, paintPortraits, drawItems, drawSigns, drawEmotes, drawQuestMarkers };
/** Nobody sees these before entering the world. */
const LATER: Work = { paintLoading, paintWorldMap, paintSpellLights };

const inOwnProcess = (name: string): Promise<void> =>
	new Promise((done, failed) => {
		const worker = tied(fork(fileURLToPath(import.meta.url), [name]));
		if (name in LATER) patient(worker);
		worker.on("exit", (code) => (code === 0 ? done() : failed(new Error(`${name} failed.`))));
	});

const name = process.argv[2];
if (name) await { ...FIRST, ...LATER }[name]!();
else {
	const later = Promise.all(Object.keys(LATER).map(inOwnProcess));
	await Promise.all(Object.keys(FIRST).map(inOwnProcess));
	canBePlayed();
	await later;
}
