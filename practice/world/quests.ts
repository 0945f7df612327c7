// How far a character has come with what people asked of it, and what the client's journal and marks tell of that.

import type { Items, Quest, Task } from "../../content/words/shapes";
import { isOffered, type Listener, marksFor, objectivesAfter } from "../../content/words/telling";
import { limits, rowBytes } from "../packets";
import type { Character, Item } from "../people";
import { earn } from "../rules/character";
import { breedNamed } from "../rules/creatures";
import { goodsNamed } from "../rules/items";
import { grow } from "../rules/levels";
import { levelOf } from "../rules/skills";
import { bagOf, pick } from "./bag";
import { exchange, type Trouble } from "./exchange";
import type { Feature } from "./features";
import { tellGrowth } from "./growth";
import type { World } from "./living-world";
import { distance } from "./place";
import { note } from "./speech";
import { tellMoney } from "./stats";
import { Creature, Person, type Player } from "./units";

/** A quest under way. */
interface Errand {
	id: number;
	/** The step last talked through, and how much of each of its tasks is done. */
	step: number;
	done: number[];
	/** When it began, and when it fails; on the wall clock. */
	since: number;
	until?: number;
	/** Put aside in the journal. */
	asleep?: true;
}

interface QuestLog {
	doing: Errand[];
	/** Quests by their numbers. */
	done: number[];
	/** Those for which the player was once too late. */
	late?: number[];
}

declare module "../people" {
	interface Character {
		quests?: QuestLog;
	}
}

declare module "./units" {
	interface Player {
		/** What the client's journal and its marks over people's heads say, and when to look whether it is still true. */
		told: {
			quests: Map<number, string>;
			marks: Map<number, { effect: number; color: number }>;
			next: number;
			/** How one begins; it is said once, not on each map. */
			ropes?: true;
		};
	}
}

export const logOf = (character: Character): QuestLog => {
	character.quests ??= { doing: [], done: [] };
	return character.quests;
};

const amountOf = (task: Task): number => ("count" in task ? task.count : "learn" in task ? task.level : 1);

const heldOf = (name: string, bag: Character["bag"]): number =>
	bag.reduce((sum, item) => sum + (item?.id === goodsNamed(name).id && !item.worn ? item.amount : 0), 0);

/** How much of a task is done: some is counted as it happens, the rest shows in what the character has and is. */
function progressOf(task: Task, counted: number, { bag, job, skills }: Character): number {
	if ("bring" in task) return heldOf(task.bring, bag);
	if ("wear" in task) return Number(bag.some((item) => item?.worn && item.id === goodsNamed(task.wear).id));
	if ("learn" in task) return levelOf({ job, skills, skillPoints: 0 }, task.learn);
	if ("choose" in task) return Number(job !== 0);
	return counted;
}

const tasksOf = (quest: Quest, { step }: Errand): readonly Task[] => quest.steps[step]?.tasks ?? [];

export const isLate = (world: World, { until }: Errand): boolean => until !== undefined && until < world.setting.date();

const isReady = (world: World, character: Character, quest: Quest, errand: Errand): boolean =>
	!isLate(world, errand) &&
	tasksOf(quest, errand).every((task, at) => progressOf(task, errand.done[at] ?? 0, character) >= amountOf(task));

/** The quests under way that still exist. */
export function errandsOf(world: World, character: Character): { quest: Quest; errand: Errand }[] {
	const { quests } = world.setting.words;
	return logOf(character).doing.flatMap((errand) => {
		const quest = quests.find(({ id }) => id === errand.id);
		return quest?.steps[errand.step] ? [{ quest, errand }] : [];
	});
}

export function listenerOf(world: World, { character }: Player): Listener {
	const { done } = logOf(character);
	return {
		level: character.baseLv,
		job: character.job,
		hour: new Date(world.setting.date()).getHours(),
		doing: new Map(
			errandsOf(world, character).map(({ quest, errand }) => [
				quest.title,
				{ step: errand.step, ready: isReady(world, character, quest, errand) },
			]),
		),
		done: new Set(world.setting.words.quests.flatMap(({ id, title }) => (done.includes(id) ? [title] : []))),
	};
}

