// Writes the client's typefaces, and the table by which it measures text, from one cut of the interface face.

import { readFileSync } from "node:fs";
import { join } from "node:path";
import { ROOT, writeAsset, writeTable } from "../output";
import { advanceOf, codesOf, DRAWN, MEASURED, SIGNS } from "./advances";
import { cutFace } from "./truetype";

const packaged = (path: string): Buffer => readFileSync(join(ROOT, "node_modules", path));

/**
 * The Arabic marks are named apart because DRAWN leaves them out, yet the face must hold them at
 * the zero width that advanceOf gives.
 */
const codes = [...codesOf(DRAWN), ...codesOf([[0x64b, 0x652]]), ...Array.from(SIGNS, (sign) => sign.codePointAt(0)!)];

/**
 * This cut alone supplies the widths for the table below; the regular face keeps its makers'
 * widths.
 */
const bold = cutFace(packaged("dejavu-fonts-ttf/ttf/DejaVuSansCondensed-Bold.ttf"), codes, advanceOf);
writeAsset("fonts/tahomabd.ttf", bold.file);
writeAsset(
	"fonts/tahoma.ttf",
	cutFace(packaged("dejavu-fonts-ttf/ttf/DejaVuSansCondensed.ttf"), codes, (code, drawn) => drawn(code)).file,
);
writeAsset("fonts/rajdhani.bold.ttf", packaged("@expo-google-fonts/rajdhani/700Bold/Rajdhani_700Bold.ttf"));
writeAsset(
	"fonts/ShareTechMono-Regular.ttf",
	packaged("@expo-google-fonts/share-tech-mono/400Regular/ShareTechMono_400Regular.ttf"),
);

// Signs that the bold face lacks are not in its map and fall back to advanceOf, where 1000 stands
// in for a drawn width.
writeTable(
	"font-advances",
	Object.fromEntries(
		Array.from(codesOf(MEASURED), (code) => [code, bold.advances.get(code) ?? advanceOf(code, () => 1000)]),
	),
);
