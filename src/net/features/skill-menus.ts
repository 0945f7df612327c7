// The choices that the server opens for a skill: where to, what to make, identify or repair; and what came of them.

import { packet } from "../client-packet";
import type { NewEvent } from "../events";
import type { MapSession } from "../map-session";
import { type PacketReader, type ProtocolFeature, reading } from "../protocol";
import { HV_TCP_DATA, type Layout } from "../tables";
import { number, numberAt, textBetween, u16, u32 } from "../wire";
import { type ServerItem, take } from "./bag";

/**
 * Each kind is opened by a reader below and answered by its own case in `menuPacket`; a new kind
 * needs both.
 */
type SkillMenuKind = "warp" | "autoSpell" | "produce" | "cooking" | "arrow" | "identify" | "repair";

/**
 * Which optional fields are filled depends on the kind of menu, and `menuPacket` relies on that
 * when it packs the choice.
 */
export interface SkillMenuOption {
	/** A map name, a skill, an item or a bag index: what the answer names. */
	value: number | string;
	label?: string;
	itemId?: number;
	index?: number;
	refine?: number;
	cards?: number[];
}

interface SkillMenu {
	menuId: number;
	menuKind: SkillMenuKind;
	options: SkillMenuOption[];
	skill: number;
	/**
	 * Read from the packet for cooking and handed back in the answer; 0 for the other kinds.
	 */
	listType: number;
}

declare module "../events" {
	interface ServerEvents {
		skillMenu: SkillMenu;
		skillMenuClosed: { menuId: number };
		produceResult: { result: number; itemId: number; success: boolean };
	}
}
declare module "../commands" {
	interface ClientCommands {
		skillMenuChoice: { menuId: number; choice: number; materials?: number[] };
		skillMenuCancel: { menuId: number };
	}
}

interface ProduceRequest {
	itemId: number;
	materials: number[];
	/**
	 * The session's `generation` when the request was sent. A result that comes under another one
	 * takes nothing from the bag.
	 */
	generation: number;
}

declare module "../map-session" {
	interface MapSession {
		menu: SkillMenu | null;
		menuSerial: number;
		producePending: ProduceRequest | null;
	}
}

/**
 * The session holds one menu at a time. A new one replaces the old under the next number, and an
 * answer to the old number is then met with `skillMenuClosed`.
 */
function openMenu(
	session: MapSession,
	menuKind: SkillMenuKind,
	options: SkillMenuOption[],
	skill = 0,
	listType = 0,
): void {
	// A new produce menu ends the wait for the last request, so a later result cannot take that
	// request's materials.
	if (menuKind === "produce") session.producePending = null;
	session.menuSerial += 1;
	session.menu = { menuId: session.menuSerial, menuKind, options, skill, listType };
	session.emit({ type: "skillMenu", ...session.menu });
}

const IDENTIFY = 40;
const REPAIR = 108;
const MAKE_ARROWS = 147;
const HINDSIGHT = 279;

function warpMenu(session: MapSession, b: Uint8Array): undefined {
	// Four names of 16 bytes each. Empty ones are dropped, so a choice counts only the names left:
	// with the second empty, choice 1 is the third.
	const maps = [4, 20, 36, 52].map((at) => textBetween(b, at, at + 16)).filter(Boolean);
	openMenu(
		session,
		"warp",
		maps.map((value) => ({ value })),
		u16(b, 2),
	);
}

function hindsightMenu(session: MapSession, b: Uint8Array): undefined {
	const skills = [2, 6, 10, 14, 18, 22, 26].map((at) => u32(b, at)).filter(Boolean);
	// A skill without a label is still offered, for example as "Skill 14".
	const label = (skill: number) => HV_TCP_DATA.labels[skill]?.[1] ?? `Skill ${skill}`;
	openMenu(
		session,
		"autoSpell",
		skills.map((value) => ({ value, label: label(value) })),
		HINDSIGHT,
	);
}

type Option = (session: MapSession, b: Uint8Array, at: number) => SkillMenuOption;

const item: Option = (_session, b, at) => ({ value: u16(b, at), itemId: u16(b, at) });
const bagItem: Option = ({ inventory }, b, at) => {
	const index = u16(b, at);
	// An index that the bag does not know stays in the menu with item 0, since the answer needs
	// only the index.
	return { value: index, index, itemId: inventory.get(index)?.itemId ?? 0 };
};
/**
 * Reads the full 13 bytes of a row: index 2, item 2, refine 1 and four cards of 2. The answer
 * sends them all back.
 */
