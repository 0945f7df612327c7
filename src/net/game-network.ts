// The online session: log-in, entry into a map, the player's commands on their way to it, the way out, and the end when
// something cannot be mended.

import { clock } from "../shell/clock";
import { messageOf } from "../shell/error-text";
import { publish } from "../shell/globals";
import type { ClientCommand, NewCommand } from "./commands";
import { type GatewayReply, GatewayRequests, type OnFailure, type OnReply } from "./gateway-requests";
import { world } from "./listener";
import type { EnteredCharacter, MapLink, OnEntered } from "./map-link";
import { RelayLink } from "./relay-link";
import { TcpLink } from "./tcp-link";

const LOGIN_MS = 30_000;
const LOGIN_PAUSE_MS = 3000;
/** How the gateway begins its refusal while the account's last session is still on its way out. */
const STILL_CLOSING = "Sesi lama masih ditutup";
const QUEUE = 128;
const FLUSH_MS = 16;

/** These give the player something else to do than walking on. */
const ENDS_WALK = new Set<string>(["attack", "skill", "skillGround", "npc", "sit", "respawn"]);

/** Without these, something stays open that nobody sees any more, and keeps the player from walking, trading or writing. */
const ENDS = new Set<string>([
	...["tradeCancel", "vendingCancel", "vendingClose", "buyingClose", "buyingTimeout", "mailCancel", "mailTimeout"],
	...["storageClose", "skillMenuCancel", "itemSkillCancel", "npcClose", "petCancelCapture"],
]);
const NO_CHOICE = 255;

const endsSomething = (command: ClientCommand): boolean =>
	ENDS.has(command.type) ||
	(command.type === "npcMenu" && command.choice === NO_CHOICE) ||
	("accept" in command && !command.accept);

type Timer = ReturnType<typeof setTimeout>;

export class GameNetwork extends GatewayRequests {
	/** The current map's number; commands of an earlier map are dropped on the way. */
	generation = 0;
	/** The `seq` of the last event handled. */
	sequence = 0;
	queue: ClientCommand[] = [];
	/** Events are being delivered. */
	polling = false;
	mapActive = false;
	readonly tcp = new TcpLink(this);
	private readonly relay = new RelayLink(this);
	private link: MapLink = this.relay;
	private flushTimer: Timer | null = null;
	/** The map for which the world last said "ready", sent or not. */
	private loadedGeneration: number | null = null;
	/** Commands that wait until it is known whether the map goes on after a logout over the gateway. */
	leaving: ClientCommand[] | null = null;
	private loginPending = false;
	private loginRetryAt = 0;
	private loginRetryTimer: Timer | undefined;

	/** The connection is lost and may come back: until then nothing new is taken. */
	get recovering(): boolean {
		return this.relay.recovering;
	}

	/** Ends everything of the map. What was asked before will never be answered. */
	stop(): void {
		this.link.close();
		this.link = this.relay;
		this.stretch.begin();
		this.mapActive = false;
		this.polling = false;
		if (this.flushTimer) clearTimeout(this.flushTimer);
		this.flushTimer = null;
		this.queue = [];
		this.leaving = null;
		clearTimeout(this.loginRetryTimer);
		this.loginPending = false;
		this.cancelRequests();
	}

	login(username: string, password: string, success?: OnReply, failure?: (message: string) => void): void {
		if (this.loginPending) return;
		if (clock() < this.loginRetryAt) {
			failure?.("Tunggu sebentar sebelum login semula.");
			return;
		}
		this.stop();
		this.loginPending = true;
		const counts = this.stretch.stamp();
		const attempt = (mayRetry: boolean): void => {
			this.token = null;
			this.request("/api/login", { username, password }, entered, refused(mayRetry), LOGIN_MS);
		};
		const entered = (reply: GatewayReply): void => {
			this.loginPending = false;
			this.token = reply.session;
			success?.(reply);
		};
		const refused =
			(mayRetry: boolean): OnFailure =>
			(message) => {
				if (mayRetry && message.startsWith(STILL_CLOSING)) {
					this.loginRetryTimer = setTimeout(() => counts() && attempt(false), LOGIN_PAUSE_MS);
					return;
				}
				this.loginPending = false;
				this.pauseLogin();
				failure?.(message);
			};
		const begin = () => attempt(true);
		if (this.token) this.request("/api/game/close", {}, begin, begin);
		else begin();
	}

