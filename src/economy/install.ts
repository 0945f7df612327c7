// Everything by which things and money pass from player to player: face to face, over a stall, to a store that buys, by
// letter. Smiths choose here, too, what they add to a weapon.

import type { Gameplay } from "../game/gameplay";
import { installBuyingStores } from "./buying-stores/install";
import { installCart } from "./cart";
import { installDesk } from "./desk";
import { installForging } from "./forging";
import { installMail } from "./mail/install";
import { installStalls } from "./stalls/install";
import { installTrade } from "./trade/install";

export function installEconomy(game: Gameplay): void {
	const desk = installDesk(game);
	installTrade(game, desk);
	installCart(game, desk);
	installStalls(game, desk);
	installBuyingStores(game);
	installForging(game);
	installMail(game);
}
