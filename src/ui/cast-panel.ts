// The panel of a running cast: which skill it is, how long it still takes, and the way out. It also asks for a target.

import type { Rectangle, TextBlock } from "../engine/gui";
import { paintApart } from "../engine/restless";
import type { Gameplay } from "../game/gameplay";
import { RED } from "../kit/frames";
import { BAR, PAPER, WINDOW } from "../kit/hud-style";
import { isSlim, SLIM } from "../kit/slim";
import { fitText } from "../kit/text-layout";
import {
	box,
	centredLine,
	line,
	onScreenSize,
	type Place,
	panel,
	place,
	type Standing,
	stand,
} from "../kit/window-kit";

declare module "../game/gameplay" {
	interface Gameplay {
		castHud: Rectangle | null;
		castHudTitle: TextBlock | null;
		castHudTrack: Rectangle | null;
		castHudFill: Rectangle | null;
		castHudCancelText: TextBlock | null;
		/** Without a time it only says what is waited for. */
		showCastHud(name: string, castMs: number): void;
		drawCastHud(name: string, passed: number, castMs: number): void;
		hideCastHud(): void;
	}
}

const SIZE = { width: 620, height: 110 };
/** On a phone held upright the way out is as wide as the panel, which hides nobody who is to be tapped. */
const FOR_THUMBS = { width: 620, height: 190, bottom: SLIM.chat };
const CANCEL = { usual: 100, forThumbs: 580 };
const ABOVE_EDGE = 240;
/** What the panel keeps clear of: the chat's lines but for their last words, and the fast slots above them. */
const CHAT_EDGE = 554;
const ABOVE_SLOTS = 560;
const FULL = 458;
const TITLE_WIDTH = 580;
const LIGHT_FACE = "Tahoma";

const castTitle = (name: string, left: number): string => `${name} - ${(left / 1000).toFixed(1)}s`;

/** In the middle above the lower edge; beside the chat where the screen is narrow, and above all that where it's slim. */
export function castPanelPlace(screenWidth: number): Place {
	if (screenWidth >= CHAT_EDGE + SIZE.width)
		return { ...SIZE, x: Math.max(0, CHAT_EDGE - (screenWidth - SIZE.width) / 2), bottom: ABOVE_EDGE };
	const scale = Math.min(1.35, (screenWidth - 20) / SIZE.width);
	return { ...SIZE, scale, bottom: isSlim(screenWidth) ? SLIM.aboveChat : ABOVE_SLOTS };
}

export function installCastPanel(game: Gameplay): void {
	game.castHud = null;
	game.castHudTitle = null;
	game.castHudTrack = null;
	game.castHudFill = null;
	game.castHudCancelText = null;

	const title = { width: TITLE_WIDTH, height: 38 };
	const track = { width: 460, height: 18 };
	let screenWidth = 0;
	let parts: Standing[] = [];
	/** A server lets nobody out of a cast. */
	let hasWayOut = true;

	function lay(): void {
		const forThumbs = hasWayOut && isSlim(screenWidth);
		place(game.castHud!, { ...castPanelPlace(screenWidth), ...(forThumbs && FOR_THUMBS) });
		stand(parts, forThumbs);
		const width = forThumbs ? CANCEL.forThumbs : CANCEL.usual;
		game.applyDIYCenter(game.castHudCancelText!, hasWayOut ? "BATAL" : "INFO", 27, width);
		game.castHudCancelText!.fontFamily = LIGHT_FACE;
		// It is a little narrower than the face that is measured.
		game.castHudCancelText!.left = "4px";
	}

	function build(): void {
		const hud = panel("hvCastHud", SIZE, { ...WINDOW, round: 8 });
		hud.zIndex = 300;
		game.castHudTitle = line("hvCastName", "", title, 27, "#ffffff");
		game.castHudTitle.fontFamily = LIGHT_FACE;
		game.castHudTrack = box("hvCastTrack", track, BAR);
		game.castHudFill = box("hvCastFill", { left: 0, width: 1, height: 16 }, { fill: "#4c9a4a", round: 7 });
		game.castHudTrack.addControl(game.castHudFill);
		const cancel = panel("hvCastCancel", {}, RED);
		game.castHudCancelText = centredLine("hvCastCancelText", "", 100, 27, PAPER);
		cancel.addControl(game.castHudCancelText);
		game.bindTouchButton(cancel, () => game.cancelSkillCast());
		for (const part of [game.castHudTitle, game.castHudTrack, cancel]) hud.addControl(part);
		parts = [
			[game.castHudTitle, { ...title, y: -28 }, { ...title, y: -66 }],
			[game.castHudTrack, { ...track, x: -58, y: 20 }, { ...track, y: -24 }],
			[cancel, { x: 245, y: 20, width: CANCEL.usual, height: 42 }, { y: 42, width: CANCEL.forThumbs, height: 76 }],
		];
		game.castHud = hud;
		game.hudAdt!.addControl(hud);
		paintApart(game.hudAdt!, hud, [game.castHudTitle, game.castHudTrack]);
		onScreenSize(game.hudAdt!, (width) => {
			screenWidth = width;
			lay();
		});
	}

	const say = (text: string): void => {
		const fitted = fitText(text, TITLE_WIDTH, 27);
		if (game.castHudTitle!.text !== fitted) game.castHudTitle!.text = fitted;
	};

	game.showCastHud = (name, castMs) => {
		if (!game.hudAdt) return;
		hasWayOut = !game.serverOnline || !castMs;
		if (game.castHud) lay();
		else build();
		game.castHud!.isVisible = true;
		say(castMs ? castTitle(name, castMs) : name);
		game.castHudTrack!.isVisible = castMs > 0;
		game.castHudFill!.width = "1px";
	};

	game.drawCastHud = (name, passed, castMs) => {
		if (!game.castHud?.isVisible) return;
		const done = Math.min(1, passed / Math.max(1, castMs));
		game.castHudFill!.widthInPixels = Math.max(1, Math.round(FULL * done));
		say(castTitle(name, Math.max(0, castMs - passed)));
	};

	game.hideCastHud = () => {
		if (game.castHud) game.castHud.isVisible = false;
	};

	game.addFeature({ leave: () => game.hideCastHud() });
}
