// The texture of a character in one action. To whoever shows it, it is a sheet of eight columns (frames) by eight rows
// (directions, the last at the bottom), of which the offsets pick a cell; what lies on the GPU are the trimmed frames.

import type { Scene } from "../engine/core";
import { type Four, type InternalTexture, PixelArtTexture, type Stance } from "../engine/pixel-art";
import { STANDING_HEIGHT } from "../engine/standing";
import { CELL, COLUMNS, DIRECTIONS, FEET, type FigureSheet, SPOT } from "./figure-sheet";

/** How the frames of an action follow each other, by direction. */
export interface FigureTiming {
	hvActionFrames: number[];
	/** Milliseconds a frame. */
	hvActionDelays: number[];
	/** The action's number in the sprite file, facing south. */
	hvActionBase: number;
}

export const PIXELS_A_UNIT = 40;
const PAINTED_FEET = (CELL - FEET.y) / PIXELS_A_UNIT;

/** Children's planes are shrunk toward the ground. */
export const bodyStance = (scale: number): Stance => ({
	middle: STANDING_HEIGHT,
	feet: PAINTED_FEET * scale,
	shade: 0.26,
});

export class FigureTexture extends PixelArtTexture implements Partial<FigureTiming> {
	readonly hvActionFrames?: number[];
	readonly hvActionDelays?: number[];
	readonly hvActionBase?: number;
	private shown = -1;
	private readonly place: Four = [0, 0, 0, 0];
	private readonly spot: Four = [0, 0, 0, 0];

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

	override get window(): Readonly<Four> {
		this.choose();
		return this.spot;
	}

	/** Lays the trimmed frame where it belongs on the whole cell that the plane stands for. */
	override get placing(): Readonly<Four> {
		this.choose();
		return this.place;
	}

	/** The same frame, which stays when this one moves on. */
	override clone(): FigureTexture {
		const pixels = this._texture!;
		pixels.incrementReferences();
		const copy = new FigureTexture(this.getScene()!, pixels, this.spots, this, this.stance);
		copy.uOffset = this.uOffset;
		copy.vOffset = this.vOffset;
		return copy;
	}

	private choose(): void {
		const column = Math.round(this.uOffset * COLUMNS) & (COLUMNS - 1);
		const row = Math.round(this.vOffset * DIRECTIONS) & (DIRECTIONS - 1);
		const cell = (DIRECTIONS - 1 - row) * COLUMNS + column;
		if (cell === this.shown) return;
		this.shown = cell;
		const at = cell * SPOT;
		const { spots, spot, place } = this;
		const [left, bottom] = [spots[at + 4]!, spots[at + 5]!];
		const width = spots[at + 2]!;
		spot[0] = left;
		spot[1] = bottom;
		spot[2] = left + width;
		spot[3] = bottom + spots[at + 3]!;
		place[0] = place[1] = width ? CELL : 0;
		place[2] = left - spots[at]!;
		place[3] = bottom - spots[at + 1]!;
	}
}
