// The account's three slots: a figure in each, the attributes of the chosen one, and what can be done with it.

import type { CharacterRecord, Stat } from "../data/character-record";
import { characterData } from "../data/jobs";
import type { Container, Control, Image, Rectangle, TextBlock } from "../engine/gui";
import { drawCrisp } from "../engine/gui-images";
import { fitText, type TextLayoutLabel, textLabel } from "../kit/text-layout";
import { type Arrangement, arrange, box, dress, type Look, line, panel, picture, place } from "../kit/window-kit";
import { spriteParser } from "../sprites/sprite-parser";
import { factsOf } from "./character-facts";
import { type CharacterScreens, SLOTS } from "./characters";
import { BAND, BUTTON, FAINT_INK, framed, groundShade, rule, TELLS, VALUE_INK } from "./look";

declare module "./characters" {
	interface CharacterScreens {
		charSelectContainer?: Rectangle;
		charAccountTitle?: TextLayoutLabel;
		slotCards: { card: Rectangle; content: Container }[];
		enterBtn?: Rectangle;
		enterBtnTxt?: TextBlock;
		makeBtn?: Rectangle;
		makeTxt?: TextBlock;
		delBtn?: Rectangle;
		delTxt?: TextBlock;
		statContentBox?: Container;
		statEmptyPlaceholder?: TextLayoutLabel;
		statCharName?: TextBlock;
		statCharJob?: TextLayoutLabel;
		statHpTxt?: TextBlock;
		statSpTxt?: TextBlock;
		statZenyTxt?: TextBlock;
		statLocationTxt?: TextBlock;
		statAttrTexts: Partial<Record<Stat, TextBlock>>;
		statCombatTexts: Partial<Record<keyof ReturnType<typeof factsOf>["combat"], TextBlock>>;
		showTitle(text: string, color?: string): void;
		renderCharacterCards(): void;
		selectSlot(slot: number): void;
		updateStatsPanel(): void;
		updateButtonStates(): void;
		buildCharSelectScreen(): void;
		buildRightStatsPanel(): Rectangle;
	}
}

const CARD: Look = { fill: "#ffffff", border: "#b7bdc5", line: 2, round: 20 };
const CHOSEN_CARD: Look = { fill: "#e3edf7", border: "#416786", line: 3, round: 20 };
const DIMMED: Look = { fill: "#eceff2", border: "#b7bdc5", line: 2, round: 14 };
const ENTER: Look = { fill: "#e3eee5", border: "#8eaa97" };
const MAKE: Look = { fill: "#dce8f3", border: "#3e5265" };
const DELETE: Look = { fill: "#f0dfdf", border: "#ac7373" };

const CARD_SIZE = { width: 390, height: 700 };
const PANEL_SIZE = { width: 605, height: 740 };
const LOCATION_WIDTH = 280;
/** One step of a figure that turns round to show itself. */
const TURN_MS = 130;
const DIRECTIONS = 8;

