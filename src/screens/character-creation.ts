// Making a character: its name, its looks with a figure that can be turned, and its stats.

import type { Control, Image, Rectangle, TextBlock } from "../engine/gui";
import { drawCrisp } from "../engine/gui-images";
import { askText } from "../kit/text-input";
import { fitText, type TextLayoutLabel, textLabel } from "../kit/text-layout";
import { arrange, box, dress, type Look, line, panel, picture } from "../kit/window-kit";
import { askGateway, messageOf, succeeded } from "../net/gateway-question";
import { Era } from "../shell/era";
import { spriteParser } from "../sprites/sprite-parser";
import type { CharacterScreens } from "./characters";
import { BAND, BUTTON, CALL, FIELD, framed, groundShade, TELLS, VALUE_INK } from "./look";
import { type CreateState, cleanName, HAIR_COLORS, HAIR_STYLES, NAMES, newCharacter, START_MAP } from "./new-character";
import { drawPreset, STAT_ROWS, type StatKey, shiftStat } from "./stat-axes";

declare module "./characters" {
	interface CharacterScreens {
		createState: CreateState;
		/** Which way the figure looks: 0 is at the player, and on clockwise. */
		createDirection: number;
		hairStyles: readonly string[];
		hairColors: readonly string[];
		randomNames: readonly string[];
		statValueTexts: Partial<Record<StatKey, TextBlock>>;
		charCreateContainer?: Rectangle;
		createTitleTxt?: TextLayoutLabel;
		previewNameTag?: TextBlock;
		createPreviewSprite?: Image;
		nameDisplayTxt?: TextBlock;
		genderBtnMale?: Rectangle;
		genderBtnFemale?: Rectangle;
		hairStyleLabel?: TextBlock;
		hairColorLabel?: TextBlock;
		buildCharCreateScreen(): void;
		openCharCreation(slot: number): void;
		updateCreatePreview(): void;
		saveCreatedCharacter(): void;
		modifyStatAxis(key: StatKey, delta: number): void;
		rollClassicStats(): void;
		updateStatDisplays(): void;
	}
}

const DIRECTIONS = 8;
const LEFT = 1;
const RIGHT = DIRECTIONS - 1;
/** A finger that travels further turns the figure. */
const DRAG = 30;

const LOOKS = { width: 880, height: 830 };
const TRAITS = { width: 1040, height: 830 };
const NAME_BOX = 760;
const BADGE = 65;
const PICKER = 250;

const GENDERS = {
	Male: { fill: "#dce8f3", border: "#8da6bb", line: 2 },
	Female: { fill: "#f0e3eb", border: "#b193a4", line: 2 },
} as const;
const NOT_CHOSEN: Look = { fill: "#e6e9ed", border: "#6e7781", line: 1 };

