// Skills used on someone, on oneself or on the ground: asked for, cast, and done.

import { valueAt } from "../../src/data/skill-timing";
import { AMMUNITION, goodsNumbered } from "../rules/items";
import { costOf, levelOf, rangeOf, type Skill, skillKeyed, skillNumbered } from "../rules/skills";
import { elementOf, type Power, powers } from "../rules/spells";
import { spend } from "./bag";
import { deeds, memorize, NO_HP, REFUSED, TOO_SOON, WRONG_STATE, WRONG_TARGET } from "./deeds";
import type { Feature } from "./features";
import { layField, trapNumbered } from "./fields";
import { type Foe, isFoe } from "./fighting";
import { isBarred } from "./leaps";
import type { World } from "./living-world";
import { type Cell, distance } from "./place";
import { afflict, creaturesWithin, heal, SPLASH, strikeBySkill } from "./skill-hits";
import { breakCast, cure, giveState } from "./states";
import { STAT, tellMoney } from "./stats";
import { Creature, Player, Unit } from "./units";
import { face, halt } from "./walking";
import { burden, HEAVY } from "./weight";

interface Casting {
	/**
	 * Numbers from the client's message: `skill` is looked up in skillNumbered, and `target` is a
	 * unit's id, or 0 for a place on the ground.
	 */
	skill: number;
	level: number;
	target: number;
	/**
	 * Copied when the cast begins, so it keeps the spot where a target stood then, even if the
	 * target walks on.
	 */
	cell: Cell;
	/**
	 * On the world's clock. finishCast leaves the cast alone while this is still later than now.
	 */
	until: number;
	/** Blows don't disturb it. */
	steady: boolean;
	/** The kind of scroll that it is read from, and that it uses up. */
	scroll: number | undefined;
}

declare module "./units" {
	interface Player {
		casting?: Casting | undefined;
		/** When the next skill may follow. */
		nextSkill: number;
		/** The spell of a scroll that was opened, which can be cast once. */
		scroll?: { item: number; skill: number; level: number } | undefined;
	}
}

/** Further reasons to refuse a skill, by the client's numbers. */
const NO_SP = 1;
const NO_MATERIAL = 3;
const NO_ZENY = 5;
const WRONG_WEAPON = 6;
/**
 * By item id. lackFor falls back on NO_MATERIAL for an item that has no number of its own here.
 */
const NO_GEMSTONE: Record<number, number> = { 716: 7, 717: 8 };
const TOO_HEAVY = 9;
const WRONG_PLACE = 26;

/**
 * In milliseconds. A skill whose own delay is shorter, or that has none, still holds up the next
 * one for this long.
 */
const LEAST_DELAY = 300;
/**
 * Cast time shrinks evenly with dex and is gone from this value on.
 */
const DEX_FOR_INSTANT = 150;
const RESURRECTION = skillKeyed.get("all_resurrection")!;
const HIDING = skillKeyed.get("tf_hiding")!;
const CAST_CANCEL = skillKeyed.get("sa_castcancel")!;
const GRIMTOOTH = skillKeyed.get("as_grimtooth")!;

/** A skill as it is asked for. `target` is 0 for a place on the ground, which `cell` names then. */
interface Wish {
	skill: number;
	level: number;
	target: number;
	cell?: Cell;
}

/** Help that is sent to a creature, by whoever fights it, is for themselves. */
const meant = ({ skill }: Wish, player: Player, aimed?: Unit): Unit | undefined =>
	aimed && !(aimed instanceof Player) && skillNumbered.get(skill)?.aim === "Support" ? player : aimed;

function suits(skill: Skill, player: Player, cell?: Cell, aimed?: Unit): boolean {
	if (skill.aim === "Ground" || skill.aim === "Trap") return Boolean(cell);
	if (skill.aim === "Attack") return isFoe(player, aimed);
	if (skill.aim === "Self") return aimed === player;
	// What is left is help for players: resurrection needs a fallen one, everything else one who
	// stands.
	return aimed instanceof Player && aimed.fallen === (skill === RESURRECTION);
}

/**
 * Worn pieces are passed over, so a skill never uses up what its caster has on. Gives -1 when
 * there is none, and slots of the bag may be empty.
 */
const placeOf = ({ character }: Player, id: number): number =>
	character.bag.findIndex((item) => item?.id === id && !item.worn);
/**
 * The slot of the ammunition in use, which is the one marked as worn, or -1.
 */
const quiver = ({ character }: Player): number => character.bag.findIndex((item) => item && item.worn & AMMUNITION);

/** The kind of the open scroll in which it is written. Whoever reads it there pays with the scroll, and nothing more. */
function scrollOf(player: Player, skill: number, level: number): number | undefined {
	const { scroll } = player;
	// Skill and level must both match, and the scroll must still be in the bag; otherwise the
	// request counts as an ordinary one and needs the learned level.
	const isRead = scroll?.skill === skill && scroll.level === level && placeOf(player, scroll.item) >= 0;
	return isRead ? scroll.item : undefined;
}