	private pauseLogin(): void {
		this.loginRetryAt = clock() + LOGIN_PAUSE_MS;
	}

	enter(charId: number, success: OnEntered, failure: OnFailure): void {
		this.stop();
		this.loadedGeneration = null;
		this.link = this.tcp.available() ? this.tcp : this.relay;
		this.link.enter(charId, success, (message, status) => this.enterFailed(message, status, failure));
	}

	/** The link tells: the character stands on this map, and events after this one are new. */
	entered(generation: number, sequence: number, character: EnteredCharacter): void {
		this.generation = generation;
		this.sequence = sequence;
		this.mapActive = true;
		globalThis.HV_Diagnostics?.character(character as { name: string });
	}

	/** A failure of more than this one entry also ends the gateway's session. */
	enterFailed(message: string, status: number, failure?: OnFailure | null): void {
		if (status === 0 || status === 401 || status >= 500) {
			this.stop();
			this.pauseLogin();
			if (this.token) this.request("/api/game/close", {});
			this.token = null;
		}
		failure?.(message, status);
	}

	startPolling(): void {
		try {
			this.link.start();
		} catch (error) {
			this.fail(messageOf(error));
		}
	}

	/** False when the command will not be sent. */
	send(command: NewCommand): boolean {
		if (command.type === "ready") this.loadedGeneration = command.generation ?? this.generation;
		const ends = endsSomething(command as ClientCommand);
		if (ends && this.leaving) {
			this.leaving.push({ ...command, generation: command.generation ?? this.generation });
			return true;
		}
		if (!this.mapActive || (this.recovering && command.type !== "ready" && !ends)) return false;
		if (command.type === "move") this.queue = this.queue.filter(({ type }) => type !== "move");
		if (this.queue.length >= QUEUE) return false;
		if (ENDS_WALK.has(command.type)) world()?.cancelServerWalkRoute?.();
		globalThis.HV_Diagnostics?.command(command as NewCommand & Record<string, unknown>);
		this.queue.push({ ...command, generation: command.generation ?? this.generation });
		this.flushSoon();
		return true;
	}

	flushSoon(): void {
		this.flushTimer ??= setTimeout(() => this.flush(), FLUSH_MS);
	}

	flush(): void {
		if (this.flushTimer) clearTimeout(this.flushTimer);
		this.flushTimer = null;
		if (this.mapActive) this.link.flush();
	}

	leave(success?: OnReply, failure?: OnFailure): void {
		(this.tcp.active() ? this.tcp : this.relay).leave(success, failure);
	}

	/**
	 * The map goes on. Its one "ready" may have been lost with the logout, and nothing works without it; where it was not,
	 * the session drops the second one. What was ended meanwhile ends now, and nothing else is done so late.
	 */
	resumeAfterRefusal(unsent: readonly ClientCommand[]): void {
		if (this.loadedGeneration === this.generation) this.send({ type: "ready" });
		for (const command of unsent)
			if (endsSomething(command)) this.send(command);
			else if (command.type !== "ready") world()?.rejectQueuedSocialCommand?.(command);
	}

	/** Ends a map session that cannot go on: the player reads why on the log-in screen. */
	fail(message: string): void {
		if (!this.mapActive) return;
		this.stop();
		console.log(`[HV_GAME] ${message}`);
		world()?.handleServerDisconnect?.(message);
	}
}

export function installGameNetwork(): void {
	const network = new GameNetwork();
	publish("HV_TCP", network.tcp);
	publish("HV_GameNetwork", network);
}
