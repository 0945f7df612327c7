// The capital at dusk behind the account screens. It hangs behind the whole interface rather than in it, so it can
// drift slowly without the interface being drawn anew.

import { hangBackdrop } from "../engine/backdrop";
import type { AdvancedDynamicTexture } from "../engine/gui";
import { clock } from "../shell/clock";

const PICTURE = "app:///assets/hv/title.jpg";
const PICTURE_SHAPE = 16 / 9;
/** Where the tower stands: a screen too narrow for the whole town shows it. */
const TOWER = 0.445;
/** How much of the picture is kept back as room to drift in. */
const DRIFT_ROOM = 0.04;
const DRIFT_SECONDS = 70;

export function hangTitleScene(screen: AdvancedDynamicTexture): void {
	hangBackdrop(PICTURE, screen, (screenShape) => {
		const shape = screenShape / PICTURE_SHAPE;
		const width = Math.min(1, shape) * (1 - DRIFT_ROOM);
		const height = Math.min(1, 1 / shape) * (1 - DRIFT_ROOM);
		const turn = (clock() / 1000 / DRIFT_SECONDS) * 2 * Math.PI;
		const sway = (DRIFT_ROOM / 2) * Math.sin(turn);
		const left = Math.min(1 - width, Math.max(0, (shape < 0.9 ? TOWER : 0.5) - width / 2 + sway));
		return { left, top: (1 - height) / 2, width, height };
	});
}
