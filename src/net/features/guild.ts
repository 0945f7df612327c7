// The guild as the server tells of it, the emblems of all guilds, and what members and their master may ask for.

import { clock } from "../../shell/clock";
import { copyOf } from "../../shell/copy-of";
import { packet } from "../client-packet";
import type { ClientCommand, ClientCommands } from "../commands";
import { guildEmblem } from "../emblem";
import type { NewEvent } from "../events";
import type { MapSession } from "../map-session";
import { groupLine, writtenText } from "../player-words";
import { type PacketReader, type ProtocolFeature, reading } from "../protocol";
import type { Fields, Layout } from "../tables";
import { number, numberAt, rowsFrom, textAt, textFrom, u16, u32, unitNumber } from "../wire";

/**
 * A row of the member list. One account can stand in it with several characters, so a member is
 * told apart by `id` and `charId` together, as `memberOf` does.
 */
export interface GuildMember {
	/** The account's number, and the unit's on the map. */
	id: number;
	charId: number;
	name: string;
	class: number;
	level: number;
	/** What this member has given. */
	exp: number;
	online: boolean;
	/** The number of the rank. */
	position: number;
}

/**
 * Pieced together by `id` in `ranks`. A row that brings just the name leaves `mode` undefined,
 * which means not known yet, while a `mode` of 0 means that the rank allows nothing.
 */
export interface GuildRank {
	/** 0 is the master's. */
	id: number;
	/** Names and rights come in packets of their own: either may be there first. */
	name?: string;
	/** What it allows: 1 inviting, 16 expelling, 256 the guild's storage. */
	mode?: number;
	ranking?: number;
	/** The share of their experience that members give, in percent. */
	donation?: number;
}

export interface GuildSkill {
	id: number;
	name: string;
	/** 4: used on oneself. */
	inf: number;
	level: number;
	sp: number;
	range: number;
	/** A point can raise it. */
	upgrade: boolean;
}

export interface GuildRelation {
	/** The other guild. */
	id: number;
	enemy: boolean;
	name: string;
}

/**
 * The session holds one of these and the readers change it in place; `leaveGuild` puts a new
 * object there instead. The lists start empty, so an empty one may just mean that the server
 * hasn't sent it yet.
 */
export interface Guild {
	/** 0: in no guild. */
	id: number;
	name: string;
	master: boolean;
	/** What the own rank allows, see `GuildRank`. */
	mode: number;
	/** The own rank, once somebody has told it. */
	rank: number | null;
	members: GuildMember[];
	positions: GuildRank[];
	skills: GuildSkill[];
	skillPoints: number;
	relations: GuildRelation[];
	expulsions: { name: string; reason: string }[];
	notice: { subject: string; text: string };
	/**
	 * `inviteId` is a number of the session's own, not one from the packet. A later invitation
	 * overwrites this field, and the number lets a reply name the very one it answers.
	 */
	invite: { guildId: number; name: string; inviteId: number } | null;
	/** `target` is the account of who asks, `name` their guild. */
	allianceInvite: { target: number; name: string; inviteId: number } | null;
	/** Not there before the first basic information. */
	masterName?: string;
	level?: number;
	online?: number;
	maximum?: number;
	averageLevel?: number;
	exp?: number;
	nextExp?: number;
	/** 0: none drawn yet. */
	emblemVersion?: number;
	/** The castle it holds. */
	land?: string;
}

/**
 * Each key is the name of an event and also the reason of the `guildState` that follows it, see
 * `result`.
 */
interface Results {
	guildCreated: { result: number };
	/** 2: accepted. */
	guildInviteResult: { result: number };
	/** 2: accepted. */
	guildAllianceResult: { result: number };
	/** 0: an enemy from now on. */
	guildOppositionResult: { result: number };
	/** 0: the guild is no more. */
	guildDisbandResult: { result: number };
}

/**
 * Says what has just happened. The guild that goes with it is told whole, whatever the reason.
 */
type Reason =
	| keyof Results
	| "membership"
	| "basic"
	| "members"
	| "positions"
	| "memberPosition"
	| "skills"
	| "online"
	| "notice"
	| "invite"
	| "allianceInvite"
	| "leave"
	| "expulsions"
	| "relations"
	| "emblemVersion"
	| "replySent"
	| "allianceReplySent";

