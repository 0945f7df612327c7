// Dealing with merchants and the Kafra storage: one window for the choice between buying and selling, for both lists, and
// for the bag beside the storage. How many is asked by the host.

import { itemDatabase } from "../data/items";
import { Container, type Rectangle, type TextBlock } from "../engine/gui";
import type { Actor } from "../game/actors";
import type { Gameplay } from "../game/gameplay";
import { OneCommand } from "../game/pending";
import { type Bind, button, type Sized, TextButton } from "../kit/buttons";
import { COUNTER, LAMP, PAPER, WINDOW } from "../kit/hud-style";
import { Pager, pageOf } from "../kit/pager";
import { listRows, type RowTexts, type Slots } from "../kit/rows";
import { askHost } from "../kit/text-input";
import { type Arrangement, arrange, box, centre, centredLine, type Place, panel, place } from "../kit/window-kit";
import type { ServerEvent, ServerEvents } from "../net/events";
import type { ServerItem } from "../net/features/bag";
import { send } from "../net/network";
import { GREY, YELLOW } from "../shell/colors";
import { extend } from "../shell/extend";

/**
 * Doubles as the type of the command sent to the server; "buy" and "sell" are also modes of the
 * window.
 */
type Deal = "buy" | "sell" | "storagePut" | "storageGet";
/**
 * Shop goods, bag items and stored items share this shape. Whether there is a price decides if a
 * row shows its price or its amount.
 */
type Row = Partial<ServerItem> & { price?: number };

declare module "../game/gameplay" {
	interface Gameplay {
		/**
		 * Null until the first shop or storage event builds it; afterwards it is hidden and shown
		 * again, not rebuilt.
		 */
		serverCommerce: Rectangle | null;
		serverCommerceTitle: TextBlock | null;
		serverCommerceBody: Rectangle | null;
		serverCommerceMode: "choice" | "buy" | "sell" | "storage";
		/**
		 * The two events are told apart by their fields: a list needs "items", the choice between
		 * buying and selling needs "npc".
		 */
		serverShop: ServerEvents["shopChoice"] | ServerEvents["shop"] | null;
		serverStorage: ServerEvents["storage"] | null;
		/** The pages shown: of the bag or the shop, and of the storage. They are kept when another shop opens. */
		serverCommercePages: [number, number];
		showServerCommerce(event: ServerEvent<"shopChoice" | "shop" | "storage">): void;
		renderServerCommerce(): void;
		requestCommerceAmount(action: Deal, item: Row): void;
		commerceButton(name: string, text: string, width: number, height: number): Rectangle;
	}
}

// --- Rules ---

const MOST = 30_000;

/** A merchant's goods never run out. */
const mostOf = (deal: Deal, { amount }: Row): number => (deal === "buy" ? MOST : Math.min(amount || 1, MOST));

/**
 * Takes digits alone, so "", "-3" and "1.5" give undefined, as does "30001" where 30000 is the
 * most. Zero is refused too, which lets the caller test the result for truth.
 */
function amountIn(answer: string, most: number): number | undefined {
	const amount = /^\d+$/.test(answer) ? Number(answer) : 0;
	return amount >= 1 && amount <= most ? amount : undefined;
}

interface List {
	title: string;
	deal: Deal;
	rows: readonly Row[];
}

/**
 * The order matters: a list's index is also its shelf and its entry in serverCommercePages. The
 * choice has no lists, and that is how the renderer knows to show the two buttons.
 */
function listsOf({ serverCommerceMode: mode, serverShop, serverStorage, serverInventoryItems }: Gameplay): List[] {
	if (mode === "choice") return [];
	if (mode === "storage")
		return [
			{ title: "BAG -> STORAGE", deal: "storagePut", rows: serverInventoryItems },
			{ title: "STORAGE -> BAG", deal: "storageGet", rows: serverStorage?.items ?? [] },
		];
	const rows = serverShop && "items" in serverShop ? serverShop.items : [];
	return [{ title: `PILIH BARANG UNTUK ${mode === "buy" ? "BELI" : "JUAL"}`, deal: mode, rows }];
}

const TITLES = { choice: "PILIH BELI / JUAL", buy: "BELI", sell: "JUAL" };

// --- View ---

const ROWS = 5;

