// Whether the map server can be asked for something now. Open windows hear of it when that changes, and buttons that were
// dimmed come to life.

import { gameNetwork } from "../net/network";
import type { Gameplay } from "./gameplay";

declare module "./gameplay" {
	interface Gameplay {
		/** The map server hears us, and the character stands in the world alive. */
		socialReady(): boolean;
		/** The same, for what the fallen can do, too. */
		messagingReady(): boolean;
	}
}

export function installReadiness(game: Gameplay): void {
	game.messagingReady = () =>
		game.serverOnline &&
		game.isLoaded &&
		!game.isGameplayLoading &&
		gameNetwork()?.recovering === false &&
		Boolean(globalThis.HV_TCP?.active());

	game.socialReady = () => !game.isPlayerDead && game.messagingReady();

	let could = "";
	game.addFeature({
		everyFrame() {
			const can = game.messagingReady() ? (game.isPlayerDead ? "talk" : "act") : "";
			if (can === could) return;
			could = can;
			game.redrawWindows();
		},
		// No frame is counted while a map loads, and what was drawn meanwhile showed everything dimmed.
		worldShown: game.redrawWindows,
	});
}
