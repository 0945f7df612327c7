// What the skills of play without a server have in common: what a cast knows, what it costs, and whom it finds.

import type { Actor } from "../../game/actors";
import type { ReleasedCast } from "../../game/cast";
import type { Gameplay } from "../../game/gameplay";
import type { Waypoint } from "../../maps/map";
import { GREY } from "../../shell/colors";
import { type LocalMonster, localMonsters } from "../monsters";

export const ORANGE = "#f97316";

export interface Cast {
	game: Gameplay;
	name: string;
	level: number;
	cost: number;
	context: ReleasedCast | undefined;
}

/** False when it came to nothing: no SP are gone then, and nothing needs saving. */
export type Skill = (cast: Cast) => boolean;

/** Its name, and what it costs a character that has not learned it. */
export type SkillRow = readonly [id: string, name: string, cost: number, skill: Skill];

export function refuse({ game }: Cast, text: string, color = GREY): false {
	game.spawnNotificationPopup(text, color);
	return false;
}

/** Takes the SP and calls out the skill's name. */
export function spend({ game, cost, name }: Cast, exclamation = "!"): void {
	game.charSp -= cost;
	game.updateHUDStats();
	game.showSpeechBubble(name + exclamation);
}

/** Words that rise from the player. */
export function over({ game }: Cast, text: string, color: string): void {
	const { x, y, z } = game.playerMesh!.position;
	game.spawnDamagePopup(x, y + 0.9, z, text, false, false, color);
}

export const later = ({ game }: Cast, delay: number, act: () => void): void =>
	void game.scheduleGameplayTask(act, delay);

/** Of damage, what is left to chance. */
export const luck = (most: number): number => most * Math.random();

const isAlive = (monster: Actor | null | undefined): monster is LocalMonster =>
	Boolean(monster && !monster.isDead && monster.mesh);

export function awayFrom({ game }: Cast, { x, z }: { x: number; z: number }): number {
	const { position } = game.playerMesh!;
	return Math.hypot(x - position.x, z - position.z);
}

export function within({ game }: Cast, centre: { x: number; z: number }, radius: number): LocalMonster[] {
	return localMonsters(game).filter((monster) => {
		if (!isAlive(monster)) return false;
		const { x, z } = monster.mesh.position;
		return Math.hypot(x - centre.x, z - centre.z) <= radius;
	});
}

/** The selected creature, or the nearest one, which may then be selected. */
export function victim({ game }: Cast, range: number, select = false): LocalMonster | null {
	if (isAlive(game.targetMonster)) return game.targetMonster;
	const nearest = game.findNearestMonster(range) as LocalMonster | null;
	if (select && nearest) game.targetMonster = nearest;
	return nearest;
}

/** Where an area skill falls. */
export function centreOf({ game, context }: Cast): Waypoint {
	if (context) return context.point;
	const { x, y, z } = (isAlive(game.targetMonster) ? game.targetMonster.mesh : game.playerMesh!).position;
	return { x, y, z };
}

/** Moves a creature straight away from somewhere. */
export function push({ mesh }: LocalMonster, from: { x: number; z: number }, units: number): void {
	const dx = mesh.position.x - from.x;
	const dz = mesh.position.z - from.z;
	const length = Math.hypot(dx, dz) || 1;
	mesh.position.x += (dx / length) * units;
	mesh.position.z += (dz / length) * units;
}

export function standStill({ game }: Cast): void {
	game.cancelAutoAttack();
	game.stopWalking();
}
