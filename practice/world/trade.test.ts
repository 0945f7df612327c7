// Two players trade, each with the client's own picture of the bag; and at every step something breaks off.

import { expect, it } from "vitest";
import type { Item } from "../people";
import { goodsNamed } from "../rules/items";
import { FIRST_INDEX } from "./bag";
import { clientIn, type TrialClient } from "./trial-client.fixture";
import { TrialWorld } from "./trial-world.fixture";

const POTION = goodsNamed("Red Potion").id;
const CARROT = goodsNamed("Carrot").id;
const KNIFE = { id: goodsNamed("Knife").id, amount: 1, worn: 0, refine: 7 };
const pile = (id: number, amount: number): Item => ({ id, amount, worn: 0 });
/**
 * Separate objects, one knife to a place, refined differently from the traded knife so that they
 * can't be mistaken for it.
 */
const stones = (): Item[] => Array.from({ length: 100 }, () => ({ ...KNIFE, refine: 1 }));

function table() {
	const trial = new TrialWorld();
	const ayu = clientIn(trial, { bag: [pile(POTION, 10), { ...KNIFE }], zeny: 500 });
	const budi = clientIn(trial, { bag: [pile(CARROT, 5)], zeny: 300 });
	// Written out as text, so that it stays as it was when the bags change later. Empty places are
	// dropped: this compares what is owned, not where it lies.
	const owned = () =>
		JSON.stringify([ayu, budi].map(({ player: { character } }) => [character.zeny, character.bag.filter(Boolean)]));
	return { trial, ayu, budi, owned };
}
type Table = ReturnType<typeof table>;

/** Ayu gives four potions and a knife, Budi five carrots and 200 Zeny. */
const STEPS: [name: string, does: (table: Table) => void][] = [
	["asked", ({ ayu, budi }) => ayu.does({ type: "tradeRequest", target: budi.player.id, name: "Budi" })],
	["agreed", ({ budi }) => budi.does({ type: "tradeReply", accept: true })],
	["laid out potions", ({ ayu }) => ayu.does({ type: "tradeAdd", index: 2, amount: 4 })],
	["laid out a knife", ({ ayu }) => ayu.does({ type: "tradeAdd", index: 3, amount: 1 })],
	["offered money", ({ budi }) => budi.does({ type: "tradeZeny", amount: 200 })],
	["laid out all carrots", ({ budi }) => budi.does({ type: "tradeAdd", index: 2, amount: 5 })],
	["locked", ({ ayu }) => ayu.does({ type: "tradeLock" })],
	["both locked", ({ budi }) => budi.does({ type: "tradeLock" })],
	["said yes", ({ ayu }) => ayu.does({ type: "tradeCommit" })],
	["both said yes", ({ budi }) => budi.does({ type: "tradeCommit" })],
];

/** The bag by its places, as the server keeps it and as the client sees it. */
const kept = ({ player }: TrialClient) =>
	player.character.bag.flatMap((item, at) => (item ? [[at + FIRST_INDEX, item.id, item.amount]] : []));
/**
 * Sorted by index, because kept walks the bag in order and the client's map may have been filled
 * in another.
 */
const seen = ({ session }: TrialClient) =>
	[...session.inventory.values()]
		.map(({ index, itemId, amount }) => [index, itemId, amount])
		.sort(([one], [other]) => one! - other!);

/**
 * The two outcomes that the tests below measure against: nothing moved, or everything did. There
 * is no third.
 */
const before = table().owned();
const done = table();
for (const [, does] of STEPS) does(done);
const after = done.owned();

it("changes hands whole", () => {
	const [ayu, budi] = JSON.parse(after);
	// 500 + 200 Zeny makes 700, and 10 - 4 leaves 6 potions. Budi is left with 300 - 200 = 100,
	// and the knife must arrive with its refine of 7.
	expect(ayu).toEqual([700, [pile(POTION, 6), pile(CARROT, 5)]]);
	expect(budi).toEqual([100, [pile(POTION, 4), KNIFE]]);
	expect([seen(done.ayu), seen(done.budi)]).toEqual([kept(done.ayu), kept(done.budi)]);
	expect(done.budi.events.at(-1)).toMatchObject({ type: "tradeClosed", reason: "complete", result: 0 });
});

