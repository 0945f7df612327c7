/*
 * Plays short scenes in a trial world and checks what the clients hear and what the characters are
 * left with. A test joins one or more characters, sends requests through asks, and reads the
 * answers from heard or told. Where something takes time, trial.pass has to come between the
 * request and the check. Some scenes set the character, the shop or the storage directly, which
 * skips the steps that would lead there. Every test starts with a new world, so bags, places and
 * clocks don't carry over.
 */
import { beforeEach, describe, expect, it } from "vitest";
import type { Character, Item } from "../people";
import { goodsNamed } from "../rules/items";
import { FIRST_INDEX } from "./bag";
import { takeUpJob } from "./jobs";
import { World } from "./living-world";
import { openField } from "./place";
import { befall } from "./states";
import { type Trial, TrialWorld } from "./trial-world.fixture";
import { Person } from "./units";

let trial: TrialWorld;
beforeEach(() => {
	trial = new TrialWorld();
});

/**
 * The order of the arguments is the order of the places in the bag. A thing with only a name is a
 * single one that isn't worn; worn is the number of the place on the body, such as 2 for a knife
 * in the hand.
 */
const holds = (...things: (readonly [name: string, amount?: number, worn?: number])[]): Pick<Character, "bag"> => ({
	bag: things.map(([name, amount = 1, worn = 0]): Item => ({ id: goodsNamed(name).id, amount, worn })),
});
/**
 * Place 0 of a bag is number 2 in requests, place 1 is 3, and so on.
 */
const FIRST = 2;
const uses = ({ asks }: Trial, place = 0): void => asks("UseItem", { index: FIRST + place });

it("lets creatures live on the land of an island, not in a heap where players arrive", () => {
	const about = { name: "Pulau", width: 90, height: 90, arrival: [4, 4] as [number, number], warps: [], people: [] };
	const ground = openField(about.width, about.height);
	// Only the columns 0 to 20 stay walkable, so the land is a strip of 21 by 90 cells, with the
	// arrival in its corner.
	for (let cell = 0; cell < ground.walkable.length; cell++) if (cell % about.width > 20) ground.walkable[cell] = 0;
	let last = 1;
	// The same row of numbers comes at every run, so the spread below can't differ from one run to
	// the next. The product stays below 2 to the 53rd, so nothing is lost to rounding.
	const chance = (): number => (last = (last * 16807) % 2147483647) / 2147483647;
	const herds = [{ creature: "Poring", count: 60 }];
	const world = new World({
		...trial.world.setting,
		maps: { island: { ...about, herds } },
		ground: () => ground,
		chance,
	});
	const creatures = [...world.place("island")!.units.values()];
	expect(creatures).toHaveLength(60);
	// The herd must use more than 15 of the 21 columns. The corner of 10 by 10 is 100 of 1890
	// cells, so an even spread puts about 3 of the 60 there; 15 or more would be a heap.
	expect(new Set(creatures.map(({ x }) => x)).size).toBeGreaterThan(15);
	expect(creatures.filter(({ x, y }) => Math.max(x, y) < 10).length).toBeLessThan(15);
});

it("lets a player come back to where a creature has strayed meanwhile, but not onto another player", () => {
	trial.creature("Poring", { x: 30, y: 30 });
	expect(trial.join(0).player).toMatchObject({ x: 30, y: 30 });
	// The first player stands on the creature's cell, which is allowed. The second wants the same
	// cell, finds a player on it and is moved one to the side.
	expect(trial.join(0).player).toMatchObject({ x: 31, y: 30 });
});

describe("who comes into sight", () => {
	it("is shown with shield, ailments and cart; a creature's name comes a moment later", () => {
		// 32 is where the shield is worn. The shield comes in a look message of its own, while the
		// ailment and the cart are part of how the unit is shown.
		const { player } = trial.join(5, undefined, { ...holds(["Guard", 1, 32]), cart: { type: 2, holds: [] } });
		befall(trial.world, player, "poison");
		const creature = trial.creature("Poring", { x: 31, y: 30 });
		const other = trial.join(0, { x: 32, y: 30 });
		expect(other.heard("idle_unitType").find(({ AID }) => AID === player.id)).toMatchObject({
			healthState: 1,
			effectState: 128,
		});
		expect(other.heard("look")).toContainEqual({ id: player.id, look: 2, value: 0, shield: 2102 });
		// The name is empty at first and follows in a message of its own, so time must pass before
		// it can be checked.
		expect(other.heard("idle_unitType").find(({ AID }) => AID === creature.id)).toMatchObject({ name: "" });
		trial.pass(100);
		expect(other.heard("ZC_ACK_REQNAMEALL_NPC")).toEqual([{ gid: creature.id, name: "Poring" }]);
	});
});

