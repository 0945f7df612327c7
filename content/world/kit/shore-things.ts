// What stands by the sea: the light, boats, racks of nets, mooring posts.
import { Shape } from "./shape";

function lighthouse(): Shape {
	const shape = new Shape().solid(-3.4, -3.4, 3.4, 3.4, 8);
	const bands = [3.3, 3, 2.7, 2.4, 2.1];
	// Five bands of 3.2 make a tower 16 high. The top of a band takes the radius of the next one,
	// so no ledge shows: the second narrows from 3 to 2.7 between 3.2 and 6.4.
	bands.forEach((radius, k) => {
		const foot = k * 3.2;
		const next = bands[k + 1] ?? 1.9;
		const skin = k % 2 ? "roof-sea" : "boarded-plain";
		shape.lathe(
			0,
			0,
			[
				[next, foot + 3.2],
				[radius, foot],
			],
			12,
			skin,
			3,
		);
	});
	// Begins at 15.6, below the tower's top, and so covers its edge. Like the other profiles here,
	// it lists its points from the top down.
	shape.lathe(
		0,
		0,
		[
			[2.9, 16.5],
			[2.9, 16],
			[1.9, 15.6],
		],
		12,
		"trim",
		3,
	);
	shape.lathe(
		0,
		0,
		[
			[1.4, 18.9],
			[1.4, 16.4],
		],
		10,
		"glow",
	);
	// The roof starts at 18.8, just under the upper end of the light, and its radius of 2
	// overhangs the light's 1.4.
	shape.lathe(
		0,
		0,
		[
			[0, 21],
			[1.1, 20],
			[2, 18.8],
		],
		10,
		"roof-sea",
		2,
	);
	shape.box(-0.1, 20.9, -0.1, 0.1, 22.4, 0.1, "gold");
	shape.wall([-1, -3.45], [1, -3.45], 0, 2.6, "boarded-door", [0.3, 0.1, 0.7, 1]);
	return shape;
}

/**
 * Without a sail the same hull is a rowboat; mast and cloth come together or not at all.
 */
function boat(sail: string | undefined): Shape {
	const shape = new Shape().solid(-1.4, -3, 1.4, 3, 0.3);
	const outline = [
		[0, -3.4],
		[1.3, -1.6],
		[1.4, 1.2],
		[0.9, 2.8],
		[-0.9, 2.8],
		[-1.4, 1.2],
		[-1.3, -1.6],
	] as const;
	outline.forEach(([x, z], k) => {
		// The remainder leads the seventh point back to the first, which closes the hull.
		const [nx, nz] = outline[(k + 1) % outline.length] as readonly [number, number];
		shape.quad(
			[x, 1, z],
			[nx, 1, nz],
			[nx * 0.7, -0.4, nz * 0.8],
			[x * 0.7, -0.4, z * 0.8],
			"roof-sea",
			[0, 0.2, 0.4, 0.5],
		);
	});
	// The hull's sides have no bottom between them; these boards at 0.35 are what one sees inside.
	shape.quad([-0.9, 0.35, 2.4], [0.9, 0.35, 2.4], [1, 0.35, -2], [-1, 0.35, -2], "boards");
	for (const z of [-0.8, 1.1]) shape.box(-1.2, 0.65, z, 1.2, 0.82, z + 0.5, "timber");
	if (sail) {
		shape.box(-0.09, 0, -0.5, 0.09, 5.6, -0.32, "timber");
		shape.quad([-1.9, 5.2, -0.6], [1.9, 5.2, -0.6], [1.6, 1.4, -0.75], [-1.6, 1.4, -0.75], sail, [0, 0, 1, 0.75], true);
	}
	return shape;
}

export const SHORE_THINGS: Record<string, () => Shape> = {
	lighthouse,
	rowboat: () => boat(undefined),
	sailboat: () => boat("awning-red"),
	"sailboat-gold": () => boat("awning-gold"),
	"net-rack": () => {
		const shape = new Shape().solid(-2, -0.5, 2, 0.5, 0.8);
		for (const x of [-2, 1.85]) shape.box(x, 0, -0.08, x + 0.15, 2.1, 0.08, "timber");
		shape.box(-2, 1.95, -0.07, 2, 2.1, 0.07, "timber");
		// Seven pieces, 0.3 wide and 0.56 apart, hang from the beam's lower edge at 1.95.
		for (let k = 0; k < 7; k++)
			shape.box(-1.8 + k * 0.56, 1.25, -0.05, -1.5 + k * 0.56, 1.95, 0.05, "wares-cloth", "iron", [0.1, 0, 0.3, 0.5]);
		return shape;
	},
	post: () => new Shape().solid(-0.5, -0.5, 0.5, 0.5, 0.4).add(postShape(), 0, 0, 0),
};

/**
 * The pole goes on to 1.2 below zero, so its end stays hidden where the ground or water lies
 * somewhat lower.
 */
function postShape(): Shape {
	const shape = new Shape();
	shape.lathe(
		0,
		0,
		[
			[0, 1.1],
			[0.24, 1.05],
			[0.26, -1.2],
		],
		7,
		"timber",
	);
	return shape;
}
