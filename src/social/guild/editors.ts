// What a guild's master changes: a rank and who has it, the notice, and the emblem, which is drawn point by point.

import { Container, type Control, type Image, type Rectangle } from "../../engine/gui";
import { drawCrisp } from "../../engine/gui-images";
import { GOLD } from "../../kit/hud-style";
import { fitText, SMALLEST_TEXT } from "../../kit/text-layout";
import { box, centredLine, dress, picture } from "../../kit/window-kit";
import { guildEmblem } from "../../net/emblem";
import { GUILD_RIGHTS } from "../../net/features/guild/state";
import { beside, button, column, list, own, type Part, words } from "../../panels/parts";
import type { Room, Sheet } from "../../panels/window";
import { type Drawing, type Edit, yesNo } from "./state";
import type { Desk } from "./window";

/**
 * Narrows the union of edits to one kind, so each editor below can read the fields of its own
 * draft without a check.
 */
type EditOf<Kind extends Edit["kind"]> = Edit & { kind: Kind };

/**
 * Picks the editor by the kind of the draft. There is no default, so a new kind of edit needs a
 * case of its own here.
 */
export function editorSheet(desk: Desk, edit: Edit, room: Room): Pick<Sheet, "parts" | "back"> {
	const back = {
		text: "Kembali",
		// Going back drops the draft; nothing is sent.
		act() {
			desk.view.edit = null;
		},
	};
	switch (edit.kind) {
		case "rank":
			return { back, parts: rankEditor(desk, edit) };
		case "notice":
			return { back, parts: noticeEditor(desk, edit) };
		case "memberPosition":
			return { back, parts: rankChoice(desk, edit) };
		case "emblem":
			return { back, parts: easel(desk, edit, room) };
	}
}

/**
 * Decides which buttons can be pressed: the game has to be ready and the player has to be the
 * guild's master.
 */
const mayChange = ({ game, isReady }: Desk): boolean => isReady && game.guild.master;

function rankChoice(desk: Desk, edit: EditOf<"memberPosition">): Part[] {
	const { id: target, charId, name: who } = edit.member;
	// Filter returns a new array, so sorting it leaves the guild's own list in its order. Position
	// 0 is the master's and is not offered here.
	const rows = desk.game.guild.positions
		.filter(({ id }) => id > 0)
		.sort((one, other) => one.id - other.id)
		.map(({ id: position, name }) => ({
			key: position,
			name: `${position} · ${name || "Rank"}`,
			enabled: mayChange(desk),
			// The choice is sent only once the question is answered. The member is named by both
			// account and character.
			act: () =>
				desk.confirm(`Tukar rank ${who} kepada ${name || "Rank"}?`, {
					type: "guildMemberPosition",
					target,
					charId,
					position,
				}),
		}));
	// The page is kept in the draft, so the list is still on it when the sheet is built again.
	const turned = (page: number): void => {
		edit.page = page;
	};
	return [
		words("guildWhose", `Pilih rank untuk ${who}`),
		list("guildChoice", rows, { counted: true, lit: true, page: edit.page, turned }),
	];
}

/**
 * Digits only, and at least one: a sign, a decimal point or an empty answer does not pass.
 */
const PERCENT = /^\d+$/;

/**
 * Edits a draft of one rank; nothing reaches the server before the rank is saved and the question
 * answered. The text and the save command use values read when the parts are built, so the sheet
 * has to be built again after a change for both to show it.
 */
function rankEditor(desk: Desk, edit: EditOf<"rank">): Part[] {
	const { game, window, confirm } = desk;
	const { position, name, mode, donation } = edit;
	const may = mayChange(desk);
	const { invite, expel, store } = GUILD_RIGHTS;
	const rights = [`Invite: ${yesNo(mode & invite)}`, `Kick: ${yesNo(mode & expel)}`, `Storage: ${yesNo(mode & store)}`];
	const askName = (): void =>
		window.ask("Nama rank (maksimum 23 bait):", (typed) => (edit.name = typed), { empty: true });
	const askDonation = (): void =>
		window.ask(
			"Peratus EXP 0–100 (had sebenar mengikut server):",
			(typed) => {
				// 007 passes and becomes 7, while 101 and 5.5 bring the warning and leave the old
				// donation as it was.
				if (PERCENT.test(typed) && Number(typed) <= 100) edit.donation = Number(typed);
				else game.warn("Masukkan nombor 0 hingga 100.");
			},
			{ empty: true },
		);
	// Exclusive or flips the one right and leaves the other bits alone: a mode of 1 becomes 257
	// with the bit 256, and 1 again at the next press.
	const toggle = (label: string, right: number): Part =>
		button(`guildToggle${label}`, `Toggle ${label}`, () => (edit.mode ^= right), may);
	const save = (): void =>
		confirm(`Simpan rank ${name}?\nEXP donation: ${donation}%`, {
			type: "guildPosition",
			position,
			name,
			mode,
			donation,
		});
	return [
		words("guildRankText", `RANK ${position}\n${name}\nDonation EXP: ${donation}%\n${rights.join(" | ")}`),
		beside(
			button("guildRankName", "Nama rank", askName, may),
			button("guildDonation", "EXP donation", askDonation, may),
		),
		beside(toggle("Invite", invite), toggle("Kick", expel), toggle("Storage", store)),
		button("guildSaveRank", "Simpan rank", save, may),
	];
}

