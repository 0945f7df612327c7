/*
 * Checks the byte helpers of the map link against worked examples: places, numbers, texts, base64,
 * command packets and the marks of crafted items. Most cases give raw bytes and the exact value
 * expected, so they fix the layout bit by bit. Refusals are matched by their message, so changing
 * an error text breaks a test here. Field offsets come from the packet tables instead of being
 * written out, while widths and command numbers show in the expected results. The tests share no
 * state and can run in any order.
 */
import { expect, it } from "vitest";
import { craftedItem } from "../data/crafted-items";
import { fromBase64, toBase64 } from "../shell/base64";
import { packet } from "./client-packet";
import { HV_TCP_DATA } from "./tables";
import { bytesField, field, linesFrom, movement, number, packedCell, pos, text, u32, utf8 } from "./wire";

const bytes = (...values: number[]) => Uint8Array.from(values);

it("packs and reads places on the map", () => {
	// Ten bits for x, ten for y, four for the direction. 150 >> 2 is 0x25; the low bits of 150 (2)
	// and the high bits of 200 (12) make 0x8c; the low bits of 200 (8) make 0x80.
	expect([...packedCell(150, 200)]).toEqual([0x25, 0x8c, 0x80]);
	expect(pos(bytes(0x25, 0x8c, 0x84))).toEqual({ x: 150, y: 200, dir: 4 });
	expect(pos(packedCell(1023, 1023))).toEqual({ x: 1023, y: 1023, dir: 0 });
	// The target starts in the middle of the third byte: 2 * 64 + (0x64 >> 2) is 153, and (0x64 &
	// 3) * 256 + 0xcc is 204. The sixth byte is not read.
	expect(movement(bytes(0x25, 0x8c, 0x82, 0x64, 0xcc, 0x88))).toEqual({ x: 150, y: 200, toX: 153, toY: 204 });
});

it("reads numbers by the packet tables, and never past the packet's end", () => {
	const { fields, size } = HV_TCP_DATA.layouts.PACKET_ZC_NOTIFY_ACT!;
	const blow = new Uint8Array(size).fill(0xff);
	// The lowest byte comes first, so this makes 0xfffffffe: 4294967294 unsigned, -2 signed.
	blow[fields.damage![0]] = 0xfe;
	expect(field(blow, "PACKET_ZC_NOTIFY_ACT", "damage")).toBe(4294967294);
	expect(field(blow, "PACKET_ZC_NOTIFY_ACT", "damage", true)).toBe(-2);
	expect(field(blow, "PACKET_ZC_NOTIFY_ACT", "div", true)).toBe(-1);
	// Ends three bytes into the member. A number needs its full width and throws, while
	// bytesField() returns the three bytes that are there.
	const cut = blow.subarray(0, fields.damage2![0] + 3);
	expect(() => field(cut, "PACKET_ZC_NOTIFY_ACT", "damage2")).toThrow("Panjang field HV tidak sah.");
	expect(bytesField(cut, "PACKET_ZC_NOTIFY_ACT", "damage2")).toHaveLength(3);
	expect(() => field(blow, "PACKET_ZC_ACCEPT_ENTER", "posDir")).toThrow("Saiz field HV tidak disokong.");
	const mail = new Uint8Array(HV_TCP_DATA.layouts.maillistinfo!.size);
	// The low half is 1 and the high half 2. Bit operators stop at 32 bits, so eight-byte numbers
	// are put together by multiplying.
	mail.set([1, 0, 0, 0, 2], 0);
	expect(field(mail, "maillistinfo", "MailID")).toBe(2 * 4294967296 + 1);
	expect(u32(bytes(0, 0, 0, 0x80))).toBe(2147483648);
});

// A broken sequence gives one replacement sign for the bytes it took, and reading goes on at the
// first byte that didn't fit: after 0xc3, the 0x28 is still read as "(".
it.each([
	["up to the first zero", [0x41, 0, 0x42], "A"],
	["two to four bytes a sign", [0xc3, 0xa9, 0xe2, 0x98, 0xba, 0xf0, 0x9f, 0x90, 0x99], "é☺🐙"],
	["a broken sign, and the next one again", [0xc3, 0x28], "\ufffd("],
	["one written too long", [0xe0, 0x80, 0x80], "\ufffd"],
	["half a pair", [0xed, 0xa0, 0x80], "\ufffd"],
	["bytes that begin nothing", [0xf5, 0x80, 0xc1], "\ufffd\ufffd\ufffd"],
	["a sign cut off at the end", [0xe2, 0x82], "\ufffd"],
	["beyond the last code point", [0xf4, 0x90, 0x80, 0x80], "\ufffd"],
])("reads texts: %s", (_case, given, expected) => {
	expect(text(bytes(...given))).toBe(expected);
});

