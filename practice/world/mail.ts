// Letters. What goes with one stays in the writer's bag until it is sent; from then on it lies in the letter, until whoever
// reads it has taken it out. A letter that nobody wants comes back with all it holds.

import { MAIL_RULES, mailFee } from "../../src/data/mail-rules";
import { isOneLine } from "../../src/net/player-words";
import { linesFrom, textBetween } from "../../src/net/wire";
import { limits, rowBytes, type Values } from "../packets";
import type { Character, Item } from "../people";
import { goodsNumbered } from "../rules/items";
import { type Places, weightOf } from "../rules/places";
import { bagOf, FIRST_INDEX, thingRow } from "./bag";
import { exchange, type Holder } from "./exchange";
import type { Feature } from "./features";
import type { World } from "./living-world";
import { note } from "./speech";
import { FOR_GOOD } from "./states";
import { marksOf } from "./trade";
import { Player } from "./units";

export interface Letter {
	id: number;
	/** By the numbers of their characters. */
	to: number;
	from: number;
	sender: string;
	title: string;
	body: string;
	zeny: number;
	holds: Places;
	/** On the clock on the wall. */
	sent: number;
	expires: number;
	read?: true;
	/** It has come back. */
	returned?: true;
}

declare module "../people" {
	interface Shared {
		letters: Letter[];
	}
	interface Character {
		/** How many letters they have sent, and on which day. */
		posted?: { day: number; count: number };
	}
}
declare module "./units" {
	interface Player {
		/** What is to go with the letter that they write: where it lies, and what was special about it when they chose it. */
		enclosing?: { at: number; amount: number; marks: string }[] | undefined;
		/** When the last one went out. */
		posted?: number;
		/** So many letters, they know, are about to go with all they hold. */
		losing?: number;
	}
}

const { mailItems = 0, mailTitleBytes = 0, mailBodyBytes = 0, mailMaxZeny = 0, mailDailyStatus: DAILY = 0 } = limits;
const DAY = 86_400_000;
const LASTS = 15 * DAY;
/** Rows of a list, and how many letters can be reached. Older ones show once those are gone. */
const PAGE = 7;
const REACHED = 30;
const [ORDINARY, RETURNED] = [0, 2];
/** Weights travel in tenths. */
const TENTHS = 10;

/** The client's numbers for how something went. */
const [DONE, REFUSED] = [0, 1];
const [ATTACHED, TOO_HEAVY, FULL, NOT_FOR_MAIL] = [0, 1, 3, 4];
const [KEPT, DETACHED] = [0, 1];
const ZENY = 0x9f1;

const words = (text: string): Uint8Array => new TextEncoder().encode(`${text}\0`);
const joined = (parts: readonly Uint8Array[]): Uint8Array => Uint8Array.from(parts.flatMap((part) => [...part]));

const tabOf = ({ returned }: Letter): number => (returned ? RETURNED : ORDINARY);
/** What came with it, by its place. The game may no longer know a thing that was sent before it was renewed. */
const thingsIn = ({ holds }: Letter): { at: number; item: Item }[] =>
	holds.flatMap((item, at) => (item && goodsNumbered.has(item.id) ? [{ at, item }] : []));
const isEmpty = (letter: Letter): boolean => !letter.zeny && !thingsIn(letter).length;

export const lettersTo = ({ shared }: World, { id }: Pick<Character, "id">): Letter[] =>
	shared.letters.filter(({ to }) => to === id);

const letterOf = (world: World, { character }: Player, id: number): Letter | undefined =>
	lettersTo(world, character).find((letter) => letter.id === id);

export function throwAway({ shared }: World, letter: Letter): void {
	shared.letters = shared.letters.filter((one) => one !== letter);
}

function tellUnread(world: World, player: Player | undefined): void {
	if (player)
		player.tell("hvdexicon", { unread: Number(lettersTo(world, player.character).some(({ read }) => !read)) });
}

