// Guilds: who belongs to them and with what rights, what they say of themselves, and who their friends are. Every right is
// looked at here, whatever a client lets its player press.

import { guildEmblem } from "../../src/net/emblem";
import { GUILD_RIGHTS, ON_ONESELF } from "../../src/net/features/guild/state";
import { isName } from "../../src/net/player-words";
import type { Values } from "../packets";
import { type Character, sameName } from "../people";
import { CHAIRS, GUILD_SKILLS, type GuildSkill, guildExpAt, placesFor, TOP_GUILD_LEVEL } from "../rules/guilds";
import { goodsNamed } from "../rules/items";
import { bagOf, pick } from "./bag";
import { exchange } from "./exchange";
import type { Experience, Feature } from "./features";
import { STAT } from "./figures";
import type { World } from "./living-world";
import { distance } from "./place";
import { heal } from "./skills";
import { spokenBy } from "./speech";
import { giveState } from "./states";
import { choose, type Meeting, speak, type Talk } from "./talk";
import type { Player } from "./units";

export interface Rank {
	name: string;
	/** `GUILD_RIGHTS`. */
	mode: number;
	/** The share of their experience that its holders give, in percent. */
	donation: number;
}

interface Member {
	/** The character's number. */
	character: number;
	rank: number;
	given: number;
}

/**
 * Members and relations are held by number, not as objects. Whoever reads them has to look the
 * character or guild up and cope with finding none.
 */
export interface Guild {
	id: number;
	name: string;
	level: number;
	exp: number;
	skillPoints: number;
	/** By their numbers: what it has learned, and until when on the wall clock its master rests from it. */
	skills: Record<number, { level: number; rests?: number }>;
	/** By their numbers: 0 leads. */
	ranks: Rank[];
	members: Member[];
	notice: { subject: string; text: string };
	/** The client takes version 0 for none, and has two bytes for it. */
	emblem: { version: number; image: string };
	relations: { guild: number; enemy: boolean }[];
	expelled: { name: string; reason: string }[];
}

declare module "../people" {
	interface Shared {
		guilds: Guild[];
	}
}
declare module "./units" {
	interface Player {
		/** Which guild has asked them in, and who asked. */
		guildInvitation?: { guild: number; from: Player } | undefined;
		/** Which guild seeks an alliance with theirs. */
		allianceRequest?: { guild: number; from: Player } | undefined;
	}
}

/**
 * Also the mask for what a client may set: bits outside these three are dropped when a rank is
 * described.
 */
const ALL_RIGHTS = GUILD_RIGHTS.invite | GUILD_RIGHTS.expel | GUILD_RIGHTS.store;
const FIRST_RANKS: readonly Rank[] = [
	{ name: "Ketua", mode: ALL_RIGHTS, donation: 0 },
	{ name: "Orang Kanan", mode: GUILD_RIGHTS.invite | GUILD_RIGHTS.store, donation: 0 },
	{ name: "Ahli", mode: GUILD_RIGHTS.store, donation: 0 },
	{ name: "Ahli Baharu", mode: 0, donation: 0 },
];
const MOST_DONATED = 50;
/** Allies and enemies, each. */
const MOST_RELATIONS = 3;
const MOST_EXPELLED = 30;
const LAST_VERSION = 0xffff;
/** Cells: whom a skill reaches. */
const COMPANY = 14;

/**
 * The first guild that lists the character wins, so nobody may be in two. `found` and
 * `answerInvitation` look for that before anybody is admitted.
 */
export const guildOf = ({ shared }: World, { id }: Pick<Character, "id">): Guild | undefined =>
	shared.guilds.find(({ members }) => members.some(({ character }) => character === id));

export const memberIn = ({ members }: Guild, { character }: Player): Member | undefined =>
	members.find((member) => member.character === character.id);

const numbered = ({ shared }: World, id: number): Guild | undefined => shared.guilds.find((guild) => guild.id === id);

/**
 * Members who are in the world now. The order is that of the players, not of the guild's list.
 */
const playing = ({ players }: World, guild: Guild): Player[] =>
	[...players.values()].filter((player) => memberIn(guild, player));

