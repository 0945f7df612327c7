// The one thing by which each town is known from afar: a hollow tree, a windmill, a tower, a dome.
import { Shape } from "./shape";

function hollowTree(): Shape {
	const shape = new Shape().solid(-4.4, -4, 4.4, 4, 8, 9);
	// The radius grows faster towards the ground, from 3.4 at height 3 to 5.2 at 0, which spreads
	// the foot like roots.
	shape.lathe(
		0,
		0,
		[
			[2.2, 12],
			[2.8, 7],
			[3.4, 3],
			[5.2, 0],
		],
		12,
		"bark",
		3,
	);
	shape.wall([-1.5, -4.35], [1.5, -4.35], 0, 3.3, "logs-door", [0.28, 0.15, 0.72, 1]);
	// Pairs of middle and lower edge. At height 5.4 the trunk's radius is about 3.04, so a window
	// at -3.3 stands just before the bark.
	for (const [x, y] of [
		[-1.9, 5.4],
		[1.7, 7.2],
	] as const)
		shape.wall([x - 0.6, -3.3], [x + 0.6, -3.3], y, y + 1.3, "logs-window", [0.33, 0.22, 0.67, 0.64]);
	// Leaves stand round the trunk, odd ones further out than even ones and at three heights in
	// turn: k = 7 gets reach 6.6 and height 12.8. The ring is flattened to 0.7 in depth and moved
	// back by 1.5, which keeps more of the front free.
	for (let k = 0; k < 15; k++) {
		const a = (k / 15) * Math.PI * 2;
		const reach = k % 2 ? 6.6 : 4.4;
		shape.card(
			Math.sin(a) * reach,
			11.5 + (k % 3) * 1.3,
			Math.cos(a) * reach * 0.7 + 1.5,
			7.6,
			6,
			k % 2 ? "oak-low" : "oak",
			0.7,
		);
	}
	// Two more cards above the ring fill the top of the crown.
	for (const x of [-2.6, 2.4]) shape.card(x, 15.8, 1.8, 7.4, 5.8, "oak", 0.65);
	return shape;
}

function windmill(): Shape {
	const shape = new Shape().solid(-3.2, -3.2, 3.2, 3.2, 8);
	shape.lathe(
		0,
		0,
		[
			[2.2, 9],
			[3.3, 0],
		],
		10,
		"stucco-plain",
		5,
	);
	// The cap begins at 8.8, a little below the top of the wall at 9, and is wider than it, so no
	// gap opens between them.
	shape.lathe(
		0,
		0,
		[
			[0, 12],
			[1.7, 10.6],
			[2.8, 8.8],
		],
		10,
		"roof-saffron",
		2,
	);
	shape.wall([-1, -3.35], [1, -3.35], 0, 2.6, "stucco-door", [0.3, 0.15, 0.7, 1]);
	for (let k = 0; k < 4; k++) {
		// The arms are a quarter turn apart; the added 0.35 radians, about 20 degrees, keep them
		// from standing as an upright cross.
		const a = (k * Math.PI) / 2 + 0.35;
		// Here r runs along an arm and w across it, turned by a about the hub at height 8.4. The
		// lowest arm ends about 2 above the ground. The plane at -3.5 lies before both the wall's
		// foot at 3.3 and the door at -3.35, so the sails cut into neither.
		const spot = (r: number, w: number): [number, number, number] => [
			Math.cos(a) * r - Math.sin(a) * w,
			8.4 + Math.sin(a) * r + Math.cos(a) * w,
			-3.5,
		];
		// The cloth lies on one side of its pole only, from 1 to 6.6 along the arm, and widens
		// outwards.
		shape.quad(spot(6.6, 0.1), spot(6.6, 1.7), spot(1, 1.3), spot(1, 0.1), "awning-gold", [0, 0, 1, 0.7], true);
		shape.quad(spot(6.8, -0.12), spot(6.8, 0.12), spot(0, 0.12), spot(0, -0.12), "timber", [0, 0, 1, 0.4]);
	}
	return shape;
}

