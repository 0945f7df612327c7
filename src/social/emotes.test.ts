// Feelings go out at a pace, and show over whoever has them.

import { beforeEach, expect, it, vi } from "vitest";
import type { Gameplay } from "../game/gameplay";
import { quietWorld } from "../game/quiet-world.fixture";
import { EMOTES, installEmotes } from "./emotes";

let game: Gameplay;
const send = vi.fn(() => true);
const said = vi.fn();
/**
 * Takes the recorded calls out as it reads them, so each use gives only what was sent since the
 * last one.
 */
const sent = (): unknown[] => send.mock.calls.splice(0).map(([command]: unknown[]) => command);

beforeEach(() => {
	vi.useFakeTimers();
	vi.stubGlobal("HV_GameNetwork", { send });
	game = quietWorld((session) => {
		// said returns undefined, so this answers true to whatever line reaches it, and said
		// remembers the line.
		session.addFeature({ words: (line) => !said(line) });
		Object.assign(session, { serverOnline: true, charAccountId: 1, serverEffectActor: () => undefined });
	}, installEmotes);
	return () => vi.useRealTimers();
});

it("sends what is typed or chosen, at most one in a second and a half", () => {
	// The words become keys of one object, where a duplicate would silently replace the earlier
	// emote.
	expect(new Set(EMOTES.map(([, , word]) => word)).size).toBe(34);
	game.sendChatMessage(" /LV2 ");
	// One millisecond short of the pause, so the next emote is turned down with a notice.
	vi.advanceTimersByTime(1499);
	game.executeAction("emote_3");
	expect(sent()).toEqual([{ type: "emote", emotion: 14 }]);
	expect(game.spawnNotificationPopup).toHaveBeenCalledWith("Tunggu sekejap sebelum emote berikutnya.", "#ffffff");
	vi.advanceTimersByTime(1);
	// A send that fails doesn't start the pause, so the emote right after it goes out too.
	send.mockReturnValueOnce(false);
	game.executeAction("emote_dice");
	game.executeAction("emote_3");
	expect(sent()).toEqual([58, 3].map((emotion) => ({ type: "emote", emotion })));
	game.sendChatMessage("/lv2 hi");
	game.serverOnline = false;
	// A name that plain objects inherit must not pass for a command.
	game.sendChatMessage("/constructor");
	game.sendChatMessage("/...");
	expect(said.mock.calls).toEqual([["/lv2 hi"], ["/constructor"], ["/..."]]);
	expect(sent()).toEqual([]);
});

it("shows what has a picture, as long as its sheet lasts", () => {
	const tell = (event: object): void => game.receiveServerEvent({ generation: 1, ...event } as never);
	tell({ type: "emote", id: 9, emotion: 3 });
	tell({ type: "emote", id: 9, emotion: 200 });
	const shown = vi.mocked(game.hangSign).mock.calls;
	expect(shown.map(([unit]) => unit)).toEqual([9]);
	// 1440 lies within the bounds of 1200 and 4500, so it is the plain product of 12 frames and a
	// delay of 120.
	expect(shown[0]![2]).toMatchObject({ lasts: 1440, picture: { once: true, sheet: { frames: 12 } } });
	// Id 1 is the player's own account, whose sign stays up.
	tell({ type: "vanish", id: 1, reason: 1 });
	expect(game.takeSign).not.toHaveBeenCalled();
	tell({ type: "vanish", id: 9, reason: 1 });
	expect(game.takeSign).toHaveBeenCalledWith(9, "emote");
});
