// Lays out a chord for a player: every tone the chord needs, close to where the hands already are.
import type { Chord } from "./notation";

/**
 * Yields the selections of the given size by rising index, so sorted pitches stay sorted: [1, 2,
 * 3] with size 2 gives [1, 2], [1, 3] and [2, 3]. With fewer pitches than size it yields nothing.
 */
function* choices(pitches: number[], size: number, from = 0): Generator<number[]> {
	if (size === 0) {
		yield [];
		return;
	}
	for (let index = from; index <= pitches.length - size; index++) {
		for (const rest of choices(pitches, size - 1, index + 1)) yield [pitches[index] as number, ...rest];
	}
}

function movement(from: number[], to: number[]): number {
	return to.reduce((sum, pitch, index) => sum + Math.abs(pitch - (from[index] ?? pitch)), 0);
}

function parallels(from: number[], to: number[]): number {
	let count = 0;
	for (let low = 0; low < to.length; low++) {
		for (let high = low + 1; high < to.length; high++) {
			const before = (from[high] as number) - (from[low] as number);
			const after = (to[high] as number) - (to[low] as number);
			// Counts pairs that keep an interval of 0 or 7 semitones, octaves aside, while the
			// lower voice moves. From 48 and 55 to 50 and 57 counts once.
			if (from[low] !== to[low] && before % 12 === after % 12 && (after % 12) % 7 === 0) count++;
		}
	}
	return count;
}

/** Tones of the chord in order of need: a triad's fifth can go first, its third never. */
function neededTones(chord: Chord, size: number): number[] {
	const [root = 0, third = root, fifth = third, colour] = chord.tones;
	if (colour === undefined) return [...new Set([root, third, fifth])].slice(0, size);
	// Cutting to size drops tones from the end: with the root in the bass, three voices take
	// third, colour and fifth and leave out the root.
	const byNeed = chord.bass === root ? [third, colour, fifth, root] : [third, root, colour, fifth];
	return byNeed.slice(0, size);
}

/**
 * Weighs all selections between low and high, both included, and keeps the cheapest; on equal cost
 * the earlier one stays. If the range holds too few fitting pitches, the result is empty.
 */
export function voiceChord(chord: Chord, size: number, low: number, high: number, previous?: number[]): number[] {
	const needed = neededTones(chord, size);
	const available: number[] = [];
	for (let pitch = low; pitch <= high; pitch++) {
		if (needed.includes(pitch % 12)) available.push(pitch);
	}
	const centre = (low + high) / 2;
	let best: number[] = [];
	let bestCost = Number.POSITIVE_INFINITY;
	for (const choice of choices(available, size)) {
		const missing = needed.filter((tone) => !choice.some((pitch) => pitch % 12 === tone)).length;
		const middle = choice.reduce((sum, pitch) => sum + pitch, 0) / size;
		// A missing tone costs 20, as much as a middle lying 50 semitones off the centre, so
		// completeness mostly wins over position.
		let cost = missing * 20 + Math.abs(middle - centre) * 0.4;
		for (let index = 1; index < size; index++) {
			const gap = (choice[index] as number) - (choice[index - 1] as number);
			if (gap < 3) cost += 4;
			// Close intervals growl in the low register.
			if (gap < 7 && (choice[index - 1] as number) < 50) cost += 8;
			if (gap > 9) cost += gap - 9;
		}
		// Voices are paired by index, which needs equal sizes; otherwise the earlier chord has no
		// influence.
		if (previous?.length === size) cost += movement(previous, choice) + 6 * parallels(previous, choice);
		if (cost < bestCost) [best, bestCost] = [choice, cost];
	}
	return best;
}
