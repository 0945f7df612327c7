// Everything one can ask of effects, as one object for all who look it up.

import { effectRecipes } from "../data/effect-recipes";
import { publish } from "../shell/globals";
import { falcon, falconSkill } from "./falcon";
import { sample } from "./keyframe-track";
import { bolt, heal, loadData, plane, play, portal, ring, skillAnimation, texture } from "./keyframes";
import { particle } from "./particles";
import { actorTint, body, model } from "./recipe-bodies";
import { cylinder, ribbon } from "./recipe-shapes";
import { reference, sound } from "./recipes";
import { cast, orbit, phase, targetRing } from "./skill-phases";
import { clear, remove, resources, update } from "./stage";

/**
 * Holds the imported functions themselves, under their own names. A function left out here can't
 * be reached by callers that look effects up through this object.
 */
export const skillEffects = {
	loadData,
	resources,
	texture,
	plane,
	sample,
	play,
	ring,
	bolt,
	heal,
	skillAnimation,
	portal,
	remove,
	clear,
	update,
	reference,
	sound,
	cylinder,
	particle,
	ribbon,
	body,
	model,
	actorTint,
	phase,
	cast,
	targetRing,
	orbit,
	falcon,
	falconSkill,
};

/**
 * Publishing waits for this call; importing the module alone publishes nothing from here. The
 * recipe tables and the functions go out under two separate names.
 */
export function installSkillEffects(): void {
	publish("HV_EFFECT_RECIPES", effectRecipes);
	publish("HV_SkillEffects", skillEffects);
}
