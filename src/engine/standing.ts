// A player's plane stands on the ground with its middle this far above it.

export const STANDING_HEIGHT = 1.6;
