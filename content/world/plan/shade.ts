// The shade of a whole map as one soft picture, and the thin cloth that carries it over the ground.
import type { ModelMesh } from "../kit/shape";
import { Picture } from "../paint/picture";
import { BEYOND } from "../places";
import type { GroundPlan } from "./ground-plan";

/** Dots of the shade picture for one walkable cell. */
const DOTS = 2;
/** How far a shadow reaches east and south for each unit of height, up to a roof's height. */
const REACH = { east: 0.42, south: 0.2 };
const TALLEST = 8;
const COLOUR = [26, 30, 66] as const;
const DEEPEST = 0.52;
const LIFT = 0.05;
/** Nothing covers ground with less shade than this, and where the cloth ends none may be left, or its edge would be seen. */
const FAINT = 0.045;

export class Shade {
	/** Dots of the picture, which covers the country beyond the map too. */
	readonly across: number;
	readonly down: number;
	private depth: Float32Array;

	constructor(width: number, height: number) {
		this.across = (width + 2 * BEYOND) * DOTS;
		this.down = (height + 2 * BEYOND) * DOTS;
		this.depth = new Float32Array(this.across * this.down);
	}

	private each(x0: number, y0: number, x1: number, y1: number, depthAt: (x: number, y: number) => number): void {
		const dots = (cells: number): number => (cells + BEYOND) * DOTS;
		for (let dy = Math.max(0, Math.floor(dots(y0))); dy < Math.min(this.down, dots(y1)); dy++)
			for (let dx = Math.max(0, Math.floor(dots(x0))); dx < Math.min(this.across, dots(x1)); dx++) {
				const depth = depthAt((dx + 0.5) / DOTS - BEYOND, (dy + 0.5) / DOTS - BEYOND);
				const i = dx + dy * this.across;
				if (depth > (this.depth[i] as number)) this.depth[i] = depth;
			}
	}

	/** The shade of an upright block whose ground plan is turned by `turn` degrees. */
	block(x: number, y: number, turn: number, halfX: number, halfZ: number, tall: number): void {
		const c = Math.cos((turn * Math.PI) / 180);
		const s = Math.sin((turn * Math.PI) / 180);
		const high = Math.min(tall, TALLEST);
		const reach = halfX + halfZ + high * REACH.east + 1;
		const steps = Math.max(1, Math.ceil((high * REACH.east) / 0.8));
		this.each(x - reach, y - reach, x + reach, y + reach, (px, py) => {
			for (let k = 0; k <= steps; k++) {
				const dx = px - x - (high * REACH.east * k) / steps;
				const dy = py - y + (high * REACH.south * k) / steps;
				const margin = k === 0 ? 0.35 : 0;
				if (Math.abs(dx * c - dy * s) < halfX + margin && Math.abs(dx * s + dy * c) < halfZ + margin) return 1;
			}
			return 0;
		});
	}

	/** The round shade under a crown of leaves. */
	crown(x: number, y: number, radius: number, depth = 0.9): void {
		const cx = x + radius * 0.4;
		const cy = y - radius * 0.12;
		this.each(cx - radius - 1, cy - radius - 1, cx + radius + 1, cy + radius + 1, (px, py) => {
			const away = Math.hypot(px - cx, (py - cy) / 0.78) / radius;
			const ragged = 0.86 + 0.14 * Math.sin(Math.atan2(py - cy, px - cx) * 7 + x);
			return away < ragged ? depth : 0;
		});
	}

	/** Hills turn their eastern side away from the evening sun; and no shade falls on water. */
	settle(plan: GroundPlan): void {
		const { across, down, depth } = this;
		const heights = new Float32Array(depth.length);
		for (let dy = 0, i = 0; dy < down; dy++)
			for (let dx = 0; dx < across; dx++, i++)
				heights[i] = plan.heightAt((dx + 0.5) / DOTS - BEYOND, (dy + 0.5) / DOTS - BEYOND);
		const reach = 3;
		for (let dy = 0, i = 0; dy < down; dy++)
			for (let dx = 0; dx < across; dx++, i++) {
				const fall = heights[i - Math.min(dx, reach)]! - heights[i + Math.min(across - 1 - dx, reach)]!;
				// The country beyond the map runs on level to the west and east.
				const inside = Math.min(dx / DOTS - BEYOND, (across - dx) / DOTS - BEYOND) / 12;
				const slope = Math.abs(fall) > 2 ? 0 : Math.min(0.55, fall * 0.34 - 0.05) * Math.min(1, inside);
				const dry = Math.min(1, Math.max(0, (heights[i]! - plan.waterLevel) / 0.4));
				depth[i] = Math.max(depth[i]!, slope) * dry;
			}
	}