function bellTower(): Shape {
	const shape = new Shape().solid(-4, -4, 4, 4, 8);
	shape.lathe(
		0,
		0,
		[
			[4.1, 1],
			[4.7, 1],
			[4.8, 0],
		],
		6,
		"trim",
		3,
	);
	shape.lathe(
		0,
		0,
		[
			[3.2, 10],
			[3.9, 1],
		],
		6,
		"honey-plain",
		6,
	);
	// This ledge reaches from 9.6 to 10.6 and so hides the upper edge of the walls at 10.
	shape.lathe(
		0,
		0,
		[
			[3.9, 10.6],
			[3.9, 10.1],
			[3.2, 9.6],
		],
		6,
		"trim",
		3,
	);
	// Six posts carry the roof. They begin at 10.5, inside the ledge, and end at 14, inside the
	// roof that starts at 13.9; whoever moves one of these heights has to move its neighbours.
	for (let k = 0; k < 6; k++) {
		const a = ((k + 0.5) / 6) * Math.PI * 2;
		const [x, z] = [-Math.sin(a) * 3, -Math.cos(a) * 3];
		shape.box(x - 0.3, 10.5, z - 0.3, x + 0.3, 14, z + 0.3, "trim", "trim", [0, 0, 0.2, 1]);
	}
	// The bell hangs free: its mouth has radius 1.7, while the posts stand 3 from the middle.
	shape.lathe(
		0,
		0,
		[
			[0.3, 13.6],
			[1, 12.9],
			[1.2, 11.8],
			[1.7, 11.1],
		],
		10,
		"gold",
	);
	shape.lathe(
		0,
		0,
		[
			[0.2, 18.6],
			[1.6, 17],
			[3.2, 15.4],
			[4, 13.9],
		],
		6,
		"roof-sea",
		3,
	);
	shape.wall([-1.1, -3.75], [1.1, -3.75], 0.9, 4, "honey-door", [0.28, 0.15, 0.72, 1]);
	// The walls lean inwards, so this window sits nearer to the middle than the door below it.
	shape.wall([-1.3, -3.45], [1.3, -3.45], 5.6, 8.2, "rose");
	return shape;
}

