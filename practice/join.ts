// One practice server plays for everyone on this machine: whoever starts the game second joins the first one's world,
// so that nobody's characters are overwritten.

import { rmSync } from "node:fs";
import { readKept, writeKept } from "../host/kept-file";
import { startPractice } from "./start";

export interface PracticeServer {
	gatewayPort: number;
	mapPort: number;
	close(): Promise<void>;
}

type Ports = Omit<PracticeServer, "close">;

async function answers({ gatewayPort }: Ports): Promise<boolean> {
	try {
		const reply = await fetch(`http://127.0.0.1:${gatewayPort}/api/check_reg`, { signal: AbortSignal.timeout(1000) });
		return "available" in (await reply.json());
	} catch {
		return false;
	}
}

export async function joinPractice(file: string): Promise<PracticeServer> {
	const sign = `${file}.running`;
	const running = readKept<Ports>(sign);
	if (running && (await answers(running))) return { ...running, close: async () => {} };
	const practice = await startPractice(file);
	const { gatewayPort, mapPort } = practice;
	writeKept(sign, { gatewayPort, mapPort });
	return {
		gatewayPort,
		mapPort,
		async close() {
			rmSync(sign, { force: true });
			await practice.close();
		},
	};
}
