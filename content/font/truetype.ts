// Cuts a TrueType face down to the signs we need and gives each a new advance width. Outlines and hints stay as they
// are: a sign only gets more or less room, the same on both sides.

type Tables = Map<string, Buffer>;

/**
 * The directory starts at byte 12 with 16 bytes a row: tag, checksum, offset, length. The buffers
 * are views into the file, so whoever changes a table must copy it first.
 */
function tablesOf(file: Buffer): Tables {
	const tables: Tables = new Map();
	for (let index = 0; index < file.readUInt16BE(4); index++) {
		const row = 12 + index * 16;
		const offset = file.readUInt32BE(row + 8);
		tables.set(file.toString("latin1", row, row + 4), file.subarray(offset, offset + file.readUInt32BE(row + 12)));
	}
	return tables;
}

/** The sign table in its 32-bit form, which every free face has beside the 16-bit one. */
function glyphByCode(cmap: Buffer): (code: number) => number {
	// Only format 12 is read, and the first such table wins.
	for (let index = 0; index < cmap.readUInt16BE(2); index++) {
		const table = cmap.subarray(cmap.readUInt32BE(4 + index * 8 + 4));
		if (table.readUInt16BE(0) !== 12) continue;
		const groups = table.readUInt32BE(12);
		return (code) => {
			// Glyphs count up with the codes in a group: if 65 to 90 start at glyph 36, code 67
			// gives 38. Glyph 0 means that the sign is missing.
			for (let row = 16; row < 16 + groups * 12; row += 12) {
				const first = table.readUInt32BE(row);
				if (code >= first && code <= table.readUInt32BE(row + 4)) return table.readUInt32BE(row + 8) + code - first;
			}
			return 0;
		};
	}
	throw new Error("The face has no sign table that this program reads.");
}

const MORE_PARTS = 0x20;
const WIDE_ARGUMENTS = 0x01;
const ONE_SCALE = 0x08;
const TWO_SCALES = 0x40;
const FOUR_SCALES = 0x80;
const WIDTH_OF_PART = 0x200;

/** Where an outline put together from others names its parts. */
function* partsOf(outline: Buffer): Generator<number> {
	// An empty outline has no header to read, and a contour count of zero or more marks a plain
	// outline without parts.
	if (!outline.length || outline.readInt16BE(0) >= 0) return;
	for (let at = 10, flags = MORE_PARTS; flags & MORE_PARTS; ) {
		// Flags are read before the yield, so the caller may clear bits at this place without
		// upsetting the walk. Flags 0x29, for example, make a part of 4 + 4 + 2 = 10 bytes.
		flags = outline.readUInt16BE(at);
		yield at;
		at += 4 + (flags & WIDE_ARGUMENTS ? 4 : 2);
		at += flags & ONE_SCALE ? 2 : flags & TWO_SCALES ? 4 : flags & FOUR_SCALES ? 8 : 0;
	}
}

/**
 * Builds a format 4 table, whose codes are 16 bits wide, so a code above 0xffff would not fit.
 */
function signTable(glyphs: Map<number, number>): Buffer {
	const codes = [...glyphs.keys()].sort((a, b) => a - b);
	const runs: { first: number; last: number; glyph: number }[] = [];
	for (const code of codes) {
		const run = runs.at(-1);
		const glyph = glyphs.get(code)!;
		// A run goes on only while code and glyph both rise by one: 65 to 5 and 66 to 6 join, but
		// 67 to 9 opens a new run.
		if (run && run.last === code - 1 && run.glyph + code - run.first === glyph) run.last = code;
		else runs.push({ first: code, last: code, glyph });
	}
	// The format demands a last run ending at 0xffff; its delta of 1 wraps that code round to
	// glyph 0.
	runs.push({ first: 0xffff, last: 0xffff, glyph: 0 });
	const count = runs.length;
	const table = Buffer.alloc(12 + 16 + count * 8);
	table.writeUInt16BE(1, 2);
	table.writeUInt16BE(3, 4);
	table.writeUInt16BE(1, 6);
	table.writeUInt32BE(12, 8);
	const power = 2 ** Math.floor(Math.log2(count));
	// Search hints for readers that halve the list: 5 runs give power 4, hence 8, 2 and 2.
	const head = [4, 16 + count * 8, 0, count * 2, power * 2, Math.log2(power), (count - power) * 2];
	head.forEach((value, index) => {
		table.writeUInt16BE(value, 12 + index * 2);
	});
	// Ends, starts and deltas are parallel lists, with two spare bytes after the ends. The fourth
	// list stays zero, which tells readers to add the delta to the code: code 65 with glyph 3
	// stores 65474, and the sum wraps to 3.
	runs.forEach((run, index) => {
		const at = 26 + index * 2;
		table.writeUInt16BE(run.last, at);
		table.writeUInt16BE(run.first, at + 2 + count * 2);
		table.writeUInt16BE((run.glyph - run.first) & 0xffff, at + 2 + count * 4);
	});
	return table;
}

