// How long each skill takes, lasts and reaches, level by level. The client's casting flow and the practice server reckon
// with the same rows.

/** What a skill is aimed at. A trap is one that already lies there. */
export type SkillAim = "Passive" | "Attack" | "Ground" | "Self" | "Support" | "Trap";

/** A value by level, under "1", "2" …, or one under "default" for all of them. */
type LevelMap = Readonly<Record<string, number>>;

/**
 * One row of the table. Rows built by timing() have all five level maps filled, so a reader needs
 * no check for a missing field, only for a missing skill or level.
 */
export interface SkillTiming {
	/**
	 * Laying a trap counts as "Ground", since trap() builds on ground(). "Trap" is the aim of
	 * ht_removetrap alone, which needs a trap that is already there.
	 */
	target: SkillAim;
	/** Milliseconds before the caster's DEX shortens them. */
	cast: LevelMap;
	/** Milliseconds until the next skill. */
	delay: LevelMap;
	/** Milliseconds that the effect, state or ground field lasts. */
	duration: LevelMap;
	/** Separate hits or bolts. The sign says how the server reckons them; a reader ignores it. */
	hits: LevelMap;
	/** Cells. A negative range is that of the weapon in hand. */
	range: LevelMap;
	/**
	 * Row has no key for this, so it cannot be given through attack(), self() and the like;
	 * timing() sets it to false in each row.
	 */
	ignoreDex: boolean;
}

/**
 * The tables that casting and effects read together. Textures and audio are fixed, while skills
 * and animations can be written to, and whoever imports the object sees such a change.
 */
export interface SkillData {
	/** File names below hv/effects/. */
	textures: Readonly<Record<string, string>>;
	/** Whole asset paths. */
	audio: Readonly<Record<string, string>>;
	/**
	 * By skill code in lower case, such as "mg_firebolt". A code without a row gives undefined at
	 * run time, so read a field with ?. and hand the result to valueAt, which accepts undefined.
	 */
	skills: Record<string, SkillTiming>;
	/** Effect keyframes by name; the effect layer fills them in when it has read its file. */
	animations: Record<string, object>;
}

/** The value for a level; a level without one takes the fallback, however near its neighbours are. */
export const valueAt = (values: LevelMap | undefined, level: number, fallback = 0): number =>
	values?.[level] ?? values?.default ?? fallback;

/**
 * The three ways to write a value in the table: one number for all levels, a list that starts at
 * level 1, or a map for when some levels have no value. The delay of all_resurrection needs the
 * map, because it begins at level 2.
 */
type Values = number | readonly number[] | LevelMap;
/**
 * What a row of the table may state. Each key is optional, and timing() fills in those left out.
 */
type Row = Partial<Record<"cast" | "delay" | "duration" | "hits" | "range", Values>>;

/**
 * Calls value with 1 up to top and collects the results, so index 0 holds level 1. For al_warp,
 * top is 4 and the formula 5000 + 5000 * level gives 10000, 15000, 20000 and 25000. Levels above
 * top get no entry, and valueAt then answers with the reader's fallback instead of carrying the
 * formula on.
 */
const levels = (top: number, value: (level: number) => number): number[] =>
	Array.from({ length: top }, (_, at) => value(at + 1));
/**
 * For skills of ten levels. ten(Number) passes each level through unchanged and gives 1 to 10,
 * which is how a skill gets one hit per level.
 */
const ten = (value: (level: number) => number): number[] => levels(10, value);
/**
 * The same for skills of five levels. A formula that falls with the level must stay above 0 up to
 * the last one: 30000 - 5000 * level for ht_blastmine ends at 5000.
 */
const five = (value: (level: number) => number): number[] => levels(5, value);

/**
 * Brings the three forms to the one that valueAt reads. The number 2000 becomes { default: 2000 },
 * and the list [6000, 4000, 2000] becomes { 1: 6000, 2: 4000, 3: 2000 }, shifted by one because
 * levels count from 1. A map passes through as the same object, without a copy. An empty list
 * would give an empty map, so that each level took the fallback. The cast is there because
 * Array.isArray does not rule out a readonly array for the type checker.
 */
const levelMap = (values: Values): LevelMap =>
	typeof values === "number"
		? { default: values }
		: Array.isArray(values)
			? Object.fromEntries(values.map((value, at) => [at + 1, value]))
			: (values as LevelMap);

