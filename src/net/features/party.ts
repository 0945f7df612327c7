// The party as the server tells of it, and what its members and its leader may ask for.

import { copyOf } from "../../shell/copy-of";
import { packet } from "../client-packet";
import type { NewEvent } from "../events";
import type { MapSession } from "../map-session";
import { cutToFit, socialChat, writtenText } from "../player-words";
import { type PacketReader, type ProtocolFeature, reading } from "../protocol";
import type { Fields } from "../tables";
import { NAME_BYTES, numberAt, rowsFrom, signedAt, textAt, textFrom, u32, unitNumber, withoutGat } from "../wire";

/**
 * One row as `memberAt` reads it, whether it comes from the whole list or from the packet of a
 * single member who joins.
 */
interface ListedMember {
	/** The account's number, and the unit's on the map. */
	id: number;
	name: string;
	/** Without ".gat". */
	map: string;
	/**
	 * Turned round from the wire, where 0 marks the leader.
	 */
	leader: boolean;
	offline: boolean;
}

/**
 * The optional fields stay undefined until a joining, health or position packet fills them, so
 * readers have to cope with a member who has none.
 */
export interface PartyMember extends ListedMember {
	/** What is told of those on the same map only. */
	x?: number;
	y?: number;
	/**
	 * Arrives by `partyHp` alone; neither the list nor the joining packet carries it.
	 */
	hp?: number;
	maxHp?: number;
}

export interface PartyInvite {
	partyId: number;
	/** The party's. */
	name: string;
	/**
	 * Counted by the session and not sent by the server. It tells two invitations of the same
	 * party apart, and `partyReply` has to name it.
	 */
	inviteId: number;
}

export interface Party {
	name: string;
	/** Nobody, for who is in no party. */
	members: PartyMember[];
	/** 1: shared. */
	exp: number;
	pickup: number;
	share: number;
	/** To another party. */
	invite: PartyInvite | null;
}

interface PartyNews {
	/** As it is now. The gateway's stream may lack it; `followParty` then tells what has changed. */
	party?: Party;
}

/**
 * Each of these names begins with `party`, by which `PartyEvent` picks them out. An event named
 * otherwise would not reach `followParty` through that type.
 */
declare module "../events" {
	interface ServerEvents {
		partyList: PartyNews & { name: string; members: ListedMember[] };
		partyMember: PartyNews & {
			partyName: string;
			member: ListedMember & { x: number; y: number };
			pickup: number;
			share: number;
		};
		partyInvite: PartyNews & PartyInvite;
		/** `name` is who was invited. 2: accepted. */
		partyInviteResult: PartyNews & { name: string; result: number };
		/** 0: made, 1: the name is taken, 2: already in one. */
		partyCreated: PartyNews & { result: number };
		/** An `exp` of 2 says that sharing was refused; the party keeps what it had. */
		partyOptions: PartyNews & { exp: number; pickup: number; share: number };
		partyHp: PartyNews & { id: number; hp: number; maxHp: number };
		partyPosition: PartyNews & { id: number; x: number; y: number };
		partyLeave: PartyNews & { id: number; result: number };
		/** `id` leads from now on. */
		partyLeader: PartyNews & { previous: number; id: number };
		/** The text begins with the speaker's name. */
		partyChat: PartyNews & { source: number; text: string };
		/** The own answer to an invitation is on its way. */
		partyReplySent: PartyNews & { accept: boolean; inviteId: number };
	}
}
declare module "../commands" {
	interface ClientCommands {
		partyCreate: { name: string; pickup?: boolean; share?: boolean };
		partyInvite: { name: string };
		partyInviteId: { target: number };
		partyReply: { partyId: number; inviteId: number; accept: boolean };
		partyLeave: object;
		partyOptions: { exp: boolean; pickup: boolean; share: boolean };
		/** The name is for those who read the command; the server gets the one that the party list has. */
		partyKick: { target: number; name?: string };
		partyLeader: { target: number; name?: string };
		partyChat: { text: string };
	}
}
declare module "../map-session" {
	interface MapSession {
		party: Party;
	}
}

export type PartyEvent = Extract<NewEvent, PartyNews & { type: `party${string}` }>;

/** How sharing experience is answered when the members' levels lie too far apart. */
export const EXP_REFUSED = 2;

export const noParty = (): Party => ({ name: "", members: [], exp: 0, pickup: 0, share: 0, invite: null });

