// What the network asks of the world session. It stands in a room below and grows feature by feature, so every
// operation is looked up at the moment of need, and one that is missing is skipped.

import type { ClientCommand } from "./commands";
import type { ServerEvent } from "./events";

export interface ServerWorld {
	receiveServerEvent(event: ServerEvent): void;
	/** The map session is over: back to the log-in screen with this message. */
	handleServerDisconnect(message: string): void;
	showConnectionStatus(visible: boolean): void;
	cancelServerWalkRoute(): void;
	/** A command that will not be sent: whoever waits for its answer may stop waiting. */
	rejectQueuedSocialCommand(command: ClientCommand): void;
	spawnNotificationPopup(text: string, color: string): void;
}

export function world(): Partial<ServerWorld> | undefined {
	return (globalThis as { GameplayTest?: Partial<ServerWorld> }).GameplayTest;
}