/**
 * Builds a full row from the few values that differ from the usual: no cast time, delay or
 * duration, one hit, and a range of 9 cells. The ?? replaces only what is left out, so a 0 written
 * in a row stays 0. These defaults hold for every aim, so even passive and self skills carry a
 * range of 9 unless their row says otherwise. Changing a default here changes each row that leaves
 * that field out.
 */
const timing = (target: SkillAim, row: Row = {}): SkillTiming => ({
	target,
	cast: levelMap(row.cast ?? 0),
	delay: levelMap(row.delay ?? 0),
	duration: levelMap(row.duration ?? 0),
	hits: levelMap(row.hits ?? 1),
	range: levelMap(row.range ?? 9),
	ignoreDex: false,
});

/**
 * One object shared by nearly all passive skills. Writing to a field through one of them would
 * change the others too, so a passive with a value of its own needs its own timing() call, as
 * tf_double has for its range.
 */
const passive = timing("Passive");
/**
 * Without a row, undefined goes on to timing(), whose default parameter turns it into an empty
 * row; attack() is therefore one hit at 9 cells with no waiting. The next three work in the same
 * way.
 */
const attack = (row?: Row) => timing("Attack", row);
/**
 * Aimed at a cell and not at an actor. The duration in such a row is mostly how long the field
 * stays on the ground.
 */
const ground = (row?: Row) => timing("Ground", row);
/**
 * Aimed at the caster, so a row seldom states a range, and the default of 9 stays in it.
 */
const self = (row?: Row) => timing("Self", row);
/**
 * Aimed at an actor to help it, where attack() is for harming one. al_incagi and al_decagi show
 * the pair.
 */
const support = (row?: Row) => timing("Support", row);
/**
 * Traps differ only in how long they lie, so that is the one argument; all are laid within 3
 * cells. Most lie shorter the higher the level: ht_skidtrap falls from 300000 ms at level 1 to
 * 60000 at level 5. ht_claymoretrap rises instead, from 20000 to 100000, and ht_talkiebox has one
 * number for all levels.
 */
const trap = (duration: Values) => ground({ duration, range: 3 });

/**
 * One object for mg_coldbolt, mg_firebolt and mg_lightningbolt, so an edit here reaches all three.
 * At level 5 it casts for 3500 ms, delays for 1800 ms and strikes with 5 bolts.
 */
const bolt = attack({ cast: ten((level) => 700 * level), delay: ten((level) => 800 + 200 * level), hits: ten(Number) });
/**
 * Shared by the four rg_strip skills. The duration grows from 75000 ms at level 1 to 135000 at
 * level 5, and the range of 1 requires the caster to stand next to the victim.
 */
const strip = attack({ cast: 1000, delay: 1000, duration: five((level) => 60_000 + 15_000 * level), range: 1 });
/**
 * Shared by the four weapon endowments of the sa_ skills. The list is written out because no even
 * step fits it: twenty minutes at levels 1 to 4, then thirty at level 5.
 */
const endow = support({ cast: 3000, duration: [1_200_000, 1_200_000, 1_200_000, 1_200_000, 1_800_000] });
/**
 * Shared by sa_volcano, sa_deluge and sa_violentgale: one minute on the ground per level, five at
 * level 5. sa_landprotector has the same cast and range but a longer duration, and so a row of its
 * own.
 */
const elementalGround = ground({ cast: 5000, duration: five((level) => 60_000 * level), range: 3 });
/**
 * Shared by the four sa_element skills. The duration is a single number, so it holds for any level
 * that is asked for.
 */
const elementalChange = support({ cast: 2000, duration: 1_800_000 });
/**
 * Milliseconds for levels 1 to 10 of wz_meteorstorm, which uses the list twice: as its delay and,
 * with 10000 added for level 11, as its duration. The spread there makes a new array, so this one
 * keeps ten entries, and the delay at level 11 is the reader's fallback.
 */
const METEORS = [2000, 3000, 3000, 4000, 4000, 5000, 5000, 6000, 6000, 7000];

/**
 * The table is computed once as the module loads, so the helpers and shared rows above must stay
 * above it; a const used before its line throws. To add a skill, choose the helper for its aim and
 * state only what differs from the defaults in timing(). For example, sm_endure at level 10 comes
 * to 7000 + 3000 * 10 = 37000 ms. Where a level has no value, leave it out of a map and do not
 * write 0, which the test of this table refuses.
 */
