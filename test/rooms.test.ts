// The house keeps its order: a room imports only from rooms above it, only the engine room knows the engine, and no file
// needs another one that waits for it.

import { existsSync, readdirSync, readFileSync } from "node:fs";
import { dirname, join, relative, resolve, sep } from "node:path";
import { fileURLToPath } from "node:url";
import { expect, it } from "vitest";

const HOUSE = fileURLToPath(new URL("..", import.meta.url));
const SRC = join(HOUSE, "src");
const ROOMS = ["engine", "shell", "kit", "data", "maps", "sprites", "net", "screens", "game", "panels"];
/** These meet on the world session and never import each other. */
const FEATURES = ["online", "fx", "ui", "social", "economy", "quests", "companions", "offline"];
/** They know every room: the front door, the list of installation and the types of the global names. */
const SEES_ALL = ["index.ts", "install-order.ts", "shell/globals.ts"];

const mayImport = (from: string, to: string): boolean =>
	from === to || (ROOMS.includes(to) && (FEATURES.includes(from) || ROOMS.indexOf(to) < ROOMS.indexOf(from)));

const programsIn = (folder: string): string[] =>
	readdirSync(folder, { recursive: true, encoding: "utf8" })
		.filter((file) => file.endsWith(".ts"))
		.map((file) => file.replaceAll(sep, "/"));

it("lets every room import only from the rooms above it", () => {
	const wrong: string[] = [];
	for (const file of programsIn(SRC)) {
		if (/\.(test|bench|fixture)\.ts$/.test(file) || SEES_ALL.includes(file)) continue;
		const room = file.split("/")[0]!;
		const text = readFileSync(join(SRC, file), "utf8");
		for (const [, name] of text.matchAll(/^(?:import|export)\b[^"';]*?from "([^"]+)"|^import "([^"]+)"/gm)) {
			if (!name) continue;
			if (name.startsWith("@babylonjs")) {
				if (room !== "engine") wrong.push(`${file} imports ${name}`);
			} else if (name.startsWith(".")) {
				const target = relative(SRC, resolve(SRC, file, "..", name)).split(sep)[0]!;
				if (!mayImport(room, target)) wrong.push(`${file} imports ${name}`);
			}
		}
	}
	expect(wrong).toEqual([]);
});

/** The files that must have run before this one does. What is only a type is gone by then. */
function neededBy(file: string): string[] {
	const imports = readFileSync(file, "utf8").matchAll(/^(?:import|export) (?!type\b)[^"';]*?from "(\.[^"]+)"/gm);
	return Array.from(imports, ([, name]) => resolve(dirname(file), `${name}.ts`)).filter(existsSync);
}

it("has no files that wait for each other", () => {
	const circles: string[] = [];
	const done = new Set<string>();
	const follow = (file: string, way: readonly string[]): void => {
		if (way.includes(file)) {
			const circle = [...way.slice(way.indexOf(file)), file];
			circles.push(circle.map((one) => relative(HOUSE, one)).join(" > "));
		}
		if (done.has(file)) return;
		done.add(file);
		for (const needed of neededBy(file)) follow(needed, [...way, file]);
	};
	for (const part of ["src", "host", "practice", "content"])
		for (const file of programsIn(join(HOUSE, part))) follow(join(HOUSE, part, file), []);
	expect(circles).toEqual([]);
});
