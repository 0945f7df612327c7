// What the people of the practice world do for those who talk to them. What they say is written in content/words.

import type { Items, Voice } from "../../content/words/shapes";
import { sayingsFor } from "../../content/words/telling";
import { pieceName } from "../../src/data/item-words";
import { characterData } from "../../src/data/jobs";
import { levelOf } from "../rules/skills";
import { bagOf, receive } from "./bag";
import { helpOut } from "./beta-helper";
import { hasCards, takeOutCards } from "./cards";
import { giveCartBack, pullCart } from "./cart";
import { offerArrows, offerDishes, offerMending, offerNaming, offerWays } from "./choices";
import { goOnWithQuest, playStep, remindersOf, replaceLost } from "./errands";
import { exchange } from "./exchange";
import type { Feature } from "./features";
import { climb, nextJobs, takeUpJob } from "./jobs";
import type { Role } from "./place";
import { inWords, listenerOf, madeOf, offersOf } from "./quests";
import { foresee } from "./sages";
import { openShop } from "./shops";
import { note } from "./speech";
import { tellBody } from "./stats";
import { openStorage } from "./storage";
import { askNumber, begin, choose, endTalk, type Meeting, next, reply, type Service, speak, type Talk } from "./talk";
import { Person } from "./units";

/**
 * The map is set up by begins below and counted up in greeting, so it must be there before anyone
 * is talked to. It is keyed by the person's name, so two people of one name share a count.
 */
declare module "./units" {
	interface Player {
		/** How often each person has been talked to, so that they don't repeat themselves. */
		talks: Map<string, number>;
	}
}

/** For people of whom nothing is written yet. */
const PLAIN: Record<Role, Partial<Voice>> = {
	storage: {
		storage: {
			hello: "Selamat datang. Apakah yang boleh saya bantu?",
			kept: "Tempat ini sudah disimpan. Anda akan kembali ke sini.",
			poor: "Maaf, zeny anda tidak mencukupi.",
		},
	},
	shop: { shop: { hello: "Selamat datang." } },
	healer: { healer: { healed: "Luka anda sudah sembuh.", well: "Anda sihat." } },
	guide: {
		guide: { early: "Kembali selepas anda belajar lagi.", ask: "Jalan mana yang anda pilih?", done: "Tahniah, {job}!" },
	},
	guard: {},
	talk: {},
};

type Words<Kind extends keyof Voice> = NonNullable<Voice[Kind]>;

const RIDE = 100;

/**
 * What is kept is the cell the player stands on, not the person's. The home is set before
 * setting.keep is called.
 */
function* keepPlace(meeting: Meeting, { kept }: Words<"storage">): Talk {
	const { world, player } = meeting;
	player.character.home = { map: player.place.map, x: player.x, y: player.y };
	world.setting.keep();
	yield* speak(meeting, kept);
}

function* ride(meeting: Meeting, { poor }: Words<"storage">): Talk {
	const { world, player } = meeting;
	const { maps } = world.setting;
	// The client's list names four places. Each town sends one to the next four, so that none is farther than two rides.
	const towns = Object.keys(maps).filter((map) => maps[map]!.kind === "town");
	const here = towns.indexOf(player.place.map);
	// The list starts after the town the player is in and wraps round: with six towns and the
	// player in the third, it runs 4, 5, 6, 1, 2. Outside any town here is -1, so the first slice
	// already holds them all; Math.max keeps the second one empty, where slice(0, -1) would name
	// nearly all of them twice.
	const next = [...towns.slice(here + 1), ...towns.slice(0, Math.max(0, here))];
	if (player.character.zeny < RIDE) yield* speak(meeting, poor);
	else
		offerWays(player, next, (map) => {
			// The zeny was looked at before the list opened and may be spent by now. exchange
			// returns something only when it fails, and then nobody travels; the fare is paid
			// before the player is sent.
			if (exchange(world, { from: bagOf(player), zeny: RIDE })) return;
			const [x, y] = maps[map]!.arrival;
			world.sendBeside(player, { map, x, y });
		});
}

/** A first job's skills ask for these, and the shop that has them may be a journey away. */
const FIRST_TOOLS: Readonly<Record<number, Items>> = {
	1: { Sword: 1 },
	2: { Rod: 1 },
	3: { Bow: 1, Arrow: 200 },
	4: { Club: 1 },
	5: { Axe: 1 },
	6: { "Hunting Knife": 1 },
};

