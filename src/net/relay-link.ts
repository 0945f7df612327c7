// The map server's other way, for hosts without a socket: the gateway reads and writes its protocol, takes commands in
// numbered batches, one at a time, and gives out events by long poll. It rides out a lost connection for a while.

import { clock } from "../shell/clock";
import { YELLOW } from "../shell/colors";
import { messageOf } from "../shell/error-text";
import type { ClientCommand } from "./commands";
import type { ServerEvent } from "./events";
import type { GameNetwork } from "./game-network";
import type { GatewayCall, OnFailure, OnReply } from "./gateway-requests";
import { world } from "./listener";
import type { MapLink, OnEntered } from "./map-link";

const BATCH = 32;
const ENTER_MS = 30_000;
const LEAVE_MS = 20_000;
const COMMANDS_MS = 5000;
const EVENTS_MS = 30_000;
const RECOVERY_MS = 90_000;
const LONGEST_PAUSE_MS = 5000;

interface Batch {
	/** The gateway takes each number once, however often it comes. */
	sequence: number;
	commands: ClientCommand[];
	request?: GatewayCall;
}

type Timer = ReturnType<typeof setTimeout>;

const noAnswer = (status: number): boolean => status === 0 || status >= 500;

export class RelayLink implements MapLink {
	/** The number of the last batch that the gateway took. */
	commandSequence = 0;
	pendingBatch: Batch | null = null;
	/** Was in flight when the map was left: nobody knows whether the gateway took it. */
	private unconfirmedBatch: Batch | null = null;
	private pollTimer: Timer | undefined;
	private retryTimer: Timer | undefined;
	recovering = false;
	private recoveryStarted: number | undefined;

	constructor(private readonly network: GameNetwork) {}

	enter(charId: number, success: OnEntered, failure: OnFailure): void {
		this.unconfirmedBatch = null;
		this.network.request(
			"/api/game/enter",
			{ char_id: charId },
			({ generation, eventStart, sequence, character }) => {
				this.commandSequence = sequence;
				this.network.entered(generation, eventStart, character);
				success(character);
			},
			failure,
			ENTER_MS,
		);
	}

	flush(): void {
		const { network } = this;
		if (this.pendingBatch) return;
		const forgotten = this.unconfirmedBatch;
		this.unconfirmedBatch = null;
		if (!forgotten && !network.queue.length) return;
		const commands = forgotten?.commands ?? network.queue.splice(0, BATCH);
		this.pendingBatch = { sequence: this.commandSequence + 1, commands };
		this.sendBatch(this.pendingBatch, 0);
	}

	private sendBatch(batch: Batch, attempt: number): void {
		const { network } = this;
		const { sequence, commands } = batch;
		const pending = () => this.pendingBatch === batch;
		batch.request = network.request(
			"/api/game/commands",
			{ sequence, commands },
			(reply) => {
				if (pending() && !this.acknowledgeCommands(reply.sequence)) network.fail("Pengesahan arahan server tidak sah.");
			},
			(message, status) => {
				if (!pending()) return;
				if (noAnswer(status) && this.connectionInterrupted())
					this.retryTimer = setTimeout(
						() => this.sendBatch(batch, attempt + 1),
						Math.min(LONGEST_PAUSE_MS, 400 * 2 ** Math.min(attempt, 4)),
					);
				else if (status === 400) this.batchRefused(commands, message);
				else network.fail(message);
			},
			COMMANDS_MS,
		);
	}

	/** Without its "ready" the map would stay silent for ever, so the session ends where that is refused. */
	private batchRefused(commands: ClientCommand[], message: string): void {
		this.pendingBatch = null;
		if (commands.some(({ type }) => type === "ready")) {
			this.network.fail(message);
			return;
		}
		world()?.spawnNotificationPopup?.(message, YELLOW);
		this.network.flush();
	}

	/** The gateway took the batch in flight, says its own answer or the event stream, whichever comes first. */
	acknowledgeCommands(sequence: unknown): boolean {
		const batch = this.pendingBatch;
		if (!batch || sequence !== batch.sequence) return false;
		this.commandSequence = batch.sequence;
		this.pendingBatch = null;
		clearTimeout(this.retryTimer);
		batch.request?._hvConfirm();
		this.connectionRecovered();
		this.network.flush();
		return true;
	}

	start(): void {
		const { network } = this;
		if (!network.mapActive || network.polling) return;
		network.polling = true;
		this.poll(network.stretch.stamp(), 0);
		if (this.unconfirmedBatch) network.flush();
	}

	private poll(counts: () => boolean, failures: number): void {
		const { network } = this;
		if (!counts()) return;
		network.request(
			"/api/game/events",
			{ since: network.sequence, commandsSince: this.commandSequence },
			({ events = [], stage, commandSequence }) => {
				this.connectionRecovered();
				try {
					for (const event of events as ServerEvent[]) {
						if (event.seq <= network.sequence) continue;
						world()?.receiveServerEvent?.(event);
						if (!counts()) return;
						network.sequence = event.seq;
					}
				} catch (error) {
					globalThis.HV_Diagnostics?.error(error);
					network.fail(`Paparan event server gagal: ${messageOf(error)}`);
					return;
				}
				if (stage !== "map") {
					network.fail("Sesi map terputus. Login semula.");
					return;
				}
				this.acknowledgeCommands(commandSequence);
				this.pollLater(counts, 0, 0);
			},
			(message, status) => {
				if (noAnswer(status) && this.connectionInterrupted())
					this.pollLater(counts, failures + 1, Math.min(LONGEST_PAUSE_MS, 500 * 2 ** failures));
				else network.fail(message);
			},
			EVENTS_MS,
		);
	}

	private pollLater(counts: () => boolean, failures: number, pause: number): void {
		this.pollTimer = setTimeout(() => this.poll(counts, failures), pause);
	}

	/** Opens the window in which a lost connection may come back; false once it is over. */
	connectionInterrupted(): boolean {
		this.recoveryStarted ??= clock();
		if (clock() - this.recoveryStarted > RECOVERY_MS) return false;
		if (!this.recovering) {
			this.recovering = true;
			world()?.showConnectionStatus?.(true);
		}
		return true;
	}

	connectionRecovered(): void {
		if (!this.recovering) return;
		this.recovering = false;
		this.recoveryStarted = undefined;
		world()?.showConnectionStatus?.(false);
	}

	leave(success?: OnReply, failure?: OnFailure): void {
		const { network } = this;
		const unsent = network.queue;
		network.stop();
		network.leaving = unsent;
		network.request(
			"/api/game/leave",
			{},
			success,
			(message, status) => {
				network.leaving = null;
				failure?.(message, status);
				if (status === 400) network.resumeAfterRefusal(unsent);
			},
			LEAVE_MS,
		);
	}

	close(): void {
		clearTimeout(this.pollTimer);
		clearTimeout(this.retryTimer);
		this.unconfirmedBatch = this.pendingBatch ?? this.unconfirmedBatch;
		this.pendingBatch = null;
		this.recovering = false;
		this.recoveryStarted = undefined;
	}
}
