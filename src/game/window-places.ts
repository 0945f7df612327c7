// The middle of the screen belongs to one large window at a time. This table says which ones step aside for a window that
// opens, and which ones keep it waiting.

import { YELLOW } from "../shell/colors";
import { hideAll, isOpen, type WindowName } from "./features";
import type { Gameplay } from "./gameplay";

interface Manners {
	/** These close for it. */
	closes: readonly WindowName[];
	/** While one of these is open, it doesn't open, and the player reads why. */
	waitsFor?: { windows: readonly WindowName[]; words: string };
}

const WINDOWS: Partial<Record<WindowName, Manners>> = {
	unifiedBagModal: { closes: ["statusWindow", "skillWindow", "actionWindow"] },
	statusWindow: { closes: ["unifiedBagModal", "skillWindow", "actionWindow"] },
	skillWindow: { closes: ["unifiedBagModal", "statusWindow", "actionWindow"] },
	actionWindow: { closes: ["unifiedBagModal", "statusWindow", "skillWindow"] },
};

declare module "./gameplay" {
	interface Gameplay {
		/**
		 * Opens a window as soon as it has the place to itself: at once, after the player has agreed to give up what an
		 * open one holds, or not at all.
		 */
		openInPlace(window: WindowName, open: () => void): void;
		/** Puts away every window of every feature. */
		closeWindows(): void;
	}
}

export function installWindowPlaces(game: Gameplay): void {
	game.openInPlace = (window, open) => {
		const { closes, waitsFor } = WINDOWS[window] ?? { closes: [] };
		if (waitsFor?.windows.some((other) => isOpen(game, other))) {
			game.spawnNotificationPopup(waitsFor.words, YELLOW);
			return;
		}
		const inTheWay = closes.filter((other) => isOpen(game, other));
		const asks = game.features.some(
			({ windows, mayClose }) =>
				mayClose &&
				windows?.some((other) => inTheWay.includes(other)) &&
				!mayClose(() => game.openInPlace(window, open)),
		);
		if (asks) return;
		hideAll(game, inTheWay);
		game.hideTooltipCard();
		open();
	};

	game.closeWindows = () => {
		for (const { windows } of game.features) hideAll(game, windows);
	};
}
