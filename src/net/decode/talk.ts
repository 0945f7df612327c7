// NPC dialogs and their pictures, chat, emotes, and the party as the server tells of it.

import type { NewEvent, PartyMember } from "../events";
import { type MapSession, type PacketReader, type PacketReaders, withoutGat } from "../map-session";
import { type Fields, layoutOf } from "../tables";
import { numberAt, signedAt, textAt, textBetween, u32 } from "../wire";

/**
 * Looked up once at load. The numbered packets further down have no layout here and are read at
 * fixed offsets.
 */
const emotion = layoutOf("PACKET_ZC_EMOTION").fields;
const partyHead = layoutOf("PACKET_ZC_GROUP_LIST");
const partyRow = layoutOf("PACKET_ZC_GROUP_LIST_SUB");
const joined = layoutOf("PACKET_ZC_ADD_MEMBER_TO_GROUP").fields;
const invited = layoutOf("PACKET_ZC_PARTY_JOIN_REQ").fields;
const inviteAnswer = layoutOf("PACKET_ZC_PARTY_JOIN_REQ_ACK").fields;
const memberHp = layoutOf("PACKET_ZC_NOTIFY_HP_TO_GROUPM").fields;
const memberPlace = layoutOf("PACKET_ZC_NOTIFY_POSITION_TO_GROUPM").fields;
const left = layoutOf("PACKET_ZC_DELETE_MEMBER_FROM_GROUP").fields;

/**
 * For packets whose text comes last and runs to the end of the packet, with no length of its own.
 */
const rest = (b: Uint8Array, from: number): string => textBetween(b, from, b.length);

function colouredChat(_session: MapSession, b: Uint8Array): NewEvent {
	// Twelve bytes come before the text, so this asks for at least one byte of it, and also makes
	// sure the colour bytes exist.
	if (b.length < 13) throw new Error("Mesej warna server tidak sah.");
	// Bytes 8 to 10 become a CSS colour, so 255, 128, 0 gives #ff8000. Without the padding the 0
	// would be a single digit and the colour would be malformed.
	const color = `#${[b[8]!, b[9]!, b[10]!].map((part) => part.toString(16).padStart(2, "0")).join("")}`;
	return { type: "chat", source: u32(b, 4), system: true, color, text: rest(b, 12) };
}

/** The server sends the player's own words back under the number that its notices have. */
function ownChatOrNotice({ account, name }: MapSession, b: Uint8Array): NewEvent {
	const text = rest(b, 4);
	// The packet has no sender, so the only sign is the player's name with space, colon, space at
	// the very start. The prefix stays in the text; anything else becomes a notice with source 0.
	const own = text.startsWith(`${name} : `);
	return { type: "chat", source: own ? account : 0, system: !own, text };
}

/**
 * The same bytes arrive as two packets, one with plain text and one with choices; menu tells them
 * apart. The NPC's number is at byte 4 here, but at byte 2 in the two makers below.
 */
const dialog =
	(menu: boolean): PacketReader =>
	(_session, b) => ({ type: "dialog", npc: u32(b, 4), text: rest(b, 8), menu });

/**
 * True offers to go on with the dialog, false offers to close it.
 */
const control =
	(next: boolean): PacketReader =>
	(_session, b) => ({ type: "dialogControl", npc: u32(b, 2), next });

/**
 * True asks the player for a number, false for text.
 */
const input =
	(number: boolean): PacketReader =>
	(_session, b) => ({ type: "dialogInput", npc: u32(b, 2), number });

/**
 * Shared by the rows of the full list and by the packet for a single member, whose layouts name
 * these fields alike; from is the start of the row, or 0 for a whole packet. Mind the two flags:
 * leader is true when the field is 0, offline when it is anything but 0.
 */
const member = (b: Uint8Array, fields: Fields, from = 0): PartyMember => ({
	id: numberAt(b, fields.AID, from),
	name: textAt(b, fields.playerName, from),
	map: withoutGat(textAt(b, fields.mapName, from)),
	leader: numberAt(b, fields.leader, from) === 0,
	offline: numberAt(b, fields.offline, from) !== 0,
});

