// The right half of the bag: its things in tabs and pages, the chosen one, and what can be done with it.

import type { InventoryItem } from "../../data/belongings";
import { type Container, Image, type Rectangle, type TextBlock } from "../../engine/gui";
import { drawCrisp } from "../../engine/gui-images";
import { carriedWeight } from "../../game/belongings";
import type { Gameplay } from "../../game/gameplay";
import { button, type Dress, Tabs, type TextButton } from "../../kit/buttons";
import { COUNTER, FAINT, GOLD, LAMP, PAPER, WELL } from "../../kit/hud-style";
import { Pager, pageOf } from "../../kit/pager";
import { type Slot, Slots, showPicture } from "../../kit/rows";
import { isSlim } from "../../kit/slim";
import { fitText, inThousands, type TextLayoutLabel, textLabel, textWidth } from "../../kit/text-layout";
import { box, line, panel, picture, place, type Standing, widthOf } from "../../kit/window-kit";
import { BLUE, GREEN, GREY, RED } from "../../shell/colors";
import { type BagTab, bagFigures, deedFor, isForUse, isGear, thingsOf } from "./things";

declare module "../../game/gameplay" {
	interface Gameplay {
		invActiveTab: BagTab;
		invPage: number;
		invTabButtons: Record<string, TextButton>;
		/**
		 * This and the other controls stay null until bagPane has made them, which is why the
		 * methods below ask first.
		 */
		invSlotsContainer: Container | null;
		pageIndicatorTxt: TextBlock | null;
		/** What the chosen thing is called, and what it does. */
		invDescTitle: TextBlock | null;
		invDescBody: TextLayoutLabel | null;
		invUseBtn: TextButton | null;
		invUseTxt: TextBlock | null;
		invCardsBtn?: Rectangle;
		zenyInvTxt: TextBlock | null;
		weightTxt: TextBlock | null;
		getFilteredInventory(): InventoryItem[];
		updateTabStyles(): void;
		renderInventorySlots(): void;
		/** Tells of it, and what can be done with it. */
		selectInventoryItem(item: InventoryItem): void;
		/** Money and weight. */
		updateBagTotals(): void;
	}
}

const TABS = [
	["all", "ALL"],
	["usable", "USABLE"],
	["equip", "EQUIP"],
	["etc", "ETC"],
] as const;
const TAB_LOOKS = {
	active: { fill: "#2563eb", border: "#60a5fa", line: 2, round: 8, ink: "#ffffff" },
	idle: { fill: "#1e293b", border: "#334155", line: 2, round: 8, ink: GREY },
};
/**
 * Dresses for the one deed button: this for "EQUIP", the next for whatever else it says.
 */
const PUT_ON: Dress = { fill: "#2563eb", border: "#60a5fa" };
const USE: Dress = { fill: "#16a34a", border: GREEN };
/**
 * Four columns by three rows: the last cell ends at 3 * 198 + 184 = 778 of 786 across and 2 * 138
 * + 126 = 402 of 420 down.
 */
const ON_A_PAGE = 12;
/** Lines in which a thing is told of: a phone held upright has room for all that there is to say. */
const TOLD = { wide: 2, slim: 5 };
const CELL = { fill: "#231b33", border: "#6d5a7e", line: 1, round: 10 };

/**
 * Puts the pane's state and methods on the game before there is anything to see. Drawing tabs and
 * cells does nothing until bagPane puts the working methods in place.
 */
export function installBagPane(game: Gameplay): void {
	game.invActiveTab = "all";
	game.invPage = 0;
	game.invTabButtons = {};
	game.invSlotsContainer = null;
	game.pageIndicatorTxt = null;
	game.invDescTitle = null;
	game.invDescBody = null;
	game.invUseBtn = null;
	game.invUseTxt = null;
	game.zenyInvTxt = null;
	game.weightTxt = null;

	// Puts the invitation back, so that no item told of earlier is left standing there. Before the
	// pane is built this does nothing.
	game.addFeature({ enter: () => invite(game) });

	game.getFilteredInventory = () => thingsOf(game.invActiveTab, game.inventory);
	game.updateTabStyles = () => {};
	game.renderInventorySlots = () => {};

	// Remembers the item even when there is no pane to tell of it. Title and button are made
	// together with the other controls in `details`, so having these two vouches for the `!` on
	// the rest.
	game.selectInventoryItem = (item) => {
		game.selectedInventoryItem = item;
		if (!game.invDescTitle || !game.invUseBtn) return;
		game.invDescTitle.text = fitText(item.name, 580, 28);
		// The number of lines depends on the shape of the screen at this moment; the bag's frame
		// therefore selects the item again whenever its shape changes.
		const lines = isSlim(widthOf(game.hudAdt)) ? TOLD.slim : TOLD.wide;
		game.invDescBody!.tell(item.desc, bagFigures(item), lines);
		// The deed is also the label of the button. Without one the button is hidden and its label
		// emptied.
		const deed = deedFor(item);
		game.invUseBtn.isVisible = Boolean(deed);
		game.invUseBtn.say(deed ?? "");
		game.invUseBtn.wear(deed === "EQUIP" ? PUT_ON : USE);
		// Cards need the server, a piece of gear and at least one slot in it; a slot count of 0
		// hides the button like a missing one.
		game.invCardsBtn!.isVisible = Boolean(game.serverOnline && isGear(item) && item.slots);
	};

	game.updateBagTotals = () => {
		if (game.zenyInvTxt) game.zenyInvTxt.text = `Zeny: ${inThousands(game.charZeny || 0)} Z`;
		if (!game.weightTxt) return;
		// The limit is 2000 and 30 more for each point of strength: with 10 points it is 2300.
		const text = `Weight: ${carriedWeight(game)} / ${2000 + game.charStr * 30}`;
		game.weightTxt.text = text;
		// The line hangs from the right edge. Its box shrinks to the text and 4 pixels more, so
		// the text ends at the same place however long it is.
		game.weightTxt.width = `${textWidth(text, 27) + 4}px`;
	};
}