declare module "../events" {
	interface ServerEvents extends Results {
		guildState: { reason: Reason; guild: Guild };
		/** A new master was refused. */
		guildDenied: { messageId: number; message: string };
		guildMemberLeave: { name: string; reason: string; expelled: boolean };
		/** The text begins with the speaker's name. */
		guildChat: { text: string };
		/** A player in sight has another guild or emblem; `id` is the unit. */
		guildIdentity: { id: number; guildId: number; emblemVersion: number };
		/** 24 × 24 colours, 0xRRGGBB, row by row from the top; `source` is the address of a picture without the magenta. */
		guildEmblem: { guildId: number; version: number; pixels: number[]; source: string };
		/** Asking again for this version brings nothing better. The player was told once. */
		guildEmblemDamaged: { guildId: number; version: number };
	}
}

interface ToGuild {
	/** Which guild it was meant for: in another one by then, the command is dropped. */
	guildId?: number;
}
interface ToMember extends ToGuild {
	target: number;
	charId: number;
}

/**
 * The commands that `asMember` and `asMaster` accept. Those that must work without a guild are
 * declared apart from them, so wrapping one of those by mistake doesn't compile.
 */
interface GuildCommands {
	/** 0 basic information and relations, 1 members, 2 ranks, 3 skills, 4 who was expelled. */
	guildInfo: ToGuild & { tab: number };
	guildChat: ToGuild & { text: string };
	guildInvite: ToGuild & { name: string };
	guildInviteId: ToGuild & { target: number };
	guildLeave: ToGuild & { reason: string };
	guildKick: ToMember & { reason: string };
	/** Position 0 hands the guild over. */
	guildMemberPosition: ToMember & { position: number };
	guildPosition: ToGuild & { position: number; name: string; mode: number; donation: number };
	guildNotice: ToGuild & { subject: string; text: string };
	/** The guild's name, typed once more. */
	guildDisband: ToGuild & { name: string };
	guildLearn: ToGuild & { skill: number };
	guildSkill: ToGuild & { skill: number };
	/** As in `guildEmblem`. */
	guildEmblemUpload: ToGuild & { pixels: number[] };
	/** The account of the other guild's master, who stands near. */
	guildAlliance: ToGuild & { target: number };
	guildOpposition: ToGuild & { target: number };
	guildAllianceReply: ToGuild & { target: number; inviteId: number; accept: boolean };
	/** `target` is the other guild. */
	guildRelationDelete: ToGuild & { target: number; enemy: boolean };
}

declare module "../commands" {
	interface ClientCommands extends GuildCommands {
		guildCreate: ToGuild & { name: string };
		/** `guildId` is the inviting guild. */
		guildReply: { guildId: number; inviteId: number; accept: boolean };
		/** The emblem of the guild `target`, or of one's own. */
		guildEmblemRequest: ToGuild & { target?: number };
	}
}
/**
 * `begins` sets these three. The types make no allowance for a session where that hasn't happened
 * yet.
 */
declare module "../map-session" {
	interface MapSession {
		guild: Guild;
		/** The rank whose rights were asked for. */
		guildRankAsked: number | null;
		/** The last version that couldn't be read, by guild. */
		damagedEmblems: Map<number, number>;
	}
}

/**
 * Rights are bits of one number: 273 is 1 + 16 + 256, all three of them, and 17 allows inviting
 * and expelling but not the storage.
 */
const INVITE = 1;
const EXPEL = 16;
const STORAGE = 256;
const RIGHTS = INVITE | EXPEL | STORAGE;
/**
 * Ranks run from 0 to 19, so `rankNumber` turns 20 away.
 */
const LAST_RANK = 19;
/**
 * The tab of `guildInfo` that stands for the ranks; `askForRights` asks for it without any command
 * from the player.
 */
const RANKS = 2;
const SELF = 4;
const NAME = 24;
/**
 * The width of the field in bytes. Text may fill 39 of them, so a reason of 40 letters is refused.
 */
const REASON = 40;
/**
 * For how many guilds a broken emblem is remembered. Without a limit the map would grow with every
 * further guild number that comes with one.
 */
const DAMAGED_EMBLEMS = 64;
const REFUSALS: Record<number, string> = {
	2963: "Leader guild tidak boleh ditukar semasa WoE.",
	2964: "Tempoh menunggu pertukaran guild master belum tamat.",
};

/**
 * A function and not a constant, because readers push into these lists and write to these fields:
 * an old guild and the next one must not share them.
 */
