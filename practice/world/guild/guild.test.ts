/*
 * Drives the guild rules from outside, through the named requests a player sends, and checks the
 * messages that come back and the guilds in the shared state. A fresh world is set up before each
 * test with a founder, a player who lacks the means to found and one who has them, and the
 * founder's guild is made at once. The helpers send requests and read the latest answer, so later
 * expectations rest on what earlier requests changed. Some tests also set state directly, call the
 * experience hooks or rebuild the world from a copy of its data.
 */
import { beforeEach, expect, it } from "vitest";
import { guildEmblem } from "../../../src/net/emblem";
import type { Values } from "../../packets";
import { nobody } from "../../people";
import { goodsNamed } from "../../rules/items";
import { type Trial, TrialWorld } from "../trial-world.fixture";

const EMPERIUM = { id: goodsNamed("Emperium").id, amount: 1, worn: 0 };
const IMAGE = guildEmblem.encode(Array<number>(576).fill(0x40c060));

let trial: TrialWorld;
let people: ReturnType<typeof nobody>;
let master: Trial;
let friend: Trial;
let other: Trial;

/**
 * Gives undefined when nothing by that name was heard. A message from an earlier step still
 * counts, so silence is checked with heard itself.
 */
const last = (who: Trial, name: string): Values | undefined => who.heard(name).at(-1);
const idOf = ({ player }: Trial): number => player.character.id;
/**
 * Reads the sign that others see, not the list of members; it is 0 for somebody without a guild.
 */
const guildOf = (who: Trial): number => Number(who.player.signs.GUID);

/**
 * Plays both halves of an invitation. The one who asks must already have a guild, or the reply
 * would carry 0 as its number.
 */
function invite(by: Trial, whom: Trial, accept = 1): void {
	by.asks("GuildInvite", { target: whom.player.id });
	whom.asks("GuildReplyInvite", { guildId: guildOf(by), accept });
}

// Spreading EMPERIUM gives each bag entry an object of its own, so a change to one can't reach the
// constant or the next test.
beforeEach(() => {
	people = nobody();
	trial = new TrialWorld(people);
	master = trial.join(7, { x: 30, y: 30 }, { bag: [{ ...EMPERIUM }] });
	friend = trial.join(7, { x: 31, y: 30 });
	other = trial.join(7, { x: 32, y: 30 }, { bag: [{ ...EMPERIUM }, { ...EMPERIUM }] });
	trial.pass(100);
	master.asks("CreateGuild", { charId: idOf(master), name: "Pelita" });
});

it("takes an Emperium for a guild with a name of its own", () => {
	// The spent stone leaves null in its slot; the bag doesn't close up.
	expect([last(master, "guildCreated"), master.player.character.bag[0]]).toEqual([{ result: 0 }, null]);
	// A founder holds rank 0, whose first mode is ALL_RIGHTS, here 273.
	expect(last(master, "ZC_UPDATE_GDID")).toMatchObject({
		guildName: "Pelita",
		isMaster: 1,
		mode: 273,
		emblemVersion: 0,
	});
	// Each attempt is refused for a different reason: the master already has a guild (1), the
	// friend has no Emperium (3), "pelita" differs from a taken name only in case (2), and a blank
	// name won't do (4). The charId of 0 makes no difference, since the handler reads only the
	// name.
	const results = [master, friend, other, other].map((who, at) => {
		who.asks("CreateGuild", { charId: 0, name: at === 2 ? "pelita" : at === 3 ? " " : "Lain" });
		return last(who, "guildCreated")?.result;
	});
	expect([results, other.player.character.bag.length]).toEqual([[1, 3, 2, 4], 2]);
});

