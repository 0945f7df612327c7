// Lists from which the player chooses: ways, spells, dishes, things to forge, arrows, goods to name or to mend. The
// client shows each in its own window; this is what comes of the choice.

import type { Values } from "../packets";
import type { Item } from "../people";
import { type Goods, isGear, slotOf } from "../rules/items";
import { ARROWS, DISHES, type Recipe, SMITHING } from "../rules/recipes";
import { skillKeyed } from "../rules/skills";
import { bagOf, FIRST_INDEX, pick, tellBag } from "./bag";
import { exchange, type Move } from "./exchange";
import type { Feature } from "./features";
import type { World } from "./living-world";
import type { Player } from "./units";

interface OpenChoice {
	/** The client's packet that answers it. */
	answeredBy: string;
	/** What comes of each option. */
	options: ReadonlyMap<number | string, (materials: readonly number[]) => void>;
}

declare module "./units" {
	interface Player {
		/** The list from which the player is to choose. */
		choice?: OpenChoice | undefined;
	}
}

/** Whatever isn't on the list is a no, and so is everything for those who have fallen meanwhile. */
function decide(player: Player, answer: string, option: number | string, materials: readonly number[] = []): void {
	const { choice } = player;
	if (choice?.answeredBy !== answer) return;
	player.choice = undefined;
	if (!player.fallen) choice.options.get(option)?.(materials);
}

type Option = readonly [option: number | string, take: (materials: readonly number[]) => void];

function offer(player: Player, packet: string, values: Values, answeredBy: string, options: readonly Option[]): void {
	player.choice = { answeredBy, options: new Map(options) };
	player.tell(packet, values);
}

const TELEPORT = 26;

export function offerWays(player: Player, maps: readonly string[], go: (map: string) => void, skill = TELEPORT): void {
	// The client knows a place that nobody knows beforehand by this word alone.
	const ways = maps.slice(0, 4).map((map) => [map === "Random" ? map : `${map}.gat`, () => go(map)] as const);
	const [map1 = "", map2 = "", map3 = "", map4 = ""] = ways.map(([name]) => name);
	offer(player, "warpMenu", { skill, map1, map2, map3, map4 }, "UseSkillMap", ways);
}

const SPELLS = ["mg_napalmbeat", "mg_soulstrike", "mg_coldbolt", "mg_firebolt", "mg_lightningbolt", "mg_fireball"];

/** The chosen spell then breaks out by itself between blows. */
export function offerSpells(player: Player, choose: (skill: number) => void): void {
	const skills = SPELLS.map((key) => skillKeyed.get(key)!.number);
	const values = Object.fromEntries(skills.map((skill, at) => [`skill${at + 1}`, skill]));
	const options = skills.map((skill) => [skill, () => choose(skill)] as const);
	offer(player, "autoSpellMenu", values, "AutoSpell", options);
}

const hasAll = (player: Player, { of }: Recipe): boolean =>
	of.every(([{ id }, count]) => pick(player, id, count).every(({ at }) => at >= 0));

/** Uses up what a recipe takes and gives what it makes; false where something or the room for it is lacking. */
function make(world: World, player: Player, { makes, amount, of }: Recipe, mark: Partial<Item> = {}, ...more: Move[]) {
	const bag = bagOf(player);
	const things = of.flatMap(([goods, count]) => pick(player, goods.id, count));
	const made = [{ id: makes.id, amount, worn: 0, ...mark }];
	return !exchange(world, { from: bag, things }, ...more, { to: bag, made });
}

/** Lists what can be made now, by what it makes or by what it is made of. */
function offerRecipes(
	player: Player,
	[packet, answeredBy]: readonly [packet: string, answeredBy: string],
	book: readonly Recipe[],
	listed: (recipe: Recipe) => Goods,
	take: (recipe: Recipe, materials: readonly number[]) => void,
	values: Values = {},
): void {
	const options = book
		.filter((recipe) => hasAll(player, recipe))
		.map((recipe) => [listed(recipe).id, (materials: readonly number[]) => take(recipe, materials)] as const);
	const items = options.map(([itemId]) => ({ itemId }));
	offer(player, packet, { ...values, items }, answeredBy, options);
}

const tellMade = (player: Player, { makes }: Recipe, made: boolean): void =>
	player.tell("produceResult", { result: Number(!made), itemId: makes.id });

