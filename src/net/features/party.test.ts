/*
 * Checks how a session keeps its party: server packets change the members, the options and the
 * invitation, and commands are either written as bytes or refused with a message. Most tests start
 * from a party of two, in which the player's own character leads or doesn't. The last one calls
 * the updating function directly, without a session, on a party that starts empty.
 */
import { expect, it } from "vitest";
import { serverPacket } from "../../../practice/packets";
import type { NewCommand } from "../commands";
import { sessionOnTrial } from "../session.fixture";
import { followParty, noParty, type Party } from "./party";

const OWN = 2000001;
const AYU = { AID: OWN, playerName: "Ayu", mapName: "dovezave.gat" };
const BUDI = { AID: 7, playerName: "Budi Kecil", mapName: "meadow01.gat", leader: 1 };

/**
 * On the wire a `leader` of 0 marks the leader and 1 everyone else, hence the reversed choice
 * below.
 */
function inParty(leads = true) {
	const trial = sessionOnTrial();
	trial.say({ type: "ready" });
	// Returns only the first event that a packet causes, which is where these tests expect the
	// party.
	const heard = (name: string, values = {}) => trial.hear(serverPacket(name, values))[0] as unknown as { party: Party };
	const list = [
		{ ...AYU, leader: leads ? 0 : 1 },
		{ ...BUDI, leader: leads ? 1 : 0 },
	];
	heard("partyinfo", { partyName: "Kawan", members: list });
	return { ...trial, heard, list };
}

it("keeps what it knows of members who stay, and hands out copies", () => {
	const { session, heard, list } = inParty();
	// Health and position come in packets of their own and aren't in the member list. Budi must
	// keep them when the next list names him again, while the values for 99, who is no member, are
	// ignored.
	heard("ZC_NOTIFY_HP_TO_GROUPM", { AID: 7, hp: 40, maxhp: 90 });
	heard("ZC_NOTIFY_POSITION_TO_GROUPM", { AID: 7, xPos: 3, yPos: 4 });
	heard("ZC_NOTIFY_HP_TO_GROUPM", { AID: 99, hp: 1, maxhp: 1 });
	const { party } = heard("partyinfo", { partyName: "Kawan\nBaru", members: [list[1]] });
	expect(party).toMatchObject({
		name: "Kawan Baru",
		members: [{ id: 7, map: "meadow01", hp: 40, maxHp: 90, x: 3, y: 4 }],
	});
	// Changing the event's copy mustn't reach the session's own party.
	party.members[0]!.name = "Someone else";
	expect(session.party.members[0]!.name).toBe("Budi Kecil");
	expect(heard("partyOptions", { exp: 1, pickup: 1 }).party).toMatchObject({ exp: 1, pickup: 1 });
	// An `exp` of 2 isn't taken over, so the earlier 1 stays. `pickup` is left out, which reads as
	// 0.
	expect(heard("partyOptions", { exp: 2, share: 1 }).party).toMatchObject({ exp: 1, pickup: 0, share: 1 });
	// The list before held only Budi, so Ayu has to be added again before she can be made leader.
	heard("partymemberinfo", { ...AYU, leader: 1, partyName: "Kawan", sharePickup: 1 });
	expect(heard("partyLeaderChanged", { prev_leader_aid: 7, new_leader_aid: OWN }).party.members).toMatchObject([
		{ id: 7, leader: false },
		{ id: OWN, leader: true },
	]);
	// When another member goes, only that member is removed. When the player's own character goes,
	// the whole party is emptied.
	expect(heard("ZC_DELETE_MEMBER_FROM_GROUP", { AID: 7 }).party.members).toHaveLength(1);
	expect(heard("ZC_DELETE_MEMBER_FROM_GROUP", { AID: OWN }).party).toEqual(noParty());
});

