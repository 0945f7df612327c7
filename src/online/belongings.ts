// What the character owns and can do, where the map server keeps it: the bag, what is worn, and the skills.

import { equipmentData } from "../data/appearance";
import type { InventoryItem, ItemRow } from "../data/belongings";
import { type ItemKind, itemDatabase } from "../data/items";
import { characterData } from "../data/jobs";
import type { Gameplay } from "../game/gameplay";
import type { ServerItem } from "../net/features/bag";
import type { SkillRecord } from "../net/features/skills";
import { send } from "../net/network";
import { YELLOW } from "../shell/colors";
import { extend } from "../shell/extend";
import { equipmentSprites } from "../sprites/equipment-layers";
import type { Appearance } from "../sprites/equipment-parts";
import { whileOnline } from "./server-mode";
import type { Entity } from "./units";

declare module "../game/gameplay" {
	interface Gameplay {
		/** The bag's rows as the server sent them. */
		serverInventoryItems: ServerItem[];
		/** The kind of the worn weapons; 0 with bare hands. */
		serverWeaponType: number;
		/**
		 * Keyed by the skill's number. The rows are kept here because the catalog may come later
		 * than the list, and renewServerSkills then reads them.
		 */
		serverSkillLevels: Map<number, SkillRecord>;
		/** A list of skills has come: only now does a missing one mean that it isn't learned. */
		_serverSkillsReady: boolean;
		/**
		 * Takes the whole bag, not a change to it: whatever the rows leave out is gone from the
		 * windows and from the body.
		 */
		serverInventory(rows: ServerItem[]): void;
		serverEquippedWeaponType(): number;
		/** What the player's own character has on, as its sprites show it. */
		ownAppearance(): Appearance;
		updateEquipmentSprites(): void;
		/**
		 * 0 means no cart; otherwise the number of the cart's look, from 1 upwards.
		 */
		serverActorCartType(id: number, state: Partial<Entity> | undefined): number;
		serverSkills(rows: readonly SkillRecord[]): void;
		/** Fits the skills' levels into a catalog that has just come. */
		renewServerSkills(): void;
		/** The server has answered what the skill window asked. */
		skillsAnswered(): void;

		/**
		 * Without an id it only draws the list again; with one it asks the server to learn that
		 * skill.
		 */
		requestSkills(id?: string): void;
		equipItem(item: InventoryItem): void;
		unequipItem(slot: string): void;
		useItem(item: Pick<InventoryItem, "itemId"> & Partial<InventoryItem>): void;
	}
}

/** The places on the body, as the server's bits. */
const SLOT_MASKS = {
	headTop: 256,
	headMid: 512,
	headBottom: 1,
	armor: 16,
	weapon: 2,
	shield: 32,
	garment: 4,
	shoes: 64,
	accessory1: 8,
	accessory2: 128,
	ammo: 32768,
} as const;
const SLOTS = Object.entries(SLOT_MASKS) as [keyof typeof SLOT_MASKS, number][];

/**
 * Bits of effectState. A cart's number is its place in this list plus one, so the order must stay
 * as it is.
 */
const CART_OPTIONS = [8, 128, 256, 512, 1024];
const USABLE = [0, 2];

/**
 * Only asked for items that the database doesn't know. The equipment flag goes before typeId, so a
 * row with the flag and typeId 0 is still "armor".
 */
const typeOf = ({ equipment, typeId }: ServerItem): ItemKind =>
	equipment ? "armor" : USABLE.includes(typeId) ? "usable" : "etc";

/** One row of the bag as the windows know it. */
export function bagItem(row: ServerItem): ItemRow {
	// The row is spread over the database entry, so the server's fields win where both have one.
	// Name, icon and type are set after both, from the database first, and an unknown item still
	// gets something to show.
	const known = itemDatabase.get(row.itemId);
	return {
		...known,
		...row,
		id: row.itemId,
		_sourceKey: `packet:${row.index}`,
		name: known?.name ?? `Item ${row.itemId}`,
		icon: known?.icon ?? "jellopy.png",
		type: known?.type ?? typeOf(row),
	};
}

