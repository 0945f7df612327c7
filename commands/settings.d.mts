interface Settings {
	port: number;
	"no-open": boolean;
	gateway: string;
	"map-server": string;
	relay: boolean;
	demo: boolean;
	packs: boolean;
}
/** The map server's port where its name brings none. */
export const MAP_PORT: number;
export function readSettings(): Settings;
export declare function serverName(address: string): string;
