// The two bars along the bottom edge: base EXP from the left, job EXP from the right.

import { Container, type Rectangle, type TextBlock } from "../engine/gui";
import { paintApart } from "../engine/restless";
import type { Gameplay } from "../game/gameplay";
import { inThousands, textWidth } from "../kit/text-layout";
import { box, line, place, squeeze, widthOf } from "../kit/window-kit";
import { share } from "./hud";

declare module "../game/gameplay" {
	interface Gameplay {
		expDock: Container | null;
		baseExpFill: Rectangle | null;
		baseExpTxt: TextBlock | null;
		jobExpFill: Rectangle | null;
		jobExpTxt: TextBlock | null;
		setupExpBarsUI(): void;
		updateExpBarsUI(): void;
	}
}

const HEIGHT = 36;

/** How far a level has come: the bar's width, and the words on it. */
function expProgress(title: string, gathered: number, needed: number): { width: string; text: string } {
	// Rounded once for both uses, so the bar and its words agree: a share of 0.25 gives "25.0", a
	// width of "25.0%" and the same figure in brackets.
	const done = (share(gathered, needed) * 100).toFixed(1);
	return {
		width: `${done}%`,
		text: `${title} EXP: ${inThousands(gathered)} / ${inThousands(needed)} [${done}%]`,
	};
}

export function installExpBars(game: Gameplay): void {
	game.expDock = null;
	game.baseExpFill = null;
	game.baseExpTxt = null;
	game.jobExpFill = null;
	game.jobExpTxt = null;
	game.addFeature({ duringPlay: ["expDock"] });

	// Builds the dock once, and only when there is a HUD. `expDock` must be set before
	// `updateExpBarsUI` is called, for that returns without it and the bars would start without
	// text.
	game.setupExpBarsUI = () => {
		if (!game.hudAdt || game.expDock) return;
		const dock = place(new Container("expDock"), { bottom: 0, height: HEIGHT });
		dock.zIndex = 140;
		// This doesn't reach the children, so each track sets it again for itself. Touches on the
		// bars then go to what lies behind.
		dock.isHitTestVisible = false;
		const half = (name: string, side: "left" | "right", color: string): [Rectangle, TextBlock] => {
			const track = box(`${name}Bar`, { [side]: 0, height: HEIGHT }, { fill: "#130e1fe6", border: "#6d5a7e", line: 1 });
			track.width = "50%";
			// Fastened to the same side as its track, so the base bar grows to the right and the
			// job bar to the left, towards the middle.
			const fill = box(`${name}Fill`, { [side]: 0 }, { fill: color });
			const text = line(`${name}Txt`, "", {}, 27, "#ffffff");
			text.outlineWidth = 2;
			text.outlineColor = "#0f172a";
			track.addControl(fill);
			track.addControl(text);
			track.isHitTestVisible = false;
			dock.addControl(track);
			return [fill, text];
		};
		[game.baseExpFill, game.baseExpTxt] = half("baseExp", "left", "#ca8a04");
		[game.jobExpFill, game.jobExpTxt] = half("jobExp", "right", "#0284c7");
		// Starts hidden if the game is still loading.
		dock.isVisible = !game.isGameplayLoading;
		game.expDock = dock;
		game.hudAdt.addControl(dock);
		game.updateExpBarsUI();
		for (const bar of dock.children) paintApart(game.hudAdt, bar as Rectangle, (bar as Rectangle).children);
	};

	game.updateExpBarsUI = () => {
		if (!game.expDock) return;
		// Half the screen less 8 units: on a HUD 780 wide the words may take 382.
		const half = widthOf(game.hudAdt) / 2 - 8;
		// The text and its natural width have to be set before `squeeze`, which is given the room
		// that this width must fit into.
		const show = (fill: Rectangle, text: TextBlock, progress: { width: string; text: string }): void => {
			fill.width = progress.width;
			text.text = progress.text;
			// The half's width follows the screen's, so the text is set about its own middle.
			text.width = `${textWidth(progress.text, 27)}px`;
			squeeze(text, half, 0.5);
		};
		// EXP not known yet counts as 0, and a missing job level as 1.
		const base = expProgress("Base", game.charBaseExp || 0, game.getBaseNextExp(game.charLevel));
		const job = expProgress("Job", game.charJobExp || 0, game.getJobNextExp(game.charJobLevel || 1));
		show(game.baseExpFill!, game.baseExpTxt!, base);
		show(game.jobExpFill!, game.jobExpTxt!, job);
	};
}
