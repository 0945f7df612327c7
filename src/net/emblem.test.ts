/*
 * Checks that a guild emblem survives being packed and unpacked, and that whatever isn't a valid
 * emblem is refused with one fixed message. A drawing of 576 colours and the raw picture file made
 * from it serve most tests, and none of them changes the originals. Node's own zlib packs data
 * independently, so the unpacking isn't tested only against its own counterpart. Small builders
 * make other kinds of picture or spoil one byte, and the last test damages files at random.
 */
import { deflateSync, constants as zlib } from "node:zlib";
import { expect, it } from "vitest";
import { chanceFrom } from "../../practice/busy-minute.fixture";
import { guildEmblem } from "./emblem";

const { encode, decode, inflate, bmp } = guildEmblem;
const REFUSED = "Emblem guild tidak sah.";

/** Every colour apart, the first pixel transparent. */
const drawing = Array.from({ length: 576 }, (_, at) => (at ? (at * 29_131) & 0xffffff : 0xff00ff));
/**
 * The raw picture file behind the drawing: a head of 54 bytes and 1728 of colours, 1782 in all.
 */
const plain = inflate(encode(drawing));

/** A picture in another of the forms that drawing programs write. */
function picture({ bits = 24, height = 24, head = 40, colours = 256, index = 0, more = 0 } = {}): Uint8Array {
	// A palette of four bytes a colour lies between head and pixels, but only at 8 bits. With 256
	// colours the pixels start at 14 + 40 + 1024 = 1078.
	const start = 14 + head + (bits === 8 ? colours * 4 : 0);
	// A row has 24 × bits / 8 bytes, which is 3 × bits, and there are 24 rows. The height argument
	// only goes into the head and doesn't change the size.
	const bytes = new Uint8Array(start + 24 * 3 * bits + more);
	const view = new DataView(bytes.buffer);
	bytes.set([66, 77]);
	for (const [at, value] of [
		[2, bytes.length],
		[10, start],
		[14, head],
		[18, 24],
		[22, height],
	] as const)
		view.setInt32(at, value, true);
	view.setUint16(26, 1, true);
	view.setUint16(28, bits, true);
	// Entries are stored blue, green, red, so entry 200 reads back as 0x0907c8.
	for (let colour = 0; bits === 8 && colour < colours; colour++) bytes.set([colour, 7, 9], 14 + head + colour * 4);
	// Only the first stored pixel is set; the others stay 0. Rows stored from the bottom put it at
	// place 23 × 24 of the result, rows stored from the top at 0.
	bytes[start] = index;
	return bytes;
}

/**
 * Works on a copy, because plain is shared. A negative position counts from the end, and a sum
 * above 255 wraps round within the byte.
 */
const changed = (bytes: Uint8Array, at: number, by: number): Uint8Array => {
	const copy = bytes.slice();
	copy[at < 0 ? copy.length + at : at]! += by;
	return copy;
};

it("sends a drawing as one stored picture that comes back the same", () => {
	const sent = encode(drawing);
	// 1782 bytes of file, 7 in front and 4 for the sum.
	expect(sent).toHaveLength(1793);
	// The length 1782 is 0x06f6, stored low byte first as f6 06, and then the same with every bit
	// turned over, 09 f9.
	expect([...sent.subarray(0, 7)]).toEqual([0x78, 0x01, 0x01, 0xf6, 0x06, 0x09, 0xf9]);
	const { pixels, rgba } = decode(sent);
	expect(pixels).toEqual(drawing);
	// The first pixel is magenta and so has alpha 0. The second is 29,131, or 0x0071cb, and
	// opaque.
	expect([...rgba.subarray(0, 8)]).toEqual([255, 0, 255, 0, 0, 0x71, 0xcb, 255]);
	expect(guildEmblem.preview(drawing)).toMatch(/^data:image\/png;base64,iVBORw0KGgo/);
	// One pixel too few, a colour above 24 bits, a fraction, and no drawing at all. The middle two
	// have the right length, so only the colour check can catch them.
	for (const wrong of [drawing.slice(1), [...drawing.slice(1), 0x1000000], [...drawing.slice(1), 1.5], undefined])
		expect(() => encode(wrong as number[])).toThrow(REFUSED);
});

