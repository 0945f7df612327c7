// What every skill, state, skill unit and level gained looks like: which effects a skill shows in which phase, and the
// rows that each effect is made of.

import made from "./made/effect-recipes";

export type EffectId = number | string;
/** One effect, or several at once. */
export type EffectRef = EffectId | readonly EffectId[];

/**
 * One thing that an effect is made of. Kinds read fields of their own beside these; times are milliseconds, lengths half
 * world units, angles degrees.
 */
export interface EffectRecipeRow {
	readonly type?: string;
	/** One of them is heard. */
	readonly sounds?: readonly string[];
	/** It follows whoever it plays on. */
	readonly attachedEntity?: boolean;
	readonly [field: string]: unknown;
}

export interface SkillEffectRow {
	readonly beginCastEffectId?: EffectRef;
	readonly beforeHitEffectId?: EffectRef;
	readonly beforeHitEffectIdOnCaster?: EffectRef;
	readonly hitEffectId?: EffectRef;
	readonly hitEffectIdOnCaster?: EffectRef;
	readonly effectId?: EffectRef;
	readonly effectIdOnCaster?: EffectRef;
	readonly successEffectId?: EffectRef;
	readonly successEffectIdOnCaster?: EffectRef;
	readonly releaseEffectId?: EffectRef;
	readonly hideCastAura?: boolean;
	readonly hideCastBar?: boolean;
}

interface RecipeProfile {
	/** The skill's code, lower case. */
	id: string;
	dbId: string | number;
	name: string;
	type: string;
	targetType: string;
}

export interface SpriteLayer {
	/** The image; below zero nothing is drawn. */
	readonly spr: number;
	/** 0 for one of the palette images, 1 for a true-colour one. */
	readonly sprType: number;
	readonly x: number;
	readonly y: number;
	readonly sx: number;
	readonly sy: number;
	readonly mirror: boolean;
	readonly angle: number;
	readonly color: readonly number[];
}

interface SpriteAction {
	readonly delay: number;
	readonly frames: readonly { readonly layers: readonly SpriteLayer[] }[];
}

/** A sprite already cut into pages of textures. */
export interface EffectSprite {
	/** Where each image lies on its page, which is `sw` by `sh` large. The palette images come first. */
	readonly frames: readonly { file: string; x: number; y: number; w: number; h: number; sw: number; sh: number }[];
	/** How many of them are palette images. */
	readonly indexed: number;
	readonly actions: readonly SpriteAction[];
}

interface EffectModel {
	readonly file: string;
	readonly textures: Readonly<Record<string, string>>;
}

type Table<T> = Readonly<Record<string, T>>;

export interface EffectRecipes {
	readonly skills: Table<SkillEffectRow>;
	/** By the skill's number; the wedding skills are added at start-up. */
	readonly profiles: Record<string, RecipeProfile>;
	readonly effects: Table<readonly EffectRecipeRow[]>;
	readonly sprites: Table<EffectSprite>;
	readonly models: Table<EffectModel>;
	readonly textures: Table<string>;
	readonly quotes: Table<readonly string[]>;
	/** Diameters of the ring on the ground, from level 1 on. */
	readonly castSizes: Table<readonly number[]>;
	readonly companions?: Table<string>;
	/** What is shown on somebody for as long as a state lasts. */
	readonly states: Table<EffectId>;
	readonly statusEffects: Table<EffectId>;
	/** One of them is heard when the status begins. */
	readonly statusSounds: Table<readonly string[]>;
	/** By the class of a skill unit; -1 shows nothing at all. */
	readonly units: Table<EffectId>;
	readonly levelEffects: Table<EffectId>;
}

export const effectRecipes: EffectRecipes = made;
