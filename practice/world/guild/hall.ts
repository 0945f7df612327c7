// What a guild is, who belongs to it, and how its members hear of it.

import { GUILD_RIGHTS, ON_ONESELF } from "../../../src/net/features/guild/state";
import type { Values } from "../../packets";
import type { Character } from "../../people";
import { classOf } from "../../rules/character";
import { CHAIRS, GUILD_SKILLS, guildExpAt, placesFor, TOP_GUILD_LEVEL } from "../../rules/guilds";
import type { World } from "../living-world";
import type { Player } from "../units";

/**
 * Carries no number of its own: its index in Guild.ranks is the number that members and messages
 * use.
 */
export interface Rank {
	name: string;
	/** `GUILD_RIGHTS`. */
	mode: number;
	/** The share of their experience that its holders give, in percent. */
	donation: number;
}

export interface Member {
	/** The character's number. */
	character: number;
	/**
	 * An index into the guild's ranks, so it must stay within that list; mayIn and tellMembership
	 * look it up without a check.
	 */
	rank: number;
	/**
	 * Starts at 0 on admission and is shown as contributionExp.
	 */
	given: number;
}

/**
 * Must stay plain data that survives JSON. Characters and other guilds are therefore referred to
 * by number, and the emblem is kept as base64 text.
 */
export interface Guild {
	id: number;
	name: string;
	level: number;
	/**
	 * Counts towards the next level, not from the founding.
	 */
	exp: number;
	skillPoints: number;
	/** By their numbers: what it has learned, and until when on the wall clock its master rests from it. */
	skills: Record<number, { level: number; rests?: number }>;
	/** By their numbers: 0 leads. */
	ranks: Rank[];
	/**
	 * A character should stand in one guild only, because guildOf stops at the first that lists
	 * them.
	 */
	members: Member[];
	notice: { subject: string; text: string };
	/** The client takes version 0 for none, and has two bytes for it. */
	emblem: { version: number; image: string };
	/**
	 * Each guild sees only its own list, so an alliance has to be entered on both sides to show on
	 * both.
	 */
	relations: { guild: number; enemy: boolean }[];
	expelled: { name: string; reason: string }[];
}

declare module "../../people" {
	interface Shared {
		guilds: Guild[];
	}
}
/**
 * These live on the player and not in the shared state, so a pending question isn't saved with the
 * guilds.
 */
declare module "../units" {
	interface Player {
		/** Which guild has asked them in, and who asked. */
		guildInvitation?: { guild: number; from: Player } | undefined;
		/** Which guild seeks an alliance with theirs. */
		allianceRequest?: { guild: number; from: Player } | undefined;
	}
}

export const ALL_RIGHTS = GUILD_RIGHTS.invite | GUILD_RIGHTS.expel | GUILD_RIGHTS.store;
/**
 * The order matters: the first leads, and the last is where newcomers start.
 */
const FIRST_RANKS: readonly Rank[] = [
	{ name: "Ketua", mode: ALL_RIGHTS, donation: 0 },
	{ name: "Orang Kanan", mode: GUILD_RIGHTS.invite | GUILD_RIGHTS.store, donation: 0 },
	{ name: "Ahli", mode: GUILD_RIGHTS.store, donation: 0 },
	{ name: "Ahli Baharu", mode: 0, donation: 0 },
];
export const guildOf = ({ shared }: World, { id }: Pick<Character, "id">): Guild | undefined =>
	shared.guilds.find(({ members }) => members.some(({ character }) => character === id));

/**
 * Gives the entry itself and not a copy, so a change to it changes the guild.
 */
export const memberIn = ({ members }: Guild, { character }: Player): Member | undefined =>
	members.find((member) => member.character === character.id);

export const numbered = ({ shared }: World, id: number): Guild | undefined =>
	shared.guilds.find((guild) => guild.id === id);

/**
 * Goes through everybody in the world, so members who are away are left out.
 */
export const playing = ({ players }: World, guild: Guild): Player[] =>
	[...players.values()].filter((player) => memberIn(guild, player));

/** The guild that somebody leads. */
export function ledBy(world: World, player: Player): Guild | undefined {
	// Rank 0 is falsy, so it is compared outright and not tested for truth.
	const guild = guildOf(world, player.character);
	return guild && memberIn(guild, player)?.rank === 0 ? guild : undefined;
}

/**
 * The leader may do everything, whatever the mode of rank 0 says. If right combines several bits,
 * one of them is enough.
 */
