// The client's end of the link to the map server. The host holds the socket and cuts its stream into packets; the map
// session reads and writes them; this module carries both over the host's message channel and keeps the gateway's
// session alive beside it. A lost link is never taken up again: the player logs in anew.

import { fromBase64, toBase64 } from "../shell/base64";
import { clock } from "../shell/clock";
import { YELLOW } from "../shell/colors";
import { messageOf } from "../shell/error-text";
import { tellHost } from "../shell/host-channel";
import { packet } from "./client-packet";
import type { ClientCommand } from "./commands";
import type { ServerEvent } from "./events";
import { catalogClassOf } from "./features/looks";
import { menuPacket } from "./features/skill-menus";
import type { GameNetwork } from "./game-network";
import type { GatewayReply, OnFailure, OnReply } from "./gateway-requests";
import { world } from "./listener";
import type { EnteredCharacter, MapLink, OnEntered } from "./map-link";
import { type MapCharacter, MapSession } from "./map-session";
import { HV_TCP_DATA } from "./tables";
import type { Position } from "./wire";

/**
 * flush() takes at most this many commands from the queue in one turn and asks for another turn
 * while some are left: 70 queued commands leave as 32, 32 and 6.
 */
const BATCH = 32;
const ENTER_MS = 30_000;
const ACCEPT_MS = 25_000;
const KEEP_MS = 60_000;
const KEEP_ANSWER_MS = 15_000;
/**
 * Counted from the last good answer, and looked at only when a request fails. If every request
 * fails after 10 seconds, the failures come 70, 140, 210, 280 and 350 seconds after that answer,
 * and the last one ends the link.
 */
const KEEP_LOST_MS = 300_000;
const LEAVE_MS = 10_000;
const GATEWAY_LEAVE_MS = 20_000;
const CATALOG_PAUSE_MS = 2000;
const CATALOG_RETRIES = 2;
const WAITING_EVENTS = 4096;
const LOG_OUT = 1;

/** What the host reports of the link with this `id`. */
interface TcpNativeReply {
	id: number;
	type: string;
	/** Each exactly one whole packet of the server, in base64. */
	packets?: string[];
	/** The host's mark of this delivery. */
	batch?: unknown;
	message?: string;
}

type Timer = ReturnType<typeof setTimeout>;

/**
 * The state of one connection. Timers and request callbacks hold on to their own Link and compare
 * it with `current`, so one that fires after a close or a new login does nothing to the link that
 * followed.
 */
interface Link {
	readonly id: number;
	/**
	 * Set once by accept(). Until then commands are dropped and start() does nothing, and a
	 * failure goes to the `failure` given to enter() instead of to the network.
	 */
	accepted: boolean;
	/** Until the world has started, its events wait in `pending`. */
	started: boolean;
	pending: ServerEvent[];
	readonly success: OnEntered;
	readonly failure: OnFailure;
	/**
	 * Classes whose catalog request is still unanswered. A class waiting out the pause before a
	 * retry is not in here.
	 */
	readonly catalogPending: Set<number>;
	readonly catalogTimers: Set<Timer>;
	lastMetadata: number;
	/** While the map server considers a logout. */
	leaving: { success?: OnReply; failure?: OnFailure; unsent: ClientCommand[] } | null;
	readonly codec: MapSession;
	enterTimer?: Timer;
	keepTimer?: Timer;
	leaveTimer?: Timer;
}

/**
 * `values` is spread last, so a key named `id` or `action` in it would replace the real one.
 */
function ipc(id: number, action: string, values?: object): void {
	tellHost(`__TCP__:${JSON.stringify({ id, action, ...values })}`);
}

function joined(packets: readonly Uint8Array[]): Uint8Array {
	const bytes = new Uint8Array(packets.reduce((sum, { length }) => sum + length, 0));
	let at = 0;
	for (const one of packets) {
		bytes.set(one, at);
		at += one.length;
	}
	return bytes;
}

export class TcpLink implements MapLink {
	/**
	 * Grows with each open(), so that onNative() can tell a late report about an earlier socket
	 * from one about the current link.
	 */
	private serial = 0;
	private current: Link | null = null;

	constructor(private readonly network: GameNetwork) {}

	available(): boolean {
		return Boolean(globalThis._hvTcpAvailable);
	}

	/** From `open` to the end, accepted or not. */
	active(): boolean {
		return this.current !== null;
	}

