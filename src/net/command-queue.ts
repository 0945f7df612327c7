// The way of commands to the map server and of its events back. The native link takes both when there is one; without
// it the gateway relays them: commands in numbered batches, one at a time, and events by long poll.

import type { ClientCommand, NewCommand } from "./commands";
import type { ServerEvent } from "./events";
import { type GatewayCall, GatewayRequests } from "./gateway-requests";
import { messageOf, REFUSAL_COLOR, world } from "./listener";

const QUEUE = 128;
const BATCH = 32;
const FLUSH_MS = 16;
const COMMANDS_MS = 5000;
const EVENTS_MS = 30_000;
const RECOVERY_MS = 90_000;
const LONGEST_PAUSE_MS = 5000;

/** These give the player something else to do than walking on. */
const ENDS_WALK = new Set<string>(["attack", "skill", "skillGround", "npc", "sit", "respawn"]);

interface Batch {
	/** The gateway takes each number once, however often it comes. */
	sequence: number;
	commands: ClientCommand[];
	epoch: number;
	request?: GatewayCall;
}

type Timer = ReturnType<typeof setTimeout>;

const noAnswer = (status: number): boolean => status === 0 || status >= 500;

export abstract class CommandQueue extends GatewayRequests {
	/** The current map's number; commands of an earlier map are dropped on the way. */
	generation = 0;
	/** The `seq` of the last event handled. */
	sequence = 0;
	/** The number of the last batch that the gateway took. */
	commandSequence = 0;
	queue: ClientCommand[] = [];
	polling = false;
	mapActive = false;
	flushTimer: Timer | null = null;
	pollTimer: Timer | null = null;
	pendingBatch: Batch | null = null;
	/** Was in flight when everything stopped: nobody knows whether the gateway took it. */
	protected unconfirmedBatch: Batch | null = null;
	/** The map for which the world last said "ready", sent or not. */
	protected loadedGeneration: number | null = null;
	sending = false;
	recovering = false;
	recoveryStarted = 0;

	abstract fail(message: string): void;

	/** False when the command will not be sent. */
	send(command: NewCommand): boolean {
		if (command.type === "ready") this.loadedGeneration = command.generation ?? this.generation;
		if (!this.mapActive || (this.recovering && command.type !== "ready")) return false;
		if (command.type === "move") this.queue = this.queue.filter(({ type }) => type !== "move");
		if (this.queue.length >= QUEUE) return false;
		if (ENDS_WALK.has(command.type)) world()?.cancelServerWalkRoute?.();
		globalThis.HV_Diagnostics?.command(command as NewCommand & Record<string, unknown>);
		this.queue.push({ ...command, generation: command.generation ?? this.generation });
		if (!this.sending) this.flushSoon();
		return true;
	}

	private flushSoon(): void {
		this.flushTimer ??= setTimeout(() => {
			this.flushTimer = null;
			this.flush();
		}, FLUSH_MS);
	}

	flush(): void {
		if (!this.mapActive || this.sending) return;
		const link = globalThis.HV_TCP;
		if (link?.active()) {
			if (!this.queue.length) return;
			link.commands(this.queue.splice(0, BATCH));
			if (this.mapActive && this.queue.length) this.flushSoon();
			return;
		}
		const forgotten = this.unconfirmedBatch;
		this.unconfirmedBatch = null;
		if (!forgotten && !this.queue.length) return;
		const commands = forgotten?.commands ?? this.queue.splice(0, BATCH);
		this.sending = true;
		this.pendingBatch = { sequence: this.commandSequence + 1, commands, epoch: this.epoch };
		this.sendBatch(this.pendingBatch, 0);
	}

	private sendBatch(batch: Batch, attempt: number): void {
		const pending = () => batch.epoch === this.epoch && this.pendingBatch === batch;
		if (!pending()) return;
		const { sequence, commands } = batch;
		batch.request = this.request(
			"/api/game/commands",
			{ sequence, commands },
			(reply) => {
				if (pending() && !this.acknowledgeCommands(reply.sequence)) this.fail("Pengesahan arahan server tidak sah.");
			},
			(message, status) => {
				if (!pending()) return;
				if (noAnswer(status) && this.connectionInterrupted())
					this.flushTimer = setTimeout(
						() => {
							this.flushTimer = null;
							this.sendBatch(batch, attempt + 1);
						},
						Math.min(LONGEST_PAUSE_MS, 400 * 2 ** Math.min(attempt, 4)),
					);
				else if (status === 400) this.batchRefused(commands, message);
				else this.fail(message);
			},
			COMMANDS_MS,
		);
	}

