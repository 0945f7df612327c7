// Helping whoever is attacked beside them.

import { swingTime } from "../../rules/battle";
import { skillKeyed } from "../../rules/skills";
import { distance } from "../../world/place";
import { reachOf } from "../../world/stats";
import { Creature } from "../../world/units";
import { face } from "../../world/walking";
import type { Resident } from "../household";
import type { Habit } from "./all";

/** Cells: who stands beside somebody. */
const BESIDE = 8;
/**
 * The lookup runs once, when the module loads, so a rule table without al_heal fails there and not
 * in the middle of a fight.
 */
export const HEAL = { skill: skillKeyed.get("al_heal")!.number, level: 10 };
/** A critical blow is so much harder. */
const HARDEST = 1.4;

/**
 * An upper bound on one swing: atk 60 with gearAtk 40 gives 140. Both the "attacked" event and
 * strike reckon with it.
 */
export function hardestBlow({ player }: Resident): number {
	const { atk, gearAtk } = player.fighter;
	return (atk + gearAtk) * HARDEST;
}

/**
 * Looks only in the place where the resident stands, so a foe that has gone, or an id that belongs
 * to a player, gives undefined.
 */
function foeOf({ player }: Resident, id: number): Creature | undefined {
	const foe = player.place.units.get(id);
	return foe instanceof Creature ? foe : undefined;
}

export const fights: Habit = {
	senses: {
		ZC_NOTIFY_ACT(home, resident, { srcID, targetID }) {
			const { player, near } = resident;
			const foe = player && foeOf(resident, Number(srcID));
			const struck = home.world.players.get(Number(targetID));
			if (!foe || !struck || distance(struck, player) > BESIDE) return;
			// Whoever is struck is the one to help, but when the blow falls on the resident, the
			// first of those near them counts instead.
			const guest = struck === player ? near[0] : struck;
			// With nobody beside them they see to it themselves.
			if (!guest) player.aim = { target: foe.id, lasting: true };
			if (!guest || !home.guests.includes(guest)) return;
			const { hp } = foe.breed;
			// Both are shares of the breed's full hp: a foe with 50 of 200 left and a blow of 20
			// give 0.25 and 0.1.
			const [left, blow] = [foe.hp / hp, hardestBlow(resident) / hp];
			home.happen(resident, guest, "attacked", { foe: foe.id, left, blow, player: guest.character.hp / guest.maxHp });
		},
	},
	does: {
		heal: (home, resident, guest) => home.ask(resident, "UseSkillToId", { ...HEAL, target: guest.id }),
		// The foe is turned from its victim to the resident by changing whom it goes for.
		shield(_, resident, __, act) {
			const foe = foeOf(resident, act.foe);
			if (foe) foe.foe = resident.player;
		},
		strike(home, resident, _, act) {
			const { player } = resident;
			const foe = foeOf(resident, act.foe);
			// act.until is the share of hp to be left even after the hardest blow. With 100 hp,
			// until 0.5 and a blow of 20, they strike at 70 but not at 69.
			if (!foe || foe.hp - hardestBlow(resident) < act.until * foe.breed.hp) return;
			if (home.approach(resident, foe.place.map, foe, reachOf(player))) player.aim = { target: foe.id, lasting: false };
		},
		miss(home, resident, _, act) {
			const { player } = resident;
			const foe = foeOf(resident, act.foe);
			if (!foe) return;
			face(player, foe);
			const srcSpeed = swingTime(player.fighter);
			// Only the swing is shown: nothing here takes hp from the foe.
			home.world.show(player, "ZC_NOTIFY_ACT", { srcID: player.id, targetID: foe.id, srcSpeed, div: 1 });
		},
	},
};