export const noGuild = (): Guild => ({
	id: 0,
	name: "",
	master: false,
	mode: 0,
	rank: null,
	members: [],
	positions: [],
	skills: [],
	skillPoints: 0,
	relations: [],
	expulsions: [],
	notice: { subject: "", text: "" },
	invite: null,
	allianceInvite: null,
});

/**
 * Replaces the object instead of emptying it, so a `guild` taken from the session before this call
 * is the old one. Forgetting the rank asked for matters too: the same rank number in the next
 * guild has rights of its own to ask for.
 */
function leaveGuild(session: MapSession): void {
	session.guild = noGuild();
	session.guildRankAsked = null;
}

/**
 * Undefined in three cases: the own rank isn't known, it has no row yet, or its row has brought
 * only the name. Callers must keep that apart from 0.
 */
const rightsOf = ({ positions, rank }: Guild): number | undefined => positions.find(({ id }) => id === rank)?.mode;

/** Whoever was given a rank before its rights were known couldn't use them. */
function askForRights(session: MapSession): void {
	// Three things must come together: the own rank is known, `mode` is 0, and the rank's row
	// doesn't say what it allows. A rank that is known to allow nothing has a `mode` of 0 in its
	// row and isn't asked about.
	const { guild } = session;
	const unknown = guild.rank !== null && !guild.mode && rightsOf(guild) === undefined;
	// This runs before each `guildState`, so without the remembered rank the same question would
	// go out again with every packet until the answer came.
	if (!unknown || !session.ready || session.guildRankAsked === guild.rank) return;
	session.guildRankAsked = guild.rank;
	session.write(packet("GuildRequestInfo", "I", [RANKS]));
}

/**
 * The usual end of a reader that changed the guild. The event goes out here by `emit`, and the
 * undefined result lets a reader return this call without telling a second event.
 */
function tellGuild(session: MapSession, reason: Reason): undefined {
	askForRights(session);
	session.emit({ type: "guildState", reason, guild: copyOf(session.guild) });
}

/** The server tells members, ranks and their rights apart, and in any order. */
function holdRank({ guild }: MapSession, rank: number, justGiven: boolean): void {
	// Whether the mode held so far may belong to a different rank. With mode 17 from the
	// membership packet and no rank yet, a member list that says rank 3 isn't a change, and 17
	// stays. A rank that was just given is one, even if none was known before.
	const another = justGiven || (guild.rank !== null && guild.rank !== rank);
	guild.rank = rank;
	guild.master = rank === 0;
	// `rightsOf` looks up `guild.rank`, so the rank has to be set first. Unknown rights of another
	// rank become 0, which makes the next `tellGuild` ask for them; keeping the old mode would
	// lend the new rank the rights of the former.
	guild.mode = rightsOf(guild) ?? (another ? 0 : guild.mode);
}

/**
 * Makes a reader out of a change to the guild. `follow` gets the guild as it was when the packet
 * came, but `tellGuild` takes it from the session again, so a `follow` that calls `leaveGuild`
 * still has the new one told.
 */
const tells =
	(reason: Reason, follow: (guild: Guild, b: Uint8Array, session: MapSession) => void): PacketReader =>
	(session, b) => {
		follow(session.guild, b, session);
		return tellGuild(session, reason);
	};

/**
 * `first` is the byte where the rows begin: 4 where they follow the packet's number and length
 * directly, or the size of a longer head.
 */
const rows = <Row>(
	b: Uint8Array,
	first: number,
	row: Layout,
	read: (b: Uint8Array, fields: Fields, from: number) => Row,
): Row[] => rowsFrom(b, first, row, "Senarai sosial server tidak sah.", read);

const memberAt = (b: Uint8Array, fields: Fields, from: number): GuildMember => ({
	id: numberAt(b, fields.AID, from),
	charId: numberAt(b, fields.GID, from),
	name: textAt(b, fields.char_name, from),
	class: numberAt(b, fields.job, from),
	level: numberAt(b, fields.level, from),
	exp: numberAt(b, fields.contributionExp, from),
	online: numberAt(b, fields.currentState, from) !== 0,
	position: numberAt(b, fields.positionID, from),
});

/**
 * Has no `mode` key at all. One that held undefined would wipe out rights already known when
 * `ranks` merges the row.
 */
const rankNameAt = (b: Uint8Array, fields: Fields, from: number): GuildRank => ({
	id: numberAt(b, fields.positionID, from),
	name: textAt(b, fields.posName, from),
});

