// Spells that stay on the ground: walls of fire and ice, and the pillar that waits for a step.

import type { SkillField } from "../../game/cast";
import type { Gameplay } from "../../game/gameplay";
import { cellAt } from "../../game/place";
import type { SpellProfile } from "../../game/spell-profile";
import type { GridCell, Waypoint } from "../../maps/map";
import { clock } from "../../shell/clock";
import { localMonsters } from "../monsters";
import { play } from "./sights";

declare module "../../game/gameplay" {
	interface Gameplay {
		/**
		 * Has to be called again and again while the game runs: fields have no timers of their
		 * own, and strike and end only here.
		 */
		updateSkillFields(now: number): void;
	}
}

const FIELD_PAUSE = 300;
/**
 * One entry for each cell of a wall, as an offset in x.
 */
const WALL_LENGTH = [-1, 0, 1];

interface HittingField extends SkillField {
	id: string;
	point: Waypoint;
	level: number;
	expires: number;
	charges: number;
	/** It doesn't hit again before this time. */
	nextHit: number;
}

/** A spell that stays: a wall is three cells long from west to east, a pillar stands in one. */
export function layField(
	game: Gameplay,
	{ id, level, duration }: SpellProfile,
	point: Waypoint,
	animation: string,
	wide = true,
): HittingField {
	// A duration of 0 gives way to five seconds a level, so level 2 lasts 10 seconds.
	const lasts = duration || level * 5000;
	const shown = (wide ? WALL_LENGTH : [0]).map((aside) =>
		play(game, animation, game.skillGroundPoint(point.x + aside, point.z), { duration: lasts, loop: true }),
	);
	// `nextHit` of 0 lets the field strike at the first update. Level 2 gives it four charges.
	const field: HittingField = {
		id,
		point,
		level,
		expires: clock() + lasts,
		charges: level + 2,
		nextHit: 0,
		end() {
			for (const effect of shown) globalThis.HV_SkillEffects?.remove(game.scene, effect);
		},
	};
	game.skillFields.push(field);
	return field;
}

export function raiseIceWall(game: Gameplay, profile: SpellProfile, point: Waypoint): void {
	// The field is already in game.skillFields here. Its `end` is exchanged on that same object,
	// so the update finds the new one.
	const field = layField(game, profile, point, "icecrash");
	const grid = game.gat;
	if (!grid) return;
	const { x, y: gy } = cellAt(point.x, point.z, grid);
	const cells: GridCell[] = WALL_LENGTH.map((aside) => ({ gx: x + aside, gy }));
	// closeCells returns the way to undo it, which must be called once this wall ends, or the
	// cells stay closed.
	const open = grid.closeCells(cells);
	// Keeps the first `end`, which removes the drawings, for use within the new one.
	const { end } = field;
	field.end = () => {
		end();
		open();
	};
}

/** At most one creature at a time. */
function strikeFrom(game: Gameplay, field: HittingField, now: number): void {
	const { id, point, level } = field;
	for (const monster of localMonsters(game)) {
		const { x, z } = monster.mesh.position;
		// Position is compared before validity; a creature that fails either is passed over and
		// the next one tried.
		if (Math.abs(x - point.x) > 1.5 || Math.abs(z - point.z) > 0.7 || !game.validSkillMonster(monster)) continue;
		const isPillar = id === "wz_firepillar";
		field.nextHit = now + FIELD_PAUSE;
		field.charges = isPillar ? 0 : field.charges - 1;
		if (isPillar) play(game, "firepillarbomb", point);
		// Level counts only for the pillar. With 50 INT a wall deals 35 points at any level, a
		// pillar of level 4 deals 210.
		const damage = Math.max(1, Math.round(game.charInt * (isPillar ? level : 0.5) + 10));
		game.magicHit(id, monster, damage, true, "#fb923c");
		return;
	}
}

export function installSkillFields(game: Gameplay): void {
	game.updateSkillFields = (now) => {
		if (game.safetyWallCharges > 0 && now >= game.safetyWallExpires) game.safetyWallCharges = 0;
		const fields = game.skillFields as HittingField[];
		for (let at = 0; at < fields.length; at++) {
			const field = fields[at]!;
			// An ice wall never loses a charge, so only its time ends it here.
			if (now >= field.expires || field.charges <= 0) {
				field.end();
				// `at--` keeps the loop from skipping the field that moves up into the gap.
				fields.splice(at--, 1);
			} else if (field.id !== "wz_icewall" && now >= field.nextHit) strikeFrom(game, field, now);
		}
	};
}
