// Skills for oneself: healing, states that end by themselves, and playing dead.

import type { Gameplay } from "../../game/gameplay";
import { askHost } from "../../game/music";
import { BLUE, GREEN, GREY } from "../../shell/colors";
import { localMonsters } from "../monsters";
import { type Cast, over, type Skill, type SkillRow, spend } from "./skill";

/**
 * Provides the skills that act on the player alone or on how creatures see them, as rows that an
 * installer can look up by id. heal and buff are factories: they take the fixed numbers once and
 * return the skill that runs at each cast. Lasting states keep a flag and a timer on the game
 * object, which the scheduled end clears and endStates clears ahead of time.
 */
declare module "../../game/gameplay" {
	interface Gameplay {
		/** AGI is raised, for a while. */
		agiBuffActive: boolean;
		_agiTimer: ReturnType<typeof setTimeout> | null;
		_energyCoatTimer: ReturnType<typeof setTimeout> | null;
	}
}

const PLAYING_DEAD = 3500;

/**
 * The sound is optional; without a name the host isn't asked at all.
 */
const heal =
	(amount: number, sound?: string): Skill =>
	(cast) => {
		const { game } = cast;
		game.charHp = Math.min(game.charMaxHp, game.charHp + amount);
		spend(cast);
		over(cast, `+${amount} HP`, GREEN);
		if (sound) askHost((host) => host.play(sound, 0.2));
		return true;
	};

/**
 * flag and timer have to belong together: the end of the state switches off the one and empties
 * the other. The types allow a mixed pair, so the rows must match them.
 */
interface Buff {
	flag: "agiBuffActive" | "energyCoatActive";
	timer: "_agiTimer" | "_energyCoatTimer";
	/**
	 * In ms, counted from the latest cast.
	 */
	lasts: number;
	begun: string;
	color: string;
	over: string;
	exclamation?: string;
}

/** Cast again while it lasts, it begins anew. */
const buff =
	({ flag, timer, lasts, begun, color, over: ended, exclamation }: Buff): Skill =>
	(cast) => {
		const { game } = cast;
		spend(cast, exclamation);
		game[flag] = true;
		game.spawnNotificationPopup(begun, color);
		// Cancels the end planned by the cast before. Energy Coat cast again after 40 of its 60
		// seconds would otherwise go out 20 seconds later.
		if (game[timer]) clearTimeout(game[timer]);
		const end = (): void => {
			game[flag] = false;
			game[timer] = null;
			game.spawnNotificationPopup(ended, GREY);
		};
		game[timer] = game.scheduleGameplayTask(end, lasts, true);
		return true;
	};

/**
 * Takes no SP and calls no spend, so it shows its own speech bubble.
 */
function playDead({ game, name }: Cast): boolean {
	game.cancelAutoAttack();
	game.targetMonster = null;
	game.stopWalking();
	game.isTrickDead = true;
	for (const monster of localMonsters(game)) monster.targetPlayer = monster.isAttackingPlayer = false;
	game.playerMesh!.scaling.set(1.15, 0.45, 1.15);
	game.showSpeechBubble(`${name}...`);
	game.spawnNotificationPopup("Playing dead! Monster aggro dropped.", GREY);
	const rise = (): void => {
		game.isTrickDead = false;
		// Sitting has set its own scaling, which is left alone here.
		if (!game.isSitting) game.playerMesh!.scaling.setAll(1);
	};
	game.scheduleGameplayTask(rise, PLAYING_DEAD, true);
	return true;
}

/** Its release, which follows at once, places the wall and counts by the spell's level. */
function raiseSafetyWall(cast: Cast): boolean {
	const { game } = cast;
	spend(cast, "!!");
	game.safetyWallCharges = 5;
	game.spawnNotificationPopup("Safety Wall created! Blocks next 5 physical attacks.", BLUE);
	over(cast, "BARRIER", BLUE);
	return true;
}

const firstAid = heal(5, "se_drink_potion.mp3");

export const skillsForOneself: readonly SkillRow[] = [
	["nv_firstaid", "First Aid", 3, firstAid],
	["first_aid", "First Aid", 3, firstAid],
	["nv_trickdead", "Trick Dead", 0, playDead],
	["trick_dead", "Trick Dead", 0, playDead],
	["al_heal", "Heal", 13, heal(45)],
	[
		"al_incagi",
		"Increase AGI",
		18,
		buff({
			flag: "agiBuffActive",
			timer: "_agiTimer",
			lasts: 30_000,
			begun: "AGI Boosted! Move speed +25% (30s)",
			color: BLUE,
			over: "Increase AGI expired.",
		}),
	],
	[
		"mg_energycoat",
		"Energy Coat",
		30,
		buff({
			flag: "energyCoatActive",
			timer: "_energyCoatTimer",
			lasts: 60_000,
			begun: "Energy Coat activated! Damage received -30% (60s)",
			color: "#a855f7",
			over: "Energy Coat has expired.",
			exclamation: "!!",
		}),
	],
	["mg_safetywall", "Safety Wall", 35, raiseSafetyWall],
];

/** It takes no SP, so that one can always feign it. */
export const isFree = (skill: Skill): boolean => skill === playDead;

/**
 * Ends both states without a word, unlike their timers, which announce it. The timers go first, so
 * that none can fire later into a state begun anew. It may be called when nothing is running.
 */
export function endStates(game: Gameplay): void {
	for (const timer of ["_agiTimer", "_energyCoatTimer"] as const) {
		if (game[timer]) clearTimeout(game[timer]);
		game[timer] = null;
	}
	game.agiBuffActive = false;
	game.energyCoatActive = false;
}