/** The guild that somebody leads. */
function ledBy(world: World, player: Player): Guild | undefined {
	// Anybody without a guild, or with a rank other than 0, gets undefined, so this one call
	// serves as the check for everything that is the master's alone.
	const guild = guildOf(world, player.character);
	return guild && memberIn(guild, player)?.rank === 0 ? guild : undefined;
}

const mayIn = (guild: Guild, player: Player, right: number): boolean => {
	const rank = memberIn(guild, player)?.rank;
	// Rank 0 may do everything, whatever its mode says. For the others the bit in their rank
	// decides, and somebody who isn't a member has no rank and no right.
	return rank !== undefined && Boolean(rank === 0 || guild.ranks[rank]!.mode & right);
};

const places = ({ skills }: Guild): number => placesFor(skills[CHAIRS.number]?.level ?? 0);

/** What a member is told when they ask, by the client's numbers for it. */
const INFO: Readonly<Record<number, (world: World, guild: Guild) => [name: string, values: Values][]>> = {
	// The values are worked out at the moment of sending, so call `inform` after a change and not
	// before. At the top level maxExp is 0, and a relation whose guild can't be found is left out.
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
					const other = numbered(world, id);
					return other ? [{ GDID: id, relation: Number(enemy), guildname: other.name }] : [];
				}),
			},
		],
	],
	// A member whose account or character isn't found is left out of the list, though they still
	// take up a place in the guild. Being online is read from whether there is a player.
	1: (world, { members }) => [
		[
			"ZC_MEMBERMGR_INFO",
			{
				members: members.flatMap(({ character: id, rank, given }) => {
					const { account, character, player } = world.someone(id) ?? {};
					if (!account || !character) return [];
					const { name: char_name, job, baseLv: level } = character;
					const same = { AID: account.id, GID: id, char_name, job, level, contributionExp: given };
					return [{ ...same, currentState: Number(Boolean(player)), positionID: rank }];
				}),
			},
		],
	],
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
					// Every guild skill is listed, the unlearned ones with level 0. The flag for
					// raising says only that the top isn't reached; whether there are points is
					// for skillPoint to tell.
					const level = guild.skills[number]?.level ?? 0;
					const same = { id: number, name, level, sp: use?.sp ?? 0 };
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

const rankRow = ({ donation }: Rank, positionID: number) => ({ positionID, ranking: positionID, payRate: donation });

function averageLevel(world: World, { members }: Guild): number {
	// Characters that aren't found count neither in the sum nor in the number. Levels 10 and 21
	// give 15.5 and so 16; with nobody found, the divisor of 1 makes the result 0.
	const levels = members.flatMap(({ character }) => world.someone(character)?.character.baseLv ?? []);
	return Math.round(levels.reduce((sum, level) => sum + level, 0) / Math.max(1, levels.length));
}

function tellAll(world: World, guild: Guild, name: string, values: Values): void {
	for (const player of playing(world, guild)) player.tell(name, values);
}

function inform(world: World, guild: Guild, about: number, whom: readonly Player[] = playing(world, guild)): void {
	// A number without an entry in INFO sends nothing, so whatever tab a client asks for can be
	// passed on as it is.
	for (const [name, values] of INFO[about]?.(world, guild) ?? []) for (const player of whom) player.tell(name, values);
}

/** What others see of it: the client finds the emblem by the guild and its version. */
function wear(world: World, player: Player): { guild_id: number; emblem_id: number } {
	const guild = guildOf(world, player.character);
	// Without a guild both are 0. That is how the signs of somebody who has left are wiped, as
	// long as this runs after they are off the member list.
	const [guild_id, emblem_id] = [guild?.id ?? 0, guild?.emblem.version ?? 0];
	Object.assign(player.signs, { GUID: guild_id, GEmblemVer: emblem_id });
	return { guild_id, emblem_id };
}

const showGuild = (world: World, player: Player): void =>
	world.show(player, "ZC_CHANGE_GUILD", { AID: player.id, ...wear(world, player) });

function tellMembership(guild: Guild, player: Player): void {
	// The player must be on the member list already, since nothing here copes with a missing one.
	const { rank } = memberIn(guild, player)!;
	player.tell("ZC_UPDATE_GDID", {
		...{ guildId: guild.id, guildName: guild.name, emblemVersion: guild.emblem.version },
		...{ isMaster: Number(rank === 0), mode: guild.ranks[rank]!.mode },
	});
}

