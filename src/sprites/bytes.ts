// The contents of a file as callers hand them over: a whole buffer, or a view of one.

export type Bytes = ArrayBuffer | Uint8Array;

/** The same bytes as an array that begins where its buffer does. */
export function tightBytes(source: Bytes): Uint8Array<ArrayBuffer> {
	if (!ArrayBuffer.isView(source)) return new Uint8Array(source);
	if (source.byteOffset === 0 && source.byteLength === source.buffer.byteLength)
		return source as Uint8Array<ArrayBuffer>;
	return new Uint8Array(source);
}
