// The codec of one connection to the map server: whole packets in, events out; commands in, packets out. It keeps only
// what every feature needs. Each feature keeps its own state on it and takes part through its three ordered lists.

import type { CharacterRecord } from "../data/character-record";
import { packet } from "./client-packet";
import type { ClientCommand } from "./commands";
import type { NewEvent, ServerEvent } from "./events";
import { protocol } from "./features/all";
import type { Emit, Protocol } from "./protocol";
import { HV_TCP_DATA } from "./tables";
import { type Position, u16, withoutGat } from "./wire";

/** What the session asks of its link. */
interface LinkControl {
	accept(position: Position, sex: number): void;
	/** The own class changed to one whose skill catalog is missing. */
	catalog(rawClass: number, catalogClass: number): void;
	/** The server's answer to a logout. */
	restart(success: boolean): void;
}

/** The gateway may write the numbers of account and character as text. */
export type MapCharacter = Omit<CharacterRecord, "account_id" | "char_id"> & {
	account_id?: number | string;
	char_id: number | string;
};

const WRONG_LENGTH = "Panjang paket server tidak sah.";

/** The event of the packet being read belongs to nobody yet. All others are copied, which costs more than reading them. */
let unshared: NewEvent | undefined;

export class MapSession {
	/** Also the own unit's number on the map. */
	readonly account: number;
	readonly charId: number;
	readonly name: string;
	map: string;
	/** Rises with every map, so that nothing meant for one map reaches the next. */
	generation: number;
	/** The `seq` of the last event. */
	sequence = 0;
	private numbered = 0;
	/** The server knows that this map is loaded. */
	ready = false;
	accepted = false;
	private readonly emitThrough: Emit;

	constructor(
		character: MapCharacter,
		generation: number,
		readonly onEvent: (event: ServerEvent) => void,
		/** Sends what no command asked for: answers to the server and the session's own questions. */
		readonly write: (bytes: Uint8Array) => void,
		readonly control: LinkControl,
		private readonly features: Protocol = protocol,
	) {
		this.emitThrough = features.levels.reduceRight((next, level) => level(next), stampAndSend);
		this.account = Number(character.account_id);
		this.charId = Number(character.char_id);
		this.name = character.name;
		this.map = withoutGat(String(character.location || "dovezave"));
		this.generation = generation;
		features.begin(this, character);
	}

	/** Everything that belongs to one map ends with it. */
	leaveFor(map: string): void {
		this.generation += 1;
		this.ready = false;
		this.map = map;
		this.features.leave(this);
	}

	/** For what waits for an answer, such as an invitation: nobody else has the number, and the answer names it. */
	newNumber(): number {
		this.numbered += 1;
		return this.numbered;
	}

	emit(event: NewEvent): void {
		this.emitThrough(this, event);
	}

	/** Takes one whole packet of the server. */
	decode(bytes: Uint8Array): void {
		const { length } = bytes;
		const kind = length < 2 ? undefined : this.features.packets.get(u16(bytes));
		if (!kind) throw new Error(WRONG_LENGTH);
		if (kind.length < 0 ? length < 4 || u16(bytes, 2) !== length : kind.length !== length)
			throw new Error(WRONG_LENGTH);
		this.features.hear(this);
		for (const reader of kind.readers) {
			const answer = reader(this, bytes);
			if (answer === false) continue;
			if (answer) {
				unshared = answer;
				this.emit(answer);
			}
			return;
		}
	}

	/** The command's packet, or null when nothing is to be sent. An error carries the text for the player. */
	command(command: ClientCommand): Uint8Array | null {
		if (command.generation !== this.generation) return null;
		if (command.type === "ready") {
			if (this.ready) return null;
			const loaded = packet("LoadEndAck");
			this.ready = true;
			return loaded;
		}
		if (!this.ready) return null;
		for (const writer of this.features.writers.get(command.type) ?? []) {
			const answer = writer(command, this);
			if (answer !== undefined) return answer;
		}
		throw new Error("Arahan HV tidak disokong.");
	}
}

/** The last level: it numbers the event and hands a copy to the link. */
function stampAndSend(session: MapSession, event: NewEvent): void {
	const sent = (event === unshared ? event : { ...event }) as ServerEvent;
	unshared = undefined;
	session.sequence += 1;
	sent.seq = session.sequence;
	sent.generation = session.generation;
	const { skill } = sent as { skill?: number };
	const label = skill === undefined ? undefined : HV_TCP_DATA.labels[skill];
	if (label) {
		sent.skillKey = label[0];
		sent.skillName = label[1];
	}
	session.onEvent(sent);
}
