// Who founds a guild, joins it, rises in it and goes. Every right is looked at here, whatever a client lets its player press.

import { guildEmblem } from "../../../src/net/emblem";
import { GUILD_RIGHTS } from "../../../src/net/features/guild/state";
import { isName } from "../../../src/net/player-words";
import { type Character, sameName } from "../../people";
import { goodsNamed } from "../../rules/items";
import { bagOf, pick } from "../bag";
import { exchange } from "../exchange";
import type { World } from "../living-world";
import { note } from "../speech";
import type { Player } from "../units";
import {
	ALL_RIGHTS,
	admit,
	type Guild,
	giveEmblem,
	guildOf,
	inform,
	ledBy,
	type Member,
	mayIn,
	memberIn,
	newGuild,
	numbered,
	places,
	playing,
	type Rank,
	rankRow,
	showGuild,
	tellAll,
	tellMembership,
} from "./hall";

/** The share of their experience that members can be asked for, in percent. */
const MOST_DONATED = 50;
const MOST_EXPELLED = 30;

const [FOUNDED, HAS_ONE, NAME_TAKEN, NOTHING_TO_GIVE, NO_NAME] = [0, 1, 2, 3, 4];
/** What founding one costs. */
export const PRICE = goodsNamed("Emperium");

/**
 * The price comes last because exchange takes it at once, and gives back something truthy when it
 * can't. A taken name or a guild of one's own so costs the player nothing.
 */
