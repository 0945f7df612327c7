// Hands pieces out to be recorded, as many at once as there are processors.
import { availableParallelism } from "node:os";
import { startWorker, type Turn } from "../workers";
import type { Measures, Order } from "./record";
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

/** Begins them in the given order. The urgent ones come first: a recorder that was made patient can't be hurried again. */
export async function recordAll(
	recordings: Recording[],
	heard?: (recording: Recording, measures: Measures) => void,
): Promise<void> {
	const waiting = [...recordings];
	const desk = (): Promise<void> => {
		const recorder = startWorker("sound/record", []);
		let current: Recording | undefined;
		const give = (): void => {
			current = waiting.shift();
			if (!current) return void recorder.program.disconnect();
			const { piece, file, turn } = current;
			if (turn) recorder.takeTurn(turn);
			recorder.program.send({ name: piece.name, file, listen: !!heard } satisfies Order);
		};
		recorder.program.on("message", ({ measures }: { measures?: Measures }) => {
			if (measures) heard?.(current!, measures);
			give();
		});
		give();
		return recorder.ended;
	};
	await Promise.all(Array.from({ length: Math.min(availableParallelism(), recordings.length) }, desk));
}
