// The mailbox on a small practice world: what it shows is what the server has told, and what is pressed in it moves letters,
// money and things.

import { beforeEach, expect, it, vi } from "vitest";
import type { Character, Item } from "../../../practice/people";
import { goodsNamed } from "../../../practice/rules/items";
import { type Letter, lettersTo, post } from "../../../practice/world/mail";
import { clientIn, passOn, type TrialClient } from "../../../practice/world/trial-client.fixture";
import { TrialWorld } from "../../../practice/world/trial-world.fixture";
import { fontAdvances } from "../../data/font-advances";
import type { Gameplay } from "../../game/gameplay";
import { quietWorld } from "../../game/quiet-world.fixture";
import type { NewCommand } from "../../net/commands";
import { frame } from "../../panels/frame";
import type { Spot } from "../../panels/layout";
import type { List } from "../../panels/parts";
import { leave, part, pass, press, presses, prompts, says, sheet, typed } from "../../panels/window.fixture";
import { createStorage } from "../../shell/storage";
import { installMailbox } from "./install";

// Vitest lifts this above the imports, so installMailbox already gets the practice window when it
// loads.
vi.mock("../../panels/window", () => import("../../panels/window.fixture"));

const DAY = 86_400_000;
const SWORD = { refine: 7, cards: [4001, 0, 0, 0] };
/**
 * What is in more comes last and wins, so pile("Knife", 1, SWORD) is the refined, carded one.
 */
const pile = (name: string, amount: number, more: Partial<Item> = {}): Item => ({
	id: goodsNamed(name).id,
	amount,
	worn: 0,
	...more,
});

let trial: TrialWorld;
/** Nothing gets through to the server any more. */
let isCut = false;
let game: Gameplay;
/**
 * Whoever sits at the screen, not always Ayu: after change(budi) this is Budi's client, and send,
 * come and bag(ayu) follow it.
 */
let ayu: TrialClient;
let budi: TrialClient;

const toasts = (): string[] => vi.mocked(game.spawnNotificationPopup).mock.calls.map(([text]) => text);

/**
 * Looks up both the client and the cut line at each call, so a test can change either midway
 * without stubbing the network again.
 */
const send = (command: NewCommand): boolean => passOn(ayu, game, command, () => isCut);

/**
 * The order matters. The character's id is set first, because entering compares it with the one a
 * cut line threw out. Entering empties the mailbox, so listening starts after it, and the
 * inventory comes last, when somebody is there to hear it.
 */
function play(who: TrialClient): void {
	ayu = who;
	const { character, id } = who.player;
	Object.assign(game, { serverOnline: true, isLoaded: true, serverGeneration: 1, charId: character.id });
	Object.assign(game, { charName: character.name, charAccountId: id });
	for (const feature of game.features) feature.enter?.("");
	who.listen = game.receiveServerEvent;
	who.session.inventoryEvent();
}

/**
 * Drops the empty places, so that bags can be compared by what is in them.
 */
const bag = ({ player }: TrialClient) => player.character.bag.filter(Boolean);

beforeEach(() => {
	// This moment is 2027-01-15 08:00 UTC, the date that the lists below expect beside each
	// letter.
	vi.useFakeTimers({ now: 1_800_000_000_000 });
	// Both belong to the shared window fixture. Answers left over from one test would otherwise be
	// typed in the next.
	typed.length = prompts.length = 0;
	isCut = false;
	vi.stubGlobal("HV_GameNetwork", { recovering: false, generation: 1, send });
	vi.stubGlobal("HV_FONT_ADVANCES", fontAdvances);
	vi.stubGlobal("HV_TCP", { active: () => true });
	// New for each test, since the mark of an unconfirmed letter lies in storage and would make
	// the next test ask before writing.
	vi.stubGlobal("HV_Storage", createStorage());
	game = quietWorld((session) => {
		Object.assign(session, { serverInventoryItems: [], cancelServerWalkRoute: vi.fn(), getIconSource: () => "" });
		Object.assign(session, { _serverCastRequest: null, companionAim: null });
		session.addFeature({ hears: { inventory: ({ items }) => (session.serverInventoryItems = items) } });
	}, installMailbox);
	trial = new TrialWorld();
	budi = clientIn(trial, { name: "Budi", zeny: 300, bag: [] });
	const own: Partial<Character> = { name: "Ayu", zeny: 20_000 };
	play(clientIn(trial, { ...own, bag: [pile("Red Potion", 10), pile("Knife", 1, SWORD)] }));
	// Vitest runs a function returned from beforeEach as the cleanup after the test.
	return () => vi.useRealTimers();
});

