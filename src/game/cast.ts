// A skill on its way: from the chosen target through the time of casting to the moment it is let go. Where a map server
// plays the character, its word begins and ends the same cast.

import type { CatalogSkill } from "../data/character-record";
import { effectRecipes } from "../data/effect-recipes";
import { skillData } from "../data/skill-timing";
import { clock } from "../shell/clock";
import { GREY, RED } from "../shell/colors";
import { entryOf } from "../shell/entry-of";
import type { Stamp } from "../shell/era";
import { spriteParser } from "../sprites/sprite-parser";
import type { Actor } from "./actors";
import type { Gameplay } from "./gameplay";
import { moreMagic } from "./skill-aim";
import type { CastTarget, SpellProfile } from "./spell-profile";
import { turnTo } from "./walking";

/** What of an effect the caster holds on to, to end it early. */
export type HeldEffect = Parameters<NonNullable<typeof globalThis.HV_SkillEffects>["remove"]>[1];

interface SkillCastState {
	profile: SpellProfile;
	context: CastTarget;
	start: number;
	/** The same character on the same map. */
	still: Stamp;
	/** What is seen at the caster's feet, and on the chosen ground. */
	rune?: HeldEffect;
	targetRing?: HeldEffect;
	timer?: ReturnType<typeof setTimeout>;
	/** The map server runs it; its number for the skill. */
	skillId?: number;
}

/** The skill and its profile, too, once it is let go. */
export interface ReleasedCast extends CastTarget {
	skill?: CatalogSkill;
	profile?: SpellProfile;
}

/** Ground that a spell still holds. */
export interface SkillField {
	end(): void;
}

declare module "./gameplay" {
	interface Gameplay {
		/** The cast in progress. */
		skillCast: SkillCastState | null;
		skillFields: SkillField[];
		/** False when it was refused; the reason has been said then. */
		beginSkillCast(profile: SpellProfile, context: CastTarget): boolean;
		aimSkill(profile: SpellProfile, actor: Actor): boolean;
		finishSkillCast(cast: SkillCastState): void;
		/** Ends a cast or a choice of target; the message is shown only when a cast was running. */
		cancelSkillCast(message?: string, silent?: boolean): void;
		removeCastVisuals(cast: SkillCastState | null): void;
		updateSkillCasting(now: number): void;
		/** The map server's cast of this skill is over. */
		finishServerCast(skill: number): void;
		/** The diameter of the ground that a skill covers. */
		spellAreaSize(id: string, level?: number): number;
		playSpellSound(kind: string): void;
		preloadSpellAssets(): void;
		/** Takes away what spells have left in the world, their sounds too. */
		clearSkillTraces(): void;
	}
}

/** Rings outlast the cast a little, in case its end comes late. */
const RING_REST = 1000;
const RUNE_SIZE = 2.4;
const POSE_FRAMES = 6;
const SPELL_VOICES = 3;

const effects = () => globalThis.HV_SkillEffects;
const soundOf = (kind: string): string => `hv_skill_${kind}.wav`;

