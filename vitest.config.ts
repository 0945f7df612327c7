import { readdirSync, readFileSync } from "node:fs";
import { playwright } from "@vitest/browser-playwright";
import { defineConfig } from "vitest/config";
import { BROWSER_FOR_TESTS } from "./commands/browser.ts";

const executablePath = process.env.CHROMIUM;
/** Reads the sources only. */
const ROOMS = "test/rooms.test.ts";
const PATIENCE = "test/patience.ts";
/** Tests last longer than anything is waited for in them, so that whoever waits in vain can say for what. */
const PATIENT = { testTimeout: 180_000, hookTimeout: 180_000, expect: { poll: { timeout: 60_000 } } };
/** Whatever opens both windows itself, or none, is played once. */
const ONLY_ON = {
	desktop: ["test/together.test.ts", "test/casting.test.ts", "test/duel.test.ts"],
	mobile: ["test/phone.test.ts"],
};

/**
 * Browsers paint with the processor here. They get it to themselves, once everything else is done, and only a few run at a
 * time: each has a dozen programs, which would keep each other waiting.
 */
const AFTER_THE_REST = { sequence: { groupOrder: 1 }, maxWorkers: "60%" } as const;

/** What pages load of the engine. A part that were found only during a test would make the page start anew under it. */
const engineParts = [
	...new Set(
		readdirSync("src/engine").flatMap((file) =>
			Array.from(readFileSync(`src/engine/${file}`, "utf8").matchAll(/ "(@babylonjs\/[^"]+)"/g), ([, name]) => name!),
		),
	),
];

/**
 * Whole journeys through the game. Each window has its own run, so that both are played in at once. Runs begin in the order
 * of their names: these take longest, and come first.
 */
const playedOn = (window: keyof typeof ONLY_ON, other: keyof typeof ONLY_ON) => ({
	test: {
		name: window,
		include: ["test/**/*.test.ts"],
		exclude: [ROOMS, ...ONLY_ON[other]],
		env: { PLAYED_ON: window },
		globalSetup: ["test/build.ts"],
		setupFiles: [PATIENCE],
		testTimeout: 300_000,
		hookTimeout: 300_000,
		...AFTER_THE_REST,
	},
});

export default defineConfig({
	test: {
		// What the client tells its console is of interest only where something fails.
		silent: "passed-only",
		projects: [
			{
				test: {
					name: "node",
					include: ["{src,host,practice,content,commands}/**/*.test.ts", ROOMS],
					exclude: ["**/*.page.test.ts"],
					setupFiles: [PATIENCE],
					...PATIENT,
				},
			},
			playedOn("desktop", "mobile"),
			playedOn("mobile", "desktop"),
			{
				optimizeDeps: { entries: ["{src,host}/**/*.page.test.ts"], include: engineParts },
				test: {
					name: "page",
					include: ["{src,host}/**/*.page.test.ts"],
					...PATIENT,
					setupFiles: ["host/page/app-files.ts", PATIENCE],
					...AFTER_THE_REST,
					browser: {
						enabled: true,
						headless: true,
						screenshotFailures: false,
						provider: playwright({
							launchOptions: {
								...(executablePath ? { executablePath } : {}),
								args: BROWSER_FOR_TESTS,
							},
						}),
						instances: [{ browser: "chromium" }],
					},
				},
			},
		],
	},
});
