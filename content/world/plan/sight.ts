// Where the camera loses the hero: every cell on which trees and houses hide a standing figure whole.
import { modelShape } from "../kit/catalogue";
import type { ModelMesh } from "../kit/shape";
import { modelSheet, SHEET } from "../paint/model-sheet";
import type { GroundPlan, Placement } from "./ground-plan";

/** The game's camera at its farthest zoom, from the ground at the hero's feet. */
const EYE = { up: 1.6 + 17.5, south: 20 };
/** As far and as near as players may zoom. */
export const ZOOMS = [1, 0.4] as const;
/** The camera looks down so steeply; figures are drawn as tall as they are, tilted to face it. */
const DOWN = Math.hypot(17.5, 20);
const TILT = { up: 20 / DOWN, north: 17.5 / DOWN };
/** What is as near to the camera as a figure's toes doesn't hide it. */
const TOE_ROOM = 0.4;
/** Spots of a figure, from its feet to its brow, that are looked for. */
const BESIDE = [-0.28, 0, 0.28];
const TALL = [0.15, 0.5, 0.85, 1.2, 1.55];
/** A figure of which no more than one spot shows is lost. */
const ENOUGH = 2;
/** Spots up the middle of a figure that one thing may cover before it is in the way. */
const COVERED = 3;
/** Grass and flowers hide nobody. */
const LOW = 1.2;

interface Spot {
	/** The spot, from the feet; and the way from there to the camera. */
	x: number;
	up: number;
	north: number;
	wayX: number;
	wayUp: number;
	wayNorth: number;
	/** The share of that way on which things still stand behind the figure. */
	behind: number;
}

function spotsAt(zoom: number): Spot[] {
	const eyeUp = 1.6 + (EYE.up - 1.6) * zoom;
	const eyeNorth = -EYE.south * zoom;
	return TALL.flatMap((tall) =>
		BESIDE.map((x) => {
			const [up, north] = [tall * TILT.up, tall * TILT.north];
			const [wayX, wayUp, wayNorth] = [-x, eyeUp - up, eyeNorth - north];
			const behind = (tall * TILT.north + TOE_ROOM) / Math.hypot(wayX, wayUp, wayNorth);
			return { x, up, north, wayX, wayUp, wayNorth, behind };
		}),
	);
}

const meshes = new Map<string, ModelMesh>();
const sizes = new Map<string, { reach: number; tall: number }>();
function meshOf(model: string): ModelMesh {
	let mesh = meshes.get(model);
	if (!mesh) {
		mesh = modelShape(model).mesh(modelSheet(), 0);
		meshes.set(model, mesh);
	}
	return mesh;
}

/** How far a model reaches from its middle, and how high. */
function sizeOf(model: string): { reach: number; tall: number } {
	let size = sizes.get(model);
	if (!size) {
		const { positions } = meshOf(model);
		size = { reach: 0, tall: 0 };
		for (let i = 0; i < positions.length; i += 3) {
			size.reach = Math.max(size.reach, Math.hypot(positions[i] as number, positions[i + 2] as number));
			size.tall = Math.max(size.tall, positions[i + 1] as number);
		}
		sizes.set(model, size);
	}
	return size;
}

