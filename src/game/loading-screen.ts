// What stands before the player's eyes while a map loads: a picture, the map's name, and how far the load has come.

import { Control, Image, Rectangle, TextBlock } from "../engine/gui";
import { entryOf } from "../shell/entry-of";
import { textLayout } from "../shell/text-layout";
import type { Gameplay } from "./gameplay";
import type { LoadPart } from "./load-gate";
import { DEFAULT_MAP } from "./place";

declare module "./gameplay" {
	interface Gameplay {
		/**
		 * These four stay null until createLoadingScreen has run; a panel that is set also means
		 * that the screen has been built.
		 */
		loadingPanel: Rectangle | null;
		loadingTitle: TextBlock | null;
		loadingStatus: TextBlock | null;
		loadingProgressFill: Rectangle | null;
		createLoadingScreen(): void;
		/** Shows the screen above everything else on the HUD. */
		raiseLoadingScreen(): void;
		/**
		 * Brings title, status and bar in line with the state of the load; without effect before
		 * the first load.
		 */
		updateLoadingScreen(): void;
	}
}

const ABOVE_ALL = 99999;
const TEXT_WIDTH = 1200;
/**
 * The track's 800 pixels less its border of 2 on either side and the fill's offset of 2, so a full
 * bar ends at the inner edge.
 */
const BAR_WIDTH = 794;

/**
 * The map is asked about first: creatures that finish before it leave the text on the map.
 */
export function loadStatus(parts: Record<LoadPart, boolean>): string {
	if (!parts.map) return "MEMUATKAN PETA & BANGUNAN 3D...";
	return parts.mobs ? "DUNIA SEDIA DITEROKAI!" : "MEMUATKAN ASET MONSTER...";
}

/** The width of the bar's fill: the map is most of the way. */
export function loadProgress(parts: Record<LoadPart, boolean>): number {
	// With nothing done the fill is 159 pixels wide, with the creatures alone 437, with the map
	// alone 516, and with both the full 794.
	return Math.max(30, Math.round(BAR_WIDTH * ((parts.map ? 0.65 : 0.2) + (parts.mobs ? 0.35 : 0))));
}

function textLine(name: string, text: string, size: number, top: number, height: number, color: string): TextBlock {
	const line = new TextBlock(name);
	line.fontFamily = "TahomaBold";
	line.fontSize = size;
	line.color = color;
	line.width = `${TEXT_WIDTH}px`;
	line.height = `${height}px`;
	line.top = `${top}px`;
	line.verticalAlignment = Control.VERTICAL_ALIGNMENT_TOP;
	// Left, because the padding from centreText alone decides where the text begins.
	line.textHorizontalAlignment = Control.HORIZONTAL_ALIGNMENT_LEFT;
	// Comes after the font size, by which the text is measured.
	centreText(line, text);
	return line;
}

/** The host's canvas can't be trusted to measure a text, so the client centres it by its own metrics. */
function centreText(line: TextBlock, text: string): void {
	line.text = text;
	// A text 500 pixels wide gets a left padding of 350; one wider than the line gets 0 and begins
	// at its left edge.
	line.paddingLeft = `${Math.max(0, Math.round((TEXT_WIDTH - textLayout.width(text, line.fontSizeInPixels)) / 2))}px`;
}

export function installLoadingScreen(game: Gameplay): void {
	game.loadingPanel = null;
	game.loadingTitle = null;
	game.loadingStatus = null;
	game.loadingProgressFill = null;

	game.createLoadingScreen = () => {
		if (!game.hudAdt || game.loadingPanel) return;
		const backdrop = new Rectangle("loadingPanel");
		backdrop.thickness = 0;
		backdrop.background = "#1b1a2b";
		// Keeps taps on the screen from reaching the world behind it.
		backdrop.isPointerBlocker = true;
		backdrop.zIndex = ABOVE_ALL;
		const picture = new Image("loadingPicture", "app:///assets/hv/loadingscreen01.jpg");
		picture.stretch = Image.STRETCH_FILL;
		backdrop.addControl(picture);

		const card = new Rectangle("loadingCard");
		card.height = "180px";
		card.thickness = 0;
		card.background = "#1b1a2bd9";
		card.verticalAlignment = Control.VERTICAL_ALIGNMENT_BOTTOM;
		backdrop.addControl(card);
		game.loadingTitle = textLine("loadingTitle", "ENTERING DOVEZAVE", 30, 14, 38, "#facc15");
		game.loadingStatus = textLine("loadingStatus", "MEMUATKAN PETA & BANGUNAN 3D...", 27, 56, 34, "#bae6fd");
		card.addControl(game.loadingTitle);
		card.addControl(game.loadingStatus);

		const track = new Rectangle("loadingTrack");
		track.width = "800px";
		track.height = "20px";
		track.top = "98px";
		track.thickness = 2;
		track.cornerRadius = 6;
		track.color = "#e8c07a";
		track.background = "#120f1d";
		track.verticalAlignment = Control.VERTICAL_ALIGNMENT_TOP;
		const fill = new Rectangle("loadingFill");
		fill.width = "30px";
		// Inside its border the track is 16 pixels high, which leaves the fill one pixel above and
		// one below.
		fill.height = "14px";
		fill.left = "2px";
		fill.top = "1px";
		fill.thickness = 0;
		fill.cornerRadius = 4;
		fill.background = "#f5b04c";
		fill.horizontalAlignment = Control.HORIZONTAL_ALIGNMENT_LEFT;
		fill.verticalAlignment = Control.VERTICAL_ALIGNMENT_TOP;
		track.addControl(fill);
		card.addControl(track);
		card.addControl(textLine("loadingFooter", "AMBREL - HALVANE ONLINE DUSKMERE", 27, 128, 34, "#a9a3b5"));

		game.loadingPanel = backdrop;
		game.loadingProgressFill = fill;
		// The HUD may be built in the middle of a load, and then the screen has to show at once.
		backdrop.isVisible = game.isGameplayLoading;
		game.hudAdt.addControl(backdrop);
		game.updateLoadingScreen();
	};

	game.raiseLoadingScreen = () => {
		if (!game.loadingPanel || !game.hudAdt) return;
		// Taken out and added again, the panel comes after whatever else on the HUD has the same
		// zIndex, and so is drawn over it.
		game.hudAdt.removeControl(game.loadingPanel);
		game.hudAdt.addControl(game.loadingPanel);
		game.loadingPanel.isVisible = true;
		game.updateLoadingScreen();
	};

	game.updateLoadingScreen = () => {
		if (!game.loadingParts) return;
		const map = game.loadingTargetMap ?? DEFAULT_MAP;
		const download = globalThis.HV_ContentPacks?.progress;
		// While packs are pending, their download takes over the status line; the bar goes on
		// counting only the two parts of the load. An unknown percentage reads as 0.
		const status = download?.pending.length
			? `MEMUAT TURUN PEK PETA... ${download.percent ?? 0}%`
			: loadStatus(game.loadingParts);
		if (game.loadingTitle) {
			// A map without an entry among the names is shown by its key. Each new text is centred
			// afresh, since the padding depends on its width.
			centreText(game.loadingTitle, `ENTERING ${(entryOf(globalThis.HV_MAP_NAMES, map) ?? map).toUpperCase()}`);
		}
		if (game.loadingStatus) centreText(game.loadingStatus, status);
		if (game.loadingProgressFill) game.loadingProgressFill.width = `${loadProgress(game.loadingParts)}px`;
	};
}
