// The neighbours live in the written world, beside somebody who has just come to it.

import { expect, it } from "vitest";
import { serverPacket, type Values } from "../packets";
import { nobody } from "../people";
import { newCharacter, START } from "../rules/character";
import { breedNamed } from "../rules/creatures";
import { goodsNamed } from "../rules/items";
import { ARENA, withArena } from "../world/arena";
import { FIRST_INDEX } from "../world/bag";
import { newGuild } from "../world/guild/hall";
import { World } from "../world/living-world";
import { lettersTo, post } from "../world/mail";
import { describedWorld, distance, groundOf, writtenWords } from "../world/place";
import { Creature, Person } from "../world/units";
import { Household } from "./household";
import { GUILD, NEIGHBOURS } from "./neighbours";

/**
 * The one clock for the whole run. World, guest and neighbours are shared by all tests, which
 * therefore build on each other and must keep their order.
 */
let now = 0;
const world = new World({
	people: nobody(),
	maps: withArena(describedWorld()!),
	words: writtenWords(),
	ground: groundOf,
	// A fixed chance makes every run go the same way, and keep does nothing, so no state is
	// stored.
	chance: () => 0.5,
	keep() {},
	clock: () => now,
	// The wall clock moves with now, so letting the hours pass in the world also brings the
	// evening letters nearer.
	date: () => new Date(2027, 0, 1, 9).getTime() + now,
});
const home = new Household(world);
// Looks once while nobody is in the world yet; the neighbours are expected only after the guest
// arrives.
home.look();

/**
 * Moves the clock in steps of 50 ms with a tick for each, so pass(1) is 20 ticks and takes no real
 * time. Adding to now directly skips the ticks in between.
 */
function pass(seconds: number): void {
	for (const end = now + seconds * 1000; now < end; now += 50) world.tick();
}

/**
 * Everything sent to the guest, oldest first. Tests that look for something new empty it
 * beforehand.
 */
const heard: [name: string, values: Values][] = [];
const stats = { str: 5, agi: 5, vit: 5, int: 5, dex: 5, luk: 5 };
const character = newCharacter(1, { name: "Tetamu", sex: "F", hairStyle: 1, hairColor: 0, stats });
const account = { id: 2_000_001, name: "", email: "", password: { salt: "", hash: "" }, slots: [], storage: [] };
const guest = world.enter(
	account,
	character,
	(name, values = {}) => {
		serverPacket(name, values);
		heard.push([name, values]);
	},
	() => {},
);
/**
 * Sends a request as the guest's own client would.
 */
const asks = (name: string, values: object = {}) => world.answer(guest, { name, values });
/**
 * The name goes in front because listeners cut it off by its length.
 */
const says = (text: string) => asks("GlobalMessage", { text: `Tetamu : ${text}` });
/**
 * Takes everything out of heard, not only the chat, so a call whose result is dropped serves to
 * clear what came before. The guest's own lines arrive under another name and aren't counted.
 */
const answers = () => heard.splice(0).flatMap(([name, { text }]) => (name === "chat" ? [String(text)] : []));
/**
 * Gives the player in the world; home.residents has to be searched instead where a test needs who,
 * with or occupied.
 */
const resident = (name: string) => [...world.players.values()].find((player) => player.character.name === name)!;

it("they come with the first guest, and one of them answers", () => {
	world.arrive(guest);
	pass(12);
	// The guest and every one of the neighbours.
	expect(world.players.size).toBe(1 + NEIGHBOURS.length);
	// Throws away what was said on arrival, so only replies to the question are counted.
	answers();
	says("Hai semua! Kenapa matahari tak turun?");
	pass(8);
	// The question is meant for all, yet a single neighbour speaks.
	expect(answers()).toHaveLength(1);
});

