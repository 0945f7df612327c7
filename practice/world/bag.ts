// What a character carries: picked up, worn, used, dropped, sold and put away.

import type { Values } from "../packets";
import type { Character, Item } from "../people";
import { between } from "../rules/battle";
import {
	AMMUNITION,
	goodsNumbered,
	HAND,
	isGear,
	mayWear,
	placesFor,
	SHIELD,
	slotOf,
	typeNumber,
} from "../rules/items";
import { type Places, take } from "../rules/places";
import { rangeOf, skillKeyed } from "../rules/skills";
import { powers } from "../rules/spells";
import { unpacked, useOf } from "../rules/uses";
import { exchange, type Holder, troubleWith } from "./exchange";
import type { Feature } from "./features";
import { carryOff, isBarred } from "./leaps";
import type { World } from "./living-world";
import { distance } from "./place";
import { note } from "./speech";
import { cure, endState, giveState } from "./states";
import { aimNumber, STAT, tellBody, tellMoney, tellStrength } from "./stats";
import type { Player } from "./units";
import { capacity } from "./weight";

/** The first place of the bag has this number on the wire. */
export const FIRST_INDEX = 2;
const PLACES = 100;

/** How a thing is told of that comes into a storage; `pieceRow` where its packet knows of broken ones, too. */
export const itemRow = (item: Item) => ({
	itemId: item.id,
	itemType: typeNumber(goodsNumbered.get(item.id)!),
	identified: Number(!item.unidentified),
	refine: item.refine ?? 0,
	slot: slotOf(item),
});
export const pieceRow = (item: Item) => ({ ...itemRow(item), damaged: Number(item.damaged ?? false) });

/** How it is told of in a bag and in letters. */
export function thingRow({ character }: Player, item: Item) {
	const goods = goodsNumbered.get(item.id)!;
	return {
		count: item.amount,
		type: typeNumber(goods),
		location: placesFor(character, goods) || (goods.cardLocation ?? 0),
		IsIdentified: Number(!item.unidentified),
		IsDamaged: Number(item.damaged ?? false),
		refiningLevel: item.refine ?? 0,
		slot: slotOf(item),
	};
}

const TOO_MUCH = 2;
export const tellTooMuch = (player: Player): void => player.tell("ZC_ITEM_PICKUP_ACK", { result: TOO_MUCH });

export const purseOf = (player: Player): Pick<Holder, "purse" | "paid"> => ({
	purse: player.character,
	paid: () => tellMoney(player),
});

/** What the player carries, with the purse. */
export function bagOf(player: Player): Holder {
	const { character, tell } = player;
	return {
		places: character.bag,
		most: PLACES,
		strength: capacity(player),
		...purseOf(player),
		lost: (at, amount) => tell("itemLost", { index: at + FIRST_INDEX, amount }),
		got: (at, item) =>
			tell("ZC_ITEM_PICKUP_ACK", { Index: at + FIRST_INDEX, nameid: item.id, ...thingRow(player, item) }),
	};
}

/** Where so many of a kind lie that aren't worn. What is lacking lies nowhere, and an exchange comes to nothing by it. */
export function pick({ character }: Player, id: number, amount: number): { at: number; amount: number }[] {
	// Looking for 5 where place 0 holds 3 and place 3 holds 4 gives 3 from place 0 and 2 from
	// place 3, and nothing is left over. Had 10 been asked for, the last 3 would be listed at
	// place -1.
	let rest = amount;
	const found = character.bag.flatMap((item, at) => {
		const taken = item?.id === id && !item.worn ? Math.min(rest, item.amount) : 0;
		rest -= taken;
		return taken ? [{ at, amount: taken }] : [];
	});
	return rest ? [...found, { at: -1, amount: rest }] : found;
}

/** Puts things into the bag, all of them or none; the player hears either. */
export function receive(world: World, player: Player, ...things: Item[]): boolean {
	// Goes through exchange, so room and weight are judged before a thing is added, and the bag's
	// own got tells the client of what came.
	const trouble = exchange(world, { to: bagOf(player), made: things });
	if (trouble) tellTooMuch(player);
	return !trouble;
}

