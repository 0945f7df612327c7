// What skills leave on the ground, cell by cell: walls, gates, healing light, songs, and traps, which other skills can be
// aimed at.

import { effectRecipes } from "../../data/effect-recipes";
import type { Scene } from "../../engine/core";
import { CreateBox } from "../../engine/shapes";
import type { HeldEffect } from "../../game/cast";
import type { Gameplay } from "../../game/gameplay";
import type { ServerEvent } from "../../net/events";
import { entryOf } from "../../shell/entry-of";
import { extend } from "../../shell/extend";
import { isRunning } from "../actors/effects";

type SkillUnit = ServerEvent<"skillUnit">;

declare module "../../game/gameplay" {
	interface Gameplay {
		/** What is seen of them, by the unit's number. */
		serverSkillUnits: Map<number, HeldEffect>;
		/**
		 * Also holds units that couldn't be drawn yet or are hidden, so it can have more entries
		 * than serverSkillUnits.
		 */
		serverSkillUnitData: Map<number, SkillUnit>;
		renderServerSkillUnit(unit: SkillUnit): void;
	}
}

/**
 * Asked before recipes and drawings, so neither matters for these kinds.
 */
const GATES = new Set([128, 129, 178]);
const SMALL = new Set([131, 132, 142, 146, 154, 155, 156, 157]);
const SMALL_SCALE = 0.3;
const TRAPS = new Set([137, 138, 140, 143, 144, 145, 147, 148, 149, 150, 151, 152, 153]);
/**
 * As wide and deep as a whole cell, so that a tap beside the small drawing still counts.
 */
const TRAP = { width: 1, height: 0.4, depth: 1 };

/** How they look where no recipe says it. */
const DRAWINGS = new Map([
	[126, "magician_safe"],
	[127, "firewall"],
	[130, "benedictio"],
	[131, "sanctuary"],
	[132, "magnus"],
	[133, "pneuma1"],
	[135, "firepillar"],
	[136, "firepillarbomb"],
	[137, "landmine"],
	[138, "landmine"],
	[140, "landmine"],
	[141, "icecrash"],
	[142, "quagmire"],
	[143, "blastmine"],
	[144, "landmine"],
	[145, "landmine"],
	[146, "venomdust"],
	[147, "landmine"],
	[148, "shockwave"],
	[149, "sandman"],
	[150, "holyhit"],
	[151, "freeze"],
	[152, "claymore"],
	[153, "landmine"],
	[154, "fire"],
	[155, "pneuma2"],
	[156, "windhit"],
	[157, "magician_safe"],
	[179, "firewall"],
]);
/**
 * Songs without a drawing of their own share one note.
 */
const isSong = (kind: number): boolean => kind >= 158 && kind <= 177;
/**
 * A recipe of this value keeps a kind unseen, even if DRAWINGS has a name for it.
 */
const NOTHING = -1;

