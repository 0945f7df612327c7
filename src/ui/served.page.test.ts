// The windows in which the player deals with the map server's people: what each tap sends, and what happens when the
// server says nothing.

import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { fontAdvances } from "../data/font-advances";
import { areaOf, overlap } from "../engine/area";
import { FreeCamera, Scene, Vector3 } from "../engine/core";
import type { Control } from "../engine/gui";
import { createScreen } from "../engine/screen";
import { createEngine } from "../engine/start";
import type { Gameplay } from "../game/gameplay";
import { quietWorld } from "../game/quiet-world.fixture";
import type { ServerItem } from "../net/features/bag";
import { installKafra } from "../offline/kafra";
import { installCards } from "./cards/install";
import { installCardRemoval } from "./cards/removal";
import { installNpcDialog } from "./npc-dialog/install";
import { installNpcShop } from "./npc-shop/install";
import { installServerSkillMenu } from "./skill-menu";
import { installTouch } from "./touch";

let scene: Scene;
let game: Gameplay;
/**
 * The commands that the fake network has accepted, oldest first. A refused one isn't among them.
 */
let sent: Record<string, unknown>[];
/**
 * What the network says to a command: when false, send returns false and records nothing, as if it
 * couldn't go out.
 */
let taken: boolean;
/**
 * Each question put to the host, the newest last. Nothing answers by itself: a test calls answer
 * when it wants to, and may do so more than once.
 */
let asked: { prompt: string; answer(text?: string): void }[];

beforeAll(() => {
	globalThis.HV_FONT_ADVANCES = fontAdvances;
	const canvas = document.createElement("canvas");
	canvas.style.cssText = "position:fixed;left:0;top:0;width:1280px;height:800px";
	document.body.append(canvas);
	scene = new Scene(createEngine());
	new FreeCamera("camera", Vector3.Zero(), scene);
});
afterAll(() => scene.getEngine().dispose());

// The game and its HUD are new for each test, but the scene and its engine are shared. A test that
// resizes the engine must set it back to 1280 × 800.
beforeEach(() => {
	vi.useFakeTimers();
	sent = [];
	asked = [];
	taken = true;
	globalThis.HV_GameNetwork = { send: (command: never) => taken && Boolean(sent.push(command)) } as never;
	// Set anew each time, so that a test may add cancelTextInput to it or take the keyboard away
	// altogether without touching the next one.
	globalThis._nativeKeyboard = { requestTextInput: (prompt, answer) => void asked.push({ prompt, answer }) };
	game = quietWorld(
		installTouch,
		installKafra,
		installNpcDialog,
		installNpcShop,
		installCards,
		installCardRemoval,
		installServerSkillMenu,
	);
	// The generation is the same 1 that tells() puts on its events.
	Object.assign(game, { serverOnline: true, serverGeneration: 1, serverInventoryItems: [], serverEntities: new Map() });
	Object.assign(game, {
		cancelServerWalkRoute: vi.fn(),
		finishServerCast: vi.fn(),
		openServerForgeOptions: () => false,
		hudAdt: createScreen("hud", scene),
	});
});
afterEach(() => {
	game.hudAdt!.dispose();
	vi.useRealTimers();
});

const tells = (event: object): void => game.receiveServerEvent({ seq: 1, generation: 1, ...event } as never);
/**
 * Takes the last one of that name in the tree, or undefined if there is none.
 */
const find = (name: string): Control | undefined =>
	game.hudAdt!.getDescendants(false, (control) => control.name === name).at(-1);
/**
 * Announces the click straight to the control's observers, with no pointer and no search for what
 * lies under it. A hidden control can be tapped this way, so whether something can be seen has to
 * be checked separately.
 */
function tap(name: string): void {
	const control = find(name);
	if (!control) throw new Error(`There is no ${name}.`);
	control.onPointerClickObservable.notifyObservers({} as never);
}
const read = (name: string): string => (find(name) as unknown as { text: string }).text;
/**
 * The texts of all notices since the test began, warnings included.
 */
