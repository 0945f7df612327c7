/*
 * Runs a whole practice server on a small world made up here and plays it from the client's side.
 * Each test opens a server in a temporary folder, joins a player, and has it talk, fight and
 * choose from menus while it waits for the messages that come back. The results are then read from
 * the server's own record of the character. Chance is fixed and the clock stands still unless a
 * test moves it, so prizes and time limits come out the same at every run.
 */
import { copyFileSync, mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Voice, Words } from "../../content/words/shapes";
import { readKept } from "../../host/kept-file";
import type { Item, People } from "../people";
import { goodsNamed } from "../rules/items";
import { type Practice, startPractice } from "../start";
import { TrialPlayer } from "../trial-player.fixture";
import { type Description, openField } from "./place";

/**
 * An empty map without people, herds or warps; the field below takes it and replaces what it
 * needs.
 */
const town = (name: string): Description => ({
	name,
	kind: "town",
	width: 40,
	height: 40,
	arrival: [10, 10],
	warps: [],
	herds: [],
	people: [],
});
const MAPS: Record<string, Description> = {
	prt_fild08: {
		...town("Padang"),
		kind: "field",
		arrival: [30, 30],
		herds: [{ creature: "Poring", count: 1, at: [30, 31], stray: 0 }],
		people: [
			{ name: "Brand", role: "guard", at: [27, 30] },
			{ name: "Pip", role: "talk", at: [27, 32] },
			{ name: "Finch", role: "talk", at: [27, 28] },
			{ name: "Sparks", role: "shop", at: [33, 28] },
			{ name: "Wren", role: "storage", at: [33, 32] },
			{ name: "Beta Helper", role: "talk", at: [33, 30] },
		],
	},
	dovezave: town("Dovezave"),
	izlude: town("Izlude"),
};

const voice = (more: Partial<Voice>): Voice => ({ sayings: ["Petang."], ...more });
/**
 * Quest 7 needs two people. Brand gives a letter and wants it brought back, along with one Poring
 * slain; Pip then asks for a word. The first answer takes the quest on and the second refuses it.
 */
const WORDS: Words = {
	voices: {
		Pip: voice({
			numbers: { invite: "Satu nombor?", more: "Besar!", less: "Kecil!", right: "Betul!", over: "{number}" },
		}),
		Finch: voice({ lists: { cook: "Masak apa?", arrow: "Panah apa?", spell: "Halaman mana?" } }),
		Sparks: voice({ shop: { hello: "Besi!" }, lists: { identify: "Apa ini?", repair: "Siapa buat?" } }),
	},
	wares: { Sparks: ["Sword", "Red Potion"] },
	quests: [
		{
			id: 7,
			title: "Socks",
			kind: "errand",
			level: 1,
			minutes: 5,
			late: "Lambat!",
			summary: "",
			description: "",
			steps: [
				{
					with: "Brand",
					says: ["Stoking saya!", "Cari."],
					answers: [
						["Baik.", "Bagus."],
						["Tidak.", "Aduh."],
					],
					gives: { "Sealed Letter": 1 },
					tasks: [
						{ hunt: "Poring", count: 1 },
						{ bring: "Sealed Letter", count: 1 },
					],
					meanwhile: "Belum?",
				},
				{
					with: "Pip",
					says: ["Siapa nama stoking itu?"],
					writes: { right: "Biru", wrong: "{answer}? Bukan.", reply: "Si {answer}!" },
				},
			],
			reward: { exp: 20, jobExp: 5, zeny: 70, items: { "Novice Guard": 2 } },
		},
	],
	skills: {},
	relief: {},
};

let folder: string;
let practice: Practice;
/**
 * The server reads this through a function, so a test that raises it moves the server's clock at
 * once.
 */
let date = 0;

/**
 * Each name is a folder with its own people file. A second call replaces practice, so the server
 * before it has to be closed first.
 */
const open = async (name: string): Promise<void> => {
	practice = await startPractice(join(folder, name, "people.json"), {
		maps: MAPS,
		words: WORDS,
		ground: (_, { width, height }) => openField(width, height),
		chance: () => 0.5,
		date: () => date,
	});
};
beforeEach(async () => {
	date = Date.UTC(2027, 0, 1, 12);
	folder = mkdtempSync(join(tmpdir(), "practice-"));
	await open("first");
});
// The server is closed before its folder goes, since it keeps its file there.
afterEach(async () => {
	await practice.close();
	rmSync(folder, { recursive: true });
});

/**
 * This is the server's live record, not a copy: a change to it changes the game. After joining
 * another server it has to be looked up again.
 */
const characterOf = (player: TrialPlayer) => practice.world.players.get(player.id)!.character;

