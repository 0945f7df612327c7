// Skills as the map server tells of them: who casts what on whom, what is let go, and what it hits. Effects, numbers and
// flinching fall together, hit by hit.

import { effectRecipes } from "../data/effect-recipes";
import { skillData, valueAt } from "../data/skill-timing";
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

type SkillEvent = ServerEvent<"cast" | "skillGround" | "skillSuccess" | "skillHit">;

interface PeerCast {
	visual: HeldEffect;
	skill: number;
	until: number;
}

interface Shown {
	skill: number;
	until: number;
}

declare module "../game/gameplay" {
	interface Gameplay {
		/** What the others are casting, by their number. */
		_serverPeerCasts: Map<number, PeerCast>;
		serverCastProfile(skill: number, level: number, event?: Partial<SkillEvent>): SpellProfile | null;
		/** Its caster has gone, or the cast came to nothing. */
		endPeerCast(id: number): void;
	}
}

/** Effects around the caster. What they hit tells of victims, not of new casts. */
const AROUND_CASTER = new Set([7, 81, 254]);
/** The usual aura, which a cast shows anyway. */
const COMMON_AURA = 12;
/** These say something, and say it every time. */
const SPOKEN = new Set([295, 296]);
const DETECT = 130;
const BLITZ_BEAT = 129;
/** Hits that are no blow of the caster's. */
const SPLASH = new Set([5, 14]);
const BETWEEN_HITS = 100;
const MOST_HITS = 20;
const SHOWN_AGAIN_AFTER = 3000;

/** Their orbs circle the caster for as long as its state says. */
const STATES = new Set(["al_ruwach", "mg_sight", "wz_sightblaster"]);
/** What lies on the ground shows itself; only the caster's side is left. */
const LAID = new Set([
	...["mg_safetywall", "mg_firewall", "al_pneuma", "pr_sanctuary", "pr_magnus", "wz_quagmire", "wz_icewall"],
	...["wz_firepillar", "as_venomdust", "am_demonstration", "sa_volcano", "sa_deluge", "sa_violentgale"],
	"sa_landprotector",
]);
const HEALS = new Set(["al_heal", "nv_firstaid", "am_potionpitcher"]);

/** How long a skill is on its way to its victim, in ms. */
const FLIGHTS = new Map([
	["mg_firebolt", 500],
	["mg_coldbolt", 500],
	["wz_waterball", 500],
	["mg_fireball", 250],
	["mg_soulstrike", 250],
	["wz_jupitel", 250],
	["mo_fingeroffensive", 150],
	["ac_double", 140],
	["ac_shower", 140],
	["ac_chargearrow", 140],
	["ba_musicalstrike", 140],
	["dc_throwarrow", 140],
]);
/** These run over the ground. */
const RUNNING = new Set(["mg_frostdiver", "wz_earthspike"]);

export function flightOf(id: string, distance: number | undefined): number {
	if (RUNNING.has(id)) return distance === undefined ? 250 : Math.min(800, 85 * distance);
	return FLIGHTS.get(id) ?? 0;
}

const BOLTS = new Map([
	["mg_firebolt", "fire"],
	["mg_coldbolt", "ice"],
	["mg_lightningbolt", "lightning"],
	["wz_jupitel", "lightning"],
	["mg_soulstrike", "soul"],
]);

const hitCount = (count: number): number => Math.min(MOST_HITS, Math.max(1, Math.abs(count || 1)));

