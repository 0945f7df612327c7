// Long lists are read in pages of a fixed number of things: nothing scrolls, and nothing hides below an edge.

import { Container, type TextBlock } from "../engine/gui";
import { type Bind, button, type Dress, type Sized, type TextButton } from "./buttons";
import { PAPER } from "./hud-style";
import { THUMB } from "./slim";
import { fitText, SMALLEST_TEXT } from "./text-layout";
import { centre, centredLine, place, type Standing } from "./window-kit";

export interface Page<T> {
	/** From 0. */
	page: number;
	/** At least one, and that may be empty. */
	pages: number;
	things: T[];
}

/** The page that was asked for, or the nearest one there is. */
export function pageOf<T>(all: readonly T[], wanted: number, perPage: number): Page<T> {
	const pages = Math.max(1, Math.ceil(all.length / perPage));
	const page = Math.min(pages - 1, Math.max(0, Math.floor(wanted) || 0));
	return { page, pages, things: all.slice(page * perPage, (page + 1) * perPage) };
}

interface Words {
	back?: string;
	next?: string;
	/** Width and height of both buttons. */
	width?: number;
	height?: number;
	look?: Dress;
}

const SPENT = 0.35;

/** The line below a list: back, where one is, and on. */
export class Pager extends Container {
	readonly back: TextButton;
	readonly next: TextButton;
	readonly text: TextBlock;
	private readonly room: number;
	private readonly size: { width: number; height: number };
	private page = 0;
	private pages = 1;

	constructor(
		bind: Bind,
		name: string,
		at: Sized,
		turn: (by: 1 | -1) => void,
		{ back = "<", next = ">", width = 76, height = at.height, look }: Words = {},
	) {
		super(name);
		place(this, at);
		this.size = { width, height };
		this.room = at.width - 2 * width - 16;
		this.back = button(bind, `${name}Back`, back, { left: 0, width, height }, () => this.page > 0 && turn(-1), look);
		this.next = button(
			bind,
			`${name}Next`,
			next,
			{ right: 0, width, height },
			() => this.page < this.pages - 1 && turn(1),
			look,
		);
		this.text = centredLine(`${name}Text`, "", this.room, SMALLEST_TEXT, PAPER, {
			width: this.room,
			height: at.height,
		});
		for (const part of [this.back, this.text, this.next]) this.addControl(part);
		this.show(0, 1);
	}

	/** How its buttons stand; on a phone high enough for thumbs. */
	parts(): Standing[] {
		const [back, next] = [
			{ ...this.size, left: 0 },
			{ ...this.size, right: 0 },
		];
		return [
			[this.back, back, { ...back, height: THUMB + 4 }],
			[this.next, next, { ...next, height: THUMB + 4 }],
		];
	}

	/** `page` counts from 0. A button that leads nowhere fades, and does nothing. */
	show(page: number, pages: number, text = `${page + 1} / ${pages}`): void {
		this.page = page;
		this.pages = pages;
		centre(this.text, fitText(text, this.room, SMALLEST_TEXT), this.room, SMALLEST_TEXT);
		this.back.alpha = page > 0 ? 1 : SPENT;
		this.next.alpha = page < pages - 1 ? 1 : SPENT;
	}
}
