// One gesture for everything that shows a thing, a skill or an action: a tap uses it, half a second tells of it, and two
// seconds pick it up, to be dropped on a fast slot.

import { PointerEventTypes } from "../engine/core";
import { Floating } from "../engine/floating";
import { type Control, eventOf, Image, pointerIdOf, type Rectangle, type TextBlock } from "../engine/gui";
import { drawCrisp } from "../engine/gui-images";
import { pixelsPerUnit } from "../engine/projection";
import type { Gameplay } from "../game/gameplay";
import { button } from "../kit/buttons";
import { RED } from "../kit/frames";
import { ASH, FAINT, PAPER, WELL } from "../kit/hud-style";
import { showPicture } from "../kit/rows";
import { fitText, type TextLayoutLabel, textLabel } from "../kit/text-layout";
import { type Arrangement, arrange, box, hintLine, line, type Place, panel, picture, squeeze } from "../kit/window-kit";
import { happenedAt } from "../shell/clock";
import { BLUE, GREEN } from "../shell/colors";
import type { HotkeySlot } from "./fast-slots";
import { feelPress } from "./touch";

declare module "../game/gameplay" {
	interface Gameplay {
		isDraggingItem: boolean;
		draggedData: HotkeySlot | null;
		/** The picture under the finger. */
		dragGhost: Floating | null;
		tooltipCard: Rectangle | null;
		/**
		 * `data` may be a function, asked each time a finger comes down; nothing can only be tapped. A tap is about what was
		 * there then, whatever has come there since.
		 */
		bindTouchHoldable(
			control: Control,
			data: HotkeySlot | null | (() => HotkeySlot | null | undefined),
			onTap?: (thing: HotkeySlot | null | undefined) => void,
		): void;
		/** All places are the pointer's, as the scene tells them. */
		startDragUniversal(data: HotkeySlot | null, x: number, y: number): void;
		updateDragGhost(x: number, y: number): void;
		endDragUniversal(x: number, y: number): void;
		endDragItem(x: number, y: number): void;
		createTooltipCard(): void;
		showTooltipCard(data: HotkeySlot | null, x?: number, y?: number): void;
		hideTooltipCard(): void;
	}
}

/**
 * Both times count from the finger's coming down, so a thing is picked up 1500 ms after its card
 * appears.
 */
const TELL_AFTER = 500;
const PICK_UP_AFTER = 2000;
/** How far a finger may stray and still hold, in render pixels. */
const STRAY = 25;
const GHOST = 96;

interface CardTexts {
	name: string;
	kind: string;
	desc: string;
}

/** What the card says of a thing. */
function cardTexts(data: HotkeySlot): CardTexts {
	const { item } = data;
	// A bag row carries the amount and type itself, while a skill or action has its fields on the
	// slot record.
	const thing = item ?? data;
	// A missing amount, zero or something that isn't a number leaves the words about owning out.
	const owned = Number(thing.amount) ? ` | Owned: x${thing.amount}` : "";
	// The ids are asked as well as the type, so a record without a type is still told apart.
	// Skills come first: one that has both ids reads as a skill, and what is neither reads as an
	// item.
	const kind = (): string => {
		if (data.type === "skill" || data.skillId) return `Skill | ${data.job || "Novice"} | SP: ${data.sp || 0}`;
		if (data.type === "action" || data.actionId) return `Action | Category: ${data.category || "General"}`;
		return `Item | Type: ${String(thing.type || "usable").toUpperCase()}${owned}`;
	};
	return {
		name: data.name || item?.name || "Item",
		kind: kind(),
		desc: data.desc || item?.desc || "Authentic Halvane Online asset.",
	};
}

/**
 * Hiding a window leaves `isVisible` of the controls inside it true, so each parent up to the root
 * has to be asked as well.
 */
function isWithinReach(control: Control): boolean {
	for (let one: Control | null = control; one; one = one.parent) if (!one.isVisible || !one.isEnabled) return false;
	return true;
}

