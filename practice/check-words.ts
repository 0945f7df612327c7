// Proves that what people, quests and things say can be read and played: every name exists, every text fits its place on
// the screen, and every quest can be walked, fought and paid for. `npx tsx practice/check-words.ts` prints what is wrong,
// and how the quests weigh; the tests want nothing to be wrong.

import { readFileSync } from "node:fs";
import type { Quest, Task, Voice, When, Words } from "../content/words/shapes";
import { isOffered, type Listener, marksFor, objectivesAfter, sayingsFor } from "../content/words/telling";
import { ITEM_WORDS } from "../content/words/things";
import { fontAdvances } from "../src/data/font-advances";
import notes from "../src/data/made/quest-notes";
import { textWidth, wrapText } from "../src/kit/text-layout";
import type { CellGrid } from "../src/maps/collision-grid";
import { type Fighter, playerFighter, usualBlow } from "./rules/battle";
import { START } from "./rules/character";
import { breedFighter, breedNamed } from "./rules/creatures";
import { goodsNumbered } from "./rules/items";
import { baseExpAt, type Growing, grow, jobExpAt, maxHp, raiseStat } from "./rules/levels";
import { SKILLS, skillKeyed } from "./rules/skills";
import { useOf } from "./rules/uses";
import { describedWorld, groundOf } from "./world/place";

// Has to stand before the checks below, which measure texts while this module loads.
globalThis.HV_FONT_ADVANCES = fontAdvances;

const maps = describedWorld()!;
const words: Words = JSON.parse(readFileSync(new URL("../assets/hv/words.json", import.meta.url), "utf8"));
const { voices, wares, quests } = words;
const titles = new Set(quests.map(({ title }) => title));
const items = [...goodsNumbered.values()];
/**
 * A later entry of a Map replaces an earlier one with the same key. Reversed, the first item of
 * goodsNumbered with a name is the one that stays.
 */
const itemNamed = new Map([...items].reverse().map((item) => [item.name, item]));

/**
 * Filled while this module loads, so whoever imports it gets the finished list.
 */
export const faults: string[] = [];
/**
 * Notes a fault and goes on, so that one run tells everything. It doesn't narrow types or stop the
 * caller, who still has to cope with what is missing.
 */
const expect = (holds: unknown, fault: string): void => {
	if (!holds) faults.push(fault);
};

interface Spot {
	map: string;
	x: number;
	y: number;
}
/**
 * Keyed by name alone: of two people with the same name only the last would stay.
 */
const people = new Map(
	Object.entries(maps).flatMap(([map, about]) =>
		about.people.map(({ name, role, at: [x, y] }) => [name, { role, map, x, y }] as const),
	),
);

// --- Widths, in the sizes of the client's windows ---

const SIZE = 27;
const lines = (text: string, width: number): number => wrapText(text, width, SIZE).length;

const COLOUR = /\^[0-9a-f]{6}/gi;
/**
 * What each gap is measured with. A gap that isn't listed keeps its braces, and fitsPanel then
 * reports a mark that is left over.
 */
const LONGEST: Record<string, string> = { "{job}": "Swordman", "{number}": "20", "{answer}": "M".repeat(24) };
const shown = (text: string): string => text.replace(COLOUR, "").replace(/\{\w+\}/g, (gap) => LONGEST[gap] ?? gap);

/** Above a menu the panel has six lines, and the speaker's name takes the first. */
function fitsPanel(who: string, text: string): void {
	expect(text && text === text.trim(), `${who}: empty, or with blanks about it: "${text}"`);
	expect(!/[*{}]/.test(shown(text)), `${who}: a mark is left over: ${text}`);
	expect(lines(shown(text), 956) <= 5, `${who} talks too long: ${text}`);
}
function fitsButton(who: string, text: string): void {
	expect(!text.includes(":"), `${who}: a colon splits the choice: ${text}`);
	expect(textWidth(text, SIZE) <= 860, `${who}: too wide for a button: ${text}`);
}

// --- Townsfolk ---

/** Somebody to whom a saying fits. */
const someoneFor = ({ from, below, jobs, hours, during, after }: When): Listener => ({
	level: from ?? (below ? below - 1 : 30),
	job: jobs?.[0] ?? 0,
	hour: hours?.[0] ?? 12,
	doing: new Map(during ? [[during, { step: 0, ready: false }]] : []),
	done: new Set(after ? [after] : []),
});