it("who sits and is asked to walk stands up first", () => {
	const one = trial.join(0);
	one.asks("ActionRequest", { action: 2 });
	// Drops what was heard on joining and sitting down, so that the list below holds just the
	// answer to the walk.
	one.told.length = 0;
	one.asks("WalkToXY", { to: { x: 33, y: 30 } });
	// The order counts: a client that got the walk first would move somebody who still sits.
	expect(one.told.map(({ name }) => name)).toEqual(["ZC_NOTIFY_ACT", "ownWalk"]);
	expect(one.heard("ZC_NOTIFY_ACT")).toMatchObject([{ type: 3 }]);
});

it("tells how much of each stat gear, cards and prayers give", () => {
	const one = trial.join(1, undefined, {
		bag: [{ id: goodsNamed("Cotton Shirt").id, amount: 1, worn: 16, cards: [goodsNamed("Stumpling Card").id] }],
	});
	// 15 is the third stat, 13 + 2. The character's own 30 is told apart from the 2 that the shirt
	// and its card give, not as a sum of 32.
	expect(one.heard("statBonus")).toContainEqual({ stat: 15, value: 30, bonus: 2 });
});

it.each([
	["without the skill", [], 2],
	["at its first level", [["al_warp", 1]], 1],
	["at a higher one", [["al_warp", 3]], 0],
] as const)("answers /memo %s", (_, skills, result) => {
	// The table is read-only through as const, so each pair is copied into one that a character
	// may hold.
	const one = trial.join(4, undefined, { skills: skills.map(([key, level]) => [key, level]) });
	one.asks("RequestMemo");
	expect(one.heard("memoAnswer")).toEqual([{ result }]);
	// Only result 0 leaves a memo behind. With the other two the list may be missing altogether,
	// which counts as none.
	expect(one.player.character.memos?.length ?? 0).toBe(result ? 0 : 1);
});

it.each([
	["flying off", 0, (one: Trial) => uses(one)],
	["/memo", 1, (one: Trial) => one.asks("RequestMemo")],
	["a gate", 2, (one: Trial) => one.asks("UseSkillToPos", { skill: 27, level: 1, x: 31, y: 30 })],
	["a firework", 3, (one: Trial) => uses(one, 1)],
])("%s is not done indoors, and nothing is lost by trying", (_, reason, tries) => {
	const one = trial.join(4, undefined, holds(["Fly Wing"], ["Firework"], ["Blue Gemstone"]));
	// The place turns indoor after the player has joined, so the rule has to look at the place
	// when something is tried, not on arrival.
	Object.assign(one.player.place.about, { kind: "indoor" });
	tries(one);
	// Gives a cast the time to end. Something used up late would then be missing from the three
	// things counted below.
	trial.pass(2000);
	expect(one.heard("mapRestriction")).toEqual([{ reason }]);
	expect(one.player.character.bag.filter(Boolean)).toHaveLength(3);
});

