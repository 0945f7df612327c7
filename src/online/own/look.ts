// How the player's own character looks: what the map server tells of it, and what its sprites show.

import { equipmentData } from "../../data/appearance";
import type { CatalogSkill, ProgressionRecord } from "../../data/character-record";
import { characterData } from "../../data/jobs";
import type { Gameplay } from "../../game/gameplay";
import type { ServerEvent } from "../../net/events";
import { equipmentSprites } from "../../sprites/equipment-layers";
import type { Appearance } from "../../sprites/equipment-parts";
import { takeStates } from "../actors/effects";
import type { Entity } from "../actors/units";

/**
 * A missing key means that the server has told nothing, which differs from 0. For what is missing
 * `ownAppearance` looks at the equipped item, while a told 0 stands as it is.
 */
type Looks = Partial<
	Record<"weapon" | "shield" | "headTop" | "headMid" | "headBottom" | "clothColor" | "robe", number>
>;

declare module "../../game/gameplay" {
	interface Gameplay {
		/** What the character shows, as far as the server has told. */
		serverAppearance: Looks;
		/** The class whose skills are in force; a "stat" may name a new one before its skills come. */
		_serverCatalogClass: number;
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

/** Looks of the figure itself, by their number; class is number 0. */
const BODY = new Map([
	[1, "charHair"],
	[6, "charHairColor"],
	[7, "charClothColor"],
] as const);
/** Looks of what is worn over it. */
const WORN = new Map([
	[2, "weapon"],
	[3, "headBottom"],
	[4, "headTop"],
	[5, "headMid"],
	[7, "clothColor"],
	[8, "shield"],
] as const);

export function installOwnLook(game: Gameplay): void {
	game.serverAppearance = {};
	game._serverCatalogClass = 0;
	const isOwn = (id: number): boolean => id === game.charAccountId;

	// The class and its texture change with each call, but the skills only when a filled catalog
	// comes along. Without one, the old catalog and `_serverCatalogClass` stay as they are.
	function takeClass({ value, catalog, progression, skillAllocation }: ServerEvent<"appearance">): void {
		game.charClass = value;
		game.charJob = characterData.jobName(value);
		game.updateCharacterTexture();
		if (!Array.isArray(catalog) || !catalog.length) return;
		// Compared with the class of the last catalog, not with `charClass`: that one has just
		// been overwritten, and a "stat" may have set it even earlier. It has to be worked out
		// before `_serverCatalogClass` takes the new value.
		const isNew = value !== game._serverCatalogClass;
		game.skillCatalog = catalog as CatalogSkill[];
		game._serverCatalogClass = value;
		// A catalog sent again for the same class leaves allocation, progression and a running
		// cast alone. For a new class the server's own figures come first, then those of the job
		// table, then the usual ones.
		if (isNew) {
			const job = globalThis.HV_BETA_JOBS?.[value];
			const usual = { noviceRequired: value === 0 ? 0 : 9, firstRequired: 0 };
			const limits = job ? { maxBaseLevel: 99, maxJobLevel: job.maxJobLevel } : null;
			game.skillAllocation = skillAllocation ?? job?.skillAllocation ?? usual;
			game.charProgression = (progression as ProgressionRecord | undefined) ?? limits;
			game.cancelSkillCast("", true);
		}
		// Must follow the change of catalog, since it writes the learned levels into the entries
		// of the new one. It does nothing until a list of skills has come.
		game.renewServerSkills();
	}

	game.ownAppearance = () => {
		const { serverAppearance: looks, serverSelfState, equippedItems } = game;
		// What the server told wins, even if it is 0. Otherwise the item's `viewId` counts, and
		// only things held in the hands fall back to their `itemId`: with `viewId` 0 and `itemId`
		// 2101 a shield gives 2101, but a hat gives 0.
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
		// A sheet that names its own base is believed. Otherwise the base follows from which field
		// holds that very sheet, so `charSitTexture` gives 16, and a sheet found in none of them
		// gives 0.
		const base = sheet?.hvActionBase ?? ACTION_BASES.find(([field]) => game[field] === sheet)?.[1] ?? 0;
		// The frame is read back from the sheet's offset, counted in eighths: a `uOffset` of 0.375
		// gives frame 3. So the gear shows the same step as the body.
		equipmentSprites.update(game, scene, game.ownAppearance(), {
			direction: game.direction,
			actionBase: base,
			frame: Math.round((sheet?.uOffset ?? 0) * 8),
			elapsed: game.attackTimer,
			duration: game.attackDuration,
		});
	};

	// A cart told of as a status goes before the option bits. Its first value is held between 1
	// and 9, and a missing one counts as 1. Without that status the first matching bit decides:
	// 128 gives 2, 8 and 128 together give 1, and no match gives -1 + 1 = 0, no cart.
	game.serverActorCartType = (id, state) => {
		const pushed = game.serverStatusEffects.get(id)?.get(equipmentData.cartStatus);
		if (pushed) return Math.min(9, Math.max(1, Number(pushed.values?.[0]) || 1));
		return CART_OPTIONS.findIndex((option) => (state?.effectState ?? 0) & option) + 1;
	};

	game.addFeature({
		enter(character) {
			// A character given as a mere string has no record, so colour and class start at 0.
			// The looks are replaced as a whole, so that nothing worn by the one before remains.
			const record = typeof character === "string" ? undefined : character;
			game.serverAppearance = { clothColor: Number(record?.clothColor) || 0 };
			game._serverCatalogClass = Number(record?.class) || 0;
		},
		hears: {
			entity(event) {
				if (!isOwn(event.id)) return;
				// The state is replaced by the event as a whole, while looks are merged: a slot
				// that the event leaves out keeps what was last told of it.
				game.serverSelfState = event;
				for (const name of ["weapon", "shield", "headTop", "headMid", "headBottom", "clothColor"] as const)
					if (event[name] !== undefined) game.serverAppearance[name] = event[name];
				game.charClothColor = event.clothColor ?? game.charClothColor;
				game.keepFigureCurrent();
			},
			entityState({ id, ...told }) {
				if (!isOwn(id)) return;
				takeStates(game.serverSelfState, told);
				game.keepFigureCurrent();
			},
			appearance(event) {
				const { id, look, value, shield } = event;
				if (!isOwn(id)) return;
				// The cast only satisfies the map's type; a number that isn't in it gives
				// undefined and is passed over. Number 7 is in both maps, so a cloth colour sets
				// `serverAppearance.clothColor` here and `charClothColor` below.
				const worn = WORN.get(look as 2);
				if (worn) game.serverAppearance[worn] = value;
				// A shield can come along with another look. A 0 is taken as well; only an absent
				// one leaves the last in place.
				if (shield !== undefined) game.serverAppearance.shield = shield;
				const body = BODY.get(look as 1);
				if (body) {
					game[body] = value;
					game.updateCharacterTexture();
				}
				if (look === 0) takeClass(event);
			},
		},
	});
}
