// Writes a piece out to read: for every scene the chords, the melody and whatever sings beside it.
import type { PlayedNote, PlayedScene } from "./arrange";
import { pitchName, readMetre } from "./notation";
import type { Piece } from "./piece";

/**
 * Counts bars, so a scene of ten is printed in blocks of four, four and two.
 */
const barsInLine = 4;
const values = new Map([
	[4, "w"],
	[3, "h."],
	[2, "h"],
	[1.5, "q."],
	[1, "q"],
	[0.75, "e."],
	[0.5, "e"],
	[0.25, "s"],
]);

/**
 * Prints the notes that begin between from and to. One that sounds on into the next bar appears
 * just where it starts, and an empty bar gives "-", so its cell is never blank.
 */
function barOfNotes(notes: PlayedNote[], key: string, from: number, to: number): string {
	// The small margin moves both borders alike: a start of 3.9999999 belongs to the bar that
	// begins at 4, not to the one before.
	const tokens = notes
		.filter((note) => note.start >= from - 1e-6 && note.start < to - 1e-6)
		.map((note) => `${pitchName(note.pitch, key)}${values.get(note.length) ?? `*${note.length}`}`);
	return tokens.join(" ") || "-";
}

/**
 * Builds one column for a bar, with the chords in cell 0 and then a cell for each singing name;
 * printing turns these columns into rows.
 */
function printScene(scene: PlayedScene, key: string, bar: number): string[] {
	const singing = [...scene.leads, ...scene.seconds];
	const others = [...scene.notes.keys()].filter((name) => !singing.includes(name));
	const bars = Math.round(scene.length / bar);
	const columns = Array.from({ length: bars }, (_, index) => {
		const chords = scene.chords
			.filter((chord) => Math.floor(chord.start / bar + 1e-6) === index)
			.map((chord) => chord.name);
		// Notes are compared with times counted from the start of the piece, while chords above
		// are placed from the start of their scene.
		const from = scene.start + index * bar;
		return [chords.join(" "), ...singing.map((name) => barOfNotes(scene.notes.get(name) ?? [], key, from, from + bar))];
	});
	const lines = [
		`${scene.name} (${scene.loud[0] === scene.loud[1] ? scene.loud[0] : scene.loud.join(" to ")}), with ${others.join(", ")}`,
	];
	for (let from = 0; from < bars; from += barsInLine) {
		const line = columns.slice(from, from + barsInLine);
		// Chords and voices of a bar share its widest cell, which keeps them under one another.
		const widths = line.map((column) => Math.max(...column.map((cell) => cell.length)));
		for (const [row, label] of ["", ...singing].entries()) {
			lines.push(
				`  ${label.padEnd(10)}| ${line.map((column, index) => (column[row] ?? "").padEnd(widths[index] ?? 0)).join(" | ")} |`,
			);
		}
	}
	return lines;
}

export function printScore(piece: Piece, scenes: PlayedScene[]): string {
	const { bar } = readMetre(piece.metre);
	const quarters = scenes.reduce((sum, scene) => sum + scene.length, 0);
	const seconds = Math.round((quarters * 60) / piece.tempo);
	return [
		`${piece.title} (${piece.name}): ${piece.key}, ${piece.metre}, ${piece.tempo} quarters a minute, ${seconds} s`,
		...scenes.flatMap((scene) => ["", ...printScene(scene, piece.key, bar)]),
	].join("\n");
}
