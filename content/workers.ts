// Programs of the workshop share their work out to others. None of those outlives the one that started it.

import type { ChildProcess } from "node:child_process";

const workers = new Set<ChildProcess>();

function endWorkersWithMe(): void {
	process.on("exit", () => {
		for (const worker of workers) worker.kill();
	});
	for (const signal of ["SIGINT", "SIGTERM"] as const) process.on(signal, () => process.exit(1));
}

/** Whoever has workers must not be busy for long itself, else it hears too late that it shall end. */
export function tied<T extends ChildProcess>(worker: T): T {
	if (!process.listenerCount("SIGTERM")) endWorkersWithMe();
	workers.add(worker);
	worker.on("exit", () => workers.delete(worker));
	return worker;
}