export const offersOf = (world: World, player: Player, name: string): Quest[] => {
	const listener = listenerOf(world, player);
	return world.setting.words.quests.filter((quest) => quest.steps[0]!.with === name && isOffered(quest, listener));
};

/** Something happened that a task may have been waiting for. */
function countDeed(world: World, player: Player, fits: (task: Task) => boolean): void {
	for (const { quest, errand } of errandsOf(world, player.character))
		for (const [at, task] of tasksOf(quest, errand).entries()) {
			const counted = errand.done[at] ?? 0;
			if (!fits(task) || counted >= amountOf(task) || isLate(world, errand)) continue;
			errand.done[at] = counted + 1;
			world.setting.keep();
		}
}

export const hunted = (world: World, player: Player, creature: string): void =>
	countDeed(world, player, (task) => "hunt" in task && task.hunt === creature);

export const usedUp = (world: World, player: Player, item: string): void =>
	countDeed(world, player, (task) => "use" in task && task.use === item);

/** "5 Red Potion, Novice Guard, 100 zeny" */
export const inWords = (items: Items, zeny = 0): string =>
	[
		...Object.entries(items).map(([name, amount]) => (amount > 1 ? `${amount} ${name}` : name)),
		...(zeny ? [`${zeny} zeny`] : []),
	].join(", ");

export const madeOf = (items: Items): Item[] =>
	Object.entries(items).map(([name, amount]) => ({ id: goodsNamed(name).id, amount, worn: 0 }));

/** What got lost, or was eaten, of things that were given before. */
export interface Lost {
	items: Items;
	/** As much as a merchant asks: nobody lives on losing what was entrusted to them. */
	price: number;
}

function lostOf(given: Items, { bag }: Character): Lost {
	const missing = Object.entries(given).map(([name, amount]) => [name, amount - heldOf(name, bag)] as const);
	const lost = missing.filter(([, amount]) => amount > 0);
	const price = lost.reduce((sum, [name, amount]) => sum + goodsNamed(name).buy * amount, 0);
	return { items: Object.fromEntries(lost), price };
}

/** Whoever was too late and begins anew has had a step's things already. */
export const lostSince = ({ character }: Player, quest: Quest, step: number): Lost | undefined =>
	logOf(character).late?.includes(quest.id) ? lostOf(quest.steps[step]!.gives ?? {}, character) : undefined;

/** Makes true what a step's talk has promised, or says what lies in the way. */
export function takeStep(world: World, player: Player, quest: Quest, step: number): Trouble | undefined {
	const { character } = player;
	const log = logOf(character);
	const last = step === quest.steps.length - 1;
	const { gives = {}, tasks = [] } = quest.steps[step]!;
	const { items, price } = lostSince(player, quest, step) ?? { items: gives, price: 0 };
	const bag = bagOf(player);
	const things = (quest.steps[step - 1]?.tasks ?? []).flatMap((task) =>
		"bring" in task ? pick(player, goodsNamed(task.bring).id, task.count) : [],
	);
	const given = last ? { ...items, ...quest.reward.items } : items;
	const made = madeOf(given);
	const trouble = exchange(world, { from: bag, things, zeny: price }, { to: bag, made });
	if (trouble) return trouble;
	const before = log.doing.find(({ id }) => id === quest.id);
	log.doing = log.doing.filter((errand) => errand !== before);
	if (last) {
		const { exp, jobExp, zeny } = quest.reward;
		log.done.push(quest.id);
		earn(character, zeny);
		tellMoney(player);
		tellGrowth(world, player, grow(character, exp, jobExp));
		player.tell("questRemoved", { id: quest.id });
	} else {
		const now = world.setting.date();
		const { since = now, until = quest.minutes && now + quest.minutes * 60_000 } = before ?? {};
		const done = tasks.map(() => 0);
		const errand: Errand = { id: quest.id, step, done, since, ...(until ? { until } : {}) };
		log.doing.push(errand);
		const isFirst = !log.done.length && log.doing.length === 1;
		const where = isFirst ? " Baca di ACTION > Quest Log, atau taip /quest." : "";
		if (!before) note(player, `Quest baharu: ${quest.title}.${where}`);
		// Under the same number the client keeps the quest's pin.
		tellNew(player, quest, errand);
	}
	const gain = inWords(given, last ? quest.reward.zeny : 0);
	if (gain) note(player, `${quest.title}: ${gain}`);
	world.setting.keep();
	heed(world, player);
	return undefined;
}

