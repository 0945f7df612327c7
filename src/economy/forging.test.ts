// A smith at work on a small practice world: what is added from the bag is asked for, checked, and told in what was made.

import { beforeEach, expect, it, vi } from "vitest";
import { goodsNamed } from "../../practice/rules/items";
import { clientIn, passOn, type TrialClient } from "../../practice/world/trial-client.fixture";
import { TrialWorld } from "../../practice/world/trial-world.fixture";
import type { Gameplay } from "../game/gameplay";
import { quietWorld } from "../game/quiet-world.fixture";
import type { NewCommand } from "../net/commands";
import { leave, part, pass, press, says, sheet } from "../panels/window.fixture";
import { installForging } from "./forging";

// Drives installForging against a trial server: send() carries the game's commands to the smith's
// client, and the client's events come back through game.receiveServerEvent. The window module is
// swapped for its fixture, so press(), says() and part() work on what the forging window would
// show. Vitest hoists the mock above the imports, which is why forging.ts gets the fixture too.
// The tests check both ends, the game's flow, panel and pending fields as well as the smith's own
// bag and open choice.
vi.mock("../panels/window", () => import("../panels/window.fixture"));

const [CRUMB, FLAME] = [1000, 994];
let game: Gameplay;
let smith: TrialClient;

const toasts = (): string[] => vi.mocked(game.spawnNotificationPopup).mock.calls.map(([text]) => text);
/**
 * Counts in the trial server's bag, not in the list the game was sent, so it proves what was
 * really used up. Empty places in the bag add 0.
 */
const held = (name: string): number =>
	smith.player.character.bag.reduce((sum, item) => sum + (item?.id === goodsNamed(name).id ? item.amount : 0), 0);
/** As the list of recipes does. */
const choose = (name: string): boolean => {
	const menu = game.serverSkillMenu!;
	// A name that isn't on the menu gives -1. There is no option at that place, so
	// openServerForgeOptions returns false, as it does for anything that isn't a weapon.
	const at = menu.options.findIndex(({ itemId }) => itemId === goodsNamed(name).id);
	return game.openServerForgeOptions!(menu, at);
};

const send = (command: NewCommand): boolean => passOn(smith, game, command);

beforeEach(() => {
	vi.useFakeTimers();
	vi.stubGlobal("HV_GameNetwork", {
		recovering: false,
		generation: 1,
		send,
	});
	vi.stubGlobal("HV_TCP", { active: () => true });
	game = quietWorld((session) => {
		Object.assign(session, { serverInventoryItems: [], serverSkillMenu: null, serverOnline: true, isLoaded: true });
		session.serverGeneration = 1;
		session.showServerSkillMenu = (menu) => {
			// Each showing makes a new menu object. The forging code compares menus by identity,
			// so after a refusal it has to take up game.serverSkillMenu again instead of the menu
			// it had sent.
			session.serverSkillMenu = { ...menu, session: session._characterSession, page: 0 };
			session.serverSkillMenuPanel = { isVisible: true } as never;
		};
		session.closeServerSkillMenu = () => {
			session.serverSkillMenu = session.serverSkillMenuPanel = null;
		};
		session.addFeature({
			hears: {
				skillMenu: (event) => session.showServerSkillMenu(event),
				inventory: ({ items }) => (session.serverInventoryItems = items),
			},
		});
	}, installForging);
	const bag = Object.entries({
		"Small Forge Hammer": 1,
		"Iron Ingot": 6,
		"Leather Strap": 3,
		"Iron Ore": 1,
		"Star Crumb": 2,
		"Flame Heart": 1,
		"Rough Wind": 1,
	}).map(([name, amount]) => ({ id: goodsNamed(name).id, amount, worn: 0 }));
	smith = clientIn(new TrialWorld(), { name: "Ayu", bag }, 10);
	// The order matters from here on: the game must listen before the inventory is sent, and needs
	// that inventory to judge materials. The last step opens the recipes, which choose() takes for
	// granted.
	smith.listen = game.receiveServerEvent;
	smith.session.inventoryEvent();
	smith.does({ type: "use", index: 2 });
	// Vitest runs a function returned from beforeEach as the clean-up after each test.
	return () => vi.useRealTimers();
});

