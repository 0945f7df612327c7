/*
 * Feeds packets of a practice server to a session on trial and checks the events it tells, the
 * guild it holds and the bytes it writes for commands. `inGuild` gives a session that knows just
 * its membership, and `withEverything` adds members, ranks, skills and relations on top. Each test
 * builds its own session, and within a test the order of the steps counts, since every packet
 * changes the state that the next line looks at.
 */
import { expect, it } from "vitest";
import { serverPacket } from "../../../../practice/packets";
import type { NewCommand } from "../../commands";
import { guildEmblem } from "../../emblem";
import { sessionOnTrial } from "../../session.fixture";
import type { Guild } from "./state";

/**
 * The account and character of the session on trial. The own rank, for instance, is found only if
 * both agree with the session's numbers.
 */
const OWN = 2000001;
const OWN_CHAR = 150000;
const MASTER = { AID: 7, GID: 70, char_name: "Budi", positionID: 0, currentState: 1 };
const MEMBERS = [
	MASTER,
	{ AID: OWN, GID: OWN_CHAR, char_name: "Ayu", positionID: 3 },
	{ AID: 9, GID: 90, char_name: "Citra", positionID: 3 },
];
/**
 * 273 is 1 + 16 + 256, every right there is. Rank 4 is missing here, so in `withEverything` it has
 * a name but no rights.
 */
const RIGHTS = [
	{ positionID: 0, right: 273, payRate: 0 },
	{ positionID: 3, right: 1, payRate: 10 },
];

function inGuild(isMaster = 0, mode = 0) {
	const trial = sessionOnTrial();
	// Until the session is ready, `askForRights` sends nothing.
	trial.say({ type: "ready" });
	const heard = (name: string, values = {}) => trial.hear(serverPacket(name, values));
	// Takes the guild from the last event, so it suits packets whose last event is `guildState`.
	// Others need `heard`.
	const told = (name: string, values = {}) => (heard(name, values).at(-1) as unknown as { guild: Guild }).guild;
	// Guild 5 is the own one in all that follows.
	told("ZC_UPDATE_GDID", { guildId: 5, guildName: "Pintu Sebelah", isMaster, mode, emblemVersion: 2 });
	return { ...trial, heard, told };
}

const withEverything = (isMaster = 1) => {
	const trial = inGuild(isMaster, isMaster ? 273 : 0);
	// For a master the own character moves to position 0 and Budi to 3. Otherwise the member list
	// would contradict `isMaster` and take the mastership away again.
	const members = isMaster ? [{ ...MEMBERS[1]!, positionID: 0 }, MEMBERS[2]!, { ...MASTER, positionID: 3 }] : MEMBERS;
	trial.heard("ZC_MEMBERMGR_INFO", { members });
	// Names come before rights, so ranks 3 and 4 are there first and the rights then add rank 0 at
	// the end.
	trial.heard("guildRankNames", {
		ranks: [
			{ positionID: 3, posName: "Kawan" },
			{ positionID: 4, posName: "Baru" },
		],
	});
	trial.heard("ZC_POSITION_INFO", { ranks: RIGHTS });
	const skills = [
		{ id: 10010, name: "Together", inf: 4, level: 2, upFlag: 1 },
		{ id: 10000, name: "Approval", inf: 0, level: 1 },
	];
	trial.heard("ZC_GUILD_SKILLINFO", { skillPoint: 1, skills });
	// Guild 8 stands here twice, once as ally and once as enemy.
	trial.heard("ZC_MYGUILD_BASIC_INFO", {
		guilds: [
			{ GDID: 8, relation: 0, guildname: "A" },
			{ GDID: 8, relation: 1, guildname: "A" },
		],
	});
	return trial;
};