/** Columns of the figure's sheets by what the player does, where a sheet doesn't tell its own. */
const ACTION_BASES = [
	["charWalkTexture", 8],
	["charSitTexture", 16],
	["charDieTexture", 64],
	["charCastTexture", 96],
] as const;

export function installServerBelongings(game: Gameplay): void {
	game.serverInventoryItems = [];
	game.serverWeaponType = 0;
	game.serverSkillLevels = new Map();
	game._serverSkillsReady = false;

	// Builds the character's items and equipment anew from the rows. The rows are stored even
	// while there is no character state; the rest is then left undone.
	game.serverInventory = (rows) => {
		game.serverInventoryItems = rows;
		const state = game.characterState;
		if (!state) return;
		state.localItems = [];
		state.equipment = {};
		// Keeps the order of the rows: the loop below finds each row's item by the same position.
		state.serverItems = rows.map((row) => state.normalize(bagItem(row), "server"));
		rows.forEach(({ wear = 0, amount }, at) => {
			// A row may fill several places. With wear 34, which is 2 + 32, the same item lands in
			// both weapon and shield; with 768 it takes headTop and headMid. Outside the ammo slot
			// a worn item counts as one, whatever the row's amount.
			for (const [slot, mask] of SLOTS)
				if (wear & mask)
					state.equipment[slot] = { ...state.serverItems[at]!, slot, amount: slot === "ammo" ? amount : 1 };
		});
		game.refreshInventoryState();
		// Reads the equipment filled above, so it can't be asked earlier. The figure is drawn
		// again only when this type has changed and there is a figure to draw.
		const type = game.serverEquippedWeaponType();
		if (type === game.serverWeaponType) return;
		game.serverWeaponType = type;
		if (game.scene && game.playerMesh) game.updateCharacterTexture();
	};

	game.serverEquippedWeaponType = () => {
		const { weapon, shield } = game.characterState?.equipment ?? {};
		const right = Number(weapon?.weaponTypeId) || 0;
		// A weapon that fills both hands stands in both slots with the same index and must not
		// count twice. Only a weapon of another row in the shield slot makes a pair, and a real
		// shield never does.
		const isSecond = shield?.type === "weapon" && shield.index !== weapon?.index;
		const left = isSecond ? Number(shield.weaponTypeId) || 0 : 0;
		return left ? characterData.dualWeaponType(right, left) : right;
	};

	game.ownAppearance = () => {
		const { serverAppearance: looks, serverSelfState, equippedItems } = game;
		// What the server told of a look wins, even a 0, which shows nothing. Otherwise the worn
		// item's viewId is taken. Without one, the hands fall back on the itemId and the weapon at
		// last on its type, while headgear stays unseen.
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
		const sprites = equipmentSprites;
		if (!sprites?.update || !game.playerMesh || !material || !scene) return;
		const sheet = material.diffuseTexture as NonNullable<Gameplay["charTexture"]> | null;
		// The sheet's own base goes first. Otherwise the sheet is compared by identity with the
		// game's textures: the sitting one gives 16, and one that is not in the table gives 0.
		const base = sheet?.hvActionBase ?? ACTION_BASES.find(([field]) => game[field] === sheet)?.[1] ?? 0;
		// The frame is read back from the sheet's offset in eighths: 0.375 gives 3. Rounding keeps
		// a slightly inexact offset on its column.
		sprites.update(game, scene, game.ownAppearance(), {
			direction: game.direction,
			actionBase: base,
			frame: Math.round((sheet?.uOffset ?? 0) * 8),
			elapsed: game.attackTimer,
			duration: game.attackDuration,
		});
	};

	game.serverActorCartType = (id, state) => {
		const status = equipmentData.cartStatus;
		const pushed = status === undefined ? undefined : game.serverStatusEffects?.get(id)?.get(status);
		// A cart status goes before the effect bits. Its first value is held between 1 and 9: 12
		// gives 9, and a missing value or 0 gives 1.
		if (pushed) return Math.min(9, Math.max(1, Number(pushed.values?.[0]) || 1));
		// The first bit found decides: 128 alone is at place 1 and gives 2, while 8 and 128
		// together give 1. With no bit set, findIndex answers -1 and the sum is 0.
		return CART_OPTIONS.findIndex((option) => (state?.effectState ?? 0) & option) + 1;
	};

	game.skillsAnswered = () => {
		game._skillRequestPending = false;
		game.renderSkillList();
	};

	/** Until a list has come no level is known, and an empty catalog says nothing about what can be done. */
	const knowsSkills = (): boolean => game._serverSkillsReady && game.skillCatalog.length > 0;

	// While the skills aren't known, hotkeys can't be judged and stay as they are. The usual check
	// is run on an empty list just to get the number of places, and each place is then filled from
	// the given slots or left null.
	extend(game, "validHotkeys", (next) => (slots) => {
		if (!game.serverOnline || knowsSkills()) return next(slots);
		const inPlace = next([]);
		return inPlace.map((_, index) => (slots[index] as (typeof inPlace)[0] | undefined) ?? null);
	});

	// The list and the catalog may come in either order. Whichever comes first finds knowsSkills
	// false and stops here; the second does the work for both.
	game.renewServerSkills = () => {
		if (!knowsSkills()) return;
		for (const skill of game.skillCatalog) {
			const row = game.serverSkillLevels.get(skill.dbId ?? 0);
			// With the list there, a skill without a row counts as not learned and drops to 0. Its
			// costs and range are left as the catalog has them.
			skill.level = row?.level ?? 0;
			skill.serverUpgradable = Boolean(row?.upFlag);
			if (row) Object.assign(skill, { spCosts: { default: row.sp }, range: row.range2 });
		}
		// Comes after the levels, so that the check sees the new ones. What it leaves is then
		// saved and drawn.
		game.hotkeySlots = game.validHotkeys(game.hotkeySlots);
		game.persistLocalState();
		game.updateHotkeysUI();
		game.skillsAnswered();
		if (game.statusWindow?.isVisible) game.updateStatusWindowUI();
	};

	game.serverSkills = (rows) => {
		// Must be set before renewing, which would otherwise turn back at once.
		game._serverSkillsReady = true;
		game.serverSkillLevels = new Map(rows.map((row) => [row.id, row]));
		game.renewServerSkills();
	};

	whileOnline(game, {
		requestSkills(id) {
			// An id that is unknown or has no dbId sends nothing.
			const skill = id && game.skillInfo(id)?.dbId;
			if (!id) game.renderSkillList();
			else if (skill) send({ type: "learn", skill });
		},
		equipItem({ index, location }) {
			// An index of 0 or none counts as no row, and a location that is no number or 0 as no
			// place to wear it; neither is sent.
			if (index && Number(location)) send({ type: "equip", index, location: Number(location) });
		},
		unequipItem(slot) {
			const index = game.equippedItems?.[slot]?.index;
			if (index) send({ type: "unequip", index });
		},
		useItem({ index, itemId }) {
			if (game.serverSkillMenu) return game.spawnNotificationPopup("Pilih atau batal menu skill dahulu.", YELLOW);
			const rows = game.serverInventoryItems.filter((row) => row.itemId === itemId && row.amount > 0);
			// With an index, exactly that row must still hold the item; without one, the first row
			// that has any left is used.
			const row = index ? rows.find((one) => one.index === index) : rows[0];
			if (!row) return;
			// A card isn't used up directly: the server is first asked for the list that goes with
			// it.
			if (itemDatabase.get(itemId)?.type === "card") game.requestServerCardList(row);
			else send({ type: "use", index: row.index });
		},
	});

	game.addFeature({
		// Also turns the ready flag off, so the hotkeys are kept unjudged until this stay's own
		// list has come.
		enter() {
			game.serverInventoryItems = [];
			game.serverWeaponType = 0;
			game.serverSkillLevels = new Map();
			game._serverSkillsReady = false;
		},
		hears: {
			inventory: ({ items }) => game.serverInventory(items),
			skills: ({ skills }) => game.serverSkills(skills),
		},
	});
}
