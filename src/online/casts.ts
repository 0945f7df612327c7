// Skills as the map server tells of them: who casts what on whom, what is let go, and what it hits.

import { effectRecipes } from "../data/effect-recipes";
import { type SkillAim, skillData, valueAt } from "../data/skill-timing";
import type { HeldEffect } from "../game/cast";
import type { Gameplay } from "../game/gameplay";
import { profileOf, type SpellProfile } from "../game/skill-aim";
import type { Waypoint } from "../maps/map";
import type { ServerEvent } from "../net/events";
import { clock } from "../shell/clock";
import { entryOf } from "../shell/entry-of";
import { extend } from "../shell/extend";
import { otherPlayers } from "../sprites/other-players";
import { type EffectActor, PLAYER } from "./actors";
import { AROUND_CASTER, effects, rowOf, type SkillEvent, SkillSights } from "./skill-sights";

/**
 * One cast of somebody else's, held so that its sight can be taken away again.
 */
interface PeerCast {
	visual: HeldEffect;
	skill: number;
	/**
	 * On the time of clock(), in ms; updateMonsters ends the cast once this has passed.
	 */
	until: number;
}

declare module "../game/gameplay" {
	interface Gameplay {
		/** What the others are casting, by their number. */
		_serverPeerCasts: Map<number, PeerCast>;
		/**
		 * Gives null for a skill that neither the catalog, the recipes nor the event can name.
		 */
		serverCastProfile(skill: number, level: number, event?: Partial<SkillEvent>): SpellProfile | null;
		/** Its caster has gone, or the cast came to nothing. */
		endPeerCast(id: number): void;
	}
}

/** Hits that are no blow of the caster's. */
const SPLASH = new Set([5, 14]);

