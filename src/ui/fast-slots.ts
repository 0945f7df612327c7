// The sixteen fast slots: a tap uses the thing, casts the skill or does what lies in one. They belong to the character
// and are kept with it.

import type { InventoryItem } from "../data/belongings";
import { Container, type Image, type Rectangle, type TextBlock } from "../engine/gui";
import { drawCrisp } from "../engine/gui-images";
import { pixelsPerUnit } from "../engine/projection";
import type { Gameplay } from "../game/gameplay";
import { PAPER } from "../kit/hud-style";
import { showPicture } from "../kit/rows";
import { isSlim, SLIM, THUMB } from "../kit/slim";
import { textWidth } from "../kit/text-layout";
import { box, dress, type Look, line, type Place, panel, picture, squeeze, standByShape } from "../kit/window-kit";
import { BLUE, GREEN, GREY, RED, YELLOW } from "../shell/colors";
import { needsPaper } from "./icons";

/** An item, a skill or an action that one tap brings about. */
export interface HotkeySlot {
	type: "item" | "skill" | "action";
	name?: string;
	icon?: string;
	desc?: string;
	/** The row of the bag as it was when it was put here; what is left of it is looked up anew. */
	item?: Partial<InventoryItem>;
	amount?: number;
	skillId?: string;
	job?: string;
	sp?: number;
	actionId?: string;
	category?: string;
	/** Older records name their skill or action so. */
	action?: string;
	id?: string;
}

interface SlotControls {
	border: Rectangle;
	icon: Image;
	count: TextBlock;
	badge: TextBlock;
}

declare module "../game/gameplay" {
	interface Gameplay {
		hotkeySlots: (HotkeySlot | null)[];
		hotkeyLeftCont: Container | null;
		hotkeyRightCont: Container | null;
		hotkeyControls: SlotControls[];
		setupHotkeys(): void;
		updateHotkeysUI(): void;
		defaultHotkeys(): (HotkeySlot | null)[];
		/** Always sixteen, without what the character can't do. */
		validHotkeys(slots: readonly unknown[]): (HotkeySlot | null)[];
		/** A skill that has not been learned, or that works by itself, can't lie in a slot. */
		isAssignable(data: HotkeySlot): boolean;
		/** True when the slot took it. */
		assignHotkey(slot: number, data: HotkeySlot | null): boolean;
		triggerHotkey(slot: number): void;
		/** The slot under the pointer's place, or -1. */
		checkHotkeyCollision(x: number, y: number): number;
		highlightHotkeySlot(slot: number): void;
		pulseHotkeysToFront(front: boolean): void;
	}
}

/**
 * Kept as 0 to 15 and shown as 1 to 16. The first eight stand in the right block, the others in
 * the left.
 */
const SLOTS = 16;
/** Where the slots stand: two blocks, each of two rows of four. */
interface Shape {
	block: { width: number; height: number };
	size: number;
	/** From one slot's edge to the next one's. */
	step: number;
	/** A drop this far beside a slot still lands in it. */
	near: number;
	/**
	 * How far a block stands from its own side of the screen. The next two are the heights of the
	 * right and left block above the bottom edge, and are looked up by the side's name.
	 */
	side: number;
	right: number;
	left: number;
}

/** The left block stands above the chat. */
const USUAL: Shape = {
	block: { width: 366, height: 180 },
	size: 82,
	step: 92,
	near: 14,
	side: 25,
	right: 40,
	left: 364,
};
/** Side by side across the whole width, where both thumbs rest. */
const IN_A_ROW: Shape = {
	block: { width: 367, height: 181 },
	size: THUMB,
	step: 93,
	near: 2,
	side: SLIM.side,
	right: SLIM.slots,
	left: SLIM.slots,
};
const AT_REST = 150;
/**
 * High enough to lie over the card of a thing (650), so that a drop finds the slots in view.
 */
const IN_FRONT = 800;
const GROUND = "#231b33d9";
const REST: Look = { border: BLUE, line: 1.5 };
/**
 * Sets the same fields as `REST`, so dressing a slot with `REST` takes the mark off completely.
 */
const TARGET: Look = { border: GREEN, line: 3.5 };

const skill = (skillId: string, name: string, sp: number): HotkeySlot => ({
	type: "skill",
	skillId,
	name,
	icon: `${skillId}.png`,
	sp,
});
const action = (actionId: string, name: string): HotkeySlot => ({
	type: "action",
	actionId,
	name,
	icon: `act_${actionId}.png`,
});
const thing = (id: number, name: string, icon: string): HotkeySlot => ({
	type: "item",
	name,
	icon,
	item: { id, itemId: id, name, icon, type: "usable" },
});