const toasts = () => vi.mocked(game.spawnNotificationPopup).mock.calls.map(([text]) => text);

const HOB = 5;
/**
 * With menu the text is a list of choices parted by colons, and the choices are counted from 1.
 */
const says = (text: string, menu = false): void => tells({ type: "dialog", npc: HOB, text, menu });
/**
 * With next the script has more to say and waits for the player; without it, the talk is at its
 * end.
 */
const waits = (next: boolean): void => tells({ type: "dialogControl", npc: HOB, next });
const isTalking = (): boolean => Boolean(game.serverDialog?.isVisible);

test("a talk is read, chosen from page by page, and ended", () => {
	says("[Hob]");
	says("Selamat ^FF0000petang^000000.");
	waits(true);
	// Two texts in a row become two lines of one page, and the colour codes are taken out.
	expect(read("serverDialogText")).toBe("[Hob]\nSelamat petang.");
	expect(game.isAnyModalOpen()).toBe(true);
	tap("serverDialogNext");
	// While the script is working on its next words the window is out of the way, and doesn't
	// count as open.
	expect([isTalking(), game.isAnyModalOpen()]).toEqual([false, false]);
	says("Yang mana?");
	says("Satu:Dua:Tiga:Empat:Lima:Enam:Tujuh", true);
	// Kept from the first page and clicked after the page has turned: a late tap on it must not
	// choose. That it didn't is seen in what was sent, which has choice 6 and no choice 1.
	const first = find("serverDialogChoice1")!;
	tap("serverDialogMore");
	vi.advanceTimersByTime(1);
	first.onPointerClickObservable.notifyObservers({} as never);
	// Seven choices make three pages, so there are three to a page and the sixth is on the second.
	expect(read("serverDialogMoreText")).toBe("MORE 2/3");
	tap("serverDialogChoice6");
	// Nothing is left to read after the choice, so the end of the script closes the talk without a
	// tap.
	waits(false);
	expect(sent).toEqual([
		{ type: "npcNext", target: HOB },
		{ type: "npcMenu", choice: 6, target: HOB },
		{ type: "npcClose", target: HOB },
	]);
	expect(game.serverDialogState).toBeNull();
});

test("a phone that is turned keeps the page of a talk, and of its menu", () => {
	const turn = (width: number, height: number) => scene.getEngine().setSize(width, height);
	turn(844, 390);
	says(Array.from({ length: 40 }, (_, line) => `Baris ${line}.`).join("\n"));
	waits(true);
	tap("serverDialogNext");
	tap("serverDialogNext");
	expect(read("serverDialogText")).toMatch(/^Baris 22\./);
	turn(390, 844);
	expect(read("serverDialogText")).toContain("Baris 22.");
	turn(844, 390);
	expect(read("serverDialogText")).toMatch(/^Baris 22\./);

	says("Satu:Dua:Tiga:Empat", true);
	tap("serverDialogMore");
	vi.advanceTimersByTime(1);
	turn(390, 844);
	expect(read("serverDialogChoice4Text")).toBe("Empat");
	tap("serverDialogChoice4");
	// Leafing through the text sent nothing: those pages are the window's own, and the script
	// hears only of the choice.
	expect(sent).toEqual([{ type: "npcMenu", choice: 4, target: HOB }]);
	turn(1280, 800);
});

