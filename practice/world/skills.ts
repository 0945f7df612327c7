// Skills used on someone, on oneself or on the ground: asked for, cast, and done.

import { strikeWithMagic, swing } from "../rules/battle";
import { type Aim, costOf, levelOf, type Skill, skillNumbered } from "../rules/skills";
import { type Power, powers } from "../rules/spells";
import { hurtCreature } from "./fighting";
import { STAT, tellMoney, tellStrength } from "./figures";
import { type Cell, distance } from "./place";
import { type Casting, Creature, Player, type Unit } from "./units";
import { face, halt } from "./walking";
import type { World } from "./world";

const REFUSED = 0;
const NO_SP = 1;
const TOO_SOON = 4;
const NO_ZENY = 5;
const WRONG_TARGET = 11;

const LEAST_DELAY = 300;
const DEX_FOR_INSTANT = 150;

/** A skill as it is asked for. `target` is 0 for a place on the ground, which `cell` names then. */
export interface Wish {
	skill: number;
	level: number;
	target: number;
	cell?: Cell;
}

function suits(aim: Aim, cell?: Cell, aimed?: Unit): boolean {
	if (aim === "Ground") return Boolean(cell);
	return aim === "Attack" ? aimed instanceof Creature : aimed instanceof Player;
}

function whyNot(world: World, player: Player, { skill: number, level, cell }: Wish, aimed?: Unit): number | undefined {
	const { character, place } = player;
	const skill = skillNumbered.get(number);
	const power = skill && powers.get(skill.key);
	if (!skill || !power || level < 1 || level > levelOf(character, skill.key)) return REFUSED;
	if (player.fallen || player.casting) return REFUSED;
	if (!suits(skill.aim, cell, aimed)) return WRONG_TARGET;
	if (player.nextSkill > world.now) return TOO_SOON;
	if (character.sp < costOf(skill, level)) return NO_SP;
	if (character.zeny < (power.zeny?.(level) ?? 0)) return NO_ZENY;
	const { x, y } = cell ?? aimed!;
	return !skill.range || place.ground.canTargetCell(player.x, player.y, x, y, skill.range) ? undefined : REFUSED;
}

export function useSkill(world: World, player: Player, wish: Wish): void {
	const { character, place, fighter } = player;
	const { skill: number, level, target, cell } = wish;
	const aimed = target === player.id ? player : place.units.get(target);
	const reason = whyNot(world, player, wish, aimed);
	if (reason !== undefined) {
		player.tell("skillFail", { skill: number, reason });
		return;
	}
	const at = cell ?? aimed!;
	const power = powers.get(skillNumbered.get(number)!.key)!;
	halt(world, player);
	if (aimed !== player) face(player, at);
	const slow = Math.max(0, 1 - character.stats.dex / DEX_FOR_INSTANT);
	const castMs = Math.floor((power.cast?.(level) ?? 0) * slow);
	player.casting = { skill: number, level, target, cell: { x: at.x, y: at.y }, until: world.now + castMs };
	player.nextBlow = Math.max(player.nextBlow, world.now + fighter.rhythm);
	if (castMs)
		world.show(player, "ZC_USESKILL_ACK", {
			srcId: player.id,
			dstId: target,
			x: cell?.x ?? 0,
			y: cell?.y ?? 0,
			skillId: number,
			delayTime: castMs,
		});
	else finishCast(world, player, world.now);
}

export function finishCast(world: World, player: Player, now: number): void {
	const { casting, character } = player;
	if (!casting || casting.until > now) return;
	player.casting = undefined;
	const skill = skillNumbered.get(casting.skill)!;
	const power = powers.get(skill.key)!;
	const { level } = casting;
	character.sp = Math.max(0, character.sp - costOf(skill, level));
	player.tell("stat", { stat: STAT.sp, value: character.sp });
	if (power.zeny) {
		character.zeny -= power.zeny(level);
		tellMoney(player);
	}
	const delay = Math.max(LEAST_DELAY, power.delay?.(level) ?? 0);
	player.nextSkill = now + delay;
	player.tell("skillDelay", { skill: casting.skill, milliseconds: delay });
	if (power.blow) hit(world, player, skill, power, casting);
	else help(world, player, skill, power, casting);
}

/** The client shows a hit among several at once by this kind of action. */
const SPLASH = 5;

function hit(world: World, player: Player, skill: Skill, power: Power, casting: Casting): void {
	const { level, cell } = casting;
	const { place, fighter } = player;
	const { chance } = world.setting;
	const target = place.units.get(casting.target);
	const middle = target ?? cell;
	if (skill.aim === "Ground") {
		const at = { x: cell.x, y: cell.y };
		world.show(player, "skillGround", {
			skill: skill.number,
			source: player.id,
			level,
			...at,
			startTime: world.now >>> 0,
		});
	}
	const struck = [...place.units.values()].filter(
		(unit): unit is Creature =>
			unit instanceof Creature && (unit === target || (!!power.radius && distance(unit, middle) <= power.radius)),
	);
	const hits = power.hits?.(level) ?? 1;
	for (const creature of struck) {
		let damage = 0;
		for (let one = 0; one < hits; one++)
			damage += power.magic
				? strikeWithMagic(fighter, creature.fighter, chance, power.blow!(level))
				: swing(fighter, creature.fighter, chance, power.blow!(level)).damage;
		world.show(player, "ZC_NOTIFY_SKILL", {
			SKID: skill.number,
			AID: player.id,
			targetID: creature.id,
			startTime: world.now >>> 0,
			attackMT: fighter.rhythm,
			attackedMT: 300,
			damage,
			level,
			count: hits,
			action: creature === target ? (hits > 1 ? 8 : 6) : SPLASH,
		});
		hurtCreature(world, creature, damage, player);
	}
}

function help(world: World, player: Player, skill: Skill, power: Power, { level, target }: Casting): void {
	const helped = target === player.id ? player : player.place.units.get(target);
	if (!(helped instanceof Player)) return;
	const { character } = helped;
	const healed = power.heals?.(level, player.character.stats.int, player.character.baseLv) ?? 0;
	if (healed && !helped.fallen) {
		character.hp = Math.min(helped.maxHp, character.hp + healed);
		helped.tell("stat", { stat: STAT.hp, value: character.hp });
	}
	if (power.state) {
		const { number: status, lasts, stats } = power.state;
		const duration = lasts(level);
		helped.states.set(status, { until: world.now + duration, stats: stats(level) });
		world.show(helped, "statusStart", { status, id: helped.id, active: 1, duration });
		tellStrength(helped);
	}
	// The amount healed travels in the place of the level.
	const shown = { SKID: skill.number, level: healed || level, targetAID: helped.id, srcAID: player.id, result: 1 };
	world.show(player, "ZC_USE_SKILL", shown);
}

/** Ends the states whose time is over. */
export function fade(world: World, player: Player, now: number): void {
	for (const [status, { until }] of player.states)
		if (until <= now) {
			player.states.delete(status);
			world.show(player, "statusChange", { status, id: player.id, active: 0 });
			tellStrength(player);
		}
}
