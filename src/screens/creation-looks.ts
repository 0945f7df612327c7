// How a new character looks: a figure that can be turned, its sex and its hair.

import type { Image, Rectangle, TextBlock } from "../engine/gui";
import { drawCrisp } from "../engine/gui-images";
import type { Sized } from "../kit/buttons";
import { THUMB } from "../kit/slim";
import { fitText } from "../kit/text-layout";
import { box, dress, type Look, panel, picture, type Standing } from "../kit/window-kit";
import { Era } from "../shell/era";
import { DIRECTIONS } from "../sprites/figure-sheet";
import { spriteParser } from "../sprites/sprite-parser";
import type { CharacterScreens } from "./characters";
import { FIELD, groundShade, TELLS, VALUE_INK } from "./look";
import { type CreateState, HAIR_COLORS, HAIR_STYLES } from "./new-character";

/**
 * Merged into the type of the character screens. installCreationLooks sets the lists and
 * functions, and buildCreateLooks makes the controls, which the other functions take for granted
 * with `!`.
 */
declare module "./characters" {
	interface CharacterScreens {
		/** Which way the figure looks: 0 is at the player, and on clockwise. */
		createDirection: number;
		hairStyles: readonly string[];
		hairColors: readonly string[];
		previewNameTag?: TextBlock;
		createPreviewSprite?: Image;
		genderBtnMale?: Rectangle;
		genderBtnFemale?: Rectangle;
		hairStyleLabel?: TextBlock;
		hairColorLabel?: TextBlock;
		updateCreatePreview(): void;
		/** Writes over the figure who it is. */
		tagFigure(text: string): void;
		showLookChoices(): void;
		/** Adds to `parts` what stands elsewhere on a screen held upright. */
		buildCreateLooks(parts: Standing[]): Rectangle;
	}
}

/**
 * Both turns are positive steps. Going back by one is written as DIRECTIONS - 1, because a
 * remainder of a negative number would be negative in JavaScript; with 8 directions, 0 + 7 gives
 * 7.
 */
const LEFT = 1;
const RIGHT = DIRECTIONS - 1;
/** A finger that travels further turns the figure. */
const DRAG = 30;

export const LOOKS = { width: 880, height: 830 };
/** On a screen held upright the choices stand beside the figure. */
export const SLIM_LOOKS = { width: 728, height: 432 };
const CHOICE = { right: 12, width: 446, height: THUMB };
/**
 * The slim column's four lines start at 56, 148, 240 and 332: the two sexes, then hair style and
 * hair colour.
 */
const choiceTop = (index: number): number => 56 + index * 92;
/**
 * The room for a choice's name between the arrows: 410 less two arrows of 72 with 4 beside each
 * leaves 258.
 */
const PICKER = 250;

const GENDERS = {
	Male: { fill: "#dce8f3", border: "#8da6bb", line: 2 },
	Female: { fill: "#f0e3eb", border: "#b193a4", line: 2 },
} as const;
const NOT_CHOSEN: Look = { fill: "#e6e9ed", border: "#6e7781", line: 1 };

export function installCreationLooks(screens: CharacterScreens): void {
	screens.createDirection = 0;
	screens.hairStyles = HAIR_STYLES;
	screens.hairColors = HAIR_COLORS;
	/** One look of the figure; a picture that comes after the next has been asked for is too late. */
	const look = new Era();

	// The text is cut to the slim panel's 688 on every screen, so it needn't change when the phone
	// is turned, but it is centred in the tag's own width of 880.
	screens.tagFigure = (text) =>
		screens.updateCenteredPadding(screens.previewNameTag!, fitText(text, SLIM_LOOKS.width - 40, 34), LOOKS.width, 34);

	// Asks for a picture of the current state and returns before it comes. A failed request is
	// logged and leaves the previous picture standing.
	screens.updateCreatePreview = () => {
		const { gender, hairStyleIndex, hairColorIndex } = screens.createState;
		screens.tagFigure(`${gender} Novice`);
		const counts = look.begin();
		// The parser is given hair styles counted from 1, while the state counts them from 0;
		// colours and directions pass unchanged.
		spriteParser.getCharacterPreviewDataUri(gender, hairStyleIndex + 1, hairColorIndex, screens.createDirection).then(
			(source) => {
				if (counts()) screens.createPreviewSprite!.source = source;
			},
			(error) => console.error("[CHAR_CREATE] Error generating character preview sprite:", error),
		);
	};

	// Brings the buttons and labels in line with createState without changing it, so it can be
	// called after any change. It needs both buttons and both labels to exist.
	screens.showLookChoices = () => {
		const { gender, hairStyleIndex, hairColorIndex } = screens.createState;
		for (const [one, button] of [
			["Male", screens.genderBtnMale!],
			["Female", screens.genderBtnFemale!],
		] as const) {
			dress(button, one === gender ? GENDERS[one] : NOT_CHOSEN);
			// Relies on the button's text being its first child.
			(button.children[0] as TextBlock).color = one === gender ? VALUE_INK : "#636d77";
		}
		screens.updateCenteredPadding(screens.hairStyleLabel!, HAIR_STYLES[hairStyleIndex]!, PICKER, 27);
		screens.updateCenteredPadding(screens.hairColorLabel!, HAIR_COLORS[hairColorIndex]!, PICKER, 27);
	};

	// Each entry of `parts` holds a control, its usual place and its place on an upright screen.
	// The panel is returned without being attached, and no picture is asked for yet, so the figure
	// stays empty until updateCreatePreview runs.
	screens.buildCreateLooks = (parts) => {
		const made = panel("createLooks", LOOKS, { fill: "#fffdf7", border: "#cfa678", line: 2, round: 20 });
		screens.previewNameTag = screens.createCenteredText("previewTag", "Novice", LOOKS.width, 34, TELLS.title);
		const tag = { top: 12, height: 48 };
		// The tag keeps its width of 880 in the slim panel of 728, so it is shifted by (728 - 880)
		// / 2 = -76, half the difference.
		parts.push([screens.previewNameTag, tag, { ...tag, top: 4, x: (SLIM_LOOKS.width - LOOKS.width) / 2 }]);
		made.addControl(screens.previewNameTag);
		made.addControl(stage(screens, parts));
		const gender = (one: CreateState["gender"], at: Sized, index: number): Rectangle => {
			const chosen = screens.button(`create${one}`, one.toUpperCase(), at, 30, () => choose(screens, { gender: one }));
			parts.push([chosen, at, { ...CHOICE, top: choiceTop(index) }]);
			made.addControl(chosen);
			return chosen;
		};
		screens.genderBtnMale = gender("Male", { left: 20, top: 632, width: 410, height: 78 }, 0);
		screens.genderBtnFemale = gender("Female", { right: 20, top: 632, width: 410, height: 78 }, 1);
		screens.hairStyleLabel = picker(screens, made, parts, { left: 20 }, HAIR_STYLES, "hairStyleIndex");
		screens.hairColorLabel = picker(screens, made, parts, { right: 20 }, HAIR_COLORS, "hairColorIndex");
		// Comes last because it writes to all the controls made above.
		screens.showLookChoices();
		return made;
	};
}

