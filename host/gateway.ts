// The way to the one gateway that the host was started for.

import { type ClientRequest, request as plainRequest, type RequestOptions } from "node:http";
import { request as safeRequest } from "node:https";

/** The client always asks "https://<name>/…". */
export interface Gateway {
	name: string;
	/** Where the gateway of this machine listens. Without it the name is reached over HTTPS and must prove itself. */
	port?: number;
}

/** No answer of a gateway is larger than this, but for the archives of content packs. */
export const LARGEST_REPLY = 64 << 20;

/** Gives nothing for an address that isn't the gateway's. */
export function askGateway(gateway: Gateway, address: string, options: RequestOptions): ClientRequest | undefined {
	const base = `https://${gateway.name}/`;
	if (!address.startsWith(base)) return undefined;
	return gateway.port
		? plainRequest(`http://127.0.0.1:${gateway.port}/${address.slice(base.length)}`, options)
		: safeRequest(address, options);
}
