// The practice server: the gateway and the map server of one small world, on this machine only.

import type { AddressInfo, Server } from "node:net";
import { entryOf } from "../src/shell/entry-of";
import { accountRoutes } from "./gateway/accounts";
import { characterRoutes } from "./gateway/characters";
import { contentRoutes } from "./gateway/content";
import { playRoutes } from "./gateway/play";
import { relayRoutes } from "./gateway/relay";
import { gatewayServer, type Routes } from "./gateway/server";
import { Gate, mapServer, takeOut } from "./map-server";
import { type Account, openPeople } from "./people";
import { withArena } from "./world/arena";
import { type Feature, features } from "./world/features";
import { type Setting, World } from "./world/living-world";
import { meadow } from "./world/meadow";
import { describedWorld, groundOf, writtenWords } from "./world/place";

export interface Practice {
	gatewayPort: number;
	mapPort: number;
	world: World;
	close(): Promise<void>;
}

const BEAT = 50;
const CANT_KEEP = "Pelayan tidak dapat menyimpan sekarang. Apa yang berlaku mulai sekarang boleh hilang.";
const KEEPS = "Pelayan sudah menyimpan semuanya. Tiada apa yang hilang.";

/** Takes another port where the wanted one isn't free. */
async function listen(server: Server, wanted = 0): Promise<number> {
	const tryPort = (port: number): Promise<void> =>
		new Promise((done, failed) => {
			server.once("error", failed).listen(port, "127.0.0.1", () => {
				server.off("error", failed);
				done();
			});
		});
	await tryPort(wanted).catch(() => tryPort(0));
	return (server.address() as AddressInfo).port;
}

/**
 * `file` keeps accounts and characters between runs. Tests bring a world of their own. Who takes a world over says where
 * it was found until now.
 */
export async function startPractice(
	file: string,
	setting: Partial<Setting> = {},
	last?: Pick<Practice, "gatewayPort" | "mapPort">,
): Promise<Practice> {
	let isKept = true;
	const kept = openPeople(file, (works) => {
		isKept = works;
		for (const player of world.players.values()) player.tell("broadcast", { text: works ? KEEPS : CANT_KEEP });
	});
	/** Who comes while nothing can be written hears of it, too. */
	const warning: Feature = {
		arrives: (_, player) => void (isKept || player.tell("broadcast", { text: CANT_KEEP })),
	};
	const faults = new Set<string>();
	const ownSetting: Setting = {
		people: kept.value,
		maps: withArena(describedWorld() ?? meadow),
		words: writtenWords(),
		ground: groundOf,
		clock: () => performance.now(),
		date: Date.now,
		chance: Math.random,
		keep: kept.save,
		stumbles(error) {
			const { stack = "" } = error as Error;
			// One that comes with every beat is told once.
			if (!faults.has(stack)) console.error("The world stumbles:", error);
			faults.add(stack);
		},
		...setting,
	};
	const world = new World(ownSetting, [...features, warning]);
	const gate = new Gate();
	const sendHome = (account: Account): void => {
		gate.drop(account);
		takeOut(world, account);
	};
	const routes: Routes[] = [
		accountRoutes(kept, sendHome),
		characterRoutes(kept, {
			// A client that has not asked for the map plays by its own rules.
			isPlaying: (character) =>
				[...world.players.values()].some((player) => player.present && player.character === character),
			isPlace: ({ map, x, y }) => {
				const place = entryOf(world.setting.maps, map);
				return place !== undefined && x < place.width && y < place.height;
			},
			forget(account, character) {
				const player = world.players.get(account.id);
				if (!player || player.character === character) sendHome(account);
				world.forget(character);
			},
		}),
		playRoutes(world, gate),
		relayRoutes(world),
		contentRoutes,
	];
	const gateway = gatewayServer(kept, {
		open: Object.assign({}, ...routes.map(({ open }) => open)),
		own: Object.assign({}, ...routes.map(({ own }) => own)),
	});
	const maps = mapServer(world, gate);
	const beat = setInterval(() => world.tick(), BEAT);
	return {
		gatewayPort: await listen(gateway, last?.gatewayPort),
		mapPort: await listen(maps, last?.mapPort),
		world,
		async close() {
			clearInterval(beat);
			const ends = [new Promise((done) => maps.close(done))];
			for (const player of [...world.players.values()]) {
				world.leave(player);
				player.hangUp();
			}
			// As soon as no gateway listens here, another program may take over what is in the file.
			await kept.close();
			ends.push(new Promise((done) => gateway.close(done)));
			gateway.closeAllConnections();
			await Promise.all(ends);
		},
	};
}
