// Numbers and words that rise from a point of the world: blows, healing, and what befell somebody.

import { TextBlock } from "../engine/gui";
import { placeOnScreen } from "../engine/projection";
import type { Gameplay } from "../game/gameplay";
import { FACE } from "../kit/text-layout";

interface RisingText {
	txt: TextBlock;
	/** The point of the world that it rises from. */
	x: number;
	y: number;
	z: number;
	/** How far it has risen, in pixels of the HUD. */
	offsetY: number;
	/** What is left of its time, in ms. */
	life: number;
	maxLife: number;
}

declare module "../game/gameplay" {
	interface Gameplay {
		damagePopups: RisingText[];
		spawnDamagePopup(
			x: number,
			y: number,
			z: number,
			damage: number | string,
			isCrit?: boolean,
			isPlayerDamage?: boolean,
			color?: string,
		): void;
		updateDamagePopups(frameMs: number): void;
		clearDamagePopups(): void;
	}
}

const LIFE = 800;
const RISE = 0.045;
const WORLD_RISE = 0.02;

export function wording(damage: number | string, isCrit = false, isPlayerDamage = false, color?: string): string {
	if (color && typeof damage === "string") return damage;
	if (isCrit) return `CRIT! ${damage}`;
	// A colour of one's own says what the number means, so it stands without a sign.
	return isPlayerDamage && !color ? `-${damage}` : String(damage);
}

function colour(isCrit: boolean, isPlayerDamage: boolean, wanted?: string): string {
	if (wanted) return wanted;
	if (isCrit) return "#ef4444";
	return isPlayerDamage ? "#f87171" : "#facc15";
}

export function installNumbers(game: Gameplay): void {
	game.damagePopups = [];
	const place = { x: 0, y: 0 };

	game.spawnDamagePopup = (x, y, z, damage, isCrit = false, isPlayerDamage = false, wanted) => {
		if (!game.hudAdt) return;
		const txt = new TextBlock("risingText", wording(damage, isCrit, isPlayerDamage, wanted));
		txt.fontFamily = FACE;
		txt.fontSize = isCrit ? 32 : 27;
		txt.color = colour(isCrit, isPlayerDamage, wanted);
		txt.outlineWidth = 3;
		txt.outlineColor = "#000000";
		txt.width = "240px";
		txt.height = "42px";
		txt.isHitTestVisible = false;
		// It has no place before the next frame.
		txt.isVisible = false;
		game.hudAdt.addControl(txt);
		game.damagePopups.push({ txt, x, y, z, offsetY: 0, life: LIFE, maxLife: LIFE });
	};

	game.updateDamagePopups = (frameMs) => {
		const popups = game.damagePopups;
		if (!popups.length) return;
		let kept = 0;
		for (const popup of popups) {
			popup.life -= frameMs;
			popup.offsetY += frameMs * RISE;
			if (popup.life <= 0 || !game.scene?.activeCamera || !game.hudAdt) {
				popup.txt.dispose();
				continue;
			}
			const { txt, x, y, z, offsetY } = popup;
			txt.isVisible = placeOnScreen(game.hudAdt, game.scene, x, y + offsetY * WORLD_RISE, z, place);
			txt.leftInPixels = place.x;
			txt.topInPixels = place.y - Math.round(offsetY);
			txt.alpha = popup.life / popup.maxLife;
			popups[kept++] = popup;
		}
		popups.length = kept;
	};

	game.clearDamagePopups = () => {
		for (const { txt } of game.damagePopups) txt.dispose();
		game.damagePopups = [];
	};
}
