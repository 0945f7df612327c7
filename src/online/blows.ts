// Blows as the map server tells of them: who swings, who is hit, and for how much.

import type { Gameplay } from "../game/gameplay";
import type { ServerEvent } from "../net/events";
import { clock } from "../shell/clock";
import { directionOf } from "../sprites/actor-motion";
import { otherPlayers } from "../sprites/other-players";
import { spriteParser } from "../sprites/sprite-parser";
import { type EffectActor, FELL, PLAYER, type ServerActor, SIT_DOWN, STAND_UP, stopAimingAt } from "./actors";
import { weaponSounds } from "./weapon-sounds";

type Blow = ServerEvent<"action"> | ServerEvent<"skillHit">;

declare module "../game/gameplay" {
	interface Gameplay {
		/** A short pose over whatever the character does; for the player's own, and for other players. */
		playServerCharacterAction(id: number, state: "hurt" | "pickup", duration?: number): void;
		/** Somebody strikes: the pose, and whom it is meant for. */
		swingServerActor(actor: ServerActor, blow: Blow): void;
		/** The numbers of a hit, one after the other, and the victim's flinching. */
		showServerDamage(blow: Blow, after?: number): void;
	}
}

const PICK_UP = 1;
/** These don't interrupt what the victim does. */
const UNFELT = new Set([4, 9, 14]);
const CRITICAL = new Set([10, 13]);
/** Something else than the weapon hits. */
const SILENT = new Set([5, 6, 12]);
const LAST_KIND = 14;
/** What is seen of a hit, by the effects' numbers. */
const SPARKS = 1;
const CRITICAL_SPARKS = 2;

const UNTOLD_SWING = 300;
const SHORTEST_SWING = 100;
const LONGEST_POSE = 2000;
const FLINCH = 160;
/** In ms; numbers, sounds and sights of one blow keep to it. */
export const BETWEEN_HITS = 100;
const MOST_HITS = 20;

export const hitCount = (count: number): number => Math.min(MOST_HITS, Math.max(1, Math.abs(count || 1)));
const LOUDEST = 0.2;
const HEARD_WITHIN = 18;

/** A blow's damage, shared out among its hits; the last takes what is left over. */
function hitsOf(damage: number, count: number): number[] {
	const total = Math.max(0, damage);
	const hits = total ? hitCount(count) : 1;
	const share = Math.floor(total / hits);
	return Array.from({ length: hits }, (_, hit) => (hit < hits - 1 ? share : total - share * (hits - 1)));
}