it("joins ranks, their names and their rights, whatever comes first", () => {
	const { told } = withEverything(0);
	const guild = told("ZC_GUILD_NOTICE", { subject: "Hai\r\n", notice: "Esok\u2028malam" });
	expect(guild).toMatchObject({
		id: 5,
		master: false,
		mode: 1,
		positions: [
			{ id: 3, name: "Kawan", mode: 1, donation: 10 },
			{ id: 4, name: "Baru" },
			{ id: 0, mode: 273 },
		],
		skills: [{ id: 10010, upgrade: true }, { upgrade: false }],
		notice: { subject: "Hai  ", text: "Esok malam" },
	});
	// Rank 3 is the own one, so the edit from 1 to 17 must show in the own `mode` as well as in
	// the row.
	const edited = { positionID: 3, mode: 17, payRate: 5, posName: "Teman" };
	expect(told("ZC_ACK_CHANGE_GUILD_POSITIONINFO", { ranks: [edited] })).toMatchObject({
		mode: 17,
		positions: [{ name: "Teman" }, {}, {}],
	});
	expect(told("guildMemberOnline", { accountId: 9, charId: 90, online: 1 }).members[2]!.online).toBe(true);
	// Only the enemy row goes; the alliance with the same guild stays.
	expect(told("guildRelationGone", { guildId: 8, relation: 1 }).relations).toEqual([
		{ id: 8, enemy: false, name: "A" },
	]);
});

it("gives a new rank its rights as soon as they are known", () => {
	const { told } = inGuild(0, 17);
	const given = (positionID: number) =>
		told("ZC_ACK_REQ_CHANGE_MEMBERS", { members: [{ accId: OWN, charId: OWN_CHAR, positionID }] });
	// Rank 3 is heard of for the first time and its rights aren't known, so the 17 from the
	// membership packet is kept.
	expect(told("ZC_MEMBERMGR_INFO", { members: MEMBERS })).toMatchObject({ master: false, mode: 17 });
	// Now the rank has really changed. The 17 belonged to the old one, and 0 stands until the
	// rights arrive.
	expect(given(0)).toMatchObject({ master: true, mode: 0 });
	expect(told("ZC_POSITION_INFO", { ranks: RIGHTS })).toMatchObject({ master: true, mode: 273 });
	// The rights of rank 3 came along with those of rank 0, so this time there is no gap.
	expect(given(3)).toMatchObject({ master: false, mode: 1 });
});

it("forgets a guild when one leaves it, and keeps other guilds out", () => {
	const { heard, told, events } = withEverything(0);
	// The session is in guild 5, and a description of guild 6 tells nothing.
	expect(heard("ZC_GUILD_INFO", { GDID: 6, guildname: "Lain" })).toEqual([]);
	expect(told("guildExpulsion", { name: "Citra", reason: "x" }).members).toHaveLength(2);
	// The leaving is told ahead of the `guildState` that the line above has read.
	expect(events[0]).toMatchObject({ type: "guildMemberLeave", name: "Citra", expelled: true });
	// A result of 1 isn't success, so the guild is still there.
	expect(told("guildDisbandResult", { result: 1 }).id).toBe(5);
	expect(told("ZC_UPDATE_GDID", { guildId: 6, guildName: "Lain" })).toMatchObject({
		id: 6,
		members: [],
		positions: [],
		skills: [],
	});
	// Ayu is the own name, so this drops the guild and not just a member.
	expect(told("guildLeave", { name: "Ayu" })).toMatchObject({ id: 0, name: "" });
	// With no guild held, the same kind of packet that was ignored above is taken over.
	expect(told("ZC_GUILD_INFO", { GDID: 9, guildname: "Baru" })).toMatchObject({ id: 9, name: "Baru" });
	expect(told("guildDisbandResult")).toMatchObject({ id: 0 });
	expect(heard("guildNotification", { message: 2963 })).toMatchObject([
		{ type: "guildDenied", message: "Leader guild tidak boleh ditukar semasa WoE." },
	]);
	expect(heard("guildNotification", { message: 1 })).toEqual([]);
});

