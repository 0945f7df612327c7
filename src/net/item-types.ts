// The map server's numbers for what a thing is.

/** What one uses up: for its health, and for anything else. */
export const USABLE = [0, 2];
export const WEAPON = 4;
export const ARMOR = 5;
export const CARD = 6;
export const PET_EGG = 7;
export const PET_ACCESSORY = 8;
