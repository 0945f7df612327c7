// Dealing with merchants and the Kafra storage: one window for the choice between buying and selling, for both lists, and
// for the bag beside the storage. How many is asked by the host.

import { conditionOf, isSpecial, pieceName } from "../../data/item-words";
import type { Rectangle, TextBlock } from "../../engine/gui";
import type { Actor } from "../../game/actors";
import type { Gameplay } from "../../game/gameplay";
import { OneCommand } from "../../game/pending";
import { button, TextButton } from "../../kit/buttons";
import { ANSWER_LAYER, question, shapedWindow, standOnMenu } from "../../kit/frames";
import { COUNTER, GOLD, LAMP } from "../../kit/hud-style";
import { askHost, stopAsking } from "../../kit/text-input";
import { inThousands } from "../../kit/text-layout";
import { box, centre, centredLine } from "../../kit/window-kit";
import type { ServerEvent, ServerEvents } from "../../net/events";
import { send } from "../../net/network";
import { isTownsfolk } from "../../net/unit-kinds";
import { amountIn } from "../../panels/amount";
import type { Furniture } from "../../panels/furniture";
import { clock } from "../../shell/clock";
import { GREY, PALE_GREEN } from "../../shell/colors";
import { extend } from "../../shell/extend";
import { type Deal, listsOf, mostOf, type Row, TITLES } from "./lists";
import { shelf, shelvesIn, UPRIGHT, WIDE } from "./shelf";