test("on a phone held upright talks and shops are only as high as they need to be", () => {
	scene.getEngine().setSize(390, 844);
	// Draws three frames before it measures, so that the layout has settled after a change.
	const areaNow = (name: string) => {
		for (let frame = 0; frame < 3; frame++) scene.render();
		return areaOf(find(name)!);
	};
	// A part lies wholly within the window if the area they share is all of its own, give or take
	// 5. The inner loop takes each pair of parts once and allows them no common area.
	const holds = (window: string, ...names: string[]): void => {
		const parts = names.map(areaNow);
		for (const [index, part] of parts.entries()) {
			expect(overlap(part, areaNow(window))).toBeCloseTo(part.width * part.height, -1);
			for (const other of parts.slice(index + 1)) expect(overlap(part, other)).toBe(0);
		}
	};
	says("[Hob]\nSelamat petang.");
	waits(true);
	expect(areaNow("serverNpcDialog").height).toBeLessThan(844 / 3);
	says("Satu:Dua", true);
	holds("serverNpcDialog", "serverDialogChoice1", "serverDialogChoice2", "serverDialogClose");
	tells({ type: "shopChoice", npc: HOB });
	holds("serverCommerce", "shopChoice0", "shopChoice1", "serverCommerceClose");
	tells({ type: "shop", mode: "buy", items: Array.from({ length: 12 }, (_, at) => ({ itemId: 501 + at, price: 5 })) });
	// A single list uses the short height of the upright shape, 810 instead of 1445. Without that
	// the window would cover far more than the 506 pixels allowed here.
	expect(areaNow("serverCommerce").height).toBeLessThan(844 * 0.6);
	// The first and the last of the five rows on a page, with the pager and the button below them.
	holds("serverCommerce", "commerceLeft0", "commerceLeft4", "commerceLeftPagerNext", "serverCommerceClose");
	scene.getEngine().setSize(1280, 800);
});

test("who leaves a talk ends it once, whatever the script says next", () => {
	says("Satu:Dua", true);
	tap("serverDialogChoice1");
	// Ten seconds without a word from the script bring the window back with a notice, so the
	// player can leave.
	vi.advanceTimersByTime(10_000);
	expect(read("serverDialogText")).toMatch(/^Respons NPC belum diterima/);
	tap("serverDialogClose");
	// The player has gone but the script hasn't ended. It is led to its end unseen: a page is
	// answered with npcNext and a menu with 255, which is none of its choices. The first command,
	// the choice itself, is left out of the comparison.
	says("Masih di sini?");
	waits(true);
	expect(isTalking()).toBe(false);
	says("Ya:Tidak", true);
	expect(sent.slice(1)).toEqual([
		{ type: "npcNext", target: HOB },
		{ type: "npcMenu", choice: 255, target: HOB },
	]);

	says("Satu:Dua", true);
	// This time the talk is left while its answer is still awaited. If the rule of silence
	// outlasted it, the first words of the next talk would be swallowed too.
	tap("serverDialogChoice2");
	tap("serverDialogClose");
	// The script never answered. A new talk isn't swallowed by the old one.
	game.talkToServerNpc(HOB);
	says("Selamat kembali.");
	expect(isTalking()).toBe(true);
});

test("a refused answer changes nothing, and a window that opens is an answer", () => {
	says("Kedai:Tidak", true);
	taken = false;
	// The command doesn't go out, so the menu has to stay as it was: the same button works at the
	// second try.
	tap("serverDialogChoice1");
	expect(toasts()).toEqual(["Arahan NPC belum dapat dihantar. Cuba sekali lagi."]);
	taken = true;
	tap("serverDialogChoice1");
	tells({ type: "shopChoice", npc: HOB });
	// The shop counts as the script's answer. Otherwise the wait would run out now, and the talk
	// would come back with its notice over the shop.
	vi.advanceTimersByTime(10_000);
	expect(isTalking()).toBe(false);
	expect(game.serverCommerce!.isVisible).toBe(true);
});