export function installServerCasts(game: Gameplay): void {
	game._serverPeerCasts = new Map();
	/** Which beginnings have been seen, and which effects around a caster, each until a time. */
	const begun = new Map<number, Shown>();
	const around = new Map<number, Shown>();

	const effects = () => globalThis.HV_SkillEffects;
	const isOwn = (id: number): boolean => id === game.charAccountId;
	const under = ({ mesh }: EffectActor): Waypoint => game.skillGroundPoint(mesh.position.x, mesh.position.z);
	const terrain = (x: number, z: number): number => game.gat?.getAltitude(x, z) ?? 0;
	const rowOf = (skill: number) => entryOf(effectRecipes.skills, skill);
	const isRecent = (shown: Map<number, Shown>, id: number, skill: number): boolean => {
		const last = shown.get(id);
		return last?.skill === skill && clock() < last.until;
	};

	game.serverCastProfile = (skill, level, event) => {
		const { skillKey, skillName } = (event ?? {}) as { skillKey?: string; skillName?: string };
		const known =
			game.skillCatalog.find(({ dbId }) => dbId === skill) ??
			entryOf(effectRecipes.profiles, skill) ??
			(skillKey ? { id: skillKey, name: skillName ?? skillKey, targetType: undefined } : undefined);
		if (!known) return null;
		const learned = game.skillCatalog.find(({ dbId }) => dbId === skill);
		const at = level > 0 ? level : learned?.level || 1;
		const own = learned && game.spellProfile(learned.id);
		const profile =
			own ??
			profileOf({ id: known.id, name: known.name ?? known.id, dbId: skill }, at, {
				dex: 0,
				reach: game.serverWeaponRange,
				serverOnline: true,
			});
		const told = (event as { level?: number } | undefined)?.level ?? 0;
		const duration = told > 0 ? valueAt(entryOf(skillData.skills, profile.id)?.duration, at) : profile.duration;
		return { ...profile, level: at, duration };
	};

	game.endPeerCast = (id) => {
		const cast = game._serverPeerCasts.get(id);
		if (cast) effects()?.remove(game.scene, cast.visual);
		game._serverPeerCasts.delete(id);
		const actor = game.serverEntity(id);
		if (actor) actor.peerCastUntil = 0;
	};

	/** A skill's beginning, unless the cast has shown it. */
	function confirmBegin(
		event: SkillEvent,
		target: EffectActor | undefined,
		source: EffectActor | undefined,
		point: Waypoint,
		options: object,
	): void {
		const { skill } = event;
		const begins = rowOf(skill)?.beginCastEffectId;
		if (begins === undefined || begins === COMMON_AURA) return;
		if (typeof begins === "number" && SPOKEN.has(begins)) {
			effects()?.phase(game.scene, skill, "begin", target, source, point, { ...options, confirmed: true });
			return;
		}
		if (isRecent(begun, event.source, skill)) return;
		begun.set(event.source, { skill, until: clock() + 500 });
		effects()?.phase(game.scene, skill, "begin", target, source, point, options);
	}

	/** What surrounds its caster is shown once, however many it hits. */
	function showAround(
		{ source, skill }: SkillEvent,
		actor: EffectActor | undefined,
		options: object,
		confirmed: boolean,
	) {
		if (!actor?.mesh || actor.mesh.isDisposed() || (!confirmed && isRecent(around, source, skill))) return;
		around.set(source, { skill, until: clock() + SHOWN_AGAIN_AFTER });
		for (const name of ["release", "success"]) {
			effects()?.phase(game.scene, skill, name, actor, actor, under(actor), options);
		}
	}

	function castByOneself(
		event: ServerEvent<"cast">,
		profile: SpellProfile,
		target: EffectActor | undefined,
		point: Waypoint,
	): void {
		const { skill, castMs, element } = event;
		game.forgetCastRequest();
		game.cancelServerWalkRoute();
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
				terrain,
			),
		};
		game.skillCast = cast;
		game.scheduleGameplayTask(
			() => {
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
		event: ServerEvent<"cast">,
		profile: SpellProfile,
		target: EffectActor | undefined,
		point: Waypoint,
	): boolean {
		const { source, skill, castMs, element } = event;
		const actor = game.serverEntity(source);
		if (!actor) return false;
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
		const until = actor.peerCastUntil ?? 0;
		game.endPeerCast(source);
		actor.peerCastUntil = until;
		const place = profile.target === "Ground" ? point : null;
		const visual = effects()?.cast(game.scene, actor, target, place, skill, element, castMs, terrain);
		game._serverPeerCasts.set(source, { visual, skill, until: clock() + Math.max(0, castMs) });
		return true;
	}

	function cast(event: ServerEvent<"cast">): void {
		const { source, skill, castMs } = event;
		const asked = isOwn(source) ? game._serverCastRequest?.profile.level : undefined;
		const profile = game.serverCastProfile(skill, asked ?? 1, event);
		if (!profile || !game.gat) return;
		const target = event.target ? game.serverEffectActor(event.target) : undefined;
		const point = target
			? under(target)
			: event.target
				? game.skillGroundPoint(game.playerMesh!.position.x, game.playerMesh!.position.z)
				: game.serverPoint(event.x, event.y);
		begun.set(source, { skill, until: clock() + Math.max(0, castMs) + 1000 });
		around.delete(source);
		if (isOwn(source)) castByOneself(event, profile, target, point);
		else if (!castByAnother(event, profile, target, point)) return;
		if (rowOf(skill)?.beginCastEffectId === COMMON_AURA) return;
		const options = { level: profile.level, terrain };
		effects()?.phase(game.scene, skill, "begin", target, game.serverEffectActor(source), point, options);
	}

	const tellHealing = (amount: number, { x, y, z }: Waypoint): void =>
		game.spawnDamagePopup(x, y + 2, z, amount, false, false, "#86efac");

	/** A skill without a recipe of its own. */
	function playPlainRelease(
		{ id, duration, target }: SpellProfile,
		actor: EffectActor | undefined,
		point: Waypoint,
	): void {
		if (HEALS.has(id)) {
			effects()?.heal(game.scene, point, actor);
			return;
		}
		const follow = target === "Ground" ? undefined : actor;
		const loops = id === "wz_stormgust";
		const name = effects()?.skillAnimation(id);
		const options = { follow, loop: loops, duration: loops && duration ? duration : undefined };
		if (name) effects()?.play(game.scene, name, point, options);
		if (id === "wz_meteorstorm") effects()?.play(game.scene, "meteor1", point);
		const sound = { wz_stormgust: "storm", wz_meteorstorm: "meteor", wz_lord: "lord" }[id];
		if (sound) game.playSpellSound(sound);
	}

	function release(event: ServerEvent<"skillGround" | "skillSuccess">, point: Waypoint): void {
		const { source, skill, level } = event;
		if (isOwn(source)) game.finishServerCast(skill);
		game.endPeerCast(source);
		const profile = game.serverCastProfile(skill, level, event);
		if (!profile) return;
		if (isOwn(source)) game.showSpeechBubble(`${profile.name}!!`);
		const caster = game.serverEffectActor(source);
		const actor = (event.type === "skillSuccess" && game.serverEffectActor(event.target)) || caster;
		const options = { level: profile.level, terrain };
		const phase = (name: string, on: EffectActor | undefined, more?: object): unknown =>
			effects()?.phase(game.scene, skill, name, on, caster, point, { ...options, ...more });

		if (skill === DETECT) effects()?.falconSkill(game.scene, skill, caster, null, point);
		confirmBegin(event, actor, caster, point, options);
		if (AROUND_CASTER.has(skill)) return void showAround(event, caster, options, true);
		if (STATES.has(profile.id)) return;
		if (LAID.has(profile.id)) return void phase("success", actor, { skipTarget: true });
		if (rowOf(skill)) {
			phase("release", actor);
			const storm = profile.id === "wz_stormgust" && { loop: true, duration: profile.duration || 12_000 };
			phase("success", profile.target === "Ground" ? undefined : actor, storm || {});
		} else playPlainRelease(profile, actor, point);
		if (profile.id === "al_heal" && event.type === "skillSuccess" && level > 0) tellHealing(level, point);
	}

	/** Everything that is seen of a hit whose looks are known; gives how long it is on its way. */
	function showHits(event: ServerEvent<"skillHit">, victim: EffectActor, caster: EffectActor | undefined): number {
		const { skill, count, damage, level } = event;
		const profile = game.serverCastProfile(skill, level, event);
		const point = under(victim);
		const options = { level: profile?.level ?? level, terrain };
		const id = profile?.id ?? "";
		const away =
			caster &&
			Math.hypot(caster.mesh.position.x - victim.mesh.position.x, caster.mesh.position.z - victim.mesh.position.z);
		const flight = flightOf(id, away);
		const phase = (name: string, wait = 0): void => {
			const show = (): void => {
				if (!victim.mesh.isDisposed()) effects()?.phase(game.scene, skill, name, victim, caster, point, options);
			};
			if (wait) game.scheduleGameplayTask(show, wait);
			else show();
		};
		if (skill === BLITZ_BEAT) effects()?.falconSkill(game.scene, skill, caster, victim);
		confirmBegin(event, victim, caster, point, options);
		if (AROUND_CASTER.has(skill)) showAround(event, caster, options, false);
		else {
			phase("release");
			if (profile?.target !== "Ground") phase("main");
		}
		for (let hit = 0; hit < hitCount(count); hit++) {
			phase("beforeHit", hit * BETWEEN_HITS);
			if (hit && id === "mo_fingeroffensive") phase("main", hit * BETWEEN_HITS);
			if (damage > 0) phase("hit", flight + hit * BETWEEN_HITS);
		}
		return flight;
	}

	function showPlainHits(event: ServerEvent<"skillHit">, victim: EffectActor): void {
		const profile = game.serverCastProfile(event.skill, event.level, event);
		if (!profile) return;
		const kind = BOLTS.get(profile.id);
		if (!kind) {
			const name = effects()?.skillAnimation(profile.id);
			if (name) effects()?.play(game.scene, name, under(victim));
			return;
		}
		for (let hit = 0; hit < hitCount(event.count); hit++) {
			game.scheduleGameplayTask(() => {
				if (!victim.isDead && !victim.mesh.isDisposed()) effects()?.bolt(game.scene, kind, victim);
			}, hit * BETWEEN_HITS);
		}
		game.playSpellSound(kind === "lightning" ? "begin" : kind);
	}

	function skillHit(event: ServerEvent<"skillHit">): void {
		const { source, target, skill, action } = event;
		if (isOwn(source)) game.finishServerCast(skill);
		else game.endPeerCast(source);
		const attacker = game.serverEntity(source);
		if (attacker && !SPLASH.has(action) && !AROUND_CASTER.has(skill)) game.swingServerActor(attacker, event);
		const victim = game.serverEffectActor(target);
		if (!victim?.mesh) return;
		let flight = 0;
		if (rowOf(skill)) flight = showHits(event, victim, game.serverEffectActor(source));
		else showPlainHits(event, victim);
		game.showServerDamage(event, flight);
	}

	const forgetAll = (): void => {
		game._serverPeerCasts.clear();
		begun.clear();
		around.clear();
	};

	extend(game, "clearServerActorEffects", (next) => (id) => {
		game.endPeerCast(id);
		begun.delete(id);
		around.delete(id);
		next(id);
	});
	extend(game, "clearServerSkillVisuals", (next) => () => {
		next();
		forgetAll();
	});
	extend(game, "updateMonsters", (next) => (frameMs, now) => {
		next(frameMs, now);
		for (const [id, { until }] of game._serverPeerCasts) if (now >= until) game.endPeerCast(id);
	});

	game.addFeature({
		enter: forgetAll,
		hears: {
			cast,
			skillHit,
			castCancel: ({ source }) => {
				if (!isOwn(source)) game.endPeerCast(source);
			},
			skillGround: (event) => release(event, game.serverPoint(event.x, event.y)),
			skillSuccess(event) {
				if (isOwn(event.source)) game.finishServerCast(event.skill);
				const actor = event.success && game.serverEffectActor(event.target);
				if (actor) release(event, under(actor));
			},
		},
	});
}