function* guide(meeting: Meeting, { ask, done }: Words<"guide">): Talk {
	const { world, player } = meeting;
	const jobs = nextJobs(player.character);
	yield* speak(meeting, ask);
	// choose gives a position in the list, which is looked up in jobs because both have the same
	// order. A position with no job behind it ends the talk without a change.
	const job = jobs[yield* choose(...jobs.map((one) => characterData.jobName(one)))];
	if (!job) return;
	const tools = FIRST_TOOLS[job];
	// Whoever has no room for them comes again.
	if (tools && !receive(world, player, ...madeOf(tools))) return;
	// This comes after the tools are received. The other way round, a player with a full bag would
	// have the job, and the early return above would leave them without the tools.
	takeUpJob(world, player, job);
	if (tools) {
		note(player, `${characterData.jobName(job)}: ${inWords(tools)}. Pakai di BAG & GEAR.`);
		note(player, "Skill baharu ada di SKILL > 1st Job.");
	}
	yield* speak(meeting, done);
}

/** Carts and mounts, for those who have learned to handle them. */
function hired(meeting: Meeting): Service[] {
	const { world, player } = meeting;
	const { character } = player;
	// Whether there is a cart is looked up again when this runs, so the one entry serves both for
	// hiring and for giving back. The list below also offers it to whoever has a cart without the
	// skill, so that they can still be rid of it.
	function* cart(): Talk {
		if (!character.cart) pullCart(world, player, 1);
		else if (!giveCartBack(world, player))
			yield* speak(meeting, "Cart anda belum kosong. Tutup kedai, keluarkan semuanya, baru saya ambil.");
	}
	// This is done on the spot and returns undefined, so meet finds no further talk to run.
	const mount = (): undefined => climb(world, player);
	return [
		...(levelOf(character, "mc_pushcart") || character.cart
			? [[character.cart ? "Pulangkan cart" : "Sewa cart", cart] as const]
			: []),
		...(levelOf(character, "kn_riding")
			? [[character.mount ? "Turun dari tunggangan" : "Sewa tunggangan", mount] as const]
			: []),
	];
}

const PRIZE = { id: 501, amount: 5, worn: 0 };
const HIGHEST = 20;
/**
 * Enough for whoever halves the range each time: five guesses, with a hint after each wrong one,
 * can search 31 numbers, and there are 20.
 */
const GUESSES = 5;

function* numbers(meeting: Meeting, { invite, more, less, right, over }: Words<"numbers">): Talk {
	const { setting } = meeting.world;
	// With chance from 0 up to but not including 1, this gives 1 to 20: 0.37 * 20 is 7.4, rounded
	// down to 7, so the secret is 8.
	const secret = 1 + Math.floor(setting.chance() * HIGHEST);
	yield* speak(meeting, invite);
	for (let guesses = GUESSES; guesses > 0; guesses--) {
		yield* next();
		const guess = yield* askNumber();
		if (guess === secret) {
			receive(meeting.world, meeting.player, PRIZE);
			yield* speak(meeting, right);
			return;
		}
		// After the last wrong guess there is no hint, since the loop ends and the secret itself
		// is told. A guess outside 1 to 20 isn't turned away: it costs a try like any other.
		if (guesses > 1) yield* speak(meeting, guess < secret ? more : less);
	}
	yield* speak(meeting, over, { number: String(secret) });
}

function* riddle(meeting: Meeting, riddles: Words<"riddles">): Talk {
	const { chance } = meeting.world.setting;
	// There must be at least one riddle, or there is nothing here to take apart and this throws.
	const { asks, answers } = riddles[Math.floor(chance() * riddles.length)]!;
	// The right answer is the one written first. It is remembered before the shuffle, which works
	// on a new array and leaves the written words in their order.
	const [right] = answers;
	// Each answer draws its number once, before sorting. Drawing inside the comparison would give
	// contradictory results for the same pair.
	const shuffled = answers
		.map((answer) => ({ answer, at: chance() }))
		.sort((one, other) => one.at - other.at)
		.map(({ answer }) => answer);
	yield* speak(meeting, asks);
	const chosen = shuffled[yield* choose(...shuffled)];
	yield* speak(meeting, chosen === right ? `Betul! ${right}.` : `Bukan. Jawapannya: ${right}.`);
}

