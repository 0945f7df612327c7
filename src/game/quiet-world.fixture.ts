// A world session for tests: whatever a test doesn't install does nothing and is nobody.

import { vi } from "vitest";
import type { CollisionGrid, MapLoadResult } from "../maps/map";
import { installActors } from "./actors";
import { installBelongings } from "./belongings";
import { demoCharacter } from "./character";
import { installFeatures } from "./features";
import { createGameplay, type Gameplay } from "./gameplay";
import { installReadiness } from "./readiness";
import { installWindowPlaces } from "./window-places";

/** What a test may ignore: these do nothing, and tell afterwards how they were called. */
const SILENT = [
	"addExp",
	"appendChatMessage",
	"buildNext",
	"cancelAutoAttack",
	"cancelPlayerPress",
	"cancelSkillCast",
	"clearMonsters",
	"clearSkillTraces",
	"click",
	"dealDamageToMonster",
	"endDragItem",
	"endPlayerPress",
	"executeBackslide",
	"executeSkill",
	"fetchInventory",
	"forgetExpected",
	"handleServerDisconnect",
	"hangSign",
	"hideCastHud",
	"hideTooltipCard",
	"movePlayerPress",
	"playBGM",
	"playEffectSound",
	"preloadAudioBuffers",
	"raiseLoadingScreen",
	"renderEquipmentSlots",
	"renderInventorySlots",
	"saveCharacterProgress",
	"showCastHud",
	"showFigure",
	"showReleasedSpell",
	"showSpeechBubble",
	"spawnDamagePopup",
	"spawnNotificationPopup",
	"startAutoSave",
	"stopBGM",
	"takeExpected",
	"takeSign",
	"tapSign",
	"unloadMapMusic",
	"updateCharacterTexture",
	"keepFigureCurrent",
	"updateDragGhost",
	"updateEquipmentStats",
	"updateExpBarsUI",
	"updateHUDStats",
	"updateHotkeysUI",
	"updateLoadingScreen",
	"updateMinimap",
	"updateStatusWindowUI",
	"validHotkeys",
	"walkAlong",
	"walkToMonster",
] as const satisfies readonly (keyof Gameplay)[];

/** Parts of the session that need not be there. Any other name that nobody has installed is a mistake of the test. */
const ABSENT =
	/(Window|Modal|Panel|Txt|Fill|Dock|Label|Img|Cont|Group|Xhr|Adt|Mesh|Material|Cursor|Btn|Gui|Texture)$|^server|^skillCast$|^(world|control)Tap$|^pending/;

/**
 * Builds the session in layers, each able to replace what an earlier one set: mocks, the basic
 * installers, a demo character with plain defaults, then the test's own installers. The proxy
 * catches reads only, so assignments go straight through to the session and make a name known from
 * then on.
 */
export function quietWorld(...installers: ((game: Gameplay) => void)[]): Gameplay {
	const session = new Proxy(createGameplay(), {
		get(target, name, receiver) {
			// Symbols pass because the language and the test tools look them up on their own. An
			// optional part that nobody set reads as undefined; any other unknown name throws, so
			// a forgotten installer shows up at the read itself.
			if (typeof name === "symbol" || Reflect.has(target, name) || ABSENT.test(name)) {
				return Reflect.get(target, name, receiver);
			}
			throw new Error(`The quiet world has no ${name}. Install what brings it, or list it among the silent ones.`);
		},
	});
	// Every world gets new mocks, so call counts don't carry over from one test to the next. Being
	// first, they give way to real methods: `installProgression` replaces the silent `addExp`.
	for (const name of SILENT) Object.assign(session, { [name]: vi.fn() });
	installFeatures(session);
	installWindowPlaces(session);
	installReadiness(session);
	installActors(session);
	installBelongings(session);
	Object.assign(session, demoCharacter("Wanderer"), {
		isPlayerDead: false,
		isSitting: false,
		isTrickDead: false,
		isGameplayLoading: false,
		agiBuffActive: false,
		skillFields: [],
		currentMap: "dovezave",
		isDraggingItem: false,
		safetyWallCharges: 0,
		gat: null,
		hotkeySlots: [],
	});
	// Run last, so that installers find a complete character and map and their own starting values
	// stay.
	for (const install of installers) install(session);
	return session;
}

/** Open ground of 100 by 100 cells at height 0. */
export function meadow(isCellWalkable = (_x: number, _y: number): boolean => true): CollisionGrid {
	// Half sizes of 50 put the world's origin at the corner of cell 50, 50.
	return {
		width: 100,
		height: 100,
		halfW: 50,
		halfH: 50,
		getAltitude: () => 0,
		isCellWalkable,
		// No search takes place: a blocked cell gives null even when its neighbours are free.
		findNearestWalkableCell: (gx: number, gy: number) => (isCellWalkable(gx, gy) ? { gx, gy } : null),
		// The path is a single step to the goal and ignores blocked cells, so a test of walking
		// round something needs its own `findPath`.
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
		isDisposed: () => false,
		dispose: () => {},
	}) as never;

/**
 * Needs to be called as `position.set(...)`, since `this` is the position. It changes that object
 * in place, so whoever holds it sees the move.
 */
function place(this: { x: number; y: number; z: number }, x: number, y: number, z: number): void {
	Object.assign(this, { x, y, z });
}
