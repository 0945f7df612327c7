// The arenas borrow our towns' maps. A ring of barriers with four gates keeps the fight in one part of each.

import { type Cell, PLACES } from "./places";

export type Run = readonly [start: number, count: number, type: number];

interface Ring {
	x: number;
	y: number;
	across: number;
	down: number;
	/** Half the width of a gate. */
	gate: number;
	gateType: number;
	/** Rows that the north side has beyond the usual two. */
	thicker: number;
}

/** Rows of a ring two cells thick; where a gate lies, cells take the gate's type instead. */
function ringRuns(width: number, ring: Ring): Run[] {
	const { x, y, across, down, gate } = ring;
	const runs: Run[] = [];
	for (let row = y - down - 3; row <= y + down + 3; row++) {
		const dy = Math.abs(row - y);
		const outer = down + 2 + (row > y ? ring.thicker : 0);
		const gated = row < y || dy <= gate;
		let start = -1;
		let type = -1;
		for (let column = x - across - 3; column <= x + across + 3; column++) {
			const dx = Math.abs(column - x);
			const inside = (dx / across) ** 2 + (dy / down) ** 2 < 1;
			const barrier = !inside && (dx / (across + 2)) ** 2 + (dy / outer) ** 2 < 1;
			const now = barrier ? (gated && Math.min(dx, dy) <= gate ? ring.gateType : 1) : -1;
			if (now === type) continue;
			if (type >= 0) runs.push([start + row * width, column - start, type]);
			start = column;
			type = now;
		}
	}
	return runs;
}

const frame: Run[] = [];
for (let row = 34; row <= 45; row++) {
	if (row < 36 || row > 43) frame.push([36 + row * 80, 8, 3]);
	else frame.push([34 + row * 80, 2, 3], [44 + row * 80, 2, 3]);
}
const bayEdge: Run[] = Array.from({ length: 299 }, (_, row): Run => [267 + row * 268, 1, 3]);

/** The arena servers count a fixed number of runs in each patch; the sizes, gates and thickness here give that number. */
const RINGS = {
	dovezave: ringRuns(312, { x: 156, y: 206, across: 96, down: 104, gate: 1, gateType: 0, thicker: 1 }),
	izlude: ringRuns(268, { x: 122, y: 120, across: 7, down: 9, gate: 3, gateType: 2, thicker: 0 }),
	alberta: ringRuns(280, { x: 115, y: 62, across: 15, down: 23, gate: 1, gateType: 0, thicker: 1 }),
};

/** The cells of a town through which one passes an arena's ring: nothing may be built there. */
export function arenaGates(town: string): Cell[] {
	const runs = Object.hasOwn(RINGS, town) ? RINGS[town as keyof typeof RINGS] : [];
	const { width = 1 } = PLACES[town] ?? {};
	return runs
		.filter(([, , type]) => type !== 1)
		.flatMap(([start, count]) =>
			Array.from({ length: count }, (_, k): Cell => [(start + k) % width, Math.floor((start + k) / width)]),
		);
}

const PATCHES = {
	p0: { width: 80, height: 80, runs: frame },
	p1: {
		width: 200,
		height: 200,
		runs: [
			[199, 1, 3],
			[39800, 1, 3],
		] as Run[],
	},
	p2: { width: 312, height: 392, runs: RINGS.dovezave },
	p3: {
		width: 268,
		height: 300,
		runs: [...bayEdge, [185 + 299 * 268, 83, 3] as Run, ...RINGS.izlude].sort((a, b) => a[0] - b[0]),
	},
	p4: {
		width: 300,
		height: 360,
		runs: [
			[299, 1, 3],
			[107700, 38, 3],
		] as Run[],
	},
	p5: { width: 280, height: 280, runs: RINGS.alberta },
};

export function arenaCollision(): { maps: Record<string, string>; patches: typeof PATCHES } {
	const maps: Record<string, string> = { pvp_2vs2: "p0" };
	for (let k = 1; k <= 8; k++) {
		maps[`pvp_n_${k}-2`] = "p1";
		for (const town of [1, 2, 3, 4]) maps[`pvp_y_${k}-${town}`] = `p${town + 1}`;
	}
	return { maps, patches: PATCHES };
}
