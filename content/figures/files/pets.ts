// What creatures can do once they are somebody's pets: tricks, put together from the pictures that there are, and things
// to wear, each drawn over the pet from every side and carried along by its head.

import type { Material } from "../../drawing/materials";
import type { Creature, Mood } from "../creatures/creature";
import { headAt, WARDROBE } from "../creatures/finery";
import { project } from "../drawing/camera";
import type { File } from "./catalogue";
import { drawFinery } from "./figures";
import type { Laid, Sprite } from "./sprites";

/** A frame of a trick: how far round the pet has turned, in eighths, and how high it is. */
type Step = readonly [turn: number, lift: number];

/** In the order in which the client counts its actions, after those that everybody has. */
const TRICKS: readonly (readonly Step[])[] = [
	// A leap, once round in the air.
	[
		[0, 0],
		[1, 6],
		[2, 11],
		[3, 14],
		[4, 15],
		[5, 14],
		[6, 11],
		[7, 6],
		[0, 0],
		[0, 3],
		[0, 0],
	],
	// Two hops.
	[
		[0, 0],
		[0, 4],
		[0, 6],
		[0, 4],
		[0, 0],
		[0, 4],
		[0, 6],
		[0, 4],
		[0, 0],
	],
	// A look to either side.
	[
		[0, 0],
		[-1, 1],
		[-1, 0],
		[-1, 0],
		[0, 1],
		[1, 1],
		[1, 0],
		[1, 0],
		[0, 0],
	],
	// Round on the spot.
	[
		[0, 0],
		[1, 0],
		[2, 0],
		[3, 0],
		[4, 0],
		[5, 0],
		[6, 0],
		[7, 0],
		[0, 0],
	],
];
const STEP_MS = 90;
const ATTACK = 2;

export const petColours = ({ key, materials }: Creature): readonly Material[] => [
	...materials,
	...Object.values(WARDROBE[key] ?? {}).flatMap((thing) => thing.materials),
];

/** Teaches the sprite its tricks, and gives the actions of whoever wears something. */
export function petFiles(
	pet: Creature,
	sprite: Sprite,
	raised: readonly number[],
	colours: readonly Material[],
): File[] {
	const wardrobe = Object.entries(WARDROBE[pet.key] ?? {});
	if (!wardrobe.length) return [];
	const calm = pet.actions[0]!.frames[0]!;
	/** Of each frame: how it looks, from which side, and how high it is besides. */
	const shown = pet.actions.flatMap(({ frames }) =>
		raised.map((_, side) => frames.map((mood) => ({ mood, side, lift: 0 }))),
	);
	const cry = pet.actions[ATTACK]!.events?.[0]?.[1];
	for (const trick of TRICKS)
		for (const side of raised.keys()) {
			const steps = trick.map(([turn, lift]) => ({ mood: calm, side: (side + turn + 8) % 8, lift }));
			shown.push(steps);
			const frames = steps.map(({ side: from, lift }, i) => {
				const { image, x, y } = sprite.actions[from]!.frames[0]!;
				return { image, x, y: y - lift, event: i ? undefined : cry };
			});
			sprite.actions.push({ frames, delay: STEP_MS });
		}

	const heads = new Map<Mood, ReturnType<typeof headAt>>();
	const headIn = (mood: Mood, side: number) => {
		const head = heads.get(mood) ?? headAt(pet, mood);
		heads.set(mood, head);
		return project(head, side);
	};
	const sides = raised.map((up, side) =>
		drawFinery(
			pet,
			wardrobe.map(([, thing]) => thing),
			colours,
			calm,
			side,
		).map((cut): Laid => {
			const laid = sprite.place(cut);
			return { ...laid, y: laid.y - up };
		}),
	);
	return wardrobe.map(([view], thing): File => {
		const over = (action: number, frame: number): Laid => {
			const { mood, side, lift } = shown[action]![frame]!;
			const { image, x, y } = sides[side]![thing]!;
			const [now, before] = [headIn(mood, side), headIn(calm, side)];
			return { image, x: x + Math.round(now.x - before.x), y: y + Math.round(now.y - before.y) - lift };
		};
		return [`hv/companions/pet_accessory_${view}.act`, sprite.act(over)];
	});
}