/**
 * The length must be a multiple of four, or the last read runs past the end.
 */
function checksum(data: Buffer): number {
	let sum = 0;
	for (let at = 0; at < data.length; at += 4) sum = (sum + data.readUInt32BE(at)) >>> 0;
	return sum;
}

/**
 * Five bytes get three of padding; eight get none.
 */
const whole = (data: Buffer): Buffer => Buffer.concat([data, Buffer.alloc(-data.length & 3)]);

function fileOf(tables: Tables): Buffer {
	const names = [...tables.keys()].sort();
	const power = 2 ** Math.floor(Math.log2(names.length));
	const head = Buffer.alloc(12 + names.length * 16);
	head.writeUInt32BE(0x10000, 0);
	[names.length, power * 16, Math.log2(power), (names.length - power) * 16].forEach((value, index) => {
		head.writeUInt16BE(value, 4 + index * 2);
	});
	const bodies: Buffer[] = [];
	let offset = head.length;
	names.forEach((name, index) => {
		const body = whole(tables.get(name)!);
		const row = 12 + index * 16;
		head.write(name, row, "latin1");
		head.writeUInt32BE(checksum(body), row + 4);
		head.writeUInt32BE(offset, row + 8);
		// The row holds the length without padding, while offsets advance by the padded length.
		head.writeUInt32BE(tables.get(name)!.length, row + 12);
		bodies.push(body);
		offset += body.length;
	});
	const file = Buffer.concat([head, ...bodies]);
	const headAt = file.readUInt32BE(12 + names.indexOf("head") * 16 + 8);
	// This sum counts only if the field it fills was zero until now, which cutFace sees to.
	file.writeUInt32BE((0xb1b0afba - checksum(file)) >>> 0, headAt + 8);
	return file;
}

/** The new width of a sign in thousandths of an em; `drawn` tells what the face's makers gave a sign. */
type Advance = (code: number, drawn: (code: number) => number) => number;

interface CutFace {
	file: Buffer;
	/** What the file now holds for a sign, in thousandths of an em. */
	advances: Map<number, number>;
}

/**
 * Glyphs are renumbered by their place in `kept`: the missing sign first, then the signs, then the
 * parts they are built from. All tables written below must follow that order.
 */
