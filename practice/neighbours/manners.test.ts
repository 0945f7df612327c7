// How neighbours behave, and that nobody can take advantage of it.

import { describe, expect, it } from "vitest";
import { goodsNamed } from "../rules/items";
import {
	ANSWERS,
	type Bond,
	type Deed,
	type Happenings,
	type Pile,
	PRESENT,
	QUIET,
	react,
	stranger,
	whoAnswers,
} from "./manners";
import { NEIGHBOURS } from "./neighbours";

/**
 * Allowances are reckoned by the UTC day and answers by the minute, so a start at exactly noon
 * leaves twelve hours before the day turns and a whole minute before the first count ends.
 */
const NOON = Date.UTC(2027, 0, 1, 12);
/**
 * The clock stands still here, so steps played with this all fall into one day and one minute. A
 * chance of 0.5 lies above `LUCKY`, so whoever misses does miss, and it picks the middle hand:
 * floor(0.5 × 3) = 1, which is 11.
 */
const around = { now: NOON, hour: 12, chance: () => 0.5, worth: goodsNamed };
const known = (name: string) => NEIGHBOURS.find((who) => who.name === name)!;

/**
 * A union of pairs, one for each happening, so that a name can't be put together with the event of
 * another.
 */
type Step = { [What in keyof Happenings]: [What, Happenings[What]] }[keyof Happenings];

/** One thing after the other; what they did about the last. */
function live(name: string, steps: readonly Step[], bond: Bond = stranger()): { bond: Bond; deeds: Deed[] } {
	// Only the bond passes from step to step; the deeds are replaced, so earlier steps show in the
	// result only by what was remembered.
	let last = { bond, deeds: [] as Deed[] };
	// Taken apart, the pair no longer tells the compiler that the two belong together, hence the
	// cast; `Step` has already checked it.
	for (const [what, event] of steps) last = react(known(name), last.bond, what, event as never, around);
	return last;
}

const inWords = (deed: Deed): string => {
	// Things are what is added, zeny what lies there afterwards. With 540 zeny and three plums at
	// 20 against 200 zeny, the difference is 200 - 600 + 100 = -300, hence "lay 240 zeny".
	if (deed.does === "lay")
		return `lay ${[...Object.entries(deed.things).map(([thing, amount]) => `${amount} ${thing}`), `${deed.zeny} zeny`].join(", ")}`;
	if (deed.does === "show") return `show ${deed.emotion}`;
	return "matter" in deed ? `${deed.does} ${deed.matter}` : deed.does;
};

const pile = (zeny = 0, things: Pile["things"] = {}): Pile => ({ things, zeny });
/**
 * `mine` is the neighbour's side, `theirs` the player's.
 */
const table = (mine: Pile, theirs: Pile, locked = false): Step => ["table", { mine, theirs, locked }];
const whisper = (text: string): Step => ["told", { text, channel: "whisper" }];
/**
 * Shares of the whole: 0.9 - 0.3 leaves at least half, so a striker strikes; 0.7 - 0.3 doesn't.
 * The player is unhurt unless told otherwise, so a healer has nothing to do.
 */
const bite = (left: number, blow: number, player = 1): Step => ["attacked", { foe: 7, left, blow, player }];
const blow = (left: number, own: number): Step => ["challenged", { foe: 7, left, own }];

const stall = (thing: string, price: number, amount = 30): Step => [
	"displayed",
	{ stall: 1, wares: [{ index: 2, thing, amount, price }] },
];

const store = (thing: string, price: number): Step => ["wanted", { store: 1, wishes: [{ thing, amount: 30, price }] }];

/**
 * Worth exactly `PRESENT` at shop prices: 40 + 3 × 20 = 100. Against an empty side the difference
 * is therefore 0 and nothing more is laid, and once traded it uses up the day's allowance.
 */
const GIFT = pile(40, { "Sour Plum": 3 });

