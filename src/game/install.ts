// The world session comes into being: its own modules first, in any order, since they only speak to each other through
// the session. Features that extend its methods follow in the list of installation.

import { publish } from "../shell/globals";
import { installActors } from "./actors";
import { installBelongings } from "./belongings";
import { installCamera } from "./camera";
import { installCasting } from "./casting";
import { installCatalogs } from "./catalogs";
import { installExpBars } from "./exp-bars";
import { installFigure } from "./figure";
import { installFrame } from "./frame";
import { createGameplay, type Gameplay } from "./gameplay";
import { installHud } from "./hud";
import { installInput } from "./input";
import { installKafra } from "./kafra";
import { installLoadGate } from "./load-gate";
import { installLoadingScreen } from "./loading-screen";
import { installLogout } from "./logout";
import { installMusic } from "./music";
import { installPortals } from "./portals";
import { installProgression } from "./progression";
import { installSaving } from "./saving";
import { installSounds } from "./sounds";
import { installStart } from "./start";
import { installStatusWindow } from "./status-window";
import { installTouch } from "./touch";
import { installTravel } from "./travel";
import { installVisibility } from "./visibility";
import { installWalking } from "./walking";
import { installWorld } from "./world";

export function installGameplay(): Gameplay {
	const game = createGameplay();
	for (const install of [
		installCatalogs,
		installWorld,
		installActors,
		installCamera,
		installWalking,
		installFigure,
		installMusic,
		installSounds,
		installPortals,
		installLoadGate,
		installLoadingScreen,
		installTravel,
		installVisibility,
		installBelongings,
		installSaving,
		installProgression,
		installCasting,
		installTouch,
		installHud,
		installExpBars,
		installStatusWindow,
		installKafra,
		installLogout,
		installInput,
		installFrame,
		installStart,
	]) {
		install(game);
	}
	publish("GameplayTest", game);
	return game;
}