it("who is asked to trade comes over, brings something, and takes what it's worth", () => {
	heard.length = 0;
	says("Smidgen, trade?");
	// Long enough to answer and walk over, and within the 30 seconds for which a neighbour keeps
	// trying to come near.
	pass(25);
	const last = (name: string): Values | undefined => heard.findLast(([packet]) => packet === name)?.[1];
	const friend = resident("Smidgen");
	expect(last("ZC_REQ_EXCHANGE_ITEM")).toEqual({ requesterName: "Smidgen", targetId: friend.id });
	asks("TradeAck", { answer: 3 });
	pass(8);
	expect(last("ZC_ADD_EXCHANGE_ITEM")).toBeDefined();
	// Taken down while the goods are still on the table. A thing there has only a place and an
	// amount, so the rest comes from the friend's bag.
	const [given, zeny] = [
		friend.trade!.things.map(({ at, amount }) => ({ ...friend.character.bag[at], amount })),
		character.zeny,
	];
	expect(given).not.toHaveLength(0);
	asks("TradeOk", {});
	pass(12);
	// The guest's lock lets Smidgen weigh the finished table; by now money has been laid if any is
	// due, and both lock and commit are done on that side.
	expect(friend.trade).toMatchObject({ locked: true, agreed: true });
	// Read before the guest commits, as that ends the trade.
	const money = friend.trade!.zeny;
	asks("TradeCommit", {});
	pass(8);
	expect(last("tradeDone")).toEqual({ result: 0 });
	expect(character.bag).toEqual(expect.arrayContaining(given));
	// The guest offered nothing, so the purse grows by exactly what Smidgen laid.
	expect(character.zeny).toBe(zeny + money);
	expect(character.bonds!.Smidgen).toMatchObject({ past: { trade: 1 } });
});

it("Latch takes people in, allies herself with others, and Nearly joins whoever asks", () => {
	const [latch, nearly] = ["Latch", "Nearly"].map((name) => home.residents.find(({ who }) => who.name === name)!);
	const last = (name: string): Values | undefined => heard.findLast(([packet]) => packet === name)?.[1];
	// Given straight to Latch, so neither who is nearest nor whom whoAnswers would choose plays a
	// part.
	home.happen(latch!, guest, "told", { text: "Boleh masuk guild?", channel: "near" });
	pass(10);
	const { guild_id: guildId, guild_name } = last("ZC_REQ_JOIN_GUILD")!;
	expect(guild_name).toBe(GUILD.name);
	asks("GuildReplyInvite", { guildId, accept: 1 });
	expect(last("ZC_GUILD_NOTICE")).toMatchObject({ subject: GUILD.notice.subject });
	// The guest and everyone on the roster, which also shows that belong has let in all the
	// members.
	expect(last("ZC_MEMBERMGR_INFO")!.members).toHaveLength(1 + Object.keys(GUILD.members).length);
	asks("GuildRequestEmblem", { guildId });
	expect(last("guildEmblem")).toMatchObject({ version: 1 });
	asks("GuildMessage", { text: "Tetamu : Latch, matahari?" });
	pass(8);
	expect(last("guildChat")!.text).toContain("Latch : ");

	// The guest leaves before founding a guild, so that Pelita is the only one they belong to.
	asks("GuildLeave", { guildId, reason: "" });
	const own = newGuild(world, guest, "Pelita");
	asks("GuildInvite", { target: nearly!.player.id });
	pass(8);
	// The list must match in length as well, so nobody but the founder and Nearly is in it.
	expect(own.members).toMatchObject([{ rank: 0 }, { character: nearly!.player.character.id }]);
	asks("GuildMessage", { text: "Tetamu : Hai semua" });
	pass(8);
	// Nearly answers in a guild that isn't the neighbours' own: guildChat takes its possible
	// speakers from the guild the resident is in now.
	expect(last("guildChat")!.text).toContain("Nearly : ");
	// Puts Latch in the guest's place without the walk there.
	Object.assign(latch!.player, { place: guest.place });
	asks("GuildRequestAlliance", { target: latch!.player.id });
	pass(3);
	expect(own.relations).toEqual([{ guild: guildId, enemy: false }]);
});