/** Where things stand: lists side by side, or one below the other on a phone held upright. */
interface Shape {
	width: number;
	height: number;
	/** A list by itself, or the first and the second of two. */
	alone: Place;
	sides: readonly [Place, Place];
	row: { width: number; height: number; gap: number };
	/** The two buttons of the choice. */
	choices: readonly [Sized, Sized];
	close: Sized;
}
const CHOICE = { width: 520, height: 220 };
/**
 * Rows 610 wide around -320 and 320 leave 30 between the lists.
 */
const WIDE: Shape = {
	...{ width: 1320, height: 820 },
	alone: { top: 70 },
	sides: [
		{ top: 70, x: -320 },
		{ top: 70, x: 320 },
	],
	row: { width: 610, height: 86, gap: 10 },
	choices: [
		{ ...CHOICE, x: -300 },
		{ ...CHOICE, x: 300 },
	],
	close: { bottom: 20, width: 300, height: 70 },
};
/**
 * The second list ends at 695 + 630 = 1325, and the close button begins at 1445 - 20 - 86 = 1339,
 * so they don't touch.
 */
const UPRIGHT: Shape = {
	...{ width: 660, height: 1445 },
	alone: { top: 80 },
	sides: [{ top: 70 }, { top: 695 }],
	row: { width: 610, height: 88, gap: 8 },
	choices: [
		{ ...CHOICE, y: -150 },
		{ ...CHOICE, y: 150 },
	],
	close: { bottom: 20, width: 610, height: 86 },
};

/** One list with its heading and its pages. */
class Shelf {
	readonly box: Container;
	private readonly title: TextBlock;
	private readonly rows: Slots<Row>;
	private readonly pager: Pager;
	private readonly width: number;

	/**
	 * Sizes are fixed here from the shape, so another shape needs new shelves. The page isn't kept
	 * here either: turn reports a step, and show is told which page is wanted.
	 */
	constructor(name: string, { row }: Shape, bind: Bind, turn: (by: number) => void, take: (item: Row) => void) {
		const { width, height, gap } = row;
		const top = 44;
		this.box = new Container(name);
		this.width = width;
		this.title = centredLine(`${name}Title`, "", width, 27, PAPER, { top: 0, width });
		this.rows = listRows(bind, name, this.box, { count: ROWS, width, height, gap, top }, textsOf, take);
		// Both shapes give 44 + 5 × 96 = 524, so the pager ends at 594, within the 630 that show
		// gives the box.
		const at = { top: top + ROWS * (height + gap), width: 380, height: 70 };
		this.pager = new Pager(bind, `${name}Pager`, at, turn, { width: 110, look: COUNTER });
		this.box.addControl(this.title);
		this.box.addControl(this.pager);
	}

	/**
	 * Returns the page really shown, which may differ from the one wanted, for the caller to
	 * store.
	 */
	show({ title, rows }: List, wanted: number, at: Place): number {
		const { page, pages, things } = pageOf(rows, wanted, ROWS);
		const { width } = this;
		centre(this.title, title, width, 27);
		this.rows.show(things);
		this.pager.show(page, pages);
		place(this.box, { ...at, width, height: 630 });
		return page;
	}
}

/**
 * An item missing from the database still gets a row, with its number as name and no picture. A
 * price of 0 counts as a price; only undefined shows the amount.
 */
function textsOf({ itemId, amount, price }: Row): RowTexts {
	const { name = `Item #${itemId}`, icon } = itemDatabase.get(itemId) ?? {};
	return {
		name,
		note: price === undefined ? `${amount} unit` : `${price} Zeny / unit`,
		picture: icon ? `app:///assets/hv/items/${icon}` : "",
	};
}

// --- Install ---

const GREEN = "#86efac";
/** How the server tells its people from its creatures. */
const TOWNSFOLK = [1, 6];

/**
 * Events from the server store their data and the mode on the game, then rendering derives lists
 * from both. Pressing a row asks for an amount and sends one command, and the server's next shop
 * or storage event, or its result, frees the way for another.
 */
