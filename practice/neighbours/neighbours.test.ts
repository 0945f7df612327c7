// That the neighbours can stand, wear, sell, say and write everything that is told of them.

import { expect, it } from "vitest";
import { WARES } from "../../content/words/townsfolk";
import { companions } from "../../src/data/companions";
import { limits } from "../packets";
import type { Character } from "../people";
import { newCharacter, START } from "../rules/character";
import { breedNamed } from "../rules/creatures";
import { goodsNamed, goodsNumbered, mayWear } from "../rules/items";
import { bargain } from "../rules/knowledge";
import { baseExpAt, grow, statCost } from "../rules/levels";
import { describedWorld, distance, groundOf } from "../world/place";
import { PRESENT, whereabouts } from "./manners";
import { GUILD, NEIGHBOURS, type Neighbour, type Things } from "./neighbours";

const maps = describedWorld()!;
const HOURS = Array.from({ length: 24 }, (_, hour) => hour);
const LONGEST_PLACE = Object.values(maps)
	.map(({ name }) => name)
	.sort((one, other) => other.length - one.length)[0]!;

/** The cleverest merchant there can be. */
const clever = bargain({
	skills: [["mc_discount", 10] as const, ["mc_overcharge", 10] as const],
} as unknown as Character);

const bytes = (text: string): number => new TextEncoder().encode(text).length;
const worth = (things: Things): number =>
	Object.entries(things).reduce((sum, [name, amount]) => sum + goodsNamed(name).buy * amount, 0);
const linesOf = ({ sayings, answers, never }: Neighbour): string[] =>
	[...sayings, ...Object.values(answers).flat(), ...Object.values(never)].map((line) =>
		typeof line === "string" ? line : line.says,
	);

/** What is wrong with somebody. */
function faultsOf(who: Neighbour): string[] {
	// Faults are gathered instead of thrown, so one run lists everything wrong with all the
	// neighbours at once.
	const faults: string[] = [];
	const expectThat = (holds: unknown, fault: string): void => {
		if (!holds) faults.push(`${who.name}: ${fault}`);
	};
	// An empty text, or one with a space at either end, fails just like one that is too long.
	// Length is counted in UTF-8 bytes, where a letter outside ASCII takes two or more.
	const fits = (text: string, most: number): void =>
		expectThat(text.trim() === text && text && bytes(text) <= most, `doesn't fit ${most} bytes: ${text}`);

	expectThat(/^\w{4,23}$/.test(who.name), "no name for a player");
	for (const line of linesOf(who)) {
		// The longest map name stands in for {place}, so a line that passes here fits wherever its
		// speaker happens to be.
		const said = line.replace("{place}", LONGEST_PLACE);
		expectThat(said.length <= 200 && !/[{}]/.test(said), `can't say: ${line}`);
		// The name goes in front where several hear it, and a zero to the end.
		fits(said, 254 - bytes(`${who.name} : `) - 1);
	}

	const { baseLv, stats, wears, day, stall, store, letter, companion } = who;
	const grown = newCharacter(1, { ...who, stats: { str: 5, agi: 5, vit: 5, int: 5, dex: 5, luk: 5 } });
	while (grown.baseLv < baseLv) grow(grown, baseExpAt(grown.baseLv), 0);
	// What it takes to raise one stat from 1 to the given value, step by step: cost(5) adds up
	// statCost for 1, 2, 3 and 4, and cost(1) is 0.
	const cost = (value: number): number => (value > 1 ? cost(value - 1) + statCost(value - 1) : 0);
	const spent = Object.values(stats).reduce((sum, value) => sum + cost(value), 0);
	// The grown character began with 5 in all six stats, so those points are added back before
	// comparing. Somebody who leaves a stat at 1 can spend them elsewhere.
	expectThat(spent <= grown.statusPoints + 6 * cost(5), `has ${spent} points in stats`);
	const worn = wears.map(goodsNamed);
	for (const goods of worn) expectThat(mayWear({ ...grown, ...who }, goods), `can't wear ${goods.name}`);
	const places = worn.map(({ location = 0 }) => location);
	// Each location is a set of bits. Sum and union agree only while no bit is used twice: 2 + 4
	// and 2 | 4 are both 6, but 2 + 2 is 4 while 2 | 2 stays 2.
	expectThat(
		places.reduce((sum, place) => sum + place, 0) === places.reduce((sum, place) => sum | place, 0),
		"wears two things in one place",
	);

	for (const [, map, x, y] of day) {
		const about = maps[map]!;
		expectThat(groundOf(map, about).isCellWalkable(x, y), `can't stand at ${map} ${x}, ${y}`);
		expectThat(
			about.people.every(({ at }) => distance({ x, y }, { x: at[0], y: at[1] }) > 1),
			`stands on toes in ${map}`,
		);
	}

	// Only the cheapest offer has to be within PRESENT; dearer ones may stand beside it. With no
	// offers at all the minimum is Infinity, and the check fails.
	const cheapest = Math.min(...Object.keys(who.offers).map((name) => goodsNamed(name).buy));
	expectThat(cheapest <= PRESENT && Object.keys(who.never).every(goodsNamed), "has nothing for a present");
	const shops = [stall && ([stall.title, stall.sells] as const), store && ([store.title, store.buys] as const)];
	for (const [title, wares] of shops.flatMap((shop) => (shop ? [shop] : []))) {
		fits(title, 79);
		expectThat(Object.keys(wares).length <= limits.buyingStoreSlots!, "has more wares than room");
	}
	for (const [name, [, price]] of Object.entries(stall?.sells ?? {}))
		expectThat(price > goodsNamed(name).sell * clever.selling, `sells ${name} to whoever sells it on`);
	const sold = new Set(Object.values(WARES).flat());
	for (const [name, [amount, price]] of Object.entries(store?.buys ?? {})) {
		const { id, buy, sell } = goodsNamed(name);
		const isFound = [...breedNamed.values()].some(({ drops }) => drops.some(([item]) => item === id));
		expectThat(isFound && !sold.has(name), `buys ${name}, which isn't found but bought`);
		// Below this range a player does better selling to a shop; above it, one could buy from a
		// shop and sell here at a gain, over and over.
		expectThat(price > sell * clever.selling && price < buy * clever.buying, `pays ${price} for ${name}`);
		expectThat(amount * price >= 500 && price <= store!.purse, `can't buy much ${name}`);
	}

	fits(letter.title, limits.mailTitleBytes! - 1);
	fits(letter.text, limits.mailBodyBytes! - 1);
	expectThat(worth(letter.holds) > 0 && Object.keys(letter.holds).length <= limits.mailItems!, "sends nothing");

	if (companion) fits(companion.name, 23);
	if (companion && "creature" in companion)
		expectThat(breedNamed.has(companion.creature) && goodsNamed(companion.wears ?? "Bow Tie"), "walks with nobody");
	if (companion && "homunculus" in companion) expectThat(companions.assets[companion.homunculus], "made nobody");
	return faults;
}