/** Talks to someone: a number chooses from a menu, a text is written, nothing asks for the next page. */
async function talk(player: TrialPlayer, name: string, ...answers: (number | string | undefined)[]): Promise<number> {
	// Only people found in the player's own place can be talked to, and a name that isn't there
	// makes the test fail at once.
	const person = [...practice.world.players.get(player.id)!.place.units.values()].find(
		(unit) => "about" in unit && (unit.about as { name: string }).name === name,
	);
	const target = person!.id;
	player.does({ type: "npc", target });
	for (const answer of answers) {
		// Every answer waits for its question, because an answer that comes before it was asked
		// for is ignored. An undefined stands for turning the page.
		if (answer === undefined) {
			await player.sees("dialogControl", ({ next }) => next);
			player.does({ type: "npcNext", target });
		} else if (typeof answer === "string") {
			await player.sees("dialogInput");
			// A text of digits alone goes out as a number, so "11" answers a question for a number
			// and "Biru" one for a word.
			const number = /^\d+$/.test(answer);
			if (number) player.does({ type: "npcNumber", target, value: Number(answer) });
			else player.does({ type: "npcString", target, value: answer });
		} else {
			await player.sees("dialog", ({ menu }) => menu);
			player.does({ type: "npcMenu", target, choice: answer });
		}
	}
	return target;
}

const says = (player: TrialPlayer, words: string) => player.sees("dialog", ({ text }) => text === words);

test("a quest is refused, taken on, outlives the server and is paid for", async () => {
	const ali = await TrialPlayer.join(practice, "ali_");
	// The undefined turns the page between Brand's two sayings, then 2 picks the refusal.
	await talk(ali, "Brand", undefined, 2);
	await says(ali, "Aduh.");
	expect(characterOf(ali).quests?.doing).toEqual([]);
	await talk(ali, "Brand", undefined, 1);
	await says(ali, "Bagus.");
	expect(characterOf(ali).quests?.doing).toMatchObject([{ id: 7, step: 0, done: [0, 0] }]);
	const letter = (): number => characterOf(ali).bag.findIndex((item) => item?.id === goodsNamed("Sealed Letter").id);
	// Throws the letter away. Brand must hand out another, or the quest could not be finished.
	characterOf(ali).bag[letter()] = null;
	await talk(ali, "Brand", 1);
	await says(ali, "Belum?");
	// A missing letter would give -1. Place 0 is taken by something else, so a letter that was
	// found lies above 0.
	expect(letter()).toBeGreaterThan(0);

	const poring = await ali.sees("entity", ({ kind }) => kind === 5);
	ali.does({ type: "attack", target: poring.id });
	await ali.sees("vanish", ({ id, reason }) => id === poring.id && reason === 1);

	// What is on the disk a moment later is all that a killed server leaves.
	const file = join(folder, "first/people.json");
	const { quests: taken } = characterOf(ali);
	// The file is written a little later than the game changes, so this looks again until both
	// agree.
	await vi.waitFor(() => expect(readKept<People>(file)?.accounts[0]?.slots[0]?.quests).toEqual(taken));
	mkdirSync(join(folder, "second"));
	// Copied while the first server still runs, so that whatever closing may write can't help the
	// second.
	copyFileSync(file, join(folder, "second/people.json"));
	await practice.close();
	await open("second");

	const again = await TrialPlayer.join(practice, "ali_");
	// The wrong word is tried first. It must lead back to the question and not end the quest.
	await talk(again, "Pip", undefined, "Merah", undefined, "Biru");
	await says(again, "Merah? Bukan.");
	await says(again, "Si Biru!");
	const { quests, zeny, baseLv, bag } = characterOf(again);
	expect(quests).toEqual({ doing: [], done: [7] });
	expect([zeny, baseLv]).toEqual([550, 2]);
	const named = (name: string) => bag.filter((item) => item?.id === goodsNamed(name).id);
	// The letter was taken in. The two guards fill a place each, as gear isn't piled up.
	expect([named("Sealed Letter"), named("Novice Guard")]).toMatchObject([[], [{ amount: 1 }, { amount: 1 }]]);
});

test("who is too late may begin anew", async () => {
	const ali = await TrialPlayer.join(practice, "ali_");
	await talk(ali, "Brand", undefined, 1);
	await says(ali, "Bagus.");
	// Six minutes, one more than the quest allows.
	date += 6 * 60_000;
	// The first page turned is the one that says it is too late, the second lies between Brand's
	// two sayings, and 1 takes the quest on again.
	await talk(ali, "Brand", undefined, undefined, 1);
	await says(ali, "Lambat!");
	await says(ali, "Bagus.");
	expect(characterOf(ali).quests?.doing).toMatchObject([{ id: 7, since: date }]);
});

test("whoever taps a person twice has one greeting to read", async () => {
	const ali = await TrialPlayer.join(practice, "ali_");
	const target = await talk(ali, "Finch");
	// The first greeting is still open at the second tap, so it has to be cleared before the new
	// one is shown.
	await talk(ali, "Finch");
	await ali.sees("dialogClear", ({ npc }) => npc === target);
	await says(ali, "Petang.");
	expect(ali.error).toBeUndefined();
});

