// Cards in equipment: what sits in the slots of a piece, and which card goes where. The server names the equipment that a
// card fits; the player confirms, for a card can't be put in twice.

import { cardCount } from "../../data/card-slots";
import { itemDatabase } from "../../data/items";
import type { Rectangle } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { shapedWindow, standOnMenu } from "../../kit/frames";
import { fitText } from "../../kit/text-layout";
import type { NewCommand } from "../../net/commands";
import type { ServerEvents } from "../../net/events";
import { send } from "../../net/network";
import { PALE_GREEN, YELLOW } from "../../shell/colors";
import { cardName, type Gear, gearLabel, gearOf, mayTake } from "./gear";
import { heightFor, paint, UPRIGHT, WIDE } from "./sheet";
import { type Card, type CardFlow, sheetOf } from "./steps";

/**
 * Every flow runs through the methods declared here. A tap leads to showServerCards or
 * requestServerCardList, which replaces serverCardFlow, and renderServerCards then draws whatever
 * that flow says. A null flow means that nothing is under way, and rendering then does nothing.
 */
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

const PATIENCE = 10_000;
const NO_LIST = "Senarai kad tidak diterima. Pilih semula equipment yang ada slot kosong.";
const NO_RESULT = "Keputusan kad belum diterima. Semak bag sebelum cuba semula.";
/** What the title has besides the card's name, and its edges. */
const BESIDE_NAME = 340;

export function installCards(game: Gameplay): void {
	let shape = WIDE;
	game.serverCards = null;
	game.serverCardFlow = null;
	game.cardCount = cardCount;
	game.cardEquipmentLabel = gearLabel;

	// One timer serves both kinds of request, as a flow waits for one answer at a time. It must be
	// cleared whenever the flow ends or the list arrives, or it would later close a window that
	// has moved on.
	let patience: ReturnType<typeof setTimeout> | undefined;
	/** Asks the server, whose answer may never come. */
	function ask(command: NewCommand<"cardList" | "cardInsert">, unanswered: string): void {
		const giveUp = (): void => {
			game.closeServerCards();
			game.warn(unanswered);
		};
		patience = game.scheduleGameplayTask(giveUp, PATIENCE, true);
		send(command);
	}

	// Hides the window but keeps the control, so the next render uses it again. It does no harm
	// when nothing is open, which lets it serve as the reset on entering, leaving, warping and
	// disconnecting.
	game.closeServerCards = () => {
		clearTimeout(patience);
		game.serverCardFlow = null;
		if (game.serverCards) game.serverCards.isVisible = false;
	};

	game.showServerCards = ({ index }) => {
		if (!game.serverOnline) return;
		game.closeServerCards();
		game.serverCardFlow = { mode: "inspect", equipmentIndex: index, page: 0 };
		game.renderServerCards();
	};

	// Looks through the bag first, so that a card which no piece there can take costs no request.
	// With an equipmentIndex the piece itself has to fit. A refusal leaves the flow on screen as
	// it was.
	game.requestServerCardList = (card, equipmentIndex) => {
		const { index, itemId } = card;
		const { cardLocation } = itemDatabase.get(itemId) ?? card;
		const fits = game.serverInventoryItems.some(
			(row) => mayTake(gearOf(row), cardLocation) && (!equipmentIndex || row.index === equipmentIndex),
		);
		if (!fits) return game.warn("Tiada slot sesuai dalam bag. Tanggalkan equipment sebelum pasang kad.");
		// Ends the earlier flow together with its timer before the new one is stored; the other
		// way round, this would wipe the new flow.
		game.closeServerCards();
		const flow: CardFlow = { mode: "waiting", cardIndex: index, cardId: itemId, equipmentIndex, page: 0 };
		game.serverCardFlow = flow;
		game.renderServerCards();
		ask({ type: "cardList", index }, NO_LIST);
	};

	game.receiveServerCardList = ({ cardIndex, cardId, indices }) => {
		const flow = game.serverCardFlow;
		// An answer counts only while its own card is still waited for. A late one for another
		// card returns before clearTimeout, so the timer of the present request goes on.
		if (flow?.mode !== "waiting" || flow.cardIndex !== cardIndex || flow.cardId !== cardId) return;
		clearTimeout(patience);
		// If the player began from a piece, the offer shrinks to it: indices 3 and 7 with
		// equipmentIndex 7 leave just 7. If nothing is left, the window says that nothing fits.
		flow.indices = flow.equipmentIndex ? indices.filter((index) => index === flow.equipmentIndex) : indices;
		flow.mode = "equipment";
		game.renderServerCards();
	};

	function insert(flow: CardFlow): void {
		// The sheet for this mode has no confirm button, so drawing it before the request goes out
		// keeps a second tap from inserting twice.
		flow.mode = "inserting";
		game.renderServerCards();
		ask({ type: "cardInsert", index: flow.cardIndex!, equipmentIndex: flow.equipmentIndex! }, NO_RESULT);
	}

	const build = (): Rectangle =>
		shapedWindow(game.hudAdt!, "serverCards", 600, [WIDE, UPRIGHT], (taken) => {
			// Row places and the room for the title depend on the shape, so a visible window is
			// painted again when another one is taken.
			shape = taken;
			if (game.serverCards?.isVisible) game.renderServerCards();
		});

	game.renderServerCards = () => {
		const flow = game.serverCardFlow;
		if (!flow) return;
		const sheet = sheetOf(game, flow, () => insert(flow));
		if (!sheet) return game.closeServerCards();
		// The name gets 700 units in the wide shape (1040 - 340) and 320 in the upright one (660 -
		// 340).
		const title = flow.cardId
			? `SLOT KAD — ${fitText(cardName(flow.cardId), shape.width - BESIDE_NAME, 27)}`
			: "SLOT KAD";
		game.openAtOnce("serverCards", () => {
			game.serverCards ??= build();
			game.serverCards.isVisible = true;
			standOnMenu(game.hudAdt!, game.serverCards, heightFor(shape, sheet));
			paint(game.serverCards, shape, title, sheet, game.bindTouchButton, game.closeServerCards);
		});
	};

	game.addFeature({
		windows: { serverCards: { beside: ["unifiedBagModal"], close: game.closeServerCards } },
		enter: game.closeServerCards,
		leave: game.closeServerCards,
		hears: {
			cardList: (event) => game.receiveServerCardList(event),
			cardResult({ success, message }) {
				game.closeServerCards();
				const words = message ?? (success ? "Kad berjaya dipasang." : "Kad tidak dapat dipasang.");
				game.spawnNotificationPopup(words, success ? PALE_GREEN : YELLOW);
			},
			disconnect: game.closeServerCards,
			warp: game.closeServerCards,
		},
	});
}