/** The answer to a change brings the name, too. */
const rankAt = (b: Uint8Array, fields: Fields, from: number): GuildRank => ({
	id: numberAt(b, fields.positionID, from),
	mode: numberAt(b, fields.right ?? fields.mode, from),
	ranking: numberAt(b, fields.ranking, from),
	donation: numberAt(b, fields.payRate, from),
	...(fields.posName && { name: textAt(b, fields.posName, from) }),
});

/**
 * Takes the way to read a row first and the layout later, so that three packets can share the
 * merging: names alone, rights, and the answer to a change.
 */
const ranks =
	(read: typeof rankAt) =>
	(row: Layout): PacketReader =>
		tells("positions", (guild, b) => {
			for (const rank of rows(b, 4, row, read)) {
				const known = guild.positions.find(({ id }) => id === rank.id);
				// Merges instead of replacing, since a packet may hold a few ranks or half of what
				// there is to know. Name "Kawan" for rank 3, then mode 1 for rank 3, end as one
				// row with both.
				if (known) Object.assign(known, rank);
				else guild.positions.push(rank);
			}
			// The own rank may be among the rows, and then its new rights count at once. If its
			// rights are still unknown, the mode stays as it was.
			guild.mode = rightsOf(guild) ?? guild.mode;
		});

const skillAt = (b: Uint8Array, fields: Fields, from: number): GuildSkill => ({
	id: numberAt(b, fields.id, from),
	name: textAt(b, fields.name, from),
	inf: numberAt(b, fields.inf, from),
	level: numberAt(b, fields.level, from),
	sp: numberAt(b, fields.sp, from),
	range: numberAt(b, fields.range2, from),
	upgrade: numberAt(b, fields.upFlag, from) !== 0,
});

/**
 * Both numbers must match: the account alone could find another character of the same player.
 */
const memberOf = ({ members }: Guild, id: number, charId: number): GuildMember | undefined =>
	members.find((member) => member.id === id && member.charId === charId);

/**
 * The same places in both packets that use it: account at byte 2, character at 6, state at 10.
 * Somebody who isn't in the list is passed over, though `guildState` is told all the same.
 */
const online = tells("online", (guild, b) => {
	const member = memberOf(guild, u32(b, 2), u32(b, 6));
	if (member) member.online = u32(b, 10) !== 0;
});

/**
 * Leaving and being expelled differ in nothing but the flag that the event carries.
 */
const gone =
	(expelled: boolean) =>
	({ fields }: Layout): PacketReader =>
	(session, b) => {
		const name = textAt(b, fields.name);
		const { guild } = session;
		// The packet names the one who goes by name, without a number. If it is the own character,
		// the whole guild is dropped, not just a row of the list.
		if (name === session.name) leaveGuild(session);
		else guild.members = guild.members.filter((member) => member.name !== name);
		// Told before `guildState`, so listeners hear who went before they see the shorter list.
		session.emit({ type: "guildMemberLeave", name, reason: textAt(b, fields.reason), expelled });
		return tellGuild(session, "leave");
	};

/**
 * Most of these packets hold their result in the single byte after the packet's number; the one
 * for disbanding passes a `read` for four bytes.
 */
const result =
	(type: keyof Results, read = (b: Uint8Array) => b[2]!): PacketReader =>
	(session, b) => {
		const value = read(b);
		// Any other value means that the guild lives on, so the state must stay. The guild is
		// dropped before both events, and the `guildState` after a 0 shows none.
		if (type === "guildDisbandResult" && !value) leaveGuild(session);
		session.emit({ type, result: value });
		return tellGuild(session, type);
	};

/** Emblems come from strangers: one that can't be read is told once, and harms nobody. */
function emblem(session: MapSession, b: Uint8Array): NewEvent | undefined {
	// The head takes 12 bytes: the guild's number at 4, the version at 8, the picture from 12 on.
	// A shorter packet couldn't even say whose emblem it is.
	if (b.length < 12) return undefined;
	const guildId = u32(b, 4);
	const version = u32(b, 8);
	const { damagedEmblems } = session;
	try {
		const { pixels, rgba } = guildEmblem.decode(b.subarray(12));
		return { type: "guildEmblem", guildId, version, pixels, source: guildEmblem.uri(rgba) };
	} catch {
		// The message comes once for each broken version in a row; the event below is returned
		// each time, so whoever asked gets an answer.
		if (damagedEmblems.get(guildId) !== version)
			session.emit({ type: "message", message: "Emblem guild tidak dapat dibaca." });
		// Setting a key that a Map already has leaves it in its old place. Deleting it first moves
		// the guild to the end, which keeps the first key the one that was broken longest ago.
		damagedEmblems.delete(guildId);
		damagedEmblems.set(guildId, version);
		// The 65th guild pushes out the first key. Should that guild's broken emblem come again,
		// the player is told again.
		if (damagedEmblems.size > DAMAGED_EMBLEMS) damagedEmblems.delete(damagedEmblems.keys().next().value!);
		return { type: "guildEmblemDamaged", guildId, version };
	}
}

