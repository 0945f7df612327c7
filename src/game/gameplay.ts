// The world session: one object that lives for the whole run and holds everything about the character in the world.
// Every module adds its own fields and methods to it, declared where it builds them; none keeps a second copy.

import type { CatalogSkill } from "../data/character-record";
import type { AbstractEngine, FreeCamera, Scene } from "../engine/core";
import { WHITE, YELLOW } from "../shell/colors";
import { Era, type Stamp } from "../shell/era";

/** Where a question to the gateway about the character is kept while it waits. */
export type HeldRequest = "_inventoryXhr" | "_itemUseXhr" | "_skillXhr";

export interface Gameplay {
	scene: Scene | null;
	camera: FreeCamera | null;
	readonly engine: AbstractEngine | null;

	/** One character's stay in the world. What was started for an earlier one is dropped when it comes back. */
	readonly stay: Era;
	/** One load of a map. */
	readonly mapLoad: Era;
	/** The numbers of both, as messages and other modules carry them. */
	readonly _characterSession: number;
	readonly loadingGeneration: number;
	/** The map server's number for the character's stay on this map. */
	serverGeneration?: number;
	/** True while neither the stay nor the map load has changed. */
	stampWorld(): Stamp;
	/** True while the character stays, and stays where the server has it now. */
	stampServerMap(): Stamp;
	/** The same for what has both numbers written on it. */
	isCurrent(record: { readonly session?: number; readonly generation?: number }): boolean;

	/** A loaded world is live: it moves, and it takes taps. */
	isLoaded: boolean;
	/** Somebody here hears the map server. Without that the local rules go on after the log-in, too. */
	followsMapServer: boolean;
	/** The map server drives the world. */
	serverOnline: boolean;
	/** The character belongs to an account, so its skills, points and savings come from the gateway. */
	serverCharacter: boolean;

	/**
	 * Runs the callback later, but only for the same character and, unless it may cross maps, on the same live map.
	 * Gives the timer, so that the caller can stop it.
	 */
	scheduleGameplayTask(callback: () => void, delay: number, acrossMaps?: boolean): ReturnType<typeof setTimeout>;
	/** Gives up gateway requests of the character that leaves, unless told otherwise all of them. */
	abortRequests(held?: readonly HeldRequest[]): void;
	skillInfo(id: string): CatalogSkill | undefined;

	/** Tells the player in passing what is new, or what has come of something. */
	tell(text: string): void;
	/** The same for what can't be done, and for what they should look out for. */
	warn(text: string): void;
}

/** The session before any module has added to it. */
export function createGameplay(): Gameplay {
	const stay = new Era();
	const mapLoad = new Era();
	// Modules declare more members than this literal has; each installer fills in its own.
	const game = {
		scene: null,
		camera: null,
		get engine() {
			return game.scene?.getEngine() ?? null;
		},
		stay,
		mapLoad,
		get _characterSession() {
			return stay.number;
		},
		get loadingGeneration() {
			return mapLoad.number;
		},
		stampWorld() {
			const sameStay = stay.stamp();
			const sameMap = mapLoad.stamp();
			return () => sameStay() && sameMap();
		},
		stampServerMap() {
			const sameStay = stay.stamp();
			const { serverGeneration: generation } = game;
			return () => sameStay() && game.serverOnline && game.serverGeneration === generation;
		},
		isCurrent: ({ session, generation }) => session === stay.number && generation === (game.serverGeneration ?? 0),
		isLoaded: false,
		followsMapServer: false,
		serverOnline: false,
		serverCharacter: false,
		scheduleGameplayTask(callback, delay, acrossMaps = false) {
			const sameStay = stay.stamp();
			const sameMap = mapLoad.stamp();
			return setTimeout(() => {
				if (sameStay() && (acrossMaps || (sameMap() && game.isLoaded))) callback();
			}, delay);
		},
		abortRequests(held = ["_inventoryXhr", "_itemUseXhr", "_skillXhr"]) {
			for (const field of held) {
				try {
					game[field]?.abort();
				} catch {}
				game[field] = null;
			}
		},
		skillInfo: (id) => game.skillCatalog?.find((skill) => skill.id === id),
		tell: (text) => game.spawnNotificationPopup(text, WHITE),
		warn: (text) => game.spawnNotificationPopup(text, YELLOW),
	} as Gameplay;
	return game;
}
