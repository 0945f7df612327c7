// The world session comes into being: its own modules first, in any order, since they only speak to each other through
// the session. Features that extend its methods follow in the list of installation.

import { publish } from "../shell/globals";
import { installActors } from "./actors";
import { installBuildingAhead } from "./ahead";
import { installBelongings } from "./belongings";
import { installCamera } from "./camera";
import { installCast } from "./cast";
import { installFeatures } from "./features";
import { installFigure } from "./figure";
import { installForesight } from "./foresight";
import { installFrame } from "./frame";
import { createGameplay, type Gameplay } from "./gameplay";
import { installInput } from "./input";
import { installLoadGate } from "./load-gate";
import { installMusic } from "./music";
import { installPortals } from "./portals";
import { installProgression } from "./progression";
import { installReadiness } from "./readiness";
import { installSaving } from "./saving";
import { installWorld } from "./scenery";
import { installSkillAim } from "./skill-aim";
import { installSounds } from "./sounds";
import { installStart } from "./start";
import { installTravel } from "./travel";
import { installVisibility } from "./visibility";
import { installWalking } from "./walking";
import { installWindowPlaces } from "./window-places";

/**
 * Makes one session object, lets each installer hang its fields and methods on it, and returns the
 * same object that it publishes.
 */
export function installGameplay(): Gameplay {
	const game = createGameplay();
	// The installers run one after another. What one of them calls at once must exist by its turn:
	// installInput calls game.addFeature while it is being installed. What is called only inside a
	// method, such as cancelSkillCast in beginGameplayLoad, merely has to be there when the first
	// load begins. That goes for raiseLoadingScreen, too, whose installer isn't in this list.
	for (const install of [
		installFeatures,
		installWindowPlaces,
		installReadiness,
		installWorld,
		installActors,
		installCamera,
		installWalking,
		installFigure,
		installMusic,
		installSounds,
		installPortals,
		installForesight,
		installBuildingAhead,
		installLoadGate,
		installTravel,
		installVisibility,
		installBelongings,
		installSaving,
		installProgression,
		installSkillAim,
		installCast,
		installInput,
		installFrame,
		installStart,
	]) {
		install(game);
	}
	// Comes after the loop, so that whoever finds the session under this global name, as openScene
	// does, gets it with the modules above already installed.
	publish("GameplayTest", game);
	return game;
}