/** What this person entrusted the player with and still waits for, as far as it got lost. */
export function lostOnTheWay(world: World, { character }: Player, name: string): Lost[] {
	return errandsOf(world, character).flatMap(({ quest, errand }) => {
		const { with: giver, gives = {} } = quest.steps[errand.step]!;
		const awaited = tasksOf(quest, errand).flatMap((task) =>
			giver === name && "bring" in task && gives[task.bring] ? [[task.bring, task.count] as const] : [],
		);
		const lost = lostOf(Object.fromEntries(awaited), character);
		return lost.price ? [lost] : [];
	});
}

export function replace(world: World, player: Player, { items, price }: Lost): Trouble | undefined {
	const bag = bagOf(player);
	return exchange(world, { from: bag, zeny: price }, { to: bag, made: madeOf(items) });
}

export function giveUp(world: World, player: Player, id: number): void {
	const log = logOf(player.character);
	log.doing = log.doing.filter((errand) => errand.id !== id);
	log.late = [...new Set([...(log.late ?? []), id])];
	player.tell("questRemoved", { id });
	world.setting.keep();
}

// --- The client's journal and the marks over people's heads ---

const HUNT_BY_LEVEL = 0;
const ROWS = 3;
const seconds = (time = 0): number => Math.floor(time / 1000);

const headOf = ({ id, since, until, asleep }: Errand) => ({
	id,
	state: Number(!asleep),
	startTime: seconds(since),
	expireTime: seconds(until),
});

function linesOf(quest: Quest, errand: Errand, character: Character) {
	const tasks = tasksOf(quest, errand);
	return objectivesAfter(quest, errand.step).map(({ name, total }, line) => {
		const task = tasks[line];
		return {
			huntId: quest.id * 10 + line,
			mobId: task && "hunt" in task ? (breedNamed.get(task.hunt)?.class ?? 0) : 0,
			total,
			current: task ? Math.min(total, progressOf(task, errand.done[line] ?? 0, character)) : 0,
			name,
		};
	});
}

const joined = (rows: readonly Uint8Array[]): Uint8Array => new Uint8Array(rows.flatMap((row) => [...row]));

function tellJournal(world: World, player: Player): void {
	const { character, told } = player;
	told.quests.clear();
	told.marks.clear();
	const errands = errandsOf(world, character);
	const rows = errands.flatMap(({ quest, errand }) => {
		const lines = linesOf(quest, errand, character);
		told.quests.set(quest.id, lines.map(({ current }) => current).join());
		return [
			rowBytes("QUEST_HEAD", { ...headOf(errand), objectives: lines.length }),
			...lines.map((line) => rowBytes("QUEST_OBJECTIVE", { ...line, type: HUNT_BY_LEVEL })),
		];
	});
	player.tell("questList", { count: errands.length, quests: joined(rows) });
}

function tellNew(player: Player, quest: Quest, errand: Errand): void {
	const lines = linesOf(quest, errand, player.character);
	const rows = lines.map(({ total: _, ...line }) => rowBytes("NEW_QUEST_OBJECTIVE", { ...line, type: HUNT_BY_LEVEL }));
	player.tell("questAdded", { ...headOf(errand), objectives: Math.min(ROWS, lines.length), rows: joined(rows) });
	player.told.quests.delete(quest.id);
}