function* removeCards(meeting: Meeting, text: string): Talk {
	const { world, player } = meeting;
	const { bag } = player.character;
	// The filtered list holds the bag's own objects, not copies. The check after the choice goes
	// by identity, so an equal piece that has since come into the bag doesn't pass for the chosen
	// one.
	const gear = bag.filter(hasCards).filter(({ worn }) => !worn);
	yield* speak(meeting, gear.length ? text : "Tiada kad dalam barang di beg awak. Yang dipakai, tanggalkan dulu.");
	if (!gear.length) return;
	const chosen = gear[yield* choose(...gear.map((item) => pieceName({ ...item, itemId: item.id })))];
	if (!chosen) return;
	// It may have been laid down, sold or put on while the list was open.
	const isHere = bag.includes(chosen) && !chosen.worn;
	// isHere is tested first, so takeOutCards isn't called for a piece that has gone. The two
	// failures then get different answers: gone from the bag, or no room for the cards.
	const done = isHere && takeOutCards(world, player, [chosen]);
	if (!isHere) yield* speak(meeting, "Tadi ada dalam beg. Sekarang tiada.");
	else yield* speak(meeting, done ? "Siap. Tak koyak pun." : "Beg awak penuh. Kad ini perlukan tempat tidur.");
}

/** How long a spell goes on breaking out by itself. */
const HINDSIGHT = 600_000;

function listed(meeting: Meeting, lists: Words<"lists">): Service[] {
	const { world, player } = meeting;
	/** A list hides what is said, so it opens after that was read. */
	const after = (open: () => void) =>
		function* (text: string): Talk {
			yield* speak(meeting, text);
			yield* next();
			open();
		};
	// The type demands an entry for each kind of list, so a new kind won't compile without one.
	// Cards do without after, because removeCards speaks the text itself, or a refusal in its
	// place, and asks within the talk.
	const ways: Record<keyof typeof lists, readonly [label: string, talk: (text: string) => Talk]> = {
		cook: ["Masak", after(() => offerDishes(world, player))],
		arrow: ["Buat anak panah", after(() => offerArrows(world, player))],
		spell: ["Pilih halaman", after(() => foresee(world, player, HINDSIGHT))],
		identify: ["Kenal pasti barang", after(() => offerNaming(world, player))],
		repair: ["Baiki barang", after(() => offerMending(world, player))],
		cards: ["Tanggalkan kad", (text) => removeCards(meeting, text)],
	};
	// Only the kinds this person has words for are offered, in the order they are written in.
	return (Object.keys(lists) as (keyof typeof lists)[]).map((kind) => {
		const [label, talk] = ways[kind];
		return [label, () => talk(lists[kind]!)];
	});
}

/**
 * The order here is the order of the entries in the menu. An offer only pairs labels with
 * functions; the work begins when meet calls the chosen one. The healer has no entry, because
 * healing takes the place of the greeting.
 */
const SERVICES: { [Kind in keyof Voice]?: (meeting: Meeting, words: Words<Kind>) => Service[] } = {
	shop: ({ player, person }) => [["Beli atau jual", () => openShop(player, person)]],
	storage: (meeting, words) => [
		["Buka simpanan", () => openStorage(meeting.player)],
		["Simpan tempat kembali", () => keepPlace(meeting, words)],
		[`Naik kereta (${RIDE} zeny)`, () => ride(meeting, words)],
		...hired(meeting),
	],
	// Without a job to go on to there is no entry at all, and greeting may say the early line
	// instead.
	guide: (meeting, words) =>
		nextJobs(meeting.player.character).length ? [["Pilih job", () => guide(meeting, words)]] : [],
	numbers: (meeting, words) => [["Main nombor", () => numbers(meeting, words)]],
	riddles: (meeting, words) => [["Teka-teki", () => riddle(meeting, words)]],
	lists: listed,
	asks: (meeting, words) => words.map(([question, answer]) => [question, () => speak(meeting, answer)]),
};