/**
 * A function, so each caller gets records of its own and filling a slot can't change the defaults.
 * The skills stand here whether or not the character has them; `validHotkeys` sorts them out.
 */
const defaults = (): HotkeySlot[] => [
	skill("wz_stormgust", "Storm Gust", 78),
	skill("wz_jupitel", "Jupitel Thunder", 38),
	skill("wz_lord", "Lord of Vermilion", 74),
	skill("wz_meteorstorm", "Meteor Storm", 60),
	action("sit", "Sit / Stand"),
	action("loot", "Pick Up"),
	thing(505, "Blue Potion", "blue_potion.png"),
	thing(504, "White Potion", "white_potion.png"),
	skill("mg_firebolt", "Fire Bolt", 30),
	skill("mg_coldbolt", "Cold Bolt", 30),
	skill("mg_lightningbolt", "Lightning Bolt", 30),
	skill("mg_safetywall", "Safety Wall", 35),
	skill("wz_sightrasher", "Sightrasher", 35),
	thing(601, "Fly Wing", "fly_wing.png"),
	thing(602, "Butterfly Wing", "butterfly_wing.png"),
	action("attack", "Auto Attack"),
];

type Kind = "item" | "skill" | "action" | undefined;

/** What lies in a slot; records of other versions may lack the one or other field. */
function kindOf(slot: HotkeySlot | null | undefined): Kind {
	// The order matters: an item needs its row, and without one the record is tried as a skill and
	// then as an action. One with only `action: "sit"` is an action. What fits none is drawn like
	// an empty slot.
	if (!slot) return undefined;
	if (slot.type === "item" && slot.item) return "item";
	if (slot.type === "skill" || slot.skillId) return "skill";
	return slot.type === "action" || slot.actionId || slot.action ? "action" : undefined;
}

/**
 * `itemId` names the sort of thing and `id` the row in the bag, so the first is preferred and a
 * new row of the same thing still matches. As text, 504 and "504" are equal.
 */
const idOf = (item: Partial<InventoryItem> | undefined): string => String(item?.itemId || item?.id);

/** What the bag has of the thing in a slot. */
const rowOf = (game: Gameplay, { item }: HotkeySlot): InventoryItem | undefined =>
	game.inventory.find((row) => idOf(row) === idOf(item));

/** In its block. */
function slotPlace(index: number, { size, step }: Shape): { left: number; top: number; width: number; height: number } {
	// Counts within the block, four to a row. Index 13 is the sixth of the left block: 13 % 4 = 1
	// gives left 92, and 13 % 8 = 5 puts it in the second row, top 92.
	return { left: (index % 4) * step, top: Math.floor((index % 8) / 4) * step, width: size, height: size };
}

/** Behind a block that lies over a window, whose texts would shine through the empty slots. */
const trayPlace = ({ size, step }: Shape): Place => ({
	left: -6,
	top: -6,
	width: 3 * step + size + 12,
	height: step + size + 12,
});

/** Which slot lies at a point of a screen of this size, all in the GUI's own units. */
export function slotAt(x: number, y: number, width: number, height: number): number {
	const shape = isSlim(width) ? IN_A_ROW : USUAL;
	const { block, size, side, near } = shape;
	// The usual gap between slots is 92 - 82 = 10, less than the two margins of 14, so a point may
	// belong to two slots. The lower index is found first and wins.
	for (let index = 0; index < SLOTS; index++) {
		const onRight = index < 8;
		const at = slotPlace(index, shape);
		const left = (onRight ? width - side - block.width : side) + at.left;
		// Blocks are measured from the bottom. On a screen 1080 high, index 12 has its top at 1080
		// - 364 - 180 + 92 = 628.
		const top = height - (onRight ? shape.right : shape.left) - block.height + at.top;
		const across = x >= left - near && x <= left + size + near;
		if (across && y >= top - near && y <= top + size + near) return index;
	}
	return -1;
}

