// A phone held upright. Most people hold it that way, and what stands on the screen in the world is laid out anew for it:
// at the top one looks, at the lower edge one taps.

/** So many pixels it is wide to the HUD. Two of them are a point: texts of 27 can be read, and a thumb hits what is 88 high. */
export const SLIM_WIDTH = 780;
export const THUMB = 88;

/** Where the HUD stands there: how far from the sides, and from the top or the lower edge. */
export const SLIM = {
	side: 16,
	width: SLIM_WIDTH - 32,
	/** The small map's height; below the character's box, and below the map beside it. */
	map: 330,
	belowBox: 212,
	belowMap: 358,
	/** The menu, the fast slots above it, the chat above those, and what comes above the chat as it usually is. */
	menu: 44,
	slots: 140,
	chat: 330,
	aboveChat: 552,
};

/** How large names are below people's feet; on a phone held upright larger ones would hide the ground. */
export const nameSize = (screenWidth: number): number => (isSlim(screenWidth) ? 28 : 34);

/** Every other screen is wider. */
export const isSlim = (screenWidth: number): boolean => Math.round(screenWidth) === SLIM_WIDTH;
