// Every sprite there is, with the files it becomes.

import { type Material, PALETTE_LENGTH, paletteBytes, ramp } from "../../drawing/materials";
import { type Effect, makeEffect } from "../../sound/effects/effect";
import { encodeSound } from "../../sound/files/write";
import { CARTS, type Cart, ROLLING_FRAMES } from "../carts";
import type { Creature } from "../creatures/creature";
import { CREATURES } from "../creatures/index";
import { type Cell, FEET } from "../drawing/raster";
import { type Action, bodyActions, playerActions } from "../people/actions";
import { HAIR_COLOURS } from "../people/hair";
import { STYLES } from "../people/hairstyles";
import { HEADGEAR, viewOf } from "../people/headgear/index";
import type { Headgear } from "../people/headgear/shapes";
import { OUTFITS } from "../people/outfits/index";
import { dyed, type Outfit } from "../people/outfits/outfit";
import type { Pose } from "../people/pose";
import { SHIELD_MATERIALS } from "../people/shields";
import { TOWNSFOLK } from "../people/townsfolk/index";
import { WEAPON_MATERIALS } from "../people/weapons";
import { soundFiles } from "../sounds/index";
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
	drawShield,
	drawTownsman,
	drawWeapon,
	headPoint,
	type Point,
	type Sex,
} from "./figures";
import { equipment, raw } from "./names";
import { Sprite } from "./sprites";
import { walkSheet } from "./walk-sheet";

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

