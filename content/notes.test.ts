/*
 * Tries Notes on real files in a temporary folder that is new for each test. `make` plays a part
 * that runs to its end: begin, write, finish. Calling begin and `write` without finish plays one
 * that was killed halfway.
 */
import { appendFileSync, mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test } from "vitest";
import { Notes } from "./notes";

let root: string;
let notes: Notes;
beforeEach(() => {
	root = mkdtempSync(join(tmpdir(), "notes-"));
	mkdirSync(join(root, "made"));
	notes = new Notes(join(root, "notes"), root);
});
afterEach(() => rmSync(root, { recursive: true }));

/**
 * Must follow begin, which deletes the list, and precede finish, which reads it. The part's name
 * is the content, so "sound" makes files of 5 bytes.
 */
const write = (part: string, ...files: string[]): void => {
	for (const file of files) {
		writeFileSync(join(root, "made", file), part);
		appendFileSync(notes.listOf(part), `made/${file}\n`);
	}
};
const make = (part: string, ...files: string[]): void => {
	notes.begin(part, "sources");
	write(part, ...files);
	notes.finish(part, "sources");
};

test("a part is done while its sources and all of its files are as they were", () => {
	make("sound", "song", "bell");
	expect([notes.isDone("sound", "sources"), notes.isDone("sound", "others")]).toEqual([true, false]);
	// The note says "5 made/bell"; emptied, the file measures 0, so the line no longer matches.
	writeFileSync(join(root, "made/bell"), "");
	expect(notes.isDone("sound", "sources")).toBe(false);
});

test("what no part writes any more is cleared away, also after a run that was killed, and nothing else", () => {
	writeFileSync(join(root, "made/from a player"), "");
	make("sound", "song", "bell", "drum");
	make("maps", "meadow");
	make("given up", "old");
	notes.rememberFiles();
	notes.begin("sound", "sources");
	write("sound", "horn");
	// begin has overwritten the note that named song, bell and drum, so only the earlier memory
	// still knows them. The second call must carry them over and add horn from the unfinished
	// list.
	notes.rememberFiles();
	make("sound", "song");
	// drum now belongs to another part and must stay, though sound no longer writes it.
	make("maps", "meadow", "drum");
	notes.clearAway(["sound", "maps"]);
	expect(readdirSync(join(root, "made")).sort()).toEqual(["drum", "from a player", "meadow", "song"]);
	expect(readdirSync(join(root, "notes")).sort()).toEqual(["maps", "sound"]);
});
