// Spells that the demo character doesn't know, but others do who play without a map server.

import type { ReleasedCast } from "../../game/cast";
import type { Gameplay } from "../../game/gameplay";
import type { SpellProfile } from "../../game/spell-profile";
import type { Waypoint } from "../../maps/map";
import { clock } from "../../shell/clock";
import { BLUE, YELLOW } from "../../shell/colors";
import { type LocalMonster, localMonsters } from "../monsters";
import { layField, raiseIceWall } from "./fields";
import { FROZEN } from "./hits";
import { play } from "./sights";

/**
 * Adds one method to the game, which pays for a spell, announces it and runs the action kept under
 * the spell's id. The actions sit in a map built once at installation. Those that need a creature
 * pass through onTarget, those that strike an area use hitAround, and repeated strikes are spread
 * over time by inTurn. Damage worked out here goes to game.magicHit, while freezing and petrifying
 * only write an end time on the creature.
 */
declare module "../../game/gameplay" {
	interface Gameplay {
		executeAdditionalMagic(profile: SpellProfile, context: ReleasedCast): void;
	}
}

const PETRIFIED = 10_000;

/** What a spell without chance does; `power` is its share of the caster's intelligence. */
const spellDamage = (int: number, power: number): number => Math.max(1, Math.round((int || 1) * power + 15));

export function installMoreSpells(game: Gameplay): void {
	const living = (): LocalMonster[] => localMonsters(game).filter((monster) => game.validSkillMonster(monster));
	const under = ({ mesh }: LocalMonster): Waypoint => game.skillGroundPoint(mesh.position.x, mesh.position.z);

	/** Hits whoever stands in the square about a place. */
	function hitAround(id: string, centre: Waypoint, radius: number, power: number, color: string): void {
		// The list is made afresh on each call, so a spell that strikes repeatedly meets whoever
		// is there at that moment.
		for (const monster of living()) {
			const { x, z } = monster.mesh.position;
			// The larger of the two offsets decides, which makes the area a square with its edge
			// included. With a radius of 2.5, a creature off by 2 on both axes is hit although it
			// is about 2.83 away.
			if (Math.max(Math.abs(x - centre.x), Math.abs(z - centre.z)) > radius) continue;
			// With an intelligence of 20 and a power of 1.3 this comes to 20 * 1.3 + 15 = 41.
			game.magicHit(id, monster, spellDamage(game.charInt, power), true, color);
		}
	}

	const inTurn = (times: number, interval: number, act: () => void): void => {
		// The first act is due after 0, the others one interval apart: three times at 180 gives 0,
		// 180 and 360. A count of 0 schedules nothing.
		for (let i = 0; i < times; i++) game.scheduleGameplayTask(act, i * interval);
	};

	function freeze(monster: LocalMonster): void {
		// Checked again here because the hit just before may have killed the creature. A new
		// freeze counts from now and isn't added to what was left of the old one.
		if (game.validSkillMonster(monster)) monster.frozenUntil = clock() + FROZEN;
	}

	type Spell = (profile: SpellProfile, context: ReleasedCast & { monster: LocalMonster | null }) => void;

	/** These need a living target; without one only the SP are gone. */
	const onTarget =
		(spell: (profile: SpellProfile, monster: LocalMonster, point: Waypoint) => void): Spell =>
		(profile, { monster, point }) => {
			// The cast to LocalMonster relies on validSkillMonster turning down null.
			if (game.validSkillMonster(monster)) spell(profile, monster as LocalMonster, point);
		};

	const sight: Spell = ({ duration }, { point }) =>
		play(game, "magical", point, { duration: duration || 10_000, loop: true, follow: { mesh: game.playerMesh } });

	const spells = new Map<string, Spell>([
		["mg_sight", sight],
		["wz_sightblaster", sight],
		[
			"mg_stonecurse",
			onTarget((_, monster, point) => {
				monster.stoneUntil = clock() + PETRIFIED;
				play(game, "magical", point);
				game.spawnDamagePopup(point.x, point.y + 2, point.z, "STONE", false, false, "#cbd5e1");
			}),
		],
		[
			"mg_napalmbeat",
			onTarget(({ id, level }, monster) => hitAround(id, under(monster), 1.5, 0.7 + 0.12 * level, "#d8b4fe")),
		],
		[
			"mg_fireball",
			onTarget(({ id, level }, monster) => hitAround(id, under(monster), 2.5, 0.7 + 0.12 * level, "#fb923c")),
		],
		[
			"mg_frostdiver",
			onTarget(({ id, level }, monster) => {
				game.magicHit(id, monster, spellDamage(game.charInt, 1 + 0.1 * level), true, "#7dd3fc");
				freeze(monster);
			}),
		],
		[
			"mg_thunderstorm",
			({ id, level }, { point }) => {
				play(game, "thunderstorm", point);
				// The level sets the number of strikes, not their power: level 5 strikes at 0,
				// 200, 400, 600 and 800. The place stays fixed, so a creature can walk out of the
				// storm or into it.
				inTurn(level, 200, () => hitAround(id, point, 2.5, 0.8, YELLOW));
			},
		],
		[
			"mg_firewall",
			(profile, { point }) => {
				layField(game, profile, point, "firewall");
				game.playSpellSound("wall");
			},
		],
		[
			"wz_firepillar",
			(profile, { point }) => {
				layField(game, profile, point, "firepillar", false);
			},
		],
		["wz_icewall", (profile, { point }) => raiseIceWall(game, profile, point)],
		[
			"wz_waterball",
			onTarget(({ id, hits }, monster) =>
				inTurn(hits, 180, () => {
					// The strikes are scheduled ahead, and the creature may have died since; then
					// neither bolt nor hit follows.
					if (!game.validSkillMonster(monster)) return;
					globalThis.HV_SkillEffects?.bolt(game.scene, "ice", monster);
					game.magicHit(id, monster, spellDamage(game.charInt, 1), true, BLUE);
				}),
			),
		],
		[
			"wz_earthspike",
			onTarget(({ id, hits }, monster, point) => {
				play(game, "crashearth", point);
				inTurn(hits, 180, () => game.magicHit(id, monster, spellDamage(game.charInt, 1), true, "#d97706"));
			}),
		],
		[
			"wz_frostnova",
			({ id, level }, { point }) => {
				play(game, "icecrash", point, { scale: 3 });
				hitAround(id, point, 3.5, 1 + 0.1 * level, "#7dd3fc");
				for (const monster of living()) {
					const { x, z } = monster.mesh.position;
					// Freezing measures a circle, whereas the damage above covers a square. A
					// creature off by 3 on both axes is hit, but at about 4.24 away it isn't
					// frozen.
					if (Math.hypot(x - point.x, z - point.z) <= 3.5) freeze(monster);
				}
			},
		],
		[
			"wz_estimation",
			() => {
				// Reads the creature selected in the game, not the one handed over with the cast.
				const monster = game.targetMonster as LocalMonster | null;
				const text = monster
					? `${monster.name || "Monster"} - HP: ${monster.hp} / ${monster.maxHp || monster.hp}`
					: "Pilih monster untuk Estimation.";
				game.spawnNotificationPopup(text, BLUE);
			},
		],
	]);

	game.executeAdditionalMagic = (profile, context) => {
		// Paid before the spell is looked up, so an id without an entry in the map also costs SP
		// and shows its name.
		game.charSp -= profile.cost;
		game.updateHUDStats();
		game.showSpeechBubble(`${profile.name}!`);
		spells.get(profile.id)?.(profile, { ...context, monster: (context.monster as LocalMonster) ?? null });
	};
}