test("numbers and words are checked before they go out", () => {
	tells({ type: "dialogInput", npc: HOB, number: true });
	// A refused entry is asked for again at once, which is why a second question is there to be
	// popped after the first.
	asked.pop()!.answer("1.5");
	expect(toasts()).toEqual(["Masukkan nombor yang sah."]);
	asked.pop()!.answer(" -12 ");
	tells({ type: "dialogInput", npc: HOB, number: false });
	// One character more than is taken, so this is refused and asked again too. Of the next answer
	// only the ends are trimmed; the tab inside stays.
	asked.pop()!.answer("a".repeat(201));
	asked.pop()!.answer(" Pelita\tSenja ");
	tells({ type: "dialogInput", npc: HOB, number: false });
	// No answer at all means that the player dismissed the dialog, and that ends the talk.
	asked.pop()!.answer(undefined);
	expect(sent).toEqual([
		{ type: "npcNumber", value: -12, target: HOB },
		{ type: "npcString", value: "Pelita\tSenja", target: HOB },
		{ type: "npcClose", target: HOB },
	]);
	const takenBack = vi.fn();
	globalThis._nativeKeyboard!.cancelTextInput = takenBack;
	tells({ type: "dialogInput", npc: HOB, number: true });
	// Asking takes nothing back. Only the warp does, as the host's dialog would otherwise stay
	// open over another map.
	expect(takenBack).not.toHaveBeenCalled();
	tells({ type: "warp" });
	expect(takenBack).toHaveBeenCalledOnce();
	globalThis._nativeKeyboard = undefined;
	tells({ type: "dialogInput", npc: HOB, number: false });
	expect(read("serverDialogText")).toBe("Input NPC tidak tersedia. Klik CLOSE untuk keluar.");
});

/**
 * One identified thing that isn't worn and holds no cards; a test names only what matters to it.
 */
const row = (index: number, itemId: number, more: Partial<ServerItem> = {}): ServerItem => ({
	index,
	itemId,
	typeId: 0,
	amount: 1,
	wear: 0,
	location: 0,
	identified: true,
	equipment: false,
	cards: [0, 0, 0, 0],
	...more,
});

test("goods are bought, sold and stored in whole amounts, one thing at a time", () => {
	tells({ type: "shop", mode: "buy", items: Array.from({ length: 12 }, (_, at) => ({ itemId: 501 + at, price: 5 })) });
	expect(read("commerceLeftPagerText")).toBe("1 / 3");
	tap("commerceLeftPagerNext");
	// Five rows to a page make the first row of the second page the sixth thing: 501 + 5 = 506.
	tap("commerceLeft0");
	// The same question is answered again and again, and a wrong answer sends nothing and starts
	// no wait. 30001 is one above the most that can be bought at once.
	for (const wrong of ["1e3", "+5", "0", "30001"]) asked.at(-1)!.answer(wrong);
	expect(toasts()).toEqual(Array(4).fill("Jumlah barang tidak sah."));
	asked.at(-1)!.answer(" 12 ");
	expect(sent).toMatchObject([{ type: "buy", itemId: 506, amount: 12 }]);
	tap("commerceLeft1");
	// The purchase hasn't been answered, so tapping another row asks nothing. The shop's result
	// ends that wait.
	expect(asked).toHaveLength(1);
	tells({ type: "shopResult", mode: "buy", result: 0 });
	expect(game.serverCommerce!.isVisible).toBe(false);

	game.serverInventoryItems = [row(2, 1201, { wear: 2 }), row(3, 501, { amount: 7 })];
	tells({ type: "storage", items: [row(1, 601, { amount: 3 })], count: 1, maximum: 300 });
	// The sword is being worn, which is refused before the host is asked for an amount.
	tap("commerceLeft0");
	expect(toasts().at(-1)).toBe("Tanggalkan equipment sebelum simpan.");
	tap("commerceRight0");
	expect(asked.at(-1)!.prompt).toBe("Jumlah barang (1–3):");
	asked.at(-1)!.answer("3");
	const takenBack = vi.fn();
	globalThis._nativeKeyboard!.cancelTextInput = takenBack;
	tells({ type: "warp" } as never);
	// The question had been answered already, so the warp finds nothing to take back. After the
	// next one, at which the dialog is still open, it takes it back exactly once.
	expect(takenBack).not.toHaveBeenCalled();
	// The withdrawal was never answered, yet its row can be tapped again: shelves that are opened
	// anew count as the answer.
	tells({ type: "storage", items: [row(1, 601, { amount: 3 })], count: 1, maximum: 300 });
	tap("commerceRight0");
	tells({ type: "warp" } as never);
	expect(takenBack).toHaveBeenCalledOnce();
	tells({ type: "storage", items: [row(1, 601, { amount: 3 })], count: 1, maximum: 300 });
	tap("serverCommerceClose");
	expect(sent.slice(1)).toMatchObject([{ type: "storageGet", index: 1, amount: 3 }, { type: "storageClose" }]);
});

