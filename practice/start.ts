// The practice server: the gateway and the map server of one small world, on this machine only.

import type { AddressInfo } from "node:net";
import { accountRoutes } from "./gateway/accounts";
import { characterRoutes } from "./gateway/characters";
import { gatewayServer } from "./gateway/server";
import { openPeople } from "./people";

export interface Practice {
	gatewayPort: number;
	close(): Promise<void>;
}

/** `file` keeps accounts and characters between runs. */
export async function startPractice(file: string): Promise<Practice> {
	const kept = openPeople(file);
	const accounts = accountRoutes(kept, () => {});
	const characters = characterRoutes(kept, () => false);
	const gateway = gatewayServer(kept, {
		open: { ...accounts.open, ...characters.open },
		own: { ...accounts.own, ...characters.own },
	});
	await new Promise<void>((done, failed) => {
		gateway.once("error", failed).listen(0, "127.0.0.1", done);
	});
	return {
		gatewayPort: (gateway.address() as AddressInfo).port,
		async close() {
			gateway.closeAllConnections();
			await new Promise((done) => gateway.close(done));
			kept.flush();
		},
	};
}
