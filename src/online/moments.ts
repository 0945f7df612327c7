// Moments of the world that features wait for, besides what the map server tells: one place calls them all.

import type { Gameplay } from "../game/gameplay";
import { extend } from "../shell/extend";
import type { ServerActor } from "./actors/units";

declare module "../game/features" {
	interface Feature {
		/** Everybody has moved on by a frame. */
		everyFrame?(frameMs: number, now: number): void;
		/** A map is there, and everybody on it. */
		worldShown?(): void;
		/** Somebody is drawn, or drawn anew. */
		unitShown?(actor: ServerActor): void;
		/** Somebody is drawn no more. */
		unitGone?(actor: ServerActor): void;
	}
}

export function installMoments(game: Gameplay): void {
	extend(game, "updateMonsters", (next) => (frameMs, now) => {
		next(frameMs, now);
		for (const feature of game.features) feature.everyFrame?.(frameMs, now);
	});
	extend(game, "showServerWorld", (next) => () => {
		next();
		for (const feature of game.features) feature.worldShown?.();
	});
	extend(game, "renderServerEntity", (next) => (record) => {
		next(record);
		const actor = game.serverEntity(record.id);
		if (actor) for (const feature of game.features) feature.unitShown?.(actor);
	});
	extend(game, "disposeServerEntity", (next) => (actor) => {
		for (const feature of game.features) feature.unitGone?.(actor);
		next(actor);
	});
}
