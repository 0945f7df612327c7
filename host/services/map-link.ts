// The socket to the map server. The client hands over a pass from the gateway and gets whole packets back; keeping the
// link awake, cutting the stream and noticing a dead server happen here.

import { connect, type Socket } from "node:net";
import packets from "../../src/data/made/packets";
import { packetCutter } from "../packet-cutter";
import type { Answer, Service } from "../service";

export interface MapServer {
	host: string;
	port: number;
}

/** To the first contact, and from tick to tick. */
const CONNECT_MS = 10_000;
export const TICK_MS = 10_000;
/** Ticks are answered. With so many and not one whole packet since, the server is gone or its last length was a lie. */
const UNANSWERED_TICKS = 4;

interface Asked {
	id: number;
	action: "connect" | "send" | "ack" | "close";
	handoffId?: string;
	lengths?: Record<string, number>;
	tickId?: number;
	data?: string;
	batch?: number;
}

const UNREACHABLE = "Pelayan map tidak dapat dihubungi.";
const SILENT = "Pelayan map tidak menjawab. Login semula.";
const GARBLED = "Data pelayan map tidak sah. Login semula.";

/** What goes to the page at once; the rest waits for its word that this much is handled. */
const BATCH_BYTES = 256 << 10;
/** With this much waiting, the server has to wait too. */
const WAITING_BYTES = 2 << 20;

const { id: GREETING, length: GREETING_LENGTH } = (
	packets as { commandPackets: Record<string, { id: number; length: number }> }
).commandPackets.parse_WantToConnection!;

function greeting(pass: string): Buffer {
	const packet = Buffer.alloc(GREETING_LENGTH);
	packet.writeUInt16LE(GREETING);
	packet.write(pass, 2, "utf8");
	return packet;
}

class Link {
	private readonly socket: Socket;
	private readonly cut: (piece: Buffer) => Iterable<Buffer>;
	private readonly waiting: Buffer[] = [];
	private waitingBytes = 0;
	private batch = 0;
	private unhandled = false;
	private reached = false;
	private over = false;
	private unanswered = 0;
	private readonly tick: NodeJS.Timeout;

	constructor(
		private readonly asked: Asked,
		server: MapServer,
		private readonly tell: (reply: object) => void,
	) {
		this.cut = packetCutter(new Map(Object.entries(asked.lengths ?? {}).map(([id, length]) => [Number(id), length])));
		const started = performance.now();
		this.tick = setInterval(() => this.sendTick(performance.now() - started), TICK_MS);
		this.socket = connect(server);
		this.socket.setNoDelay(true);
		this.socket.setTimeout(CONNECT_MS, () => this.fail(UNREACHABLE));
		this.socket.on("connect", () => {
			this.reached = true;
			this.socket.setTimeout(0);
			this.socket.write(greeting(String(asked.handoffId)));
			this.tell({ type: "connected" });
		});
		this.socket.on("data", (piece) => this.take(piece));
		this.socket.on("error", () => this.fail(this.reached ? undefined : UNREACHABLE));
		this.socket.on("close", () => this.fail());
	}

	send(data: string): void {
		if (!this.over) this.socket.write(Buffer.from(data, "base64"));
	}

	acknowledge(batch: number | undefined): void {
		if (batch !== this.batch) return;
		this.unhandled = false;
		this.deliver();
	}

	/** The client has let go: what it said last still goes out. */
	close(): void {
		this.over = true;
		clearInterval(this.tick);
		this.socket.destroySoon();
	}

	private sendTick(time: number): void {
		if (this.socket.connecting) return;
		if (!this.socket.isPaused()) this.unanswered += 1;
		if (this.unanswered > UNANSWERED_TICKS) {
			this.fail(SILENT);
			return;
		}
		const packet = Buffer.alloc(6);
		packet.writeUInt16LE(this.asked.tickId ?? 0);
		packet.writeUInt32LE(time >>> 0, 2);
		this.socket.write(packet);
	}

	private take(piece: Buffer): void {
		if (this.over) return;
		try {
			for (const packet of this.cut(piece)) {
				this.waiting.push(packet);
				this.waitingBytes += packet.length;
				this.unanswered = 0;
			}
		} catch {
			this.fail(GARBLED);
			return;
		}
		if (this.waitingBytes > WAITING_BYTES) this.socket.pause();
		this.deliver();
	}

	private deliver(): void {
		if (this.unhandled || !this.waiting.length) return;
		let bytes = 0;
		let count = 0;
		while (count < this.waiting.length && bytes < BATCH_BYTES) bytes += this.waiting[count++]!.length;
		const packets = this.waiting.splice(0, count).map((packet) => packet.toString("base64"));
		this.waitingBytes -= bytes;
		if (this.waitingBytes <= WAITING_BYTES) this.socket.resume();
		this.unhandled = true;
		this.batch += 1;
		this.tell({ type: "packets", packets, batch: this.batch });
	}

	/** Ends the link once. What the server said before its end still reaches the client first. */
	private fail(message?: string): void {
		if (this.over) return;
		this.unhandled = false;
		while (this.waiting.length) {
			this.deliver();
			this.unhandled = false;
		}
		this.close();
		this.socket.destroy();
		this.tell({ type: "closed", ...(message ? { message } : {}) });
	}
}

export function mapLink(server: MapServer, answer: Answer): Service {
	const links = new Map<number, Link>();
	return {
		kind: "__TCP__:",
		take(body) {
			const asked = JSON.parse(body) as Asked;
			const { id, action } = asked;
			if (action === "connect") {
				links.get(id)?.close();
				const link = new Link(asked, server, (reply) => answer("HV_TCP", { id, ...reply }));
				links.set(id, link);
			} else if (action === "send") links.get(id)?.send(String(asked.data));
			else if (action === "ack") links.get(id)?.acknowledge(asked.batch);
			else if (action === "close") {
				links.get(id)?.close();
				links.delete(id);
			}
		},
		close() {
			for (const link of links.values()) link.close();
		},
	};
}
