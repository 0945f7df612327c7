// MP3 that loops without a gap. The codec adds silence at both ends; an opening frame tells players how much to cut.
import type { WasmMediaEncoder } from "wasm-media-encoders";
import { type Stereo, sampleRate } from "../mix/stereo";

const kilobits = 112;
const frameSamples = 1152;
const encoderDelay = 576;
/** What the encoder gets at a time; it needs room for several copies. */
const partSamples = 100 * frameSamples;
/** Header of a 44.1 kHz stereo frame at 112 kbit/s. */
const frameHeader = [0xff, 0xfb, 0x80, 0x00];
const frameBytes = Math.floor((144 * kilobits * 1000) / sampleRate);

function openingFrame(frames: number, bytes: number, cutStart: number, cutEnd: number): Buffer {
	const frame = Buffer.alloc(frameBytes);
	frame.set(frameHeader);
	frame.write("Info", 36);
	frame.writeUInt32BE(3, 40);
	frame.writeUInt32BE(frames, 44);
	frame.writeUInt32BE(bytes + frameBytes, 48);
	// Players look for this name before they trust the cuts.
	frame.write("LAME3.100", 52);
	frame.writeUIntBE((cutStart << 12) | cutEnd, 52 + 21, 3);
	return frame;
}

/** Made once, and only where it is needed: compiling it takes longer than a short sound does. */
let encoder: Promise<WasmMediaEncoder<"audio/mpeg">> | undefined;

/** With `ring`, the end leads into the start: the encoder hears what comes before and after the cut. */
export async function encodeMp3({ left, right }: Stereo, { ring }: { ring: boolean }): Promise<Buffer> {
	encoder ??= import("wasm-media-encoders").then(({ createMp3Encoder }) => createMp3Encoder());
	const codec = await encoder;
	codec.configure({ sampleRate, channels: 2, bitrate: kilobits });
	const { length } = left;
	const parts: Buffer[] = [];
	// The encoder reuses its memory, hence a copy of each part at once.
	const encode = (...channels: Float32Array[]) => parts.push(Buffer.from(codec.encode(channels)));
	const pause = new Float32Array(frameSamples);
	if (ring) encode(left.subarray(-frameSamples), right.subarray(-frameSamples));
	else encode(pause, pause);
	for (let at = 0; at < length; at += partSamples)
		encode(left.subarray(at, at + partSamples), right.subarray(at, at + partSamples));
	if (ring) encode(left.subarray(0, frameSamples), right.subarray(0, frameSamples));
	else encode(pause, pause);
	const stream = Buffer.concat([...parts, Buffer.from(codec.finalize())]);
	let frames = 0;
	for (let at = 0; at + 4 <= stream.length; frames++) at += frameBytes + ((stream[at + 2] >> 1) & 1);
	const cutStart = encoderDelay + frameSamples;
	const cutEnd = frames * frameSamples - cutStart - length;
	return Buffer.concat([openingFrame(frames, stream.length, cutStart, cutEnd), stream]);
}
