// The journal and the marks on a small practice world: what they show is what the server has told.

import { beforeEach, expect, it, vi } from "vitest";
import { writtenWords } from "../../practice/world/place";
import { heed } from "../../practice/world/quests";
import { clientIn, type TrialClient } from "../../practice/world/trial-client.fixture";
import { TrialWorld } from "../../practice/world/trial-world.fixture";
import { Person } from "../../practice/world/units";
import { fontAdvances } from "../data/font-advances";
import type { Gameplay } from "../game/gameplay";
import { quietWorld } from "../game/quiet-world.fixture";
import type { NewCommand } from "../net/commands";
import { leave, part, press, says, sheet } from "../panels/window.fixture";
import { createStorage } from "../shell/storage";
import { installQuestJournal } from "./journal";
import { dotPlace, installQuestMarkers } from "./marks";

// Vitest lifts this above the imports, so the journal opens its window through the same fixture
// that says, press and part read from.
vi.mock("../panels/window", () => import("../panels/window.fixture"));

const [STEPS, LAUNDRY, SOUP] = [101, 102, 205];
const HOB = 7;

let home: TrialWorld;
let game: Gameplay;
let ayu: TrialClient;
/**
 * While this is false, send still reports success but the command goes no further, so the game
 * waits for an answer that doesn't come.
 */
let answers: boolean;

const toasts = (): string[] => vi.mocked(game.spawnNotificationPopup).mock.calls.map(([text]) => text);

beforeEach(() => {
	// The wait for an answer runs on timers, so the tests move the clock by hand. The function
	// returned at the end gives the real timers back after each test.
	vi.useFakeTimers();
	vi.spyOn(console, "log").mockImplementation(() => {});
	answers = true;
	const send = (command: NewCommand): boolean => {
		if (answers) ayu.does(command);
		return true;
	};
	vi.stubGlobal("HV_GameNetwork", { recovering: false, generation: 1, send });
	vi.stubGlobal("HV_FONT_ADVANCES", fontAdvances);
	vi.stubGlobal("HV_TCP", { active: () => true });
	vi.stubGlobal("HV_Storage", createStorage());
	home = new TrialWorld();
	Object.assign(home.world.setting.words, writtenWords());
	const place = home.world.place("prt_fild08")!;
	home.world.add(new Person(HOB, place, { name: "Old Hob", role: "talk", at: [30, 33] }));
	// All three quests start as taken on, with nothing counted yet, so the first list reads 0 / 1
	// and 0 / 5.
	const doing = [STEPS, LAUNDRY, SOUP].map((id) => ({ id, step: 0, done: [0], since: 0 }));
	ayu = clientIn(home, { name: "Ayu", baseLv: 1, quests: { doing, done: [] } });
	game = quietWorld(
		(session) => {
			// The nulls keep isBusy from refusing the window until a test sets one of them. The
			// 390 is the side of the small map, which the dots are placed by.
			const absent = { _serverCastRequest: null, skillCast: null, companionAim: null, minimapInnerSize: 390 };
			// Every id answers with kind 1, so the marks take Old Hob for one of the townsfolk and
			// hang his sign.
			Object.assign(session, { ...absent, serverEntity: () => ({ serverKind: 1 }) });
			Object.assign(session, {
				serverOnline: true,
				isLoaded: true,
				serverGeneration: 1,
				charId: ayu.player.character.id,
			});
		},
		installQuestJournal,
		installQuestMarkers,
	);
	// Later events go straight into the game. What the client gathered before this line stays in
	// ayu.events until arrive hands it over.
	ayu.listen = game.receiveServerEvent;
	return () => vi.useRealTimers();
});

/** The quests that are listed. */
const listed = (): unknown[] => [0, 1, 2, 3, 4].map((at) => says(`quest${at}`)).filter(Boolean);

/**
 * Until a test calls this the game has no questJournal, which is how the first test gets to see
 * the loading text.
 */
const arrive = (): void => {
	for (const event of ayu.events) game.receiveServerEvent(event);
};

