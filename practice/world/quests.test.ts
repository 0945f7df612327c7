// Every quest of the written world is talked and worked through to its end, on its own maps.

import { expect, it } from "vitest";
import type { Quest, Task } from "../../content/words/shapes";
import { serverPacket, type Values } from "../packets";
import { nobody } from "../people";
import { newCharacter } from "../rules/character";
import { goodsNamed } from "../rules/items";
import { receive } from "./bag";
import { World } from "./living-world";
import { describedWorld, groundOf, writtenWords } from "./place";
import { heed, hunted, logOf, usedUp } from "./quests";
import { meet } from "./townsfolk";
import { Person, type Player } from "./units";

/**
 * Plays each written quest in one shared world, without a network and with chance and time held
 * fixed. A new character of the quest's level enters with the other quests marked as done. For
 * each step the talk is run by hand, its tasks are brought about by the shortest way, and heed
 * reports them. The notes gathered from ownChat and the quest log are checked at the end.
 */
const maps = describedWorld()!;
const words = writtenWords();
const world = new World({
	people: nobody(),
	maps,
	words,
	ground: groundOf,
	chance: () => 0.5,
	clock: () => 1000,
	// The date stands still, so a quest with a time limit can't get late: its end lies ahead of a
	// now that never moves.
	date: () => Date.UTC(2027, 0, 1, 12),
	keep() {},
});

function go(player: Player, map: string, [x, y]: readonly [number, number]): void {
	world.send(player, { map, x, y });
	world.arrive(player);
}

/** Goes to someone and says yes to everything that has to do with the quest. */
function talkTo(player: Player, name: string, { title }: Quest): void {
	const [map, about] = Object.entries(maps).find(([, { people }]) => people.some((one) => one.name === name))!;
	go(player, map, about.people.find((one) => one.name === name)!.at);
	const isHim = (unit: object): unit is Person => unit instanceof Person && unit.about.name === name;
	const talk = meet({ world, player, person: [...player.place.units.values()].find(isHim)! });
	// The first next starts the talk, and its argument is dropped. After that the name of each
	// packet told picks the answer; a packet without one gets undefined.
	for (let step = talk.next(undefined); !step.done; ) {
		// Menu choices count from 1. A title at index 2 gives 3; where it isn't on the menu, -1 +
		// 1 makes 0 and the first choice is taken instead.
		const { tell, text = "" } = step.value;
		// The one question with a right answer asks how many stones there are.
		const answers: Record<string, string | number> = {
			dialogMenu: Math.max(1, text.split(":").indexOf(title) + 1),
			dialogNumber: 9,
			dialogText: "Pelita",
		};
		step = talk.next(answers[tell]);
	}
}

function perform(player: Player, task: Task): void {
	const { character } = player;
	const times = (count: number, act: () => void) => Array.from({ length: count }, act);
	if ("hunt" in task) times(task.count, () => hunted(world, player, task.hunt));
	else if ("use" in task) times(task.count, () => usedUp(world, player, task.use));
	else if ("visit" in task) {
		go(player, task.visit, task.at);
		// Without a time heed looks at once and doesn't wait for told.next.
		heed(world, player);
	} else if ("learn" in task) character.skills.push([task.learn, task.level]);
	else if ("choose" in task) character.job = 1;
	else if ("wear" in task) character.bag.find((item) => item?.id === goodsNamed(task.wear).id)!.worn = 256;
	else if (!character.bag.some((item) => item?.id === goodsNamed(task.bring).id))
		receive(world, player, { id: goodsNamed(task.bring).id, amount: task.count, worn: 0 });
}

it.each(words.quests.map((quest) => [quest.title, quest] as const))("%s", (title, quest) => {
	const stats = { str: 5, agi: 5, vit: 5, int: 5, dex: 5, luk: 5 };
	const character = newCharacter(quest.id, { name: title, sex: "M", hairStyle: 1, hairColor: 0, stats });
	character.baseLv = quest.level;
	// logOf hangs the log on the character, so this is the very object that takeStep changes and
	// the last check reads.
	const log = logOf(character);
	log.done = words.quests.map(({ id }) => id).filter((id) => id !== quest.id);
	const account = { id: quest.id, name: "", email: "", password: { salt: "", hash: "" }, slots: [], storage: [] };
	const notes: string[] = [];
	const tell = (name: string, values?: Values): void => {
		// Whatever the wire wouldn't carry is a fault.
		serverPacket(name, values);
		if (name === "ownChat") notes.push(String(values!.text));
	};
	const player = world.enter(account, character, tell, () => {});
	world.arrive(player);
	for (const { with: name, tasks = [] } of quest.steps) {
		talkTo(player, name, quest);
		for (const task of tasks) perform(player, task);
		// A hunt has only been counted so far, and the note comes from here: five kills in a row
		// give one note, 5 / 5.
		heed(world, player);
	}
	const { zeny, items = {} } = quest.reward;
	// inWords puts money after the things, so the last note ends in zeny, or else in the last
	// thing's name.
	const gain = zeny ? `${zeny} zeny` : Object.keys(items).at(-1)!;
	expect(notes.at(-1)).toMatch(new RegExp(`^${title}: .*${gain}$`));
	const hunts = quest.steps.flatMap(({ tasks = [] }) => tasks.flatMap((task) => ("hunt" in task ? [task] : [])));
	for (const { hunt, count } of hunts) expect(notes.join()).toContain(`${hunt} ${count} / ${count}`);
	expect(log).toMatchObject({ doing: [], done: expect.arrayContaining([quest.id]) });
	world.leave(player);
});
