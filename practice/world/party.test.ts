/*
 * Tries out parties through the packets that players send and the messages they get back. Before
 * each test three players of the same job stand side by side, and the first has already begun the
 * party Pelita; the others belong to none until a test invites them. Most checks read the last
 * message of a kind that somebody heard, so the order of the requests matters. The saved data is
 * kept at hand as well, for starting a second world from it.
 */
import { beforeEach, expect, it } from "vitest";
import type { Values } from "../packets";
import { nobody } from "../people";
import { breedNamed } from "../rules/creatures";
import { hurtCreature, hurtPlayer } from "./fighting";
import { type Trial, TrialWorld } from "./trial-world.fixture";
import { Creature } from "./units";

let trial: TrialWorld;
let people: ReturnType<typeof nobody>;
let leader: Trial;
let friend: Trial;
let other: Trial;

const last = (who: Trial, name: string): Values | undefined => who.heard(name).at(-1);
/**
 * Who is in the party as this player was last told, or an empty list if they never were.
 */
const names = (who: Trial): unknown[] =>
	((last(who, "partyinfo")?.members ?? []) as { playerName: string }[]).map(({ playerName }) => playerName);
const nameOf = ({ player }: Trial): string => player.character.name;

/**
 * Asks and answers in one go. The number of the party comes from the request that was heard last,
 * and an accept of 0 declines.
 */
function invite(by: Trial, whom: Trial, accept = 1): void {
	by.asks("PartyInvite", { target: whom.player.id });
	whom.asks("ReplyPartyInvite2", { partyId: last(whom, "ZC_PARTY_JOIN_REQ")?.GRID, accept });
}
/**
 * All three options are sent each time, so whatever is left out is switched off: share(0, 1) also
 * ends the sharing of experience.
 */
const share = (exp: number, pickup = 0, loot = 0): void =>
	leader.asks("PartyChangeOption", { exp, pickup, share: loot });

/**
 * Puts a Lunatic where the killer is and takes all its hit points in one blow. The x serves as its
 * unit number too.
 */
function kill(by: Trial, x = 30): void {
	const { place } = by.player;
	const breed = breedNamed.get("Lunatic")!;
	const creature = new Creature(x, place, { x, y: 30 }, breed, { creature: "Lunatic", count: 1 });
	trial.world.add(creature);
	hurtCreature(trial.world, creature, breed.hp, by.player);
}

beforeEach(() => {
	people = nobody();
	trial = new TrialWorld(people);
	leader = trial.join(7);
	friend = trial.join(7, { x: 31, y: 30 });
	other = trial.join(7, { x: 32, y: 30 });
	trial.pass(100);
	leader.asks("CreateParty2", { name: "Pelita", pickup: 0, share: 0 });
});

it("is begun by whoever knows enough, under a name of its own", () => {
	expect([last(leader, "partyCreated"), names(leader)]).toEqual([{ result: 0 }, [nameOf(leader)]]);
	const begin = (who: Trial, name: string): unknown => {
		who.asks("CreateParty2", { name, pickup: 0, share: 0 });
		return last(who, "partyCreated")?.result;
	};
	const novice = trial.join(0, { x: 33, y: 30 }, { skills: [["nv_basic", 6]] });
	// In order: the leader has a party already, "pelita" differs from the taken name only in its
	// capital, a blank is no name, and level 6 of nv_basic is not enough. The refusals leave
	// friend without a party, so they can try twice.
	expect([begin(leader, "Lain"), begin(friend, "pelita"), begin(friend, " "), begin(novice, "Baru")]).toEqual([
		2, 1, 3, 3,
	]);
});

it("is joined by whoever is asked and says yes, and by nobody else", () => {
	// The number is that of a real party, but nobody has invited friend, so saying yes gets them
	// nowhere.
	friend.asks("ReplyPartyInvite2", { partyId: trial.world.shared.parties[0]!.id, accept: 1 });
	expect(names(friend)).toEqual([]);
	invite(leader, friend, 0);
	expect(last(leader, "ZC_PARTY_JOIN_REQ_ACK")).toEqual({ characterName: nameOf(friend), result: 1 });
	invite(leader, friend);
	// The leader hears 1 for a no and 2 for a yes.
	expect(last(leader, "ZC_PARTY_JOIN_REQ_ACK")?.result).toBe(2);
	for (const who of [leader, friend]) {
		expect(names(who)).toEqual([nameOf(leader), nameOf(friend)]);
		// The options have to come directly after the list of members, for the newcomer and the
		// leader alike.
		expect(who.told.at(who.told.findLastIndex(({ name }) => name === "partyinfo") + 1)?.name).toBe("partyOptions");
	}
	// Only the leader asks anybody in, and nobody out of another party.
	friend.asks("PartyInvite", { target: other.player.id });
	expect(last(other, "ZC_PARTY_JOIN_REQ")).toBeUndefined();
	leader.asks("PartyInvite2", { name: nameOf(friend) });
	// 0 is the answer for somebody who is in a party already.
	expect(last(leader, "ZC_PARTY_JOIN_REQ_ACK")?.result).toBe(0);
});

it("asks one party at a time, and no longer than a minute", () => {
	// A second party is needed for two invitations to compete for the same player.
	friend.asks("CreateParty2", { name: "Suluh", pickup: 0, share: 0 });
	leader.asks("PartyInvite", { target: other.player.id });
	friend.asks("PartyInvite", { target: other.player.id });
	// Nobody has said no yet.
	expect(last(friend, "ZC_PARTY_JOIN_REQ_ACK")?.result).toBe(6);
	expect(last(friend, "ownChat")?.text).toBe(`${nameOf(other)} masih memikirkan satu jemputan.`);
	// One second past the minute, counted from the invitation that other has left unanswered.
	trial.pass(61_000);
	other.asks("ReplyPartyInvite2", { partyId: last(other, "ZC_PARTY_JOIN_REQ")!.GRID, accept: 1 });
	expect([names(other), String(last(other, "ownChat")?.text)]).toEqual([[], expect.stringContaining("tamat")]);
	// The expired invitation no longer stands in the way of a new one.
	invite(friend, other);
	expect(names(other)).toEqual([nameOf(friend), nameOf(other)]);
});

