// Taps and fingers on the world: the one pointer listener of the scene turns each event into at most one action.

import {
	type AbstractMesh,
	aimingRay,
	type Camera,
	PointerEventTypes,
	type PointerInfo,
	type PointerInfoPre,
	type Scene,
} from "../engine/core";
import type { Waypoint } from "../maps/map";
import { MONSTER, PLAYER } from "../net/unit-kinds";
import { clock, happenedAt } from "../shell/clock";
import { type Actor, groundAt } from "./actors";
import type { Gameplay } from "./gameplay";

declare module "./gameplay" {
	interface Gameplay {
		/** Fingers on the world, by pointer id, in the order in which they came down; in render pixels. */
		activePointers: Map<number, { x: number; y: number }>;
		lastPinchDist: number | null;
		isPinching: boolean;
		/** No tap counts before this time. */
		pinchCooldownTimer: number;
		/** The last tap that counted for the world, in the scene's pixels. */
		worldTap?: Tap;
		/** The last one that was for a control of the GUI. */
		controlTap?: Tap;
		setupTouchAndPointerListeners(scene: Scene, camera: Camera): void;
		forgetPointers(): void;

		/** True when a sign that somebody carries took the tap; `closely` only where it is seen, without room for a thumb. */
		tapSign?(x: number, y: number, closely?: boolean): boolean;
		/** A long press on another player opens a menu; a short one is a tap. `down` tells where and when it began. */
		beginPlayerPress?(player: Actor, pointerId: number, scene: Scene, down: Tap): void;
		movePlayerPress?(pointerId: number, x: number, y: number): void;
		endPlayerPress?(pointerId: number, up: Tap): void;
		cancelPlayerPress?(): void;
	}
}

export interface Tap {
	x: number;
	y: number;
	time: number;
}

/** Two taps within this time are one double tap. */
export const DOUBLE_TAP = 350;
/** In the scene's pixels. */
const SAME_SPOT = 30;

/** A tap that happens now is the second half of that one. */
export const isSameTap = ({ pointerX, pointerY }: Scene, first: Tap | undefined, time: number): boolean =>
	first !== undefined &&
	time - first.time <= DOUBLE_TAP &&
	Math.hypot(pointerX - first.x, pointerY - first.y) < SAME_SPOT;
const PINCH_REST = 350;
/** The first finger of a pinch is no tap: a touch counts when it is lifted, or when no second one has followed it. */
const ALONE_AFTER = 150;
const ZOOM_PER_PIXEL = 0.0022;
/** A notch of the wheel turns it by some 100 pixels, or by three lines. */
const ZOOM_PER_WHEEL_PIXEL = 0.001;
const WHEEL_LINE = 33;
/** The mode of an event that counts lines. A phone, to which a mouse may be joined, has no name for it. */
const IN_LINES = 1;
/** A tap this close to a monster is meant for it. */
const NEAR_MISS = 1;
/**
 * What of somebody's picture is body, and how far beyond that a player is touched by who may as well want to walk there:
 * theirs has room for wings and lances.
 */
const BODY = { width: 0.8, height: 1.6 };
const REACH = 0.4;

/** The distance between the first two fingers. */
function pinchSpan(pointers: Gameplay["activePointers"]): number {
	const [first, second] = pointers.values();
	return first && second ? Math.hypot(first.x - second.x, first.y - second.y) : 0;
}

