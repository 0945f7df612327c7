// A field and a town full of people, as the client sees them over a real socket: what its script takes of a frame, and
// whether those who have gone leave anything behind.

import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Figure } from "../commands/figure";
import { buildClient } from "../host/build";
import { leaveUnpainted } from "../src/engine/unpainted.fixture";
import { sitDown, type Player as Visitor } from "../test/player";
import { chanceFrom } from "./busy-minute.fixture";
import type { Account, Spot } from "./people";
import { newCharacter } from "./rules/character";
import { type Practice, startPractice } from "./start";
import { distance } from "./world/place";
import { Creature, type Player } from "./world/units";

const FIELD = { map: "prt_fild08", x: 186, y: 322 };
const TOWN = { map: "dovezave", x: 156, y: 186 };
/** All within sight. */
const STRAY = 9;
const FIGHTERS = 60;
const CREATURES = 140;
const TOWNSFOLK = 100;
const MEASURED_MS = 10_000;
/** As many come and go in an hour of a busy town. */
const PASSERS_BY = 1200;
/** After this, nobody is still being drawn. */
const SETTLED_MS = 5000;
const DEED_MS = 700;
const FRAME_RATE = 60;

const chance = chanceFrom(1);
const stray = (): number => chance(2 * STRAY + 1) - STRAY;
let people = 0;

/** Somebody without a client. */
function resident({ world }: Practice, at: Spot): Player {
	people += 1;
	const stats = { str: 9, agi: 9, vit: 9, int: 1, dex: 1, luk: 1 };
	// Few enough looks that a slow machine keeps up with drawing them.
	const look = {
		sex: people % 2 ? ("F" as const) : ("M" as const),
		hairStyle: 1 + (people % 8),
		hairColor: people % 9,
	};
	const character = newCharacter(4_000_000 + people, { name: `Warga ${people}`, stats, ...look });
	Object.assign(character, at, { x: at.x + stray(), y: at.y + stray(), baseLv: 1, hp: 5000, job: people % 2 });
	const nobody = (): void => {};
	const player = world.enter({ id: 3_000_000 + people } as Account, character, nobody, nobody);
	world.arrive(player);
	return player;
}

/** Walks about, or goes for a creature. */
function act({ world }: Practice, player: Player, at: Spot): void {
	const foe = [...player.place.units.values()].find((unit) => unit instanceof Creature && distance(unit, player) <= 1);
	if (foe) world.answer(player, { name: "ActionRequest", values: { target: foe.id, action: 7 } });
	else world.answer(player, { name: "WalkToXY", values: { to: { x: at.x + stray(), y: at.y + stray() } } });
}

interface Traced {
	name: string;
	tid: number;
	/** Microseconds: when it began, how long it took, and how much of that the processor worked on it. */
	ts: number;
	dur?: number;
	tdur?: number;
}

/**
 * Milliseconds of script for each frame, with a sixtieth of what the server's words take in a second. Only the processor's
 * own time counts: on a busy machine a program mostly waits.
 */
async function frames({ page }: Visitor, during: number): Promise<number[]> {
	const browser = page.context().browser()!;
	await browser.startTracing(page, { categories: ["devtools.timeline"] });
	await wait(during);
	const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as { traceEvents: Traced[] };
	const drawn = traceEvents.filter(({ name }) => name === "FireAnimationFrame");
	const thread = drawn[0]!.tid;
	const calls = traceEvents
		.filter(({ name, tid }) => tid === thread && (name === "FunctionCall" || name === "FireAnimationFrame"))
		.sort((one, other) => one.ts - other.ts);
	let end = 0;
	let between = 0;
	for (const { name, ts, dur = 0, tdur = 0 } of calls) {
		// What a call calls is in its own time.
		if (ts < end) continue;
		end = ts + dur;
		if (name === "FunctionCall") between += tdur / 1000;
	}
	const told = between / ((during / 1000) * FRAME_RATE);
	return drawn.map(({ tdur = 0 }) => tdur / 1000 + told);
}

const wait = (ms: number): Promise<void> => new Promise((done) => setTimeout(done, ms));
const median = (times: number[]): number => [...times].sort((one, other) => one - other)[times.length >> 1]!;

const arrived = (visitor: Visitor, map: string) =>
	visitor.page.waitForFunction(
		(name) => globalThis.GameplayTest.isLoaded && globalThis.GameplayTest.currentMap === name,
		map,
		{ timeout: 60_000 },
	);

