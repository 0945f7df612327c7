// Draws every picture of the interface. Several programs share the work, because each picture keeps a processor busy.

import { canBePlayed, startWorker, type Worker } from "../workers";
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

/** What each program does, one after the other. More of them take longer altogether: each has to warm up. */
const PROGRAMS = {
	screens: [paintTitle, paintLoading],
	signs: [paintWordMark, drawSigns, drawQuestMarkers, drawEmotes, paintSpellLights],
	albums: [paintPortraits, paintWorldMap],
};
const WORK = new Map(Object.values(PROGRAMS).flatMap((work) => work.map((one) => [one.name, one] as const)));

const begin = (program: keyof typeof PROGRAMS): Worker =>
	startWorker(
		"pictures/make",
		PROGRAMS[program].map((work) => work.name),
	);

const asked = process.argv.slice(2);
for (const name of asked) await WORK.get(name)!();
if (!asked.length) {
	// The player looks at the first screen as soon as the game opens.
	const screens = begin("screens");
	writeSignTables();
	writePortraitTable();
	const items = await drawItems();
	await canBePlayed();
	const signs = begin("signs");
	const albums = begin("albums");
	albums.takeTurn("later");
	await Promise.all([screens.ended, signs.ended, albums.ended, writeItems(items)]);
}
