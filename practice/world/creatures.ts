// What creatures do all day: wander about, and go for whoever bothers them.

import { between, swing } from "../rules/battle";
import { hurtPlayer } from "./fighting";
import { distance } from "./place";
import type { Creature, Player } from "./units";
import { face, halt, walkTo } from "./walking";
import type { World } from "./world";

const STROLL = 4;
const STROLL_PAUSE: [number, number] = [3000, 9000];
/** How far a fierce one notices players, and how far any of them follows one. */
const NOTICES = 7;
const FOLLOWS = 14;

function someoneNear(world: World, creature: Creature): Player | undefined {
	for (const player of world.players.values())
		if (player.present && !player.fallen && player.place === creature.place && distance(player, creature) <= NOTICES)
			return player;
	return undefined;
}

export function live(world: World, creature: Creature, now: number): void {
	if (creature.next > now) return;
	const { breed, place } = creature;
	if (!creature.foe && breed.fierce) creature.foe = someoneNear(world, creature);
	const { foe } = creature;
	if (foe && (!foe.present || foe.fallen || foe.place !== place || distance(foe, creature) > FOLLOWS))
		creature.foe = undefined;
	else if (foe) {
		if (distance(foe, creature) > 1) {
			creature.next = now + breed.speed * 2;
			const way = place.route(creature, foe);
			// It stops beside its foe, not on the same cell.
			const goal = way.at(-2);
			if (goal) walkTo(world, creature, goal);
			return;
		}
		halt(world, creature);
		creature.next = now + breed.rhythm;
		strike(world, creature, foe);
		return;
	}
	creature.next = now + between(STROLL_PAUSE, world.setting.chance);
	if (creature.walk) return;
	const aside = (): number => Math.round((world.setting.chance() * 2 - 1) * STROLL);
	const goal = { x: creature.x + aside(), y: creature.y + aside() };
	if (place.ground.isCellWalkable(goal.x, goal.y)) walkTo(world, creature, goal);
}

function strike(world: World, creature: Creature, foe: Player): void {
	face(creature, foe);
	const { damage } = swing(creature.fighter, foe.fighter, world.setting.chance);
	world.show(foe, "ZC_NOTIFY_ACT", {
		srcID: creature.id,
		targetID: foe.id,
		srcSpeed: creature.breed.rhythm / 2,
		dmgSpeed: 300,
		damage,
		div: 1,
	});
	hurtPlayer(world, foe, damage);
}
