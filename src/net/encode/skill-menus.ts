// The answers to the choices that the server opens for a skill.

import { packet } from "../client-packet";
import type { ServerItem, SkillMenu, SkillMenuOption } from "../events";
import { number } from "../wire";

const NO_INDEX = 65535;
const NO_MATERIALS = [0, 0, 0];
const STAR_CRUMB = 1000;
const ELEMENT_STONES = [994, 995, 996, 997];

const isStone = (material: unknown): boolean => ELEMENT_STONES.includes(material as number);
/**
 * A 0 stands for a place left empty, so [1000, 0, 0] is a valid choice of one material.
 */
const isMaterial = (material: unknown): boolean => material === 0 || material === STAR_CRUMB || isStone(material);

/** The materials a smith may add, checked against the bag. Nothing is taken before the result arrives. */
export function forgeMaterials(
	inventory: ReadonlyMap<number, ServerItem> | readonly Pick<ServerItem, "itemId" | "amount">[],
	materials?: readonly number[] | null,
): number[] {
	// A fresh copy, so that a caller changing its result can't alter the shared constant.
	if (materials == null) return [...NO_MATERIALS];
	if (!Array.isArray(materials) || materials.length !== 3 || !materials.every(isMaterial))
		throw new Error("Pilih sehingga tiga bahan forging yang sah.");
	// Repeats count too: [994, 994, 0] is two stones and is refused, while star crumbs may fill
	// all three places.
	if (materials.filter(isStone).length > 1) throw new Error("Hanya satu batu elemen boleh digunakan.");
	const items = [...inventory.values()];
	// The set checks each kind once against its total over all stacks. For [1000, 1000, 994] the
	// bag must hold two of 1000 and one of 994, which may lie in different stacks.
	for (const material of new Set(materials.filter(Boolean))) {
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
	// On a cancel this stays undefined, and each kind of menu below then sends its own value for
	// it: 65535 where a bag index is expected, 0 for an item number, a word for a warp.
	const chosen: Partial<SkillMenuOption> | undefined =
		choice === null ? undefined : options[number(choice, 0, options.length - 1)];
	switch (menuKind) {
		case "warp":
			return packet("UseSkillMap", "H16s", [skill, chosen ? chosen.value : "cancel"]);
		case "autoSpell":
			return packet("AutoSpell", "I", [chosen ? chosen.value : 0]);
		case "produce":
			// Materials are checked only when something was chosen, so a cancel goes through
			// whatever they hold.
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
			// The defaults serve twice: they make up the whole answer on a cancel, and they fill
			// in fields that a chosen option lacks.
			const { index = NO_INDEX, itemId = 0, refine = 0, cards = [0, 0, 0, 0] } = chosen ?? {};
			return packet("RepairItem", "HHB4H", [index, itemId, refine, ...cards]);
		}
		default:
			throw new Error("Menu skill tidak disokong.");
	}
}
