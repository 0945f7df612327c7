// Draws every picture of the interface. Each sheet of work is a process of its own, because each keeps a processor busy
// for several seconds.

import { fork } from "node:child_process";
import { fileURLToPath } from "node:url";
import { canBePlayed } from "../output";
import { patient, tied } from "../workers";
import { drawEmotes, drawItems, drawQuestMarkers, drawSigns, writeSignTables } from "./icons";
import {
	paintLoading,
	paintPortraits,
	paintSpellLights,
	paintTitle,
	paintWordMark,
	paintWorldMap,
	writePortraitTable,
} from "./paintings";

type Work = Record<string, () => Promise<void>>;

/**
 * The first screen; and the items, because pictures that come out the same share a file, which their table names.
 */
const NOW: Work = { paintWordMark, drawItems };
const SOON: Work = { paintTitle, paintLoading, drawSigns, drawQuestMarkers };
const LATER: Work = { drawEmotes, paintPortraits, paintWorldMap, paintSpellLights };
const WORK = { ...NOW, ...SOON, ...LATER };

const inOwnProcess = (name: string): Promise<void> =>
	new Promise((done, failed) => {
		const worker = tied(fork(fileURLToPath(import.meta.url), [name]));
		if (!(name in NOW)) patient(worker, name in SOON ? "soon" : "later");
		worker.on("exit", (code) => (code === 0 ? done() : failed(new Error(`${name} failed.`))));
	});

const name = process.argv[2];
if (name) await WORK[name]!();
else {
	const work = new Map(Object.keys(WORK).map((one) => [one, inOwnProcess(one)]));
	writeSignTables();
	writePortraitTable();
	await work.get(drawItems.name);
	canBePlayed();
	await Promise.all(work.values());
}
