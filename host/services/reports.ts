// The trail of what the client was doing. Errors are written to a file with the steps that led to them.

import { appendFileSync, mkdirSync, readFileSync, statSync, truncateSync } from "node:fs";
import { dirname } from "node:path";
import type { Answer, Service } from "../service";

const STEPS = 200;
const STEPS_BEFORE_ERROR = 20;
const LONGEST_FILE = 4_000_000;
const SHOWN = 8000;

function lastErrors(file: string): string {
	try {
		return readFileSync(file, "utf8").slice(-SHOWN).trim();
	} catch {
		return "";
	}
}

export function reports(file: string, answer: Answer): Service {
	const trail: string[] = [];
	let context = "";

	function write(text: string): void {
		try {
			mkdirSync(dirname(file), { recursive: true });
			if ((statSync(file, { throwIfNoEntry: false })?.size ?? 0) > LONGEST_FILE) truncateSync(file);
			appendFileSync(file, text);
		} catch (error) {
			console.error(`The report could not be written: ${(error as Error).message}`);
		}
	}

	return {
		kind: "__REPORT_",
		take(body) {
			if (body === "UI__") {
				const now = [context, trail.join("\n")].filter(Boolean).join("\n\n");
				// Whoever comes to report a crash has started anew since.
				answer("report", { text: now || lastErrors(file) || "Tiada laporan." });
				return;
			}
			const { kind, ...report } = JSON.parse(body.slice("_:".length)) as Record<string, unknown>;
			const time = new Date().toISOString();
			if (kind === "context") {
				context = Object.entries(report)
					.map(([name, value]) => `${name}: ${value}`)
					.join("\n");
				return;
			}
			const line =
				kind === "error" ? `${time} ERROR ${report.message}\n${report.stack}` : `${time} ${JSON.stringify(report)}`;
			trail.push(line);
			if (trail.length > STEPS) trail.shift();
			if (kind === "error") {
				console.error(`[client] ${report.message}`);
				write(`${context}\n${trail.slice(-STEPS_BEFORE_ERROR).join("\n")}\n\n`);
			}
		},
	};
}
