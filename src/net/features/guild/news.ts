// What the server tells of the own guild, and of the emblems of all.

import { guildEmblem } from "../../emblem";
import type { NewEvent } from "../../events";
import type { MapSession } from "../../map-session";
import { type PacketReader, type ProtocolFeature, reading } from "../../protocol";
import type { Fields, Layout } from "../../tables";
import { numberAt, rowsFrom, textAt, textFrom, u16, u32 } from "../../wire";
import {
	type Guild,
	type GuildMember,
	type GuildRank,
	type GuildReason,
	type GuildResults,
	type GuildSkill,
	guildEvent,
	leaveGuild,
	memberOf,
	ownRank,
} from "./state";

/**
 * Extending `GuildResults` types the answers to the player's requests as events too, so `result`
 * can emit them under the same key that it hands to `guildEvent`.
 */
declare module "../../events" {
	interface ServerEvents extends GuildResults {
		/** A new master was refused. */
		guildDenied: { messageId: number; message: string };
		/**
		 * Told for the player's own departure as well; `expelled` is false after a voluntary leave
		 * and true after an expulsion.
		 */
		guildMemberLeave: { name: string; reason: string; expelled: boolean };
		/** The text begins with the speaker's name. */
		guildChat: { text: string };
		/** A player in sight has another guild or emblem; `id` is the unit. */
		guildIdentity: { id: number; guildId: number; emblemVersion: number };
		/** 24 × 24 colours, 0xRRGGBB, row by row from the top; `source` is the address of a picture without the magenta. */
		guildEmblem: { guildId: number; version: number; pixels: number[]; source: string };
	}
}

const REFUSALS: Record<number, string> = {
	2963: "Leader guild tidak boleh ditukar semasa WoE.",
	2964: "Tempoh menunggu pertukaran guild master belum tamat.",
};

/**
 * Turns a change of the guild into a reader: `follow` alters the state first, then `guildEvent`
 * sends a copy of it with the reason. Since `guildEvent` looks up `session.guild` again, `follow`
 * may even replace the whole object. If `follow` throws, no event goes out.
 */
const tells =
	(reason: GuildReason, follow: (guild: Guild, b: Uint8Array, session: MapSession) => void): PacketReader =>
	(session, b) => {
		follow(session.guild, b, session);
		return guildEvent(session, reason);
	};

/**
 * Reads repeated rows with one shared error text. `first` is where the rows begin: a fixed 4, or
 * the size of the packet's head where a struct describes it.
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
 * Carries only number and name, so merging it into a known rank leaves the rights and the donation
 * as they were.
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
 * Takes the way to read a row first and its layout second, so one merge serves names, rights and
 * the answer to a change. Names {id 3, name} followed by rights {id 3, mode 17} end as a single
 * rank 3 with both.
 */
