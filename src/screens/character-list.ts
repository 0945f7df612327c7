// The account's three slots: a figure in each, the attributes of the chosen one, and what can be done with it.

import type { CharacterRecord } from "../data/character-record";
import { characterData } from "../data/jobs";
import type { Container, Control, Image, Rectangle, TextBlock } from "../engine/gui";
import { drawCrisp } from "../engine/gui-images";
import type { TextButton } from "../kit/buttons";
import type { TextLayoutLabel } from "../kit/text-layout";
import { type Arrangement, arrange, box, dress, type Look, panel, picture } from "../kit/window-kit";
import { spriteParser } from "../sprites/sprite-parser";
import { type CharacterScreens, SLOTS } from "./characters";
import { FAINT_INK, framed, groundShade, notice, TELLS, VALUE_INK } from "./look";
import { PANEL_SIZE } from "./stats-panel";

/**
 * The optional members stay undefined until `buildCharSelectScreen` has run. That is why
 * `showTitle` and `updateButtonStates` return quietly when their controls are not there yet.
 */
declare module "./characters" {
	interface CharacterScreens {
		charSelectContainer?: Rectangle;
		charAccountTitle?: TextLayoutLabel;
		slotCards: { card: Rectangle; content: Container }[];
		enterBtn?: TextButton;
		enterBtnTxt?: TextBlock;
		makeBtn?: TextButton;
		makeTxt?: TextBlock;
		delBtn?: TextButton;
		delTxt?: TextBlock;
		showTitle(text: string, color?: string): void;
		renderCharacterCards(): void;
		selectSlot(slot: number): void;
		updateButtonStates(): void;
		buildCharSelectScreen(): void;
	}
}

const CARD: Look = { fill: "#ffffff", border: "#b7bdc5", line: 2, round: 20 };
const CHOSEN_CARD: Look = { fill: "#e3edf7", border: "#416786", line: 3, round: 20 };
const DIMMED: Look = { fill: "#eceff2", border: "#b7bdc5", line: 2, round: 14 };
const ENTER: Look = { fill: "#e3eee5", border: "#8eaa97" };
const MAKE: Look = { fill: "#dce8f3", border: "#3e5265" };
const DELETE: Look = { fill: "#f0dfdf", border: "#ac7373" };

/**
 * The size in the wide window, and also the width in which "[ EMPTY SLOT ]" is centred. `tallList`
 * keeps the 390 but gives the cards a height of its own.
 */
const CARD_SIZE = { width: 390, height: 700 };

/**
 * `buildCharSelectScreen` runs first and makes the cards, panel and buttons once. After that
 * `renderCharacterCards` refills the cards from `characters`, and `selectSlot` moves the highlight
 * and brings the panel and buttons into line. The index of a card in `slotCards` is also its index
 * in `characters`.
 */