export const mayIn = (guild: Guild, player: Player, right: number): boolean => {
	const rank = memberIn(guild, player)?.rank;
	return rank !== undefined && Boolean(rank === 0 || guild.ranks[rank]!.mode & right);
};

export const places = ({ skills }: Guild): number => placesFor(skills[CHAIRS.number]?.level ?? 0);

/** What a member is told when they ask, by the client's numbers for it. */
const INFO: Readonly<Record<number, (world: World, guild: Guild) => [name: string, values: Values][]>> = {
	// The head count takes in only those playing, but the average level covers members who are
	// away too. At the top level maxExp is 0, as there is no next level to reach.
	0: (world, guild) => [
		[
			"ZC_GUILD_INFO",
			{
				GDID: guild.id,
				guildname: guild.name,
				masterName: named(world, guild.members.find(({ rank }) => rank === 0)?.character ?? 0),
				level: guild.level,
				userNum: playing(world, guild).length,
				maxUserNum: places(guild),
				userAverageLevel: averageLevel(world, guild),
				exp: guild.exp,
				maxExp: guild.level < TOP_GUILD_LEVEL ? guildExpAt(guild.level) : 0,
				emblemVersion: guild.emblem.version,
			},
		],
		[
			"ZC_MYGUILD_BASIC_INFO",
			{
				guilds: guild.relations.flatMap(({ guild: id, enemy }) => {
					// A relation to a guild that no longer exists is skipped, as it has no name to
					// show.
					const other = numbered(world, id);
					return other ? [{ GDID: id, relation: Number(enemy), guildname: other.name }] : [];
				}),
			},
		],
	],
	1: (world, { members }) => [
		[
			"ZC_MEMBERMGR_INFO",
			{
				members: members.flatMap(({ character: id, rank, given }) => {
					// The empty object lets the destructuring work for a character who can't be
					// found; that member is then left out of the list.
					const { account, character, player } = world.someone(id) ?? {};
					if (!account || !character) return [];
					const { name: char_name, baseLv: level } = character;
					const same = { AID: account.id, GID: id, char_name, job: classOf(character), level, contributionExp: given };
					// No player means that the character is known but away, shown as state 0.
					return [{ ...same, currentState: Number(Boolean(player)), positionID: rank }];
				}),
			},
		],
	],
	// Names and figures go out as two messages, tied together by the index. The mode is added here
	// because rankRow leaves it out.
	2: (_, { ranks }) => [
		["guildRankNames", { ranks: ranks.map(({ name }, positionID) => ({ positionID, posName: name })) }],
		["ZC_POSITION_INFO", { ranks: ranks.map((rank, id) => ({ ...rankRow(rank, id), right: rank.mode })) }],
	],
	3: (_, guild) => [
		[
			"ZC_GUILD_SKILLINFO",
			{
				skillPoint: guild.skillPoints,
				skills: [...GUILD_SKILLS.values()].map(({ number, name, top, use }) => {
					// Skills not yet learned are listed as well, at level 0, so that they can be
					// picked.
					const level = guild.skills[number]?.level ?? 0;
					const same = { id: number, name, level, sp: use?.sp ?? 0 };
					// upFlag says only that the skill is below its top level, not that there are
					// points to spend.
					return { ...same, inf: use ? ON_ONESELF : 0, upFlag: Number(level < top) };
				}),
			},
		],
	],
	4: (_, { expelled }) => [
		["guildExpulsions", { players: expelled.map(({ name, reason }) => ({ char_name: name, message: reason })) }],
	],
};

const named = (world: World, character: number): string => world.someone(character)?.character.name ?? "";

export const rankRow = ({ donation }: Rank, positionID: number) => ({
	positionID,
	ranking: positionID,
	payRate: donation,
});

/**
 * Members who can't be found drop out of both the sum and the count. Levels 10, 20 and 31 give 61
 * / 3, rounded to 20; with nobody found, dividing by 1 gives 0 instead of NaN.
 */
function averageLevel(world: World, { members }: Guild): number {
	const levels = members.flatMap(({ character }) => world.someone(character)?.character.baseLv ?? []);
	return Math.round(levels.reduce((sum, level) => sum + level, 0) / Math.max(1, levels.length));
}

export function tellAll(world: World, guild: Guild, name: string, values: Values): void {
	for (const player of playing(world, guild)) player.tell(name, values);
}

/**
 * The values are built once and shared by all who are told. Each message reaches everybody before
 * the next one starts, and an unknown number sends nothing.
 */