const PLAIN_COOKING = 1;

export function offerDishes(world: World, player: Player): void {
	const cook = (dish: Recipe): void => tellMade(player, dish, make(world, player, dish));
	const menu = ["cookingMenu", "Cooking"] as const;
	offerRecipes(player, menu, DISHES, ({ makes }) => makes, cook, { listType: PLAIN_COOKING });
}

const FORGED = 255;
const STAR_CRUMB = 1000;
const STARS = 5;
/** Element stones by the element that they give. */
const STONES: Record<number, number> = { 995: 1, 997: 2, 994: 3, 996: 4 };

/** A forged weapon bears its maker's name, its stars and its element in place of cards. */
function makersMark({ id }: { id: number }, materials: readonly number[]): number[] {
	const stars = materials.filter((material) => material === STAR_CRUMB).length * STARS;
	const element = materials.map((material) => STONES[material] ?? 0).find(Boolean) ?? 0;
	return [FORGED, (stars << 8) | element, id & 0xffff, id >>> 16];
}

function offerForging(world: World, player: Player): void {
	const { character } = player;
	function forge(work: Recipe, wished: readonly number[]): void {
		const added = wished.filter(Boolean);
		const things = added.flatMap((id) => pick(player, id, 1));
		const mark = isGear(work.makes) ? { cards: makersMark(character, added) } : {};
		// The client takes these from its bag by itself once it hears the result.
		const from = { ...bagOf(player), lost: undefined };
		tellMade(player, work, make(world, player, work, mark, { from, things }));
	}
	offerRecipes(player, ["produceMenu", "ProduceMix"], SMITHING, ({ makes }) => makes, forge);
}

export function offerArrows(world: World, player: Player): void {
	const carve = (work: Recipe): void => void make(world, player, work);
	offerRecipes(player, ["arrowMenu", "SelectArrow"], ARROWS, ({ of }) => of[0]![0], carve);
}

export function offerNaming(world: World, player: Player): void {
	const { bag } = player.character;
	const unknown = bag.flatMap((item, at) => (item?.unidentified ? [{ item, index: at + FIRST_INDEX }] : []));
	const items = unknown.map(({ index }) => ({ index }));
	const options = unknown.map(({ item, index }) => {
		const name = (): void => {
			const isHere = bag.includes(item);
			player.tell("identifyResult", { index, result: Number(!isHere) });
			if (isHere) delete item.unidentified;
			world.setting.keep();
		};
		return [index, name] as const;
	});
	offer(player, "identifyMenu", { items }, "ItemIdentify", options);
}

export function offerMending(world: World, player: Player): void {
	const { bag } = player.character;
	const broken = bag.flatMap((item, index) => (item?.damaged ? [{ item, index }] : []));
	const items = broken.map(({ item, index }) => ({
		index,
		itemId: item.id,
		refine: item.refine ?? 0,
		slot: slotOf(item),
	}));
	const options = broken.map(({ item, index }) => {
		const mend = (): void => {
			const isHere = bag.includes(item);
			player.tell("repairResult", { itemId: item.id, result: Number(!isHere) });
			if (isHere) delete item.damaged;
			tellBag(player);
			world.setting.keep();
		};
		return [index, mend] as const;
	});
	offer(player, "repairMenu", { items }, "RepairItem", options);
}

export const choices: Feature = {
	answers: {
		UseSkillMap: (_, player, { map }) => decide(player, "UseSkillMap", map),
		AutoSpell: (_, player, { skill }) => decide(player, "AutoSpell", skill),
		ProduceMix: (_, player, { itemId, material1, material2, material3 }) =>
			decide(player, "ProduceMix", itemId, [material1, material2, material3]),
		Cooking: (_, player, { itemId }) => decide(player, "Cooking", itemId),
		SelectArrow: (_, player, { itemId }) => decide(player, "SelectArrow", itemId),
		ItemIdentify: (_, player, { index }) => decide(player, "ItemIdentify", index),
		RepairItem: (_, player, { index }) => decide(player, "RepairItem", index),
	},
	// These are not used up by it.
	tools: { "Small Forge Hammer": offerForging, "Appraiser's Lens": offerNaming },
	leaves(_, player) {
		player.choice = undefined;
	},
};
