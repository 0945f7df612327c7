// The whole client in a full meadow, for whatever is measured there.

import { DirectionalLight, FreeCamera, HemisphericLight, type Mesh, Scene, Vector3 } from "../engine/core";
import { createEngine } from "../engine/start";
import { leaveUnpainted } from "../engine/unpainted.fixture";
import { installAll } from "../install-order";
import { clock, runClock } from "../shell/clock";
import { publish } from "../shell/globals";
import type { Gameplay } from "./gameplay";

const FRAMES = 200;
const WARM_UP = 100;
const STRETCH = 40;
const SMALLER = 4;
const FRAME_RATE = 60;
const AT_A_TIME = 10;

const median = (values: number[]): number => values.sort((a, b) => a - b)[values.length >> 1]!;
export const nextFrame = (): Promise<unknown> => new Promise((done) => requestAnimationFrame(done));

export async function until(holds: () => boolean): Promise<void> {
	while (!holds()) await nextFrame();
}

/** The client as it stands when the character is chosen. */
export function openScene(): { game: Gameplay; scene: Scene; camera: FreeCamera } {
	installAll();
	leaveUnpainted();
	const engine = createEngine();
	const scene = new Scene(engine);
	const camera = new FreeCamera("camera", new Vector3(0, 3, -15), scene);
	camera.maxZ = 100000;
	new HemisphericLight("light", new Vector3(0, 1, 0), scene).intensity = 0.8;
	new DirectionalLight("sun", new Vector3(-1, -0.5, 1), scene).intensity = 0.6;
	publish("hvScene", scene);
	publish("hvCamera", camera);
	engine.runRenderLoop(() => scene.render());
	return { game: globalThis.GameplayTest, scene, camera };
}

/** Milliseconds until the world is live and has drawn a frame. */
export async function timeToMove(game: Gameplay, set: () => void): Promise<number> {
	const began = clock();
	set();
	await until(() => game.isLoaded);
	const { scene } = game;
	const frame = scene!.getFrameId();
	await until(() => scene!.getFrameId() > frame);
	return clock() - began;
}

export async function enterMeadow(): Promise<Gameplay> {
	const { game, scene, camera } = openScene();
	game.init(scene, camera, "Wanderer");
	await until(() => game.isLoaded);
	await game.switchMap("prt_fild08", 170, 350);
	await until(() => game.isLoaded);
	return game;
}

const A_ROW = 16;
const APART = 1.1;

/** Where the nth of a crowd stands: in rows about the player. */
export function placeInCrowd(game: Gameplay, { position }: Mesh, index: number): void {
	const { x, z } = game.playerMesh!.position;
	position.x = x + ((index % A_ROW) - A_ROW / 2) * APART;
	position.z = z + (Math.floor(index / A_ROW) - 4) * APART;
}

/** Brings as many creatures about the player, every second one on its way. */
export async function gatherCrowd(game: Gameplay, count = 60): Promise<void> {
	const { spawnMonstersForMap, clearMonsters, completeGameplayLoadPart } = game;
	const all = [...game.monsters];
	game.completeGameplayLoadPart = () => {};
	game.clearMonsters = () => {};
	while (all.length < count) {
		game.monsters = [];
		await spawnMonstersForMap("prt_fild08");
		all.push(...game.monsters);
	}
	Object.assign(game, { clearMonsters, completeGameplayLoadPart });
	for (const { mesh } of all.splice(count)) mesh.dispose();
	all.forEach((creature, index) => {
		placeInCrowd(game, creature.mesh, index);
		const { x, z } = creature.mesh.position;
		const far = index % 2 ? 1000 : 0;
		Object.assign(creature, {
			spawnX: x,
			spawnZ: z,
			isMoving: far > 0,
			wanderTimer: 1e9,
			targetX: x + far,
			targetZ: z,
		});
	});
	game.monsters = all;
}

/** Time passes by itself again; what the game saw of it before may lie ahead. */
export function returnToNow(game: Gameplay): void {
	runClock();
	game.lastTime = clock();
}

/** Milliseconds of script that each frame takes, while the player walks to and fro; `before` runs ahead of each. */
export async function frameTimes(game: Gameplay, frames: number, before?: (frame: number) => void): Promise<number[]> {
	const scene = game.scene!;
	const engine = scene.getEngine();
	engine.stopRenderLoop();
	// A small picture, too, leaves the script the time that it has beside a graphics chip.
	engine.setHardwareScalingLevel(SMALLER);
	// It paints few frames a second all the same. The game's clock keeps step, so that a frame holds no more than elsewhere.
	let time = clock();
	runClock(() => time);
	const times: number[] = [];
	for (let frame = 0; frame < frames; frame++) {
		if (!game.isWalking) {
			const { x, z } = game.playerMesh!.position;
			game.walkAlong([{ x: x + (frame % 40 < 20 ? 3 : -3), y: 0, z }]);
		}
		// The painter works while the script waits, and takes its processor away. A few frames at a time pass undisturbed.
		if (frame % AT_A_TIME === 0) await nextFrame();
		time += 1000 / FRAME_RATE;
		const start = performance.now();
		before?.(frame);
		engine.beginFrame();
		scene.render();
		engine.endFrame();
		times.push(performance.now() - start);
	}
	engine.runRenderLoop(() => scene.render());
	returnToNow(game);
	return times;
}

/**
 * What a frame usually takes. The first frames of a new crowd compile its shaders. Other programs slow whole stretches
 * down; the quietest tells what is our own.
 */
export async function frameCost(game: Gameplay): Promise<number> {
	const times = (await frameTimes(game, WARM_UP + FRAMES)).slice(WARM_UP);
	const stretches = Array.from({ length: FRAMES / STRETCH }, (_, i) => times.slice(i * STRETCH, (i + 1) * STRETCH));
	return Math.min(...stretches.map(median));
}
