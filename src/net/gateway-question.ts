// One question about an account or a character to the gateway, and its one answer. Unlike the requests of a map
// session it outlives the session's end.

import type { HttpRequest } from "../shell/gateway-http";
import { jsonOrNothing } from "../shell/json";

export interface AccountReply {
	/** 0 when no answer came. */
	status: number;
	/** Absent when the answer was no JSON record. */
	body?: Record<string, unknown>;
}

export const succeeded = ({ status }: AccountReply): boolean => status >= 200 && status <= 299;

/** The gateway's own words for the player, where it has any. */
export function messageOf({ body }: AccountReply, otherwise: string): string {
	return typeof body?.message === "string" && body.message ? body.message : otherwise;
}

/** The request is given back so that its owner can hold it until the answer comes. */
export function askGateway(
	question: { method?: "GET" | "POST"; path: string; body?: object; session: boolean; timeout?: number },
	answered: (reply: AccountReply) => void,
): HttpRequest {
	const { method = "POST", path, body, session, timeout } = question;
	const request = globalThis.HV_HTTP?.create() ?? (new XMLHttpRequest() as HttpRequest);
	let over = false;
	const finish = (status: number, text: string): void => {
		if (over) return;
		over = true;
		const value = jsonOrNothing<Record<string, unknown>>(text);
		answered({ status, ...(value && typeof value === "object" && !Array.isArray(value) ? { body: value } : {}) });
	};
	const ended = (): void => finish(request.status, request.responseText);
	request.addEventListener("loadend", ended);
	request.addEventListener("readystatechange", () => {
		if (request.readyState === 4) ended();
	});
	try {
		request.open(method, globalThis.HV_SERVER_CONFIG.api + path, true);
		if (timeout) request.timeout = timeout;
		if (body) request.setRequestHeader("Content-Type", "application/json");
		if (session) globalThis.HV_GameNetwork?.addSessionHeader(request);
		request.send(body && JSON.stringify(body));
	} catch (error) {
		globalThis.HV_Diagnostics?.error(error);
		finish(0, "");
	}
	return request;
}