/**
 * Takes directly from the bag without an exchange, and tells the client only if something was
 * taken. The caller gets the removed things to pass on, or undefined, and has to check for worn
 * gear first.
 */
export function spend(player: Player, at: number, amount: number): Item | undefined {
	const taken = take(player.character.bag, at, amount);
	if (taken) player.tell("itemLost", { index: at + FIRST_INDEX, amount });
	return taken;
}

/** What is known of an item, and whether it is broken, as two bits. */
const flagOf = (item: Item): number => Number(!item.unidentified) | (item.damaged ? 2 : 0);

/** The two kinds of rows in which bag and storage are listed. */
export function listings(
	places: Places,
	firstIndex: number,
	wearer: Pick<Character, "job">,
): { gear: Values[]; others: Values[] } {
	const gear: Values[] = [];
	const others: Values[] = [];
	// Empty places send no row, but those after them keep their number: a thing at place 4 of the
	// bag is listed as 6 even when place 3 is empty.
	places.forEach((item, at) => {
		const goods = item && goodsNumbered.get(item.id);
		if (!item || !goods) return;
		const index = at + firstIndex;
		const same = { index, ITID: item.id, type: typeNumber(goods), slot: slotOf(item), Flag: flagOf(item) };
		// Where gear can go depends on the job of the wearer, hence that parameter. Only gear rows
		// tell where it is worn now; in the other rows WearState is the place the thing belongs
		// to.
		if (isGear(goods))
			gear.push({ ...same, location: placesFor(wearer, goods), WearState: item.worn, RefiningLevel: item.refine ?? 0 });
		else others.push({ ...same, count: item.amount, WearState: goods.location ?? goods.cardLocation ?? 0 });
	});
	return { gear, others };
}

export function tellBag(player: Player): void {
	const { bag } = player.character;
	const { gear, others } = listings(bag, FIRST_INDEX, player.character);
	player.tell("inventorylistnormalType", { items: others });
	player.tell("inventorylistequipType", { items: gear });
	// The rows of the other list don't say what is worn, so arrows in use are told of separately,
	// after the list that their index refers to. Without any, findIndex gives -1 and nothing is
	// sent.
	const arrows = bag.findIndex((item) => item && item.worn & AMMUNITION);
	if (arrows >= 0) player.tell("ammunitionEquipped", { index: arrows + FIRST_INDEX });
}

/**
 * Which look to send for which bit of a location. Hand and shield are missing here because
 * showGear sends them together as look 2.
 */
const LOOKS: [location: number, look: number][] = [
	[1, 3],
	[256, 4],
	[512, 5],
];

/** What was roused with one kind of weapon doesn't outlast it in the hand. */
function calmDown(world: World, player: Player): void {
	// A power that names no weapon kinds stays, and so does one with a field.
	for (const { state, with: kinds, field } of powers.values())
		if (state && kinds && !field && !kinds.includes(player.weaponType)) endState(world, player, state[0]);
}

/**
 * Called by takeOff and wear once the worn places are written, because looks, weapon kind and
 * maximum HP are read from the player anew. The location is what has changed, not what is worn
 * now.
 */
function showGear(world: World, player: Player, location: number): void {
	const { id } = player;
	if (location & HAND) calmDown(world, player);
	if (location & (HAND | SHIELD))
		world.show(player, "look", { id, look: 2, value: player.view(HAND), shield: player.view(SHIELD) });
	// The bits are tested one by one, so a hat on 768, which is 256 and 512, sends both look 4 and
	// look 5.
	for (const [place, look] of LOOKS)
		if (location & place) world.show(player, "look", { id, look, value: player.view(place) });
	tellStrength(player);
	// A hat may have held more of it than the head alone does.
	const { character } = player;
	// This only lowers. Gear that raises the maximum doesn't fill the player up.
	character.hp = Math.min(character.hp, player.maxHp);
	character.sp = Math.min(character.sp, player.maxSp);
	tellBody(player);
}

/**
 * Does nothing for an empty place or a thing that isn't worn. The location is kept aside before it
 * is cleared, since both the answer and showGear need to know what was freed.
 */
export function takeOff(world: World, player: Player, at: number): void {
	const item = player.character.bag[at];
	if (!item?.worn) return;
	const location = item.worn;
	item.worn = 0;
	player.tell("unequipAnswer", { index: at + FIRST_INDEX, location });
	showGear(world, player, location);
}