describe("a fallen chief", () => {
	const slay = (bag: Pick<Character, "bag">): Trial => {
		const helper = trial.join(1, { x: 30, y: 31 });
		const hero = trial.join(1, undefined, bag);
		const chief = trial.creature("Cairn Golem", { x: 31, y: 30 }, { hp: 1 });
		// The hero leads by 1601, while the chief has 1 left for the helper to strike off. So the
		// last blow and the greatest wound belong to different players.
		chief.wounds.set(hero.player, 2000).set(helper.player, 399);
		trial.pass(100);
		// Fixes the rolls before the blow falls, so that the outcome is the same at each run.
		trial.chance = 0.1;
		helper.asks("ActionRequest", { target: chief.id, action: 0 });
		trial.pass(100);
		expect(helper.heard("mvp")).toEqual([{ id: hero.player.id }]);
		// The helper hears who was best, since that is told to those around, but gets no
		// experience for it.
		expect(helper.heard("mvpExp")).toEqual([]);
		return hero;
	};

	it("rewards whoever hurt it most", () => {
		const hero = slay(holds(["Knife", 1, 2]));
		expect(hero.heard("mvpExp")).toHaveLength(1);
		const { itemId } = hero.heard("mvpItem")[0]!;
		expect(hero.player.character.bag.some((item) => item?.id === itemId)).toBe(true);
	});

	it("leaves the reward on the ground for those who carry too much", () => {
		// 400 anvils are more than the hero can carry, so the prize that was announced has to turn
		// up among the things on the ground.
		const hero = slay(holds(["Anvil", 400]));
		expect(hero.heard("mvpOverweight")).toHaveLength(1);
		expect([...hero.player.place.items.values()].map(({ item }) => item.id)).toContain(
			hero.heard("mvpItem")[0]!.itemId,
		);
	});
});

describe("things do what they say", () => {
	it("food gives back, and a potion of speed drives", () => {
		const one = trial.join(0, undefined, holds(["Shepherd's Stew"], ["Speed Potion"], ["Plum Pie"]));
		one.player.character.hp = 1;
		uses(one);
		expect(one.player.character.hp).toBe(1 + 210);
		uses(one, 2);
		expect(one.player.character.hp).toBeGreaterThan(250);
		const { speed } = one.player;
		uses(one, 1);
		// A lower number is faster. It must also be told to the client, as stat 0.
		expect(one.player.speed).toBeLessThan(speed);
		expect(one.heard("stat")).toContainEqual({ stat: 0, value: one.player.speed });
	});

	it("a scroll is cast once, by anyone, costs nothing more, and is used up only then", () => {
		const one = trial.join(0, undefined, { ...holds(["Scroll of Embers"]), skills: [], sp: 0 });
		one.player.character.sp = 0;
		const foe = trial.creature("Grey Wolf", { x: 32, y: 30 });
		const read = { level: 3, skill: 19, target: foe.id };
		uses(one);
		expect(one.heard("ZC_AUTORUN_SKILL")).toMatchObject([{ skill_id: 19, skill_lv: 3, skill_type: 1 }]);
		// Nobody has the id 1, so the cast fails. The scroll must still be there for the next try.
		one.asks("UseSkillToId", { ...read, target: 1 });
		expect([one.heard("skillFail").length, one.player.character.bag[0]]).toMatchObject([1, { amount: 1 }]);
		one.asks("UseSkillToId", read);
		trial.pass(6000);
		// The three strikes are those of level 3. The used place turns into null and isn't cut
		// out, so the things behind it keep their numbers.
		expect([one.heard("ZC_NOTIFY_SKILL"), one.player.character.bag]).toMatchObject([[{ count: 3 }], [null]]);
		// The scroll allowed one cast, and this character has no skill of its own to fall back on,
		// so the same request is now refused.
		one.asks("UseSkillToId", read);
		expect(one.heard("skillFail").at(-1)).toMatchObject({ reason: 0 });
	});

	it.each([
		[
			"on another map",
			1,
			({ player, asks }: Trial) => {
				// The character is itself given as the destination, and LoadEndAck reports that
				// the client has loaded the map. The opened scroll must be forgotten on the way.
				trial.world.send(player, player.character);
				asks("LoadEndAck");
			},
		],
		["and given away", 0, ({ asks }: Trial) => asks("DropItem", { index: FIRST, amount: 1 })],
	])("a scroll that was opened %s has nothing to do with the same spell of one's own", (_, left, happens) => {
		// The character knows the spell at the very level of the scroll, so the request below
		// looks the same for both. Only the bag tells which was used.
		const one = trial.join(2, undefined, { ...holds(["Scroll of Embers"]), skills: [["mg_firebolt", 3]] });
		uses(one);
		happens(one);
		const foe = trial.creature("Grey Wolf", { x: 32, y: 30 });
		one.asks("UseSkillToId", { level: 3, skill: 19, target: foe.id });
		trial.pass(6000);
		expect(one.heard("ZC_NOTIFY_SKILL")).toMatchObject([{ count: 3 }]);
		// After the change of map the scroll is still held, so 1 is left: the cast was the
		// player's own. After dropping it, 0 are left and the cast works all the same.
		expect(one.player.character.bag.filter(Boolean)).toHaveLength(left);
	});

	it("a box holds something else, and an antidote helps against poison", () => {
		const one = trial.join(0, undefined, holds(["Gift Box"], ["Green Potion"]));
		uses(one);
		expect(one.heard("ZC_ITEM_PICKUP_ACK")).toHaveLength(1);
		befall(trial.world, one.player, "poison");
		// The box is used up by now, yet the potion still answers to its old place.
		uses(one, 1);
		expect(one.heard("unitState").at(-1)).toMatchObject({ healthState: 0 });
	});
});