const damaged: Option = (_session, b, at) => ({
	value: u16(b, at),
	index: u16(b, at),
	itemId: u16(b, at + 2),
	refine: b[at + 4]!,
	cards: [u16(b, at + 5), u16(b, at + 7), u16(b, at + 9), u16(b, at + 11)],
});

/**
 * `first` is where the rows begin. `listType` is an offset in the packet and not the value itself;
 * left out, the menu gets 0.
 */
const itemMenu =
	(
		kind: SkillMenuKind,
		skill: number,
		first: number,
		rowBytes: number,
		option: Option,
		listType?: number,
	): PacketReader =>
	(session, b) => {
		// With rows of 13 bytes from 4 on, 30 bytes make two rows and 31 are refused. A packet
		// without rows opens an empty menu.
		if (b.length < first || (b.length - first) % rowBytes) throw new Error("Senarai skill tidak sah.");
		const options: SkillMenuOption[] = [];
		for (let at = first; at < b.length; at += rowBytes) options.push(option(session, b, at));
		openMenu(session, kind, options, skill, listType ? u16(b, listType) : 0);
		return undefined;
	};

/** The server takes the optional materials without a word of its own: its result is the word, whatever came of it. */
function takeMaterials(session: MapSession, itemId: number): void {
	const { producePending: pending, inventory, generation } = session;
	// A result for another item leaves the request waiting.
	if (pending?.itemId !== itemId || pending.generation !== generation) return;
	// Cleared before anything is taken, so a repeated result cannot take the materials twice.
	session.producePending = null;
	const materials = pending.materials.filter(Boolean);
	// One unit for each entry: [1000, 1000, 994] goes round three times. Each round searches the
	// bag anew, as the one before may have used up a stack.
	for (const material of materials) {
		let first: ServerItem | undefined;
		// Of several stacks with the material, the one with the lowest bag index is used, whatever
		// the order of the map.
		for (const held of inventory.values())
			if (held.itemId === material && held.amount > 0 && !(first && first.index < held.index)) first = held;
		if (first) take(inventory, first, 1);
	}
	if (materials.length) session.inventoryEvent();
}

const produceResult =
	({ size, fields }: Layout): PacketReader =>
	(session, b) => {
		if (b.length !== size) throw new Error("Keputusan crafting tidak sah.");
		const result = numberAt(b, fields.result);
		const itemId = numberAt(b, fields.itemId);
		const answered = result <= 7;
		if (answered) takeMaterials(session, itemId);
		// Even results up to 7 are successes: 2 succeeds, 3 fails. 8 is even too, but lies outside
		// the range, so it is no success and leaves the materials alone.
		return { type: "produceResult", result, itemId, success: answered && result % 2 === 0 };
	};

function identified(session: MapSession, b: Uint8Array): NewEvent {
	const success = b[4] === 0;
	// The item may be missing from the bag even on success; then only the message is told.
	const held = success && session.inventory.get(u16(b, 2));
	if (held) {
		held.identified = true;
		session.inventoryEvent();
	}
	return { type: "message", message: success ? "Item berjaya dikenal pasti." : "Identify ditolak server." };
}

const NO_INDEX = 65535;
const NO_MATERIALS = [0, 0, 0];
const STAR_CRUMB = 1000;
const ELEMENT_STONES = [994, 995, 996, 997];

const isStone = (material: unknown): boolean => ELEMENT_STONES.includes(material as number);
const isMaterial = (material: unknown): boolean => material === 0 || material === STAR_CRUMB || isStone(material);

/** The materials a smith may add, checked against the bag. Nothing is taken before the result arrives. */
export function forgeMaterials(
	inventory: ReadonlyMap<number, ServerItem> | readonly Pick<ServerItem, "itemId" | "amount">[],
	materials?: readonly number[] | null,
): number[] {
	// A copy, so that a caller who changes the result does not change the shared constant.
	if (materials == null) return [...NO_MATERIALS];
	// There are always three places, with 0 for an empty one: [1000, 0, 994] passes, [1000] does
	// not.
	if (!Array.isArray(materials) || materials.length !== 3 || !materials.every(isMaterial))
		throw new Error("Pilih sehingga tiga bahan forging yang sah.");
	// Counts places and not kinds, so the same stone twice is refused as well.
	if (materials.filter(isStone).length > 1) throw new Error("Hanya satu batu elemen boleh digunakan.");
	const items = [...inventory.values()];
	for (const material of new Set(materials.filter(Boolean))) {
		// Adds up all stacks of the material. For [1000, 1000, 0] two are needed, and two stacks
		// of one each are enough.
		const held = items.reduce((sum, { itemId, amount }) => sum + (itemId === material ? Number(amount) || 0 : 0), 0);
		if (held < materials.filter((one) => one === material).length)
			throw new Error("Bahan forging tidak mencukupi dalam Beg.");
	}
	return [...materials];
}

