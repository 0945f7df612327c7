import { beforeEach, expect, it, vi } from "vitest";
import type { Gameplay } from "../../game/gameplay";
import { quietWorld } from "../../game/quiet-world.fixture";
import type { NewCommand } from "../../net/commands";
import type { NewEvent } from "../../net/events";
import type { Friends } from "../../net/features/friends";
import type { PmPrivacy } from "../../net/features/whispers";
import type { Button } from "../../panels/parts";
import { part, press, says, sheet, typed } from "../../panels/window.fixture";
import { installChatWindow } from "../../ui/chat/chat";
import { installWhispers } from "../whispers/install";
import { installFriends } from "./install";

// Vitest lifts this above the imports, so the installers already get the fixture when they load
// the window module. `press`, `says` and `sheet` can see their windows only because of it.
vi.mock("../../panels/window", () => import("../../panels/window.fixture"));

let game: Gameplay;
/**
 * Commands in the order in which they went out, so `sent.at(-1)` is the latest.
 */
let sent: NewCommand[];
/**
 * Tasks the game wanted to run after a while; calling the last one plays the moment when an answer
 * is overdue.
 */
let later: (() => void)[];

/**
 * The generation equals the `serverGeneration` set in `beforeEach`, so the event belongs to the
 * present connection. It comes before the spread, so an event could bring its own.
 */
const hear = (event: NewEvent): void => game.receiveServerEvent({ generation: 1, ...event } as never);
const toasts = (): string[] => vi.mocked(game.spawnNotificationPopup).mock.calls.map(([words]) => words);
const lastToast = (): string | undefined => toasts().at(-1);

/**
 * Two characters of one account: the ids agree and only `charId` differs, which catches
 * comparisons by account alone. The second name is also a property that every plain object
 * inherits, so a lookup by name in such an object would find something wrong.
 */
const BUDI = { id: 7, charId: 70, name: "Budi Kecil", online: true };
const TWIN = { id: 7, charId: 71, name: "constructor", online: false };

/**
 * Without `more` both friends are in the list and nobody is asking; what is given replaces a whole
 * field, not single members.
 */
function tell(reason: (NewEvent<"friendsState"> & { type: "friendsState" })["reason"], more: Partial<Friends> = {}) {
	const friends = { members: [BUDI, TWIN], invite: null, ...more };
	hear({ type: "friendsState", ownerCharId: 1, reason, friends });
}
const tellPrivacy = (more: Partial<PmPrivacy>): void =>
	hear({
		type: "pmPrivacyState",
		ownerCharId: 1,
		reason: "result",
		privacy: { ignored: [], denyAll: false, pending: null, ...more },
	});
const isEnabled = (name: string): boolean => (part(name) as Button).enabled;
/**
 * The sender's id stays 70 whoever writes, so the threads in these tests are told apart by name.
 */
const whisper = (from: string, text = "hai"): void =>
	hear({ type: "whisper", ownerCharId: 1, from, senderId: 70, admin: false, text });

beforeEach(() => {
	sent = [];
	later = [];
	globalThis.HV_GameNetwork = { recovering: false, generation: 1, send: (one: NewCommand) => sent.push(one) } as never;
	globalThis.HV_TCP = { active: () => true } as never;
	game = quietWorld(installChatWindow, installFriends, installWhispers);
	Object.assign(game, { serverOnline: true, isLoaded: true, serverGeneration: 1, charId: 1 });
	// Replaced after installing, which works because the tasks that matter are scheduled only once
	// a command goes out.
	game.scheduleGameplayTask = (act) => {
		later.push(act);
		return undefined as never;
	};
});

it("lists friends by their characters, and asks before one goes", () => {
	tell("list");
	game.sendChatMessage("/friends");
	expect(sheet().title).toBe("FRIENDS 2 / 100");
	expect(says("friend")).toEqual(["Budi Kecil: ONLINE", "constructor: OFFLINE"]);
	// The name is made of the list, the row counted from 0 and the deed, so this is the second
	// friend, whose `charId` is 71.
	press("friend1Remove");
	expect(says("friendQuestion")).toBe("Buang constructor daripada friend list?");
	press("friendRemove");
	expect(sent.at(-1)).toMatchObject({ type: "friendRemove", target: 7, charId: 71, ownerCharId: 1 });
	tell("removed", { members: [BUDI] });
	// The question about Budi is open when news comes that Budi is gone already; it must close
	// without an answer.
	press("friend0Remove");
	tell("removed", { members: [TWIN] });
	expect(says("friendQuestion")).toBeUndefined();
});

