// Drawing figures takes its turns between the frames of the world: a little each, so that a crowd coming into sight never
// makes the picture stutter.

import { type AbstractEngine, EngineStore } from "../engine/core";
import { isCurtainClosed } from "../engine/curtain";
import { clock } from "../shell/clock";

/** Milliseconds of each frame that may go into making figures. */
const IN_PLAY = 3;
const PART = 0.2;
const MOST_IN_PLAY = 20;
/** The same while a picture covers the world: nobody sees it stutter. */
const BEHIND_CURTAIN = 40;
/** A hidden page draws no frames, but what was asked for still gets done. */
const NO_FRAME = 250;

/** Does the next step; true after the last. */
type Work = () => boolean;

const waiting: Work[] = [];
const watched = new WeakSet<AbstractEngine>();
let spent = 0;
let idle: ReturnType<typeof setTimeout> | undefined;

function goOn(): void {
	const began = clock();
	const share = isCurtainClosed() ? BEHIND_CURTAIN : inPlay;
	const drawing = EngineStore.LastCreatedEngine?.activeRenderLoops.length;
	const until = drawing ? began + share - spent : Number.POSITIVE_INFINITY;
	while (waiting.length && clock() < until) if (waiting[0]!()) waiting.shift();
	spent += clock() - began;
	clearTimeout(idle);
	// Behind the curtain a frame that is slow to paint holds nothing up.
	if (waiting.length) idle = setTimeout(nextFrame, share === inPlay ? NO_FRAME : 0);
}

/** On a slow phone frames are long and few: a fixed part of each would leave others unseen for half a minute. */
let inPlay = IN_PLAY;
let lastFrame = 0;

function nextFrame(): void {
	const now = clock();
	inPlay = Math.min(MOST_IN_PLAY, Math.max(IN_PLAY, (now - lastFrame) * PART));
	lastFrame = now;
	spent = 0;
	if (waiting.length) goOn();
}

/** Runs the steps in order, as many a frame as there is time for; at once while nothing is drawn. */
export function shareOut<T>(steps: Generator<void, T>): Promise<T> {
	const engine = EngineStore.LastCreatedEngine;
	if (engine && !watched.has(engine)) {
		watched.add(engine);
		engine.onEndFrameObservable.add(nextFrame);
	}
	return new Promise((done, failed) => {
		waiting.push(() => {
			try {
				const { done: ended, value } = steps.next();
				if (ended) done(value as T);
				return ended === true;
			} catch (error) {
				failed(error);
				return true;
			}
		});
		goOn();
	});
}
