// The friend list as the server tells of it: who is online, who asks to be a friend, and the own questions.

import { copyOf } from "../../shell/copy-of";
import { packet } from "../client-packet";
import type { MapSession } from "../map-session";
import { friendName } from "../player-words";
import { type PacketReader, type ProtocolFeature, reading } from "../protocol";
import { HV_TCP_DATA } from "../tables";
import { NAME_BYTES, numberAt, rowsFrom, textAt, textBetween, u16, u32, unitNumber } from "../wire";

/** An account may have friends by several of its characters: only both numbers together say who it is. */
interface Person {
	/** The account's number, and the unit's on the map. */
	id: number;
	charId: number;
	name: string;
}

export interface Friend extends Person {
	online: boolean;
}

export interface Friends {
	members: Friend[];
	/** Who asks to be a friend; the latest only. */
	invite: (Person & { inviteId: number }) | null;
}

/** For the window: what a refused command is matched by. The server gets none of it. */
export interface Sender {
	ownerCharId?: number;
	clientSession?: number;
	friendToken?: number;
}

declare module "../events" {
	interface ServerEvents {
		friendsState: {
			ownerCharId: number;
			reason: "list" | "online" | "invite" | "added" | "removed" | "replySent";
			friends: Friends;
		};
		/** 0 a friend now, 1 refused, 2 the own list is full, 3 theirs is. */
		friendAddResult: { ownerCharId: number; result: number; friend: Friend };
	}
}
declare module "../commands" {
	interface ClientCommands {
		friendAdd: Sender & { name: string };
		/** `target` is the account that asked. */
		friendReply: Sender & { target: number; charId: number; inviteId: number; accept: boolean };
		friendRemove: Sender & { target: number; charId: number };
	}
}
declare module "../map-session" {
	interface MapSession {
		friends: Friends;
	}
}

/**
 * Both numbers must match, as one account may appear several times with different characters.
 */
const friendOf = ({ friends }: MapSession, id: number, charId: number): Friend | undefined =>
	friends.members.find((friend) => friend.id === id && friend.charId === charId);

/**
 * Two 32-bit numbers and then the name: a person at 4 has the account at 4, the character at 8 and
 * the name from 12.
 */
const personAt = (b: Uint8Array, at: number): Person => ({
	id: u32(b, at),
	charId: u32(b, at + 4),
	name: textBetween(b, at + 8, at + 8 + NAME_BYTES),
});

/**
 * Sends the whole list and the invitation each time, so a listener needs no earlier event.
 * Returning undefined lets a reader end with this call.
 */
function friendEvent(session: MapSession, reason: "list" | "online" | "invite" | "added" | "removed" | "replySent") {
	session.emit({ type: "friendsState", ownerCharId: session.charId, reason, friends: copyOf(session.friends) });
	return undefined;
}

/**
 * Only result 0 changes the list. Both events follow with any result, so `friendAddResult` is the
 * one that says how it went.
 */
const answered: PacketReader = (session, b) => {
	const result = u16(b, 2);
	const friend: Friend = { ...personAt(b, 4), online: true };
	if (!result) {
		const known = friendOf(session, friend.id, friend.charId);
		// Updating the entry in place keeps its position and avoids a second one for the same
		// character.
		if (known) Object.assign(known, friend);
		else session.friends.members.push(friend);
	}
	// A copy, because the friend may now be in the list, where a later change of `online` would
	// alter the event too.
	session.emit({ type: "friendAddResult", ownerCharId: session.charId, result, friend: { ...friend } });
	return friendEvent(session, "added");
};

export const friends: ProtocolFeature = {
	// Each character starts with an empty list until the server sends one.
	begins(session) {
		session.friends = { members: [], invite: null };
	},
	reads: {
		ZC_FRIENDS_LIST: reading(["PACKET_ZC_FRIENDS_LIST", "PACKET_ZC_FRIENDS_LIST_sub"], ({ size }, row) => {
			const most = HV_TCP_DATA.limits.friends;
			return (session, b) => {
				// Read completely before the old list is dropped: if reading throws, the former
				// friends stay.
				const listed = rowsFrom(
					b,
					size,
					row,
					"Senarai friend server tidak sah.",
					(_b, { AID, CID, name }, from): Friend => ({
						id: numberAt(b, AID, from),
						charId: numberAt(b, CID, from),
						name: textAt(b, name, from),
						online: false,
					}),
					most,
				);
				// Must be emptied first, since the loop looks for duplicates in this same list. Of
				// two rows with equal numbers the first is kept.
				session.friends.members = [];
				for (const friend of listed)
					if (!friendOf(session, friend.id, friend.charId)) session.friends.members.push(friend);
				// Everybody is offline in this event; the state packets that follow mark who is
				// online.
				return friendEvent(session, "list");
			};
		}),
		ZC_FRIENDS_STATE: reading(["PACKET_ZC_FRIENDS_STATE"], ({ fields }) => (session, b) => {
			const friend = friendOf(session, numberAt(b, fields.AID), numberAt(b, fields.CID));
			// The field says offline, so 0 means online. A pair that isn't in the list changes
			// nothing, though the event is still sent.
			if (friend) friend.online = numberAt(b, fields.offline) === 0;
			return friendEvent(session, "online");
		}),
		"0x207": (session, b) => {
			// A later question replaces the earlier one, and its new number makes an answer to the
			// earlier one fail to match.
			session.friends.invite = { ...personAt(b, 2), inviteId: session.newNumber() };
			return friendEvent(session, "invite");
		},
		"0x209": answered,
		"0x20a": (session, b) => {
			// For an unknown pair this is undefined, and the filter then removes nobody.
			const gone = friendOf(session, u32(b, 2), u32(b, 6));
			session.friends.members = session.friends.members.filter((friend) => friend !== gone);
			return friendEvent(session, "removed");
		},
	},
	writes: {
		friendAdd: ({ name }) => packet("FriendsListAdd", "24s", [friendName(name)]),
		friendReply: ({ target, charId, inviteId, accept }, session) => {
			const { invite } = session.friends;
			// The number of the invitation and both numbers of the person must match. Otherwise
			// nothing is sent or told, so answering twice has no second effect.
			if (invite?.inviteId !== inviteId || invite.id !== target || invite.charId !== charId) return null;
			const answer = packet("FriendsListReply", "3I", [target, charId, accept ? 1 : 0]);
			// Cleared after the packet is built, so a failure there keeps the invitation, and
			// before the event, so the window sees it gone.
			session.friends.invite = null;
			friendEvent(session, "replySent");
			return answer;
		},
		friendRemove: ({ target, charId }, session) => {
			// Only checks that the friend is listed. The entry itself stays until the server
			// confirms the removal with 0x20a.
			if (!friendOf(session, unitNumber(target), unitNumber(charId)))
				throw new Error("Friend tidak lagi berada dalam senarai.");
			return packet("FriendsListRemove", "II", [target, charId]);
		},
	},
};