export function installCast(game: Gameplay): void {
	game.skillCast = null;
	game.skillFields = [];

	const awayFrom = ({ monster, point }: CastTarget): number => {
		const { x, z } = monster?.mesh.position ?? point;
		const { position } = game.playerMesh!;
		return Math.max(Math.abs(x - position.x), Math.abs(z - position.z));
	};

	game.beginSkillCast = (profile, context) => {
		const { id, name, level, range, castMs } = profile;
		if (awayFrom(context) > range) {
			game.spawnNotificationPopup(`Target terlalu jauh. Range ${range} petak.`, GREY);
			return false;
		}
		if (game.charSp < profile.cost) {
			game.spawnNotificationPopup("Not enough SP!", RED);
			return false;
		}
		game.pendingSkillTarget = null;
		game.cancelAutoAttack();
		game.stopWalking();
		const { position } = game.playerMesh!;
		const to = context.monster?.mesh.position ?? context.point;
		turnTo(game, to);
		const cast: SkillCastState = { profile, context, start: clock(), still: game.stampWorld() };
		game.skillCast = cast;
		console.log(`[SKILL_CAST] begin ${id} lv=${level} time=${castMs}ms target=(${to.x},${to.z})`);
		if (!castMs) {
			game.finishSkillCast(cast);
			return true;
		}
		const lasts = castMs + RING_REST;
		const feet = game.skillGroundPoint(position.x, position.z);
		cast.rune = effects()?.ring(game.scene, feet, RUNE_SIZE, "ring_yellow", lasts);
		if (profile.target === "Ground") {
			cast.targetRing = effects()?.ring(game.scene, context.point, game.spellAreaSize(id), "magic_target", lasts);
		}
		game.showCastHud(name, castMs);
		game.playSpellSound("begin");
		cast.timer = game.scheduleGameplayTask(() => game.finishSkillCast(cast), castMs);
		return true;
	};

	game.finishSkillCast = (cast) => {
		if (game.skillCast !== cast || !cast.still() || !game.isLoaded || game.isPlayerDead) return;
		const { profile, context } = cast;
		const { monster } = context;
		if (monster && (!game.validSkillMonster(monster) || awayFrom(context) > profile.range)) {
			return game.cancelSkillCast("Casting dibatalkan: target hilang atau terlalu jauh.");
		}
		if (game.charSp < profile.cost) return game.cancelSkillCast("Casting dibatalkan: SP tak cukup.");
		game.skillCast = null;
		game.removeCastVisuals(cast);
		if (monster) game.targetMonster = monster;
		const released: ReleasedCast = { ...context, skill: profile.skill, profile };
		console.log(`[SKILL_CAST] release ${profile.id}`);
		if (moreMagic.has(profile.id)) game.executeAdditionalMagic(profile, released);
		else game.executeSkill(profile.id, released);
		game.skillCooldownUntil = clock() + profile.delayMs;
		game.showReleasedSpell(profile, released);
		game.saveCharacterProgress();
	};

	game.cancelSkillCast = (message, silent = false) => {
		const cast = game.skillCast;
		if (cast?.timer) clearTimeout(cast.timer);
		game.skillCast = null;
		game.pendingSkillTarget = null;
		game.removeCastVisuals(cast);
		if (!cast) return;
		console.log(`[SKILL_CAST] cancel ${cast.profile.id} reason=${message || "cancel"}`);
		if (message && !silent) game.warn(message);
	};

	game.removeCastVisuals = (cast) => {
		for (const effect of [cast?.rune, cast?.targetRing]) if (effect) effects()?.remove(game.scene, effect);
		game.hideCastHud();
	};

	game.updateSkillCasting = (now) => {
		effects()?.update(game.scene, now);
		game.updateSkillFields(now);
		const cast = game.skillCast;
		if (!cast) return;
		const { castMs } = cast.profile;
		const passed = now - cast.start;
		// The server's word for the end may come a little later than the end.
		if (cast.skillId !== undefined && passed >= Math.max(0, castMs)) return game.finishServerCast(cast.skillId);
		game.drawCastHud(cast.profile.name, passed, castMs);
		const sheet = game.charCastTexture;
		if (!sheet || !game.playerMaterial) return;
		game.showFigure(sheet, spriteParser.characterFrame(sheet, game.direction, passed, castMs, false, POSE_FRAMES));
	};

	game.spellAreaSize = (id, level) => {
		const skill = game.skillInfo(id);
		const sizes = (skill?.dbId && entryOf(effectRecipes.castSizes, skill.dbId)) || [1];
		const at = Math.min(sizes.length - 1, Math.max(0, (level || skill?.level || 1) - 1));
		return sizes[at]!;
	};

	game.playSpellSound = (kind) => {
		if (entryOf(skillData.audio, kind)) globalThis.HV_AudioManager?.playSFX(soundOf(kind), 0.3, 80);
	};

	game.preloadSpellAssets = () => {
		if (!game.scene) return;
		for (const file of new Set(Object.values(skillData.textures))) effects()?.texture(game.scene, file);
		const audio = globalThis.HV_AudioManager;
		for (const [kind, path] of Object.entries(skillData.audio)) {
			if (audio && !audio.loadedBuffers.has(soundOf(kind))) void audio.loadSound(soundOf(kind), path, SPELL_VOICES);
		}
	};

	game.clearSkillTraces = () => {
		effects()?.clear(game.scene);
		for (const field of game.skillFields) field.end();
		game.skillFields = [];
	};
}
