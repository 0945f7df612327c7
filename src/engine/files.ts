// Reading files by address. Everything the client reads passes here, so one rewriter can send a packaged path to the
// place where its installed copy lies.

import { FileToolsOptions, LoadFile } from "@babylonjs/core/Misc/fileTools";

type Rewrite = (path: string) => string;

/** Sends every later read, the engine's own for textures too, to the address that the rewriter gives. */
export function routeFileReads(next: Rewrite): void {
	FileToolsOptions.PreprocessUrl = next;
}

export function readText(path: string): Promise<string> {
	return new Promise((done, failed) => {
		// The engine applies the rewriter itself when it reads.
		LoadFile(
			path,
			(data) => done(String(data)),
			undefined,
			undefined,
			false,
			(request, error) => failed(error ?? new Error(`${path}: ${request?.status ?? 0}`)),
		);
	});
}

/** The file as a whole buffer that begins at byte 0, also where the host hands out a view into a larger one. */
export function readBytes(path: string): Promise<ArrayBuffer> {
	return new Promise((done, failed) => {
		LoadFile(
			path,
			(data) => done(wholeBuffer(data as ArrayBuffer | ArrayBufferView)),
			undefined,
			undefined,
			true,
			(request, error) => failed(error ?? new Error(`${path}: ${request?.status ?? 0}`)),
		);
	});
}

function wholeBuffer(data: ArrayBuffer | ArrayBufferView): ArrayBuffer {
	if (!ArrayBuffer.isView(data)) return data;
	return new Uint8Array(data.buffer, data.byteOffset, data.byteLength).slice().buffer as ArrayBuffer;
}
