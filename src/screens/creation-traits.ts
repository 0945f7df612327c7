// What a new character is called, where it begins and how its ten points lie on each pair of stats.

import type { Stat } from "../data/character-record";
import type { Rectangle, TextBlock } from "../engine/gui";
import { THUMB } from "../kit/slim";
import { askText } from "../kit/text-input";
import { textLabel } from "../kit/text-layout";
import { box, line, type Place, panel, type Standing, writeWhole } from "../kit/window-kit";
import type { CharacterScreens } from "./characters";
import { BAND, CALL, FIELD, TELLS } from "./look";
import { cleanName, NAMES, START_MAP } from "./new-character";
import { drawPreset, STAT_ROWS, shiftStat } from "./stat-axes";

/**
 * Merged into the type of the character screens; installCreationTraits fills in the functions, and
 * building the panel supplies the texts.
 */
declare module "./characters" {
	interface CharacterScreens {
		randomNames: readonly string[];
		nameDisplayTxt?: TextBlock;
		/**
		 * Partial because it is empty until statRows has made the badges.
		 */
		statValueTexts: Partial<Record<Stat, TextBlock>>;
		modifyStatAxis(key: Stat, delta: number): void;
		rollClassicStats(): void;
		updateStatDisplays(): void;
		/** Adds to `parts` what stands elsewhere on a screen held upright. */
		buildCreateTraits(cancel: () => void, parts: Standing[]): Rectangle;
	}
}

export const TRAITS = { width: 1040, height: 830 };
export const SLIM_TRAITS = { width: 728, height: 846 };
const BADGE = 65;
/** A name has this much on every screen, so it stays whole when a phone is turned. */
const NAME_ROOM = 468;

export function installCreationTraits(screens: CharacterScreens): void {
	screens.randomNames = NAMES;
	screens.statValueTexts = {};

	// shiftStat's result is compared by identity: the same object back means that nothing moved
	// and nothing is redrawn. A change must therefore come as a new object, or the badges would
	// keep the old numbers.
	screens.modifyStatAxis = (key, delta) => {
		const { stats } = screens.createState;
		screens.createState.stats = shiftStat(stats, key, delta);
		if (screens.createState.stats !== stats) screens.updateStatDisplays();
	};

	screens.rollClassicStats = () => {
		screens.createState.stats = drawPreset(Math.random());
		screens.updateStatDisplays();
	};

	// Goes through the badges that exist, so it does nothing before the panel is built. Each
	// number is centred anew, as its width can change.
	screens.updateStatDisplays = () => {
		for (const [key, text] of Object.entries(screens.statValueTexts))
			screens.updateCenteredPadding(text, String(screens.createState.stats[key as Stat]), BADGE, 28);
	};

	// Builds the rows, hangs them in the panel and adds their places to `parts`. The controls
	// inside a stat row are put into `parts` by statRows itself, because they belong to their row
	// and not to the panel.
	screens.buildCreateTraits = (cancel, parts) => {
		const made = panel("createTraits", TRAITS, { fill: "#fffdf7", border: "#cfa678", line: 2, round: 20 });
		const left = { left: 30, bottom: 18, width: 340, height: 78 };
		const right = { right: 30, bottom: 18, width: 600, height: 78 };
		const stop = screens.button("createCancel", "CANCEL", left, 32, cancel);
		// Looked up at the press, so saveCreatedCharacter may be set after this panel is built.
		const create = (): void => screens.saveCreatedCharacter();
		const rows: Standing[] = [
			...nameRow(screens),
			...startRow(screens),
			...statRows(screens, parts),
			[stop, left, { left: 16, bottom: 12, width: 220, height: THUMB }],
			[
				screens.button("createCharacter", "CREATE CHARACTER", right, 32, create, CALL),
				right,
				{ right: 16, bottom: 12, width: 464, height: THUMB },
			],
		];
		for (const [part] of rows) made.addControl(part);
		parts.push(...rows);
		return made;
	};
}

const heading = (text: string): TextBlock => line(text, text, {}, 27, TELLS.title);

