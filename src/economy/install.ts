// Everything by which things and money pass from player to player: face to face, over a stall, to a store that buys, by
// letter. Smiths choose here, too, what they add to a weapon.

import type { Gameplay } from "../game/gameplay";
import { installBuyingStores } from "./buying-stores/install";
import { installCart } from "./cart";
import { installCounter } from "./counter";
import { installForging } from "./forging";
import { installMail } from "./mail/install";
import { installOwnStall } from "./own-stall";
import { installStalls } from "./stalls";
import { installTrade } from "./trade";

export function installEconomy(game: Gameplay): void {
	const counter = installCounter(game);
	installTrade(game, counter);
	installCart(game, counter);
	installOwnStall(game, counter);
	installStalls(game, counter);
	installBuyingStores(game);
	installForging(game);
	installMail(game);
}
