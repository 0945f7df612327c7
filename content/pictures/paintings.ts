// The pictures that fill a screen, and the portraits.

import { writeTable } from "../output";
import { worldMap } from "./atlas/world-map";
import { writePainting, writePixelArt } from "./files";
import { wordMark } from "./large/lettering";
import { PORTRAITS, portrait, sizeOfPortrait } from "./large/portraits";
import { capitalAtDusk, morningByTheMere } from "./large/scenes";
import { SPELL_LIGHTS } from "./light/spell-lights";

export const paintWordMark = (): Promise<void> => writePainting("wordmark.png", wordMark(1060));

/**
 * The order matters: laying the name changes the capital's own picture, so title.jpg has to be
 * written before that. Both files come from one painting and therefore match behind the name.
 */
export async function paintTitle(): Promise<void> {
	const capital = capitalAtDusk();
	await writePainting("title.jpg", capital);
	const name = wordMark(1060);
	// The shift halves the free width and drops any fraction, so the name is centred on a whole
	// pixel.
	capital.lay(name, (capital.width - name.width) >> 1, 70);
	await writePainting("Duskmere_name.jpg", capital);
}

export const paintLoading = (): Promise<void> => writePainting("loadingscreen01.jpg", morningByTheMere());

/**
 * Needs only the sizes, not the painted portraits, so it can run before or beside paintPortraits.
 * Both use the same names, but the table leaves out the cutins/ folder.
 */
export function writePortraitTable(): void {
	const entry = (name: string): object => {
		const { width, height } = sizeOfPortrait(name);
		return { file: `${name}.png`, width, height };
	};
	writeTable("portraits", Object.fromEntries(PORTRAITS.map((name) => [name, entry(name)])));
}

export async function paintPortraits(): Promise<void> {
	for (const name of PORTRAITS) await writePainting(`cutins/${name}.png`, portrait(name));
}

export const paintWorldMap = (): Promise<void> => writePixelArt("minimaps/worldmap.png", worldMap());

/**
 * Each light is painted only once the one before it has been written.
 */
export async function paintSpellLights(): Promise<void> {
	for (const [file, paint] of Object.entries(SPELL_LIGHTS)) await writePainting(`effects/${file}`, paint());
}
