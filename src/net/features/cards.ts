// Putting a card into equipment: choose the card, hear from the server where it fits, choose the equipment.

import { hasMark } from "../../data/crafted-items";
import { clock } from "../../shell/clock";
import { packet } from "../client-packet";
import type { ClientCommand } from "../commands";
import type { NewEvent } from "../events";
import { CARD } from "../item-types";
import type { MapSession } from "../map-session";
import type { ProtocolFeature } from "../protocol";
import { bagIndex, u16 } from "../wire";
import { take } from "./bag";

declare module "../events" {
	interface ServerEvents {
		cardList: { cardIndex: number; cardId: number; indices: number[] };
		cardResult: { success: boolean; equipmentIndex?: number; cardIndex?: number; message?: string };
	}
}
declare module "../commands" {
	interface ClientCommands {
		cardList: { index: number };
		cardInsert: { index: number; equipmentIndex: number };
	}
}

interface CardSelection {
	index: number;
	/**
	 * Kept beside the index to notice when something else has come to that place in the bag before
	 * the card is put in.
	 */
	itemId: number;
	at: number;
	candidates: number[];
}

interface CardInsertion {
	index: number;
	equipmentIndex: number;
	itemId: number;
	/**
	 * The cards as they were when the request went out; the result is built from these once the
	 * server agrees.
	 */
	cards: number[];
	slot: number;
	amount: number;
	at: number;
}

declare module "../map-session" {
	interface MapSession {
		cardSelection: CardSelection | null;
		cardPending: CardInsertion | null;
	}
}

const CHOICE_MS = 30_000;
const ANSWER_MS = 15_000;

function candidates({ cardSelection }: MapSession, b: Uint8Array): NewEvent | undefined {
	// The answer does not say which card it is for, so it is taken for the latest choice, and
	// ignored when there is none or it is 30 seconds old.
	if (!cardSelection || clock() - cardSelection.at >= CHOICE_MS) return undefined;
	const indices: number[] = [];
	// Each index takes two bytes from the fourth on. A packet of 8 bytes gives two, one of 4 gives
	// an empty list, and a single byte left at the end is not read.
	for (let at = 4; at + 2 <= b.length; at += 2) indices.push(u16(b, at));
	cardSelection.candidates = indices;
	return { type: "cardList", cardIndex: cardSelection.index, cardId: cardSelection.itemId, indices };
}

function inserted(session: MapSession, b: Uint8Array): NewEvent | undefined {
	const { cardPending: pending, inventory } = session;
	const equipmentIndex = u16(b, 2);
	const cardIndex = u16(b, 4);
	// Both places must match the request. With nothing pending the first comparison fails already,
	// so a stray answer changes nothing.
	if (pending?.index !== cardIndex || pending.equipmentIndex !== equipmentIndex) return undefined;
	session.cardPending = null;
	// A refusal ends the choice too, so the player has to start again from the card.
	session.cardSelection = null;
	const success = b[6] === 0;
	if (success) {
		const equipment = inventory.get(equipmentIndex);
		// Only the remembered slot changes: the cards 7, 0, 0, 0 with slot 1 and card 9 become 7,
		// 9, 0, 0.
		if (equipment) equipment.cards = pending.cards.map((held, slot) => (slot === pending.slot ? pending.itemId : held));
		// With 5 cards at the time of the request, 4 must remain. If the bag still has 5, then 5 -
		// min(5, 4) takes 1; if it already has 4, then 4 - min(4, 4) takes 0.
		const card = inventory.get(cardIndex);
		// The server may have taken the card from the bag already; it is not taken twice.
		if (card) take(inventory, card, card.amount - Math.min(card.amount, pending.amount - 1));
		session.inventoryEvent();
	}
	return { type: "cardResult", success, equipmentIndex, cardIndex };
}

/**
 * After 15 seconds the request no longer blocks, but it is not deleted: an answer that comes later
 * is still matched by inserted, unless a newer request has replaced it.
 */
const waiting = ({ cardPending }: MapSession): boolean => cardPending !== null && clock() - cardPending.at < ANSWER_MS;

/** From the choice of a card until it is in, or until the player has thought about it for too long. */
export const choosingCard = (session: MapSession): boolean =>
	waiting(session) || (session.cardSelection !== null && clock() - session.cardSelection.at < CHOICE_MS);

function cardList(command: ClientCommand<"cardList">, session: MapSession): Uint8Array | null {
	const index = bagIndex(command.index);
	const card = session.inventory.get(index);
	if (card?.typeId !== CARD || card.amount < 1) {
		session.emit({ type: "cardResult", success: false, message: "Kad sudah tiada dalam bag." });
		return null;
	}
	// A successful or failed insertion clears the selection, so a new choice made while one is
	// under way would be lost with the answer.
	if (waiting(session)) {
		session.emit({ type: "message", message: "Tunggu pemasangan kad selesai." });
		return null;
	}
	const bytes = packet("UseCard", "H", [index]);
	// With no candidates yet, cardInsert refuses every piece of equipment until the server's list
	// has come.
	session.cardSelection = { index, itemId: card.itemId, at: clock(), candidates: [] };
	return bytes;
}

function cardInsert(command: ClientCommand<"cardInsert">, session: MapSession): Uint8Array | null {
	const index = bagIndex(command.index);
	const equipmentIndex = bagIndex(command.equipmentIndex);
	const { cardSelection: selection, inventory } = session;
	const card = inventory.get(index);
	const equipment = inventory.get(equipmentIndex);
	const cards = equipment?.cards ?? [0, 0, 0, 0];
	// The first empty slot, or -1 when all are filled, which fits then refuses.
	const slot = cards.indexOf(0);
	// The card must be the one chosen, still the same item, within the 30 seconds, and the
	// equipment must be among those the server named.
	const chosen =
		selection?.index === index &&
		clock() - selection.at < CHOICE_MS &&
		selection.candidates.includes(equipmentIndex) &&
		card?.itemId === selection.itemId &&
		card.amount >= 1;
	// What is worn, not identified or missing is refused, and so are cards that hold a mark
	// instead of plain cards.
	const fits = equipment?.identified && !equipment.wear && slot >= 0 && !hasMark(cards);
	if (!chosen || !fits || waiting(session)) {
		const message = "Equipment berubah atau tidak boleh dipasang kad. Pilih semula.";
		session.emit({ type: "cardResult", success: false, message });
		return null;
	}
	const bytes = packet("InsertCard", "HH", [index, equipmentIndex]);
	const { itemId, amount } = card;
	// The cards are copied because the array belongs to the bag and may change before the answer.
	// The amount is the one before the card is used, on which the count in inserted rests.
	session.cardPending = { index, equipmentIndex, itemId, cards: [...cards], slot, amount, at: clock() };
	return bytes;
}

/**
 * Used both on beginning and on leaving, so no choice made before carries over and blocks other
 * dealings.
 */
function forget(session: MapSession): void {
	session.cardSelection = null;
	session.cardPending = null;
}

export const cards: ProtocolFeature = {
	begins: forget,
	leaves: forget,
	reads: { "0x17b": candidates, "0x17d": inserted },
	writes: { cardList, cardInsert },
};
