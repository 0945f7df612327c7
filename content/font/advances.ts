// How wide the interface face is: the text layout measures with this table, and the shipped font is cut to it.

/** Advance widths in thousandths of an em that the windows were laid out with; the face is cut to them. */
const CUT: Record<string, number> = {
	" ": 293,
	"\u00a0": 293,
	...Object.fromEntries(Array.from("0123456789", (digit) => [digit, 637])),
	A: 685,
	W: 1028,
	a: 599,
	i: 302,
	m: 954,
	".": 313,
	"—": 910,
	"…": 1001,
	"‰": 1676,
};

type Range = [first: number, last: number];

/** What the table covers: Latin, Greek with Cyrillic, Arabic, Thai, punctuation. */
export const MEASURED: Range[] = [
	[0x20, 0x24f],
	[0x370, 0x52f],
	[0x600, 0x6ff],
	[0xe00, 0xe7f],
	[0x2000, 0x206f],
];

/** What of it the face draws itself. The rest is left to the player's system and counts as one em. */
export const DRAWN: Range[] = [
	[0x20, 0x7e],
	[0xa0, 0x17f],
	[0x218, 0x21b],
	[0x386, 0x38a],
	[0x38c, 0x38c],
	[0x38e, 0x3a1],
	[0x3a3, 0x3ce],
	[0x400, 0x481],
	[0x48a, 0x491],
	[0x2010, 0x2015],
	[0x2018, 0x2022],
	[0x2026, 0x2026],
	[0x2030, 0x2030],
	[0x2032, 0x2033],
	[0x2039, 0x203a],
];

/** Signs outside the table that windows draw on buttons. */
export const SIGNS = "⚙←↑→↓−≤≥★☆✓✕✖●○■□▲▶▼◀♥♪";

const ARABIC_MARKS: Range = [0x64b, 0x652];
const UNDRAWN = 1000;
/** What the layout counts for a sign that the table lacks. */
const UNKNOWN = 1500;

const within = (code: number, [first, last]: Range): boolean => code >= first && code <= last;

export function* codesOf(ranges: Range[]): Generator<number> {
	for (const [first, last] of ranges) for (let code = first; code <= last; code++) yield code;
}

/** The width that a sign gets, from the width that the face's makers gave it. */
export function advanceOf(code: number, drawn: (code: number) => number): number {
	const sign = String.fromCodePoint(code);
	if (within(code, ARABIC_MARKS)) return 0;
	if (!MEASURED.some((range) => within(code, range))) return UNKNOWN;
	if (!DRAWN.some((range) => within(code, range))) return UNDRAWN;
	// A letter with an accent is as wide as the letter.
	return CUT[sign] ?? CUT[sign.normalize("NFD")[0]] ?? drawn(code);
}
