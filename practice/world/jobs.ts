// Taking up a job.

import type { Character, Item } from "../people";
import { classOf } from "../rules/character";
import { goodsNumbered, mayWear, placesFor } from "../rules/items";
import { topJobLevel } from "../rules/levels";
import { levelOf } from "../rules/skills";
import { takeOff, tellBag } from "./bag";
import type { World } from "./living-world";
import { tellCondition } from "./states";
import { STAT, tellBody, tellExperience, tellSkills, tellStrength } from "./stats";
import type { Player } from "./units";

const FIRST_JOBS = [1, 2, 3, 4, 5, 6];
const BASICS = 9;
/** Into what each first job can grow, and how far one must have come in it. */
const GROWN: Record<number, readonly number[]> = { 1: [7], 2: [9, 16], 3: [11], 4: [8, 15], 5: [10, 18], 6: [12] };
const ARCHER = 3;
const [BARD, DANCER] = [19, 20];
const GROWN_AT = 40;

/** The jobs that are open to the character now. */
export function nextJobs(character: Character): readonly number[] {
	const { job, jobLv, sex } = character;
	// Job 0 has yet to choose its first; the top job level isn't enough without level 9 in
	// nv_basic.
	if (!job) return jobLv >= topJobLevel(0) && levelOf(character, "nv_basic") >= BASICS ? FIRST_JOBS : [];
	if (jobLv < GROWN_AT) return [];
	const grown = GROWN[job] ?? [];
	// From job level 40 an archer has 11, and then 20 for "F" or else 19. Jobs without an entry in
	// GROWN get an empty list.
	return job === ARCHER ? [...grown, sex === "F" ? DANCER : BARD] : grown;
}

/** Up into the saddle, or down again. */
export function climb(world: World, player: Player): undefined {
	const { character } = player;
	if (character.mount) delete character.mount;
	else character.mount = true;
	tellCondition(world, player);
	player.tell("stat", { stat: STAT.speed, value: player.speed });
	tellStrength(player);
	world.setting.keep();
}

/**
 * Goods the game doesn't know don't count as theirs. Every place worn must be among those allowed:
 * worn 34 with 2 allowed leaves 32, so it comes off; worn 2 with 34 allowed leaves 0.
 */
function isTheirs(character: Character, { id, worn }: Item): boolean {
	const goods = goodsNumbered.get(id);
	return goods !== undefined && mayWear(character, goods) && !(worn & ~placesFor(character, goods));
}

export function takeUpJob(world: World, player: Player, job: number): void {
	const { character } = player;
	// The new job is set first, since isTheirs asks mayWear and placesFor about the character as
	// it is now. Job level and job experience start over.
	Object.assign(character, { job, jobLv: 1, jobExp: 0 });
	// Entries count the empty places too, so the number given to takeOff is the true place in the
	// bag.
	for (const [at, item] of character.bag.entries())
		if (item?.worn && !isTheirs(character, item)) takeOff(world, player, at);
	// A dagger may have found a second place.
	tellBag(player);
	world.show(player, "look", { id: player.id, look: 0, value: classOf(character) });
	player.tell("stat", { stat: STAT.jobLv, value: 1 });
	tellExperience(player);
	tellBody(player);
	tellStrength(player);
	tellSkills(player);
	tellCondition(world, player);
	world.setting.keep();
}
