// Cards in equipment: what sits in the slots of a piece, and which card goes where. The server names the equipment that a
// card fits; the player confirms, for a card can't be put in twice.

import { itemDatabase } from "../../data/items";
import type { Rectangle } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { WINDOW } from "../../kit/hud-style";
import { pageOf } from "../../kit/pager";
import { fitText } from "../../kit/text-layout";
import { type Arrangement, arrange, panel } from "../../kit/window-kit";
import type { ServerEvents } from "../../net/events";
import type { ServerItem } from "../../net/features/bag";
import { send } from "../../net/network";
import { YELLOW } from "../../shell/colors";
import { cardCount, cardName, type Gear, gearLabel, gearOf, isMarked, mayTake } from "./gear";
import { paint, ROWS, type Shape, type Sheet, UPRIGHT, WIDE } from "./sheet";

interface CardFlow {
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

type Card = Pick<ServerItem, "index" | "itemId">;

declare module "../../game/gameplay" {
	interface Gameplay {
		serverCards: Rectangle | null;
		serverCardFlow: CardFlow | null;
		/** Opens the card slots of a thing; only a map server knows them. */
		showServerCards(item: { index?: number }): void;
		requestServerCardList(card: Card, equipmentIndex?: number): void;
		receiveServerCardList(event: ServerEvents["cardList"]): void;
		renderServerCards(): void;
		closeServerCards(): void;
		cardCount(item: Partial<Gear>): number;
		cardEquipmentLabel(item: Gear): string;
	}
}

const FILLED = "#414141";
const GREEN = "#86efac";
const PATIENCE = 10_000;

export function installCards(game: Gameplay): void {
	let shape = WIDE;
	let timer: ReturnType<typeof setTimeout> | undefined;
	game.serverCards = null;
	game.serverCardFlow = null;
	game.cardCount = cardCount;
	game.cardEquipmentLabel = gearLabel;

	const say = (words: string, color = YELLOW): void => game.spawnNotificationPopup(words, color);
	const gearAt = (index?: number): Gear | undefined => {
		const row = game.serverInventoryItems.find((item) => item.index === index);
		return row && gearOf(row);
	};

	game.closeServerCards = () => {
		clearTimeout(timer);
		game.serverCardFlow = null;
		if (game.serverCards) game.serverCards.isVisible = false;
	};

	/** Waits for the server's answer to this flow, and no longer than that. */
	function await10(flow: CardFlow, otherwise: string): void {
		clearTimeout(timer);
		timer = setTimeout(() => {
			if (game.serverCardFlow !== flow) return;
			game.closeServerCards();
			say(otherwise);
		}, PATIENCE);
	}

	game.showServerCards = ({ index }) => {
		if (!game.serverOnline) return;
		game.closeServerCards();
		game.serverCardFlow = { mode: "inspect", equipmentIndex: index, page: 0 };
		game.renderServerCards();
	};

	game.requestServerCardList = ({ index, itemId }, equipmentIndex) => {
		const { cardLocation } = itemDatabase.get(itemId) ?? {};
		const fits = game.serverInventoryItems.some(
			(row) => mayTake(gearOf(row), cardLocation) && (!equipmentIndex || row.index === equipmentIndex),
		);
		if (!fits) return say("Tiada slot sesuai dalam bag. Tanggalkan equipment sebelum pasang kad.");
		game.closeServerCards();
		const flow: CardFlow = { mode: "waiting", cardIndex: index, cardId: itemId, equipmentIndex, page: 0 };
		game.serverCardFlow = flow;
		game.renderServerCards();
		send({ type: "cardList", index });
		await10(flow, "Senarai kad tidak diterima. Pilih semula equipment yang ada slot kosong.");
	};

	game.receiveServerCardList = ({ cardIndex, cardId, indices }) => {
		const flow = game.serverCardFlow;
		if (flow?.mode !== "waiting" || flow.cardIndex !== cardIndex || flow.cardId !== cardId) return;
		clearTimeout(timer);
		flow.indices = flow.equipmentIndex ? indices.filter((index) => index === flow.equipmentIndex) : indices;
		flow.mode = "equipment";
		game.renderServerCards();
	};

	function insert(flow: CardFlow): void {
		flow.mode = "inserting";
		game.renderServerCards();
		send({ type: "cardInsert", index: flow.cardIndex!, equipmentIndex: flow.equipmentIndex! });
		await10(flow, "Keputusan kad belum diterima. Semak bag sebelum cuba semula.");
	}

	function build(): Rectangle {
		const window = panel("serverCards", {}, WINDOW);
		window.zIndex = 600;
		game.serverCards = window;
		const way = (of: Shape, largest: Pick<Arrangement, "upright" | "across">) => ({
			...{ width: of.width, height: of.height, ...largest },
			taken() {
				shape = of;
				if (window.isVisible) game.renderServerCards();
			},
		});
		window.isVisible = false;
		arrange(game.hudAdt!, window, way(WIDE, { across: 1.45 }), way(UPRIGHT, { upright: 1.6 }));
		game.hudAdt!.addControl(window);
		return window;
	}

	const go = (flow: CardFlow, mode: CardFlow["mode"], more: Partial<CardFlow> = {}): void => {
		Object.assign(flow, { mode, ...more });
		game.renderServerCards();
	};

	/** A list to pick from, in pages. */
	const pick = (flow: CardFlow, hint: string, rows: Sheet["rows"] & object): Sheet => ({
		...{ hint, rows, page: flow.page },
		...(rows.length ? {} : { words: "Tiada kad atau equipment yang sesuai dalam bag." }),
		turn(page) {
			flow.page = pageOf(rows, page, ROWS).page;
			game.renderServerCards();
		},
	});

	function slotsOf(flow: CardFlow, gear: Gear): Sheet {
		const { slots = 0, cards, wear } = gear;
		const advice = wear
			? "Tanggalkan equipment sebelum pasang."
			: "Klik slot kosong untuk pilih kad. Kad masuk slot kosong pertama.";
		const row = (slot: number) => {
			const line = (words: string): string => `SLOT ${slot + 1}  ${fitText(words, 760, 27)}`;
			if (isMarked(gear)) return { text: line("Slot khas — pemasangan kad tidak tersedia"), fill: FILLED };
			if (cards[slot]) return { text: line(cardName(cards[slot])), fill: FILLED };
			const act = (): void => {
				if (wear) say("Tanggalkan equipment dahulu.");
				else go(flow, "pickCard", { page: 0 });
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
	function sheetOf(flow: CardFlow): Sheet | undefined {
		if (flow.mode === "waiting") return { hint: "", words: "Meminta equipment yang sesuai daripada server..." };
		if (flow.mode === "inserting") return { hint: "", words: "Memasang kad. Tunggu keputusan server." };
		if (flow.mode === "equipment") {
			const pieces = (flow.indices ?? []).flatMap((index) => gearAt(index) ?? []);
			const hint =
				"Pilih equipment. Kad masuk slot kosong pertama.\nEquipment mesti berada dalam bag dan ada slot kosong.";
			const rows = pieces.map((piece) => ({
				text: fitText(gearLabel(piece), 900, 27),
				act: () => go(flow, "confirm", { equipmentIndex: piece.index }),
			}));
			return pick(flow, hint, rows);
		}
		const gear = gearAt(flow.equipmentIndex);
		if (!gear) return undefined;
		if (flow.mode === "inspect") return slotsOf(flow, gear);
		if (flow.mode === "confirm")
			return {
				hint: gearLabel(gear),
				words: `Satu ${cardName(flow.cardId!)} akan digunakan.\nKad dipasang pada slot kosong pertama.\nRemove semua kad tersedia melalui Beta Helper.`,
				agree: () => insert(flow),
			};
		const cards = game.inventory.filter(
			({ type, amount, cardLocation }) => type === "card" && amount > 0 && Number(cardLocation) & (gear.location ?? 0),
		);
		const rows = cards.map((card) => ({
			text: fitText(`${card.name} x${card.amount}`, 900, 27),
			act: () => game.requestServerCardList(card as Card, flow.equipmentIndex),
		}));
		return pick(flow, `Pilih kad untuk ${fitText(gear.name, 620, 27)}`, rows);
	}

	game.renderServerCards = () => {
		const flow = game.serverCardFlow;
		if (!flow) return;
		const sheet = sheetOf(flow);
		if (!sheet) return game.closeServerCards();
		const window = game.serverCards ?? build();
		window.isVisible = true;
		const title = flow.cardId ? `SLOT KAD — ${fitText(cardName(flow.cardId), 560, 27)}` : "SLOT KAD";
		paint(window, shape, title, sheet, game.bindTouchButton, game.closeServerCards);
	};

	game.addFeature({
		windows: ["serverCards"],
		enter: game.closeServerCards,
		leave: game.closeServerCards,
		hears: {
			cardList: (event) => game.receiveServerCardList(event),
			cardResult({ success, message }) {
				game.closeServerCards();
				const words = message ?? (success ? "Kad berjaya dipasang." : "Kad tidak dapat dipasang.");
				say(words, success ? GREEN : YELLOW);
			},
			disconnect: game.closeServerCards,
			warp: game.closeServerCards,
		},
	});
}
