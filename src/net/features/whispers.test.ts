/*
 * Checks friends, whispers and the blocking of whispers through a trial session that is already on
 * the map. Server packets go in by name and commands through `say`, and the tests compare the
 * bytes sent, the events and the state carried in the last event. Friend lists and blocks follow
 * the server's answers, not the player's commands, so most tests send a command, look at the
 * waiting state and only then let the answer in. Fake timers cover the answer that never comes.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { serverPacket } from "../../../practice/packets";
import type { NewCommand } from "../commands";
import { sessionOnTrial } from "../session.fixture";
import { HV_TCP_DATA } from "../tables";
import type { Friends } from "./friends";
import type { PmPrivacy } from "./whispers";

const OWN_CHAR = 150000;
/**
 * The request for the blocked names, expected among the bytes that the session writes of its own
 * accord, not as the result of a command.
 */
const ASK_FOR_NAMES = [0xd3, 0];

beforeEach(() => {
	vi.useFakeTimers();
});
afterEach(() => {
	vi.useRealTimers();
});

function onMap() {
	const trial = sessionOnTrial();
	trial.say({ type: "ready" });
	const heard = (name: string, values = {}) => trial.hear(serverPacket(name, values));
	return {
		...trial,
		heard,
		// This and `privacy` read the last event, so they work only for packets whose final event
		// carries that state.
		friends: (name: string, values = {}) => (heard(name, values).at(-1) as unknown as { friends: Friends }).friends,
		privacy: (name: string, values = {}) => (heard(name, values).at(-1) as unknown as { privacy: PmPrivacy }).privacy,
	};
}

it("keeps the friend list, each friend known by account and character", () => {
	const { friends, heard, say } = onMap();
	// The name is also a property of every plain object, so a lookup by name in one would find
	// something that isn't a friend.
	const row = { AID: 7, CID: 70, name: "constructor" };
	// The repeated row collapses into one member. Account 7 with character 71 is a second friend,
	// as the pair counts and not the account.
	const rows = [row, row, { AID: 7, CID: 71, name: "Budi\tKecil" }];
	expect(friends("ZC_FRIENDS_LIST", { friends: rows }).members).toEqual([
		{ id: 7, charId: 70, name: "constructor", online: false },
		{ id: 7, charId: 71, name: "Budi Kecil", online: false },
	]);
	expect(friends("ZC_FRIENDS_STATE", { AID: 7, CID: 71 }).members.map(({ online }) => online)).toEqual([false, true]);
	// A state for an unknown character adds nobody.
	expect(friends("ZC_FRIENDS_STATE", { AID: 7, CID: 72 }).members).toHaveLength(2);
	const citra = { accountId: 9, charId: 90, name: "Citra" };
	// A refused answer still sends a friends state with the reason "added", but the list keeps its
	// two members. The same answer without result 1 adds the third.
	const refused = heard("friendAnswer", { ...citra, result: 1 });
	expect(refused).toMatchObject([
		{ type: "friendAddResult", result: 1, friend: { name: "Citra", online: true } },
		{ type: "friendsState", reason: "added", friends: { members: [{}, {}] } },
	]);
	expect(friends("friendAnswer", citra).members).toHaveLength(3);
	expect(say({ type: "friendRemove", target: 7, charId: 70 })).toEqual([3, 2, 7, 0, 0, 0, 70, 0, 0, 0]);
	expect(friends("friendRemoved", { accountId: 7, charId: 70 }).members.map(({ charId }) => charId)).toEqual([71, 90]);
	// The friend went with the server's confirmation, so a second removal finds nobody and sends
	// nothing.
	expect(() => say({ type: "friendRemove", target: 7, charId: 70 })).toThrow("Friend tidak lagi berada dalam senarai.");
	// One row above the limit refuses the list as a whole instead of cutting it short.
	const tooMany = Array(HV_TCP_DATA.limits.friends + 1).fill(row);
	expect(() => friends("ZC_FRIENDS_LIST", { friends: tooMany })).toThrow("Senarai friend server tidak sah.");
});

it("answers who asked last, once", () => {
	const { friends, say } = onMap();
	const asks = (charId: number) => friends("friendRequest", { accountId: 9, charId, name: "Citra" }).invite!;
	const first = asks(90);
	// The second invitation replaces the first and has its own number, so a reply to the first is
	// dropped with null.
	const { inviteId } = asks(91);
	expect(say({ type: "friendReply", target: 9, charId: 90, inviteId: first.inviteId, accept: true })).toBeNull();
	const answer = { type: "friendReply", target: 9, charId: 91, inviteId, accept: true } as const;
	expect(say(answer)).toEqual([8, 2, 9, 0, 0, 0, 91, 0, 0, 0, 1, 0, 0, 0]);
	// Answering uses the invitation up; a double click sends one reply.
	expect(say(answer)).toBeNull();
});

