// What always stands on the screen in the world: the character's box, the small map, and the menu. Every in-game window
// hangs on its surface.

import { type AdvancedDynamicTexture, Container, type Image, type Rectangle, type TextBlock } from "../engine/gui";
import { paintApart } from "../engine/restless";
import { createScreen } from "../engine/screen";
import type { Gameplay } from "../game/gameplay";
import { button, type Sized, type TextButton } from "../kit/buttons";
import { BAR, FRAME, LAMP, PAPER, WELL } from "../kit/hud-style";
import { fitText, SMALLEST_TEXT, textWidth } from "../kit/text-layout";
import { box, centredLine, line, panel, picture, place } from "../kit/window-kit";
import { spriteParser } from "../sprites/sprite-parser";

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
		minimapInnerSize: number;
		coordTxt: TextBlock | null;
		setupUpgradedHUD(): void;
		updateHUDStats(): void;
		updateAvatarImage(): void;
		/** The sound of every button. */
		click(): void;
	}
}

export const MINIMAP = 390;
const BADGE = 130;

export const share = (value: number, whole: number): number =>
	whole > 0 ? Math.min(1, Math.max(0, value / whole)) : 0;

const percent = (value: number, whole: number): string => `${Math.round(share(value, whole) * 100)}%`;

/**
 * Writes a name and the job beside it. The job makes way for a long name as far as it can; what still doesn't fit is
 * shortened.
 */
