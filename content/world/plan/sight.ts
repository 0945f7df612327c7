// Where the camera loses the hero: every cell on which trees and houses hide a standing figure whole.
import { modelShape } from "../kit/catalogue";
import type { ModelMesh } from "../kit/shape";
import { modelSheet, SHEET } from "../paint/model-sheet";
import { CELL_OPEN, type GroundPlan, type Placement } from "./ground-plan";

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

/** Those up the middle of a figure. */
const MIDDLE = spotsAt(1).filter((spot) => !spot.x);

interface Form {
	mesh: ModelMesh;
	/** How far a model reaches from its middle, and how high. */
	reach: number;
	tall: number;
}

const forms = new Map<string, Form>();
function formOf(model: string): Form {
	let form = forms.get(model);
	if (!form) {
		form = { mesh: modelShape(model).mesh(modelSheet(), 0), reach: 0, tall: 0 };
		const { positions } = form.mesh;
		for (let i = 0; i < positions.length; i += 3) {
			form.reach = Math.max(form.reach, Math.hypot(positions[i] as number, positions[i + 2] as number));
			form.tall = Math.max(form.tall, positions[i + 1] as number);
		}
		forms.set(model, form);
	}
	return form;
}

const count = (bits: number): number => {
	let sum = 0;
	for (let rest = bits; rest; rest &= rest - 1) sum++;
	return sum;
};

/** Corners of the thing that is looked at, as it stands; kept, because thousands are. */
let corners = new Float32Array(1 << 12);

/** What the camera sees of a figure on each cell of a plan. Make it once the ground has its heights. */
export class Sight {
	private readonly ground: Float32Array;
	/** The spots of a figure that are hidden on each cell, a bit for each. */
	private readonly hidden: Uint16Array;
	private touched: number[] = [];

	constructor(private readonly plan: GroundPlan) {
		const { width, height } = plan;
		this.hidden = new Uint16Array(width * height);
		this.ground = new Float32Array(width * height);
		for (let y = 0, cell = 0; y < height; y++)
			for (let x = 0; x < width; x++, cell++)
				this.ground[cell] = plan.isDeck(x, y) ? 0 : plan.heightAt(x + 0.5, y + 0.5);
	}

	/** Marks every spot that one thing covers, on those cells that are marked `as` on a map. */
	private cover(spots: readonly Spot[], placement: Placement, map: Uint8Array, as: number): void {
		const { plan, ground, hidden } = this;
		const { width, height } = plan;
		const { x: middleX, y: middleY, turn, scale, stretch = 1 } = placement;
		const { mesh, ...size } = formOf(placement.model);
		const tall = size.tall * scale;
		if (tall < LOW) return;
		const reach = size.reach * scale * stretch + 1;
		let [lowest, highest] = [1e9, -1e9];
		let wanted = false;
		const north = Math.min(height, Math.ceil(middleY + reach + tall * 1.3));
		const east = Math.min(width, Math.ceil(middleX + reach));
		for (let y = Math.max(0, Math.floor(middleY - reach)); y < north; y++)
			for (let x = Math.max(0, Math.floor(middleX - reach)); x < east; x++) {
				const cell = x + y * width;
				const level = ground[cell] as number;
				if (level < lowest) lowest = level;
				if (level > highest) highest = level;
				if (map[cell] === as) wanted = true;
			}
		if (!wanted) return;

		const { positions: from, uvs } = mesh;
		const { data } = modelSheet().picture;
		const foot = plan.footOf(placement);
		const c = Math.cos((turn * Math.PI) / 180) * scale;
		const s = Math.sin((turn * Math.PI) / 180) * scale;
		if (corners.length < from.length) corners = new Float32Array(from.length * 2);
		const p = corners;
		for (let i = 0; i < from.length; i += 3) {
			const x = (from[i] as number) * stretch;
			const z = from[i + 2] as number;
			p[i] = middleX + x * c + z * s;
			p[i + 1] = foot + (from[i + 1] as number) * scale;
			p[i + 2] = middleY - x * s + z * c;
		}
		for (let number = 0; number < spots.length; number++) {
			const { x, up, north, wayX, wayUp, wayNorth, behind } = spots[number] as Spot;
			const bit = 1 << number;
			// Along the sight, the ground's height moves a cell's place on the picture by so much.
			const leanX = wayX / wayUp;
			const leanNorth = wayNorth / wayUp;
			const sway = Math.abs(leanX) * Math.max(Math.abs(lowest), Math.abs(highest));
			for (let i = 0; i < from.length; i += 9) {
				const ay = p[i + 1] as number;
				const by = p[i + 4] as number;
				const cy = p[i + 7] as number;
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
				const right = Math.min(width - 0.5, ax + Math.max(0, bx, cx) + sway);
				const left = ax + Math.min(0, bx, cx) - sway;
				for (let row = Math.max(0, Math.ceil(south - 0.5)); row + 0.5 <= far; row++)
					for (let column = Math.max(0, Math.ceil(left - 0.5)); column + 0.5 <= right; column++) {
						const cell = column + row * width;
						if (map[cell] !== as || hidden[cell]! & bit) continue;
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
						if ((data[dot * 4 + 3] as number) < 128) continue;
						if (!hidden[cell]) this.touched.push(cell);
						hidden[cell]! |= bit;
					}
			}
		}
	}

	/** The cells on which that many spots are hidden. Then nothing is marked any more. */
	private take(least: number): number[] {
		const { hidden, touched } = this;
		const cells = touched.filter((cell) => count(hidden[cell] as number) >= least);
		for (const cell of touched) hidden[cell] = 0;
		this.touched = [];
		return cells;
	}

	/** Whether one thing alone hides most of a figure on any of the cells that are marked `as` on a map. */
	hides(placement: Placement, map: Uint8Array, as: number): boolean {
		this.cover(MIDDLE, placement, map, as);
		return this.take(COVERED).length > 0;
	}

	/** The open cells on which everything that stands on the map hides a figure. */
	lost(zoom: number): number[] {
		const spots = spotsAt(zoom);
		for (const placement of this.plan.placements) this.cover(spots, placement, this.plan.access, CELL_OPEN);
		return this.take(spots.length - ENOUGH + 1);
	}
}
