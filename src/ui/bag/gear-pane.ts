// The left half of the bag: the character with everything it wears, and what that makes of it in a fight.

import type { Container, Image, Rectangle, TextBlock } from "../../engine/gui";
import { drawCrisp } from "../../engine/gui-images";
import type { Gameplay } from "../../game/gameplay";
import { button } from "../../kit/buttons";
import { RED } from "../../kit/frames";
import { BAR, COUNTER, FAINT, GOLD, LAMP, PAPER, WELL } from "../../kit/hud-style";
import { showPicture } from "../../kit/rows";
import { fitText, type TextLayoutLabel, textLabel } from "../../kit/text-layout";
import {
	box,
	centre,
	centredLine,
	dress,
	line,
	panel,
	picture,
	place,
	type Standing,
	squeeze,
} from "../../kit/window-kit";
import { BLUE } from "../../shell/colors";
import { spriteParser } from "../../sprites/sprite-parser";
import { share } from "../hud";
import { combatValues } from "../status-window";
import { cardSlots, wornFigures, wornName } from "./things";

/**
 * Kept for each slot in eqSlotCards, so that a change of gear refills the card instead of building
 * it again.
 */
interface SlotCard {
	card: Rectangle;
	icon: Image;
	label: TextBlock;
	name: TextBlock;
}

type StatText =
	"eqAtkTxt" | "eqDefTxt" | "eqAspdTxt" | "eqMatkTxt" | "eqHitTxt" | "eqFleeTxt" | "eqCritTxt" | "eqCardTxt";

declare module "../../game/gameplay" {
	// Optional, because the texts exist only once `stats` has made them.
	interface Gameplay extends Partial<Record<StatText, TextBlock>> {
		/** The worn things' cards by their slot. */
		eqSlotCards: Record<string, SlotCard>;
		/**
		 * Null while no slot is chosen. It holds the slot, not the item, so the buttons act on
		 * whatever is worn there when they are tapped.
		 */
		selectedEquipSlot: string | null;
		eqDetTitle?: TextBlock;
		eqDetDesc?: TextLayoutLabel;
		eqUnequipBtn?: Rectangle;
		eqCardsBtn?: Rectangle;
		eqCharNameLbl?: TextBlock;
		eqCharJobLbl?: TextBlock;
		eqDollImg?: Image;
		eqHpFill?: Rectangle;
		eqSpFill?: Rectangle;
		renderEquipmentSlots(): void;
		selectEquippedSlot(slot: string): void;
		updateEquipmentStats(): void;
	}
}

const LEFT_SLOTS = [
	["headTop", "HEAD TOP"],
	["headMid", "HEAD MIDDLE"],
	["headBottom", "HEAD LOWER"],
	["armor", "ARMOR"],
	["weapon", "WEAPON"],
	["accessory1", "ACC 1"],
] as const;
const RIGHT_SLOTS = [
	["shield", "SHIELD"],
	["garment", "GARMENT"],
	["shoes", "SHOES"],
	["accessory2", "ACC 2"],
	["ammo", "AMMO"],
] as const;

/**
 * Places inside the stats box: columns 250 apart, rows 40 apart. The order is free, as each text
 * is found by its field.
 */
const STATS: readonly (readonly [StatText, left: number, top: number])[] = [
	["eqAtkTxt", 24, 48],
	["eqDefTxt", 274, 48],
	["eqAspdTxt", 524, 48],
	["eqMatkTxt", 24, 88],
	["eqHitTxt", 274, 88],
	["eqFleeTxt", 524, 88],
	["eqCritTxt", 24, 128],
	["eqCardTxt", 274, 128],
];

/**
 * Leaves 4 between two columns that stand 250 apart.
 */
const STAT_WIDTH = 246;
const NAME_WIDTH = 184;
const DOLL_WIDTH = 250;
const EMPTY = "- Empty -";

