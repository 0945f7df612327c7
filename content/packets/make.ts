// Writes the client's packet tables (packets.ts) and the practice server's (server-packets.ts) from one description.

import { readFileSync } from "node:fs";
import { writeTable } from "../output";
import { type Packet, readDefinitions, type Structure, widthOf } from "./read";

/**
 * Runs before either table is written, so a mistake in the definitions stops the program and
 * leaves both tables as they were.
 */
const definitions = readDefinitions(readFileSync(new URL("map-server.txt", import.meta.url), "utf8"));
const { version, limits, skills, structs, server, client } = definitions;

/**
 * Adds up widths from `start`: 2 for packets, whose number comes first, 0 for rows. A u32 and then
 * a cell in a packet give [2, 4] and [6, 3]. An open field gets width 0.
 */
function places(fields: Structure["fields"], start: number): Record<string, [offset: number, width: number]> {
	let offset = start;
	return Object.fromEntries(
		fields.map(([name, type]) => {
			const place = [name, [offset, widthOf(type)]];
			offset += widthOf(type);
			return place;
		}),
	);
}

/**
 * The offsets follow the order of the fields only while no field's name is a whole number, which
 * objects put first, and no name occurs twice in a packet.
 */
const rowOf = ({ length, fields }: Packet, id: number) => ({
	id,
	length,
	offsets: Object.values(places(fields, 2)).map(([offset]) => offset),
});

// `commandVariants` has a row for every number of a client packet; `commandPackets`, `ids` and
// `lengths` go by the first alone. In `layouts` a later entry of the same name replaces an earlier
// one: rows, then server, then client.
writeTable("packets", {
	commandPackets: Object.fromEntries([...client.values()].map((one) => [`parse_${one.name}`, rowOf(one, one.ids[0]!)])),
	commandVariants: Object.fromEntries(
		[...client.values()].map((one) => [
			`parse_${one.name}`,
			Object.fromEntries(one.ids.map((id) => [id, rowOf(one, id)])),
		]),
	),
	ids: Object.fromEntries([...server.values()].map(({ name, ids }) => [name, ids[0]])),
	lengths: Object.fromEntries([...server.values()].map(({ ids, length }) => [ids[0], length])),
	layouts: Object.fromEntries([
		...[...structs].map(([name, { size, fields }]) => [name, { size, fields: places(fields, 0) }]),
		...[...server.values(), ...client.values()]
			.filter(({ layout }) => layout)
			.map(({ layout, size, fields }) => [layout, { size, fields: places(fields, 2) }]),
	]),
	labels: Object.fromEntries(skills),
	limits: Object.fromEntries(limits),
	version,
});

/**
 * Leaves out the layout name; the fields stay pairs of name and type, without offsets.
 */
const plain = ({ name, ids, length, size, fields }: Packet) => ({ name, ids, length, size, fields });

writeTable("server-packets", {
	version,
	limits: Object.fromEntries(limits),
	structs: Object.fromEntries(structs),
	server: [...server.values()].map(plain),
	client: [...client.values()].map(plain),
});