const ranks =
	(read: typeof rankAt) =>
	(row: Layout): PacketReader =>
		tells("positions", (guild, b, session) => {
			for (const rank of rows(b, 4, row, read)) {
				const known = guild.positions.find(({ id }) => id === rank.id);
				// Overwrites just the keys the row has. That is why `rankAt` leaves `name` out
				// when its layout lacks one: a key holding undefined would wipe the known name.
				if (known) Object.assign(known, rank);
				else guild.positions.push(rank);
			}
			// The own rank may be among those changed. As long as the own member or that rank's
			// rights are unknown, the former mode stays; a told mode of 0 does replace it.
			guild.mode = ownRank(session).mode ?? guild.mode;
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
 * Account at 2, character at 6, state at 10. A member not in the list is passed over, though the
 * event still goes out.
 */
const online = tells("online", (guild, b) => {
	const member = memberOf(guild, u32(b, 2), u32(b, 6));
	if (member) member.online = u32(b, 10) !== 0;
});

/**
 * The one who left is found by name, not by number. Listeners first get `guildMemberLeave`, then a
 * `guildState` that already lacks the member.
 */
const gone =
	(expelled: boolean) =>
	({ fields }: Layout): PacketReader =>
	(session, b) => {
		const name = textAt(b, fields.name);
		const { guild } = session;
		// When it is the player who left, the whole guild is replaced by an empty one, so the
		// state sent below has id 0 and no members.
		if (name === session.name) leaveGuild(session);
		else guild.members = guild.members.filter((member) => member.name !== name);
		session.emit({ type: "guildMemberLeave", name, reason: textAt(b, fields.reason), expelled });
		return guildEvent(session, "leave");
	};

/**
 * The answer is byte 2 unless another `read` is given, as for the disbanding, whose answer is a
 * u32 at the same place.
 */
const result =
	(type: keyof GuildResults, read = (b: Uint8Array) => b[2]!): PacketReader =>
	(session, b) => {
		const value = read(b);
		// 0 means the guild is gone. The state is emptied before both events, so whoever hears
		// them finds no guild any more; other values leave it untouched.
		if (type === "guildDisbandResult" && !value) leaveGuild(session);
		session.emit({ type, result: value });
		return guildEvent(session, type);
	};

/** Emblems come from strangers: one that can't be read harms nobody. */
function emblem(_session: MapSession, b: Uint8Array): NewEvent | undefined {
	// Guild number at 4, version at 8, picture from 12 on: a shorter packet can't hold these
	// fields and is dropped without an event.
	if (b.length < 12) return undefined;
	try {
		const { pixels, rgba } = guildEmblem.decode(b.subarray(12));
		return { type: "guildEmblem", guildId: u32(b, 4), version: u32(b, 8), pixels, source: guildEmblem.uri(rgba) };
	} catch {
		return { type: "message", message: "Emblem guild tidak dapat dibaca." };
	}
}

/**
 * Keys are packet names or numbers. `reading` passes on the layouts of the named structs in the
 * order they are listed: the head first, then the row, where both are needed.
 */
export const guildReaders: ProtocolFeature["reads"] = {
	"0x291": (_session, b) => {
		const messageId = u16(b, 2);
		const message = REFUSALS[messageId];
		// A number without an entry in `REFUSALS` gives false instead of an event.
		return message ? { type: "guildDenied", messageId, message } : false;
	},
	ZC_UPDATE_GDID: reading(["PACKET_ZC_UPDATE_GDID"], ({ fields }) =>
		tells("membership", (known, b, session) => {
			const id = numberAt(b, fields.guildId);
			// Another guild's members, ranks and skills must not linger under the new number. With
			// the same id the lists stay, so a mere change of rights costs nothing.
			if (id !== known.id) leaveGuild(session);
			// Taken anew because `leaveGuild` puts another object into the session; writing to
			// `known` would then change a guild nobody holds.
			const { guild } = session;
			guild.id = id;
			guild.name = textAt(b, fields.guildName);
			guild.master = numberAt(b, fields.isMaster) !== 0;
			guild.mode = numberAt(b, fields.mode);
			guild.emblemVersion = numberAt(b, fields.emblemVersion);
			guild.invite = null;
		}),
	),
	ZC_GUILD_INFO: reading(["PACKET_ZC_GUILD_INFO"], ({ fields }) => (session, b) => {
		const { guild } = session;
		const id = numberAt(b, fields.GDID);
		// Information on another guild is ignored. While the own id is still 0 it is accepted and
		// sets the id, so it may arrive before the membership.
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
		return guildEvent(session, "basic");
	}),
	ZC_MEMBERMGR_INFO: reading(["PACKET_ZC_MEMBERMGR_INFO", "GUILD_MEMBER_INFO"], ({ size }, row) =>
		tells("members", (guild, b) => {
			// The list is replaced as a whole, so members missing from the packet disappear.
			guild.members = rows(b, size, row, memberAt);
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
			}
			// Asked after the loop, because the player's own position may just have changed. Moved
			// from 0 to 3, the player is no longer master and gets rank 3's mode, or 0 if its
			// rights are not known yet. If the player isn't in the list, both values stay.
			const { position, mode = 0 } = ownRank(session);
			if (position !== undefined) Object.assign(guild, { master: position === 0, mode });
		}),
	),
	ZC_GUILD_SKILLINFO: reading(["PACKET_ZC_GUILD_SKILLINFO", "GUILD_SKILLDATA"], ({ size, fields }, row) =>
		tells("skills", (guild, b) => {
			// The rows follow the head, which itself holds the points left to spend.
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
			// A later invitation replaces an open one. The reply must bring back `inviteId`, so an
			// answer meant for the earlier one doesn't accept this one, even from the same guild.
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
		// Number and kind must both match: if guild 7 is listed as ally and as enemy, ending the
		// enmity leaves the alliance.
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
		// Only the player's own unit in the guild already known updates the own emblem; a guild
		// not yet taken over must not lend its version to the current one. `guildIdentity` is
		// returned in either case.
		if (id === session.account && guildId === session.guild.id) {
			session.guild.emblemVersion = emblemVersion;
			guildEvent(session, "emblemVersion");
		}
		return { type: "guildIdentity", id, guildId, emblemVersion };
	}),
};
