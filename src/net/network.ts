// The online session, for everybody who asks something of it. There is none before the start, and tests bring their own.

import type { NewCommand } from "./commands";
import type { GameNetwork } from "./game-network";

export const gameNetwork = (): GameNetwork | undefined => globalThis.HV_GameNetwork;

/** False when nobody took the command. */
export const send = (command: NewCommand): boolean => Boolean(gameNetwork()?.send(command));
