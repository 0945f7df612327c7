// The map protocol's stream, cut into packets. Both ends of the link read it this way.

/** Number and length of a packet whose length is not fixed. */
const HEADER = 4;
/** In the length table: the packet tells its own length. */
const VARIABLE = -1;

/**
 * Cuts a stream into packets; what is not whole yet stays for the next piece. Throws where the stream makes no sense,
 * after the packets that came before.
 */
export function packetCutter(lengths: ReadonlyMap<number, number>): (piece: Buffer) => Iterable<Buffer> {
	let parts: Buffer[] = [];
	let held = 0;
	/** So many bytes make it worthwhile to look again; a long packet in small pieces is joined only once. */
	let needed = 2;

	return function* (piece) {
		parts.push(piece);
		held += piece.length;
		if (held < needed) return;
		const bytes = parts.length === 1 ? piece : Buffer.concat(parts);
		let at = 0;
		for (;;) {
			const left = bytes.length - at;
			needed = 2;
			if (left < needed) break;
			let length = lengths.get(bytes.readUInt16LE(at));
			if (length === undefined) throw new Error("The stream holds no packet here.");
			if (length === VARIABLE) {
				needed = HEADER;
				if (left < needed) break;
				length = bytes.readUInt16LE(at + 2);
				if (length < HEADER) throw new Error("The stream holds no packet here.");
			}
			needed = length;
			if (left < needed) break;
			at += length;
			yield bytes.subarray(at - length, at);
		}
		held = bytes.length - at;
		parts = held ? [bytes.subarray(at)] : [];
	};
}
