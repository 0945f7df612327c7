// Cards in equipment: what sits in the slots of a piece, which card goes where, and the visit to the one who takes them
// out again. The server names the equipment that a card fits; the player confirms, for a card can't be put in twice.

import { type ItemDefinition, itemDatabase } from "../data/items";
import type { Rectangle } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { type Bind, type Sized, wordyButton } from "../kit/buttons";
import { COUNTER, LAMP, PAPER, WINDOW } from "../kit/hud-style";
import { Pager, pageOf } from "../kit/pager";
import { fitText, textLabel } from "../kit/text-layout";
import { type Arrangement, arrange, centredLine, panel, place } from "../kit/window-kit";
import type { ServerEvent, ServerEvents } from "../net/events";
import type { ServerItem } from "../net/features/bag";

/**
 * The state of one run through the window. Looking at a piece goes from inspect to pickCard;
 * choosing a card starts a new object in waiting, which goes on through equipment and confirm to
 * inserting. Later steps change that same object, because the timeout tells by identity whether
 * its flow is still the current one.
 */
interface CardFlow {
	mode: "inspect" | "pickCard" | "waiting" | "equipment" | "confirm" | "inserting";
	/** The card to insert, by its place in the bag and its item. */
	cardIndex?: number;
	cardId?: number;
	/** The piece it goes into; absent while any fitting one may be picked. */
	equipmentIndex?: number;
	/**
	 * The page of the list in view, starting at 0; only pickCard and equipment have lists to turn.
	 */
	page: number;
	/** The pieces that the server offers. */
	indices?: number[];
}

type Card = Pick<ServerItem, "index" | "itemId">;

/**
 * Adds these members to the type alone; `installCards` has to run before any of them can be used.
 */
declare module "../game/gameplay" {
	interface Gameplay {
		serverCards: Rectangle | null;
		serverCardFlow: CardFlow | null;
		/** Whom the player visits to have cards taken out. */
		_cardRemoveNpc: number | null;
		/** Opens the card slots of a thing; only a map server knows them. */
		showServerCards(item: { index?: number }): void;
		requestServerCardList(card: Card, equipmentIndex?: number): void;
		receiveServerCardList(event: ServerEvents["cardList"]): void;
		openBetaCardRemoval(): void;
		renderServerCards(): void;
		closeServerCards(): void;
		cardCount(item: Partial<Gear>): number;
		cardEquipmentLabel(item: Gear): string;
	}
}

// --- Rules ---

/** A piece as the window shows it: its row of the bag laid over what is known of its kind. */
export type Gear = Partial<ItemDefinition> & ServerItem;

/**
 * The row is spread last, so where both have a field the bag's own value wins over the general
 * one.
 */
const gearOf = (row: ServerItem): Gear => ({ ...itemDatabase.get(row.itemId), ...row });

/** A crafted, a forged and a hatching thing bear such a mark in the first slot, and no cards. */
const MARKS = [254, 255, 256];
/**
 * A missing or empty card list gives undefined in the first place, which matches no mark, so such
 * a thing counts as unmarked.
 */
export const isMarked = ({ cards = [] }: Partial<Gear>): boolean => MARKS.includes(cards[0]!);

/**
 * Looks only at as many entries as there are slots, and zeros are empty: [4001, 0, 4005, 0] with 2
 * slots counts 1, with 3 slots 2.
 */
export const cardCount = (item: Partial<Gear>): number =>
	isMarked(item) ? 0 : (item.cards ?? []).slice(0, item.slots ?? 0).filter(Boolean).length;

/**
 * With refine 7, three slots and one card this reads "+7 Sword [1/3]"; a refine of 0 or none
 * leaves out the prefix.
 */
export const gearLabel = (item: Gear): string =>
	`${item.refine ? `+${item.refine} ` : ""}${item.name} [${cardCount(item)}/${item.slots ?? 0}]`;

