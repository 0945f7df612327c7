// Files that the host serves. A name from outside never leads out of the folder it is looked up in.

import { createReadStream } from "node:fs";
import { stat } from "node:fs/promises";
import type { IncomingMessage, ServerResponse } from "node:http";
import { extname, join, resolve, sep } from "node:path";
import { pipeline } from "node:stream";

export const TYPES: Record<string, string> = {
	".html": "text/html; charset=utf-8",
	".css": "text/css; charset=utf-8",
	".js": "text/javascript; charset=utf-8",
	".json": "application/json",
	".png": "image/png",
	".jpg": "image/jpeg",
	".webp": "image/webp",
	".mp3": "audio/mpeg",
	".wav": "audio/wav",
	".ttf": "font/ttf",
};

/** Where the named file lies in the folder, or nothing for a name that leads out of it or can't be one. */
export function inside(folder: string, name: string): string | undefined {
	let plain: string;
	try {
		plain = decodeURIComponent(name);
	} catch {
		return undefined;
	}
	if (plain.includes("\0")) return undefined;
	const path = resolve(join(folder, plain));
	return path.startsWith(resolve(folder) + sep) ? path : undefined;
}

/** Answers with the file or its end, or with 304 where the browser's own copy is still good. */
export async function serveFile(
	path: string | undefined,
	request: IncomingMessage,
	response: ServerResponse,
): Promise<void> {
	const found = path ? await stat(path).catch(() => undefined) : undefined;
	if (!path || !found?.isFile()) {
		response.writeHead(404).end();
		return;
	}
	const etag = `"${found.size.toString(36)}-${Math.round(found.mtimeMs).toString(36)}"`;
	const headers = {
		"content-type": TYPES[extname(path).toLowerCase()] ?? "application/octet-stream",
		"cache-control": "no-cache",
		etag,
	};
	if (request.headers["if-none-match"] === etag) {
		response.writeHead(304, headers).end();
		return;
	}
	// A download that was cut goes on from where it ended.
	const start = Number(/^bytes=(\d+)-$/.exec(request.headers.range ?? "")?.[1] ?? 0);
	if (start >= found.size && start) {
		response.writeHead(416, { "content-range": `bytes */${found.size}` }).end();
		return;
	}
	const part = start ? { "content-range": `bytes ${start}-${found.size - 1}/${found.size}` } : {};
	response.writeHead(start ? 206 : 200, { ...headers, ...part, "content-length": found.size - start });
	if (request.method === "HEAD") response.end();
	// Where the page gives the download up, the file is closed as well.
	else pipeline(createReadStream(path, { start }), response, () => {});
}
