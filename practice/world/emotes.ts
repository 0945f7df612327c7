// Faces and gestures that show over somebody's head.

import type { Feature } from "./features";

export const emotes: Feature = {
	answers: {
		Emotion: (world, player, { emotion: type }) => world.show(player, "ZC_EMOTION", { GID: player.id, type }),
	},
};
