// Rooms: walls one looks over, and what people and clocks need inside them.
import { COG } from "../paint/indoor-skins";
import { Shape } from "./shape";

/**
 * Gives back a maker instead of a shape, so walls and rails differ only by skin and height. Above
 * a height of 1 the piece uses the whole skin; a rail takes just the strip from 0.8 to 1, so the
 * picture isn't squeezed.
 */
const room = (skin: string, tall: number) => (): Shape => {
	const shape = new Shape().solid(-2, -0.5, 2, 0.5, tall > 1 ? 3 : 0.3);
	shape.box(-2, 0, -0.3, 2, tall, 0.3, skin, "timber", tall > 1 ? [0, 0, 1, 1] : [0, 0.8, 1, 1]);
	return shape;
};

function table(): Shape {
	const shape = new Shape().solid(-1.5, -1, 1.5, 1, 0.7);
	shape.box(-1.5, 0.9, -0.9, 1.5, 1.05, 0.9, "timber", "boards");
	// Both lists hold the lower edge of a leg 0.15 thick: -1.3 to -1.15 on one side mirrors 1.15
	// to 1.3 on the other.
	for (const x of [-1.3, 1.15]) for (const z of [-0.7, 0.55]) shape.box(x, 0, z, x + 0.15, 0.9, z + 0.15, "timber");
	// It lies 0.04 above the table's top at 1.05, because two faces at one height would flicker.
	shape.quad([-0.6, 1.09, 0.4], [0.6, 1.09, 0.4], [0.6, 1.09, -0.4], [-0.6, 1.09, -0.4], "wares-bread");
	for (const z of [-1.6, 1.6]) shape.box(-1.2, 0.42, z - 0.25, 1.2, 0.55, z + 0.25, "boards");
	return shape;
}

function bed(): Shape {
	const shape = new Shape().solid(-1, -1.6, 1, 1.6, 0.7);
	shape.box(-1, 0.2, -1.6, 1, 0.7, 1.6, "timber", "awning-blue", [0, 0, 1, 0.7]);
	// Starts at 0.7, exactly where the box below ends.
	shape.box(-0.8, 0.7, 0.8, 0.8, 0.92, 1.45, "boarded-plain", "boarded-plain", [0, 0.2, 0.3, 0.3]);
	shape.box(-1.05, 0, 1.55, 1.05, 1.5, 1.7, "boards");
	return shape;
}

function hearth(): Shape {
	const shape = new Shape().solid(-2, -0.8, 2, 0.8, 3);
	shape.box(-2, 0, -0.5, 2, 2.3, 0.8, "rampart", "trim", [0, 0, 0.7, 0.6]);
	// From the back to the front come the stone at -0.5, the dark opening at -0.54 and the fire at
	// -0.62; another order would hide the fire.
	shape.wall([-1, -0.54], [1, -0.54], 0.1, 1.5, "dark");
	shape.card(0, 0.74, -0.62, 1.7, 1.3, "fire", 0.1);
	shape.box(-1.1, 2.3, -0.2, 1.1, 4, 0.8, "rampart", "dark", [0, 0, 0.5, 0.5]);
	return shape;
}

/** Brass in front, and behind it the same wheel in iron, which gives it its thickness. */
function gear(radius: number): Shape {
	const shape = new Shape().solid(-radius - 0.3, -0.9, radius + 0.3, 0.9, 2);
	// The wheel's centre lies 0.3 higher than its radius, so the teeth clear the floor by that
	// much: with radius 2.6 it is at 2.9.
	const middle = radius + 0.3;
	const step = (2 * Math.PI) / COG.teeth;
	for (let k = 0; k < COG.teeth; k++) {
		// Turns a count of teeth and a share of the radius into a point on the wheel; turn 0
		// points straight up.
		const spot = (turn: number, r: number): [number, number, number] => [
			Math.sin(turn * step) * r * radius,
			middle + Math.cos(turn * step) * r * radius,
			0.2,
		];
		// One step round the wheel has two parts. Up to k + COG.tooth the iron reaches the full
		// radius, and from there to k + 1 only COG.foot; both begin at COG.rim, which leaves the
		// middle open.
		const [tooth, end] = [k + COG.tooth, k + 1];
		shape.quad(spot(k, 1), spot(tooth, 1), spot(tooth, COG.rim), spot(k, COG.rim), "iron");
		shape.quad(spot(tooth, COG.foot), spot(end, COG.foot), spot(end, COG.rim), spot(tooth, COG.rim), "iron");
	}
	// The post ends at the wheel's centre and stands between the brass at -0.2 and the iron at
	// 0.2.
	shape.box(-0.2, 0, -0.1, 0.2, middle, 0.15, "timber");
	shape.card(0, middle, -0.2, 2 * radius, 2 * radius, "cogwheel", 0);
	return shape;
}

function shelf(): Shape {
	const shape = new Shape().solid(-1.3, -0.5, 1.3, 0.5, 1.6);
	shape.box(-1.3, 0, -0.4, 1.3, 2.8, 0.4, "timber", "boards");
	shape.wall([-1.3, -0.42], [1.3, -0.42], 0, 2.8, "books");
	return shape;
}

/** It lies flat, and one walks over it. */
function rug(): Shape {
	const shape = new Shape();
	shape.quad([-2.7, 0.07, 1.8], [2.7, 0.07, 1.8], [2.7, 0.07, -1.8], [-2.7, 0.07, -1.8], "rug");
	return shape;
}

function clockWall(): Shape {
	// The room maker is called here, so the clock goes onto a fresh wall and other walls stay
	// without one. It hangs 0.04 before the wall's face at -0.3.
	const shape = room("honey-plain", 3.2)();
	shape.wall([-1, -0.34], [1, -0.34], 0.8, 2.8, "clock");
	return shape;
}

export const INDOOR_THINGS: Record<string, () => Shape> = {
	"inn-wall": room("inside-plain", 3.2),
	"inn-window": room("inside-window", 3.2),
	"inn-picture": room("inside-picture", 3.2),
	"inn-rail": room("cream-low", 0.5),
	"works-wall": room("honey-plain", 3.2),
	"works-clock": clockWall,
	"works-rail": room("honey-plain", 0.5),
	table,
	bed,
	hearth,
	shelf,
	rug,
	counter: () => {
		const shape = new Shape().solid(-3, -0.7, 3, 0.7, 0.8);
		shape.box(-3, 0, -0.6, 3, 1.25, 0.6, "boards", "timber");
		return shape.add(new Shape(), 0, 0, 0);
	},
	"great-gear": () => gear(2.6),
	"small-gear": () => gear(1.5),
};
