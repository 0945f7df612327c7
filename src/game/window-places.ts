// The middle of the screen belongs to one large window at a time. Each window's feature says how it gets on with the others
// (`WindowManners`); here they make room for each other, are put away, and are drawn anew when the player can do more or less.

import { controlOf, hideAll, isOpen, type WindowManners, type WindowName } from "./features";
import type { Gameplay } from "./gameplay";

declare module "./gameplay" {
	interface Gameplay {
		/**
		 * Opens a window as soon as it has the place to itself: at once, after the player has agreed to give up what an open
		 * one holds, or not at all. True when it is open now. What comes `unasked` isn't what the player has turned to.
		 */
		openInPlace(window: WindowName, open: () => void, unasked?: boolean): boolean;
		/** Opens what can't wait, because the server does: only what is lost by closing stays open with it. */
		openAtOnce(window: WindowName, open: () => void): void;
		closeWindow(window: WindowName): void;
		/** Puts away every window of every feature. */
		closeWindows(): void;
		/** Draws every open window anew that shows what can be done now. */
		redrawWindows(): void;
	}
}

const CLOSE_FIRST = "Tutup panel semasa dahulu.";

export function installWindowPlaces(game: Gameplay): void {
	const mannersOf = (name: WindowName): WindowManners => game.windows.get(name) ?? {};

	/** The open windows that a window can't share the middle of the screen with. */
	function inTheWayOf(window: WindowName): WindowName[] {
		if (mannersOf(window).place === "apart") return [];
		const isBeside = (one: WindowName, other: WindowName): boolean => Boolean(mannersOf(one).beside?.includes(other));
		const isInTheWay = (other: WindowName): boolean =>
			isOpen(game, other) &&
			controlOf(game, other) !== controlOf(game, window) &&
			mannersOf(other).place !== "apart" &&
			!isBeside(window, other) &&
			!isBeside(other, window);
		return [...game.windows.keys()].filter(isInTheWay);
	}

	function open(window: WindowName, closing: readonly WindowName[], show: () => void): void {
		for (const other of closing) game.closeWindow(other);
		if (!isOpen(game, window)) game.hideTooltipCard();
		show();
	}

	game.openInPlace = (window, show, unasked = false) => {
		const others = inTheWayOf(window);
		// Whoever hasn't asked for it isn't asked to give anything up for it.
		const stays = ({ place, mayClose }: WindowManners): boolean =>
			place === "stays" || (unasked && mayClose?.() === false);
		if (others.some((other) => stays(mannersOf(other)))) {
			game.warn(mannersOf(window).closeFirst ?? CLOSE_FIRST);
			return false;
		}
		const again = (): void => void game.openInPlace(window, show);
		if (others.some((other) => mannersOf(other).mayClose?.(again) === false)) return false;
		open(window, others, show);
		return true;
	};

	game.openAtOnce = (window, show) => {
		const mayGo = (other: WindowName): boolean =>
			mannersOf(other).place !== "stays" && mannersOf(other).mayClose?.() !== false;
		open(window, inTheWayOf(window).filter(mayGo), show);
	};

	game.closeWindow = (window) => {
		if (!isOpen(game, window)) return;
		mannersOf(window).close?.();
		hideAll(game, [window]);
	};

	game.closeWindows = () => {
		game.hideTooltipCard();
		for (const name of game.windows.keys()) game.closeWindow(name);
	};

	game.redrawWindows = () => {
		for (const [name, { redraw }] of game.windows) if (redraw && isOpen(game, name)) redraw();
	};
}
