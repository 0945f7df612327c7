/*
 * Tests the party feature from outside: server events go in through `hear`, button presses and
 * typed answers through the window fixture, and what comes out is read from the drawn parts, the
 * popups and the commands caught in `sent`. Before each test the world, the network stub and the
 * fake timers are set up afresh. A test that needs members calls `told` before it looks at the
 * window.
 */
import { beforeEach, expect, it, vi } from "vitest";
import type { Gameplay } from "../../game/gameplay";
import { quietWorld } from "../../game/quiet-world.fixture";
import type { NewCommand } from "../../net/commands";
import type { NewEvent } from "../../net/events";
import { noParty, type Party } from "../../net/features/party";
import { leave, part, press, says, sheet, typed } from "../../panels/window.fixture";
import { installParty } from "./install";

vi.mock("../../panels/window", () => import("../../panels/window.fixture"));

const OWN = 7;
const member = (id: number, name: string, more: object = {}) => ({
	id,
	name,
	map: "dovezave",
	leader: false,
	offline: false,
	...more,
});
/**
 * The own row says HP 3 / 9 here while the character has 40 / 50, so a test can tell which of the
 * two is shown. `told` hands out a clone, so a change of leader in one test can't reach the next.
 */
const PARTY: Party = {
	...noParty(),
	name: "Pelita",
	exp: 1,
	members: [
		member(OWN, "Ayu", { leader: true, hp: 3, maxHp: 9 }),
		member(8, "Budi", { hp: 20, maxHp: 30 }),
		member(9, "Citra", { offline: true }),
	],
};
const INVITE = { partyId: 5, name: "Suluh", inviteId: 1 };

let game: Gameplay;
let sent: NewCommand[];

const hear = (event: NewEvent): void => game.receiveServerEvent({ generation: 1, ...event } as never);
const toasts = (): string[] => vi.mocked(game.spawnNotificationPopup).mock.calls.map(([words]) => words);
/** Something in the window that the party has told. */
const told = (party: Partial<Party> = {}): void =>
	hear({ type: "partyOptions", exp: 1, pickup: 0, share: 0, party: { ...structuredClone(PARTY), ...party } });

beforeEach(() => {
	vi.useFakeTimers();
	// The fixture's array is emptied in place, since an imported binding can't be assigned; an
	// answer left over would reach the next test.
	typed.length = 0;
	sent = [];
	vi.stubGlobal("HV_TCP", { active: () => true });
	vi.stubGlobal("HV_GameNetwork", {
		recovering: false,
		generation: 1,
		send: (command: NewCommand) => sent.push(command),
	});
	game = quietWorld(installParty);
	// The own account is the id of the first member, which is how `ownMember` finds Ayu and sees
	// that she leads.
	Object.assign(game, { serverOnline: true, isLoaded: true, serverGeneration: 1, charAccountId: OWN });
	Object.assign(game, { charHp: 40, charMaxHp: 50 });
});

it("shows the members, with what one knows better oneself", () => {
	told();
	game.showPartyWindow();
	expect(sheet().title).toBe("PARTY: Pelita");
	// Ayu's numbers come from the character, not from the party. Citra has no `hp`, hence the
	// dashes, and being offline hides her map.
	expect(says("partyMember")).toEqual([
		"Leader  Ayu  dovezave: HP 40 / 50",
		"Budi  dovezave: HP 20 / 30",
		"Citra  OFFLINE: HP --",
	]);
	expect(["partyExp", "partyPickup", "partyLoot"].map(says)).toEqual(["EXP: Share", "Pickup: Self", "Loot: Self"]);
});

it("shows an invitation above the storage, which stays open", () => {
	game.addFeature({ windows: { serverCommerce: {} } });
	const storage = { isVisible: true };
	Object.assign(game, { serverCommerce: storage });
	hear({ type: "partyInvite", ...INVITE, party: { ...noParty(), invite: INVITE } });
	expect([says("partyInvitation"), storage.isVisible]).toEqual(["Jemputan party: Suluh", true]);
});