/**
 * Compared with `typeId`, whereas SHIELD below is a bit of a location; the two numbers belong to
 * different scales.
 */
const WEAPON = 4;
const SHIELD = 32;

/** Whether it is worth asking the server about a piece; what it then offers counts. */
export function mayTake(item: Gear, cardLocation = 0): boolean {
	const { equipment, wear, identified, location = 0, slots = 0, typeId } = item;
	const free = slots > 0 && !isMarked(item) && cardCount(item) < slots;
	// A weapon at 2 | 32 = 34 shares bit 32 with a shield's card and would pass the test of
	// places, so it is turned away here. The comparison is exact: a card whose location has
	// further bits is not held back.
	const shieldOnly = cardLocation === SHIELD && typeId === WEAPON;
	// One shared bit of location is enough: 34 & 2 is 2 and fits, 34 & 16 is 0 and doesn't. With
	// the default `cardLocation` of 0 nothing fits.
	return Boolean(equipment && !wear && identified && free && location & cardLocation && !shieldOnly);
}

/**
 * A card that the database doesn't know still gets a readable name, such as "Kad #4001".
 */
const cardName = (id: number): string => itemDatabase.get(id)?.name ?? `Kad #${id}`;

// --- View ---

const ROWS = 4;
const FILLED = "#414141";

/** What the window shows at some moment of the flow. */
interface Sheet {
	hint: string;
	/** In the place of the rows. */
	words?: string;
	/**
	 * Without `act` a row is a button that does nothing, and without `fill` it has the usual
	 * colour.
	 */
	rows?: readonly { text: string; fill?: string; act?: () => void }[];
	/** The rows are a page of a longer list. */
	turn?: (page: number) => void;
	page?: number;
	/** The large button below the words, and the one at the bottom. */
	agree?: () => void;
	removal?: () => void;
}

/**
 * The measures of one layout. `step` runs from the top of one row to the top of the next, so it
 * must exceed `height` by the gap wanted: 102 - 88 leaves 14.
 */
interface Shape {
	width: number;
	height: number;
	hint: number;
	rows: { top: number; height: number; step: number };
	/** The way out, and what else stands at the bottom. */
	close: Sized;
	more: Sized;
}
/**
 * Four rows end at 180 + 3 * 102 + 88 = 574, above the bottom buttons, which begin at 700 - 24 -
 * 70 = 606. Changing ROWS or a row's measures has to keep that order.
 */
const WIDE: Shape = {
	...{ width: 1040, height: 700, hint: 105 },
	rows: { top: 180, height: 88, step: 102 },
	close: { bottom: 24, right: 40, width: 250, height: 70 },
	more: { bottom: 24, left: 40, width: 600, height: 70 },
};
/**
 * Too narrow for two buttons side by side, so `more` stands above `close`: it ends at 1060 - 130 =
 * 930, and `close` begins at 1060 - 24 - 86 = 950.
 */
const UPRIGHT: Shape = {
	...{ width: 660, height: 1060, hint: 140 },
	rows: { top: 230, height: 120, step: 136 },
	close: { bottom: 24, right: 40, width: 580, height: 86 },
	more: { bottom: 130, left: 40, width: 580, height: 86 },
};

/**
 * Throws away all controls and builds them anew from the sheet, so nothing may be kept in a
 * control between two calls. Parts that the sheet lacks are left out.
 */
