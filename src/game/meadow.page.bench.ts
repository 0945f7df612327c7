// Whether a long journey leaves anything behind.

import type { Measured } from "../../commands/measured";
import type { Gameplay } from "./gameplay";
import { enterMeadow, until } from "./meadow.fixture";

/** Notices and short effects are gone after this. */
const SETTLED_MS = 2000;
const TRIPS = 100;

/** Timers that are still to ring; a one-shot that has rung is none any more. */
function countTimers(): () => number {
	const running = new Set<unknown>();
	const { setInterval, clearInterval, setTimeout, clearTimeout } = globalThis;
	Object.assign(globalThis, {
		setInterval(action: () => void, ms: number) {
			const id = setInterval(action, ms);
			running.add(id);
			return id;
		},
		setTimeout(action: () => void, ms: number) {
			const id = setTimeout(() => {
				running.delete(id);
				action();
			}, ms);
			running.add(id);
			return id;
		},
		clearInterval(id: number) {
			running.delete(id);
			clearInterval(id);
		},
		clearTimeout(id: number) {
			running.delete(id);
			clearTimeout(id);
		},
	});
	return () => running.size;
}

async function belongings(game: Gameplay, timers: () => number): Promise<number> {
	await new Promise((done) => setTimeout(done, SETTLED_MS));
	const scene = game.scene!;
	const observers = scene.onBeforeRenderObservable.observers.length + scene.onPointerObservable.observers.length;
	const textures = scene.getEngine().getLoadedTexturesCache().length;
	const nodes = scene.meshes.length + scene.transformNodes.length + scene.materials.length;
	return nodes + textures + observers + timers();
}

export default async function world(): Promise<Measured[]> {
	console.log = () => {};
	const timers = countTimers();
	const game = await enterMeadow();

	// Most journeys lead through two small rooms, so that a hundred of them take no longer than they need to.
	const route = [
		"dovezave",
		"prt_in",
		"gef_in01",
		"prt_in",
		"gef_in01",
		"prt_fild08",
		"prt_in",
		"gef_in01",
		"prt_in",
		"gef_in01",
	];
	const travel = async (trips: number): Promise<void> => {
		for (let trip = 0; trip < trips; trip++) {
			await game.switchMap(route[trip % route.length]!);
			await until(() => game.isLoaded);
		}
	};
	await travel(route.length);
	const before = await belongings(game, timers);
	await travel(TRIPS);
	const after = await belongings(game, timers);

	return [
		{ name: `Things in the scene after ${TRIPS} more journeys`, value: after, unit: "things", reference: before },
	];
}
