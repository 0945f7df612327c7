/*
 * Runs a whole practice server for each test and talks to it as clients do, over HTTP and, where
 * the map is concerned, over a socket. The helper for requests merges the status with the reply's
 * fields, so that one comparison can cover both. Each test starts with an empty temporary folder,
 * where people.json will hold accounts, sessions and characters; some tests close the server and
 * start it again on that same file to see what was kept. Others put directories in the way of the
 * file to make writing fail. The tests about characters share a session token that is opened anew
 * before each of them.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync } from "node:fs";
import { connect } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { packet } from "../../src/net/client-packet";
import { serverPacket } from "../packets";
import { type Practice, startPractice } from "../start";
import { TrialPlayer } from "../trial-player.fixture";

let folder: string;
/**
 * Replaced by the tests that restart the server, so the clean-up closes whichever one is current.
 */
let practice: Practice;

beforeEach(async () => {
	folder = mkdtempSync(join(tmpdir(), "practice-"));
	practice = await startPractice(join(folder, "people.json"));
});
afterEach(async () => {
	vi.restoreAllMocks();
	// Closing may still write to the file, so the folder goes only afterwards.
	await practice.close();
	rmSync(folder, { recursive: true });
});

/**
 * The presence of a body decides the method: even an empty object makes a POST, and without one it
 * is a GET. The status is spread first, so a field of that name in the reply would replace it.
 */
async function ask(path: string, body?: object, token?: string) {
	const reply = await fetch(`http://127.0.0.1:${practice.gatewayPort}${path}`, {
		method: body ? "POST" : "GET",
		headers: { "content-type": "application/json", ...(token ? { "X-HV-Session": token } : {}) },
		...(body ? { body: JSON.stringify(body) } : {}),
	});
	return { status: reply.status, ...(await reply.json()) };
}

const PASSWORD = "Senja2027";
const register = (username: string) =>
	ask("/api/register", { username, password: PASSWORD, email: `${username}@duskmere.test` });
/**
 * Gives undefined when the login is refused, as the reply then holds no session.
 */
const logIn = async (username: string): Promise<string> =>
	(await ask("/api/login", { username, password: PASSWORD })).session;

/**
 * The stats go in pairs that make ten each: str 9 with int 1, agi 5 with luk 5, vit 4 with dex 6.
 * Slot 1 is the middle one of three, so tests can see that its neighbours stay empty.
 */
const WISH = {
	slot: 1,
	name: "Aisyah_7",
	hairStyle: 8,
	hairColor: 0,
	sex: "F",
	destination: "prt_fild08",
	stats: { str: 9, int: 1, agi: 5, luk: 5, vit: 4, dex: 6 },
};

test("an account is made once, and its name and address are taken then", async () => {
	expect(await ask("/api/check_reg?username=melati&email=melati%40duskmere.test")).toMatchObject({ available: true });
	expect(await register("melati")).toMatchObject({ success: true });
	// The name differs only in its case and the email is a free one, so it must be the name that
	// is refused. The next line does the same for the email.
	expect(await ask("/api/check_reg?username=MELATI&email=a%40b.c")).toMatchObject({ available: false });
	expect(await ask("/api/check_reg?username=other&email=Melati%40duskmere.test")).toMatchObject({ available: false });
	// Both pass the checks of form and hash their passwords side by side. Either may win, so the
	// answers are sorted before they are compared.
	const twice = await Promise.all([register("kembar"), register("kembar")]);
	expect(twice.map(({ success }) => success).sort()).toEqual([false, true]);
	expect(await ask("/api/register", { username: "x", password: "weak", email: "no" })).toMatchObject({ status: 400 });
});

test("only the right password opens a session, a new one ends the old, and no secret is kept", async () => {
	await register("melati");
	// Differs from the right password only in the case of its first letter.
	expect(await ask("/api/login", { username: "melati", password: "senja2027" })).toMatchObject({ success: false });
	const first = await logIn("melati");
	const second = await logIn("melati");
	expect(await ask("/api/chars", {}, first)).toMatchObject({ status: 401 });
	expect(await ask("/api/chars", {}, second)).toMatchObject({ characters: [null, null, null] });
	await ask("/api/game/close", {}, second);
	expect(await ask("/api/chars", {}, second)).toMatchObject({ status: 401 });
	const third = await logIn("melati");
	// Read after closing, when nothing is left to be written. The tokens are looked for as well as
	// the password, for both are kept only as hashes.
	await practice.close();
	const file = readFileSync(join(folder, "people.json"), "utf8");
	for (const secret of [PASSWORD, first, second, third]) expect(file).not.toContain(secret);
	practice = await startPractice(join(folder, "people.json"));
	// A session outlives a restart: its hash is found again in the file.
	expect(await ask("/api/chars", {}, third)).toMatchObject({ success: true });
});

