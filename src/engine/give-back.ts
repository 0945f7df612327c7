/**
 * Gives memory back at once that nobody will read again. Left to the garbage collector, a town's files and a crowd's
 * pictures call it into the middle of the play, where it takes a tenth of a second on a slow phone.
 */
export function giveBack(buffer: ArrayBufferLike & { transfer?(length: number): unknown }): void {
	buffer.transfer?.(0);
}
