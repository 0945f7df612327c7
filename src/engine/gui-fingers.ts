// A fingertip is wider than most buttons are drawn. A touch that misses everything is meant for the button beside it, and
// goes there; it never takes a tap from what lies right under it.

import { PointerEventTypes, type PointerInfoBase } from "@babylonjs/core/Events/pointerEvents";
import { Vector2 } from "@babylonjs/core/Maths/math.vector";
import type { AdvancedDynamicTexture } from "@babylonjs/gui/2D/advancedDynamicTexture";
import { Container } from "@babylonjs/gui/2D/controls/container";
import type { Control } from "@babylonjs/gui/2D/controls/control";
import type { Measure } from "@babylonjs/gui/2D/measure";

/** The room that a finger needs, in the points in which phones measure their screens. */
const FINGERTIP = 44;
/** A finger that stays within so many of them hasn't moved. */
const TREMBLE = 8;

interface Transform {
	transformCoordinates(x: number, y: number, result: Vector2): void;
}

interface Placed {
	_currentMeasure: Measure;
	_transformMatrix: Transform;
	_invertTransformMatrix: Transform;
}

type Pick = (
	x: number,
	y: number,
	info: PointerInfoBase | null,
	type: number,
	pointer: number,
	...more: number[]
) => void;

const point = new Vector2();

function covers(control: Control, x: number, y: number): boolean {
	const { _currentMeasure: at, _invertTransformMatrix: inward } = control as unknown as Placed;
	inward.transformCoordinates(x, y, point);
	return point.x >= at.left && point.x <= at.left + at.width && point.y >= at.top && point.y <= at.top + at.height;
}

const isThere = (control: Control): boolean => control.isVisible && control.isEnabled && !control.notRenderable;
/** Everything that is tapped says so to the mouse. */
const isButton = (control: Control): boolean => control.hoverCursor === "pointer";

/** What a tap at a point would reach. */
function reached(control: Control, x: number, y: number): Control | undefined {
	if (!isThere(control)) return undefined;
	const covered = covers(control, x, y);
	if (control instanceof Container && (covered || !control.clipChildren)) {
		for (let index = control.children.length - 1; index >= 0; index--) {
			const found = reached(control.children[index]!, x, y);
			if (found) return found;
		}
	}
	return covered && control.isHitTestVisible ? control : undefined;
}

/** The window, or the part of the HUD, that a control belongs to: a finger on it means nothing outside. */
function groundOf(control: Control | undefined): Control | undefined {
	let ground: Control | undefined;
	for (let one = control ?? null; one; one = one.parent) if (one.isPointerBlocker) ground = one;
	return ground;
}

interface Aim {
	x: number;
	y: number;
	distance: number;
}

/** The nearest point of a button, if the finger is within the room that the button may take. */
function aimAt(button: Control, x: number, y: number, fingertip: number): Aim | undefined {
	const { _currentMeasure: at, _transformMatrix: outward } = button as unknown as Placed;
	outward.transformCoordinates(at.left, at.top, point);
	const { x: left, y: top } = point;
	outward.transformCoordinates(at.left + at.width, at.top + at.height, point);
	const { x: right, y: bottom } = point;
	const far = (value: number, from: number, to: number): boolean =>
		Math.abs(value - (from + to) / 2) > Math.max(to - from, fingertip) / 2;
	if (far(x, left, right) || far(y, top, bottom)) return undefined;
	const nearX = Math.min(right - 1, Math.max(left + 1, x));
	const nearY = Math.min(bottom - 1, Math.max(top + 1, y));
	return { x: nearX, y: nearY, distance: Math.hypot(nearX - x, nearY - y) };
}

function meant(screen: AdvancedDynamicTexture, x: number, y: number, fingertip: number): Aim | undefined {
	const root = screen.rootContainer;
	const under = reached(root, x, y);
	// Whatever tells the mouse what it is for is meant itself, also an edge that can only be dragged.
	const ground = under?.hoverCursor ? under : (groundOf(under) ?? root);
	let nearest: Aim | undefined;
	const look = (control: Control): void => {
		if (!isThere(control)) return;
		if (control !== under && control.isHitTestVisible && isButton(control)) {
			const aim = aimAt(control, x, y, fingertip);
			// What lies behind something else isn't meant either.
			if (aim && aim.distance < (nearest?.distance ?? Number.POSITIVE_INFINITY)) {
				if (reached(root, aim.x, aim.y) === control) nearest = aim;
			}
		}
		if (control instanceof Container) for (const child of control.children) look(child);
	};
	look(ground);
	return nearest;
}

/** A finger, until it is lifted. */
interface Touch {
	/** Where it came down. */
	x: number;
	y: number;
	/** How far beside that it is meant. */
	shiftX: number;
	shiftY: number;
	hasMoved: boolean;
}

export function aimFingers(screen: AdvancedDynamicTexture): void {
	const surface = screen as unknown as { _doPicking: Pick };
	const pick = surface._doPicking.bind(screen);
	const touches = new Map<number, Touch>();
	surface._doPicking = (x, y, info, type, pointer, ...more) => {
		const event = info?.event as PointerEvent | undefined;
		const inPixels = (points: number): number =>
			points / (screen.getScene()?.getEngine().getHardwareScalingLevel() ?? 1);
		if (type === PointerEventTypes.POINTERDOWN) {
			touches.delete(pointer);
			if (event?.pointerType === "touch") {
				const aim = meant(screen, x, y, inPixels(FINGERTIP)) ?? { x, y };
				touches.set(pointer, { x, y, shiftX: aim.x - x, shiftY: aim.y - y, hasMoved: false });
				// A mouse comes over what it presses. Only what has heard somebody come hears that he slides off.
				pick(aim.x, aim.y, info, PointerEventTypes.POINTERMOVE, pointer, ...more);
			}
		}
		const touch = touches.get(pointer);
		if (touch) touch.hasMoved ||= Math.hypot(x - touch.x, y - touch.y) > inPixels(TREMBLE);
		const from = touch && !touch.hasMoved ? touch : { x, y };
		pick(from.x + (touch?.shiftX ?? 0), from.y + (touch?.shiftY ?? 0), info, type, pointer, ...more);
		if (type === PointerEventTypes.POINTERUP) touches.delete(pointer);
	};
}
