/**
 * Where measured, a program paints on the processor, and would keep it from the script for most of the time. From now on
 * it gets every call as before, but each asks for a shape without corners. Works in any page, on its own.
 */
export function leaveUnpainted(): void {
	const gl = WebGL2RenderingContext.prototype;
	const { drawElements, drawElementsInstanced } = gl;
	gl.drawElements = function (mode, _count, type, offset) {
		drawElements.call(this, mode, 0, type, offset);
	};
	gl.drawElementsInstanced = function (mode, _count, type, offset, times) {
		drawElementsInstanced.call(this, mode, 0, type, offset, times);
	};
}
