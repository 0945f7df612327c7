// Which of the drawn animations shows a skill that no recipe describes.

/** Skills that fall on their victim as bolts, and of what. */
export const skillBolts: ReadonlyMap<string, "fire" | "ice" | "lightning" | "soul"> = new Map([
	["mg_firebolt", "fire"],
	["mg_coldbolt", "ice"],
	["mg_lightningbolt", "lightning"],
	["wz_jupitel", "lightning"],
	["mg_soulstrike", "soul"],
]);

/** Animation to the skills that it shows. */
const SHOWS: Readonly<Record<string, string>> = {
	ac_concentration: "ac_concentration",
	adrenaline: "bs_adrenaline bs_adrenaline2 am_berserkpitcher",
	angel: "al_blessing dc_winkcharm",
	angelus: "al_angelus",
	arrowshot: "ac_double ac_shower ac_chargearrow ht_power ht_phantasmic dc_throwarrow",
	aspersio: "pr_aspersio",
	benedictio: "al_holywater pr_benedictio",
	black_hammerfall: "bs_hammerfall",
	blastmine: "ht_blastmine",
	bowling: "kn_bowlingbash",
	brandish: "kn_brandishspear",
	cartrevolution: "mc_cartrevolution",
	claymore: "ht_claymoretrap",
	concentration: "al_incagi sm_endure kn_autocounter rg_closeconfine mo_bladestop",
	crashearth: "wz_heavendrive",
	cure: "al_cure am_potionpitcher nv_firstaid",
	defense: "mo_steelbody",
	deffender: "cr_defender",
	detoxication: "pr_slowpoison tf_detoxify",
	devotion: "cr_devotion",
	earthhit: "wz_earthspike tf_sprinklesand tf_throwstone",
	enc_earth: "sa_seismicweapon sa_elementground",
	enc_fire: "sa_flamelauncher sa_elementfire",
	enc_ice: "sa_frostweapon sa_elementwater",
	enc_wind: "sa_lightningloader sa_elementwind",
	energycoat: "mg_energycoat",
	fire: "wz_sightrasher wz_sightblaster sa_volcano",
	firehit1: "mg_fireball sm_magnum mo_explosionspirits",
	firepillarbomb: "wz_firepillar",
	firewall: "mg_firewall am_demonstration",
	freeze: "wz_frostnova ht_freezingtrap ba_frostjoker",
	gloria: "pr_gloria",
	hit: "sm_bash mc_mammonite mo_chaincombo",
	holy_cross: "cr_holycross cr_grandcross",
	holyhit: "al_crucis al_holylight pr_turnundead ht_flasher sa_spellbreaker mo_extremityfist",
	icecrash: "mg_frostdiver wz_icewall",
	impositio: "pr_impositio",
	invenom: "as_grimtooth as_enchantpoison",
	kyrie: "pr_kyrie cr_autoguard cr_reflectshield cr_shrink am_cp_shield am_cp_armor am_cp_helm",
	landmine: "ht_landmine ht_anklesnare ht_skidtrap ht_talkiebox",
	lexaeterna: "pr_lexaeterna",
	lexdivina: "pr_lexdivina",
	lord: "wz_lord",
	loud: "mc_loud",
	magical:
		"al_teleport al_warp ht_detecting rg_intimidate bs_greed sa_magicrod sa_autospell mo_callspirits mo_absorbspirits mo_kitranslation",
	magician_safe: "mg_safetywall sa_landprotector",
	magnificat: "pr_magnificat",
	magnus: "pr_magnus",
	maximizepower: "bs_overthrust bs_maximize",
	meteor1: "wz_meteorstorm",
	note_1: "ba_musicalstrike ba_pangvoice",
	pierce: "kn_pierce kn_chargeatk rg_backstap mo_investigate",
	pneuma1: "al_pneuma",
	pneuma2: "wz_waterball sa_deluge",
	poisonreact: "as_poisonreact",
	pong: "mo_fingeroffensive",
	providence: "cr_providence",
	provoke: "al_decagi sm_provoke",
	quagmire: "wz_quagmire",
	recovery: "pr_strecovery sa_dispell",
	repairweapon: "bs_repairweapon",
	resurrection: "pr_redemptio all_resurrection am_resurrecthomun",
	sanctuary: "pr_sanctuary",
	sandman: "ht_sandman",
	shield_charge: "cr_shieldcharge cr_shieldboomerang",
	shockwave: "ht_shockwave",
	sonicblow: "as_sonicblow rg_raid",
	spearboomerang: "kn_spearboomerang",
	spearstab: "kn_spearstab",
	steal_coin: "tf_steal rg_stealcoin",
	stonecurse: "mg_stonecurse",
	stormgust: "wz_stormgust",
	strip_armor: "rg_striparmor",
	strip_helm: "rg_striphelm",
	strip_shield: "rg_stripshield",
	strip_weapon: "rg_stripweapon",
	stun: "dc_scream",
	suffragium_min: "pr_suffragium",
	thief_invenom: "tf_poison as_venomknife",
	thunderstorm: "mg_thunderstorm",
	twohand: "kn_twohandquicken kn_onehand cr_spearquicken",
	venomdust: "as_venomdust am_acidterror",
	venomsplasher: "as_splasher",
	weaponperfection: "bs_weaponperfect am_cp_weapon",
	windhit: "ht_blitzbeat sa_violentgale mo_balkyoung",
	연환: "mo_combofinish",
};

/**
 * Turns SHOWS round, from animation to skills into skill to animation, so that a lookup by skill
 * code needs no search. The row "al_blessing dc_winkcharm" under angel becomes two entries,
 * al_blessing and dc_winkcharm, which both lead to angel. Codes in a row must stand exactly one
 * space apart, because a second space would add an entry with an empty code. A skill belongs in
 * one row: if a code stood in two, the Map would keep the later one. The Map is built once, when
 * the module loads.
 */
const animations = new Map(
	Object.entries(SHOWS).flatMap(([animation, skills]) => skills.split(" ").map((skill) => [skill, animation] as const)),
);

/** Songs and dances that have no picture of their own. */
const SINGS = /^(ba|bd|dc)_/;

/** The animation for a skill's code, of those that there are. */
export function skillAnimation(code: string, drawn: Readonly<Record<string, unknown>>): string {
	// Undefined for a skill that SHOWS does not list, which then goes to the fallbacks below. The
	// codes in skillBolts are among these: mg_firebolt has no row in SHOWS, so this function
	// answers "magical" for it, and a caller that wants the bolt has to look in skillBolts itself.
	const own = animations.get(code);
	// A listed animation counts only if drawn has a key of that name; the value under the key is
	// not looked at. So ba_frostjoker gives "freeze" where that is drawn and "note_1" where it is
	// not, since the prefix is tested only after this line. An unlisted ba_whistle gives "note_1"
	// at once. The two fallback names are returned without a look into drawn.
	if (own && Object.hasOwn(drawn, own)) return own;
	return SINGS.test(code) ? "note_1" : "magical";
}