declare module "../../game/gameplay" {
	interface Gameplay {
		serverCommerce: Rectangle | null;
		/** Asks before something special is sold like any other of its kind. */
		saleModal: Rectangle | null;
		serverCommerceTitle: TextBlock | null;
		serverCommerceBody: Rectangle | null;
		serverCommerceMode: "choice" | "buy" | "sell" | "storage";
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

const SHELVES = ["commerceLeft", "commerceRight"];
const PATIENCE = 10_000;

export function installNpcShop(game: Gameplay): void {
	let shape = WIDE;
	let shelves: Furniture | undefined;
	let choices: Rectangle | undefined;
	let money: TextBlock | undefined;
	Object.assign(game, { serverCommerce: null, serverCommerceTitle: null, serverCommerceBody: null });
	game.saleModal = null;
	game.serverCommerceMode = "choice";
	game.serverCommercePages = [0, 0];
	game.commerceButton = (name, text, width, height) => new TextButton(name, text, { width, height }, COUNTER);

	const transfer = new OneCommand(game, { patience: PATIENCE });
	/** The host's dialog is open, and outlives the window that asks unless it is taken back. */
	let isAsking = false;
	const hide = (): void => {
		for (const window of [game.serverCommerce, game.saleModal]) if (window) window.isVisible = false;
		if (isAsking) stopAsking();
		isAsking = false;
	};

	/** What the player has left while news of it were on their way. They don't open it again over something else. */
	let left: { type: "shop" | "storage"; at: number } | undefined;

	function leave(): void {
		const isStorage = game.serverCommerceMode === "storage";
		if (isStorage) send({ type: "storageClose" });
		if (isStorage || transfer.current?.type === "shopChoice")
			left = { type: isStorage ? "storage" : "shop", at: clock() };
		hide();
	}

	function hear(event: ServerEvent<"shop" | "storage">): void {
		const isOver = left?.type === event.type && clock() - left.at < PATIENCE;
		if (isOver) transfer.answered();
		else game.showServerCommerce(event);
		if (event.type === "shop") left = undefined;
	}

	/** The body with everything that the window can show, for the shape that it has now. */
	function furnish(window: Rectangle): void {
		window.clearControls();
		const title = centredLine("serverCommerceTitle", "", 640, 30, LAMP, { top: 16, width: 640 });
		const body = box("serverCommerceBody", {});
		choices = box("serverCommerceChoices", {});
		body.addControl(choices);
		shelves = shelvesIn(body, game);
		for (const [choice, text] of ["BELI", "JUAL"].entries()) {
			const decide = (): void => {
				const { serverShop: shop } = game;
				// A second choice would bring its list under the finger that already picks from the first.
				if (shop && "npc" in shop) transfer.send({ type: "shopChoice", target: shop.npc, choice });
			};
			choices.addControl(
				button(game.bindTouchButton, `shopChoice${choice}`, text, shape.choices[choice]!, decide, COUNTER, 34),
			);
		}
		Object.assign(game, { serverCommerceTitle: title, serverCommerceBody: body });
		money = centredLine("serverCommerceMoney", "", 600, 27, GOLD, shape.money);
		window.addControl(money);
		window.addControl(title);
		window.addControl(body);
		window.addControl(button(game.bindTouchButton, "serverCommerceClose", "TUTUP", shape.close, leave, COUNTER));
		game.renderServerCommerce();
	}

	const build = (): Rectangle =>
		shapedWindow(game.hudAdt!, "serverCommerce", ANSWER_LAYER, [WIDE, UPRIGHT], (taken, window) => {
			shape = taken;
			furnish(window);
		});

	game.showServerCommerce = (event) => {
		if (game.serverDialog) game.serverDialog.isVisible = false;
		game.openAtOnce("serverCommerce", () => {
			game.serverCommerce ??= build();
			game.serverCommerce.isVisible = true;
		});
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
		if (!game.serverCommerce?.isVisible) return;
		const mode = game.serverCommerceMode;
		const { count = 0, maximum = 0 } = game.serverStorage ?? {};
		const heading = mode === "storage" ? `KAFRA STORAGE  ${count}/${maximum}` : `KEDAI NPC  —  ${TITLES[mode]}`;
		centre(game.serverCommerceTitle!, heading, 640, 30);
		const lists = listsOf(game);
		const height = lists.length > 1 ? shape.height : (shape.short ?? shape.height);
		standOnMenu(game.hudAdt!, game.serverCommerce, height);
		choices!.isVisible = !lists.length;
		const isShop = mode === "buy" || mode === "sell";
		centre(money!, isShop ? `Zeny: ${inThousands(game.charZeny || 0)} Z` : "", 600, 27);
		const items = lists.flatMap((list, side) =>
			shelf(SHELVES[side]!, list, shape, lists.length > 1 ? shape.sides[side]! : shape.alone, {
				page: game.serverCommercePages[side]!,
				turned(page) {
					game.serverCommercePages[side] = page;
					game.renderServerCommerce();
				},
				take: (item) => game.requestCommerceAmount(list.deal, item),
			}),
		);
		shelves!.become(items);
	};

	game.requestCommerceAmount = (action, item) => {
		if (transfer.current) return;
		if (action === "storagePut" && item.wear) return game.warn("Tanggalkan equipment sebelum simpan.");
		const most = mostOf(action, item);
		const sameMap = game.stampServerMap();
		const deal = (amount: number | undefined): void => {
			if (!sameMap() || !game.serverCommerce?.isVisible) return;
			const { index, itemId } = item;
			// While the player thought about it, something else may have come to lie in its place.
			const held = action === "storageGet" ? game.serverStorage?.items : game.serverInventoryItems;
			const isThere = !itemId || action === "buy" || held?.some((one) => one.index === index && one.itemId === itemId);
			const trouble = amount ? !isThere && "Barang itu sudah berubah. Pilih semula." : "Jumlah barang tidak sah.";
			const sent = trouble || transfer.trySending({ type: action, index, itemId, amount } as never);
			if (sent !== true) game.warn(sent);
		};
		const askAmount = (): void => {
			isAsking = true;
			askHost(`Jumlah barang (1–${most}):`, (answer) => {
				isAsking = false;
				if (answer) deal(amountIn(answer, most));
			});
		};
		if (action !== "sell" || !isSpecial(item)) return askAmount();
		askBeforeSelling(item, () => (most > 1 ? askAmount() : deal(1)));
	};

	/** Merchants pay for the kind of a thing, whatever has been put into this one. */
	function askBeforeSelling(item: Row, sell: () => void): void {
		const condition = conditionOf(item).join(" · ");
		const lines = [pieceName(item), ...(condition ? [condition] : []), `Saudagar bayar ${item.price} Zeny sahaja.`];
		game.saleModal?.dispose();
		game.saleModal = question(game.hudAdt!, game.bindTouchButton, "sale", "JUAL BARANG ISTIMEWA INI?", lines, [
			{ label: "SIMPAN" },
			{ label: "JUAL", action: sell },
		]);
		game.saleModal.isVisible = true;
	}

	/** The short way to the storage: a word with the nearest of its keepers. Whether she stands near enough, she decides. */
	extend(game, "openKafraDialog", (next) => () => {
		if (!game.serverOnline) return next();
		const { x, z } = game.playerMesh!.position;
		const away = ({ mesh }: Actor): number => Math.hypot(mesh.position.x - x, mesh.position.z - z);
		const [nearest] = game.monsters
			.filter(({ serverKind, name }) => isTownsfolk(serverKind) && /kafra/i.test(name ?? ""))
			.sort((one, other) => away(one) - away(other));
		if (nearest) game.talkToServerNpc(nearest.serverId!);
		else game.spawnNotificationPopup("Pergi dekat Kafra dahulu.", GREY);
	});

	extend(game, "executeKafraAction", (next) => (service, done) => {
		if (game.serverOnline) game.openKafraDialog();
		else next(service, done);
	});

	const clear = (): void => {
		left = undefined;
		game.serverShop = null;
		game.serverStorage = null;
	};
	clear();
	game.addFeature({
		windows: { serverCommerce: { beside: "serverDialog", close: leave }, saleModal: { place: "apart" } },
		enter: clear,
		hears: {
			shopChoice(event) {
				left = undefined;
				game.showServerCommerce(event);
			},
			shop: hear,
			storage: hear,
			storageClose() {
				left = undefined;
				game.serverStorage = null;
				hide();
			},
			shopResult({ result }) {
				transfer.answered();
				hide();
				if (result) game.warn("Transaksi ditolak server. Semak zeny, berat dan jumlah barang.");
				else game.spawnNotificationPopup("Transaksi selesai.", PALE_GREEN);
			},
			inventory: () => game.renderServerCommerce(),
			warp() {
				left = undefined;
				hide();
			},
		},
	});
}
