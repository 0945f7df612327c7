// What each job wears. Outlines tell jobs apart before colours do: a pack, a quiver, a bell of cloth, a scarf.

import { acolyte } from "./acolyte";
import { archer } from "./archer";
import { knight } from "./knight";
import { mage } from "./mage";
import { merchant } from "./merchant";
import { novice } from "./novice";
import type { Outfit } from "./outfit";
import { swordman } from "./swordman";
import { thief } from "./thief";
import { wizard } from "./wizard";

export const OUTFITS: readonly Outfit[] = [
	novice(),
	swordman(),
	mage(),
	archer(),
	acolyte(),
	merchant(),
	thief(),
	knight(),
	wizard(),
];
