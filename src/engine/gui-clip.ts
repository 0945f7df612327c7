// Each clip region costs the phone's renderer one of its 256 views, and running out ends the program. So the GUI clips
// only where a control asks for it with `forceClip`.

import { Control } from "@babylonjs/gui/2D/controls/control";
import { Ellipse } from "@babylonjs/gui/2D/controls/ellipse";
import { Rectangle } from "@babylonjs/gui/2D/controls/rectangle";
import type { Measure } from "@babylonjs/gui/2D/measure";

declare module "@babylonjs/gui/2D/controls/control.pure" {
	interface Control {
		/** Cuts the control's drawing, and its children, to its own bounds. */
		forceClip?: boolean;
	}
}

type Context = Pick<CanvasRenderingContext2D, "beginPath" | "rect" | "clip">;

interface Clipping {
	forceClip?: boolean;
	_currentMeasure: Measure;
	_cornerRadius: number[];
	_thickness: number;
	_drawRoundedRect(context: Context, offset: number): void;
	_clip(context: Context): void;
	_clipForChildren(context: Context): void;
}

const ellipse = Ellipse.prototype as unknown as Clipping;
const clipToEllipse = ellipse._clipForChildren;

export function installGuiClipGuard(): void {
	const control = Control.prototype as unknown as Clipping;
	const rectangle = Rectangle.prototype as unknown as Clipping;
	control._clip = clipToBounds;
	rectangle._clipForChildren = clipToOutline;
	ellipse._clipForChildren = function (context) {
		if (this.forceClip) clipToEllipse.call(this, context);
	};
}

function clipToBounds(this: Clipping, context: Context): void {
	if (!this.forceClip) return;
	const { left, top, width, height } = this._currentMeasure;
	context.beginPath();
	context.rect(left, top, width, height);
	context.clip();
}

function clipToOutline(this: Clipping, context: Context): void {
	if (!this.forceClip || !this._cornerRadius.some((radius) => radius !== 0)) return;
	this._drawRoundedRect(context, this._thickness);
	context.clip();
}
