// What always stands on the screen in the world: the character's box, the small map, and the menu. Every in-game window
// hangs on its surface.

import {
	type AdvancedDynamicTexture,
	Container,
	type Control,
	type Image,
	type Rectangle,
	type TextBlock,
} from "../engine/gui";
import { paintApart } from "../engine/restless";
import { createScreen } from "../engine/screen";
import type { Gameplay } from "../game/gameplay";
import { button, type Sized, type TextButton } from "../kit/buttons";
import { BAR, FRAME, LAMP, PAPER, WELL } from "../kit/hud-style";
import { isSlim, SLIM, SLIM_WIDTH, THUMB } from "../kit/slim";
import { fitText, SMALLEST_TEXT, textWidth } from "../kit/text-layout";
import {
	box,
	centredLine,
	line,
	onScreenSize,
	type Place,
	panel,
	picture,
	type Standing,
	squeeze,
	standByShape,
} from "../kit/window-kit";
import { spriteParser } from "../sprites/sprite-parser";

/**
 * These controls exist once setupUpgradedHUD has run. The update methods test for them first, so
 * they may be called earlier and then skip what isn't there.
 */
declare module "../game/gameplay" {
	interface Gameplay {
		hudAdt: AdvancedDynamicTexture | null;
		mainHudGroup: Container | null;
		hudAvatarBox: Rectangle | null;
		hudAvatarImg: Image | null;
		pLvBadgeTxt: TextBlock | null;
		pName: TextBlock | null;
		pJobBadge: TextBlock | null;
		hpFill: Rectangle | null;
		hpTxt: TextBlock | null;
		spFill: Rectangle | null;
		spTxt: TextBlock | null;
		minimapBox: Rectangle | null;
		minimapImg: Image | null;
		minimapWarpContainer: Container | null;
		minimapPlayerMarker: Rectangle | null;
		/**
		 * The side of the square land in the screen's units: 390, or 250 on a phone held upright.
		 * It has to be set before updateMinimap is called for a new shape.
		 */
		minimapInnerSize: number;
		coordTxt: TextBlock | null;
		setupUpgradedHUD(): void;
		updateHUDStats(): void;
		updateAvatarImage(): void;
	}
}

/**
 * Leaves 10 of the box's 400 for its edge, as SLIM_MINIMAP leaves 10 of 260.
 */
export const MINIMAP = 390;
/** Where the menu stands, below the small map. */
const MENU = { right: 30, top: 440, width: 400, height: 120 };
/**
 * Serves as the badge's width and as the width in which the level is centred, so both must change
 * together.
 */
const BADGE = 130;
/**
 * How wide these words are below the small map. Many who give quests stand at a town's southern gate, and their marks have
 * room between the words and the numbers beside them.
 */
const WORLD_MAP = 162;
const SLIM_MINIMAP = 250;
/** How wide the values in the character's box are on a phone held upright. */
const SLIM_VALUES = 300;

/**
 * The filled part of a bar, kept within 0 and 1: 30 of 40 gives 0.75, 50 of 40 gives 1, and -5 of
 * 40 gives 0. A whole of 0 gives 0 and is not divided by.
 */
export const share = (value: number, whole: number): number =>
	whole > 0 ? Math.min(1, Math.max(0, value / whole)) : 0;

/**
 * Rounded to whole percents: 1 of 3 becomes 33%, and 4 of 1000 becomes 0%.
 */
const percent = (value: number, whole: number): string => `${Math.round(share(value, whole) * 100)}%`;

/**
 * Writes a name and the job beside it. The job makes way for a long name as far as it can; what still doesn't fit is
 * shortened.
 */
