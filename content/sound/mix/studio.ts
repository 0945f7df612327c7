// From score to finished loop: play, balance, place in a room, close the ring, bring to the common loudness.
import type { PlayedScene } from "../score/arrange";
import { performVoice } from "../score/perform";
import type { Piece } from "../score/piece";
import { rideFaders } from "./desk";
import { loudnessCurve, loudnessOf } from "./loudness";
import { limit, scaled } from "./master";
import { reverberate } from "./room";
import { renderStems } from "./stems";
import { foldTail, mixInto, type Stereo, sampleRate, silence } from "./stereo";

const musicLoudness = -14.5;
const tailSeconds = 5;
/** The loop opens on the last echoes, so that its first note isn't cut by a player that starts a little late. */
export const leadInSeconds = 0.16;

export async function record(piece: Piece, scenes: PlayedScene[]): Promise<Stereo> {
	const quarters = scenes.reduce((sum, scene) => sum + scene.length, 0);
	const length = Math.round((quarters * 60 * sampleRate) / piece.tempo);
	const seconds = length / sampleRate + tailSeconds;
	const performances = new Map(
		Object.keys(piece.voices).map((name) => [
			name,
			performVoice(piece, scenes, name).map((event) => ({ ...event, time: event.time + leadInSeconds })),
		]),
	);
	const stems = await renderStems(piece, performances, seconds);

	const mix = silence(seconds);
	for (const [name, stem] of stems) {
		rideFaders(piece, scenes, name, stem, leadInSeconds);
		mixInto(mix, stem, 1, piece.voices[name]?.pan);
	}
	const wet = reverberate(mix, { size: 1, decay: 1.1 + 2.6 * piece.room, damping: 0.35 });
	mixInto(mix, wet, piece.room);

	const ring = foldTail(mix, length);
	return limit(scaled(ring, musicLoudness - loudnessOf(loudnessCurve(ring))));
}
