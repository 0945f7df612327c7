// What the host is told of settings and of trouble.

import { beforeEach, expect, test, vi } from "vitest";
import { Diagnostics, installDiagnostics } from "./diagnostics";
import { drawFrame } from "./entry";
import { publish } from "./globals";
import { createStorage, installStorageBridge } from "./storage";

/**
 * One array serves all the tests. It is emptied in place, since each speak function closes over
 * this very array.
 */
const said: string[] = [];
beforeEach(() => {
	said.length = 0;
	// Keeps only the text of a call; the two -1 that tellHost passes after it are dropped.
	publish("NativeAudio", { speak: (text: string) => said.push(text) } as unknown as NativeAudio);
});
/**
 * Works for reports alone: a "__PREF__:" message has no such prefix to lose, and JSON.parse would
 * throw on it.
 */
const reports = (): Record<string, unknown>[] => said.map((text) => JSON.parse(text.replace("__REPORT__:", "")));

test("settings are read back at once and reach the host whole", () => {
	const kept = { a: "1" };
	const store = createStorage(kept);
	store.setItem("hv_chat_size", '{"width":1}');
	store.setItem("n", 5);
	expect([store.getItem("a"), store.getItem("hv_chat_size"), store.getItem("n")]).toEqual(["1", '{"width":1}', "5"]);
	// "toString" is asked for because a plain object would answer with its inherited function. The
	// store looks keys up in a Map, which holds nothing it was not given.
	expect([store.getItem("none"), store.getItem("toString")]).toEqual([null, null]);
	store.clear();
	expect(store.getItem("a")).toBeNull();
	// The starting record is copied into the store, so clearing the store must leave the record as
	// it was.
	expect(kept).toEqual({ a: "1" });
	expect(said).toEqual([
		'__PREF__:SET:hv_chat_size:{"width":1}',
		"__PREF__:SET:n:5",
		"__PREF__:REMOVE:a",
		"__PREF__:REMOVE:hv_chat_size",
		"__PREF__:REMOVE:n",
	]);
});

test("the platform's name for a store leads to ours where the platform has none", () => {
	// As a web view has it that keeps nothing: nobody answers, and nobody takes a value.
	Object.defineProperty(globalThis, "localStorage", { get: () => null, configurable: true });
	// The getter answers null, so platformHasStore is false and the store is defined over the
	// name. That second definition works only because the first was configurable.
	installStorageBridge();
	globalThis.localStorage.setItem("a", "1");
	// Written under one name and read under the other, which shows that both lead to the same
	// store.
	expect(globalThis.HV_Storage!.getItem("a")).toBe("1");
});

test("a host that throws keeps no setting from being read back", () => {
	vi.spyOn(console, "error").mockImplementation(() => {});
	publish("NativeAudio", {
		speak: () => {
			throw new Error("host");
		},
	} as unknown as NativeAudio);
	const store = createStorage();
	store.setItem("a", "1");
	expect(store.getItem("a")).toBe("1");
	// No expectation follows: the test fails here if the host's error gets out of the call.
	new Diagnostics().error("quiet");
});

test("breadcrumbs of one kind are thinned out, context and errors are not", () => {
	let now = 0;
	const diagnostics = new Diagnostics(() => now);
	diagnostics.map("prt_fild08");
	now = 300;
	diagnostics.map("geffen");
	// Neither the fractional x nor the text may appear in the report; the whole number y does.
	diagnostics.command({ type: "move", x: 10.5, y: 3, text: "secret" });
	// A second move 4000 after the first is still held back, while two different skills at the
	// same instant both pass.
	now = 4300;
	diagnostics.command({ type: "move", x: 11, y: 3 });
	diagnostics.command({ type: "skill", skill: 28 });
	diagnostics.command({ type: "skill", skill: 29 });
	expect(reports()).toEqual([
		{ kind: "context", map: "prt_fild08" },
		{ kind: "breadcrumb", event: "warp", map: "prt_fild08" },
		{ kind: "context", map: "geffen" },
		{ kind: "breadcrumb", event: "command", type: "move", y: 3 },
		{ kind: "breadcrumb", event: "command", type: "skill", skill: 28 },
		{ kind: "breadcrumb", event: "command", type: "skill", skill: 29 },
	]);
});

test("an error report is cut to size and never empty", () => {
	const diagnostics = new Diagnostics();
	const error = new Error("m".repeat(3000));
	error.stack = "s".repeat(60_000);
	for (const one of [error, "text", undefined]) diagnostics.error(one);
	const [long, text, nothing] = reports() as { message: string; stack: string }[];
	expect([long!.message.length, long!.stack.length]).toEqual([2000, 48_000]);
	expect(text).toEqual({ kind: "error", message: "text", stack: "" });
	expect(nothing!.message).not.toBe("");
});

test("an error in a frame is reported before it is thrown on, and so is whatever nobody caught", () => {
	const heard = new Map<string, (event: object) => void>();
	// Has to stand before installDiagnostics, which registers its listeners through this global.
	vi.stubGlobal("addEventListener", (type: string, listener: (event: object) => void) => heard.set(type, listener));
	installDiagnostics();
	const scene = {
		render: () => {
			throw new Error("frame");
		},
	};
	expect(() => drawFrame(scene)).toThrow("frame");
	heard.get("error")!({ error: new Error("thrown") });
	// An event without an error object is reported by its own message.
	heard.get("error")!({ message: "elsewhere" });
	heard.get("unhandledrejection")!({ reason: new Error("later") });
	expect(reports().map((report) => report.message)).toEqual(["frame", "thrown", "elsewhere", "later"]);
	vi.unstubAllGlobals();
});
