// Two players and a store that buys, on a small practice world, through the window that both of them see.

import { beforeEach, expect, it, vi } from "vitest";
import type { Character } from "../../../practice/people";
import { goodsNamed } from "../../../practice/rules/items";
import { clientIn, passOn, type TrialClient } from "../../../practice/world/trial-client.fixture";
import { TrialWorld } from "../../../practice/world/trial-world.fixture";
import type { Gameplay } from "../../game/gameplay";
import { quietWorld } from "../../game/quiet-world.fixture";
import type { NewCommand } from "../../net/commands";
import { leave, part, pass, presses, says, typed } from "../../panels/window.fixture";
import { installBuyingStore } from "./install";

// Vitest lifts this above the imports, so the store installed below draws into the same fixture
// that `presses` and `says` work on.
vi.mock("../../panels/window", () => import("../../panels/window.fixture"));

const STORE_SKILL = 2535;
const PERMIT = "Shabby Purchase Street Stall";
/**
 * A stack for the bag, named instead of numbered. `more` comes last and so can override the other
 * fields.
 */
const pile = (name: string, amount: number, more = {}) => ({ id: goodsNamed(name).id, amount, worn: 0, ...more });

let trial: TrialWorld;
/** Each has a screen of their own. */
let screens: Map<TrialClient, Gameplay>;
/**
 * Whose turn it is. `game`, `toasts` and `send` read it at the time of the call, so assigning it
 * is enough to change seats.
 */
let acting: TrialClient;
let ayu: TrialClient;
let budi: TrialClient;

const game = (): Gameplay => screens.get(acting)!;
/**
 * Every popup of the acting player's screen since the test began, oldest first. Comparing the
 * whole list therefore also proves that nothing else was said.
 */
const toasts = (): string[] => vi.mocked(game().spawnNotificationPopup).mock.calls.map(([text]) => text);
/**
 * Adds up all stacks of the thing; empty places in the bag count as nothing.
 */
const held = ({ player }: TrialClient, name: string): number =>
	player.character.bag.reduce((sum, item) => sum + (item?.id === goodsNamed(name).id ? item.amount : 0), 0);

const send = (command: NewCommand): boolean => passOn(acting, game(), command);

/**
 * Ties a client of the practice world to a game of its own. What the client hears goes to that
 * game, and `screens` leads from the one to the other.
 */
function sitDown(name: string, own: Partial<Character>): TrialClient {
	const client = clientIn(trial, { name, ...own });
	const screen = quietWorld((session) => {
		Object.assign(session, { serverInventoryItems: [], serverSkillMenu: null });
		// The server lists what one could learn, too.
		session.serverSkillLevels = new Map([[STORE_SKILL, { id: STORE_SKILL, level: 0 } as never]]);
		// A trade or a vending store under way would make `showBuyingStoreWindow` refuse, so these
		// begin as null.
		Object.assign(session, { serverOnline: true, isLoaded: true, serverGeneration: 1, tradeState: null });
		Object.assign(session, { vendingDraft: null, vendingOwn: null });
		Object.assign(session, { cancelServerWalkRoute: vi.fn(), cancelServerApproach: vi.fn() });
		Object.assign(session, { getIconSource: () => "", hangSign: vi.fn(), takeSign: vi.fn(), charName: name });
		session.addFeature({
			hears: {
				// The views read the bag and the trade from the game, so both have to follow the
				// events here.
				inventory: ({ items }) => void (session.serverInventoryItems = items),
				tradeState: ({ trade }) => void (session.tradeState = trade),
			},
		});
	}, installBuyingStore);
	Object.assign(screen, { charId: client.session.charId, charAccountId: client.player.id });
	// The listener comes before the bag is told on the next line, or this screen would miss it.
	client.listen = screen.receiveServerEvent;
	client.session.inventoryEvent();
	screens.set(client, screen);
	return client;
}

// Time is faked before the world is built, since the tests move it on by hand with `pass`. `typed`
// is emptied in place because the fixture holds the same array.
beforeEach(() => {
	vi.useFakeTimers();
	typed.length = 0;
	vi.stubGlobal("HV_GameNetwork", { recovering: false, generation: 1, send });
	vi.stubGlobal("HV_TCP", { active: () => true });
	trial = new TrialWorld();
	screens = new Map();
	const permit = pile(PERMIT, 1);
	budi = sitDown("Budi", { bag: [pile("Rabbit Fur", 5), pile("Fox Tail", 2)], zeny: 10 });
	ayu = sitDown("Ayu", { bag: [permit, pile("Rabbit Fur", 1), pile("Knife", 1)], zeny: 1000 });
	acting = ayu;
	// They see each other.
	trial.pass(1000);
	// Vitest runs a function returned from here after the test.
	return () => vi.useRealTimers();
});

