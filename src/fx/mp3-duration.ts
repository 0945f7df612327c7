// How long an MP3 file plays, read from its headers.

const KILOBITS = [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320, 0];
const HERTZ = [44100, 48000, 32000, 0];
const SAMPLES_A_FRAME = 1152;
const MPEG_1 = 3;
const LAYER_3 = 1;
const MONO = 3;

function textAt(bytes: Uint8Array, at: number, length: number): string {
	return String.fromCharCode(...bytes.subarray(at, at + length));
}

/** Whole milliseconds; 0 when the file doesn't tell. */
export function getMp3DurationMs(data: ArrayBuffer | Uint8Array | null | undefined): number {
	try {
		if (!data) return 0;
		const bytes = data instanceof Uint8Array ? data : new Uint8Array(data);
		if (bytes.length < 32) return 0;
		const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
		// The tag before the sound gives its size in bytes of seven bits.
		const tagSize = (): number => [6, 7, 8, 9].reduce((size, at) => (size << 7) | (bytes[at]! & 0x7f), 0);
		for (let at = textAt(bytes, 0, 3) === "ID3" ? 10 + tagSize() : 0; at < bytes.length - 4; at++) {
			if (bytes[at] !== 0xff || (bytes[at + 1]! & 0xe0) !== 0xe0) continue;
			const [kind, rates, channels] = [bytes[at + 1]!, bytes[at + 2]!, bytes[at + 3]!];
			const kilobits = KILOBITS[rates >> 4]!;
			const hertz = HERTZ[(rates >> 2) & 3]!;
			if (((kind >> 3) & 3) !== MPEG_1 || ((kind >> 1) & 3) !== LAYER_3 || !kilobits || !hertz) continue;
			const info = at + 4 + (channels >> 6 === MONO ? 17 : 32);
			if (
				info + 12 <= bytes.length &&
				["Xing", "Info"].includes(textAt(bytes, info, 4)) &&
				view.getUint32(info + 4) & 1
			)
				return Math.round(((view.getUint32(info + 8) * SAMPLES_A_FRAME) / hertz) * 1000);
			return Math.round((((bytes.length - at) * 8) / (kilobits * 1000)) * 1000);
		}
	} catch (error) {
		console.error("[HV_AUDIO] Error parsing MP3 duration:", error);
	}
	return 0;
}