function nameRow(screens: CharacterScreens): Standing[] {
	const field = box("createNameBox", {}, FIELD);
	// Typed and random names both pass through here, which keeps the state, the field and the tag
	// over the figure the same. The tag is made by buildCreateLooks, so that must have run before
	// a name is set.
	const setName = (name: string): void => {
		screens.createState.name = name;
		// 468 is the narrower field's 516 less 24 on either side.
		writeWhole(screens.nameDisplayTxt!, name, NAME_ROOM, 34);
		screens.tagFigure(name);
	};
	screens.nameDisplayTxt = line("createName", "", {}, 34);
	screens.nameDisplayTxt.paddingLeft = "24px";
	field.addControl(screens.nameDisplayTxt);
	screens.bindResponsiveButton(field, () =>
		askText("Masukkan Nama Watak:", screens.createState.name, (text) => {
			// A text of which nothing is left after cleaning is dropped, and the former name
			// stays.
			const cleaned = cleanName(text);
			if (cleaned) setName(cleaned);
		}),
	);
	const beside = { right: 30, top: 52, width: 200, height: 70 };
	const random = screens.button("randomName", "RANDOM", beside, 28, () => {
		const base = NAMES[Math.floor(Math.random() * NAMES.length)]!;
		// The number runs from 10 to 99, so it has two digits each time: 0 to 89 from the draw,
		// plus 10.
		setName(`${base}_${Math.floor(Math.random() * 90) + 10}`);
	});
	return [
		[
			heading("CHARACTER NAME"),
			{ left: 30, top: 10, width: 980, height: 40 },
			{ left: 16, top: 4, width: 600, height: 40 },
		],
		[field, { left: 30, top: 52, width: 760, height: 70 }, { left: 16, top: 44, width: 516, height: THUMB }],
		[random, beside, { right: 16, top: 44, width: 168, height: THUMB }],
	];
}

/**
 * Shows the place without offering a choice. On an upright screen it moves from beside its heading
 * to the line below it.
 */
function startRow(screens: CharacterScreens): Standing[] {
	const place = box("startPlace", {}, { fill: BAND, round: 22 });
	place.addControl(screens.createCenteredText("startPlaceText", `South Dovezave (${START_MAP})`, 600, 27, "#765b24"));
	const title = { left: 30, top: 132, width: 360, height: 44 };
	return [
		[heading("STARTING LOCATION :"), title, { ...title, left: 16, top: 136 }],
		[place, { right: 30, top: 132, width: 600, height: 44 }, { top: 178, width: 600, height: 44 }],
	];
}

/** On a screen held upright each stat stands beside its partner: what one gains, the other loses. */
function statPlace(index: number): Place {
	const { key, partner } = STAT_ROWS[index]!;
	const row = Math.min(
		index,
		STAT_ROWS.findIndex((one) => one.key === partner),
	);
	const isFirst = STAT_ROWS[row]!.key === key;
	return { [isFirst ? "left" : "right"]: 8, top: 328 + row * 138, width: 352, height: 132 };
}

function statRows(screens: CharacterScreens, parts: Standing[]): Standing[] {
	const roll = { right: 30, top: 184, width: 200, height: 50 };
	// Begins afresh, so that updateStatDisplays doesn't write to the badges of a panel built
	// before.
	screens.statValueTexts = {};
	const title = textLabel("attributes", 760, 70, 27, TELLS.title);
	title.text = "ATTRIBUTES (Classic HV 3-Axis Balance: Sum = 10)";
	return [
		[title, { left: 30, top: 192, width: 760, height: 70 }, { left: 16, top: 238, width: 480, height: 70 }],
		[
			screens.button("rollStats", "ROLL STATS", roll, 27, () => screens.rollClassicStats()),
			roll,
			{ right: 16, top: 230, width: 200, height: THUMB },
		],
		...STAT_ROWS.map(({ key, name, partner }, index): Standing => {
			const row = box(`row_${key}`, {}, { fill: "#f8ecd6", round: 14 });
			const label = line(`${key}Name`, `${name} / ${partner.toUpperCase()}`, {}, 28);
			const badge = box(`${key}Badge`, {}, { fill: "#ffffff", round: 12 });
			// The "9" stands until updateStatDisplays is called; building the panel doesn't do
			// that.
			const value = screens.createCenteredText(`${key}Value`, "9", BADGE, 28);
			screens.statValueTexts[key] = value;
			badge.addControl(value);
			// Makes one of the two buttons of a stat. Each asks for a change of one point by its
			// own stat's key and leaves the partner's share to shiftStat.
			const step = (side: string, sign: string, right: number, slim: Place, by: 1 | -1): Standing => {
				const at = { right, width: 110, height: 50 };
				const change = screens.button(`${key}${side}`, sign, at, 34, () => screens.modifyStatAxis(key, by));
				return [change, at, { ...slim, bottom: 4, width: 132, height: THUMB }];
			};
			// Counted from the right edge, "+" takes 8 to 118, the badge 136 to 201 and "-" 218 to
			// 328, so the number stands between its buttons.
			const inRow: Standing[] = [
				[label, { left: 22, width: 600, height: 54 }, { left: 6, top: 0, width: 352, height: 40, scale: 0.96 }],
				step("Less", "-", 218, { left: 4 }, -1),
				step("More", "+", 8, { right: 4 }, 1),
				[badge, { right: 136, width: BADGE, height: 50 }, { bottom: 4, width: BADGE, height: THUMB }],
			];
			// Hung in the row, so they move with it; their places count within the row.
			for (const [part] of inRow) row.addControl(part);
			parts.push(...inRow);
			return [row, { top: 240 + index * 62, width: 980, height: 54 }, statPlace(index)];
		}),
	];
}