/** Puts a letter into somebody's box, whether they play or not. */
export function post(
	world: World,
	letter: Pick<Letter, "to" | "from" | "sender" | "title" | "body"> & Partial<Letter>,
): Letter {
	const now = world.setting.date();
	const whole = { zeny: 0, holds: [], ...letter, id: world.newNumber(), sent: now, expires: now + LASTS };
	world.shared.letters.push(whole);
	const reader = world.someone(whole.to)?.player;
	tellUnread(world, reader);
	// Whoever has unread letters already is told nothing new by that.
	if (reader) note(reader, `Surat daripada ${whole.sender}: ${whole.title}`);
	world.setting.keep();
	return whole;
}

/** Whether somebody is there who would take it back; it comes back only once. */
const canGoBack = (world: World, { returned, from }: Letter): boolean => !returned && world.someone(from) !== undefined;

function sendBack(world: World, letter: Letter): boolean {
	if (!canGoBack(world, letter)) return false;
	throwAway(world, letter);
	const { read: _, ...same } = letter;
	const sender = world.someone(letter.to)?.character.name ?? letter.sender;
	post(world, { ...same, to: letter.from, from: letter.to, sender, returned: true });
	return true;
}

/** What is too old goes; what it still holds goes back, once. */
function clearOut(world: World): void {
	const now = world.setting.date();
	for (const letter of world.shared.letters.filter(({ expires }) => expires <= now))
		if (isEmpty(letter) || !sendBack(world, letter)) throwAway(world, letter);
}

/** Whoever would lose something with a letter hears of it a day before. */
function tellLosses(world: World, player: Player): void {
	const soon = world.setting.date() + DAY;
	const { length } = lettersTo(world, player.character).filter(
		(letter) => letter.expires <= soon && !isEmpty(letter) && !canGoBack(world, letter),
	);
	if (length > (player.losing ?? 0))
		note(player, `${length} surat luput dalam sehari bersama isinya. Ambil isinya dahulu di ACTION > Mail.`);
	player.losing = length;
}

const secondsFrom = (from: number, until: number): number => Math.max(0, Math.round((until - from) / 1000));

function listOut(world: World, player: Player, tab: number, cursor: number): void {
	clearOut(world);
	const now = world.setting.date();
	const reached = lettersTo(world, player.character)
		.filter((letter) => tabOf(letter) === tab)
		.sort((one, other) => other.id - one.id)
		.slice(0, REACHED)
		.filter(({ id }) => !cursor || id < cursor);
	const rows = reached.slice(0, PAGE).map((letter) => {
		const { id, read, zeny, sender, title, sent, expires } = letter;
		const flags = (zeny ? 2 : 0) | (thingsIn(letter).length ? 4 : 0);
		const times = { age: secondsFrom(sent, now), expiresIn: secondsFrom(now, expires) };
		const titleLength = words(title).length;
		const row = { MailID: id, read: Number(read ?? false), flags, sender, ...times, titleLength };
		return joined([rowBytes("maillistinfo", row), words(title)]);
	});
	const end = Number(reached.length <= PAGE);
	player.tell("hvdexmailList", { tab, count: rows.length, end, rows: joined(rows) });
}

function open(world: World, player: Player, id: number): void {
	const letter = letterOf(world, player, id);
	if (!letter) return;
	const { body, zeny } = letter;
	const rows = thingsIn(letter).map(({ item }) =>
		rowBytes("PACKET_ZC_ACK_READ_HVDEX_SUB", { ITID: item.id, ...thingRow(player, item) }),
	);
	player.tell("ZC_ACK_READ_HVDEX", {
		opentype: tabOf(letter),
		MailID: id,
		zeny,
		ItemCnt: rows.length,
		TextcontentsLength: words(body).length,
		contents: joined([words(body), ...rows]),
	});
	if (letter.read) return;
	letter.read = true;
	tellUnread(world, player);
}

const insideOf = (letter: Letter): Holder => ({ places: letter.holds, most: mailItems, purse: letter });