// Each row has a title, a neighbour, the steps and the deeds about the last step, which must match
// completely and in order.
it.each<[string, string, Step[], string[]]>([
	["comes along when invited", "Latch", [["asked", { for: "party" }]], ["accept party", "say", "go along"]],
	["says no once, if choosy", "Smidgen", [["asked", { for: "friend" }]], ["refuse friend", "say"]],
	[
		"and yes then",
		"Smidgen",
		[
			["asked", { for: "friend" }],
			["asked", { for: "friend" }],
		],
		["accept friend", "say"],
	],

	["buys what costs less than in a shop", "Latch", [stall("Red Potion", 40)], ["come", "buy"]],
	["doesn't leave a stall for it", "Sundry", [stall("Red Potion", 40)], ["buy"]],
	["pays no more than shops ask", "Latch", [stall("Red Potion", 51)], []],
	["doesn't make anybody rich", "Latch", Array.from({ length: 9 }, () => stall("Red Potion", 50)), []],

	["brings what a store buys", "Latch", [store("Wolf Pelt", 65)], ["come", "sell"]],
	["but not for less than shops pay", "Latch", [store("Wolf Pelt", 64)], []],
	["nor what they never have", "Nearly", [store("Rabbit Fur", 500)], []],
	["keeps what they collect", "Thimble", [store("Jellopy", 500)], []],

	["shows a feeling back", "Latch", [["shown", { emotion: 3 }]], ["show 18"]],
	["and the same one, where nothing fits better", "Latch", [["shown", { emotion: 2 }]], ["show 2"]],
	["throws a hand against a rock", "Latch", [["shown", { emotion: 11 }]], ["show 11"]],
	["asks for what the player named", "Latch", [whisper("Hai, jom party!")], ["say", "ask party"]],
	["and comes for it where needed", "Nearly", [whisper("nak TUKAR barang?")], ["say", "come", "ask trade"]],
	["doesn't duel who doesn't", "Sundry", [whisper("duel?")], ["say"]],

	["lays a present on an empty table", "Latch", [table(pile(), pile())], ["say", "lay 3 Sour Plum, 40 zeny"]],
	[
		"has none left after a trade",
		"Latch",
		[["traded", { mine: GIFT, theirs: pile() }], table(pile(), pile())],
		["say"],
	],
	[
		"pays what a shop pays",
		"Latch",
		[table(GIFT, pile(0, { "Wolf Pelt": 2 }))],
		["lay 1 Goat Cheese, 1 Red Potion, 60 zeny"],
	],
	[
		"takes money back when the player does",
		"Latch",
		[table(pile(540, { "Sour Plum": 3 }), pile(200))],
		["lay 240 zeny"],
	],
	["and goes when there is too little", "Latch", [table(pile(0, { "Red Potion": 5 }), pile(20))], ["say", "call off"]],
	["goes from what they never take", "Nearly", [table(pile(), pile(0, { "Rabbit Fur": 1 }))], ["say", "call off"]],
	["locks after the player", "Latch", [table(GIFT, pile(), true)], ["lock", "commit"]],

	["strikes while enough is left", "Smidgen", [bite(0.9, 0.3)], ["strike", "say"]],
	["and leaves the rest", "Smidgen", [bite(0.7, 0.3)], []],
	["only stands in the way of weak creatures", "Thimble", [bite(1, 3)], ["shield", "say"]],
	["misses", "Nearly", [bite(1, 0.3)], ["miss", "say"]],
	["heals who needs it", "Ladle", [bite(1, 0.1, 0.5)], ["heal", "say"]],
	["and nobody else", "Ladle", [bite(1, 0.1, 0.9)], []],
	["hits back in an arena", "Latch", [blow(1, 1)], ["strike", "say"]],
	["stops before the player falls", "Latch", [blow(0.2, 1)], ["stop", "say"]],
	["gives up", "Latch", [blow(1, 0.2)], ["stop", "say"]],

	["waits", "Nearly", [["silence", {}]], ["say", "sit"]],
	[
		"goes home",
		"Nearly",
		[
			["silence", {}],
			["silence", {}],
		],
		["say", "go home"],
	],
	["unless the player is back", "Nearly", [["silence", {}], whisper("maaf"), ["silence", {}]], ["say", "sit"]],

	["writes when the time has come", "Latch", [["evening", { minutes: 3 }]], []],
	["a letter", "Latch", [["evening", { minutes: 5 }]], ["write"]],
	[
		"and only one",
		"Latch",
		[
			["evening", { minutes: 5 }],
			["evening", { minutes: 6 }],
		],
		[],
	],
])("%s: %s", (_, name, steps, deeds) => expect(live(name, steps).deeds.map(inWords)).toEqual(deeds));

// Names come out in the order of `NEIGHBOURS`, not by nearness. Somebody named who isn't among the
// listeners leaves the text unanswered; it doesn't fall to the nearest.
it.each<[string, boolean, string[]]>([
	["Hai semua", false, ["Ladle"]],
	["Hai semua", true, []],
	["di mana kau, thimble?", true, ["Thimble"]],
	["Latch, Ladle, jom", false, ["Latch", "Ladle"]],
	["Smidgen, kawan?", false, []],
])("of three who hear '%s', with others about: %s, %j answer", (text, others, names) => {
	const listeners = ["Ladle", "Latch", "Thimble"].map(known);
	expect(whoAnswers(text, NEIGHBOURS, listeners, others).map(({ name }) => name)).toEqual(names);
});

/** The same throws every time. */
function dice(seed: number): () => number {
	let state = seed;
	// The seed must not be 0, or every throw is 0. Results lie strictly between 0 and 1, so an
	// index made from them stays inside its list, and the products are small enough to be exact.
	return () => (state = (state * 48271) % 0x7fffffff) / 0x7fffffff;
}