/**
 * Answers are used up in the order they were pushed: "Hai" is the subject, "Apa khabar?" the text.
 * Those in more wait for later presses, so write("100", "1") leaves 100 for mailMoney and 1 for
 * the amount of the next thing.
 */
function write(...more: string[]): void {
	game.sendChatMessage("/mail budi");
	pass();
	typed.push("Hai", "Apa khabar?", ...more);
	presses("mailCheck", "mailSubject", "mailText");
}

/** Somebody else sits down at this screen; or the same one once more, after the program was killed. */
function change(who: TrialClient): void {
	ayu.listen = undefined;
	play(who);
}

function enclose(row: string): void {
	presses("mailThings", "mailTurn", row, "mailMove");
}

/**
 * Goes to whoever has the screen, from Budi's character. What is in more replaces the defaults,
 * and is cloned so that the letter in the world shares no item with the test's own objects.
 */
const come = (more: Partial<Letter> = {}): void =>
	void post(trial.world, {
		to: ayu.player.character.id,
		from: budi.player.character.id,
		sender: "Budi",
		title: "Hai",
		body: "Baca",
		...structuredClone(more),
	});

it("sends a refined, carded weapon to another player, and gets it back", () => {
	write("100", "1");
	presses("mailMoney");
	enclose("mailThing1");
	expect(says("mailThing")).toEqual(["+7 Knife: Dilampirkan: 1"]);
	sheet().back!.act();
	presses("mailReview");
	expect(says("mailWhole")).toContain("Kepada: Budi\nTajuk: Hai\n\nApa khabar?\n\nLAMPIRAN\n+7 Knife\nJumlah: 1");
	presses("mailSend");
	// The postage is 2502: the 2500 that a letter with the knife alone costs further down, and 2
	// more with 100 Zeny enclosed. That leaves 17 398.
	expect([toasts().at(-1), ayu.player.character.zeny]).toEqual(["Surat berjaya dihantar.", 20_000 - 100 - 2 - 2500]);
	expect(bag(ayu)).toEqual([pile("Red Potion", 10)]);

	const writer = ayu;
	change(budi);
	game.sendChatMessage("/hvdex");
	pass();
	expect(says("mailRow")).toEqual(["[Belum baca] Hai: Ayu · 2027-01-15 08:00 UTC"]);
	presses("mailRow0", "mailAttached", "mailThing0");
	expect(says("mailItem")).toContain("Refine +7");
	// Two steps back: from the item to the attachments, and from there to the letter, where it can
	// be returned.
	sheet().back!.act();
	sheet().back!.act();
	presses("mailReturn", "mailYes");
	expect(says("mailRow")).toEqual([]);

	change(writer);
	game.sendChatMessage("/mail");
	pass();
	presses("mailTab-2", "mailRow0", "mailAll");
	pass();
	// The 100 Zeny came back, the postage didn't: 17 398 + 100 = 17 498. Both Zeny and items are
	// gone from the letter after one press of mailAll.
	expect([says("mailBrings"), writer.player.character.zeny]).toEqual(["Zeny: 0 · Lampiran: 0", 17_498]);
	expect([bag(writer), bag(budi)]).toEqual([[pile("Red Potion", 10), pile("Knife", 1, SWORD)], []]);
});

it("shows what has come back, and how long it stays", () => {
	come({ holds: [pile("Lunatic Egg", 1)], returned: true });
	game.sendChatMessage("/mail");
	pass();
	presses("mailTab-2");
	expect(says("mailRow")).toEqual(["[Belum baca] Hai: Budi · 2027-01-15 08:00 UTC"]);
	// A returned letter stays 15 days here, so after 14.5 of them half a day is left, the 12 hours
	// expected below. The list is refreshed so that the client hears from the server again.
	trial.now += 14.5 * DAY;
	presses("mailRefresh", "mailRow0");
	expect(says("mailSender")).toBe("Daripada: Budi\nBaki tempoh: 12 jam");
	presses("mailAttached", "mailThing0");
	expect(says("mailItem")).toContain("Telur pet");
});

