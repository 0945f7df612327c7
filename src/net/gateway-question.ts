// The one way to ask the gateway: JSON over HTTPS, one question, one answer, in time.

import type { HttpRequest } from "../shell/gateway-http";
import { jsonOrNothing } from "../shell/json";
import { gameNetwork } from "./network";

type Body = Record<string, unknown>;

export interface AccountReply {
	/** 0 when no answer came. */
	status: number;
	/** Absent when the answer was no JSON record, or not the one that the question asks for. */
	body?: Body;
}

const NO_ANSWER_MS = 30_000;
/** Beyond the time that the request itself was given. */
const WATCHDOG_MS = 1000;
const DONE = 4;

export const succeeded = ({ status }: AccountReply): boolean => status >= 200 && status <= 299;

/** The gateway's own words for the player, where it has any. */
export function replyMessage({ body }: AccountReply, otherwise: string): string {
	return typeof body?.message === "string" && body.message ? body.message : otherwise;
}

export const noAnswerText = (status: number): string => `Sambungan pelayan gagal (${status}).`;

const isRecord = (value: unknown): value is Body =>
	typeof value === "object" && value !== null && !Array.isArray(value);
const isCount = (value: unknown): boolean => Number.isSafeInteger(value) && (value as number) >= 0;
/** These may come as numbers, as text, or not at all. What else stands there can't always be read as either. */
const READABLE = ["account_id", "char_id", "class", "location"] as const;
const isReadable = (body: Body): boolean =>
	READABLE.every((name) => typeof body[name] !== "object" || body[name] === null);
const isCharacter = (value: unknown): boolean => isRecord(value) && typeof value.name === "string" && isReadable(value);
const isListOf = (value: unknown, fits: (member: unknown) => boolean): boolean =>
	Array.isArray(value) && value.every(fits);

/** What a reply that reports success must hold, so that nobody who reads it has to ask again. */
const EXPECTED = new Map<string, (reply: Body) => boolean>([
	["/api/login", ({ session }) => typeof session === "string" && session !== ""],
	["/api/chars", ({ characters }) => isListOf(characters, (one) => one === null || isCharacter(one))],
	["/api/game/enter-tcp", ({ character, generation }) => isCharacter(character) && isCount(generation)],
	[
		"/api/game/enter",
		({ character, generation, eventStart, sequence }) =>
			isCharacter(character) && [generation, eventStart, sequence].every(isCount),
	],
	[
		"/api/game/events",
		({ events }) => events === undefined || isListOf(events, (one) => isRecord(one) && isCount(one.seq)),
	],
	["/api/game/catalog", ({ catalog }) => isListOf(catalog, isRecord)],
]);

function replyOf(path: string, { status, responseText }: HttpRequest): AccountReply {
	const body = jsonOrNothing(responseText);
	if (!isRecord(body)) return { status };
	const fits = EXPECTED.get(path);
	return fits && succeeded({ status }) && body.success && !(fits(body) && isReadable(body))
		? { status }
		: { status, body };
}

export interface GatewayQuestion {
	method?: "GET" | "POST";
	path: string;
	body?: object;
	/** Whether it is asked under the session that the log-in gave. */
	session: boolean;
	/** Milliseconds. */
	timeout?: number;
}

/** The request is given back so that its owner can hold it until the answer comes. */
export function askGateway(
	{ method = "POST", path, body, session, timeout = NO_ANSWER_MS }: GatewayQuestion,
	answered: (reply: AccountReply) => void,
): HttpRequest {
	const request = globalThis.HV_HTTP?.create() ?? (new XMLHttpRequest() as HttpRequest);
	let over = false;
	const finish = (): void => {
		if (over) return;
		over = true;
		clearTimeout(watchdog);
		answered(replyOf(path, request));
	};
	const finishWhenDone = (): void => {
		if (request.readyState === DONE) finish();
	};
	const watchdog = setTimeout(() => {
		finish();
		request.abort();
	}, timeout + WATCHDOG_MS);
	request.addEventListener("loadend", finishWhenDone);
	request.addEventListener("readystatechange", finishWhenDone);
	request.addEventListener("error", finish);
	request.addEventListener("timeout", finish);
	request.addEventListener("abort", () => {
		over = true;
		clearTimeout(watchdog);
	});
	try {
		request.open(method, globalThis.HV_SERVER_CONFIG.api + path, true);
		request.timeout = timeout;
		if (body) request.setRequestHeader("Content-Type", "application/json");
		if (session) gameNetwork()?.addSessionHeader(request);
		request.send(body && JSON.stringify(body));
	} catch (error) {
		globalThis.HV_Diagnostics?.error(error);
		// Whoever asks gets the request first, then the answer.
		setTimeout(finish);
	}
	return request;
}
