// What befalls those who stand on a map, how long it lasts, and who is told of it.

import { type Ailment, holdsStill, USUALLY_LASTS } from "../rules/ailments";
import type { Change } from "../rules/battle";
import type { World } from "./living-world";
import { distance } from "./place";
import { STAT, tellBody, tellStrength } from "./stats";
import { Creature, Player, type State, type Unit } from "./units";
import { halt } from "./walking";

const values = ([value1 = 0, value2 = 0, value3 = 0]: readonly number[]) => ({ value1, value2, value3 });

/** Its strength and its pace may have changed. */
function reckonAgain(unit: Unit): void {
	if (!(unit instanceof Player)) return;
	unit.tell("stat", { stat: STAT.speed, value: unit.speed });
	tellStrength(unit);
	tellBody(unit);
}

/** How long a state lasts that has no end of its own; the client counts nothing down for it. */
export const FOR_GOOD = 2_147_483_647;

export function giveState(
	world: World,
	unit: Unit,
	status: number,
	duration: number,
	change: Change,
	told: readonly number[] = [],
): void {
	unit.states.set(status, {
		until: duration === FOR_GOOD ? Number.POSITIVE_INFINITY : world.now + duration,
		total: duration,
		change,
		values: told,
	});
	world.show(unit, "statusStart", { status, id: unit.id, active: 1, duration, ...values(told) });
	reckonAgain(unit);
}

export function endState(world: World, unit: Unit, status: number): void {
	if (!unit.states.delete(status)) return;
	world.show(unit, "statusChange", { status, id: unit.id, active: 0 });
	reckonAgain(unit);
}

export const tellCondition = (world: World, unit: Unit): void =>
	world.show(unit, "unitState", { id: unit.id, ...unit.condition });

/** A chief shrugs off what would hold it still. */
export function befall(world: World, unit: Unit, ailment: Ailment, lasts = USUALLY_LASTS[ailment]): void {
	const until = world.now + lasts;
	if (holdsStill(ailment)) {
		if (unit instanceof Creature && unit.breed.chief) return;
		unit.held = { by: ailment, until };
		halt(world, unit);
		if (unit instanceof Player) breakCast(world, unit);
	} else unit.health.set(ailment, until);
	tellCondition(world, unit);
	reckonAgain(unit);
}

/** Ends those of the ailments that the unit has; false when it has none of them. */
export function cure(world: World, unit: Unit, ailments: readonly Ailment[]): boolean {
	let cured = false;
	for (const ailment of ailments)
		if (holdsStill(ailment)) {
			if (unit.held?.by !== ailment) continue;
			unit.held = undefined;
			cured = true;
		} else cured = unit.health.delete(ailment) || cured;
	if (cured) {
		tellCondition(world, unit);
		reckonAgain(unit);
	}
	return cured;
}

export function breakCast(world: World, player: Player): void {
	if (!player.casting) return;
	player.casting = undefined;
	world.show(player, "castCancel", { source: player.id });
}

export function comeOut(world: World, player: Player): void {
	if (!player.hiding) return;
	player.hiding = false;
	endState(world, player, HIDING);
	tellCondition(world, player);
}
export const HIDING = 4;

const left = ({ until }: State, now: number): number => Math.min(FOR_GOOD, Math.max(0, until - now));

/** Someone comes into sight with everything that has befallen them, or one's own client has loaded a map. */
export function tellStates(player: Player, unit: Unit, now: number): void {
	for (const [status, state] of unit.states) {
		const same = { id: unit.id, status, total: state.total, duration: left(state, now), ...values(state.values) };
		if (unit === player) player.tell("statusStartTotal", { ...same, active: 1 });
		else player.tell("statusSeenTotal", same);
	}
}

/** Poison takes a little each time, but never the last of it. */
const POISON_BEAT = 1000;
const POISON_SHARE = 0.015;

function ache(world: World, unit: Unit): void {
	if (unit instanceof Player) {
		const { character } = unit;
		if (character.hp <= 1) return;
		character.hp = Math.max(1, character.hp - Math.ceil(unit.maxHp * POISON_SHARE));
		unit.tell("stat", { stat: STAT.hp, value: character.hp });
	} else if (unit instanceof Creature && unit.hp > 1) {
		unit.hp = Math.max(1, unit.hp - Math.ceil(unit.breed.hp * POISON_SHARE));
		for (const watcher of world.watchers(unit))
			watcher.tell("unitHp", { id: unit.id, hp: unit.hp, maxHp: unit.breed.hp });
	}
}

const LIT = 3;

/** Whoever hides where the light falls is seen, until it goes out. */
function shine(world: World, player: Player, isOver: boolean): void {
	for (const other of world.players.values())
		if (other.hiding && other !== player && other.place === player.place && distance(other, player) <= LIT)
			comeOut(world, other);
	if (!isOver) return;
	player.light = undefined;
	tellCondition(world, player);
}

/** Ends what is over. */
export function fade(world: World, unit: Unit, now: number): void {
	for (const [status, { until }] of unit.states)
		if (until <= now) {
			if (status === HIDING && unit instanceof Player) comeOut(world, unit);
			else endState(world, unit, status);
		}
	const over: Ailment[] = [...unit.health].filter(([, until]) => until <= now).map(([ailment]) => ailment);
	if (unit.held && unit.held.until <= now) over.push(unit.held.by);
	if (over.length) cure(world, unit, over);
	if (unit instanceof Player && unit.light) shine(world, unit, unit.light.until <= now);
	if (unit.health.has("poison") && unit.nextAche <= now) {
		unit.nextAche = now + POISON_BEAT;
		ache(world, unit);
	}
}
