// Plain 16-bit WAV.
import { type Stereo, sampleRate } from "../mix/stereo";

/**
 * Clamps before scaling, because an Int16Array wraps around: 1.2 would become 39320 and be stored
 * as -26216, a loud crack, where now it is 32767.
 */
function toSixteenBits(channel: Float32Array): Int16Array {
	const samples = new Int16Array(channel.length);
	for (let index = 0; index < channel.length; index++) {
		samples[index] = Math.round(Math.max(-1, Math.min(1, channel[index] as number)) * 32767);
	}
	return samples;
}

/**
 * A header of 44 bytes, then left and right in turn, 4 bytes for each pair. Both channels must be
 * equally long, as the left one sets the size.
 */
export function encodeWav(sound: Stereo): Buffer {
	const left = toSixteenBits(sound.left);
	const right = toSixteenBits(sound.right);
	const file = Buffer.alloc(44 + left.length * 4);
	file.write("RIFF", 0);
	file.writeUInt32LE(file.length - 8, 4);
	file.write("WAVEfmt ", 8);
	file.writeUInt32LE(16, 16);
	file.writeUInt16LE(1, 20);
	file.writeUInt16LE(2, 22);
	file.writeUInt32LE(sampleRate, 24);
	file.writeUInt32LE(sampleRate * 4, 28);
	file.writeUInt16LE(4, 32);
	file.writeUInt16LE(16, 34);
	file.write("data", 36);
	file.writeUInt32LE(left.length * 4, 40);
	for (let index = 0; index < left.length; index++) {
		file.writeInt16LE(left[index] as number, 44 + index * 4);
		file.writeInt16LE(right[index] as number, 46 + index * 4);
	}
	return file;
}
