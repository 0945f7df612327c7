// Windows are laid out for one screen and scaled to every other. The GUI leaves out the borders and makes letters larger
// by up to a pixel, so on a small screen a window would have no room for its own texts. Here both follow the scale.

import { Control } from "@babylonjs/gui/2D/controls/control";
import { Rectangle } from "@babylonjs/gui/2D/controls/rectangle";
import { ValueAndUnit } from "@babylonjs/gui/2D/valueAndUnit";

interface Scaled {
	/** How thick a border the layout asked for, in pixels of a screen 1080 high. */
	_line?: number;
	_host?: { idealRatio: number };
	_fontSize: { isPixel: boolean; value: number };
	fontSizeInPixels: number;
	fontFamily: string;
	_markAsDirty(): void;
	_getStyleProperty(name: string, otherwise: string): string;
}

const scaleOf = ({ _host }: Scaled): number => _host?.idealRatio ?? 1;

export function installGuiScale(): void {
	Object.defineProperties(Rectangle.prototype, {
		thickness: {
			get(this: Scaled) {
				return this._line ?? 0;
			},
			set(this: Scaled, line: number) {
				if (this._line === line) return;
				this._line = line;
				this._markAsDirty();
			},
		},
		/** What the GUI measures and draws by. */
		_thickness: {
			get(this: Scaled) {
				return (this._line ?? 0) * scaleOf(this);
			},
			set(this: Scaled, line: number) {
				this._line = line;
			},
		},
	});
	const control = Control.prototype as unknown as { _getFont(this: Scaled): string };
	control._getFont = function () {
		const { isPixel, value } = this._fontSize;
		const size = isPixel ? value * scaleOf(this) : this.fontSizeInPixels;
		const [style, weight] = ["fontStyle", "fontWeight"].map((name) => this._getStyleProperty(name, ""));
		return `${style} ${weight} ${size}px ${this._getStyleProperty("fontFamily", "Arial")}`;
	};
	// A new size counts as the old one where both have the same words. These are what was asked for, not what it comes to on
	// this screen: of 88 pixels, a smaller screen shows 66, and a button that is to have 66 would stay as high as it was.
	const size = ValueAndUnit.prototype as unknown as { toString(host?: unknown, decimals?: number): string };
	const inWords = size.toString;
	size.toString = function (_host, decimals) {
		return inWords.call(this, undefined, decimals);
	};
}
