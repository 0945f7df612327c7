// What is said within earshot, the server's notices, and faces pulled at one another.

import { packet } from "../client-packet";
import type { NewEvent } from "../events";
import type { MapSession } from "../map-session";
import { spokenLine } from "../player-words";
import { type ProtocolFeature, reading } from "../protocol";
import { number, numberAt, textFrom, u32, utf8 } from "../wire";

declare module "../events" {
	interface ServerEvents {
		/** A notice for the player. */
		message: { message: string };
		chat: { source: number; system: boolean; text: string; color?: string };
		emote: { id: number; emotion: number };
	}
}
declare module "../commands" {
	interface ClientCommands {
		emote: { emotion: number };
		chat: { text?: string };
	}
}

/**
 * The text starts at byte 12, so 13 bytes is the shortest packet that holds any of it.
 */
function colouredChat(_session: MapSession, b: Uint8Array): NewEvent {
	if (b.length < 13) throw new Error("Mesej warna server tidak sah.");
	// Each part needs two digits: 255, 10, 0 becomes #ff0a00, where without the padding it would
	// shrink to #ffa0.
	const color = `#${[b[8]!, b[9]!, b[10]!].map((part) => part.toString(16).padStart(2, "0")).join("")}`;
	return { type: "chat", source: u32(b, 4), system: true, color, text: textFrom(b, 12) };
}

/** The server sends the player's own words back under the number that its notices have. */
function ownChatOrNotice({ account, name }: MapSession, b: Uint8Array): NewEvent {
	const text = textFrom(b, 4);
	// The chat order below sends words with this same prefix, which is how they are known again.
	// They get the account as their source; anything else counts as a notice from 0.
	const own = text.startsWith(`${name} : `);
	return { type: "chat", source: own ? account : 0, system: !own, text };
}

export const chat: ProtocolFeature = {
	reads: {
		"0x2c1": colouredChat,
		"0x8d": (_session, b) => ({ type: "chat", source: u32(b, 4), system: false, text: textFrom(b, 8) }),
		"0x8e": ownChatOrNotice,
		"0x9a": (_session, b) => ({ type: "chat", source: 0, system: true, text: textFrom(b, 4) }),
		ZC_EMOTION: reading(["PACKET_ZC_EMOTION"], ({ fields }) => (_session, b) => ({
			type: "emote",
			id: numberAt(b, fields.GID),
			emotion: numberAt(b, fields.type),
		})),
	},
	writes: {
		emote: ({ emotion }) => packet("Emotion", "B", [number(emotion, 0, 255)]),
		chat: ({ text }, { name }) => {
			// The name goes out as part of the text, and ownChatOrNotice relies on exactly this
			// form.
			const payload = utf8(`${name} : ${spokenLine(text, "Mesej chat terlalu panjang.")}`);
			// The length counts bytes after encoding, not characters, plus 4 for the packet's
			// number and the length itself. "Ayu : hai" has 9 bytes, so 13 is sent.
			return packet("GlobalMessage", "H", [4 + payload.length], payload);
		},
	},
};
