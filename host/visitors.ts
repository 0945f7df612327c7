// Who may speak with a server of this machine: its own pages, and programs. A page of another origin, or a foreign name
// that was made to point here, gets nothing.

import type { IncomingMessage, Server } from "node:http";
import type { AddressInfo } from "node:net";

/** The names under which a server of this machine is reached, as browsers write them. */
export function ownAddresses(server: Server): string[] {
	const { port } = server.address() as AddressInfo;
	// Without the port where it is the usual one.
	return ["127.0.0.1", "localhost"].map((name) => new URL(`http://${name}:${port}`).host);
}

export function isWelcome(server: Server, { headers }: IncomingMessage): boolean {
	const ours = ownAddresses(server);
	return (
		ours.includes(headers.host ?? "") &&
		(headers.origin === undefined || ours.some((address) => headers.origin === `http://${address}`))
	);
}
