// Time as it passes, in milliseconds. The wall clock can be set back, and then a world measured by it would stand still.

let wall = 0;
let setBack = 0;

/** Hosts without the steady clock have the wall clock. When that is set back, time goes on from where it was. */
function steady(): number {
	if (globalThis.performance) return globalThis.performance.now();
	const now = Date.now();
	setBack += Math.max(0, wall - now);
	wall = now;
	return now + setBack;
}
let source = steady;

/** Counts from some moment on; it measures and never tells the hour. */
export const clock = (): number => source();

/** Whole milliseconds since a moment of that clock, for those who read reports. */
export const millisecondsSince = (moment: number): number => Math.round(clock() - moment);

/** A long frame keeps events waiting for seconds. An older time stamp is none of this clock's. */
const LONGEST_WAIT = 5000;

/** When a finger did something, which on a slow device is some time before the game hears of it. */
export function happenedAt(event: { timeStamp?: number } | undefined): number {
	const now = clock();
	const time = event?.timeStamp ?? now;
	return time <= now && now - time < LONGEST_WAIT ? time : now;
}

/** Measurements let the game's time pass in their own way; without an argument it passes by itself again. */
export function runClock(by: () => number = steady): void {
	source = by;
}

/** What a clock on the wall shows: "HH:MM". */
export function timeOfDay(): string {
	const now = new Date();
	return [now.getHours(), now.getMinutes()].map((part) => String(part).padStart(2, "0")).join(":");
}