const tellNotice = ({ notice: { subject, text: notice } }: Guild, player: Player): void =>
	player.tell("ZC_GUILD_NOTICE", { subject, notice });

/**
 * Neither name nor price is looked at; `found` does that. The ranks are copied one by one so that
 * guilds don't share them with FIRST_RANKS, and `more` comes last and overrides any of the
 * defaults.
 */
export function newGuild(
	world: World,
	founder: Player,
	name: string,
	ranks: readonly Rank[] = FIRST_RANKS,
	more: Partial<Guild> = {},
): Guild {
	const guild: Guild = {
		...{ id: world.newNumber(), name, level: 1, exp: 0, skillPoints: 0, skills: {}, members: [] },
		...{ notice: { subject: "", text: "" }, emblem: { version: 0, image: "" }, relations: [], expelled: [] },
		ranks: ranks.map((rank) => ({ ...rank })),
		...more,
	};
	// The guild has to be in the shared list before its founder is admitted, because showing the
	// founder searches that list for their guild.
	world.shared.guilds.push(guild);
	admit(world, guild, founder, 0);
	return guild;
}

/**
 * Without a rank given, newcomers get the last one. Free places aren't counted here, so callers do
 * it first.
 */
export function admit(world: World, guild: Guild, player: Player, rank = guild.ranks.length - 1): void {
	player.guildInvitation = undefined;
	// This must precede the telling: membership, signs and member list are all read back from
	// here.
	guild.members.push({ character: player.character.id, rank, given: 0 });
	tellMembership(guild, player);
	tellNotice(guild, player);
	showGuild(world, player);
	inform(world, guild, 0);
	inform(world, guild, 1);
	world.setting.keep();
}

const [FOUNDED, HAS_ONE, NAME_TAKEN, NOTHING_TO_GIVE, NO_NAME] = [0, 1, 2, 3, 4];
const PRICE = goodsNamed("Emperium");

function found(world: World, player: Player, name: string): void {
	const tell = (result: number): void => player.tell("guildCreated", { result });
	// The exchange stands last because it takes the Emperium. Everything else that could fail has
	// been ruled out by then, and a refusal costs nothing.
	if (guildOf(world, player.character)) tell(HAS_ONE);
	else if (!isName(name)) tell(NO_NAME);
	else if (world.shared.guilds.some((guild) => sameName(guild.name, name))) tell(NAME_TAKEN);
	else if (exchange(world, { from: bagOf(player), things: pick(player, PRICE.id, 1) })) tell(NOTHING_TO_GIVE);
	else {
		newGuild(world, player, name);
		tell(FOUNDED);
	}
}

/** A guild goes when only its master is left. */
function disband(world: World, player: Player, name: string): void {
	// The name has to match to the letter, unlike the search for a taken one, which goes by
	// `sameName`.
	const guild = ledBy(world, player);
	const may = guild?.name === name && guild.members.length === 1;
	if (may) end(world, guild);
	player.tell("guildDisbandResult", { result: may ? 0 : 2 });
	// Shown after the end, when no guild is found any more and the signs go back to 0.
	if (may) showGuild(world, player);
}

function end(world: World, guild: Guild): void {
	const { guilds } = world.shared;
	// The guild must still be in the list: for one that isn't, the index would be -1 and splice
	// would take the last guild instead.
	guilds.splice(guilds.indexOf(guild), 1);
	for (const other of guilds) {
		const relation = other.relations.find((one) => one.guild === guild.id);
		if (!relation) continue;
		// Other guilds know this one by number, so allies and enemies alike have to drop it. Those
		// without a relation to it aren't bothered.
		other.relations = other.relations.filter((one) => one.guild !== guild.id);
		inform(world, other, 0);
	}
	world.setting.keep();
}

const [IN_ANOTHER, DECLINED, ACCEPTED, FULL, NOBODY] = [0, 1, 2, 3, 4];

