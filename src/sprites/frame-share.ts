// Drawing figures takes its turns between the frames of the world: a little each, so that a crowd coming into sight never
// makes the picture stutter.

import { type AbstractEngine, EngineStore } from "../engine/core";
import { isCurtainClosed } from "../engine/curtain";
import { clock } from "../shell/clock";

/** Milliseconds of each frame that may go into making figures. */
const IN_PLAY = 3;
/** On a slow phone frames are long and few: a fixed time of each would leave others unseen for half a minute. */
const MOST_IN_PLAY = 10;
/**
 * Whose turn comes first, and the part of a frame that goes into them. One sheet serves all creatures or townspeople of a
 * kind. Of players, who stands there is drawn soonest; the walk stands in for whatever else they do, which can wait.
 */
const PART = { kinds: 0.4, unseen: 0.4, walk: 0.4, later: 0.2 };
type Turn = keyof typeof PART;
/** The same while a picture covers the world: nobody sees it stutter. */
const BEHIND_CURTAIN = 25;
/** A hidden page draws no frames, but what was asked for still gets done. */
const NO_FRAME = 250;

/** Does the next step; true after the last. */
type Work = () => boolean;

const queues: Record<Turn, Work[]> = { kinds: [], unseen: [], walk: [], later: [] };
const watched = new WeakSet<AbstractEngine>();
let lastFrame = 0;
let frameMs = 0;
let spent = 0;
let idle: ReturnType<typeof setTimeout> | undefined;

const ORDER = Object.keys(PART) as Turn[];
const isAwaited = (turn: Turn): boolean => queues[turn].length > 0;
const nextTurn = (): Turn | undefined => ORDER.find(isAwaited);

function share(): number {
	if (isCurtainClosed()) return BEHIND_CURTAIN;
	return Math.min(MOST_IN_PLAY, Math.max(IN_PLAY, frameMs * PART[nextTurn() ?? "later"]));
}

function goOn(): void {
	const began = clock();
	const drawing = EngineStore.LastCreatedEngine?.activeRenderLoops.length;
	const until = drawing ? began + share() - spent : Number.POSITIVE_INFINITY;
	let turn = nextTurn();
	while (turn && clock() < until) {
		const waiting = queues[turn];
		if (waiting[0]!()) waiting.shift();
		turn = nextTurn();
	}
	spent += clock() - began;
	clearTimeout(idle);
	// Behind the curtain a frame that is slow to paint holds nothing up.
	if (turn) idle = setTimeout(nextFrame, isCurtainClosed() ? 0 : NO_FRAME);
}

function nextFrame(): void {
	const now = clock();
	frameMs = now - lastFrame;
	lastFrame = now;
	spent = 0;
	if (nextTurn()) goOn();
}

/** Runs the steps in order, as many a frame as there is time for; at once while nothing is drawn. */
export function shareOut<T>(steps: Generator<void, T>, turn: Turn = "unseen"): Promise<T> {
	const engine = EngineStore.LastCreatedEngine;
	if (engine && !watched.has(engine)) {
		watched.add(engine);
		engine.onEndFrameObservable.add(nextFrame);
	}
	return new Promise((done, failed) => {
		queues[turn].push(() => {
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
