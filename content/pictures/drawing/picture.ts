// A small picture of red, green, blue and alpha bytes.

import type { Colour } from "../../drawing/materials";

export class Picture {
	readonly data: Uint8Array;

	constructor(
		readonly width: number,
		readonly height: number,
		data?: Uint8Array,
	) {
		this.data = data ?? new Uint8Array(width * height * 4);
	}

	dot(x: number, y: number, colour: Colour, alpha = 255): void {
		if (x < 0 || y < 0 || x >= this.width || y >= this.height) return;
		this.data.set([colour[0], colour[1], colour[2], alpha], (y * this.width + x) * 4);
	}

	/** Lays another picture on top, its corner at x, y. */
	lay(other: Picture, x = 0, y = 0): void {
		for (let row = 0; row < other.height; row++)
			for (let column = 0; column < other.width; column++) {
				const from = (row * other.width + column) * 4;
				const alpha = other.data[from + 3] / 255;
				const [px, py] = [x + column, y + row];
				if (!alpha || px < 0 || py < 0 || px >= this.width || py >= this.height) continue;
				const to = (py * this.width + px) * 4;
				const under = (this.data[to + 3] / 255) * (1 - alpha);
				const whole = alpha + under;
				for (let c = 0; c < 3; c++)
					this.data[to + c] = Math.round((other.data[from + c] * alpha + this.data[to + c] * under) / whole);
				this.data[to + 3] = Math.round(whole * 255);
			}
	}
}
