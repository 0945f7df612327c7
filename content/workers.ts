// Programs of the workshop share their work out to others. None of those outlives the one that started it, and where
// somebody waits to play, they leave the processors to the game.

import { type ChildProcess, fork } from "node:child_process";
import { once } from "node:events";
import { constants, setPriority } from "node:os";
import { join } from "node:path";
import { isReadyProgram, readyProgram } from "../commands/programs.mjs";
import { ROOT } from "./output";

/** Dozens work at once: at a higher priority they would together take a third from what the first screen waits for. */
const TURNS = { soon: 10, later: constants.priority.PRIORITY_LOW };
/** What a new player meets on entering the world is made "soon", and "later" what only shows itself further on. */
export type Turn = keyof typeof TURNS;

function takeTurn(program: number, turn: Turn): void {
	try {
		if (process.env.SOMEBODY_WAITS) setPriority(program, TURNS[turn]);
	} catch {
		// It may have ended already.
	}
}

/**
 * Says that the game can be started as far as this program goes: its tables are written, and the host waits for pictures
 * and sounds on their way. The program goes on when that is true of all others as well, and then no longer in a hurry, nor
 * are the workers that it starts from there on.
 */
export async function canBePlayed(): Promise<void> {
	if (!process.send) return;
	const told = once(process, "message");
	process.channel!.ref();
	process.send("playable");
	await told;
	process.channel!.unref();
	takeTurn(process.pid, "soon");
}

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

/** Whoever has workers must not be busy for long itself, else it hears too late that it shall end. */
export function tied<T extends ChildProcess>(worker: T): T {
	if (!process.listenerCount("SIGTERM")) endWorkersWithMe();
	workers.add(worker);
	worker.on("exit", () => workers.delete(worker));
	return worker;
}

export interface Worker {
	/** Sends it words, and hears its own. */
	program: ChildProcess;
	/** Fails where the program does. */
	ended: Promise<void>;
	takeTurn(turn: Turn): void;
}

/**
 * Runs another program of the workshop, or this one with other words; it is named as it is in content/, without its ending.
 * Whoever runs from its source, as composers do, has its workers run from theirs.
 */
export function startWorker(name: string, words: readonly string[], env: Record<string, string> = {}): Worker {
	const source = `content/${name}.ts`;
	const file = isReadyProgram(process.argv[1] ?? "") ? readyProgram(source) : join(ROOT, source);
	const program = tied(fork(file, words, { env: { ...process.env, ...env } }));
	const ended = new Promise<void>((done, failed) => {
		program.on("exit", (code) => (code === 0 ? done() : failed(new Error(`${name} ${words.join(" ")} failed.`))));
	});
	return { program, ended, takeTurn: (turn) => program.pid && takeTurn(program.pid, turn) };
}
