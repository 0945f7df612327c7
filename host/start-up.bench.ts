// How soon a player sees something, and how much the phone has to read for it.

import { mkdtempSync, rmSync, statSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium } from "playwright";
import type { Figure } from "../commands/figure";
import { buildClient, DIST } from "./build";
import { startHost } from "./server";

const GOAL_MS = 1000;
const GOAL_MB = 2.5;
const OPENINGS = 5;

export default async (): Promise<Figure[]> => {
	// A fresh folder for each run, so that nothing kept by an earlier one changes the times.
	const kept = mkdtempSync(join(tmpdir(), "duskmere-bench-"));
	await buildClient();
	// Port 0 lets the system pick a free port, so only host.address tells where the page is.
	const host = await startHost({ port: 0, gateway: { name: "localhost" }, kept });
	const browser = await chromium.launch({
		executablePath: process.env.CHROMIUM,
		args: ["--use-angle=swiftshader", "--enable-unsafe-swiftshader", "--ignore-gpu-blocklist"],
	});
	try {
		const page = await browser.newPage({ viewport: { width: 1280, height: 720 } });
		const times: number[] = [];
		for (let opening = 0; opening < OPENINGS; opening++) {
			await page.goto(host.address, { waitUntil: "commit" });
			// Until hvScene exists, undefined > 0 is false and the wait goes on. performance.now()
			// counts from the start of this navigation, so each opening has its own zero.
			const drawn = await page.waitForFunction(() => globalThis.hvScene?.getRenderId() > 0 && performance.now());
			times.push(Number(await drawn.jsonValue()));
		}
		// The first opening also reads the files from disk.
		const warm = times.slice(1).sort((a, b) => a - b);
		// Five openings leave four warm times, and 4 >> 1 = 2 takes the third fastest, the upper
		// of the two in the middle.
		return [
			{
				name: "Opening the page to the first drawn frame",
				value: warm[warm.length >> 1]!,
				unit: "ms",
				reference: GOAL_MS,
			},
			{
				name: "The client's bundle",
				value: statSync(join(DIST, "duskmere.js")).size / 1e6,
				unit: "MB",
				reference: GOAL_MB,
			},
		];
	} finally {
		await browser.close();
		await host.close();
		rmSync(kept, { recursive: true, force: true });
	}
};