/** Nothing comes out of a letter that has run out of time before its reader's eyes, but they hear of it. */
function takeOut(world: World, player: Player, id: number, opentype: number, takesZeny: boolean): void {
	const letter = letterOf(world, player, id);
	const things = letter && thingsIn(letter).map(({ at, item: { amount } }) => ({ at, amount }));
	const wanted = takesZeny ? { zeny: letter?.zeny } : { things };
	const isOut = letter && !exchange(world, { from: insideOf(letter), to: bagOf(player), ...wanted });
	const answer = { MailID: id, opentype, result: isOut ? DONE : REFUSED };
	player.tell(takesZeny ? "hvdexgetzeny" : "hvdexgetitem", answer);
}

function begin(player: Player, receiver: string): void {
	// What a stranger asks for keeps nobody from writing.
	const trades = player.trade?.stage === "trades";
	const isBusy = player.talk || player.storage || trades || player.stall || player.stallSlots || player.fallen;
	player.enclosing = isBusy ? undefined : [];
	player.tell("hvdexopenwrite", { receiver, result: Number(!isBusy) });
}

function lookUp(world: World, player: Player, name: string): void {
	const { character } = world.someone(name) ?? {};
	const isOther = character && character !== player.character;
	const {
		id: CharId,
		name: Name,
		job: Class,
		baseLv: BaseLevel,
	} = isOther ? character : { id: 0, name, job: 0, baseLv: 0 };
	player.tell("ZC_CHECKNAME", { CharId, Name, Class, BaseLevel });
}

const weightWith = ({ character }: Player, things: readonly { at: number; amount: number }[]): number =>
	Math.round(weightOf(things.map(({ at, amount }) => ({ ...character.bag[at]!, amount }))) * TENTHS);

/** What is to go with the letter once this has been added, or why it can't be. */
function enclosingWith(player: Player, at: number, amount: number): number | NonNullable<Player["enclosing"]> {
	const { character, enclosing = [] } = player;
	const item = character.bag[at];
	const before = enclosing.find((one) => one.at === at);
	const all = amount + (before?.amount ?? 0);
	if (!item || item.worn || !amount || all > item.amount) return NOT_FOR_MAIL;
	if (!before && enclosing.length >= mailItems) return FULL;
	const things = [...enclosing.filter((one) => one !== before), { at, amount: all, marks: marksOf(item) }];
	return weightWith(player, things) > MAIL_RULES.attachmentWeight ? TOO_HEAVY : things;
}

function attach(player: Player, index: number, amount: number): void {
	if (!player.enclosing) return;
	const at = index - FIRST_INDEX;
	const things = enclosingWith(player, at, amount);
	if (typeof things === "number") {
		player.tell("ZC_ACK_ADD_ITEM_HVDEX", { result: things, index });
		return;
	}
	player.enclosing = things;
	const item = player.character.bag[at]!;
	const row = { itemId: item.id, ...thingRow(player, { ...item, amount }) };
	player.tell("ZC_ACK_ADD_ITEM_HVDEX", { result: ATTACHED, index, weight: weightWith(player, things), ...row });
}

function detach(player: Player, index: number, amount: number): void {
	const before = player.enclosing?.find(({ at }) => at === index - FIRST_INDEX);
	const isThere = before !== undefined && amount > 0 && amount <= before.amount;
	if (isThere) {
		before.amount -= amount;
		player.enclosing = player.enclosing!.filter((one) => one.amount);
	}
	const result = isThere ? DETACHED : KEPT;
	player.tell("hvdexremoveitem", { result, index, cnt: amount, weight: weightWith(player, player.enclosing ?? []) });
}

const today = (world: World): number => Math.floor(world.setting.date() / DAY);
const postedToday = (world: World, { posted }: Character): number => (posted?.day === today(world) ? posted.count : 0);

function tellCount(world: World, player: Player): void {
	const value2 = postedToday(world, player.character);
	player.tell("statusStart", { status: DAILY, id: player.id, active: 1, duration: FOR_GOOD, value2 });
}