it("reads through a hundred letters as far as the server reaches, and on once some are gone", () => {
	for (let number = 1; number <= 100; number++) come({ title: `Surat ${number}` });
	expect(game.HV_ACTIONS_DATA.map(({ name }) => name)).toContain("Mail *");
	game.executeAction("mail");
	pass();
	const titles = (): string[] => (says("mailRow") as string[]).map((row) => /Surat \d+/.exec(row)![0]);
	const all = (): string[] => {
		// The part is fetched anew each round, because the list is built again once more letters
		// have come. It ends when the list has nothing more to offer.
		for (let more = part("mailRow"); more?.kind === "list" && more.more; more = part("mailRow")) {
			more.more();
			pass();
		}
		return titles();
	};
	// This is the first page from the server, not what fits on the screen: says gives all rows
	// that are held, 30 of them in the next line.
	expect(titles()).toHaveLength(7);
	expect(all()).toEqual(Array.from({ length: 30 }, (_, at) => `Surat ${100 - at}`));
	// The newest come first, and 30 are within reach: 100 down to 71. With letter 100 deleted the
	// reach moves on by one, to 99 down to 70.
	presses("mailRow0", "mailDelete", "mailYes");
	expect(all().at(-1)).toBe("Surat 70");
});

it("never closes a letter that is being written without asking", () => {
	write();
	const opened = vi.fn();
	game.openInPlace("partyWindow", opened);
	expect(says("mailHint")).toBe("Buang draf ini? Item dan Zeny yang masih dilampirkan belum digunakan.");
	presses("mailBack");
	expect([says("mailSubject"), opened.mock.calls.length]).toEqual(["Tajuk: Hai", 0]);
	leave();
	// Leaving while the question stands asks it again. mayClose keeps the page the question came
	// from, so that questions don't pile up on each other.
	leave();
	presses("mailDiscard");
	expect([game.mailWindow, ayu.player.enclosing]).toEqual([null, undefined]);
	game.sendChatMessage("/mail");
	pass();
	// The window comes back on the page for writing, but its draft was discarded, so there is just
	// the hint until a new letter is begun.
	expect(says("mailHint")).toBe("Tiada draf aktif.");
	presses("mailWrite");
	expect(says("mailSubject")).toBe("Tajuk: (isi tajuk)");
});

it("isn't shut by a draft that couldn't be closed, and closes it the next time", () => {
	write();
	// Takes the command and rejects it before returning. cancelDraft therefore has to note the
	// draft as closing before it sends; noted afterwards, it would stay closing, and the mailbox
	// busy.
	const refuse = vi.fn((command: NewCommand) => {
		game.rejectQueuedSocialCommand({ generation: 1, ...command } as never);
		return true;
	});
	vi.stubGlobal("HV_GameNetwork", { recovering: false, generation: 1, send: refuse });
	leave();
	presses("mailDiscard");
	expect([game.mailWindow, refuse.mock.calls.length]).toEqual([null, 1]);
	vi.stubGlobal("HV_GameNetwork", { recovering: false, generation: 1, send });
	game.sendChatMessage("/mail");
	// The words were forgotten with the discarding, but the draft itself is still open on the
	// server. That is why it can be closed once more.
	expect(says("mailSubject")).toBe("Tajuk: (isi tajuk)");
	leave();
	presses("mailDiscard");
	expect([game.mailbox.draft, ayu.player.enclosing]).toEqual([null, undefined]);
});

it("opens for the server as soon as the player is free", () => {
	const open = (): unknown => {
		// Summons are looked at once a frame, so nothing opens until the frames are run by hand.
		for (const feature of game.features) feature.everyFrame?.(16, 0);
		return game.mailWindow;
	};
	// While the player is aiming, the window holds back without a warning. The summons isn't lost:
	// it opens in the first frame after that.
	game.companionAim = {} as never;
	ayu.player.tell("mailboxOpened");
	expect([open(), toasts()]).toEqual([null, []]);
	game.companionAim = null;
	expect(open()).toBeTruthy();
	leave();
	// One summons opens it once; a closed window doesn't come back in the next frame.
	expect(open()).toBeNull();
});

/** Logs in anew as the same character. */
function comeBack(): void {
	// The same character goes on with a new client and session. Its id has to stay the same, or
	// entering would forget the letter's words.
	const { player } = ayu;
	trial.world.leave(player);
	trial.people.accounts.splice(trial.people.accounts.indexOf(player.account), 1);
	change(clientIn(trial, player.character));
}

it.each<[string, () => void]>([
	[
		"travel",
		() => {
			game.receiveServerEvent({ type: "warp", generation: 1 } as never);
			ayu.session.emit({ type: "warp", map: "dovezave", x: 1, y: 1 } as never);
		},
	],
	[
		"a cut line",
		() => {
			game.handleServerDisconnect("Sambungan terputus.");
			comeBack();
		},
	],
	["somebody who wants to trade", () => ayu.session.emit({ type: "tradeState", trade: {} } as never)],
])("keeps the words of a letter that %s has interrupted", (_, interrupt) => {
	// Each of these ends the draft: interrupted does it for travel and the cut line, the closing
	// window for the trade. What mailWrite brings back are the words kept on the desk, put into a
	// new draft.
	write();
	interrupt();
	expect(game.mailWindow).toBeNull();
	game.sendChatMessage("/mail");
	pass();
	presses("mailWrite");
	expect([says("mailReceiver"), says("mailSubject"), says("mailText")]).toEqual([
		"Penerima: Budi",
		"Tajuk: Hai",
		"Apa khabar?",
	]);
});