/**
 * The one way by which the buttons here change sex or hair: the state first, then the choices and
 * the figure, which both read it.
 */
function choose(screens: CharacterScreens, change: Partial<CreateState>): void {
	Object.assign(screens.createState, change);
	screens.showLookChoices();
	screens.updateCreatePreview();
}

/** Where the figure stands, to be turned with a finger or a button. */
function stage(screens: CharacterScreens, parts: Standing[]): Rectangle {
	const made = panel("createStage", {}, { fill: "#f6e9d2", round: 18 });
	const shade = groundShade("stageShade", {});
	const figure = drawCrisp(picture("createFigure", null, {}));
	screens.createPreviewSprite = figure;
	parts.push(
		[made, { top: 66, width: 840, height: 550 }, { left: 12, top: 56, width: 250, height: 364 }],
		[shade, { top: 402, width: 190, height: 46 }, { top: 222, width: 105, height: 26 }],
		[figure, { top: 8, width: 340, height: 490 }, { top: 4, width: 187, height: 270 }],
	);
	// Added before the figure, so that the figure is drawn over its shadow.
	made.addControl(shade);
	made.addControl(figure);
	const turn = (steps: number): void => {
		screens.createDirection = (screens.createDirection + steps) % DIRECTIONS;
		screens.updateCreatePreview();
	};
	// Set while a press that began on the stage lasts. A release without it is ignored.
	let draggedFrom: number | undefined;
	made.onPointerDownObservable.add(({ x }) => {
		draggedFrom = x;
	});
	made.onPointerUpObservable.add(({ x }) => {
		if (draggedFrom === undefined) return;
		// Pointer positions are in screen pixels; dividing by the ratio gives the interface's own
		// units, so DRAG means the same on every screen. At a ratio of 0.5, 20 pixels count as 40
		// and turn the figure.
		const travel = (x - draggedFrom) / (screens.adt!.idealRatio || 1);
		// Cleared before turning, so one drag makes one step however far it went.
		draggedFrom = undefined;
		if (Math.abs(travel) > DRAG) turn(travel > 0 ? RIGHT : LEFT);
	});
	for (const [name, label, side, by] of [
		["turnLeft", "< TURN", "left", LEFT],
		["turnRight", "TURN >", "right", RIGHT],
	] as const) {
		const at = { bottom: 16, [side]: 16, width: 190, height: 72 };
		const button = screens.button(name, label, at, 28, () => turn(by));
		parts.push([button, at, { bottom: 4, [side]: 4, width: 118, height: THUMB }]);
		made.addControl(button);
	}
	return made;
}

/** Steps through a list that has no end; gives the text that names the choice. */
function picker(
	screens: CharacterScreens,
	parent: Rectangle,
	parts: Standing[],
	side: { left?: number; right?: number },
	choices: readonly string[],
	field: "hairStyleIndex" | "hairColorIndex",
): TextBlock {
	const made = box(field, {}, FIELD);
	const index = field === "hairStyleIndex" ? 2 : 3;
	parts.push([made, { ...side, top: 728, width: 410, height: 80 }, { ...CHOICE, top: choiceTop(index) }]);
	// Adding the length before the remainder lets the list run round in both directions: from 0
	// back in a list of 5 gives (0 - 1 + 5) % 5 = 4. The index is read at the press, not when the
	// button is made.
	const step = (by: number) => (): void =>
		choose(screens, { [field]: (screens.createState[field] + by + choices.length) % choices.length });
	for (const [name, label, at, by] of [
		["Back", "<", { left: 4 }, -1],
		["On", ">", { right: 4 }, 1],
	] as const) {
		const usual = { ...at, width: 72, height: 68 };
		const button = screens.button(`${field}${name}`, label, usual, 34, step(by));
		parts.push([button, usual, { ...at, width: THUMB, height: 80 }]);
		made.addControl(button);
	}
	const room = box(`${field}Name`, { width: PICKER, height: 60 });
	const label = screens.createCenteredText(`${field}Label`, choices[0]!, PICKER, 27);
	// The name lies over the box between the arrows and must not catch presses.
	room.isHitTestVisible = false;
	room.addControl(label);
	made.addControl(room);
	parent.addControl(made);
	// The label is handed back rather than the box, because showLookChoices writes the chosen name
	// into it.
	return label;
}