	/**
	 * The gateway must first grant a handoff; only its reply opens the socket. open() reports an
	 * unfit reply by throwing, which becomes a call of `failure` here, so the caller has one place
	 * to listen.
	 */
	enter(charId: number, success: OnEntered, failure: OnFailure): void {
		this.network.request(
			"/api/game/enter-tcp",
			{ char_id: charId },
			(reply) => {
				try {
					this.open(reply, success, failure);
				} catch (error) {
					failure(messageOf(error), 503);
				}
			},
			failure,
			ENTER_MS,
		);
	}

	open(reply: GatewayReply, success: OnEntered, failure: OnFailure): void {
		// Comes before the reply is checked, so even an unfit reply ends the former link.
		this.close();
		const { tcp, character, generation } = reply;
		const fits = tcp?.port === globalThis.HV_SERVER_CONFIG.tcpPort && tcp.packetVersion === HV_TCP_DATA.version;
		if (!fits || !tcp.handoffId) throw new Error("Konfigurasi map TCP tidak sepadan APK.");
		const id = ++this.serial;
		// The callbacks below close over `link` while it is still being built, so MapSession must
		// not call them from its constructor.
		const link: Link = {
			id,
			accepted: false,
			started: false,
			pending: [],
			success,
			failure,
			catalogPending: new Set(),
			catalogTimers: new Set(),
			lastMetadata: clock(),
			leaving: null,
			codec: new MapSession(
				character,
				generation,
				(event) => this.deliver(link, event),
				(bytes) => this.write(link, bytes),
				{
					accept: (position, sex) => this.accept(link, character, position, sex),
					catalog: (_rawClass, catalogClass) => this.catalog(link, catalogClass, 0),
					restart: (done) => this.restart(link, done),
				},
			),
		};
		// Must precede the connect message: onNative() drops every report while no link is
		// current.
		this.current = link;
		link.enterTimer = setTimeout(() => this.failed(link, "Map-server TCP tidak membalas. Login semula."), ACCEPT_MS);
		const tickId = HV_TCP_DATA.commandPackets.parse_TickSend!.id;
		ipc(id, "connect", { handoffId: tcp.handoffId, lengths: HV_TCP_DATA.lengths, tickId });
	}

	private alive(link: Link): boolean {
		return this.current === link;
	}

	private accept(link: Link, character: MapCharacter, { x, y }: Position, sex: number): void {
		// A repeated acceptance would call `success` again and start a second chain of keep
		// timers.
		if (!this.alive(link) || link.accepted) return;
		link.accepted = true;
		clearTimeout(link.enterTimer);
		const entered: EnteredCharacter = { ...character, lastX: x, lastY: y, sex: sex as never, network: true };
		this.network.entered(link.codec.generation, 0, entered);
		this.keepLater(link);
		link.success(entered);
	}

	private deliver(link: Link, event: ServerEvent): void {
		if (!this.alive(link)) return;
		if (!link.started) {
			// The error climbs to whoever caused the event. During decoding that is orFail(),
			// which ends the link, so a world that never starts can't pile up events without
			// limit.
			if (link.pending.length >= WAITING_EVENTS) throw new Error("Event map menunggu terlalu lama.");
			link.pending.push(event);
			return;
		}
		world()?.receiveServerEvent?.(event);
		// Handling the event may itself have ended the link. The sequence of a dead link must not
		// overwrite what the network holds by then.
		if (this.alive(link)) this.network.sequence = event.seq;
	}

	start(): void {
		const link = this.current;
		if (!link?.accepted || link.started) return;
		// Set before the replay, or deliver() would put the waiting events back into `pending`. If
		// one of them ends the link, deliver() drops the rest.
		link.started = true;
		this.network.polling = true;
		const waiting = link.pending;
		link.pending = [];
		for (const event of waiting) this.deliver(link, event);
	}

	private write(link: Link, bytes: Uint8Array): void {
		// A batch whose commands were all refused joins to zero bytes, and no message goes out for
		// it.
		if (this.alive(link) && bytes.length) ipc(link.id, "send", { data: toBase64(bytes) });
	}

	flush(): void {
		const { network } = this;
		if (!network.queue.length) return;
		this.commands(network.queue.splice(0, BATCH));
		if (network.queue.length) network.flushSoon();
	}

