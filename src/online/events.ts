// The door through which the map server's events come in, and what the server does with the character itself: taking it
// to another map, and sending it home. What else it tells is heard by the features that it concerns.

import type { Gameplay } from "../game/gameplay";
import type { ServerEvent, ServerEvents } from "../net/events";
import { gameNetwork } from "../net/network";
import { Era } from "../shell/era";
import { messageOf } from "../shell/error-text";
import { extend } from "../shell/extend";

/** These are about the character or the link. All others count only for the map on which they happened. */
const ON_ANY_MAP = new Set<keyof ServerEvents>([
	"disconnect",
	"warp",
	"cardList",
	"cardResult",
	"attackFail",
	"attackRange",
	"weaponRange",
	"spiritBalls",
]);

export function installServerEvents(game: Gameplay): void {
	extend(game, "receiveServerEvent", (next) => (event) => {
		if (!game.serverOnline) return;
		const generation = game.serverGeneration!;
		if (event.generation !== generation && !ON_ANY_MAP.has(event.type)) return;
		// What the link still had for the last character isn't this one's.
		if ("ownerCharId" in event && event.ownerCharId !== game.charId) return;
		if (event.type === "warp" && event.generation < generation) return;
		next(event);
	});

	/** Each journey ends the one before, also where the server counts both as the same stay. */
	const journeys = new Era();

	async function warp({ map, x, y, generation }: ServerEvent<"warp">): Promise<void> {
		const isLast = journeys.begin();
		globalThis.HV_Diagnostics?.map(map);
		game.serverGeneration = generation;
		// Commands given from now on are meant for the new map.
		gameNetwork()!.generation = generation;
		game.serverMap = map;
		game.serverPosition = { x, y };
		game._serverReadyGeneration = null;
		game.characterActionMotion = null;
		game.cancelAutoAttack();
		if (map === game.loadedMap) {
			game.currentMap = map;
			game.show(x, y);
			return;
		}
		const still = game.stampServerMap();
		let failure = "";
		try {
			if (!(await game.travelWithServer(map, x, y))) failure = `Peta ${map} belum tersedia.`;
		} catch (error) {
			failure = `Peta ${map} gagal dimuatkan: ${messageOf(error)}`;
		}
		if (failure && isLast() && still()) gameNetwork()!.fail(failure);
	}

	game.addFeature({
		hears: {
			disconnect: ({ message }) => gameNetwork()!.fail(message),
			warp: (event) => void warp(event),
		},
	});
}