export function installDrag(game: Gameplay): void {
	game.isDraggingItem = false;
	game.draggedData = null;
	game.dragGhost = null;
	game.tooltipCard = null;
	const putCardAway = (): void => game.hideTooltipCard();
	game.addFeature({
		// What these open comes up where the card is.
		hears: {
			dialog: putCardAway,
			shopChoice: putCardAway,
			shop: putCardAway,
			storage: putCardAway,
			cardList: putCardAway,
			skillMenu: putCardAway,
		},
		isBusy: () => game.isDraggingItem,
		// Leaving ends a drag without filling a slot, whatever lies under the finger.
		leave() {
			dropNothing(game);
			game.hideTooltipCard();
		},
	});

	game.bindTouchHoldable = (control, data, onTap) => {
		// These belong to one bound control and last from one touch to the next. `moved` rules out
		// tap, card and pick-up for the rest of the touch; `told` means the card came up; `picked`
		// means that the drag has begun and straying no longer matters.
		let down = false;
		let moved = false;
		let told = false;
		let picked = false;
		let pointer = 0;
		let since = 0;
		const start = { x: 0, y: 0 };
		let thing: HotkeySlot | null | undefined;
		let timers: ReturnType<typeof setTimeout>[] = [];
		const stopWaiting = (): void => {
			for (const timer of timers) clearTimeout(timer);
			timers = [];
		};
		const at = (): { x: number; y: number } => ({ x: game.scene?.pointerX ?? 0, y: game.scene?.pointerY ?? 0 });
		// The conditions are tested when the time is up and not when the timer is set, because the
		// finger may have strayed or the window closed meanwhile.
		const after = (delay: number, act: () => void): void => {
			timers.push(setTimeout(() => down && !moved && isWithinReach(control) && act(), delay));
		};
		// Each axis is measured by itself from where the finger came down: 25 across and 25 down
		// still holds, 26 across alone does not. Once the thing is picked up this does nothing, or
		// the drag itself would count as straying.
		const follow = (): void => {
			const { x, y } = at();
			if (!down || picked || (Math.abs(x - start.x) <= STRAY && Math.abs(y - start.y) <= STRAY)) return;
			moved = true;
			stopWaiting();
		};
		// A finger that leaves the control is told of by the scene alone.
		const watch = (): void => {
			// The watcher listens to the whole scene, so it must pass over other fingers. An event
			// without a pointer id counts as pointer 0. It removes itself when its finger lifts or
			// is cancelled; otherwise one more would stay behind after each touch.
			const watcher = game.scene?.onPrePointerObservable?.add(({ type, event }) => {
				if (((event as PointerEvent).pointerId ?? 0) !== pointer) return;
				if (type === PointerEventTypes.POINTERMOVE) {
					follow();
					if (picked) game.updateDragGhost(at().x, at().y);
				} else if (type === PointerEventTypes.POINTERUP || event.type === "pointercancel") {
					watcher?.remove();
					stopWaiting();
					// The control may report the same release too. Whichever comes second finds
					// `isDraggingItem` already false and changes nothing.
					if (picked) game.endDragUniversal(at().x, at().y);
				}
			});
		};

		feelPress(control);
		control.onPointerDownObservable.add((_, state) => {
			// A second press before the first has ended must not leave the first one's timers
			// running.
			stopWaiting();
			down = true;
			moved = told = picked = false;
			pointer = pointerIdOf(state);
			since = happenedAt(eventOf(state));
			Object.assign(start, at());
			thing = typeof data === "function" ? data() : data;
			// `thing` is overwritten by the next touch, so the timers hold on to the record of
			// their own.
			const held = thing;
			// With nothing there no timer or watcher starts, but `down` is already true, so
			// lifting the finger still calls `onTap`. That is how an empty fast slot can say that
			// it is empty.
			if (!held) return;
			watch();
			after(TELL_AFTER, () => {
				told = true;
				game.showTooltipCard(held, start.x, start.y);
			});
			after(PICK_UP_AFTER, () => {
				// What can't lie in a slot is not picked up: its card stays open, and as `told` is
				// set, a long hold ends without a tap.
				if (!game.isAssignable(held)) return;
				picked = true;
				game.hideTooltipCard();
				game.startDragUniversal(held, at().x, at().y);
				game.spawnNotificationPopup("Fast Slots Focused! Drag to Slot 1-16", GREEN);
			});
		});
		control.onPointerMoveObservable.add(follow);
		// A release without a press on this control is passed over. Otherwise it ends in one of
		// three ways: a drop if the thing was picked up, a tap if the finger held still and was
		// short or no card came, or nothing.
		control.onPointerUpObservable.add((_, state) => {
			if (!down) return;
			down = false;
			stopWaiting();
			// A long frame keeps the game from hearing that the finger has left, while the time to tell comes.
			const wasShort = happenedAt(eventOf(state)) - since < TELL_AFTER;
			if (picked) game.endDragUniversal(at().x, at().y);
			else if (!moved && (!told || wasShort)) {
				if (told) game.hideTooltipCard();
				onTap?.(thing);
			}
		});
		// A control may be disposed of while held; its timers would otherwise still be waiting.
		control.onDisposeObservable.add(() => {
			down = false;
			stopWaiting();
		});
	};

	// One picture serves each drag in turn, and only its source changes.
	const dragged = drawCrisp(picture("dragGhostPicture", null, { width: 80, height: 80 }));
	game.startDragUniversal = (data, x, y) => {
		if (!data || !game.hudAdt || !game.scene) return;
		// This must be set before `updateDragGhost` is called below, which returns at once while
		// nothing is dragged.
		game.isDraggingItem = true;
		game.draggedData = data;
		// Made at the first drag and only hidden afterwards, so later drags find it ready.
		game.dragGhost ??= new Floating("dragGhost", GHOST, ghost(dragged), game.scene);
		showPicture(dragged, game.getIconSource(data));
		game.pulseHotkeysToFront(true);
		game.updateDragGhost(x, y);
	};

	game.updateDragGhost = (x, y) => {
		if (!game.isDraggingItem || !game.dragGhost || !game.hudAdt) return;
		game.dragGhost.showAt(x, y, pixelsPerUnit(game.hudAdt));
		// Away from the slots the collision gives -1, which matches no slot and so takes the mark
		// off the last one.
		game.highlightHotkeySlot(game.checkHotkeyCollision(x, y));
	};

	game.endDragUniversal = (x, y) => {
		if (!game.isDraggingItem) return;
		// Read before `dropNothing`, which clears it. The slot is looked for afterwards, from the
		// pointer's place alone.
		const data = game.draggedData;
		dropNothing(game);
		const slot = game.checkHotkeyCollision(x, y);
		// A drop beside the slots, or one that `assignHotkey` refuses, ends without the message
		// and the sound.
		if (slot < 0 || !data || !game.assignHotkey(slot, data)) return;
		game.spawnNotificationPopup(`Assigned ${cardTexts(data).name} to Fast Slot ${slot + 1}!`, BLUE);
		game.playEffectSound("ef_coin1.mp3", 0.2);
	};
	game.endDragItem = (x, y) => game.endDragUniversal(x, y);

	installCard(game);
}

