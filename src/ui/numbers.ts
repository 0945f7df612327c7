// Numbers and words that rise from a point of the world: blows, healing, and what befell somebody.

import { type Words, WorldText } from "../engine/world-text";
import type { Gameplay } from "../game/gameplay";
import { FACE } from "../kit/text-layout";
import { RED, YELLOW } from "../shell/colors";

interface RisingText {
	txt: Words;
	/** The height in the world that it rises from. */
	y: number;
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
/** From one number to the next above it, by the height of its letters: it rises in the world and on the screen at once. */
const LINE = 0.6;
/** Nearer to each other than this, numbers would overlap; in world units. */
const BESIDE = 1;
/** So many are never seen at once: no frame takes them away, for the page has been out of sight. */
const MOST = 1000;

function wording(damage: number | string, isCrit = false, isPlayerDamage = false, color?: string): string {
	if (color && typeof damage === "string") return damage;
	if (isCrit) return `CRIT! ${damage}`;
	// A colour of one's own says what the number means, so it stands without a sign.
	return isPlayerDamage && !color ? `-${damage}` : String(damage);
}

function colour(isCrit: boolean, isPlayerDamage: boolean, wanted?: string): string {
	if (wanted) return wanted;
	if (isCrit) return "#ef4444";
	return isPlayerDamage ? RED : YELLOW;
}

/** The hits of one blow follow each other faster than their numbers rise: each lifts those before it out of its way. */
function makeRoom(popups: readonly RisingText[], x: number, z: number, size: number): void {
	let least = size * LINE;
	for (let at = popups.length - 1; at >= 0; at--) {
		const popup = popups[at]!;
		if (Math.abs(popup.txt.x - x) > BESIDE || Math.abs(popup.txt.z - z) > BESIDE) continue;
		if (popup.offsetY >= least) break;
		popup.offsetY = least;
		least += popup.txt.size * LINE;
	}
}

export function installNumbers(game: Gameplay): void {
	game.damagePopups = [];
	let numbers: WorldText | null = null;

	const prepare = (): void => {
		numbers ??= new WorldText(game.scene!, game.hudAdt!, FACE, "signs");
	};
	game.addFeature({ ahead: prepare });

	game.spawnDamagePopup = (x, y, z, damage, isCrit = false, isPlayerDamage = false, wanted) => {
		if (!game.hudAdt || !game.scene) return;
		if (game.damagePopups.length >= MOST) game.clearDamagePopups();
		prepare();
		const text = wording(damage, isCrit, isPlayerDamage, wanted);
		const size = isCrit ? 32 : 27;
		const txt = numbers!.add(text, size, colour(isCrit, isPlayerDamage, wanted));
		makeRoom(game.damagePopups, x, z, size);
		Object.assign(txt, { x, y, z });
		game.damagePopups.push({ txt, y, offsetY: 0, life: LIFE, maxLife: LIFE });
	};

	game.updateDamagePopups = (frameMs) => {
		if (!numbers) return;
		const popups = game.damagePopups;
		const isSeen = Boolean(game.scene?.activeCamera);
		let kept = 0;
		for (const popup of popups) {
			const { txt, y } = popup;
			popup.life -= frameMs;
			popup.offsetY += frameMs * RISE;
			if (popup.life <= 0 || !isSeen) {
				numbers.remove(txt);
				continue;
			}
			txt.y = y + popup.offsetY * WORLD_RISE;
			txt.below = -Math.round(popup.offsetY);
			txt.alpha = popup.life / popup.maxLife;
			popups[kept++] = popup;
		}
		popups.length = kept;
		numbers.draw();
	};

	game.clearDamagePopups = () => {
		for (const { txt } of game.damagePopups) numbers?.remove(txt);
		game.damagePopups = [];
		numbers?.draw();
	};
}
