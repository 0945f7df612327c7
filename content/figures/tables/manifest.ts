// The equipment manifest: which drawing shows each weapon, shield, hat and cart.

import { CARTS } from "../carts";
import { codeOf } from "../files/names";
import { HEADGEAR, viewOf } from "../people/headgear/index";
import { SHIELD_VIEWS } from "../people/shields";
import { dressedJobs, rides } from "./appearance";
import { type Armed, drawnWeapons, spriteId, weaponRows } from "./arms";

export const hatId = (view: number): string => codeOf(`headgear ${view}`);
export const cartId = (type: string): string => codeOf(`cart ${type}`);
/**
 * Here weapon holds a key of SHIELD_VIEWS. The first word of the text keeps it apart from the one
 * that spriteId encodes.
 */
export const shieldId = ({ weapon, sex, rides }: Armed): string =>
	codeOf(`shield ${weapon} ${sex} ${rides ? "riding" : "on foot"}`);

/**
 * Four drawings for each shield, whether or not a job uses them: two sexes, each on foot and
 * riding.
 */
export const drawnShields = (): Armed[] =>
	Object.keys(SHIELD_VIEWS).flatMap((weapon) =>
		(["f", "m"] as const).flatMap((sex) => [false, true].map((rides) => ({ weapon, sex, rides }))),
	);

function shieldRows(): Record<string, string> {
	return Object.fromEntries(
		dressedJobs().flatMap(({ job, sex }) =>
			Object.entries(SHIELD_VIEWS).flatMap(([weapon, views]) => {
				// This rides is the imported function, asked about the outfit; in shieldId and
				// drawnShields the same name is a plain flag.
				const id = shieldId({ weapon, sex, rides: rides(job.outfit) });
				return views.map((view) => [`${job.id}/${sex}/${view}`, id]);
			}),
		),
	);
}

export function manifest(): object {
	const hats = HEADGEAR.map(viewOf);
	// Ids paired with a readable source. The source leaves out riding, so the drawings on foot and
	// in the saddle share it while their ids differ.
	const ids: [id: string, source: string][] = [
		...drawnWeapons().map((one): [string, string] => [spriteId(one), `${one.weapon}_${one.sex}`]),
		...drawnShields().map((one): [string, string] => [shieldId(one), `${one.weapon}_${one.sex}`]),
		...hats.map((view): [string, string] => [hatId(view), `headgear_${view}`]),
		...CARTS.map(({ types }): [string, string] => [cartId(types[0]), `cart_${types[0]}`]),
	];
	// The rows below point to sprites by id, so both sides must build ids with the same functions.
	// A hat has one drawing for both sexes, and a cart's types all lead to the drawing named after
	// the first of them.
	return {
		schema: 1,
		sprites: Object.fromEntries(ids.map(([id, source]) => [id, { spr: `${id}.spr`, act: `${id}.act`, source }])),
		headgear: Object.fromEntries(hats.flatMap((view) => ["f", "m"].map((sex) => [`${sex}/${view}`, hatId(view)]))),
		weapons: weaponRows(),
		shields: shieldRows(),
		carts: Object.fromEntries(CARTS.flatMap(({ types }) => types.map((type) => [type, cartId(types[0])]))),
	};
}
