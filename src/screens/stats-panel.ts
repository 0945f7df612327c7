// What the character list tells of the chosen slot: who stands there, how strong and where, or why nobody does.

import type { Stat } from "../data/character-record";
import { characterData } from "../data/jobs";
import type { Container, Rectangle, TextBlock } from "../engine/gui";
import { fitText, type TextLayoutLabel, textLabel } from "../kit/text-layout";
import { box, line, panel, place, squeeze, writeWhole } from "../kit/window-kit";
import { factsOf } from "./character-facts";
import type { CharacterScreens } from "./characters";
import { BAND, FAINT_INK, rule, TELLS } from "./look";

/**
 * Taken from what `factsOf` returns, so renaming a combat value there stops `COMBAT` below from
 * compiling.
 */
type CombatValue = keyof ReturnType<typeof factsOf>["combat"];

declare module "./characters" {
	// Merged into the interface from "./characters". The optional members exist only once
	// `buildRightStatsPanel` has run.
	interface CharacterScreens {
		statContentBox?: Container;
		statEmptyPlaceholder?: TextLayoutLabel;
		statCharName?: TextBlock;
		statCharJob?: TextLayoutLabel;
		statHpTxt?: TextBlock;
		statSpTxt?: TextBlock;
		statZenyTxt?: TextBlock;
		statLocationTxt?: TextBlock;
		/**
		 * These two records are there from the install on, but stay empty until the panel is
		 * built.
		 */
		statAttrTexts: Partial<Record<Stat, TextBlock>>;
		statCombatTexts: Partial<Record<CombatValue, TextBlock>>;
		updateStatsPanel(): void;
		buildRightStatsPanel(): Rectangle;
	}
}

export const PANEL_SIZE = { width: 605, height: 740 };
/**
 * Width of the badge. Its text gets 16 less, which keeps the letters off the round ends.
 */
const LOCATION_WIDTH = 280;
/** Two columns, and how wide both are together. */
const LEFT = 24;
const RIGHT = 312;
/**
 * From 24 on this reaches 581, which leaves the same 24 free at the right edge of the 605 wide
 * panel.
 */
const ACROSS = 557;
const COLUMN = RIGHT - LEFT - 8;
/** Size of the name, unless it is long. */
const NAME = 44;

/**
 * Read two by two, as the rows on the screen: str beside int, agi beside dex, vit beside luk. This
 * is the order of display only; the partners that share points are paired differently in the last
 * two rows.
 */
const ATTRIBUTES: readonly Stat[] = ["str", "int", "agi", "dex", "vit", "luk"];
const COMBAT: readonly CombatValue[] = ["atk", "matk", "def", "flee", "hit", "crit"];

/**
 * Has to run before either method is called. Building makes the controls, and updating only writes
 * into them, so it can be repeated for each newly chosen slot.
 */
