// Which music plays on which map, and before there is one.

import made from "./made/map-music";

export const mapMusic = made as Readonly<Record<string, string>>;

export const TITLE_MUSIC = "hv_title.mp3";
export const TOWN_MUSIC = "dovezave_bgm.mp3";
export const MEADOW_MUSIC = "streamside_bgm.mp3";

/** Numbered tracks that ship under a name of their own. */
const OWN_NAMES = new Map([
	["08.mp3", TOWN_MUSIC],
	["12.mp3", MEADOW_MUSIC],
]);
export const packagedTrack = (track: string): string => OWN_NAMES.get(track) ?? track;
