// Rides the faders: in every scene each voice gets the level its task there asks for, so that nothing buries the melody.
import type { PlayedScene } from "../score/arrange";
import type { PlayEvent } from "../score/perform";
import type { Piece } from "../score/piece";
import { loudnessCurve, loudnessOf } from "./loudness";
import { startTape } from "./stems";
import { gainOf, gainsAt, type Stereo, sampleRate, silence } from "./stereo";

const melodyLoudness = -20;
/** How far a piece moves between its softest and its loudest scene. */
const dynamicRange = 13;
/** Without a melody above them the others may come forward. */
const liftAlone = 5;
const secondLevel = -10;
/** Several second voices share their room. */
const crowdLevel = -2;
/** Samples. The fader moves just before the scene does, so that its first note is already at its level. */
const fade = Math.round(0.08 * sampleRate);
/** Share of its way that the fader moves with every sample. */
const follow = 4 / fade;

function levelInScene(piece: Piece, scene: PlayedScene, name: string): number {
	const [from, to] = scene.loud;
	const dynamics = ((from + to) / 2 - 0.6) * dynamicRange;
	if (scene.leads.includes(name)) return dynamics;
	const level = scene.seconds.includes(name)
		? secondLevel + crowdLevel * (scene.seconds.length - 1)
		: (piece.voices[name]?.level ?? 0);
	return dynamics + level + (scene.leads.length ? 0 : liftAlone);
}

/** The gain that brings a voice to its level, given what it plays in the scene. */
function gainInScene(piece: Piece, scene: PlayedScene, name: string, played: Stereo): number {
	const heard = loudnessOf(loudnessCurve(played));
	return Number.isFinite(heard) ? gainOf(melodyLoudness + levelInScene(piece, scene, name) - heard) : 0;
}

interface Fader {
	gain: number;
	wanted: number;
}

function mixFaded(target: Stereo, source: Stereo, fader: Fader, pan: number): void {
	const [toLeft, toRight] = gainsAt(pan);
	const { wanted } = fader;
	let { gain } = fader;
	const { length } = target.left;
	// In most scenes some of the voices are silent, or soon will be.
	let sounding = length;
	while (sounding && !source.left[sounding - 1] && !source.right[sounding - 1]) sounding--;
	// What leaves the fader is rounded to a sample, as if it were kept.
	for (let index = 0; index < sounding; index++) {
		gain += (wanted - gain) * follow;
		target.left[index] += Math.fround(source.left[index] * gain) * toLeft;
		target.right[index] += Math.fround(source.right[index] * gain) * toRight;
	}
	fader.gain = sounding < length ? wanted : gain;
}

const section = ({ left, right }: Stereo, from: number, to: number): Stereo => ({
	left: left.subarray(from, to),
	right: right.subarray(from, to),
});

/** Has the voices play, scene by scene, and mixes them to a sound of the given length. */
export async function mixScenes(
	piece: Piece,
	scenes: PlayedScene[],
	performances: Map<string, PlayEvent[]>,
	leadIn: number,
	length: number,
): Promise<Stereo> {
	const sampleAt = (quarter: number) => Math.round(((quarter * 60) / piece.tempo + leadIn) * sampleRate);
	const stretches = scenes.map((scene, number) => {
		const begin = sampleAt(scene.start);
		const end = sampleAt(scene.start + scene.length);
		const isLast = number === scenes.length - 1;
		return { scene, begin, end, from: number ? begin - fade : 0, to: isLast ? length : end - fade };
	});
	const longest = Math.max(...stretches.map(({ from, end, to }) => Math.max(end, to) - from));
	const tape = await startTape(piece, performances, length, longest);

	const mix = silence(length);
	const faders: Fader[] = [];
	for (const { scene, begin, end, from, to } of stretches) {
		tape.windTo(from);
		tape.playUntil(Math.max(end, to));
		for (const [index, name] of [...performances.keys()].entries()) {
			const stem = tape.stems[index];
			const last = faders[index];
			// Where a voice is silent, its last tones ring on as they were.
			const wanted = scene.notes.has(name)
				? gainInScene(piece, scene, name, section(stem, begin - from, end - from))
				: (last?.wanted ?? 0);
			faders[index] = { gain: last?.gain ?? wanted, wanted };
			mixFaded(section(mix, from, to), stem, faders[index], piece.voices[name].pan);
		}
	}
	return mix;
}
