// What married people can do: the skills of their rings, and adopting a child.

import { valueAt } from "../../src/data/skill-timing";
import { classOf } from "../rules/character";
import { levelOf, RING_SKILLS } from "../rules/skills";
import { type Deed, NO_HP, REFUSED as NOT_THERE, TOO_SOON, type Use } from "./deeds";
import type { Feature } from "./features";
import { acquaintanceOf } from "./friends";
import type { World } from "./living-world";
import { isParent, marriageOf, spouseIn, WEDDING_RING } from "./marriages";
import { partyOf } from "./party";
import { distance } from "./place";
import { heal } from "./skill-hits";
import { note } from "./speech";
import { STAT, tellSkills } from "./stats";
import { Player } from "./units";

/**
 * Whoever asked stands first in `adoption` and their spouse second; `answer` and the check of the
 * reply both count on that order.
 */
declare module "./units" {
	interface Player {
		/** Who would like to adopt them. */
		adoption?: readonly [Player, Player] | undefined;
		/** They have called their spouse, who is on the way. */
		calls?: true | undefined;
	}
}

const PARENT_LEVEL = 70;
/** Cells. */
const NEAR = 9;
/** Novice to Thief, and Super Novice. */
const CHILDREN = [0, 1, 2, 3, 4, 5, 6, 23];

/**
 * Undefined for the unmarried and for a spouse whom the world doesn't find. A spouse who is found
 * may still not be present, so the deeds look at that themselves.
 */
function spouseOf(world: World, { character }: Player): Player | undefined {
	const family = marriageOf(world, character);
	return family && world.someone(spouseIn(family, character).charId)?.player;
}

/** The ring's skills come and go with it. */
function feelRing(world: World, player: Player): void {
	// Runs on each beat, so taking off the ring or losing the marriage is noticed without either
	// having to report it.
	const { character } = player;
	const isWorn = character.bag.some((item) => item?.id === WEDDING_RING && item.worn);
	const may = isWorn && marriageOf(world, character) !== undefined;
	// Reads as `may === (level > 0)`: nothing is done or told while the skills already match. The
	// first skill stands for all, as they're added and removed together.
	if (may === levelOf(character, RING_SKILLS[0]!.key) > 0) return;
	const keys = RING_SKILLS.map(({ key }) => key);
	// Old entries go first in either case, so that granting can't leave a skill in the list twice.
	character.skills = character.skills.filter(([key]) => !keys.includes(key));
	if (may) character.skills.push(...keys.map((key): [string, number] => [key, 1]));
	tellSkills(player);
}

/**
 * Nine cells still count as near. Only `other` is looked at for being present and not fallen.
 */
const isNear = (one: Player, other: Player | undefined): other is Player =>
	Boolean(other?.present && other.place === one.place && !other.fallen && distance(one, other) <= NEAR);

const SHARE = 0.1;
/**
 * Rounded up: 205 costs 21. `whyNot` asks for more than that, so somebody with exactly 21 is
 * refused and a giver keeps at least 1.
 */
const costOf = ({ maxHp }: Player): number => Math.ceil(maxHp * SHARE);

/** A tenth of one's own health for a tenth of theirs, or of their spirit. */
const gift = (give: (spouse: Player) => number): Deed => ({
	whyNot(world, player) {
		if (!isNear(player, spouseOf(world, player))) return NOT_THERE;
		return player.character.hp > costOf(player) ? undefined : NO_HP;
	},
	does(world, player, { skill, level }: Use) {
		const spouse = spouseOf(world, player);
		// The spouse is looked up anew, and this comes before the cost, so nobody pays when there
		// is no one near to receive.
		if (!isNear(player, spouse)) return false;
		heal(player, -costOf(player));
		const given = give(spouse);
		const { number: SKID } = skill;
		// The amount given travels in the `level` field; the skill's own level goes there only if
		// the amount is 0.
		world.show(spouse, "ZC_USE_SKILL", {
			SKID,
			level: given || level,
			targetAID: spouse.id,
			srcAID: player.id,
			result: 1,
		});
		return false;
	},
});

const giveHealth = (spouse: Player): number => {
	const more = Math.ceil(spouse.maxHp * SHARE);
	heal(spouse, more);
	return more;
};

/**
 * Returns the whole tenth even when less fits: with 95 of 100, spirit stops at 100 and 10 is still
 * shown.
 */
function giveSpirit({ character, maxSp, tell }: Player): number {
	const more = Math.ceil(maxSp * SHARE);
	character.sp = Math.min(maxSp, character.sp + more);
	tell("stat", { stat: STAT.sp, value: character.sp });
	return more;
}

