// What comes of using a thing: food gives back, potions drive or steady, scrolls hold a spell, boxes hold something else.

import { RELIEF } from "../../content/words/things";
import type { Ailment } from "./ailments";
import type { Chance, Change } from "./battle";
import { type Goods, goodsNumbered } from "./items";

type Range = readonly [least: number, most: number];

interface Use {
	hp?: Range;
	sp?: Range;
	cures?: readonly Ailment[];
	/** A state by the client's number, and for how long. */
	state?: readonly [status: number, milliseconds: number, change: Change];
	/** Where it carries whoever uses it. */
	to?: "home" | "anywhere";
	/** The spell that it holds, cast by whoever reads it. */
	spell?: readonly [key: string, level: number];
	/** It holds something worth about so much. */
	box?: number;
	/** Everyone about sees it go up, by the client's number for the light. */
	light?: number;
}

const minutes = (count: number): number => count * 60_000;
const haste = (status: number, share: number): Use => ({ state: [status, minutes(30), { haste: share }] });

const OWN: Readonly<Record<number, Use>> = {
	506: { cures: ["poison", "silence", "curse"] },
	601: { to: "anywhere" },
	602: { to: "home" },
	523: { cures: ["curse"] },
	525: { cures: ["poison"] },
	605: { box: 100 },
	606: { box: 800 },
	607: { spell: ["all_resurrection", 1] },
	608: { hp: [99_999, 99_999], sp: [99_999, 99_999] },
	609: { spell: ["mg_firebolt", 3] },
	610: { spell: ["mg_coldbolt", 3] },
	613: { light: 22 },
	614: { spell: ["mg_sight", 1] },
	12016: { state: [41, minutes(5), { swift: 0.3 }] },
	12017: haste(37, 0.1),
	12018: haste(38, 0.15),
	12019: haste(39, 0.2),
	12020: { state: [165, minutes(10), { defShare: 0.2, gearDef: 4 }] },
	12021: { state: [164, minutes(10), { hit: 20 }] },
};

/** What a thing does whose name ends so; `worth` grows more slowly than its price. */
const BY_KIND: Readonly<Record<string, (goods: Goods, worth: number) => Use>> = {
	Tea: (_, worth) => ({ sp: [Math.ceil(worth / 12), Math.ceil(worth / 8)] }),
	Wine: (_, worth) => ({ sp: [Math.ceil(worth / 12), Math.ceil(worth / 8)] }),
	Tonic: (_, worth) => ({ sp: [Math.ceil(worth / 10), Math.ceil(worth / 7)] }),
	Scroll: ({ name }) => ({ spell: [SCROLLS[name.split(" ")[0]!] ?? "al_heal", 5] }),
	Oil: () => ({ state: [279, minutes(10), { gearAtk: 10 }] }),
	Jar: () => ({ state: [265, minutes(10), { mdef: 10 }] }),
	...Object.fromEntries(
		["Box", "Parcel", "Chest", "Gift", "Crate"].map((kind) => [kind, ({ buy }: Goods) => ({ box: buy })]),
	),
};
const SCROLLS: Readonly<Record<string, string>> = {
	Ember: "mg_firebolt",
	Rime: "mg_coldbolt",
	Storm: "mg_lightningbolt",
	Stone: "mg_stonecurse",
	Tide: "mg_frostdiver",
	Dusk: "mg_soulstrike",
	Dawn: "al_blessing",
};

function relief(id: number): Use | undefined {
	const told = RELIEF[id];
	if (!told) return undefined;
	const [leastHp, mostHp, leastSp = 0, mostSp = 0] = told;
	return { hp: [leastHp, mostHp], sp: [leastSp, mostSp] };
}

function food(goods: Goods): Use {
	const worth = 7 * goods.buy ** 0.55;
	const kind = BY_KIND[goods.name.split(" ").at(-1)!];
	return kind ? kind(goods, worth) : { hp: [Math.round(worth * 0.9), Math.round(worth * 1.1)] };
}

/** Nothing for what can't be used. */
export const useOf = (goods: Goods | undefined): Use | undefined =>
	goods?.type === "usable" ? (OWN[goods.id] ?? relief(goods.id) ?? food(goods)) : undefined;

const PRESENTS = [...goodsNumbered.values()].filter(({ type, buy }) => buy && (type === "usable" || type === "etc"));

/** Something worth from half of it to a little more. */
export function unpacked(worth: number, chance: Chance): Goods {
	const fitting = PRESENTS.filter(({ buy }) => buy >= worth / 2 && buy <= worth * 1.3);
	return fitting[Math.floor(chance() * fitting.length)] ?? PRESENTS[0]!;
}
