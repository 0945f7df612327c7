// Lists from which the player chooses: ways, spells, dishes, things to forge, arrows, goods to name or to mend. The
// client shows each in its own window; this is what comes of the choice.

import type { Values } from "../packets";
import type { Item } from "../people";
import { type Goods, goodsNumbered, isGear } from "../rules/items";
import { ARROWS, DISHES, type Recipe, SMITHING } from "../rules/recipes";
import { skillKeyed } from "../rules/skills";
import { FIRST_INDEX, receive, roomFor, spend, take, tellBag } from "./bag";
import type { Player } from "./units";
import type { World } from "./world";

export interface OpenChoice {
	/** The client's packet that answers it. */
	answeredBy: string;
	options: readonly (number | string)[];
	chosen(option: number | string, extra: readonly number[]): void;
}

/** Whatever isn't on the list is a no. */
export function decide(player: Player, answer: string, option: number | string, extra: readonly number[] = []): void {
	const { choice } = player;
	if (choice?.answeredBy !== answer) return;
	player.choice = undefined;
	if (choice.options.includes(option)) choice.chosen(option, extra);
}

function offer(player: Player, packet: string, values: Values, choice: OpenChoice): void {
	player.choice = choice;
	player.tell(packet, values);
}

const TELEPORT = 26;

export function offerWays(player: Player, maps: readonly string[], go: (map: string) => void, skill = TELEPORT): void {
	// The client knows a place that nobody knows beforehand by this word alone.
	const options = maps.slice(0, 4).map((map) => (map === "Random" ? map : `${map}.gat`));
	const [map1 = "", map2 = "", map3 = "", map4 = ""] = options;
	offer(
		player,
		"warpMenu",
		{ skill, map1, map2, map3, map4 },
		{ answeredBy: "UseSkillMap", options, chosen: (map) => go(String(map).replace(/\.gat$/, "")) },
	);
}

const SPELLS = ["mg_napalmbeat", "mg_soulstrike", "mg_coldbolt", "mg_firebolt", "mg_lightningbolt", "mg_fireball"];

/** The chosen spell then breaks out by itself between blows. */
export function offerSpells(player: Player, choose: (skill: number) => void): void {
	const options = SPELLS.map((key) => skillKeyed.get(key)!.number);
	const values = Object.fromEntries(options.map((skill, at) => [`skill${at + 1}`, skill]));
	offer(player, "autoSpellMenu", values, {
		answeredBy: "AutoSpell",
		options,
		chosen: (skill) => choose(Number(skill)),
	});
}

const placeOf = ({ character }: Player, { id }: Goods, amount = 1): number =>
	character.bag.findIndex((item) => item?.id === id && !item.worn && item.amount >= amount);

const possible = (player: Player, book: readonly Recipe[]): Recipe[] =>
	book.filter(({ of }) => of.every(([goods, count]) => placeOf(player, goods, count) >= 0));

const MADE = 0;
const FAILED = 1;

/** Uses up what a recipe takes and gives what it makes; `mark` is the maker's, on weapons. */
function make(world: World, player: Player, { makes, amount, of }: Recipe, mark?: Partial<Item>): boolean {
	const ready = of.every(([goods, count]) => placeOf(player, goods, count) >= 0);
	if (!ready || roomFor(player.character.bag, makes, amount) < 0) return false;
	for (const [goods, count] of of) spend(player, placeOf(player, goods, count), count);
	receive(player, { id: makes.id, amount, worn: 0, ...mark });
	world.setting.keep();
	return true;
}

const PLAIN_COOKING = 1;

export function offerDishes(world: World, player: Player): void {
	const dishes = possible(player, DISHES);
	const options = dishes.map(({ makes }) => makes.id);
	const items = options.map((itemId) => ({ itemId }));
	offer(
		player,
		"cookingMenu",
		{ listType: PLAIN_COOKING, items },
		{
			answeredBy: "Cooking",
			options,
			chosen(itemId) {
				const done = make(world, player, dishes[options.indexOf(Number(itemId))]!);
				player.tell("produceResult", { result: done ? MADE : FAILED, itemId: Number(itemId) });
			},
		},
	);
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

export function offerForging(world: World, player: Player): void {
	const works = possible(player, SMITHING);
	const options = works.map(({ makes }) => makes.id);
	offer(
		player,
		"produceMenu",
		{ items: options.map((itemId) => ({ itemId })) },
		{
			answeredBy: "ProduceMix",
			options,
			chosen(itemId, extra) {
				const work = works[options.indexOf(Number(itemId))]!;
				const materials = extra.filter(Boolean);
				const { bag } = player.character;
				const mark = isGear(work.makes) ? { cards: makersMark(player.character, materials) } : {};
				const done = make(world, player, work, mark);
				// The client takes these from its bag by itself once it hears the result.
				for (const material of materials) {
					const goods = goodsNumbered.get(material);
					if (goods) take(bag, placeOf(player, goods), 1);
				}
				player.tell("produceResult", { result: done ? MADE : FAILED, itemId: Number(itemId) });
			},
		},
	);
}

export function offerArrows(world: World, player: Player): void {
	const works = possible(player, ARROWS);
	const options = works.map(({ of }) => of[0]![0].id);
	offer(
		player,
		"arrowMenu",
		{ items: options.map((itemId) => ({ itemId })) },
		{
			answeredBy: "SelectArrow",
			options,
			chosen: (material) => void make(world, player, works[options.indexOf(Number(material))]!),
		},
	);
}

export function offerNaming(world: World, player: Player): void {
	const { bag } = player.character;
	const options = bag.flatMap((item, at) => (item?.unidentified ? [at + FIRST_INDEX] : []));
	offer(
		player,
		"identifyMenu",
		{ items: options.map((index) => ({ index })) },
		{
			answeredBy: "ItemIdentify",
			options,
			chosen(index) {
				const item = bag[Number(index) - FIRST_INDEX];
				const known = Boolean(item?.unidentified);
				if (known) delete item!.unidentified;
				player.tell("identifyResult", { index: Number(index), result: Number(!known) });
				world.setting.keep();
			},
		},
	);
}

export function offerMending(world: World, player: Player): void {
	const { bag } = player.character;
	const broken = bag.flatMap((item, index) => (item?.damaged ? [{ item, index }] : []));
	offer(
		player,
		"repairMenu",
		{
			items: broken.map(({ item, index }) => ({
				index,
				itemId: item.id,
				refine: item.refine ?? 0,
				slot: item.cards ?? [],
			})),
		},
		{
			answeredBy: "RepairItem",
			options: broken.map(({ index }) => index),
			chosen(index) {
				const item = bag[Number(index)];
				const mended = Boolean(item?.damaged);
				if (mended) delete item!.damaged;
				player.tell("repairResult", { itemId: item?.id ?? 0, result: Number(!mended) });
				tellBag(player);
				world.setting.keep();
			},
		},
	);
}

/** Things that open a list when they are used, and are not used up by it. */
export const tools = new Map<string, (world: World, player: Player) => void>([
	["Small Forge Hammer", offerForging],
	["Appraiser's Lens", offerNaming],
]);
