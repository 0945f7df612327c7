// Writes the game's music and sounds under the names the client asks for.

import { mkdirSync } from "node:fs";
import { join } from "node:path";
import { setImmediate } from "node:timers/promises";
import { ASSETS, writeTable } from "../output";
import { canBePlayed, type Turn } from "../workers";
import { effects } from "./effects/all";
import { makeEffect } from "./effects/effect";
import { writeSound } from "./files/write";
import { pieces } from "./pieces/all";
import { checkPieces, type Recording, recordAll } from "./recordings";
import { SOUND_FILES, TITLE_FILE, TRACKS } from "./shipped";

const named = <T extends { name: string }>(all: T[], name: string): T => {
	const found = all.find((one) => one.name === name);
	if (!found) throw new Error(`Nothing in the workshop is called "${name}".`);
	return found;
};

const tracks = Object.values(TRACKS);
const recording = (piece: string, file: string, turn?: Turn): Recording => ({
	piece: named(pieces, piece),
	file: join(ASSETS, "audio", file),
	turn,
});
const numbered = tracks.filter((track) => !("file" in track)).map(({ track }) => track);
writeTable("packaged-music", numbered.sort());
await canBePlayed();

mkdirSync(join(ASSETS, "audio"), { recursive: true });
checkPieces(pieces);
const music = recordAll([
	recording("title", TITLE_FILE),
	// The tracks with a name of their own are those of the first maps, and stand before the others.
	...tracks.map((track) =>
		"file" in track ? recording(track.piece, track.file, "soon") : recording(track.piece, track.track, "later"),
	),
]);

const made = new Map<string, ReturnType<typeof makeEffect>>();
for (const [file, name] of Object.entries(SOUND_FILES)) {
	const sound = made.get(name) ?? makeEffect(named(effects, name));
	made.set(name, sound);
	// Between two sounds, whoever has recorded a piece is given the next.
	await setImmediate();
	await writeSound(`audio/${file}`, await sound);
}
await music;
