// The party as the server tells of it.

import { type PacketReader, type ProtocolFeature, reading } from "../protocol";
import type { Fields, Layout } from "../tables";
import { numberAt, signedAt, textAt, textFrom, u32, withoutGat } from "../wire";

interface PartyMember {
	/** The account's number. */
	id: number;
	name: string;
	/** Without ".gat". */
	map: string;
	leader: boolean;
	offline: boolean;
}

declare module "../events" {
	interface ServerEvents {
		partyList: { name: string; members: PartyMember[] };
		partyMember: {
			partyName: string;
			member: PartyMember & { x: number; y: number };
			pickup: number;
			share: number;
		};
		partyInvite: { partyId: number; name: string };
		partyInviteResult: { name: string; result: number };
		partyCreated: { result: number };
		partyOptions: { exp: number; pickup: number; share: number };
		partyHp: { id: number; hp: number; maxHp: number };
		partyPosition: { id: number; x: number; y: number };
		partyLeave: { id: number; result: number };
		partyChat: { source: number; text: string };
	}
}

const memberAt = (b: Uint8Array, fields: Fields, from = 0): PartyMember => ({
	id: numberAt(b, fields.AID, from),
	name: textAt(b, fields.playerName, from),
	map: withoutGat(textAt(b, fields.mapName, from)),
	leader: numberAt(b, fields.leader, from) === 0,
	offline: numberAt(b, fields.offline, from) !== 0,
});

const list =
	(head: Layout, row: Layout): PacketReader =>
	(_session, b) => {
		if (b.length < head.size || (b.length - head.size) % row.size) throw new Error("Senarai party tidak sah.");
		const members: PartyMember[] = [];
		for (let at = head.size; at < b.length; at += row.size) members.push(memberAt(b, row.fields, at));
		return { type: "partyList", name: textAt(b, head.fields.partyName), members };
	};

export const party: ProtocolFeature = {
	reads: {
		partyinfo: reading(["PACKET_ZC_GROUP_LIST", "PACKET_ZC_GROUP_LIST_SUB"], list),
		partymemberinfo: reading(["PACKET_ZC_ADD_MEMBER_TO_GROUP"], ({ fields: joined }) => (_session, b) => ({
			type: "partyMember",
			partyName: textAt(b, joined.partyName),
			member: { ...memberAt(b, joined), x: numberAt(b, joined.x), y: numberAt(b, joined.y) },
			pickup: numberAt(b, joined.sharePickup),
			share: numberAt(b, joined.shareLoot),
		})),
		ZC_PARTY_JOIN_REQ: reading(["PACKET_ZC_PARTY_JOIN_REQ"], ({ fields }) => (_session, b) => ({
			type: "partyInvite",
			partyId: numberAt(b, fields.GRID),
			name: textAt(b, fields.groupName),
		})),
		ZC_PARTY_JOIN_REQ_ACK: reading(["PACKET_ZC_PARTY_JOIN_REQ_ACK"], ({ fields }) => (_session, b) => ({
			type: "partyInviteResult",
			name: textAt(b, fields.characterName),
			result: numberAt(b, fields.result),
		})),
		"0xfa": (_session, b) => ({ type: "partyCreated", result: b[2]! }),
		"0x7d8": (_session, b) => ({ type: "partyOptions", exp: u32(b, 2), pickup: b[6]!, share: b[7]! }),
		ZC_NOTIFY_HP_TO_GROUPM: reading(["PACKET_ZC_NOTIFY_HP_TO_GROUPM"], ({ fields }) => (_session, b) => ({
			type: "partyHp",
			id: numberAt(b, fields.AID),
			hp: signedAt(b, fields.hp),
			maxHp: signedAt(b, fields.maxhp),
		})),
		ZC_NOTIFY_POSITION_TO_GROUPM: reading(["PACKET_ZC_NOTIFY_POSITION_TO_GROUPM"], ({ fields }) => (_session, b) => ({
			type: "partyPosition",
			id: numberAt(b, fields.AID),
			x: numberAt(b, fields.xPos),
			y: numberAt(b, fields.yPos),
		})),
		ZC_DELETE_MEMBER_FROM_GROUP: reading(["PACKET_ZC_DELETE_MEMBER_FROM_GROUP"], ({ fields }) => (_session, b) => ({
			type: "partyLeave",
			id: numberAt(b, fields.AID),
			result: numberAt(b, fields.result),
		})),
		"0x109": (_session, b) => ({ type: "partyChat", source: u32(b, 4), text: textFrom(b, 8) }),
	},
};
