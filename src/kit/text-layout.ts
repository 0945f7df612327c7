// How wide texts are, where they break and how they fit. The phone's canvas can measure a text as zero wide and a line
// as zero high, so widths come from a table that ships with the client, and a text of several lines is a row of one-line
// blocks that we place ourselves.

import { Container, Control, LETTER_AIR, TextBlock } from "../engine/gui";
import { checkMessage } from "../shell/chat-line";

/** The face in which the interface is drawn and measured. */
export const FACE = "TahomaBold";
export const INK = "#252c34";
/** Smaller text can't be read on a phone. */
export const SMALLEST_TEXT = 27;
/** From one line's top edge to the next, beyond the size of the text. */
const LEADING = 8;
/** The height of a line of the smallest text. */
export const LINE = SMALLEST_TEXT + LEADING;

const UNKNOWN_ADVANCE = 1500;

type Text = string | null | undefined;

const given = (text: Text): string => String(text ?? "");

/** What one sign adds to a line: its advance and the air after it. */
function advance(sign: string, size: number): number {
	return ((globalThis.HV_FONT_ADVANCES?.[sign.codePointAt(0)!] ?? UNKNOWN_ADVANCE) * size) / 1000 + LETTER_AIR;
}

function extend(sum: number, text: string, size: number): number {
	for (const sign of text) sum += advance(sign, size);
	return sum;
}

export function textWidth(text: Text, size: number): number {
	return Math.ceil(extend(0, given(text), size));
}

/** 1234567 as "1,234,567". Asked for it, a phone's script engine first reads the customs of all languages. */
export const inThousands = (amount: number): string => String(amount).replace(/\B(?=(\d{3})+$)/g, ",");

/** The server colours words by "^" and six signs. */
export const withoutColours = (text: string): string => text.replace(/\^[0-9a-f]{6}/gi, "");

/** The text, or its longest head that leaves room for "..." after it. */
export function fitText(text: Text, width: number, size: number): string {
	const whole = given(text);
	if (textWidth(whole, size) <= width) return whole;
	let head = "";
	let fitting = "";
	let sum = 0;
	for (const sign of whole) {
		sum += advance(sign, size);
		head += sign;
		if (Math.ceil(extend(sum, "...", size)) > width) break;
		fitting = head;
	}
	return `${fitting}...`;
}

export function wrapText(text: Text, width: number, size: number, blanks = /\s+/): string[] {
	const lines: string[] = [];
	for (const paragraph of given(text).replace(/\t/g, " ").split(/\r?\n/)) {
		let line = "";
		let sum = 0;
		const begin = (): void => {
			line = "";
			sum = 0;
		};
		for (const word of paragraph.split(blanks)) {
			if (!word) continue;
			const joined = line ? ` ${word}` : word;
			const joinedSum = extend(sum, joined, size);
			if (Math.ceil(joinedSum) <= width) {
				line += joined;
				sum = joinedSum;
				continue;
			}
			if (line) lines.push(line);
			begin();
			for (const sign of word) {
				if (line && Math.ceil(sum + advance(sign, size)) > width) {
					lines.push(line);
					begin();
				}
				line += sign;
				sum += advance(sign, size);
			}
		}
		lines.push(line);
	}
	return lines;
}

/** A text in a few lines; what has no room for it ends in "...". */
export function clampLines(text: Text, width: number, size: number, most: number): string[] {
	const lines = wrapText(text, width, size);
	return lines.length <= most
		? lines
		: [...lines.slice(0, most - 1), fitText(lines.slice(most - 1).join(" "), width, size)];
}

/** A text and what must follow it; of the text, only as many words as leave room for that, or as much of a single one. */
function clampBefore(last: string, text: string, width: number, size: number, most: number): string {
	let whole = text + last;
	for (let head = text; last && head && wrapText(whole, width, size).length > most; ) {
		const words = head.lastIndexOf(" ");
		head = head.slice(0, words > 0 ? words : -1).replace(/[.,\s]+$/, "");
		whole = `${head}...${last}`;
	}
	return whole;
}

