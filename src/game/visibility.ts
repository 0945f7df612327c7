// The world is built once and kept: put away when the player leaves it, and brought back for the next character.

import { drawCurtain } from "../engine/curtain";
import { stopAsking } from "../kit/text-input";
import { clock } from "../shell/clock";
import { hideAll } from "./features";
import type { Gameplay } from "./gameplay";
import { setWorldEnabled } from "./scenery";

declare module "./gameplay" {
	interface Gameplay {
		/** Brings the kept world back, without reading a file. */
		show(gx?: number, gy?: number): void;
		hide(): void;
	}
}

export function installVisibility(game: Gameplay): void {
	game.show = (gx, gy) => {
		const map = game.currentMap;
		const generation = game.beginGameplayLoad(map);
		game.activateGameplayMeshes();
		if (gx !== undefined && gy !== undefined) game.positionPlayerAtCell(gx, gy);
		game.completeGameplayLoadPart("map", map, generation);
		void game.spawnMonstersForMap(map);
		game.updateMinimap(map);
		game.fetchInventory();
		game.startAutoSave();
		game.lastTime = clock();
	};

	game.hide = () => {
		for (const feature of game.features) feature.leave?.();
		stopAsking();
		game.saveCharacterProgress();
		game.stopAutoSave();
		game.closeWindows();
		for (const { duringPlay } of game.features) hideAll(game, duringPlay);
		game.clearMonsters();
		game.stopBGM();
		game.unloadMapMusic();
		console.log("[AUDIO_MEM] Gameplay BGM unloaded upon exiting to character select.");
		setWorldEnabled(game, false);
		if (game.hudAdt) game.hudAdt.rootContainer.isVisible = false;
		game.isLoaded = false;
		// Who never got into the world leaves a map behind that was built for them.
		game.forgetExpected();
		drawCurtain(false);
	};
}
