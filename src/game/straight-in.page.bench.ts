// The road into a world that nobody has foreseen: no list was looked at, and nothing was made ready meanwhile.

import type { Measured } from "../../commands/measured";
import { openScene, timeToMove } from "./meadow.fixture";

const GOAL_MS = 3000;

export default async function straightIn(): Promise<Measured[]> {
	console.log = () => {};
	const { game, scene, camera } = openScene();
	const value = await timeToMove(game, () => game.init(scene, camera, "Wanderer"));
	return [{ name: "Straight into the world, past the list of characters", value, unit: "ms", reference: GOAL_MS }];
}