export function writeNameAndJob(name: TextBlock, job: TextBlock, texts: [string, string], at: Beside): void {
	const jobText = fitText(texts[1], at.room * 0.6, SMALLEST_TEXT);
	const latest = at.room - textWidth(jobText, SMALLEST_TEXT);
	const nameText = fitText(texts[0], latest - 12, at.size);
	name.text = nameText;
	job.text = jobText;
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
	let avatarRequest = 0;

	game.click = () => game.playEffectSound("click.mp3");

	game.setupUpgradedHUD = () => {
		if (!game.scene || game.hudAdt) return;
		const screen = createScreen("GameplayHUD", game.scene);
		game.hudAdt = screen;
		const group = new Container("mainHudGroup");
		group.isVisible = !game.isGameplayLoading;
		game.mainHudGroup = group;
		screen.addControl(group);
		game.setupCharacterNameHUD();
		game.setupSpeechBubbleHUD();
		group.addControl(playerBox(game));
		group.addControl(minimap(game));
		// Each step moves the marker and changes the numbers.
		paintApart(screen, game.minimapBox!, [game.coordTxt!, game.minimapPlayerMarker!]);
		group.addControl(menu(game));
		game.updateAvatarImage();

		game.setupHotkeys();
		game.setupChatUI();
		game.setupExpBarsUI();
		const hpBar = game.hpTxt!.parent!;
		// Each blow changes them.
		paintApart(screen, hpBar.parent!, [hpBar, game.spTxt!.parent!]);
		game.setupUnifiedBagUI();
		game.setupKafraDialog();
		game.setupWorldMapModal();
		game.setupLogoutConfirmModal();
		game.updateHUDStats();
		game.updateMinimap(game.currentMap);
		console.log("[GAMEPLAY_TEST] HUD configured.");
	};

	game.updateHUDStats = () => {
		const { charName, charLevel, charHp, charMaxHp, charSp, charMaxSp } = game;
		if (game.characterNameLabel) game.characterNameLabel.text = charName;
		if (game.pName && game.pJobBadge) {
			const beside = { left: 0, room: 358, usual: 210, size: 28 };
			writeNameAndJob(game.pName, game.pJobBadge, [charName, game.charJob], beside);
		}
		if (game.pLvBadgeTxt) game.applyDIYCenter(game.pLvBadgeTxt, `Lv.${charLevel}`, 25, BADGE);
		if (game.hpTxt) game.hpTxt.text = `HP ${charHp} / ${charMaxHp}`;
		if (game.spTxt) game.spTxt.text = `SP ${charSp} / ${charMaxSp}`;
		if (game.hpFill) game.hpFill.width = percent(charHp, charMaxHp);
		if (game.spFill) game.spFill.width = percent(charSp, charMaxSp);
		if (game.statusWindow?.isVisible) game.updateStatusWindowUI();
		if (game.unifiedBagModal?.isVisible) game.updateEquipmentStats();
		if (game.expDock?.isVisible) game.updateExpBarsUI();
	};

	game.updateAvatarImage = () => {
		const request = ++avatarRequest;
		const sameStay = game.stay.stamp();
		const { charGender, charHair, charHairColor } = game;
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

function bar(name: string, top: number, color: string): { bar: Rectangle; fill: Rectangle; text: TextBlock } {
	const made = box(`${name}Bg`, { left: 0, top, width: 495, height: 38 }, BAR);
	const fill = box(`${name}Fill`, { left: 0 }, { fill: color, round: 7 });
	const text = line(`${name}Txt`, "", { x: 14 }, 27, "#ffffff");
	text.outlineWidth = 2;
	text.outlineColor = "#0f172a";
	made.addControl(fill);
	made.addControl(text);
	return { bar: made, fill, text };
}

function playerBox(game: Gameplay): Rectangle {
	const made = panel("playerBox", { left: 30, top: 30, width: 680, height: 180 }, FRAME);

	const avatar = panel("hudAvatarBox", { left: 14, width: 136, height: 152 }, WELL);
	game.hudAvatarImg = picture("hudAvatarImg", null, { top: 4, width: 105, height: 105 });
	const badge = box("hudLvBadge", { bottom: 4, width: BADGE, height: 34 }, { fill: "#46345e", round: 8 });
	game.pLvBadgeTxt = centredLine("hudLvTxt", `Lv.${game.charLevel}`, BADGE, 25, LAMP);
	badge.addControl(game.pLvBadgeTxt);
	avatar.addControl(game.hudAvatarImg);
	avatar.addControl(badge);
	const openStatus = (): void => {
		game.click();
		game.toggleStatusWindow();
	};
	game.bindTouchButton(avatar, openStatus);
	game.hudAvatarBox = avatar;
	made.addControl(avatar);

	const right = place(new Container("playerValues"), { left: 166, width: 495, height: 152 });
	game.pName = line("pName", game.charName, { left: 0, top: 0, width: 358, height: 42 }, 28, PAPER);
	game.pJobBadge = line("pJobBadge", game.charJob, { left: 210, top: 0, width: 200, height: 42 }, 27, LAMP);
	right.addControl(game.pName);
	right.addControl(game.pJobBadge);
	right.addControl(
		menuButton(game, "hudStBtn", "STATUS", { right: 0, top: 0, width: 125, height: 40 }, () =>
			game.toggleStatusWindow(),
		),
	);
	const hp = bar("hp", 54, "#4c9a4a");
	const sp = bar("sp", 102, "#3f74c4");
	Object.assign(game, { hpFill: hp.fill, hpTxt: hp.text, spFill: sp.fill, spTxt: sp.text });
	right.addControl(hp.bar);
	right.addControl(sp.bar);
	made.addControl(right);
	return made;
}

function minimap(game: Gameplay): Rectangle {
	const made = panel("minimapBox", { right: 30, top: 30, width: 400, height: 400 }, FRAME);
	const whole = { width: MINIMAP, height: MINIMAP };
	game.minimapImg = picture("minimapImg", null, whole);
	game.minimapWarpContainer = place(new Container("minimapWarps"), whole);
	game.minimapWarpContainer.isHitTestVisible = false;
	game.minimapPlayerMarker = box(
		"minimapPlayerMarker",
		{ width: 14, height: 14 },
		{ fill: "#ffd75e", border: "#4a2f12", line: 2, round: 2 },
	);
	game.minimapPlayerMarker.isHitTestVisible = false;
	// A tip on its southern side: there one looks before any turn.
	const tip = box("minimapMarkerTip", { y: 7, width: 9, height: 9 }, { fill: "#ffd75e", border: "#4a2f12", line: 2 });
	tip.rotation = Math.PI / 4;
	game.minimapPlayerMarker.addControl(tip);
	game.minimapPlayerMarker.addControl(box("minimapMarkerHead", { width: 10, height: 10 }, { fill: "#ffd75e" }));
	const strip = box("minimapTapBar", { bottom: 3, width: MINIMAP, height: 44 }, { fill: "#231b33cc" });
	strip.isHitTestVisible = false;
	const cell = `[ ${game.charLastX || 156}, ${game.charLastY || 180} ]`;
	game.coordTxt = line("coordTxt", cell, { right: 10, width: 170 }, 27, LAMP);
	game.coordTxt.isHitTestVisible = false;
	strip.addControl(line("worldMapTxt", "WORLD MAP", { left: 12, width: 190 }, 27, PAPER));
	strip.addControl(game.coordTxt);
	// Whoever stands at a southern gate is seen before the strip.
	for (const part of [game.minimapImg, strip, game.minimapWarpContainer, game.minimapPlayerMarker])
		made.addControl(part);
	game.bindTouchButton(made, () => {
		game.click();
		game.showWorldMap();
	});
	game.minimapBox = made;
	return made;
}

function menu(game: Gameplay): Container {
	const made = place(new Container("topRightMenu"), { right: 30, top: 440, width: 400, height: 120 });
	// A tap between two buttons is no order to walk there.
	made.isPointerBlocker = true;
	const buttons = [
		["logoutBtn", "CHAR", () => game.showLogoutConfirmation()],
		["bagBtn", "BAG & GEAR", () => game.toggleInventory()],
		["hudSkillBtn", "SKILL", () => game.toggleSkillWindow()],
		["hudActionBtn", "ACTION", () => game.toggleActionWindow()],
	] as const;
	buttons.forEach(([name, label, action], index) => {
		const column = index % 2 ? { right: 0 } : { left: 0 };
		const top = index < 2 ? 4 : 64;
		made.addControl(menuButton(game, name, label, { ...column, top, width: 190, height: 52 }, action));
	});
	return made;
}
