// Old gear on which creatures have sat for a long time: nobody can say what it is, and some of it is broken.

import type { Item } from "../people";
import type { Chance } from "./battle";
import { goodsNumbered, isGear } from "./items";

const LEFT_BEHIND = 0.02;
const BROKEN = 0.3;
/** What a piece may be worth for each level of who had it. */
const WORTH = 600;

const gear = [...goodsNumbered.values()].filter((goods) => isGear(goods) && goods.buy);

export function findOn(level: number, chance: Chance): Item | undefined {
	if (chance() >= LEFT_BEHIND) return undefined;
	const fitting = gear.filter(({ buy, equipLevelMin = 0 }) => buy <= level * WORTH && equipLevelMin <= level + 5);
	const found = fitting[Math.floor(chance() * fitting.length)];
	return (
		found && { id: found.id, amount: 1, worn: 0, unidentified: true, ...(chance() < BROKEN ? { damaged: true } : {}) }
	);
}
