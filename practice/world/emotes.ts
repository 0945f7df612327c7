// Faces and gestures that show over somebody's head.

import { levelOf } from "../rules/skills";
import type { Feature } from "./features";
import { note } from "./speech";

/** What a novice has to have learned of the basics. */
const BASICS = 2;

export const emotes: Feature = {
	answers: {
		Emotion(world, player, { emotion: type }) {
			if (levelOf(player.character, "nv_basic") < BASICS) note(player, `Emote perlukan Basic Skill Lv.${BASICS}.`);
			else world.show(player, "ZC_EMOTION", { GID: player.id, type });
		},
	},
};