describe.each(NEIGHBOURS)("$name", (who) => {
	it("makes nobody rich, however slyly one trades", () => {
		const chance = dice(2027);
		const goods = ["Wolf Pelt", "Clover", "Sword", "Red Potion", "Dusk Diamond"];
		const any = <T>(list: readonly T[]): T => list[Math.floor(chance() * list.length)]!;
		/** What a pile brings in a shop. */
		const value = ({ things, zeny }: Pile): number =>
			Object.entries(things).reduce((sum, [thing, amount]) => sum + goodsNamed(thing).sell * amount, zeny);
		// One bond serves all 400 trials on the same day, so the allowance is shared among them; a
		// new one for each would grant the present every time.
		let bond = stranger();
		let [gain, trades] = [0, 0];
		for (let trial = 0; trial < 400; trial++) {
			const [mine, theirs] = [pile(), pile()];
			const put = (side: Pile, thing: string, amount: number): void => {
				side.things = { ...side.things, [thing]: (side.things[thing] ?? 0) + amount };
			};
			let coming: Deed[] = [];
			let locked = false;
			const lays = chance() < 0.5;
			const change = (): void => {
				// Every change replaces the deeds still to come, as a changed table makes them
				// void, and keeps the new bond.
				({ bond, deeds: coming } = react(
					who,
					bond,
					"table",
					{ mine: { ...mine }, theirs: { ...theirs }, locked },
					around,
				));
			};
			change();
			// The player changes the offer at any moment, also between two deeds, until it is locked.
			for (let step = 0; step < 30; step++) {
				// Once locked, nothing changes any more and the remaining steps only carry out
				// deeds. A trial that runs out of steps counts as no trade.
				if (!locked && chance() < 0.5) {
					if (lays && chance() < 0.5) put(theirs, any(goods), 1 + Math.floor(chance() * 3));
					else if (chance() < 0.7) theirs.zeny = any([0, 0, 10, 500, 100_000]);
					else locked = true;
					change();
					continue;
				}
				const deed = coming.shift();
				if (deed?.does === "call off") break;
				if (deed?.does === "lay") {
					mine.zeny = deed.zeny;
					expect(deed.zeny).toBeGreaterThanOrEqual(0);
					for (const [thing, amount] of Object.entries(deed.things)) put(mine, thing, amount);
				}
				if (deed?.does !== "commit") continue;
				// Both sides count at what shops pay, which is what the player could turn them
				// into. A trade at a loss counts as 0, so it can't hide a gain elsewhere.
				gain += Math.max(0, value(mine) - value(theirs));
				trades += 1;
				// This books what was given away; without it the next table would offer the whole
				// present again.
				({ bond } = react(who, bond, "traded", { mine, theirs }, around));
				break;
			}
		}
		// Without enough finished trades the limit on the gain would prove nothing.
		expect(trades).toBeGreaterThan(50);
		expect(gain).toBeLessThanOrEqual(PRESENT);
	});

	it("takes time, and is no nuisance", () => {
		const passing: Step = ["passed", { sayings: ["Hm."] }];
		// With 0.3 of the player left a healer heals, and 1 - 0.3 leaves enough for a striker, so
		// every kind of help acts.
		const unasked: Step[] = [passing, bite(1, 0.3, 0.3), blow(1, 1), blow(0.2, 1), ["evening", { minutes: 99 }]];
		// Each step meets a stranger, so no earlier remark or answer keeps anybody silent.
		const deeds = [...unasked, whisper("party"), table(pile(), pile())].flatMap((step) => live(who.name, [step]).deeds);
		expect(Math.min(...deeds.map(({ after }) => after))).toBeGreaterThan(900);
		expect(unasked.flatMap((step) => live(who.name, [step]).deeds).filter(({ does }) => does === "ask")).toEqual([]);

		// Counts the lines spoken when the same thing happens once a second for so many minutes.
		const said = (step: Step, minutes: number): number => {
			let [bond, count] = [stranger(), 0];
			for (let second = 0; second < minutes * 60; second++) {
				const now = NOON + second * 1000;
				const { bond: after, deeds } = react(who, bond, step[0], step[1] as never, { ...around, now });
				bond = after;
				count += deeds.filter(({ does }) => does === "say").length;
			}
			return count;
		};
		// The last second is 599, just short of `QUIET`; one more would allow a second remark.
		expect(said(passing, QUIET / 60_000)).toBe(1);
		expect(said(bite(1, 0.3, 0.3), QUIET / 60_000)).toBe(1);
		// Sixty whispers within a single minute of the clock, of which only the first `ANSWERS`
		// get a reply.
		expect(said(whisper("hai"), 1)).toBe(ANSWERS);
	});
});
