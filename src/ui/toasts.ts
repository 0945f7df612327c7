// The one-line notices near the top of the screen. Every part of the client speaks to the player with them.

import type { Gameplay } from "../game/gameplay";
import { noticePlace, noticeRoom } from "../kit/notice-place";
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
const ABOVE_WINDOWS = 700;

export function installToasts(game: Gameplay): void {
	game.spawnNotificationPopup = (text, color) => {
		if (!game.hudAdt) return;
		const ink = color || BLUE;
		const { idealRatio } = game.hudAdt;
		const size = game.hudAdt.getSize();
		const screen = { width: size.width / idealRatio, height: size.height / idealRatio };
		const width = Math.max(150, Math.min(noticeRoom(screen), textWidth(text, SIZE) + 50));
		const place = noticePlace({ top: 105, width, height: 44 }, screen);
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