export function cutFace(source: Buffer, codes: Iterable<number>, advance: Advance): CutFace {
	const tables = tablesOf(source);
	const table = (name: string): Buffer => tables.get(name)!;
	const em = table("head").readUInt16BE(18);
	const longOffsets = table("head").readInt16BE(50) === 1;
	// Short offsets are stored halved.
	const offsetOf = (glyph: number): number =>
		longOffsets ? table("loca").readUInt32BE(glyph * 4) : table("loca").readUInt16BE(glyph * 2) * 2;
	const outlineOf = (glyph: number): Buffer => table("glyf").subarray(offsetOf(glyph), offsetOf(glyph + 1));
	const metrics = table("hhea").readUInt16BE(34);
	// Glyphs past the last full metric share its width and store only a bearing.
	const widthOf = (glyph: number): number => table("hmtx").readUInt16BE(Math.min(glyph, metrics - 1) * 4);
	const bearingOf = (glyph: number): number =>
		table("hmtx").readInt16BE(glyph < metrics ? glyph * 4 + 2 : metrics * 4 + (glyph - metrics) * 2);
	const glyphOf = glyphByCode(table("cmap"));
	const drawn = (code: number): number => Math.round((widthOf(glyphOf(code)) * 1000) / em);

	// Signs that share an outline may get different widths, so every sign has a place of its own.
	const kept: { from: number; width: number }[] = [{ from: 0, width: em }];
	const placeOfSign = new Map<number, number>();
	const advances = new Map<number, number>();
	for (const code of codes) {
		const from = glyphOf(code);
		// A missing sign gets no entry in `advances`, so callers can tell it apart.
		if (!from) continue;
		const thousandths = advance(code, drawn);
		advances.set(code, thousandths);
		placeOfSign.set(code, kept.length);
		kept.push({ from, width: Math.round((thousandths * em) / 1000) });
	}
	const placeOfPart = new Map<number, number>();
	const outlines: Buffer[] = [];
	// The list grows while this loop runs, so parts of parts are reached too. Each part is added
	// once, at its old width.
	for (let place = 0; place < kept.length; place++) {
		const outline = Buffer.from(outlineOf(kept[place].from));
		for (const at of partsOf(outline)) {
			const part = outline.readUInt16BE(at + 2);
			if (!placeOfPart.has(part)) {
				placeOfPart.set(part, kept.length);
				kept.push({ from: part, width: widthOf(part) });
			}
			outline.writeUInt16BE(placeOfPart.get(part)!, at + 2);
			// With this flag left on, the part's width would override the new one.
			outline.writeUInt16BE(outline.readUInt16BE(at) & ~WIDTH_OF_PART, at);
		}
		outlines.push(whole(outline));
	}

	// One entry more than there are glyphs: each outline ends where the next begins, and the first
	// offset stays 0.
	const loca = Buffer.alloc((kept.length + 1) * 4);
	const hmtx = Buffer.alloc(kept.length * 4);
	let offset = 0;
	kept.forEach(({ from, width }, place) => {
		offset += outlines[place].length;
		loca.writeUInt32BE(offset, (place + 1) * 4);
		hmtx.writeUInt16BE(width, place * 4);
		// Half the change goes to the left: from 1425 to 1305 units the bearing drops by 60.
		hmtx.writeInt16BE(bearingOf(from) + Math.round((width - widthOf(from)) / 2), place * 4 + 2);
	});
	const changed = (name: string, change: (data: Buffer) => void): Buffer => {
		const data = Buffer.from(table(name));
		change(data);
		return data;
	};
	// Version 3 of `post` carries no glyph names, so its 32-byte header is enough.
	const cut: Tables = new Map([
		["cmap", signTable(placeOfSign)],
		["glyf", Buffer.concat(outlines)],
		["loca", loca],
		["hmtx", hmtx],
		["post", changed("post", (data) => data.writeUInt32BE(0x30000, 0)).subarray(0, 32)],
		["maxp", changed("maxp", (data) => data.writeUInt16BE(kept.length, 4))],
	]);
	// Clears the file checksum before fileOf sums up, and marks the offsets in `loca` as 32-bit.
	cut.set(
		"head",
		changed("head", (data) => {
			data.writeUInt32BE(0, 8);
			data.writeInt16BE(1, 50);
		}),
	);
	cut.set(
		"hhea",
		changed("hhea", (data) => {
			data.writeUInt16BE(Math.max(...kept.map(({ width }) => width)), 10);
			data.writeUInt16BE(kept.length, 34);
		}),
	);
	// Tables not named here are dropped; those that refer to glyphs by number would no longer fit.
	for (const name of ["OS/2", "name", "cvt ", "fpgm", "prep"]) if (tables.has(name)) cut.set(name, table(name));
	return { file: fileOf(cut), advances };
}
