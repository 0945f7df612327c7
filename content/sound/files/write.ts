// Turns a sound into the format its file name asks for, and ships it.
import { writeAsset } from "../../output";
import type { Stereo } from "../mix/stereo";
import { encodeMp3 } from "./mp3";
import { encodeWav } from "./wav";

/** With `ring`, an MP3 leads from its end into its start. */
export async function encodeSound(file: string, sound: Stereo, { ring } = { ring: false }): Promise<Uint8Array> {
	return file.endsWith(".mp3") ? encodeMp3(sound, { ring }) : encodeWav(sound);
}

/** `path` is the client's, such as "audio/click.mp3". */
export async function writeSound(path: string, sound: Stereo): Promise<void> {
	writeAsset(path, await encodeSound(path, sound));
}
