// The server is killed in the middle of a busy day, again and again, and everything is still there once.
// KILLS=200 npm test -- practice/killed looks for longer.

import { type ChildProcess, spawn } from "node:child_process";
import { mkdtempSync, readdirSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { afterAll, beforeAll, expect, test } from "vitest";
import { readKept, writeKept } from "../host/kept-file";
import { hashPassword } from "./gateway/passwords";
import type { Character, Item, People } from "./people";
import { newCharacter } from "./rules/character";
import { goodsNamed } from "./rules/items";
import { skillKeyed } from "./rules/skills";
import { PASSWORD, type Ports, TrialPlayer } from "./trial-player.fixture";

/**
 * Even rounds deal and odd rounds trade, so the default of 2 runs one of each, while 1 would leave
 * trading out.
 */
const KILLS = Number(process.env.KILLS ?? 2);
const NAMES = ["ayu_", "budi_", "citra_"];
const MERCHANT = 5;
const POTION = goodsNamed("Red Potion");
const FEATHER = goodsNamed("Owl Feather");
const SPORE = goodsNamed("Mushroom Spore");
const SOUP = goodsNamed("Mushroom Soup");
const SWORD = goodsNamed("Sword");

let folder: string;
let file: string;
let server: ChildProcess;

/** Three who have much to lose. No two of their swords are alike. */
async function settle(): Promise<void> {
	const password = await hashPassword(PASSWORD);
	// The count runs on through all calls of swords: three accounts with five each in storage, bag
	// and cart make 45 swords, refined 1 to 45. The refine thus serves as a sword's own number.
	let refine = 0;
	const swords = (count: number): Item[] =>
		Array.from({ length: count }, () => ({ id: SWORD.id, amount: 1, worn: 0, refine: ++refine }));
	const stats = { str: 90, agi: 1, vit: 1, int: 90, dex: 1, luk: 1 };
	const character = (name: string, id: number): Character => ({
		...newCharacter(id, { name: `${name}1`, sex: "F", hairStyle: 1, hairColor: 0, stats }),
		job: MERCHANT,
		baseLv: 90,
		hp: 500,
		sp: 500,
		zeny: 50_000,
		bag: [...swords(5), ...[FEATHER, SPORE].map(({ id: kind }) => ({ id: kind, amount: 200, worn: 0 }))],
		cart: { type: 1, holds: swords(5) },
		skills: [
			["mc_pushcart", 10],
			["mc_vending", 10],
		],
	});
	const accounts = NAMES.map((name, at) => ({
		id: 2_000_001 + at,
		name,
		email: `${name}@duskmere.test`,
		password,
		storage: swords(5),
		slots: [character(name, 150_001 + at), null, null],
	}));
	// The last numbers must match the highest ids given above, 2_000_001 + 2 and 150_001 + 2.
	const people: People = { version: 1, lastAccount: 2_000_003, lastCharacter: 150_003, accounts, sessions: [] };
	writeKept(file, people);
}

/** Things lie in bags and carts, on the ground, and wherever features may put them. */
function* thingsIn(value: unknown): Generator<Item> {
	// Null is an object to typeof, and the "in" below would throw on it.
	if (typeof value !== "object" || value === null) return;
	// An id alone doesn't make a thing, since accounts have one too. What lacks any of the three
	// keys is searched further inside, so a new place for things in the file is counted without a
	// change here.
	if ("id" in value && "amount" in value && "worn" in value) yield value as Item;
	else for (const inner of Object.values(value)) yield* thingsIn(inner);
}

/** What can't change, however things go from hand to hand, are bought, sold and cooked. */
function estate(): object {
	// Read from the disk and not asked of the server, so this is what the next start would find.
	const people = readKept<People>(file)!;
	const things = [...thingsIn(people)];
	const amount = ({ id }: { id: number }): number =>
		things.reduce((sum, item) => sum + (item.id === id ? item.amount : 0), 0);
	// Empty slots are null and count as no money.
	const money = people.accounts.flatMap(({ slots }) => slots).reduce((sum, one) => sum + (one?.zeny ?? 0), 0);
	// Swords are listed by refine, so one lost and another doubled can't cancel out as they would
	// in a count. Potions count at their buying price and feathers at their selling price: two
	// potions take 2 × buy from the money and put 2 × buy back into the worth. A soup weighs as
	// much as five spores.
	return {
		swords: things.flatMap(({ id, refine }) => (id === SWORD.id ? refine : [])).sort((one, other) => one! - other!),
		worth: money + POTION.buy * amount(POTION) + FEATHER.sell * amount(FEATHER),
		spores: amount(SPORE) + 5 * amount(SOUP),
	};
}

const SERVER = fileURLToPath(new URL("small-town.fixture.ts", import.meta.url));

/**
 * Call it only while no server runs, because it rewrites the file that the server keeps.
 */
async function start(): Promise<Ports> {
	// Whatever lies about is swept away after a minute, and that is as it should be. Here it stays.
	const people = readKept<People>(file)!;
	// On the first start there is no shared part yet, as settle writes none.
	for (const thing of people.shared?.floor ?? []) thing.until = Date.now() + 60_000;
	writeKept(file, people);
	server = spawn(process.execPath, ["--import", "tsx", SERVER, file], { stdio: ["ignore", "pipe", "inherit"] });
	// The first thing printed must be the whole JSON of the ports. If the output ends before
	// anything is said, the loop falls through to the error.
	for await (const said of server.stdout!) return JSON.parse(String(said));
	throw new Error("The server didn't start.");
}
const kill = (): Promise<unknown> =>
	new Promise((done) => {
		// Listen first, then kill. SIGKILL can't be caught, so the server gets no chance to save
		// anything on its way out.
		server.once("close", done);
		server.kill("SIGKILL");
	});

/**
 * Gives undefined when there is nothing to pick from. The copy is needed because a Map's iterators
 * have no length or index.
 */
const any = <T>(from: Iterable<T>): T | undefined => {
	const all = [...from];
	return all[Math.floor(Math.random() * all.length)];
};

/**
 * At most three at once: a stack of 200 goes in small parts, and a single sword is never asked for
 * twice over.
 */
const some = ({ amount }: { amount: number }): number => Math.ceil(Math.random() * Math.min(amount, 3));

/** The next step of a trade with one of the others. */
function trade(player: TrialPlayer, others: readonly TrialPlayer[]): void {
	const { trade: table, inventory } = player.session;
	const ofBag = any(inventory.values());
	// One draw serves the whole chain below: 2% cancel, 18% lock, 10% offer money and the rest add
	// a thing. The money comes from the same draw, so 0.25 offers 250. Before the table is open,
	// and once the own side is locked, the draw doesn't matter.
	const chance = Math.random();
	if (!table) player.does({ type: "tradeRequest", target: any(others)!.id, name: "" });
	else if (table.status === "invited") player.does({ type: "tradeReply", accept: true });
	else if (table.ownLocked) player.does({ type: "tradeCommit" });
	else if (chance < 0.02) player.does({ type: "tradeCancel" });
	else if (chance < 0.2) player.does({ type: "tradeLock" });
	else if (chance < 0.3) player.does({ type: "tradeZeny", amount: Math.round(chance * 1000) });
	else if (ofBag) player.does({ type: "tradeAdd", index: ofBag.index, amount: some(ofBag) });
}

/** One of all the other things that a player can do just now. */
function deal(player: TrialPlayer): void {
	const { session, events } = player;
	const { inventory, storage, storageActive, cart, stalls, menu } = session;
	// The latest sighting counts, as the events may name the same one more than once. Before any
	// sighting the id is 1.
	const target = (name: string): number =>
		events.findLast((event) => event.type === "entity" && event.name === name)?.["id" as never] ?? 1;
	const ofBag = any(inventory.values());
	const ofCart = any(cart.values());
	// Each deed is a function, so that only the one picked at the end sends anything.
	const deeds: (() => void)[] = [
		() => ofBag && player.does({ type: "drop", index: ofBag.index, amount: some(ofBag) }),
		() => {
			// This may be gone by now, since events are only looked through here and not removed.
			const thing = events.findLast((event) => event.type === "drop");
			if (thing) player.does({ type: "pickup", target: (thing as { id: number }).id });
		},
		() => ofBag && player.does({ type: "cartPut", index: ofBag.index, amount: some(ofBag) }),
		() => ofCart && player.does({ type: "cartGet", index: ofCart.index, amount: some(ofCart) }),
		() => {
			// Opening takes a step of its own; things move only in a later step, when the session
			// shows the storage as open.
			if (!storageActive) {
				player.does({ type: "npc", target: target("Wren") });
				player.does({ type: "npcMenu", target: target("Wren"), choice: 1 });
				return;
			}
			const stored = any(storage.values());
			if (ofBag) player.does({ type: "storagePut", index: ofBag.index, amount: some(ofBag) });
			if (stored) player.does({ type: "storageGet", index: stored.index, amount: some(stored) });
			// The storage stays open for about five such steps, so other deeds fall in between.
			if (Math.random() < 0.2) player.does({ type: "storageClose" });
		},
		() => {
			const feathers = [...inventory.values()].find(({ itemId }) => itemId === FEATHER.id);
			player.does({ type: "npc", target: target("Sparks") });
			// Choice 1 sells and 0 buys, so with feathers in the bag this gives 1.
			player.does({ type: "shopChoice", target: target("Sparks"), choice: Number(Boolean(feathers)) });
			if (feathers) player.does({ type: "sell", index: feathers.index, amount: 1 });
			else player.does({ type: "buy", itemId: POTION.id, amount: 2 });
		},
		() => {
			// Buys even while feathers are left, whereas the deed above buys only when none are.
			player.does({ type: "npc", target: target("Sparks") });
			player.does({ type: "shopChoice", target: target("Sparks"), choice: 0 });
			player.does({ type: "buy", itemId: POTION.id, amount: 2 });
		},
		() => {
			// A menu left open by an earlier step is answered before Finch is spoken to again.
			if (menu) return player.does({ type: "skillMenuChoice", menuId: menu.menuId, choice: 0 });
			const finch = target("Finch");
			player.does({ type: "npc", target: finch });
			player.does({ type: "npcMenu", target: finch, choice: 1 });
			player.does({ type: "npcNext", target: finch });
		},
		() => {
			// Offers one from each of up to five stacks in the cart. A stall needs two steps: the
			// skill comes first, and the stall opens in a later one, when the session has slots.
			const items = [...cart.values()].slice(0, 5).map(({ index }) => ({ index, amount: 1, price: 100 }));
			if (stalls.own && Math.random() < 0.2) player.does({ type: "vendingClose" });
			else if (stalls.slots) player.does({ type: "vendingOpen", title: "Murah!", items });
			else player.does({ type: "skill", skill: skillKeyed.get("mc_vending")!.number, level: 10, target: player.id });
		},
		() => {
			// Buying takes two steps as well: a keeper's list is asked for first, and a ware is
			// bought once a list is shown.
			const { shown } = stalls;
			const ware = any(shown?.items ?? []);
			const keeper = any(stalls.boards.keys());
			if (shown && ware)
				player.does({ type: "vendingBuy", target: shown.ownerId, uid: shown.uid, index: ware.index, amount: 1 });
			else if (keeper) player.does({ type: "vendingList", target: keeper });
		},
	];
	any(deeds)!();
}

beforeAll(async () => {
	folder = mkdtempSync(join(tmpdir(), "killed-"));
	file = join(folder, "people.json");
	await settle();
});
afterAll(async () => {
	// A child ended by a signal keeps an exitCode of null, so killed is checked too: waiting for a
	// close that has already come would never end.
	if (server?.exitCode === null && !server.killed) await kill();
	rmSync(folder, { recursive: true });
});

test(
	"nothing is lost and nothing doubled, whenever the server is killed",
	async () => {
		// Taken once, before the first start, so a loss in any round still shows in all later
		// ones.
		const before = estate();
		for (let kills = 0; kills < KILLS; kills++) {
			const ports = await start();
			const players = await Promise.all(NAMES.map((name) => TrialPlayer.join(ports, name)));
			const end = performance.now() + 300 + Math.random() * 700;
			// A round must not end before a trade was completed or a shop has answered, or it
			// would prove nothing. This can stretch it beyond the 300 to 1000 milliseconds drawn
			// above.
			const hasDealt = (): boolean =>
				players.some(({ events }) =>
					events.some((event) =>
						kills % 2 ? event.type === "tradeClosed" && event.reason === "complete" : event.type === "shopResult",
					),
				);
			while (performance.now() < end || !hasDealt()) {
				for (const player of players)
					try {
						// Nobody trades in the middle of something else.
						if (kills % 2)
							trade(
								player,
								players.filter((one) => one !== player),
							);
						else deal(player);
					} catch {
						// The client itself says no to what can't be.
					}
				// Without this pause the loop would hold the thread, no answer from the server
				// would be read, and hasDealt could never become true.
				await new Promise((done) => setTimeout(done, 2));
				// Whoever looks into the file now sees what a killed server would leave.
				if (Math.random() < 0.1) expect(estate()).toEqual(before);
			}
			// This has to come before the kill, which ends the connections anyway.
			for (const { socket } of players) expect(socket.closed, "nobody was thrown out").toBe(false);
			await kill();
			expect(estate(), `after ${kills + 1} kills`).toEqual(before);
			for (const player of players) {
				expect(player.error).toBeUndefined();
				player.socket.destroy();
			}
		}
		// A kill may leave one unfinished file behind, but they must not pile up from round to
		// round.
		expect(readdirSync(folder).filter((name) => name.endsWith(".new")).length).toBeLessThanOrEqual(1);
	},
	180_000 + 20_000 * KILLS,
);