describe("gear", () => {
	const [ACOLYTE, BARD, DANCER] = [4, 19, 20];
	// The location offers all places at once, so where the thing ends up is decided by the thing
	// and its wearer, not by the request.
	const puts = (job: number, sex: "F" | "M", name: string): Trial => {
		const one = trial.join(job, undefined, { ...holds([name]), sex });
		one.asks("EquipItem", { index: FIRST, location: 0xffff });
		return one;
	};

	// The last column is the place where it is worn, and 0 means refused. The Rope shows that job
	// and sex both count: only the female dancer may wear it.
	it.each([
		[0, "M", "Knife", 2],
		[ACOLYTE, "M", "Knife", 0],
		[ACOLYTE, "M", "Club", 2],
		[DANCER, "F", "Rope", 2],
		[DANCER, "M", "Rope", 0],
		[BARD, "M", "Rope", 0],
	] as const)("job %i, %s, wears a %s at %i", (job, sex, name, worn) => {
		const { player, heard } = puts(job, sex, name);
		expect(player.character.bag[0]!.worn).toBe(worn);
		// A thing that is put on is answered with its place, a refusal with result 1 instead.
		expect(heard("ZC_REQ_WEAR_EQUIP_ACK")).toMatchObject([worn ? { location: worn } : { result: 1 }]);
	});

	it("falls from hands that have learned another trade", () => {
		const { player, heard } = puts(0, "M", "Knife");
		// They know nothing of a hat that is no more either.
		player.character.bag.push({ id: 65_000, amount: 1, worn: 256 });
		takeUpJob(trial.world, player, ACOLYTE);
		// Both must come off, the knife because an acolyte may not hold it, and the other although
		// its id is unknown.
		expect(player.character.bag.map((item) => item?.worn)).toEqual([0, 0]);
		expect(heard("unequipAnswer")[0]).toEqual({ index: FIRST, location: 2 });
	});

	it("takes a card where one is free, but not over its maker's mark", () => {
		const one = trial.join(0, undefined, holds(["Fabre Card"], ["Sword"], ["Sword"], ["Sword"]));
		// The card lies at place 0 and the first sword, at place 1, has no cards at all. The other
		// two get theirs here.
		const [, , half, forged] = one.player.character.bag;
		half!.cards = [4005, 0, 0, 0];
		forged!.cards = [255, 0, 7, 0];
		one.asks("UseCard", { index: FIRST });
		// A 0 is a free slot. The forged sword has two of them but begins with 255, which marks
		// its maker, so it isn't offered.
		expect(one.heard("cardCandidates")).toEqual([{ items: [{ index: FIRST + 1 }, { index: FIRST + 2 }] }]);
	});

	it("has room for two rings", () => {
		const one = trial.join(0, undefined, holds(["Copper Ring"], ["Copper Ring"], ["Copper Ring"]));
		// 136 is 128 + 8, both ring places together. The first ring goes to 8 and the second to
		// 128; the third finds both taken and replaces the first.
		for (const place of [0, 1, 2]) one.asks("EquipItem", { index: FIRST + place, location: 136 });
		expect(one.player.character.bag.map((ring) => ring!.worn)).toEqual([0, 128, 8]);
	});
});