it("shows who wants to be a friend until it is answered", () => {
	tell("invite", { invite: { id: 9, charId: 90, name: "Citra", inviteId: 4 } });
	expect(lastToast()).toBe("Jemputan friend daripada Citra. Buka Action Friends.");
	game.executeAction("friends");
	expect(says("friendInvitation")).toBe("Citra mahu menjadi friend kau.");
	// Pressed twice, yet the expected array has one entry: the first answer is still pending, so
	// the second press sends nothing.
	press("friendAccept", "friendAccept");
	expect(sent).toMatchObject([{ type: "friendReply", target: 9, charId: 90, inviteId: 4, accept: true }]);
});

it("does what is typed, one change at a time, and says when no answer comes", () => {
	game.sendChatMessage("/friend Budi Kecil");
	// The friend request is still unanswered, so this one must neither be sent nor cause a toast.
	game.sendChatMessage("/ex __proto__");
	expect([sent, toasts()]).toMatchObject([[{ type: "friendAdd", name: "Budi Kecil" }], []]);
	// The wait runs out, which gives the warning and also frees the way for the next command.
	later.at(-1)!();
	expect(lastToast()).toBe("Belum ada pengesahan. Semak keadaan sebelum cuba lagi.");
	game.sendChatMessage('/EX "Budi Kecil"');
	expect(sent.at(-1)).toMatchObject({ type: "pmIgnore", name: "Budi Kecil", block: true });
	hear({ type: "pmPrivacyResult", ownerCharId: 1, all: false, result: 0 });
	// Padded to 40 characters, of which 4 are the command and its space, so the name has 36 and
	// goes over the limit of 23 bytes.
	game.sendChatMessage("/in x".padEnd(40, "x"));
	expect(lastToast()).toBe("Nama watak maksimum23bait.");
	game.sendChatMessage("/exall semua");
	expect(lastToast()).toBe("Guna /exall atau /inall tanpa nama.");
	game.sendChatMessage("/inall");
	expect(sent.at(-1)).toMatchObject({ type: "pmIgnoreAll", block: false });
	// The name is a good one here, so the refusal can come only from the lost connection.
	game.serverOnline = false;
	game.sendChatMessage("/ex Budi");
	expect(lastToast()).toBe("Tunggu sambungan game sedia.");
});

// The first two merely begin like `/ex` and `/in`. The last is a real command, but one that
// declines when words follow, so the line is treated as speech.
it.each(["/example", "/inform me", "/wave", "/friends Budi"])("takes %s for what is said aloud", (line) => {
	game.sendChatMessage(line);
	expect([sent, game.chatHistory.at(-1)?.text]).toEqual([[], line]);
});

it("changes who is kept away, one at a time", () => {
	// The blocked name is again one that plain objects inherit.
	tellPrivacy({ ignored: ["constructor"], denyAll: true });
	game.sendChatMessage("/ex");
	expect(sent).toEqual([
		{ type: "pmIgnoreList", ownerCharId: 1, clientSession: expect.anything(), friendToken: expect.anything() },
	]);
	expect(says("privacyState")).toBe("Semua PM disekat. Nama disekat: 1 / 100");
	// The refresh has had no answer yet, and still this change goes out: a request for the list
	// doesn't count as a change under way.
	press("privacyName0Allow");
	expect(sent.at(-1)).toMatchObject({ type: "pmIgnore", name: "constructor", block: false });
	hear({ type: "pmPrivacyResult", ownerCharId: 1, all: false, result: 2 });
	expect(lastToast()).toBe("Senarai sekatan PM penuh.");
	// No command of our own waits here; the server's `pending` alone must disable the button.
	tellPrivacy({ pending: { all: true, type: 0 } });
	expect(isEnabled("privacyEverybody")).toBe(false);
	tellPrivacy({});
	expect(isEnabled("privacyEverybody")).toBe(true);
});