/** What the skill takes and the player hasn't got, in the hand or in the bag. */
function lackFor(player: Player, skill: Skill, level: number, scroll?: number): number | undefined {
	// Asked when a cast begins and again when it ends, so it only looks and takes nothing. When
	// several things are lacking, the order of the lines decides which one is named.
	const { character } = player;
	const power = powers.get(skill.key)!;
	const free = scroll !== undefined;
	// Matters at the end of a cast: scrollOf found the scroll at the start, but it may have left
	// the bag since.
	if (free && placeOf(player, scroll) < 0) return NO_MATERIAL;
	if (power.with && !power.with.includes(player.weaponType)) return WRONG_WEAPON;
	if (!free && character.sp < costOf(skill, level)) return NO_SP;
	// More than the price is needed, so paying never kills: at a price of 20, someone with 20 hp
	// is refused and someone with 21 keeps 1.
	if (character.hp <= (power.hp ?? 0)) return NO_HP;
	if (character.zeny < (power.zeny?.(level) ?? 0)) return NO_ZENY;
	if (!free && power.item && placeOf(player, power.item) < 0) return NO_GEMSTONE[power.item] ?? NO_MATERIAL;
	if (power.with?.includes("bow") && quiver(player) < 0) return NO_MATERIAL;
	return undefined;
}

/**
 * Gives undefined when the skill may start. Later checks lean on earlier ones, so keep their
 * order; the skill's own whyNot comes last and can count on all the others.
 */
function whyNot(world: World, player: Player, { skill: number, level, cell }: Wish, aimed?: Unit): number | undefined {
	const { character, place } = player;
	const skill = skillNumbered.get(number);
	const power = skill && powers.get(skill.key);
	const scroll = scrollOf(player, number, level);
	// An open scroll stands in for having learned the skill.
	if (!skill || !power || level < 1 || !(scroll || level <= levelOf(character, skill.key))) return REFUSED;
	if (player.fallen || (player.casting && skill !== CAST_CANCEL) || world.isHeldUp(player)) return REFUSED;
	if (player.held || player.health.has("silence") || player.sitting) return WRONG_STATE;
	// Only these two work from hiding: one to come out again, the other to strike unseen.
	if (player.hiding && skill !== HIDING && skill !== GRIMTOOTH) return WRONG_STATE;
	if (!suits(skill, player, cell, aimed)) return WRONG_TARGET;
	if (player.nextSkill > world.now) return TOO_SOON;
	if (burden(player) >= HEAVY) return TOO_HEAVY;
	const lack = lackFor(player, skill, level, scroll);
	if (lack !== undefined) return lack;
	// One of the two is there by now, since suits turned away ground skills without a cell and the
	// others without a fitting target.
	const { x, y } = cell ?? aimed!;
	if (cell && !place.ground.isCellWalkable(x, y)) return WRONG_PLACE;
	const range = rangeOf(skill, level);
	// A range of 0 sets no limit, and oneself is always near enough.
	if (range && aimed !== player && !place.ground.canTargetCell(player.x, player.y, x, y, range)) return REFUSED;
	return world.skills.get(skill.key)?.whyNot?.(world, player, aimed);
}

function useSkill(world: World, player: Player, wish: Wish): void {
	const { character, place, fighter } = player;
	const { skill: number, level, cell } = wish;
	// An id that belongs to nobody here leaves this undefined, and suits then decides whether the
	// skill can do without.
	const aimed = meant(wish, player, wish.target === player.id ? player : place.units.get(wish.target));
	const reason = whyNot(world, player, wish, aimed);
	if (reason !== undefined) {
		player.tell("skillFail", { skill: number, reason });
		return;
	}
	const at = cell ?? aimed!;
	const target = aimed?.id ?? 0;
	const skill = skillNumbered.get(number)!;
	const { outdoors } = world.skills.get(skill.key) ?? {};
	// Comes before anything is changed, so a barred skill neither stops the player nor breaks a
	// cast.
	if (outdoors && isBarred(player, outdoors)) return;
	const power = powers.get(skill.key)!;
	// Only CAST_CANCEL gets here with a cast still running, since whyNot refused the rest. The old
	// cast must go before the new one is set below.
	breakCast(world, player);
	halt(world, player);
	if (aimed !== player) face(player, at);
	// With 30 dex this is 0.8, so a cast of 1000 ms takes 800; from 150 dex on it is 0 and the
	// skill is instant.
	const slow = Math.max(0, 1 - character.stats.dex / DEX_FOR_INSTANT);
	const castMs = Math.floor(valueAt(skill.timing.cast, level) * slow);
	player.casting = {
		skill: number,
		level,
		target,
		cell: { x: at.x, y: at.y },
		until: world.now + castMs,
		steady: power.steady ?? false,
		scroll: scrollOf(player, number, level),
	};
	// Has to follow the lines above, where scrollOf still reads it. Any cast closes the open
	// scroll, even one of another skill; the item itself is spent only in finishCast.
	player.scroll = undefined;
	// Puts off the next ordinary blow by one rhythm, and never brings it forward.
	player.nextBlow = Math.max(player.nextBlow, world.now + fighter.rhythm);
	if (castMs)
		world.show(player, "ZC_USESKILL_ACK", {
			srcId: player.id,
			dstId: target,
			x: cell?.x ?? 0,
			y: cell?.y ?? 0,
			skillId: number,
			delayTime: castMs,
			element: elementOf(power),
		});
	else finishCast(world, player, world.now);
}

