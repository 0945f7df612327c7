// Pets and homunculi on a small practice world: what is pressed in their window, tapped in the world and used from the bag
// reaches the server, and what comes of it is seen.

import { beforeEach, expect, it, vi } from "vitest";
import type { Character, Item } from "../../practice/people";
import { born } from "../../practice/rules/homunculi";
import { goodsNamed } from "../../practice/rules/items";
import { clientIn, passOn, type TrialClient } from "../../practice/world/trial-client.fixture";
import { TrialWorld } from "../../practice/world/trial-world.fixture";
import type { Gameplay } from "../game/gameplay";
import { meadow, quietWorld, standing } from "../game/quiet-world.fixture";
import type { NewCommand } from "../net/commands";
import type { ServerItem } from "../net/features/bag";
import { installMoments } from "../online/moments";
import { part, pass, presses, says, typed } from "../panels/window.fixture";
import { installCompanions } from "./install";

// Vitest hoists this above the imports, so the client draws its windows with the same fixture that
// `presses`, `says` and `part` read from.
vi.mock("../panels/window", () => import("../panels/window.fixture"));

const pile = (name: string, amount: number, more: Partial<Item> = {}): Item => ({
	id: goodsNamed(name).id,
	amount,
	worn: 0,
	...more,
});

/**
 * `game` is made anew before each test, `trial` and `ayu` only by `meet`, which needs `game` to
 * exist. A test that calls no `meet` has no server behind it.
 */
let trial: TrialWorld;
let game: Gameplay;
let ayu: TrialClient;
let sent: string[];
const MONSTER = 5;
/**
 * Lies beneath the aim's own `requestServerWalk`, so it counts just the taps that no aim has
 * swallowed.
 */
const walked = vi.fn();
const used = vi.fn();

const toasts = (): string[] => vi.mocked(game.spawnNotificationPopup).mock.calls.map(([text]) => text);
/**
 * The `!` only quiets the type: once the last of a pile is gone this gives undefined, and the
 * hatching test relies on that.
 */
const rowOf = (name: string): ServerItem =>
	game.serverInventoryItems.find(({ itemId }) => itemId === goodsNamed(name).id)!;

/**
 * Stands in for the network: notes the type of the command, then hands it to the practice world as
 * Ayu's. The result matters, since an aim is given up only when its command counts as sent.
 */
const send = (command: NewCommand): boolean => {
	sent.push(command.type);
	return passOn(ayu, game, command);
};

/**
 * Puts Ayu into a new practice world and ties her to the client. The ids are set before any event
 * is handed over, and what she was told before the client listened is replayed at the end, so both
 * sides start from the same state.
 */
function meet(own: Partial<Character>, job = 0): void {
	trial = new TrialWorld();
	ayu = clientIn(trial, { name: "Ayu", ...own }, job);
	Object.assign(game, { charId: ayu.player.character.id, charAccountId: ayu.player.id });
	ayu.listen = game.receiveServerEvent;
	ayu.session.inventoryEvent();
	for (const event of ayu.events) game.receiveServerEvent(event);
}

/**
 * The mesh position counts only for an aim at a place; the cell would then be (32, 33), as
 * `serverCell` adds 30 to both axes.
 */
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
			// The bare session that the companions are installed on. What they wrap, such as
			// `requestServerWalk` and `useItem`, has to be there first.
			Object.assign(session, {
				serverOnline: true,
				isLoaded: true,
				serverGeneration: 1,
				gat: meadow(),
				playerMesh: standing(),
				serverInventoryItems: [],
				serverEntities: new Map(),
				_serverPeerCasts: new Map(),
				serverEntity: () => undefined,
				// If this were true, `beginCompanionAim` would only warn, and no aim would ever
				// start.
				isHeldBySkill: () => false,
				cancelServerWalkRoute: vi.fn(),
				serverCell: (x: number, z: number) => ({ x: x + 30, y: z + 30 }),
				requestServerWalk: walked,
				useItem: used,
				equipItem: used,
				handleMonsterTap: vi.fn(),
				applyPetAppearance: vi.fn(),
				updateMonsters: vi.fn(),
				syncServerEntities: vi.fn(),
				renderServerEntity: vi.fn(),
				disposeServerEntity: vi.fn(),
				castSkill: vi.fn(),
				// Without PvP another player is no target for `homAttack`, which the tap on Ayu
				// herself depends on.
				isServerPvpMap: () => false,
			});
			// Keeps the bag as the server last told it; `rowOf` looks things up in this list.
			session.addFeature({ hears: { inventory: ({ items }) => (session.serverInventoryItems = items) } });
		},
		installMoments,
		installCompanions,
	);
	// Vitest runs a function returned from `beforeEach` after the test. The windows close while
	// the timers are still the fake ones.
	return () => {
		game.closeWindows();
		vi.useRealTimers();
	};
});

