// Every sprite there is, with the files it becomes.

import { type Material, paletteBytes, ramp } from "../../drawing/materials";
import { CARTS, type Cart, ROLLING_FRAMES } from "../carts";
import type { Creature, Mood } from "../creatures/creature";
import { CREATURES } from "../creatures/index";
import { FEET } from "../drawing/camera";
import type { Cut } from "../drawing/raster";
import { type Action, bodyActions, playerActions } from "../people/actions";
import { HAIR_COLOURS } from "../people/hair";
import { STYLES } from "../people/hairstyles";
import { HEADGEAR, viewOf } from "../people/headgear/index";
import type { Worn } from "../people/headgear/shapes";
import { OUTFITS } from "../people/outfits/index";
import { dyed, type Outfit } from "../people/outfits/outfit";
import type { Pose } from "../people/pose";
import { SHIELD_MATERIALS } from "../people/shields";
import { TOWNSFOLK } from "../people/townsfolk/index";
import { WEAPON_MATERIALS } from "../people/weapons";
import { cryFor } from "../sounds/companions";
import { bodyFiles, clothFile, isWorn, MOST_DYES } from "../tables/appearance";
import { type Armed, drawnWeapons, spriteId } from "../tables/arms";
import { HOMUNCULI } from "../tables/companions";
import { cartId, drawnShields, hatId, shieldId } from "../tables/manifest";
import {
	drawBody,
	drawCart,
	drawCreature,
	drawHair,
	drawHeadgear,
	drawShields,
	drawTownsman,
	drawWeapons,
	headPoint,
	type Point,
	type Sex,
} from "./figures";
import { equipment, raw } from "./names";
import { petColours, petFiles } from "./pets";
import { Sprite } from "./sprites";

export type File = readonly [name: string, bytes: Uint8Array];

export interface Entry {
	/** How many pictures are drawn for it; the slowest are begun first. */
	pictures: number;
	/** Before all others come the new player's own looks, and then whom and what is met on the first field. */
	met?: "first" | "soon";
	files(): File[] | Promise<File[]>;
}

const DIRECTIONS = [0, 1, 2, 3, 4, 5, 6, 7] as const;

interface Motion<M> {
	group: number;
	frames: readonly M[];
	delay: number;
	events?: Action["events"];
}

/** Draws every frame of every action in eight directions. What is drawn together becomes one sprite each. */
function spritesOf<M>(
	motions: readonly Motion<M>[],
	draw: (mood: M, direction: number) => Cut[],
	joint?: (mood: M, direction: number) => Point,
): Sprite[] {
	const moods = new Set(motions.flatMap((motion) => motion.frames));
	// Sides of the same mood share most of their solids, so they are drawn one after another.
	const cuts = new Map([...moods].map((mood) => [mood, DIRECTIONS.map((d) => draw(mood, d))]));
	const [first] = cuts.values();
	return first[0].map((_, n) => {
		const sprite = new Sprite();
		for (const { group, frames, delay, events } of motions) {
			for (const d of DIRECTIONS) {
				sprite.actions[group * 8 + d] = {
					frames: frames.map((mood, i) => {
						const at = joint?.(mood, d);
						return {
							...sprite.place(cuts.get(mood)![d][n]),
							joint: at && { x: at.x - FEET.x, y: at.y - FEET.y },
							event: events?.find(([frame]) => frame === i)?.[1],
						};
					}),
					delay,
				};
			}
		}
		return sprite;
	});
}

const pictures = (motions: readonly { frames: readonly unknown[] }[]): number =>
	8 * new Set(motions.flatMap((motion) => motion.frames)).size;

const pair = (name: string, sprite: Sprite, materials: readonly Material[]): File[] => [
	[`${name}.spr`, sprite.spr(paletteBytes(materials))],
	[`${name}.act`, sprite.act()],
];