/**
 * Serves as the feature's beat as well as the end of instant casts, so it must do nothing when no
 * cast is running or its time hasn't come.
 */
function finishCast(world: World, player: Player, now: number): void {
	const { casting, character, place } = player;
	if (!casting) return;
	const target = casting.target === player.id ? player : place.units.get(casting.target);
	// Whom it was for may have fallen or gone meanwhile.
	if (casting.target && !target) breakCast(world, player);
	// Reads the player's field again, not the local copy, because breakCast may just have cleared
	// it.
	if (!player.casting || casting.until > now) return;
	// Cleared before the price is looked at, so that a cast that can't be paid for ends here and
	// isn't tried again on the next beat.
	player.casting = undefined;
	const skill = skillNumbered.get(casting.skill)!;
	const power = powers.get(skill.key)!;
	const { level, cell, scroll } = casting;
	// So may what it takes.
	const reason = lackFor(player, skill, level, scroll);
	if (reason !== undefined) {
		player.tell("skillFail", { skill: skill.number, reason });
		return;
	}
	// A scroll replaces the sp and the item. Hp, zeny and the arrow below are taken in either
	// case.
	if (scroll === undefined) {
		character.sp -= costOf(skill, level);
		player.tell("stat", { stat: STAT.sp, value: character.sp });
		// The slot can't be -1, because lackFor found the item a moment ago.
		if (power.item) spend(player, placeOf(player, power.item), 1);
	} else {
		spend(player, placeOf(player, scroll), 1);
		// Features that listen for used goods hear of the scroll now, when it is really gone, and
		// not when it was opened.
		for (const { used } of world.features) used?.(world, player, goodsNumbered.get(scroll)!);
	}
	if (power.hp) {
		character.hp -= power.hp;
		player.tell("stat", { stat: STAT.hp, value: character.hp });
	}
	if (power.zeny) {
		character.zeny -= power.zeny(level);
		tellMoney(player);
	}
	// One arrow for each cast, however many hits it has.
	if (power.with?.includes("bow")) spend(player, quiver(player), 1);
	const delay = Math.max(LEAST_DELAY, valueAt(skill.timing.delay, level));
	// Counted from the end of the cast, not from its beginning.
	player.nextSkill = now + delay;
	player.tell("skillDelay", { skill: casting.skill, milliseconds: delay });
	if (skill.aim === "Ground")
		world.show(player, "skillGround", {
			skill: skill.number,
			source: player.id,
			level,
			x: cell.x,
			y: cell.y,
			startTime: now >>> 0,
		});
	const does = world.skills.get(skill.key)?.does;
	// A skill's own `does` replaces release altogether. It answers true to have its use shown
	// here, and false when there is nothing to show.
	if (!does) release(world, player, skill, power, casting, target);
	else if (does(world, player, { skill, level, cell, target })) showUse(world, player, target ?? player, skill, level);
}

function release(
	world: World,
	player: Player,
	skill: Skill,
	power: Power,
	{ level, cell }: Casting,
	target: Unit | undefined,
): void {
	// Just one branch applies, in this order: a power with a field never gets to its storm or its
	// blow, and help is for those with none of the three.
	if (power.field) {
		layField(world, player, skill, level, cell);
		if (skill.aim === "Self") showUse(world, player, player, skill, level);
	} else if (power.storm) storm(world, player, skill, power, level, cell);
	else if (power.blow) {
		if (skill.aim === "Self") showUse(world, player, player, skill, level);
		hitAbout(world, player, skill, power, level, target ?? cell);
	} else help(world, player, skill, power, level, target ?? player, cell);
}

/** The amount healed travels in the place of the level. */
const showUse = (world: World, player: Player, target: Unit, skill: Skill, level: number): void =>
	world.show(player, "ZC_USE_SKILL", {
		SKID: skill.number,
		level,
		targetAID: target.id,
		srcAID: player.id,
		result: 1,
	});

