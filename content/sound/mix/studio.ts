// From score to finished loop: play, balance, place in a room, close the ring, bring to the common loudness.
import type { PlayedScene } from "../score/arrange";
import { performVoice } from "../score/perform";
import type { Piece } from "../score/piece";
import { mixScenes } from "./desk";
import { loudnessCurve, loudnessOf } from "./loudness";
import { amplify, limit } from "./master";
import { reverberate } from "./room";
import { foldTail, type Stereo, sampleRate } from "./stereo";

const musicLoudness = -14.5;
const tailLength = 5 * sampleRate;
/** The loop opens on the last echoes, so that its first note isn't cut by a player that starts a little late. */
export const leadInSeconds = 0.16;

export async function record(piece: Piece, scenes: PlayedScene[]): Promise<Stereo> {
	const quarters = scenes.reduce((sum, scene) => sum + scene.length, 0);
	const length = Math.round((quarters * 60 * sampleRate) / piece.tempo);
	const performances = new Map(
		Object.keys(piece.voices).map((name) => [
			name,
			performVoice(piece, scenes, name).map((event) => ({ ...event, time: event.time + leadInSeconds })),
		]),
	);
	const mix = await mixScenes(piece, scenes, performances, leadInSeconds, length + tailLength);
	reverberate(mix, { size: 1, decay: 1.1 + 2.6 * piece.room, damping: 0.35 }, piece.room);

	const ring = foldTail(mix, length);
	amplify(ring, musicLoudness - loudnessOf(loudnessCurve(ring)));
	limit(ring);
	return ring;
}
