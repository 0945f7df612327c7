// The trail that a player's problem report takes along: what the client was doing, who was playing where, and errors.
// Nothing of it waits for the host, and no failure of the host reaches the game.

import { clock } from "./clock";
import { publish } from "./globals";
import { tellHost } from "./host-channel";
import { addReportButton, type ReportButtonPlace } from "./report-button";

/** Only these fields ever leave the client: no message text, no password, no session token. */
interface Breadcrumb {
	event: string;
	type?: string;
	route?: string;
	skill?: number;
	target?: number;
	map?: string;
	x?: number;
	y?: number;
	generation?: number;
	port?: number;
	status?: number;
	elapsed?: number;
}

interface Context {
	kind: "context";
	character?: string;
	char_id?: number;
	map?: string;
}

export type DiagnosticsReport =
	({ kind: "breadcrumb" } & Breadcrumb) | Context | { kind: "error"; message: string; stack: string };

interface EnteredCharacter {
	name?: string;
	char_id?: number;
	id?: number;
	location?: string;
	map?: string;
}

/**
 * The numbers copied from a command into its breadcrumb. A field not listed here, such as typed
 * text, stays behind.
 */
const COMMAND_NUMBERS = ["skill", "target", "x", "y", "generation"] as const;
const MOVE_PAUSE_MS = 5000;
const PAUSE_MS = 500;
const MESSAGE_LENGTH = 2000;
const STACK_LENGTH = 48000;

/**
 * Falls back step by step: a non-empty message, then the value as text, then a fixed sentence.
 * Null and the empty string end at that sentence, as does an object whose conversion to text
 * throws.
 */
function textOf(error: unknown): string {
	const message = (error as { message?: unknown } | null | undefined)?.message;
	if (typeof message === "string" && message) return message;
	try {
		const text = String(error ?? "");
		if (text) return text;
	} catch {}
	return "Ralat tidak diketahui.";
}

export class Diagnostics {
	context: Context = { kind: "context" };
	/**
	 * When each key was last let through; a dropped breadcrumb leaves the time as it was.
	 */
	readonly last = new Map<string, number>();

	constructor(private readonly now: () => number = clock) {}

	dispatch(report: DiagnosticsReport): void {
		try {
			tellHost(`__REPORT__:${JSON.stringify(report)}`);
		} catch {}
	}

	/**
	 * Thins out repeats by event, type or route, and skill. After a move let through at 0, one at
	 * 4000 is dropped and one at 5000 goes out, since dropped ones don't restart the pause. The
	 * map is not part of the key, so two warps within 500 ms leave one breadcrumb, though the
	 * context goes out both times.
	 */
	record(breadcrumb: Breadcrumb): void {
		const key = `${breadcrumb.event}:${breadcrumb.type || breadcrumb.route || ""}:${breadcrumb.skill || ""}`;
		const now = this.now();
		const before = this.last.get(key);
		if (before !== undefined && now - before < (breadcrumb.type === "move" ? MOVE_PAUSE_MS : PAUSE_MS)) return;
		this.last.set(key, now);
		this.dispatch({ kind: "breadcrumb", ...breadcrumb });
	}

	character(details: EnteredCharacter): void {
		const map = String(details?.location ?? details?.map ?? "");
		this.context = {
			kind: "context",
			character: String(details?.name ?? ""),
			char_id: details?.char_id ?? details?.id ?? 0,
			map,
		};
		this.dispatch(this.context);
		this.record({ event: "enter-map", map });
	}

	map(name?: string): void {
		const map = String(name ?? "");
		// Spread over the old context, so that the character's name and id outlast a change of
		// map.
		this.context = { ...this.context, map };
		this.dispatch(this.context);
		this.record({ event: "warp", map });
	}

	command(command: { type: string } & { [field: string]: unknown }): void {
		const breadcrumb: Breadcrumb = { event: "command", type: command.type };
		for (const field of COMMAND_NUMBERS) {
			// Fractions, NaN and numbers held as text are left out, not converted.
			const value = command[field];
			if (Number.isInteger(value)) breadcrumb[field] = value as number;
		}
		this.record(breadcrumb);
	}

	/**
	 * Not thinned out like breadcrumbs: each error is sent, with its message and stack cut to
	 * their limits.
	 */
	error(error?: unknown): void {
		const stack = String((error as { stack?: unknown } | null | undefined)?.stack ?? "");
		this.dispatch({
			kind: "error",
			message: textOf(error).slice(0, MESSAGE_LENGTH),
			stack: stack.slice(0, STACK_LENGTH),
		});
	}

	/** Opens the host's report screen. */
	show(): void {
		try {
			tellHost("__REPORT_UI__");
		} catch {}
	}

	buildUI(ui: ReportButtonPlace): void {
		addReportButton(ui, () => this.show());
	}
}

export function installDiagnostics(): void {
	const diagnostics = new Diagnostics();
	publish("HV_Diagnostics", diagnostics);
	try {
		// Where the event carries no error object, its message stands in, and the stack is then
		// empty.
		globalThis.addEventListener?.("error", (event) => diagnostics.error(event.error ?? event.message));
		globalThis.addEventListener?.("unhandledrejection", (event) => diagnostics.error(event.reason));
	} catch {}
}