function invite(world: World, player: Player, whom: Player | undefined): void {
	const guild = guildOf(world, player.character);
	// Without the right there is no answer; the results below are for those who may invite.
	if (!guild || !mayIn(guild, player, GUILD_RIGHTS.invite)) return;
	const tell = (result: number): void => player.tell("guildInviteResult", { result });
	if (!whom?.present || whom === player) tell(NOBODY);
	else if (guildOf(world, whom.character)) tell(IN_ANOTHER);
	else if (guild.members.length >= places(guild)) tell(FULL);
	else {
		// The guild is kept by number and looked up again when the answer comes. A later
		// invitation takes the place of this one.
		whom.guildInvitation = { guild: guild.id, from: player };
		whom.tell("ZC_REQ_JOIN_GUILD", { guild_id: guild.id, guild_name: guild.name });
	}
}

function answerInvitation(world: World, player: Player, guildId: number, accepts: boolean): void {
	const { guildInvitation: invitation } = player;
	// The answer must name the guild of the open invitation. It is used up whichever way the
	// answer goes, and the result is told to the one who invited.
	if (invitation?.guild !== guildId) return;
	player.guildInvitation = undefined;
	const guild = numbered(world, guildId);
	const tell = (result: number): void => invitation.from.tell("guildInviteResult", { result });
	// Time has passed since the question: the guild may be gone, the player may have joined
	// another, or the places may be taken. All of it is looked at again before anybody is
	// admitted.
	if (!accepts || !guild || guildOf(world, player.character)) tell(DECLINED);
	else if (guild.members.length >= places(guild)) tell(FULL);
	else {
		admit(world, guild, player);
		tell(ACCEPTED);
	}
}

/** Somebody goes, or is sent away; everybody hears of it, they themselves too. */
function release(world: World, guild: Guild, character: Character, packet: string, reason: string): void {
	// Told before the member is taken off, since only members are reached. Their signs are shown
	// afterwards, when they no longer have a guild.
	tellAll(world, guild, packet, { name: character.name, reason });
	guild.members = guild.members.filter((member) => member.character !== character.id);
	const { player } = world.someone(character.id) ?? {};
	if (player) showGuild(world, player);
	inform(world, guild, 0);
	world.setting.keep();
}

function leave(world: World, player: Player, reason: string): void {
	const guild = guildOf(world, player.character);
	// A master can't leave; they hand over the lead or disband.
	if (guild && !ledBy(world, player)) release(world, guild, player.character, "guildLeave", reason);
}

function expel(world: World, player: Player, characterId: number, reason: string): void {
	const guild = guildOf(world, player.character);
	const member = guild?.members.find(({ character }) => character === characterId);
	const someone = world.someone(characterId);
	// A rank of 0 and no membership at all both fail the test on rank, so the master can't be sent
	// away. Nobody can expel themselves either.
	if (!guild || !member?.rank || !someone || someone.player === player) return;
	if (!mayIn(guild, player, GUILD_RIGHTS.expel)) return;
	const { character } = someone;
	// The newest comes first, and the thirty-first falls off the end.
	guild.expelled = [{ name: character.name, reason }, ...guild.expelled].slice(0, MOST_EXPELLED);
	release(world, guild, character, "guildExpulsion", reason);
}

/** A character is deleted. Whoever has the next best rank leads from then on. */
function forget(world: World, character: Character): void {
	const guild = guildOf(world, character);
	if (!guild) return;
	// The lowest number is the best rank, and among equals the one who stands first in the list,
	// as the sort keeps their order. With ranks 0, 3, 1, 1 and the master deleted, the third
	// member leads.
	const [heir] = guild.members
		.filter((member) => member.character !== character.id)
		.sort((one, other) => one.rank - other.rank);
	if (!heir) {
		end(world, guild);
		return;
	}
	const led = guild.members.some((member) => member.character === character.id && member.rank === 0);
	release(world, guild, character, "guildLeave", "");
	// The heir is still the same object after the release, which filters the list without copying
	// its members. Only a master's going changes their rank.
	if (led) giveRanks(world, guild, [heir, 0]);
}

function giveRanks(world: World, guild: Guild, ...given: readonly (readonly [member: Member, rank: number])[]): void {
	// All ranks are set before anything is told, so in a change of master nobody hears of a guild
	// with two masters or none.
	for (const [member, rank] of given) member.rank = rank;
	const members = given.flatMap(([{ character: charId }, positionID]) => {
		const { account } = world.someone(charId) ?? {};
		return account ? [{ accId: account.id, charId, positionID }] : [];
	});
	tellAll(world, guild, "ZC_ACK_REQ_CHANGE_MEMBERS", { members });
	inform(world, guild, 0);
	world.setting.keep();
}

