/*
 * Runs the quest log through a session on trial: packets made from named values are heard,
 * commands are said, and the events, bytes and stored entries are compared. `journal` gives each
 * test the same start, a log with quests 4 and 9, and the helpers build packets that may lie about
 * their counts. Tokens and serials are expected as exact numbers, so an additional packet in
 * `journal` would shift them. Fake timers run throughout, because a toggle waits a set time for
 * its answer.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { limits, rowBytes, serverPacket, type Values } from "../../../practice/packets";
import type { ServerEvent } from "../events";
import { sessionOnTrial } from "../session.fixture";

const AYU = 150000;

beforeEach(() => {
	vi.useFakeTimers();
});
afterEach(() => {
	vi.useRealTimers();
});

const joined = (rows: Uint8Array[]) => Uint8Array.from(rows.flatMap((row) => [...row]));

/**
 * `head` is spread last, so a test can announce a state or a number of objectives that the rows do
 * not bear out.
 */
const quest = (id: number, objectives: Values[] = [], head: Values = {}) =>
	joined([
		rowBytes("QUEST_HEAD", { id, state: 1, objectives: objectives.length, ...head }),
		...objectives.map((objective) => rowBytes("QUEST_OBJECTIVE", objective)),
	]);

const listOf = (...quests: Uint8Array[]) => serverPacket("questList", { count: quests.length, quests: joined(quests) });

/**
 * `count` can differ from the rows given. The reader wants 143 bytes, 17 before the rows and 42
 * for each, which leaves room for three; a count of 4 would need 185.
 */
const added = (id: number, objectives: Values[], count = objectives.length) =>
	serverPacket("questAdded", {
		id,
		state: 1,
		startTime: 5,
		expireTime: 90,
		objectives: count,
		rows: joined(objectives.map((objective) => rowBytes("NEW_QUEST_OBJECTIVE", objective))),
	});

const JELLIES = { huntId: 70, mobId: 1002, current: 2, total: 5, name: "Poring\n" };

function journal() {
	const trial = sessionOnTrial();
	trial.say({ type: "ready" });
	// Sent as 9, then 4, but kept by rising number: quest 4 gets token 1 and quest 9 token 2. Both
	// have hunt 70, which the progress packets below depend on.
	trial.hear(listOf(quest(9, [JELLIES]), quest(4, [{ ...JELLIES, huntId: 71 }, JELLIES], { state: 0 })));
	const entry = (id: number) => trial.session.quests.entries.get(id);
	// Without a token given, the press names the quest's present one.
	const press = (questId: number, active: boolean, questToken = entry(questId)?.token ?? 0) =>
		trial.say({ type: "questToggle", ownerCharId: AYU, questId, questToken, active });
	return { ...trial, entry, press };
}

const shown = ([event]: ServerEvent[]) => {
	if (event?.type !== "questsState") throw new Error("Nothing was told of the quests.");
	return event;
};

it("tells the whole log after whatever changes in it", () => {
	const { hear, entry } = journal();
	// The list was serial 1 and used tokens 1 and 2, so this quest is told with serial 2 and token
	// 3.
	const more = shown(hear(added(2, [{ huntId: 72, name: "Fabre" }, { huntId: 73 }])));
	expect(more).toMatchObject({ ownerCharId: AYU, reason: "add", questId: 2, serial: 2, ready: true });
	expect(more.entries.map(({ id, token }) => [id, token])).toEqual([
		[2, 3],
		[4, 1],
		[9, 2],
	]);
	expect(more.entries[0]?.objectives).toMatchObject([{ huntId: 72, total: null, name: "Fabre" }, { huntId: 73 }]);
	expect(more.entries[2]).toMatchObject({ state: 1, objectives: [{ ...JELLIES, name: "Poring " }] });
	// Emptying the told entries must not empty the session's log, which is read again below.
	more.entries.length = 0;

	// Only the first row fits. The second names a hunt that quest 9 lacks and the third an unknown
	// quest; both are passed over without an error.
	const rows = [{ questId: 9, huntId: 70, total: 5, current: 3 }, { questId: 9, huntId: 1 }, { questId: 77 }];
	expect(shown(hear(serverPacket("questProgress", { count: 3, rows })))).toMatchObject({
		reason: "progress",
		questId: 0,
	});
	expect([entry(9), entry(4)]).toMatchObject([{ objectives: [{ current: 3 }] }, { objectives: [{}, { current: 2 }] }]);
	// This packet names no quest, so hunt 70 is looked for by rising quest number and found in
	// quest 4 before quest 9.
	const hunt = serverPacket("questHunt", { rows: [{ huntId: 70, mobId: 1031, total: 8, current: 4 }] });
	hear(hunt);
	expect(entry(4)?.objectives[1]).toMatchObject({ mobId: 1031, total: 8, current: 4 });
	expect(hear(serverPacket("questHunt", { rows: [{ huntId: 999 }] }))).toEqual([]);

	expect(shown(hear(serverPacket("questRemoved", { id: 4 })))).toMatchObject({ reason: "delete", questId: 4 });
	// Quest 4 is already deleted. The change of state is still told, but brings no entry back.
	expect(shown(hear(serverPacket("questState", { id: 4, state: 1 })))).toMatchObject({ reason: "state", questId: 4 });
	const [warp, ...after] = hear(serverPacket("warp", { map: "geffen.gat" }));
	const again = after.find(({ type }) => type === "questsState");
	expect([warp?.type, again]).toMatchObject(["warp", { reason: "warp", entries: [{ id: 2 }, { id: 9 }] }]);
	expect(shown(hear(listOf()))).toMatchObject({ reason: "list", entries: [] });
});

