// Blows between players and creatures, and what follows a fall.

import { isArena } from "../../src/data/map-art";
import type { Item } from "../people";
import { type Blow, swing, swingTime } from "../rules/battle";
import { findOn } from "../rules/finds";
import { AMMUNITION } from "../rules/items";
import { doubleChance, faith } from "../rules/knowledge";
import { grow } from "../rules/levels";
import { receive, spend } from "./bag";
import type { Feature } from "./features";
import { tellGrowth } from "./growth";
import type { World } from "./living-world";
import { befall, breakCast, comeOut, cure, endState, tellCondition } from "./states";
import { hasBow, reachOf, STAT, tellBody } from "./stats";
import { Creature, FELL, Player, type Unit } from "./units";
import { face, halt, SIT, STAND, sit, stand } from "./walking";
import { burden, HEAVY } from "./weight";

interface Aim {
	target: number;
	/** One blow, or until one of the two falls. */
	lasting: boolean;
}

declare module "./units" {
	interface Player {
		aim?: Aim | undefined;
		/** When the next blow is due. */
		nextBlow: number;
		/** What a prayer still takes of blows. */
		guarded?: number;
	}
}

/** When a fallen creature is replaced. */
const RESPAWN = 20_000;
/** How long what it leaves is only for whoever beat it. */
const FIRST_CHOICE = 5000;
/** How long it takes a creature to see who hit it. */
const SURPRISE = 400;
/** The client shows a critical blow, and two at once, by these kinds of action. */
const CRITICAL = 10;
const TWICE = 8;

const NO_ARROWS = 0;
const TOO_HEAVY = 1;

const STATUS = { endure: 1, enchantPoison: 6, kyrie: 19, lexAeterna: 22 };
const POISONED_BLADE = 0.1;

/** What a blow or a spell of the player comes to with all that hangs over whom it hits. */
export function reckoned(world: World, player: Player, foe: Foe, damage: number): number {
	if (!damage) return 0;
	if (foe instanceof Player) return parried(world, foe, damage);
	const more = foe.breed.undead ? faith(player.character).more : 0;
	if (!foe.states.has(STATUS.lexAeterna)) return damage + more;
	endState(world, foe, STATUS.lexAeterna);
	return 2 * (damage + more);
}

export type Foe = Creature | Player;

/** Whom somebody may strike: creatures, and in an arena each other. */
export function isFoe(player: Player, unit: Unit | undefined): unit is Foe {
	if (unit instanceof Player) return unit !== player && !unit.fallen && !unit.hiding && isArena(player.place.map);
	return unit instanceof Creature;
}

export function hurt(world: World, foe: Foe, damage: number, by: Player): void {
	if (foe instanceof Creature) hurtCreature(world, foe, damage, by);
	else hurtPlayer(world, foe, damage, by);
}

function fight(world: World, player: Player, now: number): void {
	const { aim, place } = player;
	if (!aim || player.nextBlow > now || player.casting || player.held) return;
	const target = place.units.get(aim.target);
	if (!isFoe(player, target) || player.fallen) {
		player.aim = undefined;
		return;
	}
	const range = reachOf(player);
	if (!place.ground.canTargetCell(player.x, player.y, target.x, target.y, range)) {
		player.aim = undefined;
		const { x, y } = player;
		player.tell("attackRange", { target: target.id, targetX: target.x, targetY: target.y, x, y, range });
		return;
	}
	const arrows = hasBow(player) ? player.character.bag.findIndex((item) => item && item.worn & AMMUNITION) : undefined;
	const reason = burden(player) >= HEAVY ? TOO_HEAVY : arrows === -1 ? NO_ARROWS : undefined;
	if (reason !== undefined) {
		player.aim = undefined;
		player.tell("attackFail", { reason });
		return;
	}
	if (arrows !== undefined) spend(player, arrows, 1);
	comeOut(world, player);
	halt(world, player);
	face(player, target);
	if (!aim.lasting) player.aim = undefined;
	strike(world, player, target, now);
}

function strike(world: World, player: Player, target: Foe, now: number): void {
	const { chance } = world.setting;
	const { fighter } = player;
	player.nextBlow = now + fighter.rhythm;
	const twice = player.weaponType === "dagger" && chance() < doubleChance(player.character);
	const blows: Blow[] = [swing(fighter, target.fighter, chance)];
	if (twice && blows[0]!.damage) blows.push(swing(fighter, target.fighter, chance));
	const sum = blows.reduce((total, { damage }) => total + damage, 0);
	const damage = reckoned(world, player, target, sum);
	world.show(player, "ZC_NOTIFY_ACT", {
		srcID: player.id,
		targetID: target.id,
		srcSpeed: swingTime(fighter),
		dmgSpeed: 300,
		damage,
		div: blows.length,
		type: blows.length > 1 ? TWICE : blows[0]!.critical ? CRITICAL : 0,
	});
	if (damage && player.states.has(STATUS.enchantPoison) && chance() < POISONED_BLADE) befall(world, target, "poison");
	hurt(world, target, damage, player);
	if (target instanceof Player) return;
	for (const { strikes } of world.features) if (target.hp > 0) strikes?.(world, player, target);
}

/** It leaves the map, and after a while another one comes. */
export function replaceLater(world: World, creature: Creature, reason: number): void {
	const { place, herd } = creature;
	world.remove(creature, reason);
	world.later(RESPAWN, () => world.spawn(place, herd));
}

