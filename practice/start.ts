// The practice server: the gateway and the map server of one small world, on this machine only.

import type { AddressInfo, Server } from "node:net";
import { accountRoutes } from "./gateway/accounts";
import { characterRoutes } from "./gateway/characters";
import { playRoutes } from "./gateway/play";
import { relayRoutes } from "./gateway/relay";
import { gatewayServer, type Routes } from "./gateway/server";
import { Gate, mapServer, takeOut } from "./map-server";
import { openPeople } from "./people";
import { meadow } from "./world/meadow";
import { describedWorld, groundOf } from "./world/place";
import { type Setting, World } from "./world/world";

export interface Practice {
	gatewayPort: number;
	mapPort: number;
	world: World;
	close(): Promise<void>;
}

const BEAT = 50;

async function listen(server: Server): Promise<number> {
	await new Promise<void>((done, failed) => {
		server.once("error", failed).listen(0, "127.0.0.1", done);
	});
	return (server.address() as AddressInfo).port;
}

/** `file` keeps accounts and characters between runs. Tests bring a world of their own. */
export async function startPractice(file: string, setting: Partial<Setting> = {}): Promise<Practice> {
	const kept = openPeople(file);
	const world = new World({
		maps: describedWorld() ?? meadow,
		ground: groundOf,
		clock: Date.now,
		chance: Math.random,
		keep: kept.save,
		...setting,
	});
	const gate = new Gate();
	const routes: Routes[] = [
		accountRoutes(kept, (account) => takeOut(world, account)),
		// A client that has not asked for the map plays by its own rules.
		characterRoutes(kept, (character) =>
			[...world.players.values()].some((player) => player.present && player.character === character),
		),
		playRoutes(world, gate),
		relayRoutes(world),
	];
	const gateway = gatewayServer(kept, {
		open: Object.assign({}, ...routes.map(({ open }) => open)),
		own: Object.assign({}, ...routes.map(({ own }) => own)),
	});
	const maps = mapServer(world, gate);
	const beat = setInterval(() => world.tick(), BEAT);
	return {
		gatewayPort: await listen(gateway),
		mapPort: await listen(maps),
		world,
		async close() {
			clearInterval(beat);
			for (const player of [...world.players.values()]) {
				world.leave(player);
				player.hangUp();
			}
			gateway.closeAllConnections();
			await Promise.all([gateway, maps].map((server) => new Promise((done) => server.close(done))));
			kept.flush();
		},
	};
}
