/*
 * Checks the chat's measures as plain functions, and then the installed window's way of sending,
 * logging and refusing lines. The later tests run in a quiet world made anew for each of them, so
 * no history carries over. No chat UI is set up there, so the log can be checked without the
 * welcome lines.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { fontAdvances } from "../../data/font-advances";
import type { Gameplay } from "../../game/gameplay";
import { quietWorld } from "../../game/quiet-world.fixture";
import { installChatWindow } from "./chat";
import { chatSize, chatView, visibleRows } from "./measures";

it.each([
	["as asked", { width: 900, height: 200 }, 1920, { width: 900, height: 200 }],
	["within its limits", { width: 2000, height: 50 }, 1920, { width: 1200, height: 120 }],
	["beside the rest of the HUD", { width: 2000, height: 320 }, 1500, { width: 1055, height: 320 }],
	["as narrow as a narrow screen", { width: 700, height: 320 }, 600, { width: 260, height: 320 }],
	["as wide as a phone held upright, and lower", { width: 420 }, 780, { width: 748, height: 212 }],
	["as usual, where none was kept", { width: Number.NaN }, 1920, { width: 700, height: 320 }],
])("the chat is %s", (_, wanted, screen, size) => {
	expect(chatSize(wanted, screen)).toEqual(size);
});

it("has room for one to six rows", () => {
	// The second row comes at 158 and each further one takes 38 more, so the sixth comes at 310
	// (158 + 4 * 38).
	expect([120, 157, 158, 310, 320].map(visibleRows)).toEqual([1, 1, 2, 6, 6]);
});

it("scrolls no further than its log", () => {
	const rows = ["a", "b", "c", "d"];
	// Four rows with three in view leave one step to scroll, so an offset of 9 is cut to 1.
	expect(chatView(rows, 9, 3)).toEqual({ offset: 1, farthest: 1, rows: ["a", "b", "c"] });
	expect(chatView(rows, -1, 3)).toEqual({ offset: 0, farthest: 1, rows: ["b", "c", "d"] });
});

let game: Gameplay;
beforeEach(() => {
	vi.stubGlobal("HV_FONT_ADVANCES", fontAdvances);
	game = quietWorld(installChatWindow);
	game.showSpeechBubble = vi.fn();
});

it("says aloud what is meant for nobody else, and forgets what was said long ago", () => {
	const whispered = vi.fn();
	game.addFeature({ commands: { "/w": whispered } });
	// What somebody else takes may be longer: the name ahead of a private message isn't said.
	const letter = `Budi ${"a".repeat(200)}`;
	game.sendChatMessage(`/w ${letter}`);
	expect(whispered).toHaveBeenCalledWith(letter);
	game.sendChatMessage("  Hai\tsemua ");
	expect(game.chatHistory).toMatchObject([{ sender: "Wanderer", text: "Hai semua" }]);
	// With the greeting above this makes 51 lines; the log keeps 50, so the greeting falls out and
	// "baris 0" becomes the oldest.
	for (let line = 0; line < 50; line++) game.sendChatMessage(`baris ${line}`);
	expect([game.chatHistory.length, game.chatHistory[0]!.text]).toEqual([50, "baris 0"]);
});

it.each([
	["a".repeat(201), "Chat maksimum 200 aksara."],
	["あ".repeat(100), "Mesej terlalu panjang untuk aksara ini."],
])("says why a line is too long for the server, and nothing else", (line, reason) => {
	// The second case has just 100 characters, so it is refused for something other than the limit
	// of 200 and gets the other reason.
	game.sendChatMessage(line);
	expect(game.chatHistory).toEqual([]);
	expect(vi.mocked(game.spawnNotificationPopup).mock.calls).toEqual([[reason, "#ffffff"]]);
});