	/** All packets of a batch leave in one message. */
	commands(list: readonly ClientCommand[]): void {
		const link = this.current;
		if (!link?.accepted) return;
		// While a logout is undecided, nothing may reach the server. New commands line up behind
		// those that leave() took from the queue, so their order holds if the logout is refused.
		if (link.leaving) {
			link.leaving.unsent.push(...list);
			return;
		}
		const packets: Uint8Array[] = [];
		// Each command is tried on its own: one that can't be encoded is rejected with a notice,
		// and the others still go out. Only a failing "ready" ends the link, and then the packets
		// already built in this batch are not written.
		for (const command of list)
			try {
				const bytes = link.codec.command(command);
				if (bytes) packets.push(bytes);
				else world()?.rejectQueuedSocialCommand?.(command);
			} catch (error) {
				world()?.rejectQueuedSocialCommand?.(command);
				world()?.spawnNotificationPopup?.(messageOf(error), YELLOW);
				if (command.type === "ready") {
					this.failed(link, messageOf(error));
					return;
				}
			}
		this.write(link, joined(packets));
	}

	/** The host's entry point. */
	onNative(reply: TcpNativeReply): void {
		const link = this.current;
		if (!link || reply.id !== link.id) return;
		if (reply.type === "closed") this.failed(link, reply.message || "Sambungan TCP terputus.");
		else if (reply.type === "connected") {
			const port = globalThis.HV_SERVER_CONFIG.tcpPort;
			console.log(`[HV_TCP] socket connected port=${port}`);
			globalThis.HV_Diagnostics?.record({ event: "tcp-connected", port });
		} else if (reply.type === "packets") {
			this.orFail(link, () => {
				for (const one of reply.packets ?? []) {
					// A packet may end the link, for example when it reports the end of a logout.
					// Those after it in the batch are then left undecoded.
					if (!this.alive(link)) break;
					link.codec.decode(fromBase64(one));
				}
			});
			// Goes out whether or not the packets could be processed, with the host's mark handed
			// back unchanged.
			ipc(link.id, "ack", { batch: reply.batch });
		}
	}

	/** After an event that the session or the world could not take, the two no longer agree. */
	private orFail(link: Link, work: () => void): void {
		try {
			work();
		} catch (error) {
			globalThis.HV_Diagnostics?.error(error);
			this.failed(link, `Paket map gagal diproses: ${messageOf(error)}`);
		}
	}

	/**
	 * One timer at a time: the next is set only once the last request has been answered, so a slow
	 * gateway doesn't collect overlapping requests.
	 */
	private keepLater(link: Link): void {
		link.keepTimer = setTimeout(() => this.keepMetadata(link), KEEP_MS);
	}

	private keepMetadata(link: Link): void {
		if (!this.alive(link)) return;
		// No request is made during a logout, but the timer goes on, so the gateway's session is
		// kept up again if the server refuses.
		if (link.leaving) {
			this.keepLater(link);
			return;
		}
		this.network.request(
			"/api/game/tcp-session",
			{},
			() => {
				if (!this.alive(link)) return;
				link.lastMetadata = clock();
				this.keepLater(link);
			},
			(message, status) => {
				if (!this.alive(link)) return;
				const lost = clock() - link.lastMetadata > KEEP_LOST_MS;
				// 400 and 401 end the link at once. Any other failure is borne until the last good
				// answer is too old.
				if (status === 400 || status === 401 || lost) this.failed(link, message);
				else this.keepLater(link);
			},
			KEEP_ANSWER_MS,
		);
	}

	/** Asks again for what the own class can learn. */
	refreshCatalog(): boolean {
		const link = this.current;
		if (!link?.accepted) return false;
		// True tells only that a link is accepted. If this class is already being asked for,
		// catalog() makes no second request.
		this.catalog(link, catalogClassOf(link.codec.ownClass), 0);
		return true;
	}

