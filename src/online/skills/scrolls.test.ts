// A scroll in the hands of a player: it waits for its target until it is cast or given back.

import { beforeEach, expect, it, vi } from "vitest";
import type { Gameplay } from "../../game/gameplay";
import { meadow, quietWorld, standing } from "../../game/quiet-world.fixture";
import { installSkillAim } from "../../game/skill-aim";
import type { NewCommand } from "../../net/commands";
import type { ServerEvent } from "../../net/events";
import { MONSTER, PLAYER } from "../../net/unit-kinds";
import { installItemSkillOffer } from "./scrolls";

const HEAL = { offerId: 7, skill: 28, level: 5, inf: 16, sp: 0, range: 9, name: "Heal", target: "Support" } as const;
/**
 * The range of 0 has to come out as 1, since profileOfOffer keeps it between 1 and 1023. The id
 * comes from the label table, by skill number.
 */
const COLD_BOLT = { ...HEAL, offerId: 8, skill: 14, inf: 1, range: 0, name: "", target: "Attack" } as const;

let game: Gameplay;
let sent: NewCommand[];
let isRefused: boolean;

/**
 * Generation 1 is the world's own serverGeneration; an event that brings another one overrides it.
 */
const hear = (event: object): void => game.receiveServerEvent({ generation: 1, ...event } as ServerEvent);
const offer = (what: object): void => hear({ type: "itemSkillOffer", ownerCharId: 3, ...what });
/**
 * An offer that couldn't be aimed when it came gets its next chance in everyFrame, so the tests
 * step the features by hand.
 */
const frame = (): void => {
	for (const { everyFrame } of game.features) everyFrame?.(16, 0);
};
/**
 * Undefined both when nothing is aimed and when the aimed skill isn't from an item.
 */
const waitsFor = (): number | undefined => game.pendingSkillTarget?.itemOfferId;
const someone = (serverKind: number) => ({ serverId: 5, serverKind, mesh: standing(3, 0, 0) }) as never;

beforeEach(() => {
	sent = [];
	isRefused = false;
	vi.stubGlobal("HV_GameNetwork", { recovering: false, send: (command: NewCommand) => sent.push(command) });
	vi.stubGlobal("HV_TCP", { active: () => true });
	game = quietWorld(
		(session) => {
			Object.assign(session, { serverOnline: true, isLoaded: true, playerMesh: standing(), gat: meadow() });
			Object.assign(session, {
				_serverCastRequest: null,
				_serverApproach: null,
				serverSkillMenu: null,
				skillCast: null,
			});
			Object.assign(session, { charId: 3, charAccountId: 9, serverGeneration: 1, targetMonster: null });
			session.cancelServerWalkRoute = session.stopWalking = session.cancelServerApproach = vi.fn();
			// The offer code extends this method, so a call from a test also gives the scroll
			// back.
			session.cancelSkillCast = () => void (session.pendingSkillTarget = null);
			// A refusal leaves everything as it was. A success ends the aim and notes the request,
			// and that note keeps later frames from aiming again.
			session.beginSkillCast = vi.fn((profile, context) => {
				if (isRefused) return false;
				session.pendingSkillTarget = null;
				session._serverCastRequest = { profile, context } as never;
				return true;
			});
		},
		installSkillAim,
		installItemSkillOffer,
	);
});

it("asks whom to heal while nobody is chosen, and strikes the chosen creature at once", () => {
	offer(HEAL);
	expect(waitsFor()).toBe(7);
	expect(game.spawnNotificationPopup).toHaveBeenCalledWith("Tap diri atau sasaran untuk Heal", expect.anything());
	game.targetMonster = someone(MONSTER);
	offer(COLD_BOLT);
	expect(game.beginSkillCast).toHaveBeenCalledExactlyOnceWith(
		expect.objectContaining({ itemOfferId: 8, id: "mg_coldbolt", range: 1, cost: 0 }),
		expect.objectContaining({ monster: game.targetMonster }),
	);
	// The second offer takes the place of the first without giving it back, so no cancel for offer
	// 7 goes out.
	expect(sent).toEqual([]);
});

it("waits for another target when the first can't be had, but not for who turns to another skill", () => {
	game.targetMonster = someone(PLAYER);
	isRefused = true;
	offer(HEAL);
	expect(waitsFor()).toBeUndefined();
	// The offer has outlived the refusal and the player has been asked already, so the frame sets
	// the aim itself without another startSkill.
	frame();
	expect(waitsFor()).toBe(7);
	game.castSkill("pr_gloria");
	// The scroll was given back before the other skill began; a further frame must not bring its
	// aim back.
	frame();
	expect([waitsFor(), sent]).toMatchObject([undefined, [{ type: "itemSkillCancel", offerId: 7 }]]);
	// An open menu stops the aim before the player counts as asked: the offer is held, but nothing
	// waits for a target yet.
	game.serverSkillMenu = {} as never;
	offer(COLD_BOLT);
	frame();
	expect([waitsFor(), game.serverItemSkillOffer?.offerId]).toEqual([undefined, 8]);
	// While it waits it keeps the player from letters and stores, so it mustn't do so unseen.
	game.serverSkillMenu = null;
	// With the menu closed and nobody chosen, this frame is the first to ask, and the aim stays
	// open.
	game.targetMonster = null;
	frame();
	expect(waitsFor()).toBe(8);
});

it("is given back by the player's own hand, and gone once it was cast", () => {
	offer(HEAL);
	game.cancelSkillCast();
	expect(sent).toEqual([
		{ type: "itemSkillCancel", offerId: 7, ownerCharId: 3, clientSession: game._characterSession },
	]);
	offer(HEAL);
	// Closed by the server, so the aim and the offer both go.
	hear({ type: "itemSkillClosed", ownerCharId: 3, offerId: 7, reason: "sent" });
	expect([waitsFor(), game.serverItemSkillOffer]).toEqual([undefined, null]);
	isRefused = true;
	// A skill on oneself has no other target to try, so a refusal ends the offer at once and warns
	// the player.
	offer({ ...HEAL, target: "Self" });
	expect(game.serverItemSkillOffer).toBeNull();
	expect(game.spawnNotificationPopup).toHaveBeenLastCalledWith(
		"Skill item belum dihantar. Guna item semula.",
		"#facc15",
	);
});
