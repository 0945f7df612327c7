// The way to the map server: over the host's socket, or relayed by the gateway where there is none. Whoever plays
// doesn't know which.

import type { CharacterRecord } from "../data/character-record";
import type { OnFailure, OnReply } from "./gateway-requests";
import type { MapCharacter } from "./map-session";

/** The gateway's character as it stands on the map. */
export type EnteredCharacter = MapCharacter & {
	lastX?: number;
	lastY?: number;
	sex?: number | string;
	/** Only such a character plays online. */
	network?: boolean;
};

export type OnEntered = (character: EnteredCharacter & Pick<CharacterRecord, "name">) => void;

export interface MapLink {
	/** Takes a character onto its map. One of the two is called, once. */
	enter(charId: number, success: OnEntered, failure: OnFailure): void;
	/** The world is ready for events: first for those that came while it was made. */
	start(): void;
	/** Sends what waits in the queue as soon as the way is free. */
	flush(): void;
	/** Asks the map server first: it refuses in the middle of a fight, with status 400, and then the map goes on. */
	leave(success?: OnReply, failure?: OnFailure): void;
	close(): void;
}
