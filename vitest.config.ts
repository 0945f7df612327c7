import { playwright } from "@vitest/browser-playwright";
import { defineConfig } from "vitest/config";

const executablePath = process.env.CHROMIUM;

export default defineConfig({
	test: {
		// What the client tells its console is of interest only where something fails.
		silent: "passed-only",
		projects: [
			{
				test: {
					name: "node",
					include: ["{src,host,practice,content,commands}/**/*.test.ts"],
					exclude: ["**/*.page.test.ts"],
					testTimeout: 20_000,
				},
			},
			{
				test: {
					name: "play",
					include: ["test/**/*.test.ts"],
					globalSetup: ["test/build.ts"],
					testTimeout: 60_000,
					hookTimeout: 60_000,
				},
			},
			{
				// Found before the first test runs: what is found later reloads the page under it.
				optimizeDeps: { entries: ["src/**/*.page.test.ts"] },
				test: {
					name: "page",
					include: ["src/**/*.page.test.ts"],
					testTimeout: 20_000,
					setupFiles: ["host/page/app-files.ts"],
					browser: {
						enabled: true,
						headless: true,
						screenshotFailures: false,
						provider: playwright({
							launchOptions: {
								...(executablePath ? { executablePath } : {}),
								args: ["--use-angle=swiftshader", "--enable-unsafe-swiftshader", "--ignore-gpu-blocklist"],
							},
						}),
						instances: [{ browser: "chromium" }],
					},
				},
			},
		],
	},
});
