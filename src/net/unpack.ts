// Unpacks small packed files (zlib) that come from strangers. Every step costs a bit of what is packed or a byte of the
// room that the caller gives, so nothing can take long or grow. Whatever isn't whole is an error.

import { adler32 } from "../sprites/png";
import { u16 } from "./wire";

/** Symbols from the shortest code to the longest, and how many codes there are of each length. */
interface Code {
	readonly counts: Uint16Array;
	readonly symbols: Uint16Array;
}

const LONGEST = 15;
const END = 256;
const LENGTHS = 29;
const DISTANCES = 30;
/** In this order the lengths of the codes for lengths are written. */
const ORDER = [16, 17, 18, 0, 8, 7, 9, 6, 10, 5, 11, 4, 12, 3, 13, 2, 14, 1, 15];

const lengthBits = (at: number): number => (at < 8 || at === LENGTHS - 1 ? 0 : (at >> 2) - 1);
const distanceBits = (at: number): number => (at < 4 ? 0 : (at >> 1) - 1);

/** Where each symbol's numbers begin: right after those of the last one. */
function beginnings(count: number, first: number, bits: (at: number) => number): number[] {
	const starts = [first];
	for (let at = 1; at < count; at++) starts.push(starts[at - 1]! + (1 << bits(at - 1)));
	return starts;
}
const lengthStarts = beginnings(LENGTHS, 3, lengthBits);
/** The longest length has a symbol of its own, though the one before it could tell it, too. */
lengthStarts[LENGTHS - 1] = 258;
const distanceStarts = beginnings(DISTANCES, 1, distanceBits);

function damaged(): never {
	throw new Error("The packed file is damaged.");
}

function codeOf(lengths: Uint8Array): Code {
	const counts = new Uint16Array(LONGEST + 1);
	for (let symbol = 0; symbol < lengths.length; symbol++) counts[lengths[symbol]!]! += 1;
	counts[0] = 0;
	const starts = new Uint16Array(LONGEST + 2);
	let room = 1;
	for (let length = 1; length <= LONGEST; length++) {
		room = room * 2 - counts[length]!;
		if (room < 0) damaged();
		starts[length + 1] = starts[length]! + counts[length]!;
	}
	const symbols = new Uint16Array(starts[LONGEST + 1]!);
	for (let symbol = 0; symbol < lengths.length; symbol++) {
		const length = lengths[symbol]!;
		if (length) symbols[starts[length]!++] = symbol;
	}
	return { counts, symbols };
}

let usual: [letters: Code, distances: Code] | undefined;

function usualCodes(): [letters: Code, distances: Code] {
	const letters = new Uint8Array(288).fill(8).fill(9, 144, 256).fill(7, 256, 280);
	usual ??= [codeOf(letters), codeOf(new Uint8Array(32).fill(5))];
	return usual;
}

export function unpacked(packed: Uint8Array, most: number): Uint8Array {
	const end = packed.length - 4;
	const head = packed[0]!;
	const packing = head & 15;
	const hasKey = packed[1]! & 32;
	if (end < 2 || packing !== 8 || head >> 4 > 7 || ((head << 8) | packed[1]!) % 31 || hasKey) damaged();

	const out = new Uint8Array(most);
	let written = 0;
	let at = 2;
	let held = 0;
	let bits = 0;

	const take = (count: number): number => {
		while (bits < count) {
			if (at >= end) damaged();
			held |= packed[at++]! << bits;
			bits += 8;
		}
		const value = held & ((1 << count) - 1);
		held >>>= count;
		bits -= count;
		return value;
	};

	const symbolOf = ({ counts, symbols }: Code): number => {
		let code = 0;
		let first = 0;
		let before = 0;
		for (let length = 1; length <= LONGEST; length++) {
			code |= take(1);
			const count = counts[length]!;
			if (code < first + count) return symbols[before + code - first]!;
			before += count;
			first = (first + count) << 1;
			code <<= 1;
		}
		return damaged();
	};

	const copyStored = (): void => {
		held = 0;
		bits = 0;
		if (at + 4 > end) damaged();
		const length = u16(packed, at);
		const from = at + 4;
		if (u16(packed, at + 2) !== (length ^ 65535) || from + length > end || written + length > most) damaged();
		out.set(packed.subarray(from, from + length), written);
		written += length;
		at = from + length;
	};

	const readCodes = (): [letters: Code, distances: Code] => {
		const letters = take(5) + 257;
		const distances = take(5) + 1;
		const given = take(4) + 4;
		if (letters > 286) damaged();
		const forLengths = new Uint8Array(ORDER.length);
		for (const symbol of ORDER.slice(0, given)) forLengths[symbol] = take(3);
		const code = codeOf(forLengths);
		const lengths = new Uint8Array(letters + distances);
		for (let next = 0; next < lengths.length; ) {
			const symbol = symbolOf(code);
			if (symbol < 16) {
				lengths[next++] = symbol;
				continue;
			}
			if (symbol === 16 && !next) damaged();
			const repeated = symbol === 16 ? lengths[next - 1]! : 0;
			const times = symbol === 16 ? 3 + take(2) : symbol === 17 ? 3 + take(3) : 11 + take(7);
			if (next + times > lengths.length) damaged();
			lengths.fill(repeated, next, next + times);
			next += times;
		}
		if (!lengths[END]) damaged();
		return [codeOf(lengths.subarray(0, letters)), codeOf(lengths.subarray(letters))];
	};

	const copyCoded = ([letters, distances]: [letters: Code, distances: Code]): void => {
		for (let symbol = symbolOf(letters); symbol !== END; symbol = symbolOf(letters)) {
			if (symbol < END) {
				if (written >= most) damaged();
				out[written++] = symbol;
				continue;
			}
			const size = symbol - END - 1;
			if (size >= LENGTHS) damaged();
			const length = lengthStarts[size]! + take(lengthBits(size));
			const far = symbolOf(distances);
			if (far >= DISTANCES) damaged();
			const distance = distanceStarts[far]! + take(distanceBits(far));
			if (distance > written || written + length > most) damaged();
			// Byte by byte: what is copied may reach into what it makes.
			for (let left = length; left > 0; left--, written++) out[written] = out[written - distance]!;
		}
	};

	for (let last = 0; !last; ) {
		last = take(1);
		const kind = take(2);
		if (kind === 0) copyStored();
		else if (kind === 3) damaged();
		else copyCoded(kind === 1 ? usualCodes() : readCodes());
	}
	const whole = out.slice(0, written);
	const sum = ((packed[end]! << 24) | (packed[end + 1]! << 16) | (packed[end + 2]! << 8) | packed[end + 3]!) >>> 0;
	if (at !== end || sum !== adler32(whole)) damaged();
	return whole;
}
