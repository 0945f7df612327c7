// Guilds: what their members ask for, and what happens to them by itself.

import { bagOf } from "../bag";
import { exchange } from "../exchange";
import type { Feature } from "../features";
import type { World } from "../living-world";
import { spokenBy } from "../speech";
import { choose, type Meeting, speak, type Talk } from "../talk";
import type { Player } from "../units";
import { greet, guildOf, inform, ledBy, numbered, playing, tellAll, tellEmblem, tellNotice, wear } from "./hall";
import {
	answerInvitation,
	changeEmblem,
	changeRank,
	describeRank,
	disband,
	expel,
	forget,
	found,
	invite,
	leave,
	PRICE,
} from "./members";
import { donate, learn, useSkill } from "./skills";
import { answerAlliance, endRelation, oppose, seekAlliance } from "./ties";

/** Somebody comes or goes. */
function tellPresence(world: World, player: Player, online: boolean): void {
	// On departure the guild can still be found, since membership outlasts the visit.
	const guild = guildOf(world, player.character);
	if (!guild) return;
	const values = { accountId: player.id, charId: player.character.id, online: Number(online) };
	// The player may or may not be among those playing at this moment, so they are filtered out
	// either way.
	const others = playing(world, guild).filter((other) => other !== player);
	for (const other of others) other.tell("guildMemberOnline", values);
	inform(world, guild, 0, others);
}

/**
 * Each yield* hands control back until the talk can go on, so the bag is looked up only after the
 * player has chosen.
 */
function* sell(meeting: Meeting): Talk {
	const { world, player } = meeting;
	yield* speak(meeting, `Emperium ${PRICE.buy} zeny. Dengan sebutir ini, orang asing jadi guild. Mahu?`);
	if ((yield* choose("Beli", "Tidak")) !== 0) return;
	const bag = bagOf(player);
	// The same bag pays and receives. A result means that the trade failed, and no result means
	// that it went through.
	const trouble = exchange(
		world,
		{ from: bag, zeny: PRICE.buy },
		{ to: bag, made: [{ id: PRICE.id, amount: 1, worn: 0 }] },
	);
	// Worked out even when all went well, but spoken only on trouble. Any trouble other than
	// "poor" is put down to a full bag.
	const words = trouble?.why === "poor" ? "Zeny awak tak cukup." : "Beg awak penuh.";
	yield* speak(meeting, trouble ? words : "Nah. Taip /guild dan namanya. Fikir nama dulu.");
}

/**
 * Ties guilds to the world's events. A world with nothing kept starts with an empty list; after
 * that, requests arrive through answers, and begins runs the sign-setting that arrives and later
 * messages build on.
 */
export const guilds: Feature = {
	keeps: { guilds: (kept) => kept ?? [] },
	answers: {
		CreateGuild: (world, player, { name }) => found(world, player, name),
		GuildBreak: (world, player, { name }) => disband(world, player, name),
		GuildChangeEmblem: (world, player, { image }) => changeEmblem(world, player, image),
		// Entries are applied in the order given, so one that hands over rank 0 has taken effect
		// before the next is tried.
		GuildChangeMemberPosition(world, player, { members }) {
			for (const { charId, position } of members) changeRank(world, player, charId, position);
		},
		// Goes by leadership, not by a right, so no rank's mode can grant it. Members who aren't
		// playing get the notice from greet when they arrive.
		GuildChangeNotice(world, player, { subject, text }) {
			const guild = ledBy(world, player);
			if (!guild) return;
			guild.notice = { subject, text };
			for (const member of playing(world, guild)) tellNotice(guild, member);
			world.setting.keep();
		},
		// Taking position out leaves just the fields of a Rank; the position is its index in the
		// guild's ranks.
		GuildChangePositionInfo(world, player, { positions }) {
			for (const { position, ...rank } of positions) describeRank(world, player, position, rank);
		},
		// On the wire 0 is an ally and anything else an enemy; inside it is a boolean.
		GuildDelAlliance: (world, player, { guildId, relation }) => endRelation(world, player, guildId, relation !== 0),
		// The sender's guild is found from the player, so the guildId and accountId in the message
		// go unread.
		GuildExpulsion: (world, player, { charId, reason }) => expel(world, player, charId, reason),
		GuildInvite: (world, player, { target }) => invite(world, player, world.players.get(target)),
		// Somebody can be known by name without playing; then player is undefined, just as when a
		// number isn't found above.
		GuildInvite2: (world, player, { name }) => invite(world, player, world.someone(name)?.player),
		GuildLeave: (world, player, { reason }) => leave(world, player, reason),
		// Nothing is sent when spokenBy gives no text. The speaker hears their own line as well,
		// since tellAll leaves nobody out.
		GuildMessage(world, player, { text: given }) {
			const guild = guildOf(world, player.character);
			const text = spokenBy(player, given);
			if (guild && text) tellAll(world, guild, "guildChat", { text });
		},
		GuildOpposition: (world, player, { target }) => oppose(world, player, target),
		GuildReplyAlliance: (world, player, { target, accept }) => answerAlliance(world, player, target, accept !== 0),
		GuildReplyInvite: (world, player, { guildId, accept }) => answerInvitation(world, player, guildId, accept !== 0),
		GuildRequestAlliance: (world, player, { target }) => seekAlliance(world, player, target),
		// Needs no membership: outsiders see only a guild's number and emblem version, and ask
		// here for the image.
		GuildRequestEmblem(world, player, { guildId }) {
			const guild = numbered(world, guildId);
			if (guild) tellEmblem(guild, player);
		},
		// Only the one who asked is told, and a tab that INFO doesn't know brings no answer.
		GuildRequestInfo(world, player, { tab }) {
			const guild = guildOf(world, player.character);
			if (guild) inform(world, guild, tab, [player]);
		},
		SkillUp: (world, player, { skill }) => learn(world, player, skill),
		UseSkillToId: (world, player, { skill }) => useSkill(world, player, skill),
	},
	serves: (meeting) => (meeting.person.about.name === "Beta Helper" ? [["Beli Emperium", () => sell(meeting)]] : []),
	// Signs belong to the player, not the guild, so they are filled in again on each entry.
	begins(world, player) {
		wear(world, player);
		tellPresence(world, player, true);
	},
	ends: (world, player) => tellPresence(world, player, false),
	arrives(world, player) {
		const guild = guildOf(world, player.character);
		if (!guild) return;
		greet(world, guild, player);
		const now = world.setting.date();
		// Keys of an object are strings, hence Number(skill). A skill never used counts as resting
		// until 0 and is passed over. With rests at 90000 and now at 60000, the master is told of
		// 30000 milliseconds left.
		for (const [skill, { rests = 0 }] of Object.entries(guild.skills))
			if (rests > now && ledBy(world, player))
				player.tell("skillDelay", { skill: Number(skill), milliseconds: rests - now });
	},
	forgets: forget,
	gained: donate,
};
