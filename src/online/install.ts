// Online play, in the order in which it is laid over the world's own rules. The server's events reach these features the
// other way round: the door comes first here and is the last to hear of a new map, when everybody has let go of the old.

import type { Gameplay } from "../game/gameplay";
import { installActorEffects } from "./actor-effects";
import { installServerActors } from "./actors";
import { installServerAttack } from "./attack";
import { installServerBelongings } from "./belongings";
import { installServerBlows } from "./blows";
import { installCalledEffects } from "./called-effects";
import { installServerCasts } from "./casts";
import { installServerEvents } from "./events";
import { installFarewell } from "./farewell";
import { installFloorItems } from "./floor-items";
import { installOwnDefeat } from "./own-defeat";
import { installOwnLook } from "./own-look";
import { installOwnSkills } from "./own-skills";
import { installOwnState } from "./own-state";
import { installPetLooks } from "./pet-looks";
import { installServerMode } from "./server-mode";
import { installSkillRequests } from "./skill-requests";
import { installSkillUnits } from "./skill-units";
import { installStateTint } from "./state-tint";
import { installServerTalk } from "./talk";
import { installServerWalking } from "./walking";

export function installOnlinePlay(game: Gameplay): void {
	installServerMode(game);
	installServerEvents(game);
	installServerActors(game);
	installPetLooks(game);
	installStateTint(game);
	installActorEffects(game);
	installSkillUnits(game);
	installCalledEffects(game);
	installOwnState(game);
	installServerBelongings(game);
	installOwnLook(game);
	installOwnSkills(game);
	installServerWalking(game);
	installServerAttack(game);
	installOwnDefeat(game);
	installServerBlows(game);
	installSkillRequests(game);
	installServerCasts(game);
	installFloorItems(game);
	installServerTalk(game);
	installFarewell(game);
}