export function installGearPane(game: Gameplay): void {
	game.eqSlotCards = {};
	game.selectedEquipSlot = null;
	// Number of the latest request for the figure's picture; it tells late answers from the
	// current one.
	let dollRequest = 0;
	game.addFeature({ enter: () => invite(game) });

	// Refills the cards only. The details keep telling of the slot as it was when tapped, until
	// selectEquippedSlot runs again. Before the pane is built there are no cards, and the loop has
	// nothing to do.
	game.renderEquipmentSlots = () => {
		const worn = game.equippedItems;
		if (!worn) return;
		for (const [slot, { icon, name }] of Object.entries(game.eqSlotCards)) {
			const item = worn[slot];
			name.text = fitText(wornName(slot, worn) ?? EMPTY, NAME_WIDTH, 27);
			// Colour and picture go by the slot's own item, whatever name wornName has answered.
			name.color = item ? "#f8fafc" : "#64748b";
			showPicture(icon, item && game.getIconSource({ type: "item", item }));
		}
	};

	game.selectEquippedSlot = (slot) => {
		const item = game.equippedItems?.[slot];
		// Comes before the check, so the choice is remembered and marked even without the details
		// to tell of it.
		markSlot(game, slot);
		if (!game.eqDetTitle || !game.eqDetDesc) return;
		game.eqCardsBtn!.isVisible = Boolean(game.serverOnline && item?.slots);
		game.eqUnequipBtn!.isVisible = Boolean(item);
		// An empty slot is told by its key: "weapon" becomes "- WEAPON SLOT -".
		game.eqDetTitle.text = fitText(item ? item.name : `- ${slot.toUpperCase()} SLOT -`, 700, 27);
		// The figures get a copy that also bears the slot; the worn item itself isn't changed.
		if (item) game.eqDetDesc.tell(item.desc, wornFigures({ ...item, slot }));
		else game.eqDetDesc.tell("Empty slot. Select an equipment from Inventory on the right to equip.");
	};

	// Asks for a picture only while the bag is in sight. The window must therefore be visible
	// before updateEquipmentStats is called, or the figure isn't drawn.
	const drawDoll = (): void => {
		const image = game.eqDollImg;
		if (!image || !game.unifiedBagModal?.isVisible) return;
		const { charGender, charHair, charHairColor, charJob } = game;
		const request = ++dollRequest;
		spriteParser.getCharacterPreviewDataUri(charGender, charHair, charHairColor, 0, charJob).then(
			(address) => {
				// Answers may come out of order. After two quick changes of hair only the second
				// request still matches the counter, and the first can't paint over it.
				if (request === dollRequest) showPicture(image, address);
			},
			() => {},
		);
	};

	// Brings everything that follows from gear and level up to date: figures, name, job, both
	// bars, then money and weight, and last the picture. The attack text stands for the whole
	// pane: without it nothing is built yet.
	game.updateEquipmentStats = () => {
		if (!game.eqAtkTxt) return;
		const values = combatValues(game);
		const { used, all } = cardSlots(game.equippedInventoryItems());
		const texts: Record<StatText, string> = {
			eqAtkTxt: `ATK: ${values.stAtkTxt}`,
			eqDefTxt: `DEF: ${values.stDefTxt}`,
			eqAspdTxt: `ASPD: ${values.stAspdTxt}`,
			eqMatkTxt: `MATK: ${values.stMatkTxt}`,
			eqHitTxt: `HIT: ${values.stHitTxt}`,
			eqFleeTxt: `FLEE: ${values.stFleeTxt}`,
			eqCritTxt: `CRIT: ${values.stCritTxt}`,
			eqCardTxt: `SLOTS: [ ${used}/${all} ]`,
		};
		for (const [field] of STATS) game[field]!.text = texts[field];
		const room = DOLL_WIDTH - 12;
		centre(game.eqCharNameLbl!, fitText(game.charName, room, 27), DOLL_WIDTH, 27);
		centre(game.eqCharJobLbl!, fitText(`Lv.${game.charLevel} ${game.charJob}`, room, 27), DOLL_WIDTH, 27);
		// The fill is a percentage of its track, so it needs no pixels: a share of 0.25 gives
		// "25%".
		game.eqHpFill!.width = `${Math.round(share(game.charHp, game.charMaxHp) * 100)}%`;
		game.eqSpFill!.width = `${Math.round(share(game.charSp, game.charMaxSp) * 100)}%`;
		game.updateBagTotals();
		drawDoll();
	};
}