export function installServerCasts(game: Gameplay): void {
	game._serverPeerCasts = new Map();
	const sights = new SkillSights(game);
	const isOwn = (id: number): boolean => id === game.charAccountId;

	game.serverCastProfile = (skill, level, event) => {
		const { skillKey, skillName } = (event ?? {}) as { skillKey?: string; skillName?: string };
		const learned = game.skillCatalog.find(({ dbId }) => dbId === skill);
		// The player's own catalog goes first, then the recipes, and last the key that came with
		// the event. The last has no target type, so profileOf is given none.
		const known =
			learned ??
			entryOf(effectRecipes.profiles, skill) ??
			(skillKey ? { id: skillKey, name: skillName ?? skillKey, targetType: undefined } : undefined);
		if (!known) return null;
		// Level 0 or less means that none was told: then the learned level counts, or 1.
		const at = level > 0 ? level : learned?.level || 1;
		// A skill in the player's catalog uses the player's own profile, whoever casts it. Others
		// are worked out with dex 0, as nothing is known here of the caster's.
		const own = learned && game.spellProfile(learned.id);
		const aim = known.targetType ? { targetType: known.targetType as SkillAim } : {};
		const profile =
			own ??
			profileOf({ id: known.id, name: known.name ?? known.id, dbId: skill, ...aim }, at, {
				dex: 0,
				reach: game.serverWeaponRange,
				serverOnline: true,
			});
		const told = (event as { level?: number } | undefined)?.level ?? 0;
		// When the event tells a level, the duration is looked up in the table for it, because a
		// profile of the player's own may have been made for another level.
		const duration = told > 0 ? valueAt(entryOf(skillData.skills, profile.id)?.duration, at) : profile.duration;
		return { ...profile, level: at, duration };
	};

	// May be called for somebody who casts nothing. It also sets peerCastUntil to 0, which
	// castByAnother has to work around.
	game.endPeerCast = (id) => {
		const cast = game._serverPeerCasts.get(id);
		if (cast) effects()?.remove(game.scene, cast.visual);
		game._serverPeerCasts.delete(id);
		const actor = game.serverEntity(id);
		if (actor) actor.peerCastUntil = 0;
	};

	function castByOneself(
		event: ServerEvent<"cast">,
		profile: SpellProfile,
		target: EffectActor | undefined,
		point: Waypoint,
	): void {
		const { skill, castMs, element } = event;
		game.forgetCastRequest();
		game.cancelServerWalkRoute();
		// The cast before must be cancelled here, ahead of setting game.skillCast below; later it
		// would hit the new one.
		game.cancelSkillCast("", true);
		game.stopWalking();
		const own = game.serverEffectActor(event.source)!;
		const cast = {
			profile: { ...profile, castMs },
			context: { monster: game.serverEntity(event.target) ?? null, point },
			start: clock(),
			still: game.stampWorld(),
			skillId: skill,
			rune: effects()?.cast(
				game.scene,
				{ ...own, skillLevel: profile.level },
				target,
				profile.target === "Ground" ? point : null,
				skill,
				element,
				castMs,
				sights.terrain,
			),
		};
		game.skillCast = cast;
		game.scheduleGameplayTask(
			() => {
				// Each cast is an object of its own. If another has taken its place or it was
				// ended meanwhile, this timer belongs to the old one and must not finish the new.
				if (game.skillCast !== cast) return;
				console.log(`[HV_GAME] Cast display finished ${profile.id}`);
				game.finishServerCast(skill);
			},
			Math.max(0, castMs),
		);
		if (castMs > 0 && !rowOf(skill)?.hideCastBar) game.showCastHud(profile.name, castMs);
		console.log(`[HV_GAME] cast ${profile.id} time=${castMs}ms`);
	}

	// Answers false when the caster isn't among the known entities; then cast shows nothing more
	// of it.
	function castByAnother(
		event: ServerEvent<"cast">,
		profile: SpellProfile,
		target: EffectActor | undefined,
		point: Waypoint,
	): boolean {
		const { source, skill, castMs, element } = event;
		const actor = game.serverEntity(source);
		if (!actor) return false;
		// Only players get the times for a cast bar and are turned towards the point.
		if (actor.serverKind === PLAYER) {
			Object.assign(actor, {
				attackAnimTimer: 0,
				peerCastStart: clock(),
				peerCastDuration: castMs,
				peerCastUntil: clock() + castMs,
				peerHideCastBar: Boolean(rowOf(skill)?.hideCastBar),
			});
			otherPlayers.face(actor, point);
		}
		// endPeerCast clears the sight of an earlier cast but also sets this time to 0, so it is
		// kept aside and put back.
		const until = actor.peerCastUntil ?? 0;
		game.endPeerCast(source);
		actor.peerCastUntil = until;
		const place = profile.target === "Ground" ? point : null;
		const visual = effects()?.cast(game.scene, actor, target, place, skill, element, castMs, sights.terrain);
		// An instant cast ends at the present moment, so the next updateMonsters takes it away if
		// no release has done so before.
		game._serverPeerCasts.set(source, { visual, skill, until: clock() + Math.max(0, castMs) });
		return true;
	}

	function cast(event: ServerEvent<"cast">): void {
		const { source, skill } = event;
		// The level comes from the player's own request and is read here because castByOneself
		// forgets that request. For others 1 is assumed.
		const asked = isOwn(source) ? game._serverCastRequest?.profile.level : undefined;
		const profile = game.serverCastProfile(skill, asked ?? 1, event);
		if (!profile || !game.gat) return;
		const target = event.target ? game.serverEffectActor(event.target) : undefined;
		// A target that can be seen gives the point under it. One that is named but can't be found
		// falls back on the player's own place, and without a target the event's cell counts.
		const point = target
			? sights.under(target)
			: event.target
				? game.skillGroundPoint(game.playerMesh!.position.x, game.playerMesh!.position.z)
				: game.serverPoint(event.x, event.y);
		sights.castBegins(event);
		if (isOwn(source)) castByOneself(event, profile, target, point);
		else if (!castByAnother(event, profile, target, point)) return;
		sights.showCast(event, profile, target, point);
	}

	// The cast is ended before the profile is looked up, so a skill that can't be named still
	// doesn't leave its caster casting.
	function release(event: ServerEvent<"skillGround" | "skillSuccess">, point: Waypoint): void {
		const { source, skill, level } = event;
		if (isOwn(source)) game.finishServerCast(skill);
		game.endPeerCast(source);
		const profile = game.serverCastProfile(skill, level, event);
		if (!profile) return;
		if (isOwn(source)) game.showSpeechBubble(`${profile.name}!!`);
		sights.showRelease(event, profile, point);
	}

	function skillHit(event: ServerEvent<"skillHit">): void {
		const { source, target, skill, action } = event;
		if (isOwn(source)) game.finishServerCast(skill);
		else game.endPeerCast(source);
		const attacker = game.serverEntity(source);
		// Splash hits and skills that work around the caster come without a swing, as the caster
		// strikes nobody with them.
		if (attacker && !SPLASH.has(action) && !AROUND_CASTER.has(skill)) game.swingServerActor(attacker, event);
		const victim = game.serverEffectActor(target);
		if (!victim?.mesh) return;
		// showHits runs first and answers how many ms the numbers have to wait. With 300 and three
		// hits they appear after 300, 400 and 500 ms.
		game.showServerDamage(event, sights.showHits(event, victim));
	}

	const forgetAll = (): void => {
		game._serverPeerCasts.clear();
		sights.forgetAll();
	};

	extend(game, "clearServerActorEffects", (next) => (id) => {
		game.endPeerCast(id);
		sights.forget(id);
		next(id);
	});
	extend(game, "clearServerSkillVisuals", (next) => () => {
		next();
		forgetAll();
	});
	extend(game, "updateMonsters", (next) => (frameMs, now) => {
		next(frameMs, now);
		// Ends casts for which neither a release nor a cancel came. A Map allows the entry being
		// visited to be deleted during the loop.
		for (const [id, { until }] of game._serverPeerCasts) if (now >= until) game.endPeerCast(id);
	});

	game.addFeature({
		enter: forgetAll,
		hears: {
			cast,
			skillHit,
			// Only the casts of others are ended here; a cancel of the player's own is passed
			// over.
			castCancel: ({ source }) => {
				if (!isOwn(source)) game.endPeerCast(source);
			},
			skillGround: (event) => release(event, game.serverPoint(event.x, event.y)),
			skillSuccess(event) {
				// The player's own cast is over even when the skill failed. The release is shown
				// only on success and with a target that can be found.
				if (isOwn(event.source)) game.finishServerCast(event.skill);
				const actor = event.success && game.serverEffectActor(event.target);
				if (actor) release(event, sights.under(actor));
			},
		},
	});
}