export function installCharacterList(screens: CharacterScreens): void {
	screens.slotCards = [];

	screens.showTitle = (text, color = TELLS.title) => {
		if (!screens.charAccountTitle) return;
		screens.charAccountTitle.color = color;
		screens.charAccountTitle.text = text;
	};

	screens.renderCharacterCards = () => {
		screens.slotCards.forEach((slot, index) => {
			// Only the content is thrown away. The card itself stays, because the press handler
			// from `slotCard` and its place in the window's arrangement hang on it.
			slot.content.dispose();
			slot.content = box(`slotContent${index}`, {});
			// The content lies over the card and would otherwise catch the pointer. Letting
			// presses through keeps the whole card selectable.
			slot.content.isHitTestVisible = false;
			slot.card.addControl(slot.content);
			dress(slot.card, index === screens.selectedCharIndex ? CHOSEN_CARD : CARD);
			const record = screens.characters[index];
			if (record) {
				const image = drawCrisp(picture(`slotFigure${index}`, null, { width: 315, height: 455 }));
				// Added before the figure so that the figure is drawn over its shadow.
				slot.content.addControl(groundShade(`slotShade${index}`, { width: 150, height: 38, y: 160 }));
				slot.content.addControl(image);
				showFigure(image, record);
			} else
				slot.content.addControl(
					screens.createCenteredText(`slotEmpty${index}`, "[ EMPTY SLOT ]", CARD_SIZE.width, 28, FAINT_INK),
				);
		});
	};

	// Changes the cards' dress without refilling them, so choosing a slot does not have the
	// figures made again. Callers that have changed `characters` must call `renderCharacterCards`
	// as well.
	screens.selectSlot = (slot) => {
		screens.selectedCharIndex = slot;
		screens.slotCards.forEach(({ card }, index) => {
			dress(card, index === slot ? CHOSEN_CARD : CARD);
		});
		screens.updateStatsPanel();
		screens.updateButtonStates();
		globalThis.GameplayTest?.expectCharacter?.(screens.selected);
	};

	screens.updateButtonStates = () => {
		const { enterBtn, makeBtn, delBtn } = screens;
		if (!enterBtn || !makeBtn || !delBtn) return;
		// Entering and deleting need a character, making one needs an empty slot, so the make
		// button is lit exactly when the other two are dimmed. This changes looks only: a dimmed
		// button can still be pressed, and the actions check the slot themselves.
		const occupied = Boolean(screens.selected);
		const show = (button: TextButton, active: boolean, look: Look): void =>
			button.wear({ ...(active ? look : DIMMED), ink: active ? VALUE_INK : FAINT_INK });
		show(enterBtn, occupied, ENTER);
		show(makeBtn, !occupied, MAKE);
		show(delBtn, occupied, DELETE);
		// Also takes back the "ENTERING..." that `enterSelectedCharacter` writes, once an entry
		// has been refused.
		enterBtn.say(occupied ? "ENTER GAME" : "SELECT CHARACTER");
	};

	screens.buildCharSelectScreen = () => {
		const window = framed("charSelectWindow", {}, 72);
		window.isVisible = false;
		screens.charSelectContainer = window;
		screens.adt!.addControl(window);
		const title = notice("charAccountTitle", 1940, 72, 28, TELLS.title, false);
		// The title sets its parts apart with double blanks around the bars.
		title.keepsBlanks = true;
		screens.charAccountTitle = title;
		screens.slotCards = Array.from({ length: SLOTS }, (_, slot) => slotCard(screens, slot));
		const cards = screens.slotCards.map(({ card }) => card);
		const stats = screens.buildRightStatsPanel();
		const buttons = listButtons(screens);
		for (const part of [title, ...cards, stats, ...buttons]) window.addControl(part);
		const head: Head = [title, window.getChildByName("charSelectWindowBand")!];
		arrange(screens.adt!, window, wideList(head, cards, stats, buttons), tallList(head, cards, stats, buttons));
		// Has to come after the panel and `listButtons`: until the three buttons are set,
		// `updateButtonStates` does nothing. It puts them in the state for an empty slot before a
		// list has arrived.
		screens.updateStatsPanel();
		screens.updateButtonStates();
	};
}

/** A picture whose card has been filled anew meanwhile is seen nowhere. */
function showFigure(image: Image, record: CharacterRecord): void {
	const job = characterData.renderJob(
		record.class,
		characterData.jobName(record),
		record.clothColor,
		record.effectState,
	);
	const { gender, hairStyle, hairColor } = record;
	// The card is already on show while this runs, and the figure appears when its source arrives.
	// A failure is only logged, which leaves that card with its shadow and no figure and the other
	// slots untouched.
	spriteParser.getCharacterPreviewDataUri(gender, hairStyle, hairColor, 0, job).then(
		(source) => {
			image.source = source;
		},
		(error) => console.error("[SLOT_CARD] Error updating card sprite:", error),
	);
}

function slotCard(screens: CharacterScreens, slot: number): CharacterScreens["slotCards"][number] {
	const card = panel(`slotCard${slot}`, {}, CARD);
	const content = box(`slotContent${slot}`, {});
	card.addControl(content);
	// The handler holds the slot number, not a character, so it stays right when another list
	// fills the cards.
	screens.bindResponsiveButton(card, () => screens.selectSlot(slot));
	return { card, content };
}

