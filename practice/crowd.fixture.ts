// A field and a town full of people, and what they cost the client of somebody among them.

import { pace } from "../commands/pace";
import type { Player as Visitor } from "../test/player";
import { chanceFrom } from "./busy-minute.fixture";
import type { Account, Spot } from "./people";
import { newCharacter } from "./rules/character";
import type { Practice } from "./start";
import { distance } from "./world/place";
import { Creature, type Player } from "./world/units";

export const FIELD = { map: "prt_fild08", x: 186, y: 322 };
export const TOWN = { map: "dovezave", x: 156, y: 186 };
/** All within sight. */
const STRAY = 9;
const DEED_MS = 700;
const FRAME_RATE = 60;

export const chance = chanceFrom(1);
const stray = (): number => chance(2 * STRAY + 1) - STRAY;
let people = 0;

/** Somebody without a client. */
export function resident({ world }: Practice, at: Spot): Player {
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

/** Creatures that outlive every fight. */
export function herd({ world }: Practice, at: Spot, count: number): void {
	const place = world.place(at.map)!;
	const one = { creature: "Poring", count: 1, at: [at.x, at.y] as [number, number], stray: STRAY };
	for (let done = 0; done < count; done++) world.spawn(place, one);
	for (const unit of place.units.values()) if (unit instanceof Creature) unit.hp = 1e6;
}

/** Walks about, or goes for a creature. */
function act({ world }: Practice, player: Player, at: Spot): void {
	const foe = [...player.place.units.values()].find((unit) => unit instanceof Creature && distance(unit, player) <= 1);
	if (foe) world.answer(player, { name: "ActionRequest", values: { target: foe.id, action: 7 } });
	else world.answer(player, { name: "WalkToXY", values: { to: { x: at.x + stray(), y: at.y + stray() } } });
}

/** At every turn one in so many does something, until the function that this gives is called. */
export function keepBusy(practice: Practice, crowd: readonly Player[], at: Spot, oneIn = 1): () => void {
	const beat = setInterval(() => {
		for (const player of crowd) if (!chance(oneIn)) act(practice, player, at);
	}, DEED_MS);
	return () => clearInterval(beat);
}

export const wait = (ms: number): Promise<void> => new Promise((done) => setTimeout(done, ms));
export const median = (times: number[]): number => [...times].sort((one, other) => one - other)[times.length >> 1]!;

/** From here on, a measurement counts what holds the page up. */
export const arrived = (visitor: Visitor, map: string) =>
	visitor.page.waitForFunction(
		(name) => {
			const { isLoaded, currentMap } = globalThis.GameplayTest;
			if (isLoaded && currentMap === name) console.timeStamp("arrived");
			return isLoaded && currentMap === name;
		},
		map,
		{ timeout: 60_000 },
	);

interface Traced {
	name: string;
	tid: number;
	/** Microseconds: when it began, how long it took, and how much of that the processor worked on it. */
	ts: number;
	dur?: number;
	tdur?: number;
}

/** Milliseconds of the processor's own time: on a busy machine a program mostly waits. */
export interface Work {
	/** Of script for each frame, with a sixtieth of what the server's words take in a second. */
	frames: number[];
	/** The longest for which the page could draw nothing, and the same since somebody arrived. */
	freeze: number;
	freezeThere: number;
	/** How fast the page's machine was meanwhile. */
	pace: number;
}

/** What the page's script has to do while something goes on. */
export async function workDuring({ page }: Visitor, goesOn: () => Promise<unknown>): Promise<Work> {
	const browser = page.context().browser()!;
	const before = await page.evaluate(pace);
	await browser.startTracing(page, { categories: ["devtools.timeline", "disabled-by-default-devtools.timeline"] });
	const began = performance.now();
	await goesOn();
	const seconds = (performance.now() - began) / 1000;
	const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as { traceEvents: Traced[] };
	const drawn = traceEvents.filter(({ name }) => name === "FireAnimationFrame");
	const thread = drawn[0]!.tid;
	const own = traceEvents.filter(({ tid }) => tid === thread);
	const calls = own
		.filter(({ name }) => name === "FunctionCall" || name === "FireAnimationFrame")
		.sort((one, other) => one.ts - other.ts);
	let end = 0;
	let between = 0;
	for (const { name, ts, dur = 0, tdur = 0 } of calls) {
		// What a call calls is in its own time.
		if (ts < end) continue;
		end = ts + dur;
		if (name === "FunctionCall") between += tdur / 1000;
	}
	const told = between / (seconds * FRAME_RATE);
	const freezeSince = (from: number): number =>
		Math.max(...own.map(({ name, ts, tdur = 0 }) => (name === "RunTask" && ts >= from ? tdur / 1000 : 0)));
	const after = await page.evaluate(pace);
	return {
		pace: (before + after) / 2,
		frames: drawn.map(({ tdur = 0 }) => tdur / 1000 + told),
		freeze: freezeSince(0),
		freezeThere: freezeSince(own.findLast(({ name }) => name === "TimeStamp")?.ts ?? 0),
	};
}