test("each visit to a merchant begins with the choice, and offers nothing else beside a list", () => {
	const isOffered = () => [0, 1].map((choice) => find(`shopChoice${choice}`)!.isVisible);
	// Whichever was chosen, the list that follows hides both buttons, and the next visit must
	// bring them back. The list is a buying one both times, since only the buttons matter here.
	for (const choice of [0, 1]) {
		tells({ type: "shopChoice", npc: HOB });
		expect(isOffered()).toEqual([true, true]);
		tap(`shopChoice${choice}`);
		tells({ type: "shop", mode: "buy", items: [{ itemId: 501, price: 5 }] });
		expect([...isOffered(), read("commerceLeftPagerText")]).toEqual([false, false, "1 / 1"]);
		tells({ type: "shopResult", mode: "buy", result: 0 });
	}
	expect(sent).toEqual([0, 1].map((choice) => ({ type: "shopChoice", target: HOB, choice })));
});

test("whoever has left the storage isn't called back by what was still on its way", () => {
	const isOpen = (): boolean => Boolean(game.serverCommerce?.isVisible);
	const shelves = { type: "storage", items: [row(1, 601, { amount: 3 })], count: 1, maximum: 300 };
	tells(shelves);
	tap("serverCommerceClose");
	// These shelves come within ten seconds of leaving and are taken for news that was under way.
	// The server's own storageClose ends that time early, so the next ones open the window again.
	tells(shelves);
	expect(isOpen()).toBe(false);
	tells({ type: "storageClose" });
	tells(shelves);
	expect(isOpen()).toBe(true);
	// A merchant comes up over it, and both are left at once.
	tells({ type: "shopChoice", npc: HOB });
	sent = [];
	tap("serverCommerceClose");
	expect(sent).toEqual([{ type: "storageClose" }]);
});

test("a talk that begins below the storage is there when that closes, however often the shelves have changed", () => {
	const shelves = { type: "storage", items: [], count: 0, maximum: 300 };
	says("Satu saat.");
	tells(shelves);
	// The talk is hidden, not ended. Each new set of shelves hides it again, and it keeps its
	// state for when the storage closes.
	expect(isTalking()).toBe(false);
	waits(false);
	tells(shelves);
	tap("serverCommerceClose");
	expect(isTalking()).toBe(true);
	tap("serverDialogClose");
	expect(sent).toEqual([{ type: "storageClose" }, { type: "npcClose", target: HOB }]);
});

test("a piece that others have worked on looks it, and nothing is sold in its place", () => {
	const sword = { equipment: true, typeId: 4, location: 2, identified: true };
	// Two swords of one kind: the first is refined to 7, has two of its four places filled and is
	// damaged, and its row says all three. The second shows the bare name.
	const mine = row(3, 1102, { ...sword, refine: 7, cards: [4005, 4005, 0, 0], damaged: true });
	const items = [mine, row(4, 1102, sword)].map((one) => ({ ...one, price: 50 }));
	game.serverInventoryItems = items;
	tells({ type: "shop", mode: "sell", items });
	expect([read("commerceLeft0Name"), read("commerceLeft0Note")]).toEqual(["+7 Sword [2/4]", "50 Zeny / unit · rosak"]);
	expect([read("commerceLeft1Name"), read("commerceLeft1Note")]).toEqual(["Sword", "50 Zeny / unit"]);
	tap("commerceLeft1");
	expect(asked.at(-1)!.prompt).toBe("Jumlah barang (1–1):");
	// While the host was asking, something else came to lie at index 4. The place alone would
	// still match, so the item's id is compared too, and nothing is sold.
	game.serverInventoryItems = [row(4, 501)];
	asked.at(-1)!.answer("1");
	expect([toasts(), sent]).toEqual([["Barang itu sudah berubah. Pilih semula."], []]);
});

