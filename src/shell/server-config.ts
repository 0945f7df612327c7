// Where the game's servers are. The one record that every module which speaks to them reads.

/** Set by the build; a host may name another gateway before the bundle runs. */
declare const GATEWAY_HOST: string | undefined;

export interface ServerConfig {
	readonly host: string;
	readonly api: string;
	readonly assets: string;
	readonly tcpPort: number;
	readonly packetVersion: number;
}

export function serverConfig(): ServerConfig {
	const host = globalThis._hvGatewayHost ?? (typeof GATEWAY_HOST === "string" ? GATEWAY_HOST : "localhost");
	const api = `https://${host}`;
	return Object.freeze({ host, api, assets: api, tcpPort: 6511, packetVersion: 20160302 });
}
