// Buttons that are drawn smaller while they are pressed.

import { Vector2 } from "@babylonjs/core/Maths/math.vector";
import type { Control } from "@babylonjs/gui/2D/controls/control";
import type { Measure } from "@babylonjs/gui/2D/measure";

interface Touched {
	_currentMeasure: Measure;
	_invertTransformMatrix: { transformCoordinates(x: number, y: number, result: Vector2): void };
	_host: { _shouldBlockPointer: boolean };
}

/**
 * A pressed control keeps the room that it had: without this, a press near its edge would slide off by itself.
 * `shrunk` tells how much smaller than at rest it is drawn now.
 */
export function keepTouchSize(control: Control, shrunk: () => number): void {
	const touched = control as unknown as Touched;
	const measure = touched._currentMeasure;
	const point = new Vector2();
	control.contains = (x, y) => {
		touched._invertTransformMatrix.transformCoordinates(x, y, point);
		const across = Math.abs(point.x - measure.left - measure.width / 2) * shrunk();
		const down = Math.abs(point.y - measure.top - measure.height / 2) * shrunk();
		const inside = across <= measure.width / 2 && down <= measure.height / 2;
		if (inside && control.isPointerBlocker) touched._host._shouldBlockPointer = true;
		return inside;
	};
}
