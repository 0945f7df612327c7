// The game itself, without a server, as a stage for effects.

import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { build } from "esbuild";
import { chromium, type Page } from "playwright";
import { BROWSER } from "../../../commands/browser";
import { readyBrowser } from "../../../commands/ready.mjs";
import { buildClient } from "../../../host/build";
import { startHost } from "../../../host/server";

export const PLACES = {
	meadow: { map: "prt_fild08", x: 166, y: 352 },
	town: { map: "dovezave", x: 157, y: 188 },
};

/** What to film, and which part of the screen. */
export interface Shot {
	/** The name of an animation, the id of an effect, or a skill whose phases are all played. */
	name: string;
	kind: "animation" | "effect" | "skill";
	on: "caster" | "target" | "both";
	/** In milliseconds since its start. */
	moments: number[];
	loop: boolean;
	/** How many hits a skill deals. */
	hits: number;
	wide: number;
	high: number;
	/** 1 shows it as large as on the screen. */
	zoom: number;
}

declare global {
	var film: (shot: Shot) => Promise<{ picture: string; planes: number }>;
}

export async function withStage(place: keyof typeof PLACES, act: (page: Page) => Promise<void>): Promise<void> {
	await buildClient();
	const script = await build({
		entryPoints: [join(import.meta.dirname, "page.ts")],
		bundle: true,
		write: false,
		format: "iife",
		target: "es2022",
	});
	const kept = mkdtempSync(join(tmpdir(), "duskmere-effects-"));
	const host = await startHost({ port: 0, gateway: { name: "localhost" }, kept, demo: true });
	await readyBrowser();
	const browser = await chromium.launch({
		executablePath: process.env.CHROMIUM,
		args: BROWSER,
	});
	try {
		const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
		page.on("pageerror", (error) => console.log("page:", error.message));
		await page.goto(host.address);
		// Meanwhile the processor has better things to do than to paint.
		await page.waitForFunction("globalThis.hvScene");
		await page.evaluate("hvScene.getEngine().setHardwareScalingLevel(8)");
		const isThere = "globalThis.GameplayTest?.isLoaded && !GameplayTest.isGameplayLoading";
		await page.waitForFunction(isThere, null, { timeout: 120_000 });
		const { map, x, y } = PLACES[place];
		await page.evaluate(`GameplayTest.switchMap("${map}", ${x}, ${y})`);
		await page.waitForFunction(`${isThere} && GameplayTest.monsters.length`, null, { timeout: 120_000 });
		await page.addScriptTag({ content: script.outputFiles[0]!.text });
		await act(page);
	} finally {
		await browser.close();
		await host.close();
		rmSync(kept, { recursive: true, force: true });
	}
}
