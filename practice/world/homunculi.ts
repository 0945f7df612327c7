// Homunculi: an alchemist calls one to life, and it goes and fights where it is told, grows by what it has fought, and can
// fall.

import { swing, swingTime } from "../rules/battle";
import { feed, pass } from "../rules/companions";
import { born, grew, HOMUNCULUS_SKILLS, isLearnable, KINDS, topHpOf, topSpOf } from "../rules/homunculi";
import { goodsNamed } from "../rules/items";
import { bagOf, pick, receive } from "./bag";
import { REFUSED } from "./deeds";
import { exchange } from "./exchange";
import type { Feature } from "./features";
import { beside, comeAlong } from "./followers";
import {
	EXP,
	goIn,
	Homunculus,
	HP,
	HUNGER,
	INTIMACY,
	IS_OWN,
	SP,
	strike,
	tellChange,
	tellHomunculus,
	tellSkills,
} from "./homunculus";
import { useHomunculusSkill } from "./homunculus-skills";
import type { World } from "./living-world";
import { type Cell, distance } from "./place";
import { note } from "./speech";
import { type Meeting, speak, type Talk } from "./talk";
import { Creature, type Player } from "./units";
import { face, halt, walkTo } from "./walking";

const LEVEL_EFFECT = 0;
/** On the other side of its owner than a pet. */
const ASIDE = -2;
/** Cells from its owner: from there on it gives up what it was about. */
const LEASH = 14;
const REST_MS = 3000;

/**
 * Used on arrival as well as by the skills that call and revive. A homunculus that rests or is
 * dead stays in, and the client only learns of its condition.
 */
function comeOut(world: World, player: Player): void {
	const life = player.character.homunculus;
	if (!life || player.homunculus) return;
	if (life.resting || life.hp <= 0) {
		tellHomunculus(player);
		return;
	}
	// Hunger and intimacy are brought up to date first, so that what the client is told below is
	// current.
	pass(life, world.setting.date());
	player.homunculus = new Homunculus(world, player.place, beside(player, ASIDE), player, life);
	world.add(player.homunculus);
	// A client forgets what it knew of another one.
	tellChange(player, IS_OWN);
	tellHomunculus(player);
	tellSkills(player);
}

/** Where it stands to strike somebody. */
const within = ({ place, x, y }: Homunculus, foe: Cell): Cell =>
	place.standable({ x: foe.x + Math.sign(x - foe.x), y: foe.y + Math.sign(y - foe.y) });

/**
 * One beat gives up, goes nearer or strikes, and does no more than one of these. The aim is
 * dropped when the target has left the place or is no creature, or when the owner is more than 14
 * cells away.
 */
function fight(world: World, one: Homunculus, now: number): void {
	const { aim, owner, place, fighter } = one;
	if (!aim || one.held) return;
	const foe = place.units.get(aim.target);
	if (!(foe instanceof Creature) || distance(one, owner) > LEASH) {
		one.aim = undefined;
		return;
	}
	if (distance(one, foe) > 1) {
		if (one.nextStep > now) return;
		// The foe may move, so the way is chosen anew, but not on every beat: with a speed of 150
		// the next choice comes 300 later at the earliest.
		one.nextStep = now + 2 * one.speed;
		walkTo(world, one, within(one, foe));
		return;
	}
	if (one.nextBlow > now) return;
	halt(world, one);
	face(one, foe);
	one.nextBlow = now + fighter.rhythm;
	// A single order is used up by this blow; a lasting one stays for the beats to come.
	if (!aim.lasting) one.aim = undefined;
	const { damage, critical } = swing(fighter, foe.fighter, world.setting.chance);
	world.show(one, "ZC_NOTIFY_ACT", {
		srcID: one.id,
		targetID: foe.id,
		srcSpeed: swingTime(fighter),
		dmgSpeed: 300,
		damage,
		div: 1,
		type: critical ? 10 : 0,
	});
	strike(world, one, foe, damage);
}

