// The small pictures of the game, and the tables that name them.

import { createHash } from "node:crypto";
import { allItems } from "../items/stock";
import { writeAsset, writeTable } from "../output";
import { pixelPng, writePixelArt } from "./files";
import { drawIcon, itemPicture } from "./items/item-picture";
import { NAMED, SHOWS } from "./items/tuned";
import { ACTIONS, actionPicture } from "./signs/actions";
import { emoteButton, emoteSheet, emotes, sheetData } from "./signs/emotes";
import { statuses } from "./signs/known-statuses";
import { markerDots, markerSheets, markerTable } from "./signs/quest-markers";
import { SKILLS, skillPicture } from "./signs/skills";
import { statusPicture } from "./signs/statuses";

/** One picture has one name, taken from its bytes, so items that look the same share a file. */
export async function drawItems(): Promise<void> {
	const icons: Record<number, string> = {};
	const written = new Set<string>();
	const items = allItems();
	const onlyDrawn = Object.keys(SHOWS)
		.map(Number)
		.filter((id) => !items.some((item) => item.id === id))
		.map((id) => ({ id, name: "", type: "etc" }));
	for (const item of [...items, ...onlyDrawn]) {
		const bytes = await pixelPng(itemPicture(item));
		const file = `hv_item_${createHash("sha256").update(bytes).digest("hex").slice(0, 24)}.png`;
		icons[item.id] = file;
		if (!written.has(file)) writeAsset(`hv/items/${file}`, bytes);
		written.add(file);
	}
	for (const [name, draw] of Object.entries(NAMED)) await writePixelArt(`items/${name}.png`, drawIcon(draw));
	writeTable("item-icons", icons);
	writeTable(
		"items",
		items.map((item) => ({ ...item, icon: icons[item.id] })),
	);
}

export async function drawSigns(): Promise<void> {
	for (const code of Object.keys(SKILLS)) await writePixelArt(`skills/${code}.png`, skillPicture(code));
	writeTable(
		"skill-icons",
		Object.keys(SKILLS).map((code) => `${code}.png`),
	);
	for (const name of Object.keys(ACTIONS)) await writePixelArt(`actions/${name}.png`, actionPicture(name));
	for (const status of statuses()) await writePixelArt(`status/status_${status.number}.png`, statusPicture(status));
}

export async function drawEmotes(): Promise<void> {
	for (const emote of emotes) {
		await writePixelArt(`emotes/emotion_${emote.number}.png`, emoteSheet(emote));
		await writePixelArt(`emotes/icon_${emote.number}.png`, emoteButton(emote));
	}
	writeTable("emotes", Object.fromEntries(emotes.map(({ number }) => [number, sheetData(`emotion_${number}.png`)])));
}

export async function drawQuestMarkers(): Promise<void> {
	for (const { file, picture } of [...markerSheets(), ...markerDots()])
		await writePixelArt(`quest_markers/${file}`, picture);
	writeTable("quest-markers", markerTable());
}
