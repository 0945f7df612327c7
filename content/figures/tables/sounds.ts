// Which sounds an attack makes: the swing by its motion, the blow by its weapon.

import { bodyActions } from "../people/actions";
import { OUTFITS } from "../people/outfits/index";
import { JOBS, YOUNG_SUPER_NOVICE } from "./jobs";
import { Weapon } from "./weapon-types";

const SWINGS: Record<string, string> = {
	punch: "fist_swing.wav",
	slash: "blade_swing.wav",
	thrust: "thrust.wav",
	draw: "bow_shot.wav",
};
/** Jobs whose weapons are heavy. */
const STRONG = new Set(["blacksmith", "merchant", "crusader", "crusader_riding"]);

interface Cue {
	file: string;
	/** Share of the attack after which it starts. */
	time: number;
}

const firstChild = 4023;

/** Who swings alike, and what is heard of it by attack action. Drawn jobs and sexes; children swing like their elders. */
export function attackCues(): { drawn: string[]; cues: Record<string, Cue[]> }[] {
	const alike = new Map<string, { drawn: string[]; cues: Record<string, Cue[]> }>();
	for (const { id, outfit: key } of JOBS) {
		const outfit = OUTFITS.find((one) => one.key === key);
		const cues: Record<string, Cue[]> = {};
		for (const action of bodyActions(outfit ?? {})) {
			const swing = SWINGS[action.name];
			if (!swing) continue;
			const strike = action.events?.find(([, name]) => name === "atk")?.[0] ?? 0;
			// Air is heard before the blow falls, a bow when the string is let go.
			const start = (action.name === "draw" ? strike : strike - 1) / action.frames.length;
			const file = action.name === "slash" && STRONG.has(key) ? "heavy_swing.wav" : swing;
			for (let d = 0; d < 8; d++) cues[action.group * 8 + d] = [{ file, time: Math.round(start * 100) / 100 }];
		}
		const heard = JSON.stringify(cues);
		const row = alike.get(heard) ?? { drawn: [], cues };
		alike.set(heard, row);
		row.drawn.push(`${id}/f`, `${id}/m`);
		const child = id === 23 ? YOUNG_SUPER_NOVICE : id < 22 ? firstChild + id : undefined;
		if (child !== undefined) row.drawn.push(`${child}/f`, `${child}/m`);
	}
	return [...alike.values()];
}

const HITS: Record<string, readonly number[]> = {
	"fist_hit.wav": [Weapon.none, Weapon.book],
	"blade_hit.wav": [
		Weapon.dagger,
		Weapon.sword,
		Weapon.greatsword,
		Weapon.axe,
		Weapon.greataxe,
		25,
		26,
		27,
		28,
		29,
		30,
	],
	"blunt_hit.wav": [Weapon.mace, Weapon.greatmace, Weapon.staff, Weapon.greatstaff, Weapon.instrument],
	"pierce_hit.wav": [Weapon.spear, Weapon.lance, Weapon.katar, Weapon.knuckle, Weapon.shuriken],
	"arrow_hit.wav": [Weapon.bow, Weapon.pistol, Weapon.rifle, Weapon.gatling, Weapon.shotgun, Weapon.launcher],
	"whip_hit.wav": [Weapon.whip],
};

export const weaponHitSounds = (): Record<string, string> =>
	Object.fromEntries(Object.entries(HITS).flatMap(([file, types]) => types.map((type) => [type, file])));
