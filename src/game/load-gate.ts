// Every map load passes here. Its two parts, the map and its creatures, finish on their own and in either order; when
// both are done the world goes live. What arrives for an older load is dropped.

import { drawCurtain } from "../engine/curtain";
import { clock } from "../shell/clock";
import { RED } from "../shell/colors";
import { controlOf } from "./features";
import type { Gameplay } from "./gameplay";
import { DEFAULT_MAP } from "./place";

export type LoadPart = "map" | "mobs";

declare module "./gameplay" {
	interface Gameplay {
		isGameplayLoading: boolean;
		loadingTargetMap: string | null;
		/** Which parts of the load are done; null before the first load. */
		loadingParts: Record<LoadPart, boolean> | null;
		/** A switch of maps runs, or a portal has been entered. */
		isWarping: boolean;
		/** When the last frame was drawn, on the steady clock. */
		lastTime: number;

		/** Opens a load and gives its generation, which completions must carry. */
		beginGameplayLoad(map: string): number;
		completeGameplayLoadPart(part: LoadPart, map: string | null, generation: number): void;
	}
}

/** Whoever has just arrived, perhaps right in a portal's circle, isn't sent on at once; in ms. */
const PORTAL_REST = 1500;

const showHud = (game: Gameplay, shown: boolean): void => {
	for (const { duringPlay } of game.features)
		for (const part of duringPlay ?? []) {
			const control = controlOf(game, part);
			if (control) control.isVisible = shown;
		}
};

export function installLoadGate(game: Gameplay): void {
	game.isGameplayLoading = false;
	game.loadingTargetMap = null;
	game.loadingParts = null;
	game.isWarping = false;
	game.lastTime = 0;

	game.beginGameplayLoad = (map) => {
		game.cancelSkillCast("", true);
		game.clearSkillTraces();
		game.safetyWallCharges = 0;
		game.skillCooldownUntil = 0;
		game.mapLoad.begin();
		game.loadingTargetMap = map || DEFAULT_MAP;
		game.loadingParts = { map: false, mobs: false };
		game.isLoaded = false;
		game.isGameplayLoading = true;
		showHud(game, false);
		if (game.hudAdt) game.hudAdt.rootContainer.isVisible = true;
		game.raiseLoadingScreen();
		drawCurtain(true);
		return game.loadingGeneration;
	};

	game.completeGameplayLoadPart = (part, map, generation) => {
		if (generation !== game.loadingGeneration || map !== game.loadingTargetMap || !game.loadingParts) return;
		game.loadingParts[part] = true;
		game.updateLoadingScreen();
		if (!game.loadingParts.map || !game.loadingParts.mobs) return;
		game.forgetExpected();
		drawCurtain(false);
		game.isGameplayLoading = false;
		game.isLoaded = true;
		game.isWarping = false;
		game.lastTime = clock();
		game._warpBlockedUntilExit = true;
		game.portalCooldownUntil = game.lastTime + PORTAL_REST;
		if (game.loadingPanel) game.loadingPanel.isVisible = false;
		showHud(game, true);
		game.playBGM();
		// Play goes on upon bare ground, and one should know why.
		if (game.unreachedPlace?.map === map) game.spawnNotificationPopup(`Peta gagal dimuatkan: ${map}`, RED);
		console.log(`[GAMEPLAY_TEST] ${map} is ready.`);
	};
}
