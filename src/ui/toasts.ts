// The one-line notices near the top of the screen. Every part of the client speaks to the player with them.

import { Control, Rectangle, TextBlock } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { fitText, textWidth } from "../shell/text-layout";

declare module "../game/gameplay" {
	interface Gameplay {
		spawnNotificationPopup(text: string, color?: string): void;
	}
}

const SIZE = 27;
const LIFE = 1400;
const FADING = 400;
const TICK = 100;

export function installToasts(game: Gameplay): void {
	game.spawnNotificationPopup = (text, color) => {
		if (!game.hudAdt) return;
		const ink = color || "#38bdf8";
		const width = Math.max(150, Math.min(1200, textWidth(text, SIZE) + 50));
		const box = new Rectangle("toast");
		box.width = `${width}px`;
		box.height = "44px";
		box.top = "105px";
		box.verticalAlignment = Control.VERTICAL_ALIGNMENT_TOP;
		box.background = "#0b1324ee";
		box.thickness = 1;
		box.cornerRadius = 8;
		box.color = ink;
		box.isHitTestVisible = false;
		// Before the world map, and behind every window.
		box.zIndex = 2;
		const line = new TextBlock("toastText");
		line.color = ink;
		game.applyDIYCenter(line, fitText(text, width - 32, SIZE), SIZE, width);
		box.addControl(line);
		game.hudAdt.addControl(box);

		// A plain timer: a notice outlives the map and the character it spoke of.
		let life = LIFE;
		const timer = setInterval(() => {
			life -= TICK;
			if (life <= 0) {
				clearInterval(timer);
				box.dispose();
			} else if (life < FADING) box.alpha = life / FADING;
		}, TICK);
	};
}