/** What the scene holds, and the script's memory in kilobytes. */
async function belongings(visitor: Visitor): Promise<{ things: number; heap: number }> {
	const inspector = await visitor.page.context().newCDPSession(visitor.page);
	await inspector.send("HeapProfiler.collectGarbage");
	const { usedSize } = await inspector.send("Runtime.getHeapUsage");
	await inspector.detach();
	const things = await visitor.page.evaluate(() => {
		const { meshes, materials, transformNodes } = globalThis.hvScene;
		return meshes.length + materials.length + transformNodes.length;
	});
	return { things, heap: usedSize / 1024 };
}

export default async (): Promise<Figure[]> => {
	await buildClient();
	const folder = mkdtempSync(join(tmpdir(), "duskmere-crowd-"));
	const practice = await startPractice(join(folder, "people.json"));
	const { world } = practice;
	let visitor: Visitor | undefined;
	let beat: NodeJS.Timeout | undefined;
	try {
		visitor = await sitDown({ viewport: { width: 1280, height: 720 } }, { practice, socket: true });
		await visitor.comeAs({ name: "Melur", sex: "F", hairStyle: 3, hairColor: 2 });
		await visitor.tap("enterButton");
		await arrived(visitor, "prt_fild08");
		// Here a program paints; a tiny picture, left unpainted, leaves the script its time.
		await visitor.page.evaluate(() => globalThis.hvScene.getEngine().setHardwareScalingLevel(40));
		await visitor.page.evaluate(leaveUnpainted);
		const [melur] = world.players.values();

		const place = world.place(FIELD.map)!;
		const herd = { creature: "Poring", count: 1, at: [FIELD.x, FIELD.y] as [number, number], stray: STRAY };
		for (let one = 0; one < CREATURES; one++) world.spawn(place, herd);
		for (const unit of place.units.values()) if (unit instanceof Creature) unit.hp = 1e6;
		const fighters = Array.from({ length: FIGHTERS }, () => resident(practice, FIELD));
		beat = setInterval(() => {
			for (const player of fighters) act(practice, player, FIELD);
		}, DEED_MS);
		world.send(melur!, FIELD);
		await wait(5000);
		await arrived(visitor, FIELD.map);
		// On a slow machine it takes a while until everybody has been drawn for the first time.
		await visitor.page.waitForFunction(() => !globalThis.HVSpriteParser.characterTexturePending.size, undefined, {
			polling: 1000,
			timeout: 60_000,
		});
		const fighting = await frames(visitor, MEASURED_MS);
		clearInterval(beat);
		const crowd = Array.from({ length: TOWNSFOLK }, () => resident(practice, TOWN));
		beat = setInterval(() => {
			for (const player of crowd) if (!chance(4)) act(practice, player, TOWN);
		}, DEED_MS);
		world.send(melur!, TOWN);
		await visitor.page.waitForFunction(() => !globalThis.GameplayTest.isLoaded);
		await arrived(visitor, TOWN.map);
		const entering = await frames(visitor, MEASURED_MS);

		const leave = (player: Player): void => world.leave(player);
		crowd.splice(0).forEach(leave);
		await wait(SETTLED_MS);
		const before = await belongings(visitor);
		for (let one = 0; one < PASSERS_BY; one++) {
			crowd.push(resident(practice, TOWN));
			if (crowd.length > TOWNSFOLK) leave(crowd.shift()!);
			await wait(10);
		}
		crowd.splice(0).forEach(leave);
		await wait(SETTLED_MS);
		const after = await belongings(visitor);
		return [
			{
				name: "Script of a frame with 200 fighting in sight, median",
				value: median(fighting),
				unit: "ms",
				reference: 4,
			},
			{ name: "The same, at worst", value: Math.max(...fighting), unit: "ms", reference: 12 },
			{
				name: "Longest frame after entering a town of 100 players",
				value: Math.max(...entering),
				unit: "ms",
				reference: 50,
			},
			{
				name: "Things in the scene after an hour's comings and goings",
				value: after.things,
				unit: "things",
				reference: before.things,
			},
			{ name: "Memory of the script after them", value: after.heap, unit: "KB", reference: before.heap },
		];
	} finally {
		clearInterval(beat);
		await visitor?.leave();
		await practice.close();
		rmSync(folder, { recursive: true, force: true });
	}
};
