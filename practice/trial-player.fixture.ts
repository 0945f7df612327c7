// A player for tests: the client's own codec on a real socket to a real practice server.

import { connect, type Socket } from "node:net";
import { packetCutter } from "../host/packet-cutter";
import type { CharacterRecord } from "../src/data/character-record";
import { packet } from "../src/net/client-packet";
import type { NewCommand } from "../src/net/commands";
import type { ServerEvent } from "../src/net/events";
import { MapSession } from "../src/net/map-session";
import { HV_TCP_DATA } from "../src/net/tables";
import type { Practice } from "./start";

/** Where a practice server is, in this program or in another. */
export type Ports = Pick<Practice, "gatewayPort" | "mapPort">;

export const PASSWORD = "Senja2027";
/**
 * How long `sees` keeps looking before it gives up, in milliseconds.
 */
const PATIENCE_MS = 60_000;

/**
 * Having a body makes the request a POST, so even an empty `{}` counts; without one it is a GET.
 * The fields of the reply are spread after `status`, so a reply with a `status` of its own would
 * win.
 */
export async function ask(practice: Ports, path: string, body?: object, token = "") {
	const reply = await fetch(`http://127.0.0.1:${practice.gatewayPort}${path}`, {
		method: body ? "POST" : "GET",
		headers: { "content-type": "application/json", "X-HV-Session": token },
		...(body ? { body: JSON.stringify(body) } : {}),
	});
	return { status: reply.status, ...(await reply.json()) };
}

/** An account with one character, made on the first call. */
export async function register(practice: Ports, name: string): Promise<{ token: string; character: CharacterRecord }> {
	// Neither this answer nor that of `create_char` is looked at, so a name that is already taken
	// simply goes on to the login.
	await ask(practice, "/api/register", { username: name, password: PASSWORD, email: `${name}@duskmere.test` });
	const { session: token } = await ask(practice, "/api/login", { username: name, password: PASSWORD });
	const stats = { str: 9, int: 1, agi: 9, luk: 1, vit: 5, dex: 5 };
	const wish = { slot: 0, name: `${name}_1`, hairStyle: 1, hairColor: 0, sex: "M", stats };
	await ask(practice, "/api/create_char", wish, token);
	const { characters } = await ask(practice, "/api/chars", {}, token);
	return { token, character: characters[0] };
}

type Seen<T extends ServerEvent["type"]> = Extract<ServerEvent, { type: T }>;

export class TrialPlayer {
	readonly events: ServerEvent[] = [];
	readonly socket: Socket;
	readonly session: MapSession;
	error: unknown;

	constructor(port: number, pass: string, character: CharacterRecord, generation: number) {
		// `connect` returns before the connection stands. Node holds back what is written until
		// then, so the constructor can write its first packet without waiting.
		this.socket = connect({ port, host: "127.0.0.1" });
		const write = (bytes: Uint8Array): boolean => this.socket.write(bytes);
		const control = { accept() {}, catalog() {}, restart() {} };
		this.session = new MapSession(character, generation, (event) => this.events.push(event), write, control);
		const cut = packetCutter(new Map(Object.entries(HV_TCP_DATA.lengths).map(([id, length]) => [Number(id), length!])));
		// An `error` event that nobody listens to would be thrown and end the test run, for
		// instance when the server is cut off in the middle.
		this.socket.on("error", () => {});
		this.socket.on("data", (piece) => {
			// One piece from the socket may hold several packets or part of one, hence the cutter.
			// What decoding throws is kept in `error` for the test to look at, as nobody could
			// catch it out of a socket callback.
			try {
				for (const bytes of cut(piece)) this.session.decode(bytes);
			} catch (error) {
				this.error = error;
			}
		});
		write(packet("WantToConnection", "64s", [pass]));
	}

	static async join(practice: Ports, name: string): Promise<TrialPlayer> {
		const { token, character } = await register(practice, name);
		const entry = await ask(practice, "/api/game/enter-tcp", { char_id: character.char_id }, token);
		const player = new TrialPlayer(practice.mapPort, entry.tcp.handoffId, entry.character, entry.generation);
		// `ready` goes out only after the position has come. Both waits take their event out of
		// `events`, so a test can't wait for these two again.
		await player.sees("position");
		player.does({ type: "ready" });
		await player.sees("skills");
		return player;
	}

	get id(): number {
		return this.session.account;
	}

	does(command: NewCommand): void {
		const bytes = this.session.command({ generation: this.session.generation, ...command } as never);
		// A command for which the session gives no bytes sends nothing.
		if (bytes) this.socket.write(bytes);
	}

	/** The next such event that nobody has waited for yet. */
	async sees<T extends ServerEvent["type"]>(type: T, fits: (event: Seen<T>) => boolean = () => true): Promise<Seen<T>> {
		const until = performance.now() + PATIENCE_MS;
		for (;;) {
			// Searches from the oldest and takes out only the match. Events of other types, or
			// those that don't fit, stay for later calls, so waits may come in another order than
			// the events did.
			const at = this.events.findIndex((event) => event.type === type && fits(event as Seen<T>));
			if (at >= 0) return this.events.splice(at, 1)[0] as Seen<T>;
			// Comes after the search, so what has already arrived is found whatever the time.
			if (performance.now() > until) throw new Error(`${type} was not seen; ${this.events.map((event) => event.type)}`);
			await new Promise((done) => setTimeout(done, 5));
		}
	}
}
