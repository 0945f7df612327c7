// How a neighbour treats a player: what they do when they are asked, spoken to, traded with, struck or left alone. Plain
// rules that know neither sockets nor clocks; whoever runs them keeps the bond and sees to the deeds.
//
// Nobody gets rich by their neighbours. At the table they count the player's things for what shops pay and their own for
// what shops ask, and count again before they lock; what they give beyond that is small, and reckoned by the day, at the
// player's stall as well. To a store that buys they sell for no less than shops pay. In a fight they leave half of every
// creature, and so all that it brings, to the player.
//
// Nobody is pestered by them either. They ask for nothing unless told to, say the same kind of thing unasked once in ten
// minutes, and answer so many times a minute.

import type { Cue, Favour, Line, Memory, Neighbour, Things, Topic } from "./neighbours";

/** What a neighbour remembers of one player: plain data, to be kept with the character. */
export interface Bond {
	past: Partial<Record<Memory, number>>;
	/** How many lines of each kind were said, so that the next one follows. */
	said: Partial<Record<Cue | "passing", number>>;
	/** When something of the kind was last said without being asked. */
	spoke: Partial<Record<Cue | "passing", number>>;
	/** What a choosy one has said no to. */
	declined: Matter[];
	/** The day, and what was given away on it, in zeny. */
	day: number;
	given: number;
	/** The minute, and how many answers fell into it. */
	minute: number;
	answers: number;
	/** How many times ten minutes went by without a sign of the player. */
	silences: number;
}

export const stranger = (): Bond => ({
	past: {},
	said: {},
	spoke: {},
	declined: [],
	day: 0,
	given: 0,
	minute: 0,
	answers: 0,
	silences: 0,
});

export type Matter = Favour | "alliance";

export type Channel = "near" | "whisper" | "party" | "guild" | "letter";

/** One side of a trading table. */
export interface Pile {
	things: Things;
	zeny: number;
}

/** What lies on the player's stall, by its place there. */
interface Ware {
	index: number;
	thing: string;
	amount: number;
	price: number;
}

/** What the player's store buys and can pay. */
interface Wish {
	thing: string;
	amount: number;
	price: number;
}

/** What can happen to a neighbour. What the server itself has to turn down never gets here. */
export interface Happenings {
	/** The player asks for it, or says yes to what they asked for. */
	asked: { for: Matter };
	agreed: { to: Matter };
	/** What is meant for them; see `whoAnswers`. */
	told: { text: string; channel: Channel };
	/** The player shows a feeling, by the client's number of it. */
	shown: { emotion: number };
	/** The player comes by. What would fit, the most fitting first, is known from `content/words/telling.ts`. */
	passed: { sayings: readonly string[] };
	/** The trade begins, or the player has changed something or locked. */
	table: { mine: Pile; theirs: Pile; locked: boolean };
	traded: { mine: Pile; theirs: Pile };
	/** The player sells something near them. */
	displayed: { stall: number; wares: readonly Ware[] };
	/** The player buys near them what they have. */
	wanted: { store: number; wishes: readonly Wish[] };
	/** They have bought from the player's stall, or sold to it. */
	dealt: { cue: "buys" | "sells" };
	/**
	 * A creature strikes them or the player beside them. Strength is told in shares of the whole: what the creature and the
	 * player have left, and what one blow of theirs would take from the creature.
	 */
	attacked: { foe: number; left: number; blow: number; player: number };
	/** The player strikes them in an arena. */
	challenged: { foe: number; left: number; own: number };
	/** They are with the player, who has done nothing for another ten minutes. */
	silence: object;
	/** So long after the character's first step into the world; told now and then. */
	evening: { minutes: number };
}