function changeRank(world: World, player: Player, characterId: number, rank: number): void {
	const guild = ledBy(world, player);
	const member = guild?.members.find(({ character }) => character === characterId);
	// The rank must exist in this guild, and masters can't change their own, which would leave the
	// guild without one.
	if (!guild?.ranks[rank] || !member || member.character === player.character.id) return;
	if (rank) giveRanks(world, guild, [member, rank]);
	// The two change places, so that there is always one master.
	else if (world.someone(characterId)?.player)
		giveRanks(world, guild, [memberIn(guild, player)!, member.rank], [member, 0]);
}

function describeRank(world: World, player: Player, id: number, wished: Rank): void {
	const guild = ledBy(world, player);
	if (!guild?.ranks[id] || !isName(wished.name)) return;
	// The master's rank keeps all rights whatever was wished, and the others lose unknown bits. A
	// wished donation of 80 becomes 50.
	const mode = id === 0 ? ALL_RIGHTS : wished.mode & ALL_RIGHTS;
	const rank = { name: wished.name, mode, donation: Math.min(MOST_DONATED, wished.donation) };
	guild.ranks[id] = rank;
	tellAll(world, guild, "ZC_ACK_CHANGE_GUILD_POSITIONINFO", {
		ranks: [{ ...rankRow(rank, id), mode, posName: rank.name }],
	});
	world.setting.keep();
}

function changeEmblem(world: World, player: Player, image: Uint8Array): void {
	const guild = ledBy(world, player);
	if (!guild) return;
	try {
		// The result is thrown away: decoding serves to find out whether the bytes are an emblem,
		// and an image that throws is dropped without an answer.
		guildEmblem.decode(image);
	} catch {
		return;
	}
	giveEmblem(world, guild, image);
}

/** Its members needn't ask for it. */
export function giveEmblem(world: World, guild: Guild, image: Uint8Array): void {
	// Versions run from 1 to 65535 and start over at 1: 0 gives 1, 65534 gives 65535, and 65535
	// gives 1 again. The sum can't come to 0, which would mean that there is no emblem.
	const version = (guild.emblem.version % LAST_VERSION) + 1;
	guild.emblem = { version, image: Buffer.from(image).toString("base64") };
	const players = playing(world, guild);
	// Every member has the new image before anybody is shown with the new version.
	for (const player of players) tellEmblem(guild, player);
	for (const player of players) showGuild(world, player);
	world.setting.keep();
}

function tellEmblem({ id, emblem: { version, image } }: Guild, player: Player): void {
	// A guild without an emblem has version 0, and then nothing is sent.
	if (version)
		player.tell("guildEmblem", { guildId: id, version, image: new Uint8Array(Buffer.from(image, "base64")) });
}

const [ALREADY, REFUSED, ALLIED, THEIRS_FULL, OWN_FULL, FORBIDDEN] = [0, 1, 2, 3, 4, 5];

const isRelated = ({ relations }: Guild, other: Guild, enemy: boolean): boolean =>
	relations.some((one) => one.guild === other.id && one.enemy === enemy);
const isFull = ({ relations }: Guild, enemy: boolean): boolean =>
	relations.filter((one) => one.enemy === enemy).length >= MOST_RELATIONS;

/**
 * Undefined means that nothing stands in the way. The numbers are worded for the guild given
 * first, so the seeking one belongs there: OWN_FULL is about it, THEIRS_FULL about the other.
 */
function whyNoAlliance(guild: Guild, other: Guild): number | undefined {
	if (isRelated(guild, other, false)) return ALREADY;
	// Enmity is written down by one side alone, so both lists have to be searched.
	if (guild === other || isRelated(guild, other, true) || isRelated(other, guild, true)) return FORBIDDEN;
	if (isFull(other, false)) return THEIRS_FULL;
	return isFull(guild, false) ? OWN_FULL : undefined;
}

