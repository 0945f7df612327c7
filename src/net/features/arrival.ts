// Coming onto a map, going on to the next one, and the server's word on leaving.

import type { NewEvent } from "../events";
import type { MapSession } from "../map-session";
import { type PacketReader, type ProtocolFeature, reading } from "../protocol";
import { numberAt, pos, textBetween, u16, withoutGat } from "../wire";

declare module "../events" {
	interface ServerEvents {
		warp: { map: string; x: number; y: number };
	}
}

/** Everything that belongs to one map ends with it. */
function warped(session: MapSession, b: Uint8Array): NewEvent {
	session.generation += 1;
	session.ready = false;
	session.cardSelection = null;
	session.cardPending = null;
	session.menu = null;
	session.producePending = null;
	// The server closes its storage without a word, and an open one would keep other features waiting for ever.
	session.storageActive = false;
	session.storage.clear();
	session.map = withoutGat(textBetween(b, 2, 18));
	return { type: "warp", map: session.map, x: u16(b, 18), y: u16(b, 20) };
}

const refused: PacketReader = (_session, b) => {
	throw new Error(`Sambungan map ditolak map-server (${b[2]}).`);
};

export const arrival: ProtocolFeature = {
	reads: {
		ZC_ACCEPT_ENTER: reading(["PACKET_ZC_ACCEPT_ENTER"], ({ fields }) => (session, b) => {
			const position = pos(b, fields.posDir![0]);
			session.accepted = true;
			session.control.accept(position, numberAt(b, fields.sex));
			return { type: "position", id: session.account, map: session.map, ...position };
		}),
		"0x91": warped,
		"0x92": () => {
			throw new Error("Warp antara map-server belum dikonfigurasi.");
		},
		"0xb3": (session, b) => {
			session.control.restart(b[2] === 1);
			return undefined;
		},
		"0x18b": (session) => {
			session.control.restart(false);
			return undefined;
		},
		"0x74": refused,
		"0x81": refused,
	},
};
