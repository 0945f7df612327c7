// Spells in a world without a server: what a hit does to a creature, what stays on the ground, and the spells that the
// demo character doesn't know but others do.

import type { Actor } from "../game/actors";
import type { HeldEffect, ReleasedCast, SkillField } from "../game/cast";
import type { Gameplay } from "../game/gameplay";
import type { SpellProfile } from "../game/skill-aim";
import type { GridCell, Waypoint } from "../maps/map";
import { clock } from "../shell/clock";
import { type LocalMonster, localMonsters } from "./monsters";

/**
 * Times in this file are milliseconds of `clock()`, and delayed steps go through
 * scheduleGameplayTask.
 */
declare module "../game/gameplay" {
	interface Gameplay {
		/** A bolt that falls on a creature and then hits it. */
		launchMagicHit(id: string, monster: Actor, damage: number, critical: boolean, color?: string): void;
		/**
		 * The hit itself, at once. Apart from a storm of ice, it also ends frost and stone on the
		 * creature.
		 */
		magicHit(id: string, monster: Actor, damage: number, critical: boolean, color?: string): void;
		/** What is seen and heard of a skill once it is let go; the wall of safety stands from then on. */
		showReleasedSpell(profile: SpellProfile, context: ReleasedCast): void;
		/**
		 * Pays for the spell and casts it. Whether there are enough SP isn't asked here, so the
		 * caller has to know.
		 */
		executeAdditionalMagic(profile: SpellProfile, context: ReleasedCast): void;
		/**
		 * `now` must come from the same clock as `clock()`, since it is compared with the end
		 * times that were set from it.
		 */
		updateSkillFields(now: number): void;
	}
}

/**
 * The time between the start of a bolt's drawing and its hit.
 */
const BOLT_FALLS = 180;
const FROZEN = 12_000;
const PETRIFIED = 10_000;
/** Hits of a storm of ice until its victim freezes. */
const STORM_FREEZES = 3;
/**
 * The least time between two strikes of one field.
 */
const FIELD_PAUSE = 300;
/**
 * Offsets in x from the middle cell, used both for the drawings and for the cells an ice wall
 * closes.
 */
const WALL_LENGTH = [-1, 0, 1];

type BoltKind = "ice" | "lightning" | "soul" | "fire";
/**
 * Any id that isn't listed falls as a bolt of fire.
 */
const BOLTS = new Map<string, BoltKind>([
	["mg_coldbolt", "ice"],
	["mg_lightningbolt", "lightning"],
	["wz_jupitel", "lightning"],
	["mg_soulstrike", "soul"],
]);

/** The animation of a hit, its size, and its sound. */
type HitLook = readonly [animation: string, scale?: number, sound?: string];
const BURNS: HitLook = ["firehit"];
const CHILLS: HitLook = ["icecrash", 0.6, "ice"];
const HAUNTS: HitLook = ["magical"];
/**
 * A hit whose id isn't here, such as that of a thunderstorm or a water ball, gets neither
 * animation nor sound from magicHit, but does its damage all the same.
 */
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
/**
 * Skills that aren't listed show nothing through this table at their release. Spells may still
 * draw their own effects when they are cast.
 */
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

/** What a spell without chance does; `power` is its share of the caster's intelligence. */
export const spellDamage = (int: number, power: number): number => Math.max(1, Math.round((int || 1) * power + 15));

/**
 * What updateSkillFields needs to know of a field. It goes when its time is up or its charges are
 * gone, whichever comes first.
 */
interface HittingField extends SkillField {
	id: string;
	point: Waypoint;
	level: number;
	expires: number;
	charges: number;
	/** It doesn't hit again before this time. */
	nextHit: number;
}