function seekAlliance(world: World, player: Player, target: number): void {
	const guild = ledBy(world, player);
	if (!guild) return;
	const whom = near(world, player, target);
	// The one addressed must lead their guild themselves; an ordinary member nearby is answered as
	// FORBIDDEN, as is nobody at all.
	const other = whom && ledBy(world, whom);
	const why = other ? whyNoAlliance(guild, other) : FORBIDDEN;
	if (why === undefined) {
		// The wish waits with the other master and replaces an earlier one.
		whom!.allianceRequest = { guild: guild.id, from: player };
		whom!.tell("ZC_REQ_ALLY_GUILD", { inviterId: player.id, inviterGuildName: guild.name });
	} else player.tell("guildAllianceResult", { result: why });
}

function answerAlliance(world: World, player: Player, target: number, accepts: boolean): void {
	const { allianceRequest: request } = player;
	if (request?.from.id !== target) return;
	player.allianceRequest = undefined;
	// Either side may have changed since the question: the player has to lead a guild still, and
	// the seeking guild has to exist.
	const [guild, other] = [ledBy(world, player), numbered(world, request.guild)];
	if (!guild || !other) return;
	// The seeking guild comes first again, because the result goes to its master. Limits and
	// enmities are tested a second time, now that the alliance is really made.
	const why = accepts ? whyNoAlliance(other, guild) : REFUSED;
	if (why === undefined) {
		relate(world, guild, other, false);
		relate(world, other, guild, false);
	}
	request.from.tell("guildAllianceResult", { result: why ?? ALLIED });
}

function relate(world: World, guild: Guild, other: Guild, enemy: boolean): void {
	guild.relations.push({ guild: other.id, enemy });
	inform(world, guild, 0);
	world.setting.keep();
}

const [OPPOSED, TOO_MANY, IS_ENEMY, IS_NO_ENEMY] = [0, 1, 2, 3];

/**
 * Any member of the other guild will do as target, and the other side isn't asked. An ally can't
 * be made an enemy until the alliance has ended, and only the own list has to have room.
 */
function oppose(world: World, player: Player, target: number): void {
	const guild = ledBy(world, player);
	if (!guild) return;
	const whom = near(world, player, target);
	const other = whom && guildOf(world, whom.character);
	const tell = (result: number): void => player.tell("guildOppositionResult", { result });
	if (!other || other === guild || isRelated(guild, other, false)) tell(IS_NO_ENEMY);
	else if (isRelated(guild, other, true)) tell(IS_ENEMY);
	else if (isFull(guild, true)) tell(TOO_MANY);
	else {
		relate(world, guild, other, true);
		tell(OPPOSED);
	}
}

function endRelation(world: World, player: Player, otherId: number, enemy: boolean): void {
	const guild = ledBy(world, player);
	const other = numbered(world, otherId);
	if (!guild || !other || !isRelated(guild, other, enemy)) return;
	// Enemies are made by one side, allies by both.
	for (const [one, gone] of enemy ? [[guild, other] as const] : [[guild, other] as const, [other, guild] as const]) {
		// Both the number and the kind must match, so ending an enmity leaves an alliance alone,
		// and the other way round.
		one.relations = one.relations.filter((relation) => relation.guild !== gone.id || relation.enemy !== enemy);
		tellAll(world, one, "guildRelationGone", { guildId: gone.id, relation: Number(enemy) });
	}
	world.setting.keep();
}

function near(world: World, player: Player, id: number): Player | undefined {
	const whom = world.players.get(id);
	// Knowing a number isn't enough: the player must be present and in the same place as the one
	// who asks.
	return whom?.present && whom.place === player.place ? whom : undefined;
}

function learn(world: World, player: Player, number: number): unknown {
	const skill = GUILD_SKILLS.get(number);
	// False sets a number that is no guild skill apart from all other outcomes, which return
	// undefined. The growth feature has an answer to SkillUp, too.
	if (!skill) return false;
	const guild = ledBy(world, player);
	if (!guild) return undefined;
	// This leaves an entry of level 0 even when no point is spent, so an entry alone doesn't mean
	// that the skill is known; look at its level.
	const known = (guild.skills[number] ??= { level: 0 });
	if (guild.skillPoints && known.level < skill.top) {
		guild.skillPoints -= 1;
		known.level += 1;
		world.setting.keep();
	}
	return inform(world, guild, 3);
}

