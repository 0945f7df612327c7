// What a homunculus has learned, and does when it is told to.

import { strikeWithMagic, swingTime } from "../rules/battle";
import { HOMUNCULUS_SKILLS, topHpOf } from "../rules/homunculi";
import { REFUSED } from "./deeds";
import { Homunculus, HP, SP, strike } from "./homunculus";
import type { World } from "./living-world";
import { type Cell, distance } from "./place";
import { creaturesWithin, heal } from "./skill-hits";
import { giveState } from "./states";
import { Creature, Player, type Unit } from "./units";

interface Use {
	level: number;
	target: Unit | undefined;
	cell: Cell;
}

const MINUTE = 60_000;
const [SPEEDY, STONESKIN] = [41, 165];

const smite = (world: World, one: Homunculus, skill: number, level: number, foe: Creature, count: number): void => {
	const { fighter } = one;
	let damage = 0;
	// Each hit is rolled on its own with a strength of 0.8 plus 0.2 a level, which makes 1.8 at
	// level 5. The client gets only the sum.
	for (let hit = 0; hit < count; hit++)
		damage += strikeWithMagic(fighter, foe.fighter, world.setting.chance, 0.8 + 0.2 * level);
	world.show(one, "ZC_NOTIFY_SKILL", {
		SKID: skill,
		AID: one.id,
		targetID: foe.id,
		startTime: world.now >>> 0,
		damage,
		level,
		count,
		attackMT: swingTime(fighter),
		attackedMT: 300,
		action: count > 1 ? 8 : 6,
	});
	strike(world, one, foe, damage);
};

/**
 * Level 3 gives 130 HP. The answer is false for a fallen player, a creature or nobody; whyNot
 * turns that into a refusal, so no SP is spent.
 */
function heals(target: Use["target"], level: number): boolean {
	if (target instanceof Player && !target.fallen) heal(target, 40 + 30 * level);
	else if (target instanceof Homunculus) {
		target.life.hp = Math.min(topHpOf(target.life), target.life.hp + 40 + 30 * level);
		target.owner.tell("ZC_HO_PAR_CHANGE", { type: HP, value: target.life.hp });
	} else return false;
	return true;
}

/** What each of its skills does; false when nothing came of it. */
const DEEDS: Readonly<Record<number, (world: World, one: Homunculus, use: Use) => boolean>> = {
	// Goes to the owner, whatever was aimed at.
	8001: (_, { owner }, { level }) => heals(owner, level),
	8002(world, one, { level }) {
		for (const unit of [one, one.owner])
			giveState(world, unit, SPEEDY, level * MINUTE, { swift: 0.05 + 0.05 * level }, [level]);
		return true;
	},
	8005(world, one) {
		const { owner } = one;
		// Both cells are copied before either unit moves; otherwise the two would end up together
		// on the owner's cell.
		const [here, there] = [one, owner].map(({ x, y }) => ({ x, y }));
		for (const [unit, cell] of [
			[one, there!],
			[owner, here!],
		] as const) {
			// A walk still under way belongs to the old cell and would carry the unit off from the
			// new one.
			unit.walk = undefined;
			Object.assign(unit, cell);
			world.show(unit, "unitPlaced", { id: unit.id, ...cell });
		}
		return true;
	},
	8006(world, one, { level }) {
		for (const unit of [one, one.owner])
			giveState(world, unit, STONESKIN, level * MINUTE, { defShare: 0.05 * level, gearDef: level }, [level]);
		return true;
	},
	8009(world, one, { level, target }) {
		// Levels 1 and 2 hit once, 3 and 4 twice, 5 three times.
		if (target instanceof Creature) smite(world, one, 8009, level, target, Math.ceil(level / 2));
		return target instanceof Creature;
	},
	8010(world, one, { level }) {
		giveState(world, one, SPEEDY, level * MINUTE, { haste: 0.1 * level, flee: 5 * level, swift: 0.2 }, [level]);
		return true;
	},
	8013: (_, __, { level, target }) => heals(target, level),
	8014(world, one, { level, cell }) {
		// An area without foes still counts as done, so the SP are spent all the same.
		for (const foe of creaturesWithin(one, cell, 2)) smite(world, one, 8014, level, foe, 1);
		return true;
	},
};

const COOLDOWN = 3000;
const NO_SP = 1;
/** Who is aimed at may have gone on a little. */
const SLACK = 2;

/** A skill as the client asks for it; `target` is 0 for a place. */
interface Wish {
	skill: number;
	level: number;
	target: number;
	cell?: Cell;
}

/**
 * More than a check: its last condition carries out the deed itself. So it may run only once for a
 * wish, and a new condition belongs before that one.
 */
function whyNot(world: World, player: Player, wish: Wish): number | undefined {
	const { homunculus: one } = player;
	const { skill: number, level, target } = wish;
	const skill = HOMUNCULUS_SKILLS.get(number)!;
	// The target is the owner or some unit in the homunculus's place. If it is neither, only a
	// wish that brings its own cell can go on.
	const aimed = target === player.id ? player : one?.place.units.get(target);
	const cell = wish.cell ?? aimed;
	// A skill it has not learned counts as level 0, so that no level from 1 upwards passes.
	if (!one || !cell || player.fallen || level < 1 || level > (one.life.skills[number] ?? 0)) return REFUSED;
	if (one.life.sp < skill.sp) return NO_SP;
	// A range of 9 thus reaches 11 cells. Skills whose inf is 4 are not measured at all.
	if (skill.inf !== 4 && distance(one, cell) > skill.range + SLACK) return REFUSED;
	if (!DEEDS[number]?.(world, one, { level, cell, target: aimed })) return REFUSED;
	// Creatures are left out because smite has already shown a message of its own for them.
	if (aimed && !(aimed instanceof Creature))
		world.show(one, "ZC_USE_SKILL", { SKID: number, level, targetAID: target, srcAID: one.id, result: 1 });
	return undefined;
}

export function useHomunculusSkill(world: World, player: Player, wish: Wish): void {
	const { skill } = wish;
	const reason = whyNot(world, player, wish);
	if (reason !== undefined) {
		player.tell("skillFail", { skill, reason });
		return;
	}
	const { life } = player.homunculus!;
	// Paid only now that the deed has succeeded; whyNot has made sure that there is enough.
	life.sp -= HOMUNCULUS_SKILLS.get(skill)!.sp;
	player.tell("ZC_HO_PAR_CHANGE", { type: SP, value: life.sp });
	player.tell("skillDelay", { skill, milliseconds: COOLDOWN });
}