	private catalog(link: Link, catalogClass: number, retries: number): void {
		if (!this.alive(link) || link.catalogPending.has(catalogClass)) return;
		link.catalogPending.add(catalogClass);
		this.network.request(
			"/api/game/catalog",
			{ class: catalogClass },
			(reply) => {
				if (!this.alive(link)) return;
				link.catalogPending.delete(catalogClass);
				this.orFail(link, () => this.catalogArrived(link.codec, catalogClass, reply));
			},
			(message, status) => {
				if (!this.alive(link)) return;
				link.catalogPending.delete(catalogClass);
				if (status === 401) this.failed(link, message);
				else if (retries < CATALOG_RETRIES) {
					const timer = setTimeout(() => {
						link.catalogTimers.delete(timer);
						this.catalog(link, catalogClass, retries + 1);
					}, CATALOG_PAUSE_MS);
					link.catalogTimers.add(timer);
				} else {
					const { codec } = link;
					// This message is made here, not by the server, yet it needs the next number
					// of the session's count, because deliver() copies `seq` into the network's
					// sequence.
					const seq = ++codec.sequence;
					const text = "Senarai skill gagal dimuatkan. Login semula untuk cuba lagi.";
					this.orFail(link, () =>
						this.deliver(link, { type: "message", message: text, seq, generation: codec.generation }),
					);
				}
			},
		);
	}

	private catalogArrived(codec: MapSession, catalogClass: number, reply: GatewayReply): void {
		const { catalog, progression, family } = reply;
		codec.catalogs.set(catalogClass, catalog);
		// The catalog is stored for any class, but the own class may have changed while the
		// request was under way. Only an answer for the present one updates the progression and
		// the character's look.
		if (catalogClassOf(codec.ownClass) !== catalogClass) return;
		const skillAllocation = reply.skillAllocation ?? globalThis.HV_BETA_JOBS?.[catalogClass]?.skillAllocation;
		codec.catalogMeta.set(catalogClass, { progression, skillAllocation });
		if (family) codec.learnFamily(family);
		const { account: id, ownClass: value } = codec;
		codec.emit({ type: "appearance", id, look: 0, value, catalog, progression, skillAllocation });
	}

	/**
	 * Starts a logout that ends in one of three ways: the server's answer through restart(), the
	 * timer, or a lost link through failed(). Without a link, or with a logout already running, it
	 * returns and calls neither callback.
	 */
	leave(success?: OnReply, failure?: OnFailure): void {
		const link = this.current;
		const { network: owner } = this;
		if (!link || link.leaving) return;
		try {
			// Taken out of the network so that flush() can't send these while the server decides.
			// commands() adds to the same array, and restart() gives it back after a refusal.
			const unsent = owner.queue;
			owner.queue = [];
			const { codec } = link;
			if (codec.menu) this.write(link, menuPacket(codec.inventory, codec.menu, null));
			codec.menu = null;
			link.leaving = { success, failure, unsent };
			link.leaveTimer = setTimeout(() => {
				if (!this.alive(link)) return;
				owner.stop();
				failure?.("Server tidak mengesahkan logout. Login semula.", 503);
			}, LEAVE_MS);
			this.write(link, packet("Restart", "B", [LOG_OUT]));
		} catch (error) {
			owner.stop();
			failure?.(messageOf(error), 503);
		}
	}

	private restart(link: Link, done: boolean): void {
		if (!this.alive(link) || !link.leaving) return;
		const { success, failure, unsent } = link.leaving;
		clearTimeout(link.leaveTimer);
		// Must be cleared before the commands are resumed, or commands() would collect them again
		// instead of writing them.
		link.leaving = null;
		const { network: owner } = this;
		if (done) {
			owner.stop();
			owner.request("/api/game/leave-tcp", {}, success, failure, GATEWAY_LEAVE_MS);
		} else {
			failure?.("Logout ditolak server. Tunggu selepas bertarung.", 400);
			owner.resumeAfterRefusal(unsent);
		}
	}

	/**
	 * Who hears of it depends on the stage: before acceptance the caller of enter(), during a
	 * logout the caller of leave(), otherwise the network. A link that is no longer current
	 * reports nothing, so late errors stay silent.
	 */
	private failed(link: Link, message: string): void {
		if (!this.alive(link)) return;
		const { network: owner } = this;
		if (!link.accepted) {
			this.close();
			link.failure(message, 503);
		} else if (link.leaving) {
			const { failure } = link.leaving;
			owner.stop();
			failure?.(message, 503);
		} else owner.fail(message);
	}

	close(): void {
		const link = this.current;
		if (!link) return;
		// Cleared first, which makes alive() false for this link: answers still under way are
		// ignored from here on. No callback is told, and a second close() does nothing.
		this.current = null;
		for (const timer of [link.enterTimer, link.keepTimer, link.leaveTimer, ...link.catalogTimers]) clearTimeout(timer);
		link.pending = [];
		ipc(link.id, "close");
	}
}