function checkVoice(name: string, voice: Voice): void {
	const role = people.get(name)?.role;
	expect(role, `Nobody is called ${name}`);
	// Any role but talk and guard is also the name of the field in the voice that holds the lines
	// for it.
	if (role && role !== "talk" && role !== "guard") expect(voice[role], `${name} has no lines for the service`);
	const { storage, shop, healer, guide, numbers, lists, asks = [], riddles = [] } = voice;
	for (const service of [storage, shop, healer, guide, numbers, lists])
		for (const text of Object.values(service ?? {})) fitsPanel(name, text);
	for (const saying of voice.sayings) {
		fitsPanel(name, typeof saying === "string" ? saying : saying.says);
		if (typeof saying === "string") continue;
		for (const title of [saying.during, saying.after])
			expect(!title || titles.has(title), `${name}: no quest ${title}`);
		// Looks for lines that nobody could ever hear. The listener is made from the saying's own
		// conditions: with below 20 and no from, someoneFor gives level 19.
		expect(sayingsFor(voice, someoneFor(saying)).includes(saying.says), `${name} never says: ${saying.says}`);
	}
	// Without conditions the listener has level 30, job 0 and hour 12, and no quests; even this
	// one must find two lines.
	expect(sayingsFor(voice, someoneFor({})).length >= 2, `${name} repeats the same line`);
	// Riddles are turned into the shape of asks: the first right answer is measured as a button
	// and the riddle's question as a text of the panel.
	for (const [question, answer] of [...asks, ...riddles.map(({ asks, answers }) => [answers[0], asks] as const)]) {
		fitsButton(name, question);
		fitsPanel(name, answer);
	}
}

for (const [name, { role }] of people) {
	expect(voices[name], `${name} has nothing to say`);
	expect(role !== "shop" || wares[name], `${name} has nothing to sell`);
}
for (const [name, goods] of Object.entries(wares))
	for (const ware of goods) expect(people.has(name) && itemNamed.has(ware), `${name} can't sell ${ware}`);
for (const [name, voice] of Object.entries(voices)) checkVoice(name, voice);

// --- The ways of the world. All maps' cells stand in one row, so that a way may lead through warps. ---

const grounds = new Map<string, { ground: CellGrid; first: number }>();
/**
 * Counts up to the size of the whole world. Each map starts where the one before it ended: after
 * maps of 100 and 200 cells the third has first = 300.
 */
let cells = 0;
for (const [map, about] of Object.entries(maps)) {
	const ground = groundOf(map, about);
	grounds.set(map, { ground, first: cells });
	cells += ground.width * ground.height;
}
/**
 * All three begin with zeros, which mean closed and leading nowhere. Cell 0 can serve as "no warp"
 * because it is a corner of the first map, and corners are never opened.
 */
const open = new Uint8Array(cells);
const widths = new Uint16Array(cells);
const leadsTo = new Int32Array(cells);
/**
 * Rows follow one another, so x has to lie within the map's width: one beyond it would give a cell
 * of the next row.
 */
const cellAt = ({ map, x, y }: Spot): number => grounds.get(map)!.first + y * grounds.get(map)!.ground.width + x;

for (const [map, { ground }] of grounds) {
	// The outermost cells stay closed. That is why stepsFrom needs no test for edges: a step to
	// the side can't slip into the next row, nor one up or down into the neighbouring map.
	for (let y = 1; y < ground.height - 1; y++)
		for (let x = 1; x < ground.width - 1; x++) {
			open[cellAt({ map, x, y })] = Number(ground.isCellWalkable(x, y));
			widths[cellAt({ map, x, y })] = ground.width;
		}
	// A warp reaches its span to both sides, so spanX 1 and spanY 1 make 3 by 3 cells, which all
	// lead to the same target.
	for (const { x, y, spanX, spanY, targetMap, targetX, targetY } of maps[map]!.warps)
		for (let dx = -spanX; dx <= spanX; dx++)
			for (let dy = -spanY; dy <= spanY; dy++)
				if (x + dx > 0 && y + dy > 0)
					leadsTo[cellAt({ map, x: x + dx, y: y + dy })] = cellAt({ map: targetMap, x: targetX, y: targetY });
}