it("changes one way of sharing and keeps the others, one change at a time", () => {
	told();
	game.showPartyWindow();
	// The first press leaves a change under way, so the second sends nothing.
	press("partyPickup", "partyLoot");
	// All three settings go out: pickup turns from 0 to true, while exp 1 and share 0 go along as
	// they were.
	expect(sent).toEqual([{ type: "partyOptions", exp: true, pickup: true, share: false }]);
	typed.push("Hai semua");
	// Chat isn't a change: its button asks `socialReady`, so it works while the options still wait
	// for their answer.
	press("partyChat");
	expect(sent.at(-1)).toEqual({ type: "partyChat", text: "Hai semua" });
	// An exp of 2 is a refusal: it raises the toast and leaves the known 1 in place, while pickup
	// 1 is taken over.
	hear({ type: "partyOptions", exp: 2, pickup: 1, share: 0 });
	expect([says("partyExp"), says("partyPickup"), toasts()]).toEqual([
		"EXP: Share",
		"Pickup: Party",
		["EXP Share ditolak: semak beza level ahli."],
	]);
});

it("lets a leader send away and hand over, after a question", () => {
	told();
	game.showPartyWindow();
	expect(says("partyHint")).toContain("leader");
	// The first row is one's own, which brings up no buttons about a member.
	press("partyMember0");
	expect(part("partyKick")).toBeUndefined();
	press("partyMember2");
	expect(part("partyHandOver")).toMatchObject({ enabled: false });
	press("partyMember1", "partyKick");
	expect(says("partyQuestion")).toBe("Keluarkan ahli daripada party?\nBudi");
	// The no drops the question but keeps Budi chosen, so the button to hand over is there again.
	// Only the second question gets a yes.
	press("partyNo", "partyHandOver", "partyYes");
	expect(sent).toEqual([{ type: "partyLeader", target: 8, name: "Budi" }]);
	hear({ type: "partyLeader", previous: OWN, id: 8 });
	expect([part("partyInvite"), part("partyKick")]).toMatchObject([{ enabled: false }, undefined]);
	press("partyLeave");
	// Going out of the window drops the question too, so it isn't waiting on the next opening.
	leave();
	game.showPartyWindow();
	expect(part("partyYes")).toBeUndefined();
});

it("shows an invitation at once, but not over a talk, and answers it once", () => {
	game.addFeature({ windows: { serverDialog: { place: "stays" } } });
	// A visible dialog that stays in place keeps the window shut. The same event, heard again once
	// the dialog is gone, opens it.
	game.serverDialog = { isVisible: true } as never;
	hear({ type: "partyInvite", ...INVITE });
	expect([game.partyWindow, toasts()]).toEqual([null, ["Tutup panel semasa dahulu. Jemputan party disimpan."]]);
	game.serverDialog = null;
	hear({ type: "partyInvite", ...INVITE });
	expect(says("partyInvitation")).toBe("Jemputan party: Suluh");
	press("partyAccept", "partyDecline");
	expect(sent).toEqual([{ type: "partyReply", partyId: 5, inviteId: 1, accept: true }]);
	hear({ type: "partyReplySent", accept: true, inviteId: 1 });
	expect(part("partyCreate")).toMatchObject({ enabled: true });
});

it("hears what is typed, one change at a time", () => {
	// The invitation is dropped because the new party is still unconfirmed; chat doesn't wait for
	// that. Both spaces before the party's name are cut off.
	for (const line of ["/party  Malam Ini", "/invite Budi", "/p hai"]) game.sendChatMessage(line);
	expect(sent).toEqual([
		{ type: "partyCreate", name: "Malam Ini" },
		{ type: "partyChat", text: "hai" },
	]);
	hear({ type: "partyCreated", result: 1 });
	told();
	// The command only raises the question; nothing goes out until the yes.
	game.sendChatMessage("/leaveparty");
	press("partyYes");
	expect(sent.at(-1)).toEqual({ type: "partyLeave" });
	hear({ type: "partyLeave", id: OWN, result: 0 });
	expect([sheet().title, says("partyCreate")]).toEqual(["PARTY", "Buat party"]);
	// Gives a timer left running the time to complain. The own `partyLeave` has settled the
	// change, so this toast may not come.
	vi.advanceTimersByTime(8000);
	expect(toasts()).not.toContain("Belum ada pengesahan party. Semak ahli sebelum cuba lagi.");
});

it.each([
	[2, "Budi: Jemputan diterima"],
	[6, "Budi: Jemputan gagal"],
])("tells what became of an invitation: %i", (result, words) => {
	hear({ type: "partyInviteResult", name: "Budi", result });
	expect(toasts()).toEqual([words]);
});
