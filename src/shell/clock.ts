// Time as it passes, in milliseconds. The wall clock can be set back, and then a world measured by it would stand still.

/** Counts from some moment on; it measures and never tells the hour. Hosts without it have the wall clock. */
export const clock = (): number => (globalThis.performance ?? Date).now();