/** For every cell how many steps it is away, counted from 1; 0 where no way leads. */
function stepsFrom(start: number): Int32Array {
	// A breadth-first search with row as its queue. Cells leave it in the order of their distance,
	// so the first number a cell gets is its smallest. No cell enters twice, so the queue never
	// outgrows the world.
	const steps = new Int32Array(cells);
	const row = new Int32Array(cells);
	let last = 0;
	const reach = (cell: number, step: number): void => {
		if (!open[cell] || steps[cell]) return;
		steps[cell] = step;
		row[last++] = cell;
	};
	reach(start, 1);
	for (let next = 0; next < last; next++) {
		const cell = row[next]!;
		const step = steps[cell]! + 1;
		// Whoever steps on a warp is carried off, so its neighbours aren't reached from here. The
		// jump counts as one step, and a closed target ends the way.
		if (leadsTo[cell]) {
			reach(leadsTo[cell], step);
			continue;
		}
		const up = widths[cell]!;
		// Side -1 covers left and up, side 1 right and down; the inner loop adds the two diagonals
		// of that side.
		for (const side of [-1, 1]) {
			reach(cell + side, step);
			reach(cell + side * up, step);
			// A diagonal step needs both cells beside it open, so that no way cuts a corner.
			for (const rise of [-up, up]) if (open[cell + side] && open[cell + rise]) reach(cell + side + rise, step);
		}
	}
	return steps;
}

/**
 * One search covers all maps, so its result is kept for each starting cell and serves every goal
 * asked for from there.
 */
const known = new Map<number, Int32Array>();
/** Steps from a spot to the nearest cell about another one. */
function wayBetween(from: Spot, to: Spot, within: number): number {
	// From a closed cell the search would reach nothing, so it begins at a walkable one nearby if
	// there is any.
	const near = grounds.get(from.map)!.ground.findNearestWalkableCell(from.x, from.y, 20);
	const start = cellAt(near ? { map: from.map, x: near.gx, y: near.gy } : from);
	const steps = known.get(start) ?? stepsFrom(start);
	known.set(start, steps);
	// Stays infinite when no cell about the goal can be reached, which callers test with
	// Number.isFinite. As steps count from 1, someone who is already there gets 1 and not 0.
	let nearest = Number.POSITIVE_INFINITY;
	for (let x = to.x - within; x <= to.x + within; x++)
		for (let y = to.y - within; y <= to.y + within; y++) {
			const { width, height } = grounds.get(to.map)!.ground;
			// Cells outside the map count like those no way leads to: both give 0 and are passed
			// over.
			const away = x > 0 && y > 0 && x < width && y < height ? steps[cellAt({ map: to.map, x, y })] : 0;
			if (away) nearest = Math.min(nearest, away);
		}
	return nearest;
}

const TALKING = 3;
for (const [name, spot] of people) expect(Number.isFinite(wayBetween(START, spot, TALKING)), `No way leads to ${name}`);

// --- Fights: a fighter of some level, with what the shops sell ---

const SWORD = 25;
const CLOTHES = 5;
const SWORDMAN = 1;
/** Every third blow is a Bash, half learned. */
const powerAt = (level: number): number => (level < 10 ? 1 : 1 + 0.1 * Math.min(10, level / 3));

function fighterAt(level: number): { fighter: Fighter; hp: number } {
	const stats = { str: 9, agi: 5, vit: 5, int: 1, dex: 5, luk: 5 };
	const levels = { baseLv: 1, jobLv: 1, baseExp: 0, jobExp: 0 };
	const one: Growing = { ...levels, job: SWORDMAN, statusPoints: 0, skillPoints: 0, stats };
	// Gives grow the experience of one level at a time. The loop counts on grow to raise baseLv,
	// or it wouldn't end.
	while (one.baseLv < level) grow(one, baseExpAt(one.baseLv), 0);
	const order = ["str", "agi", "str", "vit", "dex"] as const;
	// With map every stat of the order is tried in each round, where some alone would stop at the
	// first that rises. Strength stands there twice and so gets two tries. A round in which
	// nothing rises ends the loop.
	while (order.map((stat) => raiseStat(one, stat)).some(Boolean));
	// stats is the very object that one holds, so what was raised in place above counts here.
	// Below level 10 the hit points are those of job 0, just as powerAt gives no Bash yet.
	return {
		fighter: playerFighter(stats, level, SWORD, CLOTHES),
		hp: maxHp(level < 10 ? 0 : SWORDMAN, level, stats.vit),
	};
}

const isCard = (id: number): boolean => items.find((item) => item.id === id)?.type === "card";
const priceOf = (id: number): number => items.find((item) => item.id === id)?.sell ?? 0;