	/** Without its "ready" the map would stay silent for ever, so the session ends where that is refused. */
	private batchRefused(commands: ClientCommand[], message: string): void {
		this.pendingBatch = null;
		this.sending = false;
		for (const command of commands) if (command.type !== "ready") world()?.rejectQueuedSocialCommand?.(command);
		if (commands.some(({ type }) => type === "ready")) {
			this.fail(message);
			return;
		}
		world()?.spawnNotificationPopup?.(message, REFUSAL_COLOR);
		this.flush();
	}

	/** The gateway took the batch in flight, says its own answer or the event stream, whichever comes first. */
	acknowledgeCommands(sequence: unknown): boolean {
		const batch = this.pendingBatch;
		if (!batch || batch.epoch !== this.epoch || !Number.isSafeInteger(sequence) || sequence !== batch.sequence)
			return false;
		this.commandSequence = batch.sequence;
		this.pendingBatch = null;
		this.sending = false;
		if (this.flushTimer) clearTimeout(this.flushTimer);
		this.flushTimer = null;
		batch.request?._hvConfirm();
		this.connectionRecovered();
		this.flush();
		return true;
	}

	startPolling(): void {
		const link = globalThis.HV_TCP;
		if (link?.active()) {
			try {
				link.start();
			} catch (error) {
				this.fail(messageOf(error));
			}
			return;
		}
		if (!this.mapActive || this.polling) return;
		this.polling = true;
		this.poll(this.stretch.stamp(), 0);
		if (this.unconfirmedBatch) this.flush();
	}

	private poll(counts: () => boolean, failures: number): void {
		if (!this.mapActive || !counts()) return;
		this.request(
			"/api/game/events",
			{ since: this.sequence, commandsSince: this.commandSequence },
			({ events, stage, commandSequence }) => {
				this.connectionRecovered();
				try {
					for (const event of (events ?? []) as ServerEvent[]) {
						if (event.seq <= this.sequence) continue;
						world()?.receiveServerEvent?.(event);
						if (!counts()) return;
						this.sequence = event.seq;
					}
				} catch (error) {
					globalThis.HV_Diagnostics?.error(error);
					this.fail(`Paparan event server gagal: ${messageOf(error)}`);
					return;
				}
				if (stage !== "map") {
					this.fail("Sesi map terputus. Login semula.");
					return;
				}
				this.acknowledgeCommands(commandSequence);
				this.pollLater(counts, 0, 0);
			},
			(message, status) => {
				if (noAnswer(status) && this.connectionInterrupted())
					this.pollLater(counts, failures + 1, Math.min(LONGEST_PAUSE_MS, 500 * 2 ** failures));
				else this.fail(message);
			},
			EVENTS_MS,
		);
	}

	private pollLater(counts: () => boolean, failures: number, pause: number): void {
		this.pollTimer = setTimeout(() => this.poll(counts, failures), pause);
	}

	/** Opens the window in which a lost connection may come back; false once it is over. */
	connectionInterrupted(): boolean {
		this.recoveryStarted ||= Date.now();
		if (Date.now() - this.recoveryStarted > RECOVERY_MS) return false;
		if (!this.recovering) {
			this.recovering = true;
			world()?.showConnectionStatus?.(true);
		}
		return true;
	}

	connectionRecovered(): void {
		if (!this.recovering) return;
		this.recovering = false;
		this.recoveryStarted = 0;
		world()?.showConnectionStatus?.(false);
	}

	protected stopQueue(): void {
		this.mapActive = false;
		this.polling = false;
		for (const timer of [this.flushTimer, this.pollTimer]) if (timer) clearTimeout(timer);
		this.flushTimer = null;
		this.pollTimer = null;
		this.queue = [];
		this.unconfirmedBatch = this.pendingBatch ?? this.unconfirmedBatch;
		this.pendingBatch = null;
		this.sending = false;
		this.recovering = false;
		this.recoveryStarted = 0;
	}
}
