// The player's commands as packets: walking, fighting, skills, items, NPCs, storage and chat.

import { packet } from "../client-packet";
import type { ClientCommand, ClientCommands } from "../commands";
import type { CommandEncoder, MapSession } from "../map-session";
import { HV_TCP_DATA } from "../tables";
import { number, packedCell, utf8 } from "../wire";
import { cardCommands } from "./cards";

const ID = 4294967295;
const LAST_INDEX = HV_TCP_DATA.limits.inventory + 1;
/**
 * The largest amount one command may name, for dropping, storing, buying and selling alike.
 */
const STACK = 30_000;
const LAST_CELL = 1023;
const CHAT_CHARACTERS = 200;
const CHAT_BYTES = 254;
const STAND_UP = 3;
const SIT_DOWN = 2;
const HIT_ONCE = 0;
const KEEP_HITTING = 7;

const unit = (value: unknown): number => number(value, 1, ID);
const bagIndex = (value: unknown): number => number(value, 2, LAST_INDEX);
const stack = (value: unknown): number => number(value, 1, STACK);
const skillOf = (value: unknown): number => number(value, 1, 65535);
const levelOf = (value: unknown): number => number(value, 1, 100);
/**
 * Both coordinates share the range 0 to 1023, whatever the size of the map.
 */
const cell = (value: unknown): number => number(value, 0, LAST_CELL);

/**
 * Each encoder gets the shape of its own command. The keys are optional because other encoders,
 * such as encodeItemSkill, take some of the commands.
 */
type Encoders = {
	[K in keyof ClientCommands]?: (command: ClientCommand<K>, session: MapSession) => Uint8Array | null;
};

/** These end an offer to aim an item's skill: the player has turned to something else. */
const OTHER_ACTIONS = new Set<string>(["use", "skill", "skillGround", "respawn"]);

const commands: Encoders = {
	...cardCommands,
	move: ({ x, y }) => packet("WalkToXY", "", [], packedCell(cell(x), cell(y))),
	// Only an explicit false asks for a single hit. When continuous is left out, the character
	// keeps hitting.
	attack: ({ target, continuous }) =>
		packet("ActionRequest", "IB", [unit(target), continuous === false ? HIT_ONCE : KEEP_HITTING]),
	stopAttack: () => packet("StopAttack"),
	// Sitting shares its packet with attacking: the target is 0 and the last byte alone tells the
	// two postures apart.
	sit: ({ sit }) => packet("ActionRequest", "IB", [0, sit ? SIT_DOWN : STAND_UP]),
	// The level goes out before the skill, the reverse of the order in the command. Both are plain
	// numbers, so the compiler would not notice a swap.
	skill: ({ skill, level, target }) => packet("UseSkillToId", "HHI", [levelOf(level), skillOf(skill), unit(target)]),
	skillGround: ({ skill, level, x, y }) =>
		packet("UseSkillToPos", "HHHH", [levelOf(level), skillOf(skill), cell(x), cell(y)]),
	memo: () => packet("RequestMemo"),
	learn: ({ skill }) => packet("SkillUp", "H", [skillOf(skill)]),
	stat: ({ stat }) => packet("StatusUp", "HB", [number(stat, 13, 18), 1]),
	respawn: () => packet("Restart", "B", [0]),

	pickup: ({ target }) => packet("TakeItem", "I", [unit(target)]),
	use: ({ index }, { account }) => packet("UseItem", "HI", [bagIndex(index), account]),
	equip: ({ index, location }) => packet("EquipItem", "HI", [bagIndex(index), number(location, 1, ID)]),
	unequip: ({ index }) => packet("UnequipItem", "H", [bagIndex(index)]),
	drop: ({ index, amount }) => packet("DropItem", "HH", [bagIndex(index), stack(amount)]),
	storagePut: ({ index, amount }) => packet("MoveToKafra", "HI", [bagIndex(index), stack(amount)]),
	// Storage counts from 1 while the bag counts from 2, so bagIndex would refuse the first stored
	// item.
	storageGet: ({ index, amount }) => packet("MoveFromKafra", "HI", [number(index, 1, LAST_INDEX), stack(amount)]),
	storageClose: () => packet("CloseKafra"),

	npc: ({ target }) => packet("NpcClicked", "IB", [unit(target), 0]),
	npcNext: ({ target }) => packet("NpcNextClicked", "I", [unit(target)]),
	npcClose: ({ target }) => packet("NpcCloseClicked", "I", [unit(target)]),
	npcMenu: ({ target, choice }) => packet("NpcSelectMenu", "IB", [unit(target), number(choice, 1, 255)]),
	npcNumber: ({ target, value }) => packet("NpcAmountInput", "Ii", [unit(target), value]),
	npcString: ({ target, value }) => {
		const written = utf8(value ?? "");
		// The limit is on encoded bytes, up to 254, and a zero byte inside the text is refused as
		// well.
		if (written.length > CHAT_BYTES || written.includes(0)) throw new Error("Input NPC terlalu panjang.");
		const payload = written.length ? written : Uint8Array.of(0);
		// The length covers the whole packet: 2 bytes of id, 2 of length, 4 of target, then the
		// text. "abc" makes 11, and an empty answer makes 9 because it goes out as one zero byte.
		return packet("NpcStringInput", "HI", [8 + payload.length, unit(target)], payload);
	},
	shopChoice: ({ target, choice }) => packet("NpcBuySellSelected", "IB", [unit(target), number(choice, 0, 1)]),
	// The 8 is the packet's full length in bytes: id, length, amount and item, 2 bytes each. One
	// command therefore carries one row.
	buy: ({ itemId, amount }) => packet("NpcBuyListSend", "3H", [8, stack(amount), number(itemId, 1, 65535)]),
	sell: ({ index, amount }) => {
		const sold = stack(amount);
		return packet("NpcSellListSend", "3H", [8, bagIndex(index), sold]);
	},

	emote: ({ emotion }) => packet("Emotion", "B", [number(emotion, 0, 255)]),
	chat: ({ text }, { name }) => {
		const said = String(text ?? "").trim();
		// Spreading counts code points and not UTF-16 units, so an emoji is one character. The
		// byte limit still applies: 100 emoji of 4 bytes pass the first test but make 400 bytes
		// and are refused.
		const tooLong = [...said].length > CHAT_CHARACTERS || utf8(said).length > CHAT_BYTES;
		if (!said || tooLong || said.includes("\0")) throw new Error("Mesej chat terlalu panjang.");
		// The speaker's name comes from the session and is put before the text. For "Ayu" saying
		// "hi" the payload is 8 bytes and the length 12, the 4 being the id and the length itself.
		const payload = utf8(`${name} : ${said}`);
		return packet("GlobalMessage", "H", [4 + payload.length], payload);
	},

	skillMenuChoice: ({ menuId, choice, materials }, session) => answerMenu(session, menuId, choice, materials),
	skillMenuCancel: ({ menuId }, session) => answerMenu(session, menuId, null),
};

