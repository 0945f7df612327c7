// Pets: creatures that were tamed, sleep in eggs and walk with whoever hatched them. One is in its egg or out of it, never
// both and never neither.

import { PET_ACCESSORY } from "../../src/net/item-types";
import type { Values } from "../packets";
import type { Item } from "../people";
import { breedIn, eggOf, feed, foodOf, isTamed, type Needs, newNeeds, pass, wearerOf } from "../rules/companions";
import { type Breed, breedNumbered } from "../rules/creatures";
import { goodsNamed, goodsNumbered, typeNumber } from "../rules/items";
import { bagOf, FIRST_INDEX, pick, receive } from "./bag";
import { exchange, type Move } from "./exchange";
import type { Feature } from "./features";
import { replaceLater } from "./fighting";
import { beside, comeAlong } from "./followers";
import type { World } from "./living-world";
import { distance, type Place } from "./place";
import { note } from "./speech";
import { type Meeting, speak, type Talk } from "./talk";
import { Creature, type Player, Unit } from "./units";

/** A life that a pet has had, in an egg or out of it. */
interface PetLife extends Needs {
	/** What it is, by the client's class. */
	creature: number;
	name: string;
	renamed?: true;
	/** An accessory, by the number of the item. */
	wears?: number;
}

declare module "../people" {
	interface Item {
		/** Who sleeps in this egg, if it has been out before. */
		pet?: PetLife;
	}
	interface Character {
		/** The pet that is out of its egg. */
		pet?: PetLife;
	}
}
declare module "./units" {
	interface Player {
		pet?: Pet | undefined;
		/** The places of the eggs from which one is to be chosen. */
		eggs?: readonly number[] | undefined;
		/** What is held out to a creature, by its number. */
		lure?: number | undefined;
		/** When a pet does its next trick. */
		nextTrick?: number;
	}
}

const KIND = 7;
/** Creatures follow its light. */
const LURE = "Lantern Candy";
const INCUBATOR = "Pet Incubator";
/** The client's kinds of news about a pet. */
const [IS_OWN, INTIMACY, HUNGER, WEARS, PERFORMS] = [0, 1, 2, 3, 4];
const NOBODY = 65_535 - FIRST_INDEX;
const ARM = 9;
const GONE = 0;
const TRICK_MS = 3000;
const NO_ROOM = "Beg penuh. Telur tiada tempat.";

const breedOf = ({ creature }: PetLife): Breed => breedNumbered.get(creature)!;
const suits = (life: PetLife, accessory: number): boolean => wearerOf(accessory) === breedOf(life);
/** Pets once wore whatever they were given, and some still do. */
const seenOn = (life: PetLife): number => (life.wears && suits(life, life.wears) ? life.wears : 0);

class Pet extends Unit {
	constructor(
		id: number,
		place: Place,
		{ x, y }: { x: number; y: number },
		readonly life: PetLife,
	) {
		super(id, place, x, y);
	}
	protected looks(): Values {
		const { creature: job, name } = this.life;
		return { objecttype: KIND, job, name, accessory: seenOn(this.life) };
	}
}

function tellPet({ character: { pet }, tell }: Player): void {
	if (!pet) return;
	const { name: szName, renamed, hunger: nFullness, intimacy: nRelationship, wears: ITID = 0, creature: job } = pet;
	const { level: nLevel } = breedOf(pet);
	tell("ZC_PROPERTY_PET", { szName, bModified: Number(renamed ?? false), nLevel, nFullness, nRelationship, ITID, job });
}

const tellChange = ({ pet, tell }: Player, type: number, data = 0): void =>
	tell("ZC_CHANGESTATE_PET", { type, GID: pet!.id, data });
/** Its owner hears of it in any case, whether the pet has come into sight yet or not. */
function showChange(world: World, player: Player, type: number, data: number): void {
	const { id: GID } = player.pet!;
	tellChange(player, type, data);
	for (const watcher of world.watchers(player.pet!))
		if (watcher !== player) watcher.tell("ZC_CHANGESTATE_PET", { type, GID, data });
}