/** A text of several lines, broken and fitted to the size it was made for. */
export class TextLayoutLabel extends Container {
	private shown = "";
	/** Fewer lines than there is room for stand in the middle of it, not at its top. */
	inMiddle = false;
	/** Draws blanks that stand together as they are given, where others have one between two words. */
	keepsBlanks = false;
	private readonly blocks: TextBlock[] = [];

	constructor(
		name: string,
		private room: number,
		height: number,
		private readonly size: number,
		color: string | undefined,
		private readonly centred: boolean,
	) {
		super(name);
		const step = size + LEADING;
		this.width = `${Math.round(room)}px`;
		this.height = `${Math.round(height)}px`;
		this.isHitTestVisible = false;
		for (let index = 0; index < Math.max(1, Math.floor(height / step)); index++) {
			const block = new TextBlock(`${name}Line${index}`, "");
			block.width = `${Math.round(room)}px`;
			block.height = `${step}px`;
			block.top = `${index * step}px`;
			block.verticalAlignment = Control.VERTICAL_ALIGNMENT_TOP;
			block.textVerticalAlignment = Control.VERTICAL_ALIGNMENT_CENTER;
			block.textHorizontalAlignment = Control.HORIZONTAL_ALIGNMENT_LEFT;
			block.fontFamily = FACE;
			block.fontSize = size;
			block.color = color || INK;
			block.isHitTestVisible = false;
			this.blocks.push(block);
			this.addControl(block);
		}
	}

	override get color(): string {
		return this.blocks[0]!.color;
	}

	override set color(color: string) {
		for (const block of this.blocks) block.color = color;
	}

	/** Lays the text out again for another width. */
	fitTo(width: number): void {
		if (width === this.room) return;
		this.room = width;
		for (const part of [this, ...this.blocks]) part.width = `${Math.round(width)}px`;
		this.text = this.shown;
	}

	/**
	 * Sets a text of which the end may be missing, and then shows that it is. What is told `last` makes it end earlier, and
	 * so does room for fewer lines.
	 */
	tell(text: Text, last = "", lines = this.blocks.length): void {
		const room = [this.room - 4, this.size, lines] as const;
		this.text = clampLines(clampBefore(last, given(text), ...room), ...room).join("\n");
	}

	get text(): string {
		return this.shown;
	}

	set text(text: Text) {
		this.shown = given(text);
		const lines = this.keepsBlanks
			? wrapText(this.shown.replace(/ (?= )/g, "\u00a0"), this.room - 4, this.size, /[^\S\u00a0]+/)
			: wrapText(this.shown, this.room - 4, this.size);
		const spare = this.inMiddle ? Math.max(0, this.blocks.length - lines.length) : 0;
		this.blocks.forEach((block, index) => {
			block.text = fitText(lines[index], this.room - 4, this.size);
			block.top = `${(index + spare / 2) * (this.size + LEADING)}px`;
			const indent = this.centred ? Math.round((this.room - textWidth(block.text, this.size)) / 2) : 0;
			block.paddingLeft = `${Math.max(0, indent)}px`;
		});
	}
}

export function textLabel(
	name: string,
	width: number,
	height: number,
	size?: number,
	color?: string,
	centred = false,
): TextLayoutLabel {
	return new TextLayoutLabel(name, width, height, Math.max(SMALLEST_TEXT, size || 0), color, Boolean(centred));
}

interface SpeechLayout {
	width: number;
	lines: string[];
	height: number;
}

const SPEECH_LENGTH = 55;
const SPEECH_MARGIN = 36;

/** How a text looks in a speech bubble: cut short, and three lines at most. */
export function layOutSpeech(text: Text): SpeechLayout {
	const signs = Array.from(given(text).trim());
	const said = signs.length > SPEECH_LENGTH ? `${signs.slice(0, SPEECH_LENGTH - 3).join("")}...` : signs.join("");
	const width = Math.min(520, Math.max(130, textWidth(said, SMALLEST_TEXT) + SPEECH_MARGIN));
	const lines = wrapText(said, width - SPEECH_MARGIN, SMALLEST_TEXT).slice(0, 3);
	return { width, lines, height: Math.max(52, LINE * lines.length + 16) };
}

export const textLayout = {
	width: textWidth,
	fit: fitText,
	wrap: wrapText,
	label: textLabel,
	speech: layOutSpeech,
	message: checkMessage,
};
