// What a character can do: the skills of one that belongs to no account, and the actions that everybody has. Features add
// their own actions to the end of the list.

import { type DemoSkill, demoSkills, type GameAction } from "../data/demo-catalogs";
import type { Gameplay } from "./gameplay";

declare module "./gameplay" {
	interface Gameplay {
		HV_SKILLS_DATA: readonly DemoSkill[];
		HV_ACTIONS_DATA: GameAction[];
	}
}

export function installCatalogs(game: Gameplay): void {
	game.HV_SKILLS_DATA = demoSkills;
}
