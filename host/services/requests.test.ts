import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { createServer, type RequestListener } from "node:http";
import { createServer as createSafeServer } from "node:https";
import type { AddressInfo, Server } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Service } from "../service";
import { gatewayRequests } from "./requests";

/** Signed by itself, for nobody but this test. */
const KEY = `-----BEGIN PRIVATE KEY-----
MIGHAgEAMBMGByqGSM49AgEGCCqGSM49AwEHBG0wawIBAQQgCrQ+YOzTNtmxPWde
B8M3+lCPBPGvtULCeHs+1g9lJamhRANCAAS9R6zBWgPKf5BRkLQuESpj+HPJAcUF
4IC1xBjVwdmBH5nF2+Q339IWYrUAa7ELRXzg7+W8Qiad+IDTBzULT/gV
-----END PRIVATE KEY-----`;
const CERTIFICATE = `-----BEGIN CERTIFICATE-----
MIIBlTCCATugAwIBAgIUOYIfjWRUIfJE5TUeGMJCgV1a8UswCgYIKoZIzj0EAwIw
FDESMBAGA1UEAwwJbG9jYWxob3N0MCAXDTI3MDEwMTAzMTQzMloYDzIxMjYxMjA4
MDMxNDMyWjAUMRIwEAYDVQQDDAlsb2NhbGhvc3QwWTATBgcqhkjOPQIBBggqhkjO
PQMBBwNCAAS9R6zBWgPKf5BRkLQuESpj+HPJAcUF4IC1xBjVwdmBH5nF2+Q339IW
YrUAa7ELRXzg7+W8Qiad+IDTBzULT/gVo2kwZzAdBgNVHQ4EFgQULu5luRBvTjBT
5TRMP3xX2mI2YX4wHwYDVR0jBBgwFoAULu5luRBvTjBT5TRMP3xX2mI2YX4wDwYD
VR0TAQH/BAUwAwEB/zAUBgNVHREEDTALgglsb2NhbGhvc3QwCgYIKoZIzj0EAwID
SAAwRQIgD4bywX1XQtZZvGN23qiGra+CgHzOoOmkWhnN+EEVlu8CIQCTHpbSPD/g
xoKumlvQ7muSNIFWCELcKmLJOnq6UApyDQ==
-----END CERTIFICATE-----`;

interface Reply {
	id: number;
	status: number;
	headers: Record<string, string>;
	body: string;
	file?: string;
}

let folder: string;
let replies: Reply[];
let server: Server;
let service: Service;

async function serve(answer: RequestListener): Promise<void> {
	server = createServer(answer);
	await new Promise<void>((done) => server.listen(0, "127.0.0.1", done));
	open("play.test", (server.address() as AddressInfo).port);
}
const open = (name: string, port?: number): void => {
	service = gatewayRequests({ name, port }, folder, (_, reply) => replies.push(reply as Reply));
};
const ask = (fields: object): void =>
	service.take(JSON.stringify({ method: "GET", headers: {}, body: "", binary: false, timeout: 60_000, ...fields }));
const answered = (count = 1): Promise<void> => vi.waitFor(() => expect(replies).toHaveLength(count));

beforeEach(() => {
	replies = [];
	folder = mkdtempSync(join(tmpdir(), "replies-"));
});
afterEach(() => {
	service.close?.();
	server?.close();
	rmSync(folder, { recursive: true });
});

test("carries a request to the gateway of this machine and its answer back", async () => {
	await serve(async (request, response) => {
		let body = "";
		for await (const part of request) body += part;
		response.setHeader("X-Seen", [`${request.method} ${request.url}`, String(request.headers["x-hv-session"])]);
		response.writeHead(404).end(`${body} é`);
	});
	const headers = { "X-HV-Session": "token" };
	ask({ id: 1, method: "POST", url: "https://play.test/api/chars?a=1", headers, body: "{}" });
	await answered();
	expect(replies[0]).toMatchObject({
		id: 1,
		status: 404,
		body: "{} é",
		headers: { "x-seen": "POST /api/chars?a=1, token" },
	});
});

test("writes a binary answer to a file, and deletes it when the client has read it", async () => {
	const bytes = Buffer.from([0, 255, 128, 10]);
	await serve((_, response) => response.end(bytes));
	ask({ id: 7, url: "https://play.test/hv_maps/a.gat", binary: true });
	await answered();
	const file = join(folder, replies[0]!.file!.replace("app:///replies/", ""));
	expect(readFileSync(file)).toEqual(bytes);
	service.take(JSON.stringify({ id: 7, release: true }));
	expect(existsSync(file)).toBe(false);
});

test("gives one answer, whatever the gateway does", async () => {
	await serve((request, response) => {
		if (request.url === "/late") setTimeout(() => response.end("too late"), 150);
		if (request.url === "/half")
			response.writeHead(200, { "content-length": 100 }).write("half", () => response.destroy());
		if (request.url === "/never") response.writeHead(200).write("…");
	});
	ask({ id: 1, url: "https://play.test/late", timeout: 50 });
	ask({ id: 2, url: "https://play.test/half" });
	ask({ id: 3, url: "https://play.test/never", timeout: 50, binary: true });
	ask({ id: 4, url: "https://elsewhere.test/" });
	ask({ id: 5, url: "https://play.test/", method: "DELETE" });
	ask({ id: 6, url: "https://play.test/late", headers: { "bad\nheader": "x" } });
	ask({ id: 8, url: "https://play.test/late" });
	service.take(JSON.stringify({ id: 8, cancel: true }));
	await answered(6);
	await new Promise((done) => setTimeout(done, 200));
	expect(replies.map(({ id, status }) => [id, status]).sort()).toEqual([1, 2, 3, 4, 5, 6].map((id) => [id, 0]));
	expect(readdirSync(folder)).toEqual([]);
});

test("takes no endless answer", async () => {
	await serve((_, response) => {
		const part = Buffer.alloc(4 << 20);
		const more = (): void => {
			while (!response.destroyed && response.write(part));
		};
		response.on("drain", more);
		more();
	});
	ask({ id: 1, url: "https://play.test/endless", binary: true });
	await vi.waitFor(() => expect(replies).toMatchObject([{ id: 1, status: 0 }]));
});

test.each([
	["GET", 200, 2],
	["POST", 0, 1],
])("a gateway that closes the line kept from the last request: %s", async (method, status, asked) => {
	const lines = new Set<object>();
	const heard = vi.fn();
	await serve((request, response) => {
		if (lines.size) heard();
		if (lines.has(request.socket)) request.socket.destroy();
		else response.end("ok");
		lines.add(request.socket);
	});
	for (const id of [1, 2]) {
		ask({ id, method, url: "https://play.test/api/chars" });
		await answered(id);
	}
	expect(replies[1]!.status).toBe(status);
	expect(heard).toHaveBeenCalledTimes(asked);
});

test("asks nothing of a gateway that can't prove its name", async () => {
	const heard = vi.fn();
	server = createSafeServer({ key: KEY, cert: CERTIFICATE }, heard);
	await new Promise<void>((done) => server.listen(0, "127.0.0.1", done));
	const name = `localhost:${(server.address() as AddressInfo).port}`;
	open(name);
	ask({ id: 1, url: `https://${name}/api/login` });
	await answered();
	expect(replies[0]!.status).toBe(0);
	expect(heard).not.toHaveBeenCalled();
});
