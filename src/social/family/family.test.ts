/*
 * Plays the session's side of an adoption against the installed family window and checks three
 * things: the commands sent, the notices shown and the words in the window. The set-up before each
 * test fixes the clock at 1000 and collects commands in sent and scheduled tasks in later, so that
 * nothing runs by itself. Tests speak as the session through tell and hear, and act as the player
 * through press, chat or an action. A test that needs a reminder to fire calls it out of later by
 * hand.
 */
import { beforeEach, expect, it, vi } from "vitest";
import type { Gameplay } from "../../game/gameplay";
import { quietWorld } from "../../game/quiet-world.fixture";
import type { NewCommand } from "../../net/commands";
import type { NewEvent } from "../../net/events";
import type { Candidate, Family } from "../../net/features/family/state";
import type { Button } from "../../panels/parts";
import { part, press, says } from "../../panels/window.fixture";
import { runClock } from "../../shell/clock";
import { installFamilyWindow } from "./install";

// The fixture takes the place of the real window module, which lets part, press and says reach
// what the window holds.
vi.mock("../../panels/window", () => import("../../panels/window.fixture"));

let game: Gameplay;
let sent: NewCommand[];
let later: [act: () => void, due: number][];

/**
 * Stamps each event with generation 1, the same that the game and the network are given in the
 * set-up.
 */
const hear = (event: NewEvent): void => game.receiveServerEvent({ generation: 1, ...event } as never);
const toasts = (): string[] => vi.mocked(game.spawnNotificationPopup).mock.calls.map(([words]) => words);

const child = (id: number, more: Partial<Candidate> = {}): Candidate => ({
	id,
	charId: id * 10,
	name: `Anak ${id}`,
	class: 5,
	dead: false,
	token: id,
	...more,
});
/**
 * The second parent has no name, for which the window is to say "Pasangan".
 */
const PARENTS = [
	{ id: 7, token: 1, name: "Latch" },
	{ id: 8, token: 2, name: "" },
];
/**
 * With the clock at 1000 this leaves 60 seconds to answer.
 */
const INVITE = { inviteId: 3, expires: 61_000, parents: PARENTS, canAccept: false };

const tell = (
	reason: (NewEvent<"familyState"> & { type: "familyState" })["reason"],
	more: Partial<Family> = {},
): void =>
	hear({
		type: "familyState",
		ownerCharId: 1,
		reason,
		family: { invite: null, pending: null, relations: {}, candidates: [child(9)], ...more },
	});

beforeEach(() => {
	runClock(() => 1000);
	[sent, later] = [[], []];
	globalThis.HV_GameNetwork = { recovering: false, generation: 1, send: (one: NewCommand) => sent.push(one) } as never;
	globalThis.HV_TCP = { active: () => true, refreshCatalog: vi.fn() } as never;
	game = quietWorld(installFamilyWindow);
	Object.assign(game, { serverOnline: true, isLoaded: true, serverGeneration: 1, charId: 1, charAccountId: 2 });
	// The map never changes here, so a reminder can only lapse for reasons of the family itself.
	game.stampServerMap = () => () => true;
	game.scheduleGameplayTask = (act, due) => {
		later.push([act, due!]);
		return undefined as never;
	};
	return () => runClock();
});

it("lets a child answer once both parents stand near", () => {
	tell("invite", { invite: INVITE });
	expect(toasts()).toEqual(["Jemputan adoption diterima. Buka Action Family untuk menjawab."]);
	expect(says("familyInvitation")).toContain("Latch & Pasangan");
	expect((part("familyAccept") as Button).enabled).toBe(false);
	tell("candidates", { invite: { ...INVITE, canAccept: true } });
	press("familyAccept");
	expect(sent).toMatchObject([{ type: "familyReply", inviteId: 3, accept: true, ownerCharId: 1 }]);
	tell("reply-sent", { pending: { kind: "reply", expires: 11_000 } });
	expect(says("familyWaits")).toContain("Jawapan dihantar.");
	// Still the one notice of the invitation: neither "candidates" nor "reply-sent" has words of
	// its own.
	expect(toasts()).toHaveLength(1);
});

