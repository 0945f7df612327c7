// Requests to the gateway: JSON over HTTPS, under the session that the log-in gave. Answers to what was asked before
// the last stop never arrive.

import { Era } from "../shell/era";
import type { HttpRequest } from "../shell/gateway-http";
import { jsonOrNothing } from "../shell/json";

export interface GatewayReply {
	success?: unknown;
	message?: string;
	// biome-ignore lint/suspicious/noExplicitAny: each route has its own fields, read by who asks it.
	[field: string]: any;
}

export type OnReply = (reply: GatewayReply) => void;
/** Status 0: no answer; 400: refused; 401: the session counts no longer; 500 and above: the server failed. */
export type OnFailure = (message: string, status: number) => void;

export interface GatewayCall extends HttpRequest {
	/** Drops the request; nobody hears of it again. */
	_hvCancel(): void;
	/** What it asked for is known to be done, so its own answer no longer matters. */
	_hvConfirm(): void;
	_hvConfirmed?: boolean;
}

export const NO_ANSWER_MS = 15_000;
const WATCHDOG_MS = 1000;
const DONE = 4;

export class GatewayRequests {
	readonly backendUrl: string = globalThis.HV_SERVER_CONFIG.api;
	token: string | null = null;
	/** One stretch between two stops. */
	protected readonly stretch = new Era();
	readonly requests = new Set<GatewayCall>();

	get epoch(): number {
		return this.stretch.number;
	}

	addSessionHeader(request: Pick<HttpRequest, "setRequestHeader">): void {
		if (this.token) request.setRequestHeader("X-HV-Session", this.token);
	}

	request(
		path: string,
		data?: object | null,
		success?: OnReply | null,
		failure?: OnFailure | null,
		timeout = NO_ANSWER_MS,
	): GatewayCall {
		const call = (globalThis.HV_HTTP?.create() ?? new XMLHttpRequest()) as HttpRequest as GatewayCall;
		const counts = this.stretch.stamp();
		const started = Date.now();
		let complete = false;
		const end = (): boolean => {
			if (complete) return false;
			complete = true;
			clearTimeout(watchdog);
			this.requests.delete(call);
			return true;
		};
		const answer = (): void => {
			if (end() && counts() && !call._hvConfirmed) this.readReply(path, call, started, success, failure);
		};
		const answerWhenDone = (): void => {
			if (call.readyState === DONE) answer();
		};
		this.requests.add(call);
		call.addEventListener("loadend", answerWhenDone);
		call.addEventListener("readystatechange", answerWhenDone);
		call.addEventListener("error", answer);
		call.addEventListener("timeout", answer);
		call.open("POST", this.backendUrl + path, true);
		call.timeout = timeout;
		const watchdog = setTimeout(() => {
			answer();
			call.abort();
		}, timeout + WATCHDOG_MS);
		call._hvCancel = () => {
			if (end()) call.abort();
		};
		call._hvConfirm = () => {
			call._hvConfirmed = true;
		};
		call.setRequestHeader("Content-Type", "application/json");
		this.addSessionHeader(call);
		call.send(JSON.stringify(data ?? {}));
		return call;
	}

	private readReply(
		route: string,
		{ status, responseText }: HttpRequest,
		started: number,
		success?: OnReply | null,
		failure?: OnFailure | null,
	): void {
		const reply = jsonOrNothing<GatewayReply | null>(responseText);
		if (status >= 200 && status < 300 && reply?.success) {
			success?.(reply);
			return;
		}
		const elapsed = Date.now() - started;
		console.log(`[HV_GAME_HTTP] ${route} status=${status} elapsed=${elapsed}`);
		globalThis.HV_Diagnostics?.record({ event: "network-error", route, status, elapsed });
		failure?.(reply?.message ? String(reply.message) : `Sambungan pelayan gagal (${status}).`, status);
	}

	protected cancelRequests(): void {
		for (const call of [...this.requests])
			try {
				call._hvCancel();
			} catch {}
		this.requests.clear();
	}
}
