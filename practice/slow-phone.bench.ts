// What a cheap phone has to do, a sixth as fast as this machine: the way into the world, a field, blows, and crowds.

import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Measured } from "../commands/measured";
import { pace } from "../commands/pace";
import { buildClient } from "../host/build";
import { leaveUnpainted } from "../src/engine/unpainted.fixture";
import { type Player, sitDown } from "../test/player";
import { arrived, FIELD, herd, keepBusy, median, resident, TOWN, type Work, wait, workDuring } from "./crowd.fixture";
import { startPractice } from "./start";

const PHONE = { viewport: { width: 800, height: 360 }, deviceScaleFactor: 2, isMobile: true, hasTouch: true };
const SLOWER = 6;
/** How long somebody who is in a hurry looks at the list of characters. */
const LOOK_MS = 5000;
const CROWD = 200;
const FIGHTERS = 60;
const CHANGES = 60;

interface Driven {
	_connection: {
		toImpl(page: object): { delegate: { _mainFrameSession: { _client: { send(order: string): Promise<unknown> } } } };
	};
}

/** What steers the page also copies every file that it reads. It has no switch for that, so it is told underhand. */
const leaveFilesAlone = (page: Player["page"]): Promise<unknown> =>
	(page as unknown as Driven)._connection.toImpl(page).delegate._mainFrameSession._client.send("Network.disable");

/** Gives what makes the page so many times slower. */
const makePhone = async ({ page }: Player): Promise<(rate: number) => Promise<unknown>> => {
	await leaveFilesAlone(page);
	const inspector = await page.context().newCDPSession(page);
	await page.evaluate(leaveUnpainted);
	await page.evaluate(() => {
		// Whoever listens to the page makes each word cost far more than on a phone, whose app also plays the sounds itself.
		console.log = () => {};
		Object.assign(globalThis.NativeAudio!, { loadSound() {}, play() {} });
		globalThis.hvScene.getEngine().setHardwareScalingLevel(1 / devicePixelRatio);
	});
	return (rate) => inspector.send("Emulation.setCPUThrottlingRate", { rate });
};

/** The mean of the middle half: a page's clock is too coarse for a median. */
const usual = (times: number[]): number => {
	const quarter = times.length >> 2;
	const middle = [...times].sort((one, other) => one - other).slice(quarter, -quarter);
	return middle.reduce((sum, time) => sum + time, 0) / middle.length;
};

const trianglesOf = ({ page }: Player): Promise<number> =>
	page.evaluate(() => {
		const gl = WebGL2RenderingContext.prototype;
		const { drawElements, drawElementsInstanced } = gl;
		let corners = 0;
		gl.drawElements = (_mode, count) => void (corners += count);
		gl.drawElementsInstanced = (_mode, count, _type, _offset, times) => void (corners += count * times);
		globalThis.hvScene.render();
		Object.assign(gl, { drawElements, drawElementsInstanced });
		return corners / 3;
	});

/** The script of a frame in which something on the HUD changes. */
const framesOf = ({ page }: Player, change: string): Promise<number[]> =>
	page.evaluate(
		async ([change, times]) => {
			const game = globalThis.GameplayTest;
			const act = new Function("game", "time", change as string);
			const engine = game.scene!.getEngine();
			const took: number[] = [];
			for (let time = 0; time < (times as number); time++) {
				// What the last frame left to the painter is done by then.
				for (let frame = 0; frame < 2; frame++) await new Promise((done) => requestAnimationFrame(done));
				const began = performance.now();
				act(game, time);
				engine.beginFrame();
				game.scene!.render();
				engine.endFrame();
				took.push(performance.now() - began);
			}
			return took;
		},
		[change, CHANGES] as const,
	);

const CHANGED = {
	HP: "game.charHp = 30 + time; game.updateHUDStats()",
	EXP: "game.charBaseExp = 1000 + time; game.updateExpBarsUI()",
	chat: "game.appendChatMessage({ time: '17:3' + (time % 10), sender: 'Warga', text: 'Jom ke padang? ' + time })",
};

