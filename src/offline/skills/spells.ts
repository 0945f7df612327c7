// Spells of the demo character: bolts that fall one by one, and storms that come in waves.

import { askHost } from "../../game/music";
import { clock } from "../../shell/clock";
import { BLUE, YELLOW } from "../../shell/colors";
import {
	awayFrom,
	type Cast,
	centreOf,
	later,
	luck,
	ORANGE,
	push,
	refuse,
	type Skill,
	type SkillRow,
	spend,
	standStill,
	victim,
	within,
} from "./skill";

/** Damage for each point of INT, by chance, and always. */
type Power = readonly [int: number, chance: number, sure: number];

/**
 * The rounding covers the INT share and the chance together, and the sure part is added
 * afterwards, so it should be a whole number if the damage is to be one. With 20 INT and [0.95, 5,
 * 10], the INT share is 19; what luck(5) gives is added to it, the sum is rounded, and 10 comes on
 * top.
 */
const damage = ({ game }: Cast, [int, chance, sure]: Power): number =>
	Math.round(game.charInt * int + luck(chance)) + sure;

/** As far as the caster sees; some spells are refused beyond it. */
const SIGHT = 14;

interface Bolts {
	color: string;
	/**
	 * A function, because the number hangs on the cast: the skill's level, a fixed five, or the
	 * hits of its profile.
	 */
	count(cast: Cast): number;
	interval?: number;
	power?: Power;
	/** The caster stops for it, and aims only at what is in sight. */
	steady?: boolean;
	/** From the fifth on they drive their victim away. */
	pushes?: boolean;
}

/**
 * Makes the skill for one row of the table. Both refusals stand before spend, so a cast without a
 * fitting victim ends before anything is spent.
 */
const bolts =
	(id: string, { color, count, interval = 180, power = [0.95, 5, 10], steady, pushes }: Bolts): Skill =>
	(cast) => {
		const { game, name } = cast;
		const monster = victim(cast, SIGHT, true);
		if (!monster) return refuse(cast, `No target in range for ${name}!`);
		if (steady) {
			if (awayFrom(cast, monster.mesh.position) > SIGHT) return refuse(cast, `Target too far for ${name}!`);
			standStill(cast);
		}
		spend(cast, "!!");
		// Each bolt gets its own delay from the moment of casting: at level 3 with the usual
		// interval they are due at 0, 180 and 360.
		for (let bolt = 0; bolt < count(cast); bolt++) {
			later(cast, bolt * interval, () => {
				// Asked again for each bolt, since the victim may have fallen to an earlier one. A
				// bolt that finds it unfit is dropped without a message, and the later ones ask
				// for themselves.
				if (!game.validSkillMonster(monster)) return;
				// Bolts count from 0, so 4 is the fifth; of seven bolts the last three push. The
				// direction comes from where the player stands when the bolt lands, not where the
				// spell was cast.
				if (pushes && bolt >= 4) push(monster, game.playerMesh!.position, 0.4);
				game.launchMagicHit(id, monster, damage(cast, power), true, color);
			});
		}
		return true;
	};

interface Storm {
	color: string;
	radius: number;
	power: Power;
	/**
	 * The first delay is counted from the cast and is 0 when left out.
	 */
	waves: readonly [count: number, interval: number, first?: number];
	says?: string;
	sound?: string;
	steady?: boolean;
}

/**
 * Unlike a bolt, a storm needs no victim: it is bound to a place and is spent even if nobody
 * stands there.
 */
const storm =
	(id: string, { color, radius, power, waves: [count, interval, first = 0], says, sound, steady }: Storm): Skill =>
	(cast) => {
		const { game, name } = cast;
		const centre = centreOf(cast);
		if (steady) {
			if (awayFrom(cast, centre) > SIGHT) return refuse(cast, `Target too far for ${name}!`);
			standStill(cast);
		}
		spend(cast, "!!");
		if (says) game.spawnNotificationPopup(says, color);
		// Louder than the audio manager lets any effect be.
		if (sound) askHost((host) => host.play(sound, 0.3));
		// Storm Gust with [10, 450, 450] strikes first at 450 and last at 450 + 9 * 450 = 4500;
		// Lord of Vermilion with [4, 200] strikes at 0, 200, 400 and 600.
		for (let wave = 0; wave < count; wave++) {
			later(cast, first + wave * interval, () => {
				// Looked up anew in each wave, so a monster that walks in is struck from then on,
				// and one that has left is spared.
				for (const monster of within(cast, centre, radius)) {
					game.magicHit(id, monster, damage(cast, power), true, color);
				}
			});
		}
		return true;
	};