it("answers whoever wrote, also when others write meanwhile", () => {
	game.sendChatMessage("/r hai");
	expect(lastToast()).toBe("Belum ada penerima balasan. Gunakan Action PM.");
	whisper("Budi Kecil");
	expect(lastToast()).toBe("PM daripada Budi Kecil. Buka Action PM atau /r untuk balas.");
	// While the chat input is open, two others write. What was begun as a reply to Budi still goes
	// to Budi, and only the next opening, with a new nonce, replies to Dewi, who wrote last.
	game._chatInputOpen = true;
	game._chatInputNonce = 1;
	whisper("Citra");
	whisper("Dewi");
	game._chatInputOpen = false;
	game.sendChatMessage("/r setuju");
	expect(sent.at(-1)).toMatchObject({ type: "whisper", name: "Budi Kecil", text: "setuju" });
	game._chatInputNonce = 2;
	game.sendChatMessage("/r setuju");
	expect(sent.at(-1)).toMatchObject({ name: "Dewi" });
});

it("opens on whoever it showed last, or who has written last", () => {
	whisper("Citra");
	whisper("Dewi");
	game.executeAction("whisper");
	expect(says("whisperTarget")).toBe("Kepada: Dewi");
	// Once a thread has been shown, it wins over newer messages: Citra writes after the window
	// closes, but it reopens on Dewi.
	game.closeWindow("whisperWindow");
	whisper("Citra");
	game.executeAction("whisper");
	expect(says("whisperTarget")).toBe("Kepada: Dewi");
	// Runs while the player is being asked for the text. Citra writes and the window turns to her,
	// yet "ya" must go to Dewi, for whom it was begun.
	typed.push(() => {
		whisper("Citra");
		game.showWhisperWindow("Citra");
		return "ya";
	});
	press("whisperWrite");
	expect(sent.at(-1)).toMatchObject({ name: "Dewi", text: "ya" });
	expect(game.privateThreads.map(({ name }) => name)).toEqual(["Dewi", "Citra"]);
});

it("marks what could not be sent, and tells what did not arrive", () => {
	game.sendChatMessage("/w Budi salam");
	const { type, ...lost } = sent.at(-1) as NewCommand<"whisper">;
	// Hands the very command that was sent back as rejected, so that its message can be found and
	// marked.
	game.rejectQueuedSocialCommand({ type, ...lost, generation: 1 } as never);
	game.showWhisperWindow("Budi");
	expect(String(says("whisperText")).trim()).toBe("Belum dihantar: salam");
	hear({ type: "whisperResult", ownerCharId: 1, result: 1 });
	expect(lastToast()).toBe("Penerima PM offline.");
});

it("stays on the rows that one reads while new ones come", () => {
	game.showWhisperWindow("Budi");
	const shown = () => says("whisperPlace");
	expect(shown()).toBe("Tiada mesej");
	for (let count = 1; count <= 30; count++) whisper("Budi", `${count}`);
	expect(shown()).toBe("20 - 30 / 30");
	// Eleven rows are shown at a time. From 20 a step back gives 9, the next would pass the start
	// and stops at 1, and the third changes nothing.
	press("whisperOlder", "whisperOlder", "whisperOlder");
	expect(shown()).toBe("1 - 11 / 30");
	// The total grows to 31 while the rows stay, and the message counts as read because its thread
	// is open.
	whisper("Budi", "baharu");
	expect([shown(), game.privateThreads[0]!.unread]).toEqual(["1 - 11 / 31", 0]);
	press("whisperNewer");
	expect(shown()).toBe("12 - 22 / 31");
	game.sendPrivateMessage("Budi", "aku");
	expect(shown()).toBe("12 - 22 / 32");
});

it("keeps eight threads of fifty messages, and never drops the one that is open", () => {
	game.showWhisperWindow("A");
	expect(says("whisperTarget")).toBe("Kepada: A");
	// With A that makes nine threads for eight places. B is the oldest of the others and goes,
	// while A stays, though last, because it is open.
	for (const name of "BCDEFGHI") whisper(name);
	expect(game.privateThreads.map(({ name }) => name).join("")).toBe("IHGFEDCA");
	// Messages 0 to 59 arrive and the first ten fall out, which leaves 10 to 59.
	for (let count = 0; count < 60; count++) whisper("A", `${count}`);
	expect(game.privateThreads.at(-1)!.messages.map(({ text }) => text)).toEqual(
		Array.from({ length: 50 }, (_, at) => `${at + 10}`),
	);
});
