/*
 * Gathers the creatures into one readonly list by calling their factories once, when the module
 * loads.
 */
import { bat } from "./bat";
import { bee } from "./bee";
import { bloom } from "./bloom";
import { boar } from "./boar";
import { chick } from "./chick";
import { crab } from "./crab";
import type { Creature } from "./creature";
import { frog } from "./frog";
import { golem } from "./golem";
import { grub } from "./grub";
import { hedgehog } from "./hedgehog";
import { jelly } from "./jelly";
import { moonRabbit } from "./moon-rabbit";
import { mushroom } from "./mushroom";
import { ram } from "./ram";
import { snail } from "./snail";
import { snake } from "./snake";
import { stump } from "./stump";
import { wisp } from "./wisp";
import { fox, wolf } from "./wolf";

/**
 * A new creature needs an import and a call here to join the list. The three jellies share one
 * factory and differ in key and colours, while fox and wolf come from the same module. Each entry
 * is a finished Creature, not a factory.
 */
export const CREATURES: readonly Creature[] = [
	jelly({ key: "poring", body: "#5fc3cf", berry: "#d9574e", petal: "#fff1dc" }),
	jelly({ key: "actor_poring_amber", body: "#eda84a", berry: "#8a4fa0", petal: "#fff1dc" }),
	jelly({ key: "actor_poring_moss", body: "#8fbf54", berry: "#e8b53c", petal: "#f6c9d4" }),
	moonRabbit(),
	grub(),
	chick(),
	bee(),
	frog(),
	snake(),
	stump(),
	crab(),
	snail(),
	hedgehog(),
	fox(),
	boar(),
	ram(),
	bloom(),
	mushroom(),
	wolf(),
	bat(),
	wisp(),
	golem(),
];