/**
 * The last column names those still connected afterwards, whose client can be compared with the
 * server. For the killed program nobody is left, so only the goods are looked at.
 */
const BREAKS: [what: string, breaks: (table: Table) => void, stay: ("ayu" | "budi")[]][] = [
	["the line of who asked is cut", ({ trial, ayu }) => trial.world.leave(ayu.player), ["budi"]],
	["the line of who was asked is cut", ({ trial, budi }) => trial.world.leave(budi.player), ["ayu"]],
	["the program is killed", () => {}, []],
	[
		"one of them is taken to another map",
		({ trial, ayu }) => {
			trial.world.send(ayu.player, { map: "dovezave", x: 9, y: 9 });
			ayu.does({ type: "ready" });
		},
		["ayu", "budi"],
	],
	["one thinks better of it", ({ budi }) => budi.does({ type: "tradeCancel" }), ["ayu", "budi"]],
];

it.each(BREAKS)("leaves both as before, or as agreed, when %s at any step", (_, breaks, stay) => {
	// Runs from no step at all to all ten, so the trade is broken off once in every gap between
	// steps, and once after its end.
	for (let taken = 0; taken <= STEPS.length; taken++) {
		const now = table();
		const step = STEPS[taken - 1]?.[0] ?? "nothing yet";
		for (const [, does] of STEPS.slice(0, taken)) does(now);
		breaks(now);
		// Only the tenth step, the second yes, moves anything. After nine the goods must still be
		// as before.
		expect(now.owned(), step).toBe(taken === STEPS.length ? after : before);
		for (const who of stay) {
			expect(seen(now[who]), step).toEqual(kept(now[who]));
			expect([now[who].player.trade, now[who].session.trade], step).toEqual([undefined, null]);
		}
	}
});

it("opens the table again where a bag has no more room, whenever it was filled", () => {
	for (let taken = 0; taken < STEPS.length; taken++) {
		const now = table();
		const step = STEPS[taken]![0];
		for (const [at, [, does]] of STEPS.entries()) {
			// Budi's pile and 99 stones make 100 entries. Giving all his carrots frees one place,
			// but potions and knife need two, so the trade can't fit. The stones go straight into
			// the server's bag, without word to his client.
			if (at === taken) now.budi.player.character.bag.push(...stones().slice(1));
			try {
				does(now);
			} catch {
				// The table is open again, and nobody can say yes.
			}
		}
		// Filled before or at the second lock, the bag is found full there and the table reopens.
		// Filled at step 8 or 9, both have locked already, so only the exchange at the last yes
		// notices and the trade closes as failed. The array must match in length too, so each
		// hears of it exactly once.
		for (const { events } of [now.ayu, now.budi])
			expect(
				events.filter((event) => event.type === "tradeError" || event.type === "tradeClosed"),
				step,
			).toMatchObject([
				taken < 8 ? { type: "tradeError", result: 3 } : { type: "tradeClosed", reason: "complete", result: 1 },
			]);
		now.ayu.does({ type: "tradeCancel" });
		const [ayu, budi] = JSON.parse(now.owned());
		// Cutting Budi's bag to its first entry leaves out the stones, so that the rest can be
		// held against the start.
		expect([ayu, [budi[0], budi[1].slice(0, 1)]], step).toEqual(JSON.parse(before));
		// Only Ayu is compared, as Budi's client was never told of the stones.
		expect(seen(now.ayu), step).toEqual(kept(now.ayu));
	}
});

it.each([
	["another one lies in its place", (item: Item) => ({ ...item, refine: 0 })],
	["its cards were taken out", (item: Item) => ({ ...item, cards: [0, 0, 0, 0] })],
	["it has broken", (item: Item): Item => ({ ...item, damaged: true })],
])("comes to nothing where %s after it was shown", (_, swap) => {
	const now = table();
	for (const [, does] of STEPS.slice(0, -1)) does(now);
	const { bag } = now.ayu.player.character;
	// Place 1 is the knife, which the client calls index 3. It is changed behind the trade's back
	// after both locks and Ayu's yes, so only the check at Budi's yes can catch it.
	bag[1] = swap(bag[1]!);
	const held = now.owned();
	now.budi.does({ type: "tradeCommit" });
	expect(now.owned()).toBe(held);
	expect(now.budi.events.at(-1)).toMatchObject({ type: "tradeClosed", reason: "complete", result: 1 });
});