export function installFastSlots(game: Gameplay): void {
	game.hotkeySlots = [];
	game.hotkeyLeftCont = null;
	game.hotkeyRightCont = null;
	game.hotkeyControls = [];
	game.addFeature({ duringPlay: ["hotkeyLeftCont", "hotkeyRightCont"] });

	game.defaultHotkeys = defaults;

	// A skill that isn't in the catalog or has no level fails the comparison with 0, as does one
	// without an id.
	const isKnownSkill = (id: string | undefined): boolean => {
		const known = id === undefined ? undefined : game.skillInfo(id);
		return Number(known?.level) > 0 && known?.type !== "Passive";
	};
	// Only skills of a server character are checked. Items and actions pass, and without such a
	// character everything does.
	game.isAssignable = ({ type, skillId }) => !game.serverCharacter || type !== "skill" || isKnownSkill(skillId);

	// Each record keeps its index, for a gap must not move the slots behind it. A short list is
	// filled up with null and a long one cut.
	game.validHotkeys = (slots) =>
		Array.from({ length: SLOTS }, (_, index) => {
			const slot = (slots[index] as HotkeySlot | undefined) ?? null;
			if (!slot || !game.serverCharacter || slot.type !== "skill") return slot;
			// The cost is taken from what the character knows now. The copy leaves the saved
			// record as it was.
			return game.isAssignable(slot) ? { ...slot, sp: game.skillInfo(slot.skillId!)!.sp } : null;
		});

	// Refuses an empty record or an index outside 0 to 15 without a word, and a skill that can't
	// be cast with a warning. On success the slot is filled before saving and drawing, since both
	// are to see the new content.
	game.assignHotkey = (index, data) => {
		if (!data || !Number.isInteger(index) || index < 0 || index >= SLOTS) return false;
		if (!game.isAssignable(data)) {
			game.warn("Learn an active skill before assigning it.");
			return false;
		}
		// A copy, so that the slot and the record dragged here don't share their fields.
		game.hotkeySlots[index] = { ...data };
		game.persistLocalState();
		game.updateHotkeysUI();
		return true;
	};

	// Acts by the kind of record. An item is looked up in the bag at each tap, so the amount saved
	// in the slot plays no part.
	game.triggerHotkey = (index) => {
		const slot = game.hotkeySlots[index];
		if (!slot) {
			game.spawnNotificationPopup(`Slot ${index + 1} is empty! Hold 2s on skill or item to assign.`, GREY);
			return;
		}
		const kind = kindOf(slot);
		if (kind === "skill") game.castSkill(slot.skillId ?? slot.id ?? "");
		else if (kind === "action") game.executeAction(slot.actionId ?? slot.action ?? slot.id ?? "");
		else if (kind === "item") {
			const row = rowOf(game, slot);
			if (!row?.amount) return game.spawnNotificationPopup(`No ${slot.item?.name || "item"} left in bag!`, RED);
			// Whatever isn't usable is taken for something to wear or wield.
			if (row.type === "usable") game.useItem(row);
			else game.equipItem(row);
			// Draws the count again from the bag after the item was used or put on.
			game.updateHotkeysUI();
		}
	};

	// Filled by `setupHotkeys` and kept here so that `pulseHotkeysToFront` can show and hide them.
	const trays: Rectangle[] = [];

	game.setupHotkeys = () => {
		// The controls show whether the slots were built already; a second call would bind and
		// draw them twice.
		if (!game.hudAdt || game.hotkeyControls.length) return;
		const screen = game.hudAdt;
		const block = (name: string, side: "left" | "right"): Container => {
			const made = new Container(name);
			const tray = box(`${name}Tray`, {}, { fill: "#130e1f", round: 14 });
			tray.isVisible = false;
			// `side` is both the edge to fasten to and the key of the height: the usual right
			// block gets right 25 and bottom 40.
			const at = (shape: Shape): Place => ({ ...shape.block, [side]: shape.side, bottom: shape[side] });
			standByShape(screen, [
				[made, at(USUAL), at(IN_A_ROW)],
				[tray, trayPlace(USUAL), trayPlace(IN_A_ROW)],
			]);
			trays.push(tray);
			made.addControl(tray);
			made.zIndex = AT_REST;
			// The tray reaches 6 units beyond the block's left and top edges and would be cut off
			// there.
			made.clipChildren = false;
			made.isVisible = !game.isGameplayLoading;
			screen.addControl(made);
			return made;
		};
		game.hotkeyRightCont = block("fastSlotsRight", "right");
		game.hotkeyLeftCont = block("fastSlotsLeft", "left");
		game.hotkeyControls = Array.from({ length: SLOTS }, (_, index) => {
			const made = slotControls(index);
			(index < 8 ? game.hotkeyRightCont : game.hotkeyLeftCont)!.addControl(made.border);
			// The content is handed over as a function, since slots are refilled while the
			// controls stay. The tap goes by the index and reads the slot itself.
			game.bindTouchHoldable(
				made.border,
				() => game.hotkeySlots[index],
				() => game.triggerHotkey(index),
			);
			return made;
		});
		standByShape(
			screen,
			game.hotkeyControls.map(({ border }, index) => [border, slotPlace(index, USUAL), slotPlace(index, IN_A_ROW)]),
		);
		game.updateHotkeysUI();
	};

	game.updateHotkeysUI = () => {
		game.hotkeyControls.forEach(({ border, icon, count }, index) => {
			const slot = game.hotkeySlots[index];
			const { text, color, alpha } = slotLook(game, slot);
			// A slot of no known kind passes undefined, so no icon is looked up for it.
			showPicture(icon, kindOf(slot) && game.getIconSource(slot));
			count.text = text;
			count.color = color;
			// The width follows the new text first; `squeeze` then has 82 - 8 = 74 units to bring
			// it into.
			count.width = `${textWidth(text, 27)}px`;
			squeeze(count, USUAL.size - 8, 1);
			border.alpha = alpha;
			dress(border, { fill: needsPaper(slot?.icon) ? PAPER : GROUND });
		});
	};

	// The pointer comes in render pixels and the screen's size in the texture's, so each is
	// divided by its own scale to reach the units of `slotAt`. Without a scene or a HUD no slot is
	// hit.
	game.checkHotkeyCollision = (x, y) => {
		if (!game.scene || !game.hudAdt) return -1;
		const unit = pixelsPerUnit(game.hudAdt);
		const { width, height } = game.hudAdt.getSize();
		const scale = game.hudAdt.idealRatio;
		return slotAt(x / unit, y / unit, width / scale, height / scale);
	};

	game.highlightHotkeySlot = (target) => {
		// Dresses all of them each time, so the slot marked before loses its mark without being
		// remembered.
		game.hotkeyControls.forEach(({ border }, index) => {
			dress(border, index === target ? TARGET : REST);
		});
	};

	// Called with true when a drag begins and false when it ends. Ending also clears the mark, for
	// the finger may have lifted over a slot.
	game.pulseHotkeysToFront = (front) => {
		for (const block of [game.hotkeyLeftCont, game.hotkeyRightCont])
			if (block) block.zIndex = front ? IN_FRONT : AT_REST;
		for (const tray of trays) tray.isVisible = front;
		if (!front) game.highlightHotkeySlot(-1);
	};
}

