// For the composer's ears: writes music, sounds and readable scores to a folder and tells their measures.
// npx tsx content/sound/listen.ts FOLDER [NAME...]
import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { effects } from "./effects/all";
import { makeEffect } from "./effects/effect";
import { encodeSound } from "./files/write";
import { peakLevel } from "./mix/master";
import { sampleRate } from "./mix/stereo";
import { pieces } from "./pieces/all";
import { checkPieces, recordAll } from "./recordings";
import { arrange } from "./score/arrange";
import { printScore } from "./score/print";

/**
 * Without names everything is written.
 */
const [folder, ...names] = process.argv.slice(2);
if (!folder) throw new Error("Name a folder to write to.");
mkdirSync(folder, { recursive: true });
/**
 * Used for pieces and effects alike, so one list of names may mix both. A name that fits neither
 * is passed over in silence.
 */
const wanted = ({ name }: { name: string }) => !names.length || names.includes(name);

const chosen = pieces.filter(wanted);
// Scores are written before the check, so they can be read even if it throws.
for (const piece of chosen) writeFileSync(join(folder, `${piece.name}.txt`), `${printScore(piece, arrange(piece))}\n`);
checkPieces(chosen);
for (const effect of effects.filter(wanted)) {
	// Effects are made one after the other, each written and reported before the next begins.
	const sound = await makeEffect(effect);
	const file = join(folder, `${effect.name}.wav`);
	// The ending chooses the format: .wav here, .mp3 for the pieces below.
	writeFileSync(file, await encodeSound(file, sound));
	const seconds = (sound.left.length / sampleRate).toFixed(2);
	console.log(`${effect.name.padEnd(16)} ${seconds.padStart(6)} s  peak ${peakLevel(sound).toFixed(1)}`);
}
// The callback prints the measures of each piece; `heard` is a share, so 0.875 shows as 88%.
await recordAll(
	chosen.map((piece) => ({ piece, file: join(folder, `${piece.name}.mp3`) })),
	({ piece }, { seconds, loudness, peak, heard, spectrum }) => {
		const bands = Object.entries(spectrum).map(([band, level]) => `${band} ${level}`);
		console.log(
			`${piece.name.padEnd(16)} ${seconds.toFixed(1).padStart(6)} s  ${loudness.toFixed(1)} LUFS  peak ${peak.toFixed(1)}  melody heard ${Math.round(heard * 100)}%  ${bands.join(", ")}`,
		);
	},
);
