// Buttons that say what they do, and the tabs of a window. Each window brings the way in which its buttons are pressed.

import { Container, type Control, Rectangle, type TextBlock } from "../engine/gui";
import { BUTTON, FAINT, GOLD, PAPER } from "./hud-style";
import { THUMB } from "./slim";
import { fitText, SMALLEST_TEXT } from "./text-layout";
import {
	centre,
	centredLine,
	centredText,
	dress,
	type Look,
	type Place,
	panel,
	place,
	type Standing,
	squeeze,
} from "./window-kit";

/** Makes a control act when it is tapped: `game.bindTouchButton` in the world, `pressable` before it. */
export type Bind = (control: Control, action: () => void) => void;

export type Sized = Place & { width: number; height: number };

export interface Dress extends Look {
	ink?: string;
}

/** Between a button's words and its border. */
const MARGIN = 2;
/** Words that would take more of a button's width than this stand narrower. */
const FILLED = 0.88;

export class TextButton extends Rectangle {
	readonly label: TextBlock;
	private readonly size: number;
	private room = 0;

	constructor(
		name: string,
		private said: string,
		at: Sized,
		look: Dress = {},
		size = SMALLEST_TEXT,
	) {
		super(name);
		this.size = Math.max(SMALLEST_TEXT, size);
		this.label = centredLine(`${name}Text`, "", at.width, size, look.ink ?? PAPER);
		this.addControl(this.label);
		dress(place(this, at), { ...BUTTON, ...look });
		this.isPointerBlocker = true;
	}

	/** A text too long for the button is shortened, never drawn across its border. */
	say(text: string): void {
		this.said = text;
		centre(this.label, fitText(text, this.room - 2 * MARGIN, this.size), this.room, this.size);
		squeeze(this.label, this.room * FILLED, 0.5, this.size);
	}

	fitTo(width: number): void {
		this.room = width;
		this.say(this.said);
	}

	wear({ ink, ...look }: Dress): void {
		dress(this, look);
		if (ink) this.label.color = ink;
	}
}

export function button(
	bind: Bind,
	name: string,
	text: string,
	at: Sized,
	action: () => void,
	look?: Dress,
	size?: number,
): TextButton {
	const made = new TextButton(name, text, at, look, size);
	bind(made, action);
	return made;
}

/** A button for longer words, on as many lines as they need and it has room for. */
export function wordyButton(
	bind: Bind,
	name: string,
	text: string,
	at: Sized,
	action: () => void,
	{ ink = PAPER, ...look }: Dress = {},
): Rectangle {
	const made = panel(name, at, { ...BUTTON, ...look });
	made.addControl(centredText(`${name}Text`, text, at.width - 16, at.height, ink));
	bind(made, action);
	return made;
}

const ACTIVE_TAB: Dress = { fill: "#6b4d83", border: GOLD, line: 2, round: 8, ink: PAPER };
const IDLE_TAB: Dress = { fill: "#231b33", border: "#6d5a7e", line: 1, round: 8, ink: FAINT };

interface TabLooks {
	active: Dress;
	idle: Dress;
}

/** A row of buttons of which one is always chosen. */
export class Tabs<Key extends string> extends Container {
	readonly buttons = new Map<Key, TextButton>();

	constructor(
		bind: Bind,
		name: string,
		at: Place,
		/** Size of one tab, and from one tab's left edge to the next one's. */
		private readonly size: { width: number; height: number; step: number },
		labels: readonly (readonly [Key, string])[],
		chosen: (key: Key) => void,
		private readonly looks: TabLooks = { active: ACTIVE_TAB, idle: IDLE_TAB },
	) {
		super(name);
		place(this, at);
		const { width, height, step } = size;
		labels.forEach(([key, label], index) => {
			const tab = button(bind, `${name}-${key}`, label, { left: index * step, width, height }, () => chosen(key));
			this.buttons.set(key, tab);
			this.addControl(tab);
		});
	}

	/** How its buttons stand; on a phone high enough for thumbs. */
	parts(): Standing[] {
		return [...this.buttons.values()].map((tab, index): Standing => {
			const at = { left: index * this.size.step, width: this.size.width, height: this.size.height };
			return [tab, at, { ...at, height: THUMB + 4 }];
		});
	}

	show(active: Key): void {
		for (const [key, tab] of this.buttons) tab.wear(key === active ? this.looks.active : this.looks.idle);
	}
}
