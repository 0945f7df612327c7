// What members may ask for, and what only their master may.

import { clock } from "../../../shell/clock";
import { packet } from "../../client-packet";
import type { ClientCommand, ClientCommands } from "../../commands";
import { guildEmblem } from "../../emblem";
import type { MapSession } from "../../map-session";
import { socialChat, writtenText } from "../../player-words";
import type { ProtocolFeature } from "../../protocol";
import { NAME_BYTES, number, unitNumber } from "../../wire";
import { GUILD_RIGHTS, type Guild, type GuildMember, guildEvent, memberOf, ON_ONESELF } from "./state";

interface ToGuild {
	/** Which guild it was meant for: in another one by then, the command is dropped. */
	guildId?: number;
}
/**
 * An account can have several characters, so a member is known by account and character together.
 */
interface ToMember extends ToGuild {
	target: number;
	charId: number;
}

/**
 * The commands that need a guild: `asMember` and `asMaster` accept just these kinds. The three
 * added to `ClientCommands` directly work without one.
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

declare module "../../commands" {
	interface ClientCommands extends GuildCommands {
		guildCreate: ToGuild & { name: string };
		/** `guildId` is the inviting guild. */
		guildReply: { guildId: number; inviteId: number; accept: boolean };
		/** The emblem of the guild `target`, or of one's own. */
		guildEmblemRequest: ToGuild & { target?: number };
	}
}
/**
 * All rights together, 1 + 16 + 256 = 273: the mask against which a new mode is checked.
 */
const RIGHTS = GUILD_RIGHTS.invite | GUILD_RIGHTS.expel | GUILD_RIGHTS.store;
/**
 * Inclusive: ranks run from 0 to 19.
 */
const LAST_RANK = 19;
/**
 * Bytes for a reason; it must agree with the `40s` in the leave and expulsion packets.
 */
const REASON = 40;

type Write<Kind extends keyof ClientCommands> = (
	command: ClientCommand<Kind>,
	guild: Guild,
	session: MapSession,
) => Uint8Array | null;

/**
 * Wraps a writer so that it runs for a member of the guild it was meant for. Having no guild is an
 * error the player hears of, while a command for a former guild yields null: a chat line meant for
 * guild 5 doesn't end up in guild 8.
 */
const asMember =
	<Kind extends keyof GuildCommands>(write: Write<Kind>) =>
	(command: ClientCommand<Kind>, session: MapSession): Uint8Array | null => {
		const { guild } = session;
		if (!guild.id) throw new Error("Kau belum menyertai guild.");
		// A command without `guildId` counts as meant for the current guild.
		const { guildId = guild.id } = command as ToGuild;
		return guildId === guild.id ? write(command, guild, session) : null;
	};

/**
 * Sits inside `asMember`, so guild and `guildId` are checked first: an outdated command is dropped
 * before anybody complains about the missing mastership.
 */
const asMaster = <Kind extends keyof GuildCommands>(write: Write<Kind>) =>
	asMember<Kind>((command, guild, session) => {
		if (!guild.master) throw new Error("Hanya guild master boleh buat tindakan ini.");
		return write(command, guild, session);
	});

/** Somebody who is neither the player nor gone by now. Another character of the same account is somebody else. */
function otherMember(
	{ guild, account, charId: own }: MapSession,
	target: number,
	charId: number,
): GuildMember | undefined {
	const isOwn = target === account && charId === own;
	return isOwn ? undefined : memberOf(guild, target, charId);
}

/**
 * Tests one bit of the own rank's mode: 17 (1 + 16) passes, 16 alone is refused.
 */
function mayInvite({ mode }: Guild): void {
	if (!(mode & GUILD_RIGHTS.invite)) throw new Error("Rank guild kau tiada permission Invite.");
}

const rankNumber = (value: unknown): number => number(value, 0, LAST_RANK);

