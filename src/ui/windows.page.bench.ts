// What the windows that are open all day cost: opening each with a full bag, and dragging a thing across it.

import type { Measured } from "../../commands/measured";
import { itemDatabase } from "../data/items";
import type { Gameplay } from "../game/gameplay";
import { enterMeadow } from "../game/meadow.fixture";

const GOAL_MS = 50;
const PLACES = 100;
const TIMES = 15;
const SMALLER = 4;

/**
 * Sorts the caller's array in place. Of 15 values it takes index 7, the middle one; of an even
 * count it would take the upper of the two.
 */
const median = (values: number[]): number => values.sort((a, b) => a - b)[values.length >> 1]!;
const nextFrame = (): Promise<unknown> => new Promise((done) => requestAnimationFrame(done));

/** The script of an act and of the frame that shows it. */
async function costOf(game: Gameplay, act: () => void): Promise<number> {
	// What the last frame left to the painter is done by then.
	await nextFrame();
	// A callback runs before its own frame is painted, so one wait alone would end too early.
	await nextFrame();
	const engine = game.scene!.getEngine();
	const start = performance.now();
	act();
	// The caller has stopped the render loop, so the frame is drawn by hand and its script counts
	// with the act.
	engine.beginFrame();
	game.scene!.render();
	engine.endFrame();
	return performance.now() - start;
}

/**
 * `after` runs outside the measured time, to undo what the act did before the next round.
 */
async function usualCost(game: Gameplay, act: (time: number) => void, after = (): void => {}): Promise<number> {
	const times: number[] = [];
	for (let time = 0; time < TIMES; time++) {
		times.push(await costOf(game, () => act(time)));
		after();
	}
	return median(times);
}

export default async function windows(): Promise<Measured[]> {
	console.log = () => {};
	const game = await enterMeadow();
	const engine = game.scene!.getEngine();
	engine.stopRenderLoop();
	// A level of 4 draws a quarter of the width and height, a sixteenth of the pixels.
	engine.setHardwareScalingLevel(SMALLER);
	for (const { id } of [...itemDatabase.items.values()].slice(0, PLACES))
		game.characterState!.addLocal({ itemId: id }, 7);
	game.refreshInventoryState();

	const results: Measured[] = [];
	for (const [name, toggle] of [
		["the bag", () => game.toggleInventory()],
		["the skills", () => game.toggleSkillWindow()],
		["the actions", () => game.toggleActionWindow()],
		["the status", () => game.toggleStatusWindow()],
	] as const) {
		// The same toggle opens the window in the measured act and closes it unmeasured, so each
		// round has to start with the window closed.
		const value = await usualCost(game, toggle, toggle);
		results.push({ name: `Opening ${name}, script with its frame`, value, unit: "ms", reference: GOAL_MS });
	}

	// Taken before the bag is opened for good, since the dragging below leaves it open.
	const still = await usualCost(game, () => {});
	game.toggleInventory(true);
	game.startDragUniversal({ type: "item", item: game.inventory[0]! }, 10, 10);
	// The ghost goes from 10, 10 to 136, 80 in fifteen steps, so it has a new place in each frame
	// after the first.
	const dragged = await usualCost(game, (time) => game.updateDragGhost(10 + time * 9, 10 + time * 5));
	results.push({
		name: "A frame while a thing is dragged across the bag",
		value: dragged,
		unit: "ms",
		reference: 1000 / 60,
	});
	results.push({ name: "A frame without any window", value: still, unit: "ms", reference: 1000 / 60 });
	return results;
}