// The list is checked to its end before the old log is cleared, and the other readers check before
// they store, so the entries of `journal` must outlast each refusal.
it.each([
	["more quests than it holds", serverPacket("questList", { count: 3, quests: quest(1) }), "Senarai quest tidak sah."],
	["a quest twice", listOf(quest(1), quest(1)), "Quest berulang dalam senarai."],
	["an objective twice", listOf(quest(1, [JELLIES, JELLIES])), "Objektif quest berulang."],
	["fewer objectives than it says", listOf(quest(1, [], { objectives: 1 })), "Objektif quest terpotong."],
	["something left over", listOf(joined([quest(1), Uint8Array.of(0)])), "Baki data quest tidak sah."],
	["a state that there isn't", listOf(quest(1, [], { state: 2 })), "Nilai arahan HV tidak sah."],
	["too many objectives", added(1, [], limits.questObjectives! + 1), "Terlalu banyak objektif quest."],
	["more objectives than fit", added(1, [], 4), "Objektif quest terpotong."],
	["a false count of rows", serverPacket("questProgress", { count: 2, rows: [{}] }), "Progress quest tidak sah."],
])("refuses a packet with %s and keeps the log", (_name, packet, refusal) => {
	const { hear, session } = journal();
	expect(() => hear(packet)).toThrow(refusal);
	expect([...session.quests.entries.keys()]).toEqual([4, 9]);
});

it("switches a quest once for each press", () => {
	const { press, hear, say } = journal();
	expect(press(4, false)).toBeNull();
	expect(press(4, true, 99)).toBeNull();
	expect(say({ type: "questToggle", ownerCharId: 7, questId: 4, questToken: 1, active: true })).toBeNull();
	// The command's number 0x2b6 with its low byte first, then quest 4 in four bytes, then 1 for
	// active.
	expect(press(4, true)).toEqual([0xb6, 2, 4, 0, 0, 0, 1]);
	expect(press(4, true)).toBeNull();
	// At exactly 8000 ms the wait is over, since it blocks only while its end lies ahead of the
	// clock.
	vi.advanceTimersByTime(8000);
	expect(press(4, true)).not.toBeNull();
	hear(serverPacket("questState", { id: 4, state: 1 }));
	// The server's answer renewed the token from 1 to 3, so a press meant for the earlier state is
	// dropped.
	expect(press(4, false, 1)).toBeNull();
	expect(press(4, false)).toEqual([0xb6, 2, 4, 0, 0, 0, 0]);
	expect(() => press(9, "no" as never)).toThrow("Pilihan status quest tidak sah.");
});

it("passes on the marks that there are pictures for", () => {
	const { hear } = journal();
	const mark = { id: 110_000_001, x: 40, y: 51, effect: 1, color: 3 };
	const heard = (values: Values) => hear(serverPacket("questMarker", { ...mark, ...values }));
	expect(heard({})).toMatchObject([{ type: "questNpcMarker", ownerCharId: AYU, ...mark }]);
	expect(heard({ effect: limits.questMarkerNone })).toHaveLength(1);
	// Both limits are counts, so the limit itself is the first value refused.
	for (const wrong of [{ id: 0 }, { effect: limits.questMarkerKinds }, { color: limits.questMarkerColors }])
		expect(heard(wrong)).toEqual([]);
});
