// The window for trades, cart and stalls, on a small practice world: what it shows is what the server has told, and what is
// pressed in it reaches the other player.

import { beforeEach, expect, it, vi } from "vitest";
import type { Character, Item } from "../../practice/people";
import { goodsNamed } from "../../practice/rules/items";
import { clientIn, passOn, type TrialClient } from "../../practice/world/trial-client.fixture";
import { TrialWorld } from "../../practice/world/trial-world.fixture";
import { fontAdvances } from "../data/font-advances";
import type { Gameplay } from "../game/gameplay";
import { quietWorld } from "../game/quiet-world.fixture";
import type { NewCommand } from "../net/commands";
import { leave, part, pass, presses, prompts, says, sheet, typed } from "../panels/window.fixture";
import { installEconomy } from "./install";
import { installMailbox } from "./mail/install";

// Vitest lifts this above the imports, so the desk gets its window from the fixture. The fixture's
// helpers can then press its buttons and read its words.
vi.mock("../panels/window", () => import("../panels/window.fixture"));

const MERCHANT = 5;
/**
 * Later fields win, so a test can add a refinement or override what stands here.
 */
const pile = (name: string, amount: number, more: Partial<Item> = {}): Item => ({
	id: goodsNamed(name).id,
	amount,
	worn: 0,
	...more,
});

/**
 * Replaced by meet and by beforeEach, so a test should read these when it needs them and not keep
 * them across a second meet.
 */
let trial: TrialWorld;
let game: Gameplay;
let ayu: TrialClient;
let budi: TrialClient;

const toasts = (): string[] => vi.mocked(game.spawnNotificationPopup).mock.calls.map(([text]) => text);

/**
 * The way out: what the game sends is handed to Ayu's side of the practice world.
 */
const send = (command: NewCommand): boolean => passOn(ayu, game, command);

/**
 * Builds a new world with both players but keeps the game, so a test can call it again to give Ayu
 * a cart or another job. Whatever is in `own` overrides her usual character.
 */
function meet(own: Partial<Character> = {}, job = 0): void {
	trial = new TrialWorld();
	budi = clientIn(trial, { name: "Budi", bag: [pile("Carrot", 5)], zeny: 300 }, MERCHANT);
	ayu = clientIn(
		trial,
		{ name: "Ayu", bag: [pile("Red Potion", 10), pile("Knife", 1, { refine: 7 })], zeny: 500, ...own },
		job,
	);
	// Budi's id in the world is also his id among the game's monsters, so that the window can find
	// him nearby and a request reaches him.
	const { id } = budi.player;
	Object.assign(game, { serverOnline: true, isLoaded: true, serverGeneration: 1, charName: "Ayu", charZeny: 500 });
	game.monsters = [{ serverId: id, serverKind: 0, name: "Budi" } as never];
	game.serverSkillLevels = new Map([[41, { id: 41, level: 3 } as never]]);
	game.charAccountId = ayu.player.id;
	// The way back. It has to be set before the inventory is told, or the game would start with an
	// empty bag.
	ayu.listen = game.receiveServerEvent;
	ayu.session.inventoryEvent();
}

beforeEach(() => {
	vi.useFakeTimers();
	// Emptied in place, because the fixture holds the same arrays; a new array here wouldn't be
	// seen there.
	typed.length = 0;
	prompts.length = 0;
	// Reads `ayu` with each command and not now, so it also serves a world that meet builds later.
	vi.stubGlobal("HV_GameNetwork", { recovering: false, generation: 1, send });
	vi.stubGlobal("HV_FONT_ADVANCES", fontAdvances);
	vi.stubGlobal("HV_TCP", { active: () => true });
	// The first function prepares what the economy expects to find in the session, so it stands
	// before the two installs.
	game = quietWorld(
		(session) => {
			Object.assign(session, {
				serverInventoryItems: [],
				serverEntity: () => undefined,
				cancelServerWalkRoute: vi.fn(),
				requestServerWalk: vi.fn(),
			});
			Object.assign(session, { getIconSource: () => "", isServerPvpMap: () => false });
			// Added ahead of the economy's own hearers: the cart checks its transfer against this
			// list when it hears of the same inventory.
			session.addFeature({ hears: { inventory: ({ items }) => (session.serverInventoryItems = items) } });
		},
		installEconomy,
		installMailbox,
	);
	meet();
	// Vitest runs a function returned from beforeEach after the test, which puts the real clock
	// back.
	return () => vi.useRealTimers();
});

