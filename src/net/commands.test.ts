/*
 * Checks which bytes a session writes for a player's command, and which commands it refuses. Plain
 * commands are read back with the practice reader and compared by field name, while refusals are
 * compared by the message shown. Skill menus run the other way round first: a server packet opens
 * the menu, then an answer or a cancel must give the expected leading bytes. Each case starts from
 * its own call of inTown.
 */
import { expect, it } from "vitest";
import { readClientPacket, serverPacket } from "../../practice/packets";
import type { NewCommand } from "./commands";
import { sessionOnTrial } from "./session.fixture";

const OWN = 2000001;

/**
 * The "ready" has to come first, because no other command goes out before it.
 */
function inTown() {
	const trial = sessionOnTrial();
	trial.say({ type: "ready" });
	return trial;
}

/** As the map server reads them. */
it.each<[NewCommand, string, object]>([
	[{ type: "move", x: 1023, y: 5 }, "WalkToXY", { to: { x: 1023, y: 5, dir: 0 } }],
	[{ type: "attack", target: 9 }, "ActionRequest", { target: 9, action: 7 }],
	[{ type: "attack", target: 9, continuous: false }, "ActionRequest", { action: 0 }],
	[{ type: "sit", sit: true }, "ActionRequest", { target: 0, action: 2 }],
	[{ type: "sit", sit: false }, "ActionRequest", { action: 3 }],
	[{ type: "skill", skill: 28, level: 4, target: 9 }, "UseSkillToId", { level: 4, skill: 28, target: 9 }],
	[{ type: "skillGround", skill: 89, level: 1, x: 2, y: 3 }, "UseSkillToPos", { skill: 89, level: 1, x: 2, y: 3 }],
	[{ type: "stat", stat: 13 }, "StatusUp", { stat: 13, amount: 1 }],
	[{ type: "use", index: 1001 }, "UseItem", { index: 1001, accountId: OWN }],
	[{ type: "storageGet", index: 1, amount: 30000 }, "MoveFromKafra", { index: 1, amount: 30000 }],
	[{ type: "npcNumber", target: 7, value: -2 }, "NpcAmountInput", { npc: 7, value: -2 }],
	[{ type: "npcString", target: 7, value: "" }, "NpcStringInput", { npc: 7, value: "" }],
	[{ type: "buy", itemId: 501, amount: 3 }, "NpcBuyListSend", { items: [{ amount: 3, itemId: 501 }] }],
	[{ type: "sell", index: 4, amount: 3 }, "NpcSellListSend", { items: [{ index: 4, amount: 3 }] }],
	[{ type: "chat", text: "  é hai " }, "GlobalMessage", { text: "Ayu : é hai" }],
	[{ type: "chat", text: "é".repeat(127) }, "GlobalMessage", { text: `Ayu : ${"é".repeat(127)}` }],
])("sends %j", (command, name, values) => {
	const sent = readClientPacket(Uint8Array.from(inTown().say(command)!));
	// Only the fields a row names are compared, so the second attack row can check its action
	// alone. The chat rows expect outer spaces trimmed and the speaker's name put in front.
	expect(sent).toMatchObject({ name, values });
});

// Several rows sit just past a limit that the table above reaches: x 1023 goes out and 1024 does
// not. Chat is bounded twice: 127 "é" pass with 254 bytes of UTF-8, yet 201 "a" are refused with
// fewer bytes. "constructor" is a name plain objects inherit, so a careless lookup by type would
// find something for it.
it.each<[NewCommand, string]>([
	[{ type: "move", x: 1024, y: 5 }, "Nilai arahan HV tidak sah."],
	[{ type: "use", index: 1 }, "Nilai arahan HV tidak sah."],
	[{ type: "drop", index: 2, amount: 0 }, "Nilai arahan HV tidak sah."],
	[{ type: "chat", text: " " }, "Mesej chat terlalu panjang."],
	[{ type: "chat", text: "a".repeat(201) }, "Mesej chat terlalu panjang."],
	[{ type: "chat", text: "é".repeat(128) }, "Mesej chat terlalu panjang."],
	[{ type: "npcString", target: 7, value: "a\0b" }, "Input NPC terlalu panjang."],
	[{ type: "constructor" } as never, "Arahan HV tidak disokong."],
])("refuses %j", (command, message) => {
	expect(() => inTown().say(command)).toThrow(message);
});

// The columns are the menu packet, its values, the answer, the bytes for that answer and the bytes
// for a cancel. Numbers stand low byte first: 0x8d, 3 is item 909.
it.each<[string, object, Omit<NewCommand<"skillMenuChoice">, "type" | "menuId">, number[], number[]]>([
	[
		"warpMenu",
		{ skill: 27, map1: "dovezave", map3: "cave01" },
		{ choice: 1 },
		[0x1b, 1, 27, 0, 0x63],
		[0x1b, 1, 27, 0, 0x63],
	],
	["autoSpellMenu", { skill2: 14 }, { choice: 0 }, [0xce, 1, 14, 0, 0, 0], [0xce, 1, 0, 0, 0, 0]],
	[
		"cookingMenu",
		{ listType: 11, items: [{ itemId: 300 }] },
		{ choice: 0 },
		[0x5b, 2, 11, 0, 44, 1],
		[0x5b, 2, 11, 0, 0, 0],
	],
	["identifyMenu", { items: [{ index: 4 }] }, { choice: 0 }, [0x78, 1, 4, 0], [0x78, 1, 255, 255]],
	["arrowMenu", { items: [{ itemId: 909 }] }, { choice: 0 }, [0xae, 1, 0x8d, 3], [0xae, 1, 0, 0]],
	[
		"repairMenu",
		{ items: [{ index: 4, itemId: 1101, refine: 7, slot: [1, 2, 3, 4] }] },
		{ choice: 0 },
		[0xfd, 1, 4, 0, 0x4d, 4, 7, 1, 0, 2, 0, 3, 0, 4, 0],
		[0xfd, 1, 255, 255, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0],
	],
])("answers and cancels a %s", (name, values, answer, chosen, cancelled) => {
	const { session, hear, say } = inTown();
	hear(serverPacket(name, values as never));
	// A choice outside the list must leave the menu open, since the next line still answers menu
	// 1.
	expect(() => say({ type: "skillMenuChoice", menuId: 1, choice: 9 })).toThrow("Nilai arahan HV tidak sah.");
	expect(say({ type: "skillMenuChoice", menuId: 1, ...answer })?.slice(0, chosen.length)).toEqual(chosen);
	expect(session.menu).toBeNull();
	hear(serverPacket(name, values as never));
	// The same packet opens a new menu under the next number, so the cancel has to name menu 2.
	expect(say({ type: "skillMenuCancel", menuId: 2 })?.slice(0, cancelled.length)).toEqual(cancelled);
});
