// The middle of the screen belongs to one large window at a time. This table says which ones step aside for a window that
// opens, and which ones keep it waiting.

import { YELLOW } from "../shell/colors";
import { hideAll, isOpen, type WindowName } from "./features";
import type { Gameplay } from "./gameplay";

/** These share the middle of the screen: whoever opens closes the others. */
const ONE_AT_A_TIME: readonly WindowName[] = [
	...(["unifiedBagModal", "statusWindow", "skillWindow", "actionWindow"] as const),
	...(["serverCommerce", "serverCards", "worldMapModal"] as const),
];
/** While one of these is open no other opens, and the player reads why. */
const FIRST_CLOSE: readonly WindowName[] = ["serverDialog"];

declare module "./gameplay" {
	interface Gameplay {
		/**
		 * Opens a window as soon as it has the place to itself: at once, after the player has agreed to give up what an
		 * open one holds, or not at all.
		 */
		openInPlace(window: WindowName, open: () => void): void;
		closeWindow(window: WindowName): void;
		/** Puts away every window of every feature. */
		closeWindows(): void;
	}
}

export function installWindowPlaces(game: Gameplay): void {
	game.openInPlace = (window, open) => {
		if (FIRST_CLOSE.some((other) => isOpen(game, other))) {
			game.spawnNotificationPopup("Tutup panel semasa dahulu.", YELLOW);
			return;
		}
		const inTheWay = ONE_AT_A_TIME.filter((other) => other !== window && isOpen(game, other));
		const asks = game.features.some(
			({ windows, mayClose }) =>
				mayClose &&
				windows?.some((other) => inTheWay.includes(other)) &&
				!mayClose(() => game.openInPlace(window, open)),
		);
		if (asks) return;
		for (const other of inTheWay) game.closeWindow(other);
		game.hideTooltipCard();
		open();
	};

	game.closeWindows = () => {
		for (const { windows = [] } of game.features) for (const name of windows) game.closeWindow(name);
	};

	game.closeWindow = (name) => {
		const close = game.features.find(({ closes }) => closes?.[name])?.closes?.[name];
		if (close) close();
		else hideAll(game, [name]);
	};
}