export function installNpcShop(game: Gameplay): void {
	let shape = WIDE;
	let shelves: readonly Shelf[] = [];
	Object.assign(game, { serverCommerce: null, serverCommerceTitle: null, serverCommerceBody: null });
	game.serverCommerceMode = "choice";
	game.serverCommercePages = [0, 0];
	game.commerceButton = (name, text, width, height) => new TextButton(name, text, { width, height }, COUNTER);

	// Holds the one command under way; while it does, pressing a row does nothing.
	const transfer = new OneCommand(game, { patience: 10_000, unanswered() {} });
	const hide = (): void => {
		if (game.serverCommerce) game.serverCommerce.isVisible = false;
	};

	// The server is told only when a storage is left; a shop is just hidden.
	function leave(): void {
		if (game.serverCommerceMode === "storage") send({ type: "storageClose" });
		hide();
	}

	/** The body with everything that the window can show, for the shape that it has now. */
	function furnish(window: Rectangle): void {
		// Rows, pagers and buttons were built for the former shape, so all of them are replaced.
		window.clearControls();
		const title = centredLine("serverCommerceTitle", "", 640, 30, LAMP, { top: 16, width: 640 });
		const body = box("serverCommerceBody", {});
		const shelf = (side: 0 | 1): Shelf => {
			const turn = (by: number): void => {
				// No bounds are checked here, because rendering overwrites this with the page that
				// was really shown.
				game.serverCommercePages[side] += by;
				game.renderServerCommerce();
			};
			// The deal is looked up at the press, not when the shelf is built, as the same left
			// shelf serves buying, selling and the bag. A shelf without a list is hidden, so there
			// is one to find.
			const take = (item: Row): void => game.requestCommerceAmount(listsOf(game)[side]!.deal, item);
			return new Shelf(side ? "commerceRight" : "commerceLeft", shape, game.bindTouchButton, turn, take);
		};
		shelves = [shelf(0), shelf(1)];
		for (const { box: list } of shelves) body.addControl(list);
		// The index goes to the server as the choice: 0 for BELI, 1 for JUAL.
		for (const [choice, text] of ["BELI", "JUAL"].entries()) {
			const decide = (): void => {
				const { serverShop: shop } = game;
				if (shop && "npc" in shop) send({ type: "shopChoice", target: shop.npc, choice });
			};
			body.addControl(
				button(game.bindTouchButton, `shopChoice${choice}`, text, shape.choices[choice]!, decide, COUNTER, 34),
			);
		}
		// Must come before the rendering below, which writes to both.
		Object.assign(game, { serverCommerceTitle: title, serverCommerceBody: body });
		window.addControl(title);
		window.addControl(body);
		window.addControl(button(game.bindTouchButton, "serverCommerceClose", "TUTUP", shape.close, leave, COUNTER));
		game.renderServerCommerce();
	}

	function build(): Rectangle {
		const window = panel("serverCommerce", {}, WINDOW);
		window.zIndex = 420;
		window.isVisible = false;
		// Must be set before arranging, since furnishing ends in a rendering that looks for the
		// window here.
		game.serverCommerce = window;
		const way = (of: Shape, largest: Pick<Arrangement, "upright" | "across">): Arrangement => ({
			...{ width: of.width, height: of.height, ...largest },
			taken() {
				// Furnishing reads the shape, so it has to be changed first.
				shape = of;
				furnish(window);
			},
		});
		arrange(game.hudAdt!, window, way(WIDE, { across: 1.3 }), way(UPRIGHT, { upright: 1.6 }));
		game.hudAdt!.addControl(window);
		return window;
	}

	game.showServerCommerce = (event) => {
		if (game.serverDialog) game.serverDialog.isVisible = false;
		const window = game.serverCommerce ?? build();
		window.isVisible = true;
		// A fresh shop or storage counts as the answer to a command under way.
		transfer.answered();
		if (event.type === "storage") {
			game.serverCommerceMode = "storage";
			game.serverStorage = event;
		} else {
			game.serverCommerceMode = event.type === "shop" ? event.mode : "choice";
			game.serverShop = event;
		}
		game.renderServerCommerce();
	};

	game.renderServerCommerce = () => {
		// Spares hidden windows the work; the data stays on the game and is drawn when the window
		// is next shown.
		if (!game.serverCommerce?.isVisible) return;
		const mode = game.serverCommerceMode;
		const { count = 0, maximum = 0 } = game.serverStorage ?? {};
		const heading = mode === "storage" ? `KAFRA STORAGE  ${count}/${maximum}` : `KEDAI NPC  —  ${TITLES[mode]}`;
		centre(game.serverCommerceTitle!, heading, 640, 30);
		const lists = listsOf(game);
		// Without lists everything in the body shows, with lists nothing does. The shelves are
		// among these children, so the loop after this must come second to set them one by one.
		for (const control of game.serverCommerceBody!.children) control.isVisible = !lists.length;
		for (const [side, shelf] of shelves.entries()) {
			const list = lists[side];
			shelf.box.isVisible = Boolean(list);
			const at = lists.length > 1 ? shape.sides[side]! : shape.alone;
			if (list) game.serverCommercePages[side] = shelf.show(list, game.serverCommercePages[side]!, at);
		}
	};

	// Checks what can be known at once, then asks for the amount and checks the rest when the
	// answer comes.
	game.requestCommerceAmount = (action, item) => {
		if (transfer.current) return;
		if (action === "storagePut" && item.wear)
			return game.spawnNotificationPopup("Tanggalkan equipment sebelum simpan.", YELLOW);
		// A stack of 12 can be sold from 1 to 12 at a time; a missing or zero amount counts as 1.
		const most = mostOf(action, item);
		// Remembered because the answer comes later, when the character or the map may have
		// changed; then it is dropped without a word.
		const { _characterSession: session, serverGeneration: generation } = game;
		askHost(`Jumlah barang (1–${most}):`, (answer) => {
			const same = session === game._characterSession && generation === game.serverGeneration;
			// An empty answer ends it silently, whereas "0" goes on to the notice about a wrong
			// amount.
			if (!answer || !same || !game.serverCommerce?.isVisible) return;
			const amount = amountIn(answer, most);
			if (!amount) return game.spawnNotificationPopup("Jumlah barang tidak sah.", YELLOW);
			const { index = 0, itemId = 0 } = item;
			// A command that couldn't be sent is reported, so the player knows to try again.
			if (!transfer.send({ type: action, index, itemId, amount } as never))
				game.spawnNotificationPopup("Arahan belum dapat dihantar. Cuba sekali lagi.", YELLOW);
		});
	};

	/** The short way to the storage: a word with the nearest of its keepers. Whether she stands near enough, she decides. */
	extend(game, "openKafraDialog", (next) => () => {
		if (!game.serverOnline) return next();
		const { x, z } = game.playerMesh!.position;
		const away = ({ mesh }: Actor): number => Math.hypot(mesh.position.x - x, mesh.position.z - z);
		// Sorted by distance on the ground, height left out, so the first is the nearest; with no
		// match it is undefined.
		const [nearest] = game.monsters
			.filter(({ serverKind, name }) => TOWNSFOLK.includes(serverKind!) && /kafra/i.test(name ?? ""))
			.sort((one, other) => away(one) - away(other));
		if (nearest) game.talkToServerNpc(nearest.serverId!);
		else game.spawnNotificationPopup("Pergi dekat Kafra dahulu.", GREY);
	});

	// Online, whichever service was asked for turns into a talk with the keeper.
	extend(game, "executeKafraAction", (next) => (service, done) => {
		if (game.serverOnline) game.openKafraDialog();
		else next(service, done);
	});

	// Forgets the goods on entering, but leaves mode and pages as they are.
	const clear = (): void => {
		game.serverShop = null;
		game.serverStorage = null;
	};
	clear();
	game.addFeature({
		windows: ["serverCommerce"],
		enter: clear,
		hears: {
			shopChoice: (event) => game.showServerCommerce(event),
			shop: (event) => game.showServerCommerce(event),
			storage: (event) => game.showServerCommerce(event),
			// The server has closed it already, so this hides the window without sending
			// storageClose back, as leaving would.
			storageClose() {
				game.serverStorage = null;
				hide();
			},
			// A result of 0 is success. The window closes either way.
			shopResult({ result }) {
				transfer.answered();
				hide();
				if (result)
					game.spawnNotificationPopup("Transaksi ditolak server. Semak zeny, berat dan jumlah barang.", YELLOW);
				else game.spawnNotificationPopup("Transaksi selesai.", GREEN);
			},
			// The bag is one of the storage's two lists, so a change in it must be redrawn.
			inventory: () => game.renderServerCommerce(),
			warp: hide,
		},
	});
}
