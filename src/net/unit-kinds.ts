// The map server's numbers for what a unit is, and for why it vanishes.

export const PLAYER = 0;
export const NPC = 1;
export const MONSTER = 5;
export const EVENT_NPC = 6;
export const PET = 7;
export const HOMUNCULUS = 8;

/** It has fallen; for any other reason it has only gone. */
export const FELL = 1;

export const isTownsfolk = (kind: number | undefined): boolean => kind === NPC || kind === EVENT_NPC;
