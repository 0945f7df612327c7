// The host's server: the page, the packaged files, and the line that carries the client's messages. It listens on this
// machine only and talks to no page but its own.

import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { createServer } from "node:http";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type WebSocket, WebSocketServer } from "ws";
import { BEING_MADE } from "../content/output";
import { isAlwaysPackaged } from "../src/shell/content-pack";
import { DIST, ROOT } from "./build";
import { inside, serveFile } from "./files";
import type { Gateway } from "./gateway";
import { isLocked } from "./lock.mjs";
import type { Answer, Service } from "./service";
import { filesBeingMade } from "./services/being-made";
import { type MapServer, mapLink } from "./services/map-link";
import { packStore } from "./services/packs";
import { servePicture } from "./services/pictures";
import { preferences } from "./services/preferences";
import { reports } from "./services/reports";
import { gatewayRequests } from "./services/requests";
import { isWelcome, ownAddresses } from "./visitors";

const PAGE = join(ROOT, "host/page");
/** Under this address the page finds the pictures of the gateway. */
const GATEWAY_FILES = "/gateway/";
/** And under this one what was installed from packs. */
const INSTALLED_FILES = "/content/";

interface HostSettings {
	/** The folder into which the client was built, if not the usual one. */
	client?: string;
	port: number;
	gateway: Gateway;
	/** The only machine to which the page may have a socket. Without it the client plays through the gateway. */
	mapServer?: MapServer;
	/** Where preferences and reports are kept between runs. */
	kept: string;
	/** Play without any server. */
	demo?: boolean;
	/** Install content packs. The app then lacks the folders that its starter packs bring. */
	packs?: { starterFolders: readonly string[] };
}

export interface Host {
	address: string;
	close(): Promise<void>;
}

export async function startHost({ client = DIST, ...settings }: HostSettings): Promise<Host> {
	const preferred = preferences(join(settings.kept, "preferences.json"));
	// A damaged file is told of now, not when the page asks for it.
	preferred.all();
	const store = settings.packs && packStore(join(settings.kept, "packs"), settings.gateway);
	const isInPack = (path: string): boolean =>
		!isAlwaysPackaged(path) && Boolean(settings.packs?.starterFolders.some((folder) => path.startsWith(folder)));
	const replies = mkdtempSync(join(tmpdir(), "duskmere-"));
	const folders: Record<string, string> = { assets: join(ROOT, "assets"), replies };

	/** What the client finds in place when it starts. */
	const injected = (): object => ({
		_hvHttpAvailable: true,
		_hvTcpAvailable: Boolean(settings.mapServer),
		_hvGatewayHost: settings.gateway.name,
		_androidPrefs: preferred.all(),
		...(settings.demo ? { _hvDemo: true } : {}),
		...(isLocked(BEING_MADE) ? { _hvBeingMade: true } : {}),
		...store?.installed(),
	});

	const openingPage = (): string => {
		const state = JSON.stringify(injected()).replaceAll("<", "\\u003c");
		const page = readFileSync(join(PAGE, "index.html"), "utf8");
		return page.replace(/(id="host-state">)\{\}/, (_, tag) => tag + state);
	};

	const server = createServer((request, response) => {
		response.setHeader("x-content-type-options", "nosniff");
		response.setHeader("cross-origin-resource-policy", "same-origin");
		response.setHeader("content-security-policy", "frame-ancestors 'none'");
		if (!isWelcome(server, request)) return void response.writeHead(403).end();
		if (request.method !== "GET" && request.method !== "HEAD") return void response.writeHead(405).end();
		const path = request.url!.split("?")[0]!;
		if (path === "/") {
			const type = { "content-type": "text/html; charset=utf-8", "cache-control": "no-store" };
			try {
				const page = openingPage();
				response.writeHead(200, type).end(page);
			} catch (error) {
				console.error((error as Error).message);
				response.writeHead(500, type).end("Duskmere can't start here; its program says why.");
			}
			return;
		}
		if (path.startsWith(GATEWAY_FILES)) {
			servePicture(settings.gateway, request.url!.slice(GATEWAY_FILES.length), response);
			return;
		}
		if (store && path.startsWith(INSTALLED_FILES)) {
			void serveFile(store.find(path.slice(INSTALLED_FILES.length)), request, response);
			return;
		}
		const [, folder, name] = /^\/([a-z]+)\/(.+)$/.exec(path) ?? [];
		const file = folder
			? Object.hasOwn(folders, folder) && !isInPack(path.slice(1)) && inside(folders[folder]!, name!)
			: inside(path === "/page.css" ? PAGE : client, path);
		void serveFile(file || undefined, request, response);
	});

	const line = new WebSocketServer({ noServer: true, maxPayload: 16 << 20 });
	server.on("upgrade", (request, socket, head) => {
		// Whoever is refused may have hung up already.
		socket.on("error", () => socket.destroy());
		if (request.url !== "/channel" || !request.headers.origin || !isWelcome(server, request)) {
			socket.end("HTTP/1.1 403 Forbidden\r\n\r\n");
			return;
		}
		line.handleUpgrade(request, socket, head, carry);
	});

	/** One page's messages go to the service of their kind, its answers back. */
	function carry(page: WebSocket): void {
		const answer: Answer = (owner, reply) => {
			if (page.readyState === page.OPEN) page.send(JSON.stringify({ owner, reply }));
		};
		const services: Service[] = [
			gatewayRequests(settings.gateway, replies, answer),
			...(settings.mapServer ? [mapLink(settings.mapServer, answer)] : []),
			preferred.service,
			...(store ? [store.service(answer)] : []),
			reports(join(settings.kept, "reports.log"), answer),
			filesBeingMade(ROOT, BEING_MADE, answer),
		];
		page.on("message", (data) => {
			const message = String(data);
			const service = services.find(({ kind }) => message.startsWith(kind));
			try {
				service?.take(message.slice(service.kind.length));
			} catch (error) {
				console.error(`A message of the page could not be handled: ${(error as Error).message}`);
			}
		});
		page.on("error", () => page.terminate());
		page.on("close", () => {
			for (const service of services) service.close?.();
		});
	}

	await new Promise<void>((done, failed) => {
		server.once("error", failed).listen(settings.port, "127.0.0.1", done);
	});
	return {
		address: `http://${ownAddresses(server)[0]}/`,
		async close() {
			store?.close();
			for (const page of line.clients) page.close(1001);
			server.closeAllConnections();
			await new Promise((done) => server.close(done));
			await preferred.close();
			rmSync(replies, { recursive: true, force: true });
		},
	};
}
