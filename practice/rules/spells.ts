// What skills do when they are used. How long they take, last and reach stands in the client's table of timings.

import type { Ailment } from "./ailments";
import type { Change } from "./battle";

/** The client colours the light of a cast by these. */
const ELEMENT = { water: 1, earth: 2, fire: 3, wind: 4, poison: 5, holy: 6, shadow: 7, ghost: 8 } as const;

type ByLevel<T = number> = (level: number) => T;

/** What lies on the ground for a while, by the class with which the client draws it. */
interface Field {
	unit: number;
	/** Cells in every direction about the middle; a wall stands across the caster's way. */
	size: ByLevel | "wall";
	/** Milliseconds from one effect to the next. */
	every: number;
	/** After so many effects it is used up. */
	charges?: ByLevel;
	/** It does good to players, and nothing to creatures. */
	kind?: true;
	/** Sprung by whoever comes so near, it strikes all within the radius, and may throw them away by so many cells. */
	trap?: number;
	throws?: ByLevel;
}

export interface Power {
	element?: keyof typeof ELEMENT;
	/** Strength of one hit, as a share of a plain one. */
	blow?: ByLevel;
	magic?: true;
	/** Cells around the target, the place or the caster in which everyone is hit. */
	radius?: number;
	/** It comes down again and again, so many milliseconds apart, as often as it has hits. */
	storm?: number;
	/** What may befall those whom it hits. */
	afflicts?: readonly [what: Ailment, chance: ByLevel];
	heals?: (level: number, int: number, baseLevel: number) => number;
	/** A state that lasts, by the client's number for it. */
	state?: readonly [number: number, change: ByLevel<Change>];
	/** The state is for every player about the caster. */
	shared?: true;
	cures?: readonly Ailment[];
	field?: Field;
	zeny?: ByLevel;
	/** Strength that it takes from whoever does it. */
	hp?: number;
	/** Used up with each use. */
	item?: number;
	/** Only with one of these in the hand. */
	with?: readonly string[];
	/** Blows don't disturb it. */
	steady?: true;
}

export const elementOf = ({ element }: Power): number => (element ? ELEMENT[element] : 0);

const [RED_GEMSTONE, BLUE_GEMSTONE] = [716, 717];
const always = () => 1;
const upTo =
	(top: number, from = 0): ByLevel =>
	(level) =>
		from + ((top - from) * level) / 10;

const SPEARS = ["spear", "twohand_spear"];
const BOWS = ["bow"];
const AXES_AND_MACES = ["axe", "twohand_axe", "mace"];

const trap = (unit: number): Field => ({ unit, size: () => 0, every: 100, charges: always, trap: 1 });
const enchanted: ByLevel<Change> = (level) => ({ gearAtk: 8 * level });
const bolt = (element: Power["element"]): Power => ({ element, blow: always, magic: true });
/** What comes of it is no blow, no healing and no state. */
const special: Power = {};