/** What is said first. Each further talk takes the next line, so that nobody repeats themselves. */
function greeting(meeting: Meeting, voice: Voice): string {
	const { world, player, person } = meeting;
	const { name } = person.about;
	const hello = voice.storage?.hello ?? voice.shop?.hello;
	// The || binds before the ?, so early is said only to someone who has no job and can't take
	// one up yet.
	const early = nextJobs(player.character).length || player.character.job ? undefined : voice.guide?.early;
	const sayings = sayingsFor(voice, listenerOf(world, player));
	const lines = [...remindersOf(meeting), ...[hello, early].filter((line) => line !== undefined), ...sayings];
	// The count runs on and the remainder picks the line: with three lines, the fifth talk has
	// talks at 4 and says the second. Lines are put together anew each time, so reminders coming
	// or going shift what is said next. The list must not be empty.
	const talks = player.talks.get(name) ?? 0;
	player.talks.set(name, talks + 1);
	return lines[talks % lines.length]!;
}

function heal({ player }: Meeting, { healed, well }: Words<"healer">): string {
	const { character, maxHp, maxSp } = player;
	if (character.hp === maxHp && character.sp === maxSp) return well;
	// The new values are set before tellBody, which is given the player and not the numbers.
	Object.assign(character, { hp: maxHp, sp: maxSp });
	tellBody(player);
	return healed;
}

/**
 * A whole meeting, from the click to the chosen service. A quest under way comes first and may end
 * the meeting; otherwise quests, services and what other features add are gathered into one list
 * before anything is said. What follows depends on that list: a lone shop opens at once, a lone
 * quest starts without greeting or menu unless the person heals, and in other cases the person
 * speaks first and then lets the player choose.
 */
export function* meet(meeting: Meeting): Talk {
	const { world, player, person } = meeting;
	const { name, role } = person.about;
	const more = world.features.flatMap(({ serves }) => serves?.(meeting) ?? []);
	if (name === "Beta Helper") {
		yield* helpOut(meeting, more);
		return;
	}
	if (yield* goOnWithQuest(meeting)) return;
	yield* replaceLost(meeting);
	// Later ones win, but only by whole kinds: someone with written sayings keeps the role's
	// storage words, while a written storage replaces all of them and so needs its own kept and
	// poor.
	const voice: Voice = { sayings: ["Selamat petang."], ...PLAIN[role], ...world.setting.words.voices[name] };
	const quests = offersOf(world, player, name).map(
		(quest): Service => [quest.title, () => playStep(meeting, quest, 0)],
	);
	const services = Object.entries(SERVICES).flatMap(([kind, offer]) => {
		const words = voice[kind as keyof Voice];
		// TypeScript can't see that the offer and the words belong to the same kind, hence the
		// cast; both are looked up by the same key.
		return words ? offer(meeting, words as never) : [];
	});
	const all = [...quests, ...services, ...more];
	// A shop adds exactly one entry, so a list of one for somebody with shop words can only be the
	// shop itself.
	if (all.length === 1 && voice.shop) {
		// A merchant calls out while the shop opens.
		player.tell("chat", { source: person.id, text: `${name} : ${greeting(meeting, voice)}` });
		openShop(player, person);
		return;
	}
	if (all.length !== 1 || !quests.length || voice.healer)
		yield* speak(meeting, voice.healer ? heal(meeting, voice.healer) : greeting(meeting, voice));
	if (!all.length) return;
	const chosen = all.length === 1 && quests.length && !voice.healer ? 0 : yield* choose(...all.map(([label]) => label));
	// Some services, such as openShop, do their work in this very call and return no talk. Only a
	// returned one is carried on.
	const talk = all[chosen]?.[1]();
	if (talk) yield* talk;
}

export const townsfolk: Feature = {
	answers: {
		NpcClicked(world, player, { npc }) {
			const person = player.place.units.get(npc);
			// The client names the person by number, so the number is checked: it must belong to a
			// Person on the player's own map whom the player has in sight. Someone who has fallen
			// can't start a talk.
			if (!(person instanceof Person) || !player.seen.has(npc) || player.fallen) return;
			begin(player, person, meet({ world, player, person }));
		},
		NpcNextClicked: (_, player, { npc }) => reply(player, npc, "dialogNext"),
		NpcSelectMenu: (_, player, { npc, choice }) => reply(player, npc, "dialogMenu", choice),
		NpcAmountInput: (_, player, { npc, value }) => reply(player, npc, "dialogNumber", value),
		NpcStringInput: (_, player, { npc, value }) => reply(player, npc, "dialogText", value),
		NpcCloseClicked: (_, player, { npc }) => endTalk(player, npc),
	},
	begins(_, player) {
		player.talks = new Map();
	},
	leaves(_, player) {
		player.talk = undefined;
	},
};