/** A choice of null cancels the menu. */
export function menuPacket(
	inventory: ReadonlyMap<number, ServerItem>,
	{ menuKind, options, skill, listType }: SkillMenu,
	choice: number | null,
	materials?: readonly number[],
): Uint8Array {
	// A choice is a place in `options`, not the value shown there. Null leaves `chosen` undefined,
	// and each case below then packs its own form of cancelling.
	const chosen: Partial<SkillMenuOption> | undefined =
		choice === null ? undefined : options[number(choice, 0, options.length - 1)];
	switch (menuKind) {
		case "warp":
			return packet("UseSkillMap", "H16s", [skill, chosen ? chosen.value : "cancel"]);
		case "autoSpell":
			return packet("AutoSpell", "I", [chosen ? chosen.value : 0]);
		case "produce":
			return packet(
				"ProduceMix",
				"4H",
				chosen ? [chosen.itemId, ...forgeMaterials(inventory, materials)] : [0, 0, 0, 0],
			);
		case "cooking":
			return packet("Cooking", "HH", [listType, chosen ? chosen.itemId : 0]);
		case "identify":
			return packet("ItemIdentify", "H", [chosen ? chosen.index : NO_INDEX]);
		case "arrow":
			return packet("SelectArrow", "H", [chosen ? chosen.itemId : 0]);
		case "repair": {
			// The defaults serve cancelling, where nothing is chosen and the packet still needs
			// all its fields.
			const { index = NO_INDEX, itemId = 0, refine = 0, cards = [0, 0, 0, 0] } = chosen ?? {};
			return packet("RepairItem", "HHB4H", [index, itemId, refine, ...cards]);
		}
		default:
			throw new Error("Menu skill tidak disokong.");
	}
}

function answerMenu(
	session: MapSession,
	menuId: number,
	choice: number | null,
	materials?: number[],
): Uint8Array | null {
	const { menu } = session;
	if (!menu || menu.menuId !== menuId) {
		// Tells whoever still shows the old menu that it is gone; nothing is sent to the server.
		session.emit({ type: "skillMenuClosed", menuId });
		return null;
	}
	// Packed before the session changes. If the choice or the materials are refused, the error
	// leaves the menu open for another try.
	const answer = menuPacket(session.inventory, menu, choice, materials);
	// Remembered for `takeMaterials`, which runs when the result arrives. Cancelling clears the
	// request.
	if (menu.menuKind === "produce")
		session.producePending =
			choice === null
				? null
				: {
						itemId: menu.options[choice]!.itemId!,
						materials: [...(materials ?? [0, 0, 0])],
						generation: session.generation,
					};
	// From here on the menu's number is spent, and a second answer gets `skillMenuClosed`.
	session.menu = null;
	return answer;
}

export const skillMenus: ProtocolFeature = {
	begins(session) {
		session.menuSerial = 0;
		session.menu = null;
		session.producePending = null;
	},
	// `menuSerial` is not set back here, so menus opened afterwards do not reuse a number that an
	// old window may still hold.
	leaves(session) {
		session.menu = null;
		session.producePending = null;
	},
	reads: {
		"0x11c": warpMenu,
		"0x1cd": hindsightMenu,
		"0x18d": itemMenu("produce", 0, 4, 8, item),
		"0x25a": itemMenu("cooking", 0, 6, 2, item, 4),
		"0x1ad": itemMenu("arrow", MAKE_ARROWS, 4, 2, item),
		"0x177": itemMenu("identify", IDENTIFY, 4, 2, bagItem),
		"0x1fc": itemMenu("repair", REPAIR, 4, 13, damaged),
		"0x18f": reading(["PACKET_ZC_ACK_REQMAKINGITEM"], produceResult),
		"0x179": identified,
		"0x1fe": (_session, b) => ({
			type: "message",
			message: b[4] ? "Repair Weapon gagal. Semak bahan dan jarak sasaran." : "Equipment berjaya dibaiki.",
		}),
	},
	writes: {
		skillMenuChoice: ({ menuId, choice, materials }, session) => answerMenu(session, menuId, choice, materials),
		skillMenuCancel: ({ menuId }, session) => answerMenu(session, menuId, null),
	},
};
