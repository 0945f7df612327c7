// Going in one party: being asked in, asking, what is said there, and when it is over.

import { partyOf } from "../../world/party";
import type { Player } from "../../world/units";
import type { Household, Resident } from "../household";
import { whoAnswers } from "../manners";
import { NEIGHBOURS } from "../neighbours";
import type { Habit } from "./all";

const ACCEPTED = 2;

const answer =
	(accept: number) =>
	(home: Household, resident: Resident): void => {
		// Taken from the invitation still open at the time of answering; with none left, no reply
		// goes out.
		const partyId = resident.player.partyInvitation?.party;
		if (partyId !== undefined) home.ask(resident, "ReplyPartyInvite2", { partyId, accept });
	};

const partyWith = (home: Household, { player }: Resident) => partyOf(home.world, player.character);

export const party: Habit = {
	senses: {
		ZC_PARTY_JOIN_REQ(home, resident) {
			const guest = resident.player.partyInvitation?.from;
			if (guest && home.guests.includes(guest)) home.happen(resident, guest, "asked", { for: "party" });
		},
		ZC_PARTY_JOIN_REQ_ACK(home, resident, { characterName, result }) {
			const guest = home.guest(String(characterName));
			// Nobody notes whom they asked, unlike with guilds and friends: any guest's acceptance
			// counts.
			if (guest && result === ACCEPTED) home.happen(resident, guest, "agreed", { to: "party" });
		},
		partyChat(home, resident, { source, text }) {
			const speaker = home.guest(Number(source));
			const members = partyWith(home, resident)?.members;
			if (!speaker || !members) return;
			const isMember = ({ character }: Player): boolean => members.includes(character.id);
			const listeners = home.residents.filter(({ player }) => isMember(player)).map(({ who }) => who);
			// Tells whoAnswers whether another player is in the party besides the speaker, who
			// might be the one spoken to.
			const others = home.guests.some((guest) => guest !== speaker && isMember(guest));
			// The line comes with its speaker in front: for Tetamu the first 9 characters go, and
			// "Tetamu : Hai" leaves "Hai".
			const said = String(text).slice(`${speaker.character.name} : `.length);
			if (whoAnswers(said, NEIGHBOURS, listeners, others).includes(resident.who))
				home.happen(resident, speaker, "told", { text: said, channel: "party" });
		},
	},
	says: {
		party: (home, resident, _, text) => home.ask(resident, "PartyMessage", { text: `${resident.who.name} : ${text}` }),
	},
	matters: {
		party: {
			accept: answer(1),
			refuse: answer(0),
			ask(home, resident, guest) {
				// A party is founded only when neither side has one, and before the invitation,
				// which needs something to invite into.
				if (!partyWith(home, resident) && !partyOf(home.world, guest.character))
					home.ask(resident, "CreateParty2", { name: `Jiran ${resident.who.name}`, pickup: 0, share: 0 });
				home.ask(resident, "PartyInvite", { target: guest.id });
			},
		},
	},
	does: {
		"go home": (home, resident) => home.ask(resident, "LeaveParty"),
	},
	/** They go with a member for as long as both belong to the party, also when that one comes back another day. */
	lives(home, resident) {
		const members = partyWith(home, resident)?.members ?? [];
		const isMember = ({ character }: Player): boolean => members.includes(character.id);
		// Presence isn't asked for here, so a companion who is away for a while keeps their place
		// as long as both are members.
		if (resident.with && isMember(resident.with)) return;
		// Finds another present member to go with, or clears the companion when there is none.
		resident.with = home.guests.find((guest) => guest.present && isMember(guest));
		// True when only residents are left. A player's id among the members keeps the party going
		// even while that player is away. It is also true of an empty list, which is why the
		// length is tested below.
		const isOver = members.every((id) => home.residents.some(({ player }) => player.character.id === id));
		// A party just founded for an invitation has only its founder in it and would look over at
		// once; the open invitation keeps them in it.
		const isAsking = home.guests.some(({ partyInvitation }) => partyInvitation?.from === resident.player);
		if (members.length && isOver && !isAsking) home.ask(resident, "LeaveParty");
	},
};
