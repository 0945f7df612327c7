// The town's few signs on the screen: who plays, where, and the way back to the characters.

import type { Scene } from "../../engine/core";
import { type AdvancedDynamicTexture, Control, type Rectangle, type TextBlock } from "../../engine/gui";
import { createScreen } from "../../engine/screen";
import { PAPER } from "../../kit/hud-style";
import { box, line, onScreenSize, type Place, panel, place } from "../../kit/window-kit";

interface TownHud {
	screen: AdvancedDynamicTexture;
	name: TextBlock;
	hp: TextBlock;
	sp: TextBlock;
}

export const NAME = { width: 280, size: 17 };
/** Across a phone held upright there is room for who plays and the way back; the town's name stands below them there. */
const SLIM_WIDTH = 570;
const FRAME = { fill: "#231b33d9", border: "#c99a5b", line: 2, round: 12 };

/** Boxes as small as these have smaller letters than windows. */
function note(name: string, words: string, at: Place, size: number): TextBlock {
	const text = line(name, words, at, size, PAPER);
	text.fontSize = size;
	return text;
}

export function buildTownHud(scene: Scene, leave: () => void): TownHud {
	const screen = createScreen("DovezaveHUD", scene, SLIM_WIDTH);
	const person = panel("townPlayer", { left: 25, top: 20, width: 320, height: 92 }, FRAME);
	const name = note("townName", "", { left: 20, top: 6, width: NAME.width, height: 28 }, NAME.size);
	person.addControl(name);
	const bar = (id: string, top: number, fill: string): TextBlock => {
		const made = box(`town${id}`, { left: 20, top, width: 280, height: 16 }, { fill, round: 8 });
		const text = note(`town${id}Text`, "", { left: 10, width: 260, height: 16 }, 12);
		made.addControl(text);
		person.addControl(made);
		return text;
	};
	const hp = bar("Hp", 38, "#4e9a4b");
	const sp = bar("Sp", 60, "#3f73c4");
	screen.addControl(person);

	const sign = (where: Rectangle, words: string, size: number): void => {
		const text = note(`${where.name}Text`, words, {}, size);
		text.textHorizontalAlignment = Control.HORIZONTAL_ALIGNMENT_CENTER;
		where.addControl(text);
		screen.addControl(where);
	};
	const banner = panel("townBanner", {}, FRAME);
	sign(banner, "DOVEZAVE CITY", 18);
	onScreenSize(
		screen,
		(width) => void place(banner, { top: width < 2 * SLIM_WIDTH ? 128 : 20, width: 260, height: 42 }),
	);
	const back = panel("townBack", { right: 25, top: 20, width: 180, height: 42 }, FRAME);
	// A finger may miss what is drawn so small.
	back.hoverCursor = "pointer";
	back.onPointerClickObservable.add(leave);
	sign(back, "⚙ CHAR SELECT", 15);
	return { screen, name, hp, sp };
}
