// How loud the world is heard.

/** The host's volume for a sound at the player's feet. Music and effects are never louder. */
export const LOUDEST = 0.2;
const HEARD_WITHIN = 18;

/** 1 where the player stands, 0 from where nothing is heard. Cells. */
export const nearness = (distance: number): number => Math.max(0, 1 - distance / HEARD_WITHIN);
