// Dealing with merchants and the Kafra storage: what the server opens, what the player asks it for, and when it's over.

import type { Rectangle } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { TextButton } from "../../kit/buttons";
import { COUNTER } from "../../kit/hud-style";
import type { ServerEvent, ServerEvents } from "../../net/events";
import { send } from "../../net/network";
import { clock } from "../../shell/clock";
import { PALE_GREEN } from "../../shell/colors";
import { installDeals, PATIENCE } from "./deals";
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

export function installNpcShop(game: Gameplay): void {
	game.commerceButton = (name, text, width, height) => new TextButton(name, text, { width, height }, COUNTER);
	game.serverCommerceMode = "choice";

	const deals = installDeals(game);
	/** When the player left the storage: news of it that were on their way don't open it again over something else. */
	let leftAt = Number.NEGATIVE_INFINITY;

	function choose(choice: number): void {
		const shop = game.serverShop;
		if (shop && "npc" in shop) send({ type: "shopChoice", target: shop.npc, choice });
	}

	function hide(): void {
		if (game.serverCommerce) game.serverCommerce.isVisible = false;
		deals.stopAsking();
	}

	function leave(): void {
		// A merchant may have come up over it.
		if (game.serverStorage) {
			send({ type: "storageClose" });
			leftAt = clock();
		}
		hide();
	}

	const open = installShopWindow(game, { choose, leave });
	game.showServerCommerce = (event) => {
		// A talk that waits for the player stays below, and is seen again when the shop closes: nothing else would show it.
		const isOver = ["text", "pending"].includes(game.serverDialogState?.mode ?? "text");
		if (game.serverDialog && isOver) game.serverDialog.isVisible = false;
		open();
		deals.answered();
		if (event.type === "storage") {
			game.serverCommerceMode = "storage";
			game.serverStorage = event;
		} else {
			game.serverCommerceMode = event.type === "shop" ? event.mode : "choice";
			game.serverShop = event;
		}
		game.renderServerCommerce();
	};

	installWayToStorage(game);

	const clear = (): void => {
		leftAt = Number.NEGATIVE_INFINITY;
		deals.answered();
		game.serverShop = null;
		game.serverStorage = null;
	};
	clear();
	game.addFeature({
		windows: { serverCommerce: { beside: ["serverDialog"], close: leave } },
		enter: clear,
		hears: {
			shopChoice: game.showServerCommerce,
			shop: game.showServerCommerce,
			storage(event) {
				if (clock() - leftAt < PATIENCE) deals.answered();
				else game.showServerCommerce(event);
			},
			storageClose() {
				leftAt = Number.NEGATIVE_INFINITY;
				game.serverStorage = null;
				hide();
			},
			shopResult({ result }) {
				deals.answered();
				hide();
				if (result) game.warn("Transaksi ditolak server. Semak zeny, berat dan jumlah barang.");
				else game.spawnNotificationPopup("Transaksi selesai.", PALE_GREEN);
			},
			inventory: () => game.renderServerCommerce(),
			warp() {
				leftAt = Number.NEGATIVE_INFINITY;
				game.serverStorage = null;
				hide();
			},
		},
	});
}
