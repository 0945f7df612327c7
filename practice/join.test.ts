/*
 * Three joins on one file race for a world, and an account registered through the first must stay
 * visible while the servers are closed in turn. Each round asks through the server that is closed
 * next, so the last one has to answer with both others gone.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { joinPractice } from "./join";

test("who starts at the same moment shares one world, and takes it over when the first one ends", async () => {
	const folder = mkdtempSync(join(tmpdir(), "join-"));
	const file = join(folder, "people.json");
	const ask = async (port: number, path: string, body?: object) => {
		const asked = body ? { method: "POST", body: JSON.stringify(body) } : {};
		return (await fetch(`http://127.0.0.1:${port}${path}`, asked)).json();
	};
	const all = await Promise.all([joinPractice(file), joinPractice(file), joinPractice(file)]);
	const port = all[0]!.gateway.port;
	expect(all.map(({ gateway }) => gateway.port)).toEqual([port, port, port]);
	const account = { username: "melati", password: "Senja2027", email: "melati@duskmere.test" };
	expect(await ask(port, "/api/register", account)).toMatchObject({ success: true });

	const free = "/api/check_reg?username=melati&email=";
	for (const server of all) {
		// Whoever runs the world now ends first or last: the others always find it again, with everyone in it.
		await vi.waitFor(async () => expect(await ask(server.gateway.port, free)).toMatchObject({ available: false }));
		// The port is read anew in each round, because a join writes it into the same gateway
		// object.
		expect(server.gateway.port).toBe(port);
		await server.close();
	}
	// Once the last server is closed nobody listens there, and fetch itself rejects.
	await expect(ask(port, free)).rejects.toThrow();
	rmSync(folder, { recursive: true });
});