function rest(world: World, one: Homunculus, now: number): void {
	const { life, owner } = one;
	if (pass(life, world.setting.date())) {
		tellChange(owner, HUNGER, life.hunger);
		tellChange(owner, INTIMACY, life.intimacy);
	}
	if (one.nextRest > now) return;
	one.nextRest = now + REST_MS;
	// Rounded up, so that even a small one gains something: a top of 120 gives 2.4, thus 3 HP. SP
	// rise by 1 and the whole fiftieths, so a top of 120 gives 3 there as well.
	const hp = Math.min(topHpOf(life), life.hp + Math.ceil(topHpOf(life) / 50));
	const sp = Math.min(topSpOf(life), life.sp + 1 + Math.floor(topSpOf(life) / 50));
	if (hp !== life.hp) owner.tell("ZC_HO_PAR_CHANGE", { type: HP, value: hp });
	if (sp !== life.sp) owner.tell("ZC_HO_PAR_CHANGE", { type: SP, value: sp });
	// Written last, because the two comparisons above need the old values.
	Object.assign(life, { hp, sp });
}

function eat(world: World, player: Player): void {
	const life = player.character.homunculus!;
	const food = goodsNamed(KINDS[life.class]!.eats);
	// exchange gives back something truthy when the food can't be taken, hence the negation.
	const hasEaten = !exchange(world, { from: bagOf(player), things: pick(player, food.id, 1) });
	if (hasEaten) {
		feed(life);
		tellChange(player, HUNGER, life.hunger);
		tellChange(player, INTIMACY, life.intimacy);
	} else note(player, `${life.name} mahu ${food.name}.`);
	player.tell("ZC_FEED_MER", { result: Number(hasEaten), itemId: food.id });
}

/** The client knows by a homunculus that is neither alive nor loved that it has gone for good. */
function release(world: World, player: Player): void {
	const life = player.character.homunculus!;
	// The zeros come before goIn and the deletion after it, so that the record still exists,
	// already marked as gone, while the homunculus is taken in.
	Object.assign(life, { hp: 0, intimacy: 0 });
	goIn(world, player);
	delete player.character.homunculus;
}

function learn(world: World, player: Player, skill: number): void {
	const life = player.character.homunculus;
	// This is the only gate: nothing below looks at level or points again.
	if (!life || !isLearnable(life, skill)) return;
	life.skills[skill] = (life.skills[skill] ?? 0) + 1;
	life.skillPoints -= 1;
	tellHomunculus(player);
	tellSkills(player);
	world.setting.keep();
}

const RATION = 10;

function* helpOut(meeting: Meeting): Talk {
	const { world, player } = meeting;
	// The record is there because serves offers this talk only to somebody who has a homunculus.
	const { name, class: kind } = player.character.homunculus!;
	const food = goodsNamed(KINDS[kind]!.eats);
	const given = receive(world, player, { id: food.id, amount: RATION, worn: 0 });
	yield* speak(meeting, given ? `${food.name} untuk ${name}. Untuk awak pula, ada di kedai.` : "Beg awak penuh.");
}

/** Only the four kinds come by themselves. */
const COME = Object.keys(KINDS).map(Number);

/** It is out, and hears its owner. */
const ordered = (player: Player, id: number): Homunculus | undefined =>
	player.homunculus?.id === id && !player.fallen ? player.homunculus : undefined;

const RISES_WITH = 0.2;

