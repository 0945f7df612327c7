// The Beta Helper of the capital gives whoever tries the game out what would take weeks: jobs, levels, gear, cards and
// states. The client knows this person by name: it takes cards out by the sixth choice of the menu that begins with
// "Tukar job", and lays out the catalogues by their headings.

import { characterData } from "../../src/data/jobs";
import type { Ailment } from "../rules/ailments";
import { earn } from "../rules/character";
import { type Goods, goodsNumbered, isGear } from "../rules/items";
import { baseExpAt, grow, jobExpAt, TOP_BASE_LEVEL, topJobLevel } from "../rules/levels";
import { receive } from "./bag";
import { hasCards, takeOutCards } from "./cards";
import { tellGrowth } from "./growth";
import { takeUpJob } from "./jobs";
import { befall, cure } from "./states";
import { tellMoney } from "./stats";
import { choose, type Meeting, type Service, say, speak, type Talk } from "./talk";

const JOBS = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 14, 15, 16, 17, 18, 19, 20, 23];

function* changeJob(meeting: Meeting): Talk {
	yield* speak(meeting, "Jadi apa hari ini?");
	// Whoever takes up the job they have would only lose its levels.
	const jobs = JOBS.filter((one) => one !== meeting.player.character.job);
	const job = jobs[yield* choose(...jobs.map((one) => characterData.jobName(one)))];
	// Job 0 is a real choice, so only undefined may end the talk.
	if (job === undefined) return;
	takeUpJob(meeting.world, meeting.player, job);
	yield* speak(meeting, "{job}! Sesuai dengan muka awak.");
}

/**
 * In the order of the three choices in raise. The last step is as large as the whole range of base
 * levels, and the goal there is cut off at the top.
 */
const RAISES = [1, 10, TOP_BASE_LEVEL];

function* raise(meeting: Meeting, kind: "base" | "job"): Talk {
	const { world, player } = meeting;
	const { character } = player;
	yield* speak(meeting, "Berapa Level?");
	const more = RAISES[yield* choose("1 Level", "10 Level", "Sampai puncak")];
	if (!more) return;
	const now = kind === "base" ? character.baseLv : character.jobLv;
	// From level 40, a choice of 10 gives a goal of 50, or the top if that is lower. At the top
	// already, the goal equals the present level and the loop below doesn't run.
	const goal = Math.min(now + more, kind === "base" ? TOP_BASE_LEVEL : topJobLevel(character.job));
	const levels = { base: 0, job: 0 };
	// One level's worth of experience is handed to grow on each pass, for the level reached by
	// then, so the levels come through the same function as ordinary growth. The loop counts on
	// grow raising the level each time.
	while ((kind === "base" ? character.baseLv : character.jobLv) < goal) {
		const exp = kind === "base" ? [baseExpAt(character.baseLv), 0] : [0, jobExpAt(character.jobLv)];
		const gained = grow(character, exp[0]!, exp[1]!);
		// Summed up over the passes, because tellGrowth is called once with the whole gain.
		levels.base += gained.base;
		levels.job += gained.job;
	}
	tellGrowth(world, player, levels);
	yield* speak(meeting, goal > now ? `Level ${goal}. Rasa lain?` : "Sudah di puncak. Pemandangannya cantik, kan?");
}

/** What a catalogue holds, by the names of its shelves. */
type Shelves = readonly (readonly [name: string, holds: (goods: Goods) => boolean])[];

/**
 * Goods without a weapon type count as the empty string, which none of the shelves names, so they
 * appear nowhere.
 */
const byType =
	(...types: string[]) =>
	({ weaponType = "" }: Goods): boolean =>
		types.includes(weaponType);
/**
 * Tests a single bit, so a card that fits two places stands on both shelves. Goods without a card
 * location count as 0 and fit none.
 */
const byPlace =
	(place: number) =>
	({ cardLocation = 0 }: Goods): boolean =>
		(cardLocation & place) !== 0;

const WEAPONS: Shelves = [
	["Fist / Knuckle", byType("knuckle")],
	["Dagger", byType("dagger")],
	["Sword", byType("sword")],
	["Two-hand Sword", byType("twohand_sword")],
	["Spear", byType("spear", "twohand_spear")],
	["Axe", byType("axe", "twohand_axe")],
	["Mace", byType("mace")],
	["Staff", byType("staff", "twohand_staff")],
	["Bow", byType("bow")],
	["Katar", byType("katar")],
	["Book", byType("book")],
	["Music / Whip", byType("instrument", "whip")],
];
const CARDS: Shelves = [
	["Kad senjata", byPlace(2)],
	["Kad baju", byPlace(16)],
	["Kad perisai", byPlace(32)],
	["Kad jubah", byPlace(4)],
	["Kad kasut", byPlace(64)],
	["Kad topi", byPlace(256)],
];

const PAGE = 8;
const FORWARD = "Seterusnya";
const BACK = "Kembali";

function* catalogue(meeting: Meeting, heading: string, shelves: Shelves): Talk {
	// Going back from a shelf leads here again and shows the shelves anew; a choice outside the
	// list ends the talk.
	for (;;) {
		yield* say(`[Beta Helper - ${heading}]`, "Rak mana?");
		const shelf = shelves[yield* choose(...shelves.map(([name]) => name))];
		if (!shelf) return;
		const goods = [...goodsNumbered.values()].filter(shelf[1]);
		yield* browse(meeting, shelf[0], goods);
	}
}

