// Pets and homunculi: the sprite of each homunculus class, where the sounds that their actions name are packaged, and the
// action file of each pet accessory.

import table from "./made/companions";

interface Companions {
	assets: Record<string, string>;
	/** By the name in the action file, in lower case. */
	soundAliases: Record<string, string>;
	petAccessoryActs: Record<string, string>;
}

export const companions: Companions = table;

/** What readers go by, as it stands published now. */
export const publishedSoundAliases = () => globalThis.HV_COMPANION_SOUND_ALIASES;
export const publishedAccessories = () => globalThis.HV_PET_ACCESSORY_ACTS;
