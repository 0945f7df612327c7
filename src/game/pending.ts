// One command under way. Whoever changes something on the server waits for the answer before asking for the next thing;
// when none comes, the player hears of it and may try again.

import type { ClientCommand, ClientCommands, NewCommand } from "../net/commands";
import { gameNetwork } from "../net/network";
import type { Gameplay } from "./gameplay";

type Kind = ClientCommand["type"];
type Stamps = "ownerCharId" | "clientSession" | `${string}RequestId`;
type WithoutStamps<Command> = Omit<Command, Stamps> & Partial<Command>;
/** A command whose sender is told by whoever sends it. */
type Unstamped = { [K in keyof ClientCommands]: WithoutStamps<NewCommand<K>> }[keyof ClientCommands];

export interface PendingCommand {
	readonly type: Kind;
	/** The character's stay and the server's map generation that it belongs to. */
	readonly session: number;
	readonly generation: number;
	/** Tells this command from an earlier one like it. */
	readonly token: number;
}

interface Waiting<About> {
	/** Where the session shows what is waited for, such as `partyPending`. */
	shown?: keyof Gameplay & `${string}${"Pending" | "Request"}`;
	/** Why nothing can be sent now. The player reads it. */
	whyNot?(): string | false | undefined;
	/** These change nothing: they go out at any time, and nobody waits for them. */
	harmless?: readonly Kind[];
	/** A refusal doesn't end the wait for these; only an answer does, or the time. */
	waitedOut?: readonly Kind[];
	/** The commands say who sends them, and under this name carry the token, so that a refusal finds back to the right one. */
	stamp?: string;
	/** How long an answer may take, in ms. */
	patience?: number;
	/** What the player reads when no answer has come. */
	unanswered?: string | ((command: PendingCommand & About) => unknown);
	/** No answer has come, or the command was refused: what waited for it may go on. */
	over?(command: PendingCommand & About, refused: boolean): void;
}

const PATIENCE = 8000;
let tokens = 0;

export class OneCommand<About extends object = object> {
	private command: (PendingCommand & About) | null = null;

	constructor(
		private readonly game: Gameplay,
		private readonly waiting: Waiting<About>,
	) {
		this.forget();
		const forget = (): void => this.forget();
		game.addFeature({
			enter: forget,
			leave: forget,
			hears: {
				warp: ({ generation }) => {
					if (this.command?.generation !== generation) forget();
				},
			},
			refused: (command) => this.refused(command),
		});
	}

	/** What is waited for; null when the next command may go out. Another character or map waits for nothing. */
	get current(): (PendingCommand & About) | null {
		const { command, game } = this;
		return command && game.isCurrent(command) ? command : null;
	}

	/** Sends a command unless one is under way, and keeps in mind what it is about. */
	send(command: Unstamped, ...about: Record<never, never> extends About ? [about?: About] : [about: About]): boolean {
		const why = this.waiting.whyNot?.();
		if (why) this.game.warn(why);
		return !why && this.sendNow(command, about[0]);
	}

	/** An answer has come to one of these kinds of command, or to any. True when it was the one waited for. */
	answered(...types: readonly Kind[]): boolean {
		const { current } = this;
		if (!current || (types.length && !types.includes(current.type))) return false;
		this.forget();
		return true;
	}

	/** Nobody waits any more. */
	forget(): void {
		this.keep(null);
	}

	private isHarmless(type: Kind): boolean {
		return Boolean(this.waiting.harmless?.includes(type));
	}

	private keep(command: (PendingCommand & About) | null): void {
		this.command = command;
		const { shown } = this.waiting;
		if (shown) Object.assign(this.game, { [shown]: command });
	}

	private sendNow(command: Unstamped, about?: About): boolean {
		const { game, waiting } = this;
		const { stamp, patience = PATIENCE } = waiting;
		const isHarmless = this.isHarmless(command.type);
		if (this.current && !isHarmless) return false;
		const session = game._characterSession;
		const token = ++tokens;
		const stamps = stamp && { ownerCharId: game.charId, clientSession: session, [stamp]: token };
		const stamped = { ...command, ...stamps } as NewCommand;
		if (isHarmless) return Boolean(gameNetwork()?.send(stamped));
		const generation = game.serverGeneration ?? 0;
		const pending = { ...about!, type: command.type, session, generation, token };
		// Kept first: a refusal may come back before `send` does.
		this.keep(pending);
		if (!gameNetwork()?.send(stamped)) {
			if (this.command === pending) this.forget();
			return false;
		}
		game.scheduleGameplayTask(() => this.current === pending && this.giveUp(pending), patience, true);
		return true;
	}

	private giveUp(pending: PendingCommand & About): void {
		const { unanswered, over } = this.waiting;
		this.forget();
		const words = typeof unanswered === "function" ? unanswered(pending) : unanswered;
		if (typeof words === "string") this.game.warn(words);
		over?.(pending, false);
	}

	/** The link reports a command that will not be sent. */
	private refused(command: ClientCommand): void {
		const { current } = this;
		if (current?.type !== command.type || current.generation !== command.generation) return;
		const { stamp, waitedOut } = this.waiting;
		if (waitedOut?.includes(command.type)) return;
		if (stamp && (command as unknown as Record<string, unknown>)[stamp] !== current.token) return;
		this.forget();
		this.waiting.over?.(current, true);
	}
}