export function installCharacterList(screens: CharacterScreens): void {
	screens.slotCards = [];
	screens.statAttrTexts = {};
	screens.statCombatTexts = {};
	const figures: (Image | undefined)[] = [];
	let turning: ReturnType<typeof setInterval> | undefined;

	const figureOf = async (record: CharacterRecord, direction: number): Promise<string> => {
		const jobs = characterData;
		const job = jobs.renderJob(record.class, jobs.jobName(record), record.clothColor, record.effectState);
		const { gender, hairStyle, hairColor } = record;
		return spriteParser.getCharacterPreviewDataUri(gender, hairStyle, hairColor, direction, job);
	};

	function showFigure(image: Image, record: CharacterRecord, direction: number): Promise<void> {
		return figureOf(record, direction).then(
			(source) => {
				if (figures.includes(image)) image.source = source;
			},
			(error) => console.error("[SLOT_CARD] Error updating card sprite:", error),
		);
	}

	/** A figure that is chosen turns round once and looks at the player again. */
	async function turnRound(slot: number): Promise<void> {
		clearInterval(turning);
		const image = figures[slot];
		const record = screens.characters[slot];
		if (!image || !record) return;
		try {
			const views = await Promise.all(
				Array.from({ length: DIRECTIONS }, (_, direction) => figureOf(record, direction)),
			);
			if (figures[slot] !== image || screens.selectedCharIndex !== slot) return;
			let direction = 0;
			clearInterval(turning);
			turning = setInterval(() => {
				direction = (direction + 1) % DIRECTIONS;
				if (figures[slot] === image) image.source = views[direction]!;
				if (direction === 0 || figures[slot] !== image) clearInterval(turning);
			}, TURN_MS);
		} catch {
			// A figure that can't be drawn has been told of when its card was filled.
		}
	}

	screens.showTitle = (text, color = TELLS.title) => {
		if (!screens.charAccountTitle) return;
		screens.charAccountTitle.color = color;
		screens.charAccountTitle.text = text;
	};

	screens.renderCharacterCards = () => {
		clearInterval(turning);
		screens.slotCards.forEach((slot, index) => {
			slot.content.dispose();
			slot.content = box(`slotContent${index}`, {});
			slot.content.isHitTestVisible = false;
			slot.card.addControl(slot.content);
			dress(slot.card, index === screens.selectedCharIndex ? CHOSEN_CARD : CARD);
			const record = screens.characters[index];
			figures[index] = undefined;
			if (record) {
				const image = drawCrisp(picture(`slotFigure${index}`, null, { width: 315, height: 455 }));
				figures[index] = image;
				slot.content.addControl(groundShade(`slotShade${index}`, { width: 150, height: 38, y: 160 }));
				slot.content.addControl(image);
				void showFigure(image, record, 0);
			} else
				slot.content.addControl(
					screens.createCenteredText(`slotEmpty${index}`, "[ EMPTY SLOT ]", CARD_SIZE.width, 28, FAINT_INK),
				);
		});
	};

	screens.selectSlot = (slot) => {
		screens.selectedCharIndex = slot;
		screens.slotCards.forEach(({ card }, index) => {
			dress(card, index === slot ? CHOSEN_CARD : CARD);
		});
		screens.updateStatsPanel();
		screens.updateButtonStates();
	};

	screens.updateStatsPanel = () => {
		const record = screens.selected;
		if (!screens.statContentBox || !screens.statEmptyPlaceholder) return;
		screens.statContentBox.isVisible = Boolean(record);
		screens.statEmptyPlaceholder.isVisible = !record;
		if (!record) {
			screens.statEmptyPlaceholder.color = screens.listFailure ? TELLS.error : FAINT_INK;
			screens.statEmptyPlaceholder.text = screens.listFailure
				? `Senarai watak gagal dimuatkan.\n${screens.listFailure}`
				: "[ EMPTY CHARACTER SLOT ]\n\nTekan [+ MAKE CHAR] untuk mencipta watak.";
			return;
		}
		const facts = factsOf(record);
		screens.statCharName!.text = fitText(record.name, PANEL_SIZE.width - 50, 44);
		const job = characterData.jobName(record);
		screens.statCharJob!.text = `Job: ${job} (Base Lv. ${facts.baseLv} / Job Lv. ${facts.jobLv})`;
		screens.statHpTxt!.text = `HP: ${facts.hp}`;
		screens.statSpTxt!.text = `SP: ${facts.sp}`;
		screens.statZenyTxt!.text = `ZENY: ${facts.zeny}`;
		const location = fitText(`LOC: ${facts.place}`, LOCATION_WIDTH - 16, 27);
		screens.updateCenteredPadding(screens.statLocationTxt!, location, LOCATION_WIDTH, 27);
		screens.statLocationTxt!.color = facts.outside ? "#765b24" : "#2e6b42";
		for (const [stat, text] of Object.entries(screens.statAttrTexts))
			text.text = `${stat.toUpperCase()} : ${facts.stats[stat as Stat]} + 0`;
		for (const [value, text] of Object.entries(screens.statCombatTexts))
			text.text = facts.combat[value as keyof typeof facts.combat];
	};

	screens.updateButtonStates = () => {
		if (!screens.enterBtn) return;
		const occupied = Boolean(screens.selected);
		const show = (button: Rectangle, label: TextBlock, active: boolean, look: Look): void => {
			dress(button, active ? look : DIMMED);
			label.color = active ? VALUE_INK : FAINT_INK;
		};
		// Until the list has come nobody can enter, and the button shows it.
		show(screens.enterBtn, screens.enterBtnTxt!, occupied && !screens.isLoading, ENTER);
		show(screens.makeBtn!, screens.makeTxt!, !occupied, MAKE);
		show(screens.delBtn!, screens.delTxt!, occupied, DELETE);
		const label = screens.isEnteringGame ? "ENTERING..." : occupied ? "ENTER GAME" : "SELECT CHARACTER";
		screens.updateCenteredPadding(screens.enterBtnTxt!, label, 360, 32);
		if (screens.isEnteringGame) screens.enterBtnTxt!.color = TELLS.underWay;
	};

	screens.buildCharSelectScreen = () => {
		const window = framed("charSelectWindow", {}, 72);
		window.isVisible = false;
		screens.charSelectContainer = window;
		screens.adt!.addControl(window);
		const title = textLabel("charAccountTitle", 1940, 72, 28, TELLS.title);
		screens.charAccountTitle = title;
		window.addControl(title);

		screens.slotCards = Array.from({ length: SLOTS }, (_, slot) => {
			const card = panel(`slotCard${slot}`, {}, CARD);
			const content = box(`slotContent${slot}`, {});
			card.addControl(content);
			screens.bindResponsiveButton(card, () => {
				screens.hasChosen = true;
				screens.selectSlot(slot);
				void turnRound(slot);
			});
			window.addControl(card);
			return { card, content };
		});
		const stats = screens.buildRightStatsPanel();
		window.addControl(stats);

		const button = (name: string, text: string, width: number, size: number, action: () => void) => {
			const made = box(name, { width, height: 70 }, DIMMED);
			const label = screens.createCenteredText(`${name}Label`, text, width, size);
			made.addControl(label);
			screens.bindResponsiveButton(made, action);
			window.addControl(made);
			return [made, label] as const;
		};
		/** Once a character is on its way, nothing else may happen to the list. */
		const unlessEntering = (action: () => void) => (): void => {
			if (!screens.isEnteringGame) action();
		};
		[screens.enterBtn, screens.enterBtnTxt] = button("enterButton", "ENTER GAME", 360, 32, () =>
			screens.enterSelectedCharacter(),
		);
		[screens.makeBtn, screens.makeTxt] = button(
			"makeButton",
			"+ MAKE CHAR",
			270,
			30,
			unlessEntering(() => {
				if (!screens.selected) screens.openCharCreation(screens.selectedCharIndex);
			}),
		);
		[screens.delBtn, screens.delTxt] = button(
			"deleteButton",
			"DELETE",
			220,
			30,
			unlessEntering(() => {
				if (screens.selected) screens.showDeleteConfirmation(screens.selectedCharIndex, screens.selected.name);
			}),
		);
		const [back] = button(
			"backButton",
			"LOGOUT / BACK",
			260,
			28,
			unlessEntering(() => {
				window.isVisible = false;
				(globalThis.HV_LoginUI ?? globalThis.HVLoginUI)?.showScreen("login");
			}),
		);
		dress(back, BUTTON);

		const { enterBtn, makeBtn, delBtn } = screens;
		const cards = screens.slotCards.map(({ card }) => card);
		arrange(
			screens.adt!,
			window,
			wideList(title, cards, stats, [enterBtn, makeBtn!, delBtn!, back]),
			tallList(title, cards, stats, [enterBtn, makeBtn!, delBtn!, back]),
		);
		screens.updateStatsPanel();
		screens.updateButtonStates();
	};

	screens.buildRightStatsPanel = () => {
		const made = panel("statsPanel", PANEL_SIZE, { fill: "#fffdf7", border: "#cfa678", line: 2, round: 20 });
		const header = box("statsHeader", { top: 0, height: 58 }, { fill: BAND, round: 18 });
		header.addControl(
			screens.createCenteredText("statsTitle", "CHARACTER ATTRIBUTES & STATUS", PANEL_SIZE.width, 27, TELLS.title),
		);
		made.addControl(header);

		const content = box("statsContent", {});
		screens.statContentBox = content;
		made.addControl(content);
		const put = <T extends Control>(control: T): T => {
			content.addControl(control);
			return control;
		};
		const [left, right] = [24, 312];
		const text = (name: string, x: number, top: number, size: number, color?: string): TextBlock =>
			put(line(name, "", { left: x, top, width: right - left - 8, height: 44 }, size, color));
		screens.statCharName = put(line("statName", "", { left, top: 70, width: 557, height: 58 }, 44, TELLS.title));
		screens.statCharJob = put(place(textLabel("statJob", 557, 70, 27), { left, top: 130, width: 557, height: 70 }));
		put(rule("statRule1", { top: 210, width: 557 }));
		screens.statHpTxt = text("statHp", left, 222, 27, "#a3473f");
		screens.statSpTxt = text("statSp", left, 268, 27, TELLS.information);
		screens.statZenyTxt = text("statZeny", right, 222, 27, "#8a5a1c");
		const badge = put(
			box("statLocation", { left: right - 12, top: 270, width: LOCATION_WIDTH, height: 42 }, { fill: BAND, round: 21 }),
		);
		screens.statLocationTxt = screens.createCenteredText("statLocationText", "", LOCATION_WIDTH, 27);
		badge.addControl(screens.statLocationTxt);
		put(rule("statRule2", { top: 326, width: 557 }));
		const rows = <K extends string>(names: [K, K][], top: number, step: number, size: number) =>
			Object.fromEntries(
				names.flatMap((pair, row) =>
					pair.map((name, column) => [name, text(`stat_${name}`, column ? right : left, top + row * step, size)]),
				),
			) as Record<K, TextBlock>;
		screens.statAttrTexts = rows<Stat>(
			[
				["str", "int"],
				["agi", "dex"],
				["vit", "luk"],
			],
			340,
			56,
			32,
		);
		put(rule("statRule3", { top: 518, width: 557 }));
		screens.statCombatTexts = rows(
			[
				["atk", "matk"],
				["def", "flee"],
				["hit", "crit"],
			],
			534,
			56,
			28,
		);

		const empty = textLabel("statsEmpty", 555, 156, 28, FAINT_INK, true);
		screens.statEmptyPlaceholder = empty;
		made.addControl(place(empty, { width: 555, height: 156 }));
		return made;
	};
}

