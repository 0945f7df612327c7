/*
 * Drives a trial session with server packets and window commands, then checks the family events,
 * the packets written back and the refusals. The three builders stack: a party at home, then
 * either an invitation from two parents in sight or a possible child with the skills needed to ask
 * for one. Helpers are passed on from builder to builder, so all of them act on one session. Time
 * is faked around each test, and since expiry is only noticed when a command arrives, a test
 * advances the clock first and then sends a tick.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { serverPacket } from "../../../../practice/packets";
import type { MapCharacter } from "../../map-session";
import { sessionOnTrial } from "../../session.fixture";
import type { Family } from "./state";

const OWN = 2000001;
const OWN_CHAR = 150000;
const LATCH = 7;
const LADLE = 8;
const LITTLE = 9;
const MERCHANT = 5;
const BABY_MERCHANT = 4028;
const ME = { ownerCharId: OWN_CHAR };

beforeEach(() => {
	vi.useFakeTimers();
});
afterEach(() => {
	vi.useRealTimers();
});

/**
 * Class 5 may be adopted and level 70 is just enough for a parent, so the same defaults serve both
 * sides; tests override what they need.
 */
function atHome(character: Partial<MapCharacter> = {}) {
	const trial = sessionOnTrial({ class: MERCHANT, baseLv: 70, ...character });
	// A retired invitation is answered with a refusal only if the session is accepted, so without
	// this the checks of `written` would find nothing.
	trial.session.accepted = true;
	trial.say({ type: "ready" });
	/** Why the family was told anew, and other news of it. */
	const reasons = (name: string, values = {}) =>
		trial
			.hear(serverPacket(name, values))
			.filter(({ type }) => type.startsWith("family"))
			.map((event) => ("reason" in event ? event.reason : event.type));
	// The character number is ten times the account's: unit 9 is character 90, which the test of
	// relatives relies on.
	const seen = (AID: number, more = {}) =>
		reasons("idle_unitType", { AID, GID: AID * 10, name: `P${AID}`, job: MERCHANT, ...more });
	// A tick first ends what has expired and tells that, then tells the snapshot. The last event
	// is therefore the one to read.
	const now = (): Family => {
		trial.say({ type: "familyTick", ...ME });
		return (trial.events.at(-1) as unknown as { family: Family }).family;
	};
	// All four are in the party from the start, so seeing one of them in a fitting class makes a
	// candidate at once.
	const members = [OWN, LATCH, LADLE, LITTLE].map((AID) => ({ AID, playerName: `P${AID}` }));
	trial.hear(serverPacket("partyinfo", { partyName: "Rumah", members }));
	return { ...trial, reasons, seen, now };
}

function asked() {
	const trial = atHome();
	// Both must be in sight before the invitation comes, because it stores their tokens at that
	// moment and accepting compares them. Class 7 can't be adopted, so neither becomes a
	// candidate.
	for (const parent of [LATCH, LADLE]) trial.seen(parent, { job: 7 });
	expect(trial.reasons("adoptionInvite", { parent1: LATCH, parent2: LADLE, name: "Latch" })).toEqual(["invite"]);
	// Once the invitation is gone the number sent is 0, which matches nothing, and the reply gives
	// null.
	const reply = (accept: boolean) =>
		trial.say({ type: "familyReply", ...ME, inviteId: trial.now().invite?.inviteId ?? 0, accept });
	return { ...trial, reply };
}
/**
 * The packet number 0x1f7, low byte first, then three 32-bit numbers: both parents and 1 for yes
 * or 0 for no.
 */
const answer = (accept: number) => [0xf7, 1, LATCH, 0, 0, 0, LADLE, 0, 0, 0, accept, 0, 0, 0];

function asParent() {
	const trial = atHome({ class: 7 });
	trial.seen(LITTLE);
	const skills = [334, 335, 336].map((id) => ({ id, level: 1 }));
	trial.hear(serverPacket("skillList", { skills }));
	// Reading the default child sends a tick, which also expires things. A separate `target` lets
	// a test pair one candidate's character and token with another unit.
	const adopt = (child = trial.now().candidates[0]!, target = child.id) =>
		trial.say({ type: "familyAdopt", ...ME, target, charId: child.charId, candidateToken: child.token });
	return { ...trial, adopt };
}