it("adds what was chosen, and the weapon tells of it", () => {
	expect(choose("Iron Ingot")).toBe(false);
	expect(choose("Sword")).toBe(true);
	// Pressing a slot sets pick, and pressing a material fills that slot and sets pick back to
	// null. This ends with two crumbs chosen and the third slot waiting.
	press("forgeSlot0", `forgeMaterial${CRUMB}`, "forgeSlot1", `forgeMaterial${CRUMB}`, "forgeSlot2");
	// The number is what the bag holds, not what is left after the choices: it still says 2 with
	// both crumbs in slots.
	expect(says(`forgeMaterial${CRUMB}`)).toBe("Star Crumb · Beg 2");
	// The third crumb isn't there, and what isn't there can't be pressed.
	press(`forgeMaterial${CRUMB}`);
	expect(game.serverForgeFlow).toMatchObject({ slots: [CRUMB, CRUMB, 0], pick: 2 });
	// The flame goes into the third slot, then the first is opened again. Rough Wind would now
	// make [996, 1000, 994], two stones at once, so it is disabled although the bag has one.
	press(`forgeMaterial${FLAME}`, "forgeSlot0");
	// One stone is enough, unless it takes the other one's place.
	expect(part("forgeMaterial996")).toMatchObject({ enabled: false });
	// Going back only clears pick and leaves the slots alone. It is needed because forgeTry stands
	// on the page of slots, not on that of materials.
	sheet().back!.act();
	press("forgeTry");
	pass();
	expect(toasts()).toEqual(["Pembuatan berjaya: Sword"]);
	expect(game).toMatchObject({ serverSkillMenu: null, serverForgeWindow: null, serverForgePending: null });
	expect([held("Star Crumb"), held("Flame Heart"), held("Iron Ingot")]).toEqual([0, 0, 4]);
	const { bag, id } = smith.player.character;
	const sword = bag.find((item) => item?.id === goodsNamed("Sword").id);
	// The smith's id is split into its low and high 16 bits: an id of 150000 would give 18928 and
	// 2, as 2 * 65536 + 18928 = 150000.
	expect(sword?.cards).toEqual([255, (10 << 8) | 3, id & 0xffff, id >>> 16]);
});

it("comes back with everything chosen when the bag says no", () => {
	choose("Sword");
	press("forgeSlot1", `forgeMaterial${FLAME}`);
	// The stone goes while the choice is on its way; the codec finds out.
	const stone = [...smith.session.inventory.values()].find(({ itemId }) => itemId === FLAME)!;
	// Only the session's inventory loses the stone. The game's own list still has it, so forgeTry
	// stays enabled and the refusal comes after the press.
	smith.session.inventory.delete(stone.index);
	press("forgeTry");
	pass();
	expect(toasts()).toEqual(["Bahan forging tidak mencukupi dalam Beg."]);
	// The window was closed on sending. These slots come from the materials kept with the pending
	// command, with which the work is begun anew.
	expect(game.serverForgeFlow?.slots).toEqual([0, FLAME, 0]);
	expect(game.serverForgePending).toBeNull();
	expect(held("Iron Ingot")).toBe(6);
});

it("leads back to the recipes, or away from them", () => {
	choose("Sword");
	expect(game.serverSkillMenuPanel).toMatchObject({ isVisible: false });
	press("forgeBack");
	// Going back only hides and shows: the menu itself stays open, so a weapon can be chosen from
	// it again.
	expect(game.serverSkillMenuPanel).toMatchObject({ isVisible: true });
	choose("Sword");
	leave();
	pass();
	expect(game).toMatchObject({ serverSkillMenu: null, serverForgeWindow: null });
	// The server must hear the no as well, or its question would stay open with no window left to
	// answer it.
	expect(smith.player.choice).toBeUndefined();
});

it("opens beside a talk that has begun meanwhile", () => {
	game.addFeature({ windows: { serverDialog: { place: "stays" } } });
	game.serverDialog = { isVisible: true } as never;
	choose("Sword");
	expect(game.serverForgeWindow).toBeTruthy();
});

it("is put away with a no when something else closes it", () => {
	choose("Sword");
	game.isPlayerDead = true;
	game.closeWindows();
	pass();
	// The window's closed() handler clears the flow first and then cancels, so the close that
	// follows from cancelling finds nothing more to do.
	expect(game).toMatchObject({ serverSkillMenu: null, serverForgeFlow: null });
	expect(smith.player.choice).toBeUndefined();
});