/** What the client says then comes as a refusal that is none. */
const ARROWS_READY = 3;

function wear(world: World, player: Player, at: number, wanted: number): void {
	const { bag } = player.character;
	const item = bag[at];
	const goods = item && goodsNumbered.get(item.id);
	const possible = goods ? placesFor(player.character, goods) : 0;
	// What the thing allows this character, cut down to what the client asked for. Nothing in
	// common is refused below, as are unknown, unidentified and broken things.
	const location = possible & wanted;
	const fit = item && !item.unidentified && !item.damaged && goods && mayWear(player.character, goods);
	if (!fit || !location) {
		player.tell("ZC_REQ_WEAR_EQUIP_ACK", { index: at + FIRST_INDEX, result: 1 });
		return;
	}
	// Two-handed weapons need both places; of two for an accessory or a light weapon one is enough, the free one first.
	const one = location & -location;
	// The lowest bit is split from the rest: a location of 136 gives 8 as the one and 128 as the
	// other. With a single bit, other is 0 and free falls back to the one.
	const other = location & ~one;
	// The other place is chosen only if the first is taken and it is itself free. With both taken,
	// the first is replaced.
	const free = other && player.worn(one) && !player.worn(other) ? other : one;
	// When the character may put a thing in more places than its own entry names, it goes into a
	// single one of them. Otherwise it fills all its possible places, even if the client asked for
	// just one.
	const places = goods.type === "accessory" || possible !== goods.location ? free : possible;
	// Whatever overlaps comes off first, even by one bit, so a shield goes when a two-handed
	// weapon arrives. This has to happen before the new places are written, or the loop would take
	// the new thing off again.
	bag.forEach((other, place) => {
		if (other && other.worn & places) takeOff(world, player, place);
	});
	item.worn = places;
	if (places === AMMUNITION) {
		player.tell("ammunitionEquipped", { index: at + FIRST_INDEX });
		player.tell("attackFail", { reason: ARROWS_READY });
	} else player.tell("ZC_REQ_WEAR_EQUIP_ACK", { index: at + FIRST_INDEX, location: places, view: goods.viewId ?? 0 });
	showGear(world, player, places);
}

/** Lets the player cast the spell that a scroll holds. It stays in the bag until that has come about. */
function offerSpell(player: Player, scroll: number, [key, level]: readonly [string, number]): void {
	// The scroll is remembered by its kind and not by its place in the bag, which can change
	// before the spell is cast.
	const skill = skillKeyed.get(key)!;
	player.scroll = { item: scroll, skill: skill.number, level };
	player.tell("ZC_AUTORUN_SKILL", {
		skill_id: skill.number,
		skill_lv: level,
		skill_type: aimNumber(skill),
		skill_range: rangeOf(skill, level),
		skill_name: skill.name,
	});
}

/** True when it is used up. */
function use(world: World, player: Player, at: number): boolean {
	const { character } = player;
	const item = character.bag[at];
	const does = useOf(goodsNumbered.get(item?.id ?? 0));
	const index = at + FIRST_INDEX;
	const barred =
		(does?.to === "anywhere" && isBarred(player, "teleport")) || (does?.light && isBarred(player, "firework"));
	// The refusal carries no result and no amount, and nothing has been touched by then.
	if (!item || !does || player.fallen || player.held || barred) {
		player.tell("useItemAckType", { index, AID: player.id });
		return false;
	}
	const { chance } = world.setting;
	const bag = bagOf(player);
	// A box is opened before the check, so that the very thing drawn is weighed, and the same one
	// is handed over further down.
	const inside = does.box ? [{ id: unpacked(does.box, chance).id, amount: 1, worn: 0 }] : [];
	// Paying the item and taking in the contents are tried together, before either is done. A full
	// bag therefore costs the player nothing.
	if (troubleWith({ from: bag, things: [{ at, amount: 1 }] }, { to: bag, made: inside })) {
		player.tell("useItemAckType", { index, AID: player.id });
		tellTooMuch(player);
		return false;
	}
	// A scroll stays where it is; offerSpell only notes what it would cast.
	if (!does.spell) take(character.bag, at, 1);
	player.tell("useItemAckType", { index, AID: player.id, amount: item.amount, result: 1 });
	if (does.hp || does.sp) {
		// A missing range counts as 0 to 0, so an item for HP alone leaves SP as it was. Both are
		// capped at the maximum.
		character.hp = Math.min(player.maxHp, character.hp + between(does.hp ?? [0, 0], chance));
		character.sp = Math.min(player.maxSp, character.sp + between(does.sp ?? [0, 0], chance));
		player.tell("stat", { stat: STAT.hp, value: character.hp });
		player.tell("stat", { stat: STAT.sp, value: character.sp });
	}
	if (does.cures) cure(world, player, does.cures);
	if (does.state) giveState(world, player, ...does.state);
	if (does.light) world.show(player, "visualEffect", { id: player.id, effect: does.light });
	if (inside.length) receive(world, player, ...inside);
	if (does.spell) offerSpell(player, item.id, does.spell);
	// Leaps come last, so that the effect above is shown to those around the place where the item
	// was used.
	if (does.to === "home") world.sendBeside(player, character.home);
	if (does.to === "anywhere") carryOff(world, player);
	// False for a scroll as well, which keeps the used hooks of the features from running for it.
	return !does.spell;
}