it("tells of another emblem: first the own guild, then who wears it", () => {
	const { heard } = inGuild();
	expect(heard("ZC_CHANGE_GUILD", { AID: OWN, guild_id: 5, emblem_id: 3 })).toMatchObject([
		{ type: "guildState", reason: "emblemVersion", guild: { emblemVersion: 3 } },
		{ type: "guildIdentity", id: OWN, emblemVersion: 3 },
	]);
	// Citra's packet names the own guild and a newer version, yet the own state isn't told: only
	// the own account's packet counts for that.
	expect(heard("ZC_CHANGE_GUILD", { AID: 9, guild_id: 5, emblem_id: 4 })).toMatchObject([
		{ type: "guildIdentity", id: 9 },
	]);
});

it("says that an emblem can't be read", () => {
	const { heard, session } = inGuild();
	// 24 × 24 pixels, each with a different value from 0 to 575, so a picture that comes back
	// turned or shifted would be noticed.
	const pixels = Array.from({ length: 576 }, (_, at) => at);
	const image = guildEmblem.encode(pixels);
	expect(heard("guildEmblem", { guildId: 8, version: 1, image })).toMatchObject([
		{ type: "guildEmblem", guildId: 8, pixels },
	]);
	expect(heard("guildEmblem", { guildId: 8, version: 2, image: image.slice(1) })).toMatchObject([
		{ type: "message", message: "Emblem guild tidak dapat dibaca." },
	]);
	// Eleven bytes, one short of the head. The step passes if reading them throws nothing.
	session.decode(Uint8Array.of(0x52, 1, 11, 0, 1, 0, 0, 0, 1, 0, 0));
});

it("answers the invitation that is meant, and none of the last map", () => {
	const { told, say, session } = inGuild(1);
	const asked = () => told("ZC_REQ_ALLY_GUILD", { inviterId: 9, inviterGuildName: "Lain" }).allianceInvite!;
	// Two invitations alike in everything but their `inviteId`; the second has replaced the first.
	const first = asked();
	const { inviteId } = asked();
	const reply = { type: "guildAllianceReply", target: 9, accept: true } as const;
	expect(say({ ...reply, inviteId: first.inviteId })).toBeNull();
	// Packet number, account 9, then 1 for yes, each number with its lowest byte first.
	expect(say({ ...reply, inviteId })).toEqual([0x72, 1, 9, 0, 0, 0, 1, 0, 0, 0]);
	// The first answer has used the invitation up.
	expect(say({ ...reply, inviteId })).toBeNull();
	const { invite } = told("ZC_REQ_JOIN_GUILD", { guild_id: 6, guild_name: "Lain" });
	expect(say({ type: "guildReply", ...invite!, accept: false })).toEqual([0x6b, 1, 6, 0, 0, 0, 0, 0, 0, 0]);
	told("ZC_REQ_JOIN_GUILD", { guild_id: 6, guild_name: "Lain" });
	// Changing maps ends an invitation that nobody has answered.
	session.decode(serverPacket("warp", { map: "meadow01.gat" }));
	expect(session.guild.invite).toBeNull();
});

const ONLY_MASTER = "Hanya guild master boleh buat tindakan ini.";
/**
 * 257 is inviting and the storage, a mix that `guildPosition` accepts. The table below spoils one
 * value at a time.
 */
const NEW_RANK = { type: "guildPosition", position: 3, mode: 257, donation: 10, name: "Kawan" } as const;

