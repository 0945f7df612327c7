// All that a client has to know when its character steps onto a map.

import { HAND, SHIELD } from "../rules/items";
import { tellBag } from "./bag";
import { tellCart } from "./cart";
import { STAT, tellBody, tellExperience, tellMoney, tellSkills, tellStrength } from "./figures";
import type { World } from "./living-world";
import { tellStates } from "./states";
import type { Player } from "./units";

export function tellEverything(world: World, player: Player): void {
	const { character, tell } = player;
	tell(...player.figure());
	tell("look", { id: player.id, look: 2, value: player.view(HAND), shield: player.view(SHIELD) });
	tell("stat", { stat: STAT.speed, value: player.speed });
	tell("stat", { stat: STAT.baseLv, value: character.baseLv });
	tell("stat", { stat: STAT.jobLv, value: character.jobLv });
	tell("stat", { stat: STAT.skillPoints, value: character.skillPoints });
	tellExperience(player);
	tellMoney(player);
	tellBody(player);
	tellStrength(player);
	tellBag(player);
	tellSkills(player);
	tellStates(player, player, world.now);
	tellCart(player);
	tell("unitState", { id: player.id, ...player.condition });
}
