// Effects that the map server calls for by themselves: a level gained, a potion drunk, a place felt to be holy.

import { effectRecipes } from "../../data/effect-recipes";
import type { Gameplay } from "../../game/gameplay";
import { entryOf } from "../../shell/entry-of";

const HEALING = new Set([312, 313, 320]);
/** The drawings of those for which there is no recipe. */
const DRAWINGS = new Map([
	[11, "concentration"],
	[37, "concentration"],
	[38, "provoke"],
	[41, "angelus"],
	[42, "angel"],
	[83, "sanctuary"],
	[112, "kyrie"],
	[141, "pneuma1"],
	[169, "energycoat"],
]);
const LEVEL_GAINED = "angel";

export function installCalledEffects(game: Gameplay): void {
	function show(id: number, effect: number, recipe: string | number | undefined, drawing: string | undefined): void {
		const actor = game.serverEffectActor(id);
		const fx = globalThis.HV_SkillEffects;
		if (!actor || !fx || game.isGameplayLoading) return;
		const { scene } = game;
		const point = game.skillGroundPoint(actor.mesh.position.x, actor.mesh.position.z);
		if (recipe !== undefined && entryOf(effectRecipes.effects, recipe)) fx.reference(scene, recipe, point, { actor });
		else if (HEALING.has(effect)) fx.heal(scene, point, actor);
		else if (drawing) fx.play(scene, drawing, point, { follow: actor });
	}

	game.addFeature({
		hears: {
			visualEffect: ({ id, effect }) => show(id, effect, effect, DRAWINGS.get(effect)),
			levelEffect: ({ id, effect }) => show(id, effect, entryOf(effectRecipes.levelEffects, effect), LEVEL_GAINED),
		},
	});
}