/** The client looks for plain jobs by name, and for dyed and mounted ones through the tables. */
function body(outfit: Outfit, sex: Sex): Entry {
	const actions = bodyActions(outfit);
	return {
		pictures: pictures(actions),
		met: outfit.key === "novice" ? "first" : undefined,
		files() {
			const [sprite] = spritesOf(
				actions,
				(p, d) => [drawBody(outfit, sex, p, d)],
				(p, d) => headPoint(sex, p, d),
			);
			const files = pair(raw(`${outfit.key}_${sex}`), sprite, outfit.materials);
			const { spr, act } = bodyFiles(outfit.key, sex);
			const named = outfit.rides ? [] : files;
			if (!isWorn(outfit.key, sex)) return named;
			return [
				...named,
				[equipment(spr), files[0][1]],
				[equipment(act), files[1][1]],
				...Array.from(
					{ length: MOST_DYES + 1 },
					(_, dye): File => [equipment(clothFile(outfit.key, sex, dye)), paletteBytes(dyed(outfit, dye))],
				),
			];
		},
	};
}

function hair(styles: readonly number[], sex: Sex): Entry {
	const actions = playerActions();
	return {
		pictures: styles.length * pictures(actions),
		met: "first",
		files: () =>
			spritesOf(
				actions,
				(p, d) => drawHair(styles, sex, p, d),
				(p, d) => headPoint(sex, p, d),
			).flatMap((sprite, i) => {
				const name = `hair_${sex}_${styles[i] + 1}`;
				const dyes = HAIR_COLOURS.map((colours, c): File => [raw(`pal_${name}_${c}.pal`), paletteBytes(colours)]);
				return [...pair(raw(name), sprite, HAIR_COLOURS[0]), ...dyes];
			}),
	};
}

/** Things worn over a body share its poses, and hang from the head where they have a joint there. */
function worn(
	things: readonly { id: string; materials: readonly Material[] }[],
	actions: readonly Action[],
	draw: (pose: Pose, direction: number) => Cut[],
	joint?: (pose: Pose, direction: number) => Point,
): Entry {
	return {
		pictures: things.length * pictures(actions),
		files: () =>
			spritesOf(actions, draw, joint).flatMap((sprite, i) =>
				pair(equipment(things[i].id), sprite, things[i].materials),
			),
	};
}

/** Those that one body holds in the same poses are drawn together: what it hides of them is found only once. */
function held(all: readonly Armed[], entry: (some: Armed[], body: Armed) => Entry): Entry[] {
	const bodies = new Map<string, Armed[]>();
	for (const armed of all) {
		const body = `${armed.sex} ${armed.rides} ${armed.weapon === "bow"}`;
		bodies.set(body, [...(bodies.get(body) ?? []), armed]);
	}
	return [...bodies.values()].map((some) => entry(some, some[0]));
}

const weapons = (some: readonly Armed[], { weapon, sex, rides }: Armed): Entry => {
	const names = some.map((armed) => armed.weapon);
	return worn(
		some.map((armed) => ({ id: spriteId(armed), materials: WEAPON_MATERIALS })),
		bodyActions({ shoots: weapon === "bow", rides }),
		(p, d) => drawWeapons(names, sex, p, d),
	);
};

const shields = (some: readonly Armed[], { sex, rides }: Armed): Entry => {
	const names = some.map((armed) => armed.weapon);
	return worn(
		some.map((armed) => ({ id: shieldId(armed), materials: SHIELD_MATERIALS })),
		bodyActions({ rides }),
		(p, d) => drawShields(names, sex, p, d),
	);
};

const hats = (some: readonly Worn[]): Entry => {
	const pieces = some.map(([, piece]) => piece);
	return worn(
		some.map((one) => ({ id: hatId(viewOf(one)), materials: one[1].materials })),
		playerActions(),
		(p, d) => drawHeadgear(pieces, p, d),
		(p, d) => headPoint("m", p, d),
	);
};

