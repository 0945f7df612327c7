// What stands before the player's eyes while a map loads: a picture, the map's name, and how far the load has come.

import { worldNames } from "../data/warps";
import type { Area } from "../engine/area";
import { hangBackdrop } from "../engine/backdrop";
import { isCurtainClosed } from "../engine/curtain";
import type { Rectangle, TextBlock } from "../engine/gui";
import { coverScreen } from "../engine/screen";
import type { Gameplay } from "../game/gameplay";
import type { LoadPart } from "../game/load-gate";
import { DEFAULT_MAP } from "../game/place";
import { box, centre, centredLine, onScreenSize, panel } from "../kit/window-kit";
import { YELLOW } from "../shell/colors";
import { entryOf } from "../shell/entry-of";

declare module "../game/gameplay" {
	interface Gameplay {
		loadingPanel: Rectangle | null;
		loadingTitle: TextBlock | null;
		loadingStatus: TextBlock | null;
		loadingProgressFill: Rectangle | null;
		createLoadingScreen(): void;
		/** Shows the screen above everything else on the HUD. */
		raiseLoadingScreen(): void;
		updateLoadingScreen(): void;
	}
}

const ABOVE_ALL = 99999;
const TEXT_WIDTH = 1200;
const TITLE_SIZE = 30;
const STATUS_SIZE = 27;
const BAR_WIDTH = 794;
const PICTURE = "app:///assets/hv/loadingscreen01.jpg";
const PICTURE_SHAPE = 16 / 9;
/** Where the travellers stand: a phone held upright shows them. */
const TRAVELLERS = 0.79;

/** The whole picture, stretched to the screen. One that is higher than wide shows a part, or nobody would know it. */
function shownPart(screenShape: number): Area {
	const width = screenShape < 1 ? screenShape / PICTURE_SHAPE : 1;
	return { left: Math.min(1 - width, Math.max(0, TRAVELLERS - width / 2)), top: 0, width, height: 1 };
}

function loadStatus(parts: Record<LoadPart, boolean>): string {
	if (!parts.map) return "MEMUATKAN PETA & BANGUNAN 3D...";
	return parts.mobs ? "DUNIA SEDIA DITEROKAI!" : "MEMUATKAN ASET MONSTER...";
}

/** The width of the bar's fill: the map is most of the way. */
function loadProgress(parts: Record<LoadPart, boolean>): number {
	return Math.max(30, Math.round(BAR_WIDTH * ((parts.map ? 0.65 : 0.2) + (parts.mobs ? 0.35 : 0))));
}

export function installLoadingScreen(game: Gameplay): void {
	game.loadingPanel = null;
	game.loadingTitle = null;
	game.loadingStatus = null;
	game.loadingProgressFill = null;

	game.createLoadingScreen = () => {
		if (!game.hudAdt || game.loadingPanel) return;
		const screen = game.hudAdt;
		const backdrop = panel("loadingPanel", {}, { fill: "#1b1a2b" });
		backdrop.zIndex = ABOVE_ALL;
		coverScreen(screen, backdrop);
		hangBackdrop(PICTURE, screen, (shape) => {
			// The HUD is painted for the first time behind the picture, and seen together with the world.
			const isBefore = !backdrop.isVisible;
			if (isBefore && !isCurtainClosed()) return undefined;
			// It was dark until the picture had come.
			backdrop.background = "";
			return { ...shownPart(shape), isBefore };
		});

		const card = box("loadingCard", { bottom: 0, height: 180 }, { fill: "#1b1a2bd9" });
		backdrop.addControl(card);
		const say = (name: string, text: string, size: number, color: string, top: number, height: number): TextBlock => {
			const made = centredLine(name, text, TEXT_WIDTH, size, color, { top, width: TEXT_WIDTH, height });
			card.addControl(made);
			return made;
		};
		game.loadingTitle = say("loadingTitle", "ENTERING DOVEZAVE", TITLE_SIZE, YELLOW, 14, 38);
		game.loadingStatus = say("loadingStatus", "MEMUATKAN PETA & BANGUNAN 3D...", STATUS_SIZE, "#bae6fd", 56, 34);
		say("loadingFooter", "AMBREL - HALVANE ONLINE DUSKMERE", 27, "#a9a3b5", 128, 34);

		const track = box(
			"loadingTrack",
			{ top: 98, width: 800, height: 20 },
			{ fill: "#120f1d", border: "#e8c07a", line: 2, round: 6 },
		);
		onScreenSize(screen, (width) => {
			track.scaleX = Math.min(1, (width - 40) / 800);
		});
		const fill = box("loadingFill", { left: 2, top: 1, width: 30, height: 14 }, { fill: "#f5b04c", round: 4 });
		track.addControl(fill);
		card.addControl(track);

		game.loadingPanel = backdrop;
		game.loadingProgressFill = fill;
		backdrop.isVisible = game.isGameplayLoading;
		game.hudAdt.addControl(backdrop);
		game.updateLoadingScreen();
	};

	game.raiseLoadingScreen = () => {
		if (!game.loadingPanel || !game.hudAdt) return;
		game.hudAdt.removeControl(game.loadingPanel);
		game.hudAdt.addControl(game.loadingPanel);
		game.loadingPanel.isVisible = true;
		game.updateLoadingScreen();
	};

	game.updateLoadingScreen = () => {
		if (!game.loadingParts) return;
		const map = game.loadingTargetMap ?? DEFAULT_MAP;
		const packs = globalThis.HV_ContentPacks;
		const status = packs?.pending.size
			? `MEMUAT TURUN PEK PETA... ${packs.progress?.percent ?? 0}%`
			: loadStatus(game.loadingParts);
		const name = (entryOf(worldNames, map) ?? map).toUpperCase();
		if (game.loadingTitle) centre(game.loadingTitle, `ENTERING ${name}`, TEXT_WIDTH, TITLE_SIZE);
		if (game.loadingStatus) centre(game.loadingStatus, status, TEXT_WIDTH, STATUS_SIZE);
		if (game.loadingProgressFill) game.loadingProgressFill.width = `${loadProgress(game.loadingParts)}px`;
	};
}
