// The online session: log-in, entry into a map, the way out of it, and its end when something cannot be mended.

import { publish } from "../shell/globals";
import { CommandQueue } from "./command-queue";
import type { ClientCommand } from "./commands";
import type { GatewayReply, OnFailure, OnReply } from "./gateway-requests";
import { messageOf, world } from "./listener";
import type { EnteredCharacter } from "./tcp-link";

const LOGIN_MS = 30_000;
const ENTER_MS = 30_000;
const LEAVE_MS = 20_000;
const LOGIN_PAUSE_MS = 3000;
/** How the gateway begins its refusal while the account's last session is still on its way out. */
const STILL_CLOSING = "Sesi lama masih ditutup";

export type OnEntered = (character: EnteredCharacter) => void;

export class GameNetwork extends CommandQueue {
	private loginPending = false;
	private loginRetryAt = 0;
	private loginRetryTimer: ReturnType<typeof setTimeout> | null = null;

	/** Ends everything of the map. What was asked before will never be answered. */
	stop(): void {
		globalThis.HV_TCP?.close();
		this.stretch.begin();
		this.stopQueue();
		if (this.loginRetryTimer) clearTimeout(this.loginRetryTimer);
		this.loginRetryTimer = null;
		this.loginPending = false;
		this.cancelRequests();
	}

	login(username: string, password: string, success?: OnReply, failure?: (message: string) => void): void {
		if (this.loginPending) return;
		if (Date.now() < this.loginRetryAt) {
			failure?.("Tunggu sebentar sebelum login semula.");
			return;
		}
		this.stop();
		this.unconfirmedBatch = null;
		this.loginPending = true;
		const counts = this.stretch.stamp();
		const attempt = (mayRetry: boolean): void => {
			this.token = null;
			this.request("/api/login", { username, password }, entered, refused(mayRetry), LOGIN_MS);
		};
		const entered = (reply: GatewayReply): void => {
			this.loginPending = false;
			this.token = reply.session;
			this.sequence = 0;
			this.commandSequence = 0;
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
		this.loginRetryAt = Date.now() + LOGIN_PAUSE_MS;
	}

	enter(charId: number, success: OnEntered, failure: OnFailure): void {
		this.stop();
		this.unconfirmedBatch = null;
		this.loadedGeneration = null;
		const link = globalThis.HV_TCP;
		const refused: OnFailure = (message, status) => this.enterFailed(message, status, failure);
		if (link?.available())
			this.request(
				"/api/game/enter-tcp",
				{ char_id: charId },
				(reply) => {
					try {
						link.open(reply, success, failure);
					} catch (error) {
						refused(messageOf(error), 503);
					}
				},
				refused,
				ENTER_MS,
			);
		else
			this.request(
				"/api/game/enter",
				{ char_id: charId },
				({ generation, eventStart, sequence, character }) => {
					this.generation = generation;
					this.sequence = eventStart;
					this.commandSequence = sequence;
					this.mapActive = true;
					globalThis.HV_Diagnostics?.character(character);
					success(character);
				},
				refused,
				ENTER_MS,
			);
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

	leave(success?: OnReply, failure?: OnFailure): void {
		const link = globalThis.HV_TCP;
		if (link?.active()) {
			link.leave(success, failure);
			return;
		}
		const unsent = this.queue;
		this.stop();
		this.request(
			"/api/game/leave",
			{},
			success,
			(message, status) => {
				failure?.(message, status);
				if (status === 400) this.resumeAfterRefusal(unsent);
			},
			LEAVE_MS,
		);
	}

	/**
	 * The map goes on. Its one "ready" may have been lost with the logout, and nothing works without it; where it was not,
	 * the session drops the second one.
	 */
	resumeAfterRefusal(unsent: readonly ClientCommand[]): void {
		for (const command of unsent) if (command.type !== "ready") world()?.rejectQueuedSocialCommand?.(command);
		if (this.loadedGeneration === this.generation) this.send({ type: "ready" });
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
	publish("HV_GameNetwork", new GameNetwork());
}
