import { beforeEach, describe, expect, it, vi } from "vitest";
import type { ServerEvent } from "../net/events";
import { isOpen, type WindowName } from "./features";
import type { Gameplay } from "./gameplay";
import { OneCommand } from "./pending";
import { quietWorld } from "./quiet-world.fixture";

let game: Gameplay;

beforeEach(() => {
	game = quietWorld();
});

const WAVE = { id: "wave", name: "Wave", icon: "", category: "Emote", desc: "" } as const;
const event = (type: string): ServerEvent => ({ type, seq: 1, generation: 0 }) as ServerEvent;

it("asks the newest feature first, and goes no further once one has taken it", () => {
	const asked: string[] = [];
	const feature = (name: string, takes: boolean) => ({
		hears: { chat: () => Boolean(asked.push(`${name} hears`)) && takes },
		words: (line: string) => Boolean(asked.push(`${name}: ${line}`)) && takes,
		actions: [{ ...WAVE, does: () => void asked.push(`${name} waves`) }],
	});
	game.addFeature(feature("old", true));
	game.addFeature(feature("middle", true));
	game.addFeature(feature("new", false));
	game.receiveServerEvent(event("chat"));
	game.sendChatMessage("  hello ");
	game.executeAction("wave");
	game.executeAction("toString");
	expect(asked).toEqual(["new hears", "middle hears", "new: hello", "middle: hello", "new waves"]);
});

describe("windows share the middle of the screen", () => {
	const MIDDLE = ["statusWindow", "unifiedBagModal", "skillWindow", "actionWindow"] as const;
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
		expect(game.openInPlace("statusWindow", show("statusWindow"))).toBe(false);
		expect(seen()).toEqual(["unifiedBagModal", "skillWindow"]);
		hasDraft = false;
		agree!();
		expect(seen()).toEqual(["statusWindow"]);
	});

	it("waits for those that the player has to close, and says so in its own words", () => {
		const closeFirst = "Tutup panel semasa dahulu. Jemputan party disimpan.";
		game.addFeature({
			windows: { unifiedBagModal: { place: "stays" }, skillWindow: { closeFirst }, statusWindow: {} },
		});
		game.addFeature({ windows: { actionWindow: { beside: "unifiedBagModal" } } });
		open("unifiedBagModal");
		game.openInPlace("statusWindow", show("statusWindow"));
		game.openInPlace("skillWindow", show("skillWindow"));
		const told = vi.mocked(game.spawnNotificationPopup).mock.calls.map(([words]) => words);
		expect(told).toEqual(["Tutup panel semasa dahulu.", closeFirst]);
		expect(game.openInPlace("actionWindow", show("actionWindow"))).toBe(true);
		expect(seen()).toEqual(["unifiedBagModal", "actionWindow"]);
	});

	it("lets in at once what the server opens, and keeps a draft below it", () => {
		game.addFeature({
			windows: { unifiedBagModal: { place: "stays" }, skillWindow: { mayClose: () => false }, statusWindow: {} },
		});
		open("skillWindow", "statusWindow");
		game.openAtOnce("unifiedBagModal", show("unifiedBagModal"));
		expect(seen()).toEqual(["unifiedBagModal", "skillWindow"]);
	});
});

it("lets one command out at a time, until an answer, a refusal, or its time is up", () => {
	vi.useFakeTimers();
	const send = vi.fn(() => true);
	vi.stubGlobal("HV_GameNetwork", { send });
	const unanswered = vi.fn();
	const party = new OneCommand(game, { unanswered });
	const ask = (): boolean => party.send({ type: "memo" });
	expect([ask(), ask()]).toEqual([true, false]);
	expect(party.answered("respawn")).toBe(false);
	expect(party.answered("memo")).toBe(true);
	expect(ask()).toBe(true);
	expect(party.refused({ type: "memo", generation: 0 })).toBe(true);
	expect(ask()).toBe(true);
	vi.advanceTimersByTime(8000);
	expect(unanswered).toHaveBeenCalledOnce();
	expect(party.current).toBeNull();

	send.mockReturnValueOnce(false);
	expect([ask(), ask()]).toEqual([false, true]);
	game.stay.begin();
	expect(ask()).toBe(true);
	expect(party.answered()).toBe(true);
	vi.advanceTimersByTime(8000);
	expect(unanswered).toHaveBeenCalledOnce();
	vi.useRealTimers();
	vi.unstubAllGlobals();
});