/**
 * Leaves an open trade with nothing offered on either side, where several tests begin.
 */
function sitDown(): void {
	game.sendChatMessage("/TRADE");
	presses("tradePlayer0");
	budi.does({ type: "tradeReply", accept: true });
}

it("trades from the first question to the last look", () => {
	game.sendChatMessage("/TRADE");
	expect(says("tradePlayer")).toEqual(["Budi"]);
	presses("tradePlayer0");
	expect(says("tradeHint")).toBe("Menunggu jawapan trade...");
	budi.does({ type: "tradeReply", accept: true });
	// Answers are used up in order: 4 potions, then three tries at Zeny, then 1 knife. "nine" is
	// no number and 501 is above the 500 she has, so 200 is the one that stands.
	typed.push("4", "nine", "501", "200", "1");
	presses("tradeAdd", "tradeBag0", "tradeZeny", "tradeZeny", "tradeZeny", "tradeAdd", "tradeBag1");
	expect(prompts).toEqual([
		"Jumlah Red Potion (1–10):",
		...Array(3).fill("Zeny untuk ditawarkan (0–500):"),
		"Jumlah +7 Knife (1–1):",
	]);
	expect(toasts()).toEqual(Array(2).fill("Masukkan nombor 0 hingga 500."));
	expect(says("tradeOwn")).toEqual(["Red Potion: 4 unit", "+7 Knife: 1 unit"]);
	// The first thing in a bag lies at index 2 in this world, here Budi's carrots.
	budi.does({ type: "tradeAdd", index: 2, amount: 5 });
	expect(says("tradeOther")).toEqual(["Carrot: 5 unit"]);
	// The first press comes before anyone has locked and has no effect; the button still offers
	// the look afterwards.
	presses("tradeCommit", "tradeLock");
	expect(says("tradeCommit")).toBe("Semak trade");
	budi.does({ type: "tradeLock" });
	// The first press after both have locked is the look: it changes the button's words and agrees
	// to nothing. It takes the second press to agree.
	presses("tradeCommit");
	expect([says("tradeCommit"), ayu.player.trade!.agreed]).toEqual(["YA, TRADE", false]);
	presses("tradeCommit");
	budi.does({ type: "tradeCommit" });
	expect(toasts().at(-1)).toBe("Trade selesai.");
	// Budi's 300 and the 200 offered make 500, so the refused amounts left no trace.
	expect([game.economyWindow, budi.player.character.zeny]).toEqual([null, 500]);
});

it("wants a new look at whatever has changed since the last", () => {
	sitDown();
	presses("tradeLock");
	budi.does({ type: "tradeLock" });
	presses("tradeCommit");
	expect(says("tradeCommit")).toBe("YA, TRADE");
	// Both sides are unlocked by hand and told so, which opens the trade again without either
	// player having asked for it.
	for (const { player } of [ayu, budi]) {
		Object.assign(player.trade!, { locked: false });
		player.tell("tradeReopened");
	}
	// The offer differs from the one looked at. Although both lock again, the look before doesn't
	// count, so the next press is a look and not a yes.
	budi.does({ type: "tradeZeny", amount: 1 });
	presses("tradeLock");
	budi.does({ type: "tradeLock" });
	expect(says("tradeCommit")).toBe("Semak trade");
	presses("tradeCommit");
	expect(ayu.player.trade!.agreed).toBe(false);
});