it("tames a creature, hatches it, and looks after it", () => {
	meet({ bag: [pile("Lantern Candy", 2), pile("Pet Incubator", 1), pile("Bell Collar", 1), pile("Carrot", 1)] });
	const lunatic = trial.creature("Lunatic", { x: 32, y: 30 });
	// With the roll fixed at 0.1 the catch below succeeds.
	trial.chance = 0.1;
	send({ type: "use", index: rowOf("Lantern Candy").index });
	pass();
	expect(toasts()).toEqual(["Pilih monster untuk ditangkap. Action Pet untuk batal."]);
	// Kind 0 is a player. `tame` passes over whatever is no monster, so the capture stays open for
	// the next tap.
	tap(ayu.player.id, 0);
	expect(game.companions.capture).not.toBeNull();
	tap(lunatic.id, MONSTER);
	pass();
	expect(toasts().at(-1)).toBe("Pet berjaya ditangkap.");
	expect([lunatic.place.units.has(lunatic.id), rowOf("Lantern Candy").amount]).toEqual([false, 1]);

	game.useItem({ itemId: rowOf("Lunatic Egg").itemId });
	pass();
	expect([says("companionHint"), says("companionEgg")]).toEqual(["Pilih telur untuk ditetaskan.", ["Lunatic Egg"]]);
	presses("companionEgg0Choose");
	// Hatching takes both the egg and the incubator out of the bag, hence the two undefined rows.
	expect([says("companionName"), rowOf("Lunatic Egg"), rowOf("Pet Incubator")]).toEqual([
		"Lunatic · Lv.3",
		undefined,
		undefined,
	]);
	expect(says("companionState")).toBe(
		"Aktif\nHunger: 60 / 100    Intimacy: 250 / 1000\nGunakan Pet Incubator untuk menetaskan telur.",
	);

	// One feeding adds 25 to hunger (60 to 85) and 20 to intimacy (250 to 270). It eats the only
	// Carrot, so the second one fails.
	presses("companionFeed");
	expect(says("companionState")).toContain("Hunger: 85 / 100    Intimacy: 270 / 1000");
	presses("companionFeed");
	expect(toasts().slice(-2)).toEqual(["Companion diberi makan.", "Feed gagal. Semak makanan dalam Beg."]);
	presses("companionDress", "companionHat0Choose");
	expect([says("companionUndress"), game.companions.pet?.accessoryItem]).toEqual([
		"Tanggalkan aksesori",
		goodsNamed("Bell Collar").id,
	]);
	// Answers for the two rename prompts, taken in order. The first is 24 bytes long, one more
	// than allowed, and is refused; the second goes through and uses up the renaming.
	typed.push("a".repeat(24), "Tepat");
	presses("companionRename");
	expect(toasts().at(-1)).toBe("Nama companion maksimum23bait.");
	presses("companionRename");
	expect([says("companionName"), part("companionRename")]).toMatchObject(["Tepat · Lv.3", { enabled: false }]);

	// The pet leaves the world but isn't lost: name, hunger and the mark that it was renamed
	// travel with the item in the bag.
	presses("companionReturn", "companionYes");
	expect([says("companionName"), ayu.player.pet, game.companionPending]).toEqual(["Tepat · Lv.3", undefined, null]);
	expect(ayu.player.character.bag.find((item) => item?.pet)?.pet).toMatchObject({
		name: "Tepat",
		renamed: true,
		hunger: 85,
	});
});

