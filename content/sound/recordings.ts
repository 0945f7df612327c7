// Sends pieces to be recorded, as many at once as there are processors.
import { fork } from "node:child_process";
import { availableParallelism } from "node:os";
import { join } from "node:path";
import type { Measures } from "./record";
import { arrange } from "./score/arrange";
import { checkScore } from "./score/check";
import type { Piece } from "./score/piece";

export interface Recording {
	piece: Piece;
	file: string;
}

/** Refuses a piece with a fault in harmony, range or phrasing; the message names scene and bar. */
export function checkPieces(pieces: Piece[]): void {
	const faults = pieces.flatMap((piece) => checkScore(piece, arrange(piece)).map((fault) => `${piece.name}: ${fault}`));
	if (faults.length) throw new Error(faults.join("\n"));
}

function recordPiece({ piece, file }: Recording): Promise<Measures> {
	return new Promise((resolve, reject) => {
		const child = fork(join(import.meta.dirname, "record.ts"), [piece.name, file]);
		let measures: Measures | undefined;
		child.on("message", (message) => {
			measures = message as Measures;
		});
		child.on("exit", () => (measures ? resolve(measures) : reject(new Error(`${piece.name} could not be recorded.`))));
	});
}

export async function recordAll(
	recordings: Recording[],
	heard: (recording: Recording, measures: Measures) => void = () => {},
): Promise<void> {
	const waiting = [...recordings];
	const desk = async () => {
		for (let next = waiting.shift(); next; next = waiting.shift()) heard(next, await recordPiece(next));
	};
	await Promise.all(Array.from({ length: availableParallelism() }, desk));
}
