// A spell that breaks out by itself between blows.

import { valueAt } from "../../src/data/skill-timing";
import { strikeWithMagic } from "../rules/battle";
import { skillNumbered } from "../rules/skills";
import { powers } from "../rules/spells";
import { hurtCreature } from "./fighting";
import type { World } from "./living-world";
import type { Creature, Player } from "./units";

declare module "./units" {
	interface Player {
		hindsight?: { skill: number; until: number };
	}
}

const CHANCE = 0.3;
const LEVEL = 3;
const SINGLE = 6;

export function breakOut(world: World, player: Player, target: Creature): void {
	const { hindsight, fighter } = player;
	const { chance } = world.setting;
	// The draw comes last, so none is spent when there is nothing to do. A draw of 0.25 lets the
	// spell out, one of 0.31 doesn't. When until equals now, the effect still holds.
	if (!hindsight || hindsight.until < world.now || target.hp <= 0 || chance() > CHANCE) return;
	const skill = skillNumbered.get(hindsight.skill)!;
	const power = powers.get(skill.key)!;
	const count = valueAt(skill.timing.hits, LEVEL, 1);
	let damage = 0;
	// Each hit is rolled on its own, but the client gets one message with the sum and the number
	// of hits.
	for (let hit = 0; hit < count; hit++) damage += strikeWithMagic(fighter, target.fighter, chance, power.blow!(LEVEL));
	world.show(player, "ZC_NOTIFY_SKILL", {
		SKID: hindsight.skill,
		AID: player.id,
		targetID: target.id,
		startTime: world.now >>> 0,
		attackMT: fighter.rhythm,
		attackedMT: 300,
		damage,
		level: LEVEL,
		count,
		action: SINGLE,
	});
	// Comes after the message, so the spell is shown before its target can fall.
	hurtCreature(world, target, damage, player);
}
