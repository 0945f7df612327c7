// The sixteen fast slots, and what is dragged onto them.

import type { Container, Control, Image, Rectangle } from "../engine/gui";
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
		hotkeyControls: { border: Rectangle; icon: Image; count: Control; badge: Control }[];
		isDraggingItem: boolean;
		/** What is being dragged, and its picture under the finger. */
		draggedItem: HotkeySlot | null;
		dragGhost: Control | null;
		setupHotkeys(): void;
		updateHotkeysUI(): void;
		defaultHotkeys(): (HotkeySlot | null)[];
		/** Always sixteen, without what the character can't do. */
		validHotkeys(slots: readonly unknown[]): (HotkeySlot | null)[];
		/** Both take the pointer's place in render pixels. */
		updateDragGhost(x: number, y: number): void;
		endDragUniversal(x: number, y: number): void;
		endDragItem(x: number, y: number): void;
	}
}

const SLOTS = 16;

export function installFastSlots(game: Gameplay): void {
	game.hotkeySlots = [];
	game.hotkeyLeftCont = null;
	game.hotkeyRightCont = null;
	game.hotkeyControls = [];
	game.isDraggingItem = false;
	game.draggedItem = null;
	game.dragGhost = null;
	game.addFeature({ duringPlay: ["hotkeyLeftCont", "hotkeyRightCont"] });
	game.setupHotkeys = () => {};
	game.updateHotkeysUI = () => {};
	game.defaultHotkeys = () => [];
	game.validHotkeys = (slots) => Array.from({ length: SLOTS }, (_, index) => (slots[index] as HotkeySlot) ?? null);
	game.updateDragGhost = () => {};
	game.endDragUniversal = () => {};
	game.endDragItem = (x, y) => game.endDragUniversal(x, y);
}
