// Four players with clients of their own making ask for anything, in any order, most of it in answer to what they were
// told last. Nobody's game may end by what others do, nothing may come out of nothing, and all must fit on the wire.
// ASKS=1000000 npm test -- anything looks for longer.

import { expect, test } from "vitest";
import made from "../../src/data/made/server-packets";
import type { Item } from "../people";
import { MOST_ZENY } from "../rules/character";
import { goodsNamed } from "../rules/items";
import { skillKeyed } from "../rules/skills";
import type { Role } from "./place";
import { type Trial, TrialWorld } from "./trial-world.fixture";
import { Person } from "./units";

const ASKS = Number(process.env.ASKS ?? 20_000);

type Fields = [name: string, type: string][];
const { client, structs } = made as {
	client: { name: string; fields: Fields }[];
	structs: Record<string, { fields: Fields }>;
};

/** What a player who has just heard this may well ask for. */
const FOLLOWS: Readonly<Record<string, string>> = {
	dialogMenu: "NpcSelectMenu",
	dialogNext: "NpcNextClicked",
	dialogNumber: "NpcAmountInput",
	shopChoice: "NpcBuySellSelected",
	shopBuyList: "NpcBuyListSend",
	shopSellList: "NpcSellListSend",
	storageCount: "MoveToKafra MoveFromKafra CloseKafra",
	vendingOffered: "OpenVending",
	shopSign: "VendingListReq",
	ZC_PC_PURCHASE_ITEMLIST_FROMMC: "PurchaseReq2",
	ZC_REQ_EXCHANGE_ITEM: "TradeAck",
	ZC_ACK_EXCHANGE_ITEM: "TradeAddItem",
	tradeItemAnswer: "TradeAddItem TradeOk DropItem UnequipItem",
	tradeLocked: "TradeOk TradeCommit",
	warpMenu: "UseSkillMap",
	produceMenu: "ProduceMix",
	cookingMenu: "Cooking",
	arrowMenu: "SelectArrow",
	autoSpellMenu: "AutoSpell",
	identifyMenu: "ItemIdentify",
	repairMenu: "RepairItem",
	cardCandidates: "InsertCard",
	dropped: "TakeItem",
	ZC_REQ_JOIN_GUILD: "GuildReplyInvite",
	ZC_REQ_ALLY_GUILD: "GuildReplyAlliance",
	ZC_PARTY_JOIN_REQ: "ReplyPartyInvite2",
	friendRequest: "FriendsListReply",
	adoptionInvite: "Adopt_reply",
};

/** With these begins what takes more than one question. */
const BEGINNINGS = ["NpcClicked", "TradeRequest", "UseSkillToId", "UseItem", "GuildInvite"];
const VENDING = skillKeyed.get("mc_vending")!.number;

/**
 * A whole number from 0 to `below` - 1. As a condition it is false once in `below` times:
 * `random(3)` holds for two of three.
 */
const random = (below: number): number => Math.floor(Math.random() * below);
/**
 * `from` must not be empty, or this gives undefined in spite of its type.
 */
const any = <T>(from: readonly T[]): T => from[random(from.length)]!;
const pile = (name: string, amount: number): Item => ({ id: goodsNamed(name).id, amount, worn: 0 });

const SWORD = goodsNamed("Sword").id;
const GOODS = ["Red Potion", "Mushroom Spore", "Blue Gemstone", "Butterfly Wing", "Small Forge Hammer", "Iron Ore"];
const ROLES: readonly Role[] = ["storage", "shop", "healer", "guide", "talk"];
/**
 * The people get the numbers from here on in the order of `ROLES`, 11 to 15, and `likely.npc`
 * draws from the same range.
 */
const FIRST_PERSON = 11;

