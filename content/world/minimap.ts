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

function shrink(picture: Picture): Picture {
	const small = new Picture(Math.floor(picture.width / SHRINK), Math.floor(picture.height / SHRINK));
	for (let y = 0; y < small.height; y++)
		for (let x = 0; x < small.width; x++) {
			const sum = [0, 0, 0];
			let weight = 0;
			for (let dy = 0; dy < SHRINK; dy++)
				for (let dx = 0; dx < SHRINK; dx++) {
					const i = (x * SHRINK + dx + (y * SHRINK + dy) * picture.width) * 4;
					const alpha = picture.data[i + 3];
					weight += alpha;
					for (let c = 0; c < 3; c++) sum[c] += picture.data[i + c] * alpha;
				}
			const i = (x + y * small.width) * 4;
			for (let c = 0; c < 3; c++) small.data[i + c] = weight ? sum[c] / weight : 0;
			small.data[i + 3] = weight / SHRINK ** 2;
		}
	return small;
}

export class Minimap {
	readonly picture = new Picture(SIZE, SIZE);
	private readonly height = new Float32Array(SIZE * SIZE).fill(-1e9);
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
		const p = mesh.positions;
		const px = [0, 0, 0];
		const py = [0, 0, 0];
		const ph = [0, 0, 0];
		for (let t = 0; t < mesh.triangles; t++) {
			for (let k = 0; k < 3; k++) {
				const i = t * 9 + k * 3;
				px[k] = ((foot[0] + p[i] * c + p[i + 2] * s) / width + 0.5) * SIZE;
				py[k] = (0.5 - (foot[2] - p[i] * s + p[i + 2] * c) / height) * SIZE;
				ph[k] = foot[1] + p[i + 1] * scale;
			}
			const area = (px[1] - px[0]) * (py[2] - py[0]) - (px[2] - px[0]) * (py[1] - py[0]);
			if (Math.abs(area) < 1e-6) continue;
			for (let y = Math.max(0, Math.ceil(Math.min(...py) - 0.5)); y + 0.5 <= Math.min(SIZE, Math.max(...py)); y++)
				for (let x = Math.max(0, Math.ceil(Math.min(...px) - 0.5)); x + 0.5 <= Math.min(SIZE, Math.max(...px)); x++) {
					const b = ((x + 0.5 - px[0]) * (py[2] - py[0]) - (px[2] - px[0]) * (y + 0.5 - py[0])) / area;
					const d = ((px[1] - px[0]) * (y + 0.5 - py[0]) - (x + 0.5 - px[0]) * (py[1] - py[0])) / area;
					const a = 1 - b - d;
					if (a < 0 || b < 0 || d < 0) continue;
					const at = x + y * SIZE;
					const high = ph[0] * a + ph[1] * b + ph[2] * d;
					if (high < this.height[at]) continue;
					const u = mesh.uvs[t * 6] * a + mesh.uvs[t * 6 + 2] * b + mesh.uvs[t * 6 + 4] * d;
					const v = mesh.uvs[t * 6 + 1] * a + mesh.uvs[t * 6 + 3] * b + mesh.uvs[t * 6 + 5] * d;
					const sx = Math.min(skin.width - 1, Math.floor((u - Math.floor(u)) * skin.width));
					const sy = Math.min(skin.height - 1, Math.floor((v - Math.floor(v)) * skin.height));
					const from = (sx + sy * skin.width) * 4;
					if (skin.data[from + 3] < 128) continue;
					this.height[at] = high;
					for (let k = 0; k < 3; k++) this.picture.data[at * 4 + k] = skin.data[from + k];
					this.picture.data[at * 4 + 3] = 255;
				}
		}
	}

	ground(ground: Ground): void {
		const positions: number[] = [];
		const uvs: number[] = [];
		ground.cells.forEach((cell, i) => {
			const [gx, gy] = [i % ground.across, Math.floor(i / ground.across)];
			const tile = ground.tiles[cell.top];
			for (const k of [0, 1, 3, 0, 3, 2]) {
				positions.push(
					(gx + (k & 1)) * 2 - this.plan.width / 2,
					cell.heights[k],
					(gy + (k >> 1)) * 2 - this.plan.height / 2,
				);
				uvs.push(
					((tile.texture % ground.columns) + tile.u[k]) / ground.columns,
					(Math.floor(tile.texture / ground.columns) + tile.v[k]) / ground.columns,
				);
			}
		});
		this.draw(
			{ positions: new Float32Array(positions), uvs: new Float32Array(uvs), triangles: positions.length / 9 },
			ground.atlas,
		);
	}

	/** Lays water and shade over what is drawn so far. */
	tint(shade: Picture): void {
		const d = this.picture.data;
		// The shade's picture is wider than the map on all sides.
		const dot = (at: number, cells: number, dots: number): number =>
			Math.floor((((at / SIZE) * cells + BEYOND) / (cells + 2 * BEYOND)) * dots);
		for (let y = 0; y < SIZE; y++)
			for (let x = 0; x < SIZE; x++) {
				const at = x + y * SIZE;
				const wet = this.height[at] < this.plan.waterLevel ? 0.72 : 0;
				const from = (dot(x, this.plan.width, shade.width) + dot(y, this.plan.height, shade.height) * shade.width) * 4;
				const dark = wet ? 0 : (shade.data[from + 3] / 255) * 0.82;
				for (let k = 0; k < 3; k++) {
					const lit = d[at * 4 + k] * (1 - dark) + shade.data[from + k] * dark;
					d[at * 4 + k] = lit * (1 - wet) + [78, 176, 190][k] * wet;
				}
			}
	}
}