export function installMagic(game: Gameplay): void {
	// Looked up at each use, so the effects may be loaded after this function has run. Without
	// them spells still work, only unseen.
	const effects = () => globalThis.HV_SkillEffects;
	const play = (name: string, point: Waypoint, options?: object): HeldEffect =>
		effects()?.play(game.scene, name, point, options) ?? undefined;
	// A new array, so a loop over it isn't disturbed when a hit changes the list of monsters.
	const living = (): LocalMonster[] => localMonsters(game).filter((monster) => game.validSkillMonster(monster));
	const under = ({ mesh }: Actor): Waypoint => game.skillGroundPoint(mesh.position.x, mesh.position.z);

	game.launchMagicHit = (id, monster, damage, critical, color) => {
		// Checked here so that no bolt falls on an invalid target; magicHit checks again, because
		// the creature may have died while the bolt fell.
		if (!game.validSkillMonster(monster)) return;
		effects()?.bolt(game.scene, BOLTS.get(id) ?? "fire", monster);
		game.scheduleGameplayTask(() => game.magicHit(id, monster, damage, critical, color), BOLT_FALLS);
	};

	game.magicHit = (id, target, damage, critical, color) => {
		if (!game.validSkillMonster(target)) return;
		const monster = target as LocalMonster;
		const point = under(monster);
		const isStorm = id === "wz_stormgust";
		// A frozen creature takes nothing from the storm: no damage, and no count towards the next
		// freezing.
		if (isStorm && (monster.frozenUntil ?? 0) > clock()) return;
		// Happens before the damage. A spell that is to freeze its victim must therefore do so
		// after its hit.
		if (!isStorm) monster.frozenUntil = monster.stoneUntil = 0;
		const [animation, scale = 1, sound] = HITS.get(id) ?? [];
		if (animation) play(animation, point, { scale });
		if (sound) game.playSpellSound(sound);
		game.dealDamageToMonster(monster, damage, critical, color);
		// Only storm hits that the creature survives are counted.
		if (!isStorm || monster.isDead) return;
		monster.stormHits = (monster.stormHits ?? 0) + 1;
		if (monster.stormHits < STORM_FREEZES) return;
		// The count starts again, so after thawing it takes three more hits to freeze the
		// creature.
		monster.stormHits = 0;
		monster.frozenUntil = clock() + FROZEN;
		play("icecrash", point);
		game.spawnDamagePopup(point.x, point.y + 2, point.z, "FROZEN", false, false, "#7dd3fc");
	};

	function raiseSafetyWall({ duration, level }: SpellProfile, point: Waypoint): void {
		// A copy, so the wall stays where it was raised even if the given point is changed later.
		game.safetyWallPoint = { ...point };
		game.safetyWallExpires = clock() + (duration || 5000);
		// One blow more than the level: level 10 holds off 11.
		game.safetyWallCharges = level + 1;
	}

	/** Five meteors, one a second, about the chosen place. */
	function dropMeteors({ x, z }: Waypoint): void {
		// From -3 up to 3, rolled for each axis when a meteor falls, not when the spell is let go.
		const off = (): number => 6 * (Math.random() - 0.5);
		game.playSpellSound("meteor");
		// The drawings run from meteor1 to meteor4 and the fifth is meteor1 again, at 0, 1000,
		// 2000, 3000 and 4000 ms. Nothing here deals damage.
		for (let i = 0; i < 5; i++)
			game.scheduleGameplayTask(
				() => play(`meteor${(i % 4) + 1}`, game.skillGroundPoint(x + off(), z + off())),
				i * 1000,
			);
	}

	game.showReleasedSpell = (profile, { point }) => {
		const { id, duration } = profile;
		const look = RELEASES.get(id);
		if (look) {
			const { animation, lasts, loop = false, scale = 1, sound } = look;
			// Without `lasts`, or with a duration of 0, no duration is passed on and the drawing
			// keeps its own length.
			play(animation, point, { duration: lasts && duration ? duration : undefined, loop, scale });
			if (sound) game.playSpellSound(sound);
		}
		if (id === "mg_safetywall") raiseSafetyWall(profile, point);
		// Each storm counts from zero. Otherwise two hits left from an earlier one would let the
		// first hit of this one freeze.
		if (id === "wz_stormgust") for (const monster of localMonsters(game)) monster.stormHits = 0;
		if (id === "wz_meteorstorm") dropMeteors(point);
	};

	/** Hits whoever stands in the square about a place. */
	function hitAround(id: string, centre: Waypoint, radius: number, power: number, color: string): void {
		for (const monster of living()) {
			const { x, z } = monster.mesh.position;
			// The larger of the two distances makes it a square: with a radius of 2.5, a creature
			// 2 away on both axes is hit.
			if (Math.max(Math.abs(x - centre.x), Math.abs(z - centre.z)) > radius) continue;
			// With 99 INT, napalm beat at level 5 has a power of 0.7 + 0.12 * 5 = 1.3, which makes
			// 99 * 1.3 + 15 = 143.7, so 144 points.
			game.magicHit(id, monster, spellDamage(game.charInt, power), true, color);
		}
	}

	const inTurn = (times: number, interval: number, act: () => void): void => {
		// The first turn has no delay: five turns at 200 ms come at 0, 200, 400, 600 and 800.
		for (let i = 0; i < times; i++) game.scheduleGameplayTask(act, i * interval);
	};

	function freeze(monster: LocalMonster): void {
		// Asked again because the hit just before may have killed the creature.
		if (game.validSkillMonster(monster)) monster.frozenUntil = clock() + FROZEN;
	}

	/** A spell that stays: a wall is three cells long from west to east, a pillar stands in one. */
	function layField(
		{ id, level, duration }: SpellProfile,
		point: Waypoint,
		animation: string,
		wide = true,
	): HittingField {
		// Without a duration, level 3 lasts 15 seconds.
		const lasts = duration || level * 5000;
		const shown = (wide ? WALL_LENGTH : [0]).map((aside) =>
			play(animation, game.skillGroundPoint(point.x + aside, point.z), { duration: lasts, loop: true }),
		);
		const field: HittingField = {
			id,
			point,
			level,
			expires: clock() + lasts,
			charges: level + 2,
			nextHit: 0,
			// Removes just the drawings. Whoever adds more to a field, as the ice wall does, has
			// to wrap this.
			end() {
				for (const effect of shown) effects()?.remove(game.scene, effect);
			},
		};
		game.skillFields.push(field);
		return field;
	}

	function raiseIceWall(profile: SpellProfile, point: Waypoint): void {
		const field = layField(profile, point, "icecrash");
		const grid = game.gat;
		// Without a grid the wall is still drawn and still expires, but it bars no way.
		if (!grid) return;
		// World coordinates have their origin in the middle of the map, cells in its corner. With
		// a half width of 20, x = 0.5 lies in cell 20, and the wall closes 19, 20 and 21.
		const gx = Math.floor(point.x + grid.halfW);
		const gy = Math.floor(point.z + grid.halfH);
		const cells: GridCell[] = WALL_LENGTH.map((aside) => ({ gx: gx + aside, gy }));
		const open = grid.closeCells(cells);
		// The old `end` is taken out first; called as field.end() inside the new one, it would
		// call itself without end.
		const { end } = field;
		field.end = () => {
			end();
			open();
		};
	}

	type Spell = (profile: SpellProfile, context: ReleasedCast & { monster: LocalMonster | null }) => void;

	/** These need a living target; without one only the SP are gone. */
	const onTarget =
		(spell: (profile: SpellProfile, monster: LocalMonster, point: Waypoint) => void): Spell =>
		(profile, { monster, point }) => {
			// Passes over a null target as well as one that is no longer valid.
			if (game.validSkillMonster(monster)) spell(profile, monster as LocalMonster, point);
		};

	const sight: Spell = ({ duration }, { point }) =>
		play("magical", point, { duration: duration || 10_000, loop: true, follow: { mesh: game.playerMesh } });

	const spells = new Map<string, Spell>([
		["mg_sight", sight],
		["wz_sightblaster", sight],
		[
			"mg_stonecurse",
			onTarget((_, monster, point) => {
				// The curse does no damage and doesn't go through magicHit, which would set
				// stoneUntil back to 0.
				monster.stoneUntil = clock() + PETRIFIED;
				play("magical", point);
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
				// Must follow the hit, since magicHit clears frozenUntil.
				freeze(monster);
			}),
		],
		[
			"mg_thunderstorm",
			({ id, level }, { point }) => {
				play("thunderstorm", point);
				// Whoever stands there is looked up anew at each stroke, so creatures can walk in
				// or out between them. Level 5 means five strokes.
				inTurn(level, 200, () => hitAround(id, point, 2.5, 0.8, "#facc15"));
			},
		],
		[
			"mg_firewall",
			(profile, { point }) => {
				layField(profile, point, "firewall");
				game.playSpellSound("wall");
			},
		],
		[
			"wz_firepillar",
			(profile, { point }) => {
				layField(profile, point, "firepillar", false);
			},
		],
		["wz_icewall", (profile, { point }) => raiseIceWall(profile, point)],
		[
			"wz_waterball",
			onTarget(({ id, hits }, monster) =>
				inTurn(hits, 180, () => {
					// magicHit would refuse a dead creature by itself, but the drawing of the bolt
					// wouldn't.
					if (!game.validSkillMonster(monster)) return;
					effects()?.bolt(game.scene, "ice", monster);
					game.magicHit(id, monster, spellDamage(game.charInt, 1), true, "#38bdf8");
				}),
			),
		],
		[
			"wz_earthspike",
			onTarget(({ id, hits }, monster, point) => {
				play("crashearth", point);
				inTurn(hits, 180, () => game.magicHit(id, monster, spellDamage(game.charInt, 1), true, "#d97706"));
			}),
		],
		[
			"wz_frostnova",
			({ id, level }, { point }) => {
				play("icecrash", point, { scale: 3 });
				hitAround(id, point, 3.5, 1 + 0.1 * level, "#7dd3fc");
				// The freezing comes after all hits, which would thaw, and reaches in a circle,
				// not a square. A creature 3 away on both axes is hit, but at a distance of about
				// 4.24 it isn't frozen.
				for (const monster of living()) {
					const { x, z } = monster.mesh.position;
					if (Math.hypot(x - point.x, z - point.z) <= 3.5) freeze(monster);
				}
			},
		],
		[
			"wz_estimation",
			() => {
				// Reads the player's current target, not the one of the cast, and only shows its
				// HP.
				const monster = game.targetMonster as LocalMonster | null;
				const text = monster
					? `${monster.name || "Monster"} - HP: ${monster.hp} / ${monster.maxHp || monster.hp}`
					: "Pilih monster untuk Estimation.";
				game.spawnNotificationPopup(text, "#38bdf8");
			},
		],
	]);

	game.executeAdditionalMagic = (profile, context) => {
		// Paid before the spell is looked up, so an id that isn't in the map costs its SP and
		// shows the bubble, but has no other effect.
		game.charSp -= profile.cost;
		game.updateHUDStats();
		game.showSpeechBubble(`${profile.name}!`);
		spells.get(profile.id)?.(profile, { ...context, monster: (context.monster as LocalMonster) ?? null });
	};

	/** At most one creature at a time. */
	function strikeFrom(field: HittingField, now: number): void {
		const { id, point, level } = field;
		for (const monster of localMonsters(game)) {
			const { x, z } = monster.mesh.position;
			// The box reaches 1.5 to either side, the length of a wall of three cells, and 0.7 in
			// depth. A pillar uses the same box.
			if (Math.abs(x - point.x) > 1.5 || Math.abs(z - point.z) > 0.7 || !game.validSkillMonster(monster)) continue;
			const isPillar = id === "wz_firepillar";
			field.nextHit = now + FIELD_PAUSE;
			// A pillar bursts once and is used up; a wall loses one charge for each strike.
			field.charges = isPillar ? 0 : field.charges - 1;
			if (isPillar) play("firepillarbomb", point);
			// With 99 INT a wall deals 99 * 0.5 + 10 = 59.5, rounded to 60, and a pillar of level
			// 3 deals 99 * 3 + 10 = 307.
			const damage = Math.max(1, Math.round(game.charInt * (isPillar ? level : 0.5) + 10));
			game.magicHit(id, monster, damage, true, "#fb923c");
			return;
		}
	}

	game.updateSkillFields = (now) => {
		// The wall of safety isn't in skillFields, so its time is checked apart.
		if (game.safetyWallCharges > 0 && now >= game.safetyWallExpires) game.safetyWallCharges = 0;
		const fields = game.skillFields as HittingField[];
		for (let at = 0; at < fields.length; at++) {
			const field = fields[at]!;
			// Comes before the strike, so a spent or expired field can't hit again. One that uses
			// its last charge now is removed at the next update.
			if (now >= field.expires || field.charges <= 0) {
				field.end();
				// The step back makes up for the removal: the next field has moved into this place
				// and would be skipped.
				fields.splice(at--, 1);
			} else if (field.id !== "wz_icewall" && now >= field.nextHit) strikeFrom(field, now);
		}
	};
}
