// Online play, in the order in which it is laid over the world's own rules. The server's events reach these features the
// other way round: the door comes first here and is the last to hear of a new map, when everybody has let go of the old.

import type { Gameplay } from "../game/gameplay";
import { installServerActors } from "./actors/actors";
import { installActorEffects } from "./actors/effects";
import { installPetLooks } from "./actors/pet-looks";
import { installStateTint } from "./actors/state-tint";
import { installServerAttack } from "./attack";
import { installServerBlows } from "./blows";
import { installServerEvents } from "./events";
import { installFarewell } from "./farewell";
import { installFloorItems } from "./floor-items";
import { installMoments } from "./moments";
import { installServerBelongings } from "./own/belongings";
import { installOwnDefeat } from "./own/defeat";
import { installOwnLook } from "./own/look";
import { installOwnSkills } from "./own/skills";
import { installOwnState } from "./own/state";
import { installServerMode } from "./server-mode";
import { installSigns } from "./signs";
import { installCalledEffects } from "./skills/called-effects";
import { installServerCasts } from "./skills/casts";
import { installCostumes } from "./skills/costumes";
import { installSkillRequests } from "./skills/requests";
import { installFamilySkills } from "./skills/ring-skills";
import { installItemSkillOffer } from "./skills/scrolls";
import { installSkillUnits } from "./skills/skill-units";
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
	installFamilySkills(game);
	installServerWalking(game);
	installServerAttack(game);
	installOwnDefeat(game);
	installServerBlows(game);
	installSkillRequests(game);
	installServerCasts(game);
	installItemSkillOffer(game);
	installCostumes(game);
	installFloorItems(game);
	installServerTalk(game);
	installFarewell(game);
	// Taps are told to features before anything above hears of them.
	installMoments(game);
	installSigns(game);
}
