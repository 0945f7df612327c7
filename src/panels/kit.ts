// What every window about other players is made of: whether the server can be asked now, the panel, its texts, buttons
// that act only for the window they stand in, and text typed for it. `window.ts` builds whole windows from these.

import type { Rectangle } from "../engine/gui";
import { hideAll, type WindowName } from "../game/features";
import type { Gameplay } from "../game/gameplay";
import type { Sized } from "../kit/buttons";
import { SMALLEST_TEXT, type TextLayoutLabel, textLabel } from "../kit/text-layout";
import { panel, place } from "../kit/window-kit";
import type { Stamp } from "../shell/era";
import { PanelButton } from "./panel-button";

declare module "../game/gameplay" {
	interface Gameplay {
		/** The newest text that was asked for; whatever answers an older one is dropped. */
		socialInputSerial: number;
		/** Asks the player for a text for an open window. It comes without blanks around it, and may be empty. */
		socialInput(key: WindowName, prompt: string, answer: (text: string) => void): void;
		socialPanel(key: WindowName, title: string): Rectangle | null;
		/** `top` and `left` count from the panel's middle to the middle of what is put there; so they do below. */
		socialLabel(
			panel: Rectangle,
			name: string,
			value: string,
			width: number,
			height: number,
			top: number,
			left?: number,
		): TextLayoutLabel;
		socialButton(
			key: WindowName,
			panel: Rectangle,
			name: string,
			text: string,
			width: number,
			top: number,
			left: number,
			act: () => void,
			enabled?: boolean,
			height?: number,
		): PanelButton;
	}
}

/** Above the game's own windows. */
export const PANEL_LAYER = 490;
export const PANEL_SIZE = { width: 1120, height: 990 };
const PANEL_LOOK = { fill: "#303030f2", border: "#999999", line: 2, round: 14 };

/** True as long as this very window is open for the same character on the same map; without a map server, too. */
export function stampPanel(game: Gameplay, key: WindowName, shown = game[key]): Stamp {
	const stay = { session: game._characterSession, generation: game.serverGeneration ?? 0 };
	return () => Boolean(shown) && game[key] === shown && game.isCurrent(stay);
}

/** A text in the panel's letters, every line in the middle unless it is plain. */
export function panelLabel(name: string, value: string, at: Sized, plain = false) {
	const label = textLabel(name, at.width, at.height, SMALLEST_TEXT, "#ffffff", !plain);
	label.text = value;
	return place(label, at);
}

/** Asks the host for a text. A player who gives up answers nothing. False where the host can't ask, which is told. */
export function askPlayer(
	game: Gameplay,
	prompt: string,
	answer: (text: string | undefined) => void,
	cannot = "Keyboard tidak tersedia.",
): boolean {
	const keyboard = globalThis._nativeKeyboard;
	if (keyboard?.requestTextInput) {
		keyboard.requestTextInput(prompt, (text) => answer(typeof text === "string" ? text : undefined));
		return true;
	}
	game.warn(cannot);
	return false;
}

export function installPanelKit(game: Gameplay): void {
	game.socialInputSerial = 0;

	game.socialInput = (key, prompt, answer) => {
		const counts = stampPanel(game, key);
		const before = game.socialInputSerial;
		const serial = ++game.socialInputSerial;
		const asked = askPlayer(game, prompt, (text) => {
			if (text === undefined || game.socialInputSerial !== serial || !counts() || !game.socialReady()) return;
			game.socialInputSerial += 1;
			answer(text.trim());
		});
		if (!asked) game.socialInputSerial = before;
	};

	game.socialPanel = (key, title) => {
		if (!game.hudAdt) return null;
		hideAll(game, ["actionWindow"]);
		const made = panel(key, PANEL_SIZE, PANEL_LOOK);
		made.zIndex = PANEL_LAYER;
		made.addControl(panelLabel(`${key}Title`, title, { width: 880, height: 55, y: -446, x: -55 }));
		game.hudAdt.addControl(made);
		Object.assign(game, { [key]: made });
		return made;
	};

	game.socialLabel = (into, name, value, width, height, top, left = 0) => {
		const label = panelLabel(name, value, { width, height, y: top, x: left });
		into.addControl(label);
		return label;
	};

	game.socialButton = (key, into, name, text, width, top, left, act, enabled = true, height = 66) => {
		const button = new PanelButton(name, { width, height, y: top, x: left });
		button.show({ text, enabled });
		button.actsFor(game, stampPanel(game, key, into), () => act);
		into.addControl(button);
		return button;
	};
}
