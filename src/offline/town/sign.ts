// Words on a board in the scene.

import type { Mesh } from "../../engine/core";
import { AdvancedDynamicTexture, TextBlock } from "../../engine/gui";
import { FACE } from "../../kit/text-layout";
import { box } from "../../kit/window-kit";

interface SignLook {
	/** Of the picture on the board, in pixels. */
	width: number;
	height: number;
	size: number;
	color: string;
	/** A plate behind the words. */
	plate?: { width: number; height: number };
}

/** Gives the text, so that it can be changed. */
export function writeSign(board: Mesh, words: string, { width, height, size, color, plate }: SignLook): TextBlock {
	const surface = AdvancedDynamicTexture.CreateForMesh(board, width, height, false);
	surface.useInvalidateRectOptimization = false;
	const text = new TextBlock("sign", words);
	text.fontFamily = FACE;
	text.fontSize = size;
	text.color = color;
	text.outlineWidth = 3;
	text.outlineColor = "#1d2233";
	if (plate) surface.addControl(box("signPlate", plate, { fill: "#231b33c0", round: 16 }));
	surface.addControl(text);
	return text;
}
