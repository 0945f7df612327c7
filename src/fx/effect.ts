// What a running effect is, and whom it plays on. An effect knows its own motion; whoever moves all of them needs no more
// than the moment.

import type { AbstractMesh, Vector3 } from "../engine/core";
import type { WarpPortalHandle } from "../game/portals";
import type { EffectPlane } from "./planes";

export interface Point {
	x: number;
	y: number;
	z: number;
}

/** As much of somebody in the world as effects read. */
export interface EffectActor {
	mesh?: AbstractMesh | null;
	/** How high the mesh's middle is above the feet. */
	offsetY?: number;
	isDead?: boolean;
	serverId?: number | string;
	/** Milliseconds a cell. */
	speed?: number;
	/** The level of the skill being cast. */
	skillLevel?: number;
	/** Another player's figure, and where it looks. */
	peerBuild?: unknown;
	peerDirection?: number;
}

/** What callers keep, to end it later or to see whether it has ended. */
export interface Effect {
	disposed?: boolean;
	/** They end with it. */
	children?: Effect[];
	/** What it is painted on goes with it, and so do meshes that a caller adds. */
	meshes: (EffectPlane | AbstractMesh)[];
}

export interface EffectGroup extends Effect {
	children: Effect[];
}

export interface EffectInstance extends Effect {
	/** Nothing is drawn before this time, and nothing once `duration` has passed; both in milliseconds of the steady clock. */
	start: number;
	duration: number;
	/** Where it plays. Whoever is followed moves it. */
	point: Point;
	follow?: EffectActor | undefined;
	/** Ends with their death or when they vanish. */
	target?: EffectActor;
	/** Pictures that must not be given away while it lives. */
	pictures?: readonly string[];
	portal?: WarpPortalHandle;
	/** Draws the moment `t` milliseconds after the start. */
	draw?(t: number, now: number): void;
	/** Done once at the start, however late that is seen; then it has ended. */
	happen?(): void;
	/** Gives back what it changed of others. */
	end?(): void;
}

const FEET_BELOW_MIDDLE = 1.1;

export const isPresent = (actor: EffectActor | null | undefined): actor is EffectActor & { mesh: AbstractMesh } =>
	!!actor?.mesh && !actor.mesh.isDisposed();

export function feetOf(actor: EffectActor, feet: Point = { x: 0, y: 0, z: 0 }): Point {
	const { x, y, z }: Vector3 = actor.mesh!.position;
	feet.x = x;
	feet.y = y - (actor.offsetY ?? FEET_BELOW_MIDDLE);
	feet.z = z;
	return feet;
}