export function installInput(game: Gameplay): void {
	game.activePointers = new Map();
	game.lastPinchDist = null;
	game.isPinching = false;
	game.pinchCooldownTimer = 0;

	game.forgetPointers = () => {
		game.activePointers.clear();
		game.isPinching = false;
		game.lastPinchDist = null;
	};
	game.addFeature({ enter: game.forgetPointers });

	/** The touch that may still become a pinch. */
	let touch: { id: number; timer: ReturnType<typeof setTimeout>; tap: () => void } | undefined;
	const forgetTouch = (): void => {
		clearTimeout(touch?.timer);
		touch = undefined;
	};
	const settleTouch = (): void => {
		const settled = touch;
		forgetTouch();
		settled?.tap();
	};

	game.setupTouchAndPointerListeners = (scene, camera) => {
		// A tap looks by itself for what it needs; the engine would test each press and release on every triangle of the ground.
		scene.skipPointerDownPicking = true;
		scene.skipPointerUpPicking = true;
		// Ahead of the GUI, which swallows the end of a press when a window has opened under the finger.
		scene.onPrePointerObservable.add((info) => releaseFinger(game, info));
		scene.onPointerObservable.add((info) => {
			const event = info.event as PointerEvent;
			const id = event.pointerId ?? 0;
			const x = scene.pointerX;
			const y = scene.pointerY;
			if (game.isAnyModalOpen()) {
				forgetTouch();
				game.cancelPlayerPress?.();
				game.activePointers.clear();
				if (!game.isDraggingItem) return;
				if (info.type === PointerEventTypes.POINTERMOVE) game.updateDragGhost(x, y);
				else if (info.type === PointerEventTypes.POINTERUP) game.endDragItem(x, y);
				return;
			}
			if (event.type === "pointercancel") {
				forgetTouch();
				game.cancelPlayerPress?.();
			} else if (info.type === PointerEventTypes.POINTERDOWN) {
				forgetTouch();
				if (!fingerDown(game, id, x, y)) return;
				const down = { x, y, time: happenedAt(event) };
				const tap = (): void => tapWorld(game, scene, camera, info, id, down);
				if (event.pointerType === "touch") touch = { id, tap, timer: setTimeout(settleTouch, ALONE_AFTER) };
				else tap();
			} else if (info.type === PointerEventTypes.POINTERMOVE) fingerMoved(game, id, x, y);
			else if (info.type === PointerEventTypes.POINTERWHEEL) wheelTurned(game, info.event as WheelEvent);
			else if (info.type === PointerEventTypes.POINTERUP) {
				if (touch?.id === id) settleTouch();
				game.endPlayerPress?.(id, { x, y, time: happenedAt(event) });
				if (game.isDraggingItem) game.endDragItem(x, y);
			}
		});
	};
}

/** A finger that has left holds nothing any more. */
function releaseFinger(game: Gameplay, info: PointerInfoPre): void {
	const event = info.event as PointerEvent;
	if (info.type !== PointerEventTypes.POINTERUP && event.type !== "pointercancel") return;
	const id = event.pointerId ?? 0;
	globalThis.activeGUIPointers?.delete(id);
	liftFinger(game, id);
}

function liftFinger(game: Gameplay, id: number): void {
	game.activePointers.delete(id);
	if (game.activePointers.size >= 2) return;
	game.lastPinchDist = null;
	if (!game.isPinching) return;
	game.pinchCooldownTimer = clock() + PINCH_REST;
	game.isPinching = false;
}

function fingerMoved(game: Gameplay, id: number, x: number, y: number): void {
	game.movePlayerPress?.(id, x, y);
	if (game.isDraggingItem) game.updateDragGhost(x, y);
	const finger = game.activePointers.get(id);
	if (!finger) return;
	finger.x = x;
	finger.y = y;
	if (game.activePointers.size < 2) return;
	const span = pinchSpan(game.activePointers);
	if (game.lastPinchDist) game.zoomBy((game.lastPinchDist - span) * ZOOM_PER_PIXEL);
	game.lastPinchDist = span;
	game.isPinching = true;
}

function wheelTurned(game: Gameplay, { deltaY, deltaMode }: WheelEvent): void {
	game.zoomBy(deltaY * (deltaMode === IN_LINES ? WHEEL_LINE : 1) * ZOOM_PER_WHEEL_PIXEL);
}

/** True when it may be a tap. */
function fingerDown(game: Gameplay, id: number, x: number, y: number): boolean {
	game.activePointers.set(id, { x, y });
	if (game.activePointers.size < 2) {
		return !globalThis.activeGUIPointers?.size && !game.isPinching && clock() >= game.pinchCooldownTimer;
	}
	game.cancelPlayerPress?.();
	game.lastPinchDist = pinchSpan(game.activePointers);
	game.isPinching = true;
	return false;
}

/** A touch comes here a little later than the finger did. */
function tapWorld(game: Gameplay, scene: Scene, camera: Camera, info: PointerInfo, id: number, down: Tap): void {
	if (game.isPlayerDead || !game.isLoaded || game.isGameplayLoading) return;
	const { time } = down;
	// Who closes a window with two taps doesn't mean what lay behind it.
	if (isSameTap(scene, game.controlTap, time)) return;
	game.worldTap = { x: scene.pointerX, y: scene.pointerY, time };
	if (game.handleSkillWorldPointer(scene, camera, info)) return;
	if (game.tapSign?.(scene.pointerX, scene.pointerY, true)) return;
	if (game.serverOnline && pickDrop(game, scene)) return;
	const touched = game.monsters.length ? pickActor(game, scene) : undefined;
	// Whoever misses a sign means it, unless they have hit somebody who stands beside it.
	if (!touched && game.tapSign?.(scene.pointerX, scene.pointerY)) return;
	if (touched) {
		if (game.serverOnline && touched.serverKind === PLAYER && game.beginPlayerPress) {
			game.beginPlayerPress(touched, id, scene, down);
		} else game.handleMonsterTap(touched, time);
		return;
	}
	const ground = groundPoint(game, scene, camera, info);
	const missed = ground && nearestMonster(game, ground);
	if (missed) game.handleMonsterTap(missed, time);
	else tapGround(game, ground);
}