it("is joined by whoever is asked, and by nobody else", () => {
	// The guild's number is right, but nobody has asked this player in, so knowing the number
	// isn't enough to join.
	friend.asks("GuildReplyInvite", { guildId: guildOf(master), accept: 1 });
	expect(guildOf(friend)).toBe(0);
	invite(master, friend, 0);
	expect(last(master, "guildInviteResult")).toEqual({ result: 1 });
	invite(master, friend);
	expect([last(master, "guildInviteResult"), guildOf(friend)]).toEqual([{ result: 2 }, guildOf(master)]);
	// Rank 3 is the last of the four first ranks, which is where admit puts a newcomer by default.
	expect(last(master, "ZC_MEMBERMGR_INFO")!.members).toMatchObject([{ positionID: 0 }, { positionID: 3 }]);
	// The third player belongs to no guild, yet sees the change, because it is shown around the
	// newcomer and not sent to members alone.
	expect(last(other, "ZC_CHANGE_GUILD")).toMatchObject({ AID: friend.player.id, guild_id: guildOf(master) });
	// A newcomer's rank invites nobody.
	friend.asks("GuildInvite", { target: other.player.id });
	expect(other.heard("ZC_REQ_JOIN_GUILD")).toEqual([]);
	friend.asks("GuildMessage", { text: `${friend.player.character.name} : hai` });
	// The line opens with a name that isn't the speaker's, so it is dropped: only the first line
	// reaches the master.
	friend.asks("GuildMessage", { text: "Somebody else : hai" });
	expect([master.heard("guildChat"), other.heard("guildChat")]).toEqual([
		[{ text: `${friend.player.character.name} : hai` }],
		[],
	]);
	trial.world.leave(friend.player);
	// Leaving the world doesn't end the membership. The count falls to 1 because it takes in only
	// members who are playing.
	expect(last(master, "ZC_GUILD_INFO")).toMatchObject({ userNum: 1 });
});

it("tells whoever agrees too late", () => {
	// Taken while the guild still stands, as the reply below needs its number after the break.
	const guildId = guildOf(master);
	master.asks("GuildInvite", { target: friend.player.id });
	master.asks("GuildBreak", { name: "Pelita" });
	friend.asks("GuildReplyInvite", { guildId, accept: 1 });
	// The invitation was real but its guild is gone, so the friend gets an explanation in chat and
	// stays without a guild.
	expect([guildOf(friend), last(friend, "ownChat")]).toEqual([0, { text: "Guild itu sudah tiada." }]);
});

it("lets members do only what their rank may", () => {
	invite(master, friend);
	const { id, account } = { id: idOf(master), account: master.player.id };
	const guildId = guildOf(master);
	// The friend holds rank 3 with mode 0, so the requests from here to their GuildBreak must
	// change nothing. They are judged together by the guild's state below.
	friend.asks("GuildExpulsion", { guildId, accountId: account, charId: id, reason: "" });
	friend.asks("GuildChangeNotice", { guildId, subject: "x", text: "x" });
	friend.asks("GuildChangeEmblem", { image: IMAGE });
	friend.asks("GuildChangeMemberPosition", { members: [{ charId: idOf(friend), position: 0 }] });
	friend.asks("GuildChangePositionInfo", { positions: [{ position: 3, mode: 273, donation: 0, name: "Raja" }] });
	friend.asks("GuildBreak", { name: "Pelita" });
	// With another member left, the master can neither break up the guild nor leave it.
	master.asks("GuildBreak", { name: "Pelita" });
	master.asks("GuildLeave", { guildId, reason: "" });
	const [guild] = trial.world.shared.guilds;
	expect(guild).toMatchObject({
		notice: { subject: "" },
		emblem: { version: 0 },
		ranks: { 3: { name: "Ahli Baharu" } },
	});
	// Unchanged ranks show several refusals at once: nobody was expelled, the friend didn't rise
	// to 0, and the master didn't leave.
	expect(guild!.members.map(({ rank }) => rank)).toEqual([0, 3]);
	friend.asks("GuildLeave", { guildId, reason: "sup" });
	expect([guildOf(friend), last(friend, "guildLeave")]).toMatchObject([0, { reason: "sup" }]);
	// The same request that failed above succeeds now that the master is the last member.
	master.asks("GuildBreak", { name: "Pelita" });
	expect([last(master, "guildDisbandResult"), trial.world.shared.guilds]).toEqual([{ result: 0 }, []]);
});

