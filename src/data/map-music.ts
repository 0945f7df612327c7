// Which music plays on which map.

import made from "./made/map-music";

export const mapMusic = made as Readonly<Record<string, string>>;