it("shows an invitation above a talk, and answers it afterwards", () => {
	game.addFeature({ windows: { serverDialog: { place: "stays" } } });
	game.serverDialog = { isVisible: true } as never;
	budi.does({ type: "tradeRequest", target: ayu.player.id, name: "Ayu" });
	// An open dialog doesn't keep the invitation from showing, but the desk refuses to send the
	// answer. The trade stays invited, so the same button works once the dialog is gone.
	presses("tradeYes");
	expect([game.tradeState?.status, toasts()]).toEqual([
		"invited",
		["Tutup dialog NPC, storage atau menu skill dahulu."],
	]);
	game.serverDialog = null;
	presses("tradeYes");
	expect(game.tradeState?.status).toBe("active");
});

it("shows an invitation above a window for which one types", () => {
	game.addFeature({ windows: { whisperWindow: { place: "stays" } } });
	// Unlike a dialog, this window isn't among those that hold commands back: the answer goes out
	// at once, and the window stays visible.
	const whispers = { isVisible: true };
	Object.assign(game, { whisperWindow: whispers });
	budi.does({ type: "tradeRequest", target: ayu.player.id, name: "Ayu" });
	presses("tradeYes");
	expect([game.tradeState?.status, whispers.isVisible]).toEqual(["active", true]);
});

it("takes no amount that was typed before the other side changed its offer", () => {
	sitDown();
	// A function among the answers runs when its question is asked. Budi's offer thus changes
	// after Ayu has pressed and before her 4 arrives, and the 4 is dropped.
	typed.push(() => {
		budi.does({ type: "tradeZeny", amount: 1 });
		return "4";
	});
	presses("tradeAdd", "tradeBag0", "tradeAdd");
	expect(says("tradeOwn")).toEqual([]);
});

it("gives back what was offered in a trade that is called off", () => {
	sitDown();
	typed.push("4");
	presses("tradeAdd", "tradeBag0");
	// The window goes at once, while the end of the trade is told later; pass lets that word
	// arrive.
	leave();
	expect(game.economyWindow).toBeNull();
	pass();
	expect(toasts()).toEqual(["Trade dibatalkan."]);
	expect([game.economyWindow, game.tradeState]).toEqual([null, null]);
	expect(game.serverInventoryItems[0]).toMatchObject({ amount: 10 });
});

it("lets the next player be asked when the last one couldn't be", () => {
	// Budi's talk makes him the busy one. Further down an open slot makes Ayu busy, which is told
	// in other words. The last press works, so neither refusal leaves a command waiting.
	budi.player.talk = {} as never;
	game.sendChatMessage("/trade");
	presses("tradePlayer0");
	expect(toasts()).toEqual(["Pemain sedang sibuk."]);
	budi.player.talk = undefined;
	game.sendChatMessage("/trade");
	ayu.session.stalls.slots = 1;
	presses("tradePlayer0");
	expect(toasts().at(-1)).toBe("Tutup transaksi sedia ada dahulu.");
	ayu.session.stalls.slots = 0;
	presses("tradePlayer0");
	expect(game.tradeState?.status).toBe("requesting");
});

it("shows an invitation whatever it showed before, and lets the fallen only walk away from it", () => {
	game.executeAction("cart");
	budi.does({ type: "tradeRequest", target: ayu.player.id, name: "Ayu" });
	expect([sheet().title, says("tradeHint")]).toEqual(["TRADE", "Jemputan trade daripada Budi"]);
	// Both answers are held back from the dead, the no as well. Leaving still gets through, since
	// a command that ends something is exempt from that check.
	game.isPlayerDead = true;
	presses("tradeYes", "tradeNo");
	expect(game.tradeState?.status).toBe("invited");
	leave();
	pass();
	expect([budi.session.trade, game.tradeState]).toEqual([null, null]);
});

