// A map session for tests, with everything it says kept for reading.

import type { ClientCommand, NewCommand } from "./commands";
import type { ServerEvent } from "./events";
import { type MapCharacter, MapSession } from "./map-session";
import type { Protocol } from "./protocol";

const GENERATION = 3;

export function sessionOnTrial(character: Partial<MapCharacter> = {}, protocol?: Protocol) {
	const events: ServerEvent[] = [];
	const written: number[][] = [];
	const asked: unknown[][] = [];
	const session = new MapSession(
		{ account_id: "2000001", char_id: 150000, name: "Ayu", class: 7, location: "dovezave.GAT", ...character },
		GENERATION,
		(event) => events.push(event),
		(bytes) => written.push([...bytes]),
		{
			accept: (...given) => asked.push(["accept", ...given]),
			catalog: (...given) => asked.push(["catalog", ...given]),
			restart: (...given) => asked.push(["restart", ...given]),
		},
		protocol,
	);
	return {
		session,
		events,
		written,
		asked,
		/** What the packet made the session say. */
		hear(packet: Uint8Array): ServerEvent[] {
			events.length = 0;
			session.decode(packet);
			return [...events];
		},
		/** The command's packet as numbers, or null. */
		say(command: NewCommand): number[] | null {
			const bytes = session.command({ generation: session.generation, ...command } as ClientCommand);
			return bytes && [...bytes];
		},
	};
}