export function writeNameAndJob(name: TextBlock, job: TextBlock, texts: [string, string], at: Beside): void {
	// The job is cut to 60% of the room first, since the name gets what the job leaves. With a
	// room of 358 and a job 100 wide, the job may begin at 258 at the latest and the name may be
	// 246 wide. The 12 are the gap between them.
	const jobText = fitText(texts[1], at.room * 0.6, SMALLEST_TEXT);
	const latest = at.room - textWidth(jobText, SMALLEST_TEXT);
	const nameText = fitText(texts[0], latest - 12, at.size);
	name.text = nameText;
	job.text = jobText;
	// With the usual place at 210, a name 120 wide leaves the job there, and one 230 wide pushes
	// it to 242. The latest place wins over the usual one, so a wide job moves left and still ends
	// within the room.
	job.leftInPixels = at.left + Math.min(latest, Math.max(at.usual, textWidth(nameText, at.size) + 12));
}

interface Beside {
	/** Where the name begins, how wide both are together, and where the job usually stands from the name's beginning. */
	left: number;
	room: number;
	usual: number;
	/** Of the name's text. */
	size: number;
}

export function installHud(game: Gameplay): void {
	game.hudAdt = null;
	game.mainHudGroup = null;
	game.addFeature({ duringPlay: ["mainHudGroup"] });
	game.minimapInnerSize = MINIMAP;
	// Counts the requests for a portrait, so that an answer can tell whether a newer one has been
	// made since.
	let avatarRequest = 0;
	// Set by the size handler and read by updateHUDStats, which is also called when no size has
	// changed.
	let isUpright = false;

	game.setupUpgradedHUD = () => {
		// Builds once. A second call, or one without a scene, changes nothing.
		if (!game.scene || game.hudAdt) return;
		const screen = createScreen("GameplayHUD", game.scene, SLIM_WIDTH);
		game.hudAdt = screen;
		const group = new Container("mainHudGroup");
		group.isVisible = !game.isGameplayLoading;
		game.mainHudGroup = group;
		screen.addControl(group);
		game.setupCharacterNameHUD();
		game.setupSpeechBubbleHUD();
		const { player, values, status } = playerBox(game, screen);
		group.addControl(player);
		// This call also fills game.minimapBox, the marker and the coordinates, which the next
		// step relies on.
		group.addControl(minimap(game, screen));
		// Each step moves the marker and changes the numbers, which stay readable above it.
		paintApart(screen, game.minimapBox!, [game.minimapPlayerMarker!, game.coordTxt!]);
		const buttons = menu(game, screen);
		group.addControl(buttons);
		game.updateAvatarImage();

		game.setupHotkeys();
		game.setupChatUI();
		game.setupExpBarsUI();
		// Each blow changes them.
		for (const text of [game.hpTxt!, game.spTxt!]) paintApart(screen, text.parent!, text.parent!.children);
		game.setupUnifiedBagUI();
		game.setupKafraDialog();
		game.setupWorldMapModal();
		game.setupLogoutConfirmModal();
		// Comes after the parts are built, because the handler writes into them. Within it,
		// isUpright is set before updateHUDStats, which chooses its layout by it, and
		// minimapInnerSize before updateMinimap.
		onScreenSize(screen, (width) => {
			isUpright = isSlim(width);
			// The STATUS button belongs to the character's box, but upright it takes the second
			// place in the menu's row. Its two places are measured from different parents, so it
			// has to change its parent along with the shape. While the shape stays the same, it
			// isn't touched.
			const home = isUpright ? buttons : values;
			if (status.parent !== home) {
				status.parent!.removeControl(status);
				home.addControl(status);
			}
			game.minimapInnerSize = isUpright ? SLIM_MINIMAP : MINIMAP;
			game.updateHUDStats();
			game.updateMinimap(game.currentMap);
		});
		// Comes last, so that a feature finds the whole HUD in place when it adds its own parts.
		for (const feature of game.features) feature.hudBuilt?.();
		console.log("[GAMEPLAY_TEST] HUD configured.");
	};

	game.updateHUDStats = () => {
		const { charName, charLevel, charHp, charMaxHp, charSp, charMaxSp } = game;
		if (game.characterNameLabel) game.characterNameLabel.text = charName;
		if (game.pName && game.pJobBadge) {
			// The values are 495 wide and the STATUS button takes the right 125, so it begins at
			// 370. A room of 358 keeps 12 free before it.
			const beside = { left: 0, room: 358, usual: 210, size: 28 };
			if (!isUpright) writeNameAndJob(game.pName, game.pJobBadge, [charName, game.charJob], beside);
			else {
				// Upright, name and job have a line each and don't share the room. The job's left
				// edge isn't written here, so the 0 from its place in playerBox stands.
				game.pName.text = fitText(charName, SLIM_VALUES, beside.size);
				game.pJobBadge.text = fitText(game.charJob, SLIM_VALUES, SMALLEST_TEXT);
			}
		}
		if (game.pLvBadgeTxt) game.applyDIYCenter(game.pLvBadgeTxt, `Lv.${charLevel}`, 25, BADGE);
		if (game.hpTxt) game.hpTxt.text = `HP ${charHp} / ${charMaxHp}`;
		if (game.spTxt) game.spTxt.text = `SP ${charSp} / ${charMaxSp}`;
		if (game.hpFill) game.hpFill.width = percent(charHp, charMaxHp);
		if (game.spFill) game.spFill.width = percent(charSp, charMaxSp);
		// Open windows are brought up to date along with the HUD, and hidden ones are passed over.
		if (game.statusWindow?.isVisible) game.updateStatusWindowUI();
		if (game.unifiedBagModal?.isVisible) game.updateEquipmentStats();
		if (game.expDock?.isVisible) game.updateExpBarsUI();
	};

	// The portrait arrives later, so the number of the request and the stamp of the stay are taken
	// now and compared then. If request 2 starts while 1 is still running, the answer to 1 finds
	// the counter at 2 and is dropped. A failed request leaves the old picture and logs a warning.
	game.updateAvatarImage = () => {
		const request = ++avatarRequest;
		const sameStay = game.stay.stamp();
		const { charGender, charHair, charHairColor } = game;
		// A job set for drawing goes before the character's own. Only null or undefined falls back
		// to charJob.
		const job = game.renderSpriteJob ?? game.charJob;
		spriteParser.getCharacterAvatarDataUri(charGender, charHair, charHairColor, job).then(
			(address) => {
				if (!address || !sameStay() || request !== avatarRequest) return;
				if (game.hudAvatarImg) game.hudAvatarImg.source = address;
				if (game.statusAvatarImg) game.statusAvatarImg.source = address;
			},
			(error) => console.warn("[AVATAR]", error),
		);
	};
}