test("a talk takes no answer that it didn't ask for, and a merchant has what is written", async () => {
	const ali = await TrialPlayer.join(practice, "ali_");
	const target = await talk(ali, "Pip", 1, undefined);
	await ali.sees("dialogInput");
	// Neither this nor the next may count: one is a menu choice where a number is asked for, the
	// other goes to somebody else. As 11 is the right number, a slip would give "Betul!" too
	// early.
	ali.does({ type: "npcMenu", target, choice: 11 });
	ali.does({ type: "npcNumber", target: target + 1, value: 11 });
	ali.does({ type: "npcNumber", target, value: 3 });
	await says(ali, "Besar!");
	await ali.sees("dialogControl", ({ next }) => next);
	ali.does({ type: "npcNext", target });
	await ali.sees("dialogInput");
	ali.does({ type: "npcNumber", target, value: 11 });
	await says(ali, "Betul!");
	await ali.sees("inventory", ({ items }) => items.some(({ amount }) => amount === 25));

	const merchant = await talk(ali, "Sparks", 1);
	await ali.sees("shopChoice");
	ali.does({ type: "shopChoice", target: merchant, choice: 0 });
	expect((await ali.sees("shop")).items.map(({ itemId }) => itemId)).toEqual([1101, 501]);
});

/**
 * push gives the new length, and a bag's numbers start at 2, so length + 1 is the number on the
 * wire: the fifth thing lies at place 4 and is number 6.
 */
const put = (player: TrialPlayer, name: string, amount = 1, more: Partial<Item> = {}): number =>
	characterOf(player).bag.push({ id: goodsNamed(name).id, amount, worn: 0, ...more }) + 1;

test("every list to choose from can be reached, and something comes of the choice", async () => {
	const ali = await TrialPlayer.join(practice, "ali_");
	const { bag } = characterOf(ali);
	put(ali, "Mushroom Spore", 5);
	put(ali, "Pine Log");
	put(ali, "Iron Ore", 2);
	const hammer = put(ali, "Small Forge Hammer");
	const lens = put(ali, "Appraiser's Lens");
	const sword = put(ali, "Sword", 1, { unidentified: true, damaged: true });
	// Waits for a menu of the right kind, as the choice must carry the id of that very menu.
	const choose = async (kind: string, option = 0) => {
		const { menuId, options } = await ali.sees("skillMenu", ({ menuKind }) => menuKind === kind);
		ali.does({ type: "skillMenuChoice", menuId, choice: option });
		return options;
	};
	// Asks again and again until the amount fits, as the thing arrives some time after the choice.
	const holds = (name: string, amount = 1) =>
		expect.poll(() => bag.find((item) => item?.id === goodsNamed(name).id)?.amount).toBe(amount);

	await talk(ali, "Finch", 1, undefined);
	await choose("cooking");
	expect(await ali.sees("produceResult")).toMatchObject({ success: true, itemId: goodsNamed("Mushroom Soup").id });
	await holds("Mushroom Soup");
	await talk(ali, "Finch", 2, undefined);
	await choose("arrow");
	await holds("Arrow", 40);
	await talk(ali, "Finch", 3, undefined);
	await choose("autoSpell", 2);
	await expect.poll(() => practice.world.players.get(ali.id)!.hindsight?.skill).toBe(14);

	ali.does({ type: "use", index: hammer });
	await choose("produce");
	await holds("Iron Ingot");
	// The sword can't be worn before it is identified, and the player is told so.
	ali.does({ type: "equip", index: sword, location: 2 });
	await ali.sees("message");
	ali.does({ type: "use", index: lens });
	await choose("identify");
	// sword is the number on the wire, so 2 less is its place. The lens reveals the sword but
	// leaves it damaged; that is mended by the repair below.
	await expect.poll(() => bag[sword - 2]).toEqual({ id: 1101, amount: 1, worn: 0, damaged: true });
	await talk(ali, "Sparks", 3, undefined);
	await choose("repair");
	await expect.poll(() => bag[sword - 2]).toEqual({ id: 1101, amount: 1, worn: 0 });

	await talk(ali, "Wren", 3);
	// Both towns are listed, and option 1, counted from 0, is the second.
	expect(await choose("warp", 1)).toMatchObject([{ value: "dovezave.gat" }, { value: "izlude.gat" }]);
	expect(await ali.sees("warp")).toMatchObject({ map: "izlude" });
	expect(characterOf(ali).zeny).toBe(400);
});

test("the helper gives levels and jobs, and takes cards out of worn gear by the sixth choice", async () => {
	const ali = await TrialPlayer.join(practice, "ali_");
	const { bag } = characterOf(ali);
	// Puts a card into the first thing in the bag, so that there is something to take out.
	bag[0]!.cards = [4005, 0, 0, 0];
	await talk(ali, "Beta Helper", 6);
	await expect.poll(() => bag.find((item) => item?.id === 4005)?.amount).toBe(1);
	expect(bag[0]!.cards).toEqual([0, 0, 0, 0]);
	await talk(ali, "Beta Helper", 2, 2);
	await expect.poll(() => characterOf(ali).baseLv).toBe(11);
	await talk(ali, "Beta Helper", 1, 2);
	await expect.poll(() => characterOf(ali).job).toBe(2);
	// Gives one more of the same card, which joins the one taken out before and makes 2.
	await talk(ali, "Beta Helper", 5, 1, 1);
	await expect.poll(() => bag.find((item) => item?.id === 4005)?.amount).toBe(2);
});
