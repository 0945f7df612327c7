// Thirty players of different looks come into sight at once: what their pictures take of the graphics memory, and of the
// frames in which they are drawn.

import type { Figure } from "../../commands/figure";
import { equipmentData } from "../data/appearance";
import { characterData } from "../data/jobs";
import { FreeCamera, Scene, Vector3 } from "../engine/core";
import { createEngine } from "../engine/start";
import { publish } from "../shell/globals";
import { SpriteParser } from "./sprite-parser";

const PLAYERS = 30;
const ACTIONS = ["idle", "walk", "attack", "hurt"];
/** A sheet of whole cells: 1024 by 1024 pixels of four bytes. */
const WHOLE_SHEET = 4;
const MEBIBYTE = 2 ** 20;

export default async function measure(): Promise<Figure[]> {
	publish("HV_CharacterData", characterData);
	publish("HV_EQUIPMENT_DATA", equipmentData);
	const sprites = new SpriteParser();
	const engine = createEngine();
	const scene = new Scene(engine);
	new FreeCamera("camera", Vector3.Zero(), scene);

	// The work between frames runs after this observer and before the one added once that work has begun.
	let began = 0;
	let longest = 0;
	engine.onEndFrameObservable.add(() => {
		began = performance.now();
	});
	const look = (i: number) => [i % 2 ? "f" : "m", (i % 8) + 1, (i * 3) % 8, characterData.jobName(i % 7)] as const;
	sprites.acquirePeerBuild(...look(0));
	await sprites.loadCharacterTexture("idle", scene, ...look(0));
	engine.onEndFrameObservable.add(() => {
		longest = Math.max(longest, performance.now() - began);
	});
	engine.runRenderLoop(() => scene.render());
	const sheets = await Promise.all(
		Array.from({ length: PLAYERS }, (_, i) => {
			sprites.acquirePeerBuild(...look(i));
			return ACTIONS.map((action) => sprites.loadCharacterTexture(action, scene, ...look(i)));
		}).flat(),
	);
	engine.stopRenderLoop();
	const pixels = new Set(sheets.map((sheet) => sheet.getInternalTexture()!));
	const bytes = [...pixels].reduce((sum, { width, height }) => sum + width * height * 4, 0);
	engine.dispose();
	return [
		{
			name: "graphics memory of 30 players, four actions each",
			value: bytes / MEBIBYTE,
			unit: "MiB",
			reference: PLAYERS * ACTIONS.length * WHOLE_SHEET,
		},
		{ name: "longest work on figures in one frame of the world", value: longest, unit: "ms", reference: 8 },
	];
}
