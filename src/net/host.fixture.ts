// A host and a world for tests of the network: requests wait until the test answers them, and messages are kept.

import { GameNetwork } from "./game-network";
import type { GatewayCall } from "./gateway-requests";
import type { ServerWorld } from "./listener";

type Listener = (event: { type: string }) => void;

class TestRequest {
	/**
	 * These fields have the names and starting values of a browser request, so the network's code
	 * can drive this class as it would a real one. path, body, aborted and headers are there for
	 * the test to read.
	 */
	readyState = 0;
	status = 0;
	responseText = "";
	timeout = 0;
	path = "";
	// biome-ignore lint/suspicious/noExplicitAny: each route sends its own fields.
	body: any;
	aborted = false;
	readonly headers: Record<string, string> = {};
	private readonly listeners: [type: string, listener: Listener][] = [];

	addEventListener(type: string, listener: Listener): void {
		this.listeners.push([type, listener]);
	}
	open(_method: string, url: string): void {
		// Only the path is kept: the host is dropped, which is why asked() can compare with
		// "/api/" and the route alone.
		this.path = new URL(url).pathname;
	}
	setRequestHeader(name: string, value: string): void {
		this.headers[name] = value;
	}
	send(body?: string): void {
		this.body = body && JSON.parse(body);
	}
	abort(): void {
		// No listener is told of the abort; the flag serves asked(), which passes over no dropped
		// request silently but throws.
		this.aborted = true;
	}

	answer(status: number, reply: object | string = {}): void {
		this.status = status;
		this.responseText = typeof reply === "string" ? reply : JSON.stringify(reply);
		this.readyState = 4;
		// Status, text and readyState 4 are set before anyone is called, because listeners read
		// them from the request. All "readystatechange" listeners run before the "loadend" ones,
		// each group in the order of its registration.
		for (const type of ["readystatechange", "loadend"])
			for (const [wanted, listener] of this.listeners) if (wanted === type) listener({ type });
	}
}

export function hostOnTrial({ tcp = false } = {}) {
	const requests: TestRequest[] = [];
	// biome-ignore lint/suspicious/noExplicitAny: messages of several kinds.
	const messages: any[] = [];
	const seen: [what: string, given: unknown][] = [];
	// see("event") returns the function that stands in for the operation; each call adds a pair
	// such as ["event", given] to seen, so the order across different operations is kept too.
	const see = (what: string) => (given?: unknown) => {
		seen.push([what, given]);
	};
	const world: ServerWorld = {
		receiveServerEvent: see("event"),
		handleServerDisconnect: see("disconnect"),
		showConnectionStatus: see("banner"),
		cancelServerWalkRoute: see("route"),
		rejectQueuedSocialCommand: see("rejected"),
		spawnNotificationPopup: see("popup"),
	};
	// The globals have to be in place before the network is built: GatewayRequests, for one, reads
	// HV_SERVER_CONFIG.api while it is being constructed.
	Object.assign(globalThis, {
		HV_SERVER_CONFIG: { api: "https://gateway.test", tcpPort: 6511 },
		HV_HTTP: {
			create() {
				const request = new TestRequest();
				requests.push(request);
				return request as unknown as GatewayCall;
			},
		},
		NativeAudio: { speak: (message: string) => messages.push(JSON.parse(message.replace("__TCP__:", ""))) },
		GameplayTest: world,
		_hvTcpAvailable: tcp,
	});
	const network = new GameNetwork();
	const link = network.tcp;
	globalThis.HV_GameNetwork = network;
	return {
		network,
		link,
		world,
		seen,
		messages,
		requests,
		/** The last request to the route, which must not have been answered or dropped. */
		asked(path: string): TestRequest {
			// The latest request wins where a route was asked several times, so a repeated
			// question is found and not its answered predecessor.
			const found = requests.findLast((request) => request.path === `/api/${path}`);
			if (!found || found.readyState === 4 || found.aborted) throw new Error(`Nobody waits for ${path}.`);
			return found;
		},
	};
}
