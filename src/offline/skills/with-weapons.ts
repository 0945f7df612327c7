// Skills of the hand: blows that hit harder, twice, or all around.

import { askHost } from "../../game/music";
import { BLUE, RED } from "../../shell/colors";
import { awayFrom, type Cast, later, luck, ORANGE, refuse, type SkillRow, spend, victim, within } from "./skill";

const attack = ({ game }: Cast): number => game.getTotalAtk().total;

/**
 * Looks for a victim up to 12 away but strikes only within 3.5. From farther off it starts the
 * walk and refuses, so nothing is spent yet and the skill has to be used again on arrival.
 */
function bash(cast: Cast): boolean {
	const { game } = cast;
	const monster = victim(cast, 12, true);
	if (!monster) return refuse(cast, "No monster in range for Bash!");
	if (awayFrom(cast, monster.mesh.position) > 3.5) {
		game.walkToMonster(monster);
		return refuse(cast, "Moving into Bash range...", BLUE);
	}
	spend(cast, "!!");
	// With an attack of 100 this is 135 plus the whole part of the luck.
	game.dealDamageToMonster(monster, Math.round(attack(cast) * 1.35) + Math.floor(luck(8)), true);
	game.click();
	return true;
}

function magnumBreak(cast: Cast): boolean {
	const { game } = cast;
	// Spent before anyone is looked for, so a blow into empty air costs the same and reports 0
	// monsters.
	spend(cast, "!!");
	const struck = within(cast, game.playerMesh!.position, 4.5);
	for (const monster of struck) {
		game.magicHit("sm_magnum", monster, Math.round(attack(cast) * 1.1) + Math.floor(luck(10)), true);
	}
	game.spawnNotificationPopup(`Magnum Break hit ${struck.length} monster(s)!`, ORANGE);
	return true;
}

function doubleStrafe(cast: Cast): boolean {
	const { game } = cast;
	const monster = victim(cast, 14);
	if (!monster) return refuse(cast, "No target in range for Double Strafe!");
	// Worked out once for both arrows: an attack of 50 gives 45 and 45, even if the attack changes
	// in between.
	const damage = Math.round(attack(cast) * 0.9);
	spend(cast);
	game.dealDamageToMonster(monster, damage, false);
	later(cast, 150, () => {
		// The first arrow may have killed it.
		if (!monster.isDead) game.dealDamageToMonster(monster, damage, true);
	});
	return true;
}

function mammonite(cast: Cast): boolean {
	const { game } = cast;
	const monster = victim(cast, 3.5);
	if (!monster) return refuse(cast, "No target in range for Mammonite!");
	// Checked before the money is taken, so exactly 100 Zeny is enough and leaves 0.
	if (game.charZeny < 100) return refuse(cast, "Not enough Zeny! (Requires 100 Zeny)", RED);
	game.charZeny -= 100;
	spend(cast);
	game.dealDamageToMonster(monster, Math.round(attack(cast) * 1.5) + 12, true);
	askHost((host) => host.play("ef_coin1.mp3", 0.2));
	return true;
}

export const skillsWithWeapons: readonly SkillRow[] = [
	["sm_bash", "Bash", 8, bash],
	["sm_magnum", "Magnum Break", 15, magnumBreak],
	["ac_double", "Double Strafe", 12, doubleStrafe],
	["mc_mammonite", "Mammonite", 5, mammonite],
];
