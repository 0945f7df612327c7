// Skills as the map server tells of them: who casts what on whom, what is let go, and what it hits.

import { effectRecipes } from "../../data/effect-recipes";
import { type SkillAim, skillData, valueAt } from "../../data/skill-timing";
import type { HeldEffect } from "../../game/cast";
import type { Gameplay } from "../../game/gameplay";
import { profileOf, type SpellProfile } from "../../game/spell-profile";
import { turnTo } from "../../game/walking";
import type { Waypoint } from "../../maps/map";
import type { ServerEvent } from "../../net/events";
import { PLAYER } from "../../net/unit-kinds";
import { clock } from "../../shell/clock";
import { entryOf } from "../../shell/entry-of";
import { extend } from "../../shell/extend";
import { otherPlayers } from "../../sprites/other-players";
import type { EffectActor } from "../actors/units";
import { AROUND_CASTER, effects, rowOf, type SkillEvent, SkillSights } from "./sights";

interface PeerCast {
	/**
	 * The handle by which the effect is taken away again. Whoever drops the entry alone leaves
	 * nothing to remove it by.
	 */
	visual: HeldEffect;
	skill: number;
	/**
	 * On the scale of clock(). Once it is reached, everyFrame ends the cast, even if no release or
	 * cancel was heard.
	 */
	until: number;
}

declare module "../../game/gameplay" {
	interface Gameplay {
		/** What the others are casting, by their number. */
		_serverPeerCasts: Map<number, PeerCast>;
		serverCastProfile(skill: number, level: number, event?: Partial<SkillEvent>): SpellProfile | null;
		/** Its caster has gone, or the cast came to nothing. */
		endPeerCast(id: number): void;
	}
}

/** Hits that are no blow of the caster's. */
const SPLASH = new Set([5, 14]);

/** A skill as it is cast with this level; nothing where neither the client nor the event knows it. */
function castProfile(
	game: Gameplay,
	skill: number,
	level: number,
	event: Partial<SkillEvent> = {},
): SpellProfile | null {
	// Not every event has these fields, so they are read as optional, and a missing level counts
	// as 0.
	const { skillKey, skillName, level: told = 0 } = event as { skillKey?: string; skillName?: string; level?: number };
	const learned = game.skillCatalog.find(({ dbId }) => dbId === skill);
	// The player's own catalog comes first, then the recipes, and last the key that the event
	// itself brings. The name falls back to the key.
	const known =
		learned ??
		entryOf(effectRecipes.profiles, skill) ??
		(skillKey ? { id: skillKey, name: skillName ?? skillKey, targetType: undefined } : undefined);
	if (!known) return null;
	// A level of 0 means none was told: a skill learned at level 5 is then taken at 5, one not
	// learned at 1.
	const at = level > 0 ? level : learned?.level || 1;
	const own = learned && game.spellProfile(learned.id);
	const aim = known.targetType ? { targetType: known.targetType as SkillAim } : {};
	// The player's own profile is used where the skill is learned. For any other it is built with
	// a dex of 0, since nothing is known here of the caster's.
	const profile =
		own ??
		profileOf({ id: known.id, name: known.name ?? known.id, dbId: skill, ...aim }, at, {
			dex: 0,
			reach: game.serverWeaponRange,
			serverOnline: true,
		});
	// The duration is looked up again only when the event tells a level; without one, that of the
	// profile stays.
	const duration = told > 0 ? valueAt(entryOf(skillData.skills, profile.id)?.duration, at) : profile.duration;
	// A copy, so that the profile it was made from keeps its own level and duration.
	return { ...profile, level: at, duration };
}

/** Starts what is seen around a caster for as long as the cast runs. */
type Rune = (caster: EffectActor & { skillLevel?: number }) => HeldEffect;

/**
 * The server has begun the player's cast. Request, route and any earlier cast are cleared before
 * the new one is set, or cancelSkillCast would end the new one instead.
 */
function castByOneself(
	game: Gameplay,
	{ source, target, skill, castMs }: ServerEvent<"cast">,
	profile: SpellProfile,
	point: Waypoint,
	rune: Rune,
): void {
	game.forgetCastRequest();
	game.cancelServerWalkRoute();
	game.cancelSkillCast("", true);
	game.stopWalking();
	turnTo(game, point);
	const cast = {
		profile: { ...profile, castMs },
		context: { monster: game.serverEntity(target) ?? null, point },
		start: clock(),
		still: game.stampWorld(),
		skillId: skill,
		rune: rune({ ...game.serverEffectActor(source)!, skillLevel: profile.level }),
	};
	game.skillCast = cast;
	// Ends the display when the time is up, even if the server says nothing more. It is scheduled
	// for instant casts too, where castMs is 0.
	game.scheduleGameplayTask(
		() => {
			// Another cast may have begun meanwhile, even of the same skill, so the object itself
			// is compared and not the number.
			if (game.skillCast !== cast) return;
			console.log(`[HV_GAME] Cast display finished ${profile.id}`);
			game.finishServerCast(skill);
		},
		Math.max(0, castMs),
	);
	if (castMs > 0 && !rowOf(skill)?.hideCastBar) game.showCastHud(profile.name, castMs);
	console.log(`[HV_GAME] cast ${profile.id} time=${castMs}ms`);
}