function partyList(_session: MapSession, b: Uint8Array): NewEvent {
	const { size } = partyHead;
	// A head and then whole rows, or nothing is read. If the head had 30 bytes and a row 40,
	// lengths of 30, 70 and 110 would pass and 100 would not. A list with no members is valid.
	if (b.length < size || (b.length - size) % partyRow.size) throw new Error("Senarai party tidak sah.");
	const members: PartyMember[] = [];
	// Row offsets are relative, so the position goes along and the layout's fields are used
	// unchanged.
	for (let at = size; at < b.length; at += partyRow.size) members.push(member(b, partyRow.fields, at));
	return { type: "partyList", name: textAt(b, partyHead.fields.partyName), members };
}

/**
 * No reader here changes the session: each turns its bytes into one event, and keeping the party's
 * or the dialog's state is left to whoever receives it. Result numbers are passed on as they come,
 * without being judged.
 */
export const talkPackets: PacketReaders = {
	"0x2c1": colouredChat,
	"0x8d": (_session, b) => ({ type: "chat", source: u32(b, 4), system: false, text: rest(b, 8) }),
	"0x8e": ownChatOrNotice,
	"0x9a": (_session, b) => ({ type: "chat", source: 0, system: true, text: rest(b, 4) }),
	ZC_EMOTION: (_session, b) => ({
		type: "emote",
		id: numberAt(b, emotion.GID),
		emotion: numberAt(b, emotion.type),
	}),
	"0xb4": dialog(false),
	"0xb7": dialog(true),
	"0x8d6": (_session, b) => ({ type: "dialogClear", npc: u32(b, 2) }),
	"0xb5": control(true),
	"0xb6": control(false),
	"0x142": input(true),
	"0x1d4": input(false),
	partyinfo: partyList,
	// The one member packet that also brings a position, so x and y are added to what member
	// reads. The party's two sharing settings come along with it.
	partymemberinfo: (_session, b) => ({
		type: "partyMember",
		partyName: textAt(b, joined.partyName),
		member: { ...member(b, joined), x: numberAt(b, joined.x), y: numberAt(b, joined.y) },
		pickup: numberAt(b, joined.sharePickup),
		share: numberAt(b, joined.shareLoot),
	}),
	ZC_PARTY_JOIN_REQ: (_session, b) => ({
		type: "partyInvite",
		partyId: numberAt(b, invited.GRID),
		name: textAt(b, invited.groupName),
	}),
	ZC_PARTY_JOIN_REQ_ACK: (_session, b) => ({
		type: "partyInviteResult",
		name: textAt(b, inviteAnswer.characterName),
		result: numberAt(b, inviteAnswer.result),
	}),
	"0xfa": (_session, b) => ({ type: "partyCreated", result: b[2]! }),
	"0x7d8": (_session, b) => ({ type: "partyOptions", exp: u32(b, 2), pickup: b[6]!, share: b[7]! }),
	// Both values are read as signed numbers, unlike the id.
	ZC_NOTIFY_HP_TO_GROUPM: (_session, b) => ({
		type: "partyHp",
		id: numberAt(b, memberHp.AID),
		hp: signedAt(b, memberHp.hp),
		maxHp: signedAt(b, memberHp.maxhp),
	}),
	ZC_NOTIFY_POSITION_TO_GROUPM: (_session, b) => ({
		type: "partyPosition",
		id: numberAt(b, memberPlace.AID),
		x: numberAt(b, memberPlace.xPos),
		y: numberAt(b, memberPlace.yPos),
	}),
	ZC_DELETE_MEMBER_FROM_GROUP: (_session, b) => ({
		type: "partyLeave",
		id: numberAt(b, left.AID),
		result: numberAt(b, left.result),
	}),
	"0x109": (_session, b) => ({ type: "partyChat", source: u32(b, 4), text: rest(b, 8) }),
};