export const guildWriters: ProtocolFeature["writes"] = {
	// Not wrapped in `asMember`, since it needs the opposite: being in no guild.
	guildCreate: ({ name }, { guild, charId }) => {
		if (guild.id) throw new Error("Kau sudah ada guild.");
		return packet("CreateGuild", "I24s", [charId, writtenText(name, NAME_BYTES)]);
	},
	guildReply: ({ guildId, inviteId, accept }, session) => {
		const { invite } = session.guild;
		// Only the invitation still open can be answered. With none open, or after a newer one has
		// replaced it, the reply is dropped.
		if (invite?.inviteId !== inviteId || invite.guildId !== guildId) return null;
		const answer = packet("GuildReplyInvite", "II", [guildId, accept ? 1 : 0]);
		// Cleared once the packet is built, so a failure there leaves the invitation open; a
		// second reply then finds nothing to answer.
		session.guild.invite = null;
		guildEvent(session, "replySent");
		return answer;
	},
	guildEmblemRequest: ({ target }, { guild }) =>
		packet("GuildRequestEmblem", "I", [unitNumber(target === undefined ? guild.id : target)]),
	guildInfo: asMember(({ tab }) => packet("GuildRequestInfo", "I", [number(tab, 0, 4)])),
	guildChat: asMember(({ text }, _guild, session) => socialChat(session, "GuildMessage", text)),
	guildInvite: asMember(({ name }, guild) => {
		mayInvite(guild);
		return packet("GuildInvite2", "24s", [writtenText(name, NAME_BYTES)]);
	}),
	guildInviteId: asMember(({ target }, guild, { account, charId }) => {
		mayInvite(guild);
		return packet("GuildInvite", "3I", [unitNumber(target), account, charId]);
	}),
	guildLeave: asMember(({ reason }, { id, master }, { account, charId }) => {
		// A master has to hand the guild over or disband it first.
		if (master) throw new Error("Serah leader atau bubarkan guild dahulu.");
		return packet("GuildLeave", "3I40s", [id, account, charId, writtenText(reason, REASON, true)]);
	}),
	guildKick: asMember(({ target, charId, reason }, guild, session) => {
		if (!(guild.mode & GUILD_RIGHTS.expel)) throw new Error("Rank guild kau tiada permission Kick.");
		// One test covers several cases: the player and unknown members give undefined, and the
		// master has position 0. Position 3, say, passes.
		if (!otherMember(session, target, charId)?.position) throw new Error("Ahli guild tidak boleh dikeluarkan.");
		return packet("GuildExpulsion", "3I40s", [guild.id, target, charId, writtenText(reason, REASON, true)]);
	}),
	guildMemberPosition: asMaster(({ target, charId, position }, { positions }, session) => {
		const rank = rankNumber(position);
		// The target must be another current member and the rank one already told by the server;
		// otherwise the player chose from an outdated list.
		if (!otherMember(session, target, charId) || !positions.some(({ id }) => id === rank))
			throw new Error("Ahli/rank guild sudah berubah.");
		return packet("GuildChangeMemberPosition", "H3I", [16, target, charId, rank]);
	}),
	guildPosition: asMaster(({ position, mode, donation, name }, { positions }) => {
		const rank = rankNumber(position);
		// The packet sets name, rights and donation together, so the present rights must be known
		// before they are overwritten. A rank of which only the name has come still has no mode; a
		// mode of 0 is known and passes.
		if (positions.find(({ id }) => id === rank)?.mode === undefined) throw new Error("Muatkan rank guild dahulu.");
		// The range alone isn't enough: 2 lies between 0 and 273 but is no right, and 2 & ~273
		// leaves 2, which is refused. 17 leaves 0 and passes.
		if (number(mode, 0, RIGHTS) & ~RIGHTS) throw new Error("Permission guild tidak sah.");
		const values = [44, rank, mode, rank, number(donation, 0, 100), writtenText(name, NAME_BYTES)];
		return packet("GuildChangePositionInfo", "H4I24s", values);
	}),
	guildNotice: asMaster(({ subject, text }, { id }) =>
		packet("GuildChangeNotice", "I60s120s", [id, writtenText(subject, 60, true), writtenText(text, 120, true)]),
	),
	guildDisband: asMaster(({ name }, guild) => {
		// Must match exactly, so that a guild isn't disbanded by accident.
		if (name !== guild.name) throw new Error("Nama guild tidak sepadan.");
		return packet("GuildBreak", "40s", [writtenText(name, 40)]);
	}),
	guildLearn: asMaster(({ skill }, { skills, skillPoints }) => {
		// Needs a point to spend and a listed skill that the server has marked as raisable.
		if (!skillPoints || !skills.some(({ id, upgrade }) => id === skill && upgrade))
			throw new Error("Skill guild tidak boleh dinaikkan.");
		return packet("SkillUp", "H", [skill]);
	}),
	guildSkill: asMaster(({ skill }, { skills }, { account, skillCooldowns }) => {
		// The map holds the time at which each cooldown ends; a skill without an entry counts as
		// 0, long past.
		if ((skillCooldowns.get(skill) ?? 0) > clock()) throw new Error("Tunggu cooldown skill guild selesai.");
		const known = skills.find(({ id }) => id === skill);
		// Refuses unknown skills, those at level 0 and those without the bit for use on oneself:
		// an `inf` of 1 fails, as 1 & 4 is 0. The packet then uses the known level and aims at the
		// own account.
		if (!known?.level || !(known.inf & ON_ONESELF)) throw new Error("Skill guild ini bukan skill aktif sendiri.");
		return packet("UseSkillToId", "HHI", [known.level, skill, account]);
	}),
	guildEmblemUpload: asMaster(({ pixels }) => {
		const image = guildEmblem.encode(pixels);
		// The number counts 4 bytes more than the picture: an image of 100 bytes gives 104.
		return packet("GuildChangeEmblem", "H", [4 + image.length], image);
	}),
	guildAlliance: asMaster(({ target }, _guild, { account, charId }) =>
		packet("GuildRequestAlliance", "3I", [unitNumber(target), account, charId]),
	),
	guildOpposition: asMaster(({ target }) => packet("GuildOpposition", "I", [unitNumber(target)])),
	guildAllianceReply: asMaster(({ target, inviteId, accept }, guild, session) => {
		const { allianceInvite } = guild;
		// Same rule as for a guild invitation: number and asker must both fit the open request,
		// which is closed only after the answer has been built.
		if (allianceInvite?.inviteId !== inviteId || allianceInvite.target !== target) return null;
		const answer = packet("GuildReplyAlliance", "II", [target, accept ? 1 : 0]);
		guild.allianceInvite = null;
		guildEvent(session, "allianceReplySent");
		return answer;
	}),
	guildRelationDelete: asMaster(({ target, enemy }, { relations }) => {
		// Made a real boolean because the strict comparison below would never match a missing
		// value or a number.
		const isEnemy = Boolean(enemy);
		// The same guild may be listed in either kind, so both are compared; without such a
		// relation nothing is sent.
		if (!relations.some((one) => one.id === target && one.enemy === isEnemy)) return null;
		return packet("GuildDelAlliance", "II", [target, isEnemy ? 1 : 0]);
	}),
};
