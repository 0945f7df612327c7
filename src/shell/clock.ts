// Time as it passes, in milliseconds. The wall clock can be set back, and then a world measured by it would stand still.

/** Hosts without the steady clock have the wall clock. */
const steady = (): number => (globalThis.performance ?? Date).now();
let source = steady;

/** Counts from some moment on; it measures and never tells the hour. */
export const clock = (): number => source();

/** Whole milliseconds since a moment of that clock, for those who read reports. */
export const millisecondsSince = (moment: number): number => Math.round(clock() - moment);

/** Measurements let the game's time pass in their own way; without an argument it passes by itself again. */
export function runClock(by: () => number = steady): void {
	source = by;
}

/** What a clock on the wall shows: "HH:MM". */
export function timeOfDay(now = new Date()): string {
	return [now.getHours(), now.getMinutes()].map((part) => String(part).padStart(2, "0")).join(":");
}
