// Blows as the map server tells of them: who swings, who is hit, and for how much.

import type { Gameplay } from "../game/gameplay";
import { SIT_DOWN, STAND_UP } from "../net/features/fighting";
import { PLAYER } from "../net/unit-kinds";
import { type Blow, flinch, installPoses, swingOneself } from "./actors/poses";
import { hearSwing, hitSound, loudnessOf } from "./actors/weapon-sounds";

declare module "../game/gameplay" {
	interface Gameplay {
		/** The victim's flinching, and a blow's numbers one after the other; what flies there comes `after` so many ms. */
		showServerDamage(blow: Blow, after?: number): void;
	}
}

const PICK_UP = 1;
const CRITICAL = new Set([10, 13]);
/** Something else than the weapon hits. */
const SILENT = new Set([5, 6, 12]);
const LAST_KIND = 14;
/** What is seen of a hit, by the effects' numbers. */
const SPARKS = 1;
const CRITICAL_SPARKS = 2;

/** In ms; numbers, sounds and sights of one blow keep to it. */
export const BETWEEN_HITS = 100;
const MOST_HITS = 20;

export const hitCount = (count: number): number => Math.min(MOST_HITS, Math.max(1, Math.abs(count || 1)));

/** A blow's damage, shared out among its hits; the last takes what is left over. */
function hitsOf(damage: number, count: number): number[] {
	const total = Math.max(0, damage);
	const hits = total ? hitCount(count) : 1;
	const share = Math.floor(total / hits);
	return Array.from({ length: hits }, (_, hit) => (hit < hits - 1 ? share : total - share * (hits - 1)));
}

export function installServerBlows(game: Gameplay): void {
	installPoses(game);
	const isOwn = (id: number): boolean => id === game.charAccountId;

	/** How loud the weapon is heard; 0 where none strikes. */
	const weaponVolume = ({ source, action }: Blow): number => {
		const byHand = isOwn(source) || game.serverEntity(source)?.serverKind === PLAYER;
		return byHand && !SILENT.has(action) ? loudnessOf(game, source) : 0;
	};

	game.showServerDamage = (blow, after = 0) => {
		const { source, target, action, count, damage } = blow;
		const victim = game.serverEffectActor(target);
		if (!victim) return;
		const isBlow = blow.type === "action";
		const total = Math.max(0, damage) + (isBlow ? Math.max(0, blow.damage2) : 0);
		const volume = isBlow ? weaponVolume(blow) : 0;
		const sound = volume ? hitSound(game, source) : "";
		const isCritical = CRITICAL.has(action);
		const point = game.skillGroundPoint(victim.mesh.position.x, victim.mesh.position.z);
		const show = (amount: number, hit: number): void => {
			if (volume && amount) game.playEffectSound(sound, volume, 45);
			if (isBlow && amount) {
				const sparks = isCritical ? CRITICAL_SPARKS : SPARKS;
				globalThis.HV_SkillEffects?.reference(game.scene, sparks, point, { actor: victim });
			}
			const { x, y, z } = point;
			game.spawnDamagePopup(x + 0.2 * (hit % 2), y + 2, z, amount || "MISS", isCritical, isOwn(target));
		};
		for (const [hit, amount] of hitsOf(total, count).entries()) {
			const wait = after + hit * BETWEEN_HITS;
			if (wait) game.scheduleGameplayTask(() => show(amount, hit), wait);
			else show(amount, hit);
		}
		if (total) flinch(game, victim, blow);
	};

	game.addFeature({
		hears: {
			action(event) {
				const { source, target, action } = event;
				if (action === PICK_UP) return game.playServerCharacterAction(source, "pickup");
				if (action === SIT_DOWN || action === STAND_UP || action > LAST_KIND) return;
				const attacker = game.serverEntity(source);
				if (attacker) game.swingServerActor(attacker, event);
				if (isOwn(source)) swingOneself(game, event, game.serverEffectActor(target));
				const volume = weaponVolume(event);
				if (volume) hearSwing(game, event, volume);
				game.showServerDamage(event);
			},
		},
	});
}