/** Visits every cell and spot that one thing covers. Where no cell behind it is asked for, it isn't looked at closely. */
function cover(
	plan: GroundPlan,
	ground: Float32Array,
	spots: readonly Spot[],
	placement: Placement,
	seen: (cell: number, spot: number) => void,
	asked: (cell: number) => boolean = () => true,
): void {
	const { turn, scale, stretch = 1 } = placement;
	const mesh = meshOf(placement.model);
	const { data } = modelSheet().picture;
	const { width, height } = plan;
	const c = Math.cos((turn * Math.PI) / 180) * scale;
	const s = Math.sin((turn * Math.PI) / 180) * scale;
	const foot = plan.footOf(placement);
	const size = sizeOf(placement.model);
	const tall = size.tall * scale;
	if (tall < LOW) return;
	const reach = size.reach * scale * stretch + 1;
	let [lowest, highest] = [1e9, -1e9];
	let wanted = false;
	const north = Math.min(height, Math.ceil(placement.y + reach + tall * 1.3));
	const east = Math.min(width, Math.ceil(placement.x + reach));
	for (let y = Math.max(0, Math.floor(placement.y - reach)); y < north; y++)
		for (let x = Math.max(0, Math.floor(placement.x - reach)); x < east; x++) {
			const level = ground[x + y * width] as number;
			if (level < lowest) lowest = level;
			if (level > highest) highest = level;
			wanted ||= asked(x + y * width);
		}
	if (!wanted) return;
	const { positions: from, uvs } = mesh;
	const p = new Float32Array(from.length);
	for (let i = 0; i < from.length; i += 3) {
		const [x, z] = [(from[i] as number) * stretch, from[i + 2] as number];
		p[i] = placement.x + x * c + z * s;
		p[i + 1] = foot + (from[i + 1] as number) * scale;
		p[i + 2] = placement.y - x * s + z * c;
	}
	for (const [bit, { x, up, north, wayX, wayUp, wayNorth, behind }] of spots.entries()) {
		// Along the sight, the ground's height moves a cell's place on the picture by so much.
		const [leanX, leanNorth] = [wayX / wayUp, wayNorth / wayUp];
		for (let i = 0; i < p.length; i += 9) {
			const [ay, by, cy] = [p[i + 1] as number, p[i + 4] as number, p[i + 7] as number];
			if (ay < foot + LOW && by < foot + LOW && cy < foot + LOW) continue;
			const ax = (p[i] as number) - x - leanX * (ay - up);
			const az = (p[i + 2] as number) - north - leanNorth * (ay - up);
			const bx = (p[i + 3] as number) - x - leanX * (by - up) - ax;
			const bz = (p[i + 5] as number) - north - leanNorth * (by - up) - az;
			const cx = (p[i + 6] as number) - x - leanX * (cy - up) - ax;
			const cz = (p[i + 8] as number) - north - leanNorth * (cy - up) - az;
			const area = bx * cz - bz * cx;
			if (Math.abs(area) < 1e-6) continue;
			const south = az + Math.min(0, bz, cz) + leanNorth * highest;
			const far = Math.min(height - 0.5, az + Math.max(0, bz, cz) + leanNorth * lowest);
			const sway = Math.abs(leanX) * Math.max(Math.abs(lowest), Math.abs(highest));
			const right = Math.min(width - 0.5, ax + Math.max(0, bx, cx) + sway);
			const left = ax + Math.min(0, bx, cx) - sway;
			for (let row = Math.max(0, Math.ceil(south - 0.5)); row + 0.5 <= far; row++)
				for (let column = Math.max(0, Math.ceil(left - 0.5)); column + 0.5 <= right; column++) {
					const cell = column + row * width;
					const level = ground[cell] as number;
					const dx = column + 0.5 - leanX * level - ax;
					const dz = row + 0.5 - leanNorth * level - az;
					const b = (dx * cz - dz * cx) / area;
					const d = (bx * dz - bz * dx) / area;
					const a = 1 - b - d;
					if (a < 0 || b < 0 || d < 0) continue;
					const way = (ay * a + by * b + cy * d - level - up) / wayUp;
					if (way < behind || way > 1) continue;
					const j = (i / 9) * 6;
					const u = (uvs[j] as number) * a + (uvs[j + 2] as number) * b + (uvs[j + 4] as number) * d;
					const v = (uvs[j + 1] as number) * a + (uvs[j + 3] as number) * b + (uvs[j + 5] as number) * d;
					const dot = Math.floor(u * SHEET.width) + Math.floor(v * SHEET.height) * SHEET.width;
					if ((data[dot * 4 + 3] as number) >= 128) seen(cell, bit);
				}
		}
	}
}

const count = (bits: number): number => {
	let sum = 0;
	for (let rest = bits; rest; rest &= rest - 1) sum++;
	return sum;
};

/** What the camera sees of a figure on each cell of a plan. Make it once the ground has its heights. */
export class Sight {
	private readonly spots: readonly Spot[];
	private readonly middle: readonly Spot[];
	private readonly ground: Float32Array;
	private readonly hidden: Uint16Array;

	constructor(
		private readonly plan: GroundPlan,
		zoom = 1,
	) {
		const { width, height } = plan;
		this.spots = spotsAt(zoom);
		this.middle = this.spots.filter((spot) => !spot.x);
		this.hidden = new Uint16Array(width * height);
		this.ground = Float32Array.from(this.hidden, (_none, cell) =>
			plan.isDeck(cell % width, Math.floor(cell / width))
				? 0
				: plan.heightAt((cell % width) + 0.5, Math.floor(cell / width) + 0.5),
		);
	}

	/** Whether one thing alone hides most of a figure on any of the cells that are asked for. */
	hides(placement: Placement, asked: (cell: number) => boolean): boolean {
		const touched: number[] = [];
		const { plan, ground, hidden } = this;
		const see = (cell: number, spot: number): void => {
			if (!hidden[cell]) touched.push(cell);
			hidden[cell]! |= 1 << spot;
		};
		cover(plan, ground, this.middle, placement, see, asked);
		let hides = false;
		for (const cell of touched) {
			hides ||= count(hidden[cell] as number) >= COVERED && asked(cell);
			hidden[cell] = 0;
		}
		return hides;
	}

	/** The open cells on which everything that stands on the map hides a figure. */
	lost(): number[] {
		const { plan, hidden, spots } = this;
		const isOpen = (cell: number): boolean => plan.isOpen(cell % plan.width, Math.floor(cell / plan.width));
		const see = (cell: number, spot: number): void => {
			hidden[cell]! |= 1 << spot;
		};
		for (const placement of plan.placements) cover(plan, this.ground, spots, placement, see, isOpen);
		const lost: number[] = [];
		hidden.forEach((bits, cell) => {
			if (spots.length - count(bits) < ENOUGH && isOpen(cell)) lost.push(cell);
		});
		hidden.fill(0);
		return lost;
	}
}
