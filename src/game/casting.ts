// Skills as the world session knows them: one being cast, or one that waits for its target.

import { skillData } from "../data/skill-timing";
import type { Camera, PointerInfo, Scene } from "../engine/core";
import type { Actor } from "./actors";
import type { Gameplay } from "./gameplay";

declare module "./gameplay" {
	interface Gameplay {
		/** The cast in progress, and the skill whose target is still to be chosen. */
		skillCast: object | null;
		pendingSkillTarget: object | null;
		/** The ground that spells still hold. */
		skillFields: unknown[];
		skillCooldownUntil: number;
		agiBuffActive: boolean;
		_agiTimer: ReturnType<typeof setTimeout> | null;
		_energyCoatTimer: ReturnType<typeof setTimeout> | null;

		/** Casts a learned skill, or asks for its target first. */
		castSkill(id: string): void;
		/** Whether a cast of it does anything where no map server sees to that. */
		isSkillEffectReady(id: string): boolean;
		/** Ends a cast or a choice of target; the message is shown only when a cast was running. */
		cancelSkillCast(message?: string, silent?: boolean): void;
		updateSkillCasting(now: number): void;
		preloadSpellAssets(): void;
		/** True when a skill waited for its target and took the tap. */
		handleSkillWorldPointer(scene: Scene, camera: Camera, info: PointerInfo): boolean;
		/** Gives the waiting skill a creature as its target. */
		aimSkillAt(actor: Actor): void;
		/** Takes away what spells have left in the world. */
		clearSkillTraces(): void;
		endDemoBuffs(): void;
	}
}

/** How many of a spell's sound may be heard at once. */
const SPELL_VOICES = 3;

/** Spells beyond those of the demo character that work without a map server, too. */
const MORE_MAGIC: ReadonlySet<string> = new Set([
	"mg_sight",
	"mg_stonecurse",
	"mg_napalmbeat",
	"mg_fireball",
	"mg_firewall",
	"mg_frostdiver",
	"mg_thunderstorm",
	"wz_waterball",
	"wz_icewall",
	"wz_firepillar",
	"wz_frostnova",
	"wz_earthspike",
	"wz_sightblaster",
	"wz_estimation",
]);

export function installCasting(game: Gameplay): void {
	game.skillCast = null;
	game.pendingSkillTarget = null;
	game.skillFields = [];
	game.skillCooldownUntil = 0;
	game.agiBuffActive = false;
	game._agiTimer = null;
	game._energyCoatTimer = null;
	const prepareLearnedSkills = (): void => {
		const learned = game.skillCatalog.filter(({ dbId, level }) => dbId && level);
		globalThis.HV_SkillEffects?.preloadSkills(
			game.scene,
			learned.map(({ dbId }) => dbId!),
		);
	};
	game.addFeature({
		enter() {
			game.endDemoBuffs();
			prepareLearnedSkills();
		},
	});

	game.castSkill = () => {};
	game.isSkillEffectReady = (id) =>
		game.serverOnline ||
		MORE_MAGIC.has(id) ||
		game.HV_SKILLS_DATA.some((skill) => skill.id === id && skill.type === "Active");
	game.cancelSkillCast = () => {};
	game.updateSkillCasting = (now) => globalThis.HV_SkillEffects?.update(game.scene, now);
	game.preloadSpellAssets = () => {
		if (!game.scene) return;
		for (const file of Object.values(skillData.textures)) globalThis.HV_SkillEffects?.texture(game.scene, file);
		const audio = globalThis.HV_AudioManager;
		for (const [key, path] of Object.entries(skillData.audio)) {
			const name = `hv_skill_${key}.wav`;
			if (audio && !audio.loadedBuffers.has(name)) void audio.loadSound(name, path, SPELL_VOICES);
		}
		prepareLearnedSkills();
	};
	game.handleSkillWorldPointer = () => false;
	game.aimSkillAt = () => {};

	game.clearSkillTraces = () => {
		globalThis.HV_SkillEffects?.clear(game.scene);
		game.skillFields = [];
		game.safetyWallCharges = 0;
		game.skillCooldownUntil = 0;
	};

	game.endDemoBuffs = () => {
		if (game._agiTimer) clearTimeout(game._agiTimer);
		if (game._energyCoatTimer) clearTimeout(game._energyCoatTimer);
		game._agiTimer = null;
		game._energyCoatTimer = null;
		game.agiBuffActive = false;
		game.energyCoatActive = false;
	};
}
