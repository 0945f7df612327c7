// What every installation has from the start.

import worldMaps from "./made/maps";
import packagedMusic from "./made/packaged-music";

export const contentManifest = {
	format: 1,
	starterMaps: Object.keys(worldMaps),
	starterAudio: packagedMusic as readonly string[],
};
