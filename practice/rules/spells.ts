// What skills do when they are used. What stands neither here nor among the passive ones is still being studied.

import type { Stat } from "../../src/data/character-record";

export interface Power {
	/** Milliseconds of casting, and until the next skill. */
	cast?: (level: number) => number;
	delay?: (level: number) => number;
	/** Strength of one hit, as a share of a plain one. */
	blow?: (level: number) => number;
	magic?: boolean;
	hits?: (level: number) => number;
	/** Cells around the target that are hit, too. */
	radius?: number;
	heals?: (level: number, int: number, baseLevel: number) => number;
	zeny?: (level: number) => number;
	/** A state that lasts, by the client's number for it. */
	state?: { number: number; lasts: (level: number) => number; stats: (level: number) => Partial<Record<Stat, number>> };
}

const seconds = (count: number) => () => count * 1000;
const bolt: Power = {
	cast: (level) => 700 * level,
	delay: (level) => 800 + 200 * level,
	blow: () => 1,
	magic: true,
	hits: (level) => level,
};

export const powers = new Map<string, Power>(
	Object.entries({
		nv_firstaid: { heals: () => 5 },
		sm_bash: { blow: (level) => 1 + 0.3 * level },
		sm_magnum: { blow: (level) => 1 + 0.2 * level, radius: 2, delay: seconds(2) },
		sm_endure: { state: { number: 1, lasts: (level) => 7000 + 3000 * level, stats: (level) => ({ vit: level }) } },
		mg_napalmbeat: {
			cast: seconds(0.5),
			delay: seconds(1),
			blow: (level) => 0.7 + 0.1 * level,
			magic: true,
			radius: 1,
		},
		mg_soulstrike: {
			cast: seconds(0.5),
			delay: seconds(1.4),
			blow: () => 1,
			magic: true,
			hits: (level) => Math.ceil(level / 2),
		},
		mg_coldbolt: bolt,
		mg_firebolt: bolt,
		mg_lightningbolt: bolt,
		mg_frostdiver: { cast: seconds(0.8), delay: seconds(1.5), blow: (level) => 1 + 0.1 * level, magic: true },
		mg_fireball: {
			cast: seconds(1.5),
			delay: seconds(1.5),
			blow: (level) => 0.7 + 0.1 * level,
			magic: true,
			radius: 2,
		},
		mg_thunderstorm: {
			cast: (level) => 1000 * level,
			delay: seconds(2),
			blow: () => 0.8,
			magic: true,
			hits: (level) => level,
			radius: 2,
		},
		ac_double: { blow: (level) => 0.9 + 0.1 * level, hits: () => 2 },
		ac_shower: { blow: (level) => 0.75 + 0.05 * level, radius: 2, delay: seconds(1) },
		ac_concentration: {
			state: {
				number: 3,
				lasts: (level) => 40_000 + 20_000 * level,
				stats: (level) => ({ agi: 2 + level, dex: 2 + level }),
			},
		},
		al_heal: {
			delay: seconds(1),
			heals: (level, int, baseLevel) => Math.floor((baseLevel + int) / 8) * (4 + 8 * level),
		},
		al_incagi: {
			cast: seconds(1),
			delay: seconds(1),
			state: { number: 12, lasts: (level) => 40_000 + 20_000 * level, stats: (level) => ({ agi: 2 + level }) },
		},
		al_angelus: {
			cast: seconds(0.5),
			delay: seconds(3.5),
			state: { number: 9, lasts: (level) => 30_000 * level, stats: (level) => ({ vit: level }) },
		},
		al_blessing: {
			state: {
				number: 10,
				lasts: (level) => 40_000 + 20_000 * level,
				stats: (level) => ({ str: level, int: level, dex: level }),
			},
		},
		mc_mammonite: { blow: (level) => 1 + 0.5 * level, zeny: (level) => 100 * level },
		tf_poison: { blow: (level) => 1 + 0.1 * level },
	} satisfies Record<string, Power>),
);
