// Programs of the workshop share their work out to others. None of those outlives the one that started it.

import type { ChildProcess } from "node:child_process";

const workers = new Set<ChildProcess>();

export function tied<T extends ChildProcess>(worker: T): T {
	workers.add(worker);
	worker.on("exit", () => workers.delete(worker));
	return worker;
}

process.on("exit", () => {
	for (const worker of workers) worker.kill();
});
for (const signal of ["SIGINT", "SIGTERM"] as const) process.on(signal, () => process.exit(1));
