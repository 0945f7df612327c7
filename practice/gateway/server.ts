// The gateway's HTTP side: JSON in, JSON out. Whoever asks for anything but an account must hold a session.

import { createServer, type IncomingMessage, type Server } from "node:http";
import { inside, serveFile } from "../../host/files";
import type { KeptFile } from "../../host/kept-file";
import { isWelcome } from "../../host/visitors";
import type { Account, People } from "../people";
import { ARCHIVES } from "./content";
import { hashToken } from "./passwords";
import { Refusal } from "./refusal";

interface Call {
	/** Values of the body, or of the address where there is no body. Nothing about them is certain. */
	given: Record<string, unknown>;
	token: string;
}

export interface OwnCall extends Call {
	account: Account;
}

type Answer = object | undefined | Promise<object | undefined>;

/** "GET /api/…" to what answers it. */
export interface Routes {
	open: Record<string, (call: Call) => Answer>;
	/** These see only calls with a session. */
	own: Record<string, (call: OwnCall) => Answer>;
}

const LONGEST_BODY = 256 << 10;
const SESSION_LASTS = 24 * 3600_000;
/** Longer than clients keep a line that nobody uses: a request on one that is just being closed gets no answer. */
export const LINE_KEPT_MS = 75_000;

async function readBody(request: IncomingMessage): Promise<Record<string, unknown>> {
	const parts: Buffer[] = [];
	let length = 0;
	try {
		for await (const part of request) {
			length += part.length;
			if (length > LONGEST_BODY) throw new Refusal("Permintaan terlalu besar.", 413);
			parts.push(part);
		}
	} catch (error) {
		// Whoever hangs up in the middle has asked for nothing.
		throw error instanceof Refusal ? error : new Refusal("Permintaan tidak lengkap.");
	}
	try {
		const body: unknown = JSON.parse(Buffer.concat(parts).toString("utf8") || "{}");
		if (typeof body === "object" && body && !Array.isArray(body)) return body as Record<string, unknown>;
	} catch {}
	throw new Refusal("Permintaan tidak sah.");
}

function accountOf(people: People, token: string): Account | undefined {
	if (!token) return undefined;
	const hash = hashToken(token);
	const session = people.sessions.find((held) => held.hash === hash);
	if (!session || Date.now() - session.used > SESSION_LASTS) return undefined;
	session.used = Date.now();
	return people.accounts.find(({ id }) => id === session.account);
}

export function gatewayServer(kept: KeptFile<People>, { open, own }: Routes): Server {
	const openRoutes = new Map(Object.entries(open));
	const ownRoutes = new Map(Object.entries(own));

	async function answer(request: IncomingMessage): Promise<object | undefined> {
		const path = request.url ?? "/";
		if (!URL.canParse(path, "http://gateway")) throw new Refusal("Laluan tidak wujud.", 404);
		const address = new URL(path, "http://gateway");
		const name = `${request.method} ${address.pathname}`;
		const given = request.method === "POST" ? await readBody(request) : Object.fromEntries(address.searchParams);
		const token = String(request.headers["x-hv-session"] ?? "");
		const answerOpen = openRoutes.get(name);
		if (answerOpen) return answerOpen({ given, token });
		const answerOwn = ownRoutes.get(name);
		if (!answerOwn) throw new Refusal("Laluan tidak wujud.", 404);
		const account = accountOf(kept.value, token);
		if (!account) throw new Refusal("Sesi tamat. Login semula.", 401);
		return answerOwn({ given, token, account });
	}

	const server = createServer({ keepAliveTimeout: LINE_KEPT_MS }, async (request, response) => {
		// The client asks through its host. A web page that finds its way here has no business with the players.
		if (!isWelcome(server, request)) return void response.writeHead(403).end();
		const [, archive] = /^\/content\/(.+)$/.exec(request.url ?? "") ?? [];
		if (archive) return serveFile(inside(ARCHIVES, archive), request, response);
		let status = 200;
		let reply: object;
		try {
			reply = { success: true, ...(await answer(request)) };
		} catch (error) {
			const refusal = error instanceof Refusal ? error : new Refusal("Ralat pelayan.", 500);
			if (refusal !== error) console.error("The gateway failed:", error);
			status = refusal.status;
			reply = { success: false, message: refusal.message };
		}
		const text = JSON.stringify(reply);
		response
			.writeHead(status, { "content-type": "application/json", "content-length": Buffer.byteLength(text) })
			.end(text);
	});
	return server;
}
