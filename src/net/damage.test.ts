// Whatever arrives, the session either reads it or refuses it in words that a player can be shown.

import { expect, it } from "vitest";
import { busyMinute, chanceFrom } from "../../practice/busy-minute.fixture";
import { serverPacket } from "../../practice/packets";
import { sessionOnTrial } from "./session.fixture";
import { HV_TCP_DATA } from "./tables";

/** The client's own words for a field that no table has: then the reader is wrong, not the packet. */
const OWN_FAULT = "tiada dalam jadual paket";

const LOST = "what should be a number or a text";
/**
 * JSON.stringify drops undefined fields and writes NaN as null, so neither would show in the text.
 * This replacer sees the values first and puts a findable mark in their place.
 */
const findLost = (_name: string, value: unknown) => (value === undefined || Number.isNaN(value) ? LOST : value);

/**
 * One session takes all the packets in turn, so whatever state a damaged one leaves behind meets
 * the next. Both counts go back so that a test can tell it exercised reading as well as refusing.
 */
function survive(packets: Iterable<Uint8Array>): { read: number; refused: number } {
	const { session, events, say } = sessionOnTrial();
	say({ type: "ready" });
	let read = 0;
	let refused = 0;
	for (const packet of packets) {
		try {
			session.decode(packet);
			read += 1;
		} catch (error) {
			// What the language itself throws nobody has written for a player.
			expect((error as Error).constructor, String((error as Error).stack)).toBe(Error);
			expect((error as Error).message).not.toContain(OWN_FAULT);
			refused += 1;
		}
		// Runs after a refusal too, so events sent before the error are checked as well.
		for (const event of events) expect(JSON.stringify(event, findLost)).not.toContain(LOST);
		events.length = 0;
	}
	return { read, refused };
}

it("survives packets of every kind filled with anything", () => {
	const chance = chanceFrom(1);
	function* anything() {
		const lengths = Object.entries(HV_TCP_DATA.lengths);
		for (let round = 0; round < 60; round++)
			for (const [id, length] of lengths) {
				// A negative length in the table marks a packet of variable length. It gets at
				// least 4 bytes, room for its number and its own length.
				const packet = Uint8Array.from({ length: length! < 0 ? 4 + chance(120) : length! }, () => chance(256));
				packet[0] = Number(id) & 255;
				packet[1] = Number(id) >> 8;
				// The true length goes in, low byte first, so that the random rows get read
				// instead of the packet failing on its length. The 0 as high byte holds only while
				// packets stay below 256 bytes.
				if (length! < 0) packet.set([packet.length, 0], 2);
				yield packet;
			}
	}
	const { read, refused } = survive(anything());
	expect(read).toBeGreaterThan(refused);
	expect(refused).toBeGreaterThan(500);
});

it("survives a damaged minute", () => {
	const chance = chanceFrom(2);
	// Lists are repeated 200 times among the ordinary traffic, so cuts often land inside a row.
	const lists = [
		serverPacket("inventorylistequipType", { items: [{ index: 2 }, { index: 3 }] }),
		serverPacket("skillList", { skills: [{ id: 1 }] }),
		serverPacket("partyinfo", { members: [{ AID: 1 }] }),
	];
	const damaged = [...busyMinute(20), ...Array(200).fill(lists).flat()].map((whole: Uint8Array) => {
		// The slice is also a copy. The repeated lists are the same three arrays, and without it
		// the hits would pile up in them. When chance(4) gives 0 the packet is cut, possibly to
		// nothing, which is why the next loop checks the length.
		const packet = whole.slice(0, chance(4) ? whole.length : chance(whole.length));
		for (let hits = chance(4); hits > 0 && packet.length; hits--) packet[chance(packet.length)] = chance(256);
		return packet;
	});
	const { read, refused } = survive(damaged);
	expect(read).toBeGreaterThan(500);
	expect(refused).toBeGreaterThan(500);
});