/** Changes the party by what an event tells; `own` is the player's account. */
export function followParty(party: Party, event: PartyEvent, own: number): void {
	// Searches the members as they are at the moment of the call. While a new list is being
	// mapped, that is still the old one.
	const known = (id: number) => party.members.find((member) => member.id === id);
	switch (event.type) {
		case "partyList":
			party.name = event.name;
			// The listed row is spread last, so it wins, while what only the old entry had
			// survives. An old {id: 5, hp: 40, map: "a"} and a row with map "b" give hp 40 on map
			// "b". Whoever is not listed is gone.
			party.members = event.members.map((member) => ({ ...known(member.id), ...member }));
			party.invite = null;
			break;
		case "partyMember": {
			const { member, partyName, pickup, share } = event;
			const old = known(member.id);
			// A known member is changed in place, which keeps the health already told and the
			// place in the list. The packet may therefore come repeatedly without doubling anyone.
			if (old) Object.assign(old, member);
			else party.members.push({ ...member });
			// Only the own joining settles an open invitation; news of somebody else leaves it
			// standing.
			if (member.id === own) party.invite = null;
			// `exp` is left as it was, since this event does not bring it.
			Object.assign(party, { name: partyName, pickup, share });
			break;
		}
		case "partyHp":
			// For an id that is not in the list the values go into a throwaway object. News of a
			// stranger is dropped and makes no half-filled member.
			Object.assign(known(event.id) ?? {}, { hp: event.hp, maxHp: event.maxHp });
			break;
		case "partyPosition":
			Object.assign(known(event.id) ?? {}, { x: event.x, y: event.y });
			break;
		case "partyOptions":
			// Only `exp` is held back on a refusal. With `exp` 0 before, an event of exp 2, pickup
			// 1 and share 0 leaves exp 0 but still sets the other two.
			if (event.exp !== EXP_REFUSED) party.exp = event.exp;
			party.pickup = event.pickup;
			party.share = event.share;
			break;
		case "partyLeave":
			// Emptied in place, because the caller passes `session.party` itself; assigning a new
			// object to the parameter would change nothing for the session. An open invitation
			// goes as well.
			if (event.id === own) Object.assign(party, noParty());
			else party.members = party.members.filter(({ id }) => id !== event.id);
			break;
		case "partyLeader":
			// Goes through everyone, so the former leader loses the mark without `previous` being
			// looked at. If the new leader is not listed, nobody has it.
			for (const member of party.members) member.leader = member.id === event.id;
			break;
		case "partyInvite":
			// There is room for one invitation. A later one replaces it, and an answer that names
			// the earlier `inviteId` is then ignored.
			party.invite = { partyId: event.partyId, name: event.name, inviteId: event.inviteId };
			break;
		case "partyReplySent":
			party.invite = null;
			break;
	}
}

/**
 * Changes the session's party first and copies it afterwards, so the event shows the party with
 * its own change already in it. The copy keeps listeners apart from the object that later packets
 * alter.
 */
function followed({ party, account }: MapSession, event: PartyEvent): PartyEvent {
	followParty(party, event, account);
	event.party = copyOf(party);
	return event;
}

/**
 * Makes a packet reader of a function that only builds the event. The event is read completely
 * before the party is touched, so a reader that throws leaves the party as it was.
 */
const news =
	(read: (b: Uint8Array, session: MapSession) => PartyEvent): PacketReader =>
	(session, b) =>
		followed(session, read(b, session));

/**
 * `from` is where the row begins, and the field offsets count from there. The joining packet is
 * read as a single row at 0.
 */
const memberAt = (b: Uint8Array, fields: Fields, from = 0): ListedMember => ({
	id: numberAt(b, fields.AID, from),
	name: textAt(b, fields.playerName, from),
	map: withoutGat(textAt(b, fields.mapName, from)),
	leader: numberAt(b, fields.leader, from) === 0,
	offline: numberAt(b, fields.offline, from) !== 0,
});

/**
 * Being in a party means that the own account is in the list; the party's name is not asked. With
 * no members this throws.
 */
function onlyMembers({ party, account }: MapSession): PartyMember {
	const own = party.members.find(({ id }) => id === account);
	if (!own) throw new Error("Kau belum menyertai party.");
	return own;
}

/**
 * Who is in no party fails here too, because an empty list has no leader.
 */
function onlyLeader({ party, account }: MapSession): void {
	if (!party.members.some(({ id, leader }) => id === account && leader))
		throw new Error("Hanya leader party boleh buat tindakan ini.");
}

/**
 * The own number gives `false` in place of a member, so choosing oneself is refused with the same
 * message as choosing a stranger.
 */
function otherMember({ party, account }: MapSession, target: unknown): PartyMember {
	const id = unitNumber(target);
	const member = id !== account && party.members.find((one) => one.id === id);
	if (!member) throw new Error("Pilih ahli party lain.");
	return member;
}

