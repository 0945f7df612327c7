// The guild next door: who is in it, what is said there, and what they answer to other guilds.

import { guildEmblem } from "../../../src/net/emblem";
import type { Values } from "../../packets";
import { admit, giveEmblem, guildOf, newGuild } from "../../world/guild/hall";
import type { Player } from "../../world/units";
import type { Household, Resident } from "../household";
import { whoAnswers } from "../manners";
import { GUILD, NEIGHBOURS } from "../neighbours";
import type { Habit } from "./all";

declare module "../household" {
	interface Resident {
		/** Whom they have asked into their guild. */
		inviting?: Player | undefined;
	}
}

const ACCEPTED = 2;

/** It is founded when its people first come, and kept with everybody who has joined since. */
function belong(home: Household, { who, player }: Resident): void {
	const { world, residents } = home;
	const rank = GUILD.members[who.name];
	// Rank 0 is the founder's, so a missing rank has to be told apart by undefined and not by
	// falsiness. Whoever is in some guild already stays there.
	if (rank === undefined || guildOf(world, player.character)) return;
	if (rank === 0) {
		const { name, ranks, level, notice } = GUILD;
		// A founder who has no guild while one of that name exists doesn't found a second.
		if (world.shared.guilds.some((guild) => guild.name === name)) return;
		// The notice is copied, so that changing the guild's notice leaves GUILD as it was
		// written.
		const guild = newGuild(world, player, name, ranks, { level, notice: { ...notice } });
		giveEmblem(world, guild, guildEmblem.encode(GUILD.emblem));
		return;
	}
	const leader = residents.find((one) => GUILD.members[one.who.name] === 0);
	const guild = leader && guildOf(world, leader.player.character);
	// Members can join only once the leader is here and in the guild; until then this does
	// nothing, and a later call tries again. The name is compared because the leader may have
	// ended up in another guild.
	if (guild?.name === GUILD.name) admit(world, guild, player, rank);
}

/**
 * The packet only gives the moment; who is asking is read from the invitation kept on the player.
 * Askers who aren't guests are passed over.
 */
const happens =
	(what: "guild" | "alliance", whose: (values: Values, resident: Resident) => Player | undefined) =>
	(home: Household, resident: Resident, values: Values): void => {
		const guest = whose(values, resident);
		if (!guest || !home.guests.includes(guest)) return;
		home.happen(resident, guest, "asked", { for: what });
	};

const answer =
	(accept: number) =>
	(home: Household, resident: Resident): void => {
		// Read when the answer is given, not when the question came, so an invitation that has
		// lapsed by then gets no reply.
		const guildId = resident.player.guildInvitation?.guild;
		if (guildId !== undefined) home.ask(resident, "GuildReplyInvite", { guildId, accept });
	};

/**
 * An alliance is answered by the asker's id, so unlike the guild's answer this one needs the
 * guest.
 */
const answerAlliance =
	(accept: number) =>
	(home: Household, resident: Resident, guest: Player): void =>
		home.ask(resident, "GuildReplyAlliance", { target: guest.id, accept });

export const guild: Habit = {
	lives: belong,
	senses: {
		ZC_REQ_JOIN_GUILD: happens("guild", (_, { player }) => player.guildInvitation?.from),
		ZC_REQ_ALLY_GUILD: happens("alliance", (_, { player }) => player.allianceRequest?.from),
		guildInviteResult(home, resident, { result }) {
			// Any result ends the wait, so a refusal clears the name too and can't be mistaken for
			// a later guest's.
			const guest = resident.inviting;
			if (result === ACCEPTED && guest) home.happen(resident, guest, "agreed", { to: "guild" });
			resident.inviting = undefined;
		},
		guildChat(home, resident, { text }) {
			// Only the first " : " parts the name from the words. "Tetamu : a : b" gives "Tetamu"
			// and, joined again below, "a : b".
			const [name = "", ...words] = String(text).split(" : ");
			const speaker = home.guest(name);
			if (!speaker) return;
			// It may be the player's own guild, which they have joined.
			const guild = guildOf(home.world, resident.player.character);
			// Those who share this resident's guild are the possible speakers. Each resident who
			// hears the line makes the same choice and goes on only if it names them.
			const members = home.residents.flatMap(({ who, player }) =>
				guildOf(home.world, player.character) === guild ? [who] : [],
			);
			const said = words.join(" : ");
			if (whoAnswers(said, NEIGHBOURS, members, false).includes(resident.who))
				home.happen(resident, speaker, "told", { text: said, channel: "guild" });
		},
	},
	says: {
		guild: (home, resident, _, text) => home.ask(resident, "GuildMessage", { text: `${resident.who.name} : ${text}` }),
	},
	matters: {
		guild: {
			accept: answer(1),
			refuse: answer(0),
			ask(home, resident, guest) {
				// Noted before the request goes out, so that the result finds it however soon it
				// comes.
				resident.inviting = guest;
				home.ask(resident, "GuildInvite", { target: guest.id });
			},
		},
		alliance: { accept: answerAlliance(1), refuse: answerAlliance(0) },
	},
};
