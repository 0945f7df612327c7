// Draws a map from straight above, without a browser: the highest face wins each dot.
import type { ModelMesh } from "./kit/shape";
import type { Ground } from "./paint/ground-atlas";
import { Picture } from "./paint/picture";
import { BEYOND } from "./places";
import type { GroundPlan } from "./plan/ground-plan";

/** Dots along each side; the client stretches every map to a square. */
const SIZE = 1024;
/** Pictures are read this much smaller, or their detail would turn to noise. */
const SHRINK = 8;
const WATER = [78, 176, 190];
/** Corners of the two triangles that cover a ground cell. */
const QUAD = [0, 1, 3, 0, 3, 2];

/**
 * Averages blocks of 8 by 8 pixels, weighing each colour by its alpha so that clear pixels do not
 * tint the edge of a cut-out. Rows and columns left over after the last full block are dropped.
 */
function shrink(picture: Picture): Picture {
	const small = new Picture(Math.floor(picture.width / SHRINK), Math.floor(picture.height / SHRINK));
	for (let y = 0; y < small.height; y++)
		for (let x = 0; x < small.width; x++) {
			let [red, green, blue, weight] = [0, 0, 0, 0];
			for (let dy = 0; dy < SHRINK; dy++)
				for (let dx = 0; dx < SHRINK; dx++) {
					const i = (x * SHRINK + dx + (y * SHRINK + dy) * picture.width) * 4;
					const alpha = picture.data[i + 3];
					weight += alpha;
					red += picture.data[i] * alpha;
					green += picture.data[i + 1] * alpha;
					blue += picture.data[i + 2] * alpha;
				}
			const i = (x + y * small.width) * 4;
			if (weight) {
				small.data[i] = red / weight;
				small.data[i + 1] = green / weight;
				small.data[i + 2] = blue / weight;
			}
			// The mean alpha decides in draw whether a dot is solid. With 32 of 64 pixels opaque
			// it is 127.5, stored as 128, which just passes; with 31 it is 124 and the dot stays
			// open.
			small.data[i + 3] = weight / SHRINK ** 2;
		}
	return small;
}

/**
 * What is drawn before tint can be flooded or shaded by it; what is drawn afterwards keeps its own
 * colours and competes by height alone.
 */
export class Minimap {
	readonly picture = new Picture(SIZE, SIZE);
	/**
	 * Starts far below any ground, so the first face on a dot wins. Dots that nothing has covered
	 * therefore count as under water in tint.
	 */
	private readonly height = new Float32Array(SIZE * SIZE).fill(-1e9);
	/**
	 * Keyed by the picture object itself, so changes made to a picture after its first draw do not
	 * show.
	 */
	private readonly small = new Map<Picture, Picture>();

	constructor(private readonly plan: GroundPlan) {}

