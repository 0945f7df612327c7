// A field and a town full of people, as the client sees them over a real socket: what its script takes of a frame, and
// whether those who have gone leave anything behind.

import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Measured } from "../commands/measured";
import { buildClient } from "../host/build";
import { leaveUnpainted } from "../src/engine/unpainted.fixture";
import { sitDown, type Player as Visitor } from "../test/player";
import { arrived, FIELD, herd, keepBusy, median, resident, TOWN, wait, workDuring } from "./crowd.fixture";
import { startPractice } from "./start";
import type { Player } from "./world/units";

const FIGHTERS = 60;
const CREATURES = 140;
const TOWNSFOLK = 100;
const MEASURED_MS = 10_000;
/** As many come and go in an hour of a busy town. */
const PASSERS_BY = 1200;
/** After this, nobody is still being drawn. */
const SETTLED_MS = 5000;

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

export default async (): Promise<Measured[]> => {
	await buildClient();
	const folder = mkdtempSync(join(tmpdir(), "duskmere-crowd-"));
	const practice = await startPractice(join(folder, "people.json"));
	const { world } = practice;
	let visitor: Visitor | undefined;
	let rest = (): void => {};
	try {
		visitor = await sitDown({ viewport: { width: 1280, height: 720 } }, { practice, socket: true });
		await visitor.comeAs({ name: "Melur", sex: "F", hairStyle: 3, hairColor: 2 });
		await visitor.tap("enterButton");
		await arrived(visitor, "prt_fild08");
		// Here a program paints; a tiny picture, left unpainted, leaves the script its time.
		await visitor.page.evaluate(() => globalThis.hvScene.getEngine().setHardwareScalingLevel(40));
		await visitor.page.evaluate(leaveUnpainted);
		const [melur] = world.players.values();

		herd(practice, FIELD, CREATURES);
		const fighters = Array.from({ length: FIGHTERS }, () => resident(practice, FIELD));
		rest = keepBusy(practice, fighters, FIELD);
		world.send(melur!, FIELD);
		await wait(5000);
		await arrived(visitor, FIELD.map);
		// On a slow machine it takes a while until everybody has been drawn for the first time.
		await visitor.page.waitForFunction(() => !globalThis.HVSpriteParser.characterTexturePending.size, undefined, {
			polling: 1000,
			timeout: 60_000,
		});
		const fighting = await workDuring(visitor, () => wait(MEASURED_MS));
		rest();
		const crowd = Array.from({ length: TOWNSFOLK }, () => resident(practice, TOWN));
		rest = keepBusy(practice, crowd, TOWN, 4);
		world.send(melur!, TOWN);
		await visitor.page.waitForFunction(() => !globalThis.GameplayTest.isLoaded);
		await arrived(visitor, TOWN.map);
		const entering = await workDuring(visitor, () => wait(MEASURED_MS));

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
				value: median(fighting.frames),
				unit: "ms",
				reference: 4,
				pace: fighting.pace,
			},
			{
				name: "The same, at worst",
				value: Math.max(...fighting.frames),
				unit: "ms",
				reference: 12,
				pace: fighting.pace,
			},
			{
				name: "Longest frame after entering a town of 100 players",
				value: Math.max(...entering.frames),
				unit: "ms",
				reference: 50,
				pace: entering.pace,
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
		rest();
		await visitor?.leave();
		await practice.close();
		rmSync(folder, { recursive: true, force: true });
	}
};
