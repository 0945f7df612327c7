// What the window for cards shows at each step of the flow.

import type { Gameplay } from "../../game/gameplay";
import { pageOf } from "../../kit/pager";
import { fitText } from "../../kit/text-layout";
import type { ServerItem } from "../../net/features/bag";
import { cardName, type Gear, gearLabel, gearOf, isFor, isMarked } from "./gear";
import { ROWS, type Sheet } from "./sheet";

/**
 * The state of one visit to the window, changed in place by go, insert and receiveServerCardList.
 * From a piece it runs inspect, pickCard, waiting, equipment, confirm, inserting; from a card it
 * starts at waiting. requestServerCardList puts a new object in its place rather than changing the
 * old one.
 */
export interface CardFlow {
	mode: "inspect" | "pickCard" | "waiting" | "equipment" | "confirm" | "inserting";
	/** The card to insert, by its place in the bag and its item. */
	cardIndex?: number;
	cardId?: number;
	/** The piece it goes into; absent while any fitting one may be picked. */
	equipmentIndex?: number;
	page: number;
	/** The pieces that the server offers. */
	indices?: number[];
}

/** A card in the bag. */
export type Card = Pick<ServerItem, "index" | "itemId"> & { cardLocation?: number };

const FILLED = "#414141";

/**
 * Searches the bag anew at each call instead of holding on to a row, so a piece that has left the
 * bag comes back as undefined.
 */
const gearAt = (game: Gameplay, index?: number): Gear | undefined => {
	const row = game.serverInventoryItems.find((item) => item.index === index);
	return row && gearOf(row);
};

const go = (game: Gameplay, flow: CardFlow, mode: CardFlow["mode"], more: Partial<CardFlow> = {}): void => {
	Object.assign(flow, { mode, ...more });
	game.renderServerCards();
};

/** A list to pick from, in pages. */
const pick = (game: Gameplay, flow: CardFlow, hint: string, rows: Sheet["rows"] & object): Sheet => ({
	hint,
	rows,
	page: flow.page,
	...(rows.length ? {} : { words: "Tiada kad atau equipment yang sesuai dalam bag." }),
	turn(page) {
		// Keeps the page that pageOf answers with, not the one asked for, so the flow and the
		// drawn rows agree.
		flow.page = pageOf(rows, page, ROWS).page;
		game.renderServerCards();
	},
});

function slotsOf(game: Gameplay, flow: CardFlow, gear: Gear): Sheet {
	const { slots = 0, cards, wear } = gear;
	const advice = wear
		? "Tanggalkan equipment sebelum pasang."
		: "Klik slot kosong untuk pilih kad. Kad masuk slot kosong pertama.";
	const row = (slot: number) => {
		const line = (words: string): string => `SLOT ${slot + 1}  ${fitText(words, 760, 27)}`;
		// This test comes before the look at cards, so the entries of a marked piece are never
		// shown as card names.
		if (isMarked(gear)) return { text: line("Slot khas — pemasangan kad tidak tersedia"), fill: FILLED };
		if (cards[slot]) return { text: line(cardName(cards[slot])), fill: FILLED };
		const act = (): void => {
			if (wear) game.warn("Tanggalkan equipment dahulu.");
			else go(game, flow, "pickCard", { page: 0 });
		};
		return { text: line("Kosong — PASANG KAD"), act };
	};
	return {
		hint: `${fitText(gearLabel(gear), 950, 27)}\n${advice}`,
		rows: Array.from({ length: Math.min(ROWS, slots) }, (_, slot) => row(slot)),
		...(slots ? {} : { words: "Equipment ini tiada slot kad." }),
		removal: game.openBetaCardRemoval,
	};
}

/** Nothing when what the flow is about has gone. */
export function sheetOf(game: Gameplay, flow: CardFlow, insert: () => void): Sheet | undefined {
	// Both waiting modes are answered before any piece is looked up. A flow that began from a card
	// has no equipmentIndex yet, and the lookup below would make the window close.
	if (flow.mode === "waiting") return { hint: "", words: "Meminta equipment yang sesuai daripada server..." };
	if (flow.mode === "inserting") return { hint: "", words: "Memasang kad. Tunggu keputusan server." };
	if (flow.mode === "equipment") {
		// Pieces that have left the bag since the server answered drop out: of indices 3 and 7,
		// with 7 gone, one row remains.
		const pieces = (flow.indices ?? []).flatMap((index) => gearAt(game, index) ?? []);
		const hint =
			"Pilih equipment. Kad masuk slot kosong pertama.\nEquipment mesti berada dalam bag dan ada slot kosong.";
		const rows = pieces.map((piece) => ({
			text: fitText(gearLabel(piece), 900, 27),
			act: () => go(game, flow, "confirm", { equipmentIndex: piece.index }),
		}));
		return pick(game, flow, hint, rows);
	}
	// The modes from here on are about one piece; without it the caller closes the window.
	const gear = gearAt(game, flow.equipmentIndex);
	if (!gear) return undefined;
	if (flow.mode === "inspect") return slotsOf(game, flow, gear);
	if (flow.mode === "confirm")
		return {
			hint: gearLabel(gear),
			words: `Satu ${cardName(flow.cardId!)} akan digunakan.\nKad dipasang pada slot kosong pertama.\nRemove semua kad tersedia melalui Beta Helper.`,
			agree: insert,
		};
	const cards = game.inventory.filter(
		({ type, amount, cardLocation }) => type === "card" && amount > 0 && isFor(gear, Number(cardLocation)),
	);
	const rows = cards.map((card) => ({
		text: fitText(`${card.name} x${card.amount}`, 900, 27),
		// Starts a new flow in waiting mode for the same piece. The server's list is then narrowed
		// to that piece, which the player picks once more before confirming.
		act: () => game.requestServerCardList(card as Card, flow.equipmentIndex),
	}));
	return pick(game, flow, `Pilih kad untuk ${fitText(gear.name, 620, 27)}`, rows);
}
