// Draws every picture of the interface. Each sheet of work is a process of its own, because each keeps a processor busy
// for several seconds.

import { canBePlayed, startWorker } from "../workers";
import { drawEmotes, drawItems, drawQuestMarkers, drawSigns, writeItems, writeSignTables } from "./icons";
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

/** The first screen. */
const NOW: Work = { paintWordMark, paintTitle };
const SOON: Work = { paintLoading, drawSigns, drawQuestMarkers };
const LATER: Work = { drawEmotes, paintPortraits, paintWorldMap, paintSpellLights };
const WORK = { ...NOW, ...SOON, ...LATER };

function inOwnProcess(name: string): Promise<void> {
	const worker = startWorker("pictures/make", [name]);
	if (name in LATER) worker.takeTurn("later");
	return worker.ended;
}

const name = process.argv[2];
if (name) await WORK[name]!();
else {
	const [wordMark, title] = Object.keys(NOW).map(inOwnProcess);
	writeSignTables();
	writePortraitTable();
	const items = await drawItems();
	await wordMark;
	await canBePlayed();
	await Promise.all([title, ...Object.keys({ ...SOON, ...LATER }).map(inOwnProcess), writeItems(items)]);
}