function fightWith(creature: string, level: number) {
	const breed = breedNamed.get(creature)!;
	const { fighter, hp } = fighterAt(level);
	const foe = breedFighter(breed);
	// Only whole blows count: 100 hit points at 30 a blow take 4, which at a rhythm of 800 are 3.2
	// seconds.
	const seconds = (Math.ceil(breed.hp / usualBlow(fighter, foe, powerAt(level))) * fighter.rhythm) / 1000;
	// The creature strikes in its own rhythm for as long as the fight lasts. Parts of a blow stay
	// in, since this is an average.
	const lost = (seconds / (breed.rhythm / 1000)) * usualBlow(foe, fighter);
	// What one kill brings on average: a thing that sells for 50 with a chance of 0.1 adds 5.
	// Cards count for nothing, and so does an item without a price.
	const loot = breed.drops.reduce((sum, [id, chance]) => sum + (isCard(id) ? 0 : priceOf(id) * chance), 0);
	return { seconds, lost, hp, loot, exp: breed.exp };
}

/** Where every creature lives. */
const homes = new Map<string, Spot[]>();
// A herd without a place of its own is looked for at the map's arrival.
for (const [map, { herds, arrival }] of Object.entries(maps))
	for (const { creature, at: [x, y] = arrival } of herds)
		homes.set(creature, [...(homes.get(creature) ?? []), { map, x, y }]);

// --- Quests ---

/** Seconds for a cell, and from one creature to the next with what it left. */
const WALK = 0.15;
const SEEK = 5;
/** What a point of strength costs in Red Potions; half of what is lost comes back by sitting down. */
const CURE = 50 / 55 / 2;

/** What a quest takes and brings besides its reward. */
const weight = { walked: 0, fought: 0, kills: 0, exp: 0, loot: 0, cures: 0 };

/**
 * Adds a whole hunt to the shared weight and returns the herd's place, from which the next way is
 * measured.
 */
function hunt({ title, level }: Quest, creature: string, kills: number, from: Spot): Spot {
	const ways = (homes.get(creature) ?? []).map((spot) => ({ spot, steps: wayBetween(from, spot, 12) }));
	const [nearest] = ways.sort((one, other) => one.steps - other.steps);
	expect(nearest && breedNamed.has(creature), `${title}: no ${creature} lives anywhere`);
	if (!nearest) return from;
	const { seconds, lost, hp, loot, exp } = fightWith(creature, level);
	// One fight may take less than 95 in 100 of the hit points: of 400, the loss must stay below
	// 380. Every fight starts with all of them; what the fights cost together goes into cures.
	expect(lost < hp * 0.95, `${title}: at level ${level} a ${creature} takes ${Math.round(lost)} of ${hp}`);
	// The way to the herd counts once; from kill to kill SEEK is added instead.
	weight.walked += nearest.steps;
	weight.fought += kills * (seconds + SEEK);
	weight.kills += kills;
	weight.exp += kills * exp;
	weight.loot += kills * loot;
	// Ten kills that take 11 points each lose 110, which adds 50.
	weight.cures += kills * lost * CURE;
	return nearest.spot;
}

/** Does a task as a player would, and tells where one stands then. */
function perform(quest: Quest, task: Task, from: Spot, bag: Map<string, number>): Spot {
	const { title } = quest;
	const holds = (name: string, count = 1): boolean => (bag.get(name) ?? 0) >= count;
	if ("hunt" in task) return hunt(quest, task.hunt, task.count, from);
	if ("bring" in task) {
		// What the bag holds counts first: of 10 wanted with 4 there, 6 are missing. The task then
		// empties that entry, even if it held more than was asked for.
		const missing = task.count - (bag.get(task.bring) ?? 0);
		bag.delete(task.bring);
		if (missing <= 0) return from;
		const id = itemNamed.get(task.bring)?.id;
		const sources = [...homes.keys()].flatMap((creature) =>
			breedNamed.get(creature)!.drops.flatMap(([item, chance]) => (item === id ? [{ creature, chance }] : [])),
		);
		// The best chance decides, however far away the creature lives; hunt then picks the
		// nearest of its herds.
		const [best] = sources.sort((one, other) => other.chance - one.chance);
		expect(best, `${title}: nobody leaves ${task.bring}`);
		// Kills needed on average, rounded up: 6 missing things at a chance of 0.25 take 24.
		return best ? hunt(quest, best.creature, Math.ceil(missing / best.chance), from) : from;
	}
	if ("visit" in task) {
		const spot = { map: task.visit, x: task.at[0], y: task.at[1] };
		const steps = wayBetween(from, spot, task.within);
		expect(Number.isFinite(steps), `${title}: no way leads to ${task.as}`);
		weight.walked += steps;
		return spot;
	}
	if ("use" in task)
		expect(holds(task.use, task.count) && useOf(itemNamed.get(task.use)), `${title}: no ${task.use} to use`);
	if ("wear" in task)
		expect(holds(task.wear) && itemNamed.get(task.wear)!.location, `${title}: no ${task.wear} to wear`);
	if ("learn" in task) expect((skillKeyed.get(task.learn)?.top ?? 0) >= task.level, `${title}: no skill ${task.learn}`);
	// Using, wearing and learning need no way, so one stays where one was.
	return from;
}