const POWERS: Record<string, Power> = {
	nv_firstaid: { heals: () => 5 },
	we_male: {},
	we_female: {},
	we_callpartner: {},

	sm_bash: { blow: (level) => 1 + 0.3 * level, afflicts: ["stun", (level) => (level > 5 ? 0.05 * (level - 5) : 0)] },
	sm_provoke: { state: [0, (level) => ({ atkShare: 0.02 + 0.03 * level, defShare: -0.05 - 0.05 * level })] },
	sm_magnum: { element: "fire", hp: 15, blow: (level) => 1 + 0.2 * level, radius: 2 },
	sm_endure: { state: [1, (level) => ({ mdef: level, vit: level })] },

	mg_sight: special,
	mg_napalmbeat: { element: "ghost", blow: (level) => 0.7 + 0.1 * level, magic: true, radius: 1 },
	mg_safetywall: {
		element: "holy",
		item: BLUE_GEMSTONE,
		field: { unit: 126, size: () => 0, every: 1000, charges: (level) => level + 1 },
	},
	mg_soulstrike: bolt("ghost"),
	mg_coldbolt: bolt("water"),
	mg_frostdiver: {
		element: "water",
		blow: (level) => 1 + 0.1 * level,
		magic: true,
		afflicts: ["freeze", (level) => 0.35 + 0.03 * level],
	},
	mg_stonecurse: { element: "earth", afflicts: ["stone", (level) => 0.2 + 0.06 * level] },
	mg_firebolt: bolt("fire"),
	mg_fireball: { element: "fire", blow: (level) => 0.7 + 0.1 * level, magic: true, radius: 2 },
	mg_firewall: {
		element: "fire",
		blow: () => 0.5,
		magic: true,
		field: { unit: 127, size: "wall", every: 300, charges: (level) => level + 2 },
	},
	mg_lightningbolt: bolt("wind"),
	mg_thunderstorm: { element: "wind", blow: () => 0.8, magic: true, radius: 2, storm: 200 },

	ac_concentration: { state: [3, (level) => ({ agi: 2 + level, dex: 2 + level })] },
	ac_double: { blow: (level) => 0.9 + 0.1 * level, with: BOWS },
	ac_shower: { blow: (level) => 0.75 + 0.05 * level, radius: 2, with: BOWS },

	al_ruwach: special,
	al_teleport: special,
	al_warp: { item: BLUE_GEMSTONE },
	al_heal: {
		element: "holy",
		heals: (level, int, baseLevel) => Math.floor((baseLevel + int) / 8) * (4 + 8 * level),
	},
	al_incagi: { state: [12, (level) => ({ agi: 2 + level, swift: 0.25 })] },
	al_decagi: { state: [13, (level) => ({ agi: -2 - level, swift: -0.33, haste: -0.02 * level })] },
	al_cure: { cures: ["silence", "curse"] },
	al_angelus: { element: "holy", state: [9, (level) => ({ defShare: 0.05 * level, vit: level })], shared: true },
	al_blessing: { element: "holy", state: [10, (level) => ({ str: level, int: level, dex: level })] },

	mc_identify: special,
	mc_vending: special,
	mc_mammonite: { blow: (level) => 1 + 0.5 * level, zeny: (level) => 100 * level },
	mc_cartrevolution: { blow: () => 1.5, radius: 1 },

	tf_steal: special,
	tf_hiding: special,
	tf_poison: { element: "poison", blow: (level) => 1 + 0.1 * level, afflicts: ["poison", upTo(0.6, 0.1)] },
	tf_detoxify: { cures: ["poison"] },

	kn_pierce: { blow: (level) => 1 + 0.1 * level, with: SPEARS },
	kn_spearstab: { blow: (level) => 1 + 0.2 * level, with: SPEARS },
	kn_spearboomerang: { blow: (level) => 1 + 0.5 * level, with: SPEARS },
	kn_brandishspear: { blow: (level) => 1 + 0.2 * level, radius: 2, with: SPEARS },
	kn_twohandquicken: { state: [2, () => ({ haste: 0.4 })], with: ["twohand_sword"] },
	kn_bowlingbash: { blow: (level) => 1 + 0.2 * level, radius: 1 },

	pr_impositio: { element: "holy", state: [15, (level) => ({ gearAtk: 5 * level })] },
	pr_kyrie: { element: "holy", state: [19, () => ({})] },
	pr_magnificat: { element: "holy", state: [20, () => ({})], shared: true },
	pr_gloria: { state: [21, () => ({ luk: 30 })], shared: true },
	pr_strecovery: { cures: ["stone", "freeze", "stun", "sleep"] },
	pr_lexaeterna: { element: "holy", state: [22, () => ({})] },
	pr_turnundead: { element: "holy" },
	pr_sanctuary: {
		element: "holy",
		item: BLUE_GEMSTONE,
		heals: (level) => Math.min(777, 100 * level),
		field: { unit: 131, size: () => 2, every: 1000, charges: (level) => 4 * level },
	},
	pr_magnus: {
		element: "holy",
		item: BLUE_GEMSTONE,
		blow: always,
		magic: true,
		field: { unit: 132, size: () => 3, every: 3000 },
	},
	all_resurrection: { element: "holy", item: BLUE_GEMSTONE },

	wz_estimation: special,
	wz_firepillar: {
		element: "fire",
		item: BLUE_GEMSTONE,
		blow: () => 0.6,
		magic: true,
		field: { unit: 135, size: () => 0, every: 200, charges: always },
	},
	wz_sightrasher: { element: "fire", blow: (level) => 1 + 0.2 * level, magic: true, radius: 4 },
	wz_meteorstorm: {
		element: "fire",
		blow: (level) => 1 + 0.25 * level,
		magic: true,
		radius: 3,
		storm: 700,
		afflicts: ["stun", (level) => 0.03 * level],
	},
	wz_jupitel: bolt("wind"),
	wz_lord: { element: "wind", blow: (level) => 0.35 + 0.05 * level, magic: true, radius: 5, storm: 400 },
	// The more balls, the smaller: together they hit as hard as the other great spells.
	wz_waterball: { element: "water", blow: (level) => 0.25 + 1 / level, magic: true },
	wz_icewall: { element: "water", field: { unit: 141, size: "wall", every: 1000 } },
	wz_frostnova: {
		element: "water",
		blow: (level) => 0.7 + 0.08 * level,
		magic: true,
		radius: 2,
		afflicts: ["freeze", (level) => 0.33 + 0.05 * level],
	},
	wz_stormgust: {
		element: "water",
		blow: (level) => 0.6 + 0.12 * level,
		magic: true,
		radius: 5,
		storm: 450,
		afflicts: ["freeze", () => 0.15],
	},
	wz_earthspike: bolt("earth"),
	wz_heavendrive: { element: "earth", blow: always, magic: true, radius: 2 },
	wz_quagmire: {
		element: "earth",
		state: [8, (level) => ({ agi: -5 * level, dex: -5 * level, swift: -0.4 })],
		field: { unit: 142, size: () => 2, every: 500 },
	},

	bs_repairweapon: special,
	bs_hammerfall: { radius: 2, afflicts: ["stun", (level) => 0.2 + 0.1 * level], with: AXES_AND_MACES },
	bs_adrenaline: { state: [23, () => ({ haste: 0.35 })], shared: true, with: AXES_AND_MACES },
	bs_weaponperfect: { state: [24, () => ({ hit: 50 })], shared: true },
	bs_overthrust: { state: [25, (level) => ({ atkShare: 0.05 * level })], shared: true },
	bs_maximize: { state: [26, () => ({ gearAtk: 15 })] },

	as_sonicblow: {
		blow: (level) => (3 + 0.5 * level) / 8,
		afflicts: ["stun", (level) => 0.1 + 0.02 * level],
		with: ["katar"],
	},
	as_grimtooth: { blow: (level) => 1 + 0.2 * level, radius: 1, with: ["katar"] },
	as_enchantpoison: { element: "poison", state: [6, (level) => ({ gearAtk: 3 * level })] },
	as_venomdust: {
		element: "poison",
		item: RED_GEMSTONE,
		afflicts: ["poison", always],
		field: { unit: 146, size: () => 1, every: 1000 },
	},

	ht_blitzbeat: { blow: () => 0.6, radius: 1 },
	ht_detecting: special,
	ht_skidtrap: { blow: () => 0.2, field: { ...trap(144), throws: (level) => 3 + level } },
	ht_landmine: {
		element: "earth",
		blow: (level) => 1.5 + 0.3 * level,
		afflicts: ["stun", (level) => 0.1 + 0.05 * level],
		field: trap(147),
	},
	ht_anklesnare: { blow: () => 0.2, afflicts: ["stun", always], field: trap(145) },
	ht_flasher: { blow: () => 0.2, radius: 1, afflicts: ["stun", (level) => 0.4 + 0.1 * level], field: trap(150) },
	ht_sandman: { blow: () => 0.2, radius: 2, afflicts: ["sleep", (level) => 0.4 + 0.1 * level], field: trap(149) },
	ht_freezingtrap: {
		element: "water",
		blow: (level) => 0.5 + 0.2 * level,
		radius: 1,
		afflicts: ["freeze", (level) => 0.4 + 0.1 * level],
		field: trap(151),
	},
	ht_blastmine: { element: "wind", blow: (level) => 2 + 0.4 * level, radius: 1, field: trap(143) },
	ht_claymoretrap: { element: "fire", blow: (level) => 2.5 + 0.5 * level, radius: 2, field: trap(152) },
	ht_removetrap: special,

	mo_callspirits: special,
	mo_absorbspirits: special,
	mo_fingeroffensive: { blow: (level) => 1.2 + 0.2 * level },
	mo_investigate: { blow: (level) => 1.5 + 0.5 * level },
	mo_explosionspirits: { state: [86, (level) => ({ crit: 75 + 25 * level })] },
	mo_steelbody: { state: [87, (level) => ({ gearDef: 30 + 10 * level, mdef: 90, haste: -0.25, swift: -0.25 })] },
	mo_extremityfist: { blow: (level) => 4 + level },

	sa_castcancel: special,
	sa_autospell: special,
	sa_flamelauncher: { element: "fire", state: [90, enchanted] },
	sa_frostweapon: { element: "water", state: [91, enchanted] },
	sa_lightningloader: { element: "wind", state: [92, enchanted] },
	sa_seismicweapon: { element: "earth", state: [93, enchanted] },
	sa_volcano: {
		element: "fire",
		state: [215, (level) => ({ gearAtk: 10 * level, matkShare: 0.04 * level })],
		field: { unit: 154, size: () => 3, every: 1000, kind: true },
	},
	sa_deluge: {
		element: "water",
		state: [214, (level) => ({ hp: 100 * level, sp: 20 * level })],
		field: { unit: 155, size: () => 3, every: 1000, kind: true },
	},
	sa_violentgale: {
		element: "wind",
		state: [179, (level) => ({ flee: 3 * level, haste: 0.03 * level })],
		field: { unit: 156, size: () => 3, every: 1000, kind: true },
	},
	sa_dispell: special,

	am_callhomun: special,
	am_rest: special,
	am_resurrecthomun: special,

	ba_musicalstrike: { blow: (level) => 1 + 0.4 * level, with: ["instrument"] },
	ba_frostjoker: { radius: 7, afflicts: ["freeze", (level) => 0.15 + 0.05 * level] },
	ba_whistle: {
		state: [70, (level) => ({ flee: 3 * level })],
		field: { unit: 165, size: () => 3, every: 1000 },
		with: ["instrument"],
	},
	dc_throwarrow: { blow: (level) => 1 + 0.4 * level, with: ["whip"] },
	dc_scream: { radius: 7, afflicts: ["stun", (level) => 0.15 + 0.05 * level] },
	dc_humming: {
		state: [74, (level) => ({ hit: 4 * level })],
		field: { unit: 172, size: () => 3, every: 1000 },
		with: ["whip"],
	},
	bd_lullaby: {
		afflicts: ["sleep", () => 0.3],
		field: { unit: 158, size: () => 3, every: 3000 },
		with: ["instrument", "whip"],
	},
};

export const powers: ReadonlyMap<string, Power> = new Map(Object.entries(POWERS));
