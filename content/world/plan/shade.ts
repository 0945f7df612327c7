// The shade of a whole map as one soft picture, and the thin cloth that carries it over the ground.
import type { ModelMesh } from "../kit/shape";
import { Picture } from "../paint/picture";
import type { GroundPlan } from "./ground-plan";

/** Dots of the shade picture for one walkable cell. */
const DOTS = 2;
/** How far a shadow reaches east and south for each unit of height, up to a roof's height. */
const REACH = { east: 0.42, south: 0.2 };
const TALLEST = 8;
const COLOUR = [26, 30, 66] as const;
const DEEPEST = 0.52;
const LIFT = 0.05;

export class Shade {
	readonly across: number;
	readonly down: number;
	private depth: Float32Array;

	constructor(width: number, height: number) {
		this.across = width * DOTS;
		this.down = height * DOTS;
		this.depth = new Float32Array(this.across * this.down);
	}

	private each(x0: number, y0: number, x1: number, y1: number, depthAt: (x: number, y: number) => number): void {
		for (let dy = Math.max(0, Math.floor(y0 * DOTS)); dy < Math.min(this.down, y1 * DOTS); dy++)
			for (let dx = Math.max(0, Math.floor(x0 * DOTS)); dx < Math.min(this.across, x1 * DOTS); dx++) {
				const depth = depthAt((dx + 0.5) / DOTS, (dy + 0.5) / DOTS);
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

	/** Hills turn their eastern side away from the evening sun. */
	slopes(plan: GroundPlan): void {
		this.each(0, 0, plan.width, plan.height, (x, y) => {
			const fall = plan.heightAt(x - 1.6, y) - plan.heightAt(x + 1.6, y);
			return Math.abs(fall) > 2 ? 0 : Math.max(0, Math.min(0.55, fall * 0.34 - 0.05));
		});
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

	picture(): Picture {
		const picture = new Picture(this.across, this.down);
		for (let y = 0; y < this.down; y++)
			for (let x = 0; x < this.across; x++) {
				// Pictures begin in the north.
				const i = (x + (this.down - 1 - y) * this.across) * 4;
				picture.data.set(COLOUR, i);
				picture.data[i + 3] = Math.min(1, this.depth[x + y * this.across] as number) * DEEPEST * 255;
			}
		return picture;
	}

	private shaded(gx: number, gy: number): boolean {
		const side = 2 * DOTS;
		for (let y = gy * side - 1; y <= (gy + 1) * side; y++)
			for (let x = gx * side - 1; x <= (gx + 1) * side; x++)
				if ((this.depth[x + y * this.across] ?? 0) > 0.03) return true;
		return false;
	}

	/** Covers every ground cell that has shade; level ground is covered in large pieces. */
	mesh(plan: GroundPlan): ModelMesh {
		const positions: number[] = [];
		const uvs: number[] = [];
		const done = new Uint8Array(plan.across * plan.down);
		const level = (gx: number, gy: number): number => {
			const [a, b, c, d] = plan.cornerHeights(gx, gy);
			return Math.max(Math.abs(a - b), Math.abs(a - c), Math.abs(a - d)) < 0.004 ? Math.round(a * 100) : Number.NaN;
		};
		const wanted = (gx: number, gy: number): boolean =>
			!done[gx + gy * plan.across] &&
			Math.min(...plan.cornerHeights(gx, gy)) > plan.waterLevel - 0.4 &&
			this.shaded(gx, gy);
		for (let gy = 0; gy < plan.down; gy++)
			for (let gx = 0; gx < plan.across; gx++) {
				if (!wanted(gx, gy)) continue;
				const height = level(gx, gy);
				let right = gx + 1;
				let top = gy + 1;
				if (!Number.isNaN(height)) {
					while (right < plan.across && right - gx < 16 && wanted(right, gy) && level(right, gy) === height) right++;
					const fits = (row: number): boolean => {
						for (let x = gx; x < right; x++) if (!wanted(x, row) || level(x, row) !== height) return false;
						return true;
					};
					while (top < plan.down && top - gy < 16 && fits(top)) top++;
				}
				for (let y = gy; y < top; y++) for (let x = gx; x < right; x++) done[x + y * plan.across] = 1;
				const heights = plan.cornerHeights(gx, gy);
				const spots = [
					[gx, gy, heights[0]],
					[right, gy, heights[1]],
					[gx, top, heights[2]],
					[right, top, heights[3]],
				] as const;
				// Split along the same diagonal as the ground, or hills would poke through. The faces look down:
				// the client gives see-through things a strong gloss, which would turn shade into mist.
				for (const k of [0, 3, 1, 0, 2, 3]) {
					const [x, y, h] = spots[k] as readonly [number, number, number];
					positions.push(x * 2 - plan.width / 2, h + LIFT, y * 2 - plan.height / 2);
					uvs.push((x * 2) / plan.width, 1 - (y * 2) / plan.height);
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
