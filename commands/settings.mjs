// What npm start understands. Whoever mistypes reads so at once, not after everything has been installed and drawn, so this
// is plain JavaScript on Node's own library.

import { parseArgs } from "node:util";

const PORT = 6500;
export const MAP_PORT = 6511;
const USE = `npm start -- [SETTINGS]

  --port N             the port of the game's page (${PORT})
  --no-open            don't open a browser
  --gateway NAME       play on this server instead of the practice server of this machine
  --map-server NAME    its map server, if that has another name; NAME:PORT if another port than ${MAP_PORT}
  --relay              reach the map server through the gateway's requests, not over a socket
  --demo               play without a server
  --packs              fetch music and far maps in content packs, as the phone app does`;

/** A server's address may come as one copies it from a browser. */
export const serverName = (address) => address.replace(/^https?:\/\/|\/.*$/g, "");

/** Ends the program where there is nothing to play with them. */
export function readSettings() {
	try {
		const { values } = parseArgs({
			options: {
				port: { type: "string", default: String(PORT) },
				"no-open": { type: "boolean", default: false },
				gateway: { type: "string", default: process.env.GATEWAY_HOST ?? "" },
				"map-server": { type: "string", default: process.env.MAP_SERVER ?? "" },
				relay: { type: "boolean", default: false },
				demo: { type: "boolean", default: false },
				packs: { type: "boolean", default: false },
				help: { type: "boolean", default: false },
			},
		});
		if (values.help) {
			console.log(USE);
			process.exit(0);
		}
		const port = Number(values.port);
		if (!Number.isInteger(port) || port < 0 || port > 65535) throw new Error(`"${values.port}" is not a port`);
		return { ...values, port, gateway: serverName(values.gateway) };
	} catch (error) {
		console.error(`${error.message.split(/\.\s/)[0]}.\n\n${USE}`);
		process.exit(1);
	}
}
