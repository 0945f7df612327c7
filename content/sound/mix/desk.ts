// Rides the faders: in every scene each voice gets the level its task there asks for, so that nothing buries the melody.
import type { PlayedScene } from "../score/arrange";
import type { Piece } from "../score/piece";
import { loudnessCurve, loudnessOf } from "./loudness";
import { gainOf, type Stereo, sampleRate } from "./stereo";

const melodyLoudness = -20;
/** How far a piece moves between its softest and its loudest scene. */
const dynamicRange = 13;
/** Without a melody above them the others may come forward. */
const liftAlone = 5;
const secondLevel = -10;
/** Several second voices share their room. */
const crowdLevel = -2;
const fadeSeconds = 0.08;

function levelInScene(piece: Piece, scene: PlayedScene, name: string): number {
	const [from, to] = scene.loud;
	const dynamics = ((from + to) / 2 - 0.6) * dynamicRange;
	if (scene.leads.includes(name)) return dynamics;
	const level = scene.seconds.includes(name)
		? secondLevel + crowdLevel * (scene.seconds.length - 1)
		: (piece.voices[name]?.level ?? 0);
	return dynamics + level + (scene.leads.length ? 0 : liftAlone);
}

/** The gain of a voice at each scene; where it is silent, its last tones ring on as they were. */
function faders(
	piece: Piece,
	scenes: PlayedScene[],
	name: string,
	stem: Stereo,
	leadIn: number,
): { from: number; gain: number }[] {
	let gain = 0;
	const sampleAt = (quarter: number) => Math.round(((quarter * 60) / piece.tempo + leadIn) * sampleRate);
	return scenes.map((scene) => {
		const from = sampleAt(scene.start);
		const to = sampleAt(scene.start + scene.length);
		if (scene.notes.has(name)) {
			const heard = loudnessOf(
				loudnessCurve({ left: stem.left.subarray(from, to), right: stem.right.subarray(from, to) }),
			);
			gain = Number.isFinite(heard) ? gainOf(melodyLoudness + levelInScene(piece, scene, name) - heard) : 0;
		}
		return { from, gain };
	});
}

export function rideFaders(piece: Piece, scenes: PlayedScene[], name: string, stem: Stereo, leadIn: number): void {
	const settings = faders(piece, scenes, name, stem, leadIn);
	const fade = 1 / (fadeSeconds * sampleRate);
	let gain = settings[0]?.gain ?? 0;
	let next = 0;
	for (let index = 0; index < stem.left.length; index++) {
		// The fader moves just before the scene does, so that its first note is already at its level.
		while (settings[next + 1] && index >= (settings[next + 1]?.from ?? 0) - fadeSeconds * sampleRate) next++;
		const wanted = settings[next]?.gain ?? 0;
		gain += (wanted - gain) * 4 * fade;
		stem.left[index] = (stem.left[index] as number) * gain;
		stem.right[index] = (stem.right[index] as number) * gain;
	}
}
