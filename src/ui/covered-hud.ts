// What always stands on the screen makes way for a window that would leave only a strip of it to see.

import type { Control } from "../engine/gui";
import { controlOf, isOpen } from "../game/features";
import type { Gameplay } from "../game/gameplay";
import { WINDOW_LAYER } from "../kit/frames";
import { extend } from "../shell/extend";

interface Area {
	left: number;
	top: number;
	width: number;
	height: number;
}

const MOSTLY = 0.75;

const common = (from: number, length: number, otherFrom: number, otherLength: number): number =>
	Math.max(0, Math.min(from + length, otherFrom + otherLength) - Math.max(from, otherFrom));

/** Whether so little of the part can be seen beside the window that it's only in the way. */
export function isMostlyCovered(part: Area, window: Area): boolean {
	const across = common(part.left, part.width, window.left, window.width);
	const down = common(part.top, part.height, window.top, window.height);
	return across * down > MOSTLY * part.width * part.height;
}

/** Where a control has been laid out; it's drawn larger or smaller around its middle. */
function areaOf({ centerX, centerY, widthInPixels, heightInPixels, scaleX, scaleY }: Control): Area {
	const width = widthInPixels * scaleX;
	const height = heightInPixels * scaleY;
	return { left: centerX - width / 2, top: centerY - height / 2, width, height };
}

export function installCoveredHud(game: Gameplay): void {
	/** Those that fill the screen only dim what is behind them. */
	const open: Area[] = [];

	const tend = (part: Control | null | undefined): void => {
		if (!part) return;
		// A block of fast slots comes before the window while something is dragged there.
		const isBehind = open.length > 0 && part.zIndex < WINDOW_LAYER;
		part.notRenderable = isBehind && open.some((window) => isMostlyCovered(areaOf(part), window));
	};

	extend(game, "setupUpgradedHUD", (next) => () => {
		const isNew = !game.hudAdt;
		next();
		const screen = game.hudAdt;
		if (!isNew || !screen) return;
		screen.onEndLayoutObservable.add(() => {
			open.length = 0;
			for (const { windows } of game.features)
				for (const name of windows ?? []) {
					const window = isOpen(game, name) && areaOf(controlOf(game, name)!);
					if (window && window.width < screen.getSize().width) open.push(window);
				}
			for (const part of game.mainHudGroup!.children) tend(part);
			tend(game.hotkeyLeftCont);
			tend(game.hotkeyRightCont);
			tend(game.chatContainer);
		});
	});
}