function menuButton(game: Gameplay, name: string, label: string, at: Sized, action: () => void): TextButton {
	return button(game.bindTouchButton, name, label, at, () => {
		game.click();
		action();
	});
}

function bar(name: string, color: string): { bar: Rectangle; fill: Rectangle; text: TextBlock } {
	const made = box(`${name}Bg`, {}, BAR);
	// Held at the left edge, so that the percentage updateHUDStats writes as its width makes it
	// grow to the right. The text is added after it and is drawn above it, with an outline that
	// sets it off from the fill.
	const fill = box(`${name}Fill`, { left: 0 }, { fill: color, round: 7 });
	const text = line(`${name}Txt`, "", { x: 14 }, 27, "#ffffff");
	text.outlineWidth = 2;
	text.outlineColor = "#0f172a";
	made.addControl(fill);
	made.addControl(text);
	return { bar: made, fill, text };
}

/**
 * What setupUpgradedHUD needs to move the STATUS button between its two homes.
 */
interface PlayerBox {
	player: Rectangle;
	values: Container;
	/** The button for the status window. */
	status: TextButton;
}

function playerBox(game: Gameplay, screen: AdvancedDynamicTexture): PlayerBox {
	const player = panel("playerBox", {}, FRAME);

	const avatar = panel("hudAvatarBox", { left: 14, width: 136, height: 152 }, WELL);
	game.hudAvatarImg = picture("hudAvatarImg", null, { top: 4, width: 105, height: 105 });
	const badge = box("hudLvBadge", { bottom: 4, width: BADGE, height: 34 }, { fill: "#46345e", round: 8 });
	game.pLvBadgeTxt = centredLine("hudLvTxt", `Lv.${game.charLevel}`, BADGE, 25, LAMP);
	badge.addControl(game.pLvBadgeTxt);
	avatar.addControl(game.hudAvatarImg);
	avatar.addControl(badge);
	// The portrait opens the same window as the STATUS button.
	const openStatus = (): void => {
		game.click();
		game.toggleStatusWindow();
	};
	game.bindTouchButton(avatar, openStatus);
	game.hudAvatarBox = avatar;
	player.addControl(avatar);

	const values = new Container("playerValues");
	game.pName = line("pName", game.charName, {}, 28, PAPER);
	game.pJobBadge = line("pJobBadge", game.charJob, {}, 27, LAMP);
	const status = { right: 0, top: 0, width: 125, height: 40 };
	const statusButton = menuButton(game, "hudStBtn", "STATUS", status, () => game.toggleStatusWindow());
	const hp = bar("hp", "#4c9a4a");
	const sp = bar("sp", "#3f74c4");
	Object.assign(game, { hpFill: hp.fill, hpTxt: hp.text, spFill: sp.fill, spTxt: sp.text });
	for (const part of [game.pName, game.pJobBadge, statusButton, hp.bar, sp.bar]) values.addControl(part);
	player.addControl(values);

	const slim = { left: 0, width: SLIM_VALUES };
	// Each row holds a control, its usual place, and its place on a phone held upright. Usually
	// the values end at 166 + 495 = 661 of the box's 680, upright at 162 + 300 = 462 of 476. The
	// lower bar ends at 124 + 38 = 162 upright, exactly the height of the values, so nothing more
	// fits below it. The STATUS button's upright place counts from the menu's row.
	standByShape(screen, [
		[
			player,
			{ left: 30, top: 30, width: 680, height: 180 },
			{ left: SLIM.side, top: SLIM.side, width: 476, height: 186 },
		],
		[values, { left: 166, width: 495, height: 152 }, { left: 162, width: SLIM_VALUES, height: 162 }],
		[game.pName, { left: 0, top: 0, width: 358, height: 42 }, { ...slim, top: 0, height: 36 }],
		[game.pJobBadge, { left: 210, top: 0, width: 200, height: 42 }, { ...slim, top: 36, height: 36 }],
		[statusButton, status, slimButton(1)],
		[hp.bar, { left: 0, top: 54, width: 495, height: 38 }, { ...slim, top: 78, height: 38 }],
		[sp.bar, { left: 0, top: 102, width: 495, height: 38 }, { ...slim, top: 124, height: 38 }],
	]);
	return { player, values, status: statusButton };
}

