// Whole figures, layer by layer, as cells of palette indexes.

import { Sculpture } from "../../drawing/solids";
import type { Cart } from "../carts";
import type { Creature, Mood } from "../creatures/creature";
import { type Cell, project, render } from "../drawing/raster";
import { skirt } from "../people/garments";
import { EYES, HAIR_MATERIALS, Hairdresser } from "../people/hair";
import { STYLES } from "../people/hairstyles";
import type { Headgear } from "../people/headgear/shapes";
import type { Outfit } from "../people/outfits/outfit";
import { face, head, irises, mannequin, SKIN } from "../people/person";
import { type Bones, bones, MAN, type Pose, WOMAN } from "../people/pose";
import { holdShield, SHIELD_MATERIALS } from "../people/shields";
import type { Townsman } from "../people/townsfolk/townsman";
import { WEAPON_MATERIALS, WEAPONS } from "../people/weapons";

export type Sex = "m" | "f";

export interface Point {
	x: number;
	y: number;
}

const build = (sex: Sex) => (sex === "f" ? WOMAN : MAN);

function dressed(outfit: Outfit, sex: Sex, b: Bones): Sculpture {
	const s = new Sculpture();
	head(s, b);
	outfit.dress(s, b, sex === "f");
	return s;
}

export function drawBody(outfit: Outfit, sex: Sex, pose: Pose, direction: number): Cell {
	const b = bones(build(sex), pose, direction);
	return render(dressed(outfit, sex, b).solids, direction, outfit.materials, "body", face(b, direction));
}

export function drawHair(style: number, sex: Sex, pose: Pose, direction: number): Cell {
	const b = bones(build(sex), pose, direction);
	const s = new Sculpture();
	mannequin(s, b);
	s.layer = "hair";
	STYLES[sex][style](new Hairdresser(s, b));
	return render(s.solids, direction, HAIR_MATERIALS, "hair", irises(b, direction, EYES));
}

/** Weapons leave out what a plain figure would hide, so that one drawing serves every job. */
export function drawWeapon(weapon: string, sex: Sex, pose: Pose, direction: number): Cell {
	const b = bones(build(sex), pose, direction);
	const s = new Sculpture();
	mannequin(s, b);
	skirt(s, b, SKIN, { top: 4, hem: 13, waist: 6.4, wide: 9 });
	new Hairdresser(s, b).cap(1.18, 1.4);
	s.layer = "weapon";
	WEAPONS[weapon](s, b);
	return render(s.solids, direction, WEAPON_MATERIALS, "weapon");
}

/** Headgear lies over the hair, and one drawing fits both sexes. */
export function drawHeadgear({ shape, materials }: Headgear, pose: Pose, direction: number): Cell {
	const b = bones(MAN, pose, direction);
	const s = new Sculpture();
	mannequin(s, b);
	new Hairdresser(s, b).cap(1.07, 1.4);
	s.layer = "weapon";
	shape(s, b.head);
	return render(s.solids, direction, materials, "weapon");
}

export function drawShield(shield: string, sex: Sex, pose: Pose, direction: number): Cell {
	const b = bones(build(sex), pose, direction);
	const s = new Sculpture();
	mannequin(s, b);
	skirt(s, b, SKIN, { top: 4, hem: 13, waist: 6.4, wide: 9 });
	new Hairdresser(s, b).cap(1.1, 1.4);
	s.layer = "weapon";
	holdShield(s, b, shield);
	return render(s.solids, direction, SHIELD_MATERIALS, "weapon");
}

export function drawCart({ shape, materials }: Cart, turn: number, direction: number): Cell {
	const s = new Sculpture();
	shape(s, turn);
	return render(s.solids, direction, materials, "body");
}

/** Where hair is joined to the body: the middle of the skull, in cell pixels. */
export function headPoint(sex: Sex, pose: Pose, direction: number): Point {
	const { x, y } = project(bones(build(sex), pose, direction).head.origin, direction);
	return { x: Math.round(x), y: Math.round(y) };
}

export function drawCreature(creature: Creature, mood: Mood, direction: number): Cell {
	const s = new Sculpture();
	const painted = creature.shape(s, mood, direction);
	return render(s.solids, direction, creature.materials, "body", painted);
}

export function drawTownsman(person: Townsman, pose: Pose, direction: number): Cell {
	const s = new Sculpture();
	const painted = person.dress(s, bones(person.build, pose, direction), direction);
	return render(s.solids, direction, person.materials, "body", painted);
}
