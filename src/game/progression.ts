// Levels, EXP, stats and points. The client reckons them itself only while no map server plays the character.

import { type ProgressionRecord, STATS, type Stat } from "../data/character-record";
import { BASE_EXP, HIGHEST_JOB_LEVEL, HIGHEST_LEVEL, HIGHEST_STAT, JOB_EXP } from "../data/levels";
import { REFUSED } from "../kit/hud-style";
import { BLUE, YELLOW } from "../shell/colors";
import { entryOf } from "../shell/entry-of";
import { NO_NEXT_LEVEL } from "./character";
import type { Gameplay } from "./gameplay";

declare module "./gameplay" {
	interface Gameplay {
		getBaseNextExp(level?: number): number;
		getJobNextExp(level?: number): number;
		getStatRaiseCost(value: number): number;
		raiseStat(stat: string): void;
		recalculateStats(): void;
		addExp(base?: number, job?: number): void;
	}
}

/** EXP from a level to the next: the class's own table where the gateway gave one, else the built-in one. */
function nextExp(
	level: number,
	highest: number,
	own: Record<string, number> | undefined,
	table: readonly number[],
	power: number,
): number {
	// The highest level is checked before any table, so an entry at or above it has no effect.
	if (level >= highest) return NO_NEXT_LEVEL;
	// An entry that is absent or 0 means there is no next level. A price of 0 would let the loops
	// in `addExp` climb for nothing.
	if (own) return entryOf(own, level) || NO_NEXT_LEVEL;
	// Levels beyond the built-in table follow a power curve: job level 50 with a cap of 70 needs
	// floor(10 * 50 ** 2.4) = 119544.
	return table[level] ?? Math.floor(10 * level ** power);
}

const baseExpToNext = (level: number, progression: ProgressionRecord | null): number =>
	nextExp(level, progression?.maxBaseLevel ?? HIGHEST_LEVEL, progression?.baseExp, BASE_EXP, 2.5);

const jobExpToNext = (level: number, progression: ProgressionRecord | null): number =>
	nextExp(level, progression?.maxJobLevel ?? HIGHEST_JOB_LEVEL, progression?.jobExp, JOB_EXP, 2.4);

/**
 * The price rises by one every ten values: 2 points for 1 to 10, 3 from 11, 11 at 98. The 999 only
 * marks a stat that is full; `raiseStat` refuses before it asks the price.
 */
const statRaiseCost = (value: number): number =>
	value >= HIGHEST_STAT ? 999 : Math.floor(((value || 1) - 1) / 10) + 2;

export const STAT_FIELDS = {
	str: "charStr",
	agi: "charAgi",
	vit: "charVit",
	int: "charInt",
	dex: "charDex",
	luk: "charLuk",
} as const satisfies Record<Stat, keyof Gameplay>;

/** The greatest HP or SP at a level; the character's own value stays where nothing here can tell it. */
function greatest(
	own: Record<string, number> | undefined,
	level: number,
	stat: number,
	byJob: number,
	kept: number | null,
): number {
	const base = entryOf(own, level);
	// With no base for this level, a server's character keeps the maximum it has, since the
	// formula by job could contradict the server.
	if (base === undefined && kept !== null) return kept;
	// The stat adds one percent per point to either base, and the result is rounded down.
	return Math.floor((base ?? byJob) * (1 + stat * 0.01));
}