/** The pet steps out beside its owner. */
function comeOut(world: World, player: Player): void {
	const life = player.character.pet;
	if (!life || player.pet) return;
	pass(life, world.setting.date());
	player.pet = new Pet(world.newId(), player.place, beside(player), life);
	world.add(player.pet);
	// A client forgets what it knew of another one.
	tellChange(player, IS_OWN);
	tellPet(player);
	if (seenOn(life)) tellChange(player, WEARS, seenOn(life));
}

function goIn(world: World, player: Player): void {
	if (player.pet) world.remove(player.pet);
	player.pet = undefined;
}

/** Lets the player choose an egg; the incubator is used up when one hatches. */
function offerEggs(player: Player): void {
	const { bag, pet } = player.character;
	if (pet) {
		note(player, "Pet kau masih di luar telurnya.");
		return;
	}
	player.eggs = bag.flatMap((item, at) => (item && breedIn(item.id) ? [at] : []));
	player.tell("petEggs", { eggs: player.eggs.map((at) => ({ index: at + FIRST_INDEX })) });
}

function hatch(world: World, player: Player, at: number): void {
	const { character, eggs } = player;
	player.eggs = undefined;
	const egg = character.bag[at];
	const breed = breedIn(egg?.id);
	if (!eggs?.includes(at) || !egg || !breed || character.pet) return;
	const now = world.setting.date();
	// In its egg it slept, and was neither hungry nor lonely.
	const life = egg.pet ? { ...egg.pet, since: now } : { ...newNeeds(now), creature: breed.class, name: breed.name };
	const incubator = pick(player, goodsNamed(INCUBATOR).id, 1);
	if (exchange(world, { from: bagOf(player), things: [{ at, amount: 1 }, ...incubator] })) return;
	character.pet = life;
	comeOut(world, player);
	world.look(player);
}

/** Into the bag with it, and only then off the map. */
function putBack(world: World, player: Player): void {
	const { character } = player;
	const life = character.pet!;
	const egg: Item = { id: eggOf(breedOf(life))!, amount: 1, worn: 0, pet: life };
	if (exchange(world, { to: bagOf(player), made: [egg] })) {
		note(player, NO_ROOM);
		return;
	}
	delete character.pet;
	goIn(world, player);
}

function eat(world: World, player: Player): void {
	const pet = player.character.pet!;
	const food = foodOf(breedOf(pet));
	const things = pick(player, food.id, 1);
	const hasEaten = !exchange(world, { from: bagOf(player), things });
	if (hasEaten) {
		feed(pet);
		tellChange(player, HUNGER, pet.hunger);
		tellChange(player, INTIMACY, pet.intimacy);
	} else note(player, `${pet.name} mahu ${food.name}.`);
	player.tell("ZC_FEED_PET", { result: Number(hasEaten), itemId: food.id });
}

/** The more it likes its owner, the more it can do. */
function perform(world: World, player: Player): void {
	const { intimacy } = player.character.pet!;
	const tricks = intimacy > 900 ? 4 : intimacy > 750 ? 3 : intimacy > 250 ? 2 : 1;
	if ((player.nextTrick ?? 0) > world.now) return;
	player.nextTrick = world.now + TRICK_MS;
	showChange(world, player, PERFORMS, 1 + Math.floor(world.setting.chance() * tricks));
}

/** What it wore before goes back into the bag in the same moment. */
function dress(world: World, player: Player, at?: number): boolean {
	const pet = player.character.pet!;
	const bag = bagOf(player);
	const given = at === undefined ? undefined : player.character.bag[at]?.id;
	if (given && !suits(pet, given)) {
		note(player, `${goodsNumbered.get(given)!.name} itu untuk ${wearerOf(given)?.name}.`);
		return false;
	}
	const moves: Move[] = [];
	if (at !== undefined) moves.push({ from: bag, things: [{ at, amount: 1 }] });
	if (pet.wears) moves.push({ to: bag, made: [{ id: pet.wears, amount: 1, worn: 0 }] });
	if (exchange(world, ...moves)) return false;
	if (given) pet.wears = given;
	else delete pet.wears;
	tellPet(player);
	showChange(world, player, WEARS, given ?? 0);
	return true;
}