export default async (): Promise<Measured[]> => {
	await buildClient();
	const folder = mkdtempSync(join(tmpdir(), "duskmere-phone-"));
	const practice = await startPractice(join(folder, "people.json"));
	let visitor: Player | undefined;
	let rest = (): void => {};
	try {
		visitor = await sitDown(PHONE, { practice, socket: true });
		await visitor.comeAs({ name: "Melur", sex: "F", hairStyle: 3, hairColor: 2 });
		const slowDown = await makePhone(visitor);
		await slowDown(SLOWER);
		await wait(LOOK_MS);
		const { page } = visitor;
		const entering = await workDuring(visitor, async () => {
			await visitor!.tap("enterButton");
			await arrived(visitor!, "prt_fild08");
			await wait(1000);
		});
		const [melur] = practice.world.players.values();
		practice.world.send(melur!, FIELD);
		await wait(1000);
		await arrived(visitor, FIELD.map);
		await wait(3000);
		const triangles = await trianglesOf(visitor);
		const changed: Measured[] = [];
		// A page is slowed down by stops as long as a frame, which would be measured with it or not.
		await slowDown(1);
		for (const [what, change] of Object.entries(CHANGED)) {
			const value = SLOWER * usual(await framesOf(visitor, change));
			const name = `Slow phone: a frame in which ${what} changes`;
			changed.push({ name, value, unit: "ms", reference: 8, pace: await page.evaluate(pace) });
		}
		await slowDown(SLOWER);

		const crowd = Array.from({ length: CROWD }, () => resident(practice, TOWN));
		rest = keepBusy(practice, crowd, TOWN, 4);
		let seen = 0;
		const arriving = await workDuring(visitor, async () => {
			practice.world.send(melur!, TOWN);
			await page.waitForFunction(() => !globalThis.GameplayTest.isLoaded);
			await arrived(visitor!, TOWN.map);
			const began = performance.now();
			await page.waitForFunction(
				(most) => {
					const players = globalThis.GameplayTest.monsters.filter((one) => "peerBuild" in one && one.peerBuild);
					return players.length >= most && players.every(({ mesh }) => mesh.isVisible);
				},
				CROWD * 0.97,
				{ polling: 100, timeout: 60_000 },
			);
			seen = performance.now() - began;
		});
		rest();
		for (const one of crowd) practice.world.leave(one);

		const fighters = Array.from({ length: FIGHTERS }, () => resident(practice, FIELD));
		herd(practice, FIELD, CROWD - FIGHTERS);
		rest = keepBusy(practice, fighters, FIELD);
		practice.world.send(melur!, FIELD);
		await wait(1000);
		await arrived(visitor, FIELD.map);
		await wait(15_000);
		await slowDown(1);
		const fighting = await workDuring(visitor, () => wait(8000));
		const paceOf = (work: Work): { pace: number } => ({ pace: work.pace / SLOWER });
		return [
			{
				name: "Slow phone: longest freeze after ENTER GAME",
				value: entering.freeze,
				unit: "ms",
				reference: 100,
				...paceOf(entering),
			},
			{ name: "Slow phone: triangles of a frame in the field", value: triangles, unit: "triangles", reference: 20_000 },
			...changed,
			{
				name: "Slow phone: longest freeze on meeting 200 players",
				value: arriving.freezeThere,
				unit: "ms",
				reference: 50,
				...paceOf(arriving),
			},
			{
				name: "Slow phone: until all of them are seen",
				value: seen,
				unit: "ms",
				reference: 2000,
				...paceOf(arriving),
			},
			{
				name: "Slow phone: script of a frame with 200 fighting",
				value: SLOWER * median(fighting.frames),
				unit: "ms",
				reference: 8,
				pace: fighting.pace,
			},
		];
	} finally {
		rest();
		await visitor?.leave();
		await practice.close();
		rmSync(folder, { recursive: true, force: true });
	}
};