it("lets a letter be typed to its end before it makes way for a trade", () => {
	write();
	const showEconomyWindow = vi.fn();
	Object.assign(game, { tradeState: {}, showEconomyWindow });
	// An answer may be a function, which runs while the keyboard is up. The trade thus arrives in
	// the middle of typing, when the window may only take note of it.
	typed.push(() => {
		ayu.session.emit({ type: "tradeState", trade: {} } as never);
		return "Panjang cerita.";
	});
	presses("mailText");
	expect(says("mailText")).toBe("Panjang cerita.");
	// The next frame finds the typing done, closes the mailbox and opens the trade. It does so
	// because tradeState is set above; without a trade it would leave the window alone.
	for (const feature of game.features) feature.everyFrame?.(16, 0);
	expect([game.mailWindow, showEconomyWindow.mock.calls]).toEqual([null, [["trade", true]]]);
});

it("hands the present words to the keyboard, and takes no longer ones than the server does", () => {
	write("x".repeat(40), "é".repeat(250), "y".repeat(24), "2000000001");
	presses("mailSubject", "mailText", "mailReceiver", "mailMoney");
	const tooLong = "Teks terlalu panjang atau mengandungi aksara tidak sah.";
	expect(toasts()).toEqual([tooLong, tooLong, tooLong, "Jumlah Zeny tidak sah."]);
	expect([says("mailSubject"), says("mailText")]).toEqual(["Tajuk: Hai", "Apa khabar?"]);
	// Here the chat command itself turns the name down, before it shows the window or touches the
	// draft.
	game.sendChatMessage(`/mail ${"y".repeat(24)}`);
	expect(toasts().at(-1)).toBe("Nama penerima tidak sah.");
});

it("opens again on the page of the list where it was closed", () => {
	const list = () => part("mailRow") as List;
	game.sendChatMessage("/mail");
	pass();
	list().turned!(1);
	leave();
	// Opened without a view, the window takes the desk's last one, and the page is kept in that.
	game.sendChatMessage("/mail");
	expect(list().page).toBe(1);
});

/** Everything there is, wherever it lies; postage is gone for good. */
function wealth(): unknown {
	const { letters } = trial.world.shared;
	const things = [...bag(ayu), ...bag(budi), ...letters.flatMap(({ holds }) => holds.filter(Boolean))];
	// Sorted, so that a thing counts the same in a bag and in a letter. One that is lost or
	// doubled still changes the list.
	const names = things.map((item) => `${item!.amount} ${item!.id}`).sort();
	const zeny = [ayu.player.character, budi.player.character, ...letters].reduce((sum, one) => sum + one.zeny, 0);
	return { names, zeny };
}

/**
 * Gives back a step to be run later: the tables below are built when the module loads, before
 * beforeEach has made a world to post in.
 */
const reading = (more: Partial<Letter>) => (): void => {
	come(more);
	game.sendChatMessage("/mail");
	pass();
	presses("mailRow0");
};
const withKnife = (): void => {
	// The 1 is the amount to enclose. The knife lies second in the bag, after the potions, hence
	// row 1.
	write("1");
	enclose("mailThing1");
};
const reviewed = (): void => {
	withKnife();
	sheet().back!.act();
	presses("mailReview");
};

/** Where a phone shows it, counted from the lower edge of the window, which never moves. */
function onPhone(name: string): Spot {
	const { placed, height } = frame(
		"mailWindow",
		sheet({ shape: "upright" }),
		"upright",
		{ width: 0, height: 0 },
		0,
		() => {},
	);
	const { at } = placed.find(({ part: { name: one } }) => one === name)!;
	return { ...at, top: at.top - height };
}

it.each<[deed: string, before: () => void, asks: string, does: string]>([
	["sent", reviewed, "mailReview", "mailSend"],
	["deleted", reading({}), "mailDelete", "mailYes"],
	["returned", reading({ zeny: 50 }), "mailReturn", "mailYes"],
])("isn't %s by who taps the same place once more", (_, before, asks, does) => {
	before();
	// The step ends on the review, so it goes back to the page that has the button to be pressed.
	if (asks === "mailReview") sheet().back!.act();
	const pressed = onPhone(asks);
	press(asks);
	const { left, top, width, height } = onPhone(does);
	const y = pressed.top + pressed.height / 2;
	// Tries three points across the button at half its height. For one that starts at 100 and is
	// 200 wide these are 150, 200 and 250, and the button that confirms may lie under none of
	// them.
	for (const share of [0.25, 0.5, 0.75]) {
		const x = pressed.left + share * pressed.width;
		expect(x > left && x < left + width && y > top && y < top + height).toBe(false);
	}
});