/**
 * Dresses all cards, not just the new one, so that the mark leaves the card that had it. Null
 * takes it from all of them.
 */
function markSlot(game: Gameplay, slot: string | null): void {
	game.selectedEquipSlot = slot;
	for (const [other, { card }] of Object.entries(game.eqSlotCards)) {
		dress(card, { border: other === slot ? BLUE : "#334155", line: other === slot ? 3 : 2 });
	}
}

/** What stands where a worn thing is told of until one is chosen. */
function invite(game: Gameplay): void {
	const { eqDetTitle, eqDetDesc, eqUnequipBtn, eqCardsBtn } = game;
	if (!eqDetTitle) return;
	markSlot(game, null);
	eqDetTitle.text = "Select an equipped gear to inspect or unequip";
	eqDetDesc!.text = "Equip weapons, shields, armor, and accessories to boost combat power.";
	eqUnequipBtn!.isVisible = eqCardsBtn!.isVisible = false;
}

/**
 * Builds the pane and hands two places for each movable part to `parts`. The cards come before the
 * stats, because the details in there end by clearing the mark on every card.
 */
export function gearPane(game: Gameplay, parts: Standing[]): Rectangle {
	const pane = panel("gearPane", { width: 810, height: 870 }, WELL);
	pane.addControl(
		line("gearTitle", "EQUIPPED GEAR & PAPERDOLL", { left: 16, top: 2, width: 600, height: 34 }, 27, LAMP),
	);
	pane.addControl(doll(game, parts));
	// The six cards on the left end at 38 + 5 * 64 + 60 = 418, above the stats, which begin at 870
	// - 16 - 430 = 424. In the taller shape they end at 40 + 5 * 102 + 96 = 646, level with the
	// figure's box.
	const column = (slots: typeof LEFT_SLOTS | typeof RIGHT_SLOTS, side: "left" | "right"): void => {
		slots.forEach(([slot, label], index) => {
			const made = slotCard(slot, label);
			const at = { [side]: 16, width: 254 };
			parts.push([
				made.card,
				{ ...at, top: 38 + index * 64, height: 60 },
				{ ...at, top: 40 + index * 102, height: 96 },
			]);
			// From here on renderEquipmentSlots and markSlot reach this card.
			game.eqSlotCards[slot] = made;
			game.bindTouchButton(made.card, () => game.selectEquippedSlot(slot));
			pane.addControl(made.card);
		});
	};
	column(LEFT_SLOTS, "left");
	column(RIGHT_SLOTS, "right");
	pane.addControl(stats(game, parts));
	return pane;
}

function doll(game: Gameplay, parts: Standing[]): Rectangle {
	const made = box("dollBox", {}, { fill: "#46345e8c", border: "#6d5a7e", line: 1, round: 10 });
	game.eqCharNameLbl = centredLine("dollName", "", DOLL_WIDTH, 27, PAPER, { top: 10, width: DOLL_WIDTH, height: 34 });
	game.eqCharJobLbl = centredLine("dollJob", "", DOLL_WIDTH, 27, LAMP, { top: 44, width: DOLL_WIDTH, height: 34 });
	game.eqDollImg = drawCrisp(picture("doll", null, {}));
	parts.push(
		[made, { top: 38, width: DOLL_WIDTH, height: 370 }, { top: 40, width: DOLL_WIDTH, height: 606 }],
		[game.eqDollImg, { top: 76, width: 140, height: 190 }, { top: 130, width: 224, height: 304 }],
	);
	// Returns the fill, whose width updateEquipmentStats sets, and puts the track aside to be
	// added with the rest.
	const bar = (name: string, bottom: number, fill: string): Rectangle => {
		const track = box(`${name}Track`, { bottom, width: 210, height: 16 }, { ...BAR, round: 6 });
		const made = box(name, { left: 0 }, { fill, round: 5 });
		track.addControl(made);
		tracks.push(track);
		return made;
	};
	// Must stand before the first call of `bar`, which adds to it.
	const tracks: Rectangle[] = [];
	game.eqHpFill = bar("dollHp", 36, "#4c9a4a");
	game.eqSpFill = bar("dollSp", 14, "#3f74c4");
	for (const part of [game.eqCharNameLbl, game.eqCharJobLbl, game.eqDollImg, ...tracks]) made.addControl(part);
	return made;
}