/** A drum of marble under a dome that opens for a great telescope. */
function observatory(): Shape {
	const shape = new Shape().solid(-6.4, -6.4, 6.4, 6.4, 8);
	const steps = [7, 6.5] as const;
	// Two round steps of 0.3 each, the upper one narrower; together they end at 0.6, where drum,
	// columns and door begin.
	for (const [k, r] of steps.entries())
		shape.lathe(
			0,
			0,
			[
				[0, 0.3 * (k + 1)],
				[r, 0.3 * (k + 1)],
				[r, 0.3 * k],
			],
			20,
			"ashlar-top",
			6,
		);
	shape.lathe(
		0,
		0,
		[
			[5.2, 5.2],
			[5.2, 0.6],
		],
		20,
		"marble-plain",
		7,
	);
	// Columns stand 5.9 from the middle, between the drum at 5.2 and the edge of the upper step at
	// 6.5, and end where the trim above them starts.
	for (let k = 0; k < 12; k++) {
		const a = ((k + 0.5) / 12) * Math.PI * 2;
		shape.lathe(
			Math.sin(a) * 5.9,
			Math.cos(a) * 5.9,
			[
				[0.34, 5.2],
				[0.38, 0.6],
			],
			7,
			"ashlar",
		);
	}
	shape.lathe(
		0,
		0,
		[
			[6.3, 5.9],
			[6.5, 5.2],
			[5.1, 5],
		],
		20,
		"trim",
		7,
	);
	// Two lists are read side by side, widths and heights, so they need equal lengths. The first
	// pair is the tip at 5.7 + 5.2 = 10.9, the last the foot with radius 5.5 at 5.7; the third
	// gives radius 3.52 at about 9.7.
	const dome = [0, 0.34, 0.64, 0.86, 0.97, 1].map(
		(wide, k) => [wide * 5.5, 5.7 + 5.2 * [1, 0.94, 0.77, 0.51, 0.22, 0][k]!] as const,
	);
	shape.lathe(0, 0, dome, 20, "roof-lapis", 5);
	// The slit follows the dome's curve; the telescope looks out of it.
	for (let k = 1; k + 1 < dome.length; k++) {
		// Starting from the second point leaves the tip closed. The strips lie 0.1 before the
		// dome, else they would sink into it.
		const [[r0, y0], [r1, y1]] = [dome[k]!, dome[k + 1]!];
		shape.quad([-0.9, y0, -r0 - 0.1], [0.9, y0, -r0 - 0.1], [0.9, y1, -r1 - 0.1], [-0.9, y1, -r1 - 0.1], "dark");
	}
	// Both ends are given as height and z. The lower one lies inside the dome, so the tube needs
	// no face there.
	const [from, to] = [
		[7.4, -3.4],
		[11.6, -8.4],
	] as const;
	for (const [side, wide] of [
		[-1, 0.42],
		[1, 0.42],
	] as const)
		shape.quad(
			[side * wide, to[0] + 0.45, to[1]],
			[side * wide, from[0] + 0.45, from[1]],
			[side * wide, from[0] - 0.45, from[1]],
			[side * wide, to[0] - 0.45, to[1]],
			"gold",
			[0, 0, 1, 1],
			true,
		);
	for (const y of [-0.45, 0.45])
		shape.quad(
			[-0.42, to[0] + y, to[1]],
			[0.42, to[0] + y, to[1]],
			[0.42, from[0] + y, from[1]],
			[-0.42, from[0] + y, from[1]],
			"gold",
		);
	// Slightly larger than the tube's opening of 0.84 by 0.9, it closes the outer end with a small
	// rim.
	shape.quad(
		[-0.5, to[0] + 0.5, to[1]],
		[0.5, to[0] + 0.5, to[1]],
		[0.5, to[0] - 0.5, to[1]],
		[-0.5, to[0] - 0.5, to[1]],
		"pool",
	);
	shape.wall([-1.2, -5.35], [1.2, -5.35], 0.6, 4, "marble-door", [0.28, 0.15, 0.72, 1]);
	return shape;
}

/** Four dials over the roofs of the canal town. */
function clockTower(): Shape {
	const shape = new Shape().solid(-4, -4, 4, 4, 8);
	shape.box(-4, 0, -4, 4, 0.9, 4, "trim", "trim", [0, 0, 1, 1]);
	for (let level = 0; level < 3; level++) {
		// Levels are 3.6 high and shrink by 0.12 a side: 3.3, 3.18, 3.06. The band put round the
		// top of a level covers this ledge, as from 4.3 to 4.7 for the joint at 4.5.
		const half = 3.3 - level * 0.12;
		shape.box(-half, 0.9 + level * 3.6, -half, half, 0.9 + (level + 1) * 3.6, half, "brick-plain", "trim");
		const rim = half + 0.25;
		shape.box(-rim, 4.3 + level * 3.6, -rim, rim, 4.7 + level * 3.6, rim, "trim", "trim", [0, 0, 1, 0.5]);
	}
	// The ends of these walls follow one another the same way round the tower; a further wall
	// should keep that direction. At 3.2 they stand 0.14 before the bricks of the third level.
	for (const [x0, z0, x1, z1] of [
		[-2.2, -3.2, 2.2, -3.2],
		[3.2, -2.2, 3.2, 2.2],
		[-3.2, 2.2, -3.2, -2.2],
	] as const)
		shape.wall([x0, z0], [x1, z1], 8.3, 12.7 - 0.2, "dial");
	shape.box(-3.5, 11.9, -3.5, 3.5, 12.4, 3.5, "trim", "trim", [0, 0, 1, 0.5]);
	for (const x of [-2.6, 2.6])
		for (const z of [-2.6, 2.6])
			shape.box(x - 0.35, 12.4, z - 0.35, x + 0.35, 15, z + 0.35, "trim", "trim", [0, 0, 0.2, 1]);
	shape.lathe(
		0,
		0,
		[
			[0.3, 14.6],
			[0.9, 14],
			[1.1, 13],
			[1.5, 12.5],
		],
		10,
		"gold",
	);
	// With four sides the lathe makes a pyramid, whose edge at 14.9 takes in the tops of the posts
	// at 15.
	shape.lathe(
		0,
		0,
		[
			[0.1, 21],
			[1.2, 18.4],
			[2.7, 16.4],
			[4.7, 14.9],
		],
		4,
		"roof-jade",
		4,
	);
	shape.box(-0.1, 20.8, -0.1, 0.1, 22.4, 0.1, "gold");
	// The door reaches the ground, so it has to stand before the base, whose edge is at -4, and
	// not just before the bricks.
	shape.wall([-1.1, -4.06], [1.1, -4.06], 0, 3.6, "brick-door", [0.28, 0.15, 0.72, 1]);
	return shape;
}

