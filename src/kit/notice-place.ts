// Where a notice covers neither the HUD nor the character.

import { isSlim, SLIM } from "./slim";
import { isAcross, type Place } from "./window-kit";

/** Where the character's box ends, from the upper left. */
const LEFT_BOX = { width: 710, bottom: 210 };
/** Where the small map and the menu below it end, from the upper right. */
export const RIGHT_COLUMN = { width: 430, bottom: 610 };
/** On a phone held across the menu is higher, for thumbs. */
export const menuEnd = (screen: Screen): number => (isAcross(screen) ? 660 : RIGHT_COLUMN.bottom);
const GAP = 15;
/** Around the middle of the screen stands the character, name and all. */
const CHARACTER = 190;
/** So much larger on a phone held upright, where everything is small. */
const UPRIGHT = 1.5;

interface Screen {
	width: number;
	height: number;
}

interface Notice {
	top: number;
	width: number;
	height: number;
}

const isUpright = ({ width, height }: Screen): boolean => height > width;

/** The widest that a notice may be. */
export const noticeRoom = (screen: Screen): number =>
	isUpright(screen) ? screen.width - 2 * GAP : Math.min(1200, screen.width - RIGHT_COLUMN.width - 3 * GAP);

/**
 * In its place near the top; below the character's box; and where the small map is in the way, too, below that or, on a
 * low screen, beside it.
 */
export function noticePlace(notice: Notice, screen: Screen): Place {
	if (isSlim(screen.width))
		return { ...notice, top: SLIM.belowMap, scale: Math.min(1, noticeRoom(screen) / notice.width) };
	const scale = isUpright(screen) ? Math.min(UPRIGHT, noticeRoom(screen) / notice.width) : 1;
	const side = (screen.width - notice.width * scale) / 2;
	if (side >= LEFT_BOX.width) return { ...notice, scale };
	const belowBox = { ...notice, top: LEFT_BOX.bottom + GAP, scale };
	if (side >= RIGHT_COLUMN.width) return belowBox;
	const top = RIGHT_COLUMN.bottom + GAP;
	if (top + notice.height <= screen.height / 2 - CHARACTER) return { ...notice, top, scale };
	return { ...belowBox, x: side - RIGHT_COLUMN.width - GAP };
}
