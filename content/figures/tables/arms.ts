// Which drawing each weapon of each job is shown with, for the equipment manifest.

import type { Sex } from "../files/figures";
import { codeOf } from "../files/names";
import { dressedJobs, rides } from "./appearance";
import { Weapon, weaponActions, weaponTypesByView } from "./weapon-types";

/**
 * Types may share a drawing, as spear and lance do. A type with no entry here is passed over by
 * wielded, and so gets neither a drawing nor a row.
 */
const SHAPES: Record<number, string> = {
	[Weapon.dagger]: "dagger",
	[Weapon.sword]: "sword",
	[Weapon.greatsword]: "greatsword",
	[Weapon.spear]: "spear",
	[Weapon.lance]: "spear",
	[Weapon.axe]: "axe",
	[Weapon.greataxe]: "greataxe",
	[Weapon.mace]: "mace",
	[Weapon.greatmace]: "mace",
	[Weapon.staff]: "staff",
	[Weapon.greatstaff]: "greatstaff",
	[Weapon.bow]: "bow",
	[Weapon.knuckle]: "knuckles",
	[Weapon.instrument]: "lute",
	[Weapon.whip]: "whip",
	[Weapon.book]: "book",
	[Weapon.katar]: "katars",
	25: "daggers",
	26: "swords",
	27: "axes",
	28: "daggerAndSword",
	29: "daggerAndAxe",
	30: "swordAndAxe",
};

/** One drawing of a weapon: in whose hands, on foot or in the saddle. */
export interface Armed {
	weapon: string;
	sex: Sex;
	rides: boolean;
}

/**
 * This text both tells drawings apart in drawnWeapons and is what spriteId encodes, so changing
 * its wording changes the ids.
 */
const nameOf = ({ weapon, sex, rides }: Armed): string => `weapon ${weapon} ${sex} ${rides ? "riding" : "on foot"}`;
export const spriteId = (armed: Armed): string => codeOf(nameOf(armed));

/**
 * One entry for each dressed job, sex and weapon type that has a shape. A job without a row in
 * weaponActions adds none.
 */
function wielded(): { key: string; type: number; armed: Armed }[] {
	const rows = weaponActions();
	return dressedJobs().flatMap(({ job, sex }) => {
		const row = rows[job.id] ?? {};
		// An array holds the women's motions first and the men's second; anything else serves both
		// sexes.
		const motions = Array.isArray(row) ? row[sex === "f" ? 0 : 1] : row;
		return Object.keys(motions)
			.map(Number)
			.filter((type) => SHAPES[type])
			.map((type) => ({
				key: `${job.id}/${sex}`,
				type,
				armed: { weapon: SHAPES[type], sex, rides: rides(job.outfit) },
			}));
	});
}

/** Every weapon that must be drawn. */
export const drawnWeapons = (): Armed[] => [
	...new Map(wielded().map(({ armed }) => [nameOf(armed), armed] as const)).values(),
];

/**
 * Keys are job, sex and view, as in 7/m/ followed by the view. Jobs of the same sex with the same
 * weapon shape share one id if both ride or both walk.
 */
export function weaponRows(): Record<string, string> {
	const views = Object.entries(weaponTypesByView());
	return Object.fromEntries(
		wielded().flatMap(({ key, type, armed }) => {
			const id = spriteId(armed);
			// Several views can be of one type, and each gets its own key with the same id.
			return views.filter(([, of]) => of === type).map(([view]) => [`${key}/${view}`, id]);
		}),
	);
}