export type Act =
	| { does: "say"; channel: Channel; text: string }
	/** Where the world has rules against it, asking comes to nothing. */
	| { does: "accept" | "refuse" | "ask"; matter: Matter }
	/** Adds these to what lies on the table, and makes the zeny there so much. */
	| { does: "lay"; things: Things; zeny: number }
	| { does: "lock" | "commit" | "call off" }
	| { does: "buy"; stall: number; index: number; amount: number }
	| { does: "sell"; store: number; thing: string; amount: number }
	/** A feeling, over their head. */
	| { does: "show"; emotion: number }
	/** One blow, unless less than so much of the foe would be left. */
	| { does: "strike"; foe: number; until: number }
	/** Draws the foe's blows and doesn't hit back; shoots, and hits nothing. */
	| { does: "shield" | "miss"; foe: number }
	| { does: "heal" | "stop" }
	/** Walks up to the player; keeps with them; rests there; leaves the party and takes up the day again. */
	| { does: "come" | "go along" | "sit" | "go home" }
	| { does: "write" };

/** Milliseconds from now. What is still to come about a table is void when the table changes. */
export type Deed = Act & { after: number };

/** What the rules can't know by themselves. */
interface Surroundings {
	/** On the wall clock, and the hour of the player's day. */
	now: number;
	hour: number;
	chance(): number;
	/** What shops ask for a thing, and what they pay. */
	worth(thing: string): { buy: number; sell: number };
}

interface Scene extends Surroundings {
	who: Neighbour;
	/** To be written into. */
	bond: Bond;
}

const MINUTE = 60_000;
const DAY = 1440 * MINUTE;

/** Zeny a day, and answers a minute. */
export const PRESENT = 100;
export const ANSWERS = 6;
export const QUIET = 10 * MINUTE;

/** They think first, type at a pace, and take their time between two deeds. */
const THINKING: readonly [number, number] = [900, 2000];
const LETTER = 30;
const LONGEST = 3500;
const PAUSE = 700;

/** As much as one takes home from a stall, or brings to one. */
const HANDFUL = 3;

/** How much of a creature is left to the player, where a duel ends, and who needs healing. */
const HALF = 0.5;
const ENOUGH = 0.3;
const WOUNDED = 0.6;
/** How often someone hits who usually doesn't. */
const LUCKY = 0.1;

function inTurn(acts: readonly Act[], chance: () => number): Deed[] {
	const [least, most] = THINKING;
	let after = least + chance() * (most - least);
	return acts.map((act) => {
		after += act.does === "say" ? Math.min(LONGEST, act.text.length * LETTER) : PAUSE;
		return { ...act, after: Math.round(after) };
	});
}

const isWithin = (hour: number, [from, until]: readonly [number, number]): boolean =>
	from < until ? hour >= from && hour < until : hour >= from || hour < until;

/** Where they are at an hour of the player's day. */
export function whereabouts({ day }: Pick<Neighbour, "day">, hour: number): Neighbour["day"][number] {
	return day.findLast(([from]) => from <= hour) ?? day.at(-1)!;
}

/** The next line for it; whoever has none stays silent. */
function say({ who, bond, hour }: Scene, cue: Cue, channel: Channel = "near"): Act[] {
	const lines: readonly Line[] = who.answers[cue] ?? [];
	const fitting = lines.flatMap((line) => {
		if (typeof line === "string") return [];
		const { hours = [0, 24], after, says } = line;
		return isWithin(hour, hours) && (!after || bond.past[after]) ? [says] : [];
	});
	const all = [...fitting, ...lines.filter((line) => typeof line === "string")];
	if (!all.length) return [];
	const said = bond.said[cue] ?? 0;
	bond.said[cue] = said + 1;
	return [{ does: "say", channel, text: all[said % all.length]! }];
}

/** Whether they may speak unasked, which counts as having done so. */
function mayRemark({ bond, now }: Scene, on: Cue | "passing"): boolean {
	if (now - (bond.spoke[on] ?? Number.NEGATIVE_INFINITY) < QUIET) return false;
	bond.spoke[on] = now;
	return true;
}

const remark = (scene: Scene, cue: Cue): Act[] => (mayRemark(scene, cue) ? say(scene, cue) : []);

