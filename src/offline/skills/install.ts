// What the skills of the demo character do where no map server sees to it.

import type { CatalogSkill } from "../../data/character-record";
import type { ReleasedCast } from "../../game/cast";
import type { Gameplay } from "../../game/gameplay";
import { GREY, RED, YELLOW } from "../../shell/colors";
import { endStates, isFree, skillsForOneself } from "./for-oneself";
import { demoSpells } from "./spells";
import { skillsWithWeapons } from "./with-weapons";

/**
 * Joins the skill rows of three modules into one table and runs them through game.executeSkill. A
 * call passes the checks on player and loading, then on learning, then on SP, before the skill
 * gets its Cast. Lasting states are ended at installation and again whenever the enter hook runs.
 */
declare module "../../game/gameplay" {
	interface Gameplay {
		executeSkill(id: string, context?: ReleasedCast): void;
	}
}

const DEMO_LEVEL = 10;
/**
 * Keyed by id, the first column; of two rows with the same id the later one would win.
 */
const rows = new Map([...skillsForOneself, ...skillsWithWeapons, ...demoSpells].map((row) => [row[0], row]));

export function installSkills(game: Gameplay): void {
	game._agiTimer = null;
	game._energyCoatTimer = null;
	endStates(game);
	game.addFeature({ enter: () => endStates(game) });

	game.executeSkill = (id, context) => {
		if (!game.playerMesh || game.isPlayerDead || !game.isLoaded || game.isGameplayLoading) return;
		const toast = (text: string, color: string): void => game.spawnNotificationPopup(text, color);
		const learned: CatalogSkill | undefined = context?.skill ?? (game.serverCharacter ? game.skillInfo(id) : undefined);
		if (game.serverCharacter && !(learned?.level && learned.level > 0)) {
			return toast("Skill has not been learned.", YELLOW);
		}
		if (learned?.type === "Passive") return toast("This is a passive skill.", GREY);
		// Happens before the row is looked up, so the player stands up even if the skill then
		// fails.
		if (game.isSitting) game.toggleSitStand();
		const row = rows.get(id);
		if (!row) toast(`Skill effect is not implemented yet: ${id}`, GREY);
		else {
			const [, name, builtIn, skill] = row;
			// The row's cost is for a character without a learned entry; a learned skill that
			// names no SP costs 0.
			const cost = learned ? (learned.sp ?? 0) : builtIn;
			if (!isFree(skill) && game.charSp < cost) return toast(`Not enough SP! (Requires ${cost} SP)`, RED);
			if (!skill({ game, name, level: learned?.level ?? DEMO_LEVEL, cost, context })) return;
		}
		game.persistLocalState();
	};
}