function minimap(game: Gameplay, screen: AdvancedDynamicTexture): Rectangle {
	const made = panel("minimapBox", {}, FRAME);
	game.minimapImg = picture("minimapImg", null, {});
	game.minimapWarpContainer = new Container("minimapWarps");
	// Like the marker, the strip and the land, this takes no taps itself. The tap that opens the
	// world map is bound to the box around them.
	game.minimapWarpContainer.isHitTestVisible = false;
	game.minimapPlayerMarker = box(
		"minimapPlayerMarker",
		{ width: 14, height: 14 },
		{ fill: "#ffd75e", border: "#4a2f12", line: 2, round: 2 },
	);
	game.minimapPlayerMarker.isHitTestVisible = false;
	const strip = box("minimapTapBar", {}, { fill: "#231b33cc" });
	strip.isHitTestVisible = false;
	// Because of the ||, a coordinate of 0 counts as not known yet and the number written here is
	// shown.
	const cell = `[ ${game.charLastX || 156}, ${game.charLastY || 180} ]`;
	game.coordTxt = line("coordTxt", cell, {}, 27, LAMP);
	const title = new Container("worldMapTitle");
	const words = line("worldMapTxt", "WORLD MAP", {}, 27, PAPER);
	squeeze(words, WORLD_MAP);
	title.addControl(words);
	strip.addControl(title);
	strip.addControl(game.coordTxt);
	const land = new Container("minimapLand");
	land.isHitTestVisible = false;
	// Upright, the strip hangs below the land though it is its child, and clipping would cut it
	// away.
	land.clipChildren = false;
	// The order is the order of painting: warps above the picture, the marker above them, and the
	// strip on top.
	for (const part of [game.minimapImg, game.minimapWarpContainer, game.minimapPlayerMarker, strip])
		land.addControl(part);
	made.addControl(land);
	game.bindTouchButton(made, () => {
		game.click();
		game.showWorldMap();
	});
	game.minimapBox = made;
	// Upright, the land ends at 3 + 250 = 253. A bottom of -70 with a height of 66 puts the strip
	// from 257 to 323, 4 below the land. Otherwise the words end at 174 and the numbers begin at
	// 390 - 10 - 170 = 210, which leaves 36 between them for marks.
	standByShape(screen, [
		[
			made,
			{ right: 30, top: 30, width: 400, height: 400 },
			{ right: SLIM.side, top: SLIM.side, width: 260, height: SLIM.map },
		],
		[land, { width: MINIMAP, height: MINIMAP }, { top: 3, width: SLIM_MINIMAP, height: SLIM_MINIMAP }],
		// On a phone held upright it stands below the land, which is small there.
		[strip, { bottom: 0, height: 44 }, { bottom: -70, height: 66 }],
		[title, { left: 12, width: WORLD_MAP }, { top: 0, width: WORLD_MAP, height: 34 }],
		[game.coordTxt, { right: 10, width: 170 }, { bottom: 0, width: 172, height: 34 }],
	]);
	return made;
}

