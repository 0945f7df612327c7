// The short notices near the top of the screen. Every part of the client speaks to the player with them.

import type { Gameplay } from "../game/gameplay";
import { noticePlace, noticeRoom } from "../kit/notice-place";
import { clampLines, textWidth } from "../kit/text-layout";
import { box, centredLine, onScreenSize, place } from "../kit/window-kit";
import { BLUE } from "../shell/colors";

declare module "../game/gameplay" {
	interface Gameplay {
		spawnNotificationPopup(text: string, color?: string): void;
	}
}

const SIZE = 27;
const STEP = 35;
/** Lines, on a screen held upright. There, half a sentence would be lost in one. */
const MOST_UPRIGHT = 3;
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
		const room = noticeRoom(screen);
		const lines = clampLines(text, room - 32, SIZE, screen.height > screen.width ? MOST_UPRIGHT : 1);
		// One line that had to be shortened has all the room there is.
		const longest = Math.max(...(lines.length > 1 ? lines : [text]).map((words) => textWidth(words, SIZE)));
		const width = Math.max(150, Math.min(room, longest + 50));
		const notice = { top: 105, width, height: 44 + (lines.length - 1) * STEP };
		const toast = box("toast", notice, { fill: "#0b1324ee", border: ink, line: 1, round: 8 });
		const stop = onScreenSize(game.hudAdt, (across, high) => {
			place(toast, noticePlace(notice, { width: across, height: high }));
		});
		toast.onDisposeObservable.addOnce(stop);
		toast.isHitTestVisible = false;
		// Also before windows: most notices answer what one has just tapped there.
		toast.zIndex = ABOVE_WINDOWS;
		for (const [row, words] of lines.entries()) {
			const at = { width, y: (row - (lines.length - 1) / 2) * STEP };
			toast.addControl(centredLine("toastText", words, width, SIZE, ink, at));
		}
		game.hudAdt.addControl(toast);

		let life = LIFE;
		// A plain timer: a notice outlives the map and the character it spoke of.
		const timer = setInterval(() => {
			life -= TICK;
			if (life <= 0) {
				clearInterval(timer);
				toast.dispose();
			} else if (life < FADING) toast.alpha = life / FADING;
		}, TICK);
	};
}