it("who stands beside somebody in a fight helps, and leaves the creature to them", () => {
	const place = world.place(START.map)!;
	const herd = { creature: "Thornroll", count: 1 };
	// One cell from the guest, and set on them from the start by the foe given below.
	const foe = new Creature(1, place, { x: guest.x + 1, y: guest.y }, breedNamed.get(herd.creature)!, herd);
	world.add(Object.assign(foe, { foe: guest }));
	// Enough hp for the guest to last through half a minute of blows.
	character.hp = 9999;
	pass(30);
	const { hp } = foe.breed;
	expect(foe.hp).toBeLessThan(hp);
	// Stops at half: a blow is held back when even the hardest could take the creature below the
	// share to be left.
	expect(foe.hp).toBeGreaterThanOrEqual(hp / 2);
	// The guest never strikes, and of the neighbours only Smidgen has wounded it.
	expect([...foe.wounds.keys()].map((player) => player.character.name)).toEqual(["Smidgen"]);
});

it("who goes along with somebody rests when they don't stir, and goes home after a while", () => {
	const ladle = home.residents.find(({ who }) => who.name === "Ladle")!;
	character.skills.push(["nv_basic", 9]);
	asks("CreateParty2", { name: "Tetamu", pickup: 0, share: 0 });
	asks("PartyInvite2", { name: "Ladle" });
	pass(15);
	// Set by the party habit once the guest, present and a member, is found.
	expect(ladle.with).toBe(guest);
	asks("PartyMessage", { text: "Tetamu : Ladle, terima kasih!" });
	pass(8);
	const said = heard.filter(([name]) => name === "partyChat").map(([, { text }]) => String(text));
	// Two lines in all: the thanks and one reply. Nobody else in the home is in this party.
	expect(said).toEqual([expect.stringMatching(/^Tetamu/), expect.stringMatching(/^Ladle/)]);
	const minutes = 60_000;
	// The ten minutes go by in one leap without ticks, so the seconds after it are what let Ladle
	// notice the time.
	now += 10 * minutes;
	pass(8);
	expect(ladle.player.sitting).toBe(true);
	now += 10 * minutes;
	pass(8);
	// The second leap makes some twenty minutes together, after which Ladle has left and the guest
	// is alone in the party.
	expect(ladle.with).toBeUndefined();
	expect(world.shared.parties[0]!.members).toEqual([character.id]);
	// Leaves no party behind, as the next test needs Latch to found one.
	asks("LeaveParty");
});

it("whoever is told to asks for it, and goes when the other one does", () => {
	const latch = home.residents.find(({ who }) => who.name === "Latch")!;
	home.happen(latch, guest, "told", { text: "Jom party!", channel: "near" });
	pass(15);
	// Latch has founded the party by now, so its number is taken from the invitation the guest
	// holds.
	asks("ReplyPartyInvite2", { partyId: guest.partyInvitation!.party, accept: 1 });
	pass(15);
	expect(latch.with).toBe(guest);
	asks("LeaveParty");
	pass(3);
	// Once the guest has gone, only a resident is left, so Latch leaves too and the party ends
	// with its last member.
	expect([latch.with, world.shared.parties]).toEqual([undefined, []]);
});

