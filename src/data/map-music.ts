// Which music plays on which map, and before there is one.

import made from "./made/map-music";

export const mapMusic = made as Readonly<Record<string, string>>;

export const TITLE_MUSIC = "hv_title.mp3";
