// Packs the finished content into archives, as a phone fetches it: starter packs for what the game can't do without, and
// one for each further region. The same content gives the same archives, so what is installed stays valid.

import { createHash } from "node:crypto";
import { readdirSync, readFileSync, rmSync } from "node:fs";
import { extname, join, sep } from "node:path";
import { type Zippable, zipSync } from "fflate";
import type { ContentPack, PackedContent } from "../../src/shell/content-pack";
import { ASSETS, writeAsset } from "../output";
import { TRACKS } from "../sound/shipped";
import { PLACES } from "../world/places";
import { FIRST_MAPS, REGIONS, STARTERS } from "./regions";

/** These are small already. */
const COMPRESSED = new Set([".mp3", ".png", ".webp", ".jpg"]);
/** Archives know no time zones: every machine writes the same date. */
const NO_TIME = new Date(1980, 0, 1);

class Archive {
	private readonly files: Zippable = {};
	private unpackedBytes = 0;

	/** Adds a file, or everything in a folder, under a name of its own. */
	add(path: string, name: string, isWanted: (name: string) => boolean = () => true): void {
		const names = readdirSync(join(ASSETS, path), { recursive: true, withFileTypes: true })
			.filter((entry) => entry.isFile())
			.map((entry) =>
				join(entry.parentPath, entry.name)
					.slice(join(ASSETS, path).length + 1)
					.replaceAll(sep, "/"),
			)
			.sort();
		for (const file of names) if (isWanted(file)) this.addFile(join(path, file), `${name}${file}`);
	}

	addFile(path: string, name: string): void {
		const bytes = readFileSync(join(ASSETS, path));
		this.unpackedBytes += bytes.length;
		this.files[name] = [bytes, { level: COMPRESSED.has(extname(path)) ? 0 : 6, mtime: NO_TIME }];
	}

	write(id: string): { path: string; bytes: number; sha256: string; unpackedBytes: number } {
		const bytes = zipSync(this.files);
		const sha256 = createHash("sha256").update(bytes).digest("hex");
		const name = `${id}-${sha256.slice(0, 16)}.zip`;
		writeAsset(`packs/${name}`, bytes);
		return { path: `/content/${name}`, bytes: bytes.length, sha256, unpackedBytes: this.unpackedBytes };
	}
}

const musicOf = (map: string): string => TRACKS[PLACES[map].mood].track;
const firstMusic = new Set(FIRST_MAPS.map(musicOf));
/** Music under a name of its own belongs to the app; the rest travels with the regions where it is heard. */
const farMusic = new Set(
	REGIONS.flatMap(({ maps }) => maps.map(musicOf)).filter(
		(track) => !firstMusic.has(track) && !Object.values(TRACKS).some((one) => one.track === track && "file" in one),
	),
);

rmSync(join(ASSETS, "packs"), { recursive: true, force: true });

const starter = STARTERS.map(({ id, title, prefixes }): ContentPack => {
	const archive = new Archive();
	for (const prefix of prefixes)
		archive.add(prefix.slice("assets/".length, -1), prefix, (name) => {
			if (id === "starter_maps") return FIRST_MAPS.includes(name.split("/")[0]!);
			return id !== "starter_audio" || !farMusic.has(name);
		});
	const { path, bytes, sha256, unpackedBytes } = archive.write(id);
	return { id, title, starter: true, path, bytes, unpackedBytes, sha256, prefixes, maps: [] };
});

const regions = REGIONS.map(({ id, title, maps }): ContentPack => {
	const archive = new Archive();
	for (const map of maps) archive.add(`hv/maps/${map}`, `maps/${map}/`);
	const audio = [...new Set(maps.map(musicOf))].filter((track) => farMusic.has(track));
	for (const track of audio) archive.addFile(`audio/${track}`, `audio/${track}`);
	const { path, bytes, sha256 } = archive.write(id);
	return { id, title, maps, audio, bytes, sha256, path };
});

const starterAudio = readdirSync(join(ASSETS, "audio")).filter(
	(name) => /^\d+\.mp3$/.test(name) && !farMusic.has(name),
);
const packed: PackedContent = { starter, starterMaps: FIRST_MAPS, starterAudio, regions };
writeAsset("packs/packs.json", JSON.stringify(packed, null, "\t"));
