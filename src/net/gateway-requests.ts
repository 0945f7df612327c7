// The questions of an online session, asked under the token that the log-in gave. Answers to what was asked before the
// last stop never arrive.

import { clock, millisecondsSince } from "../shell/clock";
import { Era } from "../shell/era";
import type { HttpRequest } from "../shell/gateway-http";
import { askGateway, noAnswerText, replyMessage, succeeded } from "./gateway-question";

export interface GatewayReply {
	// biome-ignore lint/suspicious/noExplicitAny: each route has its own fields, checked where replies are read.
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

const NO_ANSWER_MS = 15_000;

export class GatewayRequests {
	readonly backendUrl: string = globalThis.HV_SERVER_CONFIG.api;
	token: string | null = null;
	/** One stretch between two stops. */
	readonly stretch = new Era();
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
		const counts = this.stretch.stamp();
		const started = clock();
		let cancelled = false;
		const call = askGateway({ path, body: data ?? {}, session: true, timeout }, (reply) => {
			this.requests.delete(call);
			if (cancelled || !counts() || call._hvConfirmed) return;
			const { status, body } = reply;
			if (succeeded(reply) && body?.success) {
				success?.(body);
				return;
			}
			const elapsed = millisecondsSince(started);
			console.log(`[HV_GAME_HTTP] ${path} status=${status} elapsed=${elapsed}`);
			globalThis.HV_Diagnostics?.record({ event: "network-error", route: path, status, elapsed });
			failure?.(replyMessage(reply, noAnswerText(status)), status);
		}) as GatewayCall;
		call._hvCancel = () => {
			cancelled = true;
			this.requests.delete(call);
			call.abort();
		};
		call._hvConfirm = () => {
			call._hvConfirmed = true;
		};
		this.requests.add(call);
		return call;
	}

	protected cancelRequests(): void {
		for (const call of [...this.requests])
			try {
				call._hvCancel();
			} catch {}
		this.requests.clear();
	}
}