// A 0 in third place makes the player a common member, for refusals that a master wouldn't meet.
// Mode 2 and mode 274 fail at different checks: the first is no right, the second is above 273.
it.each<[refusal: string, command: NewCommand, master?: 0]>([
	["Kau sudah ada guild.", { type: "guildCreate", name: "Baru" }],
	["Serah leader atau bubarkan guild dahulu.", { type: "guildLeave", reason: "" }],
	["Teks maksimum 39 bait.", { type: "guildLeave", reason: "x".repeat(40) }, 0],
	["Rank guild kau tiada permission Kick.", { type: "guildKick", target: 9, charId: 90, reason: "" }, 0],
	["Ahli guild tidak boleh dikeluarkan.", { type: "guildKick", target: OWN, charId: OWN_CHAR, reason: "" }],
	["Ahli guild tidak boleh dikeluarkan.", { type: "guildKick", target: 9, charId: 91, reason: "" }],
	[ONLY_MASTER, { type: "guildNotice", subject: "", text: "" }, 0],
	["Ahli/rank guild sudah berubah.", { type: "guildMemberPosition", target: 9, charId: 90, position: 7 }],
	["Nilai arahan HV tidak sah.", { type: "guildMemberPosition", target: 9, charId: 90, position: 20 }],
	["Muatkan rank guild dahulu.", { ...NEW_RANK, position: 4 }],
	["Permission guild tidak sah.", { ...NEW_RANK, mode: 2 }],
	["Nilai arahan HV tidak sah.", { ...NEW_RANK, mode: 274 }],
	["Nama guild tidak sepadan.", { type: "guildDisband", name: "pintu sebelah" }],
	["Skill guild tidak boleh dinaikkan.", { type: "guildLearn", skill: 10000 }],
	["Skill guild ini bukan skill aktif sendiri.", { type: "guildSkill", skill: 10000 }],
	["Emblem guild tidak sah.", { type: "guildEmblemUpload", pixels: [1] }],
	["Mesej sosial terlalu panjang.", { type: "guildChat", text: "" }],
])("refuses with %j: %j", (refusal, command, master) => {
	// Without a third value `master` is undefined, and the default of `withEverything` makes the
	// player master.
	expect(() => withEverything(master).say(command)).toThrow(refusal);
});

it("takes another character of the own account for somebody else", () => {
	const { heard, say } = withEverything();
	const second = { AID: OWN, GID: OWN_CHAR + 1, char_name: "Ani", positionID: 3 };
	heard("ZC_MEMBERMGR_INFO", { members: [MEMBERS[1]!, second] });
	const ani = { target: OWN, charId: OWN_CHAR + 1 };
	expect(say({ type: "guildMemberPosition", ...ani, position: 3 })).toHaveLength(16);
	expect(say({ type: "guildKick", ...ani, reason: "" })).toHaveLength(54);
});

it("writes what the master asks for", () => {
	const { say, heard } = withEverything();
	// 44 is the packet's length, and 257 is written as 1, 1, 0, 0. The name after these 20 bytes
	// is left out of the comparison.
	expect(say(NEW_RANK)?.slice(0, 20)).toEqual([0x61, 1, 44, 0, 3, 0, 0, 0, 1, 1, 0, 0, 3, 0, 0, 0, 10, 0, 0, 0]);
	// Position 0 hands the guild to Citra. The 16 bytes are number, length and three numbers of 4.
	expect(say({ type: "guildMemberPosition", target: 9, charId: 90, position: 0 })).toHaveLength(16);
	expect(say({ type: "guildEmblemUpload", pixels: Array(576).fill(0) })).toHaveLength(1797);
	expect(say({ type: "guildRelationDelete", target: 8, enemy: true })).toEqual([0x83, 1, 8, 0, 0, 0, 1, 0, 0, 0]);
	expect(say({ type: "guildRelationDelete", target: 9, enemy: true })).toBeNull();
	// Meant for guild 6 while the session is in 5, so it is dropped without a refusal.
	expect(say({ type: "guildInfo", tab: 1, guildId: 6 })).toBeNull();
	// Level 2, then skill 10010 as 0x1a, 0x27, then the own account as the target.
	expect(say({ type: "guildSkill", skill: 10010 })).toEqual([0x83, 8, 2, 0, 0x1a, 0x27, 0x81, 0x84, 0x1e, 0]);
	heard("skillDelay", { skill: 10010, milliseconds: 60_000 });
	expect(() => say({ type: "guildSkill", skill: 10010 })).toThrow("Tunggu cooldown skill guild selesai.");
	// From here on the session has no guild, and what needs one is refused.
	heard("guildLeave", { name: "Ayu" });
	expect(() => say({ type: "guildInfo", tab: 0 })).toThrow("Kau belum menyertai guild.");
	expect(() => say({ type: "guildEmblemRequest" })).toThrow("Nilai arahan HV tidak sah.");
	// The emblem of a named guild can be asked for even so.
	expect(say({ type: "guildEmblemRequest", target: 8 })).toEqual([0x51, 1, 8, 0, 0, 0]);
});
