// Requests to the gateway. On the phone the host carries them and checks the gateway's certificate; the request object
// is shaped like the platform's own, so that every caller works the same way with either.

import { readBytes } from "../engine/files";
import { clock, millisecondsSince } from "./clock";
import { publish } from "./globals";
import { tellHost } from "./host-channel";

type EventType = "readystatechange" | "load" | "error" | "abort" | "loadend" | "timeout";

/** What the platform's request object and the host's have in common. */
export interface HttpRequest {
	readonly readyState: number;
	readonly status: number;
	readonly responseText: string;
	readonly response: unknown;
	responseType: string;
	timeout: number;
	open(method: string, url: string, async?: boolean): void;
	setRequestHeader(name: string, value: string): void;
	send(body?: string): void;
	abort(): void;
	getResponseHeader(name: string): string | null;
	getAllResponseHeaders(): string;
	addEventListener(type: EventType, listener: (event: { type: string }) => void): void;
	removeEventListener(type: EventType, listener: (event: { type: string }) => void): void;
}

/** The host's answer to one request. */
export interface HttpNativeReply {
	id: number;
	/** 0 or absent when no answer came. */
	status?: number;
	/** Names in lower case. */
	headers?: Record<string, string>;
	body?: string;
	/** Where the host put the body of a binary reply. */
	file?: string;
}

interface RequestEvent {
	type: EventType;
	target: GatewayRequest;
}
type Listener = (event: RequestEvent) => void;

const OPENED = 1;
const DONE = 4;
const DEFAULT_TIMEOUT_MS = 30_000;
const SHORTEST_TIMEOUT_MS = 1000;
const LONGEST_TIMEOUT_MS = 90_000;
/**
 * Compared with the whole rest of the address, so a route with a query string is not traced.
 */
const TRACED_ROUTES = ["/api/game/events", "/api/game/commands"];

/**
 * Holds a request from send until complete or abort. Being in here is what makes a request open:
 * whichever of the two comes first removes it, and the other then does nothing.
 */
const pending = new Map<number, GatewayRequest>();
/**
 * Raised before use, so the first id is 1 and an id of 0 means not sent yet.
 */
let lastId = 0;

const message = (body: object): void => tellHost(`__HTTP__:${JSON.stringify(body)}`);

export class GatewayRequest {
	readyState = 0;
	status = 0;
	responseText = "";
	response: ArrayBuffer | string | null = null;
	responseType = "";
	responseURL = "";
	timeout = DEFAULT_TIMEOUT_MS;
	/**
	 * Without a prototype, so that any header name is an ordinary key. Names keep their case here,
	 * unlike those of the reply.
	 */
	readonly headers: Record<string, string> = Object.create(null);
	readonly listeners = new Map<EventType, Listener[]>();
	method = "";
	url = "";
	id = 0;
	started = 0;
	responseHeaders = new Map<string, string>();
	onreadystatechange?: Listener | null;
	onload?: Listener | null;
	onerror?: Listener | null;
	onabort?: Listener | null;
	onloadend?: Listener | null;
	ontimeout?: Listener | null;

	addEventListener(type: EventType, listener: Listener): void {
		this.listeners.set(type, [...(this.listeners.get(type) ?? []), listener]);
	}

	/**
	 * Takes out every entry of this listener; one added twice is called twice until then.
	 */
	removeEventListener(type: EventType, listener: Listener): void {
		this.listeners.set(
			type,
			(this.listeners.get(type) ?? []).filter((one) => one !== listener),
		);
	}

	/** Requests never block, whatever a third argument says. */
	open(method: string, url: string, _async?: boolean): void {
		const address = String(url);
		// The slash after the gateway's address matters: without it, a longer host name that
		// begins the same way would pass. The check comes before any field is set, so a refused
		// call leaves the request as it was.
		if ((method !== "GET" && method !== "POST") || !address.startsWith(`${globalThis.HV_SERVER_CONFIG.api}/`))
			throw new Error("Alamat gateway tidak sah.");
		this.method = method;
		this.url = address;
		this.readyState = OPENED;
		this.dispatch("readystatechange");
	}

	setRequestHeader(name: string, value: string): void {
		this.headers[name] = String(value);
	}