/** Draws every frame of every action in eight directions. */
function spriteOf<M>(
	motions: readonly Motion<M>[],
	draw: (mood: M, direction: number) => Cell,
	joint?: (mood: M, direction: number) => Point,
): Sprite {
	const sprite = new Sprite();
	const seen = new Map<M, ReturnType<Sprite["place"]>[]>();
	for (const motion of motions) {
		for (const d of DIRECTIONS) {
			const frames = motion.frames.map((mood, i) => {
				const places = seen.get(mood) ?? [];
				seen.set(mood, places);
				places[d] ??= sprite.place(draw(mood, d));
				const at = joint?.(mood, d);
				return {
					...places[d],
					joint: at && { x: at.x - FEET.x, y: at.y - FEET.y },
					event: motion.events?.find(([frame]) => frame === i)?.[1],
				};
			});
			sprite.actions[motion.group * 8 + d] = { frames, delay: motion.delay };
		}
	}
	return sprite;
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
			const sprite = spriteOf(
				actions,
				(p, d) => drawBody(outfit, sex, p, d),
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

function hair(style: number, sex: Sex): Entry {
	const actions = playerActions();
	return {
		pictures: pictures(actions),
		met: style ? "soon" : "first",
		files: () => [
			...pair(
				raw(`hair_${sex}_${style + 1}`),
				spriteOf(
					actions,
					(p, d) => drawHair(style, sex, p, d),
					(p, d) => headPoint(sex, p, d),
				),
				HAIR_COLOURS[0],
			),
			...HAIR_COLOURS.map((colours, c): File => [raw(`pal_hair_${sex}_${style + 1}_${c}.pal`), paletteBytes(colours)]),
		],
	};
}

/** What is worn over a body: it shares the body's poses, and hangs from the head where it has a joint there. */
function layer(
	id: string,
	actions: readonly Action[],
	materials: readonly Material[],
	draw: (pose: Pose, direction: number) => Cell,
	joint?: (pose: Pose, direction: number) => Point,
): Entry {
	return {
		pictures: pictures(actions),
		files: () => pair(equipment(id), spriteOf(actions, draw, joint), materials),
	};
}

const weapon = (armed: Armed): Entry =>
	layer(
		spriteId(armed),
		bodyActions({ shoots: armed.weapon === "bow", rides: armed.rides }),
		WEAPON_MATERIALS,
		(p, d) => drawWeapon(armed.weapon, armed.sex, p, d),
	);

const shield = (armed: Armed): Entry =>
	layer(shieldId(armed), bodyActions({ rides: armed.rides }), SHIELD_MATERIALS, (p, d) =>
		drawShield(armed.weapon, armed.sex, p, d),
	);

const hat = (piece: Headgear, view: number): Entry =>
	layer(
		hatId(view),
		playerActions(),
		piece.materials,
		(p, d) => drawHeadgear(piece, p, d),
		(p, d) => headPoint("m", p, d),
	);

function cart(one: Cart): Entry {
	const turns = Array.from({ length: ROLLING_FRAMES }, (_, i) => i / ROLLING_FRAMES);
	return {
		pictures: 8 * ROLLING_FRAMES,
		files: () =>
			pair(
				equipment(cartId(one.types[0])),
				spriteOf([{ group: 0, frames: turns, delay: 90 }], (turn, d) => drawCart(one, turn, d)),
				one.materials,
			),
	};
}

/** Creatures and townsfolk, whose file names begin with "actor_" unless the client has a place of its own for them. */
export function actorEntry<M>(
	key: string,
	actions: readonly Motion<M>[],
	colours: readonly Material[],
	draw: (mood: M, direction: number) => Cell,
): Entry {
	return {
		pictures: pictures(actions),
		files() {
			const sprite = spriteOf(actions, draw);
			sprite.standFirmly();
			return pair(raw(`${key.startsWith("actor_") ? "actors" : "monsters"}/${key}`), sprite, colours);
		},
	};
}

/** Homunculi are creatures in other colours: their first material is dyed. */
function creature(one: Creature): Entry {
	const wild = actorEntry(one.key, one.actions, one.materials, (m, d) => drawCreature(one, m, d));
	const tame = Object.entries(HOMUNCULI[one.key] ?? {});
	return {
		...wild,
		met: "soon",
		async files() {
			const files = await wild.files();
			const [spr, act] = files.map(([, bytes]) => bytes);
			const kin = tame.flatMap(([id, colour]): File[] => {
				const [first, ...others] = one.materials;
				const dyed = Uint8Array.from(spr);
				dyed.set(paletteBytes([{ ...first, tones: ramp(colour) }, ...others]), spr.length - PALETTE_LENGTH);
				return [
					[`hv/companions/companion_${id}.spr`, dyed],
					[`hv/companions/companion_${id}.act`, act],
				];
			});
			return [...files, ...kin];
		},
	};
}

/** The names by which the client asks for the walk sheets. */
const WALK_SHEETS: Record<Sex, string> = { m: "novice_8dir_walk", f: "novice_f_8dir_walk" };

const sheet = (sex: Sex): Entry => ({
	pictures: 128,
	met: "soon",
	files: async () => [[`hv/walk/${WALK_SHEETS[sex]}.png`, await walkSheet(sex)]],
});

/** Making a sound takes about as long as this many pictures. */
const SOUND = 30;

const sound = ([file, effect]: readonly [string, Effect]): Entry => ({
	pictures: SOUND,
	// Before a creature shows itself, its sounds are loaded, too.
	met: "soon",
	files: async () => [[file, await encodeSound(file, await makeEffect(effect))]],
});

export const catalogue = (): Entry[] => [
	...(["m", "f"] as const satisfies Sex[]).flatMap((sex) => [
		...OUTFITS.map((outfit) => body(outfit, sex)),
		...STYLES[sex].map((_, style) => hair(style, sex)),
		sheet(sex),
	]),
	...drawnWeapons().map(weapon),
	...drawnShields().map(shield),
	...HEADGEAR.map((worn) => hat(worn[1], viewOf(worn))),
	...CARTS.map(cart),
	...CREATURES.map(creature),
	...TOWNSFOLK.map(
		(t): Entry => ({
			...actorEntry(t.key, t.actions, t.colours, (p, d) => drawTownsman(t, p, d)),
			met: "soon",
		}),
	),
	...soundFiles().map(sound),
];
