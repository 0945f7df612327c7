// What each job wears. Outlines tell jobs apart before colours do: a pack, a quiver, a bell of cloth, a scarf.

import { acolyte } from "./acolyte";
import { alchemist } from "./alchemist";
import { archer } from "./archer";
import { assassin } from "./assassin";
import { bard } from "./bard";
import { blacksmith } from "./blacksmith";
import { crusader } from "./crusader";
import { dancer } from "./dancer";
import { highWizard } from "./high-wizard";
import { hunter } from "./hunter";
import { knight } from "./knight";
import { mage } from "./mage";
import { merchant } from "./merchant";
import { monk } from "./monk";
import { novice } from "./novice";
import type { Outfit } from "./outfit";
import { priest } from "./priest";
import { crusaderRiding, knightRiding } from "./riding";
import { rogue } from "./rogue";
import { sage } from "./sage";
import { superNovice } from "./super-novice";
import { swordman } from "./swordman";
import { thief } from "./thief";
import { wedding } from "./wedding";
import { wizard } from "./wizard";

/**
 * The list is filled once, when this module loads, by calling each builder, so everyone who reads
 * it shares the same outfit records and materials. A new outfit needs its import and a call here,
 * or it stays out of the list. The two riding variants are entries of their own beside the plain
 * knight and crusader. The readonly type stops changes at compile time but does not freeze the
 * array.
 */
export const OUTFITS: readonly Outfit[] = [
	novice(),
	swordman(),
	mage(),
	archer(),
	acolyte(),
	merchant(),
	thief(),
	knight(),
	priest(),
	wizard(),
	blacksmith(),
	hunter(),
	assassin(),
	crusader(),
	monk(),
	sage(),
	rogue(),
	alchemist(),
	bard(),
	dancer(),
	wedding(),
	superNovice(),
	highWizard(),
	knightRiding(),
	crusaderRiding(),
];