function sightrasher(cast: Cast): boolean {
	const { game } = cast;
	spend(cast, "!!");
	const { x, z } = game.playerMesh!.position;
	const struck = within(cast, { x, z }, 4.8);
	for (const monster of struck) {
		game.magicHit("wz_sightrasher", monster, damage(cast, [3.6, 15, 30]), true, ORANGE);
		// Pushed after the hit and away from the spot read at the start, the same one the circle
		// of 4.8 was drawn around.
		push(monster, { x, z }, 1.5);
	}
	game.spawnNotificationPopup(`Sightrasher blasted ${struck.length} enemy(s)!`, ORANGE);
	return true;
}

const MUD = "#a3e635";

function quagmire(cast: Cast): boolean {
	const { game } = cast;
	spend(cast, "!!");
	const slowed = within(cast, centreOf(cast), 6);
	for (const monster of slowed) {
		// An end time, not a remaining time: a second cast moves the end and does not add to it.
		// Cast at 1000 it ends at 16000; cast again at 5000, at 20000.
		monster.slowUntil = clock() + 15_000;
		const { x, y, z } = monster.mesh.position;
		game.spawnDamagePopup(x, y + 0.8, z, "SLOWED", false, false, MUD);
	}
	game.spawnNotificationPopup(`Quagmire slowed ${slowed.length} monster(s)!`, MUD);
	return true;
}

const byLevel = ({ level }: Cast): number => level;

/**
 * The id stands twice in rows made by bolts or storm: once for the table and once for the hits it
 * sends. Nothing ties the two together, so change both.
 */
export const demoSpells: readonly SkillRow[] = [
	["mg_firebolt", "Fire Bolt", 30, bolts("mg_firebolt", { color: ORANGE, count: byLevel, steady: true })],
	["mg_coldbolt", "Cold Bolt", 30, bolts("mg_coldbolt", { color: BLUE, count: byLevel })],
	["mg_lightningbolt", "Lightning Bolt", 30, bolts("mg_lightningbolt", { color: YELLOW, count: byLevel })],
	[
		"mg_soulstrike",
		"Soul Strike",
		18,
		bolts("mg_soulstrike", { color: "#c084fc", count: () => 5, interval: 70, power: [1.5, 8, 15] }),
	],
	[
		"wz_jupitel",
		"Jupitel Thunder",
		38,
		bolts("wz_jupitel", {
			color: YELLOW,
			// Seven hits apply only where the profile gives none; a 0 in the profile is kept and
			// would let no bolt fall.
			count: ({ context }) => context?.profile?.hits ?? 7,
			power: [1.5, 10, 15],
			pushes: true,
		}),
	],
	[
		"wz_stormgust",
		"Storm Gust",
		78,
		storm("wz_stormgust", {
			color: BLUE,
			radius: 6.5,
			power: [4.2, 25, 50],
			waves: [10, 450, 450],
			says: "Storm Gust unleashed! (Blizzard AOE)",
			sound: "novice_attack.mp3",
			steady: true,
		}),
	],
	[
		"wz_lord",
		"Lord of Vermilion",
		74,
		storm("wz_lord", {
			color: YELLOW,
			radius: 7,
			power: [3.5, 20, 40],
			waves: [4, 200],
			says: "Lord of Vermilion strikes! (Thunder AOE)",
		}),
	],
	[
		"wz_meteorstorm",
		"Meteor Storm",
		60,
		storm("wz_meteorstorm", {
			color: ORANGE,
			radius: 6.5,
			power: [3.8, 22, 35],
			waves: [5, 1000, 750],
			says: "Meteors raining from sky! (Fire AOE)",
		}),
	],
	[
		"wz_heavendrive",
		"Heaven's Drive",
		36,
		storm("wz_heavendrive", { color: "#d97706", radius: 5, power: [1.6, 8, 15], waves: [5, 90] }),
	],
	["wz_sightrasher", "Sightrasher", 35, sightrasher],
	["wz_quagmire", "Quagmire", 15, quagmire],
];
