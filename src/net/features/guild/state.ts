// What is known of the own guild, and what the own rank in it allows.

import { copyOf } from "../../../shell/copy-of";
import type { MapSession } from "../../map-session";

/** What a rank may allow, as bits of its `mode`. */
export const GUILD_RIGHTS = { invite: 1, expel: 16, store: 256 } as const;
/** A bit of a skill's `inf`. */
export const ON_ONESELF = 4;
/** Skills from this number on are a guild's. */
export const GUILD_SKILLS = 10_000;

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

export interface GuildRank {
	/** 0 is the master's. */
	id: number;
	/** Names and rights come in packets of their own: either may be there first. */
	name?: string;
	/** `GUILD_RIGHTS` */
	mode?: number;
	ranking?: number;
	/** The share of their experience that members give, in percent. */
	donation?: number;
}

export interface GuildSkill {
	id: number;
	name: string;
	/** On whom it is used. */
	inf: number;
	level: number;
	sp: number;
	range: number;
	/** A point can raise it. */
	upgrade: boolean;
}

interface GuildRelation {
	/** The other guild. */
	id: number;
	enemy: boolean;
	name: string;
}

export interface Guild {
	/** 0: in no guild. */
	id: number;
	name: string;
	master: boolean;
	/** What the own rank allows, see `GuildRank`. */
	mode: number;
	members: GuildMember[];
	positions: GuildRank[];
	skills: GuildSkill[];
	skillPoints: number;
	relations: GuildRelation[];
	expulsions: { name: string; reason: string }[];
	notice: { subject: string; text: string };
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

/** What the server has answered. */
export interface GuildResults {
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

export type GuildReason =
	| keyof GuildResults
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

declare module "../../events" {
	interface ServerEvents {
		guildState: { reason: GuildReason; guild: Guild };
	}
}
declare module "../../map-session" {
	interface MapSession {
		guild: Guild;
	}
}

export const noGuild = (): Guild => ({
	id: 0,
	name: "",
	master: false,
	mode: 0,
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

export function leaveGuild(session: MapSession): void {
	session.guild = noGuild();
}

export function guildEvent(session: MapSession, reason: GuildReason): undefined {
	session.emit({ type: "guildState", reason, guild: copyOf(session.guild) });
}

export const memberOf = ({ members }: Guild, id: number, charId: number): GuildMember | undefined =>
	members.find((member) => member.id === id && member.charId === charId);

/** The player's own rank and its rights, as far as both have been told. */
export function ownRank({ guild, account, charId }: MapSession): { position?: number; mode?: number } {
	const position = memberOf(guild, account, charId)?.position;
	return { position, mode: guild.positions.find(({ id }) => id === position)?.mode };
}
