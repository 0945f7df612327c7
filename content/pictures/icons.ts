// The small pictures of the game, and the tables that name them.

import { createHash } from "node:crypto";
import { statusMetadata } from "../../src/data/status-effects";
import { COMPANION_ITEMS } from "../items/companions";
import { allItems, type Item } from "../items/stock";
import { writeAsset, writeTable } from "../output";
import { pixelPng, writePixelArt } from "./files";
import { drawIcon, itemPicture } from "./items/item-picture";
import { NAMED, SHOWS } from "./items/tuned";
import { ACTIONS, actionPicture } from "./signs/actions";
import { emoteButton, emoteSheet, emotes, sheetData } from "./signs/emotes";
import { markerDots, markerSheets, markerTable } from "./signs/quest-markers";
import { SKILLS, skillPicture } from "./signs/skills";
import { statusPicture } from "./signs/statuses";

/** One picture has one name, taken from its bytes, so items that look the same share a file. */
export async function drawItems(): Promise<void> {
	const items = allItems();
	const onlyDrawn = Object.keys(SHOWS)
		.map(Number)
		.filter((id) => !items.some((item) => item.id === id))
		.map((id): Item => ({ id, name: "", type: "etc" }));
	// While one is turned into a file, the next is drawn.
	const files = new Map<string, Promise<Buffer>>();
	const wanted = [...items, ...onlyDrawn].map((item) => {
		// Those that differ in their card slots only look the same.
		const looks = SHOWS[item.id] ?? `${item.type} ${item.location} ${item.name}`;
		const file = files.get(looks) ?? pixelPng(itemPicture(item));
		files.set(looks, file);
		return { id: item.id, file };
	});
	const names = new Map<Buffer, string>();
	const showing = new Map<string, number[]>();
	for (const { id, file } of wanted) {
		const bytes = await file;
		const digits = names.get(bytes) ?? createHash("sha256").update(bytes).digest("hex").slice(0, 24);
		names.set(bytes, digits);
		if (!showing.has(digits)) writeAsset(`hv/items/hv_item_${digits}.png`, bytes);
		showing.set(digits, [...(showing.get(digits) ?? []), id]);
	}
	for (const [name, draw] of Object.entries(NAMED)) await writePixelArt(`items/${name}.png`, drawIcon(draw));
	for (const [id, { name = "", icon }] of COMPANION_ITEMS)
		await writePixelArt(`items/${icon}`, itemPicture({ id, name, type: "etc" }));
	writeTable("item-icons", Object.fromEntries(showing));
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
