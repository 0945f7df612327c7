// Whom a skill reaches, and what it does to them: it strikes, it brings ailments, it heals.

import { valueAt } from "../../src/data/skill-timing";
import { strikeWithMagic, swing, swingTime } from "../rules/battle";
import type { Skill } from "../rules/skills";
import type { Power } from "../rules/spells";
import { type Foe, hurt, reckoned } from "./fighting";
import type { World } from "./living-world";
import { type Cell, distance } from "./place";
import { befall } from "./states";
import { STAT } from "./stats";
import { Creature, Player, type Unit } from "./units";

/**
 * Returns a fresh array, so callers may change the place's units while they go through it. A
 * creature exactly at the radius counts.
 */
export const creaturesWithin = ({ place }: Unit, middle: Cell, radius: number): Creature[] =>
	[...place.units.values()].filter(
		(unit): unit is Creature => unit instanceof Creature && distance(unit, middle) <= radius,
	);

/** The client shows one hit among many by this kind of action. */
export const SPLASH = 5;

const isDown = (foe: Foe): boolean => (foe instanceof Player ? foe.fallen : foe.hp <= 0);

/**
 * Rolls each hit apart, adds them up and lands them as one blow. The skill's power must have a
 * blow; a foe who is already down is passed over.
 */
export function strikeBySkill(
	world: World,
	player: Player,
	foe: Foe,
	skill: Skill,
	power: Power,
	level: number,
	hits: number,
	action = SPLASH,
): void {
	if (isDown(foe)) return;
	const { fighter } = player;
	const { chance } = world.setting;
	const blow = power.blow!(level);
	let damage = 0;
	for (let one = 0; one < hits; one++)
		damage += power.magic
			? strikeWithMagic(fighter, foe.fighter, chance, blow)
			: swing(fighter, foe.fighter, chance, blow).damage;
	// Applied once to the whole sum, not to each hit.
	damage = reckoned(world, player, foe, damage);
	world.show(player, "ZC_NOTIFY_SKILL", {
		SKID: skill.number,
		AID: player.id,
		targetID: foe.id,
		startTime: world.now >>> 0,
		attackMT: swingTime(fighter),
		attackedMT: 300,
		damage,
		level,
		count: hits,
		action,
	});
	// The harm comes before the ailment: afflict asks again whether the foe is down, so one felled
	// by this very blow gets none.
	hurt(world, foe, damage, player);
	afflict(world, foe, skill, power, level, damage > 0);
}

/**
 * Does nothing without an ailment, without damage, or on a foe who is down. The roll must be below
 * the chance: at 0.3, a roll of 0.29 afflicts and 0.3 does not.
 */
export function afflict(world: World, foe: Foe, skill: Skill, power: Power, level: number, struck: boolean): void {
	const [what, chance] = power.afflicts ?? [];
	if (!what || !struck || isDown(foe) || world.setting.chance() >= chance!(level)) return;
	// A trap lasts for minutes, but not what it does.
	befall(world, foe, what, (!power.field?.trap && valueAt(skill.timing.duration, level)) || undefined);
}

/**
 * HP stops at the maximum, and the new value, not the gain, is told to the helped player alone.
 */
export function heal(helped: Player, amount: number): void {
	const { character } = helped;
	character.hp = Math.min(helped.maxHp, character.hp + amount);
	helped.tell("stat", { stat: STAT.hp, value: character.hp });
}
