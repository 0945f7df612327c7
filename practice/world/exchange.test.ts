/*
 * Puts `exchange` to the test between two joined players whose bags are wrapped by `bagOf`. One
 * case swaps at a single stroke and looks at bags, money and what either side hears; a table of
 * refusals then looks at the trouble given back and at nothing having moved. Things are named by
 * their place in the giver's bag, so the order in which `meeting` fills the bags matters to each
 * case.
 */
import { expect, it } from "vitest";
import { goodsNamed } from "../rules/items";
import { bagOf } from "./bag";
import { exchange, type Holder, type Move } from "./exchange";
import { TrialWorld } from "./trial-world.fixture";

const POTION = goodsNamed("Red Potion").id;
const KNIFE = 1201;
/**
 * `worn` has to be 0, since `carry` calls a worn thing missing.
 */
const thing = (id: number, amount = 1) => ({ id, amount, worn: 0 });
const full = (id: number) => Array.from({ length: 100 }, () => thing(id));

/** Two people: the first has potions and money, the second whatever the case says. */
function meeting(bag = [thing(KNIFE)], zeny = 100) {
	const trial = new TrialWorld();
	const [one, other] = [
		trial.join(0, undefined, { bag: [thing(POTION, 10)], zeny: 500 }),
		trial.join(0, undefined, { bag, zeny }),
	];
	const holdings = () => [one, other].map(({ player: { character } }) => [character.bag, character.zeny]);
	return { trial, one, other, from: bagOf(one.player), to: bagOf(other.player), holdings };
}

it("gives and takes at once, also between full bags, and each hears what has changed", () => {
	const { trial, one, other, from, to } = meeting(full(KNIFE));
	// Ten potions at place 0 and 99 knives after them: neither bag has a gap until something is
	// let go.
	one.player.character.bag.push(...full(KNIFE).slice(1));
	// Letting go comes first and frees place 0 here and place 7 there, which is why the potions
	// turn up at 7.
	const swap = [
		{ from, to, things: [{ at: 0, amount: 10 }], zeny: 500 },
		{ from: to, to: from, things: [{ at: 7, amount: 1 }] },
	];
	expect(exchange(trial.world, ...swap)).toBeUndefined();
	expect(other.player.character.bag[7]).toEqual(thing(POTION, 10));
	expect([one.player.character.zeny, other.player.character.zeny]).toEqual([0, 600]);
	// Both are told an index two above the place: 0 is heard as 2, and 7 as 9.
	expect(one.heard("itemLost")).toEqual([{ index: 2, amount: 10 }]);
	expect(other.heard("ZC_ITEM_PICKUP_ACK")).toMatchObject([{ Index: 9, count: 10, nameid: POTION }]);
});

const potions = (amount: number) => [{ at: 0, amount }];
// Six and six fail together because the second take finds only four of the ten left. A price of -1
// counts as infinite, so nobody can pay it. The 2 ** 32 knives have no room either, but weight is
// answered before room.
it.each<[why: string, whose: "from" | "to", bag: [number, number][], zeny: number, move: Move]>([
	["missing", "from", [], 0, { things: potions(11) }],
	["missing", "from", [], 0, { things: [...potions(6), ...potions(6)] }],
	["poor", "from", [], 0, { things: potions(1), zeny: 501 }],
	["poor", "from", [], 0, { zeny: -1 }],
	["rich", "to", [], 2 ** 31 - 2, { zeny: 2 }],
	["full", "to", [[POTION, 29_995]], 0, { things: potions(6) }],
	["heavy", "to", [[KNIFE, 1]], 0, { made: [thing(POTION, 9999)] }],
	["heavy", "to", [], 0, { made: [thing(KNIFE, 2 ** 32)] }],
])("changes nothing where something is %s on one side", (why, side, bag, zeny, move) => {
	const { trial, one, other, holdings, ...holders } = meeting(
		bag.map(([id, amount]) => thing(id, amount)),
		zeny,
	);
	// Weight would be the answer before "full" is, so that case gets a bag that bears nearly
	// anything.
	const strong: Holder = why === "full" ? { ...holders.to, strength: 1e9 } : holders.to;
	// `holdings` hands out the living bags, so without a copy they would be compared with
	// themselves.
	const before = structuredClone(holdings());
	// This move could go through alone and comes first, which shows that a later failure holds it
	// back too.
	const back = { from: strong, to: holders.from, made: [thing(POTION)] };
	const trouble = exchange(trial.world, back, { from: holders.from, to: strong, ...move });
	expect(trouble).toEqual({ why, whose: side === "from" ? holders.from : strong });
	expect(holdings()).toEqual(before);
	expect([...one.heard("statLong"), ...other.heard("statLong")].filter(({ stat }) => stat === 20)).toHaveLength(2);
});