test("the short way to the storage is a word with the nearest Kafra", () => {
	const keeper = (serverId: number, x: number, name = "Kafra Wren", serverKind = 1) => ({
		serverId,
		name,
		serverKind,
		mesh: { position: { x, z: 0 } },
	});
	game.playerMesh = { position: { x: 0, z: 0 } } as never;
	game.openKafraDialog();
	expect(toasts()).toEqual(["Pergi dekat Kafra dahulu."]);
	// Of these the third is nearest but has another name, and the fourth has the name but isn't of
	// the townsfolk's kind. Between the first two the distance decides, 9 against 4, whichever
	// side they stand on.
	game.monsters = [keeper(1, 9), keeper(2, -4), keeper(3, 1, "Jory Pell"), keeper(4, 2, "kafra", 0)] as never;
	game.openKafraDialog();
	// Online, whatever service is named comes down to the same talk.
	game.executeKafraAction("heal", vi.fn());
	expect(sent).toEqual([
		{ type: "npc", target: 2 },
		{ type: "npc", target: 2 },
	]);
});

/**
 * One card sits in the first of its four places, so there is room for another.
 */
const SWORD = row(3, 1102, { equipment: true, typeId: 4, location: 2, cards: [4029, 0, 0, 0] });

test("a card goes into the piece that the server offers and the player confirms", () => {
	game.serverInventoryItems = [SWORD, row(4, 4005)];
	game.inventory = [{ ...row(4, 4005), name: "Fabre Card", type: "card", cardLocation: 2 }] as never;
	game.showServerCards({ index: 3 });
	expect(read("cardRow0Text")).toBe("SLOT 1  Bramble Boar Card");
	tap("cardRow1");
	tap("cardRow0");
	// This answer is about a card at index 9, while the one asked about is at 4. It is passed
	// over, and the flow goes on waiting.
	tells({ type: "cardList", cardIndex: 9, cardId: 4005, indices: [3] });
	expect(game.serverCardFlow!.mode).toBe("waiting");
	// Index 7 isn't in the bag; the sword at index 3 makes the first row.
	tells({ type: "cardList", cardIndex: 4, cardId: 4005, indices: [3, 7] });
	expect(read("cardRow0Text")).toBe("Sword [1/4]");
	tap("cardRow0");
	tap("cardConfirm");
	expect(sent).toEqual([
		{ type: "cardList", index: 4 },
		{ type: "cardInsert", index: 4, equipmentIndex: 3 },
	]);
	// With no result in ten seconds nobody knows whether the card went in. The window closes and
	// sends the player to the bag, rather than offering the same step again.
	vi.advanceTimersByTime(10_000);
	expect(toasts()).toEqual(["Keputusan kad belum diterima. Semak bag sebelum cuba semula."]);
	expect(game.serverCards!.isVisible).toBe(false);
});

test("only the visit that was meant takes cards out", () => {
	const standing = { mesh: { position: { x: 1, z: 1 } }, serverKind: 1, serverId: 9, name: "Beta Helper" };
	game.playerMesh = { position: { x: 0, z: 0 } } as never;
	game.monsters = [standing] as never;
	const menu = { type: "dialog", npc: 9, text: "Tukar job:B:C:D:E:Tanggalkan", menu: true };
	// The visit never went out, so the menu that comes belongs to an ordinary talk and is shown to
	// the player.
	taken = false;
	game.openBetaCardRemoval();
	taken = true;
	tells(menu);
	expect(isTalking()).toBe(true);
	tap("serverDialogClose");
	game.openBetaCardRemoval();
	// The visit went out but has lapsed after ten seconds: a menu that comes this late is the
	// player's own again.
	vi.advanceTimersByTime(10_000);
	tells(menu);
	expect(isTalking()).toBe(true);
	tap("serverDialogClose");
	sent = [];
	// Now the helper answers in time. Its page is passed and the sixth entry, the one for taking
	// cards out, is chosen without the player.
	game.openBetaCardRemoval();
	tells({ type: "dialog", npc: 9, text: "Apa lagi?", menu: false });
	tells({ type: "dialogControl", npc: 9, next: true });
	tells(menu);
	expect(sent).toEqual([
		{ type: "npc", target: 9 },
		{ type: "npcNext", target: 9 },
		{ type: "npcMenu", choice: 6, target: 9 },
	]);
});

