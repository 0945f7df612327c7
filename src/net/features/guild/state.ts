// What is known of the own guild, and what the own rank in it allows.

import { copyOf } from "../../../shell/copy-of";
import { packet } from "../../client-packet";
import type { MapSession } from "../../map-session";

/** What a rank may allow, as bits of its `mode`. */
export const GUILD_RIGHTS = { invite: 1, expel: 16, store: 256 } as const;
/** A bit of a skill's `inf`. */
export const ON_ONESELF = 4;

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

export interface GuildRelation {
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
	/** The own rank, once somebody has told it. */
	rank: number | null;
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
		/** The rank whose rights were asked for. */
		guildRankAsked: number | null;
		/** The last version that couldn't be read, by guild. */
		damagedEmblems: Map<number, number>;
	}
}

const RANKS = 2;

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

export function leaveGuild(session: MapSession): void {
	session.guild = noGuild();
	session.guildRankAsked = null;
}

export const rightsOf = ({ positions, rank }: Guild): number | undefined =>
	positions.find(({ id }) => id === rank)?.mode;

/** Whoever was given a rank before its rights were known couldn't use them. */
function askForRights(session: MapSession): void {
	const { guild } = session;
	const unknown = guild.rank !== null && !guild.mode && rightsOf(guild) === undefined;
	if (!unknown || !session.ready || session.guildRankAsked === guild.rank) return;
	session.guildRankAsked = guild.rank;
	session.write(packet("GuildRequestInfo", "I", [RANKS]));
}

export function tellGuild(session: MapSession, reason: GuildReason): undefined {
	askForRights(session);
	session.emit({ type: "guildState", reason, guild: copyOf(session.guild) });
}

/** The server tells members, ranks and their rights apart, and in any order. */
export function holdRank({ guild }: MapSession, rank: number, justGiven: boolean): void {
	const another = justGiven || (guild.rank !== null && guild.rank !== rank);
	guild.rank = rank;
	guild.master = rank === 0;
	guild.mode = rightsOf(guild) ?? (another ? 0 : guild.mode);
}

export const memberOf = ({ members }: Guild, id: number, charId: number): GuildMember | undefined =>
	members.find((member) => member.id === id && member.charId === charId);
