/*
 * Checks in what order features are asked, how windows give way to each other, and how a command
 * waits for its answer. Tests register small features on a fresh `game`, call the session's own
 * methods, and read the result from the visible windows, the pending command and the mocked popup.
 * The command tests also replace the network global and the clock. At the end one complete
 * feature, the lanterns, is installed and driven through events, frames, chat and taps.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { Rectangle } from "../engine/gui";
import type { NewCommand } from "../net/commands";
import type { ServerEvent } from "../net/events";
import { installMoments } from "../online/moments";
import { isOpen, type WindowName } from "./features";
import type { Gameplay } from "./gameplay";
import { OneCommand, type PendingCommand } from "./pending";
import { quietWorld } from "./quiet-world.fixture";
import { nameAndText, nameIn } from "./typed";

let game: Gameplay;

beforeEach(() => {
	game = quietWorld();
});

const WAVE = { id: "wave", name: "Wave", icon: "", category: "Emote", desc: "" } as const;
const event = (type: string): ServerEvent => ({ type, seq: 1, generation: 0 }) as ServerEvent;

it("asks the newest feature first, and goes no further once one has taken it", () => {
	const asked: string[] = [];
	// `push` returns the new length, which is at least 1, so `Boolean(...)` is true and `takes`
	// alone decides the answer. Being asked is thus logged even by a feature that declines.
	const feature = (name: string, takes: boolean) => ({
		hears: { chat: () => Boolean(asked.push(`${name} hears`)) && takes },
		words: (line: string) => Boolean(asked.push(`${name}: ${line}`)) && takes,
		actions: [{ ...WAVE, does: () => void asked.push(`${name} waves`) }],
	});
	// "old" would take everything as well, but it was added first and is asked last, so "middle"
	// stops the event and the line before they reach it.
	game.addFeature(feature("old", true));
	game.addFeature(feature("middle", true));
	game.addFeature(feature("new", false));
	game.receiveServerEvent(event("chat"));
	game.sendChatMessage("  hello ");
	// All three features have an action with this id; the newest one's runs, and no other.
	game.executeAction("wave");
	// No action has this id, so nothing may happen, although every object has a member of that
	// name.
	game.executeAction("toString");
	expect(asked).toEqual(["new hears", "middle hears", "new: hello", "middle: hello", "new waves"]);
});

describe("windows share the middle of the screen", () => {
	const MIDDLE = ["statusWindow", "unifiedBagModal", "skillWindow", "actionWindow"] as const;
	// A bare object is window enough, since `isOpen` reads nothing but `isVisible`.
	const open = (...names: WindowName[]): void => {
		for (const name of names) Object.assign(game, { [name]: { isVisible: true } });
	};
	const seen = (): WindowName[] => MIDDLE.filter((name) => isOpen(game, name));
	const show = (name: WindowName) => (): void => open(name);

	beforeEach(() => {
		vi.mocked(game.spawnNotificationPopup).mockClear();
	});

	it("closes the others, and asks first about a draft", () => {
		let agree: (() => void) | undefined;
		let hasDraft = true;
		const mayClose = (then?: () => void): boolean => {
			agree = then;
			return !hasDraft;
		};
		game.addFeature({ windows: { unifiedBagModal: {}, skillWindow: { mayClose }, statusWindow: {} } });
		open("unifiedBagModal", "skillWindow");
		// The draft holds up the whole change: even the bag, which would close without a question,
		// stays open until the player has agreed.
		expect(game.openInPlace("statusWindow", show("statusWindow"))).toBe(false);
		expect(seen()).toEqual(["unifiedBagModal", "skillWindow"]);
		hasDraft = false;
		// The yes carries on with the opening by itself; nobody calls `openInPlace` a second time.
		agree!();
		expect(seen()).toEqual(["statusWindow"]);
	});

	it("waits for those that the player has to close, and says so in its own words", () => {
		const closeFirst = "Tutup panel semasa dahulu. Jemputan party disimpan.";
		game.addFeature({
			windows: { unifiedBagModal: { place: "stays" }, skillWindow: { closeFirst }, statusWindow: {} },
		});
		game.addFeature({ windows: { actionWindow: { beside: ["unifiedBagModal"] } } });
		// The bag stays until the player closes it, so both windows below are turned away. The
		// words come from the window that wants to open: `statusWindow` has none and gets the
		// general text, `skillWindow` brings its `closeFirst`.
		open("unifiedBagModal");
		game.openInPlace("statusWindow", show("statusWindow"));
		game.openInPlace("skillWindow", show("skillWindow"));
		const told = vi.mocked(game.spawnNotificationPopup).mock.calls.map(([words]) => words);
		expect(told).toEqual(["Tutup panel semasa dahulu.", closeFirst]);
		// `beside` on the newcomer is enough to let it in next to a window that "stays".
		expect(game.openInPlace("actionWindow", show("actionWindow"))).toBe(true);
		expect(seen()).toEqual(["unifiedBagModal", "actionWindow"]);
	});

	it("asks nobody to give up a draft for what comes unasked", () => {
		const mayClose = vi.fn((_then?: () => void) => false);
		game.addFeature({ windows: { skillWindow: { mayClose }, statusWindow: {} } });
		open("skillWindow");
		expect(game.openInPlace("statusWindow", show("statusWindow"), true)).toBe(false);
		// `[[]]` is one call without arguments: `mayClose` was asked, but got no `then`, so it has
		// no cause to bother the player.
		expect([seen(), mayClose.mock.calls]).toEqual([["skillWindow"], [[]]]);
	});

	it("lets in at once what the server opens, and keeps a draft below it", () => {
		game.addFeature({
			windows: { unifiedBagModal: { place: "stays" }, skillWindow: { mayClose: () => false }, statusWindow: {} },
		});
		open("skillWindow", "statusWindow");
		game.openAtOnce("unifiedBagModal", show("unifiedBagModal"));
		// `statusWindow` had no objection and was closed; `skillWindow` refused and stays visible
		// along with the bag.
		expect(seen()).toEqual(["unifiedBagModal", "skillWindow"]);
	});
});

describe("one command at a time", () => {
	const send = vi.fn((_command: NewCommand) => true);
	const told = (): unknown[] => vi.mocked(game.spawnNotificationPopup).mock.calls.map(([words]) => words);

	// The clock is replaced before any command is sent, so that its time limit runs on the fake
	// one. `send` is shared by these tests and has to forget its earlier calls.
	beforeEach(() => {
		vi.useFakeTimers();
		send.mockClear();
		vi.stubGlobal("HV_GameNetwork", { send });
	});
	afterEach(() => {
		vi.useRealTimers();
		vi.unstubAllGlobals();
	});

	it("waits for an answer, a refusal, or until its time is up", () => {
		const over = vi.fn();
		const order = new OneCommand(game, { unanswered: "Belum ada pengesahan.", over });
		const ask = (): boolean => order.send({ type: "memo" });
		const refuse = (generation: number): void => game.rejectQueuedSocialCommand({ type: "memo", generation });
		expect([ask(), ask()]).toEqual([true, false]);
		// An answer to another type of command leaves this one waiting.
		expect(order.answered("respawn")).toBe(false);
		expect(order.answered("memo")).toBe(true);
		expect(ask()).toBe(true);
		// The refusal belongs to another generation, so the command still waits; the one with
		// generation 0 ends it.
		refuse(1);
		expect(ask()).toBe(false);
		refuse(0);
		// Called for the refusal, not for the answer before it.
		expect(over).toHaveBeenCalledOnce();
		expect(ask()).toBe(true);
		vi.advanceTimersByTime(8000);
		expect([over.mock.calls.length, order.current, told()]).toEqual([2, null, ["Belum ada pengesahan."]]);

		// A command that the network didn't take leaves nothing pending, so the next one may go at
		// once.
		send.mockReturnValueOnce(false);
		expect([ask(), ask()]).toEqual([false, true]);
		// A new stay drops the command of the old one without calling `over`.
		game.stay.begin();
		expect(ask()).toBe(true);
		expect(order.answered()).toBe(true);
		// Neither the dropped command nor the answered one may still run out of time: `over` stays
		// at 2.
		vi.advanceTimersByTime(8000);
		expect(over).toHaveBeenCalledTimes(2);
	});

	it("stamps it, shows it on the session, lets harmless ones pass, and forgets it on another map", () => {
		let whyNot = "";
		const order = new OneCommand<{ lamp: string }>(game, {
			shown: "lanternPending",
			stamp: "lanternToken",
			harmless: ["chat"],
			whyNot: () => whyNot,
		});
		const about = { lamp: "north" };
		expect(order.send({ type: "memo" }, about)).toBe(true);
		const { token } = game.lanternPending!;
		expect(game.lanternPending).toMatchObject({ type: "memo", lamp: "north" });
		const stamps = { ownerCharId: game.charId, clientSession: game._characterSession, lanternToken: token };
		expect(send).toHaveBeenCalledWith({ type: "memo", ...stamps });
		// A token one lower belongs to an earlier command, so its refusal must not end the present
		// one.
		game.rejectQueuedSocialCommand({ type: "memo", generation: 0, ...stamps, lanternToken: token - 1 } as never);
		// Passes while the memo waits, and doesn't take its place: the token checked below is
		// unchanged.
		expect(order.send({ type: "chat", text: "hi" }, about)).toBe(true);
		expect(order.send({ type: "memo" }, about)).toBe(false);
		expect(game.lanternPending).toMatchObject({ token });
		game.receiveServerEvent({ type: "warp", generation: 1 } as never);
		expect(game.lanternPending).toBeNull();
		// Any text from `whyNot` holds the command back and is shown to the player; the empty one
		// let it through.
		whyNot = "Tunggu sambungan.";
		expect(order.send({ type: "memo" }, about)).toBe(false);
		expect(told()).toEqual([whyNot]);
	});
});

it.each([
	['"Old Jory" two  words', "Old Jory", "two  words"],
	["“Old Jory”\nhello", "Old Jory", "hello"],
	["Jory hello there", "Jory", "hello there"],
	['"Old Jory"', undefined, undefined],
	['"Old Jory"hello', undefined, undefined],
	['"" hello', undefined, undefined],
	["Jory", undefined, undefined],
])("takes a name and what follows it out of %s", (typed, name, text) => {
	// For the lines without a name, `name && …` is undefined, so the whole result is expected to
	// be undefined.
	expect(nameAndText(typed)).toEqual(name && { name, text });
});

it("takes a name alone with and without quotes", () => {
	// Quotes come off only when they enclose the whole text; the last one keeps them.
	expect(['"Old Jory"', " „Old Jory“ ", "Old Jory", '"Jory" and Tamsin'].map(nameIn)).toEqual([
		"Old Jory",
		"Old Jory",
		"Old Jory",
		'"Jory" and Tamsin',
	]);
});

// --- A whole feature: this would be its file, and `installLanterns(game)` its line in the start-up. ---

declare module "./gameplay" {
	interface Gameplay {
		lanternWindow: Rectangle | null;
		lanternPending: (PendingCommand & { lamp: string }) | null;
	}
}

function installLanterns(game: Gameplay): void {
	// Shared by the window, the event and the frames below, and kept by the closure, so each
	// installed game has its own.
	let oil = 0;
	game.lanternWindow = null;
	const order = new OneCommand<{ lamp: string }>(game, { shown: "lanternPending" });
	// Builds the window anew with the present `oil`. It serves the action, the tap and `redraw`
	// alike.
	const show = (): void => {
		game.openInPlace("lanternWindow", () => {
			game.lanternWindow = { isVisible: true, name: `Oil: ${oil}` } as Rectangle;
		});
	};
	game.addFeature({
		windows: { lanternWindow: { redraw: show } },
		actions: [
			{ id: "lantern", name: "Lantern", icon: "", category: "Interaction", desc: "Oil and light.", does: show },
		],
		commands: {
			"/light"(rest) {
				const lamp = nameIn(rest);
				// A text is shown to the player as the reason. `void` gives undefined, which isn't
				// `false`, so the chat line still counts as taken.
				return lamp ? void order.send({ type: "memo" }, { lamp }) : "Guna /light nama lampu.";
			},
		},
		hears: {
			stat({ value }) {
				// Has to be set before `redrawWindows`, which draws the window from it.
				oil = value;
				order.answered();
				game.redrawWindows();
			},
		},
		// Doesn't redraw, so an open window shows the oil of its last drawing.
		everyFrame: (frameMs) => void (oil -= frameMs),
		unitTapped({ name }) {
			if (name !== "Lamp") return false;
			show();
			return true;
		},
		forPlayer: [{ id: "lamp", label: "Give a lamp", does: ({ name }) => game.showSpeechBubble(name) }],
	});
}

it("costs one file and one line to add a window, an event, an action, a chat word, a tap and a moment", () => {
	const untaken = vi.fn();
	game = quietWorld();
	const others = ["syncServerEntities", "renderServerEntity", "disposeServerEntity", "updateMonsters"];
	// These come before `installMoments`, which has to find them: a tap that no feature takes
	// still ends in `untaken`.
	Object.assign(game, Object.fromEntries(others.map((name) => [name, () => {}])), {
		handleMonsterTap: untaken,
		serverOnline: true,
	});
	installMoments(game);
	installLanterns(game);
	const send = vi.fn(() => true);
	vi.stubGlobal("HV_GameNetwork", { send });
	// The live list of calls, so it also holds what is told later on.
	const told = vi.mocked(game.spawnNotificationPopup).mock.calls;

	expect(game.HV_ACTIONS_DATA.map(({ name }) => name)).toEqual(["Lantern"]);
	game.receiveServerEvent({ type: "stat", value: 50 } as never);
	// One frame of 16 ms burns 16 of the 50, hence the 34 in the window.
	game.updateMonsters(16, 0);
	game.executeAction("lantern");
	expect([game.lanternWindow?.name, game.isAnyModalOpen()]).toEqual(["Oil: 34", true]);
	game.receiveServerEvent({ type: "stat", value: 80 } as never);
	expect(game.lanternWindow?.name).toBe("Oil: 80");
	game.closeWindows();
	expect(game.isAnyModalOpen()).toBe(false);

	// The first line shows that capitals and curly quotes are accepted. The second finds that
	// command still waiting, so the lamp stays "North Gate". The third names no lamp and is the
	// only one to be answered with a text.
	for (const line of ["/LIGHT “North Gate”", "/light south", "/light"]) game.sendChatMessage(line);
	expect(game.lanternPending?.lamp).toBe("North Gate");
	expect(told.map(([words]) => words)).toEqual(["Guna /light nama lampu."]);

	// "Lamp" opens the window and goes no further; "Poring" is declined and makes the single call
	// of `untaken`.
	for (const name of ["Lamp", "Poring"]) game.handleMonsterTap({ serverId: 9, name } as never);
	expect([game.isAnyModalOpen(), untaken.mock.calls.length]).toEqual([true, 1]);
	vi.unstubAllGlobals();
});