/** Where caravans rest: a great dome between two slender towers. */
function caravanHall(): Shape {
	const shape = new Shape().solid(-7, -4.6, 7, 4.6, 6);
	for (const k of [0, 1, 2, 3]) {
		const [a, b] = [-5.6 + k * 2.8, -2.8 + k * 2.8];
		// The two middle pieces have no windows, because the door from -1.5 to 1.5 stands before
		// them.
		shape.wall([a, -4.4], [b, -4.4], 0, 4.6, k === 1 || k === 2 ? "adobe-plain" : "adobe-window");
		shape.wall([b, 4.4], [a, 4.4], 0, 4.6, "adobe-plain");
	}
	for (const [x, from, to] of [
		[5.6, -4.4, 4.4],
		[-5.6, 4.4, -4.4],
	] as const)
		for (const k of [0, 1, 2]) {
			// The step is negative on the side that runs from 4.4 to -4.4, so one loop serves both
			// directions.
			const step = (to - from) / 3;
			shape.wall([x, from + k * step], [x, from + (k + 1) * step], 0, 4.6, "adobe-window");
		}
	shape.box(-5.9, 4.4, -4.7, 5.9, 5, 4.7, "trim", "adobe-plain", [0, 0, 1, 0.6]);
	shape.wall([-1.5, -4.5], [1.5, -4.5], 0, 4, "adobe-door", [0.28, 0.15, 0.72, 1]);
	// Paired lists again, from the tip at 10.6 down. The dome is widest, 3.9, between 6.5 and 5.5
	// and draws in to about 3.67 at its foot, which gives it its bulge.
	const dome = [0, 0.2, 0.55, 0.86, 1, 1, 0.94].map(
		(wide, k) => [wide * 3.9, 5 + 5 * [1.12, 0.98, 0.82, 0.58, 0.3, 0.1, 0][k]!] as const,
	);
	shape.lathe(0, 0, dome, 18, "roof-sea", 4);
	shape.box(-0.1, 10.4, -0.1, 0.1, 12, 0.1, "gold");
	// Each tower is a shaft, a ring round it and a cap. The cap starts at 9.9, just below the
	// shaft's end at 10.
	for (const x of [-6.4, 6.4]) {
		shape.lathe(
			x,
			-3.6,
			[
				[0.85, 10],
				[1.1, 0],
			],
			10,
			"adobe-plain",
			3,
		);
		shape.lathe(
			x,
			-3.6,
			[
				[1.35, 8.6],
				[1.35, 8.2],
				[0.9, 7.7],
			],
			10,
			"trim",
			3,
		);
		shape.lathe(
			x,
			-3.6,
			[
				[0, 12.4],
				[0.5, 11.4],
				[1.05, 10.6],
				[0.95, 9.9],
			],
			10,
			"roof-sea",
			2,
		);
	}
	for (const x of [-3.4, 3.4])
		shape.wall([x - 0.7, -4.55], [x + 0.7, -4.55], 1.4, 4.2, x < 0 ? "banner-red" : "banner-blue");
	return shape;
}

export const TOWN_WORKS: Record<string, () => Shape> = {
	"hollow-tree": hollowTree,
	windmill,
	"bell-tower": bellTower,
	observatory,
	"clock-tower": clockTower,
	"caravan-hall": caravanHall,
};