const [SKILL_REFUSED, NO_SP, TOO_SOON] = [0, 1, 4];

function useSkill(world: World, player: Player, number: number): unknown {
	const skill = GUILD_SKILLS.get(number);
	if (!skill) return false;
	const { use } = skill;
	const guild = ledBy(world, player);
	const known = guild?.skills[number];
	const now = world.setting.date();
	const refuse = (reason: number): void => player.tell("skillFail", { skill: number, reason });
	// The order decides which reason is told: first whether the skill can be used at all, then the
	// rest, then the spirit. Nothing has been taken up to here.
	if (!guild || !use || !known?.level || player.fallen || player.casting) return refuse(SKILL_REFUSED);
	if ((known.rests ?? 0) > now) return refuse(TOO_SOON);
	if (player.character.sp < use.sp) return refuse(NO_SP);
	player.character.sp -= use.sp;
	// The rest is an end time on the guild, not on the player, so it outlasts a logout and holds
	// for a new master as well.
	known.rests = now + use.rests;
	player.tell("stat", { stat: STAT.sp, value: player.character.sp });
	player.tell("skillDelay", { skill: number, milliseconds: use.rests });
	const { level } = known;
	world.show(player, "ZC_USE_SKILL", { SKID: number, level, targetAID: player.id, srcAID: player.id, result: 1 });
	// The master is among those reached, being a member at distance 0. The fallen and those in
	// other places get nothing.
	for (const one of playing(world, guild))
		if (one.present && one.place === player.place && !one.fallen && distance(one, player) <= COMPANY)
			benefit(world, one, use, level);
	world.setting.keep();
	return undefined;
}

function benefit(world: World, player: Player, use: NonNullable<GuildSkill["use"]>, level: number): void {
	// The skill gives a share of the maximum: with maxHp 2000, a share of 0.25 heals 500.
	if (use.heals) heal(player, Math.round(player.maxHp * use.heals(level)));
	if (!use.state) return;
	const [status, lasts, change] = use.state;
	giveState(world, player, status, lasts, change(level), [level]);
}

/** Members give their share before they get theirs. */
function donate(world: World, shares: Map<Player, Experience>): void {
	// The map is changed while it is walked, which is fine for keys it already has: they keep
	// their place and aren't visited twice.
	for (const [player, share] of shares) {
		const guild = guildOf(world, player.character);
		const member = guild && memberIn(guild, player)!;
		// Rounded down in the member's favour: of 250 at 15 percent, 37 go to the guild and 213
		// stay. Job experience isn't touched, and a share that comes to 0 changes nothing.
		const given = member ? Math.floor((share.base * guild.ranks[member.rank]!.donation) / 100) : 0;
		if (!given) continue;
		shares.set(player, { ...share, base: share.base - given });
		member!.given += given;
		guild!.exp += given;
		grow(world, guild!);
	}
}

function grow(world: World, guild: Guild): void {
	const { level } = guild;
	// What is left over counts towards the next level, and one gift can bring several. Each level
	// gives a skill point, and at the top experience just piles up.
	while (guild.level < TOP_GUILD_LEVEL && guild.exp >= guildExpAt(guild.level)) {
		guild.exp -= guildExpAt(guild.level);
		guild.level += 1;
		guild.skillPoints += 1;
	}
	// Experience that brings no level is not announced; members see it the next time they are
	// informed.
	if (guild.level === level) return;
	inform(world, guild, 0);
	inform(world, guild, 3);
}

/** Somebody comes or goes. */
function tellPresence(world: World, player: Player, online: boolean): void {
	const guild = guildOf(world, player.character);
	if (!guild) return;
	const values = { accountId: player.id, charId: player.character.id, online: Number(online) };
	// The player is left out, since this is news for the others.
	for (const other of playing(world, guild)) if (other !== player) other.tell("guildMemberOnline", values);
}