function letFall(world: World, player: Player, at: number, amount: number): void {
	// Worn things have to be taken off before they can be dropped; until then the request is
	// passed over in silence.
	if (player.character.bag[at]?.worn) return;
	const item = spend(player, at, amount);
	if (item) world.drop(player.place, player, item);
}

const ARM = 2;
const PICKUP = 1;

function pickUp(world: World, player: Player, id: number): void {
	const thing = player.place.items.get(id);
	if (!thing || player.fallen || distance(thing, player) > ARM) return;
	const { owner } = thing;
	// The owner's claim holds only until its time has come. After that, whoever is near enough may
	// take the thing.
	const isOthers = owner && owner.player !== player && owner.until > world.now;
	// One feature that allows it is enough to pass over the claim.
	if (isOthers && !world.features.some(({ mayTake }) => mayTake?.(world, player, owner.player))) {
		note(player, `Barang itu milik ${owner.player.character.name} dahulu. Tunggu sebentar.`);
		return;
	}
	// Each feature gets the finder that the one before it settled on and may name another;
	// undefined keeps the present one. The last to name somebody decides whose bag is tried.
	let finder = player;
	for (const { found } of world.features) finder = found?.(world, finder, thing.item) ?? finder;
	// If it doesn't fit, the thing stays on the ground, since it is swept away only after the
	// finder has it.
	if (!receive(world, finder, thing.item)) return;
	const { name } = goodsNumbered.get(thing.item.id)!;
	note(finder, `Dapat: ${thing.item.amount > 1 ? `${thing.item.amount} ` : ""}${name}`);
	// The one who bends down is shown, even when the thing went to another finder.
	world.show(player, "ZC_NOTIFY_ACT", { srcID: player.id, targetID: id, type: PICKUP });
	world.sweep(player.place, thing);
}

export const bags: Feature = {
	answers: {
		UseItem(world, player, { index }) {
			const at = index - FIRST_INDEX;
			// Looked up before use, which may take the last piece and leave the place empty when
			// the hooks ask what it was.
			const goods = goodsNumbered.get(player.character.bag[at]?.id ?? 0);
			const tool = world.tools.get(goods?.name ?? "");
			// Tools go by the name of the goods and come before ordinary use. A fallen player with
			// a tool ends up in use, which answers with the refusal.
			if (tool && !player.fallen) tool(world, player, at);
			else if (use(world, player, at)) for (const { used } of world.features) used?.(world, player, goods!);
		},
		EquipItem: (world, player, { index, location }) => wear(world, player, index - FIRST_INDEX, location),
		UnequipItem: (world, player, { index }) => takeOff(world, player, index - FIRST_INDEX),
		DropItem: (world, player, { index, amount }) => letFall(world, player, index - FIRST_INDEX, amount),
		TakeItem: (world, player, { target }) => pickUp(world, player, target),
	},
	arrives(_, player) {
		tellMoney(player);
		tellBag(player);
	},
};
