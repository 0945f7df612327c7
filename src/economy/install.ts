// The one window in which things and money pass from player to player face to face or over a stall, and in which a cart is
// loaded.

import type { Gameplay } from "../game/gameplay";
import { installCart } from "./cart";
import { installDesk } from "./desk";
import { installStalls } from "./stalls/install";
import { installTrade } from "./trade/install";

export function installEconomy(game: Gameplay): void {
	const desk = installDesk(game);
	installTrade(game, desk);
	installCart(game, desk);
	installStalls(game, desk);
}
