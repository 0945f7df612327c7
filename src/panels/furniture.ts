// What stands in a window, kept from one drawing to the next: only what has changed is touched, and only what is new is made.

import type { Container, Control } from "../engine/gui";
import { LINE, SMALLEST_TEXT, type TextLayoutLabel, wrapText } from "../kit/text-layout";
import { place } from "../kit/window-kit";
import { panelLabel } from "./kit";
import type { Spot } from "./layout";
import { type ButtonLook, type Looks, PANEL_LOOKS, PanelButton, PanelRow, type PressBox } from "./panel-button";
import type { Button, Own, Row, Words } from "./parts";

export type Item =
	/** Lines of a `plain` text begin at the left edge, not in the middle. */
	| { kind: "words"; name: string; at: Spot; part: Pick<Words, "text" | "last"> & { plain?: boolean } }
	| { kind: "button"; name: string; at: Spot; part: Omit<Button, "kind" | "name"> & Pick<ButtonLook, "key"> }
	| { kind: "row"; name: string; at: Spot; part: Row }
	| { kind: "own"; name: string; at: Spot; part: Own };

interface Piece {
	item: Item;
	control: Control;
}

interface Ways {
	/** Makes something act when it is pressed; `meant` tells what that means by then. */
	bind(box: PressBox, meant: () => () => void): void;
	buttons?: Looks;
	rows?: Looks;
}

/** The same control can show both. A text has as many lines as it was made for, and its lines begin where they did. */
const isAlike = (one: Item, other: Item): boolean =>
	one.kind === "words" && other.kind === "words"
		? one.at.height === other.at.height && one.part.plain === other.part.plain
		: one.kind === other.kind;

const isSameSpot = (one: Spot, other: Spot): boolean =>
	one.left === other.left && one.top === other.top && one.width === other.width && one.height === other.height;

function fill({ item, control }: Piece): void {
	if (item.kind === "row") (control as PanelRow).show(item.part);
	else if (item.kind === "button") (control as PanelButton).show(item.part);
	else if (item.kind === "own") item.part.show?.(control);
	else write(control as TextLayoutLabel, item.part, item.at);
}

/** What has no room ends in "...". */
function write(
	label: TextLayoutLabel,
	{ text, last = "" }: Pick<Words, "text" | "last">,
	{ width, height }: Spot,
): void {
	// What was whole before may have less room now.
	if (wrapText(text, width - 4, SMALLEST_TEXT).length * LINE > height)
		label.tell(text.slice(0, text.length - last.length), last);
	else if (label.text !== text) label.text = text;
}

export class Furniture {
	private pieces = new Map<string, Piece>();

	constructor(
		private readonly into: Container,
		private readonly ways: Ways,
	) {}

	/** Brings the window from what it shows to this. */
	become(items: readonly Item[]): void {
		const before = this.pieces;
		this.pieces = new Map();
		for (const item of items) {
			// Two of one name are still two.
			let key = item.name;
			while (this.pieces.has(key)) key += "+";
			const old = before.get(key);
			const kept = old && isAlike(old.item, item) ? old.control : undefined;
			const piece = { item, control: kept ?? this.make(item, key) };
			if (kept) {
				before.delete(key);
				if (!isSameSpot(old!.item.at, item.at)) {
					if (kept instanceof PanelButton || kept instanceof PanelRow) kept.stand(item.at);
					else place(kept, item.at);
				}
			} else this.into.addControl(piece.control);
			this.pieces.set(key, piece);
			fill(piece);
		}
		for (const { control } of before.values()) control.dispose();
	}

	private make({ kind, name, at, part }: Item, key: string): Control {
		if (kind === "words") return panelLabel(name, "", at, part.plain);
		if (kind === "own") return place(part.make(), at);
		const { bind, buttons = PANEL_LOOKS, rows = PANEL_LOOKS } = this.ways;
		const made = kind === "row" ? new PanelRow(name, at, rows) : new PanelButton(name, at, buttons);
		bind(made, () => {
			const { item } = this.pieces.get(key)!;
			return (item.kind === "row" || item.kind === "button") && item.part.act ? item.part.act : () => {};
		});
		return made;
	}
}