it("tells of candidates only when others can be chosen than before", () => {
	const { seen, reasons, now } = atHome();
	expect(seen(LITTLE)).toEqual(["candidates"]);
	// Unit 50 is a stranger, so coming and going is silent until the next line puts it in the
	// party.
	expect([seen(50), reasons("vanish", { id: 50 }), seen(50)]).toEqual([[], [], []]);
	expect(reasons("partymemberinfo", { AID: 50, playerName: "P50" })).toEqual(["candidates"]);
	expect(reasons("ZC_DELETE_MEMBER_FROM_GROUP", { AID: 50 })).toEqual(["candidates"]);
	reasons("vanish", { id: 50 });
	const [first] = now().candidates;
	// Nothing to tell: the same player unchanged, a class that can't be adopted, a unit that is no
	// player, and oneself.
	expect([seen(LITTLE), seen(LATCH, { job: 7 }), seen(51, { objecttype: 5 }), seen(OWN)]).toEqual([[], [], [], []]);
	expect(now().candidates).toEqual([first]);
	// Reason 1 is a death: the player stays known as dead, so the revival brings back the same
	// token.
	expect(reasons("vanish", { id: LITTLE, reason: 1 })).toEqual(["candidates"]);
	expect(reasons("revive", { id: LITTLE })).toEqual(["candidates"]);
	expect(now().candidates).toEqual([first]);
	// Without a death the player is forgotten, and coming into sight again gives a new token.
	reasons("vanish", { id: LITTLE });
	expect(reasons("vanish", { id: LATCH })).toEqual([]);
	seen(LITTLE);
	expect(now().candidates[0]!.token).not.toBe(first!.token);
});

it("lets a child accept while both parents stand there, and says when that changes", () => {
	const { reasons, reply, now, seen, say } = asked();
	// The packet names only the first parent; the second name comes from the player in sight.
	expect(now().invite).toMatchObject({ canAccept: true, parents: [{ name: "Latch" }, { name: `P${LADLE}` }] });
	// The same two parents asking again leave the invitation, its number and its expiry as they
	// were.
	expect(reasons("adoptionInvite", { parent1: LATCH, parent2: LADLE })).toEqual([]);
	// State 1 is a dead parent. No candidate changes here; the event comes because accepting is no
	// longer possible.
	expect(seen(LADLE, { job: 7, state: 1 })).toEqual(["candidates"]);
	expect(() => reply(true)).toThrow("Tutup transaksi; kedua-dua ibu bapa mesti berada dalam party");
	// Same character and class keep the token, so the parent standing up again counts as the one
	// who asked.
	seen(LADLE, { job: 7 });
	reasons("storageCount", { count: 1, maximum: 9 });
	expect(() => reply(true)).toThrow("Tutup transaksi;");
	reasons("storageClosed");
	expect(reply(true)).toEqual(answer(1));
	expect(reply(true)).toBeNull();
	expect(now().pending).toMatchObject({ kind: "reply" });
	// After accepting, it is the own change to a baby class that confirms the adoption.
	expect(reasons("look", { id: OWN, value: BABY_MERCHANT })).toEqual(["familyAdopted", "adopted"]);
	expect(() => say({ type: "familyTick", ownerCharId: 3 })).toThrow("Watak keluarga sudah berubah.");
});

// Each row ends the invitation in another way. Death is reported twice, by the HP stat and by the
// own unit vanishing, yet the second report finds nothing left to end.
it.each<[reason: string, ends: (trial: ReturnType<typeof asked>) => unknown[]]>([
	["death", ({ reasons }) => [...reasons("stat", { stat: 5, value: 0 }), ...reasons("vanish", { id: OWN, reason: 1 })]],
	["warp", ({ reasons }) => reasons("warp", { map: "geffen.gat" })],
	["actor-unavailable", ({ reasons }) => reasons("vanish", { id: LATCH })],
	["party-changed", ({ reasons }) => reasons("ZC_DELETE_MEMBER_FROM_GROUP", { AID: LADLE })],
])("refuses for the player when an invitation ends by %s, and tells it once", (reason, ends) => {
	const trial = asked();
	expect(ends(trial)).toEqual([reason]);
	expect(trial.written).toEqual([answer(0)]);
});