it("gives ranks and rights, and changes masters", () => {
	invite(master, friend);
	// Both values are beyond what is allowed. 17 | 2 is 19, and since 2 is no guild right, 19 &
	// 273 leaves 17; a donation of 80 is cut to 50.
	master.asks("GuildChangePositionInfo", { positions: [{ position: 3, mode: 17 | 2, donation: 80, name: "Kawan" }] });
	expect(last(friend, "ZC_ACK_CHANGE_GUILD_POSITIONINFO")!.ranks).toMatchObject([{ mode: 17, payRate: 50 }]);
	expect(last(friend, "ZC_UPDATE_GDID")).toMatchObject({ isMaster: 0, mode: 17 });
	friend.asks("GuildRequestInfo", { tab: 2 });
	expect(last(friend, "guildRankNames")!.ranks).toContainEqual({ positionID: 3, posName: "Kawan" });
	// Giving somebody rank 0 hands over the guild: the old master drops to rank 3 in the same
	// step, so there is one leader throughout. The list keeps its order, with the old master
	// first.
	master.asks("GuildChangeMemberPosition", { members: [{ charId: idOf(friend), position: 0 }] });
	expect(last(master, "ZC_ACK_REQ_CHANGE_MEMBERS")!.members).toMatchObject([{ positionID: 3 }, { positionID: 0 }]);
	expect([master, friend].map((who) => last(who, "ZC_UPDATE_GDID")!.isMaster)).toEqual([0, 1]);
	// The former master can now be expelled like any other member.
	friend.asks("GuildExpulsion", { charId: idOf(master), reason: "giliran" });
	expect(guildOf(master)).toBe(0);
	friend.asks("GuildRequestInfo", { tab: 4 });
	expect(last(friend, "guildExpulsions")!.players).toMatchObject([{ message: "giliran" }]);
});

it("shows a new emblem to its members unasked, and to others when they ask", () => {
	invite(master, friend);
	// Without its first byte the image is refused, so no member gets an emblem.
	master.asks("GuildChangeEmblem", { image: IMAGE.slice(1) });
	expect(friend.heard("guildEmblem")).toEqual([]);
	master.asks("GuildChangeEmblem", { image: IMAGE });
	expect(last(friend, "guildEmblem")).toEqual({ guildId: guildOf(master), version: 1, image: IMAGE });
	// An outsider learns only the version number; the image follows when they ask for it.
	expect(last(other, "ZC_CHANGE_GUILD")).toMatchObject({ emblem_id: 1 });
	expect(other.heard("guildEmblem")).toEqual([]);
	other.asks("GuildRequestEmblem", { guildId: guildOf(master) });
	expect(other.heard("guildEmblem")).toHaveLength(1);
	// Puts the version at its highest. The next change wraps to 1 and skips 0, which stands for no
	// emblem.
	trial.world.shared.guilds[0]!.emblem.version = 0xffff;
	master.asks("GuildChangeEmblem", { image: IMAGE });
	expect(last(friend, "guildEmblem")).toMatchObject({ version: 1 });
});

it("makes allies of two who agree, and enemies by itself", () => {
	other.asks("CreateGuild", { charId: 0, name: "Lentera" });
	const seek = (accept: number): unknown => {
		master.asks("GuildRequestAlliance", { target: other.player.id });
		other.asks("GuildReplyAlliance", { target: master.player.id, accept });
		return last(master, "guildAllianceResult")?.result;
	};
	// The calls run in order on the same two guilds: declined (1), agreed (2), then refused
	// because they are allies already (0).
	expect([seek(0), seek(1), seek(1)]).toEqual([1, 2, 0]);
	expect(last(other, "ZC_MYGUILD_BASIC_INFO")!.guilds).toMatchObject([{ relation: 0, guildname: "Pelita" }]);
	const oppose = (): unknown => {
		master.asks("GuildOpposition", { target: other.player.id });
		return last(master, "guildOppositionResult")?.result;
	};
	// An ally can't be made an enemy until the alliance is ended.
	expect(oppose()).toBe(3);
	master.asks("GuildDelAlliance", { guildId: guildOf(other), relation: 0 });
	// The array is evaluated from left to right, so the first oppose succeeds with 0 and the
	// second finds the enmity already there and gets 2.
	expect([last(other, "guildRelationGone"), oppose(), oppose()]).toEqual([
		{ guildId: guildOf(master), relation: 0 },
		0,
		2,
	]);
	// An enmity is kept only by the guild that declared it, while ending the alliance cleared it
	// on both sides.
	expect(trial.world.shared.guilds.map(({ relations }) => relations.length)).toEqual([1, 0]);
});

