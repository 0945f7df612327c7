// Hands pieces out to be recorded, as many at once as there are processors.
import { fork } from "node:child_process";
import { availableParallelism } from "node:os";
import { join } from "node:path";
import { patient, type Turn, tied } from "../workers";
import type { Measures, Order } from "./record";
import { arrange } from "./score/arrange";
import { checkScore } from "./score/check";
import type { Piece } from "./score/piece";

/** Recording takes much memory, and where Linux hands it out in large pages, a tenth of the time is saved. */
const env = { ...process.env, GLIBC_TUNABLES: "glibc.malloc.hugetlb=1" };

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
	const desk = (): Promise<void> =>
		new Promise((done, failed) => {
			const child = tied(fork(join(import.meta.dirname, "record.ts"), { env }));
			let current: Recording | undefined;
			const give = (): void => {
				current = waiting.shift();
				if (!current) child.disconnect();
				else {
					const { piece, file, turn } = current;
					if (turn) patient(child, turn);
					child.send({ name: piece.name, file, listen: !!heard } satisfies Order);
				}
			};
			child.on("message", ({ measures }: { measures?: Measures }) => {
				if (measures) heard?.(current!, measures);
				give();
			});
			child.on("exit", (code) =>
				code === 0 ? done() : failed(new Error(`${current?.piece.name} could not be recorded.`)),
			);
			give();
		});
	await Promise.all(Array.from({ length: Math.min(availableParallelism(), recordings.length) }, desk));
}