export function installStatsPanel(screens: CharacterScreens): void {
	screens.statAttrTexts = {};
	screens.statCombatTexts = {};

	screens.updateStatsPanel = () => {
		const record = screens.selected;
		// Before the panel is built there is nothing to write on. The placeholder is the last
		// control that building sets, so once it is there the other texts are too, and the `!`
		// below rely on that.
		if (!screens.statContentBox || !screens.statEmptyPlaceholder) return;
		// Exactly one of the two shows: the character's texts or the placeholder.
		screens.statContentBox.isVisible = Boolean(record);
		screens.statEmptyPlaceholder.isVisible = !record;
		if (!record) {
			// Both colour and text are set each time, since the same label serves an empty slot
			// and a list that failed to load.
			screens.statEmptyPlaceholder.color = screens.listFailure ? TELLS.error : FAINT_INK;
			screens.statEmptyPlaceholder.text = screens.listFailure
				? `Senarai watak gagal dimuatkan.\n${screens.listFailure}`
				: "[ EMPTY CHARACTER SLOT ]\n\nTekan [+ MAKE CHAR] untuk mencipta watak.";
			return;
		}
		const facts = factsOf(record);
		writeWhole(screens.statCharName!, record.name, ACROSS, NAME);
		const job = characterData.jobName(record);
		screens.statCharJob!.text = `Job: ${job} (Base Lv. ${facts.baseLv} / Job Lv. ${facts.jobLv})`;
		screens.statHpTxt!.text = `HP: ${facts.hp}`;
		screens.statSpTxt!.text = `SP: ${facts.sp}`;
		screens.statZenyTxt!.text = `ZENY: ${facts.zeny}`;
		squeeze(screens.statZenyTxt!, COLUMN);
		// Cut to 264 of the badge's 280 before it is centred, so that a long place name can't run
		// over the edge.
		const location = fitText(`LOC: ${facts.place}`, LOCATION_WIDTH - 16, 27);
		screens.updateCenteredPadding(screens.statLocationTxt!, location, LOCATION_WIDTH, 27);
		screens.statLocationTxt!.color = facts.outside ? "#765b24" : "#2e6b42";
		// The "+ 0" is fixed text; only the number before it comes from the record, as in "STR : 7
		// + 0".
		for (const stat of ATTRIBUTES)
			screens.statAttrTexts[stat]!.text = `${stat.toUpperCase()} : ${facts.stats[stat]} + 0`;
		// These come from `factsOf` with their labels already in them, such as "ATK : 17 + 0".
		for (const value of COMBAT) screens.statCombatTexts[value]!.text = facts.combat[value];
	};

	// Makes a new panel with empty texts and points the fields on `screens` at it, so later
	// updates go to the panel built last. `updateStatsPanel` has to follow before it shows a
	// character.
	screens.buildRightStatsPanel = () => {
		const made = panel("statsPanel", PANEL_SIZE, { fill: "#fffdf7", border: "#cfa678", line: 2, round: 20 });
		const header = box("statsHeader", { top: 0, height: 58 }, { fill: BAND, round: 18 });
		header.addControl(
			screens.createCenteredText("statsTitle", "CHARACTER ATTRIBUTES & STATUS", PANEL_SIZE.width, 27, TELLS.title),
		);
		made.addControl(header);
		screens.statContentBox = box("statsContent", {});
		made.addControl(screens.statContentBox);
		fillIdentity(screens, screens.statContentBox);
		// Three rows, 56 apart, start at 340, 396 and 452. The last ends at 496, above the rule at
		// 518, and the combat rows from 534 on end at 690, within the panel's 740.
		screens.statAttrTexts = twoColumns(screens.statContentBox, ATTRIBUTES, 340, 32);
		screens.statContentBox.addControl(rule("statRule3", { top: 518, width: ACROSS }));
		screens.statCombatTexts = twoColumns(screens.statContentBox, COMBAT, 534, 28);
		screens.statEmptyPlaceholder = textLabel("statsEmpty", 555, 156, 28, FAINT_INK, true);
		made.addControl(place(screens.statEmptyPlaceholder, { width: 555, height: 156 }));
		return made;
	};
}

/**
 * An empty line as wide as one column; `updateStatsPanel` fills it in.
 */
const text = (name: string, left: number, top: number, size: number, color?: string): TextBlock =>
	line(name, "", { left, top, width: COLUMN, height: 44 }, size, color);

/** Name, job, life, money and where the character stands. */
function fillIdentity(screens: CharacterScreens, content: Container): void {
	screens.statCharName = line("statName", "", { left: LEFT, top: 70, width: ACROSS, height: 58 }, NAME, TELLS.title);
	screens.statCharJob = place(textLabel("statJob", ACROSS, 70, 27), {
		left: LEFT,
		top: 130,
		width: ACROSS,
		height: 70,
	});
	screens.statHpTxt = text("statHp", LEFT, 222, 27, "#a3473f");
	screens.statSpTxt = text("statSp", LEFT, 268, 27, TELLS.information);
	screens.statZenyTxt = text("statZeny", RIGHT, 222, 27, "#8a5a1c");
	// Begins 12 left of the column and so ends at 580, just within the rules' right end at 581.
	const at = { left: RIGHT - 12, top: 270, width: LOCATION_WIDTH, height: 42 };
	const badge = box("statLocation", at, { fill: BAND, round: 21 });
	screens.statLocationTxt = screens.createCenteredText("statLocationText", "", LOCATION_WIDTH, 27);
	badge.addControl(screens.statLocationTxt);
	for (const part of [
		screens.statCharName,
		screens.statCharJob,
		rule("statRule1", { top: 210, width: ACROSS }),
		screens.statHpTxt,
		screens.statSpTxt,
		screens.statZenyTxt,
		badge,
		rule("statRule2", { top: 326, width: ACROSS }),
	])
		content.addControl(part);
}

/** Texts by name, two in a row. */
function twoColumns<Name extends string>(
	content: Container,
	names: readonly Name[],
	top: number,
	size: number,
): Partial<Record<Name, TextBlock>> {
	const made: Partial<Record<Name, TextBlock>> = {};
	// Even indexes go left, odd ones right, and each two share a row. "dex" has index 3 among the
	// attributes: right column, second row, 340 + 56 = 396.
	names.forEach((name, index) => {
		made[name] = text(`stat_${name}`, index % 2 ? RIGHT : LEFT, top + (index >> 1) * 56, size);
		content.addControl(made[name]);
	});
	return made;
}