it("grows by what its members give, and learns", () => {
	invite(master, friend);
	// Mode 0 takes nothing from the master, whose rank passes every check of rights.
	master.asks("GuildChangePositionInfo", { positions: [{ position: 0, mode: 0, donation: 50, name: "Ketua" }] });
	const share = { base: 801, job: 5 };
	const shares = new Map([[master.player, share]]);
	// Calls the hooks directly, without a kill or a quest. Half of 801 is 400.5: the guild gets
	// 400 and the player keeps 401, while job experience stays whole.
	for (const { gained } of trial.world.features) gained?.(trial.world, shares, undefined as never);
	expect(shares.get(master.player)).toEqual({ base: 401, job: 5 });
	// The 400 given carry the guild to level 2 with 100 left over.
	expect(last(friend, "ZC_GUILD_INFO")).toMatchObject({ level: 2, exp: 100 });

	master.asks("UseSkillToId", { skill: 10_012, level: 1, target: master.player.id });
	expect(last(master, "skillFail")).toMatchObject({ reason: 0 });
	// One try comes from a member who doesn't lead and one is a repeat; the points end at 0, not
	// below.
	for (const who of [friend, master, master]) who.asks("SkillUp", { skill: 10_012 });
	expect(last(master, "ZC_GUILD_SKILLINFO")).toMatchObject({ skillPoint: 0 });
	friend.player.character.hp = 1;
	master.asks("UseSkillToId", { skill: 10_012, level: 1, target: master.player.id });
	// The master aimed at themselves, yet the friend is healed: the skill works on members too.
	expect(friend.player.character.hp).toBeGreaterThan(1);
	// Used again at once, the skill is still resting and fails for another reason than when it was
	// unlearned.
	master.asks("UseSkillToId", { skill: 10_012, level: 1, target: master.player.id });
	expect(last(master, "skillFail")).toMatchObject({ reason: 4 });
	master.asks("SkillUp", { skill: 5 });
	expect(last(master, "stat")).toBeDefined();
});

it("is there after a restart, and has a master for as long as it has members", () => {
	invite(master, friend);
	// These objects belong to the old world, which does no harm: membership goes by the
	// character's number.
	const { account, character } = friend.player;
	// A round trip through JSON stands for saving and loading, so anything in a guild that isn't
	// plain data would be lost here.
	trial = new TrialWorld(JSON.parse(JSON.stringify(people)));
	const { world } = trial;
	expect(world.shared.guilds).toMatchObject([{ name: "Pelita", members: [{ rank: 0 }, { rank: 3 }] }]);
	const told: [string, Values | undefined][] = [];
	const back = world.enter(
		account,
		character,
		(name, values) => told.push([name, values]),
		() => {},
	);
	world.arrive(back);
	expect(told).toContainEqual(["ZC_UPDATE_GDID", expect.objectContaining({ guildName: "Pelita", isMaster: 0 })]);
	world.forget(master.player.character);
	// The remaining member moves up from rank 3 to 0, so the guild isn't left without a leader.
	expect(world.shared.guilds[0]!.members).toMatchObject([{ character: character.id, rank: 0 }]);
	world.forget(character);
	expect(world.shared.guilds).toEqual([]);
});
