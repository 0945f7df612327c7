// Moments of the world that features wait for, besides what the map server tells, and what they do for another player. One
// place calls them all, the newest feature first.

import type { Feature } from "../game/features";
import type { Gameplay } from "../game/gameplay";
import { clock } from "../shell/clock";
import { extend } from "../shell/extend";
import type { ServerActor } from "./actors/units";

/** A button over a player on whom a finger is held. */
interface PlayerDeed {
	/** `social/player-menu` has the order in which they stand. */
	id: string;
	label: string;
	/** Dims the button as long as it can't be done. */
	mayDo?(player: ServerActor): boolean;
	/** Also while one of the two has fallen. */
	evenFallen?: boolean;
	/** As long as it can't be done, a press changes nothing; the others then close the menu. */
	waits?: boolean;
	does(player: ServerActor): void;
}

declare module "../game/features" {
	interface Feature {
		/** Everybody has moved on by a frame; with and without a server. */
		everyFrame?(frameMs: number, now: number): void;
		/** A map is there, and everybody on it. */
		worldShown?(): void;
		/** Somebody is drawn, or drawn anew: also at each new step of a walk. */
		unitShown?(actor: ServerActor): void;
		/** Somebody is drawn no more. When a map goes, so does everybody on it. */
		unitGone?(actor: ServerActor): void;
		/** Somebody is tapped, and no skill waits for a target. The answer `true`: the tap is taken. */
		unitTapped?(actor: ServerActor, time: number): boolean;
		/** What can be done for or with another player. */
		forPlayer?: readonly PlayerDeed[];
	}
}

export function installMoments(game: Gameplay): void {
	const isServers = (actor: Partial<ServerActor>): actor is ServerActor => actor.serverId !== undefined;
	const gone = (actor: ServerActor): void => {
		for (const feature of game.features) feature.unitGone?.(actor);
	};

	extend(game, "updateMonsters", (next) => (frameMs, now) => {
		next(frameMs, now);
		for (const feature of game.features) feature.everyFrame?.(frameMs, now);
	});
	extend(game, "syncServerEntities", (next) => () => {
		next();
		for (const feature of game.features) feature.worldShown?.();
	});
	extend(game, "renderServerEntity", (next) => (record) => {
		next(record);
		const actor = game.isLoaded && !game.isGameplayLoading && game.serverEntity(record.id);
		if (actor) for (const feature of game.features) feature.unitShown?.(actor);
	});
	extend(game, "disposeServerEntity", (next) => (actor) => {
		gone(actor);
		next(actor);
	});
	extend(game, "clearMonsters", (next) => () => {
		for (const actor of game.monsters) if (isServers(actor)) gone(actor);
		next();
	});
	extend(game, "handleMonsterTap", (next) => (actor, time = clock()) => {
		const isTaken = ({ unitTapped }: Feature): unknown => unitTapped?.(actor as ServerActor, time);
		const isAimed = game.pendingSkillTarget || game.serverSkillMenu;
		if (game.serverOnline && isServers(actor) && !isAimed && game.features.some(isTaken)) return;
		next(actor, time);
	});
}