/** The client puts what ends in a number in brackets on the shelf, and the rest below it. */
function* browse({ world, player }: Meeting, shelf: string, goods: readonly Goods[]): Talk {
	// 20 things make 3 pages, of which the last shows 4.
	const pages = Math.ceil(goods.length / PAGE);
	let page = 0;
	// The line under the page number. It is replaced after each thing taken, and the loop then
	// shows the same page again, so that several can be taken in a row.
	let said = "Tekan untuk ambil.";
	for (;;) {
		yield* say("[Beta Helper - Katalog]", `${shelf} ${page + 1} / ${pages}`, said);
		const shown = goods.slice(page * PAGE, (page + 1) * PAGE);
		// The brackets are there even for [0], because the client tells goods from the other
		// choices by them.
		const names = shown.map(({ name, slots = 0 }) => `${name} [${slots}]`);
		const chosen = yield* choose(...names, ...(pages > 1 ? [FORWARD] : []), BACK);
		// With 8 names shown, 0 to 7 take a thing, 8 turns the page and 9 goes back. On a page of
		// 4 names, turning is 4, which is why the check uses the length of the names and not PAGE.
		// After the last page the first one follows.
		const taken = shown[chosen];
		if (taken) {
			said = receive(world, player, { id: taken.id, amount: 1, worn: 0 })
				? `${taken.name} masuk beg.`
				: "Beg awak penuh.";
			world.setting.keep();
		} else if (pages > 1 && chosen === names.length) page = (page + 1) % pages;
		else return;
	}
}

function* removeCards(meeting: Meeting): Talk {
	// Cards in gear that lies unworn in the bag are left alone.
	const worn = meeting.player.character.bag.filter(hasCards).filter((item) => item.worn);
	if (!worn.length) yield* speak(meeting, "Tiada kad dalam equipment yang awak pakai.");
	else if (takeOutCards(meeting.world, meeting.player, worn)) yield* speak(meeting, "Semua kad sudah balik ke beg.");
	else yield* speak(meeting, "Beg awak penuh. Sebahagian kad masih tinggal.");
}

const AILMENTS: readonly (readonly [name: string, ailment?: Ailment])[] = [
	["Sembuh"],
	["Batu", "stone"],
	["Beku", "freeze"],
	["Pengsan", "stun"],
	["Tidur", "sleep"],
	["Racun", "poison"],
	["Sumpahan", "curse"],
	["Bisu", "silence"],
];
/**
 * The first row has no ailment and adds nothing here.
 */
const EVERYTHING = AILMENTS.flatMap(([, ailment]) => ailment ?? []);

function* changeState(meeting: Meeting): Talk {
	const { world, player } = meeting;
	yield* speak(meeting, "Sekejap saja. Tak sakit. Yang mana?");
	const chosen = AILMENTS[yield* choose(...AILMENTS.map(([name]) => name))];
	if (!chosen) return;
	const [name, ailment] = chosen;
	// Cured first, so that a new state takes the place of the old one. For the first row, which
	// has no ailment, this is all that happens.
	cure(world, player, EVERYTHING);
	if (ailment) befall(world, player, ailment);
	yield* speak(meeting, `${name}. Macam mana rasanya?`);
}

function* giveOldGear(meeting: Meeting): Talk {
	const { world, player } = meeting;
	const gear = [...goodsNumbered.values()].filter(isGear);
	// With 400 kinds of gear, a chance of 0.25 picks number 100. It has to stay below 1, or the
	// index would lie past the end.
	const found = gear[Math.floor(world.setting.chance() * gear.length)]!;
	// Either mark alone makes wear refuse the thing, so it has to be identified and mended before
	// it is of use.
	const given = receive(world, player, { id: found.id, amount: 1, worn: 0, unidentified: true, damaged: true });
	world.setting.keep();
	yield* speak(
		meeting,
		given ? "Saya jumpa ini bawah katil. Entah apa, dan patah pula. Cari Bruno." : "Beg awak penuh.",
	);
}

const GIFT = 100_000;

function* giveMoney(meeting: Meeting): Talk {
	const { world, player } = meeting;
	// The growth of the purse touches only the character, so the client has to be told of it
	// separately.
	earn(player.character, GIFT);
	tellMoney(player);
	world.setting.keep();
	yield* speak(meeting, `${GIFT} zeny. Jangan belanja semua pada topi.`);
}

/** The client answers with the sixth to take cards out. */
const MENU: readonly (readonly [label: string, talk: (meeting: Meeting) => Talk])[] = [
	["Tukar job", changeJob],
	["Naikkan Base Level", (meeting) => raise(meeting, "base")],
	["Naikkan Job Level", (meeting) => raise(meeting, "job")],
	["Ambil senjata", (meeting) => catalogue(meeting, "Senjata", WEAPONS)],
	["Ambil kad", (meeting) => catalogue(meeting, "Kad", CARDS)],
	["Tanggalkan semua kad", removeCards],
	["Ubah keadaan", changeState],
	["Barang lama", giveOldGear],
	["Minta zeny", giveMoney],
];

/** What features offer besides comes below. */
export function* helpOut(meeting: Meeting, more: readonly Service[]): Talk {
	yield* speak(meeting, "Job, level, senjata, kad. Saya boleh ubah apa saja di sini, kecuali matahari.");
	// The own entries come first, so that services from other features can't move the sixth choice
	// the client relies on.
	const own = MENU.map(([label, talk]): Service => [label, () => talk(meeting)]);
	const all = [...own, ...more];
	// A service may do its work at once and return nothing, as the way out of the arena does, or
	// return a talk, which is then carried on here. A choice outside the list gives undefined too.
	const talk = all[yield* choose(...all.map(([label]) => label))]?.[1]();
	if (talk) yield* talk;
}
