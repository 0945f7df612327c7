// The bag of a character that no map server looks after: what the gateway keeps of it, and what using things and putting
// them on brings about here.

import type { InventoryItem, ItemRow } from "../data/belongings";
import { type ItemDefinition, itemDatabase, type UseEffect } from "../data/items";
import { askForCharacter } from "../game/character-request";
import type { Gameplay } from "../game/gameplay";
import type { Cell } from "../game/place";
import type { CollisionGrid } from "../maps/map";
import { replyMessage, succeeded } from "../net/gateway-question";
import { BLUE, GREEN, GREY, RED } from "../shell/colors";
import { SAVE_POINT } from "./defeat";

declare module "../game/gameplay" {
	interface Gameplay {
		/** Requests to the gateway that are under way. While a thing is being used, nothing else changes the bag. */
		_inventoryXhr: { abort(): void } | null;
		_itemUseXhr: { abort(): void } | null;
		/** The first bag of this stay has come. */
		_inventoryInitialized: boolean;
		fetchInventory(): void;
		useItem(item: InventoryItem): void;
		equipItem(item: InventoryItem): void;
		unequipItem(slot: string): void;
	}
}

const FLY_WING = 601;
const BUTTERFLY_WING = 602;
/**
 * A limit, so that a map with hardly any free cells can't hold up the frame.
 */
const TRIES = 200;

/** What the gateway says of the character itself, with the fields that take it. */
const OWN_VALUES = {
	zeny: "charZeny",
	hp: "charHp",
	maxHp: "charMaxHp",
	sp: "charSp",
	maxSp: "charMaxSp",
} as const;

/** Gear whose type names its place on the body. */
const PLACES: ReadonlySet<string | undefined> = new Set(["weapon", "shield", "armor", "headTop", "garment", "shoes"]);

/**
 * A slot given outright wins over the type. Without either the result is undefined, and equipItem
 * does nothing.
 */
const slotOf = ({ slot, type }: Pick<InventoryItem, "slot" | "type">): string | undefined =>
	slot || (PLACES.has(type) ? type : undefined);

/** A cell to land on, or none when chance finds no free one. */
function randomCell(grid: CollisionGrid, chance: () => number): Cell | undefined {
	for (let tries = 0; tries < TRIES; tries++) {
		// The chance is below 1, so a width of 100 gives 0 to 99 and no cell beyond the edge.
		const x = Math.floor(chance() * grid.width);
		const y = Math.floor(chance() * grid.height);
		if (grid.isCellWalkable(x, y)) return { x, y };
	}
	return undefined;
}

/** What the gateway answers to the use of a thing. */
interface Approval {
	amountLeft?: number;
	hp?: unknown;
	sp?: unknown;
}

