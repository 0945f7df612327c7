// Draws every picture of the interface. Several programs share the work, because each picture keeps a processor busy.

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

/** What each program does, one after the other. More of them take longer altogether: each has to warm up. */
const PROGRAMS = {
	/** Pictures that come out the same share a file, so the game can't start before their table is complete. */
	items: { turn: "now", work: [drawItems] },
	screens: { turn: "now", work: [paintTitle, paintLoading] },
	/** The first screen waits for its word mark, which is done long before its picture. */
	signs: { turn: "soon", work: [paintWordMark, drawSigns, drawQuestMarkers, drawEmotes, paintSpellLights] },
	albums: { turn: "later", work: [paintPortraits, paintWorldMap] },
} as const;

const workNamed = new Map(Object.values(PROGRAMS).flatMap(({ work }) => work.map((one) => [one.name, one] as const)));

const inOwnProgram = ({ turn, work }: (typeof PROGRAMS)[keyof typeof PROGRAMS]): Promise<void> =>
	new Promise((done, failed) => {
		const names = work.map((one) => one.name);
		const worker = tied(fork(fileURLToPath(import.meta.url), names));
		if (turn !== "now") patient(worker, turn);
		worker.on("exit", (code) => (code === 0 ? done() : failed(new Error(`${names} failed.`))));
	});

const asked = process.argv.slice(2);
for (const name of asked) await workNamed.get(name)!();
if (!asked.length) {
	const { items, ...others } = PROGRAMS;
	const rest = Object.values(others).map(inOwnProgram);
	const drawn = inOwnProgram(items);
	writeSignTables();
	writePortraitTable();
	await drawn;
	canBePlayed();
	await Promise.all(rest);
}