function remember({ past }: Bond, memory: Memory): void {
	past[memory] = (past[memory] ?? 0) + 1;
}

/** What is heard in a text, the more telling words first. */
const WORDS: readonly (readonly [Topic, RegExp])[] = [
	["party", /\b(party|jom|ikut)\b/],
	["guild", /\bguild\b/],
	["trade", /\b(trade|tukar)\b/],
	["duel", /\b(duel|pvp|lawan)\b/],
	["family", /\b(adopt\w*|anak|keluarga|family|kahwin)\b/],
	["friend", /\b(friends?|kawan)\b/],
	["shop", /\b(jual|beli|harga|kedai|gerai|shop)\b/],
	["thanks", /\b(terima kasih|tq|thanks?|thx)\b/],
	["help", /\b(tolong|help|macam mana|bagaimana)\b/],
	["where", /\b(di|kat|ke) ?mana\b|\bwhere\b/],
	["sun", /\b(matahari|senja|gelap|sun)\b/],
	["bye", /\b(bye|jumpa lagi|selamat (tinggal|malam|jalan))\b/],
	["hello", /\b(hai|hi|hello|helo|hey|salam|selamat)\b/],
];

const isNamed = (text: string, name: string): boolean => new RegExp(`\\b${name}\\b`, "i").test(text);

/** Of those who hear it, the nearest first: who is called by name, else the first, unless other players may be meant. */
export function whoAnswers(
	text: string,
	everyone: readonly Neighbour[],
	listeners: readonly Neighbour[],
	others: boolean,
): readonly Neighbour[] {
	const called = everyone.filter(({ name }) => isNamed(text, name));
	if (called.length) return called.filter((who) => listeners.includes(who));
	return others ? [] : listeners.slice(0, 1);
}

function cueIn(text: string, { companion }: Neighbour): Cue {
	if (companion && [companion.name, "pet", "homunculus"].some((name) => isNamed(text, name))) return "companion";
	return WORDS.find(([, words]) => words.test(text.toLowerCase()))?.[0] ?? "other";
}

/** What they ask the player for when it is named. */
const FAVOURS: readonly Favour[] = ["party", "friend", "guild", "trade", "duel", "family"];

const COME: Act = { does: "come" };

/** To the player's stall. Who keeps a shop of their own doesn't leave it. */
const comesOver = ({ who }: Scene): Act[] => (who.stall || who.store ? [] : [COME]);

const WELCOMES = {
	party: "joins",
	friend: "befriended",
	guild: "invited",
	alliance: "invited",
	family: "adopts",
} as const;

/** What follows when both have agreed on something. */
function begin(scene: Scene, matter: Matter): Act[] {
	if (matter === "trade" || matter === "duel") return [];
	if (matter !== "alliance") remember(scene.bond, matter);
	// Friends may be far away.
	const channel = matter === "friend" ? "whisper" : "near";
	return [...say(scene, WELCOMES[matter], channel), ...(matter === "party" ? [{ does: "go along" } as const] : [])];
}

const sum = ({ things, zeny }: Pile, price: (thing: string) => number): number =>
	Object.entries(things).reduce((total, [thing, amount]) => total + price(thing) * amount, zeny);

/** How much more the player's side of the table is worth than theirs. */
const surplus = ({ worth }: Scene, mine: Pile, theirs: Pile): number =>
	sum(theirs, (thing) => worth(thing).sell) - sum(mine, (thing) => worth(thing).buy);

/** Evens the table out by so much: with things while they last, and with zeny. */
function even({ who, worth }: Scene, mine: Pile, difference: number): Act[] {
	const things: Record<string, number> = {};
	let rest = difference;
	for (const [thing, most] of Object.entries(who.offers)) {
		const { buy } = worth(thing);
		const amount = Math.min(most - (mine.things[thing] ?? 0), Math.floor(rest / buy));
		if (amount <= 0) continue;
		things[thing] = amount;
		rest -= amount * buy;
	}
	return difference ? [{ does: "lay", things, zeny: mine.zeny + rest }] : [];
}

