// Sends pieces to be recorded, as many at once as there are processors.
import { availableParallelism } from "node:os";
import { startWorker, type Turn } from "../workers";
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
	const worker = startWorker("sound/record", [piece.name, file, ...(heard ? ["listen"] : [])]);
	if (turn) worker.takeTurn(turn);
	worker.program.on("message", (measures) => heard?.(measures as Measures));
	return worker.ended;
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