/**
 * Ends the drag's state and puts the slots back, without assigning. `endDragUniversal` and leaving
 * the game both come through here; when nothing is dragged it does nothing.
 */
function dropNothing(game: Gameplay): void {
	if (!game.isDraggingItem) return;
	game.isDraggingItem = false;
	game.draggedData = null;
	game.dragGhost?.hide();
	game.pulseHotkeysToFront(false);
}

function ghost(thing: Image): Rectangle {
	const made = box("dragGhost", {}, { fill: "#130e1fe6", border: GREEN, line: 3, round: 12 });
	made.addControl(thing);
	return made;
}

const CARD = { width: 660, height: 360 };
const EDGE = 20;
const BESIDE_ICON = 104;
/** From there to the way out. */
const BESIDE_EXIT = 484;

interface Card {
	icon: Image;
	name: TextBlock;
	kind: TextBlock;
	desc: TextLayoutLabel;
}

function installCard(game: Gameplay): void {
	let parts: Card | undefined;

	// Builds the card once, hidden; later calls return at the first line. `parts` keeps the
	// controls whose contents change from thing to thing.
	game.createTooltipCard = () => {
		if (game.tooltipCard || !game.hudAdt) return;
		const card = panel("tooltipCard", CARD, { fill: "#231b33f5", border: ASH, line: 2, round: 14 });
		// Above the fast slots at rest, which have 150, and below them while a drag brings them to
		// 800.
		card.zIndex = 650;
		card.isVisible = false;
		const icon = drawCrisp(picture("tooltipIcon", null, { left: EDGE, top: 18, width: 72, height: 72 }));
		icon.stretch = Image.STRETCH_UNIFORM;
		parts = {
			icon,
			name: line("tooltipName", "", { left: BESIDE_ICON, top: 18, width: 456, height: 36 }, 28, "#ffffff"),
			kind: line("tooltipKind", "", { left: BESIDE_ICON, top: 54, width: BESIDE_EXIT, height: 36 }, 27, FAINT),
			desc: textLabel("tooltipDesc", 620, 160, 27, "#ffffff"),
		};
		const hint = box("tooltipHint", {}, WELL);
		hint.addControl(hintLine("tooltipHintText", "Tahan 2s untuk tarik ke Fast Slot sedia ada (1-16)", 604, PAPER));
		// Used twice: for making the button and for its place in the usual arrangement.
		const across = { right: 18, top: 18, width: 46, height: 46 };
		const close = button(game.bindTouchButton, "tooltipClose", "X", across, () => game.hideTooltipCard(), RED);
		const rule = box("tooltipRule", {}, { fill: "#6d5a7e" });
		for (const part of [...Object.values(parts), close, rule, hint]) card.addControl(part);
		game.tooltipCard = card;
		game.hudAdt.addControl(card);
		const { kind, desc } = parts;
		/** What stands below the name moves down by this much. */
		const layOut = (down: number, out: Place): Arrangement => ({
			...CARD,
			height: CARD.height + down,
			upright: 1.5,
			parts: [
				[close, out],
				[rule, { top: 102 + down, width: 620, height: 2 }],
				[desc, { left: EDGE, top: 118 + down, width: 620, height: 160 }],
				[hint, { top: 294 + down, width: 620, height: 48 }],
			],
			// The kind's line isn't in the list of parts, so its top is set here: 54 usually, 94
			// when the rest moves down by 40.
			taken: () => (kind.topInPixels = 54 + down),
		});
		// On a phone held upright the way out is as large as a thumb, and leaves what is beside it one line.
		arrange(
			game.hudAdt,
			card,
			{ ...layOut(40, { right: 10, top: 10, width: 82, height: 82 }), slim: true },
			layOut(0, across),
		);
	};

	game.showTooltipCard = (data) => {
		// Without a HUD `createTooltipCard` makes nothing and `parts` would be undefined, so this
		// has to be asked first.
		if (!data || !game.hudAdt) return;
		game.createTooltipCard();
		const { icon, name, kind, desc } = parts!;
		const texts = cardTexts(data);
		showPicture(icon, game.getIconSource(data));
		name.text = fitText(texts.name, 456, 28);
		kind.text = fitText(texts.kind, 530, 27);
		// The text was fitted to 530, which is more than the 484 beside the icon; this brings it
		// down to the room it has.
		squeeze(kind, BESIDE_EXIT);
		desc.text = texts.desc;
		game.tooltipCard!.isVisible = true;
		game.click();
	};

	// May be called before a card was ever made, as when the server opens a dialog early on.
	game.hideTooltipCard = () => {
		if (game.tooltipCard) game.tooltipCard.isVisible = false;
	};
}
