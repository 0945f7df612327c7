// Every sound that belongs to a figure, by the file the client loads.

import { effects } from "../../sound/effects/all";
import type { Effect } from "../../sound/effects/effect";
import { packaged } from "../tables/companions";
import { companionCries } from "./companions";
import { cries } from "./creatures";
import { weaponSounds } from "./weapons";

/** The first creatures have some cries that were made for them alone. */
const OWN: Record<string, string> = {
	jelly_attack: "jellyHop",
	jelly_damage: "jellyHurt",
	jelly_die: "jellyBurst",
	rabbit_attack: "rabbitSqueak",
	grub_attack: "grub",
	wolf_attack: "wolf",
	paw_step: "stepGrass",
};

function made(name: string): Effect {
	const found = effects.find((effect) => effect.name === name);
	if (!found) throw new Error(`Nothing in the workshop is called "${name}".`);
	return found;
}

const sounds = new Map<string, Effect>([
	...cries.map((effect): [string, Effect] => [`audio/monsters/${effect.name}.wav`, effect]),
	...Object.entries(OWN).map(([file, name]): [string, Effect] => [`audio/monsters/${file}.wav`, made(name)]),
	// The same hop, but softer than its attack: the meadows are full of jellies, and they never rest.
	["audio/monsters/jelly_move.wav", { ...made("jellyHop"), level: -10 }],
	...weaponSounds.map((effect): [string, Effect] => [`hv/equipment/${effect.name}.wav`, effect]),
]);

export const soundFiles = (): [file: string, effect: Effect][] => [...sounds];

export const companionSounds = (): [file: string, effect: Effect][] =>
	companionCries.map((effect) => [`hv/companions/${packaged(effect.name)}`, effect]);