	send(body?: string): void {
		// The id is never cleared, so one object carries one request; opening it again after the
		// end doesn't allow a second send.
		if (this.readyState !== OPENED || this.id) throw new Error("Permintaan gateway tidak sah.");
		this.id = ++lastId;
		this.started = clock();
		// Entered before the host is told, so that a reply finds the request however soon it
		// comes.
		pending.set(this.id, this);
		this.trace("send");
		// A time-out of 0 becomes 30,000, and others are held between 1000 and 90,000. Whether the
		// reply is binary is read from responseType now, so setting that after send has no effect
		// on the host.
		message({
			id: this.id,
			method: this.method,
			url: this.url,
			headers: this.headers,
			body: body == null ? "" : String(body),
			binary: this.responseType === "arraybuffer",
			timeout: Math.min(LONGEST_TIMEOUT_MS, Math.max(SHORTEST_TIMEOUT_MS, this.timeout || DEFAULT_TIMEOUT_MS)),
		});
	}

	/**
	 * Does nothing before send or after the end. The entry goes first, so a listener that aborts
	 * again, or a reply that comes late, finds nothing to end.
	 */
	abort(): void {
		if (pending.get(this.id) !== this) return;
		this.trace("abort");
		pending.delete(this.id);
		message({ id: this.id, cancel: true });
		this.readyState = 0;
		this.status = 0;
		this.dispatch("abort");
		this.dispatch("loadend");
	}

	getResponseHeader(name: string): string | null {
		return this.responseHeaders.get(String(name).toLowerCase()) ?? null;
	}

	getAllResponseHeaders(): string {
		return Array.from(this.responseHeaders, ([name, value]) => `${name}: ${value}`).join("\r\n");
	}

	/**
	 * Ends the request once. All fields are filled before the first event, so listeners see the
	 * finished reply. Any status other than 0 counts as an answer: 404 gives load, 0 gives error,
	 * and loadend follows either.
	 */
	complete(reply: Partial<HttpNativeReply>, bytes?: ArrayBuffer): void {
		if (pending.get(this.id) !== this) return;
		pending.delete(this.id);
		this.status = reply.status ?? 0;
		this.responseHeaders = new Map(Object.entries(reply.headers ?? {}));
		this.responseURL = this.url;
		this.responseText = reply.body ?? "";
		this.response = bytes ?? this.responseText;
		this.readyState = DONE;
		this.dispatch("readystatechange");
		this.dispatch(this.status ? "load" : "error");
		this.dispatch("loadend");
	}

	trace(stage: string, status?: number): void {
		const route = this.url.slice(globalThis.HV_SERVER_CONFIG.api.length);
		if (!TRACED_ROUTES.includes(route)) return;
		const result = status === undefined ? "" : ` status=${status}`;
		console.log(
			`[HV_HTTP_TRACE] id=${this.id} route=${route} stage=${stage} elapsed=${millisecondsSince(this.started)}${result}`,
		);
	}

	private dispatch(type: EventType): void {
		const event: RequestEvent = { type, target: this };
		// The handler set as a property runs before the added listeners, whichever was set first.
		this[`on${type}`]?.(event);
		// The list is replaced, never changed, so listeners that come or go now count from the next event on.
		for (const listener of this.listeners.get(type) ?? []) listener(event);
	}
}

/**
 * Takes a reply to its request. A text reply completes at once; one with a file waits for its
 * bytes. A reply without a pending request, for instance after an abort, is dropped, but its file
 * is still released.
 */
async function receive(reply: HttpNativeReply): Promise<void> {
	const request = pending.get(reply.id);
	const release = (): void => message({ id: reply.id, release: true });
	if (!request) {
		if (reply.file) release();
		return;
	}
	request.trace("js-received", reply.status ?? 0);
	if (!reply.file) {
		request.complete(reply);
		return;
	}
	let bytes: ArrayBuffer | undefined;
	try {
		bytes = await readBytes(reply.file);
	} catch {}
	// Released whether or not the read worked, and before complete, which looks again whether the
	// request is still pending, since it may have been aborted during the wait.
	release();
	if (bytes) request.complete(reply, bytes);
	else request.complete({ status: 0 });
}

/**
 * The choice is made anew for each request, by the flag as it stands then.
 */
export const gatewayHttp = {
	create: (): HttpRequest =>
		globalThis._hvHttpAvailable
			? (new GatewayRequest() as unknown as HttpRequest)
			: (new XMLHttpRequest() as unknown as HttpRequest),
	onNative(reply: HttpNativeReply): void {
		// Returns without waiting for a reply file to be read.
		void receive(reply);
	},
};

export function installGatewayHttp(): void {
	publish("HV_HTTP", gatewayHttp);
}