it("everyone can be what they are said to be", () => {
	expect(NEIGHBOURS.flatMap(faultsOf)).toEqual([]);
	const lines = NEIGHBOURS.flatMap(linesOf);
	// A line counts as repeated when it was found earlier in the list, so no two neighbours may
	// share one, not even a short "Hm."
	expect(lines.filter((line, at) => lines.indexOf(line) !== at)).toEqual([]);
});

it("whoever begins finds somebody, at every hour, on the meadow and in the square", () => {
	const near = (hour: number, map: string, x: number, y: number) =>
		NEIGHBOURS.map((who) => whereabouts(who, hour)).filter(
			(at) => at[1] === map && distance({ x, y }, { x: at[2], y: at[3] }) < 16,
		);
	// Nearly and Smidgen relieve each other on prt_fild08: he is in dovezave at 12 and 13, she
	// from 17 to 19. Moving either one's hours can leave a gap.
	expect(HOURS.filter((hour) => !near(hour, START.map, START.x, START.y).length)).toEqual([]);
	const [x, y] = maps.dovezave!.arrival;
	// Hour 14 is the tightest: Latch and Ladle are in prt_in, Nearly and Smidgen on prt_fild08, so
	// Sundry and Thimble alone make up the two.
	expect(HOURS.filter((hour) => near(hour, "dovezave", x, y).length < 2)).toEqual([]);
	// The first entry is dropped so that map and cell alone are compared. Six different places
	// means nobody stands on anybody else, and the number has to grow with NEIGHBOURS.
	for (const hour of HOURS)
		expect(new Set(NEIGHBOURS.map((who) => whereabouts(who, hour).slice(1).join())).size).toBe(6);
});

it("all letters together hold less than a newcomer's bag", () => {
	const { bag, zeny } = newCharacter(1, { ...NEIGHBOURS[0]!, stats: NEIGHBOURS[0]!.stats });
	const names = new Map([
		["Red Potion", 20],
		["Fly Wing", 5],
	]);
	const held = bag.map((item) => [goodsNumbered.get(item!.id)!.name, item!.amount]);
	// The bag may hold more than these two; they are the part of it that is weighed against the
	// letters below.
	expect(held).toEqual(expect.arrayContaining([...names]));
	const sent = NEIGHBOURS.reduce((sum, { letter }) => sum + worth(letter.holds) + letter.zeny, 0);
	expect(sent).toBeLessThan(zeny + worth(Object.fromEntries(names)));
});

it("the guild has room for its words, and a picture", () => {
	const texts: [string, number][] = [
		[GUILD.name, 23],
		...GUILD.ranks.map(({ name }): [string, number] => [name, 23]),
		[GUILD.notice.subject, 59],
		[GUILD.notice.text, 119],
	];
	expect(texts.filter(([text, most]) => !text || bytes(text) > most)).toEqual([]);
	expect(Object.keys(GUILD.members).every((name) => NEIGHBOURS.some((who) => who.name === name))).toBe(true);
	// 24 rows of 24 points. A row too short in the drawing shows up here, unless another is too
	// long by as much.
	expect(GUILD.emblem).toHaveLength(576);
	// A letter without an ink turns into undefined, which the length alone wouldn't show.
	expect(GUILD.emblem.every(Number.isInteger)).toBe(true);
});