function paint(window: Rectangle, shape: Shape, title: string, sheet: Sheet, bind: Bind, close: () => void): void {
	const width = shape.width - 80;
	const { top, height, step } = shape.rows;
	window.clearControls();
	window.addControl(centredLine("cardTitle", title, width, 27, LAMP, { top: 14, width }));
	window.addControl(wordyButton(bind, "cardClose", "TUTUP", shape.close, close, COUNTER));
	const tell = (name: string, text: string, from: number, room: number): void => {
		const label = textLabel(name, width, room, 27, PAPER, true);
		label.text = text;
		window.addControl(place(label, { top: from, width, height: room }));
	};
	tell("cardHint", sheet.hint, 66, shape.hint);
	// Words take the height of two rows, which leaves the fourth row's place free for the button
	// that agrees.
	if (sheet.words) tell("cardWords", sheet.words, top, 2 * step);

	// Sheets without `turn` pass through here too; they have to keep to ROWS rows, since no pager
	// would lead to the rest.
	const shown = pageOf(sheet.rows ?? [], sheet.page ?? 0, ROWS);
	for (const [row, { text, fill = COUNTER.fill, act = () => {} }] of shown.things.entries()) {
		const at = { top: top + row * step, width, height };
		window.addControl(wordyButton(bind, `cardRow${row}`, text, at, act, { ...COUNTER, fill }));
	}
	if (sheet.turn) {
		// Stands in the same place as the removal button, so a sheet may have `turn` or `removal`,
		// but not both.
		const pager = new Pager(bind, "cardPager", { ...shape.more, width: 400 }, (by) => sheet.turn!(shown.page + by), {
			width: 110,
			look: COUNTER,
		});
		pager.show(shown.page, shown.pages);
		window.addControl(pager);
	}
	if (sheet.agree) {
		const at = { top: top + 3 * step, width: Math.min(width, 600), height };
		window.addControl(wordyButton(bind, "cardConfirm", "YA, PASANG KAD", at, sheet.agree, COUNTER));
	}
	if (sheet.removal)
		window.addControl(
			wordyButton(bind, "cardRemoval", "REMOVE SEMUA: BETA HELPER", shape.more, sheet.removal, COUNTER),
		);
}

// --- Install ---

const YELLOW = "#facc15";
const GREEN = "#86efac";
/**
 * In milliseconds; it bounds both the wait for a server's answer and the start of a visit to the
 * helper.
 */
const PATIENCE = 10_000;
const TOWNSFOLK = [1, 6];
const HELPER = "Beta Helper";
const HELPER_REACH = 5;
/** The helper's first menu, and its choice that takes the cards out of what is worn. */
const HELPER_MENU = "Tukar job:";
const TAKE_OUT = 6;

/**
 * Puts the card methods and state on the game and registers the handlers for server events. The
 * layout and both timers live in this closure, shared by all the functions below.
 */