	draw(
		mesh: ModelMesh,
		dress: Picture,
		foot: readonly [number, number, number] = [0, 0, 0],
		turn = 0,
		scale = 1,
	): void {
		let skin = this.small.get(dress);
		if (!skin) {
			skin = shrink(dress);
			this.small.set(dress, skin);
		}
		const c = Math.cos((turn * Math.PI) / 180) * scale;
		const s = Math.sin((turn * Math.PI) / 180) * scale;
		const { width, height } = this.plan;
		const { positions: p, uvs } = mesh;
		// The map's middle is 0 and lands on dot 512. On a map 400 wide, 100 gives (0.25 + 0.5) *
		// 1024 = 768; y is turned over, so 100 on a height of 400 gives row 256.
		const x = (i: number): number => ((foot[0] + p[i] * c + p[i + 2] * s) / width + 0.5) * SIZE;
		const y = (i: number): number => (0.5 - (foot[2] - p[i] * s + p[i + 2] * c) / height) * SIZE;
		const tall = (i: number): number => foot[1] + p[i + 1] * scale;
		// Whole pixels are copied as single numbers, with alpha in the top byte on little-endian
		// machines.
		const dots = new Uint32Array(this.picture.data.buffer);
		const from = new Uint32Array(skin.data.buffer);
		for (let t = 0; t < mesh.triangles; t++) {
			const [i, j] = [t * 9, t * 6];
			const [ax, ay, ah] = [x(i), y(i), tall(i)];
			const [bx, by, bh] = [x(i + 3), y(i + 3), tall(i + 3)];
			const [cx, cy, ch] = [x(i + 6), y(i + 6), tall(i + 6)];
			// Twice the signed area. Its sign cancels out in the weights below, so faces of either
			// winding are drawn; upright faces have almost none and would divide by nearly zero.
			const area = (bx - ax) * (cy - ay) - (cx - ax) * (by - ay);
			if (Math.abs(area) < 1e-6) continue;
			// Columns count when their centre lies inside: from 10.2 to 12.4 these are 10 and 11.
			const left = Math.max(0, Math.ceil(Math.min(ax, bx, cx) - 0.5));
			const right = Math.min(SIZE, Math.max(ax, bx, cx)) - 0.5;
			const bottom = Math.min(SIZE, Math.max(ay, by, cy)) - 0.5;
			for (let row = Math.max(0, Math.ceil(Math.min(ay, by, cy) - 0.5)); row <= bottom; row++)
				for (let column = left; column <= right; column++) {
					const b = ((column + 0.5 - ax) * (cy - ay) - (cx - ax) * (row + 0.5 - ay)) / area;
					const d = ((bx - ax) * (row + 0.5 - ay) - (column + 0.5 - ax) * (by - ay)) / area;
					const a = 1 - b - d;
					if (a < 0 || b < 0 || d < 0) continue;
					const at = column + row * SIZE;
					const high = ah * a + bh * b + ch * d;
					// On equal height the later face wins, so the order of drawing matters for
					// flat layers.
					if (high < this.height[at]) continue;
					const u = uvs[j] * a + uvs[j + 2] * b + uvs[j + 4] * d;
					const v = uvs[j + 1] * a + uvs[j + 3] * b + uvs[j + 5] * d;
					// Coordinates beyond 1 repeat the picture: 1.25 reads at 0.25. The cap catches
					// a remainder that rounds up to exactly 1.
					const sx = Math.min(skin.width - 1, Math.floor((u - Math.floor(u)) * skin.width));
					const sy = Math.min(skin.height - 1, Math.floor((v - Math.floor(v)) * skin.height));
					const dot = from[sx + sy * skin.width];
					// Leaves the height alone too, so that lower things still show through the
					// gap.
					if (dot >>> 24 < 128) continue;
					this.height[at] = high;
					dots[at] = dot | 0xff000000;
				}
		}
	}

	/**
	 * Turns the cells into one mesh, two triangles for each, and draws it with the atlas. In a
	 * corner number, bit 0 steps along x and bit 1 along y. With 8 columns, texture 13 sits in
	 * column 5 of row 1, so a u of 0.5 becomes 5.5 / 8.
	 */
	ground({ across, columns, cells, tiles, atlas }: Ground): void {
		const positions = new Float32Array(cells.length * 18);
		const uvs = new Float32Array(cells.length * 12);
		let corner = 0;
		for (let i = 0; i < cells.length; i++) {
			const { heights, top } = cells[i];
			const { texture, u, v } = tiles[top];
			for (const k of QUAD) {
				positions[corner * 3] = ((i % across) + (k & 1)) * 2 - this.plan.width / 2;
				positions[corner * 3 + 1] = heights[k];
				positions[corner * 3 + 2] = (Math.floor(i / across) + (k >> 1)) * 2 - this.plan.height / 2;
				uvs[corner * 2] = ((texture % columns) + u[k]) / columns;
				uvs[corner * 2 + 1] = (Math.floor(texture / columns) + v[k]) / columns;
				corner++;
			}
		}
		this.draw({ positions, uvs, triangles: corner / 3 }, atlas);
	}

	/** Lays water and shade over what is drawn so far. */
	tint(shade: Picture): void {
		const d = this.picture.data;
		const { width, height, waterLevel } = this.plan;
		// The shade's picture is wider than the map on all sides.
		const dot = (at: number, cells: number, dots: number): number =>
			Math.floor((((at / SIZE) * cells + BEYOND) / (cells + 2 * BEYOND)) * dots);
		for (let y = 0, at = 0; y < SIZE; y++)
			for (let x = 0; x < SIZE; x++, at++) {
				const wet = this.height[at] < waterLevel ? 0.72 : 0;
				const from = (dot(x, width, shade.width) + dot(y, height, shade.height) * shade.width) * 4;
				// Water takes no shade; elsewhere full shade covers 82 percent of the colour.
				const dark = wet ? 0 : (shade.data[from + 3] / 255) * 0.82;
				for (let k = 0; k < 3; k++) {
					const lit = d[at * 4 + k] * (1 - dark) + shade.data[from + k] * dark;
					d[at * 4 + k] = lit * (1 - wet) + WATER[k] * wet;
				}
			}
	}
}