it("lets an invitation run out after a minute", () => {
	const { now, written, events, reply } = asked();
	// One millisecond before the limit the invitation still stands; at exactly 60,000 it is over.
	vi.advanceTimersByTime(59_999);
	expect(now().invite).not.toBeNull();
	vi.advanceTimersByTime(1);
	// Cleared so that the next tick's events stand alone: the ending first, then the snapshot.
	events.length = 0;
	expect(now().invite).toBeNull();
	expect(events).toMatchObject([{ reason: "expired" }, { reason: "snapshot" }]);
	expect([written, reply(true)]).toEqual([[answer(0)], null]);
});

it("tells nobody of adoptions who dies or travels without one", () => {
	const { reasons } = atHome();
	expect(reasons("stat", { stat: 5, value: 0 })).toEqual([]);
	expect(reasons("vanish", { id: OWN, reason: 1 })).toEqual([]);
	expect(reasons("warp", { map: "geffen.gat" })).toEqual([]);
});

it("hears that the child that was asked has said yes", () => {
	const { adopt, reasons, now } = asParent();
	expect(adopt()).toEqual([0xf9, 1, LITTLE, 0, 0, 0]);
	// The candidate is still listed while the question is open, so it is the pending request that
	// refuses this one.
	expect(() => adopt()).toThrow("Tutup transaksi atau tunggu permintaan keluarga sedia ada.");
	expect(now().pending).toMatchObject({ kind: "request", target: LITTLE });
	expect(reasons("look", { id: LITTLE, value: BABY_MERCHANT })).toEqual(["familyAdopted", "adopted"]);
	// The baby class isn't among those that can be adopted, so the new child leaves the
	// candidates.
	expect(now()).toMatchObject({ pending: null, candidates: [] });
});

it("ends the question with the server's refusal, or when nobody answers", () => {
	const { adopt, hear, now, events, reasons } = asParent();
	adopt();
	expect(hear(serverPacket("adoptionRefused", { code: 2 }))).toMatchObject([
		{ type: "familyDenied", result: 2 },
		{ reason: "denied", family: { pending: null } },
	]);
	// The refusal has cleared the pending request, so asking again works at once.
	adopt();
	vi.advanceTimersByTime(10_000);
	events.length = 0;
	now();
	expect(events).toMatchObject([{ reason: "unconfirmed" }, { reason: "snapshot" }]);
	adopt();
	// The ended request is told once, without a second event for the shorter list of candidates.
	expect(reasons("vanish", { id: LITTLE })).toEqual(["candidate-unavailable"]);
});

// Each row breaks one condition for asking. The text need only be part of the message thrown.
it.each<[refusal: string, change: (trial: ReturnType<typeof asParent>) => unknown, target?: number]>([
	["Ibu bapa mesti mencapai level70", ({ reasons }) => reasons("stat", { stat: 11, value: 69 })],
	["Calon anak sudah berubah", ({ seen }) => seen(LITTLE, { job: 7 })],
	["Calon anak sudah berubah", () => {}, OWN],
	["Pemain ini sudah", ({ session }) => session.learnFamily({ child: { charId: "90", name: "P9" } })],
	["Calon anak mesti berada", ({ reasons }) => reasons("ZC_DELETE_MEMBER_FROM_GROUP", { AID: LITTLE })],
	["Pakai wedding ring;", ({ reasons }) => reasons("skillRemoved", { id: 335 })],
])("refuses to ask for a child: %s", (refusal, change, target) => {
	const trial = asParent();
	// Taken before the change, as a window would still show it. Reading it afterwards could find
	// no candidate at all.
	const [shown] = trial.now().candidates;
	change(trial);
	expect(() => trial.adopt(shown, target)).toThrow(refusal);
});

it("keeps what the gateway tells of the family, whatever it brings", () => {
	const { session, now } = atHome({ family: { partner: { charId: 80, name: "Ladle\n" }, child: null } });
	expect(now().relations).toEqual({ partner: { charId: 80, name: "Ladle " } });
	// Text, numbers, lists and rows without a character number must yield no relatives instead of
	// throwing.
	for (const odd of ["x", 5, [], { partner: 3, child: {} }]) session.learnFamily(odd);
	expect(now().relations).toEqual({});
});
