// The pictures that fill a screen, and the portraits.

import { writeTable } from "../output";
import { worldMap } from "./atlas/world-map";
import { writePainting, writePixelArt } from "./files";
import { wordMark } from "./large/lettering";
import { PORTRAITS, portrait } from "./large/portraits";
import { capitalAtDusk, morningByTheMere } from "./large/scenes";
import { SPELL_LIGHTS } from "./light/spell-lights";

export async function paintTitle(): Promise<void> {
	const name = wordMark(1060);
	await writePainting("wordmark.png", name);
	const capital = capitalAtDusk();
	await writePainting("title.jpg", capital);
	capital.lay(name, (capital.width - name.width) >> 1, 70);
	await writePainting("Duskmere_name.jpg", capital);
}

export const paintLoading = (): Promise<void> => writePainting("loadingscreen01.jpg", morningByTheMere());

export async function paintPortraits(): Promise<void> {
	const table: Record<string, { file: string; width: number; height: number }> = {};
	for (const name of PORTRAITS) {
		const picture = portrait(name);
		await writePainting(`cutins/${name}.png`, picture);
		table[name] = { file: `${name}.png`, width: picture.width, height: picture.height };
	}
	writeTable("portraits", table);
}

export const paintWorldMap = (): Promise<void> => writePixelArt("minimaps/worldmap.png", worldMap());

export async function paintSpellLights(): Promise<void> {
	for (const [file, paint] of Object.entries(SPELL_LIGHTS)) await writePainting(`effects/${file}`, paint());
}
