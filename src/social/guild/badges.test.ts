/*
 * Puts people in sight of a quiet world, feeds server events to the badges, and reads back which
 * guilds were asked for and which signs were hung. The clock stands still unless a trial moves it,
 * so the wait between two requests can be tested to the millisecond. Clock, requests, actors and
 * game are reset before each trial.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { fontAdvances } from "../../data/font-advances";
import type { Gameplay } from "../../game/gameplay";
import { quietWorld } from "../../game/quiet-world.fixture";
import type { NewEvent } from "../../net/events";
import { noGuild } from "../../net/features/guild/state";
import { runClock } from "../../shell/clock";
import { installGuildBadges } from "./badges";

let game: Gameplay;
let now: number;
let asked: number[];

const hear = (event: NewEvent): void => game.receiveServerEvent({ generation: 1, ...event } as never);
const emblem = (guildId: number, version: number): void =>
	hear({ type: "guildEmblem", guildId, version, pixels: [], source: `data:${guildId}/${version}` });

/** Somebody of that guild comes into sight, or takes a step. */
function see(serverId: number, guildId: number, guildEmblemVersion = 1): void {
	// The record calls the version emblemVersion, the actor guildEmblemVersion; a badge is drawn
	// from the actor.
	const record = { id: serverId, guildId, emblemVersion: guildEmblemVersion };
	const actor = { serverId, serverKind: 0, guildId, guildEmblemVersion, name: "Budi", nameLabel: null };
	game.serverEntities.set(serverId, record as never);
	actors.set(serverId, actor);
	for (const { unitShown } of game.features) unitShown?.(actor as never);
}
const actors = new Map<number, object>();
const signs = (): [unit: number, address: string][] =>
	vi.mocked(game.hangSign).mock.calls.map(([unit, , { picture }]) => [unit, picture!.address]);

beforeEach(() => {
	vi.stubGlobal("HV_FONT_ADVANCES", fontAdvances);
	now = 50_000;
	runClock(() => now);
	asked = [];
	actors.clear();
	game = quietWorld((session) => {
		Object.assign(session, { serverEntities: new Map(), serverEntity: (id: number) => actors.get(id) });
		// Push returns the new length, which is never zero, so the request counts as sent and its
		// time is kept.
		Object.assign(session, { guild: noGuild(), guildCommand: ({ target }: { target: number }) => asked.push(target) });
	}, installGuildBadges);
	game.socialReady = () => true;
	return () => runClock();
});

it("asks once for the emblem of thirty people, and shows it beside each name", () => {
	for (let unit = 1; unit <= 30; unit++) see(unit, 5);
	see(31, 0);
	// Neither guild 0 nor version 0 leads to a request, which leaves 5 alone.
	see(32, 6, 0);
	expect(asked).toEqual([5]);
	emblem(5, 1);
	expect(new Set(signs().map(([unit]) => unit)).size).toBe(30);
});

it("follows a guild to its next emblem, also on whoever takes the next step", () => {
	see(1, 5);
	emblem(5, 1);
	hear({ type: "guildIdentity", id: 1, guildId: 5, emblemVersion: 2 });
	expect(game.serverEntities.get(1)).toMatchObject({ guildId: 5, emblemVersion: 2 });
	// The server was asked a moment ago.
	expect(asked).toEqual([5]);
	// Exactly 3000 ms is enough, since only a shorter wait is turned away.
	now += 3000;
	see(1, 5, 2);
	expect(asked).toEqual([5, 5]);
	emblem(5, 2);
	expect(signs().at(-1)).toEqual([1, "data:5/2"]);
});

it("knows 64 emblems, and lets the lowest number go", () => {
	for (let guild = 10; guild < 74; guild++) emblem(guild, 1);
	// With 64 known, the lowest, 10, goes before 2 is added, so 2 stays although it is lower
	// still.
	emblem(2, 1);
	expect([game.guildEmblems.size, game.guildEmblems.has(10), game.guildEmblems.has(2)]).toEqual([64, false, true]);
});

it("knows a version by its last two bytes, as the packets of people have no more", () => {
	see(1, 5, 3);
	// 0x10003 is 65539, and its last two bytes are 3, the version the actor wears.
	emblem(5, 0x10003);
	expect(signs()).toEqual([[1, "data:5/65539"]]);
});