export function installCards(game: Gameplay): void {
	let shape = WIDE;
	let timer: ReturnType<typeof setTimeout> | undefined;
	let visit: ReturnType<typeof setTimeout> | undefined;
	game.serverCards = null;
	game.serverCardFlow = null;
	game._cardRemoveNpc = null;
	game.cardCount = cardCount;
	game.cardEquipmentLabel = gearLabel;

	const say = (words: string, color = YELLOW): void => game.spawnNotificationPopup(words, color);
	// The callers below don't look at the result: if a command goes nowhere, the timeout of
	// `await10` ends the flow and tells the player.
	const send = (command: Parameters<NonNullable<typeof HV_GameNetwork>["send"]>[0]): boolean =>
		Boolean(globalThis.HV_GameNetwork?.send(command));
	// Searches the bag afresh at each call, so a piece that has left it since gives undefined.
	const gearAt = (index?: number): Gear | undefined => {
		const row = game.serverInventoryItems.find((item) => item.index === index);
		return row && gearOf(row);
	};

	game.closeServerCards = () => {
		// The timer goes first, so that it can't later report a flow that has already ended. The
		// window is only hidden, and the next render uses it again.
		clearTimeout(timer);
		game.serverCardFlow = null;
		if (game.serverCards) game.serverCards.isVisible = false;
	};

	/** Waits for the server's answer to this flow, and no longer than that. */
	function await10(flow: CardFlow, otherwise: string): void {
		clearTimeout(timer);
		timer = setTimeout(() => {
			// Compares the object, not its mode: a timer set for an earlier flow must not close
			// the one that took its place.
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
		// A card unknown to the database has no location, so `mayTake` refuses every piece and the
		// player gets the notice below.
		const { cardLocation } = itemDatabase.get(itemId) ?? {};
		const fits = game.serverInventoryItems.some(
			(row) => mayTake(gearOf(row), cardLocation) && (!equipmentIndex || row.index === equipmentIndex),
		);
		if (!fits) return say("Tiada slot sesuai dalam bag. Tanggalkan equipment sebelum pasang kad.");
		game.closeServerCards();
		const flow: CardFlow = { mode: "waiting", cardIndex: index, cardId: itemId, equipmentIndex, page: 0 };
		// Has to be in place before the command goes out, because `receiveServerCardList` accepts
		// a list only while a flow is waiting.
		game.serverCardFlow = flow;
		game.renderServerCards();
		send({ type: "cardList", index });
		await10(flow, "Senarai kad tidak diterima. Pilih semula equipment yang ada slot kosong.");
	};

	game.receiveServerCardList = ({ cardIndex, cardId, indices }) => {
		const flow = game.serverCardFlow;
		// Drops an answer that comes after the window was closed or that belongs to another card;
		// place and item must both match.
		if (flow?.mode !== "waiting" || flow.cardIndex !== cardIndex || flow.cardId !== cardId) return;
		clearTimeout(timer);
		// A piece chosen beforehand stays only if the server offers it too: with 7 chosen, [3, 7]
		// becomes [7], and [3] becomes an empty list, for which `pick` shows its words.
		flow.indices = flow.equipmentIndex ? indices.filter((index) => index === flow.equipmentIndex) : indices;
		flow.mode = "equipment";
		game.renderServerCards();
	};

	function insert(flow: CardFlow): void {
		// The repaint takes the confirming button away before the command is sent, so a second
		// press can't send it twice.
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
				// Remembered even while the window is hidden, for the next render. A visible one
				// is painted again at once, as its controls were placed by the other layout's
				// numbers.
				shape = of;
				if (window.isVisible) game.renderServerCards();
			},
		});
		// Hidden before `arrange` gets the callbacks, so a `taken` called there just records the
		// shape and paints nothing.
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
			// Keeps the page that `pageOf` settles on, not the number asked for, so the next turn
			// counts from a page that exists.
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
			// Must come before the look at the cards, or the mark in the first place would be
			// shown as a card's name.
			if (isMarked(gear)) return { text: line("Slot khas — pemasangan kad tidak tersedia"), fill: FILLED };
			if (cards[slot]) return { text: line(cardName(cards[slot])), fill: FILLED };
			// The slot's number isn't passed on: whichever empty row is pressed, the card goes
			// into the first free slot. A worn piece can be looked at, but goes no further than
			// the notice.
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
			// Offered pieces that are no longer in the bag drop out, since an empty array adds
			// nothing in `flatMap`.
			const pieces = (flow.indices ?? []).flatMap((index) => gearAt(index) ?? []);
			const hint =
				"Pilih equipment. Kad masuk slot kosong pertama.\nEquipment mesti berada dalam bag dan ada slot kosong.";
			const rows = pieces.map((piece) => ({
				text: fitText(gearLabel(piece), 900, 27),
				act: () => go(flow, "confirm", { equipmentIndex: piece.index }),
			}));
			return pick(flow, hint, rows);
		}
		// The modes left, inspect, confirm and pickCard, all need the piece; if it has gone,
		// `renderServerCards` closes the window.
		const gear = gearAt(flow.equipmentIndex);
		if (!gear) return undefined;
		if (flow.mode === "inspect") return slotsOf(flow, gear);
		if (flow.mode === "confirm")
			return {
				hint: gearLabel(gear),
				words: `Satu ${cardName(flow.cardId!)} akan digunakan.\nKad dipasang pada slot kosong pertama.\nRemove semua kad tersedia melalui Beta Helper.`,
				agree: () => insert(flow),
			};
		// A card without a location turns into NaN, which counts as 0 in the bitwise test and so
		// fits nothing. This is a coarser sieve than `mayTake`, which `requestServerCardList`
		// applies once a card is chosen.
		const cards = game.inventory.filter(
			({ type, amount, cardLocation }) => type === "card" && amount > 0 && Number(cardLocation) & (gear.location ?? 0),
		);
		const rows = cards.map((card) => ({
			text: fitText(`${card.name} x${card.amount}`, 900, 27),
			act: () => game.requestServerCardList(card as Card, flow.equipmentIndex),
		}));
		return pick(flow, `Pilih kad untuk ${fitText(gear.name, 620, 27)}`, rows);
	}

	// Every change of the flow ends here. Without a flow it does nothing, so a late call can't
	// bring a closed window back; the window itself is built at the first need.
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

	// --- The visit to the Beta Helper ---

	const endVisit = (): void => {
		clearTimeout(visit);
		game._cardRemoveNpc = null;
	};

	game.openBetaCardRemoval = () => {
		const { x, z } = game.playerMesh!.position;
		// The larger of the two distances counts, so the reach is a square: 5 away along both axes
		// is near, 6 along one is not.
		const near = ({ position }: { position: { x: number; z: number } }): boolean =>
			Math.max(Math.abs(position.x - x), Math.abs(position.z - z)) <= HELPER_REACH;
		const helper = game.monsters.find(
			({ serverKind, name, mesh }) => TOWNSFOLK.includes(serverKind!) && name === HELPER && mesh && near(mesh),
		);
		if (!helper) return say("Pakai equipment berkad dan pergi dekat Beta Helper di Dovezave (155,186).");
		game.closeServerCards();
		if (game.unifiedBagModal) game.unifiedBagModal.isVisible = false;
		const npc = helper.serverId!;
		// The visit is noted only if the talk could be started; otherwise a later dialog would be
		// taken for part of it.
		if (!game.talkToServerNpc(npc)) return say("Arahan NPC belum dapat dihantar. Cuba sekali lagi.");
		game._cardRemoveNpc = npc;
		// Left standing, this would strip the character at its next ordinary talk with the helper.
		visit = setTimeout(endVisit, PATIENCE);
	};

	function goThroughPages(event: ServerEvent<"dialogControl">): boolean {
		// Turns pages only for the helper being visited, and only where a next page is offered;
		// other dialogs stay with the player.
		if (event.npc !== game._cardRemoveNpc || !event.next) return false;
		clearTimeout(visit);
		game.controlServerNpcDialog(event, true);
		return true;
	}

	function chooseRemoval(event: ServerEvent<"dialog">): boolean {
		if (event.npc !== game._cardRemoveNpc) return false;
		clearTimeout(visit);
		if (!event.menu || !event.text.startsWith(HELPER_MENU)) return false;
		// Ends the visit before choosing, so one visit makes the choice only once.
		endVisit();
		game.showServerDialog(event);
		// Read after the dialog is shown, so that the choice goes out with the state and revision
		// of this menu.
		const state = game.serverDialogState;
		game.chooseServerNpcMenu(event.npc, TAKE_OUT, state, state?.revision);
		return true;
	}

	// Serves entering, leaving, disconnecting and warping alike: neither an open flow nor a visit
	// may outlast any of them.
	const leave = (): void => {
		game.closeServerCards();
		endVisit();
	};
	game.addFeature({
		windows: ["serverCards"],
		enter: leave,
		leave,
		hears: {
			cardList: (event) => game.receiveServerCardList(event),
			cardResult({ success, message }) {
				// Closing also stops the timeout, which would otherwise follow the result with a
				// notice that none came.
				game.closeServerCards();
				const words = message ?? (success ? "Kad berjaya dipasang." : "Kad tidak dapat dipasang.");
				say(words, success ? GREEN : YELLOW);
			},
			dialog: chooseRemoval,
			dialogControl: goThroughPages,
			disconnect: leave,
			warp: leave,
		},
	});
}
