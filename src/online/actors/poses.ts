// What one sees of whoever strikes, staggers or picks something up.

import type { Gameplay } from "../../game/gameplay";
import { turnTo } from "../../game/walking";
import type { ServerEvent } from "../../net/events";
import { PLAYER } from "../../net/unit-kinds";
import { clock } from "../../shell/clock";
import { otherPlayers } from "../../sprites/other-players";
import { spriteParser } from "../../sprites/sprite-parser";
import type { EffectActor, ServerActor } from "./units";

export type Blow = ServerEvent<"action"> | ServerEvent<"skillHit">;

declare module "../../game/gameplay" {
	interface Gameplay {
		/** A short pose over whatever the character does; for the player's own, and for other players. */
		playServerCharacterAction(id: number, state: "hurt" | "pickup", duration?: number): void;
		/** Somebody strikes: the pose, and whom it is meant for. */
		swingServerActor(actor: ServerActor, blow: Blow): void;
	}
}

/** These don't interrupt what the victim does. */
const UNFELT = new Set([4, 9, 14]);
const UNTOLD_SWING = 300;
const SHORTEST_SWING = 100;
const LONGEST_POSE = 2000;
const FLINCH = 160;

/** In ms. */
export const swingTime = ({ delay }: Blow): number => Math.max(SHORTEST_SWING, delay || UNTOLD_SWING);

export function installPoses(game: Gameplay): void {
	game.playServerCharacterAction = (id, state, duration) => {
		const isOwn = id === game.charAccountId;
		const actor = game.serverEntity(id);
		if (!isOwn && !actor?.peerBuild) return;
		const sheet = isOwn ? game[state === "hurt" ? "charHurtTexture" : "charPickupTexture"] : actor!.peerViews?.[state];
		const direction = isOwn ? game.direction : (actor!.peerDirection ?? 0);
		const lasts = duration ?? spriteParser.characterActionDuration(sheet, direction);
		const motion = {
			state,
			start: clock(),
			duration: Math.min(LONGEST_POSE, Math.max(1, lasts)),
			session: game._characterSession,
			generation: game.serverGeneration!,
		};
		if (isOwn) game.characterActionMotion = motion;
		else actor!.peerActionMotion = motion;
	};

	game.swingServerActor = (actor, blow) => {
		const { target } = blow;
		if (actor.peerActionMotion?.state === "pickup") actor.peerActionMotion = null;
		const lasts = swingTime(blow);
		actor.serverAttackTarget = target;
		actor.attackAnimTimer = lasts;
		actor.peerAttackDuration = lasts;
		actor.peerAttackStart = clock();
		actor.peerTime = 0;
		actor.actKey = null;
		if (actor.serverKind === PLAYER) otherPlayers.face(actor, game.serverEffectActor(target)?.mesh.position);
	};
}

/** The player's own character strikes. */
export function swingOneself(game: Gameplay, blow: Blow, foe: EffectActor | undefined): void {
	if (game.characterActionMotion?.state === "pickup") game.characterActionMotion = null;
	game.isAttacking = true;
	game.attackTimer = 0;
	game.attackDuration = swingTime(blow);
	game.currentCombatTarget = (foe as ServerActor | undefined) ?? null;
	if (!game._serverAttackContinuous) game.attackIntentTarget = null;
	if (foe) turnTo(game, foe.mesh.position);
}

/** Staggers under a blow, unless it is one that can't be felt. */
export function flinch(game: Gameplay, victim: EffectActor, { target, action, hurtDelay }: Blow): void {
	if (target === game.charAccountId) game.playerHitFlashTimer = FLINCH;
	else {
		victim.hitFlashTimer = victim.hurtDuration || FLINCH;
		victim.actKey = null;
	}
	if (!UNFELT.has(action) && hurtDelay !== 0) game.playServerCharacterAction(target, "hurt", hurtDelay || FLINCH);
}