export const homunculi: Feature = {
	skills: {
		am_callhomun: {
			// A dead one has to be revived and not called, and one that is already out can't be
			// called again.
			whyNot: (_, { character: { homunculus: life } }) =>
				!life || (life.resting && life.hp > 0) ? undefined : REFUSED,
			does(world, player) {
				const { character } = player;
				const { chance, date } = world.setting;
				// Only the first call draws a kind; later ones find the record. With four kinds a
				// draw of 0.6 gives 2.4, thus index 2.
				const life = (character.homunculus ??= born(COME[Math.floor(chance() * COME.length)]!, date()));
				// Has to go before comeOut, which turns back at a resting one.
				delete life.resting;
				// Whoever slept is as hungry as before.
				life.since = date();
				comeOut(world, player);
				world.look(player);
				return true;
			},
		},
		am_rest: {
			whyNot: (_, { homunculus }) => (homunculus ? undefined : REFUSED),
			does(world, player) {
				// The mark stays on the character's record, so arrives won't bring it out again
				// until am_callhomun takes it off.
				player.character.homunculus!.resting = true;
				goIn(world, player);
				return true;
			},
		},
		am_resurrecthomun: {
			whyNot: (_, { character: { homunculus: life } }) => (life && life.hp <= 0 ? undefined : REFUSED),
			does(world, player, { level }) {
				const life = player.character.homunculus!;
				// Level 2 gives 40 percent: of 203 that is 81.2, rounded up to 82. It must be
				// above 0 before comeOut, which keeps a dead one in.
				life.hp = Math.ceil(topHpOf(life) * RISES_WITH * level);
				// Time spent dead is not counted towards hunger.
				life.since = world.setting.date();
				comeOut(world, player);
				world.look(player);
				return true;
			},
		},
	},
	answers: {
		// Asking for its state works at any time. Eating and release need it to be out and its
		// owner standing, and both methods count on the record being there.
		HomMenu(world, player, { command }) {
			if (command === 0) tellHomunculus(player);
			else if (!player.homunculus || player.fallen) return;
			else if (command === 1) eat(world, player);
			else if (command === 2) release(world, player);
		},
		ChangeHomunculusName(world, player, { name }) {
			const { homunculus } = player;
			// A name can be given once. trim only tests for an empty one; the name itself is kept
			// as it was sent.
			if (!homunculus || homunculus.life.renamed || !name.trim()) return;
			Object.assign(homunculus.life, { name, renamed: true });
			tellHomunculus(player);
			world.show(homunculus, "ZC_ACK_REQNAMEALL_NPC", { gid: homunculus.id, name });
		},
		HomMoveTo(world, player, { id, to }) {
			const one = ordered(player, id);
			if (!one) return;
			// With the aim left standing, fight would lead it back to its foe on a later beat.
			one.aim = undefined;
			walkTo(world, one, to);
		},
		HomMoveToMaster(world, player, { id }) {
			const one = ordered(player, id);
			if (!one) return;
			one.aim = undefined;
			comeAlong(world, one, player, ASIDE);
		},
		HomAttack(_, player, { id, target, continuous }) {
			const one = ordered(player, id);
			if (one) one.aim = { target, lasting: Boolean(continuous) };
		},
		SkillUp: (world, player, { skill }) => HOMUNCULUS_SKILLS.has(skill) && learn(world, player, skill),
		UseSkillToId: (world, player, { skill, level, target }) =>
			HOMUNCULUS_SKILLS.has(skill) && useHomunculusSkill(world, player, { skill, level, target }),
		UseSkillToPos: (world, player, { skill, level, x, y }) =>
			HOMUNCULUS_SKILLS.has(skill) && useHomunculusSkill(world, player, { skill, level, target: 0, cell: { x, y } }),
	},
	serves: (meeting) =>
		meeting.person.about.name === "Beta Helper" && meeting.player.character.homunculus
			? [["Makanan homunculus", () => helpOut(meeting)]]
			: [],
	arrives: comeOut,
	// Unlike am_rest this sets no resting mark, so a living one comes out by itself when its owner
	// arrives again.
	leaves: (world, player) => goIn(world, player),
	beat(world, { homunculus }, now) {
		if (!homunculus) return;
		rest(world, homunculus, now);
		fight(world, homunculus, now);
	},
	falls(world, unit, by) {
		const one = by?.homunculus;
		// It grows only by a creature that it still aims at; whatever else its owner brings down
		// gives it nothing.
		if (!one || !(unit instanceof Creature) || one.aim?.target !== unit.id) return;
		one.aim = undefined;
		// grew also tells whether a level was gained; if not, the new experience is all that the
		// client has to hear.
		if (!grew(one.life, unit.breed.exp)) {
			by.tell("ZC_HO_PAR_CHANGE", { type: EXP, value: one.life.exp });
			return;
		}
		world.show(one, "levelEffect", { id: one.id, effect: LEVEL_EFFECT });
		tellHomunculus(by);
		tellSkills(by);
	},
};