/**
 * Null means that the command has lost its object and nothing is to be sent. A refusal the player
 * should read is thrown instead.
 */
type Write<Kind extends keyof ClientCommands> = (
	command: ClientCommand<Kind>,
	guild: Guild,
	session: MapSession,
) => Uint8Array | null;

/**
 * Checks at the moment of writing, not when the player clicked. Without a guild it throws; a
 * command meant for another guild gives null, before `write` sees it.
 */
const asMember =
	<Kind extends keyof GuildCommands>(write: Write<Kind>) =>
	(command: ClientCommand<Kind>, session: MapSession): Uint8Array | null => {
		const { guild } = session;
		if (!guild.id) throw new Error("Kau belum menyertai guild.");
		// A command that names no guild is taken to mean the present one.
		const { guildId = guild.id } = command as ToGuild;
		return guildId === guild.id ? write(command, guild, session) : null;
	};

/**
 * Stands on `asMember`, so the guild is checked first: a command for a former guild is dropped
 * silently, even if the player isn't master in the present one.
 */
const asMaster = <Kind extends keyof GuildCommands>(write: Write<Kind>) =>
	asMember<Kind>((command, guild, session) => {
		if (!guild.master) throw new Error("Hanya guild master boleh buat tindakan ini.");
		return write(command, guild, session);
	});

/**
 * Tests the bit and not the whole number: 273 and 17 pass, 16 doesn't.
 */
function mayInvite({ mode }: Guild): void {
	if (!(mode & INVITE)) throw new Error("Rank guild kau tiada permission Invite.");
}

const rankNumber = (value: unknown): number => number(value, 0, LAST_RANK);

/**
 * Readers change `session.guild` and tell of it; writers check a command against that state and
 * turn it into a packet. Where a writer finds its lists unfilled, it refuses, so ranks, members
 * and skills have to be loaded before they can be changed.
 */
