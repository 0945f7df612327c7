// Whoever looks at a character in the list will most likely enter with it. Its map is built meanwhile, behind the list, as
// far as it lies on this machine; then the way into the world is short.

import type { CharacterRecord } from "../data/character-record";
import { drawCurtain } from "../engine/curtain";
import type { MapLoadResult } from "../maps/map";
import { isAtHand, MODELS_WITHIN, mapLoader, PLAZA } from "../maps/map-loader";
import { lightAfternoon } from "./afternoon";
import type { Gameplay } from "./gameplay";
import { arrivalCell, centreOfCell, DEFAULT_MAP, mapNamed } from "./place";
import { NEARBY } from "./scenery";

declare module "./gameplay" {
	interface Gameplay {
		/** The character that is looked at in the list. */
		expectCharacter(record: CharacterRecord | null): void;
		/** Hands a map over that has been begun; nothing when it was another one. */
		takeExpected(map: string): Promise<MapLoadResult> | undefined;
		/** What nobody has come for would be in the way. */
		forgetExpected(): void;
	}
}

/** Who leafs through the list doesn't want every map. */
const A_LOOK = 250;
const A_FRAME = 20;

export function installForesight(game: Gameplay): void {
	let expected: { map: string; loading: Promise<MapLoadResult> } | undefined;
	let looking: ReturnType<typeof setTimeout> | undefined;

	game.expectCharacter = (record) => {
		clearTimeout(looking);
		const map = record && mapNamed(record.location);
		if (!map || map === expected?.map) return;
		looking = setTimeout(() => {
			game.forgetExpected();
			if (game.isLoaded || game.isGameplayLoading) return;
			void buildWhileLooking(game);
			if (map === game.loadedMap || !isAtHand(map)) return;
			drawCurtain(true);
			expected = { map, loading: build(game, map, record) };
			// Whoever comes for it reads it again.
			expected.loading.catch(() => {});
		}, A_LOOK);
	};

	game.takeExpected = (map) => {
		if (map !== expected?.map) return undefined;
		const { loading } = expected;
		expected = undefined;
		return loading.catch(() => mapLoader.loadMap(game.scene!, map));
	};

	game.forgetExpected = () => {
		clearTimeout(looking);
		void expected?.loading.then(game.disposeMapResult, () => {});
		expected = undefined;
	};
}

/** Leaves the list time to be drawn between one bit and the next. */
async function buildWhileLooking(game: Gameplay): Promise<void> {
	game.scene = globalThis.hvScene;
	while (!game.isGameplayLoading && game.buildNext()) await new Promise((done) => setTimeout(done, A_FRAME));
}

async function build(game: Gameplay, map: string, { lastX: x, lastY: y }: CharacterRecord): Promise<MapLoadResult> {
	const scene = globalThis.hvScene;
	lightAfternoon(scene, "worldSky", "worldSun");
	const result = await mapLoader.loadMap(scene, map);
	// Water that moves has another shader than water at rest.
	result.waterAnim?.();
	const { gat, rsw, content } = result;
	if (!gat || !rsw) return result;
	const cell = x && y ? { x, y } : arrivalCell(map);
	const free = gat.findNearestWalkableCell(cell.x, cell.y, NEARBY);
	const isFirst = !game.playerMesh;
	const centre = isFirst && map === DEFAULT_MAP ? PLAZA : centreOfCell(free ? { x: free.gx, y: free.gy } : cell, gat);
	const models = mapLoader.spawnPlazaObjects(scene, rsw, gat, centre, MODELS_WITHIN, content);
	models.catch(() => {});
	result.built = { centre, models };
	return result;
}
