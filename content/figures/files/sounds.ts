// The sounds that belong to figures, as files.

import { makeEffect } from "../../sound/effects/effect";
import { encodeSound } from "../../sound/files/write";
import { soundFiles } from "../sounds/index";
import type { File } from "./catalogue";

/** Every `shares`th sound, from the given one. */
export async function madeSounds(share: number, shares: number): Promise<File[]> {
	const files: File[] = [];
	for (const [i, [file, effect]] of soundFiles().entries())
		if (i % shares === share) files.push([file, await encodeSound(file, await makeEffect(effect))]);
	return files;
}