// Three knives at 50 cost 150, so 149 is one short. In the third row 98 rings leave room for two
// more things, and each of the three knives needs a place of its own.
it.each([
	["too little money", { zeny: 149 }, 3, 1],
	["too weak a back", { zeny: 1_000_000 }, 300, 2],
	["room for two", holds(...Array.from({ length: 98 }, () => ["Copper Ring"] as const)), 3, 3],
	["all that it takes", { zeny: 150 }, 3, 0],
])("who wants to buy knives with %s gets all or nothing", (_, more, amount, result) => {
	// What the row brings comes last, so its bag replaces the empty one from holds.
	const { player, asks, heard } = trial.join(0, undefined, { ...holds(), skills: [], ...more });
	// The purchase changes the character itself, so the state before it has to be a copy.
	const { zeny, bag } = structuredClone(player.character);
	player.shop = new Person(1, player.place, { name: "", role: "shop", at: [30, 30] });
	asks("NpcBuyListSend", { items: [{ itemId: 1201, amount }] });
	expect(heard("shopBought")).toEqual([{ result }]);
	const bought = result ? 0 : amount;
	expect([player.character.zeny, player.character.bag.length]).toEqual([zeny - 50 * bought, bag.length + bought]);
});

it("what is too heavy stays in the storage and on the ground", () => {
	const { player, asks, heard } = trial.join(0, undefined, { ...holds(["Anvil", 158]), skills: [] });
	// Each of the three piles is an object of its own. If they shared one, taking from one would
	// change the amounts of the others.
	const anvils = { ...player.character.bag[0]!, amount: 5 };
	player.account.storage.push({ ...anvils });
	player.storage = true;
	trial.world.drop(player.place, player, anvils);
	const [lying] = player.place.items.keys();
	for (const [bag, shelf, ground] of [
		[158, 5, 1],
		[20, undefined, 0],
	]) {
		// Storage numbers start at 1, not at 2 as in a bag.
		asks("MoveFromKafra", { index: 1, amount: 5 });
		asks("TakeItem", { target: lying });
		const amounts = [player.character.bag[0]!.amount, player.account.storage[0]?.amount, player.place.items.size];
		expect(amounts).toEqual([bag, shelf, ground]);
		// Makes the bag light for the second round: 10 + 5 from the storage + 5 from the ground
		// are the 20 expected there.
		player.character.bag[0]!.amount = 10;
	}
	// Both tries are refused with 2 in the first round and work in the second. A result that is
	// left out counts as 0, which is success.
	expect(heard("ZC_ITEM_PICKUP_ACK").map(({ result }) => result ?? 0)).toEqual([2, 2, 0, 0]);
});

it("who finds the storage full is told", () => {
	const { player, asks, heard } = trial.join(0, undefined, holds(["Knife", 1]));
	const [knife] = player.character.bag;
	// These fill all 300 places. The knife must then stay in the bag, as a move that fails may not
	// take anything.
	player.account.storage.push(...Array.from({ length: 300 }, () => ({ ...knife! })));
	player.storage = true;
	asks("MoveToKafra", { index: FIRST_INDEX, amount: 1 });
	expect(heard("ownChat")).toEqual([{ text: "Simpanan Kafra sudah penuh." }]);
	expect(player.character.bag[0]).toMatchObject({ amount: 1 });
});

it("too heavy a bag keeps one from fighting, and from getting one's breath back", () => {
	const one = trial.join(0, undefined, holds(["Anvil", 400], ["Knife", 1, 2]));
	const foe = trial.creature("Poring", { x: 31, y: 30 });
	one.player.character.hp = 5;
	one.asks("ActionRequest", { target: foe.id, action: 0 });
	// Long enough for health to come back if the weight didn't prevent it; the 5 must stay as it
	// was.
	trial.pass(13_000);
	expect(one.heard("attackFail")).toEqual([{ reason: 1 }]);
	expect(one.heard("statusStart")).toMatchObject([{ status: 36, id: one.player.id }]);
	expect(one.player.character.hp).toBe(5);
});

