// Sends pieces to be recorded, as many at once as there are processors.
import { fork } from "node:child_process";
import { availableParallelism } from "node:os";
import { join } from "node:path";
import { patient, type Turn, tied } from "../workers";
import type { Measures } from "./record";
import { arrange } from "./score/arrange";
import { checkScore } from "./score/check";
import type { Piece } from "./score/piece";

export interface Recording {
	piece: Piece;
	file: string;
	/** Left out, it is needed at once. */
	turn?: Turn;
}

/** Refuses a piece with a fault in harmony, range or phrasing; the message names scene and bar. */
export function checkPieces(pieces: Piece[]): void {
	const faults = pieces.flatMap((piece) => checkScore(piece, arrange(piece)).map((fault) => `${piece.name}: ${fault}`));
	if (faults.length) throw new Error(faults.join("\n"));
}

function recordPiece({ piece, file, turn }: Recording, heard?: (measures: Measures) => void): Promise<void> {
	return new Promise((resolve, reject) => {
		const child = tied(fork(join(import.meta.dirname, "record.ts"), [piece.name, file, ...(heard ? ["listen"] : [])]));
		if (turn) patient(child, turn);
		child.on("message", (measures) => heard?.(measures as Measures));
		child.on("exit", (code) => (code === 0 ? resolve() : reject(new Error(`${piece.name} could not be recorded.`))));
	});
}

export async function recordAll(
	recordings: Recording[],
	heard?: (recording: Recording, measures: Measures) => void,
): Promise<void> {
	const waiting = [...recordings];
	const desk = async () => {
		for (let next = waiting.shift(); next; next = waiting.shift())
			await recordPiece(next, heard && ((measures) => heard(next, measures)));
	};
	await Promise.all(Array.from({ length: availableParallelism() }, desk));
}