/**
 * Subject and text are changed one at a time in the draft and sent together. Unlike a rank, a
 * notice is sent without a question first.
 */
function noticeEditor(desk: Desk, edit: EditOf<"notice">): Part[] {
	const { window, send } = desk;
	const { subject, text } = edit;
	const may = mayChange(desk);
	const askSubject = (): void =>
		window.ask("Tajuk notice (maksimum 59 bait):", (typed) => (edit.subject = typed), { empty: true });
	const askText = (): void =>
		window.ask("Notice guild (maksimum 119 bait):", (typed) => (edit.text = typed), { empty: true });
	return [
		words("guildNoticeText", `${subject}\n\n${text}`, { widest: 994 }),
		beside(button("guildSubject", "Tajuk", askSubject, may), button("guildText", "Mesej", askText, may)),
		button("guildSaveNotice", "Simpan notice", () => send({ type: "guildNotice", subject, text }), may),
	];
}

const SIDE = 24;
const TILE = 8;
/**
 * 24 / 8 gives 3 parts to a side, nine in all. SIDE has to stay a multiple of TILE, or the parts
 * would not cover the picture evenly.
 */
const TILES = SIDE / TILE;
const TRANSPARENT = 0xff00ff;
const PALETTE = [0x000000, 0xffffff, 0xff3030, 0xffa500, 0xffe04b, 0x40c060, 0x4080ff, 0x9040df, 0x784830, TRANSPARENT];

/**
 * The known emblem is copied, so drawing does not change the picture that is shown elsewhere.
 * Without one, all 576 points start dark grey.
 */
export const newDrawing = (pixels: readonly number[] | undefined): Drawing => ({
	pixels: pixels ? [...pixels] : Array<number>(SIDE * SIDE).fill(0x303030),
	tile: 0,
	colour: 0xffffff,
});

/** Where a cell of a part lies in the whole picture. */
function pixelOf(tile: number, cell: number): number {
	// Parts and cells are both counted from the top left, row by row. Cell 0 of part 8 lies at x =
	// 2 × 8 = 16 and y = 2 × 8 = 16, which is point 16 × 24 + 16 = 400.
	const x = (tile % TILES) * TILE + (cell % TILE);
	const y = Math.floor(tile / TILES) * TILE + Math.floor(cell / TILE);
	return y * SIDE + x;
}

/**
 * Without the padding, blue 0x0000ff would come out as #ff, which is no colour in CSS.
 */
const css = (colour: number): string => `#${colour.toString(16).padStart(6, "0")}`;

/**
 * Describes a board of squares, numbered row by row from the top left. Width and height include
 * the gap, so a square itself is smaller by that much.
 */
interface Swatches {
	name: string;
	columns: number;
	rows: number;
	/** From one to the next, and the room between them. */
	width: number;
	height: number;
	gap: number;
	/**
	 * Bound once, when the board is made, so it has to look up the current draft instead of
	 * keeping an old one.
	 */
	tapped(index: number, swatch: Rectangle): void;
	/**
	 * Gives a square its present look, each time the board is shown.
	 */
	dress(index: number, swatch: Rectangle): void;
	label?(index: number): string;
}

/** Squares of colour that act as soon as they are tapped: whoever draws taps faster than windows are drawn anew. */
function swatches({ game }: Desk, given: Swatches): Part {
	const { name, columns, rows, width, height, gap, tapped, label } = given;
	// Builds the squares and their touch handlers, but not their colours; those come from the show
	// step below.
	const make = (): Control => {
		const board = new Container(name);
		for (let index = 0; index < columns * rows; index++) {
			const left = (index % columns) * width;
			const top = Math.floor(index / columns) * height;
			const size = { width: width - gap, height: height - gap };
			const swatch = box(`${name}-${index}`, { left, top, ...size }, { border: "#808080", line: 1 });
			const text = label?.(index);
			if (text)
				swatch.addControl(
					centredLine(`${name}Text`, fitText(text, size.width, SMALLEST_TEXT), size.width, SMALLEST_TEXT, "#ffffff"),
				);
			game.bindTouchButton(swatch, () => tapped(index, swatch));
			board.addControl(swatch);
		}
		return board;
	};
	// Squares were added in the order of their index, so a child's place is its index. The painter
	// is the caller's, reached through given, since the bare name dress is the window kit's
	// function.
	const show = (board: Control): void => {
		for (const [index, swatch] of (board as Container).children.entries()) given.dress(index, swatch as Rectangle);
	};
	// The last column and row need no gap after them: 8 columns of 54 with a gap of 2 take 430.
	return own(name, columns * width - gap, rows * height - gap, make, show);
}