it.each([
	["stored", { level: 0 }],
	["in the usual code", { strategy: zlib.Z_FIXED }],
	["in a code of its own", { level: 9 }],
	["in short blocks", { level: 9, memLevel: 1 }],
])("unpacks what others packed: %s", (_how, options) => {
	// A real picture, a long run of zeros, nothing at all, and bytes that vary. Two of them have
	// exactly 1800 bytes, the most that is allowed.
	const texts = [plain, new Uint8Array(1800), new Uint8Array(), Uint8Array.from({ length: 1800 }, (_, at) => at * at)];
	for (const text of texts) expect(inflate(deflateSync(text, options))).toEqual(text);
});

it("reads pictures of 256 colours, upside down, and with a longer head", () => {
	expect(bmp(picture({ bits: 8, index: 200 })).pixels[23 * 24]).toBe(0x0907c8);
	expect(bmp(picture({ bits: 8, colours: 16, index: 15, height: -24 })).pixels[0]).toBe(0x09070f);
	// 14 + 56 + 1728 + 2 makes 1800, so this is also the longest file that is still accepted.
	expect(bmp(picture({ head: 56, more: 2 })).pixels).toHaveLength(576);
	const upright = plain.slice();
	// Only the sign of the height changes. The row stored last, which was the top of the drawing,
	// is now read as the bottom one.
	new DataView(upright.buffer).setInt32(22, -24, true);
	expect(bmp(upright).pixels[23 * 24]).toBe(drawing[0]);
});

// Most cases break a single rule. Entry 16 of a 16-colour palette would begin where the pixels do;
// a head of 108 makes 1850 bytes. Adding 31 to the first packed byte keeps the zlib header
// divisible by 31, so only the packing method is wrong.
it.each([
	["a colour beyond the palette", () => bmp(picture({ bits: 8, colours: 16, index: 16 }))],
	["another colour depth", () => bmp(picture({ bits: 16 }))],
	["another height", () => bmp(picture({ height: 32 }))],
	["a size that isn't its own", () => bmp(changed(plain, 2, 1))],
	["a picture that begins behind its end", () => bmp(changed(plain, 13, 255))],
	["too long a picture", () => bmp(picture({ head: 108 }))],
	["only a head", () => bmp(plain.subarray(0, 54))],
	["nothing", () => inflate(new Uint8Array())],
	["one byte too many", () => inflate(deflateSync(new Uint8Array(1801)))],
	["a file that unpacks without end", () => inflate(deflateSync(new Uint8Array(1_000_000)).subarray(0, 2048))],
	["a wrong sum", () => inflate(changed(encode(drawing), -1, 1))],
	["another packing", () => inflate(changed(encode(drawing), 0, 31))],
	[
		"a byte between the picture and its sum",
		() => inflate(Uint8Array.of(...deflateSync(plain).subarray(0, -4), 0, ...deflateSync(plain).subarray(-4))),
	],
])("refuses %s", (_what, read) => {
	expect(read).toThrow(REFUSED);
});

it("reads what strangers have damaged, or refuses it", () => {
	const chance = chanceFrom(3);
	const packed = deflateSync(plain);
	for (let round = 0; round < 6000; round++) {
		// Raw pictures are damaged as well as packed ones, because in a packed file the sum would
		// catch most changes before the picture's own checks are reached.
		const [whole, read] = round % 2 ? ([packed, decode] as const) : ([plain, bmp] as const);
		const damaged = whole.slice(0, chance(9) ? undefined : chance(whole.length));
		// At least one byte is overwritten. About half of the writes aim at the first 54 bytes,
		// where a raw picture has its head; a write past the end of a shortened copy has no effect
		// on a typed array.
		for (let times = chance(4); times >= 0; times--) damaged[chance(chance(2) ? 54 : damaged.length)] = chance(256);
		try {
			// Some damage only alters colours, so a full picture is a valid outcome too. If this
			// check fails, its error lands in the catch, where its different message still fails
			// the test.
			expect(read(damaged).pixels).toHaveLength(576);
		} catch (error) {
			expect((error as Error).message).toBe(REFUSED);
		}
	}
});
