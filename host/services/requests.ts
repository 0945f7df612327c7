// Carries the client's gateway requests. Each gets exactly one answer, in time, unless the client takes it back.

import { randomUUID } from "node:crypto";
import { rmSync } from "node:fs";
import { writeFile } from "node:fs/promises";
import type { ClientRequest } from "node:http";
import { join } from "node:path";
import { askGateway, type Gateway, LARGEST_REPLY } from "../gateway";
import type { Answer, Service } from "../service";

interface Asked {
	id: number;
	method?: string;
	url?: string;
	headers?: Record<string, string>;
	body?: string;
	binary?: boolean;
	timeout?: number;
	cancel?: boolean;
	release?: boolean;
}

const LONGEST = 90_000;

export function gatewayRequests(gateway: Gateway, replyFolder: string, answer: Answer): Service {
	const running = new Map<number, { request: ClientRequest; timer: NodeJS.Timeout }>();
	const files = new Map<number, string>();

	function finish(id: number, reply: object): void {
		const asked = running.get(id);
		if (!asked) return;
		running.delete(id);
		clearTimeout(asked.timer);
		answer("HV_HTTP", { id, ...reply });
	}

	function release(id: number): void {
		const file = files.get(id);
		files.delete(id);
		if (file) rmSync(file, { force: true });
	}

	function cancel(id: number): void {
		const asked = running.get(id);
		running.delete(id);
		clearTimeout(asked?.timer);
		asked?.request.destroy();
	}

	async function reply(asked: Asked, status: number, headers: object, body: Buffer): Promise<void> {
		if (!asked.binary) return finish(asked.id, { status, headers, body: body.toString("utf8") });
		const name = randomUUID();
		const path = join(replyFolder, name);
		files.set(asked.id, path);
		await writeFile(path, body);
		if (running.has(asked.id)) finish(asked.id, { status, headers, body: "", file: `app:///replies/${name}` });
		// Nobody waits for it any more, and the page may have gone while it was written.
		else {
			files.delete(asked.id);
			rmSync(path, { force: true });
		}
	}

	function send(asked: Asked): void {
		const { id } = asked;
		const timeout = Math.min(Math.max(Number(asked.timeout) || 30_000, 1), LONGEST);
		const lost = (): void => finish(id, { status: 0, headers: {}, body: "" });
		const body = Buffer.from(asked.method === "POST" ? (asked.body ?? "") : "");
		const begin = (): ClientRequest => {
			const headers = { ...asked.headers, "content-length": body.length };
			const isKnown = asked.method === "GET" || asked.method === "POST";
			const request = isKnown && askGateway(gateway, String(asked.url), { method: asked.method, headers });
			if (!request) throw new Error("The client may ask nobody but its gateway.");
			request.on("error", (error: NodeJS.ErrnoException) => {
				const own = running.get(id);
				// The gateway was just closing the line that was kept from the last request. What has an effect is never sent
				// twice: the gateway may have heard of it.
				const mayRepeat = asked.method === "GET" && request.reusedSocket && error.code === "ECONNRESET";
				if (own?.request === request && mayRepeat) own.request = begin();
				else lost();
			});
			request.on("response", (response) => {
				const parts: Buffer[] = [];
				let bytes = 0;
				response.on("data", (part: Buffer) => {
					parts.push(part);
					bytes += part.length;
					if (bytes > LARGEST_REPLY) response.destroy(new Error("The answer is too large."));
				});
				response.on("error", lost);
				response.on("end", () => {
					const headers = Object.fromEntries(
						Object.entries(response.headers).map(([name, value]) => [name, [value].flat().join(", ")]),
					);
					reply(asked, response.statusCode ?? 0, headers, Buffer.concat(parts)).catch(lost);
				});
			});
			return request.end(body);
		};
		const giveUp = (): void => {
			const late = running.get(id)?.request;
			lost();
			late?.destroy();
		};
		running.set(id, { request: begin(), timer: setTimeout(giveUp, timeout) });
	}

	return {
		kind: "__HTTP__:",
		take(text) {
			const asked = JSON.parse(text) as Asked;
			if (asked.cancel) cancel(asked.id);
			else if (asked.release) release(asked.id);
			else {
				try {
					send(asked);
				} catch {
					// A header or an address that can't be sent at all.
					answer("HV_HTTP", { id: asked.id, status: 0, headers: {}, body: "" });
				}
			}
		},
		close() {
			for (const id of [...running.keys()]) cancel(id);
			for (const id of [...files.keys()]) release(id);
		},
	};
}