function* sell({ world, player, ...rest }: Meeting): Talk {
	const meeting = { world, player, ...rest };
	yield* speak(meeting, `Emperium ${PRICE.buy} zeny. Dengan sebutir ini, orang asing jadi guild. Mahu?`);
	if ((yield* choose("Beli", "Tidak")) !== 0) return;
	const bag = bagOf(player);
	// Paying and receiving are handed over in one call, so there is a single result to look at.
	// Any trouble other than a lack of zeny is put down to a full bag.
	const trouble = exchange(
		world,
		{ from: bag, zeny: PRICE.buy },
		{ to: bag, made: [{ id: PRICE.id, amount: 1, worn: 0 }] },
	);
	const words = trouble?.why === "poor" ? "Zeny awak tak cukup." : "Beg awak penuh.";
	yield* speak(meeting, trouble ? words : "Nah. Taip /guild dan namanya. Fikir nama dulu.");
}

export const guilds: Feature = {
	keeps: { guilds: (kept) => kept ?? [] },
	answers: {
		CreateGuild: (world, player, { name }) => found(world, player, name),
		GuildBreak: (world, player, { name }) => disband(world, player, name),
		GuildChangeEmblem: (world, player, { image }) => changeEmblem(world, player, image),
		GuildChangeMemberPosition(world, player, { members }) {
			// Each change looks anew at who leads. Once an entry has handed the lead over, the
			// remaining ones in the same message do nothing.
			for (const { charId, position } of members) changeRank(world, player, charId, position);
		},
		GuildChangeNotice(world, player, { subject, text }) {
			const guild = ledBy(world, player);
			if (!guild) return;
			guild.notice = { subject, text };
			for (const member of playing(world, guild)) tellNotice(guild, member);
			world.setting.keep();
		},
		GuildChangePositionInfo(world, player, { positions }) {
			for (const { position, ...rank } of positions) describeRank(world, player, position, rank);
		},
		GuildDelAlliance: (world, player, { guildId, relation }) => endRelation(world, player, guildId, relation !== 0),
		GuildExpulsion: (world, player, { charId, reason }) => expel(world, player, charId, reason),
		GuildInvite: (world, player, { target }) => invite(world, player, world.players.get(target)),
		GuildInvite2: (world, player, { name }) => invite(world, player, world.someone(name)?.player),
		GuildLeave: (world, player, { reason }) => leave(world, player, reason),
		GuildMessage(world, player, { text: given }) {
			const guild = guildOf(world, player.character);
			// Without any text left, or without a guild, nothing is sent.
			const text = spokenBy(player, given);
			if (guild && text) tellAll(world, guild, "guildChat", { text });
		},
		GuildOpposition: (world, player, { target }) => oppose(world, player, target),
		GuildReplyAlliance: (world, player, { target, accept }) => answerAlliance(world, player, target, accept !== 0),
		GuildReplyInvite: (world, player, { guildId, accept }) => answerInvitation(world, player, guildId, accept !== 0),
		GuildRequestAlliance: (world, player, { target }) => seekAlliance(world, player, target),
		GuildRequestEmblem(world, player, { guildId }) {
			const guild = numbered(world, guildId);
			if (guild) tellEmblem(guild, player);
		},
		GuildRequestInfo(world, player, { tab }) {
			const guild = guildOf(world, player.character);
			if (guild) inform(world, guild, tab, [player]);
		},
		SkillUp: (world, player, { skill }) => learn(world, player, skill),
		UseSkillToId: (world, player, { skill }) => useSkill(world, player, skill),
	},
	serves: (meeting) => (meeting.person.about.name === "Beta Helper" ? [["Beli Emperium", () => sell(meeting)]] : []),
	begins(world, player) {
		// The signs are set on the player before the guild hears that they are there.
		wear(world, player);
		tellPresence(world, player, true);
	},
	ends: (world, player) => tellPresence(world, player, false),
	arrives(world, player) {
		const guild = guildOf(world, player.character);
		if (!guild) return;
		tellMembership(guild, player);
		tellNotice(guild, player);
		const now = world.setting.date();
		// Object keys are strings, so the number is made anew for the message. Only what remains
		// is told: a rest that ends at 90000 with the clock at 60000 goes out as 30000, and only
		// the master gets it.
		for (const [skill, { rests = 0 }] of Object.entries(guild.skills))
			if (rests > now && ledBy(world, player))
				player.tell("skillDelay", { skill: Number(skill), milliseconds: rests - now });
	},
	forgets: forget,
	gained: donate,
};