function slotControls(index: number): SlotControls {
	const border = panel(`fastSlot${index + 1}`, {}, { fill: GROUND, round: 10, ...REST });
	const icon = drawCrisp(picture(`fastSlotIcon${index + 1}`, null, { width: 54, height: 54 }));
	const outlined = (name: string, text: string, where: object): TextBlock => {
		const made = line(name, text, { height: 30, ...where }, 27, "#ffffff");
		made.outlineWidth = 4;
		made.outlineColor = "#130e1f";
		return made;
	};
	const badge = outlined(`fastSlotNumber${index + 1}`, String(index + 1), { left: 5, top: 1, width: 40 });
	const count = outlined(`fastSlotCount${index + 1}`, "", { right: 2, bottom: 1, width: USUAL.size });
	// The icon goes in first, so the number and the count are drawn over it.
	for (const part of [icon, badge, count]) border.addControl(part);
	return { border, icon, count, badge };
}

function slotLook(game: Gameplay, slot: HotkeySlot | null | undefined): { text: string; color: string; alpha: number } {
	const kind = kindOf(slot);
	if (!slot || !kind) return { text: "", color: "#ffffff", alpha: 0.5 };
	if (kind === "item") {
		const row = rowOf(game, slot);
		// No row means none left, while a row without an amount counts as one. At zero the count
		// turns grey and the slot fades to 0.6, but it keeps its thing.
		const amount = row ? (row.amount ?? 1) : 0;
		return { text: `x${amount}`, color: amount > 0 ? YELLOW : "#64748b", alpha: amount > 0 ? 1 : 0.6 };
	}
	if (kind === "action") return { text: "ACT", color: "#fde047", alpha: 1 };
	// The cost that the character has now comes before the one saved in the slot, which serves
	// when the skill isn't found. A cost of 16 reads "16SP"; zero or none reads "SKILL".
	const known = game.serverCharacter ? game.skillInfo(slot.skillId ?? "") : undefined;
	const sp = known ? known.sp : slot.sp;
	return { text: sp ? `${sp}SP` : "SKILL", color: BLUE, alpha: 1 };
}
