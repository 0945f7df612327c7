/**
 * Gives memory back at once that nobody will read again. Left to the garbage collector, a town's files and a crowd's
 * pictures call it into the middle of the play, where it takes a tenth of a second on a slow phone.
 */
export function giveBack(buffer: ArrayBufferLike & { transfer?(length: number): unknown }): void {
	buffer.transfer?.(0);
}

/** What the last picture was drawn on. Fresh memory takes longer to get than a figure to draw. */
let spare: ArrayBufferLike | undefined;

/** Pixels to draw on, nothing on them yet. */
export function blankPixels(count: number): Uint32Array {
	const memory = spare;
	if (!memory || memory.byteLength < count * 4) return new Uint32Array(count);
	spare = undefined;
	return new Uint32Array(memory, 0, count).fill(0);
}

/** Keeps the memory of a picture that nobody will read again for the next one; of two, the larger. */
export function reuse(buffer: ArrayBufferLike): void {
	const [kept, other] = spare && spare.byteLength > buffer.byteLength ? [spare, buffer] : [buffer, spare];
	spare = kept;
	if (other) giveBack(other);
}