/** Whether it comes along. The sweet is gone either way, unless nothing could have come of it. */
function isWon(world: World, player: Player, creature: Creature, lure: number): boolean {
	const { breed } = creature;
	const egg = eggOf(breed);
	const isFar = distance(player, creature) > ARM;
	if (egg === undefined || isFar) {
		note(player, isFar ? `${breed.name} terlalu jauh. Dekati dahulu.` : `${breed.name} tidak boleh dijinakkan.`);
		return false;
	}
	const comes = isTamed(breed, creature.hp, world.setting.chance);
	const bag = bagOf(player);
	const trouble = exchange(
		world,
		{ from: bag, things: pick(player, lure, 1) },
		{ to: bag, made: comes ? [{ id: egg, amount: 1, worn: 0 }] : [] },
	);
	if (trouble && trouble.why !== "missing") note(player, NO_ROOM);
	return comes && !trouble;
}

function tame(world: World, player: Player, target: number): void {
	const { lure } = player;
	const creature = player.place.units.get(target);
	player.lure = undefined;
	if (!lure || !(creature instanceof Creature) || player.fallen) return;
	const won = isWon(world, player, creature, lure);
	if (won) replaceLater(world, creature, GONE);
	player.tell("ZC_TRYCAPTURE_MONSTER", { result: Number(won) });
	if (won) note(player, `Telurnya masuk beg. Tetaskan dengan ${INCUBATOR}.`);
}

/** In the order of the client's menu. */
const MENU: readonly ((world: World, player: Player) => void)[] = [
	(_, player) => tellPet(player),
	eat,
	perform,
	putBack,
	(world, player) => void dress(world, player),
];

/** All that one needs to try it out. */
const BASKET = { [LURE]: 5, [INCUBATOR]: 1, "Lunatic Egg": 1, "Bell Collar": 1, Carrot: 10 };

function* helpOut(meeting: Meeting): Talk {
	const { world, player } = meeting;
	const things = Object.entries(BASKET).map(([name, amount]) => ({ id: goodsNamed(name).id, amount, worn: 0 }));
	const given = receive(world, player, ...things);
	yield* speak(
		meeting,
		given ? "Gula-gula untuk yang liar, lobak untuk yang jinak. Jangan terbalik." : "Beg awak penuh.",
	);
}

export const pets: Feature = {
	tools: {
		[INCUBATOR]: (_, player) => offerEggs(player),
		[LURE](_, player, at) {
			player.lure = player.character.bag[at]!.id;
			player.tell("ZC_START_CAPTURE");
		},
	},
	answers: {
		PetMenu(world, player, { command }) {
			if (player.pet && !player.fallen) MENU[command]?.(world, player);
		},
		ChangePetName(world, player, { name }) {
			const { pet } = player.character;
			if (!player.pet || !pet || pet.renamed || !name.trim()) return;
			Object.assign(pet, { name, renamed: true });
			tellPet(player);
			world.show(player.pet, "ZC_ACK_REQNAMEALL_NPC", { gid: player.pet.id, name });
		},
		SelectEgg(world, player, { index }) {
			if (index - FIRST_INDEX === NOBODY) player.eggs = undefined;
			else hatch(world, player, index - FIRST_INDEX);
		},
		CatchPet: (world, player, { target }) => tame(world, player, target),
		EquipItem(world, player, { index }) {
			const at = index - FIRST_INDEX;
			const goods = goodsNumbered.get(player.character.bag[at]?.id ?? 0);
			if (!goods || typeNumber(goods) !== PET_ACCESSORY) return false;
			if (!player.pet || !dress(world, player, at)) player.tell("ZC_REQ_WEAR_EQUIP_ACK", { index, result: 1 });
			return true;
		},
	},
	serves: (meeting) => (meeting.person.about.name === "Beta Helper" ? [["Barang pet", () => helpOut(meeting)]] : []),
	arrives: comeOut,
	leaves(world, player) {
		player.eggs = player.lure = undefined;
		goIn(world, player);
	},
	seen(watcher, unit) {
		if (unit instanceof Pet && seenOn(unit.life))
			watcher.tell("ZC_CHANGESTATE_PET", { type: WEARS, GID: unit.id, data: seenOn(unit.life) });
	},
	beat(world, player) {
		const { pet } = player;
		if (!pet) return;
		comeAlong(world, pet, player);
		if (!pass(pet.life, world.setting.date())) return;
		tellChange(player, HUNGER, pet.life.hunger);
		tellChange(player, INTIMACY, pet.life.intimacy);
		world.setting.keep();
	},
};
