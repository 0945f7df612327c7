// Taking up a job.

import { STAT, tellBody, tellExperience, tellSkills, tellStrength } from "./figures";
import type { Player } from "./units";
import type { World } from "./world";

export function takeUpJob(world: World, player: Player, job: number): void {
	Object.assign(player.character, { job, jobLv: 1, jobExp: 0 });
	world.show(player, "look", { id: player.id, look: 0, value: job });
	player.tell("stat", { stat: STAT.jobLv, value: 1 });
	tellExperience(player);
	tellBody(player);
	tellStrength(player);
	tellSkills(player);
	world.setting.keep();
}