it("can be used again once a letter is closed whose fate nobody tells", () => {
	reviewed();
	isCut = true;
	press("mailSend");
	// Longer than the 11 000 ms that the mailbox waits for an answer, so the request has been
	// given up by then.
	pass(12_000);
	isCut = false;
	leave();
	press("mailDiscard");
	pass();
	game.showMailWindow({ mode: "list", tab: 0 });
	pass();
	// The mark of the unconfirmed letter makes the mailbox ask first; mailAnyway goes on in spite
	// of it.
	presses("mailWrite", "mailAnyway");
	expect(says("mailReceiver")).toBeDefined();
});

const STEPS: [step: string, before: () => void, press: () => void][] = [
	["beginning", () => {}, () => game.sendChatMessage("/mail Budi")],
	["looking up a name", () => write(), () => press("mailCheck")],
	["adding a thing", () => write("1"), () => enclose("mailThing0")],
	[
		"taking it back",
		withKnife,
		() => {
			// After enclosing, the page lists what is in the letter, so row 0 is now the knife and
			// no longer the potions.
			typed.push("1");
			presses("mailThing0", "mailMove");
		},
	],
	["sending", reviewed, () => press("mailSend")],
	["taking money", reading({ zeny: 50 }), () => press("mailZeny")],
	["taking things", reading({ holds: [pile("Carrot", 3)] }), () => press("mailItems")],
	["deleting", reading({}), () => presses("mailDelete", "mailYes")],
	["returning", reading({ holds: [pile("Carrot", 3)] }), () => presses("mailReturn", "mailYes")],
];
const BROKEN = ["the line is cut", "the answer is late", "the program is killed"] as const;
const LATE = "Jawapan surat belum diterima. Semak status sebelum cuba semula.";

// Nine steps in three ways make 27 cases. The first two entries fill in the test's name, the third
// is the step itself.
it.each(BROKEN.flatMap((how) => STEPS.map((step) => [step[0], how, step] as const)))(
	"%s while %s loses nothing and doubles nothing",
	(name, how, [, before, act]) => {
		before();
		const had = wealth();
		const { player } = ayu;
		const { tell } = player;
		const held: (() => void)[] = [];
		isCut = how === "the line is cut";
		// Set up after the step's preparations, so that those still get their answers. From here
		// on the server acts on what reaches it, but what it tells is held back.
		Object.assign(player, { tell: (...told: Parameters<typeof tell>) => void held.push(() => tell(...told)) });
		act();
		pass(12_000);
		expect(toasts().filter((text) => text === LATE)).toHaveLength(1);
		// Only a letter that may have gone is waited for on and on.
		expect(Boolean(game.mailbox.pending)).toBe(name === "sending");
		// A letter goes out unless the line is cut, even though the client hears nothing of it.
		// Its postage is then the one thing that may be missing: 20 300 Zeny become 17 800.
		const isSent = name === "sending" && how !== "the line is cut";
		const postage = isSent ? 2500 : 0;
		expect(wealth()).toEqual({ ...(had as object), zeny: (had as { zeny: number }).zeny - postage });
		// A returned letter also lies with Budi, but wasn't sent by this step, so it isn't
		// counted.
		expect(lettersTo(trial.world, budi.player.character).filter(({ returned }) => !returned)).toHaveLength(
			Number(isSent),
		);

		isCut = false;
		Object.assign(player, { tell });
		// Late answers are told in the order they were held back. In the other two cases they stay
		// untold, and the player logs in again.
		if (how === "the answer is late") for (const say of held) say();
		else comeBack();
		pass();
		expect(game.mailbox.pending).toBeNull();
		game.showMailWindow({ mode: "list", tab: 0 });
		pass();
		// A draft that has survived can simply be gone on with. What follows is for when there is
		// none: a new letter must then be possible.
		if (game.mailbox.draft) return;
		presses("mailWrite");
		// A late answer takes the mark away. After a cut line or a killed program it stays in
		// storage, even where the letter never left, because the client can't tell the two apart.
		const isUnsure = name === "sending" && how !== "the answer is late";
		expect(Boolean(part("mailAnyway"))).toBe(isUnsure);
		if (isUnsure) presses("mailAnyway");
		expect(says("mailReceiver")).toBeDefined();
	},
);
