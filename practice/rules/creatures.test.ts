/*
 * Pits a simulated swordman against each breed of level 7 or more that is no chief, and checks
 * what share of his HP the fight costs. `cost` raises him to the creature's level, dresses him in
 * the best shop goods and weighs both sides by `usualBlow`, so no chance is involved. Changes to
 * breeds, wares, level tables or battle formulas can all tip the result.
 */
import { expect, it } from "vitest";
import { WARES } from "../../content/words/townsfolk";
import { playerFighter, usualBlow } from "./battle";
import { breedFighter, breedNamed } from "./creatures";
import { type Goods, goodsNamed } from "./items";
import { baseExpAt, type Growing, grow, maxHp, raiseStat } from "./levels";

const SWORDMAN = 1;
const SWORDS = ["dagger", "sword"];
const sold = Object.values(WARES).flat().map(goodsNamed);

/** The best of what the shops sell to a fighter of this level. */
const best = (level: number, fits: (goods: Goods) => boolean, value: "atk" | "def"): number =>
	Math.max(
		...sold.filter((goods) => fits(goods) && (goods.equipLevelMin ?? 0) <= level).map((goods) => goods[value] ?? 0),
	);

/** What share of their strength a fighter loses to a creature of the same level, in plain blows. */
function cost(name: string): number {
	const breed = breedNamed.get(name)!;
	const { level } = breed;
	const stats = { str: 9, agi: 5, vit: 5, int: 1, dex: 5, luk: 5 };
	const one: Growing = {
		job: SWORDMAN,
		baseLv: 1,
		jobLv: 1,
		baseExp: 0,
		jobExp: 0,
		statusPoints: 0,
		skillPoints: 0,
		stats,
	};
	// Ends only because `grow` raises `baseLv` when given the experience of that level.
	while (one.baseLv < level) grow(one, baseExpAt(one.baseLv), 0);
	// `map` tries all five raises before `some` looks, so strength gets two tries a round; a round
	// without any success ends it. The raises count below only if made in place, since `stats` is
	// the object inside `one`.
	while ((["str", "agi", "str", "vit", "dex"] as const).map((stat) => raiseStat(one, stat)).some(Boolean));
	const atk = best(level, ({ weaponType = "" }) => SWORDS.includes(weaponType), "atk");
	const def = ["armor", "shield", "shoes", "garment"]
		.map((place) => best(level, ({ type }) => type === place, "def"))
		.reduce((sum, one) => sum + one, 0);
	const [player, creature] = [playerFighter(stats, level, atk, def), breedFighter(breed)];
	// Comes out as the number of the creature's blows: 4 player blows at 800 ms against a rhythm
	// of 1600 make 2.
	const seconds = (Math.ceil(breed.hp / usualBlow(player, creature)) * player.rhythm) / breed.rhythm;
	return (seconds * usualBlow(creature, player)) / maxHp(level < 10 ? 0 : SWORDMAN, level, stats.vit);
}

/** The first creatures are gentler, and chiefs are for several. */
const fights = [...breedNamed.values()].filter(({ level, chief }) => level >= 7 && !chief);

it("a fair fight costs about a third of one's strength, at every level", () => {
	const costs = fights.map(({ name, level }) => [`${name} (${level})`, cost(name)] as const);
	expect(costs.filter(([, share]) => share < 0.2 || share > 0.5)).toEqual([]);
	const usual = costs.reduce((sum, [, share]) => sum + share, 0) / costs.length;
	expect(usual).toBeGreaterThan(0.28);
	expect(usual).toBeLessThan(0.4);
});
