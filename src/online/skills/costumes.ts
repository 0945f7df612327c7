// Whoever wears a costume, like a bride at her wedding, casts nothing until it is over.

import { npcCutins } from "../../data/appearance";
import type { Gameplay } from "../../game/gameplay";
import { extend } from "../../shell/extend";

const TAKE_IT_OFF = "Kostum sedang aktif. Tunggu sehingga kostum tamat sebelum guna skill.";

export function installCostumes(game: Gameplay): void {
	function costumeBlocksSkill(): boolean {
		const isFree = !game.serverOnline || !game.isLoaded || game.isGameplayLoading || game.isPlayerDead;
		if (isFree || !((game.serverSelfState.effectState ?? 0) & npcCutins.costumeOptions)) return false;
		game.warn(TAKE_IT_OFF);
		return true;
	}

	extend(game, "castSkill", (next) => (id) => {
		if (!costumeBlocksSkill()) next(id);
	});
	extend(game, "beginSkillCast", (next) => (profile, context) => !costumeBlocksSkill() && next(profile, context));
}
