// Dealing with merchants and the Kafra storage: what the server opens, what the player asks it for, and when it's over.

import type { Rectangle } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { OneCommand } from "../../game/pending";
import { TextButton } from "../../kit/buttons";
import { COUNTER } from "../../kit/hud-style";
import type { ServerEvent, ServerEvents } from "../../net/events";
import { send } from "../../net/network";
import { clock } from "../../shell/clock";
import { PALE_GREEN } from "../../shell/colors";
import { installDeals } from "./deals";
import { installWayToStorage } from "./kafra";
import { installShopWindow } from "./window";

declare module "../../game/gameplay" {
	interface Gameplay {
		serverCommerceMode: "choice" | "buy" | "sell" | "storage";
		serverShop: ServerEvents["shopChoice"] | ServerEvents["shop"] | null;
		serverStorage: ServerEvents["storage"] | null;
		showServerCommerce(event: ServerEvent<"shopChoice" | "shop" | "storage">): void;
		commerceButton(name: string, text: string, width: number, height: number): Rectangle;
	}
}

const PATIENCE = 10_000;

export function installNpcShop(game: Gameplay): void {
	game.commerceButton = (name, text, width, height) => new TextButton(name, text, { width, height }, COUNTER);
	game.serverCommerceMode = "choice";

	const transfer = new OneCommand(game, { patience: PATIENCE });
	const stopDealing = installDeals(game, transfer);
	/** Who can be asked for either list. */
	let merchant: number | undefined;
	/** What the last deal was, for which the merchant ended the talk: the next one begins with the same list. */
	let dealt: { merchant: number | undefined; choice: number } | undefined;
	/** What the player has left while news of it were on their way. They don't open it again over something else. */
	let left: { type: "shop" | "storage"; at: number } | undefined;

	// A second choice would bring its list under the finger that already picks from the first.
	const choose = (choice: number): void => {
		if (merchant !== undefined) transfer.send({ type: "shopChoice", target: merchant, choice });
		// The other list is read from its beginning.
		if (game.serverCommerceMode !== "choice") game.serverCommercePages[0] = 0;
	};

	function hide(): void {
		if (game.serverCommerce) game.serverCommerce.isVisible = false;
		stopDealing();
	}

	function leave(): void {
		const isStorage = game.serverCommerceMode === "storage";
		if (isStorage) send({ type: "storageClose" });
		if (isStorage || transfer.current?.type === "shopChoice")
			left = { type: isStorage ? "storage" : "shop", at: clock() };
		hide();
	}

	const open = installShopWindow(game, { hasMerchant: () => merchant !== undefined, choose, leave });
	game.showServerCommerce = (event) => {
		if (game.serverDialog) game.serverDialog.isVisible = false;
		open();
		transfer.answered();
		if (event.type === "storage") {
			game.serverCommerceMode = "storage";
			game.serverStorage = event;
		} else {
			game.serverCommerceMode = event.type === "shop" ? event.mode : "choice";
			game.serverShop = event;
			if (event.type === "shopChoice") merchant = event.npc;
		}
		game.renderServerCommerce();
	};

	function hear(event: ServerEvent<"shop" | "storage">): void {
		const isOver = left?.type === event.type && clock() - left.at < PATIENCE;
		if (isOver) transfer.answered();
		else game.showServerCommerce(event);
		if (event.type === "shop") left = undefined;
	}

	installWayToStorage(game);

	const forget = (): void => {
		left = dealt = merchant = undefined;
	};
	const clear = (): void => {
		forget();
		game.serverShop = null;
		game.serverStorage = null;
	};
	clear();
	game.addFeature({
		windows: { serverCommerce: { beside: "serverDialog", close: leave }, saleModal: { place: "apart" } },
		enter: clear,
		hears: {
			shopChoice(event) {
				const again = dealt?.merchant === event.npc ? dealt : undefined;
				left = dealt = undefined;
				game.showServerCommerce(event);
				if (again) choose(again.choice);
			},
			shop: hear,
			storage: hear,
			storageClose() {
				left = undefined;
				game.serverStorage = null;
				hide();
			},
			shopResult({ mode, result }) {
				transfer.answered();
				hide();
				dealt = { merchant, choice: mode === "buy" ? 0 : 1 };
				if (result) game.warn("Transaksi ditolak server. Semak zeny, berat dan jumlah barang.");
				else game.spawnNotificationPopup("Transaksi selesai.", PALE_GREEN);
			},
			inventory: () => game.renderServerCommerce(),
			warp() {
				forget();
				hide();
			},
		},
	});
}