it("lets no text from others make a line that looks like somebody else's", () => {
	const sly = utf8("Melati : hai\r\n[System]\tDuskmere:\x7f\u0085\u2028\u202emudnes");
	expect(text(sly)).toBe("Melati : hai  [System] Duskmere:    mudnes");
	// Nine bytes skip "Melati : ". Here the line break stays, whereas text() turns its two
	// characters into two blanks.
	expect(linesFrom(sly, 9)).toBe("hai\n[System] Duskmere:    mudnes");
});

it("writes texts as the platform does, whatever they hold", () => {
	// Covers lone halves of a surrogate pair and the last and first code points around the step
	// from two bytes to three.
	for (const written of ["Selamat datang", "é☺🐙", "\ud800x", "x\udc00", "\u07ff\u0800\uffff"])
		expect(utf8(written)).toEqual(new TextEncoder().encode(written));
	expect([...utf8(45)]).toEqual([0x34, 0x35]);
});

it("carries packets in base64, and refuses damaged ones", () => {
	// Lengths 0 to 69 meet every remainder by three, and so each form of padding.
	for (let length = 0; length < 70; length++) {
		const given = Uint8Array.from({ length }, (_, at) => at * 37 + length);
		expect(toBase64(given)).toBe(Buffer.from(given).toString("base64"));
		expect(fromBase64(toBase64(given))).toEqual(given);
	}
	expect(toBase64(new Uint8Array(30_000))).toHaveLength(40_000);
	// Padding inside the text is accepted and reads as zero bytes; only at the very end does it
	// shorten the result.
	expect([...fromBase64("QQ==QUJD")]).toEqual([0x41, 0, 0, 0x41, 0x42, 0x43]);
	for (const damaged of ["QUJ", "QU-D", "QUJé", "=QUJ", "===="])
		expect(() => fromBase64(damaged)).toThrow("Paket TCP rosak.");
});

it("lets only whole numbers of the range into a command", () => {
	expect(number(-2147483648, -2147483648, 2147483647)).toBe(-2147483648);
	for (const wrong of [3.5, "5", 256, -1, Number.NaN, undefined, null])
		expect(() => number(wrong, 0, 255)).toThrow("Nilai arahan HV tidak sah.");
});

it("builds the client's packets, and only whole ones", () => {
	// Two bytes of command number, then two numbers of four bytes, lowest byte first; -2 goes out
	// as 0xfffffffe.
	expect([...packet("NpcAmountInput", "Ii", [7, -2])]).toEqual([0x43, 1, 7, 0, 0, 0, 0xfe, 0xff, 0xff, 0xff]);
	// A name of exactly 24 bytes fills its room with no closing zero; 25 are refused below.
	expect([...packet("CreateParty2", "24sBB", ["n".repeat(24), 1, 0])].slice(-3)).toEqual([0x6e, 1, 0]);
	expect([...packet("Mail_refreshinbox", "BII", [0, 0, 0], [], 0x9e8)].slice(0, 2)).toEqual([0xe8, 9]);
	// "toString" is among them because every plain object inherits a member of that name, which
	// must not pass for a command.
	const wrong: [message: string, build: () => unknown][] = [
		["Nama map terlalu panjang.", () => packet("CreateParty2", "24sBB", ["n".repeat(25), 1, 0])],
		["Arahan HV tidak disokong.", () => packet("toString")],
		["Arahan HV tidak disokong.", () => packet("Mail_refreshinbox", "BII", [0, 0, 0], [], 0x9e9)],
		["Panjang packet GlobalMessage tidak sepadan map-server.", () => packet("GlobalMessage", "H", [6], [1])],
		["Panjang packet SkillUp tidak sepadan map-server.", () => packet("SkillUp", "H", [1, 2])],
		["Panjang packet SkillUp tidak sepadan map-server.", () => packet("SkillUp")],
		["Nilai arahan HV tidak sah.", () => packet("SkillUp", "H")],
	];
	for (const [message, build] of wrong) expect(build).toThrow(message);
});

it("knows who made a crafted item", () => {
	// The maker's number is split over the last two cards: 18928 + 2 * 65536 = 150000. The low
	// byte of 0x0a03 is the element.
	expect(craftedItem({ cards: [255, 0x0a03, 18928, 2] })).toEqual({
		forged: true,
		creatorId: 150000,
		element: 3,
		stars: 2,
	});
	expect(craftedItem({ cards: [254, 0, 1, 0] })?.forged).toBe(false);
	for (const plain of [{ cards: [0, 1, 2, 3] }, { cards: [255, 1, 2] }, {}, null])
		expect(craftedItem(plain)).toBeUndefined();
});