function slotCard(slot: string, label: string): SlotCard {
	const card = panel(`slot-${slot}`, {}, { fill: "#231b33", border: "#334155", line: 2, round: 8 });
	const icon = drawCrisp(picture(`slot-${slot}Icon`, null, { left: 8, width: 46, height: 46 }));
	// Told from the middle: the border of the chosen card is thicker and would push them into each other.
	const title = line(`slot-${slot}Label`, label, { left: 60, y: -13, width: 190, height: 31 }, 27, FAINT);
	// Long labels such as "HEAD MIDDLE" have to fit beside the icon.
	squeeze(title, NAME_WIDTH);
	const name = line(`slot-${slot}Name`, EMPTY, { left: 60, y: 13, width: 190, height: 31 }, 27, "#64748b");
	for (const part of [icon, title, name]) card.addControl(part);
	return { card, icon, label: title, name };
}

function stats(game: Gameplay, parts: Standing[]): Rectangle {
	const made = box(
		"gearStats",
		{ bottom: 16, width: 778, height: 430 },
		{ fill: "#46345e59", border: "#6d5a7e", line: 1, round: 10 },
	);
	made.addControl(
		centredLine("gearStatsTitle", "COMBAT ATTRIBUTES & DEFENSES", 778, 28, LAMP, { top: 10, width: 778, height: 40 }),
	);
	for (const [field, left, top] of STATS) {
		// The field's name also serves as the control's name.
		const text = line(field, "", { left, top, width: STAT_WIDTH, height: 38 }, 27, PAPER);
		// Great attackers have long figures.
		text.onTextChangedObservable.add(() => squeeze(text, STAT_WIDTH - 8));
		// Filling these fields is what lets updateEquipmentStats begin its work.
		game[field] = text;
		made.addControl(text);
	}
	// Begins at 430 - 14 - 240 = 176, below the last row of figures, which ends at 128 + 38 = 166.
	made.addControl(details(game, parts));
	return made;
}

/**
 * Makes the box that tells of the chosen slot, with the buttons to take the thing off and to see
 * its cards.
 */
function details(game: Gameplay, parts: Standing[]): Container {
	const made = box("gearDetails", { bottom: 14, width: 738, height: 240 }, WELL);
	game.eqDetTitle = line("gearDetailsTitle", "", { left: 16, top: 12, width: 706, height: 36 }, 27, GOLD);
	const room = { left: 16, top: 52, width: 520, height: 110 };
	game.eqDetDesc = place(textLabel("gearDetailsText", room.width, room.height, 27, PAPER), room);
	const bind = game.bindTouchButton;
	const unequip = (): void => {
		if (game.selectedEquipSlot) game.unequipItem(game.selectedEquipSlot);
	};
	const off = { right: 16, width: 170, height: 52 };
	const takeOff = button(bind, "unequip", "UNEQUIP", off, unequip, RED);
	game.eqUnequipBtn = takeOff;
	const cards = { right: 16, top: 170, width: 220, height: 52 };
	const openCards = (): void => {
		// Looked up at the tap, so what counts is the thing worn now, not the one told of. With no
		// slot chosen, or an empty one, nothing opens.
		const worn = game.selectedEquipSlot && game.equippedItems?.[game.selectedEquipSlot];
		if (worn) game.showServerCards(worn);
	};
	const toCards = button(bind, "gearCards", "SLOT KAD", cards, openCards, COUNTER);
	game.eqCardsBtn = toCards;
	parts.push(
		[takeOff, off, { right: 8, top: 48, width: 180, height: 90 }],
		[toCards, cards, { right: 8, top: 144, width: 180, height: 90 }],
	);
	// Writes to title, text and both buttons, so all four must exist by now.
	invite(game);
	for (const part of [game.eqDetTitle, game.eqDetDesc, game.eqUnequipBtn, game.eqCardsBtn]) made.addControl(part);
	return made;
}