/** As the client's journal cleans a text. */
const cleaned = (text: string): string => text.replace(/<INFO>.*?<\/INFO>/g, "").replace(/<[^>]+>/g, "");

function checkTexts({ id, title, steps, minutes, late }: Quest): void {
	// Each quest needs a note under its id: without one, reading the summary below throws and ends
	// the whole run.
	const note = (notes as { quests: Record<number, { summary: string; description: string }> }).quests[id]!;
	expect(textWidth(title, SIZE) <= 466, `${title}: cut in the tracker`);
	expect(textWidth(note.summary, SIZE) <= 980, `${title}: the summary takes two lines`);
	expect(
		lines(`${note.summary}\n\n${cleaned(note.description)}`, 980) <= 11,
		`${title}: the journal needs a second page`,
	);
	// Both or neither.
	expect(!minutes === !late, `${title}: a limit needs words for being late`);
	if (late) fitsPanel(title, late);
	for (const [number, { says, writes, answers = [], tasks = [], meanwhile }] of steps.entries()) {
		const last = number === steps.length - 1;
		for (const page of [...says, ...(meanwhile ? [meanwhile] : [])]) fitsPanel(title, page);
		for (const reply of writes ? [writes.reply, writes.wrong] : []) if (reply) fitsPanel(title, reply);
		// The right and the wrong reply come as a pair, and a step asks for either a written
		// answer or a choice, never both.
		expect(!writes?.right === !writes?.wrong && !(writes && answers.length), `${title}: an unclear question`);
		for (const [answer, reply] of answers) {
			fitsButton(title, answer);
			fitsPanel(title, reply);
		}
		// Number is 0 at the first step, which must offer exactly two answers.
		expect(number || answers.length === 2, `${title}: one can't refuse`);
		expect(answers.length <= 3 && tasks.length <= 3, `${title}: more than three choices or tasks`);
		// Each step before the last needs words for the meantime; the last has neither these nor
		// tasks.
		expect(last === !meanwhile && !(last && tasks.length), `${title}: step ${number + 1} ends wrongly`);
		// The cast hands over nothing but the steps, so objectivesAfter must not need another
		// field of the quest.
		const log = objectivesAfter({ steps } as Quest, number);
		// Measured with the task done, when the first number has as many digits as the total:
		// "Grub: 10 / 10".
		const rows = log.map(({ name, total }) => `${name}: ${total} / ${total}`);
		expect(last || log.length, `${title}: the log is empty after step ${number + 1}`);
		// Counts bytes and not letters: an é takes two in UTF-8.
		for (const { name } of log) expect(Buffer.byteLength(name) <= 23, `${title}: too long for the wire: ${name}`);
		for (const row of rows) expect(textWidth(row, SIZE) <= 466, `${title}: cut in the tracker: ${row}`);
		expect(textWidth(rows.join(" · "), SIZE) <= 980, `${title}: cut in the list: ${rows}`);
	}
}

