// The one thing by which each town is known from afar: a hollow tree, a windmill, a bell tower.
import { Shape } from "./shape";

function hollowTree(): Shape {
	const shape = new Shape().solid(-4.4, -4, 4.4, 4, 8, 9);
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
	for (const [x, y] of [
		[-1.9, 5.4],
		[1.7, 7.2],
	] as const)
		shape.wall([x - 0.6, -3.3], [x + 0.6, -3.3], y, y + 1.3, "logs-window", [0.33, 0.22, 0.67, 0.64]);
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
		const a = (k * Math.PI) / 2 + 0.35;
		const spot = (r: number, w: number): [number, number, number] => [
			Math.cos(a) * r - Math.sin(a) * w,
			8.4 + Math.sin(a) * r + Math.cos(a) * w,
			-3.5,
		];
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
	for (let k = 0; k < 6; k++) {
		const a = ((k + 0.5) / 6) * Math.PI * 2;
		const [x, z] = [-Math.sin(a) * 3, -Math.cos(a) * 3];
		shape.box(x - 0.3, 10.5, z - 0.3, x + 0.3, 14, z + 0.3, "trim", "trim", [0, 0, 0.2, 1]);
	}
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
	shape.wall([-1.3, -3.45], [1.3, -3.45], 5.6, 8.2, "rose");
	return shape;
}

export const TOWN_WORKS: Record<string, () => Shape> = { "hollow-tree": hollowTree, windmill, "bell-tower": bellTower };
