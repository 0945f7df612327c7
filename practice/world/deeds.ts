// Skills that do something of their own: they show what hides, carry off, steal, call back to life.

import { valueAt } from "../../src/data/skill-timing";
import { swingTime } from "../rules/battle";
import { levelOf, type Skill } from "../rules/skills";
import { receive } from "./bag";
import { offerMending, offerNaming, offerWays } from "./choices";
import { openGate } from "./fields";
import { hurtCreature, raise } from "./fighting";
import { type BARRED_INDOORS, carryOff, isBarred, RANDOM } from "./leaps";
import type { World } from "./living-world";
import type { Cell } from "./place";
import { comeOut, giveState, HIDING, tellCondition } from "./states";
import { Creature, Player, type Unit } from "./units";

declare module "../people" {
	interface Character {
		/** Places to which a Warp Portal leads. */
		memos?: Spot[];
	}
}

export interface Use {
	skill: Skill;
	level: number;
	cell: Cell;
	target: Unit | undefined;
}

/**
 * A number from whyNot refuses the skill, undefined lets it go ahead. Some deeds treat their
 * target as a Creature without looking again, so whyNot has to be asked first, with the same
 * target.
 */
export interface Deed {
	whyNot?(world: World, player: Player, aimed?: Unit): number | undefined;
	/** By what name it is forbidden within four walls. */
	outdoors?: keyof typeof BARRED_INDOORS;
	/** False when nothing came of it, which the client isn't shown then. */
	does?(world: World, player: Player, use: Use): boolean;
}

/** Why a skill is refused, by the client's numbers. */
export const REFUSED = 0;
export const NO_HP = 2;
export const TOO_SOON = 4;
export const WRONG_TARGET = 11;
export const NEEDS_ANOTHER = 16;
export const WRONG_STATE = 23;

/** A light circles about the one who made it; nobody stays hidden in it. */
const light =
	(by: "sight" | "ruwach") =>
	(world: World, player: Player, { skill, level }: Use): boolean => {
		// A player has one light at a time. Ruwach therefore replaces Sight, and wz_sightrasher is
		// refused from then on.
		player.light = { by, until: world.now + valueAt(skill.timing.duration, level) };
		tellCondition(world, player);
		return true;
	};

/** How often a thief's fingers find something. */
const skilledFingers = (level: number): number => 0.1 + 0.06 * level;

/**
 * By level, from 1 to 4: level 3 hands 0.5 to raise.
 */
const LIVES_AGAIN = [0.1, 0.3, 0.5, 0.8];

/**
 * Found by the skill's key. An entry with whyNot alone only adds a condition to a skill and does
 * nothing of its own.
 */
