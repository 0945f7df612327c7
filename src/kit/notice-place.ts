// Where notices stand: near the top of the screen; held upright, where they cover neither the HUD nor the character.

import { isSlim, SLIM } from "./slim";
import type { Place } from "./window-kit";

/** Where the character's box ends, from the top. */
const BOX_END = 210;
/** Where the small map and the menu below it end, from the upper right. */
export const RIGHT_COLUMN = { width: 430, bottom: 560 };
const GAP = 15;
/** Around the middle of the screen stands the character, name and all. */
const CHARACTER = 190;
/** So much larger on a phone held upright, where everything is small. */
const UPRIGHT = 1.5;
/** The height of one line. */
const LINE = 44 * UPRIGHT;
const WIDEST = 1200;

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

/** Between the small map and the character. A tablet has none. */
const hasRoomBelowMap = ({ width, height }: Screen): boolean =>
	isSlim(width) || RIGHT_COLUMN.bottom + GAP + LINE <= height / 2 - CHARACTER;

/** The widest that a notice may be. */
export function noticeRoom(screen: Screen): number {
	const room = screen.width - 2 * GAP;
	if (!isUpright(screen)) return Math.min(WIDEST, room);
	return hasRoomBelowMap(screen) ? room : Math.min(WIDEST, room - RIGHT_COLUMN.width - GAP);
}

/** Held upright: below the character's box; and where the small map is in the way, too, below that or beside it. */
export function noticePlace(notice: Notice, screen: Screen): Place {
	const most = isUpright(screen) && !isSlim(screen.width) ? UPRIGHT : 1;
	const scale = Math.min(most, noticeRoom(screen) / notice.width);
	if (!isUpright(screen)) return { ...notice, scale };
	if (isSlim(screen.width)) return { ...notice, top: SLIM.belowMap, scale };
	const side = (screen.width - notice.width * scale) / 2;
	const belowBox = { ...notice, top: BOX_END + GAP, scale };
	if (side >= RIGHT_COLUMN.width) return belowBox;
	if (hasRoomBelowMap(screen)) return { ...notice, top: RIGHT_COLUMN.bottom + GAP, scale };
	return { ...belowBox, x: side - RIGHT_COLUMN.width - GAP };
}