function listButtons(screens: CharacterScreens): Buttons {
	const make = (): void => {
		// Asked at the moment of the press, because the button remains pressable when dimmed and a
		// new list may have filled the slot.
		if (!screens.selected) screens.openCharCreation(screens.selectedCharIndex);
	};
	const remove = (): void => {
		if (screens.selected) screens.showDeleteConfirmation(screens.selectedCharIndex, screens.selected.name);
	};
	const goBack = (): void => {
		// More than tidying: `hasGoneBack` reads this flag. Hiding the list while a character is
		// entering is what makes `enterSelectedCharacter` give up instead of opening the world.
		screens.charSelectContainer!.isVisible = false;
		(globalThis.HV_LoginUI ?? globalThis.HVLoginUI)?.showScreen("login");
	};
	// Gives a size but no position; `wideList` and `tallList` place the buttons.
	const button = (name: string, text: string, width: number, size: number, action: () => void): TextButton =>
		screens.button(name, text, { width, height: 70 }, size, action);
	screens.enterBtn = button("enterButton", "ENTER GAME", 360, 32, () => screens.enterSelectedCharacter());
	screens.makeBtn = button("makeButton", "+ MAKE CHAR", 270, 30, make);
	screens.delBtn = button("deleteButton", "DELETE", 220, 30, remove);
	screens.enterBtnTxt = screens.enterBtn.label;
	screens.makeTxt = screens.makeBtn.label;
	screens.delTxt = screens.delBtn.label;
	// The order must match `Buttons`. The arrangements unpack it by position, and as all four are
	// controls the compiler would not notice a swap.
	return [screens.enterBtn, screens.makeBtn, screens.delBtn, button("backButton", "LOGOUT / BACK", 260, 28, goBack)];
}

type Buttons = [enter: Control, make: Control, remove: Control, back: Control];
type Head = [title: Control, band: Control];

function wideList(
	[title, band]: Head,
	cards: Control[],
	stats: Control,
	[enter, make, remove, back]: Buttons,
): Arrangement {
	// Shared by the bottom row. Above it the cards stand 418 apart, which is 390 of card and 28 of
	// gap: their left edges are at 30, 448 and 866, and the third ends at 1256.
	const button = { height: 70, bottom: 17 };
	return {
		width: 2000,
		height: 940,
		parts: [
			[band, { top: 10, height: 58 }],
			[title, { left: 30, top: 3, width: 1940, height: 72 }],
			...cards.map((card, slot): [Control, object] => [card, { ...CARD_SIZE, left: 30 + slot * 418, top: 76 }]),
			[stats, { ...PANEL_SIZE, right: 25, top: 76 }],
			[enter, { ...button, left: 30, width: 360 }],
			[make, { ...button, left: 415, width: 270 }],
			[remove, { ...button, left: 710, width: 220 }],
			[back, { ...button, right: 30, width: 260 }],
		],
	};
}

/** For a phone held upright: the cards in a row, the attributes below them, everything larger. The title takes two lines. */
function tallList(
	[title, band]: Head,
	cards: Control[],
	stats: Control,
	[enter, make, remove, back]: Buttons,
): Arrangement {
	// Two columns, as wide together as the cards.
	const left = { left: 24, width: 360, height: 92, scale: 1.6 };
	// Scaled by 1.6, the left column is 576 wide and ends at 600; the right one is about 501 wide
	// and begins near 616. The outer margins of 24 and 23 match those of the card row.
	const right = { right: 23, width: 313, height: 92, scale: 1.6 };
	// At 0.9 a card is 351 by 477. Steps of 371 leave gaps of 20, the third card ends at 1117, and
	// the row ends at 601, just above the panel at 624. The buttons are about 147 high, so the
	// lower row reaches 161 and the upper one starts at 170 from the bottom. Changing a scale
	// means working these out again.
	return {
		width: 1140,
		height: 2294,
		parts: [
			[band, { top: 10, height: 90 }],
			[title, { left: 30, top: 19, width: 1080, height: 72 }],
			...cards.map((card, slot): [Control, object] => [
				card,
				{ width: 390, height: 530, scale: 0.9, left: 24 + slot * 371, top: 124 },
			]),
			[stats, { ...PANEL_SIZE, scale: 1.8, top: 624 }],
			[enter, { ...left, bottom: 170 }],
			[make, { ...right, bottom: 170 }],
			[remove, { ...left, bottom: 14 }],
			[back, { ...right, bottom: 14 }],
		],
	};
}
