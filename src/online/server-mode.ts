// Who rules the world. A character that has entered over a map server lives by the server's word: it says who is where,
// what hits and what one owns. For every other the world's own rules go on. Both play in the same session.

import type { CharacterRecord } from "../data/character-record";
import type { Gameplay } from "../game/gameplay";
import { type Cell, cellAt, centreOfCell, DEFAULT_MAP, halvesOf, isMapName } from "../game/place";
import { gameNetwork, send } from "../net/network";
import { LAST_CELL, withoutGat } from "../net/wire";
import { messageOf } from "../shell/error-text";
import { extend } from "../shell/extend";
import { actorRenderer } from "../sprites/actor-renderer";

declare module "../game/gameplay" {
	interface Gameplay {
		/** Where the server has put the character: the map, and the last cell that it named. */
		serverMap: string;
		serverPosition: Cell | null;
		/** The stay on a map for which the server knows that the client has loaded it. */
		_serverReadyGeneration: number | null;
		/** To another map, on the server's word; by itself the client stays where it is. */
		travelWithServer: Gameplay["switchMap"];
		/** The cell under a point of the world, and the ground in the middle of a cell. */
		serverCell(x: number, z: number): Cell;
		serverPoint(x: number, y: number): { x: number; y: number; z: number };
	}
}

type Method = (...given: never[]) => unknown;
type Forms = { [Name in keyof Gameplay]?: NonNullable<Gameplay[Name]> extends Method ? Gameplay[Name] : never };

/** Gives methods of the session another form for as long as the map server rules. */
export function whileOnline(game: Gameplay, forms: Forms): void {
	const session = game as unknown as Record<string, Method | undefined>;
	for (const [name, online] of Object.entries(forms) as [string, Method][]) {
		const local = session[name];
		session[name] = (...given) => (game.serverOnline ? online : local)?.(...given);
	}
}

/** Milliseconds from cell to cell, as long as the server has named no other pace. */
export const WALKING_PACE = 150;
const READY_AGAIN_MS = 250;
/** The creatures that every map of the client brings along. */
const LOCAL_CREATURES = ["poring", "lunatic", "fabre"];

const clamp = (cell: number): number => Math.min(LAST_CELL, Math.max(0, cell));

/** The map server sees to these itself. */
const SERVERS_BUSINESS = [
	"updateNaturalRegen",
	"dealDamageToMonster",
	"executeMonsterAttackPlayer",
	"handleMonsterDeath",
	"addExp",
	"saveCharacterProgress",
	"queueServerSave",
	"fetchInventory",
	"executeBackslide",
] as const satisfies readonly (keyof Gameplay)[];

export function installServerMode(game: Gameplay): void {
	game.followsMapServer = true;
	game.serverMap = "";
	game.serverPosition = null;
	game._serverReadyGeneration = null;

	game.serverCell = (worldX, worldZ) => {
		const { x, y } = cellAt(worldX, worldZ, game.gat!);
		return { x: clamp(x), y: clamp(y) };
	};

	game.serverPoint = (cellX, cellY) => {
		// Spells are told of before the first map stands, too.
		const { x, z } = centreOfCell({ x: cellX, y: cellY }, halvesOf(game.gat));
		return { x, y: game.gat?.getAltitude(x, z) ?? 0, z };
	};

	game.addFeature({
		enter: (character) => {
			const record: Partial<CharacterRecord> = typeof character === "string" ? {} : character;
			const { lastX, lastY } = record;
			game.serverGeneration = gameNetwork()?.generation ?? 0;
			game.serverMap = withoutGat(record.location || DEFAULT_MAP);
			game.serverPosition = lastX === undefined || lastY === undefined ? null : { x: lastX, y: lastY };
			game._serverReadyGeneration = null;
		},
	});

	whileOnline(game, Object.fromEntries(SERVERS_BUSINESS.map((name) => [name, () => {}])));

	/** The way into the world leads to the character's map without another word of the server. */
	let entering = false;
	game.travelWithServer = game.switchMap;
	whileOnline(game, {
		switchMap: (...given) => (entering ? game.travelWithServer(...given) : Promise.resolve(false)),
	});

	extend(game, "init", (next) => (scene, camera, character) => {
		entering = true;
		try {
			next(scene, camera, character);
		} finally {
			entering = false;
		}
		if (!game.serverOnline) return;
		const network = gameNetwork()!;
		if (!isMapName(game.serverMap)) return network.fail(`Peta ${game.serverMap} belum tersedia.`);
		// What has happened since the server let the character in comes now, while the map is still being loaded.
		network.startPolling();
	});

	whileOnline(game, { spawnMonstersForMap: (map) => prepareCreatures(game, map ?? game.currentMap) });

	extend(game, "completeGameplayLoadPart", (next) => (part, map, generation) => {
		const counts = generation === game.loadingGeneration && map === game.loadingTargetMap && game.loadingParts;
		if (!counts) return;
		next(part, map, generation);
		const { serverOnline, isLoaded, currentMap, loadedMap, serverMap } = game;
		if (!serverOnline || !isLoaded || currentMap !== serverMap || loadedMap !== serverMap) return;
		game.syncServerEntities();
		if (game.serverPosition) game.positionPlayerAtCell(game.serverPosition.x, game.serverPosition.y);
		sayReady(game);
	});
}

/** The server's creatures come by themselves; what draws them must be there. */
async function prepareCreatures(game: Gameplay, map: string): Promise<void> {
	game.clearMonsters();
	const { generation } = actorRenderer;
	const still = game.stampWorld();
	const counts = (): boolean => still() && game.serverOnline && actorRenderer.generation === generation;
	const load = game.loadingGeneration;
	try {
		const assets = await actorRenderer.prepareAtlas(LOCAL_CREATURES, game.scene!);
		if (assets && counts()) game.completeGameplayLoadPart("mobs", map, load);
	} catch (error) {
		if (counts()) gameNetwork()?.fail(`Aset monster gagal dimuatkan: ${messageOf(error)}`);
	}
}

/** Without this word the server tells nothing more, so it is said until it has been taken. */
function sayReady(game: Gameplay): void {
	const generation = game.serverGeneration!;
	if (game._serverReadyGeneration === generation) return;
	if (send({ type: "ready", generation })) {
		game._serverReadyGeneration = generation;
		console.log(`[HV_GAME] world ready ${game.serverMap} generation=${generation}`);
		return;
	}
	const still = game.stampServerMap();
	setTimeout(() => still() && game.isLoaded && sayReady(game), READY_AGAIN_MS);
}
