// What one knows without doing anything: the passive skills.

import type { Character } from "../people";
import type { Change } from "./battle";
import { levelOf } from "./skills";

type Lesson = readonly [gives: (level: number) => Change, withWeapons?: readonly string[]];

const LESSONS: Readonly<Record<string, Lesson>> = {
	sm_sword: [(level) => ({ gearAtk: 4 * level }), ["dagger", "sword"]],
	sm_twohand: [(level) => ({ gearAtk: 4 * level }), ["twohand_sword"]],
	ac_owl: [(level) => ({ dex: level })],
	ac_vulture: [(level) => ({ hit: level }), ["bow"]],
	tf_miss: [(level) => ({ flee: 3 * level })],
	kn_spearmastery: [(level) => ({ gearAtk: 4 * level }), ["spear", "twohand_spear"]],
	pr_macemastery: [(level) => ({ gearAtk: 3 * level }), ["mace"]],
	bs_hiltbinding: [() => ({ str: 1, gearAtk: 4 })],
	bs_weaponresearch: [(level) => ({ gearAtk: 2 * level, hit: 2 * level })],
	bs_skintemper: [(level) => ({ defShare: 0.02 * level })],
};

export const knowledgeOf = (character: Character, weaponType = ""): Change[] =>
	Object.entries(LESSONS).flatMap(([key, [gives, weapons]]) => {
		const level = levelOf(character, key);
		return level && (!weapons || weapons.includes(weaponType)) ? [gives(level)] : [];
	});

/** How much more comes back while one rests. */
export const restOf = (character: Character): { hp: number; sp: number } => ({
	hp: 4 * levelOf(character, "sm_recovery"),
	sp: 2 * levelOf(character, "mg_srecovery"),
});

/** In the saddle one is swift, and strikes slowly until one has learned how. */
export const ridingChange = (character: Character): Change =>
	character.mount ? { swift: 0.3, haste: 0.08 * levelOf(character, "kn_cavaliermastery") - 0.4 } : {};

/** What merchants ask and pay, as a share of the usual. */
export const bargain = (character: Character): { buying: number; selling: number } => ({
	buying: 1 - 0.024 * levelOf(character, "mc_discount"),
	selling: 1 + 0.024 * levelOf(character, "mc_overcharge"),
});

/** Chance that a dagger strikes twice. */
export const doubleChance = (character: Character): number => 0.05 * levelOf(character, "tf_double");

/** Against the undead and their kind one hits harder and is hurt less. */
export const faith = (character: Character): { more: number; less: number } => ({
	more: 3 * levelOf(character, "al_demonbane"),
	less: 3 * levelOf(character, "al_dp"),
});
