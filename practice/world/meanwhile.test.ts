// What was true when a list opened may not be true any more when the player chooses from it.

import { beforeEach, expect, test } from "vitest";
import type { Quest, Voice } from "../../content/words/shapes";
import type { Character, Item } from "../people";
import { goodsNamed } from "../rules/items";
import { FIRST_INDEX } from "./bag";
import type { Role } from "./place";
import { type Trial, TrialWorld } from "./trial-world.fixture";
import { Person } from "./units";

let trial: TrialWorld;
beforeEach(() => {
	trial = new TrialWorld();
});

const NPC = 7;
/**
 * What is given in more is spread last, so it can override the amount and worn as well as add
 * cards, refine or a damaged state.
 */
const thing = (name: string, amount = 1, more: Partial<Item> = {}): Item => ({
	id: goodsNamed(name).id,
	amount,
	worn: 0,
	...more,
});

/** A player of this job beside somebody who has something to do for them. */
function beside(role: Role, voice: Partial<Voice>, job: number, more: Partial<Character>): Trial {
	// Puts Sparks one step from the player, at 31, 30, and speaks for them through the words of
	// this world. The voice is spread after the default saying, so a test may replace that too.
	// The 50 milliseconds let the world run once both are in it, before anything is clicked.
	const one = trial.join(job, undefined, more);
	const { world } = trial;
	world.setting.words.voices.Sparks = { sayings: ["Petang."], ...voice };
	world.add(new Person(NPC, one.player.place, { name: "Sparks", role, at: [31, 30] }));
	trial.pass(50);
	return one;
}
/**
 * Picks from the last menu heard, as a client would. Options are divided by colons and counted
 * from 1: in "A:B:C" the label B is found at 1 and sent as 2. The label need only be how the
 * option starts.
 */
const chooses = (one: Trial, label: string): void => {
	const { text } = one.heard("dialogMenu").at(-1)!;
	const choice =
		String(text)
			.split(":")
			.findIndex((option) => option.startsWith(label)) + 1;
	// A label that is nowhere gives -1 + 1 = 0, so the test stops here with the menu in its
	// message and does not send a choice that means nothing.
	expect(choice, `${label} in ${text}`).toBeGreaterThan(0);
	one.asks("NpcSelectMenu", { npc: NPC, choice });
};
const goesOn = (one: Trial): void => one.asks("NpcNextClicked", { npc: NPC });
const said = (one: Trial): unknown => one.heard("dialog").at(-1)?.text;

test("the cards of a sword that was put down meanwhile stay in it", () => {
	const sword = thing("Sword", 1, { cards: [4005, 4005, 0, 0] });
	const one = beside("talk", { lists: { cards: "Yang mana?" } }, 7, { bag: [sword] });
	one.asks("NpcClicked", { npc: NPC });
	chooses(one, "Tanggalkan kad");
	// Dropped between the opening of the list and the choice from it, which is the moment this
	// test is about.
	one.asks("DropItem", { index: FIRST_INDEX, amount: 1 });
	chooses(one, "Sword");
	// The slot is left as null and the bag is not shortened, so the indices of other things would
	// not shift.
	expect(one.player.character.bag).toEqual([null]);
	expect([...one.player.place.items.values()].map(({ item }) => item.cards)).toEqual([[4005, 4005, 0, 0]]);
});

// Each row holds the key of the voice's list, the start of the menu option, the packet that
// chooses, the answer to it, and the state that makes a thing eligible.
test.each([
	["identify", "Kenal", "ItemIdentify", "identifyResult", { unidentified: true }],
	["repair", "Baiki", "RepairItem", "repairResult", { damaged: true }],
] as const)(
	"who has stored a thing meanwhile can't %s it, nor what lies in its place",
	(kind, label, packet, answer, state) => {
		const one = beside("talk", { lists: { [kind]: "Apa ini?" } }, 7, { bag: [thing("Sword", 1, state)] });
		one.asks("NpcClicked", { npc: NPC });
		chooses(one, label);
		goesOn(one);
		const { bag } = one.player.character;
		// The Katana has the same state as the Sword had, so a look at the state alone would let
		// it through. Only noticing that it is another thing can refuse it.
		bag[0] = thing("Katana", 1, state);
		// The two packets count differently: identify starts at FIRST_INDEX and repair at 0, yet
		// both mean the first slot.
		const [place] = [{ identify: FIRST_INDEX, repair: 0 }[kind]];
		one.asks(packet, { index: place });
		// Exactly one answer, and it is a refusal. The bag below shows that the Katana kept its
		// state.
		expect(one.heard(answer)).toMatchObject([{ result: 1 }]);
		expect(bag).toEqual([thing("Katana", 1, state)]);
	},
);

test("a merchant buys what they have seen, not what lies in its place since", () => {
	const one = beside("shop", { shop: { hello: "Besi!" } }, 7, { bag: [thing("Sword")], zeny: 0 });
	const { bag } = one.player.character;
	// Sends the sale without opening the list again, so a test can change the bag between asks and
	// sells.
	const sells = (): void => one.asks("NpcSellListSend", { items: [{ index: FIRST_INDEX, amount: 1 }] });
	const asks = (): void => {
		one.asks("NpcClicked", { npc: NPC });
		one.asks("NpcBuySellSelected", { npc: NPC, choice: 1 });
	};
	asks();
	// Same id, same slot, other refine. Comparing ids or positions would not be enough to tell
	// this sword from the one offered.
	bag[0] = thing("Sword", 1, { refine: 7 });
	sells();
	expect(bag).toEqual([thing("Sword", 1, { refine: 7 })]);
	asks();
	sells();
	// The first sale is refused with 1. After the list was opened anew, the refined sword is what
	// the player has been shown, and it goes with 0.
	expect([bag, one.heard("shopSold").map(({ result }) => result)]).toEqual([[null], [1, 0]]);
});

