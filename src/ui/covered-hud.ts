// What always stands on the screen makes way for a window that would leave only a strip of it to see.

import { type Area, areaOf, overlap } from "../engine/area";
import type { Control } from "../engine/gui";
import { controlOf, isOpen } from "../game/features";
import type { Gameplay } from "../game/gameplay";
import { WINDOW_LAYER } from "../kit/frames";

const MOSTLY = 0.75;
/** Of a single line nobody can read the other half. */
const HALF = 0.5;

/** Whether so little of the part can be seen beside the window that it's only in the way. */
export function isMostlyCovered(part: Area, window: Area, mostly = MOSTLY): boolean {
	return overlap(part, window) > mostly * part.width * part.height;
}

export function installCoveredHud(game: Gameplay): void {
	/** Those that fill the screen only dim what is behind them. */
	const open: Area[] = [];

	const tend = (part: Control | null | undefined, mostly?: number): void => {
		if (!part) return;
		// A block of fast slots comes before the window while something is dragged there.
		const isBehind = open.length > 0 && part.zIndex < WINDOW_LAYER;
		part.notRenderable = isBehind && open.some((window) => isMostlyCovered(areaOf(part), window, mostly));
	};

	game.addFeature({
		hudBuilt() {
			const screen = game.hudAdt!;
			screen.onEndLayoutObservable.add(() => {
				open.length = 0;
				for (const name of game.windows.keys()) {
					const window = isOpen(game, name) && areaOf(controlOf(game, name)!);
					if (window && window.width < screen.getSize().width) open.push(window);
				}
				for (const part of game.mainHudGroup!.children) tend(part);
				tend(game.hotkeyLeftCont);
				tend(game.hotkeyRightCont);
				tend(game.chatContainer);
				tend(game.expDock, HALF);
			});
		},
	});
}