/** What they show to a feeling; to any other, the same. */
const FEELINGS: ReadonlyMap<number, number> = new Map([
	// A heart, a big one, thanks, a sorry: smiles and an OK.
	[3, 18],
	[14, 3],
	[15, 33],
	[17, 33],
	// Questions, anger, tears, a call for help: a scratched head, sweat, a heart, a yes.
	[1, 20],
	[22, 20],
	[6, 4],
	[7, 4],
	[28, 3],
	[26, 24],
	// Kisses.
	[30, 19],
	[31, 19],
]);
/** Scissors, rock, paper. */
const HANDS = [10, 11, 12];
const THANKS = 15;

/** Whether they still answer in this minute, which counts as having done so. */
function mayAnswer({ bond, now }: Scene): boolean {
	const minute = Math.floor(now / MINUTE);
	if (bond.minute !== minute) Object.assign(bond, { minute, answers: 0 });
	bond.answers += 1;
	return bond.answers <= ANSWERS;
}

/** Who would leave nothing to the player only stands in the way. */
function strike({ foe, left, blow }: Happenings["attacked"]): Act | undefined {
	if (blow > HALF) return { does: "shield", foe };
	return left - blow >= HALF ? { does: "strike", foe, until: HALF } : undefined;
}

const HELPS: Record<Neighbour["helps"], (event: Happenings["attacked"], luck: number) => Act | undefined> = {
	strikes: strike,
	misses: (event, luck) => (luck < LUCKY ? strike(event) : { does: "miss", foe: event.foe }),
	shields: ({ foe }) => ({ does: "shield", foe }),
	heals: ({ player }) => (player < WOUNDED ? { does: "heal" } : undefined),
};