export const deeds: Readonly<Record<string, Deed>> = {
	mg_sight: { does: light("sight") },
	al_ruwach: { does: light("ruwach") },
	tf_hiding: {
		does(world, player, { skill, level }) {
			// The same skill ends the hiding, so a second use must not start the time again.
			if (player.hiding) {
				comeOut(world, player);
				return true;
			}
			player.hiding = true;
			// Whoever hides lets go of the target, or the attack would go on from hiding.
			player.aim = undefined;
			giveState(world, player, HIDING, valueAt(skill.timing.duration, level), {}, [level]);
			tellCondition(world, player);
			return true;
		},
	},
	as_grimtooth: { whyNot: (_, player) => (player.hiding ? undefined : WRONG_STATE) },
	kn_brandishspear: { whyNot: (_, { character }) => (character.mount ? undefined : WRONG_STATE) },
	wz_sightrasher: { whyNot: (_, player) => (player.light?.by === "sight" ? undefined : NEEDS_ANOTHER) },

	al_teleport: {
		outdoors: "teleport",
		does(world, player, { level }) {
			// Level 1 leaves at once for a random place; higher levels let the player choose
			// between that and home. Both return false, so the use itself isn't shown.
			if (level === 1) carryOff(world, player);
			else
				offerWays(player, [RANDOM, player.character.home.map], (map) =>
					map === RANDOM ? carryOff(world, player) : void world.sendBeside(player, player.character.home),
				);
			return false;
		},
	},
	al_warp: {
		outdoors: "gate",
		does(world, player, { skill, level, cell }) {
			const { home, memos = [] } = player.character;
			const spots = [home, ...memos];
			// Runs only when the player has chosen, but with the level and the cell of the moment
			// of casting.
			const open = (map: string): void => {
				// Home stands first and so wins over a memo on the same map. With home on A and
				// memos on A and B, the list reads A, B, and A leads home.
				const spot = spots.find((one) => one.map === map);
				if (spot) openGate(world, player, skill, level, cell, spot);
			};
			offerWays(player, [...new Set(spots.map(({ map }) => map))], open, skill.number);
			return false;
		},
	},

	mc_identify: {
		does(world, player) {
			offerNaming(world, player);
			return false;
		},
	},
	bs_repairweapon: {
		does(world, player) {
			offerMending(world, player);
			return false;
		},
	},

	tf_steal: {
		whyNot: (_, __, aimed) => (aimed instanceof Creature && !aimed.breed.chief ? undefined : WRONG_TARGET),
		does(world, player, { level, target, skill }) {
			const { chance } = world.setting;
			const creature = target as Creature;
			// The last drop on a longer list is never picked: with 8 drops, a chance of 0.5 gives
			// floor(3.5) = 3, and 6 is the highest. A single drop can be stolen, and an empty list
			// gives no item.
			const [item] = creature.breed.drops[Math.floor(chance() * (creature.breed.drops.length - 1))] ?? [];
			// The fingers are tried last, at level 5 with 0.1 + 0.3 = 0.4. A creature already
			// robbed fails like an unlucky try.
			if (creature.robbed || !item || chance() >= skilledFingers(level)) {
				player.tell("skillFail", { skill: skill.number, reason: REFUSED });
				return false;
			}
			// Robbed only if the item found room, so after a full bag the thief may try again.
			creature.robbed = receive(world, player, { id: item, amount: 1, worn: 0 });
			return creature.robbed;
		},
	},
	pr_turnundead: {
		whyNot: (_, __, aimed) => (aimed instanceof Creature && aimed.breed.undead ? undefined : WRONG_TARGET),
		does(world, player, { skill, level, target }) {
			const creature = target as Creature;
			// At level 10 the chance is 0.1 + 0.4 = 0.5; a chief is never sent off this way.
			const gone = !creature.breed.chief && world.setting.chance() < 0.1 + 0.04 * level;
			// Sending it off means damage of all its remaining hp, so it falls by the same path as
			// from a blow. Otherwise level 50 with 40 int and skill level 10 deals 50 + 40 + 100 =
			// 190.
			const damage = gone ? creature.hp : player.character.baseLv + player.stats.int + 10 * level;
			world.show(player, "ZC_NOTIFY_SKILL", {
				SKID: skill.number,
				AID: player.id,
				targetID: creature.id,
				startTime: world.now >>> 0,
				attackMT: swingTime(player.fighter),
				attackedMT: 300,
				damage,
				level,
				count: 1,
				action: 6,
			});
			hurtCreature(world, creature, damage, player);
			return true;
		},
	},
	all_resurrection: {
		does(world, _, { level, target }) {
			// Whether the target has fallen is checked here, not in whyNot, so a wrong target ends
			// in false without a reason given.
			if (!(target instanceof Player) || !target.fallen) return false;
			raise(world, target, LIVES_AGAIN[level - 1]!);
			return true;
		},
	},
	wz_estimation: {
		whyNot: (_, __, aimed) => (aimed instanceof Creature ? undefined : WRONG_TARGET),
		does(_, player, { target }) {
			// Race and element follow from breed.undead alone, and the nine resistances are 100
			// for any creature.
			const { breed, hp, fighter } = target as Creature;
			player.tell("monsterInfo", {
				class: breed.class,
				level: breed.level,
				size: 1,
				hp,
				def: fighter.gearDef,
				race: breed.undead ? 1 : 2,
				mdef: fighter.mdef,
				element: breed.undead ? 9 : 0,
				resistances: new Uint8Array(9).fill(100),
			});
			return true;
		},
	},
};

/** A place to which a Warp Portal leads; one fewer than the levels of the skill. */
export function memorize(world: World, player: Player): void {
	const { character, place } = player;
	const level = levelOf(character, "al_warp");
	const [SAVED, TOO_LOW, UNKNOWN] = [0, 1, 2];
	// Where it is barred, nothing is saved and no memoAnswer is sent.
	if (isBarred(player, "memo")) return;
	if (level > 1) {
		const spot = { map: place.map, x: player.x, y: player.y };
		// A map is remembered once, so a new spot there replaces the old one and moves to the
		// front.
		const others = (character.memos ?? []).filter(({ map }) => map !== place.map);
		// The newest come first and the oldest drop off: at level 4 three remain.
		character.memos = [spot, ...others].slice(0, level - 1);
		world.setting.keep();
	}
	// From level 2 on the spot is saved, level 1 is too low, and 0 means the skill isn't known.
	player.tell("memoAnswer", { result: level > 1 ? SAVED : level ? TOO_LOW : UNKNOWN });
}
