// Drawing figures takes its turns between the frames of the world: a little each, so that a crowd coming into sight never
// makes the picture stutter.

import { type AbstractEngine, EngineStore } from "../engine/core";
import { isCurtainClosed } from "../engine/curtain";
import { clock } from "../shell/clock";

/** Milliseconds of each frame that may go into making figures. */
const IN_PLAY = 3;
/**
 * Whose turn comes first. Creatures and townspeople stand as bare planes until they are drawn. Players can't be seen at all
 * yet: who stands there is drawn soonest, and the walk stands in for whatever else they do, which can wait. On a slow phone
 * frames are long and few: a fixed time of each would leave others unseen for half a minute, so it is a part of the frame, up
 * to so many ms.
 */
const TURNS = {
	bare: { part: 0.4, most: 25 },
	unseen: { part: 0.4, most: 10 },
	walk: { part: 0.4, most: 10 },
	later: { part: 0.2, most: 10 },
};
type Turn = keyof typeof TURNS;
/** The same while a picture covers the world: nobody sees it stutter. */
const BEHIND_CURTAIN = 25;
/** A hidden page draws no frames, but what was asked for still gets done. */
const NO_FRAME = 250;

/** Does the next step; true after the last. */
type Work = () => boolean;

const queues: Record<Turn, Work[]> = { bare: [], unseen: [], walk: [], later: [] };
const watched = new WeakSet<AbstractEngine>();
let lastFrame = 0;
let frameMs = 0;
let spent = 0;
let idle: ReturnType<typeof setTimeout> | undefined;

const ORDER = Object.keys(TURNS) as Turn[];
const isAwaited = (turn: Turn): boolean => queues[turn].length > 0;
const nextTurn = (): Turn | undefined => ORDER.find(isAwaited);

function share(): number {
	if (isCurtainClosed()) return BEHIND_CURTAIN;
	const { part, most } = TURNS[nextTurn() ?? "later"];
	return Math.min(most, Math.max(IN_PLAY, frameMs * part));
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
