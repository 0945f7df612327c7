// Rooms: walls one looks over, and what people and clocks need inside them.
import { Shape } from "./shape";

const room = (skin: string, tall: number) => (): Shape => {
	const shape = new Shape().solid(-2, -0.5, 2, 0.5, tall > 1 ? 3 : 0.3);
	shape.box(-2, 0, -0.3, 2, tall, 0.3, skin, "timber", tall > 1 ? [0, 0, 1, 1] : [0, 0.8, 1, 1]);
	return shape;
};

function table(): Shape {
	const shape = new Shape().solid(-1.5, -1, 1.5, 1, 0.7);
	shape.box(-1.5, 0.9, -0.9, 1.5, 1.05, 0.9, "timber", "boards");
	for (const x of [-1.3, 1.15]) for (const z of [-0.7, 0.55]) shape.box(x, 0, z, x + 0.15, 0.9, z + 0.15, "timber");
	shape.quad([-0.6, 1.09, 0.4], [0.6, 1.09, 0.4], [0.6, 1.09, -0.4], [-0.6, 1.09, -0.4], "wares-bread");
	for (const z of [-1.6, 1.6]) shape.box(-1.2, 0.42, z - 0.25, 1.2, 0.55, z + 0.25, "boards");
	return shape;
}

function bed(): Shape {
	const shape = new Shape().solid(-1, -1.6, 1, 1.6, 0.7);
	shape.box(-1, 0.2, -1.6, 1, 0.7, 1.6, "timber", "awning-blue", [0, 0, 1, 0.7]);
	shape.box(-0.8, 0.7, 0.8, 0.8, 0.92, 1.45, "boarded-plain", "boarded-plain", [0, 0.2, 0.3, 0.3]);
	shape.box(-1.05, 0, 1.55, 1.05, 1.5, 1.7, "boards");
	return shape;
}

function hearth(): Shape {
	const shape = new Shape().solid(-2, -0.8, 2, 0.8, 3);
	shape.box(-2, 0, -0.5, 2, 2.3, 0.8, "rampart", "trim", [0, 0, 0.7, 0.6]);
	shape.wall([-1, -0.54], [1, -0.54], 0.1, 1.5, "dark");
	shape.card(0, 0.7, -0.7, 1.4, 1.1, "autumn", 0.1);
	shape.box(-1.1, 2.3, -0.2, 1.1, 4, 0.8, "rampart", "dark", [0, 0, 0.5, 0.5]);
	return shape;
}

function gear(radius: number): Shape {
	const shape = new Shape().solid(-radius - 0.3, -0.9, radius + 0.3, 0.9, 2);
	for (const [z, skin] of [
		[-0.2, "gold"],
		[0.2, "iron"],
	] as const)
		for (let k = 0; k < 12; k++) {
			const spot = (a: number, r: number): [number, number, number] => [
				Math.sin(a) * r,
				radius + 0.3 + Math.cos(a) * r,
				z,
			];
			const [a, b] = [(k / 12) * Math.PI * 2, ((k + 0.56) / 12) * Math.PI * 2];
			shape.quad(spot(a, radius), spot(b, radius), spot(b, radius * 0.6), spot(a, radius * 0.6), skin);
			shape.quad(
				spot(b, radius * 0.84),
				spot(a + Math.PI / 6, radius * 0.84),
				spot(a + Math.PI / 6, radius * 0.6),
				spot(b, radius * 0.6),
				skin,
			);
		}
	shape.box(-0.2, 0, -0.15, 0.2, radius + 0.5, 0.15, "timber");
	return shape;
}

export const INDOOR_THINGS: Record<string, () => Shape> = {
	"inn-wall": room("cream-highWindow", 3.2),
	"inn-rail": room("cream-low", 0.5),
	"works-wall": room("honey-plain", 3.2),
	"works-rail": room("honey-plain", 0.5),
	table,
	bed,
	hearth,
	counter: () => {
		const shape = new Shape().solid(-3, -0.7, 3, 0.7, 0.8);
		shape.box(-3, 0, -0.6, 3, 1.25, 0.6, "boards", "timber");
		return shape.add(new Shape(), 0, 0, 0);
	},
	"great-gear": () => gear(2.6),
	"small-gear": () => gear(1.5),
};