export function installSkillUnits(game: Gameplay): void {
	game.serverSkillUnits = new Map();
	game.serverSkillUnitData = new Map();
	const fx = () => globalThis.HV_SkillEffects;

	// Gates come first, then the recipe, then the drawing. Kind 131 has a recipe, so it is shown
	// by that at scale 0.3, and "sanctuary" would be used only without one.
	function visualOf({ id, class: kind, x, y }: SkillUnit): HeldEffect {
		const { scene } = game;
		const point = game.serverPoint(x, y);
		if (GATES.has(kind)) return fx()?.portal(scene, point, id);
		const recipe = entryOf(effectRecipes.units, kind);
		const name = DRAWINGS.get(kind) ?? (isSong(kind) ? "note_1" : undefined);
		const scale = SMALL.has(kind) ? SMALL_SCALE : 1;
		if (recipe === NOTHING) return undefined;
		if (recipe !== undefined) return fx()?.reference(scene, recipe, point, { loop: true, scale });
		// Loops without end, because a unit lies there until takeAway removes it.
		return name ? fx()?.play(scene, name, point, { loop: true, duration: Number.POSITIVE_INFINITY, scale }) : undefined;
	}

	/** Traps are small and flat; a tap anywhere on their cell finds them. */
	function makePickable({ id, x: cellX, y: cellY }: SkillUnit, visual: NonNullable<HeldEffect>): void {
		const box = CreateBox(`serverTrap_${id}`, TRAP, game.scene!);
		const { x, y, z } = game.serverPoint(cellX, cellY);
		// A box is placed by its middle, so it is raised by half its height, 0.2, to stand on the
		// ground.
		box.position.set(x, y + TRAP.height / 2, z);
		// Not drawn, yet still found, since trapUnder picks with its own test and doesn't ask for
		// visibility.
		box.visibility = 0;
		box.metadata = { serverSkillUnit: id };
		// Joined to the effect because takeAway removes only the effect and knows nothing of the
		// box.
		visual.meshes.push(box);
	}

	game.renderServerSkillUnit = (unit) => {
		// Returning here loses nothing: the unit's data is kept by the caller, and worldShown
		// tries again.
		if (!game.gat || !game.isLoaded || game.isGameplayLoading || !unit.visible) return;
		// An effect that still runs is left alone. Whoever changed the unit must call takeAway
		// first, or the old look stays.
		if (isRunning(game.serverSkillUnits.get(unit.id))) return;
		takeAway(unit.id);
		const visual = visualOf(unit);
		if (!visual) return;
		game.serverSkillUnits.set(unit.id, visual);
		if (TRAPS.has(unit.class)) makePickable(unit, visual);
	};

	// Removes only what is seen. The data stays, as a change of look still needs it; callers that
	// are done with the unit delete it themselves.
	function takeAway(id: number): void {
		fx()?.remove(game.scene, game.serverSkillUnits.get(id));
		game.serverSkillUnits.delete(id);
	}

	game.trapUnder = (scene: Scene) => {
		const isTrap = (mesh: { metadata?: { serverSkillUnit?: number } }): boolean =>
			mesh.metadata?.serverSkillUnit !== undefined;
		const id: number | undefined = scene.pick(scene.pointerX, scene.pointerY, isTrap)?.pickedMesh?.metadata
			.serverSkillUnit;
		const unit = id === undefined ? undefined : game.serverSkillUnitData.get(id);
		// Gives the point of the trap's cell, not the spot that was tapped, and undefined if no
		// trap is there.
		return unit && { id: unit.id, point: game.serverPoint(unit.x, unit.y) };
	};

	const forgetAll = (): void => {
		// The numbers come from the data, so the effects must go before the map is replaced.
		for (const id of game.serverSkillUnitData.keys()) takeAway(id);
		game.serverSkillUnitData = new Map();
	};

	extend(game, "clearServerSkillVisuals", (next) => () => {
		next();
		forgetAll();
	});

	game.addFeature({
		enter: forgetAll,
		// Draws the units that were told of while the map was still loading.
		worldShown() {
			for (const unit of game.serverSkillUnitData.values()) game.renderServerSkillUnit(unit);
		},
		hears: {
			warp: forgetAll,
			skillUnit(unit) {
				// Comes before the render, which returns early for a hidden unit and would leave
				// the old effect standing.
				takeAway(unit.id);
				game.serverSkillUnitData.set(unit.id, unit);
				game.renderServerSkillUnit(unit);
			},
			skillUnitGone({ id }) {
				takeAway(id);
				game.serverSkillUnitData.delete(id);
			},
			appearance({ id, look, value }) {
				const unit = game.serverSkillUnitData.get(id);
				// Only look 0 of a known unit is handled here; false tells that the event was for
				// something else.
				if (look !== 0 || !unit) return false;
				takeAway(id);
				// Written into the stored unit, so that a later worldShown draws the new kind as
				// well.
				unit.class = value;
				game.renderServerSkillUnit(unit);
				return true;
			},
		},
	});
}