export function installProgression(game: Gameplay): void {
	// A level of 0 is read as 1, whether it was passed in or is the character's own.
	game.getBaseNextExp = (level) => baseExpToNext((level ?? game.charLevel) || 1, game.charProgression);
	game.getJobNextExp = (level) => jobExpToNext((level ?? game.charJobLevel) || 1, game.charProgression);
	game.getStatRaiseCost = statRaiseCost;

	game.raiseStat = (key) => {
		// Looking the name up in the list ignores letter case and keeps foreign keys such as
		// "constructor" from reaching a session field.
		const stat = STATS.find((name) => name === key.toLowerCase());
		if (!stat) return;
		const field = STAT_FIELDS[stat];
		const value = game[field] || 1;
		if (value >= HIGHEST_STAT) return game.spawnNotificationPopup("Stat is already at max (99)!", REFUSED);
		const cost = game.getStatRaiseCost(value);
		if (game.charStatusPoints < cost) {
			return game.spawnNotificationPopup(`Need ${cost} Status Points! (Have: ${game.charStatusPoints})`, REFUSED);
		}
		game.charStatusPoints -= cost;
		game[field] = value + 1;
		game.playEffectSound("ef_coin1.mp3", 0.25, 60);
		// The stat must be written before this, because VIT and INT feed the maxima; the save
		// comes last so that it holds the new state.
		game.recalculateStats();
		game.updateStatusWindowUI();
		game.saveCharacterProgress();
	};

	game.recalculateStats = () => {
		const level = game.charLevel || 1;
		const wizard = game.charJob === "Wizard";
		const { baseHp, baseSp } = game.charProgression ?? {};
		const kept = game.serverCharacter;
		const hpByJob = 40 + level * (wizard ? 35 : 15);
		const spByJob = 10 + level * (wizard ? 8 : 2);
		// The current maximum is handed over as the value to keep only for a server's character;
		// null makes the formula by job apply.
		game.charMaxHp = greatest(baseHp, level, game.charVit || 1, hpByJob, kept ? game.charMaxHp : null);
		game.charMaxSp = greatest(baseSp, level, game.charInt || 1, spByJob, kept ? game.charMaxSp : null);
		// Runs after the maxima are set: current HP and SP are cut down to them but never filled
		// up here.
		game.charHp = Math.min(game.charHp ?? game.charMaxHp, game.charMaxHp);
		game.charSp = Math.min(game.charSp ?? game.charMaxSp, game.charMaxSp);
		game.charBaseNextExp = game.getBaseNextExp(level);
		game.charJobNextExp = game.getJobNextExp(game.charJobLevel || 1);
		game.updateHUDStats();
		game.updateEquipmentStats();
	};

	game.addExp = (base = 0, job = 0) => {
		const progression = game.charProgression;
		// NaN and negative amounts become 0, so EXP can't be lost through this method.
		const gained = (amount: number): number => Math.max(0, Math.floor(amount) || 0);
		game.charBaseExp = game.charLevel >= HIGHEST_LEVEL ? 0 : game.charBaseExp + gained(base);
		const jobCleared = game.charJobLevel >= (progression?.maxJobLevel ?? HIGHEST_JOB_LEVEL);
		game.charJobExp = jobCleared ? 0 : game.charJobExp + gained(job);

		const baseBefore = game.charLevel;
		while (game.charLevel < HIGHEST_LEVEL && game.charBaseExp >= game.getBaseNextExp(game.charLevel)) {
			// The price is taken off before the level rises, because it belongs to the level being
			// left. What remains counts towards the next one, so one large gain can pass several
			// levels.
			game.charBaseExp -= game.getBaseNextExp(game.charLevel);
			game.charLevel += 1;
			// Reckoned from the level just reached: 3 points for reaching 4, 4 points for reaching
			// 5.
			game.charStatusPoints += Math.floor(game.charLevel / 5) + 3;
		}
		const jobBefore = game.charJobLevel;
		// The class's own cap goes first; without one a Novice stops at 10 and other jobs at the
		// general limit.
		const jobCap = progression?.maxJobLevel ?? (game.charJob === "Novice" ? 10 : HIGHEST_JOB_LEVEL);
		while ((game.charJobLevel || 1) < jobCap && game.charJobExp >= game.getJobNextExp(game.charJobLevel)) {
			game.charJobExp -= game.getJobNextExp(game.charJobLevel);
			game.charJobLevel = (game.charJobLevel || 1) + 1;
			game.charSkillPoints += 1;
		}
		// Called once after both loops, so several levels bring a single sound and message.
		celebrate(game, game.charLevel > baseBefore, game.charJobLevel > jobBefore);
		game.updateExpBarsUI();
		game.updateHUDStats();
		game.saveCharacterProgress();
	};
}

function celebrate(game: Gameplay, base: boolean, job: boolean): void {
	if (!base && !job) return;
	// The new maxima must be known before HP and SP are filled up to them.
	game.recalculateStats();
	game.charHp = game.charMaxHp;
	game.charSp = game.charMaxSp;
	game.playEffectSound("ef_levelup.mp3", 0.35, 60);
	const { charLevel, charJobLevel } = game;
	if (base && job) game.spawnNotificationPopup(`LEVEL UP! Base Lv.${charLevel} & Job Lv.${charJobLevel}`, YELLOW);
	else if (base) game.spawnNotificationPopup(`BASE LEVEL UP! Lv.${charLevel}`, YELLOW);
	else game.spawnNotificationPopup(`JOB LEVEL UP! Job Lv.${charJobLevel} (+1 Skill Point)`, BLUE);
}