it("fills the cart, and lets go when no answer comes", () => {
	// The usual Ayu has no cart, so the world is built again with one.
	meet({ cart: { type: 1, holds: [] } }, MERCHANT);
	game.sendChatMessage("/cart");
	ayu.does({ type: "ready" });
	ayu.player.tell("cartCount", { count: 0, maximum: 100, maxWeight: 80_000 });
	expect(says("cartCount")).toBe("Cart 0/100 | Berat 0/8000");
	// Moving 4 of 10 leaves 6 in the bag, and that remainder is what confirms the transfer.
	typed.push("4");
	presses("cartBag0");
	expect([says("cartHeld"), says("cartBag")]).toEqual([
		["Red Potion: 4 unit"],
		["Red Potion: 6 unit", "+7 Knife: 1 unit"],
	]);
	// From here the world doesn't answer her. The first press sends, and the second finds its row
	// disabled: that makes two questions with the earlier one, and the second "6" stays unused.
	ayu.player.present = false;
	typed.push("6", "6");
	presses("cartBag0", "cartBag0");
	expect(prompts).toHaveLength(2);
	pass(8000);
	expect(toasts()).toEqual(["Semak jumlah bag/cart sebelum pindah lagi."]);
	ayu.player.present = true;
	// Takes the "6" left over from before. It moves the whole pile, so the potions' row disappears
	// from the bag.
	presses("cartBag0");
	expect(says("cartBag")).toEqual(["+7 Knife: 1 unit"]);
});

/**
 * The cart holds three things, one of them unidentified; that one isn't listed among what can go
 * into the stall.
 */
function prepare(): void {
	meet(
		{ cart: { type: 1, holds: [pile("Red Potion", 9), pile("Carrot", 9), pile("Katana", 1, { unidentified: true })] } },
		MERCHANT,
	);
	ayu.player.tell("cartCount", { count: 3, maximum: 100, maxWeight: 80_000 });
	game.executeAction("vending");
	presses("stallOwn");
	trial.pass(1000);
}

it("opens a stall, and shows it again with every sale", () => {
	prepare();
	expect([sheet().title, says("stallTitle"), says("stallCart")]).toEqual([
		"SEDIAKAN VENDING",
		"Kedai Ayu | 0/5 slot",
		["Red Potion: 9 unit", "Carrot: 9 unit"],
	]);
	// Used in order: 3 potions at 50, a title that is refused, one that is taken, then the carrots
	// twice. The second time replaces the price of 10 with 20 instead of adding another row.
	typed.push("3", "50", "é".repeat(40), "Murah", "2", "10", "2", "20");
	presses("stallCart0", "stallName", "stallName", "stallCart1", "stallCart1");
	expect(toasts()).toEqual(["Tajuk terlalu panjang atau kosong."]);
	expect(says("stallOffer")).toEqual(["Red Potion: 50 Zeny/unit | 3 unit", "Carrot: 20 Zeny/unit | 2 unit"]);
	// Pressing an offer takes it out again, so the stall opens with the potions alone.
	presses("stallOffer1", "stallOpen");
	expect([sheet().title, says("stallTitle")]).toEqual(["KEDAI SAYA", "Murah | Zeny: 500"]);
	// Lists the stall before buying, since the purchase must name the uid that this list came
	// with.
	const buy = (amount: number): void => {
		budi.does({ type: "vendingList", target: ayu.player.id });
		const { uid } = budi.session.stalls.shown!;
		budi.does({ type: "vendingBuy", target: ayu.player.id, uid, index: 2, amount });
	};
	// Closed on purpose, so that the sales below have to bring the window back by themselves.
	leave();
	// Also above a window for which one types.
	game.addFeature({ windows: { whisperWindow: { place: "stays" } } });
	Object.assign(game, { whisperWindow: { isVisible: true } });
	buy(1);
	expect(says("stallOwnWare")).toEqual(["Red Potion: 50 Zeny/unit | 2 unit"]);
	// Buys the last 2 of 3. The list is then empty, but the stall stands until it is closed.
	buy(2);
	expect(says("stallOwnWare")).toEqual([]);
	presses("stallClose");
	expect([game.economyWindow, game.vendingOwn, ayu.player.stall]).toEqual([null, null, undefined]);
	// Skips the toast about the title, which was checked above.
	expect(toasts().slice(1)).toEqual(["Arahan tutup kedai dihantar."]);
});

