// Pets and homunculi: the sprite of each homunculus class, the packaged file of each sound that their actions name, and
// the action file of each pet accessory.

import { codeOf } from "../files/names";

/**
 * Both ends count: 6001 to 6016 gives 16 entries.
 */
const numbered = (from: number, to: number, value: (id: number) => string): Record<string, string> =>
	Object.fromEntries(Array.from({ length: to - from + 1 }, (_, i) => [String(from + i), value(from + i)]));

/**
 * Names are parted by any white space and stand without their ending, which companions adds. The
 * names that companionCries makes for lif, amistr, filir and vanilmirth must be listed here too,
 * or no alias leads to their files.
 */
const SOUNDS = `
	_enemy_hit_fire2 amistr_attack1 amistr_attack2 amistr_damage amistr_h2_attack1 amistr_h2_attack2
	amistr_h2_damage amistr_h_attack1 amistr_h_attack2 amistr_h_damage baphomet__attack baphomet__breath
	baphomet__damage baphomet__die bigfoot_step1 bigfoot_step2 bloody_knight_die bloody_knight_move1
	bloody_knight_move2 chocho_attack chocho_damage chocho_die chocho_stand desert_wolf_b_damage desert_wolf_b_die
	desert_wolf_b_stand deviruchi_attack deviruchi_move deviruchi_stand dokebi_attack dokebi_move dullahan_damage
	dullahan_stand filir_attack1 filir_attack2 filir_damage filir_h2_attack1 filir_h2_attack2 filir_h2_damage
	filir_h_attack1 filir_h_attack2 filir_h_damage ghoul_die3 golem_attack1 golem_attack2 golem_die golem_move
	golem_step2 ho_ami_1_attack1 ho_ami_1_attack2 ho_ami_1_damage ho_ami_2_attack1 ho_ami_2_attack2 ho_ami_2_damage
	ho_fil_1_attack1 ho_fil_1_attack2 ho_fil_1_damage ho_van_2_attack1 ho_van_2_attack2 ho_van_2_damage imp_attack
	imp_damage imp_die imp_stand incubus_attack incubus_die isis_attack isis_damage isis_die kocot_attack
	kocot_damage kocot_die kocot_foot1 kocot_foot2 kocot_stand kocot_stand2 lif_attack1 lif_attack2 lif_damage
	lif_h2_attack1 lif_h2_attack2 lif_h2_damage lif_h_attack1 lif_h_attack2 lif_h_damage lunatic_attack lunatic_die
	marionette_attack marionette_die marionette_stand medusa_attack metaller_attack metaller_damage metaller_die1
	metaller_die2 metaller_step1 metaller_step2 metaller_step3 monster_stone munak_attack munak_damage munak_die
	munak_stand nightmare_attack1 nightmare_attack2 nightmare_damage1 nightmare_damage2 nightmare_die
	nightmare_stand1 nightmare_stand2 nightmare_step1 nightmare_step2 nightmare_step3 ork_warrior_attack1
	ork_warrior_attack2 ork_warrior_breath ork_warrior_damage ork_warrior_die1 ork_warrior_die2 ork_warrior_step1
	ork_warrior_step2 petit_attack petit_die petit_move picky_damage picky_die picky_hop poring_attack poring_damage
	poring_die poring_move savage_babe_attack savage_babe_move sohee_attack sohee_stand spore_attack spore_damage
	spore_die spore_move spore_move1 spore_move2 stone_shooter_attack stone_shooter_die1 stone_shooter_die2
	stone_shooter_move stone_shooter_stand succubus_attack vanilmirth_attack1 vanilmirth_attack2 vanilmirth_damage
	vanilmirth_h2_attack1 vanilmirth_h2_attack2 vanilmirth_h2_damage vanilmirth_h_attack1 vanilmirth_h_attack2
	vanilmirth_h_damage were_wolf_attack whisper_die whisper_move wicked_nymph_attack wicked_nymph_damage
	wicked_nymph_die wicked_nymph_die_2 yoyo_attack yoyo_damage yoyo_die yoyo_taunt yoyo_hop1 yoyo_hop2
`;

/** Files of one name from several packages are told apart by their digits. */
export const packaged = (sound: string): string => {
	// The digits are the first 12 characters of the code for the full name, but for one sound
	// whose digits are fixed. Since companionSounds names its files through this same function,
	// the aliases and the files agree.
	const digits = sound === "_enemy_hit_fire2" ? "fd2d08526b63" : codeOf(`companion ${sound}`).slice(0, 12);
	// Leading underscores go from the readable part only. The digits are still taken from the
	// whole name, so two names that differ just in those underscores are not encoded from the same
	// text.
	return `companion_${sound.replace(/^_+/, "")}_${digits}.wav`;
};

/** Which creature each homunculus looks like, and the colour that tells its forms apart. */
export const HOMUNCULI: Record<string, Record<number, string>> = {
	actor_bloom: { 6001: "#e8a04f", 6005: "#8f7fd0", 6009: "#f3c8d8", 6013: "#5fa8c9" },
	actor_ram: { 6002: "#f6efe4", 6006: "#6a5a68", 6010: "#e8c978", 6014: "#b88a9c" },
	actor_chick: { 6003: "#8fc7e0", 6007: "#e88a6a", 6011: "#b8d870", 6015: "#d0a8e0" },
	actor_poring_moss: { 6004: "#e87fa0", 6008: "#7f8fe0", 6012: "#f0d060", 6016: "#a070c0" },
	actor_fox: { 6048: "#8f9fc0" },
	actor_wisp: { 6049: "#f0c8e0" },
	actor_bee: { 6050: "#e07a6a" },
	actor_golem: { 6051: "#c89a7a" },
	actor_snake: { 6052: "#8a6ac0" },
};

/**
 * The class number alone makes the name, so each form has a sprite of its own even where HOMUNCULI
 * gives several the same creature.
 */
const sprite = (id: number): string => `companion_${id}`;

/**
 * The two ranges under assets cover the same classes as HOMUNCULI. Whoever adds a homunculus has
 * to extend both, or it has a look without a sprite name, or a name without a look. The aliases
 * map the plain file name to the packaged one: lif_damage.wav leads to a name that starts with
 * companion_lif_damage_.
 */
export function companions() {
	// Takes 10021 out of the accessories, leaving 37 of the 38 numbers. The key is quoted because
	// numbered turns its numbers into strings.
	const { "10021": _none, ...accessories } = numbered(10001, 10038, (view) => `pet_accessory_${view}.act`);
	return {
		assets: { ...numbered(6001, 6016, sprite), ...numbered(6048, 6052, sprite) },
		soundAliases: Object.fromEntries(
			SOUNDS.trim()
				.split(/\s+/)
				.map((sound) => [`${sound}.wav`, packaged(sound)]),
		),
		petAccessoryActs: accessories,
	};
}
