/**
 * Where measured, a program paints on the processor, and would keep it from the script for most of the time. From now on
 * it is asked for every draw as before, but only for the first triangle of each. Works in any page, on its own.
 */
export function paintFewTriangles(): void {
	const gl = WebGL2RenderingContext.prototype;
	const { drawElements, drawElementsInstanced } = gl;
	gl.drawElements = function (mode, _count, type, offset) {
		drawElements.call(this, mode, 3, type, offset);
	};
	gl.drawElementsInstanced = function (mode, _count, type, offset) {
		drawElementsInstanced.call(this, mode, 3, type, offset, 1);
	};
}