/**
 * Builds the pane and puts the working methods on the game. For each movable part it adds the
 * usual place and the one for an upright phone to `parts`; the caller arranges them. It doesn't
 * draw the things itself, so renderInventorySlots has to follow.
 */
export function bagPane(game: Gameplay, parts: Standing[]): Rectangle {
	const pane = panel("bagPane", { width: 830, height: 870 }, WELL);
	const bind = game.bindTouchButton;

	const tabs = new Tabs<BagTab>(
		bind,
		"bagTab",
		{ top: 10, width: 786, height: 48 },
		{ width: 190, height: 46, step: 198 },
		TABS,
		(tab) => {
			game.invActiveTab = tab;
			// A page number from the tab before might not exist in this one.
			game.invPage = 0;
			game.updateTabStyles();
			game.renderInventorySlots();
		},
		TAB_LOOKS,
	);
	game.invTabButtons = Object.fromEntries(tabs.buttons);
	game.updateTabStyles = () => tabs.show(game.invActiveTab);

	const grid = box("bagGrid", { top: 62, width: 786, height: 420 });
	const cells = new Slots<InventoryItem>(grid, ON_A_PAGE, (index) => {
		const slot = cell(game, index);
		game.bindTouchHoldable(
			slot.control,
			() => {
				// Looked up at the touch, since the same cell holds other things after each change
				// of tab or page.
				const item = cells.things[index];
				return item ? { type: "item", item, name: item.name, icon: item.icon, desc: item.desc } : null;
			},
			(pressed) => {
				// Looked up again by its key among the things now shown: the bag may have been
				// redrawn while the finger was down. If the thing has left the page, nothing is
				// chosen.
				const item = cells.things.find(({ _sourceKey }) => _sourceKey === pressed?.item?._sourceKey);
				if (item) game.selectInventoryItem(item);
			},
		);
		return slot;
	});
	game.invSlotsContainer = grid;
	const wide = { width: 786 };
	const pager = new Pager(
		bind,
		"bagPage",
		{ top: 490, width: 786, height: 48 },
		(by) => {
			game.invPage += by;
			game.renderInventorySlots();
		},
		{ back: "< PREV", next: "NEXT >", width: 140, height: 44 },
	);
	// The pager's own text, not a copy; renderInventorySlots fills it through the pager.
	game.pageIndicatorTxt = pager.text;
	parts.push(
		[tabs, { ...wide, top: 10, height: 48 }, { ...wide, top: 8, height: 92 }],
		[grid, { ...wide, top: 62, height: 420 }, { ...wide, top: 110, height: 420 }],
		[pager, { ...wide, top: 490, height: 48 }, { ...wide, top: 544, height: 92 }],
	);
	parts.push(...tabs.parts(), ...pager.parts());

	// From the things of the open tab to one page of them, then to pager and cells. Run it after
	// each change of tab, page or inventory.
	game.renderInventorySlots = () => {
		const things = game.getFilteredInventory();
		const shown = pageOf(things, game.invPage, ON_A_PAGE);
		game.invPage = shown.page;
		// Pages count from 0 inside and from 1 for the reader: 30 things on the first page read
		// "Halaman 1 / 3  (30 Item)".
		pager.show(shown.page, shown.pages, `Halaman ${shown.page + 1} / ${shown.pages}  (${things.length} Item)`);
		cells.show(shown.things);
	};

	// Held by the bottom of the pane, so it needs no entry in `parts` for the taller shape. Both
	// lines stay empty until updateBagTotals runs, which updateEquipmentStats sees to.
	const totals = box("bagTotals", { bottom: 12, width: 786, height: 44 });
	game.zenyInvTxt = line("bagMoney", "", { left: 8, width: 390 }, 27, GOLD);
	game.weightTxt = line("bagWeight", "", { right: 8, width: 380 }, 27, FAINT);
	totals.addControl(game.zenyInvTxt);
	totals.addControl(game.weightTxt);
	for (const part of [tabs, grid, pager, details(game, parts), totals]) pane.addControl(part);
	game.updateTabStyles();
	return pane;
}

