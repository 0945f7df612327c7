import { beforeEach, expect, it, vi } from "vitest";
import type { ServerEvent } from "../net/events";
import type { Gameplay } from "./gameplay";
import { OneCommand } from "./pending";
import { quietWorld } from "./quiet-world.fixture";
import { installWindowPlaces } from "./window-places";

let game: Gameplay;

beforeEach(() => {
	game = quietWorld(installWindowPlaces);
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

it("gives a window its place: the others close, a draft is asked about first, and some keep it waiting", () => {
	const open = (name: "statusWindow" | "unifiedBagModal" | "skillWindow"): { isVisible: boolean } => {
		const window = { isVisible: true };
		Object.assign(game, { [name]: window });
		return window;
	};
	const bag = open("unifiedBagModal");
	const skills = open("skillWindow");
	let agree = (): void => {};
	let hasDraft = true;
	game.addFeature({ windows: ["unifiedBagModal"] });
	game.addFeature({
		windows: ["skillWindow"],
		mayClose: (then) => {
			agree = then;
			return !hasDraft;
		},
	});
	const shown = vi.fn();
	game.openInPlace("statusWindow", shown);
	expect([bag.isVisible, skills.isVisible, shown.mock.calls.length]).toEqual([true, true, 0]);
	hasDraft = false;
	agree();
	expect([bag.isVisible, skills.isVisible, shown.mock.calls.length]).toEqual([false, false, 1]);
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
