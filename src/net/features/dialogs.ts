// Talking to the townsfolk: their words, what they ask for, and the large picture that some show beside the dialog.

import { npcCutins } from "../../data/appearance";
import { LINE_BYTES } from "../../shell/chat-line";
import { packet } from "../client-packet";
import type { PacketReader, ProtocolFeature } from "../protocol";
import { linesFrom, number, textBetween, u32, unitNumber, utf8 } from "../wire";

interface NpcTarget {
	/** The NPC's unit number. */
	target: number;
}

declare module "../events" {
	interface ServerEvents {
		dialog: { npc: number; text: string; menu: boolean };
		dialogClear: { npc: number };
		/** The dialog waits for "next", or for "close". */
		dialogControl: { npc: number; next: boolean };
		dialogInput: { npc: number; number: boolean };
		/** `position` 0 to 4 shows the picture; every other one, and an empty name, only closes the last. */
		npcCutin: { name: string; position: number };
	}
}
declare module "../commands" {
	interface ClientCommands {
		npc: NpcTarget;
		npcNext: NpcTarget;
		npcClose: NpcTarget;
		npcMenu: NpcTarget & { choice: number };
		npcNumber: NpcTarget & { value: number };
		npcString: NpcTarget & { value?: string };
	}
}

const dialog =
	(menu: boolean): PacketReader =>
	(_session, b) => ({ type: "dialog", npc: u32(b, 4), text: linesFrom(b, 8), menu });

const control =
	(next: boolean): PacketReader =>
	(_session, b) => ({ type: "dialogControl", npc: u32(b, 2), next });

const input =
	(number: boolean): PacketReader =>
	(_session, b) => ({ type: "dialogInput", npc: u32(b, 2), number });

/** Its packet is described with the pictures, not in the packet tables. */
const { id: CUTIN, nameOffset, nameBytes, typeOffset } = npcCutins.wire;

export const dialogs: ProtocolFeature = {
	reads: {
		"0xb4": dialog(false),
		"0xb7": dialog(true),
		"0x8d6": (_session, b) => ({ type: "dialogClear", npc: u32(b, 2) }),
		"0xb5": control(true),
		"0xb6": control(false),
		"0x142": input(true),
		"0x1d4": input(false),
		[CUTIN]: (_session, b) => {
			const name = textBetween(b, nameOffset, nameOffset + nameBytes)
				.toLowerCase()
				.replace(/\.bmp$/, "");
			// No other name can be a picture; an empty one still closes the picture that is shown.
			return { type: "npcCutin", name: /^[a-z0-9_]{1,59}$/.test(name) ? name : "", position: b[typeOffset]! };
		},
	},
	writes: {
		npc: ({ target }) => packet("NpcClicked", "IB", [unitNumber(target), 0]),
		npcNext: ({ target }) => packet("NpcNextClicked", "I", [unitNumber(target)]),
		npcClose: ({ target }) => packet("NpcCloseClicked", "I", [unitNumber(target)]),
		npcMenu: ({ target, choice }) => packet("NpcSelectMenu", "IB", [unitNumber(target), number(choice, 1, 255)]),
		npcNumber: ({ target, value }) => packet("NpcAmountInput", "Ii", [unitNumber(target), value]),
		npcString: ({ target, value }) => {
			const written = utf8(value ?? "");
			if (written.length > LINE_BYTES || written.includes(0)) throw new Error("Input NPC terlalu panjang.");
			const payload = written.length ? written : Uint8Array.of(0);
			return packet("NpcStringInput", "HI", [8 + payload.length, unitNumber(target)], payload);
		},
	},
};
