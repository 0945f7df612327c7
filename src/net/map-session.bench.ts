// A busy minute of the map server's packets, read by the map session and by protodef's interpreter.

import protodef from "protodef";
import type { Measured } from "../../commands/measured";
import { busyMinute } from "../../practice/busy-minute.fixture";
import tables from "../data/made/server-packets";
import { fromBase64, toBase64 } from "../shell/base64";
import { MapSession } from "./map-session";

type Fields = [name: string, type: string][];
const { server } = tables as { server: { ids: number[]; fields: Fields }[] };

/** The structures of the same definitions, in protodef's words. */
function interpreter(): (bytes: Buffer) => void {
	// Both this false and the one given to addType turn off protodef's validation of the
	// definitions.
	const proto = new protodef.ProtoDef(false);
	const numbers: Record<string, string> = { size: "lu16", u64: "lu64" };
	// Gives names such as i16 to "li16" and u32 to "lu32". The l stands for little-endian, and
	// single bytes go without it.
	for (const width of [8, 16, 32])
		for (const sign of ["u", "i"]) numbers[`${sign}${width}`] = `${width === 8 ? "" : "l"}${sign}${width}`;
	const bits = (...sizes: [name: string, size: number][]) => [
		"bitfield",
		sizes.map(([name, size]) => ({ name, size, signed: false })),
	];
	const typeOf = (type: string): unknown => {
		// Positions are packed in bits: a cell takes 10 + 10 + 4 = 24 bits, three bytes, and a
		// walk 4 × 10 + 8 = 48 bits, six bytes.
		if (type === "cell") return bits(["x", 10], ["y", 10], ["dir", 4]);
		if (type === "walk") return bits(["x", 10], ["y", 10], ["toX", 10], ["toY", 10], ["rest", 8]);
		const count = /^text(\d+)$/.exec(type)?.[1];
		if (count) return ["text", { count: Number(count) }];
		// Plain text gets count 0, which means up to the packet's end. A type that is not known
		// here becomes void, which reads no bytes.
		return numbers[type] ?? (type === "text" ? ["text", { count: 0 }] : "void");
	};
	const text = (buffer: Buffer, offset: number, { count }: { count: number }) => {
		// The value ends at the first zero byte, if that lies within the field, but the size is
		// that of the whole field. The next field would otherwise be read from the padding.
		const end = count ? offset + count : buffer.length;
		const zero = buffer.indexOf(0, offset);
		const value = buffer.toString("utf8", offset, zero < 0 || zero > end ? end : zero);
		return { value, size: end - offset };
	};
	proto.addType("text", [text, () => 0, () => 0, undefined], false);
	// A structure is registered under the first of its numbers, and the reader below picks it by
	// the packet's two leading bytes.
	for (const { ids, fields } of server)
		proto.addType(`packet${ids[0]}`, [
			"container",
			[["id", "u16"], ...fields].map(([name, type]) => ({ name, type: typeOf(type!) })),
		]);
	return (bytes) => {
		proto.read(bytes, 0, `packet${bytes.readUInt16LE(0)}`, {});
	};
}

/** The best of some rounds, in which all take their turns: the others only measured what else the machine did. */
function fastest(rounds: number, ...works: (() => void)[]): number[] {
	// Infinity lets the first round's time win whatever it is.
	const best = works.map(() => Number.POSITIVE_INFINITY);
	for (let round = 0; round < rounds; round++)
		works.forEach((work, index) => {
			const started = performance.now();
			work();
			best[index] = Math.min(best[index]!, performance.now() - started);
		});
	return best;
}

export default async function measure(): Promise<Measured[]> {
	const minute = busyMinute();
	let events = 0;
	// The session reports to these; empty ones keep the host's work out of the measurement.
	const control = { accept() {}, catalog() {}, restart() {} };
	const session = new MapSession(
		{ account_id: 1, char_id: 1, name: "Ayu" },
		1,
		() => {
			events += 1;
		},
		() => {},
		control,
	);
	const read = interpreter();
	// protodef reads Buffers. They are made before the clock starts, so the conversion does not
	// count against it.
	const buffers = minute.map((bytes) => Buffer.from(bytes));
	const [ours, theirs] = fastest(
		40,
		() => {
			for (const bytes of minute) session.decode(bytes);
		},
		() => {
			for (const bytes of buffers) read(bytes);
		},
	);
	if (events < minute.length) throw new Error("Some packets gave no event.");

	const frame = minute.slice(0, 500).map(toBase64);
	// Here the decoding from base64 is inside the timed work, as it is part of what a frame would
	// pay; the encoding above is not.
	const [frameMs] = fastest(60, () => {
		for (const packet of frame) session.decode(fromBase64(packet));
	});

	// Packets divided by milliseconds gives a speed, so more is better in the first row, while the
	// second is a time.
	return [
		{
			name: "Map packets read in a busy minute (goal: ten times protodef's interpreter)",
			value: minute.length / ours!,
			unit: "packets/ms",
			reference: minute.length / theirs!,
		},
		{ name: "500 map packets out of base64 in one frame", value: frameMs!, unit: "ms", reference: 1 },
	];
}