/** Ayu wants four furs at 55, and has 200 for them. */
function open(): void {
	// The command is registered in small letters; the capitals show that case doesn't matter.
	game().sendChatMessage("/BuyingStore");
	presses("buyingStart");
	expect(says("buyingTitle")).toBe("Beli Ayu");
	// Answers are taken in the order of the questions: title and budget on the next line, then
	// amount and price when the sample is pressed.
	typed.push("Bulu!", "200", "4", "55");
	presses("buyingTitle", "buyingBudget", "buyingAdd");
	// The knife in the bag isn't offered, as it doesn't pass `eligible`.
	expect(says("buyingSample")).toEqual(["Rabbit Fur: Dalam bag"]);
	presses("buyingSample0", "buyingReview");
	expect(says("buyingText")).toBe("Bulu!\nBajet maksimum: 200 Zeny\nRabbit Fur · 4 × 55");
	presses("buyingOpen");
	// The permit is gone only now that the store stands.
	expect([says("buyingStoreTitle"), held(ayu, PERMIT)]).toEqual(["Bulu! · Baki bajet: 200 Zeny", 0]);
	leave();
}

it("buys what is wanted until the money is spent", () => {
	open();
	acting = budi;
	expect(game().hangSign).toHaveBeenLastCalledWith(
		ayu.player.id,
		"buyingStore",
		expect.objectContaining({ board: expect.objectContaining({ text: "BELI: Bulu!" }) }),
	);
	game().openPlayerBuyingStore(ayu.player.id);
	pass();
	expect(says("buyingWish")).toEqual(["Rabbit Fur: 4 unit · 55 Zeny/unit"]);
	// Five in the bag, four wanted, but money for three.
	typed.push("4", "3");
	presses("buyingWish0");
	// 4 × 55 = 220 is more than the budget of 200, so the first answer leads to no sale. The
	// second, 3 × 55 = 165, fits.
	expect(part("buyingSell")).toBeUndefined();
	presses("buyingWish0");
	expect(says("buyingHint")).toBe("Rabbit Fur\nJual 3 × 55 = 165 Zeny\nSahkan harga dan jumlah sebelum menghantar.");
	presses("buyingSell");
	// Budi has 5 - 3 = 2 left and Ayu 1 + 3 = 4. The 165 Zeny take Budi from 10 to 175 and Ayu
	// from 1000 to 835.
	expect([held(budi, "Rabbit Fur"), held(ayu, "Rabbit Fur")]).toEqual([2, 4]);
	expect([budi.player.character.zeny, ayu.player.character.zeny]).toEqual([175, 835]);
	// Two furs and the two fox tails that were never for sale.
	expect([...budi.session.inventory.values()].map(({ amount }) => amount)).toEqual([2, 2]);
	expect(toasts().at(-1)).toBe("Terjual 3 × 55 Zeny.");
	acting = ayu;
	// One fur is still wanted, but 200 - 165 = 35 doesn't pay for another at 55, so the store ends
	// by itself.
	expect(toasts()).toEqual(["Bajet kedai sudah habis."]);
	expect(ayu.player.buyingStore).toBeUndefined();
});

it("tells its keeper once that nobody walks away from it", () => {
	open();
	// Opening the window stops a walk too, so the calls made until now are dropped before the one
	// that counts.
	vi.mocked(game().cancelServerWalkRoute).mockClear();
	send({ type: "move", x: 31, y: 31 });
	pass();
	expect(toasts()).toEqual(["Tutup Buying Store atau tunggu jawapan server dahulu."]);
	expect(game().cancelServerWalkRoute).toHaveBeenCalled();
});

it("costs nothing when it can't open", () => {
	game().showBuyingStoreWindow();
	presses("buyingStart");
	// Only amount and price are typed, since a new draft already has a title and a budget.
	typed.push("9000", "1");
	presses("buyingAdd", "buyingSample0", "buyingReview", "buyingOpen");
	expect([toasts(), held(ayu, PERMIT)]).toEqual([["Permintaan melebihi had berat."], 1]);
	// The draft is gone, but with the permit still in the bag the player can start again.
	expect([game().buyingLocalDraft, part("buyingStart")]).toMatchObject([null, { enabled: true }]);
});