it("lets members see how the others are, and where", () => {
	invite(leader, friend);
	hurtPlayer(trial.world, friend.player, 10);
	// Time has to pass before the others are told of the new hit points.
	trial.pass(50);
	const { hp } = friend.player.character;
	expect(last(leader, "ZC_NOTIFY_HP_TO_GROUPM")).toMatchObject({ AID: friend.player.id, hp });
	trial.world.send(friend.player, { map: "dovezave", x: 9, y: 9 });
	// Sending alone does not finish the move; the check comes after the player has arrived on the
	// other map.
	trial.world.arrive(friend.player);
	expect(last(leader, "partymemberinfo")).toMatchObject({ mapName: "dovezave.gat", offline: 0 });
	trial.world.leave(friend.player);
	expect(last(leader, "partymemberinfo")).toMatchObject({ AID: friend.player.id, offline: 1 });
	// Other stands by on the first map but is no member, so none of this reaches them.
	expect(last(other, "partymemberinfo")).toBeUndefined();
});

it("divides experience among those on the map, as long as their levels lie close", () => {
	// What one kill by the leader adds to each of the two, leader first.
	const gain = (): number[] => {
		const before = [leader, friend].map(({ player }) => player.character.baseExp);
		kill(leader);
		return [leader, friend].map(({ player }, at) => player.character.baseExp - before[at]!);
	};
	const { exp } = breedNamed.get("Lunatic")!;
	invite(leader, friend);
	expect(gain()).toEqual([exp, 0]);
	share(1);
	// Halves are rounded up, so 7 points would give 4 to each.
	expect(gain()).toEqual([Math.ceil(exp / 2), Math.ceil(exp / 2)]);
	// Raised behind the party's back. The next kill finds the levels too far apart, gives
	// everything to the killer and switches sharing off for both.
	friend.player.character.baseLv = 99;
	expect(gain()).toEqual([exp, 0]);
	expect(last(friend, "partyOptions")).toMatchObject({ exp: 0 });
	share(1, 1);
	// One request, two messages: picking up is granted, while sharing experience stays at 0 and is
	// then answered with 2.
	expect(leader.heard("partyOptions").slice(-2)).toMatchObject([
		{ exp: 0, pickup: 1 },
		{ exp: 2, pickup: 1 },
	]);
});

it("lets members pick up what another's creature has left, and hands it round", () => {
	invite(leader, friend);
	// Fixed, so that what the creature leaves behind does not depend on luck.
	trial.chance = 0;
	const both = [leader, friend];
	/** Who has got it. */
	const take = (who: Trial): string[] => {
		const { items } = leader.player.place;
		// The ground and both bags are emptied first, so the first item lying there is from this
		// kill and a bag with something in it shows who got it.
		items.clear();
		for (const { player } of both) player.character.bag = [];
		kill(leader);
		who.asks("TakeItem", { target: [...items.keys()][0] });
		return both.filter(({ player }) => player.character.bag.length).map(nameOf);
	};
	expect(take(friend)).toEqual([]);
	share(0, 1);
	expect(take(friend)).toEqual([nameOf(friend)]);
	share(0, 1, 1);
	// Friend picks up both times, yet each of the two gets one. Sorting makes it unimportant whose
	// turn comes first.
	expect([take(friend), take(friend)].flat().sort()).toEqual(both.map(nameOf));
});

it("goes on under another leader, and ends with the last of them", () => {
	invite(leader, friend);
	invite(leader, other);
	friend.asks("RemovePartyMember", { target: other.player.id, name: "" });
	// Friend is not the leader yet, so the removal has no effect and all three remain.
	expect(names(other)).toHaveLength(3);
	leader.asks("PartyChangeLeader", { target: friend.player.id });
	expect(last(other, "partyLeaderChanged")).toEqual({
		prev_leader_aid: leader.player.id,
		new_leader_aid: friend.player.id,
	});
	friend.asks("RemovePartyMember", { target: other.player.id, name: "" });
	expect(last(other, "ZC_DELETE_MEMBER_FROM_GROUP")).toMatchObject({ AID: other.player.id });
	expect(last(other, "ownChat")?.text).toContain("Pelita");
	friend.asks("LeaveParty");
	// A leader who goes without naming another leaves the party to the one who remains.
	expect(last(leader, "partyLeaderChanged")?.new_leader_aid).toBe(leader.player.id);
	leader.asks("LeaveParty");
	expect(trial.world.shared.parties).toEqual([]);
});

it("is still there after the server was started anew", () => {
	invite(leader, friend);
	const { character, account } = friend.player;
	// The trip through JSON leaves only plain data, as a saved file would, and the new world
	// shares no object with the old one through it.
	const again = new TrialWorld(JSON.parse(JSON.stringify(people)));
	const told: [string, Values][] = [];
	const player = again.world.enter(
		account,
		character,
		(name, values = {}) => void told.push([name, values]),
		() => {},
	);
	again.world.arrive(player);
	const [, { partyName, members }] = told.find(([name]) => name === "partyinfo")!;
	expect(partyName).toBe("Pelita");
	// The leader is known from the saved data alone and counts as offline, since only friend has
	// entered the new world.
	expect(members).toMatchObject([{ playerName: nameOf(leader), offline: 1 }, { offline: 0 }]);
});
