// A pet is in its egg or out of it, whatever lies in the way; and it grows hungry by the clock on the wall.

import { expect, it } from "vitest";
import type { Character, Item } from "../people";
import { newNeeds, pass } from "../rules/companions";
import { goodsNamed } from "../rules/items";
import { clientIn, type TrialClient } from "./trial-client.fixture";
import { TrialWorld } from "./trial-world.fixture";

const pile = (name: string, amount = 1): Item => ({ id: goodsNamed(name).id, amount, worn: 0 });
/**
 * Each one is an object of its own and takes a place of its own, so a hundred of them leave no
 * room in the bag.
 */
const stones = (count: number): Item[] => Array.from({ length: count }, () => ({ ...pile("Knife"), refine: 1 }));
const LUNATIC = 1063;
const out = (more = {}): Partial<Character> => ({
	pet: { ...newNeeds(1000), creature: LUNATIC, name: "Tepat", ...more },
});

/**
 * Looks the item up in what the client knows of its bag, as a player would. It throws if the item
 * is not there.
 */
const use = (client: TrialClient, name: string): void =>
	client.does({
		type: "use",
		index: [...client.session.inventory.values()].find(({ itemId }) => itemId === goodsNamed(name).id)!.index,
	});
/** Every Lunatic that somebody has, in its egg or out of it. */
const pets = ({ player: { character } }: TrialClient): number =>
	Number(character.pet !== undefined) +
	character.bag.filter((item) => item?.id === goodsNamed("Lunatic Egg").id).length;

it.each<[name: string, own: Partial<Character>, does: (client: TrialClient, home: TrialWorld) => void, isOut: boolean]>(
	[
		[
			"hatches once, however often it is asked to",
			{ bag: [pile("Lunatic Egg"), pile("Pet Incubator", 2)] },
			(client) => {
				use(client, "Pet Incubator");
				// Index 2 is the first place in the bag. There are two incubators, so the second
				// request does not fail for want of one: the first has already used up the choice
				// of eggs.
				for (let time = 0; time < 2; time++) client.asks("SelectEgg", { index: 2 });
			},
			true,
		],
		[
			"stays in its egg when the incubator has gone meanwhile",
			{ bag: [pile("Lunatic Egg"), pile("Pet Incubator")] },
			(client) => {
				use(client, "Pet Incubator");
				// Takes the incubator away between the offer and the choice. Hatching must pay for
				// itself in one exchange, so the egg has to stay where it is.
				client.player.character.bag[1] = null;
				client.asks("SelectEgg", { index: 2 });
			},
			false,
		],
		[
			"stays out when the bag has no room for its egg",
			{ bag: stones(100), ...out() },
			(client) => client.asks("PetMenu", { command: 3 }),
			true,
		],
		[
			"comes along to another map",
			out(),
			({ player }, home) => {
				// The pet leaves the old map with its owner and has to stand on the new one
				// afterwards.
				home.world.send(player, { map: "dovezave", x: 9, y: 9 });
				home.world.arrive(player);
			},
			true,
		],
	],
)("%s", (_, own, does, isOut) => {
	const home = new TrialWorld();
	const client = clientIn(home, own);
	does(client, home);
	home.pass(100);
	const { pet, character, place } = client.player;
	// Three things must agree: there is exactly one pet in all, the character has it out or not,
	// and a unit for it stands on the map.
	expect([pets(client), Boolean(character.pet), Boolean(pet && place.units.has(pet.id))]).toEqual([1, isOut, isOut]);
});

it("only eats the sweet where it could have come along", () => {
	const home = new TrialWorld();
	const client = clientIn(home, { bag: [pile("Lantern Candy", 5), ...stones(99)] });
	const { bag } = client.player.character;
	const creature = home.creature("Lunatic", { x: 31, y: 30 });
	// Holds out a sweet to the creature and gives the number left, which shows whether the attempt
	// cost anything.
	const offer = ({ id: target } = creature): number | undefined => {
		use(client, "Lantern Candy");
		client.does({ type: "petCapture", captureId: client.session.companions.capture!.captureId, target });
		return bag[0]?.amount;
	};
	// A low number tames the creature. The sweets and 99 knives fill the bag, so the exchange
	// fails as a whole and the sweet is kept.
	home.chance = 0.01;
	// There is no room for an egg.
	expect([offer(), creature.place.units.has(creature.id)]).toEqual([5, true]);
	home.chance = 0.99;
	// Neither the wrong breed nor too great a distance costs a sweet. Only the last try, at a
	// Lunatic within reach, fails by chance and is paid for.
	expect(offer(home.creature("Drops", { x: 31, y: 31 }))).toBe(5);
	expect(offer(home.creature("Lunatic", { x: 45, y: 30 }))).toBe(5);
	expect([offer(), creature.place.units.has(creature.id)]).toEqual([4, true]);
});

it("wears one thing at a time, and gives the other back", () => {
	const home = new TrialWorld();
	const client = clientIn(home, { bag: [pile("Bow Tie"), pile("Bell Collar")], ...out() });
	home.pass(100);
	const { id } = client.session.companions.pet!;
	client.does({ type: "petEquip", id, index: 2 });
	// The collar is still at index 3, since putting on the tie emptied the place before it without
	// moving the rest.
	client.does({ type: "petEquip", id, index: 3 });
	const worn = (): unknown[] => [
		client.player.character.pet!.wears,
		client.player.character.bag.flatMap((item) => item?.id ?? []),
	];
	expect(worn()).toEqual([goodsNamed("Bell Collar").id, [goodsNamed("Bow Tie").id]]);
	client.does({ type: "petUnequip", id });
	expect(worn()).toEqual([undefined, [goodsNamed("Bow Tie").id, goodsNamed("Bell Collar").id]]);
});

// Minutes gone by, then the hunger and the intimacy expected. A new pet starts at 60 and 250: an
// hour takes 30 from its hunger value, and even a year leaves an intimacy of 1.
it.each([
	["an hour", 60, 30, 250],
	["a week", 7 * 24 * 60, 0, 84],
	["a year", 365 * 24 * 60, 0, 1],
	["a clock that was set back", -60, 60, 250],
])("knows after %s how hungry it is, and never leaves for good", (_, minutes, hunger, intimacy) => {
	const needs = newNeeds(10_000_000);
	pass(needs, 10_000_000 + minutes * 60_000);
	expect([needs.hunger, Math.round(needs.intimacy)]).toEqual([hunger, intimacy]);
	// Counts from the time that pass has noted. Two minutes later something changes again, even
	// after the clock went back an hour, so a pet does not stand still until the old time returns.
	expect(pass(needs, needs.since + 120_000)).toBe(true);
});
