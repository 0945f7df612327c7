// Putting a card into equipment: choose the card, hear from the server where it fits, choose the equipment.

import { packet } from "../client-packet";
import type { ClientCommand } from "../commands";
import type { MapSession } from "../map-session";
import { HV_TCP_DATA } from "../tables";
import { number } from "../wire";

const CARD = 6;
/**
 * A choice of equipment counts for less than 30 seconds after cardList recorded the card. Later
 * than that, cardInsert refuses and the player starts again from the card.
 */
const CHOICE_MS = 30_000;
const ANSWER_MS = 15_000;
/** In the first slot, a crafted item's or a pet egg's mark: it has no slots. */
const MARKS = [254, 255, 256];

const bagIndex = (value: unknown): number => number(value, 2, HV_TCP_DATA.limits.inventory + 1);

/**
 * A pending insertion blocks both commands until it is cleared or 15 seconds old, so an answer
 * that never arrives can't lock the player out for good.
 */
const waiting = ({ cardPending }: MapSession): boolean =>
	cardPending !== null && Date.now() - cardPending.at < ANSWER_MS;

function cardList(command: ClientCommand<"cardList">, session: MapSession): Uint8Array | null {
	const index = bagIndex(command.index);
	const card = session.inventory.get(index);
	if (card?.typeId !== CARD || card.amount < 1) {
		session.emit({ type: "cardResult", success: false, message: "Kad sudah tiada dalam bag." });
		return null;
	}
	if (waiting(session)) {
		session.emit({ type: "message", message: "Tunggu pemasangan kad selesai." });
		return null;
	}
	// The packet is built before the selection is stored, so a throw here leaves the earlier
	// selection as it was. The candidates start empty, and cardInsert turns down equipment that
	// isn't among them.
	const bytes = packet("UseCard", "H", [index]);
	session.cardSelection = { index, itemId: card.itemId, at: Date.now(), candidates: [] };
	return bytes;
}

function cardInsert(command: ClientCommand<"cardInsert">, session: MapSession): Uint8Array | null {
	const index = bagIndex(command.index);
	const equipmentIndex = bagIndex(command.equipmentIndex);
	const { cardSelection: selection, inventory } = session;
	const card = inventory.get(index);
	const equipment = inventory.get(equipmentIndex);
	const cards = equipment?.cards ?? [0, 0, 0, 0];
	const slot = cards.indexOf(0);
	// The item number is compared again because the slot may hold something else by now.
	const chosen =
		selection?.index === index &&
		Date.now() - selection.at < CHOICE_MS &&
		selection.candidates.includes(equipmentIndex) &&
		card?.itemId === selection.itemId &&
		card.amount >= 1;
	// The slot is the first empty one: cards of [4001, 0, 0, 0] give 1, and four filled slots give
	// -1, which fails.
	const fits = equipment?.identified && !equipment.wear && slot >= 0 && !MARKS.includes(cards[0]!);
	if (!chosen || !fits || waiting(session)) {
		const message = "Equipment berubah atau tidak boleh dipasang kad. Pilih semula.";
		session.emit({ type: "cardResult", success: false, message });
		return null;
	}
	const bytes = packet("InsertCard", "HH", [index, equipmentIndex]);
	const { itemId, amount } = card;
	// The cards are copied so that a later change to the item's own array leaves this record of
	// the state before insertion alone.
	session.cardPending = { index, equipmentIndex, itemId, cards: [...cards], slot, amount, at: Date.now() };
	return bytes;
}

export const cardCommands = { cardList, cardInsert };
