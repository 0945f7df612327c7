// The one-line notices near the top of the screen. Every part of the client speaks to the player with them.

import type { Gameplay } from "../game/gameplay";
import { fitText, textWidth } from "../kit/text-layout";
import { box, centredLine } from "../kit/window-kit";
import { BLUE } from "../shell/colors";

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
/** Around the middle of the screen stands the character, name and all. */
const CHARACTER = 190;
const ABOVE_WINDOWS = 700;
/** So much larger on a phone held upright, where everything is small. */
const UPRIGHT = 1.5;

interface Spot {
	/** How far down, and how far to the right of the screen's middle. */
	top: number;
	x: number;
}

/**
 * Where a notice covers neither the HUD nor the character: near the top; below the character's box; and where the small
 * map is in the way, too, below that or, on a low screen, beside it.
 */
export function toastSpot(width: number, screenWidth: number, screenHeight: number): Spot {
	const side = (screenWidth - width) / 2;
	if (side >= LEFT_BOX.width) return { top: 105, x: 0 };
	if (side >= RIGHT_COLUMN.width) return { top: LEFT_BOX.bottom + GAP, x: 0 };
	const below = RIGHT_COLUMN.bottom + GAP;
	if (below + 44 <= screenHeight / 2 - CHARACTER) return { top: below, x: 0 };
	return { top: LEFT_BOX.bottom + GAP, x: side - RIGHT_COLUMN.width - GAP };
}

export function installToasts(game: Gameplay): void {
	game.spawnNotificationPopup = (text, color) => {
		if (!game.hudAdt) return;
		const ink = color || BLUE;
		const screen = game.hudAdt.getSize();
		const across = screen.width / game.hudAdt.idealRatio;
		const isUpright = screen.height > screen.width;
		const longest = isUpright ? across - 2 * GAP : Math.min(1200, across - RIGHT_COLUMN.width - 3 * GAP);
		const width = Math.max(150, Math.min(longest, textWidth(text, SIZE) + 50));
		const scale = isUpright ? Math.min(UPRIGHT, longest / width) : 1;
		const spot = toastSpot(width * scale, across, screen.height / game.hudAdt.idealRatio);
		const place = { ...spot, width, height: 44, scale };
		const toast = box("toast", place, { fill: "#0b1324ee", border: ink, line: 1, round: 8 });
		toast.isHitTestVisible = false;
		// Also before windows: most notices answer what one has just tapped there.
		toast.zIndex = ABOVE_WINDOWS;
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