it("whoever was asked for a duel waits in the arena, and gives back a blow for each", () => {
	const latch = home.residents.find(({ who }) => who.name === "Latch")!;
	home.happen(latch, guest, "told", { text: "Duel?", channel: "near" });
	pass(15);
	expect(latch.player.place.map).toBe(ARENA.map);
	// Latch has stepped off the spot on which the guest is about to arrive.
	expect([latch.player.x, latch.player.y]).not.toEqual([ARENA.x, ARENA.y]);
	expect(heard.at(-1)).toMatchObject(["ownChat", { text: expect.stringContaining("Gate Keeper") }]);
	// A high level and much vit raise the guest's maximum, so that the thirty rounds can be borne.
	Object.assign(character, { baseLv: 99, hp: 9999 });
	character.stats.vit = 99;
	world.send(guest, ARENA);
	world.arrive(guest);
	pass(1);
	// Set once the guest is in the arena, so that hp starts at the real maximum and the comparison
	// below can show a loss.
	character.hp = guest.maxHp;
	// However long it goes on, nobody falls.
	for (let blow = 0; blow < 30; blow++) {
		// Goes beside Latch anew before each blow, in case either of them has moved.
		asks("WalkToXY", { to: { x: latch.player.x + 1, y: latch.player.y } });
		pass(1);
		asks("ActionRequest", { target: latch.player.id, action: 0 });
		pass(3);
	}
	expect(character.hp).toBeLessThan(guest.maxHp);
	// After thirty rounds of four seconds the guest has been hit, but is still standing.
	expect(character.hp).toBeGreaterThan(0);
});

it("they become friends from afar, and answer there", () => {
	heard.length = 0;
	// Leaves heard as it is, so the lists below grow: one whisper after the question, two after
	// the acceptance.
	const whispers = (): unknown[] => heard.flatMap(([name, { sender }]) => (name === "ZC_WHISPER" ? [sender] : []));
	asks("WisMessage", { name: "Ladle", text: "friend?" });
	pass(8);
	expect(whispers()).toEqual(["Ladle"]);
	const { id } = resident("Ladle");
	// The reply needs both the account's id and the character's, which are different numbers.
	asks("FriendsListReply", { accountId: id, charId: resident("Ladle").character.id, accept: 1 });
	pass(8);
	expect(whispers()).toEqual(["Ladle", "Ladle"]);
	// The guest's own list shows the friendship, so the acceptance has gone through and wasn't
	// merely talked about.
	expect(character.friends).toMatchObject([{ name: "Ladle" }]);
});

it("the couple adopts whoever goes with them and asks, also the next one", () => {
	const parents = home.residents.filter(({ who }) => who.spouse);
	const members = [guest, ...parents.map(({ player }) => player)].map((player) => player.character.id);
	// The party is written straight into the world. Setting with alone wouldn't last, since the
	// party habit clears a companion who shares no party.
	Object.assign(world.shared, { parties: [{ members }] });
	for (const parent of parents) parent.with = guest;
	for (const count of [1, 2]) {
		heard.length = 0;
		// Grown up again: the couple asks nobody who is still a baby.
		delete character.baby;
		// Gives the couple time to marry anew, which they do once their marriage has a child.
		pass(8);
		asks("WisMessage", { name: "Latch", text: "adopt?" });
		pass(8);
		const [, invitation] = heard.find(([name]) => name === "adoptionInvite")!;
		// The invitation holds both parents' ids, and they go back as they came.
		asks("Adopt_reply", { ...invitation, accept: 1 });
		// One family with a child after the first round and two after the second, so the earlier
		// adoption is kept.
		expect([character.baby, world.shared.families.filter(({ child }) => child)]).toMatchObject([
			true,
			{ length: count },
		]);
	}
	// Undoes what was set by hand, so the couple doesn't follow the guest through the later tests.
	for (const parent of parents) parent.with = undefined;
	world.shared.parties = [];
});

it("Thimble buys furs, and pays for them", () => {
	const thimble = resident("Thimble");
	expect(thimble.buyingStore?.wants).toHaveLength(5);
	// The guest is put right where Thimble sits, so distance can't stand in the way of the sale.
	world.send(guest, { map: thimble.place.map, x: thimble.x, y: thimble.y });
	world.arrive(guest);
	pass(1);
	const fur = goodsNamed("Rabbit Fur").id;
	// The whole bag is replaced, which makes FIRST_INDEX the place of the furs.
	guest.character.bag = [{ id: fur, amount: 3, worn: 0 }];
	const before = guest.character.zeny;
	const { id: storeId } = thimble.buyingStore!;
	asks("ReqTradeBuyingStore", { AID: thimble.id, storeId, items: [{ index: FIRST_INDEX, itemId: fur, amount: 3 }] });
	// The furs are the first thing wanted, so three of them bring three times the first price.
	expect(guest.character.zeny - before).toBe(3 * thimble.buyingStore!.wants[0]!.price);
});