/** What has come further since then, and where to go once nothing is left to do. */
function noteProgress(
	world: World,
	player: Player,
	quest: Quest,
	errand: Errand,
	lines: ReturnType<typeof linesOf>,
	before: readonly number[],
): void {
	for (const [at, { name, current, total }] of lines.entries())
		if (current > (before[at] ?? 0))
			note(player, `${quest.title}: ${name}${total > 1 ? ` ${current} / ${total}` : ""}`);
	const next = quest.steps[errand.step + 1];
	if (next && isReady(world, player.character, quest, errand))
		note(player, `${quest.title}: selesai, jumpa ${next.with}`);
}

function tellProgress(world: World, player: Player): void {
	const rows = errandsOf(world, player.character).flatMap(({ quest, errand }) => {
		const lines = linesOf(quest, errand, player.character);
		const now = lines.map(({ current }) => current).join();
		const before = player.told.quests.get(quest.id);
		if (before === now) return [];
		player.told.quests.set(quest.id, now);
		if (before !== undefined) noteProgress(world, player, quest, errand, lines, before.split(",").map(Number));
		return lines.map(({ huntId, total, current }) => ({ questId: quest.id, huntId, total, current }));
	});
	if (rows.length) player.tell("questProgress", { count: rows.length, rows });
}

function tellMarks(world: World, player: Player): void {
	const marks = marksFor(world.setting.words.quests, listenerOf(world, player));
	const { told, place } = player;
	const none = { effect: limits.questMarkerNone!, color: 0 };
	for (const unit of place.units.values()) {
		if (!(unit instanceof Person)) continue;
		const { id, x, y, about } = unit;
		const mark = marks.get(about.name) ?? none;
		const before = told.marks.get(id) ?? none;
		if (before.effect === mark.effect && before.color === mark.color) continue;
		told.marks.set(id, mark);
		player.tell("questMarker", { id, x, y, ...mark });
	}
}

const HEED = 500;

/** Looks whether something has come about that nobody counts: a place reached, a thing put on, time run out. */
export function heed(world: World, player: Player, now = Number.POSITIVE_INFINITY): void {
	if (player.told.next > now) return;
	player.told.next = world.now + HEED;
	countDeed(world, player, (task) => {
		if (!("visit" in task) || task.visit !== player.place.map) return false;
		const [x, y] = task.at;
		return distance(player, { x, y }) <= task.within;
	});
	tellProgress(world, player);
	tellMarks(world, player);
}

/** Puts a quest aside in the journal, or takes it up again. */
function setAside(world: World, player: Player, id: number, active: boolean): void {
	const errand = logOf(player.character).doing.find((one) => one.id === id);
	if (!errand) return;
	if (active) delete errand.asleep;
	else errand.asleep = true;
	world.setting.keep();
	player.tell("questState", { id, state: Number(active) });
}

/** Whoever still stands there after so long may have never played such a game. */
const LOST_FOR = 12_000;

function showTheRopes(world: World, player: Player): void {
	const isNew = (): boolean => {
		const { doing, done } = logOf(player.character);
		return player.character.baseLv === 1 && !doing.length && !done.length;
	};
	if (player.told.ropes || !isNew()) return;
	player.told.ropes = true;
	world.later(LOST_FOR, () => {
		if (player.present && isNew())
			note(player, "Tekan orang yang bertanda ! untuk bercakap, dan tekan tanah untuk berjalan.");
	});
}

export const quests: Feature = {
	answers: {
		questStateAck: (world, player, { id, active }) => setAside(world, player, id, active === 1),
	},
	begins(_, player) {
		player.told = { quests: new Map(), marks: new Map(), next: 0 };
	},
	arrives(world, player) {
		tellJournal(world, player);
		showTheRopes(world, player);
	},
	// A client forgets the marks of whoever it loses sight of.
	lost({ told }, { id }) {
		if (told.marks.delete(id)) told.next = 0;
	},
	falls(world, unit, by) {
		if (by && unit instanceof Creature) hunted(world, by, unit.breed.name);
	},
	used: (world, player, { name }) => usedUp(world, player, name),
	beat: heed,
};
