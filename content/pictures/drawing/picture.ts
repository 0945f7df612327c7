// A small picture of red, green, blue and alpha bytes.

import type { Colour } from "../../drawing/materials";

export class Picture {
	readonly data: Uint8Array;

	constructor(
		readonly width: number,
		readonly height: number,
		data?: Uint8Array,
	) {
		// A given array is kept as it is, not copied, so writes on either side show in both. A new
		// one is all zeros, fully transparent.
		this.data = data ?? new Uint8Array(width * height * 4);
	}

	dot(x: number, y: number, colour: Colour, alpha = 255): void {
		// Without this check, x equal to width would colour the first pixel of the next row.
		if (x < 0 || y < 0 || x >= this.width || y >= this.height) return;
		const at = (y * this.width + x) * 4;
		this.data[at] = colour[0];
		this.data[at + 1] = colour[1];
		this.data[at + 2] = colour[2];
		this.data[at + 3] = alpha;
	}

	/** Lays another picture on top, its corner at x, y. */
	lay(other: Picture, x = 0, y = 0): void {
		const { data, width, height } = this;
		for (let row = Math.max(0, -y); row < Math.min(other.height, height - y); row++)
			for (let column = Math.max(0, -x); column < Math.min(other.width, width - x); column++) {
				const from = (row * other.width + column) * 4;
				// Clear pixels change nothing, and skipping them keeps whole above zero for the
				// division below.
				if (!other.data[from + 3]) continue;
				const alpha = other.data[from + 3] / 255;
				const to = ((y + row) * width + x + column) * 4;
				// Alpha 51 over an opaque pixel gives shares of 0.2 and 0.8, so whole stays 1.
				const under = (data[to + 3] / 255) * (1 - alpha);
				const whole = alpha + under;
				for (let c = 0; c < 3; c++)
					data[to + c] = Math.round((other.data[from + c] * alpha + data[to + c] * under) / whole);
				data[to + 3] = Math.round(whole * 255);
			}
	}
}