export function installItemUse(game: Gameplay): void {
	game._inventoryXhr = null;
	game._itemUseXhr = null;
	game._inventoryInitialized = false;
	game.addFeature({
		enter: () => {
			// Each stay begins anew, so that its first bag may set the character's values again.
			game._inventoryInitialized = false;
		},
	});

	const showChange = (): void => {
		game.refreshInventoryState();
		game.updateHUDStats();
		game.persistLocalState();
	};

	game.fetchInventory = () => {
		const state = game.characterState;
		// While a thing is being used the bag isn't asked for, since the answer might still count
		// the thing just spent.
		if (game.charId <= 0 || !state || game._itemUseXhr) return;
		// The newer question replaces an older one, so two answers can't arrive in the wrong
		// order.
		game._inventoryXhr?.abort();
		const path = `/api/inventory?char_id=${game.charId}`;
		askForCharacter(game, "_inventoryXhr", { method: "GET", path }, (reply) => {
			const { body } = reply;
			if (!succeeded(reply)) return;
			if (!body) return console.error("[INVENTORY] Invalid response: no record");
			if (body.success !== true || !Array.isArray(body.items)) return;
			state.syncServer(body.items.filter((row): row is ItemRow => typeof row === "object" && row !== null));
			// Only the first bag of a stay sets health, points and money, and only if nothing was
			// restored from local state. Later answers would undo what fights and potions have
			// changed here meanwhile.
			if (!game._inventoryInitialized && !state.restored) {
				for (const [name, field] of Object.entries(OWN_VALUES)) {
					// A missing or null field becomes NaN and leaves the game's value alone, while
					// a number sent as text is accepted.
					const value = Number(body[name] ?? Number.NaN);
					if (Number.isFinite(value)) game[field] = value;
				}
			}
			game._inventoryInitialized = true;
			showChange();
		});
	};

	/** Spends one and lets it do its work. */
	const apply = (row: InventoryItem, definition: ItemDefinition, landing?: Cell, reply: Approval = {}): void => {
		// Spending comes first: if the row can't be consumed, there is no effect, no landing and
		// no sound.
		if (!game.characterState?.consume(row, reply.amountLeft)) return;
		const effect: Partial<UseEffect> = definition.script?.(game) ?? {};
		const settle = (now: number, gained: number | undefined, told: unknown, most: number): number => {
			// A figure from the gateway takes the place of the local sum. With 10 health, a gain
			// of 45 and nothing told the result is 55; told 60, it is 60. Either way it stays
			// between 0 and the maximum.
			const value = typeof told === "number" && Number.isFinite(told) ? told : now + (gained ?? 0);
			return Math.min(most, Math.max(0, value));
		};
		game.charHp = settle(game.charHp, effect.hp, reply.hp, game.charMaxHp);
		game.charSp = settle(game.charSp, effect.sp, reply.sp, game.charMaxSp);
		if (landing) game.positionPlayerAtCell(landing.x, landing.y);
		if (definition.id === BUTTERFLY_WING) {
			if (game.currentMap === SAVE_POINT.map) game.positionPlayerAtCell(SAVE_POINT.x, SAVE_POINT.y);
			else void game.switchMap(SAVE_POINT.map, SAVE_POINT.x, SAVE_POINT.y);
		}
		showChange();
		if (effect.msg) game.spawnNotificationPopup(effect.msg, GREEN);
		game.playEffectSound(definition.id >= FLY_WING ? "ef_teleportation.mp3" : "se_drink_potion.mp3", 0.2);
	};

	game.useItem = (item) => {
		const state = game.characterState;
		if (!item || !state || game.isPlayerDead || game.isGameplayLoading || game._itemUseXhr) return;
		// The item passed in may be an outdated copy from the display, so the present row is
		// looked up by its key.
		const row = state.inventory().find(({ _sourceKey }) => _sourceKey === item._sourceKey);
		const definition = row && itemDatabase.get(row.itemId);
		if (!row || !definition?.script) return;
		let landing: Cell | undefined;
		if (definition.id === FLY_WING) {
			if (!game.gat) return;
			// The landing is sought before anything is spent, so the wing is kept when no free
			// cell turns up.
			landing = randomCell(game.gat, Math.random);
			if (!landing) return game.spawnNotificationPopup("No safe teleport destination found.", RED);
		}
		// The client keeps these things itself, so they take effect at once, without a request.
		if (row._source === "local") return apply(row, definition, landing);

		// An answer to an earlier fetch could bring back the old amount after the use, so it is
		// called off.
		game._inventoryXhr?.abort();
		game._inventoryXhr = null;
		// Taken before the request, so that the answer can tell whether the map has changed since.
		const sameMap = game.mapLoad.stamp();
		const body = { char_id: game.charId, itemId: row.itemId };
		askForCharacter(game, "_itemUseXhr", { path: "/api/use_item", body }, (reply) => {
			if (!reply.body) {
				game.spawnNotificationPopup("Item use failed. Please try again.", RED);
			} else if (!succeeded(reply) || reply.body.success !== true) {
				game.spawnNotificationPopup(replyMessage(reply, "Item could not be used."), RED);
			} else if (sameMap()) apply(row, definition, landing, reply.body);
			else {
				// The gateway has already spent the thing, so the count must follow. The effect is
				// left out, because a landing cell found on the old map means nothing on this one.
				state.consume(row, (reply.body as Approval).amountLeft);
				game.refreshInventoryState();
				game.persistLocalState();
			}
		});
	};

	// The common end of putting on and taking off. The bag is renewed first, so that the stats are
	// reckoned from the gear now worn.
	const dressed = (slot: string, words: string, color: string): void => {
		game.refreshInventoryState();
		game.recalculateStats();
		// The figure holds what lies in the hand.
		if (slot === "weapon") game.updateCharacterTexture();
		game.persistLocalState();
		game.playEffectSound("ef_coin1.mp3", 0.2);
		game.spawnNotificationPopup(words, color);
	};

	game.equipItem = (item) => {
		if (!item || !game.characterState || game._itemUseXhr) return;
		const slot = slotOf(item);
		// When equip refuses, nothing is shown, saved or played.
		if (slot && game.characterState.equip(item, slot)) dressed(slot, `Equipped: ${item.name}`, BLUE);
	};

	game.unequipItem = (slot) => {
		// Held on to before the slot is emptied, as the message still needs its name.
		const worn = game.characterState?.equipment[slot];
		if (!worn || game._itemUseXhr) return;
		game.characterState!.unequip(slot);
		game.selectedEquipSlot = null;
		dressed(slot, `Unequipped: ${worn.name}`, GREY);
	};
}