export const guild: ProtocolFeature = {
	begins(session) {
		leaveGuild(session);
		session.damagedEmblems = new Map();
	},
	// Invitations end here, while the guild itself is kept.
	leaves({ guild }) {
		guild.invite = null;
		guild.allianceInvite = null;
	},
	reads: {
		"0x291": (_session, b) => {
			const messageId = u16(b, 2);
			const message = REFUSALS[messageId];
			// A number without a text here gives false, and no `guildDenied` is told.
			return message ? { type: "guildDenied", messageId, message } : false;
		},
		ZC_UPDATE_GDID: reading(["PACKET_ZC_UPDATE_GDID"], ({ fields }) =>
			tells("membership", (known, b, session) => {
				const id = numberAt(b, fields.guildId);
				// Members, ranks and skills of the former guild must not show up under the new
				// name.
				if (id !== known.id) leaveGuild(session);
				// Taken anew, because `leaveGuild` may have replaced the object: `known` would
				// then be the one already thrown away.
				const { guild } = session;
				const master = numberAt(b, fields.isMaster) !== 0;
				// Here the packet tells only whether one is master. Rank 3 and "not master" agree,
				// so 3 stays; rank 0 and "not master" don't, and the rank is unknown until a list
				// or a change tells it.
				if (master !== (guild.rank === 0)) guild.rank = master ? 0 : null;
				guild.id = id;
				guild.name = textAt(b, fields.guildName);
				guild.master = master;
				guild.mode = numberAt(b, fields.mode);
				guild.emblemVersion = numberAt(b, fields.emblemVersion);
				guild.invite = null;
			}),
		),
		ZC_GUILD_INFO: reading(["PACKET_ZC_GUILD_INFO"], ({ fields }) => (session, b) => {
			const { guild } = session;
			const id = numberAt(b, fields.GDID);
			// While in a guild, the description of another one would overwrite the own. With no
			// guild yet, the number 0 lets the packet through and its guild is taken over.
			if (guild.id && id !== guild.id) return undefined;
			guild.id = id;
			guild.name = textAt(b, fields.guildname);
			guild.masterName = textAt(b, fields.masterName);
			guild.level = numberAt(b, fields.level);
			guild.online = numberAt(b, fields.userNum);
			guild.maximum = numberAt(b, fields.maxUserNum);
			guild.averageLevel = numberAt(b, fields.userAverageLevel);
			guild.exp = numberAt(b, fields.exp);
			guild.nextExp = numberAt(b, fields.maxExp);
			guild.emblemVersion = numberAt(b, fields.emblemVersion);
			guild.land = textAt(b, fields.manageLand);
			return tellGuild(session, "basic");
		}),
		ZC_MEMBERMGR_INFO: reading(["PACKET_ZC_MEMBERMGR_INFO", "GUILD_MEMBER_INFO"], ({ size }, row) =>
			tells("members", (guild, b, session) => {
				guild.members = rows(b, size, row, memberAt);
				// The list is also a source for the own rank. Passing false says that it may
				// merely repeat what was known, so a mode without a row to back it survives.
				const own = memberOf(guild, session.account, session.charId);
				if (own) holdRank(session, own.position, false);
			}),
		),
		"0x166": reading(["GuildPositionName"], ranks(rankNameAt)),
		ZC_POSITION_INFO: reading(["PACKET_ZC_POSITION_INFO_sub"], ranks(rankAt)),
		ZC_ACK_CHANGE_GUILD_POSITIONINFO: reading(["PACKET_ZC_ACK_CHANGE_GUILD_POSITIONINFO_sub"], ranks(rankAt)),
		ZC_ACK_REQ_CHANGE_MEMBERS: reading(["PACKET_ZC_ACK_REQ_CHANGE_MEMBERS_sub"], (row) =>
			tells("memberPosition", (guild, b, session) => {
				const given = rows(b, 4, row, (_b, { accId, charId, positionID }, from) => ({
					id: numberAt(b, accId, from),
					charId: numberAt(b, charId, from),
					position: numberAt(b, positionID, from),
				}));
				for (const { id, charId, position } of given) {
					const member = memberOf(guild, id, charId);
					if (member) member.position = position;
					// The own row counts even where nobody has opened the list of members yet.
					if (id === session.account && charId === session.charId) holdRank(session, position, true);
				}
			}),
		),
		ZC_GUILD_SKILLINFO: reading(["PACKET_ZC_GUILD_SKILLINFO", "GUILD_SKILLDATA"], ({ size, fields }, row) =>
			tells("skills", (guild, b) => {
				guild.skills = rows(b, size, row, skillAt);
				guild.skillPoints = numberAt(b, fields.skillPoint);
			}),
		),
		ZC_UPDATE_CHARSTAT: online,
		"0x16d": online,
		ZC_GUILD_NOTICE: reading(["PACKET_ZC_GUILD_NOTICE"], ({ fields }) =>
			tells("notice", (guild, b) => {
				guild.notice = { subject: textAt(b, fields.subject), text: textAt(b, fields.notice) };
			}),
		),
		"0x152": emblem,
		ZC_REQ_JOIN_GUILD: reading(["PACKET_ZC_REQ_JOIN_GUILD"], ({ fields }) =>
			tells("invite", (guild, b, session) => {
				const guildId = numberAt(b, fields.guild_id);
				// A fresh number for each invitation, even from the same guild, makes a reply to
				// the earlier one miss.
				guild.invite = { guildId, name: textAt(b, fields.guild_name), inviteId: session.newNumber() };
			}),
		),
		ZC_REQ_ALLY_GUILD: reading(["PACKET_ZC_REQ_ALLY_GUILD"], ({ fields }) =>
			tells("allianceInvite", (guild, b, session) => {
				const target = numberAt(b, fields.inviterId);
				guild.allianceInvite = { target, name: textAt(b, fields.inviterGuildName), inviteId: session.newNumber() };
			}),
		),
		guildLeave: reading(["PACKET_ZC_ACK_LEAVE_GUILD"], gone(false)),
		guildExpulsion: reading(["PACKET_ZC_ACK_BAN_GUILD"], gone(true)),
		"0x163": reading(["PACKET_ZC_BAN_LIST_sub"], (row) =>
			tells("expulsions", (guild, b) => {
				guild.expulsions = rows(b, 4, row, (_b, fields, from) => ({
					name: textAt(b, fields.char_name, from),
					reason: textAt(b, fields.message, from),
				}));
			}),
		),
		ZC_MYGUILD_BASIC_INFO: reading(["RELATED_GUILD_INFO"], (row) =>
			tells("relations", (guild, b) => {
				// One guild can have two rows, as ally and as enemy, so its number alone doesn't
				// name a relation.
				guild.relations = rows(b, 4, row, (_b, fields, from) => ({
					id: numberAt(b, fields.GDID, from),
					enemy: numberAt(b, fields.relation, from) !== 0,
					name: textAt(b, fields.guildname, from),
				}));
			}),
		),
		"0x184": tells("relations", (guild, b) => {
			const id = u32(b, 2);
			const enemy = u32(b, 6) !== 0;
			// Only the row that matches in both goes: ending the enmity with guild 8 leaves an
			// alliance with it in place.
			guild.relations = guild.relations.filter((one) => one.id !== id || one.enemy !== enemy);
		}),
		"0x167": result("guildCreated"),
		"0x169": result("guildInviteResult"),
		"0x173": result("guildAllianceResult"),
		"0x181": result("guildOppositionResult"),
		"0x15e": result("guildDisbandResult", (b) => u32(b, 2)),
		"0x17f": (_session, b) => ({ type: "guildChat", text: textFrom(b, 4) }),
		ZC_CHANGE_GUILD: reading(["PACKET_ZC_CHANGE_GUILD"], ({ fields }) => (session, b) => {
			const id = numberAt(b, fields.AID);
			const guildId = numberAt(b, fields.guild_id);
			const emblemVersion = numberAt(b, fields.emblem_id);
			// The packet tells of any player in sight. It touches the own guild only if it is
			// about the own account and the guild that the session already holds.
			if (id === session.account && guildId === session.guild.id) {
				session.guild.emblemVersion = emblemVersion;
				tellGuild(session, "emblemVersion");
			}
			return { type: "guildIdentity", id, guildId, emblemVersion };
		}),
	},
	writes: {
		guildCreate: ({ name }, { guild, charId }) => {
			// The one command that demands the opposite of `asMember`.
			if (guild.id) throw new Error("Kau sudah ada guild.");
			return packet("CreateGuild", "I24s", [charId, writtenText(name, NAME)]);
		},
		guildReply: ({ guildId, inviteId, accept }, session) => {
			const { invite } = session.guild;
			// Without this an answer could reach a different invitation from the one the player
			// saw, or be sent twice.
			if (invite?.inviteId !== inviteId || invite.guildId !== guildId) return null;
			const answer = packet("GuildReplyInvite", "II", [guildId, accept ? 1 : 0]);
			// Cleared after the packet is built: if building it throws, the invitation is still
			// there to be answered.
			session.guild.invite = null;
			tellGuild(session, "replySent");
			return answer;
		},
		// Needs no guild as long as `target` is given. Without both, the number is 0 and
		// `unitNumber` refuses it.
		guildEmblemRequest: ({ target }, { guild }) =>
			packet("GuildRequestEmblem", "I", [unitNumber(target === undefined ? guild.id : target)]),
		guildInfo: asMember(({ tab }) => packet("GuildRequestInfo", "I", [number(tab, 0, 4)])),
		guildChat: asMember(({ text }, _guild, session) => groupLine(session, "GuildMessage", text)),
		guildInvite: asMember(({ name }, guild) => {
			mayInvite(guild);
			return packet("GuildInvite2", "24s", [writtenText(name, NAME)]);
		}),
		guildInviteId: asMember(({ target }, guild, { account, charId }) => {
			mayInvite(guild);
			return packet("GuildInvite", "3I", [unitNumber(target), account, charId]);
		}),
		guildLeave: asMember(({ reason }, { id, master }, { account, charId }) => {
			if (master) throw new Error("Serah leader atau bubarkan guild dahulu.");
			return packet("GuildLeave", "3I40s", [id, account, charId, writtenText(reason, REASON, true)]);
		}),
		guildKick: asMember(({ target, charId, reason }, guild, { account }) => {
			if (!(guild.mode & EXPEL)) throw new Error("Rank guild kau tiada permission Kick.");
			const member = memberOf(guild, target, charId);
			// Position 0 is the master's, so `!member?.position` turns away the master as well as
			// somebody who isn't in the list.
			if (!member?.position || target === account) throw new Error("Ahli guild tidak boleh dikeluarkan.");
			return packet("GuildExpulsion", "3I40s", [guild.id, target, charId, writtenText(reason, REASON, true)]);
		}),
		guildMemberPosition: asMaster(({ target, charId, position }, guild, { account }) => {
			const rank = rankNumber(position);
			// The lists may have changed since the player chose. Rank 7 is a valid number but is
			// refused when no such rank has been told.
			const known = memberOf(guild, target, charId) && guild.positions.some(({ id }) => id === rank);
			if (!known || target === account) throw new Error("Ahli/rank guild sudah berubah.");
			return packet("GuildChangeMemberPosition", "H3I", [16, target, charId, rank]);
		}),
		guildPosition: asMaster(({ position, mode, donation, name }, { positions }) => {
			const rank = rankNumber(position);
			// A name alone isn't enough; the rank's rights must have arrived before they can be
			// overwritten.
			if (positions.find(({ id }) => id === rank)?.mode === undefined) throw new Error("Muatkan rank guild dahulu.");
			// Two checks: 274 fails the range up to 273, while 2 lies within it but is none of the
			// three bits.
			if (number(mode, 0, RIGHTS) & ~RIGHTS) throw new Error("Permission guild tidak sah.");
			// 44 is the length of the whole packet: 2 bytes for its number, 2 for the length, four
			// numbers of 4, and 24 for the name. The rank goes in twice.
			const values = [44, rank, mode, rank, number(donation, 0, 100), writtenText(name, NAME)];
			return packet("GuildChangePositionInfo", "H4I24s", values);
		}),
		guildNotice: asMaster(({ subject, text }, { id }) =>
			packet("GuildChangeNotice", "I60s120s", [id, writtenText(subject, 60, true), writtenText(text, 120, true)]),
		),
		guildDisband: asMaster(({ name }, guild) => {
			// Compared letter by letter, capitals included, before anything is sent.
			if (name !== guild.name) throw new Error("Nama guild tidak sepadan.");
			return packet("GuildBreak", "40s", [writtenText(name, 40)]);
		}),
		guildLearn: asMaster(({ skill }, { skills, skillPoints }) => {
			// Needs a point to spend and the server's word that this skill can still be raised.
			if (!skillPoints || !skills.some(({ id, upgrade }) => id === skill && upgrade))
				throw new Error("Skill guild tidak boleh dinaikkan.");
			return packet("SkillUp", "H", [skill]);
		}),
		guildSkill: asMaster(({ skill }, { skills }, { account, skillCooldowns }) => {
			// `skillCooldowns` holds the time on `clock` at which a skill is free again; one
			// without an entry counts as 0, long past.
			if ((skillCooldowns.get(skill) ?? 0) > clock()) throw new Error("Tunggu cooldown skill guild selesai.");
			const known = skills.find(({ id }) => id === skill);
			// Refuses a skill that is unknown, not learnt, or without the bit for use on oneself.
			// Level 2 with `inf` 4 passes, level 1 with `inf` 0 doesn't.
			if (!known?.level || !(known.inf & SELF)) throw new Error("Skill guild ini bukan skill aktif sendiri.");
			return packet("UseSkillToId", "HHI", [known.level, skill, account]);
		}),
		guildEmblemUpload: asMaster(({ pixels }) => {
			const image = guildEmblem.encode(pixels);
			// The length counts the 4 bytes of number and length ahead of the picture.
			return packet("GuildChangeEmblem", "H", [4 + image.length], image);
		}),
		guildAlliance: asMaster(({ target }, _guild, { account, charId }) =>
			packet("GuildRequestAlliance", "3I", [unitNumber(target), account, charId]),
		),
		guildOpposition: asMaster(({ target }) => packet("GuildOpposition", "I", [unitNumber(target)])),
		guildAllianceReply: asMaster(({ target, inviteId, accept }, guild, session) => {
			const { allianceInvite } = guild;
			// Works like the check in `guildReply`, with the account of the one who asked in place
			// of a guild.
			if (allianceInvite?.inviteId !== inviteId || allianceInvite.target !== target) return null;
			const answer = packet("GuildReplyAlliance", "II", [target, accept ? 1 : 0]);
			guild.allianceInvite = null;
			tellGuild(session, "allianceReplySent");
			return answer;
		}),
		guildRelationDelete: asMaster(({ target, enemy }, { relations }) => {
			const isEnemy = Boolean(enemy);
			// A relation that has already gone needs no packet, and the command is dropped without
			// a message.
			if (!relations.some((one) => one.id === target && one.enemy === isEnemy)) return null;
			return packet("GuildDelAlliance", "II", [target, isEnemy ? 1 : 0]);
		}),
	},
};