/** Four who have everything, among people who do everything. No two of their swords are alike. */
function gathering() {
	const trial = new TrialWorld();
	// Counts on over all players, bags, carts and storages: 14 swords each, so the marks run from
	// 1 to 56. The refinement serves as a serial number by which `check` knows a sword again.
	let refine = 0;
	const swords = (count: number): Item[] =>
		Array.from({ length: count }, () => ({ id: SWORD, amount: 1, worn: 0, refine: ++refine }));
	const players = [5, 7, 10, 0].map((job) => {
		const bag = [...swords(6), ...GOODS.map((name) => pile(name, 50))];
		const one = trial.join(job, undefined, { bag, cart: { type: 1, holds: swords(4) } });
		one.player.account.storage.push(...swords(4));
		return one;
	});
	const { place } = players[0]!.player;
	const lists = { cook: "?", arrow: "?", spell: "?", identify: "?", repair: "?", cards: "?" };
	for (const [at, role] of ROLES.entries()) {
		// The voice is filed under the role because the person below also bears the role as a
		// name.
		trial.world.setting.words.voices[role] = { sayings: ["."], ...(role === "talk" ? { lists } : {}) };
		trial.world.add(new Person(FIRST_PERSON + at, place, { name: role, role, at: [27 + at, 42] }));
	}
	return { trial, players, place };
}