/** Those about whom the player may strike. */
const foesWithin = (player: Player, middle: Cell, radius: number): Foe[] =>
	[...player.place.units.values()].filter(
		(unit): unit is Foe => isFoe(player, unit) && distance(unit, middle) <= radius,
	);

/** Comes down again and again on whoever stands there then. */
function storm(world: World, player: Player, skill: Skill, power: Power, level: number, middle: Cell): void {
	// Kept for the later blows, which must not follow the player to another map.
	const { place } = player;
	// The table's count may be negative, so only its size is used. At an interval of 1000 ms,
	// three hits come down after 1000, 2000 and 3000.
	const times = Math.abs(valueAt(skill.timing.hits, level, 1));
	for (let time = 0; time < times; time++)
		world.later(power.storm! * (time + 1), () => {
			// Blows still to come fall away once the player has left. The foes are looked up anew
			// each time, so who walks out in between is spared.
			if (player.present && player.place === place)
				for (const foe of foesWithin(player, middle, power.radius!))
					strikeBySkill(world, player, foe, skill, power, level, 1, SPLASH);
		});
}

/** The client shows a single hit and several at once by these kinds of action. */
const SINGLE = 6;
const SEVERAL = 8;

/** The one it was meant for, and those about. */
function hitAbout(world: World, player: Player, skill: Skill, power: Power, level: number, middle: Cell | Unit): void {
	const hits = Math.abs(valueAt(skill.timing.hits, level, 1));
	const target = middle instanceof Unit && isFoe(player, middle) ? middle : undefined;
	const others = power.radius ? foesWithin(player, middle, power.radius) : [];
	// The set keeps the target, whom foesWithin may find as well, from being struck twice, and
	// puts them first.
	for (const foe of new Set([...(target ? [target] : []), ...others])) {
		const kind = foe === target ? (hits > 1 ? SEVERAL : SINGLE) : SPLASH;
		strikeBySkill(world, player, foe, skill, power, level, hits, kind);
	}
}

/** How far a state reaches that is for everyone about the caster. */
const COMPANY = 9;

function help(
	world: World,
	player: Player,
	skill: Skill,
	power: Power,
	level: number,
	target: Unit,
	middle: Cell,
): void {
	const duration = valueAt(skill.timing.duration, level);
	// Healing ends here, so a power that heals gives no cure or state to a player.
	if (power.heals && target instanceof Player) {
		if (target.fallen) return;
		const amount = power.heals(level, player.stats.int, player.character.baseLv);
		heal(target, amount);
		showUse(world, player, target, skill, amount);
		return;
	}
	showUse(world, player, target, skill, level);
	if (power.cures) cure(world, target, power.cures);
	if (power.afflicts) {
		// Around the cell if the power has a radius, otherwise the target alone; players are
		// passed over in the loop.
		const struck = power.radius ? creaturesWithin(player, middle, power.radius) : [target];
		for (const unit of struck) if (unit instanceof Creature) afflict(world, unit, skill, power, level, true);
	}
	if (!power.state) return;
	const [status, change] = power.state;
	// A shared state reaches those standing on the same map, the caster included at distance 0.
	const company = power.shared
		? [...world.players.values()].filter(
				(one) => one.present && one.place === player.place && !one.fallen && distance(one, player) <= COMPANY,
			)
		: [target];
	for (const unit of company) {
		giveState(world, unit, status, duration, change(level), [level]);
		// At level 10 this is 0.1 + 0.2, so 1000 maxHp give a guard of 300.
		if (status === KYRIE && unit instanceof Player) unit.guarded = Math.round(unit.maxHp * (0.1 + 0.02 * level));
		// The creature turns on whoever provoked it.
		if (status === PROVOKED && unit instanceof Creature) unit.foe = player;
	}
}
/**
 * Zero is a real status here, so compare with it and never test a status for truth.
 */
const PROVOKED = 0;
const KYRIE = 19;

export const skills: Feature = {
	answers: {
		UseSkillToId(world, player, { level, skill, target }) {
			// A trap may be named like a unit. Its cell is used then, as if the ground had been
			// pointed at.
			const cell = trapNumbered(player, target);
			useSkill(world, player, { level, skill, ...(cell ? { target: 0, cell } : { target }) });
		},
		UseSkillToPos: (world, player, { level, skill, x, y }) =>
			useSkill(world, player, { level, skill, target: 0, cell: { x, y } }),
		RequestMemo: (world, player) => memorize(world, player),
	},
	skills: deeds,
	begins(_, player) {
		// Without a number here the comparison in whyNot would never hold anybody back.
		player.nextSkill = 0;
	},
	leaves(_, player) {
		player.casting = player.scroll = undefined;
	},
	beat: finishCast,
};