function pickDrop(game: Gameplay, scene: Scene): boolean {
	if (!game.serverDropMeshes) return false;
	const hit = scene.pick(scene.pointerX, scene.pointerY, (mesh) => mesh.metadata?.serverDrop !== undefined);
	if (!hit?.pickedMesh) return false;
	game.pickupServerDrop?.(hit.pickedMesh.metadata.serverDrop);
	return true;
}

/** Whom a tap may mean, first whoever is nearest to the finger; `own` is the player, where they may be meant, too. */
export function actorsUnder(game: Gameplay, scene: Scene, own?: Actor, reach = Number.POSITIVE_INFINITY): Actor[] {
	const everybody = own ? [own, ...game.monsters] : game.monsters;
	// A creature that lies hidden until it comes back must not catch taps.
	const isBody = (mesh: AbstractMesh): boolean =>
		mesh === own?.mesh || (mesh.name.startsWith("mob_") && mesh.isEnabled());
	const touched = (scene.multiPick(scene.pointerX, scene.pointerY, isBody) ?? []).flatMap(
		({ pickedMesh: mesh, pickedPoint: point, distance }) => {
			const actor = everybody.find((one) => one.mesh === mesh || mesh?.metadata?.monster === one);
			if (!actor || !point) return [];
			const { x, z } = actor.mesh.position;
			const beside = Math.hypot(point.x - x, point.z - z) - BODY.width / 2;
			const above = Math.abs(point.y - groundAt(game, x, z) - BODY.height / 2) - BODY.height / 2;
			const away = Math.max(0, beside, above);
			return actor.serverKind === PLAYER && away > reach ? [] : [{ actor, away, distance }];
		},
	);
	// Of two bodies one sees the one in front.
	touched.sort((one, other) => one.away - other.away || one.distance - other.distance);
	return touched.map(({ actor }) => actor);
}

const pickActor = (game: Gameplay, scene: Scene): Actor | undefined =>
	actorsUnder(game, scene, undefined, REACH).find(({ isDead }) => !isDead);

/** The ground's point under the finger: from the grid, which needs no triangles, else from the meshes, or `some`. */
export function groundPoint(
	game: Gameplay,
	scene: Scene,
	camera: Camera,
	info: PointerInfo,
	some?: (mesh: AbstractMesh) => boolean,
): Waypoint | null {
	if (game.gat) {
		scene.createPickingRayToRef(scene.pointerX, scene.pointerY, null, aimingRay, camera);
		const { origin, direction } = aimingRay;
		const hit = game.gat.raycast(origin.x, origin.y, origin.z, direction.x, direction.y, direction.z);
		if (hit) return hit;
	}
	const picked = !some && info.pickInfo?.hit ? info.pickInfo : scene.pick(scene.pointerX, scene.pointerY, some);
	return picked?.pickedPoint ?? null;
}

function nearestMonster(game: Gameplay, ground: Waypoint): Actor | undefined {
	let nearest: Actor | undefined;
	let least = NEAR_MISS;
	for (const actor of game.monsters) {
		if (actor.isDead || !actor.mesh || (game.serverOnline && actor.serverKind !== MONSTER)) continue;
		const { x, z } = actor.mesh.position;
		const distance = (x - ground.x) ** 2 + (z - ground.z) ** 2;
		if (distance < least) {
			least = distance;
			nearest = actor;
		}
	}
	return nearest;
}

function tapGround(game: Gameplay, ground: Waypoint | null): void {
	if (!game.serverOnline) game.cancelSkillCast("Casting dibatalkan: bergerak.");
	game.cancelAutoAttack();
	game.targetMonster = null;
	game.currentCombatTarget = null;
	game.isAttacking = false;
	if (!ground) return;
	if (game.serverOnline) {
		game.requestServerWalk?.(ground.x, ground.z);
		return;
	}
	const from = game.playerMesh!.position;
	const route = game.gat?.findPath(from.x, from.z, ground.x, ground.z);
	if (!route?.length) {
		if (game.clickCursor) game.clickCursor.isVisible = false;
		return;
	}
	if (game.isSitting) {
		game.isSitting = false;
		game.playerMesh!.scaling.setAll(1);
		game.spawnNotificationPopup("Standing up", "#e2e8f0");
	}
	game.walkAlong(route);
}