export function installCharacterCreation(screens: CharacterScreens): void {
	screens.createState = newCharacter(0);
	screens.createDirection = 0;
	screens.hairStyles = HAIR_STYLES;
	screens.hairColors = HAIR_COLORS;
	screens.randomNames = NAMES;
	screens.statValueTexts = {};
	/** One look of the figure; a picture that comes after the next has been asked for is too late. */
	const look = new Era();
	/** One stay in this window. */
	const visit = new Era();
	const genderLabels: Partial<Record<"Male" | "Female", TextBlock>> = {};

	const say = (text: string, color: string = TELLS.error): void => {
		screens.createTitleTxt!.color = color;
		screens.createTitleTxt!.text = text;
	};
	const tag = (text: string): void => screens.updateCenteredPadding(screens.previewNameTag!, text, LOOKS.width, 34);

	function showChoices(): void {
		const { gender, hairStyleIndex, hairColorIndex } = screens.createState;
		for (const [one, button] of [
			["Male", screens.genderBtnMale!],
			["Female", screens.genderBtnFemale!],
		] as const) {
			dress(button, one === gender ? GENDERS[one] : NOT_CHOSEN);
			genderLabels[one]!.color = one === gender ? VALUE_INK : "#636d77";
		}
		screens.updateCenteredPadding(screens.hairStyleLabel!, HAIR_STYLES[hairStyleIndex]!, PICKER, 27);
		screens.updateCenteredPadding(screens.hairColorLabel!, HAIR_COLORS[hairColorIndex]!, PICKER, 27);
	}

	function choose(change: Partial<CreateState>): void {
		Object.assign(screens.createState, change);
		showChoices();
		screens.updateCreatePreview();
	}

	function turn(steps: number): void {
		screens.createDirection = (screens.createDirection + steps) % DIRECTIONS;
		screens.updateCreatePreview();
	}

	function setName(name: string): void {
		screens.createState.name = name;
		screens.nameDisplayTxt!.text = fitText(name, NAME_BOX - 40, 34);
		tag(fitText(name, LOOKS.width - 40, 34));
	}

	screens.openCharCreation = (slot) => {
		visit.begin();
		screens.createState = newCharacter(slot);
		screens.createDirection = 0;
		say(`CREATE NEW CHARACTER - Slot ${slot + 1}`, TELLS.title);
		screens.nameDisplayTxt!.text = "";
		showChoices();
		screens.updateStatDisplays();
		screens.updateCreatePreview();
		screens.showScreen("charCreate");
	};

	screens.updateCreatePreview = () => {
		const { gender, hairStyleIndex, hairColorIndex } = screens.createState;
		tag(`${gender} Novice`);
		const counts = look.begin();
		spriteParser.getCharacterPreviewDataUri(gender, hairStyleIndex + 1, hairColorIndex, screens.createDirection).then(
			(source) => {
				if (counts()) screens.createPreviewSprite!.source = source;
			},
			(error) => console.error("[CHAR_CREATE] Error generating character preview sprite:", error),
		);
	};

	screens.saveCreatedCharacter = () => {
		const state = screens.createState;
		const name = state.name.trim();
		if (name.length < 4) return say("Nama watak sekurang-kurangnya 4 huruf!");
		if (cleanName(name) !== name) return say("Nama watak hanya boleh huruf, nombor & _");
		const slot = state.slotIndex;
		const body = {
			account_id: screens.accountId,
			username: screens.currentUsername,
			slot,
			name,
			hairStyle: state.hairStyleIndex + 1,
			hairColor: state.hairColorIndex,
			sex: state.gender === "Female" ? "F" : "M",
			destination: state.destination || START_MAP,
			stats: state.stats,
		};
		say(`Mencipta watak '${name}' dalam pangkalan data...`, TELLS.information);
		console.log("[CHAR_SELECT] Creating character via DB API:", body);
		const sameAccount = screens.account.stamp();
		const sameVisit = visit.stamp();
		screens._activeXhr = askGateway({ path: "/api/create_char", body, session: true }, (reply) => {
			if (!sameAccount()) return;
			if (reply.body) console.log("[CHAR_SELECT] Create char response:", reply.body);
			const made = reply.body?.char;
			if (succeeded(reply) && reply.body?.success === true && made) {
				screens.characters[slot] = made as (typeof screens.characters)[number];
				console.log(`[CHAR_SELECT] Character '${name}' saved to DB successfully!`);
				// Who has gone elsewhere meanwhile is not called back.
				const isHere = screens.charCreateContainer!.isVisible || screens.charSelectContainer!.isVisible;
				if (!isHere || screens.isEnteringGame) return;
				screens.selectedCharIndex = slot;
				screens.playSound();
				screens.showScreen("charSelect");
				return;
			}
			if (!sameVisit()) return;
			if (succeeded(reply))
				say(reply.body ? messageOf(reply, "Gagal mencipta watak!") : "Ralat memproses data server!");
			else say(reply.body ? messageOf(reply, "Gagal menghubungi database.") : `Ralat server (HTTP ${reply.status})`);
		});
	};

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
			screens.updateCenteredPadding(text, String(screens.createState.stats[key as StatKey]), BADGE, 28);
	};

	/** A button with a centred label. */
	function button(
		parent: Rectangle,
		text: string,
		size: number,
		at: Sized,
		style: Look,
		action: () => void,
	): Rectangle {
		const made = box(`create ${text}`, at, { ...BUTTON, ...style });
		made.addControl(screens.createCenteredText(`${text}Label`, text, at.width, size));
		screens.bindResponsiveButton(made, action);
		parent.addControl(made);
		return made;
	}

	screens.buildCharCreateScreen = () => {
		const window = framed("charCreateWindow", {}, 72);
		window.isVisible = false;
		screens.charCreateContainer = window;
		screens.adt!.addControl(window);
		const title = textLabel("createTitle", 1920, 72, 28, TELLS.title);
		screens.createTitleTxt = title;
		window.addControl(title);
		say("CREATE NEW CHARACTER - Slot 1", TELLS.title);
		const looks = buildLooks();
		const traits = buildTraits();
		window.addControl(looks);
		window.addControl(traits);
		arrange(
			screens.adt!,
			window,
			{
				width: 2000,
				height: 940,
				parts: [
					[title, { left: 40, top: 20, width: 1920, height: 72 }],
					[looks, { ...LOOKS, left: 27, bottom: 22 }],
					[traits, { ...TRAITS, right: 27, bottom: 22 }],
				],
			},
			{
				width: 1140,
				height: 2000,
				parts: [
					[title, { left: 40, top: 18, width: 1060, height: 72 }],
					[looks, { ...LOOKS, scale: 1.2, top: 92 }],
					[traits, { ...TRAITS, scale: 1.04, bottom: 24 }],
				],
			},
		);
	};

	/** The figure and everything that changes its looks. */
	function buildLooks(): Rectangle {
		const made = panel("createLooks", LOOKS, { fill: "#fffdf7", border: "#cfa678", line: 2, round: 20 });
		screens.previewNameTag = screens.createCenteredText("previewTag", "Novice", LOOKS.width, 34, TELLS.title, 12, 0);
		made.addControl(screens.previewNameTag);

		const stage = panel("createStage", { top: 66, width: 840, height: 550 }, { fill: "#f6e9d2", round: 18 });
		stage.addControl(groundShade("stageShade", { top: 402, width: 190, height: 46 }));
		const figure = drawCrisp(picture("createFigure", null, { top: 8, width: 340, height: 490 }));
		screens.createPreviewSprite = figure;
		stage.addControl(figure);
		let draggedFrom: number | undefined;
		stage.onPointerDownObservable.add(({ x }) => {
			draggedFrom = x;
		});
		stage.onPointerUpObservable.add(({ x }) => {
			if (draggedFrom === undefined) return;
			const travel = (x - draggedFrom) / (screens.adt!.idealRatio || 1);
			draggedFrom = undefined;
			if (Math.abs(travel) > DRAG) turn(travel > 0 ? RIGHT : LEFT);
		});
		const turnButton = { bottom: 16, width: 190, height: 72 };
		button(stage, "< TURN", 28, { ...turnButton, left: 16 }, {}, () => turn(LEFT));
		button(stage, "TURN >", 28, { ...turnButton, right: 16 }, {}, () => turn(RIGHT));
		made.addControl(stage);

		const gender = (one: "Male" | "Female", at: Sized): Rectangle => {
			const chosen = button(made, one.toUpperCase(), 30, at, NOT_CHOSEN, () => choose({ gender: one }));
			genderLabels[one] = chosen.children[0] as TextBlock;
			return chosen;
		};
		screens.genderBtnMale = gender("Male", { left: 20, top: 632, width: 410, height: 78 });
		screens.genderBtnFemale = gender("Female", { right: 20, top: 632, width: 410, height: 78 });

		screens.hairStyleLabel = picker(made, { left: 20 }, HAIR_STYLES, "hairStyleIndex");
		screens.hairColorLabel = picker(made, { right: 20 }, HAIR_COLORS, "hairColorIndex");
		showChoices();
		return made;
	}

	/** Steps through a list that has no end; gives the text that names the choice. */
	function picker(
		parent: Rectangle,
		side: { left?: number; right?: number },
		choices: readonly string[],
		field: "hairStyleIndex" | "hairColorIndex",
	): TextBlock {
		const made = box(field, { ...side, top: 728, width: 410, height: 80 }, FIELD);
		const step = (by: number) => (): void =>
			choose({ [field]: (screens.createState[field] + by + choices.length) % choices.length });
		button(made, "<", 34, { left: 4, width: 72, height: 68 }, {}, step(-1));
		button(made, ">", 34, { right: 4, width: 72, height: 68 }, {}, step(1));
		const room = box(`${field}Name`, { width: PICKER, height: 60 });
		const label = screens.createCenteredText(`${field}Label`, choices[0]!, PICKER, 27);
		room.isHitTestVisible = false;
		room.addControl(label);
		made.addControl(room);
		parent.addControl(made);
		return label;
	}

	/** Name, starting place and stats. */
	function buildTraits(): Rectangle {
		const made = panel("createTraits", TRAITS, { fill: "#fffdf7", border: "#cfa678", line: 2, round: 20 });
		const put = (control: Control): void => void made.addControl(control);
		const heading = (text: string, top: number, width = 980): void =>
			put(line(text, text, { left: 30, top, width, height: 40 }, 27, TELLS.title));

		heading("CHARACTER NAME", 10);
		const name = box("createNameBox", { left: 30, top: 52, width: NAME_BOX, height: 70 }, FIELD);
		screens.nameDisplayTxt = line("createName", "", {}, 34);
		screens.nameDisplayTxt.paddingLeft = "24px";
		name.addControl(screens.nameDisplayTxt);
		screens.bindResponsiveButton(name, () =>
			askText("Masukkan Nama Watak:", screens.createState.name, (text) => {
				const cleaned = cleanName(text);
				if (cleaned) setName(cleaned);
			}),
		);
		put(name);
		button(made, "RANDOM", 28, { right: 30, top: 52, width: 200, height: 70 }, {}, () => {
			const base = NAMES[Math.floor(Math.random() * NAMES.length)]!;
			setName(`${base}_${Math.floor(Math.random() * 90) + 10}`);
		});

		put(line("startLabel", "STARTING LOCATION :", { left: 30, top: 132, width: 360, height: 44 }, 27, TELLS.title));
		const place = box("startPlace", { right: 30, top: 132, width: 600, height: 44 }, { fill: BAND, round: 22 });
		place.addControl(screens.createCenteredText("startPlaceText", `South Dovezave (${START_MAP})`, 600, 27, "#765b24"));
		put(place);

		buildStats(made);
		button(made, "CANCEL", 32, { left: 30, bottom: 18, width: 340, height: 78 }, {}, () => {
			visit.begin();
			screens.showScreen("charSelect");
		});
		button(made, "CREATE CHARACTER", 32, { right: 30, bottom: 18, width: 600, height: 78 }, CALL, () =>
			screens.saveCreatedCharacter(),
		);
		return made;
	}

	function buildStats(parent: Rectangle): void {
		const heading = "ATTRIBUTES (Classic HV 3-Axis Balance: Sum = 10)";
		parent.addControl(line("statsHeading", heading, { left: 30, top: 186, width: 760, height: 46 }, 27, TELLS.title));
		button(parent, "ROLL STATS", 27, { right: 30, top: 184, width: 200, height: 50 }, {}, () =>
			screens.rollClassicStats(),
		);
		screens.statValueTexts = {};
		STAT_ROWS.forEach(({ key, name, partner }, index) => {
			const row = box(`row_${key}`, { top: 240 + index * 62, width: 980, height: 54 }, { fill: "#f8ecd6", round: 14 });
			const label = `${name} / ${partner.toUpperCase()}`;
			row.addControl(line(`${key}Name`, label, { left: 22, width: 600, height: 54 }, 28));
			const step = { width: 110, height: 50 };
			button(row, "-", 34, { ...step, right: 218 }, {}, () => screens.modifyStatAxis(key, -1));
			button(row, "+", 34, { ...step, right: 8 }, {}, () => screens.modifyStatAxis(key, 1));
			const badge = box(`${key}Badge`, { right: 136, width: BADGE, height: 50 }, { fill: "#ffffff", round: 12 });
			const value = screens.createCenteredText(`${key}Value`, "9", BADGE, 28);
			screens.statValueTexts[key] = value;
			badge.addControl(value);
			row.addControl(badge);
			parent.addControl(row);
		});
	}
}

type Sized = { width: number; height: number; left?: number; right?: number; top?: number; bottom?: number };
