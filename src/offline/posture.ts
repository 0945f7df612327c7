// Sitting and standing, and the strength that comes back with time.

import type { Gameplay } from "../game/gameplay";
import { BLUE } from "../shell/colors";

/**
 * Switches the player between sitting and standing, and gives back HP and SP over time.
 * installPosture puts both functions on the game object, where they share isSitting: the toggle
 * flips it, and the regeneration reads it to choose interval and amount. updateNaturalRegen takes
 * the ms that have passed and collects them in regenTimer until a tick is due.
 */
declare module "../game/gameplay" {
	interface Gameplay {
		/** Since the last tick that gave strength back, in ms. */
		regenTimer: number;
		toggleSitStand(): void;
		updateNaturalRegen(frameMs: number): void;
	}
}

interface Recovery {
	hp: number;
	sp: number;
}

/** What one tick gives back, before it is cut to what is missing. */
function recovery(maxHp: number, vit: number, maxSp: number, int: number, sitting: boolean): Recovery {
	// At 1000 max HP and 20 VIT the value is 5 + 4 = 9: standing gives 9, sitting floor(13.5) =
	// 13. The minimum of 1 keeps low stats from giving nothing.
	const amount = (value: number): number => Math.floor(Math.max(1, value) * (sitting ? 1.5 : 1));
	return {
		hp: amount(Math.floor(maxHp / 200) + Math.floor((vit || 1) / 5)),
		sp: amount(Math.floor(maxSp / 100) + Math.floor((int || 1) / 6) + 1),
	};
}

export function installPosture(game: Gameplay): void {
	game.regenTimer = 0;

	game.toggleSitStand = () => {
		game.cancelSkillCast("Casting dibatalkan: duduk.");
		if (!game.playerMesh || game.isPlayerDead) return;
		game.isSitting = !game.isSitting;
		game.playerMesh.scaling.setAll(1);
		if (game.isSitting) {
			game.cancelAutoAttack();
			game.stopWalking();
			game.showFigure(game.charSitTexture ?? game.charTexture, 0);
			game.spawnNotificationPopup("Sitting down (HP / SP Regen x2)", BLUE);
			game.showSpeechBubble("(Sitting down)");
		} else {
			game.showFigure(game.charWalkTexture ?? game.charTexture, 0);
			game.spawnNotificationPopup("Standing up", "#e2e8f0");
			game.showSpeechBubble("(Standing up)");
		}
		game.click();
		game.updateHotkeysUI();
	};

	game.updateNaturalRegen = (frameMs) => {
		const { charHp, charMaxHp, charSp, charMaxSp, isSitting } = game;
		// At full HP and SP the timer stands still but keeps what it has collected, which counts
		// after the next loss.
		if (!game.playerMesh || game.isPlayerDead || (charHp >= charMaxHp && charSp >= charMaxSp)) return;
		game.regenTimer += frameMs;
		if (game.regenTimer < (isSitting ? 3000 : 6000)) return;
		game.regenTimer = 0;
		const tick = recovery(charMaxHp, game.charVit, charMaxSp, game.charInt, isSitting);
		// HP above the maximum, while SP are missing, would make the difference negative; the 0
		// keeps a tick from taking HP away.
		const hp = Math.max(0, Math.min(tick.hp, charMaxHp - charHp));
		const sp = Math.max(0, Math.min(tick.sp, charMaxSp - charSp));
		game.charHp += hp;
		game.charSp += sp;
		game.updateHUDStats();
		if (!isSitting) return;
		const { x, y, z } = game.playerMesh.position;
		if (hp) game.spawnDamagePopup(x, y + 0.8, z, `+${hp}`, false, false, "#4ade80");
		if (sp) game.spawnDamagePopup(x, y + 1.2, z, `+${sp} SP`, false, false, BLUE);
	};
}
