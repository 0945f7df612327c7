// The player's figure: the sheets of what it can do, and which of their frames its plane shows.

import { characterData, type RenderJob } from "../data/jobs";
import type { BaseTexture, StandardMaterial, Texture } from "../engine/core";
import type { ActionMotion } from "../sprites/actor";
import { DIRECTIONS } from "../sprites/figure-sheet";
import type { FigureTiming } from "../sprites/figure-texture";
import { readyWalk } from "../sprites/ready-walk";
import { spriteParser } from "../sprites/sprite-parser";
import type { Gameplay } from "./gameplay";

/** A sheet of eight frames by eight directions. */
type Sheet = Texture & Partial<FigureTiming>;

declare module "./gameplay" {
	interface Gameplay {
		/** The walk in use: the same as `charWalkTexture`, or the ready-made sheet when no figure could be drawn. */
		charTexture: Sheet | null;
		charWalkTexture: Sheet | null;
		charIdleTexture: Sheet | null;
		charAttackTexture: Sheet | null;
		charSitTexture: Sheet | null;
		charDieTexture: Sheet | null;
		charCastTexture: Sheet | null;
		charHurtTexture: Sheet | null;
		charPickupTexture: Sheet | null;
		playerMaterial: StandardMaterial | null;
		/** The job that the figure shows; null until a first one has been drawn. */
		renderSpriteJob: RenderJob | string | null;
		characterActionMotion: ActionMotion | null;
		/** Ms of the flash after a blow. */
		playerHitFlashTimer: number;
		isPlayerDead: boolean;
		isSitting: boolean;
		isTrickDead: boolean;
		/** One walk frame's time on a sheet that tells none. */
		frameInterval: number;

		updateCharacterTexture(): void;
		/** The same, unless it is drawn so already: what the server told before a change of maps may have been forgotten. */
		keepFigureCurrent(): void;
		loadFallbackTexture(): void;
		updateCharacterActionPose(now: number): boolean;
		/** Shows a frame of a sheet, looking where the player looks. */
		showFigure(sheet: Sheet | null, column: number): void;
		showWalkFrame(): void;
		/** A new character: nothing that is being drawn for the last one counts any more. */
		forgetFigure(): void;
	}
}

const SHEETS = [
	["charWalkTexture", "walk"],
	["charAttackTexture", "attack"],
	["charSitTexture", "sit"],
	["charDieTexture", "die"],
	["charCastTexture", "cast"],
	["charIdleTexture", "idle"],
	["charHurtTexture", "hurt"],
	["charPickupTexture", "pickup"],
] as const;