const happens: { [What in keyof Happenings]: (scene: Scene, event: Happenings[What]) => Act[] } = {
	asked(scene, { for: matter }) {
		const { declined } = scene.bond;
		if (!scene.who.choosy || declined.includes(matter)) return [{ does: "accept", matter }, ...begin(scene, matter)];
		declined.push(matter);
		return [{ does: "refuse", matter }, ...say(scene, "no")];
	},

	agreed(scene, { to }) {
		if (to !== "guild") return begin(scene, to);
		// Whoever has come into theirs was welcomed when they asked.
		remember(scene.bond, to);
		return [];
	},

	told(scene, { text, channel }) {
		const { who } = scene;
		if (!mayAnswer(scene)) return [];
		const cue = cueIn(text, who);
		const answer = say(scene, cue, channel);
		const matter = FAVOURS.find((favour) => favour === cue);
		if (!matter || (matter === "duel" && !who.duels)) return answer;
		// These two are agreed on face to face.
		const comes = matter === "trade" || matter === "family";
		return [...answer, ...(comes ? [COME] : []), { does: "ask", matter }];
	},

	shown(scene, { emotion }) {
		if (!mayAnswer(scene)) return [];
		const hand = HANDS[Math.floor(scene.chance() * HANDS.length)]!;
		return [{ does: "show", emotion: HANDS.includes(emotion) ? hand : (FEELINGS.get(emotion) ?? emotion) }];
	},

	passed(scene, { sayings }) {
		const { said } = scene.bond;
		if (!sayings.length || !mayRemark(scene, "passing")) return [];
		said.passing = (said.passing ?? 0) + 1;
		return [{ does: "say", channel: "near", text: sayings[(said.passing - 1) % sayings.length]! }];
	},

	table(scene, { mine, theirs, locked }) {
		const { who, bond } = scene;
		const unwanted = Object.keys(theirs.things).find((thing) => Object.hasOwn(who.never, thing));
		if (unwanted) return [{ does: "say", channel: "near", text: who.never[unwanted]! }, { does: "call off" }];
		const difference = surplus(scene, mine, theirs) + PRESENT - bond.given;
		// Money can be taken back, things can't.
		if (mine.zeny + difference < 0) return [...say(scene, "unfair"), { does: "call off" }];
		const isEmpty = ![mine, theirs].some(({ things, zeny }) => zeny || Object.keys(things).length);
		const words = isEmpty ? say(scene, difference ? "gives" : "waits for you") : [];
		return [
			...words,
			...even(scene, mine, difference),
			...(locked ? [{ does: "lock" } as const, { does: "commit" } as const] : []),
		];
	},

	traded(scene, { mine, theirs }) {
		scene.bond.given += Math.max(0, -surplus(scene, mine, theirs));
		remember(scene.bond, "trade");
		return [{ does: "show", emotion: THANKS }, ...say(scene, "traded")];
	},

	displayed(scene, { stall, wares }) {
		const { who, bond, worth, chance } = scene;
		const wanted = wares.flatMap(({ index, thing, amount, price }) => {
			const { buy, sell } = worth(thing);
			const given = Math.max(0, price - sell);
			const most = Math.min(amount, HANDFUL, given ? Math.floor((PRESENT - bond.given) / given) : HANDFUL);
			// Nobody pays more than in a shop.
			const isFair = price <= buy && most > 0 && !Object.hasOwn(who.never, thing);
			return isFair ? [{ index, amount: most, given: most * given }] : [];
		});
		const chosen = wanted[Math.floor(chance() * wanted.length)];
		if (!chosen) return [];
		const { index, amount, given } = chosen;
		bond.given += given;
		return [...comesOver(scene), { does: "buy", stall, index, amount }];
	},

	wanted(scene, { store, wishes }) {
		const { who, worth, chance } = scene;
		// Who collects things parts with none.
		if (who.store) return [];
		// What somebody never takes, they never have.
		const fair = wishes.filter(({ thing, price }) => price >= worth(thing).sell && !Object.hasOwn(who.never, thing));
		const chosen = fair[Math.floor(chance() * fair.length)];
		if (!chosen) return [];
		const { thing, amount } = chosen;
		return [...comesOver(scene), { does: "sell", store, thing, amount: Math.min(amount, HANDFUL) }];
	},

	dealt: (scene, { cue }) => say(scene, cue),

	attacked(scene, event) {
		const act = HELPS[scene.who.helps](event, scene.chance());
		if (!act) return [];
		remember(scene.bond, "fight");
		return [act, ...remark(scene, "helps")];
	},

	challenged(scene, { foe, left, own }) {
		if (!scene.who.duels || own < ENOUGH) return [{ does: "stop" }, ...remark(scene, "yields")];
		if (left < ENOUGH) return [{ does: "stop" }, ...remark(scene, "spares")];
		remember(scene.bond, "duel");
		return [{ does: "strike", foe, until: ENOUGH }, ...remark(scene, "duels")];
	},

	silence(scene) {
		const { bond } = scene;
		bond.silences += 1;
		if (bond.silences === 1) return [...say(scene, "stays"), { does: "sit" }];
		return bond.silences === 2 ? [...say(scene, "leaves"), { does: "go home" }] : [];
	},

	evening({ who, bond }, { minutes }) {
		if (bond.past.letter || minutes < who.letter.minutes) return [];
		remember(bond, "letter");
		return [{ does: "write" }];
	},
};

/** What a neighbour does about something, and what they remember from then on. */
export function react<What extends keyof Happenings>(
	who: Neighbour,
	before: Bond,
	what: What,
	event: Happenings[What],
	surroundings: Surroundings,
): { bond: Bond; deeds: Deed[] } {
	const bond = structuredClone(before);
	const day = Math.floor(surroundings.now / DAY);
	if (bond.day !== day) Object.assign(bond, { day, given: 0 });
	if (what !== "silence" && what !== "evening") bond.silences = 0;
	return { bond, deeds: inTurn(happens[what]({ ...surroundings, who, bond }, event), surroundings.chance) };
}
