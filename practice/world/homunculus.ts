// A homunculus on the map, and what its owner is told of it.

import type { Values } from "../packets";
import type { Fighter } from "../rules/battle";
import { liked } from "../rules/companions";
import {
	expFor,
	fighterOf,
	HOMUNCULUS_SKILLS,
	type HomunculusLife,
	isLearnable,
	KINDS,
	topHpOf,
	topSpOf,
} from "../rules/homunculi";
import { hurtCreature } from "./fighting";
import type { World } from "./living-world";
import type { Cell, Place } from "./place";
import { Ally, type Creature, FELL, type Player } from "./units";

/**
 * The life hangs on the character and stays there when the homunculus goes in; the unit on the map
 * hangs on the player, and goIn takes it away.
 */
declare module "../people" {
	interface Character {
		homunculus?: HomunculusLife;
	}
}
declare module "./units" {
	interface Player {
		/** While it is out. */
		homunculus?: Homunculus | undefined;
	}
}

const KIND = 8;
/** The client's kinds of news about a homunculus, and of its stats. */
export const [IS_OWN, INTIMACY, HUNGER] = [0, 1, 2];
export const [EXP, HP, SP] = [1, 5, 7];
/**
 * Bits of one number: renamed and alive together give 1 | 4 = 5.
 */
const [RENAMED, RESTING, ALIVE] = [1, 2, 4];

export class Homunculus extends Ally {
	/** Whom it fights. */
	aim: { target: number; lasting: boolean } | undefined;
	/** When the next blow, the next step and the next bit of rest are due. */
	nextBlow = 0;
	nextStep = 0;
	nextRest = 0;

	constructor(
		private readonly world: World,
		place: Place,
		{ x, y }: Cell,
		readonly owner: Player,
		readonly life: HomunculusLife,
	) {
		super(world.newId(), place, x, y);
	}
	/**
	 * Read from the life each time, so there is no second mark of death to keep in step.
	 */
	get fallen(): boolean {
		return this.life.hp <= 0;
	}
	protected get strength(): Fighter {
		return fighterOf(this.life);
	}
	protected looks(): Values {
		const { class: job, name, hp: HP } = this.life;
		return { objecttype: KIND, job, name, HP, maxHP: topHpOf(this.life) };
	}
	/**
	 * A blow of nothing, or on one that has fallen already, changes nothing, so one death doesn't
	 * cost intimacy twice. 50 damage on 30 hp leaves 0, not -20.
	 */
	suffers(damage: number): void {
		const { life, owner, world } = this;
		if (!damage || this.fallen) return;
		life.hp = Math.max(0, life.hp - damage);
		owner.tell("ZC_HO_PAR_CHANGE", { type: HP, value: life.hp });
		if (life.hp) return;
		// The loss comes before goIn, which ends by sending the owner the stats, intimacy among
		// them.
		life.intimacy = liked(life.intimacy - 10);
		goIn(world, owner, FELL);
		world.setting.keep();
	}
}

/**
 * Goes by the life on the character, so it still works once the unit is off the map, as at the end
 * of goIn.
 */
export function tellHomunculus({ character: { homunculus: life }, tell }: Player): void {
	if (!life) return;
	const { renamed, resting, level, hunger, intimacy, hp, sp, exp, skillPoints, name } = life;
	const { gearAtk, atk, matk, hit, crit, gearDef: def, mdef, flee, rhythm: amotion } = fighterOf(life);
	tell("ZC_PROPERTY_HOMUN", {
		flags: (renamed ? RENAMED : 0) | (resting ? RESTING : 0) | (hp ? ALIVE : 0),
		level,
		hunger,
		intimacy,
		atk2: atk + gearAtk,
		matk: matk[1],
		hit,
		crit: Math.round(crit / 10),
		def,
		mdef,
		flee,
		amotion,
		hp,
		maxHp: topHpOf(life),
		sp,
		maxSp: topSpOf(life),
		exp,
		expNext: expFor(level),
		skillPoints,
		range: 1,
		name,
	});
}

export function tellSkills({ character: { homunculus: life }, tell }: Player): void {
	if (!life) return;
	// Skills not yet learnt are listed too, at level 0. Each id in KINDS needs its entry in
	// HOMUNCULUS_SKILLS, or this throws.
	const skills = KINDS[life.class]!.skills.map((id) => {
		const { name, inf, sp, range } = HOMUNCULUS_SKILLS.get(id)!;
		return { id, inf, level: life.skills[id] ?? 0, sp, range, upgradable: Number(isLearnable(life, id)), name };
	});
	tell("ZC_HOSKILLINFO_LIST", { skills });
}

/**
 * The packet names the unit by its id, so nothing is said while it isn't out.
 */
export function tellChange({ homunculus, tell }: Player, state: number, data = 0): void {
	if (homunculus) tell("ZC_CHANGESTATE_MER", { state, gid: homunculus.id, data });
}

export function goIn(world: World, player: Player, reason?: number): void {
	const { homunculus } = player;
	if (!homunculus) return;
	homunculus.present = false;
	// Without a reason, remove falls back to GONE.
	world.remove(homunculus, reason);
	player.homunculus = undefined;
	tellHomunculus(player);
}

/** Whoever isn't busy with its owner turns to it. */
export function strike(world: World, one: Homunculus, foe: Creature, damage: number): void {
	const { owner } = one;
	hurtCreature(world, foe, damage, owner);
	// Asked after the damage, which is dealt in the owner's name; asked before, it would miss a
	// foe that this very blow turns on the owner.
	if (foe.foe === owner && owner.aim?.target !== foe.id) foe.foe = one;
}
