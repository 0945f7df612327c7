// The novice's walk as a ready-made picture of whole cells, for a player whose own figure can't be drawn.

import type { Scene } from "../engine/core";
import { loadPixels } from "../engine/pixel-art";
import { CELL, COLUMNS, DIRECTIONS, SPOT } from "./figure-sheet";
import { bodyStance, FigureTexture } from "./figure-texture";
import { castShade } from "./shadows";

const SHEETS = { m: "novice_8dir_walk", f: "novice_f_8dir_walk" };

const wholeCells = Int16Array.from({ length: DIRECTIONS * COLUMNS * SPOT }, (_, at) => {
	const cell = Math.floor(at / SPOT);
	const column = cell % COLUMNS;
	const row = DIRECTIONS - 1 - (cell - column) / COLUMNS;
	return [0, 0, CELL, CELL, column * CELL, row * CELL][at % SPOT]!;
});

/** It tells no timing of its own; whoever shows it owns it. */
export function readyWalk(scene: Scene, sex: keyof typeof SHEETS): FigureTexture {
	castShade(scene);
	const pixels = loadPixels(scene, `app:///assets/hv/walk/${SHEETS[sex]}.png`);
	return new FigureTexture(scene, pixels, wholeCells, {}, bodyStance(1));
}