test("whatever players ask for, nobody's game ends and nothing is doubled", { timeout: 180_000 + ASKS }, () => {
	const { trial, players, place } = gathering();
	const { world, people } = trial;
	const names = players.map(({ player }) => player.character.name);
	const skills = players.flatMap(({ player }) => player.character.skills.map(([key]) => skillKeyed.get(key)!.number));
	// The edges of 8, 16 and 32 bits, where a count or an index is likeliest to go wrong.
	const ends = [0, 1, 2, 255, 30_000, 65_535, 2 ** 31 - 1, 2 ** 31, 2 ** 32 - 1];

	/** Mostly what could be meant, so that something comes of it. */
	const likely: Record<string, () => unknown> = {
		npc: () => FIRST_PERSON + random(ROLES.length),
		// Looked up at each call, so things dropped since the last one can be meant too.
		target: () => any([...players.map(({ player }) => player.id), ...place.items.keys()]),
		owner: () => any(players).player.id,
		shop: () => any(players).player.stall?.id ?? 1,
		itemId: () => goodsNamed(any([...GOODS, "Mushroom Soup", "Iron Ingot"])).id,
		index: () => 2 + random(14),
		equipmentIndex: () => 2 + random(14),
		amount: () => 1 + random(3),
		choice: () => random(6),
		answer: () => 3,
		accept: () => 1,
		skill: () => (random(3) ? any(skills) : VENDING),
		level: () => 1 + random(10),
		open: () => 1,
		price: () => random(100),
		title: () => "Murah!",
	};
	const valueFor = (name: string, type: string): unknown => {
		// Eleven times in twelve the likely value is taken. Otherwise the type alone decides,
		// which also lets in nonsense for fields that have a likely value.
		if (likely[name] && random(12)) return likely[name]();
		// Up to three entries, each filled field by field through `valuesFor`, which comes back
		// here for lists within lists.
		if (type.endsWith("[]"))
			return Array.from({ length: random(4) }, () => valuesFor(structs[type.slice(0, -2)]!.fields));
		if (type.startsWith("text")) return any([...names, `${any(names)} : hai`, "", "Random", "dovezave.gat", "\n"]);
		if (type.startsWith("bytes")) return new Uint8Array(random(40)).map(() => random(256));
		if (type === "cards") return [0, 0, 0, 0];
		if (type === "cell") return { x: 26 + random(8), y: 26 + random(8), dir: 0 };
		// The digits that end the type give its width in bits, 16 if there are none, and the
		// number is cut to fit: 30,000 becomes 48 in 8 bits, and 65,535 becomes 255. Numbers of
		// units in the place are mixed in, so that some hit something real.
		const number = any([...ends, ...place.units.keys()]) % 2 ** Number(/\d+$/.exec(type)?.[0] ?? 16);
		return type.startsWith("i") && !random(9) ? -number : number;
	};
	const valuesFor = (fields: Fields): object =>
		Object.fromEntries(fields.map(([name, type]) => [name, valueFor(name, type)]));

	const trail: string[] = [];
	function ask({ player, told, asks }: Trial): void {
		const answers = told.flatMap(({ name }) => FOLLOWS[name]?.split(" ") ?? []);
		// If something was told that has an answer, two asks in three follow it up. The rest, or
		// all when there is none, are split two to one between any packet of the client and a
		// beginning.
		const wanted = answers.length && random(3) ? any(answers) : random(3) ? any(client).name : any(BEGINNINGS);
		const values = valuesFor(client.find(({ name }) => name === wanted)!.fields);
		// Noted before it is asked, so that an ask which throws is the last in the report.
		trail.push(`${player.character.name} ${wanted} ${JSON.stringify(values)}`);
		// Emptied in place, since the trial goes on filling this same array. What stands in it at
		// this player's next turn has been told since this ask.
		told.length = 0;
		asks(wanted, values);
		// Once in twenty asks time moves on, mostly by little, so that what takes time also gets
		// its turn.
		if (!random(20)) trial.pass(any([50, 50, 500, 5000]));
	}

	function check(): void {
		// Searches all accounts as text, wherever in them a sword lies. The pattern needs these
		// four keys side by side and in the order in which `swords` writes them.
		const swords = JSON.stringify(people).matchAll(
			new RegExp(`"id":${SWORD},"amount":1,"worn":\\d+,"refine":(\\d+)`, "g"),
		);
		const marks = [...swords].map(([, mark]) => mark);
		// A mark found twice makes the set smaller: 3, 7, 7 gives 2 against 3. Swords that are
		// gone from the accounts, such as those on the ground, don't count against it.
		expect(new Set(marks).size).toBe(marks.length);
		for (const { player } of players) {
			const { zeny, hp, sp, bag } = player.character;
			const amounts = bag.flatMap((item) => item?.amount ?? []);
			for (const count of [zeny, hp, sp, ...amounts]) expect(Number.isInteger(count) && count <= MOST_ZENY).toBe(true);
			// Money, HP and SP may be 0, but a pile may not: the 1 taken from each amount turns an
			// empty pile into -1. Empty places in the bag were left out above.
			expect(Math.min(zeny, hp, sp, ...amounts.map((amount) => amount - 1))).toBeGreaterThanOrEqual(0);
			expect(bag.length).toBeLessThanOrEqual(100);
		}
	}

	/** Whoever has left, fallen or given all away comes back: there is more to try. */
	function gather({ player }: Trial): void {
		const { character } = player;
		// Put back by hand, without joining anew, so the trial's own hold on this player stays
		// good.
		if (world.players.get(player.id) !== player) world.players.set(player.id, player);
		if (player.fallen) character.hp = 50;
		if (player.place !== place) world.send(player, { map: place.map, x: 30, y: 30 });
		world.arrive(player);
		for (const name of GOODS)
			if (!character.bag.some((item) => item?.id === goodsNamed(name).id)) character.bag.push(pile(name, 50));
		// The piles pushed above may take the bag past the 100 that `check` allows. `Math.min`
		// keeps a shorter bag from being stretched with holes.
		character.bag.length = Math.min(100, character.bag.length);
		if (!character.cart) character.cart = { type: 1, holds: [] };
	}

	for (let asked = 0; asked < ASKS; asked++) {
		try {
			ask(any(players));
			// Runs at 0 as well, so everyone is gathered after the very first ask. With 20,000
			// asks this makes 200 gatherings and 40 checks.
			if (asked % 100 === 0) for (const one of players) gather(one);
			if (asked % 500 === 0) check();
		} catch (error) {
			// The asks are drawn by chance and can't be run again from a seed, so the last fifteen
			// go into the message along with the first stack.
			throw new Error(`${(error as Error).stack}\n\nafter\n${trail.slice(-15).join("\n")}`);
		}
	}
});