type Buttons = [enter: Control, make: Control, remove: Control, back: Control];

function wideList(title: Control, cards: Control[], stats: Control, [enter, make, remove, back]: Buttons): Arrangement {
	const button = { height: 70, bottom: 17 };
	return {
		width: 2000,
		height: 940,
		parts: [
			[title, { left: 30, top: 20, width: 1940, height: 72 }],
			...cards.map((card, slot): [Control, object] => [card, { ...CARD_SIZE, left: 30 + slot * 418, top: 96 }]),
			[stats, { ...PANEL_SIZE, right: 25, top: 96 }],
			[enter, { ...button, left: 30, width: 360 }],
			[make, { ...button, left: 415, width: 270 }],
			[remove, { ...button, left: 710, width: 220 }],
			[back, { ...button, right: 30, width: 260 }],
		],
	};
}

/** For a phone held upright: the cards in a row, the attributes below them, everything larger. */
function tallList(title: Control, cards: Control[], stats: Control, [enter, make, remove, back]: Buttons): Arrangement {
	const button = { height: 70, scale: 1.6 };
	return {
		width: 1140,
		height: 2230,
		parts: [
			[title, { left: 30, top: 8, width: 1080, height: 72 }],
			...cards.map((card, slot): [Control, object] => [
				card,
				{ width: 390, height: 700, scale: 0.9, left: 24 + slot * 371, top: 100 },
			]),
			[stats, { ...PANEL_SIZE, scale: 1.6, top: 756 }],
			[enter, { ...button, left: 43, width: 360, bottom: 160 }],
			[make, { ...button, right: 43, width: 270, bottom: 160 }],
			[remove, { ...button, left: 43, width: 220, bottom: 28 }],
			[back, { ...button, right: 43, width: 260, bottom: 28 }],
		],
	};
}
