// How the account screens look: parchment in the last light of the title picture.

import { type AdvancedDynamicTexture, type Container, Ellipse, type Rectangle } from "../engine/gui";
import { type TextLayoutLabel, textLabel } from "../kit/text-layout";
import { type Arrangement, arrange, box, type Look, type Place, panel, place } from "../kit/window-kit";

/** Colours that tell the player something. */
export const TELLS = {
	information: "#416786",
	error: "#a62f35",
	success: "#28623f",
	underWay: "#765b24",
	title: "#3e5265",
} as const;

export const VALUE_INK = "#252c34";
export const HINT_INK = "#5f6872";
export const FAINT_INK = "#6e7781";

const PARCHMENT = "#fdf4e1";
export const BAND = "#f7dfb8";
const EMBER = "#d98a4a";
const SHADE = "#2b1a2f70";

export const FIELD: Look = { fill: "#fffdf7", border: "#cfa678", line: 2, round: 14 };
export const BUTTON: Look = { fill: "#f3dcb4", border: "#b98550", line: 2, round: 14 };
/** What the player most likely came for. */
export const CALL: Look = { fill: "#f4b566", border: "#a8622f", line: 3, round: 18 };

/** A window of parchment with a band for its title, if it has one; it stands on its own shadow. */
export function framed(name: string, at: Place, band: number): Rectangle {
	const window = panel(name, at);
	window.addControl(box(`${name}Shade`, { y: 12 }, { fill: SHADE, round: 28 }));
	window.addControl(box(`${name}Face`, {}, { fill: PARCHMENT, border: EMBER, line: 4, round: 26 }));
	if (!band) return window;
	const title = box(`${name}Band`, { top: 10, height: band - 10 }, { fill: BAND, round: 18 });
	title.paddingLeft = title.paddingRight = "10px";
	window.addControl(title);
	return window;
}

interface Popup {
	/** Dims everything below and keeps taps from it; shown and hidden with the window. */
	curtain: Rectangle;
	window: Rectangle;
}

/** A window that waits for an answer in the middle of the screen. */
export function popup(
	screen: AdvancedDynamicTexture,
	names: Record<keyof Popup, string>,
	band: number,
	size: Arrangement,
): Popup {
	const curtain = panel(names.curtain, {}, { fill: "#2b1a2fa6" });
	curtain.isVisible = false;
	const window = framed(names.window, size, band);
	curtain.addControl(window);
	screen.addControl(curtain);
	arrange(screen, window, size);
	return { curtain, window };
}

/** Room for a few lines; one that stands there alone stands in the middle. */
export function notice(
	name: string,
	width: number,
	height: number,
	size: number,
	color: string,
	centred = true,
): TextLayoutLabel {
	const made = textLabel(name, width, height, size, color, centred);
	made.inMiddle = true;
	return made;
}

export function rule(name: string, at: Place): Container {
	return box(name, { height: 2, ...at }, { fill: "#e3c396" });
}

/** What a figure stands on. */
export function groundShade(name: string, at: Place): Ellipse {
	const made = place(new Ellipse(name), at);
	made.background = "#5a3a2430";
	made.thickness = 0;
	made.isHitTestVisible = false;
	return made;
}