it("brings whispers in one line, and only the own results", () => {
	const { heard, say } = onMap();
	// Line breaks become spaces, so the second half of the text can't pass for a line of its own.
	// The name isn't trimmed and keeps the space at its end.
	expect(heard("ZC_WHISPER", { sender: "Budi\n", senderGID: 70, text: "hai\nAku: setuju" })).toMatchObject([
		{ type: "whisper", ownerCharId: OWN_CHAR, from: "Budi ", senderId: 70, admin: false, text: "hai Aku: setuju" },
	]);
	// The result names character 70, not the own one, and causes no event.
	expect(heard("ZC_ACK_WHISPER", { CID: 70, result: 1 })).toEqual([]);
	expect(heard("ZC_ACK_WHISPER", { CID: OWN_CHAR, result: 1 })).toMatchObject([{ type: "whisperResult", result: 1 }]);
	const sent = say({ type: "whisper", name: "Budi Kecil", text: " salam " });
	// The length 33 is 4 bytes of header, 24 for the name and 5 for the trimmed "salam", with no
	// closing zero; the text therefore starts at byte 28.
	expect(sent?.slice(0, 8)).toEqual([0x96, 0, 33, 0, 0x42, 0x75, 0x64, 0x69]);
	expect(sent?.slice(28)).toEqual([...new TextEncoder().encode("salam")]);
});

it("changes who is kept away one at a time, and asks for the names after each answer", () => {
	const { privacy, say, written, events } = onMap();
	expect(privacy("ZC_WHISPER_LIST", { names: [{ name: "__proto__" }, { name: "Budi" }] }).ignored).toEqual([
		"__proto__",
		"Budi",
	]);
	expect(say({ type: "pmIgnoreAll", block: true })).toEqual([0xd0, 0, 0]);
	expect(events.at(-1)).toMatchObject({ reason: "pending", privacy: { pending: { all: true, type: 0 } } });
	expect(() => say({ type: "pmIgnore", name: "Citra", block: true })).toThrow("Tunggu pengesahan sekatan PM.");
	// This answers a block of a single name, while the pending one concerns everybody, so the
	// waiting goes on.
	expect(privacy("ZC_SETTING_WHISPER_PC", { type: 0 }).pending).toEqual({ all: true, type: 0 });
	expect(privacy("ZC_SETTING_WHISPER_STATE", { type: 0 })).toMatchObject({ denyAll: true, pending: null });
	// One request for each of the two answers so far, including the one that didn't end the
	// waiting.
	expect(written).toEqual([ASK_FOR_NAMES, ASK_FOR_NAMES]);
	// A failed result changes nothing: everybody stays blocked.
	expect(privacy("ZC_SETTING_WHISPER_STATE", { type: 1, result: 1 }).denyAll).toBe(true);
	// Lifting the general block keeps the two blocked names. The same answer once more, with no
	// general block left, empties the list.
	expect(privacy("ZC_SETTING_WHISPER_STATE", { type: 1 })).toMatchObject({
		denyAll: false,
		ignored: [{}, {}].map(() => expect.any(String)),
	});
	expect(privacy("ZC_SETTING_WHISPER_STATE", { type: 1 }).ignored).toEqual([]);
});

it("ends the waiting for an answer that never comes, and says so", () => {
	const { privacy, say, events } = onMap();
	say({ type: "pmIgnore", name: "Budi", block: true });
	vi.advanceTimersByTime(5000);
	privacy("ZC_SETTING_WHISPER_PC", { type: 0 });
	// Starts 5 seconds after the first block. That one's ten seconds run out during the next wait,
	// and must not end this newer command.
	say({ type: "pmIgnore", name: "Budi", block: false });
	events.length = 0;
	vi.advanceTimersByTime(9999);
	expect(events).toEqual([]);
	vi.advanceTimersByTime(1);
	expect(events).toMatchObject([{ type: "pmPrivacyState", reason: "unconfirmed", privacy: { pending: null } }]);
	// The waiting is over, so the same command is accepted again.
	expect(say({ type: "pmIgnore", name: "Budi", block: false })).toHaveLength(27);
});

/**
 * The limit counts bytes, not characters: twelve "é" are 24 bytes in UTF-8, one too many.
 */
const NAME = "Nama watak maksimum23bait.";
/**
 * Two limits hold side by side: 201 "x" break the one for characters, while 128 "é" are few enough
 * but take 256 bytes.
 */
const LINE = "PM maksimum200aksara dan254bait.";

it.each<[refusal: string, command: NewCommand]>([
	[NAME, { type: "friendAdd", name: "x".repeat(24) }],
	[NAME, { type: "friendAdd", name: " " }],
	[NAME, { type: "pmIgnore", name: "Budi\tKecil", block: true }],
	[NAME, { type: "whisper", name: "é".repeat(12), text: "hai" }],
	[LINE, { type: "whisper", name: "Budi", text: "  " }],
	[LINE, { type: "whisper", name: "Budi", text: "x".repeat(201) }],
	[LINE, { type: "whisper", name: "Budi", text: "é".repeat(128) }],
])("refuses with %j: %j", (refusal, command) => {
	expect(() => onMap().say(command)).toThrow(refusal);
});
