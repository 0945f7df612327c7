// The buttons and rows of a panel. A press never acts at once: it acts a moment later, if everything it was meant for is
// still there. So two taps in one turn act once, and none reaches a window that has just gone.

import { Image, Rectangle, type TextBlock } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import type { Sized } from "../kit/buttons";
import { GOLD } from "../kit/hud-style";
import { showPicture } from "../kit/rows";
import { fitText, LINE, SMALLEST_TEXT, type TextLayoutLabel, textLabel, textWidth } from "../kit/text-layout";
import { dress, type Look, line, picture, place } from "../kit/window-kit";
import { clock } from "../shell/clock";
import type { Stamp } from "../shell/era";

/** The colours of what a row tells: its name, and what stands below that. */
export type RowInks = readonly [name: string, note: string];

/** How something that can be pressed looks, and the colours of what is written on it. */
interface Surface extends Look {
	inks: RowInks;
}
export interface Looks {
	on: Surface;
	off: Surface;
	chosen: Surface;
	/** Only to be read. */
	still?: Surface;
}

const inksOf = (ink: string): RowInks => [ink, ink];
const PLAIN = { border: "#aaaaaa", line: 1, round: 8, inks: inksOf("#ffffff") };
export const PANEL_LOOKS: Looks = {
	on: { ...PLAIN, fill: "#555f68ee" },
	off: { ...PLAIN, fill: "#414141cc", inks: inksOf("#aaaaaa") },
	chosen: { ...PLAIN, fill: "#697989ee", border: GOLD, line: 2 },
	still: { ...PLAIN, fill: "#20202066", border: "#666666" },
};

const LONGEST_PRESS_MS = 2000;

/** The hand on a window: while it presses something, nothing there may change under it. */
export class Hand {
	/** Presses that have ended and haven't acted yet. */
	waiting = 0;
	private since: number | undefined;

	get busy(): boolean {
		return this.waiting > 0 || (this.since !== undefined && clock() - this.since < LONGEST_PRESS_MS);
	}

	feels(box: Rectangle): void {
		box.onPointerDownObservable.add(() => {
			this.since = clock();
		});
		const leave = (): void => {
			this.since = undefined;
		};
		box.onPointerUpObservable.add(leave);
		box.onPointerOutObservable.add(leave);
	}
}

/** Something in a panel that can be pressed, as long as it is enabled. */
export class PressBox extends Rectangle {
	enabled = true;
	/** What a press is about; the second half of a double tap never means something new. */
	about: unknown;
	private pressed = false;

	constructor(
		name: string,
		protected readonly looks: Looks,
	) {
		super(name);
		this.isPointerBlocker = true;
	}

	/** `act` tells what a press means at the moment it happens. */
	actsFor(game: Gameplay, counts: Stamp, act: () => (() => void) | undefined, hand?: Hand): void {
		hand?.feels(this);
		const press = (): void => {
			if (!this.enabled || this.pressed) return;
			this.pressed = true;
			const meant = act();
			if (hand) hand.waiting += 1;
			game.scheduleGameplayTask(
				() => {
					this.pressed = false;
					if (hand) hand.waiting -= 1;
					if (counts()) meant?.();
				},
				0,
				true,
			);
		};
		game.bindTouchButton(this, press, () => this.about);
	}

	/** Gives the colours of what is written on it. */
	protected wear({ enabled = true, chosen }: { enabled?: boolean; chosen?: boolean }, still = false): RowInks {
		this.enabled = enabled;
		const { on, off, chosen: picked, still: read = on } = this.looks;
		const { inks, ...look } = enabled ? (chosen ? picked : still ? read : on) : off;
		dress(this, look);
		return inks;
	}
}

export interface ButtonLook {
	text: string;
	/** What it is about, where its words don't tell. */
	key?: string;
	enabled?: boolean;
	chosen?: boolean;
}

export class PanelButton extends PressBox {
	private label: TextLayoutLabel | undefined;
	private room = { width: 0, height: 0 };
	private look: ButtonLook = { text: "" };

	constructor(name: string, at: Sized, looks = PANEL_LOOKS) {
		super(name, looks);
		this.stand(at);
	}

	stand(at: Sized): void {
		place(this, at);
		const { width, height } = at;
		if (this.label && this.room.width === width && this.room.height === height) return;
		this.room = { width, height };
		this.label?.dispose();
		// As high as its lines are, and so in the middle.
		const lines = Math.max(1, Math.floor((height - 8) / LINE));
		this.label = textLabel(`${this.name}Text`, width - 20, lines * LINE, SMALLEST_TEXT, undefined, true);
		this.label.inMiddle = true;
		this.addControl(this.label);
		this.show(this.look);
	}

	show(look: ButtonLook): void {
		const { text, key = text } = look;
		this.look = look;
		this.about = key;
		const label = this.label!;
		label.color = this.wear(look)[0];
		if (label.text !== text) label.tell(text);
	}
}

/** What a row of a list tells. */
export interface RowTexts {
	name: string;
	/** Below the name, in a quieter colour. */
	note?: string;
	picture?: string;
	chosen?: boolean;
}

export interface RowLook extends RowTexts {
	/** What it is about, so that a press never means the next thing that has moved up. */
	key: string | number;
	enabled?: boolean;
	/** Without it the row is only read. */
	act?(): void;
}

const PICTURE = 64;

/** What stands in a row. */
class RowFace {
	private readonly image: Image;
	private readonly texts: readonly [name: TextBlock, note: TextBlock];

	constructor(row: Rectangle) {
		const write = (part: string): TextBlock => line(`${row.name}${part}`, "", { left: 0, height: 36 }, SMALLEST_TEXT);
		this.texts = [write("Name"), write("Note")];
		this.image = picture(`${row.name}Picture`, null, { left: 12, width: PICTURE, height: PICTURE });
		this.image.stretch = Image.STRETCH_UNIFORM;
		for (const part of [this.image, ...this.texts]) row.addControl(part);
	}

	show({ name, note = "", picture: address }: RowTexts, width: number, inks: RowInks): void {
		showPicture(this.image, address);
		// Beside a picture lines begin at the left, else they stand in the middle.
		const isAlone = address === undefined;
		const left = isAlone ? 16 : PICTURE + 28;
		const room = width - left - 16;
		const lines = [
			[name, note ? -18 : 0],
			[note, 18],
		] as const;
		for (const [index, [text, y]] of lines.entries()) {
			const block = this.texts[index]!;
			block.text = fitText(text, room, SMALLEST_TEXT);
			block.color = inks[index]!;
			block.width = `${room}px`;
			block.leftInPixels = isAlone ? left + (room - textWidth(block.text, SMALLEST_TEXT)) / 2 : left;
			block.topInPixels = y;
		}
	}
}

/** A row of a list: what the thing is, and below it what there is to say about it. */
export class PanelRow extends PressBox {
	private readonly face = new RowFace(this);
	private wide = 0;
	private told: RowLook | undefined;

	constructor(name: string, at: Sized, looks = PANEL_LOOKS) {
		super(name, looks);
		this.stand(at);
	}

	stand(at: Sized): void {
		place(this, at);
		if (this.wide === at.width) return;
		this.wide = at.width;
		if (this.told) this.show(this.told);
	}

	show(told: RowLook): void {
		this.told = told;
		this.about = told.key;
		this.face.show(told, this.wide, this.wear(told, !told.act));
	}
}