test("a web page gets nothing, and whoever guesses passwords has to wait", async () => {
	const url = `http://127.0.0.1:${practice.gatewayPort}/api/check_reg`;
	expect((await fetch(url, { headers: { origin: "https://duskmere.example" } })).status).toBe(403);
	await register("melati");
	const guess = (password: string) => ask("/api/login", { username: "Melati", password });
	// Sent together, so that counting only failures would let all eight through. Five reach the
	// password check and get 403, three are turned away with 429.
	const guesses = await Promise.all(Array.from({ length: 8 }, (_, number) => guess(`Guess${number}`)));
	expect(guesses.map(({ status }) => status).sort()).toEqual([403, 403, 403, 403, 403, 429, 429, 429]);
	// Even the right password has to wait out the rest, while another name, below, logs in at
	// once.
	expect(await guess(PASSWORD)).toMatchObject({ status: 429, success: false });
	await register("kenanga");
	expect(await logIn("kenanga")).toBeTruthy();
});

test("while nothing can be written players know it, and the server ends no sooner than it can", async () => {
	vi.spyOn(console, "error").mockImplementation(() => {});
	// Kenanga gets her account while writing still works. A registration during the blockade would
	// be refused and undone.
	(await TrialPlayer.join(practice, "kenanga")).socket.destroy();
	const player = await TrialPlayer.join(practice, "melati");
	// A directory with something in it takes the name under which the server writes its new file.
	// The server runs in this process, so the process id in that name is the test's own.
	const inTheWay = join(folder, `people.json.${process.pid}.new`);
	mkdirSync(join(inTheWay, "x"), { recursive: true });
	const { setting, players } = practice.world;
	// Changed directly in the world, so that the file can hold 777 only if the delayed write
	// succeeds in the end.
	players.get(player.id)!.character.zeny = 777;
	setting.keep();
	await player.sees("chat", ({ system, text }) => system && text.includes("tidak dapat menyimpan"));
	// Somebody who comes after the failure has to be told too, not only those who were there when
	// it happened.
	const late = await TrialPlayer.join(practice, "kenanga");
	await late.sees("chat", ({ text }) => text.includes("tidak dapat menyimpan"));
	let ended = false;
	const end = practice.close().then(() => {
		ended = true;
	});
	// The players' sockets close at once, but the promise of closing stays open while the write
	// can't be done. Once the obstacle is gone it resolves, and the new server reads what was
	// saved.
	await vi.waitFor(() => expect(player.socket.closed).toBe(true));
	expect(ended).toBe(false);
	rmSync(inTheWay, { recursive: true });
	await end;
	practice = await startPractice(join(folder, "people.json"));
	expect(await ask("/api/chars", {}, await logIn("melati"))).toMatchObject({ characters: [{ zeny: 777 }, null, null] });
});

