// One command under way. Whoever changes something on the server waits for the answer before asking for the next thing;
// when none comes, the player hears of it and may try again.

import type { ClientCommand, NewCommand } from "../net/commands";
import { gameNetwork } from "../net/network";
import type { Gameplay } from "./gameplay";

interface PendingCommand {
	readonly type: ClientCommand["type"];
	/** The character's stay and the server's map generation that it belongs to. */
	readonly session: number;
	readonly generation: number;
	/** Tells this command from an earlier one like it. */
	readonly token: number;
}

interface Waiting {
	/** How long an answer may take, in ms. */
	patience?: number;
	/** No answer has come, and the character is still there. */
	unanswered(command: PendingCommand): void;
}

const PATIENCE = 8000;
let tokens = 0;

export class OneCommand {
	private command: PendingCommand | null = null;

	constructor(
		private readonly game: Gameplay,
		private readonly waiting: Waiting,
	) {}

	/** What is waited for; null when the next command may go out. Another character or map waits for nothing. */
	get current(): PendingCommand | null {
		const { command, game } = this;
		const counts = command?.session === game._characterSession && command.generation === (game.serverGeneration ?? 0);
		return counts ? command : null;
	}

	/**
	 * Sends a command unless one is under way. `stamped` adds what the command carries of the pending record, where the
	 * server's refusal must be matched back to it.
	 */
	send(command: NewCommand, stamped?: (pending: PendingCommand) => object): boolean {
		if (this.current) return false;
		const { game } = this;
		const pending: PendingCommand = {
			type: command.type,
			session: game._characterSession,
			generation: game.serverGeneration ?? 0,
			token: ++tokens,
		};
		// Set first: a refusal may come back before `send` does.
		this.command = pending;
		const sent = gameNetwork()?.send({ ...command, ...stamped?.(pending) });
		if (!sent) {
			if (this.command === pending) this.command = null;
			return false;
		}
		game.scheduleGameplayTask(
			() => {
				if (this.current !== pending) return;
				this.command = null;
				this.waiting.unanswered(pending);
			},
			this.waiting.patience ?? PATIENCE,
			true,
		);
		return true;
	}

	/** An answer has come to one of these kinds of command, or to any. True when it was the one waited for. */
	answered(...types: readonly ClientCommand["type"][]): boolean {
		const { current } = this;
		if (!current || (types.length && !types.includes(current.type))) return false;
		this.command = null;
		return true;
	}

	/** The link reports a command that will not be sent. True when it was this one. */
	refused(command: ClientCommand): boolean {
		return this.current?.generation === command.generation && this.answered(command.type);
	}
}
