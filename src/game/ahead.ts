// What is built once a run, whoever plays. At the latest it stands when the first character enters; while its player still
// looks at the list, it is built bit by bit, so that nothing freezes after the choice.

import { castShade } from "../sprites/shadows";
import type { Gameplay } from "./gameplay";

declare module "./gameplay" {
	interface Gameplay {
		/** Builds the next bit into the session's scene; false once everything stands. */
		buildNext(): boolean;
	}
}

export function installBuildingAhead(game: Gameplay): void {
	const bits: (() => void)[] = [
		() => {
			game.setupUpgradedHUD();
			if (!game.isGameplayLoading) game.hudAdt!.rootContainer.isVisible = false;
		},
		() => game.createLoadingScreen(),
		() => {
			for (const feature of game.features) if (feature.ahead) bits.push(() => feature.ahead!());
		},
		() => game.preloadSpellAssets(),
		() => castShade(game.scene!),
		() => globalThis.HV_WarpPortal?.prepare(game.scene!),
	];
	game.buildNext = () => {
		bits.shift()?.();
		return bits.length > 0;
	};
}
