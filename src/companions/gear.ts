// Eggs, incubators and what pets wear lie in the bag, and are used from there like everything else.

import type { Gameplay } from "../game/gameplay";
import type { ServerItem } from "../net/features/bag";
import { PET_ACCESSORY, PET_EGG } from "../net/item-types";
import { send } from "../net/network";
import { extend } from "../shell/extend";

declare module "../game/gameplay" {
	interface Gameplay {
		useCompanionIncubator(): void;
	}
}

const INCUBATOR = 643;

/**
 * Rows with an amount of 0 are dropped before `fits` sees them, so used-up stacks are never
 * offered or sent.
 */
export const bagRows = ({ serverInventoryItems: rows }: Gameplay, fits: (row: ServerItem) => boolean): ServerItem[] =>
	rows.filter((row) => row.amount > 0 && fits(row));
export const isAccessory = ({ typeId }: Pick<ServerItem, "typeId">): boolean => typeId === PET_ACCESSORY;
export const isIncubator = ({ itemId }: Pick<ServerItem, "itemId">): boolean => itemId === INCUBATOR;

export function installPetGear(game: Gameplay, window: { close(): void }): void {
	game.useCompanionIncubator = () => {
		if (!game.socialReady()) return;
		// A pet that is out blocks hatching; the player is warned and nothing is sent.
		if (game.companions.pet?.present) return game.warn("Pulangkan pet aktif ke telur dahulu.");
		const [incubator] = bagRows(game, isIncubator);
		if (!incubator) return game.warn("Pet Incubator tiada dalam Beg.");
		// The window closes only if the use request went out, so a failed send leaves it open.
		if (send({ type: "use", index: incubator.index })) window.close();
	};

	/** The row of the bag that is meant, if it is of this type. */
	const companionInventoryItem = ({ index, itemId }: { index?: number; itemId?: number }, type: number) =>
		bagRows(game, (row) => row.typeId === type && (index ? row.index === index : row.itemId === itemId))[0];

	function wear({ index }: ServerItem): void {
		// Without a pet the id becomes 0, which `companionActive` refuses, so the warning below
		// also covers having no pet at all.
		const id = game.companions.pet?.id ?? 0;
		if (game.companionActive("pet", id)) game.sendCompanionCommand({ type: "petEquip", id, index });
		else game.warn("Tiada pet aktif untuk memakai aksesori.");
	}

	// Accessories and eggs are caught here and sent their own way. Every other item, and every
	// item while the server is offline, goes on to `next`.
	extend(game, "useItem", (next) => (item) => {
		const accessory = game.serverOnline && companionInventoryItem(item, PET_ACCESSORY);
		if (accessory) wear(accessory);
		else if (game.serverOnline && companionInventoryItem(item, PET_EGG)) game.useCompanionIncubator();
		else next(item);
	});
	// Only accessories are caught on equipping, so an egg goes on to `next` here, unlike in
	// `useItem`.
	extend(game, "equipItem", (next) => (item) => {
		const accessory = game.serverOnline && companionInventoryItem(item, PET_ACCESSORY);
		if (accessory) wear(accessory);
		else next(item);
	});
}