function answerMenu(
	session: MapSession,
	menuId: number,
	choice: number | null,
	materials?: number[],
): Uint8Array | null {
	const { menu } = session;
	// An answer to a menu that is gone or has been replaced sends nothing. The event names the
	// menu that was asked about, so whoever still displays it can drop it.
	if (menu?.menuId !== menuId) {
		session.emit({ type: "skillMenuClosed", menuId });
		return null;
	}
	// This comes before the session is changed: if the choice or the materials are refused with a
	// throw, the menu stays open and can be answered again.
	const answer = session.menuPacket(menu, choice, materials);
	// What is being produced is remembered with the map generation it was asked in. A cancel
	// clears the record, and the materials are copied so that the command's array isn't shared.
	if (menu.menuKind === "produce")
		session.producePending =
			choice === null
				? null
				: {
						itemId: menu.options[choice]!.itemId!,
						materials: [...(materials ?? [0, 0, 0])],
						generation: session.generation,
					};
	session.menu = null;
	return answer;
}

export const encodeCoreCommand: CommandEncoder = (session, command) => {
	// Own keys only, so a type such as "toString" isn't found on the prototype. Undefined says the
	// command belongs elsewhere, while null says it was handled and nothing is to be sent.
	if (!Object.hasOwn(commands, command.type)) return undefined;
	const encode = commands[command.type] as (command: ClientCommand, session: MapSession) => Uint8Array | null;
	const bytes = encode(command, session);
	// This runs after encoding, so a command refused with a throw leaves the item's skill on
	// offer.
	if (OTHER_ACTIONS.has(command.type)) session.closeItemSkill("other-action");
	return bytes;
};

/** Skills of items, companions and guilds have passed before it: they have clocks of their own. */
export const refuseDuringCooldown: CommandEncoder = ({ skillCooldowns }, command) => {
	if (command.type !== "skill" && command.type !== "skillGround") return undefined;
	// A skill without an entry counts as ready since 0. The time stored is the end of the
	// cooldown, and at that very millisecond the skill passes again.
	if ((skillCooldowns.get(command.skill) ?? 0) > Date.now()) throw new Error("Tunggu cooldown skill ini selesai.");
	return undefined;
};

export const encodeItemSkill: CommandEncoder = (session, command) => {
	const { type } = command;
	if (type !== "itemSkill" && type !== "itemSkillGround" && type !== "itemSkillCancel") return undefined;
	const offer = session.itemSkill;
	// A late answer to an older offer, or one from another character, is dropped quietly. A
	// mismatch within the current offer throws further down.
	if (!offer || offer.offerId !== command.offerId || command.ownerCharId !== session.charId) return null;
	if (type === "itemSkillCancel") {
		session.closeItemSkill("cancelled");
		return null;
	}
	if (command.skill !== offer.skill || command.level !== offer.level)
		throw new Error("Pilihan skill item sudah berubah.");
	// The two comparisons must agree: a ground offer needs a cell, and the other offers need
	// itemSkill.
	if ((type === "itemSkillGround") !== (offer.target === "Ground"))
		throw new Error("Jenis sasaran skill item tidak sah.");
	const { level, skill, target } = offer;
	const bytes =
		type === "itemSkillGround"
			? packet("UseSkillToPos", "4H", [level, skill, cell(command.x), cell(command.y)])
			: packet("UseSkillToId", "HHI", [level, skill, target === "Self" ? session.account : unit(command.target)]);
	// The offer is closed only once the packet exists, so a bad cell or target leaves it open for
	// another try. A skill on oneself uses the session's account and ignores the command's target.
	session.closeItemSkill("sent");
	return bytes;
};