export function hurtCreature(world: World, creature: Creature, damage: number, by: Player): void {
	if (creature.hp <= 0) return;
	if (!creature.foe) {
		creature.foe = by;
		creature.next = world.now + SURPRISE;
	}
	if (!damage) return;
	cure(world, creature, ["sleep", "freeze", "stone"]);
	creature.wounds.set(by, (creature.wounds.get(by) ?? 0) + Math.min(damage, creature.hp));
	creature.hp = Math.max(0, creature.hp - damage);
	const { breed, place, hp } = creature;
	for (const watcher of world.watchers(creature)) watcher.tell("unitHp", { id: creature.id, hp, maxHp: breed.hp });
	if (hp > 0) return;
	replaceLater(world, creature, FELL);
	const leave = (item: Item): void => {
		world.drop(place, creature, item).owner = { player: by, until: world.now + FIRST_CHOICE };
	};
	for (const [item, chance] of breed.drops)
		if (world.setting.chance() < chance) leave({ id: item, amount: 1, worn: 0 });
	const find = findOn(breed.level, world.setting.chance);
	if (find) leave(find);
	const shares = new Map([[by, { base: breed.exp, job: breed.jobExp }]]);
	for (const { gained } of world.features) gained?.(world, shares, creature);
	for (const [player, { base, job }] of shares) tellGrowth(world, player, grow(player.character, base, job));
	for (const { falls } of world.features) falls?.(world, creature, by);
	if (breed.chief) reward(world, creature);
}

const CHIEFS_EXP = 3;

/** Whoever hurt a fallen chief most is named before all, and given what it guarded. */
function reward(world: World, { wounds, breed, place, ...chief }: Creature): void {
	const [best] = [...wounds].filter(([{ present }]) => present).sort(([, one], [, other]) => other - one);
	if (!best) return;
	const [player] = best;
	world.show(player, "mvp", { id: player.id });
	const exp = breed.exp * CHIEFS_EXP;
	player.tell("mvpExp", { exp });
	tellGrowth(world, player, grow(player.character, exp, 0));
	const [item] = breed.drops.at(-2) ?? breed.drops[0]!;
	const thing = { id: item, amount: 1, worn: 0 };
	player.tell("mvpItem", { itemId: item });
	if (receive(world, player, thing)) return;
	player.tell("mvpOverweight");
	world.drop(place, chief, thing);
}

const SAFETY_WALL = 126;

/** Whether a wall of light takes the blow; it costs the wall some of its strength. */
function shelterAt({ place, x, y }: Player): boolean {
	const wall = place.fields.find(
		({ marks, charges }) =>
			charges > 0 && marks.some((mark) => mark.look === SAFETY_WALL && mark.x === x && mark.y === y),
	);
	if (wall) wall.charges -= 1;
	return Boolean(wall);
}

/** What is left of a creature's blow after prayers and walls of light; 0 when they took all of it. */
export function parried(world: World, player: Player, damage: number): number {
	if (!damage) return 0;
	if (shelterAt(player)) return 0;
	if (!player.states.has(STATUS.kyrie)) return damage;
	player.guarded = (player.guarded ?? 0) - damage;
	if (player.guarded <= 0) endState(world, player, STATUS.kyrie);
	return 0;
}

/** For the creatures the fight is over: they don't wait for the player to rise, who could never leave the world then. */
function letGo(player: Player): void {
	for (const unit of player.place.units.values())
		if (unit instanceof Creature && unit.foe === player) unit.foe = undefined;
}

export function hurtPlayer(world: World, player: Player, damage: number, by?: Player): void {
	if (!damage || player.fallen) return;
	const { character } = player;
	character.hp = Math.max(0, character.hp - damage);
	if (player.sitting) stand(world, player);
	comeOut(world, player);
	cure(world, player, ["sleep", "freeze", "stone"]);
	if (player.fallen || !(player.casting?.steady || player.states.has(STATUS.endure))) breakCast(world, player);
	if (player.fallen) {
		player.aim = undefined;
		halt(world, player);
		for (const status of [...player.states.keys()]) endState(world, player, status);
		player.held = player.light = undefined;
		player.health.clear();
		tellCondition(world, player);
		world.show(player, "vanish", { id: player.id, reason: FELL });
		for (const { falls } of world.features) falls?.(world, player, by);
	}
	player.tell("stat", { stat: STAT.hp, value: character.hp });
}

const [ATTACK, KEEP_ATTACKING] = [0, 7];

/** On one's feet again where one lies. */
export function raise(world: World, player: Player, share: number): void {
	player.character.hp = Math.max(1, Math.ceil(player.maxHp * share));
	world.show(player, "revive", { id: player.id });
	tellBody(player);
}

/** Back to the place where the character last saved, on its feet again. */
export function wakeUp(world: World, player: Player): void {
	if (!player.fallen) return;
	const { character } = player;
	character.hp = Math.ceil(player.maxHp / 2);
	world.sendBeside(player, player.place.about.wakes?.(character) ?? character.home);
	player.tell("revive", { id: player.id });
	tellBody(player);
}

export const fighting: Feature = {
	answers: {
		ActionRequest(world, player, { target, action }) {
			if (player.fallen || world.isHeldUp(player)) return;
			if (action === SIT) sit(world, player);
			else if (player.sitting) stand(world, player);
			if (action === ATTACK || action === KEEP_ATTACKING) player.aim = { target, lasting: action === KEEP_ATTACKING };
			else if (action !== SIT && action !== STAND) player.aim = undefined;
		},
		StopAttack(_, player) {
			player.aim = undefined;
		},
	},
	begins(_, player) {
		player.nextBlow = 0;
	},
	leaves(_, player) {
		player.aim = undefined;
		letGo(player);
	},
	falls(_, unit) {
		if (unit instanceof Player) letGo(unit);
	},
	beat: fight,
};