describe("a merchant's cart and stall", () => {
	const potions = (amount: number): Item => ({ id: 501, amount, worn: 0 });

	it("takes things in and gives them back", () => {
		const broken: Item = { id: goodsNamed("Knife").id, amount: 1, worn: 0, damaged: true };
		const one = trial.join(5, undefined, { bag: [potions(9), broken], cart: { type: 1, holds: [] } });
		one.asks("PutItemToCart", { index: FIRST, amount: 4 });
		one.asks("PutItemToCart", { index: FIRST + 1, amount: 1 });
		expect(one.heard("ZC_ADD_ITEM_TO_CART")).toMatchObject([
			{ index: FIRST, amount: 4, itemId: 501 },
			{ index: FIRST + 1, amount: 1, damaged: 1 },
		]);
		// The cart holds only 4, so asking for 9 gives nothing, not the 4. Then 3 come back: the
		// bag has 9 - 4 + 3 = 8 and the cart 1.
		one.asks("GetItemFromCart", { index: FIRST, amount: 9 });
		one.asks("GetItemFromCart", { index: FIRST, amount: 3 });
		expect(one.player.character.bag[0]).toMatchObject({ amount: 8 });
		expect(one.player.character.cart?.holds[0]).toMatchObject({ amount: 1 });
	});

	it("sells what is laid out, for its price, while there is some", () => {
		const seller = trial.join(5, undefined, { cart: { type: 1, holds: [potions(9)] }, zeny: 0 });
		const buyer = trial.join(0, { x: 33, y: 30 }, { bag: [], zeny: 300 });
		// The skill offers the slots, here 3, and comes before the stall can be opened.
		seller.asks("UseSkillToId", { skill: 41, level: 1, target: seller.player.id });
		expect(seller.heard("vendingOffered")).toEqual([{ slots: 3 }]);
		seller.asks("OpenVending", { title: "Murah!", open: 1, items: [{ index: FIRST, amount: 5, price: 100 }] });
		expect(buyer.heard("shopSign")).toEqual([{ id: seller.player.id, title: "Murah!" }]);
		buyer.asks("VendingListReq", { target: seller.player.id });
		const [{ venderId: shop } = {}] = buyer.heard("ZC_PC_PURCHASE_ITEMLIST_FROMMC");
		const buys = (amount: number) =>
			buyer.asks("PurchaseReq2", { owner: seller.player.id, shop, items: [{ index: FIRST, amount }] });
		// 6 are more than the 5 laid out, which is answered with 4. For 4 the price is 400, but
		// the buyer has 300, which is answered with 1. Then 2 for 200 go through.
		buys(6);
		buys(4);
		buys(2);
		expect(buyer.heard("vendingBought").map(({ result }) => result)).toEqual([4, 1, 0]);
		expect([buyer, seller].map(({ player }) => player.character.zeny)).toEqual([100, 200]);
		expect(buyer.player.character.bag).toMatchObject([potions(2)]);
		// What is sold comes straight out of the cart, 9 - 2 = 7, and not just off the 5 laid out.
		expect(seller.player.character.cart?.holds[0]).toMatchObject({ amount: 7 });
	});

	it("lists what is left when something is sold out", () => {
		const wings: Item = { id: 601, amount: 1, worn: 0 };
		const seller = trial.join(5, undefined, { cart: { type: 1, holds: [potions(9), wings] } });
		const buyer = trial.join(0, { x: 33, y: 30 });
		// Set by hand in place of using the skill, which gives the slots in the test above.
		seller.player.stallSlots = 3;
		const items = [0, 1].map((at) => ({ index: FIRST + at, amount: 1, price: 5 }));
		seller.asks("OpenVending", { title: "Murah!", open: 1, items });
		// Asks afresh each time and takes the latest list, since the older ones stay among what
		// was heard.
		const looks = () => {
			buyer.asks("VendingListReq", { target: seller.player.id });
			return buyer.heard("ZC_PC_PURCHASE_ITEMLIST_FROMMC").at(-1)!;
		};
		const { venderId: shop } = looks();
		buyer.asks("PurchaseReq2", { owner: seller.player.id, shop, items: [{ index: FIRST + 1, amount: 1 }] });
		// The only wing is gone, so its row must vanish while the potions stay on sale.
		expect(looks().items).toMatchObject([{ itemId: 501 }]);
	});
});
