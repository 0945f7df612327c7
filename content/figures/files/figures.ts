// Whole figures, layer by layer, as cells of palette indexes.

import type { Material } from "../../drawing/materials";
import { Sculpture } from "../../drawing/solids";
import type { Cart } from "../carts";
import type { Creature, Mood } from "../creatures/creature";
import { type Finery, Head } from "../creatures/finery";
import { project } from "../drawing/camera";
import { type Cut, type Drawing, render, renderOver } from "../drawing/raster";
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

/**
 * Body, hair and held things must take their bones from the same build, pose and direction, or
 * they would not line up when laid over one another.
 */
const build = (sex: Sex) => (sex === "f" ? WOMAN : MAN);

/**
 * Head and clothes go into one sculpture and are rendered together, so that they hide each other.
 * Hair is left to drawHair.
 */
export function drawBody(outfit: Outfit, sex: Sex, pose: Pose, direction: number): Cut {
	const b = bones(build(sex), pose, direction);
	const s = new Sculpture();
	head(s, b);
	outfit.dress(s, b, sex === "f");
	return render({ solids: s.solids, materials: outfit.materials, dabs: face(b, direction) }, direction);
}

/** What is worn leaves out what a plain figure would hide, so that one drawing serves every job. */
function plain(b: Bones): Sculpture {
	// Made afresh for each call, because callers add skirts and hair to it.
	const s = new Sculpture();
	mannequin(s, b);
	return s;
}

/**
 * What held things may be hidden by: a plain figure with a skirt and a cap of hair. Its colours do
 * not matter, since renderOver is given its solids without materials.
 */
function skirted(b: Bones, hair: number): Sculpture {
	const s = plain(b);
	skirt(s, b, SKIN, { top: 4, hem: 13, waist: 6.4, wide: 9 });
	new Hairdresser(s, b).cap(hair, 1.4);
	return s;
}

/**
 * Each thing gets a sculpture of its own, and so becomes a separate picture.
 */
const worn = (materials: readonly Material[], shape: (s: Sculpture) => void): Drawing => {
	const s = new Sculpture();
	shape(s);
	return { solids: s.solids, materials };
};

/**
 * The catalogue names the files by position, so the cuts must keep the order of the styles: style
 * 0 goes to hair_m_1 or hair_f_1. The irises are drawn with the hair and take their colours from
 * its palette.
 */
export function drawHair(styles: readonly number[], sex: Sex, pose: Pose, direction: number): Cut[] {
	const b = bones(build(sex), pose, direction);
	const dabs = irises(b, direction, EYES);
	const hair = styles.map((style) => worn(HAIR_MATERIALS, (s) => STYLES[sex][style](new Hairdresser(s, b))));
	return renderOver(
		plain(b).solids,
		hair.map((one) => ({ ...one, dabs })),
		direction,
	);
}

/**
 * One set of bones serves all the weapons, so they must share sex and poses. A name that WEAPONS
 * lacks throws.
 */
export function drawWeapons(weapons: readonly string[], sex: Sex, pose: Pose, direction: number): Cut[] {
	const b = bones(build(sex), pose, direction);
	const held = weapons.map((weapon) => worn(WEAPON_MATERIALS, (s) => WEAPONS[weapon](s, b)));
	return renderOver(skirted(b, 1.18).solids, held, direction);
}

export function drawShields(shields: readonly string[], sex: Sex, pose: Pose, direction: number): Cut[] {
	const b = bones(build(sex), pose, direction);
	const held = shields.map((shield) => worn(SHIELD_MATERIALS, (s) => holdShield(s, b, shield)));
	return renderOver(skirted(b, 1.1).solids, held, direction);
}

/** Headgear lies over the hair, and one drawing fits both sexes. */
export function drawHeadgear(pieces: readonly Headgear[], pose: Pose, direction: number): Cut[] {
	// The catalogue joins hats at the head point of "m", which must stay the build used here.
	const b = bones(MAN, pose, direction);
	const body = plain(b);
	new Hairdresser(body, b).cap(1.07, 1.4);
	const hats = pieces.map(({ shape, materials }) => worn(materials, (s) => shape(s, b.head)));
	return renderOver(body.solids, hats, direction);
}

export function drawCart({ shape, materials }: Cart, turn: number, direction: number): Cut {
	const s = new Sculpture();
	shape(s, turn);
	return render({ solids: s.solids, materials }, direction);
}

/** Where hair is joined to the body: the middle of the skull, in cell pixels. */
export function headPoint(sex: Sex, pose: Pose, direction: number): Point {
	// Body and hair both store this point as their joint, so it must come out alike for both. It
	// is rounded because action files hold whole numbers: 40.4 and 12.6 become 40 and 13.
	const { x, y } = project(bones(build(sex), pose, direction).head.origin, direction);
	return { x: Math.round(x), y: Math.round(y) };
}

/**
 * The shape fills the sculpture and also returns the dabs, so it has to run before rendering.
 */
export function drawCreature({ shape, materials }: Creature, mood: Mood, direction: number): Cut {
	const s = new Sculpture();
	const dabs = shape(s, mood, direction);
	return render({ solids: s.solids, materials, dabs }, direction);
}

/** Things that a creature wears, each over its body, in the colours of `palette`. */
export function drawFinery(
	creature: Creature,
	things: readonly Finery[],
	palette: readonly Material[],
	mood: Mood,
	direction: number,
): Cut[] {
	const body = new Sculpture();
	// The dabs are dropped, as the body only serves to hide what lies behind it.
	creature.shape(body, mood, direction);
	const head = Head.of(creature, mood);
	const drawings = things.map(({ build }) => {
		const s = new Sculpture();
		build(s, head);
		// The cuts join the pet's own sprite, which has a single palette, so they are drawn with
		// all its colours and not just those of the thing.
		return { solids: s.solids, materials: palette };
	});
	return renderOver(body.solids, drawings, direction);
}

export function drawTownsman(person: Townsman, pose: Pose, direction: number): Cut {
	const s = new Sculpture();
	const dabs = person.dress(s, bones(person.build, pose, direction), direction);
	return render({ solids: s.solids, materials: person.materials, dabs }, direction);
}
