// Coming onto a map, going on to the next one, and the server's word on leaving.

import { type PacketReader, type ProtocolFeature, reading } from "../protocol";
import { numberAt, pos, textBetween, u16, withoutGat } from "../wire";

declare module "../events" {
	interface ServerEvents {
		warp: { map: string; x: number; y: number };
	}
}

const warped: PacketReader = (session, b) => {
	// The session moves on first, because the event below takes its map name from the session. The
	// name lies in bytes 2 to 17, right before the coordinates.
	session.leaveFor(withoutGat(textBetween(b, 2, 18)));
	return { type: "warp", map: session.map, x: u16(b, 18), y: u16(b, 20) };
};

/**
 * Two packets share this reader, and both carry their reason in byte 2. The throw leaves accepted
 * untouched.
 */
const refused: PacketReader = (_session, b) => {
	throw new Error(`Sambungan map ditolak map-server (${b[2]}).`);
};

export const arrival: ProtocolFeature = {
	reads: {
		ZC_ACCEPT_ENTER: reading(["PACKET_ZC_ACCEPT_ENTER"], ({ fields }) => (session, b) => {
			const position = pos(b, fields.posDir![0]);
			// The position is read first, so the session is marked as accepted only after that has
			// worked.
			session.accepted = true;
			session.control.accept(position, numberAt(b, fields.sex));
			return { type: "position", id: session.account, map: session.map, ...position };
		}),
		"0x91": warped,
		"0x92": () => {
			throw new Error("Warp antara map-server belum dikonfigurasi.");
		},
		"0xb3": (session, b) => {
			// Only a 1 counts as yes; other values are passed on as false, the same as packet
			// 0x18b.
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
