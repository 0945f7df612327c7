// The buttons and rows of a panel. A press never acts at once: it acts a moment later, if everything it was meant for is
// still there. So two taps in one turn act once, and none reaches a window that has just gone.

import { Rectangle } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { GOLD } from "../kit/hud-style";
import { RowFace, type RowInks, type RowTexts } from "../kit/rows";
import { SMALLEST_TEXT, type TextLayoutLabel, textLabel } from "../kit/text-layout";
import { dress, type Place, place } from "../kit/window-kit";
import { clock } from "../shell/clock";
import type { Stamp } from "../shell/era";

type Spot = Place & { width: number; height: number };

const ENABLED = { fill: "#555f68ee", ink: "#ffffff" };
const DISABLED = { fill: "#414141cc", ink: "#aaaaaa" };
const CHOSEN = "#697989ee";
const LOOK = { border: "#aaaaaa", line: 1, round: 8 };
const LINE = SMALLEST_TEXT + 8;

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
class PressBox extends Rectangle {
	enabled = true;
	/** What a press is about; the second half of a double tap never means something new. */
	protected about: unknown;
	private pressed = false;

	constructor(name: string) {
		super(name);
		dress(this, { ...LOOK, fill: ENABLED.fill });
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

	protected wear(enabled: boolean, chosen = false): void {
		this.enabled = enabled;
		const { fill } = enabled ? ENABLED : DISABLED;
		dress(this, chosen ? { fill: enabled ? CHOSEN : fill, border: GOLD, line: 2 } : { ...LOOK, fill });
	}
}

export interface ButtonLook {
	text: string;
	enabled?: boolean;
	chosen?: boolean;
}

export class PanelButton extends PressBox {
	private label: TextLayoutLabel | undefined;
	private room = { width: 0, height: 0 };
	private look: ButtonLook = { text: "" };

	constructor(name: string, at: Spot) {
		super(name);
		this.stand(at);
	}

	stand(at: Spot): void {
		place(this, at);
		const { width, height } = at;
		if (this.label && this.room.width === width && this.room.height === height) return;
		this.room = { width, height };
		this.label?.dispose();
		// As high as its lines are, and so in the middle.
		const lines = Math.max(1, Math.floor((height - 8) / LINE));
		this.label = textLabel(`${this.name}Text`, width - 20, lines * LINE, SMALLEST_TEXT, ENABLED.ink, true);
		this.label.inMiddle = true;
		this.addControl(this.label);
		this.show(this.look);
	}

	show(look: ButtonLook): void {
		const { text, enabled = true, chosen } = look;
		this.look = look;
		this.about = text;
		this.wear(enabled, chosen);
		const label = this.label!;
		label.color = enabled ? ENABLED.ink : DISABLED.ink;
		if (label.text !== text) label.text = text;
	}
}

export interface RowLook extends RowTexts {
	/** What it is about, so that a press never means the next thing that has moved up. */
	key: string | number;
	enabled?: boolean;
}

const inksOf = (ink: string): RowInks => [ink, ink, ink];

/** A row of a list: what the thing is, and below it what there is to say about it. */
export class PanelRow extends PressBox {
	private readonly face = new RowFace(this);
	private wide = 0;
	private told: RowLook | undefined;

	constructor(name: string, at: Spot) {
		super(name);
		this.stand(at);
	}

	stand(at: Spot): void {
		place(this, at);
		if (this.wide === at.width) return;
		this.wide = at.width;
		if (this.told) this.show(this.told);
	}

	show(told: RowLook): void {
		this.told = told;
		this.about = told.key;
		const { chosen, dim, enabled = true } = told;
		this.wear(enabled, chosen);
		this.face.show(told, this.wide, inksOf(enabled && !dim ? ENABLED.ink : DISABLED.ink));
	}
}