test("a cart goes back only once it is empty and nobody buys from it", () => {
	const cart = { type: 1, holds: [thing("Red Potion", 2)] };
	const one = beside("storage", {}, 5, { bag: [], cart });
	const returns = (): void => {
		one.asks("NpcClicked", { npc: NPC });
		chooses(one, "Pulangkan cart");
	};
	returns();
	expect(said(one)).toContain("belum kosong");
	// Set by hand, so that a stall can be opened without using a skill first.
	one.player.stallSlots = 3;
	one.asks("OpenVending", { title: "Murah!", open: 1, items: [{ index: FIRST_INDEX, amount: 2, price: 1 }] });
	const buyer = trial.join(0, { x: 33, y: 30 }, { bag: [] });
	// Empties the cart without a sale, so the stall is still open. Of the two reasons to refuse,
	// only the open stall is left for the next try.
	cart.holds.length = 0;
	returns();
	expect(one.player.character.cart).toBeDefined();
	one.asks("CloseVending");
	returns();
	expect(one.player.character.cart).toBeUndefined();
	// Three tries, one return: the refused ones must not have told the client that the cart is
	// gone.
	expect(one.heard("cartOff")).toHaveLength(1);
	expect(buyer.heard("shopSignGone")).toHaveLength(1);
});

/**
 * The first step hands over the very thing that it asks for, so losing it leaves the player stuck
 * unless it can be replaced. The reward is nothing, which means that any change of zeny in the
 * test comes from paying.
 */
const errand: Quest = {
	id: 3,
	title: "Soup",
	kind: "hurry",
	level: 1,
	minutes: 4,
	late: "Sejuk!",
	summary: "",
	description: "",
	steps: [
		{
			with: "Sparks",
			says: ["Bawa ini."],
			gives: { "Fisherman's Soup": 1 },
			tasks: [{ bring: "Fisherman's Soup", count: 1 }],
			meanwhile: "Belum?",
		},
		{ with: "Elsewhere", says: ["Terima kasih."] },
	],
	reward: { exp: 0, jobExp: 0, zeny: 0 },
};

test("whoever lives on losing what was entrusted to them gets no richer", () => {
	const one = beside("talk", {}, 0, { bag: [], zeny: 200 });
	trial.world.setting.words.quests.push(errand);
	const { character } = one.player;
	// Adds up everything in the bag, empty slots as 0. That equals the soup only because the bag
	// starts empty and nothing else is put into it.
	const soup = (): number => character.bag.reduce((sum, item) => sum + (item?.amount ?? 0), 0);
	const asks = (): void => one.asks("NpcClicked", { npc: NPC });
	asks();
	expect([soup(), character.zeny]).toEqual([1, 200]);
	// Asking again with the soup still in the bag gives no second one and costs nothing.
	asks();
	expect([soup(), character.zeny]).toEqual([1, 200]);
	character.bag.length = 0;
	asks();
	// Putting it off leaves both the bag and the purse as they were.
	chooses(one, "Nanti");
	expect([soup(), character.zeny]).toEqual([0, 200]);
	asks();
	chooses(one, "Bayar");
	// A replacement costs 160: of 200 zeny 40 are left.
	expect([soup(), character.zeny]).toEqual([1, 40]);
	character.bag.length = 0;
	// Five minutes are more than the four the errand allows, so from here on it is late as well as
	// lost.
	trial.now += 5 * 60_000;
	asks();
	goesOn(one);
	chooses(one, "Bayar");
	goesOn(one);
	// The 40 zeny left do not reach the price of 160, so no soup is handed out.
	expect([soup(), said(one)]).toEqual([0, expect.stringContaining("tak cukup")]);
	character.zeny = 170;
	asks();
	chooses(one, "Bayar");
	// The price is the same after the time ran out: 170 - 160 = 10.
	expect([soup(), character.zeny]).toEqual([1, 10]);
});

const GIFT = 605;
const STAR_CRUMB = 1000;

test("a full bag keeps its boxes closed, and its iron unforged", () => {
	const iron = [thing("Iron Ore", 9), { id: STAR_CRUMB, amount: 9, worn: 0 }, thing("Small Forge Hammer")];
	// One stack of gifts, three of forging goods and 96 knives fill 100 slots. The knives lie
	// singly, a slot each.
	const stones = Array.from({ length: 96 }, () => thing("Knife", 1, { refine: 1 }));
	// Two gifts, nine ores and nine crumbs: using one of them would not empty its stack, so no
	// slot comes free by the use itself.
	const one = trial.join(10, undefined, { bag: [{ id: GIFT, amount: 2, worn: 0 }, ...iron, ...stones] });
	const { bag } = one.player.character;
	// A deep copy. Comparing the bag with a mere reference to itself would pass whatever had
	// happened to it.
	const before = structuredClone(bag);
	one.asks("UseItem", { index: FIRST_INDEX });
	// The fourth slot, after the gifts, the ore and the crumbs, is the hammer.
	one.asks("UseItem", { index: FIRST_INDEX + 3 });
	one.asks("ProduceMix", { itemId: goodsNamed("Iron Ingot").id, material1: STAR_CRUMB, material2: 0, material3: 0 });
	expect(one.heard("produceResult")).toMatchObject([{ result: 1 }]);
	expect(bag).toEqual(before);
	bag.pop();
	one.asks("UseItem", { index: FIRST_INDEX });
	// With one knife gone there are 99 slots in use. Opening a gift leaves one in its stack and
	// what was inside takes the hundredth.
	expect([bag[0]?.amount, bag.length]).toEqual([1, 100]);
});