const skills: Record<string, SkillTiming> = {
	nv_basic: passive,
	sm_sword: passive,
	sm_twohand: passive,
	sm_recovery: passive,
	sm_bash: attack({ range: -1 }),
	sm_provoke: attack({ duration: 30_000 }),
	sm_magnum: self({ delay: 2000 }),
	sm_endure: self({ duration: ten((level) => 7000 + 3000 * level) }),
	mg_srecovery: passive,
	mg_sight: self({ duration: 10_000 }),
	mg_napalmbeat: attack({ cast: 500, delay: ten((level) => 1050 - 50 * level) }),
	mg_safetywall: ground({
		cast: [4000, 3500, 3500, 2500, 2000, 1500, 1000, 1000, 1000, 1000],
		duration: ten((level) => 5000 * level),
	}),
	mg_soulstrike: attack({
		cast: 500,
		delay: [1200, 1000, 1400, 1200, 1600, 1400, 1800, 1600, 2000, 1800],
		hits: ten((level) => Math.ceil(level / 2)),
	}),
	mg_coldbolt: bolt,
	mg_frostdiver: attack({ cast: 800, delay: 1500, duration: ten((level) => 2000 + 1000 * level) }),
	mg_stonecurse: attack({ cast: 1000, delay: 2000, duration: ten((level) => 5000 + 1000 * level), range: 2 }),
	mg_fireball: attack({ cast: ten((level) => 1600 - 60 * level), delay: ten((level) => 1600 - 60 * level) }),
	mg_firewall: ground({
		cast: ten((level) => 2150 - 150 * level),
		delay: 1000,
		duration: ten((level) => 4000 + 1000 * level),
	}),
	mg_firebolt: bolt,
	mg_lightningbolt: bolt,
	mg_thunderstorm: ground({ cast: ten((level) => 600 * level), delay: 2000, hits: ten(Number) }),
	al_dp: passive,
	al_demonbane: passive,
	al_ruwach: self({ duration: 10_000 }),
	al_pneuma: ground({ duration: 10_000 }),
	al_teleport: self(),
	al_warp: ground({ cast: 1000, duration: levels(4, (level) => 5000 + 5000 * level) }),
	al_heal: support({ delay: 1000 }),
	al_incagi: support({ cast: 1000, delay: 1000, duration: ten((level) => 40_000 + 20_000 * level) }),
	al_decagi: attack({ cast: 1000, delay: 1000, duration: ten((level) => 30_000 + 10_000 * level) }),
	al_holywater: self({ cast: 1000, delay: 500 }),
	al_crucis: self({ cast: 500, delay: 2000, duration: 60_000 }),
	al_angelus: self({ cast: 500, delay: 3500, duration: ten((level) => 30_000 * level) }),
	al_blessing: support({ duration: ten((level) => 40_000 + 20_000 * level) }),
	al_cure: support({ delay: 1000 }),
	mc_inccarry: passive,
	mc_discount: passive,
	mc_overcharge: passive,
	mc_pushcart: passive,
	mc_identify: self(),
	mc_vending: self(),
	mc_mammonite: attack({ range: -1 }),
	ac_owl: passive,
	ac_vulture: passive,
	ac_concentration: self({ duration: ten((level) => 40_000 + 20_000 * level) }),
	ac_double: attack({ duration: 100, hits: 2, range: -9 }),
	ac_shower: ground({ delay: 1000, range: -9 }),
	tf_double: timing("Passive", { range: -1 }),
	tf_miss: passive,
	tf_steal: attack({ range: 1 }),
	tf_hiding: self({ duration: ten((level) => 30_000 * level) }),
	tf_poison: attack({ duration: ten((level) => 10_000 + 2000 * level), range: -2 }),
	tf_detoxify: support(),
	all_resurrection: support({ cast: [6000, 4000, 2000], delay: { 2: 1000, 3: 2000, 4: 3000 } }),
	kn_spearmastery: passive,
	kn_pierce: attack({ hits: 3, range: -2 }),
	kn_brandishspear: attack({ cast: 700, delay: 1000, range: -2 }),
	kn_spearstab: attack({ range: -4 }),
	kn_spearboomerang: attack({ delay: 1000, range: [3, 5, 7, 9, 11] }),
	kn_twohandquicken: self({ duration: ten((level) => 30_000 * level) }),
	kn_autocounter: self({ duration: five((level) => 400 * level) }),
	kn_bowlingbash: attack({ cast: 700, hits: 2, range: -2 }),
	kn_riding: passive,
	kn_cavaliermastery: passive,
	pr_macemastery: passive,
	pr_impositio: support({ delay: 3000, duration: 60_000 }),
	pr_suffragium: support({ delay: 2000, duration: [30_000, 20_000, 10_000] }),
	pr_aspersio: support({ cast: 1000, delay: 1000, duration: five((level) => 30_000 + 30_000 * level) }),
	pr_benedictio: ground({ delay: 2000, duration: 180_000 }),
	pr_sanctuary: ground({ cast: 5000, delay: 2000, duration: ten((level) => 1000 + 3000 * level) }),
	pr_slowpoison: support({ duration: levels(4, (level) => 10_000 * level) }),
	pr_strecovery: support({ delay: 2000 }),
	pr_kyrie: support({ cast: 2000, delay: 2000, duration: 120_000 }),
	pr_magnificat: self({ cast: 4000, delay: 2000, duration: five((level) => 15_000 + 15_000 * level) }),
	pr_gloria: self({ delay: 2000, duration: five((level) => 5000 + 5000 * level) }),
	pr_lexdivina: attack({ delay: 3000, duration: ten((level) => 25_000 + 3000 * level) }),
	pr_turnundead: attack({ cast: 1000, delay: 3000, range: 5 }),
	pr_lexaeterna: attack({ delay: 3000, duration: 600_000 }),
	pr_magnus: ground({ cast: 10_000, delay: 4000, duration: ten((level) => 4000 + 1000 * level), hits: ten(Number) }),
	wz_firepillar: ground({
		cast: ten((level) => 3300 - 300 * level),
		delay: 1000,
		duration: 30_000,
		hits: ten((level) => 2 + level),
	}),
	wz_sightrasher: self({ cast: 500, delay: 2000 }),
	wz_meteorstorm: ground({
		cast: 15_000,
		delay: METEORS,
		duration: [...METEORS, 10_000],
		hits: [1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 15],
	}),
	wz_jupitel: attack({ cast: ten((level) => 2000 + 500 * level), hits: ten((level) => 2 + level) }),
	wz_lord: ground({ cast: ten((level) => 15_500 - 500 * level), delay: 5000, duration: 4000, hits: -10 }),
	wz_waterball: attack({ cast: five((level) => 1000 * level), hits: [1, 4, 9, 16, 25] }),
	wz_icewall: ground({ duration: ten((level) => 5000 * level) }),
	wz_frostnova: self({
		cast: ten((level) => 6200 - 200 * level),
		delay: 1000,
		duration: ten((level) => 1500 + 1500 * level),
	}),
	wz_stormgust: ground({ cast: ten((level) => 5000 + 1000 * level), delay: 5000, duration: 4600, hits: 10 }),
	wz_earthspike: attack({
		cast: five((level) => 700 * level),
		delay: five((level) => 800 + 200 * level),
		hits: five(Number),
	}),
	wz_heavendrive: ground({ cast: five((level) => 1000 * level), delay: 700, hits: five(Number) }),
	wz_quagmire: ground({ delay: 1000, duration: five((level) => 5000 * level) }),
	wz_estimation: attack(),
	bs_iron: passive,
	bs_steel: passive,
	bs_enchantedstone: passive,
	bs_orideocon: passive,
	bs_dagger: passive,
	bs_sword: passive,
	bs_twohandsword: passive,
	bs_axe: passive,
	bs_mace: passive,
	bs_knuckle: passive,
	bs_spear: passive,
	bs_hiltbinding: passive,
	bs_findingore: passive,
	bs_weaponresearch: passive,
	bs_repairweapon: support({ cast: 5000, range: 2 }),
	bs_skintemper: passive,
	bs_hammerfall: ground({ duration: 5000, range: 1 }),
	bs_adrenaline: self({ duration: five((level) => 30_000 * level) }),
	bs_weaponperfect: self({ duration: five((level) => 10_000 * level) }),
	bs_overthrust: self({ duration: five((level) => 20_000 * level) }),
	bs_maximize: self({ duration: five((level) => 1000 * level) }),
	ht_skidtrap: trap(five((level) => 360_000 - 60_000 * level)),
	ht_landmine: trap(five((level) => 240_000 - 40_000 * level)),
	ht_anklesnare: trap(five((level) => 300_000 - 50_000 * level)),
	ht_shockwave: trap(five((level) => 240_000 - 40_000 * level)),
	ht_sandman: trap(five((level) => 180_000 - 30_000 * level)),
	ht_flasher: trap(five((level) => 180_000 - 30_000 * level)),
	ht_freezingtrap: trap(five((level) => 180_000 - 30_000 * level)),
	ht_blastmine: trap(five((level) => 30_000 - 5000 * level)),
	ht_claymoretrap: trap(five((level) => 20_000 * level)),
	ht_removetrap: timing("Trap", { range: 2 }),

	nv_firstaid: self({ delay: 500 }),
	nv_trickdead: self({ duration: 600_000 }),
	mg_energycoat: self({ cast: 3000, duration: 300_000 }),
	ac_makingarrow: self(),
	ac_chargearrow: attack({ cast: 1500, range: -9 }),
	tf_sprinklesand: attack({ duration: 10_000, range: 1 }),
	tf_throwstone: attack({ delay: 100, range: 7 }),
	mc_cartrevolution: attack({ range: -1 }),
	ht_blitzbeat: attack({ cast: 1500, delay: 1000, hits: five(Number), range: 5 }),
	ht_detecting: ground({ range: levels(4, (level) => 1 + 2 * level) }),
	as_sonicblow: attack({ delay: 2000, hits: 8, range: -1 }),
	as_grimtooth: attack({ range: five((level) => 2 + level) }),
	as_enchantpoison: support({ duration: ten((level) => 15_000 + 15_000 * level), range: 1 }),
	as_venomdust: ground({ duration: ten((level) => 5000 * level), range: 2 }),
	sa_castcancel: self(),
	sa_autospell: self({ cast: 3000, duration: ten((level) => 90_000 + 30_000 * level) }),
	ba_musicalstrike: attack({ cast: 1500, delay: 1000, range: -9 }),
	ba_frostjoker: self({ delay: 4000, duration: 6000 }),
	ba_whistle: self({ delay: 1000, duration: 60_000 }),
	dc_throwarrow: attack({ cast: 1500, delay: 1000, range: -9 }),
	dc_scream: self({ delay: 4000, duration: 5000 }),
	dc_humming: self({ delay: 1000, duration: 60_000 }),
	bd_lullaby: self({ delay: 1000, duration: 60_000 }),
	all_buying_store: self(),

	al_holylight: attack({ cast: 2000 }),
	pr_redemptio: self({ cast: 4000 }),
	wz_sightblaster: self({ cast: 2000, duration: 120_000 }),
	kn_onehand: self({ duration: 300_000 }),
	kn_chargeatk: attack({ cast: 500, range: 14 }),
	mc_loud: self({ duration: 300_000 }),
	bs_greed: self(),
	bs_adrenaline2: self({ cast: 1000, duration: 150_000 }),
	ht_talkiebox: trap(600_000),
	ht_power: attack({ cast: 1500, hits: 2, range: -9 }),
	ht_phantasmic: attack({ cast: 1500, range: -9 }),
	as_poisonreact: self({ duration: ten((level) => 15_000 + 5000 * level) }),
	as_splasher: attack({ cast: 1000, delay: 1000, duration: ten((level) => 4500 + 500 * level), range: 1 }),
	as_venomknife: attack(),
	rg_stealcoin: attack({ range: 1 }),
	rg_backstap: attack({ delay: 500, range: -1 }),
	rg_raid: self(),
	rg_intimidate: attack({ range: -1 }),
	rg_stripweapon: strip,
	rg_stripshield: strip,
	rg_striparmor: strip,
	rg_striphelm: strip,
	rg_closeconfine: attack({ duration: 10_000, range: 2 }),
	cr_autoguard: self({ duration: 300_000 }),
	cr_reflectshield: self({ duration: 300_000 }),
	cr_shrink: self({ duration: 300_000 }),
	cr_defender: self({ duration: 180_000 }),
	cr_shieldcharge: attack({ range: 3 }),
	cr_shieldboomerang: attack({ delay: 700, range: five((level) => 1 + 2 * level) }),
	cr_holycross: attack({ hits: 2, range: -2 }),
	cr_grandcross: self({ cast: 3000, delay: 1500, duration: 900, hits: 3 }),
	cr_devotion: support({
		cast: 3000,
		duration: five((level) => 15_000 + 15_000 * level),
		range: five((level) => 6 + level),
	}),
	cr_providence: support({ cast: 1000, delay: 3000, duration: 180_000 }),
	cr_spearquicken: self({ duration: ten((level) => 30_000 * level) }),
	mo_callspirits: self({ cast: 1000, duration: 600_000 }),
	mo_absorbspirits: support({ cast: 2000 }),
	mo_kitranslation: support({ cast: 2000, delay: 1000 }),
	mo_balkyoung: attack({ delay: 300, range: -1 }),
	mo_investigate: attack({ cast: 1000, delay: 500, range: -2 }),
	mo_fingeroffensive: attack({ cast: five((level) => 800 + 200 * level), delay: 500, hits: five(Number) }),
	mo_chaincombo: self({ hits: 4 }),
	mo_combofinish: self(),
	mo_extremityfist: attack({
		cast: five((level) => 4500 - 500 * level),
		delay: five((level) => 3500 - 500 * level),
		duration: 300_000,
		range: -2,
	}),
	mo_bladestop: self({ duration: five((level) => 10_000 + 10_000 * level) }),
	mo_explosionspirits: self({ duration: 180_000 }),
	mo_steelbody: self({ cast: 5000, duration: five((level) => 30_000 * level) }),
	sa_magicrod: self({ duration: five((level) => 200 + 200 * level) }),
	sa_spellbreaker: attack({ cast: 700 }),
	sa_dispell: support({ cast: 2000 }),
	sa_flamelauncher: endow,
	sa_frostweapon: endow,
	sa_lightningloader: endow,
	sa_seismicweapon: endow,
	sa_volcano: elementalGround,
	sa_deluge: elementalGround,
	sa_violentgale: elementalGround,
	sa_landprotector: ground({ cast: 5000, duration: five((level) => 75_000 + 45_000 * level), range: 3 }),
	sa_elementfire: elementalChange,
	sa_elementwater: elementalChange,
	sa_elementwind: elementalChange,
	sa_elementground: elementalChange,
	am_demonstration: ground({ cast: 1000, delay: 1000, duration: five((level) => 35_000 + 5000 * level) }),
	am_acidterror: attack({ cast: 1000, delay: 1000 }),
	am_potionpitcher: support({ cast: 500, delay: 1000 }),
	am_berserkpitcher: support({ cast: 500, delay: 1000 }),
	am_callhomun: self(),
	am_rest: self(),
	am_resurrecthomun: self({ cast: 3000 }),
	ba_pangvoice: attack({ cast: 2000, duration: 15_000 }),
	dc_winkcharm: attack({ cast: 2000, duration: 10_000 }),
};

/**
 * A pair for Object.fromEntries: "fire" gives the key fire and a path that ends in
 * skills/fire.wav. It is handed straight to map, which also passes the index, so a second
 * parameter added here would receive that number.
 */
const sound = (key: string): [string, string] => [key, `app:///assets/audio/skills/${key}.wav`];

/**
 * One object for all importers. Its skills are the very table above and not a copy, and animations
 * starts empty, so look an animation up at the moment of use and allow for its absence until the
 * effect layer has filled it. Texture names keep both endings, as in "fireorb.bmp.png".
 */
export const skillData: SkillData = {
	textures: {
		magic_target: "magic_target.tga.png",
		ring_yellow: "ring_yellow.tga.png",
		fire_0001: "fire_0001.bmp.png",
		ice_fall_bb: "ice_fall_bb.bmp.png",
		lord_stick_a: "lord_stick_a.bmp.png",
		soul_n: "soul_n.tga.png",
		magic_blue: "magic_blue.tga.png",
		fireorb: "fireorb.bmp.png",
		iceparticle: "iceparticle.bmp.png",
	},
	audio: Object.fromEntries(["begin", "storm", "fire", "ice", "meteor", "lord", "wall", "safety"].map(sound)),
	skills,
	animations: {},
};
