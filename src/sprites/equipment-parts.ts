// What a character wears, and which sprite shows each piece.

import { BABY_SUPER_NOVICE, characterData, LAST_SHIELD_VIEW, SUPER_NOVICE } from "../data/jobs";
import { entryOf } from "../shell/entry-of";
import type { FigureJob } from "./looks";

interface SpriteFiles {
	spr: string;
	act: string;
	source?: string;
}

/** Which sprite is drawn for a piece of equipment; the tables give the keys of `sprites`. */
export interface EquipmentManifest {
	schema: number;
	sprites: Record<string, SpriteFiles>;
	headgear: Record<string, string>;
	weapons: Record<string, string>;
	shields: Record<string, string>;
	carts?: Record<string, string>;
}

/** View numbers are 0 for nothing worn. */
export interface Appearance {
	jobId: number;
	job: FigureJob;
	gender: string;
	hair: number;
	hairColor: number;
	weapon: number;
	/** 25 to 30 are pairs of weapons. */
	weaponType: number;
	/** A shield, or a weapon in the left hand. */
	shield: number;
	headTop: number;
	headMid: number;
	headBottom: number;
	clothColor: number;
	cartType: number;
}

const HEAD = ["headBottom", "headMid", "headTop"] as const;
export type PartKind = "cart" | (typeof HEAD)[number] | "weapon" | "shield";

export interface WornPart {
	kind: PartKind;
	/** Of the sprite. */
	id: string;
}

const FIRST_GROWN_CART = 6;

const isPair = (weaponType: number): boolean => weaponType >= 25 && weaponType <= 30;

function cartKey({ jobId, cartType }: Appearance): string {
	if (cartType === 1 && (jobId === SUPER_NOVICE || jobId === BABY_SUPER_NOVICE)) return "super";
	return jobId === BABY_SUPER_NOVICE && cartType >= FIRST_GROWN_CART ? `${cartType}/baby` : String(cartType);
}

export function wornParts(manifest: EquipmentManifest, look: Appearance): WornPart[] {
	const parts: WornPart[] = [];
	const add = (kind: PartKind, id: string | undefined): void => {
		if (id) parts.push({ kind, id });
	};
	const { gender, weapon, weaponType, shield } = look;
	if (look.cartType) add("cart", entryOf(manifest.carts, cartKey(look)));

	// A mask that reaches over two places is one thing.
	const seen = new Set([0]);
	for (const kind of HEAD) {
		const view = look[kind];
		if (!seen.has(view)) add(kind, entryOf(manifest.headgear, `${gender}/${view}`));
		seen.add(view);
	}

	const hands = `${characterData.sourceJobId(look.jobId)}/${gender}/`;
	const pair = isPair(weaponType) ? entryOf(manifest.weapons, hands + weaponType) : undefined;
	if (pair) add("weapon", pair);
	else {
		if (weapon) add("weapon", entryOf(manifest.weapons, hands + weapon));
		const inHand = shield > LAST_SHIELD_VIEW && characterData.weaponType(shield) > 0;
		if (shield) add("shield", entryOf(inHand ? manifest.weapons : manifest.shields, hands + shield));
	}
	return parts;
}
