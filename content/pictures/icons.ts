// The small pictures of the game, and the tables that name them.

import { createHash } from "node:crypto";
import { setImmediate as breath } from "node:timers/promises";
import { statusMetadata } from "../../src/data/status-effects";
import { COMPANION_ITEMS } from "../items/companions";
import { allItems, type Item } from "../items/stock";
import { writeAsset, writeTable } from "../output";
import { iconPng, writePixelArt } from "./files";
import { drawIcon, itemPicture } from "./items/item-picture";
import { NAMED, SHOWS } from "./items/tuned";
import { ACTIONS, actionPicture } from "./signs/actions";
import { emoteButton, emoteSheet, emotes, sheetData } from "./signs/emotes";
import { markerDots, markerSheets, markerTable } from "./signs/quest-markers";
import { SKILLS, skillPicture } from "./signs/skills";
import { statusPicture } from "./signs/statuses";

/**
 * Gives the files by their names, and writes the table that tells which item shows which. One picture has one name, taken
 * from its file's bytes, so items that look the same share it.
 */
export async function drawItems(): Promise<Map<string, Buffer>> {
	const files = new Map<string, Buffer>();
	const showing = new Map<string, number[]>();
	const drawn = new Map<string, string>();
	const items = allItems();
	const onlyDrawn = Object.keys(SHOWS)
		.map(Number)
		.filter((id) => !items.some((item) => item.id === id))
		.map((id): Item => ({ id, name: "", type: "etc" }));
	for (const item of [...items, ...onlyDrawn]) {
		// Those that differ in their card slots only look the same.
		const looks = SHOWS[item.id] ?? `${item.type} ${item.location} ${item.name}`;
		let digits = drawn.get(looks);
		if (!digits) {
			const file = iconPng(itemPicture(item));
			digits = createHash("sha256").update(file).digest("hex").slice(0, 24);
			drawn.set(looks, digits);
			files.set(`hv/items/hv_item_${digits}.png`, file);
			// Whoever has other work under way must hear when it shall end.
			await breath();
		}
		showing.set(digits, [...(showing.get(digits) ?? []), item.id]);
	}
	writeTable("item-icons", Object.fromEntries(showing));
	return files;
}

export async function writeItems(files: ReadonlyMap<string, Buffer>): Promise<void> {
	for (const [path, file] of files) writeAsset(path, file);
	for (const [name, draw] of Object.entries(NAMED)) await writePixelArt(`items/${name}.png`, drawIcon(draw));
	for (const [id, { name = "", icon }] of COMPANION_ITEMS)
		await writePixelArt(`items/${icon}`, itemPicture({ id, name, type: "etc" }));
}

/** These tables can be written before their pictures are drawn. */
export function writeSignTables(): void {
	writeTable(
		"skill-icons",
		Object.keys(SKILLS).map((code) => `${code}.png`),
	);
	writeTable("emotes", Object.fromEntries(emotes.map(({ number }) => [number, sheetData(`emotion_${number}.png`)])));
	writeTable("quest-markers", markerTable());
}

export async function drawSigns(): Promise<void> {
	for (const code of Object.keys(SKILLS)) await writePixelArt(`skills/${code}.png`, skillPicture(code));
	for (const name of Object.keys(ACTIONS)) await writePixelArt(`actions/${name}.png`, actionPicture(name));
	for (const [number, status] of Object.entries(statusMetadata))
		if (status.statusIcon) await writePixelArt(`status/${status.statusIcon}`, statusPicture(Number(number), status));
}

export async function drawEmotes(): Promise<void> {
	for (const emote of emotes) {
		await writePixelArt(`emotes/emotion_${emote.number}.png`, emoteSheet(emote));
		await writePixelArt(`emotes/icon_${emote.number}.png`, emoteButton(emote));
	}
}

export async function drawQuestMarkers(): Promise<void> {
	for (const { file, picture } of [...markerSheets(), ...markerDots()])
		await writePixelArt(`quest_markers/${file}`, picture);
}