function cell(game: Gameplay, index: number): Slot<InventoryItem> {
	// Index 6 stands in column 2 and row 1: left 396, top 138.
	const at = { left: (index % 4) * 198, top: Math.floor(index / 4) * 138, width: 184, height: 126 };
	const control = panel(`bagCell${index}`, at, CELL);
	const icon = drawCrisp(picture(`bagCell${index}Icon`, null, { y: -4, width: 64, height: 64 }));
	icon.stretch = Image.STRETCH_UNIFORM;
	const count = line(`bagCell${index}Count`, "", { right: 8, bottom: 2, width: 100, height: 34 }, 27, "#ffffff");
	count.outlineWidth = 3;
	count.outlineColor = "#130e1f";
	control.addControl(icon);
	control.addControl(count);
	return {
		control,
		show(item) {
			// An empty cell stays in sight, dimmed and deaf to touch, so the grid keeps its shape.
			control.isEnabled = Boolean(item);
			control.alpha = item ? 1 : 0.55;
			showPicture(icon, item && game.getIconSource({ type: "item", item }));
			// A single thing shows no number. The box is fitted to the text afterwards, so that
			// the number keeps to the right corner.
			count.text = item && item.amount > 1 ? `x${item.amount}` : "";
			count.width = `${textWidth(count.text, 27) + 2}px`;
		},
	};
}

/** What stands where a thing is told of until one is chosen. */
function invite({ invDescTitle, invDescBody, invUseBtn, invCardsBtn }: Gameplay): void {
	if (!invDescTitle) return;
	invDescTitle.text = "Select an item to inspect or assign";
	invDescBody!.text = "Drag an item onto Fast Slots 1-4, or tap '+ Slot' below.";
	invUseBtn!.isVisible = invCardsBtn!.isVisible = false;
}

/**
 * Makes the box that tells of the chosen thing, with its buttons and the row for the fast slots.
 */
function details(game: Gameplay, parts: Standing[]): Rectangle {
	const made = box("bagDetails", {}, { fill: "#46345e59", border: "#6d5a7e", line: 1, round: 10 });
	const bind = game.bindTouchButton;
	game.invDescTitle = line("bagDetailsTitle", "", { left: 16, top: 10, width: 590, height: 40 }, 28, LAMP);
	const room = { left: 16, top: 50, width: 560, height: 176 };
	game.invDescBody = place(textLabel("bagDetailsText", room.width, room.height, 27, PAPER), room);
	// Reads the chosen thing at the tap, so one button serves whatever is chosen by then, and does
	// nothing when there is none.
	const chosen = (act: (item: InventoryItem) => void) => (): void => {
		if (game.selectedInventoryItem) act(game.selectedInventoryItem);
	};
	const act = chosen((item) => {
		if (isForUse(item)) game.useItem(item);
		else game.equipItem(item);
	});
	const deed = { right: 16, top: 14, width: 160, height: 50 };
	game.invUseBtn = button(bind, "bagUse", "", deed, act, USE);
	game.invUseTxt = game.invUseBtn.label;
	const cards = chosen((item) => game.showServerCards(item));
	game.invCardsBtn = button(bind, "bagCards", "SLOT KAD", { ...deed, top: 80 }, cards, COUNTER);
	// Has to come after title, text and both buttons are made, since it writes to all four.
	invite(game);

	const assign = box("bagAssign", {});
	parts.push(
		[made, { top: 542, width: 786, height: 250 }, { top: 650, width: 786, height: 380 }],
		[game.invUseBtn, deed, { right: 12, top: 12, width: 180, height: 96 }],
		[game.invCardsBtn, { ...deed, top: 80 }, { right: 12, top: 116, width: 180, height: 96 }],
		[assign, { bottom: 8, width: 754, height: 92 }, { bottom: 10, width: 754, height: 140 }],
	);
	assign.addControl(
		line("bagAssignText", "Assign to Fast Slots:", { left: 0, top: 2, width: 500, height: 36 }, 27, FAINT),
	);
	// Slots count from 0 for assignHotkey and from 1 on the buttons. On an upright phone the last
	// ends at 3 * 193 + 175 = 754, the full width of the row.
	for (let slot = 0; slot < 4; slot++) {
		const at = { left: slot * 182, bottom: 0, width: 166, height: 48 };
		const put = button(bind, `bagAssign${slot + 1}`, `+ Slot ${slot + 1}`, at, () => assignTo(game, slot));
		parts.push([put, at, { left: slot * 193, bottom: 0, width: 175, height: 96 }]);
		assign.addControl(put);
	}
	for (const part of [game.invDescTitle, game.invDescBody, game.invUseBtn, game.invCardsBtn, assign]) {
		made.addControl(part);
	}
	return made;
}

/**
 * The choice outlives the call, so the same thing can go into several slots in turn.
 */
function assignTo(game: Gameplay, slot: number): void {
	const item = game.selectedInventoryItem;
	if (!item) {
		game.spawnNotificationPopup("Select an item first!", RED);
		return;
	}
	game.assignHotkey(slot, { type: "item", item });
	game.spawnNotificationPopup(`Assigned ${item.name} to Slot ${slot + 1}`, BLUE);
	game.playEffectSound("ef_coin1.mp3", 0.2);
}
