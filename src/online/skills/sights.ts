// What is seen of the skills that the map server tells of: how they begin, what they let go, and each hit.

import { effectRecipes } from "../../data/effect-recipes";
import { skillBolts } from "../../data/skill-animations";
import type { Gameplay } from "../../game/gameplay";
import type { SpellProfile } from "../../game/spell-profile";
import type { Waypoint } from "../../maps/map";
import type { ServerEvent } from "../../net/events";
import { clock } from "../../shell/clock";
import { PALE_GREEN } from "../../shell/colors";
import { entryOf } from "../../shell/entry-of";
import type { EffectActor } from "../actors/units";
import { BETWEEN_HITS, hitCount } from "../blows";

export type SkillEvent = ServerEvent<"cast" | "skillGround" | "skillSuccess" | "skillHit">;

/**
 * Counts only for this very skill, and only while clock() is below until.
 */
interface Shown {
	skill: number;
	until: number;
}

/** Effects around the caster. What they hit tells of victims, not of new casts. */
export const AROUND_CASTER = new Set([7, 81, 254]);
/** The usual aura, which a cast shows anyway. */
const COMMON_AURA = 12;
/** These say something, and say it every time. */
const SPOKEN = new Set([295, 296]);
const DETECT = 130;
const BLITZ_BEAT = 129;
/**
 * Counted from the last showing. Hits inside that time don't prolong it, so a skill that goes on
 * hitting is shown again after 3000 ms.
 */
const SHOWN_AGAIN_AFTER = 3000;

/** Their orbs circle the caster for as long as its state says. */
const STATES = new Set(["al_ruwach", "mg_sight", "wz_sightblaster"]);
/** What lies on the ground shows itself; only the caster's side is left. */
const LAID = new Set([
	"mg_safetywall",
	"mg_firewall",
	"al_pneuma",
	"pr_sanctuary",
	"pr_magnus",
	"wz_quagmire",
	"wz_icewall",
	"wz_firepillar",
	"as_venomdust",
	"am_demonstration",
	"sa_volcano",
	"sa_deluge",
	"sa_violentgale",
	"sa_landprotector",
]);
/**
 * Used only where a skill has no recipe; with one, the recipe's phases are shown instead.
 */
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

/**
 * Running skills take 85 ms for each unit of distance, up to 800: a distance of 4 gives 340, while
 * 10 would give 850 and is cut to 800. Without a known distance they take 250. A skill in neither
 * list arrives at once, with 0.
 */
export function flightOf(id: string, distance: number | undefined): number {
	if (RUNNING.has(id)) return distance === undefined ? 250 : Math.min(800, 85 * distance);
	return FLIGHTS.get(id) ?? 0;
}

/**
 * Looked up at each call, because the global may be absent; callers go through ?. and then show
 * nothing.
 */
export const effects = () => globalThis.HV_SkillEffects;
/**
 * Undefined where a skill has no recipe. showRelease and showHits choose between the recipe's
 * phases and the plain effects by this.
 */
export const rowOf = (skill: number) => entryOf(effectRecipes.skills, skill);

/**
 * One skill is remembered for each caster, so a different skill in between makes the first count
 * as new again.
 */
const isRecent = (shown: Map<number, Shown>, id: number, skill: number): boolean => {
	const last = shown.get(id);
	return last?.skill === skill && clock() < last.until;
};

/**
 * Remembers for each caster what was shown last, so that the cast, the release and the hits of one
 * skill don't repeat its beginning. castBegins leaves the note and showCast draws; showRelease and
 * showHits then draw the beginning only if no note is still valid, apart from the spoken ones.
 */
export class SkillSights {
	/** Which beginnings have been seen, and which effects around a caster, each until a time. */
	private readonly begun = new Map<number, Shown>();
	/**
	 * Kept apart from begun because a new cast sets a note there but removes the one here.
	 */
	private readonly around = new Map<number, Shown>();

	constructor(private readonly game: Gameplay) {}

	/**
	 * An arrow field, since it is handed on as a bare function among the options and must keep its
	 * this. Without a map the height is 0.
	 */
	readonly terrain = (x: number, z: number): number => this.game.gat?.getAltitude(x, z) ?? 0;

	under({ mesh }: EffectActor): Waypoint {
		return this.game.skillGroundPoint(mesh.position.x, mesh.position.z);
	}

	/**
	 * The note outlasts the cast by a second, so a release that comes somewhat late still finds
	 * it: a castMs of 2000 holds for 3000. A negative castMs counts as 0. Removing the other note
	 * lets a repeated cast show what surrounds the caster even within SHOWN_AGAIN_AFTER.
	 */
	castBegins({ source, skill, castMs }: ServerEvent<"cast">): void {
		this.begun.set(source, { skill, until: clock() + Math.max(0, castMs) + 1000 });
		this.around.delete(source);
	}

