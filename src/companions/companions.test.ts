// Pets and homunculi on a small practice world: what is pressed in their window, tapped in the world and used from the bag
// reaches the server, and what comes of it is seen.

import { beforeEach, expect, it, vi } from "vitest";
import type { Character, Item } from "../../practice/people";
import { goodsNamed } from "../../practice/rules/items";
import { clientIn, type TrialClient } from "../../practice/world/trial-client.fixture";
import { TrialWorld } from "../../practice/world/trial-world.fixture";
import type { Gameplay } from "../game/gameplay";
import { meadow, quietWorld, standing } from "../game/quiet-world.fixture";
import type { ClientCommand, NewCommand } from "../net/commands";
import type { ServerItem } from "../net/features/bag";
import { installMoments } from "../online/moments";
import { installInvitations } from "../panels/invitations";
import { part, press, says, typed } from "../panels/window.fixture";
import { installCompanions } from "./install";

vi.mock("../panels/window", () => import("../panels/window.fixture"));

const pile = (name: string, amount: number, more: Partial<Item> = {}): Item => ({
	...{ id: goodsNamed(name).id, amount, worn: 0, ...more },
});

let trial: TrialWorld;
let game: Gameplay;
let ayu: TrialClient;
let sent: string[];
const walked = vi.fn();
const used = vi.fn();

const toasts = (): string[] => vi.mocked(game.spawnNotificationPopup).mock.calls.map(([text]) => text);
const rowOf = (name: string): ServerItem =>
	game.serverInventoryItems.find(({ itemId }) => itemId === goodsNamed(name).id)!;

/** Commands go out a moment after they were given, as over the real line. */
const FLUSH_MS = 16;
function send(command: NewCommand): boolean {
	sent.push(command.type);
	setTimeout(() => {
		const whole = { generation: ayu.session.generation, ...command } as ClientCommand;
		const bytes = ayu.session.command(whole);
		if (bytes) ayu.sends(bytes);
		else game.rejectQueuedSocialCommand(whole);
	}, FLUSH_MS);
	return true;
}
const pass = (): void => void vi.advanceTimersByTime(2 * FLUSH_MS);
const presses = (...names: string[]): void => {
	for (const name of names) {
		press(name);
		pass();
	}
};

function meet(own: Partial<Character>, job = 0): void {
	trial = new TrialWorld();
	ayu = clientIn(trial, { name: "Ayu", ...own }, job);
	Object.assign(game, { charId: ayu.player.character.id, charAccountId: ayu.player.id });
	ayu.listen = game.receiveServerEvent;
	ayu.session.inventoryEvent();
	for (const event of ayu.events) game.receiveServerEvent(event);
}

const tap = (serverId: number, serverKind: number): void =>
	game.handleMonsterTap({ serverId, serverKind, isDead: false, mesh: standing(2, 0, 3) } as never);

beforeEach(() => {
	vi.useFakeTimers();
	typed.length = 0;
	sent = [];
	walked.mockClear();
	used.mockClear();
	vi.stubGlobal("HV_GameNetwork", { recovering: false, generation: 1, send });
	vi.stubGlobal("HV_TCP", { active: () => true });
	game = quietWorld(
		(session) => {
			Object.assign(session, {
				...{ serverOnline: true, isLoaded: true, serverGeneration: 1, gat: meadow(), playerMesh: standing() },
				...{ serverInventoryItems: [], serverEntities: new Map(), _serverPeerCasts: new Map() },
				...{ serverEntity: () => undefined, isHeldBySkill: () => false, cancelServerWalkRoute: vi.fn() },
				...{ serverCell: (x: number, z: number) => ({ x: x + 30, y: z + 30 }), requestServerWalk: walked },
				...{ useItem: used, equipItem: used, handleMonsterTap: vi.fn(), applyPetAppearance: vi.fn() },
				...{ updateMonsters: vi.fn(), showServerWorld: vi.fn(), renderServerEntity: vi.fn() },
				...{ disposeServerEntity: vi.fn(), castSkill: vi.fn() },
			});
			session.addFeature({ hears: { inventory: ({ items }) => (session.serverInventoryItems = items) } });
		},
		installMoments,
		installInvitations,
		installCompanions,
	);
	return () => vi.useRealTimers();
});

it("tames a creature, hatches it, and looks after it", () => {
	meet({ bag: [pile("Lantern Candy", 2), pile("Pet Incubator", 1), pile("Bell Collar", 1), pile("Carrot", 1)] });
	const lunatic = trial.creature("Lunatic", { x: 32, y: 30 });
	trial.chance = 0.1;
	send({ type: "use", index: rowOf("Lantern Candy").index });
	pass();
	expect(toasts()).toEqual(["Pilih monster untuk ditangkap. Action Pet untuk batal."]);
	tap(ayu.player.id, 0);
	expect(game.companions.capture).not.toBeNull();
	tap(lunatic.id, 5);
	pass();
	expect(toasts().at(-1)).toBe("Pet berjaya ditangkap.");
	expect([lunatic.place.units.has(lunatic.id), rowOf("Lantern Candy").amount]).toEqual([false, 1]);

	game.useItem({ itemId: rowOf("Lunatic Egg").itemId });
	pass();
	expect([says("companionHint"), says("companionEgg")]).toEqual(["Pilih telur untuk ditetaskan.", ["Lunatic Egg"]]);
	presses("companionEgg0Choose");
	expect([says("companionName"), rowOf("Lunatic Egg"), rowOf("Pet Incubator")]).toEqual([
		"Lunatic · Lv.3",
		undefined,
		undefined,
	]);
	expect(says("companionState")).toBe(
		"Aktif\nHunger: 60 / 100    Intimacy: 250 / 1000\nGunakan Pet Incubator untuk menetaskan telur.",
	);

	presses("companionFeed");
	expect(says("companionState")).toContain("Hunger: 85 / 100    Intimacy: 270 / 1000");
	presses("companionFeed");
	expect(toasts().slice(-2)).toEqual(["Companion diberi makan.", "Feed gagal. Semak makanan dalam Beg."]);
	presses("companionDress", "companionHat0Choose");
	expect([says("companionUndress"), game.companions.pet?.accessoryItem]).toEqual([
		"Tanggalkan aksesori",
		goodsNamed("Bell Collar").id,
	]);
	typed.push("a".repeat(24), "Tepat");
	presses("companionRename");
	expect(toasts().at(-1)).toBe("Nama companion maksimum23bait.");
	presses("companionRename");
	expect([says("companionName"), part("companionRename")]).toMatchObject(["Tepat · Lv.3", { enabled: false }]);

	presses("companionReturn", "companionYes");
	expect([says("companionName"), ayu.player.pet, game.companionPending]).toEqual(["Tepat · Lv.3", undefined, null]);
	expect(ayu.player.character.bag.find((item) => item?.pet)?.pet).toMatchObject({
		name: "Tepat",
		renamed: true,
		hunger: 85,
	});
});