describe("a character", () => {
	let token: string;
	// Runs after the outer preparation, so the server is already there.
	beforeEach(async () => {
		await register("melati");
		token = await logIn("melati");
	});

	test("is made in its slot, listed there, and deleted by its owner only", async () => {
		const made = await ask("/api/create_char", WISH, token);
		expect(made.char).toMatchObject({
			name: "Aisyah_7",
			gender: "Female",
			hairStyle: 8,
			str: 9,
			location: "prt_fild08",
		});
		const { characters } = await ask("/api/chars", {}, token);
		// The whole list is compared: the answer to making a character and its later entry must be
		// the same record, and the other two slots empty.
		expect(characters).toEqual([null, made.char, null]);

		await register("pencuri");
		const thief = await logIn("pencuri");
		const { char_id } = made.char;
		// An entry without a body is asked for with GET, the others with POST. A stranger's valid
		// session gets 403, no session at all 401.
		for (const [path, body] of [
			["/api/delete_char", { char_id }],
			["/api/save_character", { char_id, map: "dovezave", x: 1, y: 1, hp: 1, sp: 1, zeny: 999 }],
			["/api/use_item", { char_id, itemId: 501 }],
			["/api/learn_skill", { char_id, skill_id: "nv_basic", expected_level: 0 }],
			[`/api/inventory?char_id=${char_id}`],
			[`/api/skills?char_id=${char_id}`],
		] as const) {
			expect(await ask(path, body, thief), path).toMatchObject({ status: 403, success: false });
			expect(await ask(path, body), path).toMatchObject({ status: 401, success: false });
		}
		// Succeeds only if the character is still there after all the attempts above.
		expect(await ask("/api/delete_char", { char_id }, token)).toMatchObject({ success: true });
		expect((await ask("/api/chars", {}, token)).characters[1]).toBeNull();
	});

	test.each([
		["a name that is taken", { ...WISH, slot: 0, name: "aisyah_7" }],
		["a slot that is full", { ...WISH, name: "Another" }],
		["a slot that is none", { ...WISH, slot: 3, name: "Another" }],
		["a name with a gap", { ...WISH, slot: 0, name: "An other" }],
		["more stats than ten a pair", { ...WISH, slot: 0, name: "Another", stats: { ...WISH.stats, int: 9 } }],
		["hair that does not exist", { ...WISH, slot: 0, name: "Another", hairStyle: 9 }],
	])("is refused with %s", async (_, wish) => {
		// Made first, so that its name and slot 1 are taken. The name in the first case differs in
		// case only, slot 3 lies just past the last slot, 2, and hair style 9 just past 8.
		await ask("/api/create_char", WISH, token);
		expect(await ask("/api/create_char", wish, token)).toMatchObject({ status: 400, success: false });
	});

	test("has one way to the map, which ends with the log-out and with the character", async () => {
		const { char } = await ask("/api/create_char", WISH, token);
		const pass = async (): Promise<string> =>
			(await ask("/api/game/enter-tcp", { char_id: char.char_id }, token)).tcp.handoffId;
		// Shows a pass to the map server over a bare socket and tells whether it was let in.
		// Whatever comes first other than a refusal counts as yes.
		const lets = (word: string): Promise<boolean> =>
			new Promise((done) => {
				const socket = connect(practice.mapPort, "127.0.0.1");
				socket.write(packet("WantToConnection", "64s", [word]));
				socket.once("data", (answer) => {
					socket.destroy();
					// The packet's number is its first two bytes, low byte first: bytes 5 and 1
					// would give 5 + 256 = 261. The refusal's own bytes are put together the same
					// way.
					done(answer.readUInt16LE() !== serverPacket("refused")[0]! + serverPacket("refused")[1]! * 256);
				});
			});
		const first = await pass();
		const second = await pass();
		// A new pass makes the older one worthless, so only the second opens the way.
		expect([await lets(first), await lets(second)]).toEqual([false, true]);
		const third = await pass();
		await ask("/api/game/leave-tcp", {}, token);
		const fourth = await pass();
		await ask("/api/delete_char", { char_id: char.char_id }, token);
		expect([await lets(third), await lets(fourth)]).toEqual([false, false]);
	});

	test("hears at once what happens, though an older poll was still waiting", async () => {
		const { char } = await ask("/api/create_char", WISH, token);
		await ask("/api/game/enter", { char_id: char.char_id }, token);
		// Asks for events after a number far beyond those there are, so the poll finds nothing to
		// tell and has to wait.
		const poll = () => ask("/api/game/events", { since: 1e6, commandsSince: 0 }, token);
		// The later one ends the one that waits, whichever of them comes through first.
		const polls = [poll(), poll()];
		expect(await Promise.race(polls)).toMatchObject({ commandSequence: 0 });
		// Wakes the poll that is still waiting. The one that was ended early answered with
		// sequence 0, this one answers with 1.
		await ask("/api/game/commands", { sequence: 1, commands: [] }, token);
		const told = await Promise.all(polls);
		expect(told.map(({ commandSequence }) => commandSequence).sort()).toEqual([0, 1]);
		// By itself a poll ends after 20 s.
	}, 15_000);

	test("goes when another of the same account comes, whatever its client still asks for", async () => {
		const enter = async (slot: number, name: string) => {
			const { char } = await ask("/api/create_char", { ...WISH, slot, name }, token);
			return ask("/api/game/enter", { char_id: char.char_id }, token);
		};
		const command = (sequence: number, type: string) =>
			ask("/api/game/commands", { sequence, commands: [{ type, generation: 1 }] }, token);
		// The first character comes in through the HTTP calls, the second through a socket. Both
		// belong to one account, which may have one player in the world.
		await enter(0, "Pertama");
		expect(await command(1, "ready")).toMatchObject({ sequence: 1 });
		const { char } = await ask("/api/create_char", { ...WISH, name: "Kedua" }, token);
		const { tcp, character } = await ask("/api/game/enter-tcp", { char_id: char.char_id }, token);
		const second = new TrialPlayer(practice.mapPort, tcp.handoffId, character, 1);
		// The position has to arrive before the client says it is ready, and the skills show that
		// the server has taken that in.
		await second.sees("position");
		second.does({ type: "ready" });
		await second.sees("skills");
		// The next number in order, so it isn't refused as a repetition: the first character's way
		// in has ended.
		expect(await command(2, "ready")).toMatchObject({ status: 400 });
		const { players } = practice.world;
		const { place } = players.get(second.id)!;
		expect([...players.values()].map((player) => player.character.name)).toEqual(["Kedua"]);
		// Compares the units in the place as well as the list of players, so a figure left
		// standing under the same id would be noticed.
		expect([...place.units.values()].filter(({ id }) => id === second.id)).toEqual([players.get(second.id)]);
		second.socket.destroy();
	});

	test("is changed by sound requests only", async () => {
		// Only watched, not silenced. Bad input must be refused on purpose, and at the end nothing
		// may have been logged as an error.
		const error = vi.spyOn(console, "error");
		const { char } = await ask("/api/create_char", WISH, token);
		const place = { char_id: char.char_id, map: "dovezave", x: 150, y: 160, hp: 10, sp: 5, zeny: 700 };
		// Turning this object into a string or a number throws, because neither of its two methods
		// is a function. A server that converts before it checks the type would fail here.
		const odd = { toString: 1, valueOf: 1 };
		// "constructor" is a name that plain objects inherit, so a careless lookup would take it
		// for a map. 2 ** 31 is one more than the largest signed 32-bit number.
		for (const [path, body] of [
			["/api/save_character", { ...place, map: "nowhere" }],
			["/api/save_character", { ...place, map: "constructor" }],
			["/api/save_character", { ...place, x: 1000 }],
			["/api/save_character", { ...place, zeny: 2 ** 31 }],
			["/api/save_character", { ...place, map: odd }],
			["/api/save_character", { ...place, progress: { baseLv: 2 ** 31 - 1, jobLv: 1, baseExp: 0, jobExp: 0 } }],
			["/api/create_char", { ...WISH, slot: 0, name: odd }],
			["/api/learn_skill", { char_id: char.char_id, skill_id: odd }],
			["/api/use_item", { char_id: odd, itemId: 501 }],
			["/api/game/enter", { char_id: [] }],
			["/api/game/commands", { commands: [null] }],
		] as const)
			expect(await ask(path, body, token), JSON.stringify(body)).toMatchObject({ status: 400, success: false });
		expect((await ask("/api/chars", {}, token)).characters[1]).toEqual(char);
		expect(error).not.toHaveBeenCalled();
	});

	test("is as it was when it can't be kept", async () => {
		vi.spyOn(console, "error").mockImplementation(() => {});
		const { char } = await ask("/api/create_char", WISH, token);
		const use = () => ask("/api/use_item", { char_id: char.char_id, itemId: 501 }, token);
		const file = join(folder, "people.json");
		rmSync(file);
		// A directory that isn't empty now stands where the file was, so saving fails until it is
		// removed.
		mkdirSync(join(file, "in the way"), { recursive: true });
		expect(await use()).toMatchObject({ status: 507, success: false });
		expect(await ask("/api/create_char", { ...WISH, slot: 0, name: "Lain" }, token)).toMatchObject({ status: 507 });
		rmSync(file, { recursive: true });
		// 19 shows that the failed use took nothing: had it counted, 18 would be left. Likewise
		// the slot and the name of the refused character are free again below.
		expect(await use()).toMatchObject({ success: true, amountLeft: 19 });
		expect(await ask("/api/create_char", { ...WISH, slot: 0, name: "Lain" }, token)).toMatchObject({ success: true });
	});

	test("played by the client's rules grows no further than its levels allow", async () => {
		const { char } = await ask("/api/create_char", WISH, token);
		const place = { char_id: char.char_id, map: "dovezave", x: 150, y: 160, hp: 10, sp: 5, zeny: 700 };
		const stats = { ...WISH.stats };
		// The claim raises dex from 6 to 8 and leaves the other stats alone. The levels allow it,
		// with 2 status points to spare.
		const progress = { baseLv: 3, jobLv: 2, baseExp: 5, jobExp: 1, stats: { ...stats, dex: 8 } };
		expect(await ask("/api/save_character", { ...place, progress }, token)).toMatchObject({ success: true });
		const saved = (await ask("/api/chars", {}, token)).characters[1];
		expect(saved).toMatchObject({
			baseLv: 3,
			dex: 8,
			statusPoints: 2,
			skillPoints: 1,
			location: "dovezave",
			lastX: 150,
		});
		const greedy = { ...progress, stats: { ...stats, dex: 99 } };
		expect(await ask("/api/save_character", { ...place, progress: greedy }, token)).toMatchObject({ success: false });
		// Equal as a whole, so the refused claim has left no trace in levels, stats or place.
		expect((await ask("/api/chars", {}, token)).characters[1]).toEqual(saved);

		// Spends the single skill point that came with job level 2: the points go from 1 to 0 and
		// the skill from level 0 to 1.
		const learned = await ask(
			"/api/learn_skill",
			{ char_id: char.char_id, skill_id: "nv_basic", expected_level: 0 },
			token,
		);
		expect(learned.skillPoints).toBe(0);
		expect(learned.skills[0]).toMatchObject({ id: "nv_basic", level: 1 });
	});
});
