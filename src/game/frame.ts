// The world's one step before every drawn frame. Everything that moves with time is moved from here, in this order.

import { clock } from "../shell/clock";
import { followWithCamera } from "./camera";
import type { Gameplay } from "./gameplay";
import { cellAt } from "./place";
import { walkOn } from "./walking";

declare module "./gameplay" {
	interface Gameplay {
		/** Phase of the tap marker's pulse. */
		cursorPulse: number;
		/** The cell that the coordinates on the HUD tell. */
		shownCellX: number;
		shownCellY: number;
		updateGameplayFrame(): void;
	}
}

const HIT_FLASH = 160;
const PORTAL_REACH = 1.8 * 1.8;

export function installFrame(game: Gameplay): void {
	game.cursorPulse = 0;
	game.shownCellX = -1;
	game.shownCellY = -1;

	game.updateGameplayFrame = () => {
		game.waterAnim?.();
		const player = game.playerMesh;
		if (!player || !game.isLoaded) return;
		const now = clock();
		const frameMs = now - game.lastTime;
		game.lastTime = now;

		game.updateSkillCasting(now);
		if (game.isWalking) walk(game, frameMs);
		showPose(game, frameMs, now);
		game.updateCharacterActionPose(now);
		fadeHitFlash(game, frameMs);
		if (game.serverOnline) game.updateEquipmentSprites?.();

		followWithCamera(game);
		// What hangs over the world is placed by where the camera looks now, not by the last frame.
		game.scene?.updateTransformMatrix();
		game.placeCharacterName();
		showWhereabouts(game);
		globalThis.HV_WarpPortal?.update(game.warpMeshes, now, player.position);
		enterPortal(game, now);

		game.updateMonsters(frameMs, now);
		game.updateDamagePopups(frameMs);
		game.updateSpeechBubble(frameMs);
		game.updateNaturalRegen(frameMs);
	};
}

function walk(game: Gameplay, frameMs: number): void {
	game.isAttacking = false;
	if (!walkOn(game, frameMs)) {
		game.stopWalking();
		game.walkFrameIndex = 0;
		game.showFigure(game.charTexture, 0);
		return;
	}
	game.walkTimer += frameMs;
	game.showWalkFrame();
	if (game.clickCursor?.isVisible) {
		game.cursorPulse += frameMs * 0.008;
		game.clickCursor.scaling.setAll(1 + 0.18 * Math.sin(game.cursorPulse));
	}
}

/** What the player is doing decides the picture; a walk has drawn its own. */
function showPose(game: Gameplay, frameMs: number, now: number): void {
	if (game.isPlayerDead) game.showFigure(game.charDieTexture ?? game.charTexture, 0);
	else if (game.skillCast) return;
	else if (game.isAttacking) game.updateAttack(frameMs, now);
	else if (game.isSitting) game.showFigure(game.charSitTexture ?? game.charTexture, 0);
	else if (!game.isWalking) game.showFigure(game.charIdleTexture ?? game.charWalkTexture ?? game.charTexture, 0);
}

function fadeHitFlash(game: Gameplay, frameMs: number): void {
	if (game.playerHitFlashTimer <= 0) return;
	game.playerHitFlashTimer -= frameMs;
	const left = Math.max(0, game.playerHitFlashTimer / HIT_FLASH);
	// Whoever plays dead lies flat, however hard the last blow was.
	if (!game.isTrickDead) game.playerMesh!.scaling.set(1 + 0.12 * left, 1 - 0.1 * left, 1);
	if (!game.isPlayerDead) game.playerMaterial?.emissiveColor.set(0.6 * left, 0.1 * left, 0.1 * left);
}

/** Coordinates, and the marker on the small map. */
function showWhereabouts(game: Gameplay): void {
	const grid = game.gat;
	if (!grid) return;
	const { x, z } = game.playerMesh!.position;
	const cell = cellAt(x, z, grid);
	if (cell.x !== game.shownCellX || cell.y !== game.shownCellY) {
		game.shownCellX = cell.x;
		game.shownCellY = cell.y;
		if (game.coordTxt) game.coordTxt.text = `[ ${cell.x}, ${cell.y} ]`;
	}
	game.placeMinimapMarker((x + grid.halfW) / grid.width, (grid.height - (z + grid.halfH)) / grid.height);
}

/** In local play one walks into a portal. Whoever arrived on one must step out of all portals first. */
function enterPortal(game: Gameplay, now: number): void {
	if (game.isWarping || game._itemUseXhr) return;
	const { x, z } = game.playerMesh!.position;
	const portals = game.serverOnline ? [] : game.warpMeshes;
	const portal = portals.find(({ pos }) => (pos.x - x) ** 2 + (pos.z - z) ** 2 < PORTAL_REACH);
	if (!portal) game._warpBlockedUntilExit = false;
	else if (!game._warpBlockedUntilExit && now >= game.portalCooldownUntil) game.handleWarpPortal(portal);
}
