// The map server's socket side: who may come in, and the binary protocol between a client and the world.

import { randomBytes } from "node:crypto";
import { createServer, type Server, type Socket } from "node:net";
import { packetCutter } from "../host/packet-cutter";
import { clientLengths, readClientPacket, serverPacket } from "./packets";
import type { Account, Character } from "./people";
import type { World } from "./world/living-world";
import type { Player, Tell } from "./world/units";

const PASS_LASTS = 30_000;
const GREETING_WITHIN = 10_000;
/** The client ticks every ten seconds; one that has been silent for so long is gone. */
const SILENCE = 60_000;
/** A client that takes in so little of what it is told is let go. */
const UNREAD = 4 << 20;

const WRONG_PASS = 3;
const LOGGED_IN_ELSEWHERE = 2;

interface Pass {
	account: Account;
	character: Character;
}

/** The gateway lets a character in once, for a short while, by a word that nobody can guess. */
export class Gate {
	private readonly passes = new Map<string, Pass & { until: number }>();

	admit(pass: Pass): string {
		const now = performance.now();
		for (const [word, { until }] of this.passes) if (until < now) this.passes.delete(word);
		this.drop(pass.account);
		const word = randomBytes(24).toString("base64url");
		this.passes.set(word, { ...pass, until: now + PASS_LASTS });
		return word;
	}

	open(word: string): Pass | undefined {
		const pass = this.passes.get(word);
		this.passes.delete(word);
		return pass && pass.until >= performance.now() ? pass : undefined;
	}

	/** An account has one pass at most, and none once it has left. */
	drop(account: Account): void {
		for (const [word, pass] of this.passes) if (pass.account === account) this.passes.delete(word);
	}
}

/** An account plays once: whoever was in before is told so and sent home. */
export function takeOut(world: World, account: Account): void {
	const player = world.players.get(account.id);
	if (!player) return;
	world.leave(player);
	player.tell("disconnected", { code: LOGGED_IN_ELSEWHERE });
	player.hangUp();
}

export function mapServer(world: World, gate: Gate): Server {
	function welcome(socket: Socket): void {
		let player: Player | undefined;
		const cut = packetCutter(clientLengths);
		const tell: Tell = (name, values) => {
			if (socket.writable) socket.write(serverPacket(name, values));
			if (socket.writableLength > UNREAD) socket.destroy();
		};
		const hangUp = (): void => {
			socket.end();
			socket.setTimeout(GREETING_WITHIN);
		};

		socket.setNoDelay(true);
		socket.setTimeout(GREETING_WITHIN, () => socket.destroy());
		socket.on("error", () => socket.destroy());
		socket.on("close", () => player && world.leave(player));
		socket.on("data", (piece) => {
			try {
				for (const bytes of cut(piece)) {
					const packet = readClientPacket(bytes);
					if (player) {
						world.answer(player, packet);
						continue;
					}
					const pass = packet.name === "WantToConnection" ? gate.open(packet.values.pass) : undefined;
					if (!pass) {
						tell("refused", { code: WRONG_PASS });
						hangUp();
						return;
					}
					socket.setTimeout(SILENCE);
					takeOut(world, pass.account);
					player = world.enter(pass.account, pass.character, tell, hangUp);
				}
			} catch (error) {
				console.error(`A client of the map server is let go: ${(error as Error).message}`);
				socket.destroy();
			}
		});
	}
	return createServer(welcome);
}