	soften(): void {
		for (let round = 0; round < 2; round++)
			for (const step of [1, this.across]) {
				const next = new Float32Array(this.depth.length);
				for (let i = step * 2; i < next.length - step * 2; i++)
					next[i] =
						((this.depth[i - step] as number) + (this.depth[i + step] as number)) * 0.3 +
						(this.depth[i] as number) * 0.4;
				this.depth = next;
			}
	}

	depthAt(x: number, y: number): number {
		const [dx, dy] = [Math.floor((x + BEYOND) * DOTS), Math.floor((y + BEYOND) * DOTS)];
		if (dx < 0 || dy < 0 || dx >= this.across || dy >= this.down) return 0;
		return Math.min(1, this.depth[dx + dy * this.across]!);
	}

	picture(): Picture {
		const picture = new Picture(this.across, this.down);
		for (let y = 0; y < this.down; y++)
			for (let x = 0; x < this.across; x++) {
				// Pictures begin in the north.
				const i = (x + (this.down - 1 - y) * this.across) * 4;
				picture.data.set(COLOUR, i);
				const depth = (this.depth[x + y * this.across]! - FAINT) / (1 - FAINT);
				picture.data[i + 3] = Math.max(0, Math.min(1, depth)) * DEEPEST * 255;
			}
		return picture;
	}

	private shaded(gx: number, gy: number): boolean {
		const side = 2 * DOTS;
		const [left, foot] = [(gx + BEYOND / 2) * side, (gy + BEYOND / 2) * side];
		for (let y = foot - 1; y <= foot + side; y++)
			for (let x = left - 1; x <= left + side; x++) if ((this.depth[x + y * this.across] ?? 0) > FAINT) return true;
		return false;
	}

	/** Covers every ground cell that has shade; level ground is covered in large pieces. */
	mesh(plan: GroundPlan): ModelMesh {
		const positions: number[] = [];
		const uvs: number[] = [];
		const edge = BEYOND / 2;
		const [right, top] = [plan.across + edge, plan.down + edge];
		const done = new Uint8Array((right + edge) * (top + edge));
		const at = (gx: number, gy: number): number => gx + edge + (gy + edge) * (right + edge);
		const level = (gx: number, gy: number): number => {
			const [a, b, c, d] = plan.cornerHeights(gx, gy);
			return Math.max(Math.abs(a - b), Math.abs(a - c), Math.abs(a - d)) < 0.004 ? Math.round(a * 100) : Number.NaN;
		};
		const wanted = (gx: number, gy: number): boolean =>
			!done[at(gx, gy)] && Math.max(...plan.cornerHeights(gx, gy)) > plan.waterLevel && this.shaded(gx, gy);
		for (let gy = -edge; gy < top; gy++)
			for (let gx = -edge; gx < right; gx++) {
				if (!wanted(gx, gy)) continue;
				const height = level(gx, gy);
				let east = gx + 1;
				let north = gy + 1;
				if (!Number.isNaN(height)) {
					while (east < right && east - gx < 16 && wanted(east, gy) && level(east, gy) === height) east++;
					const fits = (row: number): boolean => {
						for (let x = gx; x < east; x++) if (!wanted(x, row) || level(x, row) !== height) return false;
						return true;
					};
					while (north < top && north - gy < 16 && fits(north)) north++;
				}
				for (let y = gy; y < north; y++) for (let x = gx; x < east; x++) done[at(x, y)] = 1;
				const heights = plan.cornerHeights(gx, gy);
				const spots = [
					[gx, gy, heights[0]],
					[east, gy, heights[1]],
					[gx, north, heights[2]],
					[east, north, heights[3]],
				] as const;
				// Split along the same diagonal as the ground, or hills would poke through. The faces look down:
				// the client gives see-through things a strong gloss, which would turn shade into mist.
				for (const k of [0, 3, 1, 0, 2, 3]) {
					const [x, y, h] = spots[k] as readonly [number, number, number];
					positions.push(x * 2 - plan.width / 2, h + LIFT, y * 2 - plan.height / 2);
					uvs.push(((x + edge) * 2 * DOTS) / this.across, 1 - ((y + edge) * 2 * DOTS) / this.down);
				}
			}
		// One speck far below keeps the middle of the cloth far from the camera: see-through things are drawn from far to
		// near, and shade must be drawn before the people who stand on it.
		for (let k = 0; k < 3; k++) {
			positions.push(0, -500, 0);
			uvs.push(0, 0);
		}
		return { positions: new Float32Array(positions), uvs: new Float32Array(uvs), triangles: positions.length / 9 };
	}
}