it("keeps a stall that couldn't be closed", () => {
	prepare();
	typed.push("3", "50");
	presses("stallCart0", "stallOpen");
	// Takes the command and rejects it a moment later, so the game first believes that it has gone
	// out. The timer runs with the next pass.
	const refuse = (command: NewCommand): true => {
		setTimeout(() => game.rejectQueuedSocialCommand({ generation: 1, ...command } as never));
		return true;
	};
	vi.stubGlobal("HV_GameNetwork", { recovering: false, generation: 1, send: refuse });
	presses("stallClose");
	pass();
	game.startPlayerVending();
	expect([sheet().title, says("stallOwnWare")]).toEqual(["KEDAI SAYA", ["Red Potion: 50 Zeny/unit | 3 unit"]]);
});

it("lets a draft be mended that couldn't be sent, and drops one that the server refuses", () => {
	prepare();
	typed.push("9", "5");
	presses("stallCart0");
	// The cart now holds 8, fewer than the 9 in the draft. Opening is refused, and the draft stays
	// with its button enabled.
	ayu.session.cart.get(2)!.amount = 8;
	presses("stallOpen");
	expect([toasts(), part("stallOpen")]).toMatchObject([
		["Item cart sudah berubah atau tidak boleh dijual."],
		{ text: "BUKA KEDAI", enabled: true },
	]);
	ayu.session.cart.get(2)!.amount = 9;
	// With the cart mended it is the answer that fails to come. After the wait the button is free
	// again and the draft still there.
	ayu.player.present = false;
	presses("stallOpen");
	pass(8000);
	expect([part("stallOpen"), toasts().at(-1)]).toMatchObject([
		{ enabled: true },
		"Jawapan Vending belum diterima. Semak menu sebelum cuba semula.",
	]);
	// The refusal arrives after the wait was given up, and still drops the draft and closes the
	// window.
	ayu.player.tell("vendingOpened", { result: 1 });
	expect([game.vendingDraft, game.economyWindow, toasts().at(-1)]).toEqual([
		null,
		null,
		"Server menolak vending. Semak cart, skill, slot dan had zeny.",
	]);
});

it("buys after a look at the price, and never at another one", () => {
	const { player } = budi;
	player.character.cart = { type: 1, holds: [pile("Katana", 1, { refine: 4 }), pile("Carrot", 9)] };
	const opens = (price: number): void => {
		player.stallSlots = 3;
		const items = [
			{ index: 2, amount: 1, price },
			{ index: 3, amount: 9, price: 60 },
		];
		budi.asks("OpenVending", { title: "", open: 1, items: [] });
		player.stallSlots = 3;
		budi.asks("OpenVending", { title: "Tajam", open: 1, items });
	};
	opens(400);
	ayu.player.tell("shopSign", { id: player.id, title: "Tajam" });
	game.executeAction("vending");
	presses("stallNear0");
	expect(says("stallWare")).toEqual(["+4 Katana: 400 Zeny/unit | 1 unit", "Carrot: 60 Zeny/unit | 9 unit"]);
	// 9 carrots at 60 cost 540, more than her 500, so no price is shown for them. One katana at
	// 400 gets as far as the question.
	typed.push("9", "1");
	presses("stallWare1", "stallWare0");
	expect(toasts()).toEqual(["Zeny tidak cukup."]);
	expect(says("stallPrice")).toBe("BELI 1 unit × 400 Zeny\nJUMLAH: 400 Zeny");
	// The stall goes while the question is open, and takes the window with it. The purchase at 400
	// is therefore never confirmed.
	budi.asks("CloseVending");
	ayu.player.tell("shopSignGone", { id: player.id });
	expect(game.economyWindow).toBeNull();
	// The same blade at another price needs a new look and a new yes. 500 less 499 leaves 1, which
	// also shows that nothing was paid for the first.
	opens(499);
	game.openPlayerShop(player.id);
	pass();
	typed.push("1");
	presses("stallWare0", "stallYes");
	expect(toasts().slice(-2)).toEqual([
		"Permintaan beli dihantar. Item/zeny dikemaskini oleh server.",
		"Belian selesai.",
	]);
	expect(ayu.player.character.zeny).toBe(1);
});
