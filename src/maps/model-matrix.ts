// The little matrix arithmetic that model files need: 4 × 4, column by column, vectors are columns.

export type Matrix4 = Float32Array;

/** Below this an angle or an axis counts as none. */
const NOTHING = 0.00001;

export const identity = (): Matrix4 => Float32Array.of(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1);

export const moving = ([x, y, z]: readonly number[]): Matrix4 =>
	Float32Array.of(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, x!, y!, z!, 1);

export const scaling = ([x, y, z]: readonly number[]): Matrix4 =>
	Float32Array.of(x!, 0, 0, 0, 0, y!, 0, 0, 0, 0, z!, 0, 0, 0, 0, 1);

/** From nine numbers, column by column. */
export const ofColumns = (m: readonly number[]): Matrix4 =>
	Float32Array.of(m[0]!, m[1]!, m[2]!, 0, m[3]!, m[4]!, m[5]!, 0, m[6]!, m[7]!, m[8]!, 0, 0, 0, 0, 1);

/** By a quaternion as it stands, not brought to unit length. */
export const turningBy = ([x, y, z, w]: readonly number[]): Matrix4 => quaternionTurn(x!, y!, z!, w!);

const quaternionTurn = (x: number, y: number, z: number, w: number): Matrix4 =>
	ofColumns([
		1 - 2 * (y * y + z * z),
		2 * (x * y + w * z),
		2 * (x * z - w * y),
		2 * (x * y - w * z),
		1 - 2 * (x * x + z * z),
		2 * (y * z + w * x),
		2 * (x * z + w * y),
		2 * (y * z - w * x),
		1 - 2 * (x * x + y * y),
	]);

export function turningAbout([x, y, z]: readonly number[], angle: number): Matrix4 {
	const length = Math.hypot(x!, y!, z!);
	if (Math.abs(angle) < NOTHING || length < NOTHING) return identity();
	const s = Math.sin(angle / 2) / length;
	return quaternionTurn(x! * s, y! * s, z! * s, Math.cos(angle / 2));
}

/** The matrices one after the other: the last one reaches a point first. */
export const product = (...matrices: Matrix4[]): Matrix4 => matrices.reduce(times);

function times(a: Matrix4, b: Matrix4): Matrix4 {
	const out = new Float32Array(16);
	for (let column = 0; column < 16; column += 4)
		for (let row = 0; row < 4; row++)
			out[column + row] =
				a[row]! * b[column]! +
				a[4 + row]! * b[column + 1]! +
				a[8 + row]! * b[column + 2]! +
				a[12 + row]! * b[column + 3]!;
	return out;
}

/** Moves a list of points, three numbers each, where they stand. */
export function transformPoints(points: Float32Array, m: Matrix4): void {
	for (let at = 0; at < points.length; at += 3) {
		const x = points[at]!;
		const y = points[at + 1]!;
		const z = points[at + 2]!;
		points[at] = m[0]! * x + m[4]! * y + m[8]! * z + m[12]!;
		points[at + 1] = m[1]! * x + m[5]! * y + m[9]! * z + m[13]!;
		points[at + 2] = m[2]! * x + m[6]! * y + m[10]! * z + m[14]!;
	}
}