export const party: ProtocolFeature = {
	begins(session) {
		session.party = noParty();
	},
	leaves(session) {
		session.party.invite = null;
	},
	reads: {
		partyinfo: reading(["PACKET_ZC_GROUP_LIST", "PACKET_ZC_GROUP_LIST_SUB"], ({ size, fields }, row) =>
			news((b) => ({
				type: "partyList",
				members: rowsFrom(b, size, row, "Senarai party tidak sah.", memberAt),
				name: textAt(b, fields.partyName),
			})),
		),
		partymemberinfo: reading(["PACKET_ZC_ADD_MEMBER_TO_GROUP"], ({ fields: joined }) =>
			news((b) => ({
				type: "partyMember",
				partyName: textAt(b, joined.partyName),
				member: { ...memberAt(b, joined), x: numberAt(b, joined.x), y: numberAt(b, joined.y) },
				pickup: numberAt(b, joined.sharePickup),
				share: numberAt(b, joined.shareLoot),
			})),
		),
		ZC_PARTY_JOIN_REQ: reading(["PACKET_ZC_PARTY_JOIN_REQ"], ({ fields }) =>
			news((b, session) => ({
				type: "partyInvite",
				partyId: numberAt(b, fields.GRID),
				name: textAt(b, fields.groupName),
				inviteId: session.newNumber(),
			})),
		),
		ZC_PARTY_JOIN_REQ_ACK: reading(["PACKET_ZC_PARTY_JOIN_REQ_ACK"], ({ fields }) =>
			news((b) => ({
				type: "partyInviteResult",
				name: textAt(b, fields.characterName),
				result: numberAt(b, fields.result),
			})),
		),
		"0xfa": news((b) => ({ type: "partyCreated", result: b[2]! })),
		"0x7d8": news((b) => ({ type: "partyOptions", exp: u32(b, 2), pickup: b[6]!, share: b[7]! })),
		ZC_NOTIFY_HP_TO_GROUPM: reading(["PACKET_ZC_NOTIFY_HP_TO_GROUPM"], ({ fields }) =>
			news((b) => ({
				type: "partyHp",
				id: numberAt(b, fields.AID),
				hp: signedAt(b, fields.hp),
				maxHp: signedAt(b, fields.maxhp),
			})),
		),
		ZC_NOTIFY_POSITION_TO_GROUPM: reading(["PACKET_ZC_NOTIFY_POSITION_TO_GROUPM"], ({ fields }) =>
			news((b) => ({
				type: "partyPosition",
				id: numberAt(b, fields.AID),
				x: numberAt(b, fields.xPos),
				y: numberAt(b, fields.yPos),
			})),
		),
		ZC_DELETE_MEMBER_FROM_GROUP: reading(["PACKET_ZC_DELETE_MEMBER_FROM_GROUP"], ({ fields }) =>
			news((b) => ({ type: "partyLeave", id: numberAt(b, fields.AID), result: numberAt(b, fields.result) })),
		),
		"0x7fc": reading(["packet_party_leader_changed"], ({ fields }) =>
			news((b) => ({
				type: "partyLeader",
				previous: numberAt(b, fields.prev_leader_aid),
				id: numberAt(b, fields.new_leader_aid),
			})),
		),
		"0x109": news((b) => ({ type: "partyChat", source: u32(b, 4), text: textFrom(b, 8) })),
	},
	writes: {
		// Options left out are sent as 0. The party itself stays empty until the server's packets
		// tell of it.
		partyCreate: ({ name, pickup, share }, session) => {
			if (session.party.members.length) throw new Error("Kau sudah ada party.");
			return packet("CreateParty2", "24sBB", [writtenText(name, NAME_BYTES), pickup ? 1 : 0, share ? 1 : 0]);
		},
		partyInvite: ({ name }, session) => {
			onlyLeader(session);
			return packet("PartyInvite2", "24s", [writtenText(name, NAME_BYTES)]);
		},
		// The target is not looked up in the party, as an invitation goes to somebody outside it.
		partyInviteId: ({ target }, session) => {
			onlyLeader(session);
			return packet("PartyInvite", "I", [unitNumber(target)]);
		},
		partyReply: ({ partyId, inviteId, accept }, session) => {
			const { invite } = session.party;
			// Both numbers must fit the open invitation, or nothing is sent. If invitation 8 has
			// replaced 7, a late press on 7 ends here, as does a second press on an invitation
			// already answered.
			if (invite?.inviteId !== inviteId || invite.partyId !== partyId) return null;
			// Packed before the invitation is cleared, so that a failure here leaves it open.
			const answer = packet("ReplyPartyInvite2", "IB", [partyId, accept ? 1 : 0]);
			// This event is made here and not read from a packet. Passing it through `followed`
			// removes the invitation and gives listeners the party without it.
			session.emit(followed(session, { type: "partyReplySent", accept: Boolean(accept), inviteId }));
			return answer;
		},
		// The members stay listed until the server's own `partyLeave` comes back.
		partyLeave: (_command, session) => {
			onlyMembers(session);
			return packet("LeaveParty");
		},
		partyOptions: ({ exp, pickup, share }, session) => {
			onlyLeader(session);
			return packet("PartyChangeOption", "IBB", [exp ? 1 : 0, pickup ? 1 : 0, share ? 1 : 0]);
		},
		partyKick: ({ target }, session) => {
			onlyLeader(session);
			// Both values come from the list entry, since the packet wants the name beside the
			// number.
			const { id, name } = otherMember(session, target);
			return packet("RemovePartyMember", "I24s", [id, cutToFit(name, NAME_BYTES)]);
		},
		partyLeader: ({ target }, session) => {
			onlyLeader(session);
			const { id, offline } = otherMember(session, target);
			// Judged by what the last list or joining packet said of the member.
			if (offline) throw new Error("Leader baharu mesti online.");
			return packet("PartyChangeLeader", "I", [id]);
		},
		partyChat: ({ text }, session) => {
			onlyMembers(session);
			return socialChat(session, "PartyMessage", text);
		},
	},
};