it("whoever can be seen answers", () => {
	const { x, y } = resident("Thimble");
	// Fifteen cells off: far beyond talking side by side, but still in sight, and sight is what
	// whoIsMeant goes by.
	world.send(guest, { map: "dovezave", x, y: y - 15 });
	world.arrive(guest);
	pass(1);
	answers();
	says("Thimble, apa khabar?");
	pass(8);
	expect(answers()).toContainEqual(expect.stringContaining("Thimble : "));
});

it("whoever comes to somebody stands in nobody's way", () => {
	const keeper = [...guest.place.units.values()].find(
		(unit) => unit instanceof Person && unit.about.name === "Jory Pell",
	)!;
	// Close to the keeper on purpose, so that some of the cells around the guest are also next to
	// the keeper.
	world.send(guest, { map: "dovezave", x: keeper.x - 2, y: keeper.y - 1 });
	world.arrive(guest);
	const thimble = home.residents.find(({ who }) => who.name === "Thimble")!;
	// Busy for the next minute, so that Thimble's own habits don't interfere with the walk; set
	// back to 0 at the end.
	thimble.occupied = world.now + 60_000;
	home.approach(thimble, "dovezave", guest, 2);
	pass(10);
	// Stops at the reach asked for, 2, and no nearer.
	expect(distance(thimble.player, guest)).toBe(2);
	// Two cells or more from the keeper, so of the cells that would do, one out of the keeper's
	// way was chosen.
	expect(distance(thimble.player, keeper)).toBeGreaterThan(1);
	thimble.occupied = 0;
});

it("somebody buys from the stall of a player who is alone", () => {
	// Kept to be put back at the end, because the test gives the guest a cart.
	const { zeny, bag, cart } = character;
	const potion = goodsNamed("Red Potion");
	character.cart = { type: 1, holds: [{ id: potion.id, amount: 30, worn: 0 }] };
	world.send(guest, { map: "dovezave", x: 152, y: 194 });
	world.arrive(guest);
	// Set by hand in place of using a skill, as the stall habit does through offerStall.
	guest.stallSlots = 3;
	asks("OpenVending", { title: "Ubat", open: 1, items: [{ index: FIRST_INDEX, amount: 30, price: 40 }] });
	pass(60);
	// How many are bought is left open; the purse must agree with it. Five sold at 40 would make
	// 200.
	const sold = 30 - guest.stall!.wares[0]!.amount;
	expect(sold).toBeGreaterThan(0);
	expect(character.zeny).toBe(zeny + 40 * sold);
	asks("CloseVending");
	Object.assign(character, { bag, cart });
});

it("somebody sells to the store of a player who is alone, as much as it can pay", () => {
	pass(2);
	const { bag, zeny } = character;
	const [fur, permit] = ["Wolf Pelt", "Shabby Purchase Street Stall"].map((name) => goodsNamed(name).id);
	// The pelt takes the first place and the permit the second, hence the + 1 when the permit is
	// used.
	character.bag = [fur!, permit!].map((id) => ({ id, amount: 1, worn: 0 }));
	character.zeny = 1000;
	asks("UseItem", { index: FIRST_INDEX + 1, target: guest.id });
	// Thirty are wanted at 100 each, but the limit of 100 pays for one.
	const items = [{ itemId: fur, amount: 30, price: 100 }];
	asks("ReqOpenBuyingStore", { zenyLimit: 100, result: 1, storeName: "Bulu", items });
	expect(guest.buyingStore).toBeDefined();
	pass(60);
	// One pelt bought: 1000 less 100 is 900, the stack of 1 becomes 2, and with its money spent
	// the store is closed.
	expect([character.zeny, character.bag[0], guest.buyingStore]).toEqual([
		900,
		{ id: fur, amount: 2, worn: 0 },
		undefined,
	]);
	// Others would have, and come too late.
	const lines = NEIGHBOURS.flatMap((who) => who.answers.sells ?? []);
	// Among all the lines a neighbour may say when selling, just one is heard, so those who came
	// too late keep quiet.
	expect(answers().filter((said) => lines.some((line) => said.endsWith(String(line))))).toHaveLength(1);
	Object.assign(character, { bag, zeny });
});

