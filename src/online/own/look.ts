// What the player's own character has on, as its sprites show it.

import { equipmentData } from "../../data/appearance";
import { characterData } from "../../data/jobs";
import type { Gameplay } from "../../game/gameplay";
import { equipmentSprites } from "../../sprites/equipment-layers";
import type { Appearance } from "../../sprites/equipment-parts";
import type { Entity } from "../actors/units";

declare module "../../game/gameplay" {
	interface Gameplay {
		ownAppearance(): Appearance;
		updateEquipmentSprites(): void;
		serverActorCartType(id: number, state: Partial<Entity> | undefined): number;
	}
}

const CART_OPTIONS = [8, 128, 256, 512, 1024];

/** Columns of the figure's sheets by what the player does, where a sheet doesn't tell its own. */
const ACTION_BASES = [
	["charWalkTexture", 8],
	["charSitTexture", 16],
	["charDieTexture", 64],
	["charCastTexture", 96],
] as const;

export function installOwnLook(game: Gameplay): void {
	game.ownAppearance = () => {
		const { serverAppearance: looks, serverSelfState, equippedItems } = game;
		const view = (slot: "weapon" | "shield" | "headTop" | "headMid" | "headBottom"): number => {
			const told = looks[slot];
			if (told !== undefined) return told;
			const item = equippedItems?.[slot];
			if (!item) return 0;
			const ofHands = slot === "weapon" || slot === "shield";
			return Number(item.viewId) || (ofHands ? item.itemId || (slot === "weapon" ? game.serverWeaponType : 0) : 0);
		};
		const job =
			game.renderSpriteJob ??
			characterData.renderJob(game.charClass, game.charJob, looks.clothColor, serverSelfState.effectState);
		return {
			jobId: characterData.jobId(job),
			job,
			gender: game.charGender,
			hair: game.charHair,
			hairColor: game.charHairColor,
			weapon: view("weapon"),
			weaponType: game.serverWeaponType,
			shield: view("shield"),
			headTop: view("headTop"),
			headMid: view("headMid"),
			headBottom: view("headBottom"),
			clothColor: looks.clothColor ?? 0,
			cartType: game.serverActorCartType(game.charAccountId, serverSelfState),
		};
	};

	game.updateEquipmentSprites = () => {
		const { playerMaterial: material, scene } = game;
		if (!game.playerMesh || !material || !scene) return;
		const sheet = material.diffuseTexture as NonNullable<Gameplay["charTexture"]> | null;
		const base = sheet?.hvActionBase ?? ACTION_BASES.find(([field]) => game[field] === sheet)?.[1] ?? 0;
		equipmentSprites.update(game, scene, game.ownAppearance(), {
			direction: game.direction,
			actionBase: base,
			frame: Math.round((sheet?.uOffset ?? 0) * 8),
			elapsed: game.attackTimer,
			duration: game.attackDuration,
		});
	};

	game.serverActorCartType = (id, state) => {
		const pushed = game.serverStatusEffects.get(id)?.get(equipmentData.cartStatus);
		if (pushed) return Math.min(9, Math.max(1, Number(pushed.values?.[0]) || 1));
		return CART_OPTIONS.findIndex((option) => (state?.effectState ?? 0) & option) + 1;
	};
}
