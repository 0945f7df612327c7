// The texture of a character in one action. To whoever shows it, it is a sheet of eight columns (frames) by eight rows
// (directions, the last at the bottom), of which the offsets pick a cell; what lies on the GPU are the trimmed frames.

import { Matrix, type Scene } from "../engine/core";
import { type InternalTexture, PixelArtTexture, type Stance } from "../engine/pixel-art";
import { CELL, COLUMNS, DIRECTIONS, FEET, type FigureSheet, SPOT } from "./figure-sheet";

/** How the frames of an action follow each other, by direction. */
export interface FigureTiming {
	hvActionFrames: number[];
	/** Milliseconds a frame. */
	hvActionDelays: number[];
	/** The action's number in the sprite file, facing south. */
	hvActionBase: number;
}

const PIXELS_A_UNIT = 40;
/** The middle of a body's plane above the ground; its lower edge touches it. */
const MIDDLE = CELL / 2 / PIXELS_A_UNIT;
const PAINTED_FEET = (CELL - FEET.y) / PIXELS_A_UNIT;

/** Children's planes are shrunk toward the ground. */
export const bodyStance = (scale: number): Stance => ({ middle: MIDDLE, feet: PAINTED_FEET * scale, shade: 0.26 });

export class FigureTexture extends PixelArtTexture implements Partial<FigureTiming> {
	readonly hvActionFrames?: number[];
	readonly hvActionDelays?: number[];
	readonly hvActionBase?: number;
	private shown = -1;
	private readonly placing = new Matrix();
	private readonly spot: [number, number, number, number] = [0, 0, 0, 0];

	/** Takes over one of the references held on the GPU texture. */
	constructor(
		scene: Scene,
		pixels: InternalTexture,
		readonly spots: FigureSheet["spots"],
		timing: Partial<FigureTiming>,
		stance: Stance,
	) {
		super(scene, pixels, stance);
		this.hvActionFrames = timing.hvActionFrames;
		this.hvActionDelays = timing.hvActionDelays;
		this.hvActionBase = timing.hvActionBase;
		this.uScale = 1 / COLUMNS;
		this.vScale = 1 / DIRECTIONS;
	}

	override get window(): readonly [number, number, number, number] {
		this.choose();
		return this.spot;
	}

	/** Lays the trimmed frame where it belongs on the whole cell that the plane stands for. */
	override getTextureMatrix(): Matrix {
		this.choose();
		return this.placing;
	}

	private choose(): void {
		const column = Math.round(this.uOffset * COLUMNS) & (COLUMNS - 1);
		const row = Math.round(this.vOffset * DIRECTIONS) & (DIRECTIONS - 1);
		const cell = (DIRECTIONS - 1 - row) * COLUMNS + column;
		if (cell === this.shown) return;
		this.shown = cell;
		const [x, y, width, height, left, top] = this.spots.subarray(
			cell * SPOT,
			cell * SPOT + SPOT,
		) as unknown as number[];
		const { width: across, height: up } = this.getSize();
		this.spot[0] = left!;
		this.spot[1] = top!;
		this.spot[2] = left! + width!;
		this.spot[3] = top! + height!;
		const seen = width ? CELL : 0;
		Matrix.FromValuesToRef(
			...([seen / across, 0, 0, 0] as const),
			...([0, seen / up, 0, 0] as const),
			...([(left! - x!) / across, (top! - y!) / up, 1, 0] as const),
			...([0, 0, 0, 1] as const),
			this.placing,
		);
	}
}