function play(quest: Quest): object {
	const { title, steps, reward, level, minutes } = quest;
	// hunt and perform add to this one object, so it has to be emptied before each quest, and its
	// numbers must be read before the next play.
	Object.assign(weight, { walked: 0, fought: 0, kills: 0, exp: 0, loot: 0, cures: 0 });
	const bag = new Map<string, number>();
	// One starts beside the first person, so the way there from elsewhere isn't part of the quest.
	let spot: Spot = people.get(steps[0]!.with) ?? START;
	for (const { with: name, gives = {}, tasks = [] } of steps) {
		const person = people.get(name);
		expect(person, `${title}: nobody is called ${name}`);
		if (!person) continue;
		weight.walked += wayBetween(spot, person, TALKING);
		spot = person;
		// Gifts go into the bag before the tasks are done, because use and wear look for them
		// there and bring subtracts them.
		for (const [item, count] of Object.entries(gives)) bag.set(item, (bag.get(item) ?? 0) + count);
		for (const task of tasks) spot = perform(quest, task, spot, bag);
	}
	const things = Object.entries(reward.items ?? {});
	for (const item of [...steps.flatMap(({ gives = {} }) => Object.keys(gives)), ...things.map(([name]) => name)])
		expect(itemNamed.has(item), `${title}: no item ${item}`);

	// 400 steps at 0.15 seconds make one minute; the fights are already in seconds.
	const took = (weight.walked * WALK + weight.fought) / 60;
	// The limit has to leave half as much time again: 8 minutes of play need at least 12.
	if (minutes) expect(took * 1.5 <= minutes, `${title}: ${minutes} minutes are too few for ${took.toFixed(1)}`);
	const pay = reward.zeny + things.reduce((sum, [name, count]) => sum + (itemNamed.get(name)?.sell ?? 0) * count, 0);
	const { cures, loot } = weight;
	// Nobody may lose money by a quest: what the creatures leave and the reward, with its things
	// at their selling price, must pay for the potions.
	expect(loot + pay >= cures, `${title}: potions cost ${Math.round(cures)}, it brings ${Math.round(loot + pay)}`);
	const share = (exp: number, whole: number): string => `${Math.round((exp / whole) * 100)}%`;
	return {
		title,
		level,
		minutes: Number(took.toFixed(1)),
		kills: weight.kills,
		"exp of fights": Math.round(weight.exp),
		reward: reward.exp,
		"of the level": share(reward.exp, baseExpAt(level)),
		"of the job level": share(reward.jobExp, jobExpAt(level)),
		loot: Math.round(loot),
		pay,
		potions: Math.round(cures),
	};
}

// Notes are found by id, but titles, doing and done go by the title, so both must be unique. A
// repeated one makes its set smaller than the list.
expect(
	new Set(quests.map(({ id }) => id)).size === titles.size && titles.size === quests.length,
	"Two quests share a name",
);
for (const quest of quests) checkTexts(quest);
/**
 * Runs under the tests, too, since play notes faults besides making its row.
 */
const table = quests.map(play);

/** Someone who takes on whatever is offered comes to the end of every quest, always led by a mark. */
const doing = new Map<string, { step: number; ready: boolean }>();
const done = new Set<string>();
for (let level = 1; level <= 40; level++) {
	// Holds the same doing and done as outside, so each change below counts for the next question
	// at once.
	const someone: Listener = { level, job: 0, hour: 12, doing, done };
	// Asks again after every quest, since an ended one may open another at the same level. The
	// loop ends only because isOffered turns down what is in done.
	for (let quest: Quest | undefined; (quest = quests.find((one) => isOffered(one, someone))); done.add(quest.title)) {
		for (const [step, { with: person }] of quest.steps.entries()) {
			// Looked at before the step is entered: at first the quest is only on offer, later the
			// step before it stands ready.
			expect(marksFor(quests, someone).has(person), `${quest.title}: no mark over ${person}`);
			doing.set(quest.title, { step, ready: true });
		}
		doing.delete(quest.title);
	}
}
// Whatever job 0 isn't offered at hour 12 up to level 40 is named here.
for (const title of titles) expect(done.has(title), `${title} is never offered`);

// --- Things and skills ---

for (const [id, text] of Object.entries(ITEM_WORDS)) expect(lines(text, 556) <= 2, `${id}: cut in the bag: ${text}`);
for (const { key } of SKILLS) expect(words.skills[key], `Nothing is told of ${key}`);
for (const [key, text] of Object.entries(words.skills))
	expect(lines(text, 616) <= 3, `${key}: cut on the card: ${text}`);

// Prints only when started as a program of this name; an import just fills the list.
if (process.argv[1]?.includes("check-words")) {
	console.table(table);
	for (const fault of faults) console.log(`✗ ${fault}`);
	console.log(`${people.size} people, ${quests.length} quests, ${items.length} items: ${faults.length} faults`);
	// Setting the code instead of calling exit lets the printed lines get out before the process
	// ends.
	process.exitCode = Number(faults.length > 0);
}