export function installServerBlows(game: Gameplay): void {
	const isOwn = (id: number): boolean => id === game.charAccountId;
	/** When the last blow that the server has told of lands on someone. */
	const struckUntil = new Map<number, number>();
	/** The same by whose blow it is. */
	const strikesUntil = new Map<number, number>();

	function loudness(source: EffectActor | undefined): number {
		if (!source) return 0;
		const { x, z } = game.playerMesh!.position;
		const away = Math.hypot(source.mesh.position.x - x, source.mesh.position.z - z);
		return LOUDEST * Math.max(0, 1 - away / HEARD_WITHIN);
	}

	game.playServerCharacterAction = (id, state, duration) => {
		const actor = game.serverEntity(id);
		if (!isOwn(id) && !actor?.peerBuild) return;
		const sheet = isOwn(id)
			? game[state === "hurt" ? "charHurtTexture" : "charPickupTexture"]
			: actor!.peerViews?.[state];
		const direction = isOwn(id) ? game.direction : (actor!.peerDirection ?? 0);
		const lasts = duration ?? spriteParser.characterActionDuration(sheet, direction);
		const motion = {
			state,
			start: clock(),
			duration: Math.min(LONGEST_POSE, Math.max(1, lasts)),
			session: game._characterSession,
			generation: game.serverGeneration!,
		};
		if (isOwn(id)) game.characterActionMotion = motion;
		else actor!.peerActionMotion = motion;
	};

	game.swingServerActor = (actor, { target, delay }) => {
		if (actor.peerActionMotion?.state === "pickup") actor.peerActionMotion = null;
		const lasts = Math.max(SHORTEST_SWING, delay || UNTOLD_SWING);
		actor.serverAttackTarget = target;
		actor.attackAnimTimer = lasts;
		actor.peerAttackDuration = lasts;
		actor.peerAttackStart = clock();
		actor.peerTime = 0;
		actor.actKey = null;
		if (actor.serverKind === PLAYER) otherPlayers.face(actor, game.serverEffectActor(target)?.mesh.position);
	};

	/** Plays the swing, and tells how the hits sound. */
	function strikeAudibly({ source, delay }: Blow, attacker: ServerActor | undefined, volume: number): void {
		const { cues } = weaponSounds(game, attacker);
		if (!cues.length) return void game.playEffectSound("novice_attack.mp3", volume, 70);
		const lasts = Math.max(SHORTEST_SWING, delay || UNTOLD_SWING);
		for (const { file, time } of cues) {
			const play = (): void => game.playEffectSound(`hv_weapon_${file}`, volume, 45);
			const wait = Math.round(time * lasts);
			if (wait) {
				game.scheduleGameplayTask(() => {
					if (!attacker || game.serverEntity(source) === attacker) play();
				}, wait);
			} else play();
		}
	}

	function swingOneself({ delay }: Blow, foe: EffectActor | undefined): void {
		if (game.characterActionMotion?.state === "pickup") game.characterActionMotion = null;
		game.isAttacking = true;
		game.attackTimer = 0;
		game.attackDuration = Math.max(SHORTEST_SWING, delay || UNTOLD_SWING);
		game.currentCombatTarget = (foe as ServerActor | undefined) ?? null;
		if (!game._serverAttackContinuous) game.attackIntentTarget = null;
		if (!foe) return;
		const { x, z } = game.playerMesh!.position;
		game.direction = directionOf(foe.mesh.position.x - x, foe.mesh.position.z - z);
	}

	/** Staggers under a blow, unless it is one that can't be felt. */
	function flinch(victim: EffectActor, { target, action, hurtDelay }: Blow): void {
		if (isOwn(target)) game.playerHitFlashTimer = FLINCH;
		else {
			victim.hitFlashTimer = victim.hurtDuration || FLINCH;
			victim.actKey = null;
		}
		if (!UNFELT.has(action) && hurtDelay !== 0) game.playServerCharacterAction(target, "hurt", hurtDelay || FLINCH);
	}

	game.showServerDamage = (blow, after = 0) => {
		const { source, target, action, count, damage } = blow;
		const victim = game.serverEffectActor(target);
		if (!victim) return;
		const isBlow = blow.type === "action";
		const total = Math.max(0, damage) + (isBlow ? Math.max(0, blow.damage2) : 0);
		const { mesh, offsetY } = victim;
		const attacker = game.serverEntity(source);
		const byHand = isOwn(source) || attacker?.serverKind === PLAYER;
		const volume = isBlow && byHand && !SILENT.has(action) ? loudness(game.serverEffectActor(source)) : 0;
		const { hit: sound } = volume ? weaponSounds(game, attacker) : {};
		const sparks = CRITICAL.has(action) ? CRITICAL_SPARKS : SPARKS;
		const hits = hitsOf(total, count);
		const show = (amount: number, hit: number): void => {
			if (volume && amount) game.playEffectSound(sound ? `hv_weapon_${sound}` : "swordman_hit.mp3", volume, 45);
			const { x, y, z } = mesh.position;
			if (isBlow && amount) {
				const point = game.skillGroundPoint(x, z);
				globalThis.HV_SkillEffects?.reference(game.scene, sparks, point, { actor: victim });
			}
			const isCritical = CRITICAL.has(action) && amount > 0;
			const beside = 0.2 * (hit % 2);
			game.spawnDamagePopup(x + beside, y - offsetY + 2, z, amount || "MISS", isCritical, isOwn(target));
			if (!hit && total) flinch(victim, blow);
		};
		for (const [hit, amount] of hits.entries()) {
			const wait = after + hit * BETWEEN_HITS;
			if (wait) game.scheduleGameplayTask(() => show(amount, hit), wait);
			else show(amount, hit);
		}
		const last = clock() + after + (hits.length - 1) * BETWEEN_HITS;
		struckUntil.set(target, Math.max(last, struckUntil.get(target) ?? 0));
		strikesUntil.set(source, Math.max(last, strikesUntil.get(source) ?? 0));
	};

	/** The server lets a creature fall as soon as it has reckoned the blow; here the blow has yet to land. */
	function fallsLater({ id, reason }: ServerEvent<"vanish">): boolean {
		const wait = reason === FELL ? (struckUntil.get(id) ?? 0) - clock() : 0;
		const actor = game.serverEntity(id);
		struckUntil.delete(id);
		strikesUntil.delete(id);
		if (wait <= 0 || !actor) return false;
		actor.isDead = true;
		stopAimingAt(game, actor);
		const record = game.serverEntities.get(id);
		game.scheduleGameplayTask(() => {
			// It may have been raised meanwhile, or have come anew.
			const same = game.serverEntity(id) === actor && game.serverEntities.get(id) === record;
			if (same && actor.isDead) game.removeServerEntity(id, true);
		}, wait + 1);
		return true;
	}

	/** Nobody grows by a fight that is still to be seen. */
	function growsLater(event: ServerEvent<"levelEffect">): boolean {
		const wait = (strikesUntil.get(event.id) ?? 0) - clock();
		if (wait > 0) game.scheduleGameplayTask(() => game.receiveServerEvent(event), wait + 1);
		return wait > 0;
	}

	const forgetAll = (): void => {
		struckUntil.clear();
		strikesUntil.clear();
	};

	game.addFeature({
		enter: forgetAll,
		hears: {
			warp: forgetAll,
			vanish: fallsLater,
			levelEffect: growsLater,
			action(event) {
				const { source, target, action } = event;
				if (action === PICK_UP) return game.playServerCharacterAction(source, "pickup");
				if (action === SIT_DOWN || action === STAND_UP || action > LAST_KIND) return;
				const attacker = game.serverEntity(source);
				if (attacker) game.swingServerActor(attacker, event);
				if (isOwn(source)) swingOneself(event, game.serverEffectActor(target));
				const volume = loudness(game.serverEffectActor(source));
				const byHand = isOwn(source) || attacker?.serverKind === PLAYER;
				if (byHand && volume && !SILENT.has(action)) strikeAudibly(event, attacker, volume);
				game.showServerDamage(event);
			},
		},
	});
}
