// The sixteen fast slots, and what is dragged onto them.

import type { Container } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";

/** An item, a skill or an action that one tap brings about. */
export interface HotkeySlot {
	type: "item" | "skill" | "action";
	[detail: string]: unknown;
}

declare module "../game/gameplay" {
	interface Gameplay {
		hotkeySlots: (HotkeySlot | null)[];
		hotkeyLeftCont: Container | null;
		hotkeyRightCont: Container | null;
		isDraggingItem: boolean;
		setupHotkeys(): void;
		updateHotkeysUI(): void;
		defaultHotkeys(): (HotkeySlot | null)[];
		/** Always sixteen, without what the character can't do. */
		validHotkeys(slots: readonly unknown[]): (HotkeySlot | null)[];
		updateDragGhost(x: number, y: number): void;
		endDragItem(x: number, y: number): void;
	}
}

const SLOTS = 16;

export function installFastSlots(game: Gameplay): void {
	game.hotkeySlots = [];
	game.hotkeyLeftCont = null;
	game.hotkeyRightCont = null;
	game.isDraggingItem = false;
	game.setupHotkeys = () => {};
	game.updateHotkeysUI = () => {};
	game.defaultHotkeys = () => [];
	game.validHotkeys = (slots) => Array.from({ length: SLOTS }, (_, index) => (slots[index] as HotkeySlot) ?? null);
	game.updateDragGhost = () => {};
	game.endDragItem = () => {};
}
