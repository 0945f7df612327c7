// What the character owns, where the map server keeps it: the bag, and what of it is worn.

import type { InventoryItem, ItemRow } from "../../data/belongings";
import { craftedLines } from "../../data/item-words";
import { type ItemKind, itemDatabase } from "../../data/items";
import { characterData } from "../../data/jobs";
import type { Gameplay } from "../../game/gameplay";
import type { ServerItem } from "../../net/features/bag";
import { USABLE } from "../../net/item-types";
import { send } from "../../net/network";
import { whileOnline } from "../server-mode";

declare module "../../game/gameplay" {
	interface Gameplay {
		/** The bag's rows as the server sent them. */
		serverInventoryItems: ServerItem[];
		/** The kind of the worn weapons; 0 with bare hands. */
		serverWeaponType: number;
		/**
		 * Takes the whole bag, not a change to it: what is missing from `rows` is no longer owned
		 * or worn.
		 */
		serverInventory(rows: ServerItem[]): void;
		serverEquippedWeaponType(): number;
		equipItem(item: InventoryItem): void;
		unequipItem(slot: string): void;
		/**
		 * With an `index` that very row is used; without one, the first row of the item that has
		 * any left.
		 */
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
/**
 * One thing can fill several places: a `wear` of 768 is 256 + 512 and covers `headTop` and
 * `headMid`.
 */
const SLOTS = Object.entries(SLOT_MASKS) as [keyof typeof SLOT_MASKS, number][];

/**
 * Only a fallback for items that the client's own table doesn't know.
 */
const typeOf = ({ equipment, typeId }: ServerItem): ItemKind =>
	equipment ? "armor" : USABLE.includes(typeId) ? "usable" : "etc";

/** One row of the bag as the windows know it. What somebody has made tells by whom and of what. */
function bagItem(row: ServerItem, self: { charId: number; charName: string }): ItemRow {
	const known = itemDatabase.get(row.itemId);
	const made = craftedLines(row, self);
	// The order decides who wins: the row overrides the table, but name, icon and type come from
	// the table where it has them. An unknown item 909 is called "Item 909". The key uses the
	// row's index, so two rows of one item stay apart.
	return {
		...known,
		...row,
		...(made.length && { desc: [known?.desc, ...made].filter(Boolean).join("\n") }),
		id: row.itemId,
		_sourceKey: `packet:${row.index}`,
		name: known?.name ?? `Item ${row.itemId}`,
		icon: known?.icon ?? "jellopy.png",
		type: known?.type ?? typeOf(row),
	};
}

export function installServerBelongings(game: Gameplay): void {
	game.serverInventoryItems = [];
	game.serverWeaponType = 0;

	game.serverEquippedWeaponType = () => {
		const { weapon, shield } = game.characterState?.equipment ?? {};
		const right = Number(weapon?.weaponTypeId) || 0;
		// A two-handed weapon lies in both places with the same index and must count once. Only a
		// weapon with another index is a second one.
		const isSecond = shield?.type === "weapon" && shield.index !== weapon?.index;
		const left = isSecond ? Number(shield.weaponTypeId) || 0 : 0;
		return left ? characterData.dualWeaponType(right, left) : right;
	};

	game.serverInventory = (rows) => {
		game.serverInventoryItems = rows;
		const state = game.characterState;
		if (!state) return;
		state.localItems = [];
		state.equipment = {};
		// Keeps the order of `rows`, since the loop below finds each worn item by its position.
		state.serverItems = rows.map((row) => state.normalize(bagItem(row, game), "server"));
		rows.forEach(({ wear = 0, amount }, at) => {
			for (const [slot, mask] of SLOTS)
				if (wear & mask)
					state.equipment[slot] = { ...state.serverItems[at]!, slot, amount: slot === "ammo" ? amount : 1 };
		});
		game.refreshInventoryState();
		const type = game.serverEquippedWeaponType();
		// The figure is redrawn only when the kind of weapon changes, not at each change in the
		// bag.
		if (type === game.serverWeaponType) return;
		game.serverWeaponType = type;
		if (game.scene && game.playerMesh) game.updateCharacterTexture();
	};

	// These only send the request. The bag and what is worn change when the server answers with a
	// new `inventory`.
	whileOnline(game, {
		equipItem({ index, location }) {
			if (index && Number(location)) send({ type: "equip", index, location: Number(location) });
		},
		unequipItem(slot) {
			const index = game.equippedItems?.[slot]?.index;
			if (index) send({ type: "unequip", index });
		},
		useItem({ index, itemId }) {
			if (game.serverSkillMenu) return game.warn("Pilih atau batal menu skill dahulu.");
			const rows = game.serverInventoryItems.filter((row) => row.itemId === itemId && row.amount > 0);
			const row = index ? rows.find((one) => one.index === index) : rows[0];
			if (!row) return;
			// A card isn't used up at once: first the server is asked what it can go into.
			if (itemDatabase.get(itemId)?.type === "card") game.requestServerCardList(row);
			else send({ type: "use", index: row.index });
		},
	});

	// With the kind back at 0, the first bag with an armed character counts as a change and
	// redraws it.
	game.addFeature({
		enter() {
			game.serverInventoryItems = [];
			game.serverWeaponType = 0;
		},
		hears: { inventory: ({ items }) => game.serverInventory(items) },
	});
}