function castByAnother(
	game: Gameplay,
	{ source, skill, castMs }: ServerEvent<"cast">,
	point: Waypoint,
	rune: Rune,
): void {
	const actor = game.serverEntity(source);
	if (!actor) return;
	const now = clock();
	// Has to come before the fields are set: it puts peerCastUntil to 0, and would otherwise hide
	// the bar of the new cast.
	game.endPeerCast(source);
	if (actor.serverKind === PLAYER) {
		Object.assign(actor, {
			attackAnimTimer: 0,
			peerCastStart: now,
			peerCastDuration: castMs,
			peerCastUntil: now + castMs,
			peerHideCastBar: Boolean(rowOf(skill)?.hideCastBar),
		});
		otherPlayers.face(actor, point);
	}
	// With a clock at 10000 and a cast of 3000 ms this is 13000. A cast without time is ended by
	// the next frame that reaches it.
	game._serverPeerCasts.set(source, { visual: rune(actor), skill, until: now + Math.max(0, castMs) });
}

export function installServerCasts(game: Gameplay): void {
	game._serverPeerCasts = new Map();
	const sights = new SkillSights(game);
	const isOwn = (id: number): boolean => id === game.charAccountId;

	game.serverCastProfile = (skill, level, event) => castProfile(game, skill, level, event);

	// May be called for somebody who casts nothing; then only the time on the figure, if it is
	// there, is set back to 0.
	game.endPeerCast = (id) => {
		const cast = game._serverPeerCasts.get(id);
		if (cast) effects()?.remove(game.scene, cast.visual);
		game._serverPeerCasts.delete(id);
		const actor = game.serverEntity(id);
		if (actor) actor.peerCastUntil = 0;
	};

	function serverCast(event: ServerEvent<"cast">): void {
		const { source, skill } = event;
		// Read before castByOneself forgets the request. The level asked for is known only there;
		// casts of others are taken at level 1.
		const asked = isOwn(source) ? game._serverCastRequest?.profile.level : undefined;
		const profile = game.serverCastProfile(skill, asked ?? 1, event);
		if (!profile || !game.gat) return;
		const target = event.target ? game.serverEffectActor(event.target) : undefined;
		// Under the target if it is known. If one is named but isn't there, the player's own place
		// is used; with target 0 it is the cell in the event.
		const point = target
			? sights.under(target)
			: event.target
				? game.skillGroundPoint(game.playerMesh!.position.x, game.playerMesh!.position.z)
				: game.serverPoint(event.x, event.y);
		sights.castBegins(event);
		// Handed on as a function, so the new effect starts only after the caster's previous cast
		// has been ended.
		const rune: Rune = (caster) => {
			const place = profile.target === "Ground" ? point : null;
			return effects()?.cast(game.scene, caster, target, place, skill, event.element, event.castMs, sights.terrain);
		};
		if (isOwn(source)) castByOneself(game, event, profile, point, rune);
		else castByAnother(game, event, point, rune);
		if (game.serverEffectActor(source)) sights.showCast(event, profile, target, point);
	}

	/** Another skill that is being cast goes on. */
	function endCast(source: number, skill: number): void {
		if (isOwn(source)) game.finishServerCast(skill);
		else if (game._serverPeerCasts.get(source)?.skill === skill) game.endPeerCast(source);
	}

	function serverRelease(event: ServerEvent<"skillGround" | "skillSuccess">, point: Waypoint): void {
		const { source, skill, level } = event;
		// Comes before the profile is looked for, so that a skill nobody here knows still ends its
		// cast.
		endCast(source, skill);
		const profile = game.serverCastProfile(skill, level, event);
		if (!profile) return;
		if (isOwn(source)) game.showSpeechBubble(`${profile.name}!!`);
		sights.showRelease(event, profile, point);
	}

	function skillHit(event: ServerEvent<"skillHit">): void {
		const { source, target, skill, action, level } = event;
		const profile = game.serverCastProfile(skill, level, event);
		const isLaid = profile?.target === "Ground";
		// What lies on the ground still hits when its owner casts the same anew.
		if (!isLaid) endCast(source, skill);
		const attacker = game.serverEntity(source);
		// Only an aimed hit makes the attacker swing or turns the player. Splashes and skills
		// around the caster point at nobody.
		const isAimed = !SPLASH.has(action) && !AROUND_CASTER.has(skill);
		if (attacker && isAimed) game.swingServerActor(attacker, event);
		const victim = game.serverEffectActor(target);
		// The cast has been ended by now, so a victim that isn't shown costs only the damage
		// numbers.
		if (!victim?.mesh) return;
		if (isOwn(source) && isAimed && !isLaid) turnTo(game, victim.mesh.position);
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

	game.addFeature({
		enter: forgetAll,
		everyFrame(_frameMs, now) {
			// endPeerCast deletes from the map that is being walked through, which a Map allows.
			for (const [id, { until }] of game._serverPeerCasts) if (now >= until) game.endPeerCast(id);
		},
		hears: {
			cast: serverCast,
			skillHit,
			castCancel: ({ source }) => {
				// The player's own cancelled cast is dealt with by the skill requests, which
				// listen to the same event.
				if (!isOwn(source)) game.endPeerCast(source);
			},
			skillGround: (event) => serverRelease(event, game.serverPoint(event.x, event.y)),
			skillSuccess(event) {
				// Done whatever the outcome: a skill that failed, or whose target isn't shown,
				// never gets to serverRelease, and the cast would stay on the screen.
				if (isOwn(event.source)) game.finishServerCast(event.skill);
				const actor = event.success && game.serverEffectActor(event.target);
				if (actor) serverRelease(event, sights.under(actor));
			},
		},
	});
}
