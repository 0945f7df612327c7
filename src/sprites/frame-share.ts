// Drawing figures takes its turns between the frames of the world: a little each, so that a crowd coming into sight never
// makes the picture stutter.

import { type AbstractEngine, EngineStore } from "../engine/core";

/** Milliseconds of each frame that may go into making figures. */
const SHARE = 4;
/** When nothing is drawn for so long, there is no frame to spare. */
const NO_FRAMES = 100;

interface Work {
	step(): boolean;
}

const waiting: Work[] = [];
const watched = new WeakSet<AbstractEngine>();
let spent = 0;
let idle: ReturnType<typeof setTimeout> | undefined;

function goOn(share = SHARE): void {
	const began = performance.now();
	const until = began + share - spent;
	while (waiting.length && performance.now() < until) if (waiting[0]!.step()) waiting.shift();
	spent += performance.now() - began;
	clearTimeout(idle);
	if (waiting.length) idle = setTimeout(() => nextFrame(NO_FRAMES), NO_FRAMES);
}

function nextFrame(share = SHARE): void {
	spent = 0;
	if (waiting.length) goOn(share);
}

/** Runs the steps in order, as many a frame as there is time for; without an engine, at once. */
export function shareOut<T>(steps: Generator<void, T>): Promise<T> {
	const engine = EngineStore.LastCreatedEngine;
	if (engine && !watched.has(engine)) {
		watched.add(engine);
		engine.onEndFrameObservable.add(() => nextFrame());
	}
	return new Promise((done, failed) => {
		waiting.push({
			step() {
				try {
					const { done: ended, value } = steps.next();
					if (ended) done(value as T);
					return ended === true;
				} catch (error) {
					failed(error);
					return true;
				}
			},
		});
		goOn(engine ? SHARE : Number.POSITIVE_INFINITY);
	});
}