/** In the row that a phone held upright has at its lower edge. */
function slimButton(index: number): Sized {
	// Five places, 0 to 4, with steps of 137. Place 3 runs from 411 to 542, and place 4 begins at
	// 548 and takes what is left, so the row ends exactly at SLIM.width.
	const gap = 6;
	const width = 131;
	const left = index * (width + gap);
	return { left, width: index < 4 ? width : SLIM.width - left, height: THUMB };
}

function menu(game: Gameplay, screen: AdvancedDynamicTexture): Container {
	const made = new Container("topRightMenu");
	// A tap between two buttons is no order to walk there.
	made.isPointerBlocker = true;
	/** The last one is its place from the left on a phone held upright: what is wanted most comes under the thumb. */
	const buttons = [
		["logoutBtn", "CHAR", () => game.showLogoutConfirmation(), 0],
		["bagBtn", "BAG & GEAR", () => game.toggleInventory(), 4],
		["hudSkillBtn", "SKILL", () => game.toggleSkillWindow(), 3],
		["hudActionBtn", "ACTION", () => game.toggleActionWindow(), 2],
	] as const;
	// Upright, the four buttons take the places 0, 2, 3 and 4. Place 1 stays free for the STATUS
	// button, which comes over from the character's box.
	const controls = buttons.map(([name, label, action, slim]): [Control, Place] => {
		const inRow = slimButton(slim);
		const one = menuButton(game, name, label, inRow, action);
		made.addControl(one);
		return [one, inRow];
	});
	const row = { bottom: SLIM.menu, width: SLIM.width, height: THUMB };
	const places = controls.map(([one, inRow], index): Standing => {
		// Usually the buttons stand two by two in the order of the list: even ones left, odd ones
		// right, the first two above. Two widths of 190 leave 20 of the menu's 400 between them,
		// and the lower row ends at 64 + 52 = 116 of 120. A fifth entry would land on the third.
		const column = index % 2 ? { right: 0 } : { left: 0 };
		return [one, { ...column, top: index < 2 ? 4 : 64, width: 190, height: 52 }, inRow];
	});
	standByShape(screen, [[made, MENU, row], ...places]);
	return made;
}
