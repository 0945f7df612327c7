/*
 * Feeds small texts to readDefinitions, one right definition of each kind but limits, then one
 * mistake at a time, and checks the measured sizes and the messages.
 */
import { expect, it } from "vitest";
import { readDefinitions } from "./read";

it("measures packets and rows by their fields", () => {
	const { structs, server, client, skills, version } = readDefinitions(`
# A note.
version 7
skill 28 al_heal Holy Light
struct ROW id:u16 slot:cards
server list 0xb00 (LIST) length:size name:text24
	rows:ROW[]
client ask 0x90,0x91 target:u32 to:cell
`);
	// ROW is 2 + 8 = 10 bytes. Below, list has 2 + 2 + 24 = 28 before its open rows, and ask 2 + 4
	// + 3 = 9.
	expect([version, skills.get(28), structs.get("ROW")?.size]).toEqual([7, ["al_heal", "Holy Light"], 10]);
	expect(server.get("list")).toMatchObject({ ids: [0xb00], length: -1, size: 28, layout: "LIST" });
	expect(client.get("ask")).toMatchObject({ ids: [0x90, 0x91], length: 9 });
});

// "constructor" is there because every plain object inherits a property of that name. toThrow
// looks for a part of the message, so the quoted line after it does not matter.
it.each([
	["server a 1 x:u16\nserver b 1", "a has this number already."],
	["server a 1\nserver a 2", "a is defined twice."],
	["struct A x:u24", 'No field has the type "u24".'],
	["struct A x:constructor", 'No field has the type "constructor".'],
	["server a 1 x:text", "A packet with an open field begins with its size."],
	["server a 1 s:size x:text y:u8", "x is open, and so must be the last field."],
	["server a 1 s:size x:ROW[]", "ROW[] is not defined."],
	["server a zero", '"zero" is no number.'],
	["sever a 1", '"sever" is no definition.'],
])("tells an operator what is wrong with %j", (text, message) => {
	expect(() => readDefinitions(text)).toThrow(message);
});
