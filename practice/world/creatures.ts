// What creatures do all day: wander about, and go for whoever bothers them.

import { between, swing, swingTime } from "../rules/battle";
import { faith } from "../rules/knowledge";
import { hurtPlayer, parried } from "./fighting";
import type { World } from "./living-world";
import { type Cell, distance } from "./place";
import { befall } from "./states";
import { type Ally, Creature, Player } from "./units";
import { face, halt, walkTo } from "./walking";

const STROLL = 4;
const STROLL_PAUSE: [number, number] = [3000, 9000];
/** How far a fierce one notices players, and how far any of them follows one. */
const NOTICES = 7;
/**
 * Twice as far as NOTICES, so a foe at the edge of sight isn't dropped and found again with each
 * step.
 */
const FOLLOWS = 14;
/** How often a blow brings what the creature is feared for. */
const STING = 0.08;

/** Nobody goes for those who have fallen, left or hidden, but for a chief nobody hides. */
const isPrey = (player: Player | Ally, { place, breed }: Creature): boolean =>
	player.present && !player.fallen && player.place === place && (!player.hiding || breed.chief);

/**
 * Takes the first player in reach, not the nearest. Being spared counts only here: a creature that
 * already has a foe asks isPrey alone.
 */
function someoneNear(world: World, creature: Creature): Player | undefined {
	for (const player of world.players.values())
		if (isPrey(player, creature) && player.spared <= world.now && distance(player, creature) <= NOTICES) return player;
	return undefined;
}

/** Another one stood here first. */
const isCrowded = ({ id, x, y, place }: Creature): boolean =>
	[...place.units.values()].some((unit) => unit instanceof Creature && unit.id < id && unit.x === x && unit.y === y);

/** The nearest cell beside the foe where no other creature stands or is going to. */
function besides(creature: Creature, { x, y }: Cell): Cell | undefined {
	const { units, ground } = creature.place;
	// Cells are kept as single numbers, since a Set would compare objects by identity. On ground
	// 100 wide, x 5 and y 2 give 205.
	const taken = new Set<number>();
	const keyOf = (cell: Cell): number => cell.x + cell.y * ground.width;
	// A walking creature claims the cell where its way ends, so two of them don't head for the
	// same one.
	for (const unit of units.values())
		if (unit !== creature && unit instanceof Creature) taken.add(keyOf(unit.walk?.way.at(-1) ?? unit));
	const away = (cell: Cell): number => Math.hypot(cell.x - creature.x, cell.y - creature.y);
	return [-1, 0, 1]
		.flatMap((dx) => [-1, 0, 1].map((dy) => ({ x: x + dx, y: y + dy })))
		.filter(
			(cell) => (cell.x !== x || cell.y !== y) && ground.isCellWalkable(cell.x, cell.y) && !taken.has(keyOf(cell)),
		)
		.sort((one, other) => away(one) - away(other))[0];
}

/**
 * One turn of a creature. Past the first line each branch sets the time of the next turn, or it
 * would act again at every call.
 */
export function live(world: World, creature: Creature, now: number): void {
	if (creature.next > now || creature.held) return;
	const { breed, place } = creature;
	if (!creature.foe && breed.fierce) creature.foe = someoneNear(world, creature);
	const { foe } = creature;
	// Whoever loses its foe strolls on in the same turn.
	if (foe && (!isPrey(foe, creature) || distance(foe, creature) > FOLLOWS)) creature.foe = undefined;
	else if (foe) {
		// Of several creatures on one cell, the one with the lowest id stays and the others step
		// aside. Where no cell is free, a creature next to its foe strikes from where it is, and
		// one further off waits.
		const goal = distance(foe, creature) > 1 || isCrowded(creature) ? besides(creature, foe) : undefined;
		if (goal) {
			// The way is chosen anew after this time, so it follows a foe who moves on.
			creature.next = now + creature.speed * 2;
			walkTo(world, creature, goal);
			return;
		}
		if (distance(foe, creature) > 1) {
			creature.next = now + breed.rhythm;
			return;
		}
		halt(world, creature);
		creature.next = now + creature.fighter.rhythm;
		strike(world, creature, foe);
		return;
	}
	creature.next = now + between(STROLL_PAUSE, world.setting.chance);
	if (creature.walk) return;
	// From -4 to 4 cells: a chance of 0.75 gives (1.5 - 1) * 4 = 2.
	const aside = (): number => Math.round((world.setting.chance() * 2 - 1) * STROLL);
	const goal = { x: creature.x + aside(), y: creature.y + aside() };
	if (place.ground.isCellWalkable(goal.x, goal.y)) walkTo(world, creature, goal);
}

function strike(world: World, creature: Creature, foe: Player | Ally): void {
	face(creature, foe);
	const { breed, fighter } = creature;
	const { chance } = world.setting;
	const blow = swing(fighter, foe.fighter, chance).damage;
	const isPlayer = foe instanceof Player;
	const less = isPlayer && breed.undead ? faith(foe.character).less : 0;
	// A miss stays 0, while a blow that landed keeps at least 1 before parrying: 20 less 25 gives
	// 1, not -5.
	const damage = isPlayer ? parried(world, foe, blow && Math.max(1, blow - less)) : blow;
	world.show(foe, "ZC_NOTIFY_ACT", {
		srcID: creature.id,
		targetID: foe.id,
		srcSpeed: swingTime(creature.breed),
		dmgSpeed: 300,
		damage,
		div: 1,
	});
	if (isPlayer) hurtPlayer(world, foe, damage);
	else foe.suffers(damage);
	// Asked after the damage is dealt, so a blow that did nothing or felled the foe brings no
	// sting.
	if (damage && breed.sting && !foe.fallen && chance() < STING) befall(world, foe, breed.sting);
}
