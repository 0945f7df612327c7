// Draws every picture of the interface. Each sheet of work is a process of its own, because each keeps a processor busy
// for several seconds.

import { fork } from "node:child_process";
import { fileURLToPath } from "node:url";
import { tied } from "../workers";
import { drawEmotes, drawItems, drawQuestMarkers, drawSigns } from "./icons";
import { paintLoading, paintPortraits, paintSpellLights, paintTitle, paintWorldMap } from "./paintings";

const WORK: Record<string, () => Promise<void>> = {
	paintTitle,
	paintLoading,
	paintWorldMap,
	paintSpellLights,
	paintPortraits,
	drawItems,
	drawSigns,
	drawEmotes,
	drawQuestMarkers,
};

const inOwnProcess = (name: string): Promise<void> =>
	new Promise((done, failed) => {
		tied(fork(fileURLToPath(import.meta.url), [name])).on("exit", (code) =>
			code === 0 ? done() : failed(new Error(`${name} failed.`)),
		);
	});

const name = process.argv[2];
if (name) await WORK[name]();
else await Promise.all(Object.keys(WORK).map(inOwnProcess));