function cart(one: Cart): Entry {
	const turns = Array.from({ length: ROLLING_FRAMES }, (_, i) => i / ROLLING_FRAMES);
	return {
		pictures: 8 * ROLLING_FRAMES,
		files: () =>
			spritesOf([{ group: 0, frames: turns, delay: 90 }], (turn, d) => [drawCart(one, turn, d)]).flatMap((sprite) =>
				pair(equipment(cartId(one.types[0])), sprite, one.materials),
			),
	};
}

/** Creatures and townsfolk, whose file names begin with "actor_" unless the client has a place of its own for them. */
export function actorEntry<M>(
	key: string,
	actions: readonly Motion<M>[],
	colours: readonly Material[],
	draw: (mood: M, direction: number) => Cut,
	tame: (sprite: Sprite, raised: readonly number[]) => File[] = () => [],
): Entry {
	return {
		pictures: pictures(actions),
		files() {
			const [sprite] = spritesOf(actions, (mood, d) => [draw(mood, d)]);
			const kin = tame(sprite, sprite.standFirmly());
			return [...pair(raw(`${key.startsWith("actor_") ? "actors" : "monsters"}/${key}`), sprite, colours), ...kin];
		},
	};
}

/** Homunculi are creatures in other colours: their first material is dyed. */
function homunculi({ key, materials: [first, ...others] }: Creature, sprite: Sprite): File[] {
	return Object.entries(HOMUNCULI[key] ?? {}).flatMap(([id, colour]) =>
		pair(`hv/companions/companion_${id}`, sprite.speaking(cryFor(Number(id))), [
			{ ...first, tones: ramp(colour) },
			...others,
		]),
	);
}

export function creatureEntry(one: Creature): Entry {
	const colours = petColours(one);
	const draw = (mood: Mood, d: number): Cut => drawCreature(one, mood, d);
	return {
		...actorEntry(one.key, one.actions, colours, draw, (sprite, raised) => [
			...homunculi(one, sprite),
			...petFiles(one, sprite, raised, colours),
		]),
		met: "soon",
	};
}

/** The names by which the client asks for the walk sheets. */
const WALK_SHEETS: Record<Sex, string> = { m: "novice_8dir_walk", f: "novice_f_8dir_walk" };

const sheet = (sex: Sex): Entry => ({
	pictures: 128,
	met: "soon",
	async files() {
		const { walkSheet } = await import("./walk-sheet");
		return [[`hv/walk/${WALK_SHEETS[sex]}.png`, await walkSheet(sex)]];
	},
});

/** Few painters make sounds, and only those load what it takes. */
const SHARES = 3;

const sounds = (share: number): Entry => ({
	// As many would take as long.
	pictures: 2000,
	// Before a creature shows itself, its sounds are loaded, too.
	met: "soon",
	async files() {
		const { madeSounds, figureSounds } = await import("./sounds");
		return madeSounds(figureSounds().filter((_, i) => i % SHARES === share));
	},
});

/** Few have a homunculus on their first day. */
const companionSounds: Entry = {
	pictures: 500,
	async files() {
		const { madeSounds, companionSounds } = await import("./sounds");
		return madeSounds(companionSounds());
	},
};

export const catalogue = (): Entry[] => [
	...(["m", "f"] as const satisfies Sex[]).flatMap((sex) => [
		...OUTFITS.map((outfit) => body(outfit, sex)),
		hair([0], sex),
		hair([...STYLES[sex].keys()].slice(1), sex),
		sheet(sex),
	]),
	...held(drawnWeapons(), weapons),
	...held(drawnShields(), shields),
	hats(HEADGEAR),
	...CARTS.map(cart),
	...CREATURES.map(creatureEntry),
	...TOWNSFOLK.map(
		(t): Entry => ({
			...actorEntry(t.key, t.actions, t.colours, (p, d) => drawTownsman(t, p, d)),
			met: "soon",
		}),
	),
	...Array.from({ length: SHARES }, (_, share) => sounds(share)),
	companionSounds,
];
