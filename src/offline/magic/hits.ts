// What a spell's hit does to a creature, and what is seen and heard of a skill that is let go.

import { skillBolts } from "../../data/skill-animations";
import type { Actor } from "../../game/actors";
import type { ReleasedCast } from "../../game/cast";
import type { Gameplay } from "../../game/gameplay";
import type { SpellProfile } from "../../game/spell-profile";
import type { Waypoint } from "../../maps/map";
import { clock } from "../../shell/clock";
import { type LocalMonster, localMonsters } from "../monsters";
import { play } from "./sights";

declare module "../../game/gameplay" {
	interface Gameplay {
		/** A bolt that falls on a creature and then hits it. */
		launchMagicHit(id: string, monster: Actor, damage: number, critical: boolean, color?: string): void;
		magicHit(id: string, monster: Actor, damage: number, critical: boolean, color?: string): void;
		/** What is seen and heard of a skill once it is let go; the wall of safety stands from then on. */
		showReleasedSpell(profile: SpellProfile, context: ReleasedCast): void;
	}
}

const BOLT_FALLS = 180;
export const FROZEN = 12_000;
/** Hits of a storm of ice until its victim freezes. */
const STORM_FREEZES = 3;

/** The animation of a hit, its size, and its sound. */
type HitLook = readonly [animation: string, scale?: number, sound?: string];
const BURNS: HitLook = ["firehit"];
const CHILLS: HitLook = ["icecrash", 0.6, "ice"];
const HAUNTS: HitLook = ["magical"];
const HITS = new Map<string, HitLook>([
	["mg_firebolt", ["firehit", 1, "fire"]],
	["mg_fireball", BURNS],
	["mg_firewall", BURNS],
	["wz_meteorstorm", BURNS],
	["mg_coldbolt", CHILLS],
	["mg_frostdiver", CHILLS],
	["wz_frostnova", CHILLS],
	["mg_soulstrike", HAUNTS],
	["mg_napalmbeat", HAUNTS],
]);

interface ReleaseLook {
	animation: string;
	/** It lasts as long as the skill; else as long as its drawing. */
	lasts?: true;
	loop?: true;
	scale?: number;
	sound?: string;
}
const RELEASES = new Map<string, ReleaseLook>([
	["wz_stormgust", { animation: "stormgust", lasts: true, sound: "storm" }],
	["wz_lord", { animation: "lord", lasts: true, sound: "lord" }],
	["wz_quagmire", { animation: "quagmire", lasts: true, loop: true }],
	["mg_safetywall", { animation: "magician_safe", lasts: true, loop: true, sound: "safety" }],
	["wz_heavendrive", { animation: "crashearth", lasts: true, scale: 2 }],
	["al_heal", { animation: "magical" }],
	["al_incagi", { animation: "magical" }],
	["mg_energycoat", { animation: "magical" }],
	["nv_firstaid", { animation: "magical" }],
	["sm_magnum", { animation: "firehit" }],
]);

export function installMagicHits(game: Gameplay): void {
	game.launchMagicHit = (id, monster, damage, critical, color) => {
		if (!game.validSkillMonster(monster)) return;
		globalThis.HV_SkillEffects?.bolt(game.scene, skillBolts.get(id) ?? "fire", monster);
		game.scheduleGameplayTask(() => game.magicHit(id, monster, damage, critical, color), BOLT_FALLS);
	};

	game.magicHit = (id, target, damage, critical, color) => {
		if (!game.validSkillMonster(target)) return;
		const monster = target as LocalMonster;
		const point = game.skillGroundPoint(monster.mesh.position.x, monster.mesh.position.z);
		const isStorm = id === "wz_stormgust";
		if (isStorm && (monster.frozenUntil ?? 0) > clock()) return;
		if (!isStorm) monster.frozenUntil = monster.stoneUntil = 0;
		const [animation, scale = 1, sound] = HITS.get(id) ?? [];
		if (animation) play(game, animation, point, { scale });
		if (sound) game.playSpellSound(sound);
		game.dealDamageToMonster(monster, damage, critical, color);
		if (!isStorm || monster.isDead) return;
		monster.stormHits = (monster.stormHits ?? 0) + 1;
		if (monster.stormHits < STORM_FREEZES) return;
		monster.stormHits = 0;
		monster.frozenUntil = clock() + FROZEN;
		play(game, "icecrash", point);
		game.spawnDamagePopup(point.x, point.y + 2, point.z, "FROZEN", false, false, "#7dd3fc");
	};

	/** Five meteors, one a second, about the chosen place. */
	function dropMeteors({ x, z }: Waypoint): void {
		const off = (): number => 6 * (Math.random() - 0.5);
		game.playSpellSound("meteor");
		for (let i = 0; i < 5; i++)
			game.scheduleGameplayTask(
				() => play(game, `meteor${(i % 4) + 1}`, game.skillGroundPoint(x + off(), z + off())),
				i * 1000,
			);
	}

	game.showReleasedSpell = ({ id, duration, level }, { point }) => {
		const look = RELEASES.get(id);
		if (look) {
			const { animation, lasts, loop = false, scale = 1, sound } = look;
			play(game, animation, point, { duration: lasts && duration ? duration : undefined, loop, scale });
			if (sound) game.playSpellSound(sound);
		}
		if (id === "mg_safetywall") {
			game.safetyWallPoint = { ...point };
			game.safetyWallExpires = clock() + (duration || 5000);
			game.safetyWallCharges = level + 1;
		}
		if (id === "wz_stormgust") for (const monster of localMonsters(game)) monster.stormHits = 0;
		if (id === "wz_meteorstorm") dropMeteors(point);
	};
}
