// One practice server plays for everyone on this machine: whoever starts the game second joins the first one's world,
// so that nobody's characters are overwritten. When the program that runs it ends, one of the others takes the world
// over, at the same address, and the others find it there.

import { readKept, writeKept } from "../host/kept-file";
import { lockedAsync } from "../host/lock.mjs";
import { moveIn } from "./neighbours/household";
import { type Practice, startPractice } from "./start";
import type { Setting } from "./world/living-world";

export interface PracticeServer {
	/** Where the servers are now; whoever connects reads it anew. */
	readonly gateway: { name: string; port: number };
	readonly maps: { host: string; port: number };
	close(): Promise<void>;
}

interface Ports {
	gatewayPort: number;
	mapPort: number;
}

/** Milliseconds between two looks at whether the world still runs, and for how long it may be too busy to say so. */
const LOOK = 500;
const PATIENCE = 10_000;

/** Whether somebody runs the world. A program that is there and says nothing still has everyone's characters. */
async function runs({ gatewayPort }: Ports): Promise<boolean> {
	try {
		const signal = AbortSignal.timeout(PATIENCE);
		const reply = await fetch(`http://127.0.0.1:${gatewayPort}/api/check_reg`, { signal });
		return "available" in (await reply.json());
	} catch (error) {
		if ((error as Error).name !== "TimeoutError") return false;
		throw new Error("The program that runs the practice world doesn't answer. End it and start again.");
	}
}

/** Tests bring a world of their own, in which the neighbours have no home. */
export async function joinPractice(file: string, setting: Partial<Setting> = {}): Promise<PracticeServer> {
	const sign = `${file}.running`;
	const gateway = { name: "localhost", port: 0 };
	const maps = { host: "127.0.0.1", port: 0 };
	let own: Practice | undefined;
	let look: NodeJS.Timeout | undefined;
	let closed = false;

	/** Two that start, or miss the world, at the same moment ask one after the other. */
	const join = (): Promise<void> =>
		lockedAsync(sign, async () => {
			const last = readKept<Ports>(sign);
			if (!(last && (await runs(last))) && !closed) {
				own = await startPractice(file, setting, last);
				if (!setting.maps) moveIn(own.world);
				writeKept(sign, { gatewayPort: own.gatewayPort, mapPort: own.mapPort });
			}
			const { gatewayPort, mapPort } = own ?? last!;
			gateway.port = gatewayPort;
			maps.port = mapPort;
		});

	async function watch(): Promise<void> {
		try {
			if (!(await runs({ gatewayPort: gateway.port, mapPort: maps.port })) && !closed) await join();
		} catch (error) {
			console.error((error as Error).message);
		}
		if (!own && !closed) look = setTimeout(watch, LOOK);
	}

	await join();
	if (!own) look = setTimeout(watch, LOOK);
	return {
		gateway,
		maps,
		async close() {
			closed = true;
			clearTimeout(look);
			await own?.close();
		},
	};
}