it("keeps an invitation for whoever writes a letter", () => {
	// An open letter holds the window back, yet the notice of the invitation is given all the
	// same.
	game.mailWindow = { isVisible: true } as never;
	tell("invite", { invite: INVITE });
	expect([game.familyWindow, toasts()]).toEqual([
		null,
		["Jemputan adoption diterima. Buka Action Family untuk menjawab.", "Tutup panel transaksi atau dialog dahulu."],
	]);
});

it("asks the session once, just after an invitation has run out", () => {
	// All three name invitation 3, so only the first schedules a reminder, due in 61000 - 1000 +
	// 10 = 60010.
	for (const reason of ["invite", "snapshot", "candidates"] as const) tell(reason, { invite: INVITE });
	expect(later.map(([, due]) => due)).toEqual([60_010]);
	later[0]![0]();
	expect(sent).toMatchObject([{ type: "familyTick" }]);
	tell("expired");
	expect(toasts().at(-1)).toBe("Jemputan adoption telah tamat atau syarat berubah.");
	// Another number means another reminder, the second in later.
	tell("invite", { invite: { ...INVITE, inviteId: 4 } });
	tell("declined");
	// The invitation was declined meanwhile, so its reminder finds that nothing is awaited and
	// sends nothing.
	later[1]![0]();
	expect(sent).toHaveLength(1);
});

it("asks a child after a second look, as long as it is the same one", () => {
	game.executeAction("family");
	expect([sent[0]!.type, globalThis.HV_TCP!.refreshCatalog]).toEqual(["familyTick", expect.any(Function)]);
	tell("snapshot", { relations: { partner: { charId: 5, name: "Thimble" } } });
	expect(says("familyOwn")).toBe("Pasangan: Thimble");
	expect(says("familyChild")).toEqual(["Anak 9 — Merchant"]);
	press("familyChild0Choose");
	expect(says("familyQuestion")).toContain("Jemput Anak 9 sebagai anak?");
	// The same child under a new token is no longer the one that was chosen, so the question goes
	// and has to be put again with the new token.
	tell("candidates", { candidates: [child(9, { token: 10 })] });
	expect(says("familyQuestion")).toBeUndefined();
	press("familyChild0Choose");
	press("familyInvite");
	expect(sent.at(-1)).toMatchObject({ type: "familyAdopt", target: 9, charId: 90, candidateToken: 10 });
	game.rejectQueuedSocialCommand({ ...sent.at(-1)!, generation: 1 } as never);
	// A refused familyTick passes in silence, which leaves the single notice for the refused
	// adoption.
	game.rejectQueuedSocialCommand({ ...sent[0]!, generation: 1 } as never);
	expect(toasts()).toEqual(["Permintaan keluarga tidak dihantar. Semak keadaan semasa."]);
	tell("request-sent", { pending: { kind: "request", target: 9, charId: 90, name: "Anak 9", expires: 70_000 } });
	expect(says("familyWaits")).toContain("Jemputan dihantar kepada Anak 9.");
	// Refusals count from 0, so 2 picks the third text.
	hear({ type: "familyDenied", ownerCharId: 1, result: 2 });
	hear({ type: "familyAdopted", ownerCharId: 1, id: 9, class: 4028 });
	expect(toasts().slice(1)).toEqual([
		"Calon yang sudah berkahwin tidak boleh diadopt.",
		"Adoption disahkan oleh server.",
	]);
});

it("lets the fallen look, but not ask", () => {
	game.isPlayerDead = true;
	game.sendChatMessage("/family");
	tell("snapshot");
	press("familyChild0Choose");
	// The one command is the familyTick that "/family" sent; choosing a child put no question.
	expect([sent.length, says("familyQuestion")]).toEqual([1, undefined]);
});