test("a list comes back when the choice from it was refused, and stays away once the server has closed it", () => {
	const options = [{ value: 2, index: 2, itemId: 1201 }];
	tells({ type: "skillMenu", menuId: 4, menuKind: "identify", skill: 40, listType: 0, options });
	// Hands back the last command as refused after it had been accepted for sending, unlike taken,
	// which refuses it on the spot.
	const refuse = (): void => game.rejectQueuedSocialCommand(sent.at(-1) as never);
	tap("skillMenu0");
	refuse();
	tap("skillMenu0");
	expect(sent).toHaveLength(2);
	tells({ type: "skillMenuClosed", menuId: 4 });
	// The server has closed this menu, so a refusal that arrives later has nothing to bring back.
	refuse();
	expect(find("serverSkillMenu")).toBeUndefined();
});

test("a list of the server is chosen from by its place, or declined", () => {
	// The values run from 2 to 10. Three to a page, the first row of the third page is the seventh
	// option, whose value is 8.
	const options = Array.from({ length: 9 }, (_, at) => ({ value: at + 2, index: at + 2, itemId: 1201 }));
	const menu = { type: "skillMenu", menuId: 4, menuKind: "identify", skill: 40, listType: 0, options };
	tells(menu);
	expect(read("skillMenu0Text")).toBe("Knife  [slot 1]");
	expect(game.isAnyModalOpen()).toBe(true);
	// Without resistances this doesn't take the place of the list, which goes on being leafed
	// through below.
	tells({ type: "monsterInfo", class: 1002, resistances: [] });
	tap("skillMenuPagerNext");
	tap("skillMenuPagerNext");
	// The refused tap leaves the list standing, so the second tap on the same row is the one that
	// counts.
	taken = false;
	tap("skillMenu0");
	taken = true;
	tap("skillMenu0");
	// An empty list still has one page and a button to close it, but nowhere to turn to.
	tells({ ...menu, menuId: 5, options: [] });
	expect([read("skillMenuPagerText"), read("skillMenuCancelText")]).toEqual(["1 / 1", "TUTUP"]);
	expect(find("skillMenuPagerNext")!.isVisible).toBe(false);
	// This closes menu 4, while menu 5 is showing. It stays, as the cancel that goes out under its
	// number proves.
	tells({ type: "skillMenuClosed", menuId: 4 });
	tap("skillMenuCancel");
	expect(sent).toEqual([
		{ type: "skillMenuChoice", menuId: 4, choice: 8 },
		{ type: "skillMenuCancel", menuId: 5 },
	]);

	// Size and element are told in words, while race 12 is shown as its bare number.
	const creature = { class: 1002, level: 3, size: 1, hp: 50, def: 2, mdef: 5, race: 12, element: 1 };
	tells({ type: "monsterInfo", ...creature, resistances: [25, 150, 90, 100, 100, 75, 100, 50, 125] });
	expect(read("skillMenuHint")).toContain("Size: Medium   Race: 12\nElement: Water");
	tap("skillMenuCancel");
	expect(find("serverSkillMenu")).toBeUndefined();
	// Nothing was asked of the player here, so closing it sends the server nothing.
	expect(sent).toHaveLength(2);
});
