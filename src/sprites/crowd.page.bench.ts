// Thirty players of different looks come into sight at once: what their pictures take of the graphics memory, and of the
// frames in which they are drawn.

import type { Measured } from "../../commands/measured";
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

export default async function measure(): Promise<Measured[]> {
	publish("HV_CharacterData", characterData);
	publish("HV_EQUIPMENT_DATA", equipmentData);
	const sprites = new SpriteParser();
	const engine = createEngine();
	// A tiny picture: where the graphics card is a program, it would take the processor from what is measured.
	engine.setHardwareScalingLevel(20);
	const scene = new Scene(engine);
	new FreeCamera("camera", Vector3.Zero(), scene);

	const comeIntoSight = async (hairColor: number) => {
		const looks = Array.from(
			{ length: PLAYERS },
			(_, i) => [i % 2 ? "f" : "m", (i % 8) + 1, hairColor, characterData.jobName(i % 7)] as const,
		);
		for (const look of looks) sprites.acquirePeerBuild(...look);
		return Promise.all(
			looks.flatMap((look) => ACTIONS.map((action) => sprites.loadCharacterTexture(action, scene, ...look))),
		);
	};
	const sheets = await comeIntoSight(0);
	const pixels = new Set(sheets.map((sheet) => sheet.getInternalTexture()!));
	const bytes = [...pixels].reduce((sum, { width, height }) => sum + width * height * 4, 0);

	// The work between frames runs after the first of these observers, which stands before all others, and before the last.
	let began = 0;
	let longest = 0;
	engine.onEndFrameObservable.add(() => (began = performance.now()), undefined, true);
	engine.onEndFrameObservable.add(() => (longest = Math.max(longest, performance.now() - began)));
	engine.runRenderLoop(() => scene.render());
	// Other programs hold a frame up now and then; the quietest crowd tells what is our own.
	const crowds: number[] = [];
	for (let hairColor = 1; hairColor < 6; hairColor++) {
		longest = 0;
		await comeIntoSight(hairColor);
		crowds.push(longest);
	}
	engine.dispose();
	return [
		{
			name: "graphics memory of 30 players, four actions each",
			value: bytes / MEBIBYTE,
			unit: "MiB",
			reference: PLAYERS * ACTIONS.length * WHOLE_SHEET,
		},
		{ name: "longest work on figures in one frame of the world", value: Math.min(...crowds), unit: "ms", reference: 8 },
	];
}