/** On a phone held upright the part that is open is as wide as the window. */
const CELL = 54;
/** Ten times as large as the emblem, and its frame. */
const PREVIEW = 244;
/** On a phone held upright the preview stands beside the colours. */
const SMALL_PREVIEW = 181;

/**
 * Lays out the drawing board, which shows one part of the picture at a time, beside a preview of
 * the whole. Strokes change only the draft until it is saved.
 */
function easel(desk: Desk, edit: EditOf<"emblem">, { shape, width }: Room): Part[] {
	const { game, view, window, confirm } = desk;
	const { drawing } = edit;
	const may = mayChange(desk);
	const isUpright = shape === "upright";
	const cell = isUpright ? Math.floor(width / TILE) : CELL;
	const side = isUpright ? SMALL_PREVIEW : PREVIEW;

	const preview = own(
		`guildPreview${side}`,
		side,
		side,
		() => {
			const frame = box("guildPreview", {}, { border: "#808080", line: 2 });
			// The picture has to stay the frame's first child, as the show step finds it by that
			// place.
			frame.addControl(drawCrisp(picture("guildPreviewPicture", null, {})));
			return frame;
		},
		(frame) => {
			((frame as Rectangle).children[0] as Image).source = guildEmblem.preview(drawing.pixels);
		},
	);
	/** The squares are made once; each tap means what is open now. */
	const open = (): Drawing | undefined =>
		view.edit?.kind === "emblem" && game.socialReady() && game.guild.master ? view.edit.drawing : undefined;
	// The size of a cell is part of the name, so boards of different sizes are not taken for one
	// another.
	const tile = swatches(desk, {
		name: `guildTile${cell}`,
		columns: TILE,
		rows: TILE,
		width: cell,
		height: cell,
		gap: 2,
		tapped(index, swatch) {
			const now = open();
			if (!now) return;
			now.pixels[pixelOf(now.tile, index)] = now.colour;
			// The tapped square is painted directly, and the redraw then brings the preview up to
			// date.
			swatch.background = css(now.colour);
			window.redraw();
		},
		dress(index, swatch) {
			swatch.background = css(drawing.pixels[pixelOf(drawing.tile, index)]!);
		},
	});

	// Ten colours stand in one row, or in two rows of five on an upright phone. The palette needs
	// an even length for that.
	const columns = isUpright ? PALETTE.length / 2 : PALETTE.length;
	const beyond = isUpright ? width - side - 12 : 1000;
	const palette = swatches(desk, {
		name: `guildColours-${shape}`,
		columns,
		rows: PALETTE.length / columns,
		width: Math.floor((beyond + 6) / columns),
		height: isUpright ? 93 : 72,
		gap: 6,
		tapped(index) {
			const now = open();
			if (!now || !desk.isReady) return;
			now.colour = PALETTE[index]!;
			window.redraw();
		},
		dress(index, swatch) {
			const isChosen = PALETTE[index] === drawing.colour;
			dress(swatch, { fill: css(PALETTE[index]!), border: isChosen ? GOLD : "#808080", line: isChosen ? 4 : 1 });
		},
		label: (index) => (PALETTE[index] === TRANSPARENT ? "Telus" : ""),
	});

	const turn = (by: number) => (): void => {
		// Nine is added first because the remainder of a negative number is negative in
		// JavaScript. From part 0 a step back gives (0 - 1 + 9) % 9 = 8, and from 8 a step on
		// gives 0.
		drawing.tile = (drawing.tile + by + TILES * TILES) % (TILES * TILES);
	};
	const hint = words(
		"guildDrawHint",
		`Lukis emblem ${SIDE} × ${SIDE}. Magenta = telus.\nBahagian ${drawing.tile + 1} / ${TILES * TILES}`,
	);
	const steps = beside(button("guildTileBack", "<", turn(-1)), button("guildTileNext", ">", turn(1)));
	// The points are copied when the question is put, so later strokes cannot change the command
	// that waits for an answer.
	const save = (): void =>
		confirm("Simpan emblem guild baharu?", { type: "guildEmblemUpload", pixels: [...drawing.pixels] });
	const done = button("guildSaveEmblem", "Simpan emblem", save, may);
	if (isUpright) return [hint, tile, beside(preview, palette), steps, done];
	return [hint, beside(tile, column(preview, steps)), palette, done];
}
