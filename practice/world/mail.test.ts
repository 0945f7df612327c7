/*
 * Plays the mail feature through the packets of two players, Ayu who writes and Budi who reads,
 * and checks what their clients hear, what their characters hold and which letters lie in the
 * world. Each test starts with fresh people and a fresh world. Letters go out either through Ayu's
 * own window, which must be begun first, or straight through post, which skips the checks and the
 * postage. The clock is moved by hand to let letters grow old.
 */
import { beforeEach, expect, it } from "vitest";
import { nobody } from "../people";
import { goodsNamed } from "../rules/items";
import { lettersTo, post } from "./mail";
import { type Trial, TrialWorld } from "./trial-world.fixture";

const DAY = 86_400_000;
const pile = (name: string, amount: number) => ({ id: goodsNamed(name).id, amount, worn: 0 });
/**
 * Both lengths count the closing zero: "Hai" gives 4 and an empty body 1. The server refuses
 * contents whose size isn't the sum of the two.
 */
const words = (title: string, body: string) => {
	const [one, other] = [title, body].map((text) => new TextEncoder().encode(`${text}\0`)) as [Uint8Array, Uint8Array];
	return { titleLength: one.length, bodyLength: other.length, contents: Uint8Array.from([...one, ...other]) };
};

/**
 * Kept apart from the trial, so that a test can build a second world from the same people.
 */
let people: ReturnType<typeof nobody>;
let trial: TrialWorld;
let ayu: Trial;
let budi: Trial;

const last = (who: Trial, name: string) => who.heard(name).at(-1);
/**
 * Looks in whichever world the trial is now and needs just the character's number, so it still
 * answers for players of an earlier world.
 */
const box = ({ player }: Trial) => lettersTo(trial.world, player.character);

beforeEach(() => {
	people = nobody();
	trial = new TrialWorld(people);
	ayu = trial.join(0, undefined, { name: "Ayu", bag: [pile("Red Potion", 50), pile("Carrot", 9)], zeny: 10_000 });
	budi = trial.join(0, undefined, { name: "Budi", bag: [], zeny: 0 });
});

/** Budi gets one that Ayu hasn't had to write. */
const arrives = (letter: Partial<Parameters<typeof post>[1]>) =>
	post(trial.world, { to: budi.player.character.id, from: 0, sender: "Ayu", title: "Hai", body: "", ...letter });

/**
 * Moves the clock on by a second first, as a letter too soon after the last is refused. Gives 0
 * for sent and 1 for refused.
 */
function send(receiver: string, zeny = 0, title = "Hai", body = ""): unknown {
	trial.pass(1000);
	ayu.asks("Mail_send", { receiver, zeny, ...words(title, body) });
	return last(ayu, "hvdexwriteresult")?.result;
}

it("takes along what lies in the bag when it goes, for its postage", () => {
	const attach = (index: number, amount: number): unknown => {
		ayu.asks("Mail_setattach", { index, amount });
		return last(ayu, "ZC_ACK_ADD_ITEM_HVDEX")?.result;
	};
	ayu.asks("Mail_beginwrite", { receiver: "" });
	// Index 2 is the first place in the bag. 51 potions are more than the 50 there, 50 are too
	// heavy, index 9 is empty, and 6 carrots on top of the 4 chosen make 10 of 9.
	expect([attach(2, 51), attach(2, 50), attach(9, 1), attach(3, 4), attach(3, 6)]).toEqual([4, 1, 4, 0, 4]);
	ayu.asks("Mail_winopen", { index: 3, amount: 1 });
	expect(last(ayu, "hvdexremoveitem")).toMatchObject({ result: 1, cnt: 1 });
	// The letter goes before the character is looked at. Postage is 2520, so 6480 zeny stay; 4
	// carrots less the 1 taken back leave 3 in the letter and 6 in the bag.
	expect([send("Budi", 1000), ayu.player.character]).toMatchObject([
		0,
		{ zeny: 10_000 - 1000 - 20 - 2500, bag: [{ amount: 50 }, { amount: 6 }] },
	]);
	expect(box(budi)).toMatchObject([{ zeny: 1000, holds: [{ amount: 3 }] }]);
	expect(last(budi, "hvdexicon")).toEqual({ unread: 1 });
});

it.each<[string, () => unknown]>([
	[
		"without a window to write in",
		() => {
			ayu.asks("Mail_cancelwrite");
			return send("Budi");
		},
	],
	["to nobody", () => send("Nobody")],
	["to oneself", () => send("Ayu")],
	["with more money than there is", () => send("Budi", 9900)],
	["without a title", () => send("Budi", 0, " ")],
	["with too long a text", () => send("Budi", 0, "Hai", "x".repeat(500))],
	[
		"with a thing that has become another one",
		() => {
			// The enclosure remembers the marks of the carrots, so other goods in the same place
			// no longer match when it is sent.
			ayu.asks("Mail_setattach", { index: 3, amount: 4 });
			ayu.player.character.bag[1] = pile("Fluff", 9);
			return send("Budi");
		},
	],
	[
		"for the hundred and first time today",
		() => {
			// Holds while the trial's date lies in day 0; on another day the count would start
			// again from none.
			ayu.player.character.posted = { day: 0, count: 100 };
			return send("Budi");
		},
	],
])("sends nothing %s", (_, attempt) => {
	ayu.asks("Mail_beginwrite", { receiver: "" });
	// The attempt runs first, so the money and the letters are seen as it left them: not even
	// postage is gone.
	expect([attempt(), ayu.player.character.zeny, people.shared!.letters]).toEqual([1, 10_000, []]);
});