/** Nothing is seen of it until the spouse stands there, so both are told; and one call brings them once. */
const call: Deed = {
	outdoors: "teleport",
	// A call under way is looked at first, so a second one is too soon even if the spouse has gone
	// meanwhile.
	whyNot: (world, player) => (player.calls ? TOO_SOON : spouseOf(world, player) ? undefined : NOT_THERE),
	does(world, player, { skill, level }) {
		const called = spouseOf(world, player);
		if (!called) return false;
		// In milliseconds, hence the division by 1000 in what both are told.
		const wait = valueAt(skill.timing.duration, level);
		const { name } = called.character;
		note(player, `${name} dipanggil, dan tiba dalam ${wait / 1000} saat.`);
		note(called, `${player.character.name} memanggil kau, dan kau di sisinya dalam ${wait / 1000} saat.`);
		player.calls = true;
		// The mark is cleared before any of the returns; otherwise a call that comes to nothing
		// would bar all later ones. The spouse is looked up again because much can change during
		// the wait, and the place is read now, so they arrive where the caller stands by then.
		// `name` was kept from before, for a spouse who can't be found any more.
		world.later(wait, () => {
			player.calls = undefined;
			const spouse = spouseOf(world, player);
			// A caller who has left or fallen ends the call without a word to anybody.
			if (!player.present || player.fallen) return;
			if (!spouse?.present || spouse.fallen || world.isHeldUp(spouse))
				note(player, `${name} tak dapat datang sekarang.`);
			else world.sendBeside(spouse, { map: player.place.map, x: player.x, y: player.y });
		});
		return true;
	},
};

const [HAS_CHILD, TOO_LOW, MARRIED, REFUSED] = [0, 1, 2, 3];

/** Why the couple can't adopt somebody, by the client's numbers. */
function whyNot(world: World, parents: readonly (Player | undefined)[], child: unknown): number | undefined {
	// The order of the checks picks the number: parents below the level are told so even when
	// their rings are off as well. Undefined means that nothing stands in the way.
	const [one, other] = parents;
	const family = one && marriageOf(world, one.character);
	if (!one || !family || !other || !(child instanceof Player)) return REFUSED;
	if (family.child) return HAS_CHILD;
	if (one.character.baseLv < PARENT_LEVEL || other.character.baseLv < PARENT_LEVEL) return TOO_LOW;
	if (marriageOf(world, child.character)) return MARRIED;
	// Without a party the list is empty, and so the couple is refused.
	const { members = [] } = partyOf(world, child.character) ?? {};
	const isCompany = [one, other].every(({ character }) => members.includes(character.id));
	const wearRings = [one, other].every(({ character }) =>
		character.bag.some((item) => item?.id === WEDDING_RING && item.worn),
	);
	const mayBe = !child.character.baby && CHILDREN.includes(child.character.job);
	// Each parent is measured from the child, not from the other parent.
	const areNear = isNear(child, one) && isNear(child, other);
	return isCompany && wearRings && mayBe && areNear ? undefined : REFUSED;
}

function ask(world: World, player: Player, child: unknown): void {
	const spouse = spouseOf(world, player);
	const code = whyNot(world, [player, spouse], child);
	// The cast holds where it is used: `whyNot` gives a code for whatever isn't a `Player`, and
	// `adoption` is read only when there is no code. Somebody who is already being asked is
	// refused with 3.
	const asked = child as Player;
	if (code !== undefined || asked.adoption) player.tell("adoptionRefused", { code: code ?? REFUSED });
	else {
		asked.adoption = [player, spouse!];
		asked.tell("adoptionInvite", { parent1: player.id, parent2: spouse!.id, name: player.character.name });
	}
}

function answer(world: World, child: Player, accepts: boolean): void {
	const { adoption: parents } = child;
	if (!parents) return;
	// Cleared before anything else, so one request is answered once.
	child.adoption = undefined;
	const [player, spouse] = parents;
	// Time has passed since the asking, so a yes has to meet every condition again.
	const code = accepts ? whyNot(world, parents, child) : REFUSED;
	if (code !== undefined) {
		// A child who said yes must hear that it failed; one who said no knows already.
		for (const one of accepts ? [player, child] : [player]) one.tell("adoptionRefused", { code });
		return;
	}
	// There is a marriage here, or `whyNot` would have refused.
	marriageOf(world, player.character)!.child = acquaintanceOf(child);
	// Has to come before `classOf` reads the character for the new look.
	child.character.baby = true;
	world.show(child, "look", { id: child.id, look: 0, value: classOf(child.character) });
	// Only the one who has asked waits for the answer.
	note(spouse, `${child.character.name} kini anak ${player.character.name} dan kau.`);
	world.setting.keep();
}

export const families: Feature = {
	keeps: { families: (kept = []) => kept },
	skills: { we_male: gift(giveHealth), we_female: gift(giveSpirit), we_callpartner: call },
	answers: {
		// The target may be any unit of the place, or none; `whyNot` sorts that out.
		Adopt_request: (world, player, { target }) => ask(world, player, player.place.units.get(target)),
		// Both ids must match the pending request, so a reply to some other couple does nothing.
		Adopt_reply(world, player, { parent1, parent2, accept }) {
			const [one, other] = player.adoption ?? [];
			if (one?.id === parent1 && other?.id === parent2) answer(world, player, Boolean(accept));
		},
	},
	beat: feelRing,
	// Leaving counts as a no, and does nothing when no request is pending.
	leaves(world, player) {
		answer(world, player, false);
	},
	// A deleted child only leaves the family; a deleted parent takes the whole family along.
	forgets({ shared }, { id }) {
		for (const family of shared.families) if (family.child?.charId === id) delete family.child;
		shared.families = shared.families.filter((family) => !isParent(family, id));
	},
};
