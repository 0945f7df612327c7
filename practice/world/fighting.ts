// Blows between players and creatures, and what follows a fall.

import { swing } from "../rules/battle";
import { AMMUNITION } from "../rules/items";
import { grow } from "../rules/levels";
import { spend } from "./bag";
import { hasBow, reachOf, STAT, tellBody } from "./figures";
import { tellGrowth } from "./growth";
import { breakOut } from "./hindsight";
import { hunted } from "./quests";
import { Creature, FELL, type Player } from "./units";
import { face, halt } from "./walking";
import type { World } from "./world";

/** When a fallen creature is replaced. */
const RESPAWN = 20_000;
/** How long it takes a creature to see who hit it. */
const SURPRISE = 400;
/** The client shows a critical blow by this kind of action. */
const CRITICAL = 10;

export function fight(world: World, player: Player, now: number): void {
	const { aim, place } = player;
	if (!aim || player.nextBlow > now || player.casting) return;
	const target = place.units.get(aim.target);
	if (!(target instanceof Creature) || player.fallen) {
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
	if (hasBow(player)) {
		const arrows = player.character.bag.findIndex((item) => item && item.worn & AMMUNITION);
		if (arrows < 0) {
			player.aim = undefined;
			player.tell("attackFail", { reason: 0 });
			return;
		}
		spend(player, arrows, 1);
	}
	halt(world, player);
	face(player, target);
	const { rhythm } = player.fighter;
	player.nextBlow = now + rhythm;
	if (!aim.lasting) player.aim = undefined;
	const { damage, critical } = swing(player.fighter, target.fighter, world.setting.chance);
	world.show(player, "ZC_NOTIFY_ACT", {
		srcID: player.id,
		targetID: target.id,
		srcSpeed: rhythm,
		dmgSpeed: 300,
		damage,
		div: 1,
		type: critical ? CRITICAL : 0,
	});
	hurtCreature(world, target, damage, player);
	breakOut(world, player, target);
}

export function hurtCreature(world: World, creature: Creature, damage: number, by: Player): void {
	if (creature.hp <= 0) return;
	if (!creature.foe) {
		creature.foe = by;
		creature.next = world.now + SURPRISE;
	}
	if (!damage) return;
	creature.hp = Math.max(0, creature.hp - damage);
	const { breed, place, herd, hp } = creature;
	for (const watcher of world.watchers(creature)) watcher.tell("unitHp", { id: creature.id, hp, maxHp: breed.hp });
	if (hp > 0) return;
	world.remove(creature, FELL);
	world.later(RESPAWN, () => world.spawn(place, herd));
	for (const [item, chance] of breed.drops)
		if (world.setting.chance() < chance) world.drop(place, creature, { id: item, amount: 1, worn: 0 });
	hunted(world, by, breed.name);
	tellGrowth(world, by, grow(by.character, breed.exp, breed.jobExp));
}

export function hurtPlayer(world: World, player: Player, damage: number): void {
	if (!damage || player.fallen) return;
	const { character } = player;
	character.hp = Math.max(0, character.hp - damage);
	if (player.sitting) stand(world, player);
	if (player.fallen) {
		player.aim = undefined;
		player.casting = undefined;
		halt(world, player);
		world.show(player, "vanish", { id: player.id, reason: FELL });
	}
	player.tell("stat", { stat: STAT.hp, value: character.hp });
}

const SIT = 2;
const STAND = 3;

export function sit(world: World, player: Player): void {
	halt(world, player);
	player.sitting = true;
	player.aim = undefined;
	world.show(player, "ZC_NOTIFY_ACT", { srcID: player.id, type: SIT });
}

export function stand(world: World, player: Player): void {
	player.sitting = false;
	world.show(player, "ZC_NOTIFY_ACT", { srcID: player.id, type: STAND });
}

/** Back to the place where the character last saved, on its feet again. */
export function wakeUp(world: World, player: Player): void {
	if (!player.fallen) return;
	const { character } = player;
	character.hp = Math.ceil(player.maxHp / 2);
	world.send(player, character.home);
	player.tell("revive", { id: player.id });
	tellBody(player);
}
