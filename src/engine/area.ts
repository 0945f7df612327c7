// Where controls stand on the screen, and how far one lies over another.

import type { Control } from "@babylonjs/gui/2D/controls/control";

export interface Area {
	left: number;
	top: number;
	width: number;
	height: number;
}

/** Where a control has been laid out; it's drawn larger or smaller around its middle. */
export function areaOf({ centerX, centerY, widthInPixels, heightInPixels, scaleX, scaleY }: Control): Area {
	const width = widthInPixels * scaleX;
	const height = heightInPixels * scaleY;
	return { left: centerX - width / 2, top: centerY - height / 2, width, height };
}

const common = (from: number, length: number, otherFrom: number, otherLength: number): number =>
	Math.max(0, Math.min(from + length, otherFrom + otherLength) - Math.max(from, otherFrom));

/** How many pixels two areas share. */
export const overlap = (one: Area, other: Area): number =>
	common(one.left, one.width, other.left, other.width) * common(one.top, one.height, other.top, other.height);
