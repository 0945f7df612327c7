// What the character list tells of a character. The world works its own values out; these are for the list only.

import { type CharacterRecord, STATS, type Stat } from "../data/character-record";
import { worldNames } from "../data/warps";
import { withoutGat } from "../net/wire";
import { entryOf } from "../shell/entry-of";

/** What a new character has, where the gateway says nothing. Of life and money one may really have none. */
const NEW_CHARACTER = { stat: 9, hp: 140, sp: 11, zeny: 500 };
const SOUTH_GATE = "prt_fild08";
const CAPITAL = "dovezave";

interface CharacterFacts {
	stats: Record<Stat, number>;
	baseLv: number;
	jobLv: number;
	hp: string;
	sp: string;
	zeny: string;
	place: string;
	outside: boolean;
	combat: Record<"atk" | "def" | "hit" | "matk" | "flee" | "crit", string>;
}

function placeName(location: string | undefined): string {
	const map = withoutGat(location ?? "") || CAPITAL;
	if (map === SOUTH_GATE) return "South Gate";
	if (map === CAPITAL) return "Dovezave";
	return entryOf(worldNames, map) ?? map;
}

export function factsOf(record: CharacterRecord): CharacterFacts {
	const stats = Object.fromEntries(
		STATS.map((stat) => [stat, record[stat] || record.stats?.[stat] || NEW_CHARACTER.stat]),
	) as Record<Stat, number>;
	const baseLv = record.baseLv || 1;
	const { str, agi, vit, int, dex, luk } = stats;
	const of = (now: number | undefined, most: number | undefined, fresh: number): string =>
		`${now ?? fresh} / ${most || fresh}`;
	return {
		stats,
		baseLv,
		jobLv: record.jobLv || 1,
		hp: of(record.hp, record.maxHp, NEW_CHARACTER.hp),
		sp: of(record.sp, record.maxSp, NEW_CHARACTER.sp),
		zeny: `${record.zeny ?? NEW_CHARACTER.zeny} Z`,
		place: placeName(record.location),
		outside: withoutGat(record.location ?? "") === SOUTH_GATE,
		combat: {
			atk: `ATK : ${Math.floor(str * 1.5) + Math.floor(dex * 0.5)} + 0`,
			def: `DEF : ${Math.floor(vit * 0.8)} + 0`,
			hit: `HIT : ${dex + baseLv}`,
			matk: `MATK: ${int} ~ ${int}`,
			flee: `FLEE: ${agi + baseLv}`,
			crit: `CRIT: ${Math.floor(luk * 0.3) + 1}`,
		},
	};
}