export function installFigure(game: Gameplay): void {
	game.charTexture = null;
	for (const [field] of SHEETS) game[field] = null;
	game.playerMaterial = null;
	game.renderSpriteJob = null;
	game.characterActionMotion = null;
	game.playerHitFlashTimer = 0;
	game.isPlayerDead = false;
	game.isSitting = false;
	game.isTrickDead = false;
	game.frameInterval = 90;

	/** The newest figure asked for, and what it was asked for with while it is being drawn. */
	let requests = 0;
	let wanted: RenderJob | string | null = null;
	let drawing: string | null = null;
	/** How it is drawn. */
	let drawn: string | null = null;

	const ownTextures = new Set<BaseTexture>();
	const freeOwn = (): void => {
		for (const texture of ownTextures) texture.dispose();
		ownTextures.clear();
	};

	/** Lets the compositor free what neither this figure nor another player shows. */
	const retain = (): void => {
		const shown = [game.charTexture, ...SHEETS.map(([field]) => game[field])];
		const job = wanted ?? game.renderSpriteJob ?? game.charJob;
		spriteParser.retainCharacterTextures(game.charGender, game.charHair, game.charHairColor, job, shown);
	};

	game.forgetFigure = () => {
		requests += 1;
		wanted = null;
		drawing = drawn = null;
		game.renderSpriteJob = null;
		game.characterActionMotion = null;
	};

	game.addFeature({
		enter: () => {
			game.forgetFigure();
			game.isPlayerDead = false;
			game.isSitting = false;
			game.isTrickDead = false;
			game.playerHitFlashTimer = 0;
			game.playerMesh?.scaling.setAll(1);
			game.playerMaterial?.emissiveColor.set(0, 0, 0);
		},
	});

	game.showFigure = (sheet, column) => {
		if (!sheet || !game.playerMaterial) return;
		sheet.uOffset = column / 8;
		sheet.vOffset = (DIRECTIONS - 1 - game.direction) / 8;
		if (game.playerMaterial.diffuseTexture !== sheet) game.playerMaterial.diffuseTexture = sheet;
	};

	game.showWalkFrame = () => {
		const sheet = game.charTexture;
		if (!sheet) return;
		const cycle = sheet.hvActionFrames ? undefined : game.frameInterval * 8;
		game.walkFrameIndex = spriteParser.characterFrame(sheet, game.direction, game.walkTimer, cycle, true, 8);
		game.showFigure(sheet, game.walkFrameIndex);
	};

	function lookNow() {
		const options = game.serverSelfState?.effectState;
		const job = characterData.renderJob(game.charClass, game.charJob || "Wizard", game.charClothColor, options);
		const weapon = game.serverOnline ? game.serverWeaponType : game.equippedItems?.weapon?.weaponTypeId;
		const weaponType = Number(weapon) || 0;
		const look = [game.charGender, game.charHair, game.charHairColor, characterData.spriteKey(job), weaponType];
		return { job, weaponType, key: [game._characterSession, ...look].join(":") };
	}

	game.keepFigureCurrent = () => {
		if (lookNow().key !== (drawing ?? drawn)) game.updateCharacterTexture();
	};

	game.updateCharacterTexture = () => {
		const { charGender, charHair, charHairColor, scene } = game;
		if (!scene) return;
		const { job, weaponType, key } = lookNow();
		if (key === drawing) return;
		const sameStay = game.stay.stamp();
		drawing = key;
		wanted = job;
		const request = ++requests;
		retain();
		const loads = SHEETS.map(([, state]) =>
			spriteParser.loadCharacterTexture(state, scene, charGender, charHair, charHairColor, job, weaponType),
		);
		const current = (): boolean => request === requests && sameStay();
		Promise.all(loads).then(
			(sheets) => {
				if (!current()) return retain();
				drawing = null;
				drawn = key;
				SHEETS.forEach(([field], index) => {
					game[field] = sheets[index]!;
				});
				game.charTexture = game.charWalkTexture;
				freeOwn();
				game.renderSpriteJob = job;
				game.showFigure(poseSheet(game), 0);
				characterData.applyRenderScale(game.playerMesh, job);
				retain();
				console.log(`[GAMEPLAY_TEST] Figure drawn: ${characterData.spriteKey(job)}, hair ${charHair}/${charHairColor}`);
				game.updateAvatarImage();
			},
			(error) => {
				if (!current()) return;
				drawing = drawn = null;
				console.warn("[GAMEPLAY_TEST] Fallback to pre-baked walk sprite:", error);
				game.loadFallbackTexture();
				game.updateAvatarImage();
			},
		);
	};

	game.loadFallbackTexture = () => {
		if (!game.scene) return;
		freeOwn();
		const sheet = readyWalk(game.scene, game.charGender === "f" ? "f" : "m");
		ownTextures.add(sheet);
		// Nobody sits down or falls in the body of whoever was drawn before.
		for (const [field] of SHEETS) game[field] = null;
		game.charTexture = sheet;
		game.charWalkTexture = sheet;
		game.charAttackTexture = sheet;
		game.showFigure(sheet, 0);
	};

	game.updateCharacterActionPose = (now) => {
		const motion = game.characterActionMotion;
		if (!motion) return false;
		if (!game.isCurrent(motion) || now >= motion.start + motion.duration) {
			game.characterActionMotion = null;
			return false;
		}
		if (game.isPlayerDead || game.isSitting || game.skillCast) return false;
		const sheet = motion.state === "hurt" ? game.charHurtTexture : game.charPickupTexture;
		if (!sheet || !game.playerMaterial) return false;
		const passed = now - motion.start;
		game.showFigure(sheet, spriteParser.characterFrame(sheet, game.direction, passed, motion.duration, false, 3));
		return true;
	};
}

function poseSheet(game: Gameplay): Sheet | null {
	if (game.isPlayerDead) return game.charDieTexture;
	if (game.skillCast) return game.charCastTexture;
	return game.isSitting ? game.charSitTexture : game.charWalkTexture;
}