it("keeps the creature to be tamed and the egg to be hatched when another window opens unasked, or the bag", () => {
	meet({ bag: [pile("Lantern Candy", 1), pile("Pet Incubator", 1)] });
	// Opens the party window from within a server event, so it doesn't count as the player's
	// choice. Opened by the player, the same window would cancel both the capture and the eggs.
	game.addFeature({ hears: { partyInvite: () => void game.openInPlace("partyWindow", () => {}) } });
	const invite = (): void => game.receiveServerEvent({ type: "partyInvite" } as never);
	const lunatic = trial.creature("Lunatic", { x: 32, y: 30 });
	trial.chance = 0.1;
	send({ type: "use", index: rowOf("Lantern Candy").index });
	pass();
	invite();
	tap(lunatic.id, MONSTER);
	pass();
	game.useItem({ itemId: rowOf("Lunatic Egg").itemId });
	pass();
	invite();
	// The invitation has taken the place of the egg list, yet the choice itself is kept: the pet
	// action brings the list back, also after the bag was open.
	expect(game.companionWindow).toBeNull();
	game.executeAction("pet");
	game.openInPlace("unifiedBagModal", () => {});
	game.executeAction("pet");
	presses("companionEgg0Choose");
	expect(says("companionName")).toBe("Lunatic · Lv.3");
});

it("lets no window that comes unasked take a draft away", () => {
	const mayClose = vi.fn(() => false);
	game.addFeature({ windows: { mailWindow: { mayClose } } });
	game.mailWindow = { isVisible: true } as never;
	game.openInPlace("partyWindow", () => {}, true);
	// One call without arguments: the open window was asked whether it may close, and that it
	// refuses is respected.
	expect(mayClose.mock.calls).toEqual([[]]);
	game.mailWindow = null;
});

const RAM = 6002;
const ALCHEMIST = 18;
const withRam = (more = {}): Partial<Character> => ({
	homunculus: { ...born(RAM, 1000), skillPoints: 1, skills: { 8006: 2 }, ...more },
});
const presence = (): string => String(says("companionState")).split("\n")[0]!;

it("sends the homunculus where the next tap says, and only that one", () => {
	meet(withRam(), ALCHEMIST);
	trial.pass(100);
	const one = ayu.player.homunculus!;
	const foe = trial.creature("Poring", { x: 32, y: 33 }, { hp: 5 });
	game.executeAction("homunculus");
	expect([says("companionName"), presence()]).toEqual(["Bulu · Lv.1", "Aktif"]);
	presses("companionAttack");
	expect([game.companionWindow, toasts().at(-1)]).toEqual([null, "Tap sasaran. Action Homunculus untuk batal."]);
	// The aim wants a foe, so a tap on the ground is swallowed: it neither walks the player nor
	// uses up the aim. The tap on Ayu herself does no more.
	game.requestServerWalk(4, 4);
	tap(ayu.player.id, 0);
	expect([walked.mock.calls.length, game.companionAim?.type]).toEqual([0, "homAttack"]);
	tap(foe.id, MONSTER);
	pass();
	expect([game.companionAim, one.aim]).toEqual([null, { target: foe.id, lasting: true }]);
	trial.pass(8000);
	expect([foe.hp, one.aim, game.companions.homunculus!.exp]).toEqual([0, undefined, foe.breed.exp]);

	game.executeAction("homunculus");
	presses("companionGo");
	// Becomes cell (5 + 30, 6 + 30) = (35, 36). Sending the order ends the aim, so the same tap a
	// second time walks the player.
	game.requestServerWalk(5, 6);
	pass();
	trial.pass(3000);
	expect([one.x, one.y]).toEqual([35, 36]);
	game.requestServerWalk(5, 6);
	expect(walked).toHaveBeenCalledTimes(1);
});

it.each<[name: string, ends: () => void]>([
	[
		"the button that gives it up",
		() => {
			// Beginning an aim closed the window, so it has to be opened again to reach the
			// button.
			game.executeAction("homunculus");
			presses("companionGiveUp");
		},
	],
	["another map", () => game.receiveServerEvent({ type: "warp", generation: 2 } as never)],
	["its death", () => ayu.player.homunculus!.suffers(9999)],
	["a window that is opened for something else", () => game.openInPlace("partyWindow", () => {})],
])("an aim ends with %s, and the tap after it walks", (_, ends) => {
	meet(withRam(), ALCHEMIST);
	trial.pass(100);
	game.executeAction("homunculus");
	presses("companionAttack");
	expect(game.companionAim).not.toBeNull();
	ends();
	game.requestServerWalk(1, 1);
	// A single walk shows that the aim was gone before the tap. Had the tap itself found it
	// outdated, it would have been swallowed.
	expect([game.companionAim, walked.mock.calls.length]).toEqual([null, 1]);
});

