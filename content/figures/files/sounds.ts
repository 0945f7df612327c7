// The sounds that belong to figures, as files.

import type { Effect } from "../../sound/effects/effect";
import { makeEffect } from "../../sound/effects/effect";
import { encodeSound } from "../../sound/files/write";
import type { File } from "./catalogue";

export { companionSounds, soundFiles as figureSounds } from "../sounds/index";

/**
 * Sounds are made and encoded one after another, and the files keep the order given. If one fails,
 * the whole batch is rejected and no files are returned.
 */
export async function madeSounds(sounds: readonly (readonly [file: string, effect: Effect])[]): Promise<File[]> {
	const files: File[] = [];
	for (const [file, effect] of sounds) files.push([file, await encodeSound(file, await makeEffect(effect))]);
	return files;
}
