// The one-line notices near the top of the screen. Every part of the client speaks to the player with them.

import type { Gameplay } from "../game/gameplay";
import { fitText, textWidth } from "../kit/text-layout";
import { box, centredLine } from "../kit/window-kit";

declare module "../game/gameplay" {
	interface Gameplay {
		spawnNotificationPopup(text: string, color?: string): void;
	}
}

const SIZE = 27;
const LIFE = 1400;
const FADING = 400;
const TICK = 100;

/** Where the character's box ends, and the column with the small map and the menu begins, from their sides. */
const LEFT_BOX = { width: 710, bottom: 210 };
const RIGHT_COLUMN = { width: 430, bottom: 560 };
const GAP = 15;

/** How far down a notice stands: near the top, or below what it would cover on a screen that is too narrow for both. */
export function toastTop(width: number, screenWidth: number): number {
	const side = (screenWidth - width) / 2;
	if (side < RIGHT_COLUMN.width) return RIGHT_COLUMN.bottom + GAP;
	return side < LEFT_BOX.width ? LEFT_BOX.bottom + GAP : 105;
}

export function installToasts(game: Gameplay): void {
	game.spawnNotificationPopup = (text, color) => {
		if (!game.hudAdt) return;
		const ink = color || "#38bdf8";
		const width = Math.max(150, Math.min(1200, textWidth(text, SIZE) + 50));
		const top = toastTop(width, game.hudAdt.getSize().width / game.hudAdt.idealRatio);
		const toast = box("toast", { top, width, height: 44 }, { fill: "#0b1324ee", border: ink, line: 1, round: 8 });
		toast.isHitTestVisible = false;
		// Before the world map, and behind every window.
		toast.zIndex = 2;
		toast.addControl(centredLine("toastText", fitText(text, width - 32, SIZE), width, SIZE, ink));
		game.hudAdt.addControl(toast);

		// A plain timer: a notice outlives the map and the character it spoke of.
		let life = LIFE;
		const timer = setInterval(() => {
			life -= TICK;
			if (life <= 0) {
				clearInterval(timer);
				toast.dispose();
			} else if (life < FADING) toast.alpha = life / FADING;
		}, TICK);
	};
}