it("answers the invitation that is meant, once, and none of the last map", () => {
	const { session, events, say, hear } = sessionOnTrial();
	say({ type: "ready" });
	const invite = () =>
		hear(serverPacket("ZC_PARTY_JOIN_REQ", { GRID: 5, groupName: "Kawan" }))[0] as never as Party["invite"];
	// Both invitations are for party 5, so the party's id can't tell them apart. Only `inviteId`
	// shows that the first has been replaced, and its answer is dropped.
	const first = invite()!;
	const second = invite()!;
	expect(second.inviteId).not.toBe(first.inviteId);
	const answer = (inviteId: number) => say({ type: "partyReply", partyId: 5, inviteId, accept: true });
	expect(answer(first.inviteId)).toBeNull();
	// After the packet's id come the party's id in four bytes, lowest first, and 1 for yes.
	expect(answer(second.inviteId)).toEqual([0xc7, 2, 5, 0, 0, 0, 1]);
	expect(events.at(-1)).toMatchObject({ type: "partyReplySent", accept: true, party: { invite: null } });
	expect(answer(second.inviteId)).toBeNull();
	invite();
	hear(serverPacket("warp", { map: "meadow01.gat" }));
	expect(session.party.invite).toBeNull();
});

// Without a third entry the player leads. Names may take 23 bytes, and twelve "é" take 24; 124 of
// them are 248 bytes of chat, so counting characters wouldn't be enough. Target 8 is in nobody's
// party here.
it.each<[refusal: string, command: NewCommand, leads?: boolean]>([
	["Kau sudah ada party.", { type: "partyCreate", name: "Baru" }],
	["Hanya leader party boleh buat tindakan ini.", { type: "partyInvite", name: "Citra" }, false],
	[
		"Hanya leader party boleh buat tindakan ini.",
		{ type: "partyOptions", exp: true, pickup: true, share: true },
		false,
	],
	["Teks maksimum 23 bait.", { type: "partyInvite", name: "é".repeat(12) }],
	["Teks maksimum 23 bait.", { type: "partyInvite", name: "  " }],
	["Pilih ahli party lain.", { type: "partyKick", target: OWN }],
	["Pilih ahli party lain.", { type: "partyLeader", target: 8 }],
	["Nilai arahan HV tidak sah.", { type: "partyInviteId", target: 0 }],
	["Mesej sosial terlalu panjang.", { type: "partyChat", text: " " }],
	["Mesej sosial terlalu panjang.", { type: "partyChat", text: "x".repeat(201) }],
	["Mesej sosial terlalu panjang.", { type: "partyChat", text: "é".repeat(124) }],
])("refuses with %j: %j", (refusal, command, leads) => {
	expect(() => inParty(leads).say(command)).toThrow(refusal);
});

it("writes what the leader asks for", () => {
	const { say, heard, list } = inParty();
	// `exp` fills four bytes, while `pickup` and `share` take one each at the end.
	expect(say({ type: "partyOptions", exp: true, pickup: false, share: true })).toEqual([0xd7, 7, 1, 0, 0, 0, 0, 1]);
	expect(say({ type: "partyLeader", target: 7 })).toEqual([0xda, 7, 7, 0, 0, 0]);
	// The spaces around the text are trimmed and the speaker's name is put in front. "Ayu : hai"
	// with its zero byte is 10 bytes, and 4 for id and length make 14.
	expect(say({ type: "partyChat", text: " hai " })).toEqual([8, 1, 14, 0, ...new TextEncoder().encode("Ayu : hai\0")]);
	// A name of 24 bytes that aren't valid UTF-8 and have no closing zero. The kick must still
	// come to 30 bytes: 2 for the id, 4 for the account and 24 for the name.
	heard("partyinfo", {
		members: [list[0], { ...list[1], playerName: Uint8Array.from({ length: 24 }, () => 0xff), offline: 1 }],
	});
	expect(say({ type: "partyKick", target: 7 })).toHaveLength(30);
	expect(() => say({ type: "partyLeader", target: 7 })).toThrow("Leader baharu mesti online.");
	heard("ZC_DELETE_MEMBER_FROM_GROUP", { AID: OWN });
	expect(() => say({ type: "partyLeave" })).toThrow("Kau belum menyertai party.");
	expect(say({ type: "partyCreate", name: "Baru", share: true })?.slice(-3)).toEqual([0, 0, 1]);
});

// A change of leader among no members alters nothing, and an invitation is kept although there is
// no party yet.
it("follows a stream that tells no whole party by the same rules", () => {
	const party = noParty();
	followParty(party, { type: "partyLeader", previous: 1, id: 2 }, OWN);
	followParty(party, { type: "partyInvite", partyId: 5, name: "Kawan", inviteId: 1 }, OWN);
	expect(party).toEqual({ ...noParty(), invite: { partyId: 5, name: "Kawan", inviteId: 1 } });
});