export function inform(
	world: World,
	guild: Guild,
	about: number,
	whom: readonly Player[] = playing(world, guild),
): void {
	for (const [name, values] of INFO[about]?.(world, guild) ?? []) for (const player of whom) player.tell(name, values);
}

/** What others see of it: the client finds the emblem by the guild and its version. */
export function wear(world: World, player: Player): { guild_id: number; emblem_id: number } {
	// Looks the guild up afresh, so it has to run after a change of membership or emblem; without
	// a guild both signs become 0.
	const guild = guildOf(world, player.character);
	const [guild_id, emblem_id] = [guild?.id ?? 0, guild?.emblem.version ?? 0];
	Object.assign(player.signs, { GUID: guild_id, GEmblemVer: emblem_id });
	return { guild_id, emblem_id };
}

/**
 * Calling wear here refreshes the player's own signs before the others are told, so the two can't
 * differ.
 */
export const showGuild = (world: World, player: Player): void =>
	world.show(player, "ZC_CHANGE_GUILD", { AID: player.id, ...wear(world, player) });

/**
 * Not every client has asked for the list of members, and without it one can't tell from news of the ranks what its player
 * may do now.
 */
export function tellMembership(guild: Guild, player: Player): void {
	// The player must already be in the guild's members, or this throws.
	const { rank } = memberIn(guild, player)!;
	player.tell("ZC_UPDATE_GDID", {
		guildId: guild.id,
		guildName: guild.name,
		emblemVersion: guild.emblem.version,
		isMaster: Number(rank === 0),
		mode: guild.ranks[rank]!.mode,
	});
}

export const tellNotice = ({ notice: { subject, text: notice } }: Guild, player: Player): void =>
	player.tell("ZC_GUILD_NOTICE", { subject, notice });

/** What a member knows from the start; the rest is told when they ask. */
export function greet(world: World, guild: Guild, player: Player): void {
	tellMembership(guild, player);
	tellNotice(guild, player);
	inform(world, guild, 2, [player]);
}

/**
 * The ranks are copied one by one, so editing them later leaves FIRST_RANKS as it is for the next
 * guild. Whatever more holds overrides the starting values.
 */
export function newGuild(
	world: World,
	founder: Player,
	name: string,
	ranks: readonly Rank[] = FIRST_RANKS,
	more: Partial<Guild> = {},
): Guild {
	const guild: Guild = {
		id: world.newNumber(),
		name,
		level: 1,
		exp: 0,
		skillPoints: 0,
		skills: {},
		members: [],
		notice: { subject: "", text: "" },
		emblem: { version: 0, image: "" },
		relations: [],
		expelled: [],
		ranks: ranks.map((rank) => ({ ...rank })),
		...more,
	};
	// Has to come before admit, which finds the guild through the shared list when it sets the
	// founder's signs.
	world.shared.guilds.push(guild);
	// Rank 0 is given outright, as the default would make the founder a newcomer.
	admit(world, guild, founder, 0);
	return guild;
}

/**
 * Checks neither for free places nor for another guild; it takes both as settled. With four ranks
 * the default is 3.
 */
export function admit(world: World, guild: Guild, player: Player, rank = guild.ranks.length - 1): void {
	// Clears the invitation so that it can't be answered again.
	player.guildInvitation = undefined;
	// Must come before greet, which looks up the new member's rank.
	guild.members.push({ character: player.character.id, rank, given: 0 });
	greet(world, guild, player);
	showGuild(world, player);
	inform(world, guild, 0);
	inform(world, guild, 1);
	world.setting.keep();
}

const LAST_VERSION = 0xffff;

/** Its members needn't ask for it. */
export function giveEmblem(world: World, guild: Guild, image: Uint8Array): void {
	// Runs from 1 to 65535 and never gives 0: version 0 becomes 1, 65534 becomes 65535, and 65535
	// % 65535 is 0, so it becomes 1 again.
	const version = (guild.emblem.version % LAST_VERSION) + 1;
	guild.emblem = { version, image: Buffer.from(image).toString("base64") };
	const players = playing(world, guild);
	// Members get the image first and the new version on the players after it, so the emblem is
	// there when the signs refer to it.
	for (const player of players) tellEmblem(guild, player);
	for (const player of players) showGuild(world, player);
	world.setting.keep();
}

/**
 * Stays silent at version 0, when there is no image. Otherwise the base64 text is turned back into
 * bytes.
 */
export function tellEmblem({ id, emblem: { version, image } }: Guild, player: Player): void {
	if (version)
		player.tell("guildEmblem", { guildId: id, version, image: new Uint8Array(Buffer.from(image, "base64")) });
}