it("shows what is under way, and puts it aside", () => {
	// The spaces and capitals are meant: the command must still be found as /quest, with nothing
	// after it, for only then does it open the window.
	game.sendChatMessage(" /QUEST ");
	expect(says("questHint")).toBe("Memuatkan jurnal quest daripada server...");
	arrive();
	expect([says("questPage"), ...listed()]).toEqual([
		"1 / 1 · 3 quest",
		"First Steps\nJumpa Corporal Brand: 0 / 1",
		"Laundry Day\nPoring: 0 / 5",
		expect.stringMatching(/^Soup Runs Cold\n/),
	]);
	// Rows are numbered from 0 on the page that is open, so quest1 is the second quest, Laundry
	// Day.
	press("quest1");
	expect([says("questTitle"), says("questState")]).toEqual(["Laundry Day", "ID 102 · Aktif\nTiada had masa"]);
	// With no answer, the quest stays the one asked about: its button waits and can't be pressed.
	// After 8000 ms the player is warned, and the button must work again for the second press
	// below.
	answers = false;
	press("questToggle");
	expect([says("questToggle"), part("questToggle")]).toMatchObject(["Tunggu...", { enabled: false }]);
	vi.advanceTimersByTime(8000);
	expect(toasts()).toEqual(["Status quest belum mendapat jawapan. Semak jurnal sebelum cuba lagi."]);
	answers = true;
	press("questToggle");
	// The quest is now off and isn't followed, so there is nothing that the pin button could do.
	expect([says("questToggle"), part("questPin")]).toMatchObject(["Aktifkan", { enabled: false }]);
	sheet().back!.act();
	// Going back keeps the tab. It is still the active one, so two of the three quests are left in
	// it.
	expect(listed()).toHaveLength(2);
	press("questTab-inactive");
	expect(listed()).toEqual(["Laundry Day\nPoring: 0 / 5"]);
});

it("follows one quest, for this character and until it ends", () => {
	arrive();
	const key = `hv_quest_pin_${game.charId}`;
	// An id opens the journal at that quest, without a press in the list.
	game.showQuestWindow(LAUNDRY);
	press("questPin");
	// The pin is stored under the character's id, and is read back as text although it was set as
	// a number.
	expect([says("questPin"), HV_Storage!.getItem(key)]).toEqual(["Henti jejak", "102"]);
	press("questToggle");
	// A followed quest that is turned off stays followed. Its button stays enabled, or the player
	// couldn't end it from here.
	expect(part("questPin")).toMatchObject({ text: "Henti jejak", enabled: true });
	leave();
	// Once the list comes without the pinned quest, the pin is cleared in the game and in the
	// storage alike.
	ayu.player.tell("questRemoved", { id: LAUNDRY });
	expect([game.questPinnedId, HV_Storage!.getItem(key)]).toEqual([0, null]);
	game.showQuestWindow();
	// No id is given and the quest last read is gone, so the window falls back to the list with
	// the two that are left.
	expect(listed()).toHaveLength(2);
});

it("asks only when it opens whether the player has time for it", () => {
	arrive();
	// Any object will do here, as isBusy only looks at whether there is one.
	game.skillCast = {} as never;
	game.showQuestWindow();
	expect([game.questWindow, toasts()]).toEqual([null, ["Selesaikan panel atau pilihan semasa dahulu."]]);
	game.skillCast = null;
	game.showQuestWindow();
	// Busy again, but the window is already open. Progress must still be drawn, and the single
	// message is the one from the refusal above.
	game.skillCast = {} as never;
	ayu.player.character.quests!.doing[1]!.done = [3];
	heed(home.world, ayu.player);
	expect(listed()).toContain("Laundry Day\nPoring: 3 / 5");
	expect(toasts()).toHaveLength(1);
});

it("marks whoever waits for the player, and again after they were out of sight", () => {
	ayu.player.character.quests = { doing: [], done: [] };
	// Reading also empties the record of calls, so each use gives only the signs hung since the
	// last one.
	const marked = (): unknown[] =>
		vi
			.mocked(game.hangSign)
			.mock.calls.splice(0)
			.map(([unit]) => unit);
	home.pass(1000);
	expect(marked()).toEqual([HOB]);
	// Far from Old Hob at 30, 33, so he goes out of sight and his mark must go with him.
	Object.assign(ayu.player, { x: 1, y: 1 });
	home.pass(1000);
	expect(vi.mocked(game.takeSign)).toHaveBeenLastCalledWith(HOB, "quest");
	Object.assign(ayu.player, { x: 30, y: 30 });
	home.pass(1000);
	// This asks only that he is among them, for a mark that arrives and a unit that appears can
	// each hang the sign.
	expect(marked()).toContain(HOB);
});

it("keeps a mark whole on the small map", () => {
	const [grid, dot] = [
		{ width: 100, height: 200 },
		{ width: 28, height: 28 },
	];
	// The corner cell would put the middle of the dot at -195 and 195. Half of the 28 wide dot
	// must stay inside, so it stops at 181, which is (390 - 28) / 2.
	expect(dotPlace({ x: 0, y: 0 }, grid, 390, dot)).toEqual({ left: -181, top: 181 });
	// Cell 150 of 200 is a quarter of the way down: 97.5 - 195 = -97.5, which Math.round takes up
	// to -97.
	expect(dotPlace({ x: 50, y: 150 }, grid, 390, dot)).toEqual({ left: 0, top: -97 });
});
