// The grounds and small maps of a gateway. The page reads pictures by itself, but the way to the gateway is the host's.

import type { ServerResponse } from "node:http";
import { extname } from "node:path";
import { pipeline } from "node:stream";
import { TYPES } from "../files";
import { askGateway, type Gateway, LARGEST_REPLY } from "../gateway";

const PATIENCE = 30_000;

/** `path` is what follows the gateway's name. Whatever the gateway calls its answer, the page gets it as a picture. */
export function servePicture(gateway: Gateway, path: string, response: ServerResponse): void {
	const type = TYPES[extname(path.split("?")[0]!).toLowerCase()];
	const fail = (status: number): void => {
		if (response.headersSent) response.destroy();
		else response.writeHead(status).end();
	};
	const request = type?.startsWith("image/")
		? askGateway(gateway, `https://${gateway.name}/${path}`, { method: "GET", timeout: PATIENCE })
		: undefined;
	if (!request) {
		fail(404);
		return;
	}
	request.on("timeout", () => request.destroy());
	request.on("error", () => fail(502));
	request.on("response", (reply) => {
		if (reply.statusCode !== 200) {
			reply.resume();
			fail(reply.statusCode === 404 ? 404 : 502);
			return;
		}
		response.writeHead(200, { "content-type": type, "cache-control": "max-age=3600" });
		let bytes = 0;
		reply.on("data", (part: Buffer) => {
			bytes += part.length;
			if (bytes > LARGEST_REPLY) request.destroy();
		});
		pipeline(reply, response, () => {});
	});
	response.on("close", () => request.destroy());
	request.end();
}