	forget(caster: number): void {
		this.begun.delete(caster);
		this.around.delete(caster);
	}

	forgetAll(): void {
		this.begun.clear();
		this.around.clear();
	}

	showCast(
		{ source, skill }: ServerEvent<"cast">,
		{ level }: SpellProfile,
		target: EffectActor | undefined,
		point: Waypoint,
	): void {
		const { game, terrain } = this;
		// Only the usual aura stops here. A skill without a row still goes on to the effects.
		if (rowOf(skill)?.beginCastEffectId === COMMON_AURA) return;
		effects()?.phase(game.scene, skill, "begin", target, game.serverEffectActor(source), point, { level, terrain });
	}

	/** A skill's beginning, unless the cast has shown it. */
	private confirmServerEffectBegin(
		event: SkillEvent,
		target: EffectActor | undefined,
		source: EffectActor | undefined,
		point: Waypoint,
		options: object,
	): void {
		const { game } = this;
		const { skill } = event;
		const begins = rowOf(skill)?.beginCastEffectId;
		if (begins === undefined || begins === COMMON_AURA) return;
		// Spoken beginnings neither look at the note nor leave one, so they come with each release
		// and each hit event.
		if (typeof begins === "number" && SPOKEN.has(begins)) {
			effects()?.phase(game.scene, skill, "begin", target, source, point, { ...options, confirmed: true });
			return;
		}
		if (isRecent(this.begun, event.source, skill)) return;
		// A skill that had no cast leaves its own short note, so that hits on several victims
		// within half a second share one beginning.
		this.begun.set(event.source, { skill, until: clock() + 500 });
		effects()?.phase(game.scene, skill, "begin", target, source, point, options);
	}

	/** What surrounds its caster is shown once, however many it hits. */
	private renderServerCasterSkill(
		{ source, skill }: SkillEvent,
		actor: EffectActor | undefined,
		options: object,
		confirmed: boolean,
	) {
		const { game } = this;
		// A confirmed release passes the time check but still sets the note below, which keeps the
		// hits that follow from showing the same effect again.
		if (!actor?.mesh || actor.mesh.isDisposed() || (!confirmed && isRecent(this.around, source, skill))) return;
		this.around.set(source, { skill, until: clock() + SHOWN_AGAIN_AFTER });
		for (const name of ["release", "success"]) {
			effects()?.phase(game.scene, skill, name, actor, actor, this.under(actor), options);
		}
	}

	/** What is let go, by its recipe or as one that has none. */
	showRelease(event: ServerEvent<"skillGround" | "skillSuccess">, profile: SpellProfile, point: Waypoint): void {
		const { game, terrain } = this;
		const { source, skill, level } = event;
		const caster = game.serverEffectActor(source);
		// Falls back to the caster for ground skills, and for a target whose actor isn't known.
		const actor = (event.type === "skillSuccess" && game.serverEffectActor(event.target)) || caster;
		const options = { level: profile.level, terrain };
		const phase = (name: string, on: EffectActor | undefined, more?: object): unknown =>
			effects()?.phase(game.scene, skill, name, on, caster, point, { ...options, ...more });

		if (skill === DETECT) effects()?.falconSkill(game.scene, skill, caster, null, point);
		// Comes before the branches below, because each of them may return and all these kinds of
		// skill need their beginning.
		this.confirmServerEffectBegin(event, actor, caster, point, options);
		if (AROUND_CASTER.has(skill)) return void this.renderServerCasterSkill(event, caster, options, true);
		if (STATES.has(profile.id)) return;
		if (LAID.has(profile.id)) return void phase("success", actor, { skipTarget: true });
		if (rowOf(skill)) {
			phase("release", actor);
			// The storm loops for as long as its profile says, or for 12 seconds if the profile
			// gives 0.
			const storm = profile.id === "wz_stormgust" && { loop: true, duration: profile.duration || 12_000 };
			// A ground skill succeeds at its point, so no actor is passed for the effect to belong
			// to.
			phase("success", profile.target === "Ground" ? undefined : actor, storm || {});
		} else this.playPlainRelease(profile, actor, point);
		// For this event the level is the amount healed, and that is the number that floats up.
		// The effects above use the profile's level instead.
		if (profile.id === "al_heal" && event.type === "skillSuccess" && level > 0) this.tellHealing(level, point);
	}

	private tellHealing(amount: number, { x, y, z }: Waypoint): void {
		this.game.spawnDamagePopup(x, y + 2, z, amount, false, false, PALE_GREEN);
	}

