// Players against players. On the arenas' maps a tap selects somebody, a second one strikes, and attacking skills may be
// meant for people; everywhere else a tap on a player is peaceful.

import { isArena } from "../data/map-art";
import type { Actor } from "../game/actors";
import type { Gameplay } from "../game/gameplay";
import { DOUBLE_TAP } from "../game/input";
import { HOMUNCULUS, PLAYER } from "../net/unit-kinds";
import { extend } from "../shell/extend";

/**
 * Also takes a missing actor, who has no kind and so can't fight.
 */
const couldFight = (actor: Actor | null | undefined): boolean =>
	actor?.serverKind === PLAYER || actor?.serverKind === HOMUNCULUS;

export function installPvp(game: Gameplay): void {
	game.isServerPvpMap = () => isArena(game.serverMap ?? "");

	extend(game, "validSkillTarget", (next) => (actor, profile) => {
		// For a duel the server's rule for attack targets replaces the usual one. Any other skill,
		// such as one with the target "Support", goes on to `next`, even when meant for a player.
		const isDuel = game.serverOnline && profile.target === "Attack" && couldFight(actor);
		return isDuel ? game.isServerAttackTarget(actor) : next(actor, profile);
	});

	game.addFeature({
		unitTapped(actor, time) {
			// False leaves the tap to other features; true, as below during a cast, uses it up.
			if (!couldFight(actor) || !game.isServerPvpMap!()) return false;
			if (game.skillCast) return true;
			const last = game.lastMonsterTap;
			// Worked out before `lastMonsterTap` is overwritten. As a strike is noted as a tap
			// too, a third quick tap strikes again: with 300 ms between them, taps two and three
			// both do.
			const again = last?.monster === actor && time - last.time <= DOUBLE_TAP;
			game.cancelAutoAttack();
			game.cancelServerWalkRoute();
			game.stopWalking();
			game.lastMonsterTap = { monster: actor, time };
			game.targetMonster = actor;
			if (again) game.executeAutoAttack();
			else game.tell(`Target: ${actor.name}`);
			return true;
		},
		actions: [
			{
				id: "pvp_help",
				name: "PvP",
				icon: "act_attack.png",
				category: "Interaction",
				desc: "Gate Keeper: Dovezave Inn prt_in (52,140), Geffen Inn geffen_in (63,63). Yoyo: Base Lv.31+, 500 Zeny.",
				does: () => game.tell("PvP: Gate Keeper, Dovezave Inn (52,140) / Geffen Inn (63,63)."),
			},
		],
	});
}