it("learns, and uses what it has learned at the level that is wanted", () => {
	meet(withRam(), ALCHEMIST);
	trial.pass(100);
	game.showCompanionWindow("skills");
	expect([says("companionPoints"), says("companionSkill")]).toEqual([
		"Skill points: 1",
		["Change Places · Lv.0", "Woollen Guard · Lv.2", "Thick Fleece · Lv.0"],
	]);
	// The first skill is still at level 0 and can't be used. Learning it spends the only point,
	// which turns the two buttons round.
	presses("companionSkill0Choose");
	expect(part("companionUse")).toMatchObject({ text: "Guna pada watak sendiri", enabled: false });
	presses("companionLearn");
	expect([part("companionLearn"), part("companionUse"), game.companionPending]).toMatchObject([
		{ enabled: false },
		{ enabled: true },
		null,
	]);
	presses("companionSkills", "companionSkill1Choose");
	// Woollen Guard is learned up to level 2, so 3 is refused and 1 is taken; the skill is then
	// used at 1.
	typed.push("3", "1");
	presses("companionLevel", "companionLevel");
	expect([toasts().at(-1), says("companionLevel")]).toEqual(["Level skill tidak sah.", "Level guna: 1"]);
	presses("companionUse");
	expect([game.companionWindow, ayu.player.change.gearDef]).toEqual([null, 1]);
});

it("falls, rises, rests and is let go", () => {
	meet(withRam(), ALCHEMIST);
	trial.pass(100);
	// Asks the practice server directly, past the client, then lets five seconds go by for the
	// cast to finish. The client learns of the outcome only through events.
	const cast = (skill: number, level = 1): void => {
		ayu.asks("UseSkillToId", { skill, level, target: ayu.player.id });
		trial.pass(5000);
	};
	game.showCompanionWindow("homunculus");
	ayu.player.homunculus!.suffers(9999);
	// The empty object merely asks that the revive part is there.
	expect([presence(), part("companionRevive"), part("companionFeed")]).toMatchObject(["Mati", {}, { enabled: false }]);
	cast(247, 5);
	expect(presence()).toBe("Aktif");
	cast(244);
	expect(presence()).toBe("Berehat");
	cast(243);
	presses("companionDelete");
	expect(says("companionQuestion")).toBe("Padam Bulu secara kekal? Homunculus ini akan hilang.");
	presses("companionYes");
	expect([game.companions.homunculus, ayu.player.character.homunculus, game.companionPending]).toEqual([
		null,
		undefined,
		null,
	]);
	expect(says("companionName")).toBe("Tiada homunculus di peta.");
});

it("is called after its owner, and not while it fights by order", () => {
	meet(withRam(), ALCHEMIST);
	trial.pass(100);
	const { id } = ayu.player.homunculus!;
	// Runs one frame of the client and gives back what was sent during it, with earlier commands
	// cleared away.
	const frame = (now: number): string[] => {
		sent = [];
		game.updateMonsters(16, now);
		return sent;
	};
	// Six cells from the player, one more than the homunculus may be away before it is called.
	game.serverEntities.set(id, { x: 36, y: 30 } as never);
	const now = performance.now() + 10_000;
	expect([0, 499, 500].map((later) => frame(now + later))).toEqual([["homFollow"], [], ["homFollow"]]);
	// The foe must be in sight and have HP, or the order to attack would lapse at once and the
	// calls go on.
	game.serverEntities.set(77, { x: 36, y: 30, hp: 9 } as never);
	game.sendCompanionCommand({ type: "homAttack", id, target: 77, continuous: true });
	expect(frame(now + 5000)).toEqual([]);
});

it("waits for one answer at a time, and gives up on it", () => {
	meet({ pet: { hunger: 60, intimacy: 250, since: 1000, creature: 1063, name: "Tepat" } });
	trial.pass(100);
	// Keeps the server from answering, so the feeding stays pending. Refreshing remains possible
	// meanwhile, and after eight seconds the client stops waiting.
	ayu.player.present = false;
	game.executeAction("pet");
	presses("companionFeed");
	expect([part("companionPerform"), part("companionRefresh")]).toMatchObject([{ enabled: false }, { enabled: true }]);
	vi.advanceTimersByTime(8000);
	expect([toasts().at(-1), part("companionPerform")]).toMatchObject([
		"Belum ada jawapan. Semak status companion sebelum cuba lagi.",
		{ enabled: true },
	]);
});