	/** A skill without a recipe of its own. */
	private playPlainRelease(
		{ id, duration, target }: SpellProfile,
		actor: EffectActor | undefined,
		point: Waypoint,
	): void {
		const { game } = this;
		// Returns before the animation and the sounds, which are for the other skills.
		if (HEALS.has(id)) {
			effects()?.heal(game.scene, point, actor);
			return;
		}
		const follow = target === "Ground" ? undefined : actor;
		const loops = id === "wz_stormgust";
		const name = effects()?.skillAnimation(id);
		// Only the storm loops and gets a duration; for the rest it stays undefined.
		const options = { follow, loop: loops, duration: loops && duration ? duration : undefined };
		if (name) effects()?.play(game.scene, name, point, options);
		if (id === "wz_meteorstorm") effects()?.play(game.scene, "meteor1", point);
		const sound = { wz_stormgust: "storm", wz_meteorstorm: "meteor", wz_lord: "lord" }[id];
		if (sound) game.playSpellSound(sound);
	}

	/** Gives how long they are on their way. */
	showHits(event: ServerEvent<"skillHit">, victim: EffectActor): number {
		// Only skills with a recipe have a flight. Plain hits start at once, so they give 0.
		if (rowOf(event.skill)) return this.showKnownHits(event, victim, this.game.serverEffectActor(event.source));
		this.showPlainHits(event, victim);
		return 0;
	}

	/**
	 * The caster may be unknown; the hits are shown all the same. Hit number n comes at flight + n
	 * * BETWEEN_HITS: with mg_firebolt, the first lands after 500 ms and each later one
	 * BETWEEN_HITS after the one before.
	 */
	private showKnownHits(event: ServerEvent<"skillHit">, victim: EffectActor, caster: EffectActor | undefined): number {
		const { game, terrain } = this;
		const { skill, count, damage, level } = event;
		const profile = game.serverCastProfile(skill, level, event);
		const point = this.under(victim);
		const options = { level: profile?.level ?? level, terrain };
		const id = profile?.id ?? "";
		// Measured over the ground, without height. It stays undefined without a caster, and
		// flightOf then uses its fixed time for running skills.
		const away =
			caster &&
			Math.hypot(caster.mesh.position.x - victim.mesh.position.x, caster.mesh.position.z - victim.mesh.position.z);
		const flight = flightOf(id, away);
		const phase = (name: string, wait = 0): void => {
			const show = (): void => {
				// Asked when the effect is due, not when it is planned, because the victim's mesh
				// may be gone by then.
				if (!victim.mesh.isDisposed()) effects()?.phase(game.scene, skill, name, victim, caster, point, options);
			};
			// A wait of 0 is shown directly, which keeps the release, the main part and the first
			// hit in the order of the calls.
			if (wait) game.scheduleGameplayTask(show, wait);
			else show();
		};
		if (skill === BLITZ_BEAT) effects()?.falconSkill(game.scene, skill, caster, victim);
		this.confirmServerEffectBegin(event, victim, caster, point, options);
		if (AROUND_CASTER.has(skill)) this.renderServerCasterSkill(event, caster, options, false);
		else {
			phase("release");
			if (profile?.target !== "Ground") phase("main");
		}
		for (let hit = 0; hit < hitCount(count); hit++) {
			phase("beforeHit", hit * BETWEEN_HITS);
			// The first one was already sent off by the main phase above, so only the later ones
			// are added here.
			if (hit && id === "mo_fingeroffensive") phase("main", hit * BETWEEN_HITS);
			// Without damage the phase before the hit is still shown, but not the hit itself.
			if (damage > 0) phase("hit", flight + hit * BETWEEN_HITS);
		}
		return flight;
	}

	private showPlainHits(event: ServerEvent<"skillHit">, victim: EffectActor): void {
		const { game } = this;
		const profile = game.serverCastProfile(event.skill, event.level, event);
		if (!profile) return;
		const kind = skillBolts.get(profile.id);
		// A skill that isn't a bolt plays its animation once, whatever the count.
		if (!kind) {
			const name = effects()?.skillAnimation(profile.id);
			if (name) effects()?.play(game.scene, name, this.under(victim));
			return;
		}
		for (let hit = 0; hit < hitCount(event.count); hit++) {
			game.scheduleGameplayTask(() => {
				// A bolt that is still due is dropped once its victim has died, even if the body
				// is still there.
				if (!victim.isDead && !victim.mesh.isDisposed()) effects()?.bolt(game.scene, kind, victim);
			}, hit * BETWEEN_HITS);
		}
		// One sound for the whole volley, not one for each bolt.
		game.playSpellSound(kind === "lightning" ? "begin" : kind);
	}
}