it("sells nothing by prices of yesterday, nor what isn't there any more", () => {
	open();
	acting = budi;
	game().openPlayerBuyingStore(ayu.player.id);
	pass();
	typed.push("2");
	presses("buyingWish0");
	// Kept from before the store closes: its `uid` is the outdated one sent below.
	const { shop } = game().buyingStore;
	expect(part("buyingSell")).toBeDefined();
	acting = ayu;
	game().showBuyingStoreWindow({ mode: "stop" });
	presses("buyingClose");
	leave();
	acting = budi;
	const fur = { index: 2, itemId: goodsNamed("Rabbit Fur").id, amount: 2 };
	// Goes straight to the practice server, past the window, so that it is the server that has to
	// refuse.
	budi.asks("ReqTradeBuyingStore", { AID: ayu.player.id, storeId: shop!.uid, items: [fur] });
	expect(toasts()).toEqual(["Kedai tidak tersedia."]);
	expect(game().buyingStore).toMatchObject({ shop: null, boards: {} });
	expect([held(budi, "Rabbit Fur"), budi.player.character.zeny]).toEqual([5, 10]);
});

it("asks before a preparation is given up, and lets the player go on when no answer comes", () => {
	game().showBuyingStoreWindow();
	presses("buyingStart");
	// The first leaving brings up the question, and the second doesn't get past it.
	leave();
	leave();
	expect(says("buyingHint")).toContain("Batalkan persediaan kedai?");
	presses("buyingBack");
	expect(says("buyingTitle")).toBe("Beli Ayu");
	const wave = vi.fn();
	game().addFeature({ actions: [{ id: "wave", name: "", icon: "", category: "Emote", desc: "", does: wave }] });
	// Another action has to wait for the answer; it runs once the preparation is given up.
	game().executeAction("wave");
	expect(wave).not.toHaveBeenCalled();
	presses("buyingDiscard");
	expect(wave).toHaveBeenCalledOnce();
	expect([game().buyingStoreWindow, ayu.player.buyingSlots]).toEqual([null, 0]);
	// The server hears of nothing any more.
	ayu.sends = () => {};
	acting = budi;
	// A board is enough to make Ayu a keeper on Budi's screen. From here neither player's requests
	// reach the server.
	game().buyingStore.boards[ayu.player.id] = "";
	budi.sends = () => {};
	game().openPlayerBuyingStore(ayu.player.id);
	// Longer than the 11 seconds that a request waits for its answer.
	pass(12_000);
	expect(says("buyingStatus")).toBe("Zeny: 10 · Status belum diketahui; semak sebelum cuba lagi.");
	expect(part("buyingAgain")).toMatchObject({ enabled: true });
});

it("finds a preparation again that couldn't be given up", () => {
	game().showBuyingStoreWindow();
	presses("buyingStart");
	leave();
	// Accepts the command and rejects it a turn later, as a queue would that can't deliver. The
	// timer is a faked one, so nothing happens before `pass`.
	const refuse = (command: NewCommand): true => {
		setTimeout(() => game().rejectQueuedSocialCommand({ generation: 1, ...command } as never));
		return true;
	};
	vi.stubGlobal("HV_GameNetwork", { recovering: false, generation: 1, send: refuse });
	presses("buyingDiscard");
	pass();
	expect(game().buyingStoreWindow).toBeNull();
	game().showBuyingStoreWindow();
	// The window closed on the refused request, yet the draft was kept and is shown again.
	expect(says("buyingTitle")).toBe("Beli Ayu");
});

it("holds nobody for good whom the server doesn't answer", () => {
	ayu.sends = () => {};
	game().showBuyingStoreWindow();
	presses("buyingStart");
	pass(12_000);
	// `uncertain` is what frees the buttons: a pending request marked so no longer counts as busy.
	expect(game().buyingStore.pending).toMatchObject({ kind: "start", uncertain: true });
});

it("isn't interrupted by words that only look like its own", () => {
	game().sendChatMessage("/buyingstore now");
	expect(toasts()).toEqual(["Gunakan /buyingstore tanpa parameter."]);
	expect(game().buyingStoreWindow).toBeNull();
});
