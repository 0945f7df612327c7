// The same play over plain requests, for clients whose host has no socket: the gateway reads and writes the map protocol
// for them, with the client's own codec, and passes events and commands on as records.

import type { ClientCommand } from "../../src/net/commands";
import type { ServerEvent } from "../../src/net/events";
import { MapSession } from "../../src/net/map-session";
import { takeOut } from "../map-server";
import { readClientPacket, serverPacket } from "../packets";
import type { Account, Character } from "../people";
import { recordOf } from "../rules/character";
import { progressionOf } from "../rules/levels";
import { allocationOf, catalogOf } from "../rules/skills";
import type { World } from "../world/living-world";
import type { Player } from "../world/units";
import { ownCharacter } from "./characters";
import { whole } from "./given";
import { FIRST_GENERATION, playEnded } from "./play";
import { Refusal } from "./refusal";
import type { Routes } from "./server";

/** A poll waits this long for something to happen; the client gives up after thirty seconds. */
const POLL_WAITS = 20_000;
/** Without a poll for so long the client is gone: it tries to come back for ninety seconds. */
const UNHEARD = 120_000;
const UNREAD_EVENTS = 20_000;

const isCommand = (given: unknown): given is ClientCommand => typeof (given as ClientCommand | null)?.type === "string";

type Disconnect = { type: "disconnect"; message: string; seq: number; generation: number };

class RelayedPlay {
	readonly codec: MapSession;
	readonly player: Player;
	/** What the client has not confirmed yet. */
	private events: (ServerEvent | Disconnect)[] = [];
	private commandSequence = 0;
	private over = false;
	private wake: (() => void) | undefined;
	private watch: NodeJS.Timeout | undefined;
	private leaves: boolean | undefined;

	constructor(
		private readonly world: World,
		account: Account,
		character: Character,
	) {
		this.codec = new MapSession(
			recordOf(character, account),
			FIRST_GENERATION,
			(event) => this.happened(event),
			(bytes) => world.answer(this.player, readClientPacket(bytes)),
			{
				accept() {},
				catalog: (job, catalogJob) => this.learnCatalog(job, catalogJob),
				restart: (agreed) => {
					this.leaves = agreed;
				},
			},
		);
		this.player = world.enter(
			account,
			character,
			(name, values) => this.hear(serverPacket(name, values)),
			() => this.end(),
		);
		this.expectPoll();
	}

	private hear(bytes: Uint8Array): void {
		try {
			this.codec.decode(bytes);
		} catch (error) {
			const { sequence, generation } = this.codec;
			const { message } = error as Error;
			this.codec.sequence = sequence + 1;
			this.happened({ type: "disconnect", message, seq: sequence + 1, generation });
		}
	}

	private happened(event: ServerEvent | Disconnect): void {
		// The codec goes on changing the records that it hands out.
		this.events.push(structuredClone(event));
		if (this.events.length > UNREAD_EVENTS && !this.over) this.end();
		this.wake?.();
	}

	private learnCatalog(job: number, catalogJob: number): void {
		const { character } = this.player;
		const catalog = catalogOf(character, catalogJob);
		const meta = { progression: progressionOf(catalogJob), skillAllocation: allocationOf(catalogJob) };
		this.codec.catalogs.set(catalogJob, catalog);
		this.codec.catalogMeta.set(catalogJob, meta);
		this.codec.emit({ type: "appearance", id: this.player.id, look: 0, value: job, catalog, ...meta } as never);
	}

	private expectPoll(): void {
		clearTimeout(this.watch);
		this.watch = setTimeout(() => this.end(), UNHEARD);
	}

	end(): void {
		this.over = true;
		clearTimeout(this.watch);
		this.world.leave(this.player);
		this.wake?.();
	}

	/** A client whose line was cut asks anew while its old poll still waits: the latest one is woken by what happens. */
	private news(): Promise<void> {
		return new Promise((done) => {
			const timer = setTimeout(done, POLL_WAITS);
			this.wake = () => {
				clearTimeout(timer);
				// What happens together travels together.
				setImmediate(done);
			};
		});
	}

	async poll(since: number, commandsSince: number): Promise<object> {
		this.wake?.();
		if (!this.over) this.expectPoll();
		this.events = this.events.filter(({ seq }) => seq > since);
		if (!this.events.length && this.commandSequence <= commandsSince && !this.over) await this.news();
		return { events: this.events, stage: this.over ? "closed" : "map", commandSequence: this.commandSequence };
	}

	/** A batch that comes again under its number was taken already. */
	take(sequence: number, commands: ClientCommand[]): object {
		if (this.over) throw playEnded();
		if (sequence === this.commandSequence + 1) {
			this.commandSequence = sequence;
			for (const command of commands) this.obey(command);
			this.wake?.();
		} else if (sequence !== this.commandSequence) throw new Refusal("Urutan arahan tidak sah.", 409);
		return { sequence };
	}

	private obey(command: ClientCommand): void {
		try {
			const bytes = this.codec.command(command);
			if (bytes) this.world.answer(this.player, readClientPacket(bytes));
		} catch (error) {
			this.codec.emit({ type: "message", message: (error as Error).message });
		}
	}

	/** Whether the world lets the player go. */
	leave(): boolean {
		this.leaves = undefined;
		this.world.answer(this.player, { name: "Restart", values: { type: 1 } });
		return this.leaves !== false;
	}
}

export function relayRoutes(world: World): Routes {
	const plays = new Map<number, RelayedPlay>();
	const playOf = (account: Account): RelayedPlay => {
		const play = plays.get(account.id);
		if (!play) throw playEnded();
		return play;
	};
	return {
		open: {},
		own: {
			"POST /api/game/enter"(call) {
				const { account } = call;
				const character = ownCharacter(call);
				takeOut(world, account);
				const play = new RelayedPlay(world, account, character);
				plays.set(account.id, play);
				const { x: lastX, y: lastY } = play.player;
				return {
					generation: FIRST_GENERATION,
					eventStart: 0,
					sequence: 0,
					character: { ...recordOf(character, account), lastX, lastY, network: true },
				};
			},
			"POST /api/game/events": ({ account, given }) =>
				playOf(account).poll(whole(given.since ?? 0), whole(given.commandsSince ?? 0)),
			"POST /api/game/commands"({ account, given }) {
				const { commands } = given;
				if (!Array.isArray(commands) || !commands.every(isCommand)) throw new Refusal("Arahan tidak sah.");
				return playOf(account).take(whole(given.sequence), commands);
			},
			"POST /api/game/leave"({ account }) {
				if (!playOf(account).leave()) throw new Refusal("Logout ditolak server. Tunggu selepas bertarung.");
				plays.delete(account.id);
				return {};
			},
		},
	};
}