export function found(world: World, player: Player, name: string): void {
	const tell = (result: number): void => player.tell("guildCreated", { result });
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
export function disband(world: World, player: Player, name: string): void {
	// Whoever leads no guild has no name to match, so this is false for them without a check of
	// its own.
	const guild = ledBy(world, player);
	const may = guild?.name === name && guild.members.length === 1;
	if (may) end(world, guild);
	player.tell("guildDisbandResult", { result: may ? 0 : 2 });
	if (may) showGuild(world, player);
}

/**
 * The guild must still be in the list: indexOf would otherwise give -1 and splice would cut off
 * the last one. Other guilds hold its number among their relations, where it would go on taking up
 * one of their few places.
 */
function end(world: World, guild: Guild): void {
	const { guilds } = world.shared;
	guilds.splice(guilds.indexOf(guild), 1);
	for (const other of guilds) {
		const relation = other.relations.find((one) => one.guild === guild.id);
		if (!relation) continue;
		other.relations = other.relations.filter((one) => one.guild !== guild.id);
		inform(world, other, 0);
	}
	world.setting.keep();
}

const [IN_ANOTHER, DECLINED, ACCEPTED, FULL, NOBODY] = [0, 1, 2, 3, 4];

export function invite(world: World, player: Player, whom: Player | undefined): void {
	const guild = guildOf(world, player.character);
	if (!guild || !mayIn(guild, player, GUILD_RIGHTS.invite)) return;
	const tell = (result: number): void => player.tell("guildInviteResult", { result });
	if (!whom?.present || whom === player) tell(NOBODY);
	else if (guildOf(world, whom.character)) tell(IN_ANOTHER);
	else if (guild.members.length >= places(guild)) tell(FULL);
	else {
		// A later invitation takes the place of this one, and an answer that names the earlier
		// guild is then dropped.
		whom.guildInvitation = { guild: guild.id, from: player };
		whom.tell("ZC_REQ_JOIN_GUILD", { guild_id: guild.id, guild_name: guild.name });
	}
}

/**
 * Things may have changed since the invitation went out, so the guild, its free places and the
 * player's own membership are looked at again. The result goes to whoever invited, not to the one
 * who answers.
 */
export function answerInvitation(world: World, player: Player, guildId: number, accepts: boolean): void {
	const { guildInvitation: invitation } = player;
	if (invitation?.guild !== guildId) return;
	// Cleared before anything else, so that one invitation can be answered only once.
	player.guildInvitation = undefined;
	const guild = numbered(world, guildId);
	const tell = (result: number): void => invitation.from.tell("guildInviteResult", { result });
	const isFull = guild && guild.members.length >= places(guild);
	// The client of whoever agrees is told of nothing but success.
	if (accepts && (!guild || isFull)) note(player, isFull ? "Guild itu sudah penuh." : "Guild itu sudah tiada.");
	// Somebody who has found another guild meanwhile, or who agrees to one that is gone, counts
	// for the inviter as having declined.
	if (!accepts || !guild || guildOf(world, player.character)) tell(DECLINED);
	else if (isFull) tell(FULL);
	else {
		admit(world, guild, player);
		tell(ACCEPTED);
	}
}

/** Somebody goes, or is sent away; everybody hears of it, they themselves too. */
function release(world: World, guild: Guild, character: Character, packet: string, reason: string): void {
	// Told before the member is taken off the list, or they would not hear of it themselves.
	tellAll(world, guild, packet, { name: character.name, reason });
	guild.members = guild.members.filter((member) => member.character !== character.id);
	const { player } = world.someone(character.id) ?? {};
	if (player) showGuild(world, player);
	inform(world, guild, 0);
	world.setting.keep();
}

/**
 * The master can't go this way: they hand the guild on with changeRank or, once alone, disband it.
 */
export function leave(world: World, player: Player, reason: string): void {
	const guild = guildOf(world, player.character);
	if (guild && !ledBy(world, player)) release(world, guild, player.character, "guildLeave", reason);
}

export function expel(world: World, player: Player, characterId: number, reason: string): void {
	const guild = guildOf(world, player.character);
	const member = guild?.members.find(({ character }) => character === characterId);
	const someone = world.someone(characterId);
	// Rank 0 is as falsy as no member at all, so one test also keeps the master from being sent
	// away. The last condition keeps players from expelling themselves.
	if (!guild || !member?.rank || !someone || someone.player === player) return;
	if (!mayIn(guild, player, GUILD_RIGHTS.expel)) return;
	const { character } = someone;
	// Newest first: once 30 names are kept, the next one pushes out the oldest.
	guild.expelled = [{ name: character.name, reason }, ...guild.expelled].slice(0, MOST_EXPELLED);
	release(world, guild, character, "guildExpulsion", reason);
}

/** A character is deleted. Whoever has the next best rank leads from then on. */
export function forget(world: World, character: Character): void {
	const guild = guildOf(world, character);
	if (!guild) return;
	// filter makes a new array, so the sorting leaves the guild's own order alone. A smaller
	// number is a higher rank: if the master is deleted and ranks 3 and 1 remain, the one with 1
	// is heir. Among equals the earlier in the list wins.
	const [heir] = guild.members
		.filter((member) => member.character !== character.id)
		.sort((one, other) => one.rank - other.rank);
	if (!heir) {
		end(world, guild);
		return;
	}
	// Has to be asked before release, which takes the member and their rank off the list.
	const led = guild.members.some((member) => member.character === character.id && member.rank === 0);
	release(world, guild, character, "guildLeave", "");
	if (led) giveRanks(world, guild, [heir, 0]);
}

/**
 * The ranks are all set before anybody is told, so a swap is not seen half done. A character that
 * world.someone doesn't find is left out of the message but has the new rank all the same.
 */
function giveRanks(world: World, guild: Guild, ...given: readonly (readonly [member: Member, rank: number])[]): void {
	for (const [member, rank] of given) member.rank = rank;
	const members = given.flatMap(([{ character: charId }, positionID]) => {
		const { account } = world.someone(charId) ?? {};
		return account ? [{ accId: account.id, charId, positionID }] : [];
	});
	tellAll(world, guild, "ZC_ACK_REQ_CHANGE_MEMBERS", { members });
	for (const player of playing(world, guild))
		if (given.some(([{ character }]) => character === player.character.id)) tellMembership(guild, player);
	inform(world, guild, 0);
	world.setting.keep();
}

export function changeRank(world: World, player: Player, characterId: number, rank: number): void {
	const guild = ledBy(world, player);
	const member = guild?.members.find(({ character }) => character === characterId);
	if (!guild?.ranks[rank] || !member || member.character === player.character.id) return;
	// Rank 0 goes only to somebody who is playing. Both pairs are built before giveRanks changes
	// anything: if a member of rank 3 becomes master, the old master gets 3.
	if (rank) giveRanks(world, guild, [member, rank]);
	// The two change places, so that there is always one master.
	else if (world.someone(characterId)?.player)
		giveRanks(world, guild, [memberIn(guild, player)!, member.rank], [member, 0]);
}

export function describeRank(world: World, player: Player, id: number, wished: Rank): void {
	const guild = ledBy(world, player);
	if (!guild?.ranks[id] || !isName(wished.name)) return;
	// Rank 0 keeps all rights whatever is wished; for the others, bits outside ALL_RIGHTS are
	// dropped.
	const mode = id === 0 ? ALL_RIGHTS : wished.mode & ALL_RIGHTS;
	// A wish for 80 percent becomes 50.
	const rank = { name: wished.name, mode, donation: Math.min(MOST_DONATED, wished.donation) };
	guild.ranks[id] = rank;
	tellAll(world, guild, "ZC_ACK_CHANGE_GUILD_POSITIONINFO", {
		ranks: [{ ...rankRow(rank, id), mode, posName: rank.name }],
	});
	for (const player of playing(world, guild)) if (memberIn(guild, player)!.rank === id) tellMembership(guild, player);
	world.setting.keep();
}

export function changeEmblem(world: World, player: Player, image: Uint8Array): void {
	const guild = ledBy(world, player);
	if (!guild) return;
	try {
		// Decoded only to see whether it can be: a broken image throws and is dropped without a
		// word, a good one is passed on as it came.
		guildEmblem.decode(image);
	} catch {
		return;
	}
	giveEmblem(world, guild, image);
}