it("all of them write on the first evening, answer letters, and send back what comes with one", () => {
	const box = () => lettersTo(world, character);
	// Past the time after which each neighbour writes, counted from when the guest was first seen.
	now += 70 * 60_000;
	pass(8);
	// Sorted on both sides, because the order in which they write doesn't matter.
	expect(
		box()
			.map(({ sender }) => sender)
			.sort(),
	).toEqual(NEIGHBOURS.map(({ name }) => name).sort());
	for (const { id } of box()) asks("Mail_return", { id });
	pass(8);
	// Letters sent back are thrown away by those who wrote them, so none are left in the world and
	// they don't write again.
	expect(world.shared.letters).toEqual([]);
	const to = resident("Smidgen").character.id;
	const letter = { to, from: character.id, sender: "Tetamu", title: "Hai", body: "Terima kasih!", zeny: 50 };
	post(world, letter);
	pass(8);
	// The first is the guest's own letter, back with its 50 zeny; the second is the reply, which
	// carries none.
	expect(box()).toMatchObject([
		{ sender: "Smidgen", zeny: 50, returned: true },
		{ sender: "Smidgen", title: "Balasan Smidgen", zeny: 0 },
	]);
});

it("one can buy from the stall on the square, and everyone leaves with the last guest", () => {
	world.send(guest, { map: "dovezave", x: 160, y: 196 });
	world.arrive(guest);
	pass(3);
	character.zeny = 5000;
	const keeper = resident("Sundry");
	const { sells } = NEIGHBOURS.find(({ stall }) => stall)!.stall!;
	// The stall lays out its wares in the order of sells, so a name's position there is also its
	// place in the stall.
	const at = Object.keys(sells).indexOf("Pet Incubator");
	asks("PurchaseReq2", { owner: keeper.id, shop: keeper.stall!.id, items: [{ index: at + FIRST_INDEX, amount: 1 }] });
	// Each entry of sells holds an amount and then a price, so [1] is what one costs.
	expect(character.zeny).toBe(5000 - sells["Pet Incubator"]![1]);
	world.leave(guest);
	pass(2);
	// The guest was the last player, and two seconds later the neighbours are gone as well.
	expect(world.players.size).toBe(0);
});

it("of two who come by together one is greeted, and both hear it", () => {
	// Each friend gets a list of their own, so what the two hear can be compared.
	const friends = [2, 3].map((number) => {
		const told: string[] = [];
		const slot = newCharacter(number, { name: `Kawan ${number}`, sex: "M", hairStyle: 1, hairColor: 0, stats });
		const player = world.enter(
			{ ...account, id: account.id + number },
			Object.assign(slot, { map: "dovezave", x: 148, y: 197 }),
			(_, { text = "" } = {}) => void told.push(String(text)),
			() => {},
		);
		world.arrive(player);
		return told;
	});
	pass(15);
	const [first, second] = friends.map((told) => told.filter((text) => text.startsWith("Thimble : ")));
	expect(first).toHaveLength(1);
	// The very same line in both lists: it was said once for the two of them, and neither got a
	// greeting of their own.
	expect(second).toEqual(first);
});
