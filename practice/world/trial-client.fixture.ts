// A client for the small world of tests: what its player sees comes from the client's own codec, without a socket.

import type { ClientCommand, NewCommand } from "../../src/net/commands";
import type { ServerEvent } from "../../src/net/events";
import { MapSession } from "../../src/net/map-session";
import { readClientPacket } from "../packets";
import type { Character } from "../people";
import type { Trial, TrialWorld } from "./trial-world.fixture";

export interface TrialClient extends Trial {
	session: MapSession;
	events: ServerEvent[];
	/** Puts a packet of the client on the wire. */
	sends(packet: Uint8Array): void;
	/** Hears each event as it comes. */
	listen?: ((event: ServerEvent) => void) | undefined;
	/** Gives a command as a window would. */
	does(command: NewCommand): void;
}

/** The screen that the player looks at, as far as the line to the server has to do with it. */
interface Screen {
	spawnNotificationPopup(text: string): void;
	rejectQueuedSocialCommand(command: ClientCommand): void;
}

const FLUSH_MS = 16;

/**
 * Gives a window's command to the client as the real line does: a moment later, and what isn't sent comes back. `isCut`
 * loses what has been sent.
 */
export function passOn(client: TrialClient, screen: Screen, command: NewCommand, isCut = (): boolean => false): true {
	setTimeout(() => {
		const whole = { generation: client.session.generation, ...command } as ClientCommand;
		try {
			const bytes = client.session.command(whole);
			if (bytes) {
				if (!isCut()) client.sends(bytes);
				return;
			}
		} catch (error) {
			screen.spawnNotificationPopup((error as Error).message);
		}
		screen.rejectQueuedSocialCommand(whole);
	}, FLUSH_MS);
	return true;
}

export function clientIn(home: TrialWorld, more: Partial<Character> = {}, job = 0): TrialClient {
	const early: Uint8Array[] = [];
	let session: MapSession | undefined;
	const trial = home.join(job, undefined, more, (packet) => (session ? session.decode(packet) : early.push(packet)));
	const { player } = trial;
	const { id, name, map } = player.character;
	const events: ServerEvent[] = [];
	const send = (bytes: Uint8Array): void => home.world.answer(player, readClientPacket(bytes));
	session = new MapSession(
		{ account_id: String(player.id), char_id: id, name, class: job, location: map },
		1,
		(event) => {
			events.push(event);
			client.listen?.(event);
		},
		send,
		{ accept() {}, catalog() {}, restart() {} },
	);
	const does = (command: NewCommand): void => {
		const bytes = session!.command({ generation: session!.generation, ...command } as never);
		if (bytes) send(bytes);
	};
	const client: TrialClient = { ...trial, session, events, sends: send, does };
	for (const packet of early) session.decode(packet);
	does({ type: "ready" });
	return client;
}
