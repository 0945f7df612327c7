// What a new character is called, where it begins and how its ten points lie on each pair of stats.

import type { Stat } from "../data/character-record";
import type { Control, Rectangle, TextBlock } from "../engine/gui";
import { askText } from "../kit/text-input";
import { box, line, panel, writeWhole } from "../kit/window-kit";
import type { CharacterScreens } from "./characters";
import { BAND, CALL, FIELD, TELLS } from "./look";
import { cleanName, NAMES, START_MAP } from "./new-character";
import { drawPreset, STAT_ROWS, shiftStat } from "./stat-axes";

declare module "./characters" {
	interface CharacterScreens {
		randomNames: readonly string[];
		nameDisplayTxt?: TextBlock;
		statValueTexts: Partial<Record<Stat, TextBlock>>;
		modifyStatAxis(key: Stat, delta: number): void;
		rollClassicStats(): void;
		updateStatDisplays(): void;
		buildCreateTraits(cancel: () => void): Rectangle;
	}
}

export const TRAITS = { width: 1040, height: 830 };
const NAME_BOX = 760;
const BADGE = 65;

export function installCreationTraits(screens: CharacterScreens): void {
	screens.randomNames = NAMES;
	screens.statValueTexts = {};

	screens.modifyStatAxis = (key, delta) => {
		const { stats } = screens.createState;
		screens.createState.stats = shiftStat(stats, key, delta);
		if (screens.createState.stats !== stats) screens.updateStatDisplays();
	};

	screens.rollClassicStats = () => {
		screens.createState.stats = drawPreset(Math.random());
		screens.updateStatDisplays();
	};

	screens.updateStatDisplays = () => {
		for (const [key, text] of Object.entries(screens.statValueTexts))
			screens.updateCenteredPadding(text, String(screens.createState.stats[key as Stat]), BADGE, 28);
	};

	screens.buildCreateTraits = (cancel) => {
		const made = panel("createTraits", TRAITS, { fill: "#fffdf7", border: "#cfa678", line: 2, round: 20 });
		const left = { left: 30, bottom: 18, width: 340, height: 78 };
		const right = { right: 30, bottom: 18, width: 600, height: 78 };
		for (const part of [
			...nameRow(screens),
			...startRow(screens),
			...statRows(screens),
			screens.button("createCancel", "CANCEL", left, 32, cancel),
			screens.button("createCharacter", "CREATE CHARACTER", right, 32, () => screens.saveCreatedCharacter(), CALL),
		])
			made.addControl(part);
		return made;
	};
}

const heading = (text: string, top: number, width: number, height = 40): TextBlock =>
	line(text, text, { left: 30, top, width, height }, 27, TELLS.title);

function nameRow(screens: CharacterScreens): Control[] {
	const setName = (name: string): void => {
		screens.createState.name = name;
		writeWhole(screens.nameDisplayTxt!, name, NAME_BOX - 48, 34);
		screens.tagFigure(name);
	};
	const field = box("createNameBox", { left: 30, top: 52, width: NAME_BOX, height: 70 }, FIELD);
	screens.nameDisplayTxt = line("createName", "", {}, 34);
	screens.nameDisplayTxt.paddingLeft = "24px";
	field.addControl(screens.nameDisplayTxt);
	screens.bindResponsiveButton(field, () =>
		askText("Masukkan Nama Watak:", screens.createState.name, (text) => {
			const cleaned = cleanName(text);
			if (cleaned) setName(cleaned);
		}),
	);
	const random = screens.button("randomName", "RANDOM", { right: 30, top: 52, width: 200, height: 70 }, 28, () => {
		const base = NAMES[Math.floor(Math.random() * NAMES.length)]!;
		setName(`${base}_${Math.floor(Math.random() * 90) + 10}`);
	});
	return [heading("CHARACTER NAME", 10, 980), field, random];
}

function startRow(screens: CharacterScreens): Control[] {
	const place = box("startPlace", { right: 30, top: 132, width: 600, height: 44 }, { fill: BAND, round: 22 });
	place.addControl(screens.createCenteredText("startPlaceText", `South Dovezave (${START_MAP})`, 600, 27, "#765b24"));
	return [heading("STARTING LOCATION :", 132, 360, 44), place];
}

function statRows(screens: CharacterScreens): Control[] {
	const roll = { right: 30, top: 184, width: 200, height: 50 };
	screens.statValueTexts = {};
	return [
		heading("ATTRIBUTES (Classic HV 3-Axis Balance: Sum = 10)", 186, 760, 46),
		screens.button("rollStats", "ROLL STATS", roll, 27, () => screens.rollClassicStats()),
		...STAT_ROWS.map(({ key, name, partner }, index) => {
			const row = box(`row_${key}`, { top: 240 + index * 62, width: 980, height: 54 }, { fill: "#f8ecd6", round: 14 });
			const label = `${name} / ${partner.toUpperCase()}`;
			const step = { width: 110, height: 50 };
			const badge = box(`${key}Badge`, { right: 136, width: BADGE, height: 50 }, { fill: "#ffffff", round: 12 });
			const value = screens.createCenteredText(`${key}Value`, "9", BADGE, 28);
			screens.statValueTexts[key] = value;
			badge.addControl(value);
			for (const part of [
				line(`${key}Name`, label, { left: 22, width: 600, height: 54 }, 28),
				screens.button(`${key}Less`, "-", { ...step, right: 218 }, 34, () => screens.modifyStatAxis(key, -1)),
				screens.button(`${key}More`, "+", { ...step, right: 8 }, 34, () => screens.modifyStatAxis(key, 1)),
				badge,
			])
				row.addControl(part);
			return row;
		}),
	];
}
