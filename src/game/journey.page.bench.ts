// The whole road: from the click on ENTER GAME, and from a step into a portal, to a world that moves.

import type { Measured } from "../../commands/measured";
import { openScene, timeToMove } from "./meadow.fixture";

const ENTER_GOAL_MS = 1500;
const PORTAL_GOAL_MS = 800;
/** How long somebody who is in a hurry looks at the list of characters. */
const LOOK_MS = 2500;
/** Each way over the most travelled border, by turns. */
const TRIPS = 6;

const median = (values: number[]): number => values.sort((a, b) => a - b)[values.length >> 1]!;

export default async function journey(): Promise<Measured[]> {
	console.log = () => {};
	const { game, scene, camera } = openScene();
	globalThis.HV_LoginUI!.init();
	game.expectCharacter({ char_id: 1, name: "Wanderer", location: "dovezave" });
	await new Promise((done) => setTimeout(done, LOOK_MS));
	globalThis.HV_LoginUI!.adt!.rootContainer.isVisible = false;
	const entering = await timeToMove(game, () => game.init(scene, camera, "Wanderer"));
	const trips: number[] = [];
	for (let trip = 0; trip < TRIPS; trip++)
		trips.push(await timeToMove(game, () => void game.switchMap(trip % 2 ? "dovezave" : "prt_fild08")));
	return [
		{ name: "From ENTER GAME to a world that moves", value: entering, unit: "ms", reference: ENTER_GOAL_MS },
		{ name: "Through a portal to a world that moves", value: median(trips), unit: "ms", reference: PORTAL_GOAL_MS },
	];
}