/** A title and a body, each with the zero that ends it. */
function readContents(contents: Uint8Array, titleLength: number, bodyLength: number) {
	const title = textBetween(contents, 0, titleLength);
	const body = linesFrom(contents, titleLength);
	const fits = words(title).length <= mailTitleBytes && words(body).length <= mailBodyBytes;
	return fits && titleLength + bodyLength === contents.length && isOneLine(title) ? { title, body } : undefined;
}

/** Whether it has gone. Words, things, money and postage leave together, or none of them. */
function send(world: World, player: Player, { receiver, zeny, titleLength, bodyLength, contents }: Values): boolean {
	const { character, enclosing } = player;
	const letter = readContents(contents as Uint8Array, Number(titleLength), Number(bodyLength));
	const to = world.someone(String(receiver))?.character;
	const isSame = enclosing?.every(({ at, marks }) => marksOf(character.bag[at]) === marks);
	const count = postedToday(world, character);
	const isTooSoon = world.now - (player.posted ?? Number.NEGATIVE_INFINITY) < MAIL_RULES.sendDelayMs;
	if (!enclosing || !isSame || !letter || !to || to === character || isTooSoon) return false;
	if (count >= MAIL_RULES.dailyLimit || Number(zeny) > mailMaxZeny) return false;
	const inside = { zeny: 0, holds: [] as Places };
	const { fee } = mailFee(Number(zeny), enclosing.length);
	const bag = bagOf(player);
	const moves = { things: enclosing, zeny: Number(zeny) };
	const into: Holder = { places: inside.holds, most: mailItems, purse: inside };
	if (exchange(world, { from: bag, to: into, ...moves }, { from: bag, zeny: fee })) return false;
	post(world, { ...letter, ...inside, to: to.id, from: character.id, sender: character.name });
	player.posted = world.now;
	character.posted = { day: today(world), count: count + 1 };
	tellCount(world, player);
	return true;
}

const stopWriting = (player: Player): void => void (player.enclosing = undefined);

export const letters: Feature = {
	keeps: { letters: (kept) => kept ?? [] },
	answers: {
		Mail_refreshinbox: (world, player, { tab, cursor }) => listOut(world, player, tab, cursor),
		Mail_read: (world, player, { id }) => open(world, player, id),
		Mail_getattach: (world, player, { id, tab }, packet) => takeOut(world, player, id, tab, packet === ZENY),
		Mail_delete(world, player, { id, tab: opentype }) {
			const letter = letterOf(world, player, id);
			if (letter && !isEmpty(letter)) return;
			if (letter) throwAway(world, letter);
			player.tell("hvdexdelete", { MailID: id, opentype });
			tellUnread(world, player);
		},
		Mail_return(world, player, { id }) {
			const letter = letterOf(world, player, id);
			const isBack = letter !== undefined && sendBack(world, letter);
			player.tell("mailReturned", { id, result: isBack ? DONE : REFUSED });
			tellUnread(world, player);
		},
		Mail_beginwrite: (_, player, { receiver }) => begin(player, receiver),
		Mail_cancelwrite: (_, player) => stopWriting(player),
		Mail_Receiver_Check: (world, player, { name }) => lookUp(world, player, name),
		Mail_setattach: (_, player, { index, amount }) => attach(player, index, amount),
		Mail_winopen: (_, player, { index, amount }) => detach(player, index, amount),
		Mail_send(world, player, values) {
			const result = send(world, player, values) ? DONE : REFUSED;
			stopWriting(player);
			player.tell("hvdexwriteresult", { result });
		},
	},
	serves: ({ player, person }) =>
		person.about.role === "storage" ? [["Peti surat", () => void player.tell("mailboxOpened")]] : [],
	begins: (world) => clearOut(world),
	arrives(world, player) {
		tellUnread(world, player);
		tellLosses(world, player);
		if (postedToday(world, player.character)) tellCount(world, player);
	},
	leaves: (_, player) => stopWriting(player),
	falls: (_, unit) => unit instanceof Player && stopWriting(unit),
	forgets(world, character) {
		for (const letter of lettersTo(world, character))
			if (isEmpty(letter) || !sendBack(world, letter)) throwAway(world, letter);
	},
};
