// A world session for tests: whatever a test doesn't install does nothing and is nobody.

import { vi } from "vitest";
import type { CollisionGrid, MapLoadResult } from "../maps/map";
import { installActors } from "./actors";
import { installBelongings } from "./belongings";
import { demoCharacter } from "./character";
import { createGameplay, type Gameplay } from "./gameplay";

/** Fields of the session whose absence means something; any other unknown name is a method that does nothing. */
const ABSENT =
	/(Window|Modal|Panel|Txt|Fill|Dock|Label|Img|Cont|Group|Xhr|Adt|Mesh|Material|Cursor|Btn|Gui)$|^server|^skillCast$|^pending/;

export function quietWorld(...installers: ((game: Gameplay) => void)[]): Gameplay {
	const calls = new Map<PropertyKey, unknown>();
	const session = new Proxy(createGameplay(), {
		get(target, name, receiver) {
			if (Reflect.has(target, name) || typeof name === "symbol" || ABSENT.test(name)) {
				return Reflect.get(target, name, receiver);
			}
			if (!calls.has(name)) calls.set(name, vi.fn());
			return calls.get(name);
		},
	});
	installActors(session);
	installBelongings(session);
	Object.assign(session, demoCharacter("Wanderer"), {
		isPlayerDead: false,
		isSitting: false,
		isTrickDead: false,
		isGameplayLoading: false,
		agiBuffActive: false,
		skillFields: [],
	});
	for (const install of installers) install(session);
	return session;
}

/** Open ground of 100 by 100 cells at height 0. */
export function meadow(isCellWalkable = (_x: number, _y: number): boolean => true): CollisionGrid {
	return {
		width: 100,
		height: 100,
		halfW: 50,
		halfH: 50,
		getAltitude: () => 0,
		isCellWalkable,
		findNearestWalkableCell: (gx: number, gy: number) => (isCellWalkable(gx, gy) ? { gx, gy } : null),
		findPath: (_x: number, _z: number, x: number, z: number) => [{ x, y: 0, z }],
	} as unknown as CollisionGrid;
}

/** A loaded map without a picture. */
export const loadedMap = (gat: CollisionGrid | undefined = meadow()): MapLoadResult =>
	({ gat, terrainMesh: { dispose: vi.fn(), setEnabled: vi.fn() } }) as unknown as MapLoadResult;

/** Something that stands somewhere. */
export const standing = (x = 0, y = 0, z = 0): never =>
	({
		position: { x, y, z, set: place },
		scaling: { setAll: () => {}, set: () => {} },
		setEnabled: () => {},
		isEnabled: () => true,
		dispose: () => {},
	}) as never;

function place(this: { x: number; y: number; z: number }, x: number, y: number, z: number): void {
	Object.assign(this, { x, y, z });
}
