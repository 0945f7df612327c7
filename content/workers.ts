// Programs of the workshop share their work out to others. None of those outlives the one that started it.

import type { ChildProcess } from "node:child_process";
import { constants, setPriority } from "node:os";

const workers = new Set<ChildProcess>();

function endWorkersWithMe(): void {
	process.on("exit", () => {
		for (const worker of workers) worker.kill();
	});
	for (const signal of ["SIGINT", "SIGTERM"] as const) process.on(signal, () => process.exit(1));
	// Where the line to whoever started this program breaks, that one is gone. The line itself is nothing to wait for.
	process.on("disconnect", () => process.exit(1));
	process.channel?.unref();
}

/** Dozens work at once: at a higher priority they would together take a third from what the first screen waits for. */
const TURNS = { soon: 15, later: constants.priority.PRIORITY_LOW };
/** What a new player meets on entering the world is made "soon", and "later" what only shows itself further on. */
export type Turn = keyof typeof TURNS;

/** For what isn't needed to open the game: where somebody waits to play, it leaves the processors to the rest. */
export function patient<T extends ChildProcess>(worker: T, turn: Turn): T {
	try {
		if (worker.pid && process.env.SOMEBODY_WAITS) setPriority(worker.pid, TURNS[turn]);
	} catch {
		// It may have ended already.
	}
	return worker;
}

/** Whoever has workers must not be busy for long itself, else it hears too late that it shall end. */
export function tied<T extends ChildProcess>(worker: T): T {
	if (!process.listenerCount("SIGTERM")) endWorkersWithMe();
	workers.add(worker);
	worker.on("exit", () => workers.delete(worker));
	return worker;
}