it("is begun whoever asks for a trade meanwhile, and not in the middle of one", () => {
	const begun = (): unknown => {
		ayu.asks("Mail_beginwrite", { receiver: "" });
		return last(ayu, "hvdexopenwrite")?.result;
	};
	// A mere request leaves the trade short of the stage "trades", which is what keeps one from
	// writing; Ayu's answer brings it there.
	budi.asks("TradeRequest", { target: ayu.player.id });
	expect(begun()).toBe(1);
	ayu.asks("TradeAck", { answer: 3 });
	expect(begun()).toBe(0);
});

it("answers whoever still looks at a letter that has run out of time", () => {
	const { id } = arrives({ zeny: 5 });
	trial.now += 16 * DAY;
	// Ayu's look at her own list clears out everybody's old letters. This one came from number 0,
	// so nobody can take it back and it is gone before Budi asks.
	ayu.asks("Mail_refreshinbox", { tab: 0, cursor: 0 });
	budi.asks("Mail_getattach", { id, tab: 0 });
	budi.asks("Mail_delete", { id, tab: 0 });
	expect([last(budi, "hvdexgetitem")?.result, last(budi, "hvdexdelete")?.MailID]).toEqual([1, id]);
});

it("outlives the server, reaches who is away, and comes back when it is too old", () => {
	trial.world.leave(budi.player);
	ayu.asks("Mail_beginwrite", { receiver: "" });
	ayu.asks("Mail_setattach", { index: 3, amount: 9 });
	expect(send("budi")).toBe(0);
	// The deep copy shares nothing with the first world, so whatever is found now was kept in the
	// people.
	trial = new TrialWorld(structuredClone(people));
	expect(box(budi)).toHaveLength(1);
	trial.now += 16 * DAY;
	// Anyone's coming in clears out old letters. 16 days are past the 15 that a letter lasts, and
	// the way back gives it 15 new ones.
	trial.join(0);
	expect(box(budi)).toEqual([]);
	expect(box(ayu)).toMatchObject([{ returned: true, sender: "Budi", holds: [{ amount: 9 }] }]);
	trial.now += 16 * DAY;
	trial.join(0);
	expect(box(ayu)).toEqual([]);
});

it("says in the chat who has written, and warns whoever would lose something, a day before and once", () => {
	const { player } = budi;
	// A letter that has come back once can't do so again, so what it holds would be lost. The
	// second one is empty and must not be counted.
	const back = { from: ayu.player.character.id, returned: true } as const;
	arrives({ ...back, zeny: 5 });
	arrives(back);
	const told = { text: "Surat daripada Ayu: Hai" };
	expect(budi.heard("ownChat")).toEqual([told, told]);
	// Coming onto the map again is what brings the warning. The first two lines are the news of
	// the letters themselves.
	const warnings = (): unknown[] => {
		trial.world.send(player, player.character);
		budi.asks("LoadEndAck");
		return budi.heard("ownChat").slice(2);
	};
	trial.now += 13 * DAY;
	expect(warnings()).toEqual([]);
	// After 13 days the end was still two days off; after 14.5 it is within one. The second
	// arrival adds nothing, as the player already knows of one loss.
	trial.now += 1.5 * DAY;
	warnings();
	expect(warnings()).toEqual([{ text: expect.stringContaining("1 surat luput") }]);
});

it("is read, emptied and thrown away though it holds a thing that is no more", () => {
	// The unknown thing is passed over when the letter is read, emptied and judged empty, so one
	// row is shown and the letter can go.
	const { id } = arrives({ holds: [{ id: 65_000, amount: 1, worn: 0 }, pile("Carrot", 2)] });
	for (const name of ["Mail_read", "Mail_getattach", "Mail_delete"]) budi.asks(name, { id, tab: 0 });
	expect([last(budi, "ZC_ACK_READ_HVDEX")?.ItemCnt, budi.player.character.bag]).toMatchObject([1, [{ amount: 2 }]]);
	expect(box(budi)).toEqual([]);
});

it("keeps what a full bag has no room for", () => {
	const { character } = budi.player;
	character.bag = Array.from({ length: 100 }, () => ({ ...pile("Knife", 1) }));
	const from = ayu.player.character.id;
	post(trial.world, { to: character.id, from, sender: "Ayu", title: "Hai", body: "", holds: [pile("Carrot", 2)] });
	const [{ id } = { id: 0 }] = box(budi);
	budi.asks("Mail_getattach", { id, tab: 0 });
	budi.asks("Mail_delete", { id, tab: 0 });
	// A refused taking leaves the letter full, and a full letter isn't deleted: the client hears
	// nothing of that.
	expect([last(budi, "hvdexgetitem"), budi.heard("hvdexdelete")]).toEqual([{ MailID: id, opentype: 0, result: 1 }, []]);
	character.bag[4] = null;
	budi.asks("Mail_getattach", { id, tab: 0 });
	// What was taken leaves a null in its place in the letter.
	expect([character.bag[4], box(budi)]).toMatchObject([{ amount: 2 }, [{ holds: [null] }]]);
});
